/*
 * Declares the abstract client through which a report and the data that identifies it are handed
 * over for sending. The setters and the two stages return the client itself, so calls can be
 * chained, while Enviar returns nothing and so closes a chain. The outcome comes back through the
 * callback given to InformarRelatorio.
 */
#pragma once
#include "nContainerDependencia.h"
#include "nDateTime.h"

class QJsonArray;
class QJsonObject;

namespace vIreServiceVykServicoDecorrenteInterface_U {

/// Hears what became of one record.
using TnWebServiceVykServicoDecorrenteTrataRetornoEvent = std::function<void(
    int64_t empresa, int64_t estab, const QJsonObject &retorno, const QString &mensagem, bool sucesso, const QJsonArray &erros)>;

/// The portal's client for obligations that arise from entries. The module that brings one registers it in the Container().
struct InWebServiceVykServicoDecorrente : InDependencia {
    using TnEu = InWebServiceVykServicoDecorrente;
    // The callback is taken by value, so an implementation can keep it after this call; whatever
    // it captures by reference must still exist when it runs.
    virtual TnEu &InformarRelatorio(const QString &relatorio, TnWebServiceVykServicoDecorrenteTrataRetornoEvent retorno,
                                    TDateTime vencimento) = 0;
    virtual TnEu &InformarEmpresa(int64_t empresa) = 0;
    virtual TnEu &InformarEstab(int64_t estab) = 0;
    virtual TnEu &InformarCnpj(const QString &cnpj) = 0;
    virtual TnEu &InformarCompetencia(const QString &competencia) = 0;
    virtual TnEu &InformarComplemento(const QString &complemento) = 0;
    virtual TnEu &Etapa1() = 0;
    virtual TnEu &Etapa2() = 0;
    virtual void Enviar() = 0;
};

}

namespace vIreServiceVykServicoDecorrenteTipos_U {

struct TnIRRF {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0, CodigoImposto = 0, CodigoVariacaoImposto = 0;
    TDateTime DataPagamento, Compet;
};

}
