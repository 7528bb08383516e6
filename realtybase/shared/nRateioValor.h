#pragma once
#include "nUtil.h"
#include <cmath>

/// Splits an amount by percentages. Cents that rounding adds or loses don't pile up on the last part: equal parts differ by one at most.
class TnRateioValor {
public:
    explicit TnRateioValor(double valor) : exato(valor), total(RoundValor(valor)), resto(total) {}

    double Parte(double percentual)
    {
        percentuais += percentual;
        double parte = RoundValor(total * percentual / 100);
        // Of two halves, what the amount had before its own rounding says which one gets the odd cent.
        if (std::abs(parte - total * percentual / 100) > Centavo * 0.4999)
            parte = RoundValor(exato * percentual / 100);
        // What the parts so far have more than is theirs.
        const double desvio = total - resto + parte - total * percentuais / 100;
        if (std::abs(desvio) > Centavo * 1.01)
            parte = RoundValor(parte - std::copysign(Centavo, desvio));
        resto = RoundValor(resto - parte);
        return parte;
    }
    /// For the last part.
    double Resto() const { return resto; }

private:
    static constexpr double Centavo = 0.01;
    const double exato, total;
    double resto, percentuais = 0;
};
