#pragma once
#include "nFieldMapper.h"
#include "nFisProporcaoCreditoModelo_U.h"

namespace nFisProporcaoCredito_U {

struct TnFisMapReceitaModelo : TnMapa {
    N_CAMPO(CDMODELO);
    N_CAMPO(CDSITUATRIBUT);
    N_CAMPO(TIPODEBITO);
    N_CAMPO(RECEITAPISCOFINS);
};
struct TnFisMapProporcaoCredito : TnMapa {
    N_CAMPO(CDSITUATRIBUT);
    N_CAMPO(NAOCUMULATIVO);
    N_CAMPO(PERCNAOCUMULATIVO);
    N_CAMPO(CUMULATIVO);
    N_CAMPO(PERCCUMULATIVO);
    N_CAMPO(NAOTRIBUTADAS);
    N_CAMPO(PERCNAOTRIBUTADAS);
    N_CAMPO(EXPORTACAO);
    N_CAMPO(PERCEXPORTACAO);
    N_CAMPO(LINHAS);
};

/// How the PIS and COFINS credits of each CST are shared among the kinds of revenue of a period. Set the parameters, calculate or
/// load, then ask.
class TnFisProporcaoCreditos {
public:
    using TnReceita = nFisProporcaoCreditoModelo_U::TnFisPropCreditoReceitaModelo;

    nFisProporcaoCreditoModelo_U::TnFisPropCreditoParans ProporcaoCreditoParans;
    std::map<int64_t, nFisProporcaoCreditoModelo_U::TnFisPropCreditoCst> LstCreditoCst;
    std::map<QString, TnReceita> LstReceitaModelo;

    /// From the period's revenue. Before the person reviews it, an open transaction is committed.
    void ExecutarProporcaoCreditos();
    /// As an assessment has stored them.
    void CarregarProporcaoCreditos();
    /// 0 for a CST without credits.
    Variant GetValorCreditoCst(int64_t cst, nFisProporcaoCreditoModelo_U::TnFisPropCredCstCampos campo) const;

private:
    void GerarTotalReceitasModelo();
    bool TemManutencaoReceita() const;
    void EfetuarManutencaoReceitas();
    double CumulativoDoCst50() const;
    void GerarTotalCreditosCst();

    TnReceita total;
    std::unique_ptr<TnClientDataSet> FCdsReceitaModelo, FCdsProporcaoCredito;
};

}
