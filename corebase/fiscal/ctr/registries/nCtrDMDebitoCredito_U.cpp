/*
 * Loads the settlements of one debit into a read-only list and works out what they leave open.
 * Posting the copied debit sets it going: both datasets are emptied, the descendant's query fills
 * cdsCredito, and cdsTotal gets its one row. The form's totals are matched to the fields of
 * cdsTotal by position, so both have to keep the same order.
 */
#include "nCtrDMDebitoCredito_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nCtrDMDebitoCredito_U {

void TnCtrDMDebitoCredito::DataModuleCreate()
{
    TnCtrDMJanelaBase::DataModuleCreate();
    CriarLista(cdsCredito,
               {{"ChaveDebito", ftInteger},
                {"Seq", ftInteger, "Crédito"},
                {"DataPagamento", ftDate, "Data Pagamento"},
                {"ValorCredito", ftFMTBcd, "Valor Crédito"},
                {"ValorJuros", ftFMTBcd, "Valor Juros"},
                {"ValorMulta", ftFMTBcd, "Valor Multa"},
                {"ObservCredito", ftString, "Observação", 50}});
    CriarLista(
        cdsTotal,
        {{"ValorDebito", ftFMTBcd, "Valor Débito"}, {"ValorCredito", ftFMTBcd, "Valor Total Crédito"}, {"Saldo", ftFMTBcd, "Saldo"}});
}

void TnCtrDMDebitoCredito::DepoisConfigurar(TnFormulario &form)
{
    TnCtrDMJanelaBase::DepoisConfigurar(form);
    form.SetMensagemTotais("Lançamentos de Crédito");
    for (int i = 0; i < cdsTotal.FieldCount(); ++i)
        form.CriarTotal(cdsTotal.Fields(i).Caption());
    MostrarTotais();
}

void TnCtrDMDebitoCredito::MostrarTotais()
{
    // Without a form the loop ends at once, so the debit can be loaded with no window open.
    for (int i = 0; Form() && i < cdsTotal.FieldCount(); ++i)
        Form()->SetTotal(Form()->Totais()[size_t(i)].Name, Dinheiro(cdsTotal.Fields(i).AsFloat()));
}

void TnCtrDMDebitoCredito::nClientDataSetAfterPost()
{
    TnCtrDMJanelaBase::nClientDataSetAfterPost();
    CarregarCredito();
}

void TnCtrDMDebitoCredito::LimparDados()
{
    EmptyDataSetCDS(cdsCredito);
    EmptyDataSetCDS(cdsTotal);
}

void TnCtrDMDebitoCredito::CarregarCredito()
{
    LimparDados();
    CopyDataCDS(*ExecutarSQLReadOnly(GetSQLCredito()), cdsCredito);
    cdsCredito.First();
    const double debito = Campo("ValorDebito").AsFloat(), creditos = cdsCredito.Agregar("SUM(ValorCredito)").AsFloat();
    // A debit of 100.00 with settlements of 30.00 and 50.00 gives 100, 80 and 20; rounding removes
    // what the subtraction of doubles may leave behind the cents.
    cdsTotal.AppendRecord({debito, creditos, RoundValor(debito - creditos)});
    MostrarTotais();
}

}
