/*
 * Counts the listed dates that fall within bounds and pushes the end of a period back by them. The
 * functions are static and keep no state; the shared instance comes from TnSingleton until it is
 * released.
 */
#include "nFpaDatasFeriasUtil_U.h"
#include "nUtilitarios.h"

namespace nFpaDatasFeriasUtil_U {

int TnFpaDatasFeriasUtil::PegarDiasDesconsiderar(const std::vector<TDateTime> &datas, TDateTime de, TDateTime ate)
{
    return int(std::ranges::count_if(datas, [&](TDateTime data) { return data >= de && data <= ate; }));
}

int TnFpaDatasFeriasUtil::PegarDiasDesconsiderar(const std::vector<TDateTime> &datas, TDateTime de)
{
    return int(std::ranges::count_if(datas, [&](TDateTime data) { return data >= de; }));
}

TDateTime TnFpaDatasFeriasUtil::PegarDataFinalAbono(TDateTime inicio, int dias, const std::vector<TDateTime> &datas)
{
    // The default date as lower bound lets the list count as a whole, even dates outside the
    // period: the 10th plus 10 days with two dates gives the 22nd.
    return inicio + dias + PegarDiasDesconsiderar(datas, TDateTime());
}

TnFpaDatasFeriasUtil &ControleDatasFeriasUtil() { return TnSingleton<TnFpaDatasFeriasUtil>::GetInstance(); }
void ControleDatasFeriasUtilDestroy() { TnSingleton<TnFpaDatasFeriasUtil>::ReleaseInstance(); }

}
