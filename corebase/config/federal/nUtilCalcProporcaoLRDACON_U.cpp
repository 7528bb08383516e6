/*
 * Turns four revenues into percentages for each credit situation and keeps them in a map until the
 * next calculation. A calculation must therefore come before the getters, which give zeros
 * otherwise. Rounding is done in whole units of the last decimal, so that the remainder can be
 * handed to one share exactly.
 */
#include "nUtilCalcProporcaoLRDACON_U.h"
#include "nUtilitarios.h"
#include <cmath>
#include <numeric>

namespace nUtilCalcProporcaoLRDACON_U {

namespace {

/// One per cent in units of its 13th decimal. Whole numbers of these are exact, and so is the rest to 100.
constexpr long double Unidades = 1e13L;

/// Revenue of the cumulative regime takes part in all.
constexpr struct {
    int64_t CST;
    bool Tributada, NaoTributada, Exportacao;
} Grupos[] = {{50, true, false, false}, {51, false, true, false}, {52, false, false, true}, {53, true, true, false},
              {54, true, false, true},  {55, false, true, true},  {56, true, true, true}};

TProporcoes Proporcionalizar(std::array<long double, 4> partes)
{
    const long double total = std::accumulate(partes.begin(), partes.end(), 0.0L);
    // Happens when a CST relates to no revenue at all, such as 50 when everything was exported.
    if (total == 0)
        return {};
    for (long double &parte : partes)
        parte = std::round(parte / total * 100 * Unidades);
    const long double soma = std::accumulate(partes.begin(), partes.end(), 0.0L);
    // Four roundings miss 100 by two units at most, so a whole per cent can only be 100. Three
    // equal revenues give 33.3333333333333 each, and the last becomes 33.3333333333334.
    if (std::fmod(soma, Unidades) != 0)
        *std::max_element(partes.rbegin(), partes.rend()) += 100 * Unidades - soma; // of equal ones, the last
    for (long double &parte : partes)
        parte = parte > 0 ? parte / Unidades : 0;
    return {partes[tpTributada], partes[tpNaoTributada], partes[tpExportacao], partes[tpCumulativo]};
}

}

TnCalcProporcaoLRDACON &CalcProporcaoLRDACON() { return TnSingleton<TnCalcProporcaoLRDACON>::GetInstance(); }

void TnCalcProporcaoLRDACON::ExecutarProporcaoLR(long double tributada, long double naoTributada, long double exportacao,
                                                 long double cumulativa)
{
    // Emptied first, so that a period without revenue doesn't keep the shares of the one before.
    proporcoes.clear();
    for (long double *receita : {&tributada, &naoTributada, &exportacao, &cumulativa})
        *receita = std::max(*receita, 0.0L); // more was returned than sold
    if (!(tributada + naoTributada + exportacao + cumulativa > 0))
        return;
    for (const auto &grupo : Grupos)
        proporcoes[grupo.CST] = proporcoes[grupo.CST + 10] =
            Proporcionalizar({grupo.Tributada * tributada, grupo.NaoTributada * naoTributada, grupo.Exportacao * exportacao, cumulativa});
}

TProporcoes TnCalcProporcaoLRDACON::GetProporcaoCST(int64_t cst) const
{
    const auto achada = proporcoes.find(cst);
    return achada == proporcoes.end() ? TProporcoes() : achada->second;
}

}
