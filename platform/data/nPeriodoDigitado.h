#pragma once
#include "nDateTime.h"

/// While it exists, what a person leaves out of a date comes from this period, not from today: "15" is the first 15th in it.
class TnPeriodoDigitado {
public:
    /// Without a beginning it changes nothing; without an end the period is open.
    TnPeriodoDigitado(TDateTime de, TDateTime ate);
    ~TnPeriodoDigitado();
    TnPeriodoDigitado(const TnPeriodoDigitado &) = delete;

    /// The day of the month, with its month or not (0), in the period; else in the period's first month.
    static TDateTime Completar(int dia, int mes);

private:
    const std::pair<TDateTime, TDateTime> antes;
};
