/*
 * Reads the ICMS options of SC, where the day of exit still counts as opted in. Plain getters load
 * the option when asked, but the checks of an operation use the regime of the last load, so a new
 * date or establishment needs such a question in between.
 */
#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSSC_U {

/// The ICMS options of Santa Catarina.
class TnUtilICMSSC : public nUtilICMS_U::TnUtilICMSOperacoes {
public:
    TnUtilICMSSC() : TnUtilICMSOperacoes("SC") {}
    TnUtilICMSSC(int64_t empresa, int64_t estab, TDateTime data) : TnUtilICMSSC() { Abrir(empresa, estab, data); }
    bool EhOptanteICMSSC() { return EhOptante(); }

    N_GETTER(int64_t, RegimeApuracao);
    N_GETTER(int64_t, PeriodoApuracao, .Coluna = "PERIODOAPUICMSSC");
    N_GETTER(int64_t, TipoEstabelecimento);
    N_GETTER(int64_t, GetTabCtbOpcao, .Coluna = "CODIGOTABCTBFIS");
    N_GETTER(int64_t, GetTabCtbEstFiscal, .Coluna = "CODIGOTABELACTBFISESTFISCAL");
    N_GETTER(double, GetValorMensalEstFis, .Coluna = "VALORMENSALESTFISCAL");
    N_IMPOSTO(ICMS);
    N_IMPOSTO(DIFA);
    N_GETTER(int64_t, ClassifVencimentoDIFA, .Coluna = "CLASSIFVCTODIFA");
    N_GETTER(int64_t, CODIGOIMPOSTOSUBTRIBUT);
    N_GETTER(int64_t, VariacaoImpostoSubTribut);
    N_GETTER(int64_t, ClassfVencimentoSubTrib, .Coluna = "CLASSIFVCTOSUBTRIBUT");
    N_GETTER(bool, ApurarProdec);
    N_GETTER(bool, ConsolidacaoAutomatica);
    N_GETTER(bool, FracionarIcmsDez);
    N_GETTER(QString, NumeroAcordoIcmsFrac);
    N_GETTER(int64_t, FormaDRCST, .Coluna = "APURARDRCST"); ///< 1 by establishment, 2 consolidated

    // Holds for 1 and for 2; without an option FormaDRCST is 0 and both questions answer no.
    bool ApurarDRCST() { return FormaDRCST() == 1 || ApurarDRCSTConsolidado(); }
    bool ApurarDRCSTConsolidado() { return FormaDRCST() == 2; }
    bool GetApurarDRCSTConsolidado() { return ApurarDRCSTConsolidado(); }
    // Needs an option as well as the date; asking EhOptante also loads the option.
    bool EhReferenciaAgosto2013() { return EhOptante() && DataOpcao >= EncodeDate(2013, 8, 1); }
    // Looks at the date alone, so it also holds for an establishment that does not opt in.
    bool EhReferenciaJaneiro2014() const { return DataOpcao >= EncodeDate(2014, 1, 1); }

    // By the regime that the last question found: ask EhOptanteICMSSC first.
    bool ValidarCodigoOperacaoFis() override;
    // Asks the table only: 57320 passes here under regime 2 though ValidarCodigoOperacaoFis
    // refuses it, and 990 the other way round.
    bool ValidarOperacaoFisRegimeApuracaoDIME2006() const;
};

TnUtilICMSSC &ControleICMSSC();
void ControleICMSSCDestroy();

}
