#include "nClasses.h"

/// Bank statements and their reconciliation.
N_PACOTE(ledgermatch) { pacote.Declaracoes(); }
