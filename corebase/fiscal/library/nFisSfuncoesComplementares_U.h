#pragma once
#include <QString>

class TnClientDataSet;
namespace nControleOperacaoFis_U {
class TnControleOperacaoFis;
}

// Complementary operations: adjustments of ICMS that are keyed beside a document, under an operation of the state.
namespace nFisSfuncoes_U {

/// Keeps the control to a state. In São Paulo it leaves out the operations that had ended when the chosen period began.
void ConfigurarControleOperacaoFisComplementar(nControleOperacaoFis_U::TnControleOperacaoFis &controle, const QString &estado);
/// Why the operation that the control holds can't be used; empty when it can.
QString ValidarOperacaoFisComplementar(nControleOperacaoFis_U::TnControleOperacaoFis &controle, int64_t empresa, int64_t estab,
                                       int64_t operacao);

/// The operation of Paraná's assessment that totals this one. Where there is none it is 0, and so becomes the amount.
int64_t GetOperacaoTotalizadorComplPR(int64_t operacao, double &valor);

namespace TnFisFuncoes {
bool BetweenLstOperComplEstornoDebitoPR(int64_t operacao);
bool BetweenLstOperComplEstornoCreditoPR(int64_t operacao);
bool BetweenLstOperComplOutrosDebitoPR(int64_t operacao);
bool BetweenLstOperComplOutrosCreditoPR(int64_t operacao);
}

/// Gives the variables of a rule, whose row is in edition, the values of a product's line.
void MontarRegraImpostoComplProduto(TnClientDataSet &regra, const TnClientDataSet &produto);

}
