/*
 * Checks that an amount split by proportions gives parts in whole cents whose sum is the amount
 * whenever the proportions make a whole.
 */
#include "nUtilCalcProporcao_U.h"
#include <gmock/gmock.h>

using namespace nUtilCalcProporcao_U;

TEST(CalcProporcao, PartsAddUpToTheAmount)
{
    const double terco = 1.0 / 3;
    // Rounding is carried along: half of 0.05 becomes 0.03, which leaves 0.02.
    const struct {
        double valor;
        std::vector<double> proporcoes, partes;
    } casos[] = {
        {100, {terco, terco, terco}, {33.33, 33.33, 33.34}},
        {0.05, {0.5, 0.5}, {0.03, 0.02}},
        {100.01, {0.5, 0.5}, {50.01, 50}},
        {10, {0.5, 0.3}, {5, 3}}, // no whole
        {0.3, {terco, terco, terco}, {0.1, 0.1, 0.1}},
        {0.01, {0.5, 0.5, 0}, {0.01, 0, 0}},
        {0.01, {terco, terco, terco}, {0.01, 0, 0}},
        {-100, {terco, terco, terco}, {-33.33, -33.33, -33.34}},
        {-10, {0.5, 0.3}, {-5, -3}},
        {1234.56, {1}, {1234.56}},
        {10, {}, {}},
    };
    // ContainerEq compares doubles exactly, without any tolerance.
    for (const auto &caso : casos)
        EXPECT_THAT(CalcProporcao().ExecutarProporcao(caso.valor, caso.proporcoes), testing::ContainerEq(caso.partes)) << caso.valor;
}
