#include "nClasses.h"

/// Rental contracts and the ways into the rentals engine.
N_PACOTE(rentaldesk) { pacote.Declaracoes(); }
