#pragma once
#include "nPeriodoDigitado.h"

class TField;
class TnDMCampos;

/// From which day on a date is meant that is typed into this field without its year.
TnPeriodoDigitado::TnPeriodo PeriodoDe(const TnDMCampos &modulo, const TField &campo);
