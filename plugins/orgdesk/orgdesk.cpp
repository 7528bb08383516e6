#include "nClasses.h"
#include "nOrgDPControlesTempoImpressao_U.h"

/// An office's view of its own work.
N_PACOTE(orgdesk)
{
    pacote.Dicionario("organizacional.toml");
    nOrgDPControlesTempoImpressao_U::Registrar(pacote);
    pacote.Declaracoes();
}
