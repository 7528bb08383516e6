#include "nClasses.h"

/// Notices between users, and the chat and projects of the support.
N_PACOTE(helpdesk) { pacote.Declaracoes(); }
