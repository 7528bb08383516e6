#pragma once
#include "nDateTime.h"
#include <functional>

class TField;

/// What a person leaves out of a date: a field only says from which day on, and the first such day from there is meant. Without a field
/// that says so, it is near today. It holds while this exists.
class TnPeriodoDigitado {
public:
    struct TnPeriodo {
        TDateTime Dia, DiaEMes; ///< from which day on: for a day alone, and for a day with its month
    };
    explicit TnPeriodoDigitado(const TnPeriodo &periodo);
    ~TnPeriodoDigitado();
    TnPeriodoDigitado(const TnPeriodoDigitado &) = delete;

    /// In the month of this date, or of today, and in its year; from November to February the nearest one.
    static TnPeriodo PertoDe(TDateTime data = {});
    /// In the period that one works in, near the date that is shown. Without an end it goes on to that date, at least to this month's end.
    static TnPeriodo Entre(TDateTime de, TDateTime ate, TDateTime mostrada);
    /// The day of the month, with its month or not (0).
    static TDateTime Completar(int dia, int mes);
    /// What this field's registry knows takes the place of what such a field says; nothing leaves that as it is.
    static void Usar(TField &data, std::function<TnPeriodo()> periodo);

private:
    static thread_local TnPeriodo periodo;
    const TnPeriodo antes;
};
