/*
 * Reads the ICMS options of RJ; none has a default, so without an option the numbers are 0, and
 * the day of exit already counts as out.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSRJ_U {

/// The ICMS options of Rio de Janeiro.
class TnUtilICMSRJ : public nUtilICMS_U::TnUtilICMSDataFinal {
public:
    TnUtilICMSRJ() : TnUtilICMSDataFinal("RJ") {}
    bool EhOptanteICMSRJ() { return EhOptante(); }

    N_GETTER(TDateTime, DataICMSRJ);
    N_GETTER(QString, ApuraICMSRJ);
    N_GETTER(int64_t, RegimeApuracao);
    N_GETTER(int64_t, PeriodoApuCiap);
    N_GETTER(int64_t, PorteEmpresa);
    N_GETTER(int64_t, TipoEstabelecimento);
    N_GETTER(int64_t, EstabPrincipalEstado);
    N_GETTER(int64_t, EstabUnicoNacional);
    N_IMPOSTO(ICMS);
    N_IMPOSTO(ICMSImp);
    N_IMPOSTO(SubTribut);
    N_IMPOSTO(DIFA);
    N_IMPOSTO(FECP);
    N_IMPOSTO(FEEF);
    N_IMPOSTO(Importacao);
    N_IMPOSTO(VariaAliq);
    N_IMPOSTO(ICMSSTFECP);
    N_GETTER(int64_t, GerarDetRegE116PorNF);
    N_GETTER(QString, ObservOpcaoICMSRJ);

    // Only 1 asks for it; 0, which is also the answer without an option, and other numbers do not.
    bool DeveGerarDetRegE116PorNF() { return GerarDetRegE116PorNF() == 1; }
};

TnUtilICMSRJ &ControleICMSRJ();
void ControleICMSRJDestroy();

}
