/*
 * Saves or settles master and detail records before something else depends on them. Masters are
 * reached through DmMaster and details through GetDetalhes, recursively, so deeper levels are
 * covered too. False from the saving functions means that the caller must not go on.
 */
#include "nMestre.h"
#include "nDMClientDataSet.h"

bool GravarMestre(const TnDMClientDataSet &detalhe)
{
    TnDMClientDataSet *mestre = detalhe.DmMaster();
    // Without a master, or without a form to save it by, there is nothing to wait for.
    if (!mestre || !mestre->Form())
        return true;
    if (mestre->nClientDataSet.IsEmpty())
        mestre->nClientDataSet.Edit(); // begins the row to which the new one will belong
    return mestre->Form()->Gravar();
}

void LargarDetalhes(const TnDMClientDataSet &mestre)
{
    for (int i = 0; i < mestre.DetalheCount(); ++i) {
        TnDMClientDataSet &detalhe = *mestre.GetDetalhes(i);
        detalhe.nClientDataSet.CheckBrowseMode();
        LargarDetalhes(detalhe);
    }
}

bool EmEdicao(const TnDMClientDataSet &cadastro)
{
    // One dataset in edit mode at whatever depth is enough, and the search stops there.
    bool sim = cadastro.nClientDataSet.Editando();
    for (int i = 0; i < cadastro.DetalheCount() && !sim; ++i)
        sim = EmEdicao(*cadastro.GetDetalhes(i));
    return sim;
}

// When set, this does the saving for GravarAntesDeMostrar in place of the form's own Gravar.
std::function<bool(TnDMClientDataSet &)> FOnGravarTudo;

bool GravarAntesDeMostrar(TnDMClientDataSet &cadastro)
{
    if (!cadastro.Form() || !EmEdicao(cadastro))
        return true;
    ShowForm(cadastro); // what is wrong is told where it can be mended
    return FOnGravarTudo ? FOnGravarTudo(cadastro) : cadastro.Form()->Gravar();
}
