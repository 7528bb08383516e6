/*
 * Reads the ICMS options of PB; the day of exit already counts as out.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSPB_U {

/// The ICMS options of Paraíba.
class TnUtilICMSPB : public nUtilICMS_U::TnUtilICMSDataFinal {
public:
    TnUtilICMSPB() : TnUtilICMSDataFinal("PB") {}
    bool EhOptanteICMSPB() { return EhOptante(); }

    N_GETTER(TDateTime, DataICMSPB);
    N_GETTER(int64_t, ApuraICMSPB);
    N_GETTER(int64_t, RegimeApuracao, .Padrao = 2);
    N_GETTER(int64_t, PorteEmpresa);
    N_GETTER(int64_t, TipoEstabelecimento);
    N_GETTER(int64_t, PeriodoApuICMSPB, .Padrao = 3);
    N_IMPOSTO(ICMS);
    N_IMPOSTO(DIFA);
    N_IMPOSTO(SUBTRIBUT);
    // FuncepICMS and FuncepDIFA each have a tax code of their own, so the caller has to pick by
    // the tax at hand.
    N_IMPOSTO(FuncepICMS);
    N_IMPOSTO(FuncepDIFA);
    N_GETTER(QString, ObservOpcaoICMSPB);
};

TnUtilICMSPB &ControleICMSPB();
void ControleICMSPBDestroy();

}
