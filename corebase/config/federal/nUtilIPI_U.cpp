/*
 * Supplies the TnUtilIPI behind ControleIPI, through the N_CONTROLE macro.
 */
#include "nUtilIPI_U.h"

namespace nUtilIPI_U {

N_CONTROLE(TnUtilIPI, ControleIPI)

}
