/*
 * Adds the two expense tables to the load of the base class, under the same company and set
 * number.
 */
#include "nUtilCFGImpNFE_U.h"

namespace nUtilCFGImpNFE_U {

N_CONTROLE(TnUtilCFGImpNFE, nUtilCFGImpNFE)

void TnUtilCFGImpNFE::CarregarMais(int64_t seq)
{
    despesas.CarregarDados(CodigoEmpresa, seq);
    despesasCST.CarregarDados(CodigoEmpresa, seq);
}

nUtilCFGImp_U::TnCstIPI TnUtilCFGImpNFE::IPIOuPadrao(const QString &cst)
{
    const nUtilCFGImp_U::TnCstIPI *linha = IPI(cst);
    return linha ? *linha : nUtilCFGImp_U::TnCstIPI{4, 4};
}

const nUtilCFGImpNFEDespesas_U::TnCFGImpNFEDespesas &TnUtilCFGImpNFE::CfgDespesas()
{
    // Avaliar() has to come before the reference is handed out. The next load overwrites the
    // object behind it.
    Avaliar();
    return despesas;
}

const nUtilCFGImpNFEDespesasCST_U::TnCFGImpNFEDespesasCST &TnUtilCFGImpNFE::CfgDespesasCST()
{
    Avaliar();
    return despesasCST;
}

}
