/*
 * Maps the columns of Amapá's option table to getters, some with a default other than zero. It
 * doesn't override ValidarCodigoOperacaoFis, so every fiscal operation is accepted.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSAP_U {

/// The ICMS options of Amapá.
class TnUtilICMSAP : public nUtilICMS_U::TnUtilICMSOperacoes {
public:
    TnUtilICMSAP() : TnUtilICMSOperacoes("AP") {}
    TnUtilICMSAP(int64_t empresa, int64_t estab, TDateTime data) : TnUtilICMSAP() { Abrir(empresa, estab, data); }
    bool EhOptanteICMSAP() { return EhOptante(); }

    // The date stored in the option's row, whereas DataOpcao is the date being asked about.
    N_GETTER(TDateTime, DataOpcaoValida, .Coluna = "DATAICMSAP");
    // Padrao is the answer while the establishment doesn't opt in, so a 1 here doesn't prove that
    // an option exists.
    N_GETTER(int64_t, RegimeApuracao, .Padrao = 1);
    N_GETTER(int64_t, PeriodoApuracao, .Coluna = "PERIODOAPUICMSAP", .Padrao = 1);
    N_GETTER(int64_t, EscritaContabil, .Padrao = 2);
    N_GETTER(int64_t, InscrCentralizada, .Padrao = 2);
    // The tax getters say Imp where the columns say IMPOSTO, so each column is given.
    N_GETTER(int64_t, CodigoImpICMS, .Coluna = "CODIGOIMPOSTOICMS");
    N_GETTER(int64_t, VariacaoImpICMS, .Coluna = "VARIACAOIMPOSTOICMS");
    N_GETTER(int64_t, CodigoImpSubTribut, .Coluna = "CODIGOIMPOSTOSUBTRIBUT");
    N_GETTER(int64_t, VariacaoImpSubTribut, .Coluna = "VARIACAOIMPOSTOSUBTRIBUT");
    N_GETTER(int64_t, CodigoImpDIFA, .Coluna = "CODIGOIMPOSTODIFA");
    N_GETTER(int64_t, VariacaoImpDIFA, .Coluna = "VARIACAOIMPOSTODIFA");
    N_GETTER(QString, RegraQtdeFunc);
    N_GETTER(QString, RegraCaixaBanco, .Coluna = "REGRACAIXABANCOINICIO");
    N_GETTER(QString, ObservacaoICMSAP, .Coluna = "OBSERVOPCAOICMSAP");
};

TnUtilICMSAP &ControleICMSAP();
void ControleICMSAPDestroy();

}
