#include "nClasses.h"

/// Appointments and their reminders.
N_PACOTE(orgagenda) { pacote.Declaracoes(); }
