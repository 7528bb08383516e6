#include "nClasses.h"

/// The registries of the real-estate business: properties and developments, what belongs to a person, tables and settings.
N_PACOTE(realtydesk) { pacote.Declaracoes(); }
