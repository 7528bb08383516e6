/*
 * Asks a person for the date from which data hold and checks it against the latest row of a
 * history table. Validar runs the loop: Recusa queries max(DATAHISTORICO), and a refusal leads
 * back to the question until a date passes or none is given.
 */
#include "nDataHistorico.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFrmDlgScrollBox.h"
#include "nUtilDB.h"

TDateTime PerguntarDataHistorico(TDateTime proposta)
{
    TnFrmDlgScrollBox pedido("Gravar Histórico Informações Alteradas");
    pedido.Texto = "Informe a data inicial de vigência das informações.";
    TnpqParamItem data = pedido.AddParam(
        "pData", {{"Tipo", "TnDateField"}, {"Dicionario", "DICDATA"}, {"DisplayLabel", "Data Histórico"}, {"Required", true}});
    if (proposta)
        data = proposta;
    return pedido.ShowModal() ? data.AsDate() : TDateTime();
}

QString TnHistoricoDatado::Recusa(TDateTime data) const
{
    const TDateTime ultima = PegarValorCampo(Tabela, "max(DATAHISTORICO)", Condicao, Valores).AsDateTime();
    // The latest day itself passes: with 10/01/2024 stored, 10/01/2024 is accepted and 09/01/2024
    // refused.
    if (ultima <= data)
        return {};
    return QString("Existem Históricos de alterações para este %1 com data superior.\r\nInforme uma data maior ou igual a \"%2\".")
        .arg(DeQuem, FormatDateTime("dd/mm/yyyy", ultima));
}

bool TnHistoricoDatado::Validar(TDateTime &data) const
{
    while (data) {
        const QString recusa = Recusa(data);
        if (recusa.isEmpty())
            return true;
        // Answer 0 is "Informar Data"; any other one empties the caller's date too, which ends the
        // loop.
        data = nMessageDlg(recusa, mtConfirmation, {"Informar Data", "Cancelar"}) == 0 ? PerguntarDataHistorico() : TDateTime();
    }
    return false;
}
