#pragma once
#include "nDateTime.h"

struct TnDiaSemanaEFeriado {
    int DiaSemana; ///< 1 Sunday … 7 Saturday
    bool Feriado;
    bool FimDeSemana() const { return DiaSemana == 1 || DiaSemana == 7; }
};

/// By the establishment's table of holidays; one without a table has none.
TnDiaSemanaEFeriado PegarDiaSemanaEFeriado(int64_t empresa, int64_t estab, TDateTime data);
