/*
 * Reads the ICMS options of RO; the day of exit already counts as out.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSRO_U {

/// The ICMS options of Rondônia.
class TnUtilICMSRO : public nUtilICMS_U::TnUtilICMSDataFinal {
public:
    TnUtilICMSRO() : TnUtilICMSDataFinal("RO") {}
    bool EhOptanteICMSRO() { return EhOptante(); }

    N_GETTER(TDateTime, DataICMSRO);
    N_GETTER(int64_t, ApuraICMSRO);
    N_GETTER(int64_t, RegimeApuracao, .Padrao = 2);
    N_GETTER(int64_t, PorteEmpresa);
    N_GETTER(int64_t, TipoEstabelecimento, .Padrao = 1);
    N_GETTER(int64_t, PeriodoApuICMSRO, .Padrao = 3);
    // The default is a text with its leading zero; it answers only without an option, and a stored
    // 05 comes back as 05.
    N_GETTER(QString, RegimeRecolhimento, .Padrao = "01");
    N_IMPOSTO(ICMS);
    N_IMPOSTO(SUBTRIBUT);
    N_IMPOSTO(DIFA);
    N_GETTER(QString, ObservOpcaoICMSRO);
};

TnUtilICMSRO &ControleICMSRO();
void ControleICMSRODestroy();

}
