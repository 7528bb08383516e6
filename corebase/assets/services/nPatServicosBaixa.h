#pragma once
#include "nPatBem.h"

namespace nPatServicosBaixa::TnPatServicosBaixa {

using namespace nPatInterfaces;

/// Takes a stored write-off back and makes charges and credits again from its month on, all or nothing.
void CancelarBaixa(int64_t codigoBem, int64_t codigoControleOperacao);
/// In memory; the caller saves.
void CancelarBaixa(const IBem &bem, const IControleOperacao &controle);

}
