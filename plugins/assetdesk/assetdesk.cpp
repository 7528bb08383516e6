#include "nClasses.h"
#include "nPatDMControles_U.h"

/// Fixed assets and the ways into their engine.
N_PACOTE(assetdesk)
{
    pacote.Dicionario("patrimonio.toml");
    pacote.Incluir("corebase_assets");
    pacote.Declaracoes();
    nPatDMControles_U::RegistrarControlesPat();
}
