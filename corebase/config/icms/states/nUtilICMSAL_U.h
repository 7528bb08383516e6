/*
 * Maps the columns of Alagoas's option table to getters and limits the fiscal operations an
 * establishment may use. The key must be set before a getter is asked, by hand or through the
 * constructor that takes it.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSAL_U {

/// The ICMS options of Alagoas.
class TnUtilICMSAL : public nUtilICMS_U::TnUtilICMSOperacoes {
public:
    TnUtilICMSAL() : TnUtilICMSOperacoes("AL") {}
    // Abrir reads the rows at once, even if the object is never asked.
    TnUtilICMSAL(int64_t empresa, int64_t estab, TDateTime data) : TnUtilICMSAL() { Abrir(empresa, estab, data); }
    bool EhOptanteICMSAL() { return EhOptante(); }

    N_GETTER(int64_t, ApuraICMSAL);
    N_GETTER(int64_t, RegimeApuracao);
    // The column is named only where it differs from the getter's name.
    N_GETTER(int64_t, PeriodoApuracao, .Coluna = "PERIODOAPUICMSAL");
    N_GETTER(int64_t, PorteEmpresa);
    N_GETTER(int64_t, TipoEstabelecimento);
    N_GETTER(QString, EstimativaFiscal);
    N_GETTER(double, ValorEstimativaFiscal);
    N_GETTER(int64_t, CodigoTabelaCtbFisEstFiscal);
    N_IMPOSTO(ICMS);
    N_IMPOSTO(DIFA);
    N_IMPOSTO(SubTribut);
    N_GETTER(QString, RegraQtdeFunc);
    N_GETTER(QString, CriterioApuracao);
    N_GETTER(QString, ControleInventario);
    N_GETTER(QString, CalculoEstoque);
    N_GETTER(QString, MedidorEnergia);
    N_GETTER(QString, ObservOpcaoICMSAL);

    // Both ends count: 5780 and 5795 pass, while 5781 to 5794 don't.
    bool ValidarCodigoOperacaoFis() override { return OperacaoEntre(5521, 5780) || OperacaoEntre(5795, 5905); }
};

TnUtilICMSAL &ControleICMSAL();
void ControleICMSALDestroy();

}
