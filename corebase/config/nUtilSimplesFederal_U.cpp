/*
 * Keeps the shared object for the old Simples Federal and works out the regime's revenue limits
 * from the starting date and the reference date.
 */
#include "nUtilSimplesFederal_U.h"
#include "nDateUtil.h"

namespace nUtilSimplesFederal_U {

TnUtilSimplesFederal &ControleSIMPLESFederal() { return TnSingleton<TnUtilSimplesFederal>::GetInstance(); }
void ControleSIMPLESFederalDestroy() { TnSingleton<TnUtilSimplesFederal>::ReleaseInstance(); }

TnLimitesSimplesFederal CarregarLimitesSimplesFederal(TDateTime inicio, TDateTime referencia)
{
    // Twelve months from 2006 on give 12 * 20000 = 240000 for ME and ten times that, 2400000, for
    // EPP; earlier dates give half.
    const auto limites = [](TDateTime data, int meses) {
        const double porMes = data >= EncodeDate(2006, 1, 1) ? 20000 : 10000;
        return TnLimitesSimplesFederal{meses * porMes, meses * porMes * 10};
    };
    if (YearOf(referencia) > YearOf(inicio))
        return limites(referencia, 12);
    // A month that has begun already doesn't count.
    return limites(inicio, MonthsBetween(inicio, EncodeDate(YearOf(inicio), 12, 1)) - (DayOf(inicio) > 1));
}

}
