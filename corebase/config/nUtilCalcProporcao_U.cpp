#include "nUtilCalcProporcao_U.h"
#include "nUtil.h"
#include <algorithm>
#include <numeric>

namespace nUtilCalcProporcao_U {

std::vector<double> TnCalcProporcao::ExecutarProporcao(double valor, const std::vector<double> &proporcoes) const
{
    if (proporcoes.empty())
        return {};
    if (valor < 0) { // a refund is shared like a charge
        std::vector<double> partes = ExecutarProporcao(-valor, proporcoes);
        std::ranges::transform(partes, partes.begin(), std::negate());
        return partes;
    }
    const double anteriores = std::accumulate(proporcoes.begin(), proporcoes.end() - 1, 0.0);
    const bool inteiro = RoundValor(anteriores + proporcoes.back(), 5) == 1;

    std::vector<double> partes;
    for (const double proporcao : proporcoes)
        partes.push_back(proporcao * valor);
    if (inteiro)
        partes.back() = valor - anteriores * valor;

    double total = 0;
    for (double &parte : partes)
        total += parte = RoundValor(parte, 2);
    const double diferenca = RoundValor(valor - total, 4); // without the noise of the sum
    if (diferenca < 0 || (diferenca > 0 && inteiro)) {
        const auto maior = std::find_if(partes.rbegin(), partes.rend(), [&](double parte) { return parte >= std::abs(diferenca); });
        if (maior != partes.rend())
            *maior = RoundValor(*maior + diferenca, 4);
        else if (inteiro) // each part is smaller than the cents that are left
            partes[size_t(std::ranges::max_element(proporcoes) - proporcoes.begin())] += diferenca;
    }
    return partes;
}

}
