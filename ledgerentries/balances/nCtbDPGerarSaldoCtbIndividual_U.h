#pragma once
#include "nDMPowerParamGrid.h"

namespace nCtbDPGerarSaldoCtbIndividual_U {

/// What pReferReport's Objeto() holds: it hears of each step (1 to 8), and answers whether the person has cancelled.
using TnProgressoRelatorio = std::function<bool(int passo, int total)>;

/// A company's balance table: for each account, and on request each establishment and day or month, the previous balance,
/// debits, credits, movement and balance, signed by the nature of the account's group. The rows are in nClientDataSet;
/// establishment 0 stands for all of them.
///
/// pCamposAvaliaMovimentoZero's Objeto() can hold a QStringList: the amounts that must be 0 for a row to have no movement.
class TnCtbDPGerarSaldoCtbIndividual : public TnDMPowerParamGrid {
public:
    void Executar() override;
    void LimparParamsINI() override;
    /// Parameters that name no period give an empty table; only a person is told so.
    void ValidarDado() override;

    /// Whether any row has a debit or a credit.
    bool GetExisteMovimento();

    /// A run whose failure isn't raised, but kept in ErroExecucaoParalela.
    void ExecutarParalelo();
    virtual void OnProcessarResultadoParalelo() { Executar(); }
    QString ErroExecucaoParalela;
    bool FinalizouParalelo = false;
};

}
