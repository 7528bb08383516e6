#include "nClasses.h"

/// Standard histories of accounting entries.
N_PACOTE(ledgerhist) { pacote.Declaracoes(); }
