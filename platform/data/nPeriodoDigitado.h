#pragma once
#include "nDateTime.h"
#include <functional>

class TField;

/// What a person leaves out of a date. A day alone is in the month of the date that stands there, else of today. A day and month are
/// this year's; only around New Year the two months on either side belong together: "28/12" in January, "5/1" in December.
/// While it exists, what a field knows beyond that holds too.
class TnPeriodoDigitado {
public:
    struct TnPeriodo {
        TDateTime De, Ate;   ///< what one works in: such a day in it is meant, else the nearest one; without an end it is open
        TDateTime Mostrada;  ///< the date that stands there …
        bool ComAno = false; ///< … whose year takes the place of this year
        TDateTime Desde;     ///< no such day before it: an end's beginning
        bool Comeca = false; ///< a list's beginning isn't next year's, nor seven months ahead
        bool Vence = false;  ///< a due date isn't six months back
    };
    explicit TnPeriodoDigitado(const TnPeriodo &periodo);
    ~TnPeriodoDigitado();
    TnPeriodoDigitado(const TnPeriodoDigitado &) = delete;

    /// The day of the month, with its month or not (0).
    static TDateTime Completar(int dia, int mes);
    /// What is typed into this field belongs to a period that its registry knows.
    static void Usar(TField &data, std::function<TnPeriodo()> periodo);

private:
    static thread_local TnPeriodo periodo;
    const TnPeriodo antes;
};
