#pragma once
#include "nDMPowerParam.h"
#include "nFiltroBaixaAutomatica.h"
#include "nSQLDataSet.h"

namespace nFpaDPGerarDebito_U {

/// Base of the processes that turn a payroll's taxes into debits and undue credits of the tax-payment control. A run replaces what an
/// earlier one made for the period, in one transaction: when a step fails, the old debits stay.
///
/// Parameters: pDataInicial and pDataFinal; where the process has them, pCodigoEmpresa, pCodigoEstab, pCodigoImposto with
/// pVariacaoImposto, and pCodigoPerCalculo.
class TnFpaDPGerarDebito : public TnDMPowerParam, public TnFiltrosOcorrenciaKofa {
public:
    void DataModuleCreate() override;
    void Executar() override;

    /// Off: a period with paid debits is refused. On: what was paid is taken off the new ones.
    bool ControlarPagoDebito = false;
    /// The caller's message of the company, under which those of the run go.
    TnTreeNode *EmpItem = nullptr;

    int64_t CodigoEmpresa = 0, CodigoEstab = 0, CodigoPerCalculo = 0, CodigoImposto = 0, VariacaoImposto = 0;
    TDateTime DataInicial, DataFinal;
    /// What the last run made.
    TnClientDataSet cdsDebito, cdsCreditoIndev;
    std::unique_ptr<TnClientDataSet> cdsPgtoDebito; ///< for CarregarPagoDebito; it goes when the debits are written

    /// The establishment is set up in the tax-payment control.
    bool GetFilCfgCTB() const;
    /// The company wants its payroll's debits there.
    bool GetGerarDebitosTributos() const;
    /// The debits are posted to accounting at once. Says so under EmpItem when the establishment isn't set up.
    bool ContabilizacaoOnLine();
    double PegarValorMinimoRecolhimento() const;
    static TDateTime VerificarDataVencimento(TDateTime vencimento, TDateTime periodo, int64_t imposto, int64_t variacao,
                                             int64_t tabelaFeriado);

protected:
    /// Marks the debits of this process.
    virtual QString GetChaveOrigemCtr() const = 0;
    virtual QString GetTabelaDebito() const = 0;
    virtual QString GetCampoChaveDebito() const = 0;
    /// Empty where the tax has no undue credits.
    virtual QString GetTabelaCreditoIndev() const = 0;
    virtual QString GetCampoChaveCredito() const = 0;
    virtual void PrepararSQLDebito();

    // The steps of a run, in their order; each is followed by those that it calls.
    virtual void AntesGeracao();
    virtual void ValidarGeracao();
    virtual void ValidarCTR() { ValidarDebitosEntre(DataInicial, DataFinal); }
    virtual void LimparGeracao();
    virtual void LimparDebito();
    virtual void ExcluirDebito() {}
    virtual void LimparCreditoIndev() {}
    virtual void CarregarDados();
    virtual void CarregarPagoDebito() {}
    virtual void ExecutarGeracao() { GerarDebito(); }
    virtual void GerarDebito() {}
    virtual void DepoisGeracao();
    virtual void GravarGeracao();
    virtual void GravarDebito() {}
    virtual void GravarCreditoIndev() {}
    virtual void GravarOutros() {}
    /// After the debits are committed.
    virtual void Contabilizar() {}

    /// Raises when the user may not work on these days, or a debit of theirs is no longer open and isn't taken off.
    void ValidarDebitosEntre(TDateTime de, TDateTime ate) const;

    TnSQLDataSet sqlDeleteDebito, sqlInsertDebito, sqlInsertCreditoIndev;
    QString sqlPagoDebito;
    /// The credits that settled debits have used up: by company, establishment, date, tax, variation and origin.
    QString sqlCreditoIndev;
    bool FControlarPeriodoApurado = true;
    double FValorPagoDebito = 0, FValorPagoDebitoBC = 0;
    int64_t FOldChaveDebito = 0, FOldChaveCredito = 0;
    int Descontabilizados = 0; ///< debits whose entries went with them

private:
    void ContarResultado();
};

}
