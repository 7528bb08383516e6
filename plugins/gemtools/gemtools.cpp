#include "nClasses.h"

/// Companies with their histories, rights, and the upkeep of the database.
N_PACOTE(gemtools) { pacote.Declaracoes(); }
