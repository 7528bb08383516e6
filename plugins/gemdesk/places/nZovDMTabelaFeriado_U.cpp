/*
 * Keeps tables of holidays with their days in a detail, and adds the national holidays of a year
 * at the press of a button. Setting up the form creates the detail and tells its date field from
 * which day a short date is completed. The button then checks the right to alter, settles the
 * pending row and asks for the year before anything is inserted.
 */
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nExcecoes.h"
#include "nFeriadosNacionais.h"
#include "nPeriodoDigitado.h"

namespace nZovDMTabelaFeriado_U {

/// A table of holidays, which establishments of a town share, with its days on a tab.
class TnZovDMTabelaFeriado : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        // In January "25/12" is the new year's; in December next year's are entered.
        TnPeriodoDigitado::Usar(CriarDetalhe("TnZovDMFeriado", ChavePrimaria())->Campo("DATAFERIADO"), [] {
            return TnPeriodoDigitado::TnPeriodo{.DiaEMes = MonthOf(Date()) == 12 ? Date() : EncodeDate(YearOf(Date()), 1, 1)};
        });
        form.CriarToolButton(
                "Criar Feriados", "Incluir os feriados nacionais de um ano", "F6", [this] { CriarFeriadosClick(); }, "calendario")
            .SetEnabled(ActionFormLigada(nActFInserir));
    }

private:
    void CriarFeriadosClick()
    {
        ExigirDireitoEm(*this, ndAlterar);
        // A row still being typed is settled first, so that the test for an empty table and the
        // code used below refer to a settled row.
        nClientDataSet.CheckBrowseMode();
        if (nClientDataSet.IsEmpty())
            throw Exception("Inclua primeiro a tabela.");
        QString ano = FormatDateTime("yyyy", Date());
        if (!nInputQuery("Criar Feriados", "Informe o Ano", ano))
            return;
        // Text that is no number converts to 0 and is refused here together with short years such
        // as "25".
        if (ano.toInt() < 1900 || ano.toInt() > 2099)
            throw Exception("Informe o ano com quatro algarismos.");
        IncluirFeriadosNacionais(Campo("CODIGOTABFERIADO").AsInteger(), ano.toInt());
    }
};

N_CLASSE(TnZovDMTabelaFeriado);

}
