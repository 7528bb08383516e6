/*
 * Reads options from one table common to several states and still counts the day of exit as opted
 * in.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSOutros_U {

/// The ICMS options of the states without a table of their own.
class TnUtilICMSOutros : public nUtilICMS_U::TnUtilICMSOperacoes {
public:
    TnUtilICMSOutros() : TnUtilICMSOperacoes("Outros") {}
    // Delegates first, so the base knows its state before Abrir takes the establishment and date.
    TnUtilICMSOutros(int64_t empresa, int64_t estab, TDateTime data) : TnUtilICMSOutros() { Abrir(empresa, estab, data); }
    bool EhOptanteICMSOutros() { return EhOptante(); }

    N_GETTER(int64_t, RegimeApuracao);
    N_GETTER(int64_t, PeriodoApuracao, .Coluna = "PERIODOAPUICMSOUTROS");
    N_GETTER(int64_t, GetTabCtbOpcao, .Coluna = "CODIGOTABCTBFIS");
    N_IMPOSTO(ICMS);
    N_IMPOSTO(DIFA);
};

TnUtilICMSOutros &ControleICMSOutros();
void ControleICMSOutrosDestroy();

}
