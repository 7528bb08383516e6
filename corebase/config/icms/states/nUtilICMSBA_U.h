#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSBA_U {

/// The ICMS options of Bahia.
class TnUtilICMSBA : public nUtilICMS_U::TnUtilICMSDataFinal {
public:
    TnUtilICMSBA() : TnUtilICMSDataFinal("BA") {}
    bool EhOptanteICMSBA() { return EhOptante(); }

    N_GETTER(TDateTime, DataIcmsBA);
    N_GETTER(QString, ApuraIcmsBA);
    N_GETTER(int64_t, RegimeApuracao);
    N_GETTER(bool, EntregaCSDMA);
    N_GETTER(QString, RegraQtdFuncAtiv);
    N_GETTER(int64_t, PeriodoApuIcmsBA);
    N_GETTER(int64_t, PorteEmpresa);
    N_GETTER(int64_t, TipoEstabelecimento);
    N_IMPOSTO(ICMS);
    N_IMPOSTO(SubTribut);
    N_IMPOSTO(DIFA);
    N_IMPOSTO(FundoPob);
    N_IMPOSTO(Desenv);
    N_GETTER(int64_t, ClassePercICMSIncentivo);
    N_GETTER(int64_t, CodigoPercDescAntec);
    N_GETTER(TDateTime, DataFimDesenv);
    N_GETTER(int64_t, AntecipacaoTribParcial, .Coluna = "ANTECIPACAOTRIB");
    N_GETTER(QString, ObservOpcaoIcmsBA);

    /// The DESENVOLVE incentive of the establishment's class, as a fraction.
    double PercentualICMSIncentivoDesenvolve();
    /// What remains to be paid after the discount for paying in advance, as a fraction; 0 without a known discount code.
    double PercentualDescontoAntecipacao();
};

TnUtilICMSBA &ControleICMSBA();
void ControleICMSBADestroy();

}
