#include "nClasses.h"

/// Purchases, stock and the cost of works.
N_PACOTE(builddesk) { pacote.Declaracoes(); }
