#pragma once
#include "nWSVykServicoDecorrenteSincronizaDados_U.h"

namespace nFisSincronizaVykServicoDecorrente_U {

/// An obligation that arises from an entry or an assessment.
struct TnDadosServDecorrente {
    QString RelatorioID;
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime Competencia;
    QString Complemento;
    int64_t CodigoImposto = 0; ///< the portal doesn't get it
    TDateTime Vencimento;
};

/// Two records are the same whatever their letter case and time of day.
struct TCustomDadosEnvioComparer {
    using TnDadosEnvio = nWSVykServicoDecorrenteSincronizaDados_U::TnDadosEnvio;
    /// 0 or -1: it is no order.
    static int Compare(const TnDadosEnvio &a, const TnDadosEnvio &b) { return Equals(a, b) ? 0 : -1; }
    static bool Equals(const TnDadosEnvio &a, const TnDadosEnvio &b);
    static int32_t GetHashCode(const TnDadosEnvio &envio);
};

class TnFisSincronizaVykServicoDecorrente
    : public nWSVykServicoDecorrenteSincronizaDados_U::TnWSVykServicoDecorrenteSincronizaDados<TnDadosServDecorrente> {
protected:
    int64_t GetCodigoEmpresa(const TnDadosServDecorrente &servico) const override { return servico.CodigoEmpresa; }
    int64_t GetCodigoEstab(const TnDadosServDecorrente &servico) const override { return servico.CodigoEstab; }
    nWSVykServicoDecorrenteSincronizaDados_U::TnDadosEnvio CriarDadosEnvio(const TnDadosServDecorrente &servico) const override;
    TnComparador GetComparer() const override { return TCustomDadosEnvioComparer::Equals; }
};

}
