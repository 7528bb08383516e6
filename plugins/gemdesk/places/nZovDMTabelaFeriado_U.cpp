#include "nCalendario.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nExcecoes.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nZovDMTabelaFeriado_U {

/// A table of holidays, which establishments of a town share, with its days on a tab.
class TnZovDMTabelaFeriado : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnZovDMFeriado", ChavePrimaria());
        form.CriarToolButton(
                "Criar Feriados", "Incluir os feriados nacionais de um ano", "F6", [this] { CriarFeriadosClick(); }, "calendario")
            .SetEnabled(ActionFormLigada(nActFInserir));
    }

private:
    void CriarFeriadosClick()
    {
        ExigirDireitoEm(*this, ndAlterar);
        nClientDataSet.CheckBrowseMode();
        if (nClientDataSet.IsEmpty())
            throw Exception("Inclua primeiro a tabela.");
        QString ano = FormatDateTime("yyyy", Date());
        if (!nInputQuery("Criar Feriados", "Informe o Ano", ano))
            return;
        if (ano.toInt() < 1900 || ano.toInt() > 2099)
            throw Exception("Informe o ano com quatro algarismos.");
        TnTransacao transacao;
        for (const auto &feriado : TCalendario::FeriadosFixos(ano.toInt()))
            Incluir(feriado);
        for (const auto &feriado : TCalendario::PegaFeriados(ano.toInt()))
            Incluir(feriado);
        transacao.Commit();
        AtualizarDM("TnZovDMFeriado");
    }
    /// A day that the table has already keeps its name.
    void Incluir(const TnFeriado &feriado) const
    {
        const Variant tabela = Campo("CODIGOTABFERIADO").AsVariant();
        if (!PegarTemRegistro("FERIADO", "CODIGOTABFERIADO = :TABELA and DATAFERIADO = :DATA", {tabela, feriado.Data}))
            InsertRegistro("FERIADO", "CODIGOTABFERIADO, DATAFERIADO, NOMEFERIADO", {tabela, feriado.Data, feriado.Nome});
    }
};

N_CLASSE(TnZovDMTabelaFeriado);

}
