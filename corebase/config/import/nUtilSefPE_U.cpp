/*
 * Defines ControleSefPE, through which callers share one TnUtilSefPE.
 */
#include "nUtilSefPE_U.h"

namespace nUtilSefPE_U {

N_CONTROLE(TnUtilSefPE, ControleSefPE)

}
