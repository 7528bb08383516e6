#include "nClasses.h"

/// Currencies, indexes and their quotations.
N_PACOTE(currencies) { pacote.Declaracoes(); }
