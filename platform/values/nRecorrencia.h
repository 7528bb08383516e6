#pragma once
#include "nDateTime.h"
#include <optional>

/// How a series repeats. Its occurrences are counted from 0, and each is computed from the first one, so that a 31st comes
/// back after a shorter month.
struct TnRecorrencia {
    enum TnUnidade { Dias, Semanas, Meses, Anos };
    static constexpr int MaiorIntervalo = 999, MaiorVezes = 9999;

    TnUnidade Unidade = Dias;
    int Intervalo = 1;
    int Vezes = 0; ///< 0: not counted
    TDateTime Ate; ///< the last day on which one may begin; with neither of the two the series is endless

    /// As it is stored: unit, interval, times and last day, "S;2;0;20241231".
    QString Texto() const;
    /// Nothing for a text that is no rule.
    static std::optional<TnRecorrencia> Ler(const QString &texto);

    TDateTime Inicio(TDateTime primeira, int indice) const;
    /// The occurrences that begin between two moments, both included: the first index, and the one behind the last.
    std::pair<int, int> Entre(TDateTime primeira, TDateTime de, TDateTime ate) const;

    bool operator==(const TnRecorrencia &) const = default;

private:
    int ContarAntes(TDateTime primeira, TDateTime momento) const;
};
