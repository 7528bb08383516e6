#include "nClasses.h"

/// The lists from which links choose addresses, districts, streets and street types.
N_PACOTE(realtyaddress) { pacote.Declaracoes(); }
