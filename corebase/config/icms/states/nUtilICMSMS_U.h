/*
 * Reads the ICMS options of MS; an establishment is out from the day of its exit, not from the day
 * after.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSMS_U {

/// The ICMS options of Mato Grosso do Sul.
class TnUtilICMSMS : public nUtilICMS_U::TnUtilICMSDataFinal {
public:
    TnUtilICMSMS() : TnUtilICMSDataFinal("MS") {}
    bool EhOptanteICMSMS() { return EhOptante(); }

    N_GETTER(TDateTime, DataICMSMS);
    N_GETTER(int64_t, ApuraICMSMS);
    N_GETTER(QString, ESCRITACONTABIL);
    // The 2 is for an establishment without an option; an option with this column unset gives 0.
    N_GETTER(int64_t, REGIMEAPURACAO, .Padrao = 2);
    N_GETTER(int64_t, PORTEEMPRESA);
    N_GETTER(int64_t, TIPOESTABELECIMENTO);
    N_GETTER(int64_t, PERIODOAPUICMSMS, .Padrao = 3);
    N_GETTER(QString, SUBSTITUTOTRIBUTARIO);
    N_GETTER(int64_t, APURACAOCIAPC);
    N_GETTER(QString, REGRAQTDEFUNC);
    N_GETTER(QString, REGRATOTALFOLHAFUNC);
    N_IMPOSTO_MAIUSCULO(ICMS);
    N_IMPOSTO_MAIUSCULO(SUBTRIBUT);
    N_IMPOSTO_MAIUSCULO(DIFA);
    // The upper-case macro also names the getters in upper case, as in CODIGOIMPOSTOFECOMP.
    N_IMPOSTO_MAIUSCULO(FECOMP);
    N_IMPOSTO_MAIUSCULO(FIE);
    N_IMPOSTO_MAIUSCULO(FIC);
    N_GETTER(QString, OBSERVOPCAOICMSMS);
};

TnUtilICMSMS &ControleICMSMS();
void ControleICMSMSDestroy();

}
