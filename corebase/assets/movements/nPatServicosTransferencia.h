#pragma once
#include "nPatBem.h"

namespace nPatServicosTransferencia::TnPatServicosTransferencia {

using namespace nPatInterfaces;

/// Checks, transfers the asset and makes charges and credits again, all or nothing. Where the request relates an invoice and the
/// asset leaves its establishment, the person is asked for it first, except in the cloud: no transaction may be open then.
void EFetuarTranferencia(int64_t codigoBem, const ITransferenciaInfo &info);
/// In memory and unchecked; the caller saves.
void EFetuarTranferencia(const IBem &bem, const ITransferenciaInfo &info);
// These raise why it isn't allowed.
void ValidarTranferencia(const IBem &bem, const ITransferenciaInfo &info);
void VerificaiTransferenciaMesmaData(const TAlocaoList &alocacoes, const ITransferenciaInfo &info);

/// Takes a stored transfer back and makes charges and credits again from its month on, all or nothing.
void CancelarTransferencia(int64_t codigoBem, int64_t codigoControleOperacao);
/// In memory; the caller saves.
void CancelarTransferencia(const IBem &bem, const IControleOperacao &controle);

}
