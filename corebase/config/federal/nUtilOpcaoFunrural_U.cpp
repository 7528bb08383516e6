/*
 * Supplies the TnUtilOpcaoFunrural behind ControleOpcaoFunrural, through the N_CONTROLE macro.
 */
#include "nUtilOpcaoFunrural_U.h"

namespace nUtilOpcaoFunrural_U {

N_CONTROLE(TnUtilOpcaoFunrural, ControleOpcaoFunrural)

}
