/*
 * Sets up the grid of origins that a posting run has rejected: its fields, its caption and the
 * button that posts the current line's origin. The values of the calculated fields and the posting
 * itself are left to a descendant.
 */
#include "nDMListaErro_U.h"

namespace nDMListaErro_U {

void TnDMListaErro::Iniciar()
{
    nClientDataSet.AddField("Message", ftString, 150).DisplayLabel = "Mensagem";
    TField &chave = nClientDataSet.AddField("ChaveOrigem", ftString, 30);
    chave.DisplayLabel = "Origem";
    chave.Visible = false;
    nClientDataSet.AddField("Origem", ftString, 15).Calculado = true;
    nClientDataSet.AddField("Nr Lcto", ftString, 20).Calculado = true;
    TnDMClientDataSet::Iniciar();
    // A caption that was set earlier wins over this one.
    if (nClientDataSet.Caption.isEmpty())
        nClientDataSet.Caption = "Lista de Erros";
    nClientDataSet.OnCalcFields = [this](TnClientDataSet &) { nClientDataSetCalcFields(); };
}

void TnDMListaErro::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    ConfigurarActionForm({nActFInserir, nActFAlterar, nActFExcluir, nActFAtualizar}, false);
    const QString caption = "Gerar contabilização do lançamento";
    form.CriarToolButton(caption, caption, "Ctrl+Enter", [this] { actGerarContabil(); }, "executar").Name = "actGerarContabil";
}

}
