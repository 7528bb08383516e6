/*
 * Supplies nUtilCFGImpBPE() and nUtilCFGImpBPEDestroy() through the N_CONTROLE macro.
 */
#include "nUtilCFGImpBPE_U.h"

namespace nUtilCFGImpBPE_U {

N_CONTROLE(TnUtilCFGImpBPE, nUtilCFGImpBPE)

}
