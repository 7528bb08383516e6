/*
 * Keeps the small copy of a photo in step with the large one: a change sets a flag, and the next
 * post renews or clears the copy.
 */
#include "realtymenuDMFotos_U.h"
#include "nMestre.h"
#include "nProgresso.h"
#include "zIriSFuncoes_U.h"

using namespace zIriSFuncoes_U;

namespace realtymenuDMFotos_U {

void TnDMFotos::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    TField &foto = Campo("FOTOGRANDE");
    foto.OnChange = [this](TField &) { fotoMudou = true; };
    foto.Definicao.OnButtonClick = [this](TField &) { nSpeedButtonOnClick(); };
}

void TnDMFotos::nSpeedButtonOnClick()
{
    // Without open rows the master is saved first, and loading goes on only if that opened them.
    if (!nClientDataSet.Active() && !(GravarMestre(*this) && nClientDataSet.Active()))
        return;
    const auto progresso = CriarProgresso();
    progresso->SetProgressoVisivel(0);
    SelecionarMultiplasFotosClick(Campo("FOTOGRANDE"), progresso.get());
}

void TnDMFotos::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    // Reading the flag also resets it, so a post that changes other fields leaves the copy alone.
    if (!std::exchange(fotoMudou, false))
        return;
    if (Campo("FOTOGRANDE").IsNull())
        EdClearField("FOTOPEQUENA");
    else
        CriarFotoPequena(nClientDataSet);
}

void TnDMFotos::nClientDataSetAfterCancel()
{
    TnDMClientDataSet::nClientDataSetAfterCancel();
    fotoMudou = false;
}

N_CLASSE_COMO(TnMobDMEmpreendimentoFoto, TnDMFotos);
N_CLASSE_COMO(TnMobDMIMOVELVISTORIAFOTO, TnDMFotos);

}
