#pragma once
#include "nVariant.h"
#include <set>

namespace nFisProporcaoCreditoModelo_U {

struct TnFisPropCreditoParans {
    int64_t CodigoEmpresa = 0;
    QString CodigoEstab; ///< an inclusion list; empty is the whole company
    TDateTime DataInicial, DataFinal;
    int64_t TipoImposto = 0;     ///< the caller's
    bool EfetuarManuRec = false; ///< the person wants to review the revenue
    int ProporcaoRecCum = 0;     ///< whose cumulative revenue counts for CST 50 and 60: 1 that of all models but 97, else of 98
};

/// CST 50 to 56, and 60 to 66.
enum TnFisPropCredCstGrupo { TgCst50, TgCst60 };
enum TnFisPropCredCstCampos : int {
    TcCstNaoCumulativo,
    TcCstPercNaoCumulativo,
    TcCstCumulativo,
    TcCstPercCumulativo,
    TcCstNaoTributadas,
    TcCstPercNaoTributadas,
    TcCstExportacao,
    TcCstPercExportacao
};
using TLstPropCredCstCampos = std::set<TnFisPropCredCstCampos>;
enum TnFisPropCredReceitaModeloCampos : int { TcModNaoCumulativo, TcModCumulativo, TcModNaoTributadas, TcModExportacao };

/// Revenue by its four kinds.
struct TnFisPropCreditoReceitaModelo {
    double NaoCumulativo = 0, Cumulativo = 0, NaoTributadas = 0, Exportacao = 0;

    double GetValorCampo(TnFisPropCredReceitaModeloCampos campo) const
    {
        const double valores[] = {NaoCumulativo, Cumulativo, NaoTributadas, Exportacao};
        return size_t(campo) < std::size(valores) ? valores[campo] : 0;
    }
};

/// The revenue that the credits of a CST relate to, and each kind's share in per cent. A stored share may be missing.
struct TnFisPropCreditoCst : TnFisPropCreditoReceitaModelo {
    Variant PercNaoCumulativo = 0, PercCumulativo = 0, PercNaoTributadas = 0, PercExportacao = 0;

    double GetValorCampo(TnFisPropCredCstCampos campo) const
    {
        const Variant valores[] = {NaoCumulativo, PercNaoCumulativo, Cumulativo, PercCumulativo,
                                   NaoTributadas, PercNaoTributadas, Exportacao, PercExportacao};
        return size_t(campo) < std::size(valores) ? valores[campo].AsFloat() : 0;
    }
};

}
