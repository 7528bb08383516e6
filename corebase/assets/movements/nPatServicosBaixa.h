#pragma once
#include "nPatBem.h"

namespace nPatServicosBaixa::TnPatServicosBaixa {

using namespace nPatInterfaces;

/// In the place of the key of a fiscal exit: the write-off has no invoice, or the person is asked for it.
inline constexpr int64_t SemDocumento = -1, PedirDocumento = 0;

/// Checks, writes the asset off, links the invoice and makes charges and credits again, all or nothing. In the cloud no invoice is
/// linked. With PedirDocumento no transaction may be open.
void EfetuarBaixa(int64_t codigoBem, const IBaixaInfo &info, int64_t chaveLctoFisSai);
/// In memory and unchecked; the caller saves.
void EfetuarBaixa(const IBem &bem, const IBaixaInfo &info);
/// Raises why it isn't allowed.
void ValidarBaixa(const IBem &bem, const IBaixaInfo &info);

/// Takes a stored write-off back and makes charges and credits again from its month on, all or nothing.
void CancelarBaixa(int64_t codigoBem, int64_t codigoControleOperacao);
/// In memory; the caller saves.
void CancelarBaixa(const IBem &bem, const IControleOperacao &controle);

}
