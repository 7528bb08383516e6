#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSES_U {

/// The ICMS options of Espírito Santo.
class TnUtilICMSES : public nUtilICMS_U::TnUtilICMSDataFinal {
public:
    TnUtilICMSES() : TnUtilICMSDataFinal("ES") {}
    bool EhOptanteICMSES() { return EhOptante(); }

    N_GETTER(TDateTime, DataICMSES);
    N_GETTER(int64_t, ApuraICMSES);
    N_GETTER(QString, ATIVIDADEECONOMICA);
    N_GETTER(QString, DECLARACAOCOMB);
    N_GETTER(QString, REGIMERECOLHIMENTO);
    N_GETTER(int64_t, REGIMEAPURACAO, .Padrao = 2);
    N_GETTER(int64_t, PORTEEMPRESA);
    N_GETTER(int64_t, TIPOESTABELECIMENTO);
    N_GETTER(int64_t, PERIODOAPUICMSES, .Padrao = 3);
    N_GETTER(QString, SUBSTITUTOTRIBUTARIO);
    N_GETTER(int64_t, APURACAOCIAPC);
    N_GETTER(QString, REGRAQTDEFUNC);
    N_GETTER(QString, REGRATOTALFOLHAFUNC);
    N_IMPOSTO_MAIUSCULO(ICMS);
    N_IMPOSTO_MAIUSCULO(SUBTRIBUT);
    N_IMPOSTO_MAIUSCULO(DIFA);
    N_IMPOSTO_MAIUSCULO(FUNDAP);
    N_GETTER(QString, OBSERVOPCAOICMSES);

    /// The special debits of both incentives by tax. Its parameters are company, establishment, first and last date.
    static QString SQLDebitosCOMPETE_INVEST();
};

TnUtilICMSES &ControleICMSES();
void ControleICMSESDestroy();

}
