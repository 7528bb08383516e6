#pragma once
#include "nDateTime.h"

/// The n-th business day from a date on, or back from it; the date itself may be the first one. Sundays and the table's
/// holidays are none. Saturdays are none for banks, but count towards the deadlines of labour law.
TDateTime PegarDiaUtil(TDateTime data, bool paraFrente, int64_t tabelaFeriado, bool pularSabado, int n);
