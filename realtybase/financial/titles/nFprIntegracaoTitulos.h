#pragma once
#include "nFprEntidadeTitulo.h"
#include "nFprRateioAutomatico.h"
#include "nLocEntidadePagamento.h"
#include <span>

/// What the integrations of sales and of development share: settled titles become financial transactions, one for each run of titles
/// of one day, and these follow when settlements are cancelled.
namespace nFprIntegracaoTitulos {

using TnTitulos = std::span<const std::shared_ptr<nFprEntidadeTitulo::TnTitulosFinanceiro>>;
class TnMontagem;

class TnIntegracaoTitulos : public nLocShare::TIObject {
public:
    int64_t CodigoEscrit = 0;
    std::vector<int64_t> CodigoContaContraP; ///< where the money comes in or goes out, in equal parts

    int64_t CodigoTransacaoRecriar = 0;                      ///< above 0: the number to keep; no cheques are asked for
    std::vector<nLocEntidadePagamento::TCheque> ListaCheque; ///< … these stored ones go to the line of their ContaPlano

    std::vector<nFprEntidadeTransacao::TMensagem> ListaMensagens; ///< of the last operation
    bool OperacaoSucesso = false;                                 ///< it did all of its work

    /// Adds a message for each thing that is missing: titles, accounts.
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

    /// For a caller that stores all or nothing: runs one of the three, and raises with all its messages unless it succeeded.
    void Exigir(const std::function<void(TnIntegracaoTitulos &)> &operacao);

protected:
    virtual const nFprEntidadeTitulo::TnListaTitulos *Lista() const = 0;
    virtual bool ValidarTitulos();
    virtual std::unique_ptr<TnMontagem> CriarMontagem() = 0;
    /// In one database transaction with the save.
    virtual void AntesDeSalvar(nFprEntidadeTransacao::TTransacao &, TnTitulos) {}
    /// A failed GerarIntegracao raises with its cause on a second line.
    virtual bool DizACausa() const { return false; }

    /// False: there is nothing to revert.
    virtual bool AntesDeReverter() = 0;
    virtual bool TemBaixas(int64_t transacao) const = 0;
    /// Hands over a new engine whose titles are the settlements that the transaction still has.
    virtual void ComRestantes(const nFprEntidadeTransacao::TTransacao &antiga,
                              const std::function<void(TnIntegracaoTitulos &)> &refazer) = 0;

private:
    friend class TnMontagem;

    void ParaCadaTransacao(const std::function<void(nFprEntidadeTransacao::TTransacao &, TnTitulos)> &acao);
    void Tentar(bool comCausa, const std::function<void()> &acao);
    bool ReverterTransacao(int64_t codigo);
    bool RemoverTransacao(int64_t codigo, bool comCheques);
    bool EditarTransacao(int64_t codigo);
    void Herdar(const nFprEntidadeTransacao::TTransacao &antiga);

    std::deque<std::vector<nFprEntidadeTransacao::TnCheque>> chequesPedidos; ///< for each destination line to come
};

/// Makes the lines of the transactions of one run.
class TnMontagem {
public:
    TnMontagem(TnIntegracaoTitulos &integracao, int origemLcto) : integracao(integracao), origemLcto(origemLcto) {}
    virtual ~TnMontagem() = default;
    nFprEntidadeTransacao::TTransacao &Montar(TnTitulos doDia);

protected:
    /// It is empty but for office, day and number.
    virtual void CriarTransacao() = 0;
    virtual void CriarContaOrigem() = 0;
    virtual void CriarContasOrigemCalc() = 0;
    virtual void CriarContaDestino() = 0;
    virtual bool PedeCheques(nFprTipos::TModalidadeConta modalidade) const = 0;
    virtual void AbrirCheques(const nFprEntidadeTransacao::TConta &destino) = 0;

    double Soma(double nFprEntidadeTitulo::TnTitulosFinanceiro::*valor) const;
    /// With its cost centres.
    nFprEntidadeTransacao::TConta Linha(int64_t conta, int64_t historico, int natureza, double valor) const;
    /// A destination line for each counterpart account, with its cheques; the last takes the odd cents.
    void Repartir(double total, int64_t historico, int natureza, const QString &observacao);

    nFprEntidadeTransacao::TTransacao &transacao = nFprEntidadeTransacao::TTransacao::GetInstance(); ///< the window of cheques works on it
    TnTitulos titulos;

private:
    void LancarCheques(nFprEntidadeTransacao::TConta &conta);

    TnIntegracaoTitulos &integracao;
    const int origemLcto;
    const nFprRateioAutomatico::TnRateioAutomatico rateio;
};

}
