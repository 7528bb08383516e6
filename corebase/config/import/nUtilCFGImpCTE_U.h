#pragma once
#include "nUtilCFGImp_U.h"

namespace nUtilCFGImpCTE_U {

/// How an establishment imports CT-e documents. Without a set, or its row "Outros", every question raises and says where to make it.
class TnUtilCFGImpCTE : public nUtilCFGImp_U::TnUtilCFGImp {
public:
    TnUtilCFGImpCTE() : TnUtilCFGImp({"TABELACFGIMPCTE", "CFGIMPCTE", "SEQCFGIMPCTE", false, "actTnFisDMCfgIMPCTE"}) {}

    N_GETTER(int64_t, SeqCFGImpCTE);
    N_GETTER(bool, DetalharProduto);
    N_GETTER(int64_t, CodigoGrupoProduto);
    N_IMPOSTO(PIS);
    N_IMPOSTO(COFINS);
    N_IMPOSTO(CSLL);
    N_IMPOSTO(IRRF);
    N_GETTER(int64_t, ExtNaturezaAVista);
    N_GETTER(int64_t, ExtNaturezaAPrazo);
    N_GETTER(int64_t, ExtNaturezaAOutras);
    N_GETTER(int64_t, TabelaImportacao);

    // 4 for a CST without a row.
    int64_t GetCstICMSEnt(const QString &cst) { return ICMS(cst).Entrada; }
    int64_t GetCstICMSSai(const QString &cst) { return ICMS(cst).Saida; }

    // By the tax's name, "PIS", from the set that was loaded last: they load nothing.
    int64_t GetCodigoImpostoPorNome(const QString &nome) const { return OutrosCarregado("CODIGOIMPOSTO" + nome).AsInteger(); }
    int64_t GetVariacaoImpostoPorNome(const QString &nome) const { return OutrosCarregado("VARIACAOIMPOSTO" + nome).AsInteger(); }
    bool GetTemVariacaoImpostoPorNome(const QString &nome) const { return !OutrosCarregado("VARIACAOIMPOSTO" + nome).IsNull(); }

private:
    QString Documento() override { return "CTE"; }
};

TnUtilCFGImpCTE &nUtilCFGImpCTE();
void nUtilCFGImpCTEDestroy();

}
