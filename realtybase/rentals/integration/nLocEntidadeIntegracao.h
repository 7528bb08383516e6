#pragma once
#include "nFprEntidadeTransacao.h"
#include "nLocEntidadePagamento.h"
#include <QStringList>

namespace nLocEntidadeIntegracao {

/// One line of a receipt as a settled title has paid it; from the financial module, one receivable.
struct TnItensIntegracao {
    int64_t CodigoEscrit = 0;
    QString CodigoCabecalho; ///< of the receivable
    int64_t CodigoTitulo = 0, CodigoTituloBaixa = 0, CodigoConta = 0, CodigoEvento = 0;
    int Operacao = 0; ///< 1 or -1
    double ValorEvento = 0, ValorNominal = 0, ValorBonificado = 0, ValorDesconto = 0;
    double ValorMulta = 0, ValorJuros = 0, ValorTarifas = 0, ValorPago = 0; ///< only in the first item of a title
};

/// Turns settled rental titles into one financial transaction, and follows when their settlements are cancelled.
/// One object serves one run:
///
///     TnIntegracaoLocFpr integracao;
///     integracao.CodigoEscrit = 1; integracao.DataOperacao = dia; integracao.CodigoContaContraP = caixa;
///     integracao.Finalidade = faReceber; integracao.Titulos = {"12", "13"};
///     integracao.GerarIntegracao();
///     … integracao.OperacaoSucesso, integracao.ListaMensagens …
///
/// The financial module (npmnFpr) gives items, totals and ValorContraPartida instead of titles.
class TnIntegracaoLocFpr : public nLocShare::TIObject {
public:
    int64_t CodigoEscrit = 0;
    int64_t CodigoContaBanc = 0;    ///< the office's bank account
    int64_t CodigoContaContraP = 0; ///< the account of the chart where the money comes in or goes out
    int64_t CodigoRemessa = 0;
    TDateTime DataOperacao;
    nFprTipos::TFinalidadeAcerto Finalidade = nFprTipos::faNenhuma; ///< from tenants, or to owners
    TnPerModulo ModuloIntegracao = npmnLoc;

    // Codes of titles; anything but digits is refused.
    QStringList Titulos;          ///< to be integrated
    QStringList TitulosBaixa;     ///< whose settlement is cancelled
    QStringList TitulosRestantes; ///< that stay in the transaction that was rebuilt last

    std::vector<nLocEntidadePagamento::TCheque> ListaCheque;                  ///< that pay the owners, stored already
    std::vector<nLocEntidadePagamento::TPagamento> ListaPagamento;            ///< … and what pays them otherwise
    double ValorJuro = 0, ValorMulta = 0, ValorDesconto = 0, ValorTarifa = 0; ///< those of the titles are added
    double ValorContraPartida = 0;
    std::vector<TnItensIntegracao> ListaItensIntegracao;
    QStringList ContasOrigem;

    std::vector<nFprEntidadeTransacao::TMensagem> ListaMensagens; ///< of the last operation
    QStringList Avisos;           ///< of the financial engine: sides that don't balance, why a rebuild was refused
    bool OperacaoSucesso = false; ///< it did all of its work

    /// Events that lack their account only leave messages. Any other failure raises, with its cause in ListaMensagens.
    /// Nothing is written in both cases.
    void GerarIntegracao();
    /// Adds a message for each event of tenants or owners that has no account; answers whether there is no message.
    bool ValidarIntegracao();
    /// Removes the transactions whose titles are all in TitulosBaixa, and makes the others that have some again, under their numbers.
    /// One that can't be changed stays as it was. Purpose, remittance and bank account are the transaction's own unless they are set.
    void ReverterIntegracao();

private:
    bool TrabalharTransacao(int64_t codigo, const std::vector<int64_t> &cancelados);
    bool RemoverTransacao(int64_t codigo, bool comCheques);
    bool EditarTransacao(int64_t codigo);
    void CarregarPagamentos();
    /// Builds the transaction from the members and saves it.
    void Salvar(nFprEntidadeTransacao::TTransacao &transacao);
};

}
