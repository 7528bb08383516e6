#pragma once
#include "nFpaDPGerarDebito_U.h"

namespace nFpaDPGerarDebitoFed_U {

/// DEBITOFEDERAL.FORMADEBITO
enum TnFormaDebito {
    nfdNormal = 0,
    nfdAbaixoDoMinimo = 1, ///< it waits for a later debit
    nfdAcumulador = 2,     ///< it takes over those that wait
};

/// Base of the generators of federal debits (income tax, PIS), which all belong to establishment 1. A generator gives its origin key
/// and, in GerarDebito, hands each amount to InserirDebito.
class TnFpaDPGerarDebitoFed : public nFpaDPGerarDebito_U::TnFpaDPGerarDebito {
public:
    void DataModuleCreate() override;

    /// The days whose debits the run replaces.
    TDateTime DataPgtoInicial, DataPgtoFinal;
    /// For the generator's own sums; each run empties it.
    TnClientDataSet cdsTotal;

    /// Takes off what was paid and last month's undue credit. What is left is a debit or, below zero, an undue credit.
    void InserirDebito(int64_t empresa, int64_t estab, int64_t imposto, int64_t variacao, TDateTime dataLctoCtr, TDateTime dataFinal,
                       double valorReal, QString observacao = {}, int64_t formaDebito = nfdNormal, double aliquota = 0,
                       double baseCalculo = 0, double baseCalculoAcum = 0, int64_t chaveDebitoFed = 0);
    /// The credits of the month before that no debit has taken.
    double PegarValorIndevido(int64_t empresa, int64_t estab, int64_t imposto, int64_t variacao, TDateTime data) const;
    /// Raises when debits of the family follow the period's payments. Filter 1 goes by competence, any other by payment date.
    virtual void ValidarPerido(int64_t empresa, int64_t estab, int64_t filtroData, TDateTime dataInicial, TDateTime dataFinal);
    /// The period of assessment that holds the first date.
    static void AjustarDatas(TDateTime &dataInicial, TDateTime &dataFinal);
    /// The origin as credits have it: up to its first ")".
    static QString LimparChaveOrigem(const QString &chave);

protected:
    /// The table whose payment dates (CODIGOEMPRESA, COMPET, DATAPGTO) bound the run.
    virtual QString GetNomeTabelaValidar() const { return {}; }

    QString GetTabelaDebito() const override { return "DEBITOFEDERAL"; }
    QString GetCampoChaveDebito() const override { return "CHAVEDEBITOFED"; }
    QString GetTabelaCreditoIndev() const override { return "CREDITOINDEVFEDERAL"; }
    QString GetCampoChaveCredito() const override { return "CHAVECREDINDEVFED"; }
    void PrepararSQLDebito() override;
    void AntesGeracao() override;
    void ValidarCTR() override;
    void ExcluirDebito() override;
    void LimparCreditoIndev() override;
    void CarregarPagoDebito() override;
    void GravarDebito() override;
    void GravarCreditoIndev() override;
    void GravarOutros() override;

private:
    std::pair<TDateTime, TDateTime> Pagamentos(int64_t empresa, bool porCompetencia, TDateTime de, TDateTime ate) const;
    TDateTime Vencimento(int64_t tabelaFeriado, int64_t imposto, int64_t variacao, TDateTime dataFinal);
    QString OrigemCurta() const { return LimparChaveOrigem(GetChaveOrigemCtr()); }
    void LiberarVinculos(int64_t chave);

    std::map<std::tuple<int64_t, int64_t, int64_t, TDateTime>, TDateTime> vencimentos; ///< of this run
};

}
