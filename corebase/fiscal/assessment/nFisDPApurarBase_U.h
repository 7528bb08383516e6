#pragma once
#include "nControleBaixasAutomaticas.h"
#include "nDMPowerParamMenCal.h"
#include "nFisSincronizaVykServicoDecorrente_U.h"
#include "nUtilSSimplesFederal_U.h"

namespace nFisDPApurarBase_U {

/// What a debit may have beside its value and form.
struct TnDadosDebito {
    double Aliquota = 0, BaseCalculo = 0, BaseCalculoAcum = 0;
    QString Observacao;
    int64_t CodigoPessoa = 0;
    double PrevValorJuros = 0, PrevValorMulta = 0;
    QString Tag; ///< only state debits store it
};

/// The CHAVEORIGEM of the accounting entries of a kind of tax: "IMP01".
QString ChaveLctoCtb(int64_t tipoImposto);
/// Why the period can't be assessed or cleared: a debit of this origin isn't open any more. Empty when all are.
QString VerificarCreditosVinculados(const QString &tabela, const QString &origem, int64_t empresa, int64_t estab, TDateTime de,
                                    TDateTime ate);

/// The frame in which one tax of an establishment is assessed for a period.
///
/// A descendant declares pCodigoEmpresa, pDataInicial, pDataFinal and, as it needs them, pCodigoEstab, pCodigoImposto and
/// pVariacaoImposto. It calculates in ExecutarApuracao, calls InserirDebito in GerarDebito, and writes in GravarTotal.
/// Totals, assessed period and debits are stored together or not at all; the accounting follows in a transaction of its own.
class TnFisDPApurarBase : public TnDMPowerParamMenCal, public TnComBaixasAutomaticas {
public:
    TnFisDPApurarBase();
    void DataModuleCreate() override;
    void Executar() override;

    int64_t CodigoEmpresa = 0, CodigoEstab = 0, CodigoImposto = 0, VariacaoImposto = 0;
    TDateTime DataInicial, DataFinal;
    bool ControlarContabilizacao = true, ControlarPeriodoApurado = true, ControlarGravaDebitos = true, ControlarGravaOutros = true;
    bool ControlarPagoDebito = false; ///< what was paid is loaded instead of refusing the run
    TnTreeNode *EmpItem = nullptr;    ///< the caller's message under which the run reports

    double FValorAnterior = 0; ///< of the period's debits that aren't open any more
    double FQuotaUmSimples = 0;
    int FSegregaValoresApuracao = 0; ///< for descendants

    TnClientDataSet cdsTotal, cdsTotalDet; ///< descendants give them their fields
    TnClientDataSet cdsDebito, cdsContabil;

    QString GetDescrisaoMemCalc() const override { return "Descrisao nao definida"; }
    QString GetNomeArqMemCalc() const override { return "semnome"; }
    std::optional<TnItemMemCalc> GetItemMemCalcApuracao(double valor) override;
    void ConfigurarItensMemCalc() override {}
    TnTreeNode *GetTreeNodeApuracao() override { return EmpItem; }
    bool GerarServicoDecorrente() const override { return false; }

    // ---- what a tax is
    virtual int64_t GetTipoImposto() const = 0;
    /// Under which its periods are blocked, as its clearing says too.
    virtual int64_t PegarTipoRotina() const { return GetTipoImposto(); }
    /// Marks its debits; up to 35 characters.
    virtual QString GetChaveOrigemCtr() const = 0;
    /// DEBITOFEDERAL, DEBITOESTADUAL or DEBITOMUNICIPAL; empty for a tax without debits.
    virtual QString GetTabelaDebitoCtr() const = 0;
    virtual int GetDescontaMesesAnt() const { return 0; }
    virtual int GetTipoApuracao() const { return -1; }
    virtual int PegarFormaPagamento() const { return 1; }
    virtual bool UsaDebitoEmQuota() const { return false; }
    virtual double PegarValorDebito() const { return 0; }
    /// The period of the debits.
    virtual void ChecarDebitoData(TDateTime &de, TDateTime &ate) const { de = DataInicial, ate = DataFinal; }

    // ---- checks
    virtual bool ChecarCTR() const { return true; }
    virtual bool ChecarCTB() const { return true; }
    virtual bool ChecarFIS() const { return true; }
    virtual void ValidarCTR();
    void ValidarCTB();
    void ValidarFIS();
    /// Debits up to the limit date came from the old system, and are left alone.
    void CarregarCfgConvDOS();

