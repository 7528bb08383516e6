/*
 * Shows a set of parameters as a modal dialog, or read-only above a form. OnCloseQuery runs only
 * after the parameters' own checks have passed.
 */
#include "nFrmDlgScrollBox.h"
#include "nDialogos.h"

bool TnFrmDlgScrollBox::ShowModal() { return SolicitarParametros(*this, caption); }

void TnFrmDlgScrollBox::ValidarDado()
{
    TnpqPowerParam::ValidarDado();
    if (OnCloseQuery)
        OnCloseQuery();
}

TnControleColuna &DisplayParamsMake(TnpqPowerParam &params, TnFormulario &form, const QString &titulo)
{
    return form.Cabecalho.emplace_back(TnControleColuna{.Dados = &params.Dados(), .Titulo = titulo});
}
