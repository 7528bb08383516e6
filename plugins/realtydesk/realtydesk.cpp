#include "nClasses.h"

/// The registries of the real-estate business: what belongs to a person, places, banks.
N_PACOTE(realtydesk) { pacote.Declaracoes(); }
