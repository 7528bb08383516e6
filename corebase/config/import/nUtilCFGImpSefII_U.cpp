/*
 * Supplies nUtilCFGImpSefII() and nUtilCFGImpSefIIDestroy() through the N_CONTROLE macro.
 */
#include "nUtilCFGImpSefII_U.h"

namespace nUtilCFGImpSefII_U {

N_CONTROLE(TnUtilCFGImpSefII, nUtilCFGImpSefII)

}
