#pragma once
#include <cstdint>

namespace nArqSFuncoes_U {

/// What the CFOP assesses: 1 ICMS, 2 ISS, 3 both. Neither counts as ICMS.
int GetTipoImpostoPorCFOP(int64_t empresa, int64_t estab, int64_t cfop);

}
