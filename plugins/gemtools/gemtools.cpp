#include "nClasses.h"
#include "nZovDMSelecao_U.h"

/// Companies with their histories, rights, and the upkeep of the database.
N_PACOTE(gemtools)
{
    nZovDMSelecao_U::InstalarSelecao(pacote);
    pacote.Declaracoes();
}
