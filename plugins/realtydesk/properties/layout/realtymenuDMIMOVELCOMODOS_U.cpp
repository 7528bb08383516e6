/*
 * Keeps a line with the number of rooms of each kind below the form. It is written anew after
 * set-up, a post, a move to another row and a close.
 */
#include "realtymenuDMIMOVELCOMODOS_U.h"
#include "nUtilDB.h"
#include "realtymenuSSql_U.h"

namespace realtymenuDMIMOVELCOMODOS_U {

void TnMobDMIMOVELCOMODOS::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    MostrarResumo();
}

void TnMobDMIMOVELCOMODOS::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    MostrarResumo();
}

void TnMobDMIMOVELCOMODOS::nClientDataSetAfterScroll()
{
    TnDMClientDataSet::nClientDataSetAfterScroll();
    MostrarResumo();
}

void TnMobDMIMOVELCOMODOS::nClientDataSetAfterClose()
{
    TnDMClientDataSet::nClientDataSetAfterClose();
    MostrarResumo();
}

void TnMobDMIMOVELCOMODOS::MostrarResumo()
{
    if (!Form())
        return;
    // The counts come from a query, not from the rows held in memory.
    const auto tipos =
        ExecutarSQL(realtymenuSSql_U::SelectTipoComodosImovel(), {Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOIMOVEL").AsInteger()});
    QStringList partes;
    tipos->ForEach(
        [&] { partes << QString(" %1 %2").arg((*tipos)["QUANTIA"].AsString(), (*tipos)["TIPOSCOMODOS_"].AsString().trimmed()); });
    // Two kinds give " 2 Quarto +  1 Sala."; no rooms give an empty text without the full stop.
    Form()->SetMensagemTotais(partes.isEmpty() ? QString() : partes.join(" + ") + u'.');
}

N_CLASSE(TnMobDMIMOVELCOMODOS);

}
