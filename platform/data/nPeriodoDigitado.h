#pragma once
#include "nDateTime.h"

/// While it exists, what a person leaves out of a date comes from this period, not from today: "15" is the first 15th in it.
class TnPeriodoDigitado {
public:
    struct TnPeriodo {
        TDateTime De, Ate;
        /// A day and month outside it are those of the year in which it begins, not the nearest ones.
        bool NoMesmoAno = false;
        /// What lies ahead, such as a due date: they are next year's where those are so many months off, else today's year's.
        int MesesAdiante = 0;
        /// The date ends what begins here, and doesn't lie before it.
        TDateTime Inicio;
    };
    /// Without a beginning the year is today's; without an end the period is open, and takes the first such day from its beginning on.
    TnPeriodoDigitado(TDateTime de, TDateTime ate) : TnPeriodoDigitado(TnPeriodo{.De = de, .Ate = ate}) {}
    explicit TnPeriodoDigitado(const TnPeriodo &periodo);
    ~TnPeriodoDigitado();
    TnPeriodoDigitado(const TnPeriodoDigitado &) = delete;

    /// The day of the month, with its month or not (0).
    static TDateTime Completar(int dia, int mes);

private:
    static thread_local TnPeriodo periodo;
    const TnPeriodo antes;
};
