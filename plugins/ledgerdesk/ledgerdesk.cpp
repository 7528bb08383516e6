#include "nClasses.h"

/// The chart of accounts and what else accounting entries read.
N_PACOTE(ledgerdesk) { pacote.Declaracoes(); }
