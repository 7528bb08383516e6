#include "nClasses.h"

/// What companies and persons are to the authorities.
N_PACOTE(gemdesk) { pacote.Declaracoes(); }
