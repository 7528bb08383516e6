#include "nDataHistorico.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nUtilDB.h"

TDateTime PerguntarDataHistorico()
{
    TnpqPowerParam pedido;
    const TnpqParamItem data = pedido.AddParam("pData",
                                               {{"Tipo", "TnDateField"},
                                                {"Dicionario", "DICDATA"},
                                                {"DisplayLabel", "Data Histórico"},
                                                {"Hint", "Informe a data inicial de vigência das informações."},
                                                {"Required", true}});
    return SolicitarParametros(pedido, "Gravar Histórico Informações Alteradas") ? data.AsDate() : TDateTime();
}

QString TnHistoricoDatado::Recusa(TDateTime data) const
{
    const TDateTime ultima = PegarValorCampo(Tabela, "max(DATAHISTORICO)", Condicao, Valores).AsDateTime();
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
        data = nMessageDlg(recusa, mtConfirmation, {"Informar Data", "Cancelar"}) == 0 ? PerguntarDataHistorico() : TDateTime();
    }
    return false;
}
