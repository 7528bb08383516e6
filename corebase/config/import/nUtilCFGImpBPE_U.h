#pragma once
#include "nUtilCFGImp_U.h"

namespace nUtilCFGImpBPE_U {

/// How an establishment imports bus tickets (BP-e): by one of the sets of the CT-e, and with the same refusals.
class TnUtilCFGImpBPE : public nUtilCFGImp_U::TnUtilCFGImp {
public:
    TnUtilCFGImpBPE() : TnUtilCFGImp({"TABELACFGIMPBPE", "CFGIMPCTE", "SEQCFGIMPCTE", false, "actTnFisDMCfgIMPCTE"}) {}

    N_GETTER(bool, DetalharProduto);
    N_GETTER(int64_t, TabelaImportacao);
    /// 4 for a CST without a row.
    int64_t GetCstICMSSai(const QString &cst) { return ICMS(cst).Saida; }

private:
    QString Documento() override { return "BPE"; }
};

TnUtilCFGImpBPE &nUtilCFGImpBPE();
void nUtilCFGImpBPEDestroy();

}
