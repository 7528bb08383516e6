#pragma once
#include "nDateTime.h"
#include <vector>

namespace nFpaDatasFeriasUtil_U {

/// Days that a vacation doesn't count, such as some holidays. Bounds are included.
struct TnFpaDatasFeriasUtil {
    static int PegarDiasDesconsiderar(const std::vector<TDateTime> &datas, TDateTime de, TDateTime ate);
    static int PegarDiasDesconsiderar(const std::vector<TDateTime> &datas, TDateTime de);
    /// So many days after the start, and one more for each of the dates.
    static TDateTime PegarDataFinalAbono(TDateTime inicio, int dias, const std::vector<TDateTime> &datas);
};

TnFpaDatasFeriasUtil &ControleDatasFeriasUtil();
void ControleDatasFeriasUtilDestroy();

}
