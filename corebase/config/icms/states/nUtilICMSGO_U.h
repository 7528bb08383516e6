/*
 * Reads the ICMS options of GO; an establishment that leaves is already out on the day of its
 * exit, unlike with the AteSaida base.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSGO_U {

/// The ICMS options of Goiás.
class TnUtilICMSGO : public nUtilICMS_U::TnUtilICMSDataFinal {
public:
    TnUtilICMSGO() : TnUtilICMSDataFinal("GO") {}
    bool EhOptanteICMSGO() { return EhOptante(); }

    N_GETTER(TDateTime, DATAICMSGO);
    N_GETTER(QString, APURAICMSGO);
    // No getter here declares a default, so without an option the numbers are 0 and the texts
    // empty.
    N_GETTER(int64_t, REGIMEAPURACAO);
    N_GETTER(int64_t, PORTEEMPRESA);
    N_GETTER(int64_t, TIPOESTABELECIMENTO);
    N_GETTER(int64_t, PERIODOAPUICMSGO);
    N_GETTER(QString, TIPOESCRITA);
    N_GETTER(QString, REGRAQTDFUNCINIPERIODO);
    N_GETTER(QString, REGRAQTDFUNCFIMPERIODO);
    N_IMPOSTO_MAIUSCULO(ICMS);
    N_IMPOSTO_MAIUSCULO(SUBTRIBUT);
    N_IMPOSTO_MAIUSCULO(DIFA);
    N_GETTER(QString, OBSERVOPCAOICMSGO);
};

TnUtilICMSGO &ControleICMSGO();
void ControleICMSGODestroy();

}
