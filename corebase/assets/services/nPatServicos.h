#pragma once
#include "nPatBem.h"
#include <functional>

/// What works on stored assets across their entities. Each call that writes does all or nothing.
namespace nPatServicos::TnPatServicos {

using namespace nPatInterfaces;

/// Loads the asset, makes its charges again from the month of the date on, saves it, and then makes the credits that follow them.
void RegerarEncargos(int64_t codigoBem, TDateTime dataInicial);
/// In memory; the caller saves. Credits of kinds 6 and 7 are written from the charges that are stored now, so that the caller
/// makes them again after its save.
void RegerarEncargos(const IBem &bem, TDateTime dataInicial);
/// Loads the asset for a generator to change, makes its charges again from the month of the date on, saves it, and then makes its
/// credits of whatever kind. Nobody may be asked anything meanwhile.
void Movimentar(int64_t codigoBem, TDateTime data, const std::function<void(const IBem &)> &movimento);
/// What its book holds at a date: the stored months, and after them those that this configuration would give. Nothing is saved.
double PegarEncargoAcumuladoParaConfiguracao(const IConfiguracao &configuracao, TDateTime dataFinal);

/// In each book a configuration ends on the day before the next one starts, and the last one is open.
void AtualizarDataFinalCFGs(int64_t codigoBem);
/// Sets the situations 4, 5 and 6, or takes them back, by the charges up to the date. A save of an asset puts them back to 0.
void AtualizarTotalmenteDepreciados(int64_t empresa, TDateTime data);
/// Of the allocation with the highest key.
void AtualizarValorSocietarioAlocacoes(int64_t codigoBem, double valorSocietario);
/// The assets of the ICMS credit control get the codes that their old ones were converted into.
void AtualizarBensCIAPFiscal(int64_t empresa);

/// Raises unless it does.
void VerificaSeBemPertenceEmpresa(int64_t codigoBem, int64_t empresa);
/// A write-off or transfer on the date itself doesn't count.
bool PossuiMovimentoAposData(int64_t codigoBem, TDateTime data);
/// No write-off of any asset has a higher control.
bool EhUltimaBaixaDoDia(int64_t codigoControleBaixa);
/// It went into another asset.
bool BemAglutinado(int64_t codigoBem);
/// Others went into it.
bool BemOriginadoAglutinacao(int64_t codigoBem);
bool PossuiConfiguracaoFiscal(int64_t codigoBem);
bool NaoPossuiBensCadastrados(int64_t empresa);

/// Empty for a text that is no origin's letter.
QString DescrisaoOrigemContabil(const QString &origem);
double CalcularQuotaMensalFiscal(double valor, double percentualEncargo);
double CalcularQuotaMensalLinhaReta(double valor, double vidaUtil);

/// Shows the registry of assets with this one alone, and waits.
void AbrirDMPatBemParaCodigo(int64_t codigoBem);

}
