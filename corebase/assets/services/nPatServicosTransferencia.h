#pragma once
#include "nPatBem.h"

namespace nPatServicosTransferencia::TnPatServicosTransferencia {

using namespace nPatInterfaces;

/// Takes a stored transfer back and makes charges and credits again from its month on, all or nothing.
void CancelarTransferencia(int64_t codigoBem, int64_t codigoControleOperacao);
/// In memory; the caller saves.
void CancelarTransferencia(const IBem &bem, const IControleOperacao &controle);

}
