/*
 * Two flags of the CFOP add up as 1 and 2; the floor of 1 covers the case of neither.
 */
#include "nArqSFuncoesCFOP_U.h"
#include "nFisDMDigitacaoCFOP_U.h"

namespace nArqSFuncoes_U {

int GetTipoImpostoPorCFOP(int64_t empresa, int64_t estab, int64_t cfop)
{
    auto &cfops = nFisDMDigitacaoCFOP_U::ControleCFOP();
    return std::max(1, cfops.AsBoolean(empresa, estab, cfop, "ApuraICMS") + 2 * cfops.AsBoolean(empresa, estab, cfop, "ApuraISS"));
}

}
