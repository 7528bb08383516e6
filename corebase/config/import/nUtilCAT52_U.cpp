/*
 * Supplies ControleCAT52() and ControleCAT52Destroy() through the N_CONTROLE macro.
 */
#include "nUtilCAT52_U.h"

namespace nUtilCAT52_U {

N_CONTROLE(TnUtilCAT52, ControleCAT52)

}
