/*
 * Reads an establishment's invoice configuration and translates a CST into the import's code by
 * composing the name of the column that holds it.
 */
#include "nUtilCFGNFESPED_U.h"
#include "nExcecoes.h"
#include "nUtil.h"

namespace nUtilCFGNFESPED_U {

TnUtilCFGNFESPED &UtilCFGNFESPED() { return TnSingleton<TnUtilCFGNFESPED>::GetInstance(); }

TnClientDataSet &TnUtilCFGNFESPED::Carregar(bool forcar)
{
    // Both keys must be set before any getter is used.
    if (CodigoEmpresa == 0 || CodigoEstab == 0)
        throw Exception("TnUtilCFGNFESPED: Os Codigos de Empresa e Estab precisam ser Informados antes de Carregar os dados!");
    dados.Carregar(CodigoEmpresa, CodigoEstab, forcar);
    return dados;
}

bool TnUtilCFGNFESPED::CarregarDados() { return !Carregar(true).IsEmpty(); }

int64_t TnUtilCFGNFESPED::Codigo(const char *imposto, const QString &cst, const char *coluna)
{
    // "CSTICMS", "10" and "NACIONAL" give CSTICMS10NACIONAL. No such column means 2; an empty one
    // gives 0.
    const TField *campo = Carregar().FindField(imposto + PreencherEsquerda(cst, 2) + coluna);
    return campo ? campo->AsInteger() : 2;
}

int TnUtilCFGNFESPED::CSTICMSSAIDA(const QString &cst)
{
    if (cst.size() != 3)
        return CSTICMSNacional(cst);
    // "110" has origin 1 and asks for CST "10" among the direct imports. Origins other than 1 and
    // 2 count as national.
    switch (Variant(cst.left(1)).AsInteger()) {
    case 1: return CSTICMSESTRIMPTDIR(cst.mid(1));
    case 2: return CSTICMSESTRMERCINT(cst.mid(1));
    default: return CSTICMSNacional(cst.mid(1));
    }
}

}
