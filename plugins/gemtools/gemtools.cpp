#include "nClasses.h"
#include "nDireitoUsuario.h"
#include "nVKDDPEstatistica_U.h"
#include "nZovDMSelecao_U.h"
#include "nZovDireitoUsuario.h"
#include "nZovLGPD.h"

/// Companies with their histories, rights, and the upkeep of the database.
N_PACOTE(gemtools)
{
    nZovDMSelecao_U::InstalarSelecao(pacote);
    DireitoUsuario().FOnGerarPrincActionMods[npmnZov] = nZovDoGerarPrincAction;
    pacote.AoSair([] { DireitoUsuario().FOnGerarPrincActionMods.erase(npmnZov); });
    pacote.Dicionario("vyk.toml");
    RegistrarLGPD(pacote);
    nVKDDPEstatistica_U::RegistrarEstatisticas(pacote);
    pacote.Declaracoes();
}
