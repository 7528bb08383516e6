/*
 * Supplies ControleCAT102() and ControleCAT102Destroy() through the N_CONTROLE macro.
 */
#include "nUtilCAT102_U.h"

namespace nUtilCAT102_U {

N_CONTROLE(TnUtilCAT102, ControleCAT102)

}
