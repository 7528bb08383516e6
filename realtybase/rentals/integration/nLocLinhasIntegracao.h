#pragma once
#include "nFprRateioAutomatico.h"
#include "nLocEntidadeIntegracao.h"
#include "nUtilDB.h"

/// The inner works of TnIntegracaoLocFpr.
namespace nLocLinhasIntegracao {

/// A failure of the action rises under this text.
void Passo(const QString &falha, const std::function<void()> &acao);
/// Each once, in ascending order. Raises for a text that is no code.
std::vector<int64_t> CodigosDe(const QStringList &titulos);

/// The lines of one transaction: what is settled by account, the charges, and where the money goes.
class TnLinhas {
public:
    /// Reads the office's settings.
    TnLinhas(nLocEntidadeIntegracao::TnIntegracaoLocFpr &integracao, nFprEntidadeTransacao::TTransacao &transacao);

    /// From the integration's Titulos; fills its items, totals and ContasOrigem on the way.
    void CriarContasLocacao();
    /// From the items that it has.
    void CriarContasFinanceiro();

private:
    using TConta = nFprEntidadeTransacao::TConta;

    void CarregarItens(TnClientDataSet &linhas);
    void SomarEncargos(nLocEntidadeIntegracao::TnItensIntegracao &item, const TnClientDataSet &linhas);
    void CarregarTextos(int64_t recibo);
    void CriarContasOrigemLocacao();
    void CriarContasOrigemFinanceiro();
    void CriarContasOrigemCalc();
    void CriarContasDestinoLocacao();
    void CriarContasDestinoFinanceiro();
    void CriarContaCheque(const nLocEntidadePagamento::TCheque &cheque);
    void CriarContaTarifa();

    TConta AdicionarConta(int64_t conta, const QString &historico, double valor, int natureza) const;
    void AddOrigem(TConta conta);
    QString Complemento(const char *coluna, bool comInquilino = true) const;
    QString ComplementoDaOrigem() const;
    bool Recebe() const { return integracao.Finalidade == nFprTipos::faReceber; }

    nLocEntidadeIntegracao::TnIntegracaoLocFpr &integracao;
    nFprEntidadeTransacao::TTransacao &transacao;
    std::optional<nFprRateioAutomatico::TnRateioAutomatico> rateio;
    std::unique_ptr<TnClientDataSet> configuracao;
    int64_t eventoBonificacao = 0;
    Variant contaBancaria; ///< number and digit
    double totalPago = 0;
    QString recibo, proprietario, inquilino, imovel; ///< of the last title, for the complements
};

}
