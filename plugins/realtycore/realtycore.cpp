#include "nClasses.h"
#include "nControleDireitoUsuario.h"
#include "realtymenuDMSelecao_U.h"
#include "zIriDireitoUsuario.h"

using namespace realtymenuDMSelecao_U;

/// The choice of the office, a right of the agenda, and the plain registries that other modules and links open by name.
N_PACOTE(realtycore)
{
    DireitoUsuario().FOnGerarPrincActionMods[npmnMob] = zIriDireitoUsuario::zIriDoGerarPrincAction;
    OferecerDireitos(pacote, zIriDireitoUsuario::zIriDoGerarPrincAction); // the agenda asks in the other program too
    SetDMSelecao([] { return std::unique_ptr<TnDMSelecao>(std::make_unique<TnMobDMSelecao>()); });
    pacote.AoSair([] {
        SetDMSelecao(nullptr);
        DireitoUsuario().FOnGerarPrincActionMods.erase(npmnMob);
    });
    pacote.Declaracoes();
}
