#include "nClasses.h"

/// An office's view of its own work.
N_PACOTE(orgdesk) { pacote.Declaracoes(); }
