#include "nClasses.h"

/// Fiscal registries and the ways into the fiscal engines.
N_PACOTE(fiscaldesk) { pacote.Declaracoes(); }
