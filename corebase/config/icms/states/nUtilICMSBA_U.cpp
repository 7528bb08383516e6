/*
 * Turns the class and discount codes stored for Bahia into fractions through two fixed tables.
 */
#include "nUtilICMSBA_U.h"

namespace nUtilICMSBA_U {

namespace {

struct TnFracao {
    int64_t Codigo;
    double Valor;
};

double Fracao(std::span<const TnFracao> tabela, int64_t codigo)
{
    // An unlisted code gives 0, which no listed code does, so callers can tell the two apart.
    const auto achada = std::ranges::find(tabela, codigo, &TnFracao::Codigo);
    return achada == tabela.end() ? 0 : achada->Valor;
}

}

double TnUtilICMSBA::PercentualICMSIncentivoDesenvolve()
{
    static constexpr TnFracao classes[] = {{1, 0.9}, {2, 0.8}, {3, 0.7}, {4, 0.5}, {5, 0.7}, {6, 0.6}, {7, 0.4}, {8, 0.6}, {9, 0.5}};
    return Fracao(classes, ClassePercICMSIncentivo());
}

double TnUtilICMSBA::PercentualDescontoAntecipacao()
{
    // Code 2 leaves 0.7, so 700 of 1000 remain to be paid; code 1 leaves the whole amount.
    static constexpr TnFracao codigos[] = {
        {1, 1},  {2, 0.7},  {3, 0.55},  {4, 0.2},  {5, 0.15},  {6, 0.1},  //
        {11, 1}, {12, 0.8}, {13, 0.65}, {14, 0.3}, {15, 0.25}, {16, 0.2}, //
        {21, 1}, {22, 0.8}, {23, 0.65}, {24, 0.3}, {25, 0.25}, {26, 0.2},
    };
    return Fracao(codigos, CodigoPercDescAntec());
}

}
