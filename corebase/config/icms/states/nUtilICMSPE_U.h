/*
 * Reads the ICMS options of PE; the day of exit still counts as opted in.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSPE_U {

/// The ICMS options of Pernambuco.
class TnUtilICMSPE : public nUtilICMS_U::TnUtilICMSAteSaida {
public:
    TnUtilICMSPE() : TnUtilICMSAteSaida("PE") {}
    bool EhOptanteICMSPE() { return EhOptante(); }

    N_GETTER(bool, BenefProdepe);
    N_GETTER(int64_t, TipoApuracao);
    N_GETTER(bool, InformaItens);
    // Only this getter has a default; the others give 0, false or empty text without an option.
    N_GETTER(int64_t, RegimeApuracao, .Padrao = 2);
    N_IMPOSTO(ICMS);
    N_IMPOSTO(DIFA);
    N_IMPOSTO(SUBTRIBUT);
    N_IMPOSTO(FECEP);
    N_GETTER(QString, ObservOpcaoICMSPE);
};

TnUtilICMSPE &ControleICMSPE();
void ControleICMSPEDestroy();

}
