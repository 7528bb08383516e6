/*
 * Reads the ICMS options of SE; the day of exit already counts as out.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSSE_U {

/// The ICMS options of Sergipe.
class TnUtilICMSSE : public nUtilICMS_U::TnUtilICMSDataFinal {
public:
    TnUtilICMSSE() : TnUtilICMSDataFinal("SE") {}
    bool EhOptanteICMSSE() { return EhOptante(); }

    N_GETTER(TDateTime, DATAICMSSE);
    N_GETTER(int64_t, APURAICMSSE);
    // No getter has a default here, so without an option the numbers are 0.
    N_GETTER(int64_t, REGIMEAPURACAO);
    N_GETTER(int64_t, PORTEEMPRESA);
    N_GETTER(int64_t, PERIODOAPUICMSSE);
    N_GETTER(int64_t, TIPOESTABELECIMENTO);
    N_IMPOSTO_MAIUSCULO(ICMS);
    N_IMPOSTO_MAIUSCULO(SUBTRIBUT);
    N_IMPOSTO_MAIUSCULO(DIFA);
};

TnUtilICMSSE &ControleICMSSE();
void ControleICMSSEDestroy();

}
