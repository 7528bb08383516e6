/*
 * Turns settled titles into financial transactions and takes these back or remakes them when
 * settlements are cancelled. ParaCadaTransacao cuts the list into runs of one day, TnMontagem
 * fills the shared TTransacao for a run, and GerarIntegracao saves it before the next run
 * overwrites it. PedirCheques makes the same pass without saving and queues the cheques that were
 * typed, which the later pass consumes in the same order. A reversal deletes a transaction without
 * settlements and otherwise builds it again, through a second engine, under its old number.
 */
#include "nFprIntegracaoTitulos.h"
#include "nExcecoes.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>
#include <set>

using namespace nFprEntidadeTransacao;
using namespace nFprTipos;
using nFprEntidadeTitulo::TnTitulosFinanceiro;

namespace nFprIntegracaoTitulos {

namespace {

// Runs one step and puts the given text before the message of whatever it raises. EAbort passes
// unchanged, so that a cancelled dialog doesn't turn into an error message.
template <class Acao> auto Passo(const char *falha, Acao acao)
{
    try {
        return acao();
    } catch (const EAbort &) {
        throw;
    } catch (const std::exception &erro) {
        throw Exception(QString(falha) + u' ' + MensagemDe(erro));
    }
}

}

// ---- the lines

TTransacao &TnMontagem::Montar(TnTitulos doDia)
{
    // Works on the shared TTransacao, so the answer holds only until the next call. The span must
    // have at least one title, whose date becomes that of the transaction, and it has to outlive
    // the assembly. Origin lines are made before calculated ones, and destinations last.
    titulos = doDia;
    Passo("Erro ao tentar criar transação!", [this] {
        transacao.Clear();
        transacao.CodigoEscrit = integracao.CodigoEscrit;
        transacao.DataTransacao = titulos.front()->DataLcto;
        transacao.CodigoTransacaoRecriar = integracao.CodigoTransacaoRecriar;
        CriarTransacao();
    });
    Passo("Erro ao tentar cadastrar conta origem!", [this] { CriarContaOrigem(); });
    Passo("Erro ao tentar cadastrar conta calculada!", [this] { CriarContasOrigemCalc(); });
    CriarContaDestino();
    return transacao;
}

// Adds up one field, picked by member pointer, over the titles of the run. Rounding comes after
// the sum, which removes the binary noise of the additions.
double TnMontagem::Soma(double TnTitulosFinanceiro::*valor) const
{
    double soma = 0;
    for (const auto &titulo : titulos)
        soma += (*titulo).*valor;
    return RoundValor(soma);
}

TConta TnMontagem::Linha(int64_t conta, int64_t historico, int natureza, double valor) const
{
    TConta linha{.CodigoEscrit = integracao.CodigoEscrit,
                 .DataOperacao = transacao.DataTransacao,
                 .CodigoHistCtb = historico,
                 .TipoMovimento = natureza,
                 .OrigemLcto = origemLcto};
    linha.SetCodigoConta(conta);
    linha.ValorConta = linha.ValorOriginal = linha.ValorTotal = RoundValor(valor);
    // Cost centres are spread last, when the line already has its account and its rounded value.
    rateio.Ratear(linha);
    return linha;
}

// Splits the total in rounded parts and gives the last account what remains. 100.00 over three
// accounts gives 33.33, 33.33 and 33.34; 200.00 gives 66.67, 66.67 and 66.66. There has to be at
// least one account, which ValidarIntegracao checks.
void TnMontagem::Repartir(double total, int64_t historico, int natureza, const QString &observacao)
{
    const std::vector<int64_t> &contas = integracao.CodigoContaContraP;
    const double parte = RoundValor(total / double(contas.size()));
    double resto = transacao.TotalOrigem = total;
    for (const int64_t &conta : contas) {
        // The last account is recognised by its address and not by its number, so an account that
        // is listed twice doesn't take the rest too early.
        TConta &destino = transacao.AddContaDestino(Linha(conta, historico, natureza, &conta == &contas.back() ? resto : parte));
        destino.ModoLcto = mlTitulo;
        destino.OrigemCaixa = oxDestino;
        destino.Observacao = observacao;
        resto -= parte;
        LancarCheques(destino);
    }
}

// Cheques come from the first source that applies: the stored ones when a transaction is remade,
// then the queue of PedirCheques, then the person. A remade transaction asks nothing, even when no
// stored cheque fits the account.
void TnMontagem::LancarCheques(TConta &conta)
{
    if (integracao.CodigoTransacaoRecriar > 0) {
        for (const nLocEntidadePagamento::TCheque &cheque : integracao.ListaCheque)
            if (cheque.ContaPlano == conta.CodigoConta)
                conta.Cheque.push_back({.CodigoCheque = cheque.CodigoCheque,
                                        .Valor = cheque.Valor,
                                        .StatusCheque = cheque.StatusCheque,
                                        .Historico = cheque.Historico});
        return;
    }
    // The queue has an entry for each destination line, also for one without cheques. An empty
    // entry is an answer too, and keeps the person from being asked again.
    if (!integracao.chequesPedidos.empty()) {
        conta.Cheque = std::move(integracao.chequesPedidos.front());
        return integracao.chequesPedidos.pop_front();
    }
    if (!PedeCheques(conta.ModalidadeConta))
        return;
    // The lists of cheques and bank accounts are loaded, and DestinoCurrent is set, before the
    // window opens, because it works on the shared transaction.
    TListaCds &cadastros = TListaCds::GetInstance();
    cadastros.CarregarCheque(integracao.CodigoEscrit);
    cadastros.ProcessarCdsCheque();
    cadastros.CarregarContaBanc(integracao.CodigoEscrit);
    cadastros.ProcessarCdsContaBanc();
    transacao.DestinoCurrent = &conta;
    AbrirCheques(conta);
}

// ---- integration

bool TnIntegracaoTitulos::ValidarTitulos()
{
    if (Lista() && !Lista()->ListaTitulos.empty())
        return true;
    ListaMensagens.push_back({"Lista de parcelas para integração não foi criada ou está vazia"});
    return false;
}

bool TnIntegracaoTitulos::ValidarIntegracao()
{
    if (!ValidarTitulos())
        return false;
    // Reached only with titles in the list, so a missing list and missing accounts are not
    // reported together.
    if (CodigoContaContraP.empty())
        ListaMensagens.push_back({"Informe ao menos uma conta de contrapartida para a integração com o financeiro!"});
    return !CodigoContaContraP.empty();
}

// Common frame of the operations: it clears the last result, and acao itself has to set
// OperacaoSucesso at its end. An acao that returns early thus counts as failed without raising.
// The cause of an exception goes to ListaMensagens, and onto a second line of the new exception
// when comCausa is set.
void TnIntegracaoTitulos::Tentar(bool comCausa, const std::function<void()> &acao)
{
    ListaMensagens.clear();
    OperacaoSucesso = false;
    try {
        acao();
    } catch (const EAbort &) {
        throw;
    } catch (const std::exception &erro) {
        ListaMensagens.push_back({MensagemDe(erro)});
        throw Exception("Erro ao tentar gerar integração com o financeiro!" + (comCausa ? "\r\n" + MensagemDe(erro) : QString()));
    }
}

void TnIntegracaoTitulos::Exigir(const std::function<void(TnIntegracaoTitulos &)> &operacao)
{
    QStringList falha;
    try {
        operacao(*this);
    } catch (const EAbort &) {
        throw;
    } catch (const Exception &erro) {
        // Taking the first line keeps the cause from appearing twice when DizACausa put it on the
        // second.
        falha << erro.Message().section("\r\n", 0, 0); // the cause is among the messages
    }
    if (OperacaoSucesso)
        return;
    // Confirmations are left out: they speak of transactions that the caller is about to undo.
    for (const TMensagem &mensagem : ListaMensagens)
        if (mensagem.Tipo != ntMsgConfirmacao)
            falha << mensagem.Mensagem;
    falha.removeDuplicates();
    throw Exception((falha << "Nada foi gravado.").join(u'\n'));
}

void TnIntegracaoTitulos::ParaCadaTransacao(const std::function<void(TTransacao &, TnTitulos)> &acao)
{
    const auto montagem = Passo("Erro ao tentar carregar configurações!", [this] { return CriarMontagem(); });
    // A copy of the list, so the spans handed out stay valid and the titles alive while the
    // callbacks run.
    const auto titulos = Lista()->ListaTitulos;
    for (auto de = titulos.begin(); de != titulos.end();) {
        // Only neighbours are grouped: titles of days 1, 1, 2, 1 make three transactions. A caller
        // that wants one for each day has to sort them first.
        const auto ate = std::find_if(de, titulos.end(), [&](const auto &t) { return t->DataLcto != (*de)->DataLcto; });
        acao(montagem->Montar({de, ate}), {de, ate});
        de = ate;
    }
}

void TnIntegracaoTitulos::PedirCheques()
{
    // With the queue empty, LancarCheques goes to the window. The answers gather in a local list,
    // since putting them in the queue at once would feed them to the next day's lines. After a
    // failure the queue stays empty.
    chequesPedidos.clear();
    Tentar(DizACausa(), [this] {
        if (!ValidarIntegracao())
            return;
        decltype(chequesPedidos) digitados;
        ParaCadaTransacao([&](TTransacao &transacao, TnTitulos) {
            // Expects the first destination lines to be those of the counterpart accounts, in
            // their order. Two days with two accounts give four entries: day 1 with A and B, then
            // day 2 with A and B. GerarIntegracao needs the same titles and accounts to match
            // them.
            for (size_t i = 0; i < CodigoContaContraP.size(); ++i)
                digitados.push_back(transacao.Destino[i].Cheque);
        });
        chequesPedidos = std::move(digitados);
        OperacaoSucesso = true;
    });
}

int64_t TnIntegracaoTitulos::GerarIntegracao()
{
    int64_t ultima = 0;
    Tentar(DizACausa(), [&] {
        if (!ValidarIntegracao())
            return;
        ParaCadaTransacao([&](TTransacao &transacao, TnTitulos titulos) {
            // Opened after the lines are assembled, so it spans AntesDeSalvar and the save but not
            // the window of cheques. A failed save is raised before the commit, which leaves this
            // day unwritten and earlier days in place.
            TnTransacao banco;
            AntesDeSalvar(transacao, titulos);
            transacao.Salvar();
            if (!transacao.OperacaoSucesso)
                throw Exception(transacao.MensagemErro());
            banco.Commit();
            ultima = transacao.CodigoTransacao;
            ListaMensagens.insert(ListaMensagens.end(), transacao.ListaMensagens.begin(), transacao.ListaMensagens.end());
            ListaMensagens.push_back(
                {QString("Integração com o financeiro gerada com sucesso. Transação Nº %1").arg(ultima), ntMsgConfirmacao});
        });
        OperacaoSucesso = true;
    });
    return ultima;
}

// ---- reversal

void TnIntegracaoTitulos::ReverterIntegracao()
{
    Tentar(false, [this] {
        if (!AntesDeReverter())
            return;
        bool todas = true;
        // Starting with 0 skips titles that have no transaction, and the set handles each number
        // once: 0, 7, 7, 9 reverts 7 and 9.
        std::set<int64_t> vistas{0};
        for (const auto &titulo : Lista()->ListaTitulos)
            if (vistas.insert(titulo->CodigoTransacao).second)
                todas &= ReverterTransacao(titulo->CodigoTransacao);
        OperacaoSucesso = todas;
    });
}

bool TnIntegracaoTitulos::ReverterTransacao(int64_t codigo)
{
    if (TemBaixas(codigo)) {
        const bool feito = Passo("Erro ao tentar editar transação. Erro:", [&] { return EditarTransacao(codigo); });
        const QString texto = feito ? "A Transação Nº %1 foi alterada com sucesso!" : "Erro ao tentar alterar a transação Nº %1";
        ListaMensagens.push_back({texto.arg(codigo), feito ? ntMsgConfirmacao : ntMsgExclusao});
        return feito;
    }
    // Asked before the removal, because afterwards the rows that tell whether there were cheques
    // may be gone.
    const bool comCheques = PegarTemRegistro("FPRACERTOCH", "CODIGOESCRIT = ? and CODIGOACERTO = ?", {CodigoEscrit, codigo});
    const bool feito = Passo("Erro ao tentar remover transação!", [&] { return RemoverTransacao(codigo, true); });
    const QString texto = !feito ? "Erro ao tentar remover a transação Nº %1"
        : comCheques             ? "A Transação Nº %1 foi removida com o cancelamento dos cheques selecionados!"
                                 : "A Transação Nº %1 foi removida com sucesso!";
    ListaMensagens.push_back({texto.arg(codigo), ntMsgExclusao});
    return feito;
}

bool TnIntegracaoTitulos::RemoverTransacao(int64_t codigo, bool comCheques)
{
    TTransacao transacao;
    transacao.CodigoEscrit = CodigoEscrit;
    transacao.CodigoTransacao = codigo;
    transacao.RemoverCheques = comCheques;
    transacao.Deletar();
    if (!transacao.OperacaoSucesso)
        ListaMensagens.push_back({transacao.MensagemErro()});
    return transacao.OperacaoSucesso;
}

// Prepares a new engine to repeat an old transaction: the same office, number, accounts and
// cheques. Destinations 10, 10 and 20 give the accounts 10 and 20. ContaPlano ties each cheque to
// its account, which is how LancarCheques finds its line again.
void TnIntegracaoTitulos::Herdar(const TTransacao &antiga)
{
    CodigoEscrit = antiga.CodigoEscrit;
    CodigoTransacaoRecriar = antiga.CodigoTransacao;
    for (const TConta &destino : antiga.Destino) {
        if (!InIntArray(destino.CodigoConta, CodigoContaContraP)) // a bank's fee is a second line on its account
            CodigoContaContraP.push_back(destino.CodigoConta);
        for (const TnCheque &c : destino.Cheque)
            ListaCheque.push_back({.CodigoEscrit = CodigoEscrit,
                                   .CodigoBanco = c.CodigoBanco,
                                   .CodigoAgenciaBancaria = c.CodigoAgenciaBanc,
                                   .CodigoPessoaFin = c.CodigoPessoaFin,
                                   .CodigoContaBanc = c.CodigoContaBanco,
                                   .CodigoCheque = c.CodigoCheque,
                                   .DataEmissao = c.DataEmissao,
                                   .Nominal = c.Nominal,
                                   .NumeroCheque = c.NumeroCheque,
                                   .Valor = c.Valor,
                                   .NrContaBanc = c.NrContaBanc,
                                   .DGContaBanc = c.DgContaBanco,
                                   .StatusCheque = c.StatusCheque,
                                   .ContaPlano = destino.CodigoConta,
                                   .Historico = c.Historico});
    }
}

// Removal and new recording share one database transaction, committed only when both succeeded. A
// transaction that can't be loaded or has no origin lines is left alone and answers false.
bool TnIntegracaoTitulos::EditarTransacao(int64_t codigo)
{
    TnTransacao banco;
    TTransacao antiga;
    antiga.CodigoEscrit = CodigoEscrit;
    antiga.CodigoTransacao = codigo;
    if (!antiga.Carregar() || antiga.Origem.empty())
        return false;
    bool refeita = false;
    ComRestantes(antiga, [&](TnIntegracaoTitulos &nova) {
        nova.Herdar(antiga);
        // The guard carries the messages over even when GerarIntegracao raises, since the new
        // engine is lent for this call. Confirmations are dropped, as ReverterTransacao adds its
        // own.
        const auto contar = qScopeGuard([&] {
            std::ranges::copy_if(nova.ListaMensagens, std::back_inserter(ListaMensagens),
                                 [](const TMensagem &m) { return m.Tipo != ntMsgConfirmacao; });
        });
        // The old transaction goes first, as the new one takes its number. Its cheques are not
        // removed, because Herdar has handed them to the new one.
        refeita = RemoverTransacao(codigo, false) && nova.GerarIntegracao() > 0;
    });
    if (refeita)
        banco.Commit();
    return refeita;
}

}
