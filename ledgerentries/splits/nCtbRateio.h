#pragma once
#include <cstdint>
#include <vector>

/// Parts of an amount by percentages.
namespace nCtbRateio {

/// What becomes of the cents that rounding leaves.
enum TnModoRateio {
    mrSemAjuste,      ///< nothing
    mrSemAjustePar,   ///< nothing, and halves go to the even cent
    mrUltimoResto,    ///< the last of several parts takes what is left
    mrUltimoRestoCem, ///< … when the percentages reach 100
    mrCentavoMinimo,  ///< nothing, but the first part below a cent is one cent; EspalharCentavos settles the rest
};
std::vector<double> Ratear(double valor, const std::vector<double> &percentuais, TnModoRateio modo);

/// Gives or takes one cent after the other, from the first part on, until they add up to the total. A part that reaches 0
/// stays there.
void EspalharCentavos(std::vector<double> &partes, double total);

}