    // ---- debits, for GerarDebito. Without a tax code they add nothing.
    void InserirDebito(double valor, int formaDebito, const TnDadosDebito &dados = {});
    void InserirDebitoComObserv(double valor, int formaDebito, const QString &texto) { InserirDebito(valor, formaDebito, {.Tag = texto}); }
    /// Of the first one that has a protocol.
    double ValorDebitoProtocolo(int formaDebito) const;
    int64_t GetCodigoTabFeriado() const;
    /// Two quotas from 2,000.00 on, three from 3,000.00; the last one takes the odd cents.
    void DividirDebitoQuotas();

    // ---- the Simples Nacional of March to May of 2020 and 2021 was due later
    /// Kinds of instalment: 0 all taxes, 1 the federal ones.
    void InserirDebitoFederal2020(double valor, int tipoParcela, int formaDebito, TnDadosDebito dados = {});
    void InserirDebitoEstadual2020(double valor, int formaDebito, TnDadosDebito dados = {});
    /// Mode 1 is one debit, any other two halves.
    void InserirDebito2021(double valor, int modo, int formaDebito, TnDadosDebito dados = {});
    TDateTime ValidarDataVencimento(bool federal) const;
    TDateTime ValidarDataVencimento2021(int modo, int quota) const;
    QString ValidarObservacaoDebito(const QString &observacao, int tipoParcela) const;
    /// Quota 2 must follow quota 1 of the same value.
    double MontaParcelas(double valor, int quota);

    // ---- accounting and tasks
    bool ContabilizacaoOnLine() const;
    void ContabilizarApuracao();
    void InserirContabil(double valor, int64_t tabela);
    /// Gathers the occurrences that the assessment fulfils; they are closed once it is stored.
    void BaixarImpostosApurados();

protected:
    // ---- the steps of a run, in their order
    virtual void AntesApuracao();
    virtual void ValidarApuracao();
    virtual void ExecutarApuracao();
    virtual void DepoisApuracao();
    virtual void GerarDebito() {}
    virtual void GravarApuracao();
    virtual void GravarTotal() {}
    virtual void GravarPeriodoApurado();
    virtual void GravarDebito();
    virtual void ExcluirDebito();
    virtual void GravarOutros() {}

    virtual void CarregarPagoDebito();
    virtual void InserirPagoDebito(double valor) { FValorAnterior = valor; }
    /// Sets FDataVencimento, or raises.
    virtual void CarregarDataVencimento(TDateTime de, TDateTime ate);
    // After each written debit; cdsDebito stands on it.
    virtual void AdicionarDadosDebito(int64_t /*chave*/) {}
    virtual void ProcessarChaveDebito(int64_t /*anterior*/, int64_t /*chave*/) {}

    // The texts of the statements are made once, at creation.
    virtual void PrepararSQLTotal() {}
    void PrepararSQLApuracao();
    void PrepararSQLDebito();
    QString sqlDeleteTotal, sqlInsertTotal, sqlInsertTotalDet, sqlDeleteApu, sqlInsertApu, sqlDeleteDebito, sqlInsertDebito, sqlPagoDebito;

    nUtilSSimplesFederal_U::TnUtilSSimplesFederal FUtilSimples;
    TDateTime FDataVencimento;
    int64_t FOldChaveDebito = 0;
    // Of the last run that came to its end.
    int64_t FOldCodigoEmpresa = 0, FOldCodigoEstab = 0;
    TDateTime FOldDataInicial, FOldDataFinal;

private:
    std::pair<TDateTime, TDateTime> PeriodoDebito() const;
    bool Convertido(TDateTime inicio) const { return FUsaCTRConvDos && inicio <= FDataLimiteConvDos; }
    VariantList ChaveDosDebitos() const;
    void NovoDebito(double valor, int formaDebito, const std::function<void()> &incluir);
    void IncluirDebito(double valor, int formaDebito, TDateTime vencimento, const TnDadosDebito &dados);
    VariantList ValoresDoDebito(int64_t chave) const;
    void ContabilizarImpostos();
    void BaixarOcorrencias();
    void GerarServicoDecorrenteVyk(TDateTime competencia);
    void SincronizarServicoDecorrenteVyk();
    void TratarRetornoSincronizacao(const QString &mensagem, bool sucesso, const QJsonArray &erros);

    bool FUsaCTRConvDos = false;
    bool Descontabilizou = false; ///< entries went with the debits that were replaced
    TDateTime FDataLimiteConvDos;
    VariantList vencimentoDe; ///< what FDataVencimento was calculated for
    nFisSincronizaVykServicoDecorrente_U::TnFisSincronizaVykServicoDecorrente FServicoDecorrente;
    TnTreeNode *FNodeSincVyk = nullptr;
    TnDMPtr<TnDMPowerParam> contabilizacao;
};

}
