#pragma once
#include <vector>

namespace nUtilCalcProporcao_U {

/// Splits an amount into parts of whole cents by proportions, each a fraction of one.
class TnCalcProporcao {
public:
    /// When the proportions make a whole, the parts add up to the amount: the last part that is large enough takes the
    /// odd cents.
    std::vector<double> ExecutarProporcao(double valor, const std::vector<double> &proporcoes) const;
};
inline TnCalcProporcao CalcProporcao() { return {}; }

}
