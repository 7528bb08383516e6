/*
 * Describes the SEF II set, with its choices by CST as enums and the state and interstate
 * operations read from the ICMS row.
 */
#pragma once
#include "nUtilCFGImp_U.h"

namespace nUtilCFGImpSefII_U {

enum TnTipoCstICMS : int { TpIsentas = 0, TpOutras = 1, TpSemCredIsentas = 2, TpSemCredOutras = 3, TpICMSConfArquivo = 4 };
enum TnTipoCstIPI : int { TpAgregarItem = 0, TpIPIConfArquivo = 1 };

/// How an establishment imports a SEF II file. Without a set it gets defaults.
class TnUtilCFGImpSefII : public nUtilCFGImp_U::TnUtilCFGImpLivro<TnTipoCstICMS, TnTipoCstIPI> {
public:
    // Unlike the other sets, this one keeps its number in a column called SEQCFG.
    TnUtilCFGImpSefII() : TnUtilCFGImpLivro({"TABELACFGIMPSEFII", "CFGIMPSEFII", "SEQCFG"}) {}

    N_GETTER(int64_t, CodigoPessoa);
    // A CST without a row gives the value of a new TnCstICMS.
    int64_t GetOpeEstad(const QString &cst) { return ICMS(cst).OperacaoEstadual; }
    int64_t GetOpeInterEstad(const QString &cst) { return ICMS(cst).OperacaoInterEstadual; }
};

TnUtilCFGImpSefII &nUtilCFGImpSefII();
void nUtilCFGImpSefIIDestroy();

}
