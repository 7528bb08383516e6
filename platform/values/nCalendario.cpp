/*
 * Lists Brazil's national holidays for a year: the fixed ones from a table, the others as day
 * offsets from a computed Easter.
 */
#include "nCalendario.h"

namespace {

/// The Sunday after the first full moon of the northern spring, by the Gregorian reckoning.
TDateTime Pascoa(int ano)
{
    // For 2024 ciclo is 10, lua 4 and domingo 5, and the last correction is 0: 22 March plus 9
    // days gives 31 March.
    const int ciclo = ano % 19, seculo = ano / 100, resto = ano % 100;
    const int lua = (19 * ciclo + seculo - seculo / 4 - (seculo - (seculo + 8) / 25 + 1) / 3 + 15) % 30;
    const int domingo = (32 + 2 * (seculo % 4) + 2 * (resto / 4) - lua - resto % 4) % 7;
    return EncodeDate(ano, 3, 22) + (lua + domingo - 7 * ((ciclo + 11 * lua + 22 * domingo) / 451));
}

}

std::vector<TnFeriado> TCalendario::FeriadosFixos(int ano)
{
    std::vector<TnFeriado> feriados{
        {EncodeDate(ano, 1, 1), "Ano Novo"},
        {EncodeDate(ano, 4, 21), "Tiradentes"},
        {EncodeDate(ano, 5, 1), "Dia do Trabalho"},
        {EncodeDate(ano, 9, 7), "Independência do Brasil"},
        {EncodeDate(ano, 10, 12), "Nossa Senhora Aparecida"},
        {EncodeDate(ano, 11, 2), "Finados"},
        {EncodeDate(ano, 11, 15), "Proclamação da República"},
        {EncodeDate(ano, 12, 25), "Natal"},
    };
    // Inserting before the last entry keeps the dates in order, ahead of Natal.
    if (ano >= 2024) // national since then
        feriados.insert(feriados.end() - 1, {EncodeDate(ano, 11, 20), "Consciência Negra"});
    return feriados;
}

std::array<TnFeriado, 4> TCalendario::PegaFeriados(int ano)
{
    const TDateTime pascoa = Pascoa(ano);
    // With Easter on 31/03/2024, Carnaval falls on 13/02 and Corpus Christi on 30/05.
    return {{{pascoa - 47, "Carnaval"}, {pascoa - 2, "Sexta-feira Santa"}, {pascoa, "Páscoa"}, {pascoa + 60, "Corpus Christi"}}};
}
