/*
 * Accepts an operation of PR by its code range first and then by the regime of assessment.
 */
#include "nUtilICMSPR_U.h"
#include "nFisSConsts.h"

namespace nUtilICMSPR_U {

bool TnUtilICMSPR::ValidarCodigoOperacaoFis()
{
    if (!OperacaoEntre(1630, 1726))
        return false;
    // The getter loads the option if needed; without one the regime is 0, which refuses every
    // code.
    const int64_t regime = RegimeApuracao();
    return regime == 2 || (regime == 1 && !std::ranges::count(nFisSConsts::ICMSPR2006_Q10_Lst, CodigoOperacaoFis));
}

}
