/*
 * Supplies nUtilCFGImpSPEDFis() and nUtilCFGImpSPEDFisDestroy() through the N_CONTROLE macro.
 */
#include "nUtilCFGImpSPEDFis_U.h"

namespace nUtilCFGImpSPEDFis_U {

N_CONTROLE(TnUtilCFGImpSPEDFis, nUtilCFGImpSPEDFis)

}
