#pragma once
#include "nPatBem.h"

/// Marks, in memory, the charges that a regeneration has to make again.
namespace nPatServicoLimpeza::TnPatServicoLimpeza {

using namespace nPatInterfaces;

/// Those from the month of the date on. What came before stays, but for the opening balance of a book that has no months yet.
void LimparEncargosBem(const IBem &bem, TDateTime data);
void VerificaLimpezaEncargoSaldoAnterior(const IBem &bem, TDateTime data);

/// Books whose configurations were deleted. What they have charged stays, and leaves with the asset.
std::vector<IConfiguracao> LivrosEncerrados(const TBem &bem);

/// All charges of the books that the asset no longer has, posted ones too.
void VerificaLimpezaEncargosConfiguracoes(const IBem &bem);
void DeletarEncargosSaldoAcumulado(TEncargoList &encargos, const TConfiguracao &configuracao);
bool PossuiConfiguracaoFiscal(const IBem &bem);
bool PossuiConfiguracaoSocietaria(const IBem &bem);
bool PossuiConfiguracaoValorJusto(const IBem &bem);
void LimparTodosEncargosFiscais(TEncargoList &encargos);
void LimparTodosEncargosSocietarios(TEncargoList &encargos);
void limparTotosEncargosValorJusto(TEncargoList &encargos);

}
