/*
 * Arranges details beside a registry grid by changing the form's layout data and asking for a
 * refresh. The constructor checks the master's type once, and the unchecked cast in
 * ConfigurarDetail relies on that.
 */
#include "nGridMasterDetail.h"
#include "nExcecoes.h"

TnGridMasterDetail::TnGridMasterDetail(TnFormulario &dmMaster) : form(dmMaster)
{
    const TnTipoForm tipo = dmMaster.Modulo.Declaracao().TipoForm;
    if ((tipo != ntfCadGrid && tipo != ntfCadCxGrid) || !dynamic_cast<TnDMClientDataSet *>(&dmMaster.Modulo))
        throw Exception("DM Master deve ser TnFrmCadGrid");
}

TnDMClientDataSet *TnGridMasterDetail::ConfigurarDetail(const QString &classe, const QString &camposLink, const QString &caption)
{
    return static_cast<TnDMClientDataSet &>(form.Modulo).CriarDetalhe(classe, camposLink, caption);
}

void TnGridMasterDetail::ConfigurarMaster(int largura)
{
    form.LarguraMestre = largura;
    form.Atualizar();
}

void TnGridMasterDetail::RetornarMasterNormal()
{
    // Details are only hidden: they stay in the list, and LarguraMestre keeps its value.
    for (TnDetalhe &detalhe : form.Detalhes)
        detalhe.Visible = false;
    form.Atualizar();
}
