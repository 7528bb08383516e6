#include "nClasses.h"

/// Sales and the ways into the sales engine.
N_PACOTE(salesdesk) { pacote.Declaracoes(); }
