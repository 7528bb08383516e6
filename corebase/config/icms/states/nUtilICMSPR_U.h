/*
 * Reads the ICMS options of PR and declares the check of an operation, which depends on the regime
 * in force; the day of exit still counts as opted in.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSPR_U {

/// The ICMS options of Paraná.
class TnUtilICMSPR : public nUtilICMS_U::TnUtilICMSOperacoes {
public:
    TnUtilICMSPR() : TnUtilICMSOperacoes("PR") {}
    TnUtilICMSPR(int64_t empresa, int64_t estab, TDateTime data) : TnUtilICMSPR() { Abrir(empresa, estab, data); }
    bool EhOptanteICMSPR() { return EhOptante(); }

    N_GETTER(int64_t, RegimeApuracao);
    N_GETTER(int64_t, GetTabCtbOpcao, .Coluna = "CODIGOTABCTBFIS");
    N_GETTER(int64_t, PeriodoApuCIAP);
    N_GETTER(int64_t, PeriodoApuracao, .Coluna = "PERIODOAPUICMSPR");
    N_IMPOSTO(ICMS);
    // The short names with ST cannot come from N_IMPOSTO, which uses one name for getter and
    // column.
    N_GETTER(int64_t, CodigoImpostoST, .Coluna = "CODIGOIMPOSTOSUBTRIBUT");
    N_GETTER(int64_t, VariacaoImpostoST, .Coluna = "VARIACAOIMPOSTOSUBTRIBUT");
    N_IMPOSTO(DIFA);
    N_GETTER(bool, GeraSisCred);
    N_GETTER(bool, ApuraADRCST);
    N_GETTER(QString, RegimeEspecial);
    N_GETTER(bool, CentroDistribuicao);
    N_GETTER(int64_t, TipoReaverImposto);

    // Set CodigoOperacaoFis first; the check reads it from the object.
    bool ValidarCodigoOperacaoFis() override;
};

TnUtilICMSPR &ControleICMSPR();
void ControleICMSPRDestroy();

}
