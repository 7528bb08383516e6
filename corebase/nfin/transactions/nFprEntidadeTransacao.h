#pragma once
#include "nFprListaCds.h"
#include "nLocShare.h"
#include <deque>

/// Financial transactions (settlements): the one way in which money reaches the cash book and the accounts.
///
///     TTransacao transacao;
///     transacao.CodigoEscrit = 1; transacao.DataTransacao = data; transacao.FinalidadeAcerto = faReceber; …
///     TConta &aluguel = transacao.AddContaOrigem({});
///     aluguel.SetCodigoConta(310); aluguel.SetValorConta(1500); aluguel.TipoMovimento = ncCredito;
///     … the same for the destination …
///     transacao.Salvar();
///     if (!transacao.OperacaoSucesso) throw Exception(transacao.MensagemErro());
namespace nFprEntidadeTransacao {

using nFprListaCds::TListaCds;

struct TMensagem {
    QString Mensagem;
    TnTipoMensagem Tipo = ntMsgErro;
};
/// For callers that fill a message in steps before they add a copy to their list.
extern TMensagem Mensagem;

/// A number that no other line, share or cheque of this run has.
int64_t NovoHashCode();

struct TMoeda {
    int64_t CodigoMoeda = 0; ///< 0: the national one
};

/// The share of a line that goes to one cost centre.
struct TRateioCentroCusto {
    int64_t HashCode = NovoHashCode();
    int64_t CodigoEscrit = 0, CodigoCaixa = 0, CodigoCentroCusto = 0;
    double PercentualCentroCusto = 0;
    double Valor = 0, ValorOriginal = 0;
    nFprTipos::TContaOperacao Operacao = nFprTipos::ocInserir;

    /// Of a share that is being edited, the first value is kept as the original one.
    void SetValor(double valor);
};

/// A cheque of a line. One whose code is stored already is only tied to the settlement; any other is written, and gets its code.
struct TnCheque {
    int64_t HashCode = NovoHashCode(), HashConta = 0;
    int64_t CodigoEscrit = 0, CodigoTransacao = 0, CodigoCaixa = 0, CodigoCheque = 0;
    int SeqCheque = 1;
    int64_t CodigoPessoaFin = 0, CodigoBanco = 0, CodigoAgenciaBanc = 0;
    QString NrContaBanc, DgContaBanco;
    int64_t CodigoContaBanco = 0;
    QString NumeroCheque;
    TDateTime DataEmissao, DataPrevisao;
    QString Nominal;
    double Valor = 0;
    nFprTipos::TTipoCheque TipoCheque = nFprTipos::chProprio;
    bool Inserido = false;
    nFprTipos::TStatusCheque StatusCheque = nFprTipos::scNenhum; ///< what this settlement does with it
    nFprTipos::TStatusCheque StatusAtual = nFprTipos::scNenhum;  ///< what has become of it since
    QString Historico;
    nFprTipos::TStatusRegistro StatusRegistro = nFprTipos::srInserindo; ///< srRemovendo leaves it out
    nFprTipos::TTipoAcerto TipoAcerto = nFprTipos::taNenhum;
};

/// A write-off of another module that a line settles. The kind of the transaction says where the link is kept:
///
///     rentals                 FPRACERTOCXTT     –, title, write-off
///     development             FPRACERTOCXNE     invoice, instalment, write-off
///     commission received     FPRACERTOCXVCR    sale, commission, write-off
///     commission paid         FPRACERTOCXVCP    sale, commission, write-off
///     sale instalment         FPRACERTOCXVPR    sale, instalment, write-off
///     owner transfer          FPRACERTOCXVRP    sale, instalment, write-off, owner
///
/// The four of sales need their write-off stored, and go when it is deleted; the other two outlive it.
struct TnTituloBaixa {
    int64_t CodigoEscrit = 0, CodigoTitulo = 0, CodigoTituloBaixa = 0, Cabecalho = 0;
    int64_t CodigoPessoaFin = 0; ///< owner of a transfer; 0: the person of the line
};

/// A receivable or payable of the financial module, which its line writes off by the line's value. One that is settled,
/// renegotiated or cancelled already makes the save fail.
struct TTitulo {
    int64_t CodigoEscrit = 0, CodigoTransacao = 0;
    QString CodigoTitulo;    ///< empty: the line has no title
    int64_t CodigoBaixa = 0; ///< given by the save
    int OperacaoAcerto = 0;
    int64_t CodigoPessoaFin = 0;
    QString NomePessoa, Documento;
    nFprTipos::TTipoTitulo TipoTitulo = nFprTipos::ttNenhum; ///< none: a credit line settles a receivable, a debit line a payable
    int64_t CodigoConta = 0;
    TDateTime Pagamento; ///< empty: the day of the line
    double Valor = 0, Saldo = 0, Juro = 0, Multa = 0, Desconto = 0;
    nFprTipos::TnOrigemDoc OrigemDoc = nFprTipos::ogNenhum;
    QString CodigoCabecalho;
    nFprTipos::TStatusRegistro StatusRegistro = nFprTipos::srInserindo;
};

/// One line of a transaction, stored as one cash item. Office and side are those of its transaction and list.
struct TConta {
    int64_t HashCode = NovoHashCode();
    int Indice = 0;
    int64_t CodigoEscrit = 0, CodigoTransacao = 0;
    TTitulo Titulo;
    int64_t CodigoConta = 0;
    int64_t CodigoCaixa = 0;     ///< given by the save
    int64_t CodigoPessoaFin = 0; ///< 0: that of the title, else of the transaction
    TDateTime DataOperacao;      ///< empty: the day of the transaction
    QString DescrConta;
    TMoeda Moeda;
    double Cotacao = nFprTipos::TFprTransacao::GetReal();
    std::vector<TnCheque> Cheque;
    std::vector<TRateioCentroCusto> CentroCusto;
    std::vector<TnTituloBaixa> TituloBaixa;
    nFprTipos::TModalidadeConta ModalidadeConta = nFprTipos::mcNaoAplica;
    QString Observacao; ///< complement of the history
    double ValorConta = 0, ValorOriginal = 0, Juro = 0, Multa = 0, Tarifa = 0, Desconto = 0, AcrescContrat = 0, ValorTotal = 0;
    int64_t CodigoHistCtb = 0;
    nFprTipos::TContaOperacao Operacao = nFprTipos::ocInserir;
    nFprTipos::TModoLcto ModoLcto = nFprTipos::mlManual;
    int TipoMovimento = 0; ///< a TNaturezaCusto; a line without one can't be saved
    nFprTipos::TContaCalc TipoContaCalc = nFprTipos::ccNaoSeAplica;
    int OrigemLcto = nFprTipos::olFinanceiro; ///< a TOrigemLctoCaixa
    int OrigemCaixa = 0;

