/*
 * Reads the ICMS options of PA and checks an operation by its code range; the day of exit still
 * counts as opted in.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSPA_U {

/// The ICMS options of Pará.
class TnUtilICMSPA : public nUtilICMS_U::TnUtilICMSOperacoes {
public:
    TnUtilICMSPA() : TnUtilICMSOperacoes("PA") {}
    TnUtilICMSPA(int64_t empresa, int64_t estab, TDateTime data) : TnUtilICMSPA() { Abrir(empresa, estab, data); }
    bool EhOptanteICMSPA() { return EhOptante(); }

    N_GETTER(int64_t, RegimeApuracao);
    N_GETTER(int64_t, TipoTributacao);
    N_GETTER(int64_t, TipoEscrituracao);
    N_GETTER(int64_t, AnexoI);
    N_GETTER(int64_t, PorteEmpresa);
    N_GETTER(int64_t, TipoEstabelecimento);
    N_GETTER(int64_t, PeriodoApuracao, .Coluna = "PERIODOAPUICMSPA");
    N_IMPOSTO(ICMS);
    N_GETTER(int64_t, CodigoImpostoST, .Coluna = "CODIGOIMPOSTOSUBTRIBUT");
    N_GETTER(int64_t, VariacaoImpostoST, .Coluna = "VARIACAOIMPOSTOSUBTRIBUT");
    // The spelling differs from the column's, so the column has to be given.
    N_GETTER(QString, RegraAutrasReceitas, .Coluna = "REGRAOUTRASRECEITAS");
    N_GETTER(QString, ObservOpcaoICMSPA);

    // Both ends count: 4100 and 4494 pass, 4099 and 4495 do not. No option is asked for, so the
    // caller only sets CodigoOperacaoFis.
    bool ValidarCodigoOperacaoFis() override { return OperacaoEntre(4100, 4494); }
};

TnUtilICMSPA &ControleICMSPA();
void ControleICMSPADestroy();

}
