/*
 * Finds the module for fines and interest under its registered name.
 */
#include "nControleMultaJuro.h"
#include "nDMDigitacaoCtb.h"

namespace nControleMultaJuro {

IControleMultaJuro &ControleMultaJuro() { return nDMDigitacaoCtb::ExigirModulo<IControleMultaJuro>("TnCtrDMControleMultaJuro"); }

}