    /// With the account's description and modality.
    void SetCodigoConta(int64_t codigo);
    /// Of a line that is being edited, the first value is kept as the original one.
    void SetValorConta(double valor);
};

/// References to lines hold while others are added.
using TListaContas = std::deque<TConta>;

/// Set the public members, add the lines, save. The sides need not balance; where they don't, the save leaves a warning.
class TTransacao : public nLocShare::TIObject {
public:
    TTransacao() = default;
    TTransacao(const TTransacao &) = delete;
    /// The shared one, made at its first use.
    static TTransacao &GetInstance();

    int64_t CodigoEscrit = 0;
    int64_t CodigoTransacao = 0;        ///< given by Salvar, 0 after a failure; read by Carregar and Deletar
    int64_t CodigoTransacaoRecriar = 0; ///< above 0: the number to save it under, which must be free
    int64_t CodigoRemessa = 0, CodigoContaBanc = 0;
    TDateTime DataTransacao;
    nFprTipos::TTipoAcerto TipoAcerto = nFprTipos::taNenhum;
    nFprTipos::TFinalidadeAcerto FinalidadeAcerto = nFprTipos::faNenhuma;
    int64_t CodigoPessoaFin = 0; ///< 0: several
    bool EhVendaParcela = false; ///< of sales: instalments and owner transfers, not commissions
    int OrigemDado = 0;
    double TotalOrigem = 0; ///< kept by whoever adds the lines; without its sign it is the value of the settlement
    TListaContas Origem, OrigemCalc, Destino;
    TConta *DestinoCurrent = nullptr; ///< the line whose cheques are keyed
    bool RemoverCheques = true;       ///< Deletar takes the cheques along, but for those that another settlement has too

    bool OperacaoSucesso = false;
    std::vector<TMensagem> ListaMensagens; ///< of the last save or delete
    /// Why it failed; empty when it didn't.
    QString MensagemErro() const;

    void Clear();
    TConta &AddContaOrigem(TConta conta) { return Origem.emplace_back(std::move(conta)); }
    TConta &AddContaOrigemCalc(TConta conta) { return OrigemCalc.emplace_back(std::move(conta)); }
    TConta &AddContaDestino(TConta conta) { return Destino.emplace_back(std::move(conta)); }
    /// All lines in the order in which they are saved: origin, calculated, destination.
    std::vector<TConta *> Contas();

    // Neither of these two raises. Each does all of its work or nothing, and leaves a transaction around it usable.

    /// Writes the settlement, its cash items with their shares, cheques, write-offs and links, and its accounting entries.
    void Salvar();
    /// Takes all of that away again and reopens the titles. A settlement that isn't there is a failure.
    void Deletar();

    /// Reads settlement CodigoTransacao of CodigoEscrit as it is stored now; false, and cleared, when there is none.
    bool Carregar();

private:
    TTransacao &operator=(TTransacao &&) = default;
    void Tentar(const QString &aviso, const std::function<void()> &trabalho);
};

/// The transaction that the cheque dialog works on.
extern std::shared_ptr<TTransacao> Transacao;

}
