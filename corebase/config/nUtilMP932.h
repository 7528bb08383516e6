#pragma once
#include "nDateTime.h"

namespace nUtilMP932 {

/// The months of 2020 in which MP 932 reduced the contributions to third parties, such as SENAR.
class TnUtilMP932 {
public:
    static bool PeriodoValido(TDateTime periodo) { return YearOf(periodo) == 2020 && MonthOf(periodo) >= 4 && MonthOf(periodo) <= 6; }
    /// For what a producer receives for rural production.
    static bool PeriodoValido(TDateTime periodo, int tipoComercializacao, int gpsOrigem)
    {
        return PeriodoValido(periodo) && tipoComercializacao != 7 && (gpsOrigem == 3 || gpsOrigem == 5 || gpsOrigem == 6);
    }
    /// For a payment to a third party (TERCEIROPGTO.GPSORIGEM): it must be a rural producer.
    static bool PeriodoValido(TDateTime periodo, int tipoGPSOrigem) { return PeriodoValido(periodo) && tipoGPSOrigem == 2; }
};

}
