/*
 * Reads the ICMS options of MG, some with a default for whoever does not opt in; the day of exit
 * already counts as out.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSMG_U {

/// The ICMS options of Minas Gerais.
class TnUtilICMSMG : public nUtilICMS_U::TnUtilICMSDataFinal {
public:
    TnUtilICMSMG() : TnUtilICMSDataFinal("MG") {}
    bool EhOptanteICMSMG() { return EhOptante(); }

    N_GETTER(TDateTime, DataICMSMG);
    N_GETTER(int64_t, ApuraICMSMG);
    N_GETTER(int64_t, RegimeApuracao, .Padrao = 2);
    // The column has another name than the getter, so it is given; renaming the getter must leave
    // it as it is.
    N_GETTER(int64_t, RegimeEspecial, .Coluna = "REGIMEESPFISCALIZACAO", .Padrao = 1);
    // A stored 1 reads as true, but the letter S reads as false.
    N_GETTER(bool, UtilizaDesconto);
    N_GETTER(double, PercentualDesconto);
    N_GETTER(double, ValorDesconto);
    N_GETTER(bool, DetalhaOutrosImpostos);
    N_GETTER(QString, RegimeRecolhimento);
    N_GETTER(int64_t, PorteEmpresa);
    N_GETTER(int64_t, TipoEstabelecimento);
    N_GETTER(int64_t, PeriodoApuICMSMG, .Padrao = 3);
    N_GETTER(bool, EscritCentralizada);
    N_IMPOSTO(ICMS);
    N_IMPOSTO(DIFA);
    N_IMPOSTO(SUBTRIBUT);
    N_IMPOSTO(FEM);
    N_IMPOSTO(RECALIQ);
    N_IMPOSTO(RecEfetivo);
    N_GETTER(QString, ObservOpcaoICMSMG);
};

TnUtilICMSMG &ControleICMSMG();
void ControleICMSMGDestroy();

}
