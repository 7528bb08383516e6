/*
 * Reads the ICMS options of RN; the day of exit still counts as opted in.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSRN_U {

/// The ICMS options of Rio Grande do Norte.
class TnUtilICMSRN : public nUtilICMS_U::TnUtilICMSAteSaida {
public:
    TnUtilICMSRN() : TnUtilICMSAteSaida("RN") {}
    bool EhOptanteICMSRN() { return EhOptante(); }

    // These four defaults serve an establishment without an option; an option with an unset column
    // gives 0 instead.
    N_GETTER(int64_t, RegimeApuracao, .Padrao = 2);
    N_GETTER(int64_t, PorteEmpresa, .Padrao = 3);
    N_GETTER(int64_t, TipoEstabelecimento, .Padrao = 1);
    N_GETTER(int64_t, PeriodoApuIcmsRN, .Padrao = 3);
    N_GETTER(int64_t, InformativoFiscal);
    N_IMPOSTO(Icms);
    N_IMPOSTO(Difa);
    N_IMPOSTO(SubTribut);
    N_GETTER(QString, ObservOpcaoIcmsRN);
};

TnUtilICMSRN &ControleICMSRN();
void ControleICMSRNDestroy();

}
