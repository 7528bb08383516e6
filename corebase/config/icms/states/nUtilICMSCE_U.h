/*
 * Reads the ICMS options of CE through typed getters; its base class keeps an establishment opted
 * in on the day of its exit too.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSCE_U {

/// The ICMS options of Ceará.
class TnUtilICMSCE : public nUtilICMS_U::TnUtilICMSAteSaida {
public:
    TnUtilICMSCE() : TnUtilICMSAteSaida("CE") {}
    bool EhOptanteICMSCE() { return EhOptante(); }

    // The default answers for an establishment that does not opt in.
    N_GETTER(int64_t, RegimeApuracao, .Padrao = 1);
    N_GETTER(int64_t, PorteEmpresa, .Padrao = 3);
    N_GETTER(int64_t, TipoEstabelecimento, .Padrao = 1);
    N_GETTER(int64_t, PeriodoApuICMSCE, .Padrao = 3);
    N_GETTER(bool, ApurarFDI);
    N_GETTER(double, PercentualFDI);
    N_GETTER(int64_t, VencimentoFDI);
    N_GETTER(int64_t, SubstitutoSaidas);
    N_GETTER(QString, CodigoTransmissor);
    N_IMPOSTO(ICMS);
    N_IMPOSTO(DIFA);
    N_IMPOSTO(SubTribut);
    N_GETTER(QString, ObservOpcaoICMSCE);
};

TnUtilICMSCE &ControleICMSCE();
void ControleICMSCEDestroy();

}
