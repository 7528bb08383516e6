/*
 * Steps one day at a time from a date until n business days have been met.
 */
#include "nDiaUtil.h"
#include "nUtilDB.h"

TDateTime PegarDiaUtil(TDateTime data, bool paraFrente, int64_t tabelaFeriado, bool pularSabado, int n)
{
    constexpr int Domingo = 1, Sabado = 7;
    const auto util = [&](TDateTime dia) {
        return DayOfWeek(dia) != Domingo && !(pularSabado && DayOfWeek(dia) == Sabado)
            && !PegarTemRegistro("FERIADO", "CODIGOTABFERIADO = ? and DATAFERIADO = ?", {tabelaFeriado, dia});
    };
    TDateTime dia = data.Data();
    // Only a business day lowers n: from a Friday, with n = 2, Saturdays skipped and no holidays,
    // it stops on Monday.
    while (!util(dia) || --n > 0)
        dia += paraFrente ? 1 : -1;
    return dia;
}
