/*
 * Divides a value into parts by percentages, and corrects a list of parts by whole cents until it
 * meets a total.
 */
#include "nCtbRateio.h"
#include "nUtil.h"
#include <numeric>

namespace nCtbRateio {

std::vector<double> Ratear(double valor, const std::vector<double> &percentuais, TnModoRateio modo)
{
    std::vector<double> partes;
    bool minimo = modo == mrCentavoMinimo;
    for (const double percentual : percentuais) {
        const double exata = percentual * valor / 100;
        // Only the first part below a cent is raised: 0.3 % of 1.00 becomes 0.01.
        if (exata > 0 && exata < 0.01 && std::exchange(minimo, false))
            partes.push_back(0.01);
        else
            partes.push_back(modo == mrSemAjustePar ? RoundTo(exata, -2) : RoundValor(exata));
    }
    // Three times 33.33 % of 100 gives 33.33, 33.33 and 33.34 with mrUltimoResto; mrUltimoRestoCem
    // leaves the last at 33.33, as the percentages reach only 99.99.
    const bool cem = RoundValor(std::accumulate(percentuais.begin(), percentuais.end(), 0.0)) >= 100;
    if (partes.size() > 1 && (modo == mrUltimoResto || (modo == mrUltimoRestoCem && cem)))
        partes.back() = RoundValor(valor - std::accumulate(partes.begin(), partes.end() - 1, 0.0));
    return partes;
}

void EspalharCentavos(std::vector<double> &partes, double total)
{
    const auto centavos = [](double valor) { return Round(valor * 100); };
    for (;;) {
        int64_t falta = centavos(total - std::accumulate(partes.begin(), partes.end(), 0.0));
        const int64_t vivas = std::ranges::count_if(partes, [](double parte) { return parte > 0; });
        if (falta == 0 || vivas == 0)
            return;
        // Parts of 3, 3 and 3 for a total of 10 lack 100 cents: each gets 33, then the first gets
        // one more.
        const int64_t passo = falta / vivas != 0 ? falta / vivas : falta > 0 ? 1 : -1; // whole rounds at once
        for (double &parte : partes)
            if (parte > 0 && falta != 0) {
                // A part never drops below zero, and one at zero takes no further share.
                const int64_t mudanca = std::max(passo, -centavos(parte));
                parte = double(centavos(parte) + mudanca) / 100;
                falta -= mudanca;
            }
    }
}

}
