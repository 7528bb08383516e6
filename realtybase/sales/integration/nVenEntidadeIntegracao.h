#pragma once
#include "nFprEntidadeTransacao.h"
#include "nLocEntidadePagamento.h"
#include "nVenEntidadeTitulo.h"

namespace nVenEntidadeIntegracao {

/// Turns settled titles of sales into financial transactions, and follows when their settlements are cancelled. One object serves
/// one run:
///
///     lista.BaixarTitulos();
///     TnIntegracaoVenFpr integracao;
///     integracao.CodigoEscrit = 1; integracao.ListaTitulos = &lista; integracao.CodigoContaContraP = {caixa};
///     if (integracao.GerarIntegracao() == 0) … integracao.ListaMensagens …
///
/// Titles of one day that follow each other make one transaction, on the account and person of the first: hand over those of one
/// person at a time.
class TnIntegracaoVenFpr : public nLocShare::TIObject {
public:
    int64_t CodigoEscrit = 0;
    const nVenEntidadeTitulo::TnVenListaTitulos *ListaTitulos = nullptr;
    std::vector<int64_t> CodigoContaContraP; ///< where the money comes in or goes out, in equal parts
    bool EhExtornoTransacao = false;         ///< a mirror transaction: all sides inverted, and tied to no settlement

    int64_t CodigoTransacaoRecriar = 0;                      ///< above 0: the number to keep; no cheques are asked for
    std::vector<nLocEntidadePagamento::TCheque> ListaCheque; ///< … these stored ones go to the line of their ContaPlano

    std::vector<nFprEntidadeTransacao::TMensagem> ListaMensagens; ///< of the last operation
    bool OperacaoSucesso = false;                                 ///< it did all of its work

    /// Adds a message for each account that is missing.
    bool ValidarIntegracao();
    /// Asks now for the cheques that GerarIntegracao would ask for, so that no database transaction has to wait for the person.
    /// The titles need not be settled yet.
    void PedirCheques();
    /// Answers the last transaction, or 0 when the validation failed. Any other failure raises and leaves its cause in
    /// ListaMensagens; the transactions of earlier days stay.
    int64_t GerarIntegracao();
    /// After the settlements of the titles were cancelled: removes each CodigoTransacao that has none left, and makes the others
    /// again under their numbers. One that can't be changed stays as it was.
    void ReverterIntegracao();

private:
    class TnMontagem;

    bool ValidarContas();
    void ParaCadaTransacao(const std::function<void(nFprEntidadeTransacao::TTransacao &)> &acao);
    void LancarCheques(nFprEntidadeTransacao::TConta &conta, const nFprEntidadeTitulo::TnTitulosFinanceiro &titulo);
    void Tentar(const std::function<void()> &acao);
    bool ReverterTransacao(int64_t codigo);
    bool RemoverTransacao(int64_t codigo, bool comCheques);
    bool EditarTransacao(int64_t codigo);

    int64_t pessoaDaOrigem = 0;                                              ///< of a rebuilt transaction
    std::deque<std::vector<nFprEntidadeTransacao::TnCheque>> chequesPedidos; ///< for each destination line to come
};

}
