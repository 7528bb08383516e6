#pragma once
#include "nDateTime.h"
#include <functional>

class TField;

/// While it exists, what a person leaves out of a date comes from this period, not from today: "15" is the first 15th in it.
class TnPeriodoDigitado {
public:
    struct TnPeriodo {
        TDateTime De, Ate; ///< without an end it is open, and takes the first such day from its beginning on
        /// A day and month outside it are those of the year in which it begins, not the nearest ones.
        bool NoMesmoAno = false;
        /// Else those of the year before or after it where they are so few months from today, or from its end.
        int MesesAtras = 0, MesesAdiante = 0;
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
