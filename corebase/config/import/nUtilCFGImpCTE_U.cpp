/*
 * Supplies nUtilCFGImpCTE() and nUtilCFGImpCTEDestroy() through the N_CONTROLE macro.
 */
#include "nUtilCFGImpCTE_U.h"

namespace nUtilCFGImpCTE_U {

N_CONTROLE(TnUtilCFGImpCTE, nUtilCFGImpCTE)

}
