#pragma once
#include "nDateTime.h"

/// While it exists, what a person leaves out of a date comes from this period, not from today: "15" is the first 15th in it.
class TnPeriodoDigitado {
public:
    /// Without a beginning it changes nothing; without an end the period is open. A day and month outside it are the nearest ones, or
    /// with "noMesmoAno" those of the year in which it begins.
    TnPeriodoDigitado(TDateTime de, TDateTime ate, bool noMesmoAno = false);
    ~TnPeriodoDigitado();
    TnPeriodoDigitado(const TnPeriodoDigitado &) = delete;

    /// The day of the month, with its month or not (0).
    static TDateTime Completar(int dia, int mes);

private:
    struct TnPeriodo {
        TDateTime De, Ate;
        bool NoMesmoAno = false;
    };
    static thread_local TnPeriodo periodo;
    const TnPeriodo antes;
};
