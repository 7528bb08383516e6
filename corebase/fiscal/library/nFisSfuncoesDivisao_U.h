#pragma once
#include "nUtil.h"
#include <numeric>

namespace nFisSfuncoes_U {

/// An amount in parts by weight, to the cent, which add up to it. Without weights the first part takes it all.
inline std::vector<double> DividirPorPeso(double valor, const std::vector<double> &pesos)
{
    const double total = std::accumulate(pesos.begin(), pesos.end(), 0.0);
    std::vector<double> partes;
    double peso = 0, dado = 0;
    for (const double parte : pesos) {
        peso += parte;
        const double ate = RoundValor(total != 0 ? valor * (peso / total) : valor);
        partes.push_back(RoundValor(ate - dado));
        dado = ate;
    }
    return partes;
}

}
