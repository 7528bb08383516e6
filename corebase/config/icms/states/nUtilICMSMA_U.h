/*
 * Reads the ICMS options of MA, where the day of exit already counts as out; the getters keep the
 * upper case of the columns.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSMA_U {

/// The ICMS options of Maranhão.
class TnUtilICMSMA : public nUtilICMS_U::TnUtilICMSDataFinal {
public:
    TnUtilICMSMA() : TnUtilICMSDataFinal("MA") {}
    bool EhOptanteICMSMA() { return EhOptante(); }

    N_GETTER(TDateTime, DATAICMSMA);
    N_GETTER(QString, APURAICMSMA);
    N_GETTER(int64_t, REGIMEAPURACAO);
    // PERIODOAPUICMSMA and PERIODOAPUCIAP are separate columns; neither stands in for the other.
    N_GETTER(int64_t, PERIODOAPUICMSMA);
    N_GETTER(int64_t, PERIODOAPUCIAP);
    N_GETTER(int64_t, PORTEEMPRESA);
    N_GETTER(int64_t, TIPOESTABELECIMENTO);
    N_IMPOSTO_MAIUSCULO(ICMS);
    N_IMPOSTO_MAIUSCULO(SUBTRIBUT);
    N_IMPOSTO_MAIUSCULO(DIFA);
    N_IMPOSTO_MAIUSCULO(FUMACOP);
    N_GETTER(QString, OBSERVOPCAOICMSMA);
};

TnUtilICMSMA &ControleICMSMA();
void ControleICMSMADestroy();

}
