/*
 * Turns settled titles into one financial transaction and follows up when settlements are
 * cancelled. Generating checks the events, fills a transaction's header, lets TnLinhas add the
 * accounting lines and saves it. Reversing looks up the transactions of the cancelled titles and
 * either removes each one or removes it and builds it anew from the titles that stay, through a
 * second object of the same class and the same Salvar. A refused removal comes back as false with
 * its reason in Avisos, other failures as exceptions; OperacaoSucesso turns true only at the end
 * of a run.
 */
#include "nLocEntidadeIntegracao.h"
#include "nLocLinhasIntegracao.h"
#include "nTransacao.h"
#include "nUtil.h"
#include <set>

using namespace nFprEntidadeTransacao;
using namespace nFprTipos;
using namespace nLocLinhasIntegracao;

namespace nLocEntidadeIntegracao {

namespace {

/// The failure with what lies behind it.
QString Causas(const std::exception &erro)
{
    // Each level rethrows what it wraps, and the recursion joins the texts from the outermost to
    // the innermost, with a space between. An error that wraps nothing falls through to its own
    // message.
    try {
        std::rethrow_if_nested(erro);
    } catch (const std::exception &causa) {
        return MensagemDe(erro) + u' ' + Causas(causa);
    }
    return MensagemDe(erro);
}

// Unlike Passo, it doesn't nest: the whole chain is flattened into the text of one new exception,
// so the caller's message already tells the cause.
void ComCausa(const QString &falha, const std::function<void()> &acao)
{
    try {
        acao();
    } catch (const std::exception &erro) {
        throw Exception(falha + Causas(erro));
    }
}

/// One column of the links between transactions and titles, by the value of the other.
void LerLinks(const QString &coluna, const QString &chave, const VariantList &valores, std::set<int64_t> &codigos)
{
    // The column names go into the text of the statement, so they have to be constants of the
    // code; only the values are bound. Codes are added to what the set already holds, which lets
    // the caller gather several titles in one set.
    TnSQLPreparado links =
        nDMConexao.Preparar(QString("select %1 from FPRACERTOCXTT where CODIGOESCRIT = ? and %2 = ?").arg(coluna, chave));
    for (links.Params(valores).Abrir(); links.Buscar();)
        codigos.insert(links.Valor().AsInteger());
}

}

void TnIntegracaoLocFpr::GerarIntegracao()
{
    ListaMensagens.clear();
    Avisos.clear();
    OperacaoSucesso = false;
    if (!ValidarIntegracao())
        return;
    TTransacao transacao;
    try {
        Salvar(transacao);
        if (!transacao.OperacaoSucesso)
            throw Exception(transacao.MensagemErro());
    } catch (const std::exception &erro) {
        ListaMensagens.push_back({Causas(erro), ntMsgErro});
        throw Exception("Erro ao tentar gerar integração com o financeiro!");
    }
    ListaMensagens.push_back(
        {QString("Integração com o financeiro gerada com sucesso. Transação Nº %1").arg(transacao.CodigoTransacao), ntMsgConfirmacao});
    OperacaoSucesso = true;
}

bool TnIntegracaoLocFpr::ValidarIntegracao()
{
    // The items of the financial module bring their own accounts, so no events are looked up for
    // it.
    if (ModuloIntegracao != npmnLoc)
        return ListaMensagens.empty();
    try {
        // Only an event without both accounts is reported. One that has just the tenants' account
        // passes here, and CarregarItens refuses it when a title of an owner needs the other.
        const auto eventos = ExecutarSQL("select CODIGOEVENTO, DSEVENTO from EVENTO where TIPOCLASSIFICACAO = 0 "
                                         "and (INQUILINO <> 0 or PROPRIETARIO <> 0) "
                                         "and coalesce(CODIGOCONTAINQ, 0) = 0 and coalesce(CODIGOCONTAPRO, 0) = 0 order by CODIGOEVENTO");
        eventos->ForEach([&] {
            ListaMensagens.push_back({QString("O evento %1  %2 não possuí uma conta do plano vinculada!")
                                          .arg(eventos->Fields(0).AsString(), eventos->Fields(1).AsString()),
                                      ntMsgErro});
        });
    } catch (const std::exception &erro) {
        ListaMensagens.push_back({"Erro ao validar integração. Erro: " + MensagemDe(erro), ntMsgErro});
    }
    return ListaMensagens.empty();
}

void TnIntegracaoLocFpr::Salvar(TTransacao &transacao)
{
    transacao.CodigoEscrit = CodigoEscrit;
    transacao.DataTransacao = DataOperacao;
    // Whatever isn't faReceber is booked as a payment, faNenhuma included.
    transacao.FinalidadeAcerto = Finalidade == faReceber ? faReceber : faPagar;
    transacao.TipoAcerto = taIntegracaoLocacao;
    transacao.CodigoRemessa = CodigoRemessa;
    transacao.CodigoContaBanc = CodigoContaBanc;
    TnLinhas linhas(*this, transacao);
    if (ModuloIntegracao == npmnFpr)
        linhas.CriarContasFinanceiro();
    else
        linhas.CriarContasLocacao();
    transacao.Salvar();
    for (const TMensagem &mensagem : transacao.ListaMensagens)
        if (mensagem.Tipo != ntMsgErro)
            Avisos << mensagem.Mensagem;
}

// ---- reversal

void TnIntegracaoLocFpr::ReverterIntegracao()
{
    ListaMensagens.clear();
    Avisos.clear();
    OperacaoSucesso = false;
    // CodigosDe gives them sorted, which the binary search in TrabalharTransacao depends on.
    const std::vector<int64_t> cancelados = CodigosDe(TitulosBaixa);
    std::set<int64_t> transacoes;
    // All transactions are collected before the first one is changed. The set names a transaction
    // with several cancelled titles once, so it is worked on only once.
    Passo("Erro ao tentar carregar lista de transações!", [&] {
        for (const int64_t titulo : cancelados)
            LerLinks("CODIGOACERTO", "CODIGOTITULO", {CodigoEscrit, titulo}, transacoes);
    });
    bool todas = true;
    ComCausa("Erro ao tentar trabalhar as transações. Erro: ", [&] {
        // The operator &= evaluates its right side even when todas is already false, so one
        // refusal doesn't keep the other transactions from being tried. An exception does end the
        // loop.
        for (const int64_t codigo : transacoes)
            todas &= TrabalharTransacao(codigo, cancelados);
    });
    OperacaoSucesso = todas;
}

// Decides by what is left: with titles 12, 13 and 14 in the transaction, cancelling 13 leaves 12
// and 14 and it is rebuilt, while cancelling all three removes it. TitulosRestantes is refilled on
// every call and so speaks of the last transaction only.
bool TnIntegracaoLocFpr::TrabalharTransacao(int64_t codigo, const std::vector<int64_t> &cancelados)
{
    std::set<int64_t> titulos;
    LerLinks("CODIGOTITULO", "CODIGOACERTO", {CodigoEscrit, codigo}, titulos);
    TitulosRestantes.clear();
    for (const int64_t titulo : titulos)
        if (!std::ranges::binary_search(cancelados, titulo))
            TitulosRestantes << QString::number(titulo);

    // Counted again after the work, because comoFoi is called only then: 3 cheques before and 2
    // after choose the text about cancelled cheques.
    const auto cheques = [&] { return PegarQtdRegistro("FPRACERTOCH", "CODIGOESCRIT = ? and CODIGOACERTO = ?", {CodigoEscrit, codigo}); };
    const int64_t antes = cheques();
    const auto comoFoi = [&] { return cheques() < antes ? "com o cancelamento dos cheques selecionados!" : "com sucesso!"; };
    bool feito = false;
    if (TitulosRestantes.isEmpty()) {
        Passo("Erro ao tentar remover transação!", [&] { feito = RemoverTransacao(codigo, true); });
        const QString texto = feito ? QString("A Transação Nº %1 foi removida ") + comoFoi() : "Erro ao tentar remover a transação Nº %1";
        ListaMensagens.push_back({texto.arg(codigo), ntMsgExclusao});
    } else {
        ComCausa("Erro ao tentar editar transação. Erro: ", [&] { feito = EditarTransacao(codigo); });
        const QString texto = feito ? QString("A Transação Nº %1 foi alterada ") + comoFoi() : "Erro ao tentar alterar a transação Nº %1";
        ListaMensagens.push_back({texto.arg(codigo), feito ? ntMsgInformacao : ntMsgExclusao});
    }
    return feito;
}

bool TnIntegracaoLocFpr::RemoverTransacao(int64_t codigo, bool comCheques)
{
    TTransacao transacao;
    transacao.CodigoEscrit = CodigoEscrit;
    transacao.CodigoTransacao = codigo;
    // True when the transaction goes for good, false when it is rebuilt: CarregarPagamentos then
    // still has to find the cheques.
    transacao.RemoverCheques = comCheques;
    transacao.Deletar();
    if (!transacao.OperacaoSucesso)
        Avisos << transacao.MensagemErro();
    return transacao.OperacaoSucesso;
}

bool TnIntegracaoLocFpr::EditarTransacao(int64_t codigo)
{
    TTransacao antiga;
    antiga.CodigoEscrit = CodigoEscrit;
    antiga.CodigoTransacao = codigo;
    antiga.Carregar();

    // An integration of its own, so that no total runs on from one transaction into the next.
    TnIntegracaoLocFpr resto;
    resto.CodigoEscrit = CodigoEscrit;
    resto.Finalidade = Finalidade != faNenhuma ? Finalidade : antiga.FinalidadeAcerto;
    resto.CodigoRemessa = CodigoRemessa != 0 ? CodigoRemessa : antiga.CodigoRemessa;
    resto.CodigoContaBanc = CodigoContaBanc != 0 ? CodigoContaBanc : antiga.CodigoContaBanc;
    resto.DataOperacao = antiga.Destino.empty() ? antiga.DataTransacao : antiga.Destino.front().DataOperacao;
    resto.CodigoContaContraP = antiga.Destino.empty() ? CodigoContaContraP : antiga.Destino.front().CodigoConta;
    resto.Titulos = TitulosRestantes;

    // Opened before the removal and committed only after the new transaction is saved. Each way
    // out in between, by false or by an exception, passes Commit by.
    TnTransacao banco;
    if (!RemoverTransacao(codigo, false))
        return false;
    resto.CarregarPagamentos();
    TTransacao nova;
    nova.CodigoTransacaoRecriar = codigo;
    resto.Salvar(nova);
    Avisos << resto.Avisos;
    if (!nova.OperacaoSucesso) {
        Avisos << nova.MensagemErro();
        return false;
    }
    banco.Commit();
    return true;
}

/// How the Titulos were paid out: their cheques and transfers, each once, and their cash by batch and person.
void TnIntegracaoLocFpr::CarregarPagamentos()
{
    std::map<int64_t, nLocEntidadePagamento::TCheque> cheques;
    std::map<std::array<int64_t, 3>, nLocEntidadePagamento::TPagamento> pagamentos;
    std::unique_ptr<TnClientDataSet> deCheque, deCarteira, deRemessa;
    // The first number of the key keeps the two kinds apart, 0 for cash and 1 for transfers, so
    // batch 5 and remittance 5 never meet in one entry. The returned reference lets the caller add
    // to the amount or replace it.
    const auto pagamento = [&](std::array<int64_t, 3> chave, const TnClientDataSet &linha) -> double & {
        auto &achado = pagamentos[chave];
        achado.CODIGOPESSOAFIN = linha["CODIGOPESSOAFIN"].AsInteger();
        achado.DataPagamento = linha["DATAPAGAMENTO"].AsDateTime();
        return achado.ValorPagamento;
    };
    for (const int64_t titulo : CodigosDe(Titulos)) {
        const VariantList chave{CodigoEscrit, titulo};
        const QString doTitulo = " where T.CODIGOESCRIT = :ESCRIT and T.CODIGOTITULO = :TITULO";
        TnClientDataSet &c = CarregarSQL(
            deCheque,
            "select C.* from TITULOSCHEQUE T left join FPRCHEQUE C on C.CODIGOESCRIT = T.CODIGOESCRIT and C.CODIGOCHEQUE = T.CODIGOCHEQUE"
                + doTitulo,
            chave);
        c.ForEach([&] {
            cheques[c["CODIGOCHEQUE"].AsInteger()] = {.CodigoEscrit = CodigoEscrit,
                                                      .CodigoBanco = c["CODIGOBANCO"].AsInteger(),
                                                      .CodigoAgenciaBancaria = c["CODIGOAGENCIABANC"].AsInteger(),
                                                      .CodigoPessoaFin = c["CODIGOPESSOAFIN"].AsInteger(),
                                                      .CodigoContaBanc = c["CODIGOCONTABANC"].AsInteger(),
                                                      .CodigoCheque = c["CODIGOCHEQUE"].AsInteger(),
                                                      .DataEmissao = c["DATAEMISSAO"].AsDateTime(),
                                                      .Nominal = c["NOMINAL"].AsString(),
                                                      .NumeroCheque = c["NUMEROCHEQUE"].AsString(),
                                                      .Valor = c["VALOR"].AsFloat()};
        });
        // What an owner owes was taken off the payment.
        TnClientDataSet &d = CarregarSQL(deCarteira,
                                         "select T.SEQ, T.CODIGOPESSOAFIN, T.DATAPAGAMENTO, B.VLRPAGO, O.OPERACAO from TITULOSCARTEIRA T "
                                         "join TITULOS O on O.CODIGOESCRIT = T.CODIGOESCRIT and O.CODIGOTITULO = T.CODIGOTITULO "
                                         "join TITULOSBAIXA B on B.CODIGOESCRIT = T.CODIGOESCRIT and B.CODIGOTITULO = T.CODIGOTITULO"
                                             + doTitulo,
                                         chave);
        // Cash adds up: a title paid with 1000 and one of 100 with OPERACAO 1, in the same batch
        // for the same person, make a payment of 900.
        d.ForEach([&] {
            pagamento({0, d["SEQ"].AsInteger(), d["CODIGOPESSOAFIN"].AsInteger()}, d) +=
                (d["OPERACAO"].AsInteger() == 1 ? -1 : 1) * d["VLRPAGO"].AsFloat();
        });
        TnClientDataSet &r = CarregarSQL(deRemessa,
                                         "select D.* from REMDETTITULOS T left join REMESSADET D on D.CODIGOESCRIT = T.CODIGOESCRIT "
                                         "and D.CODIGOCONTABANC = T.CODIGOCONTABANC and D.CODIGOREMESSA = T.CODIGOREMESSA "
                                         "and D.SEQREMESSADETALHE = T.SEQREMESSADETALHE"
                                             + doTitulo,
                                         chave);
        // Assigned, not added, because the row holds the amount of the whole transfer: one of 900
        // that covers two titles is read twice and stays 900.
        r.ForEach(
            [&] { pagamento({1, r["CODIGOREMESSA"].AsInteger(), r["SEQREMESSADETALHE"].AsInteger()}, r) = r["VALORPAGAMENTO"].AsFloat(); });
    }
    for (const auto &[codigo, cheque] : cheques)
        ListaCheque.push_back(cheque);
    // In the order of the keys, cash before transfers; the destination lines follow this order.
    for (const auto &[chave, feito] : pagamentos)
        ListaPagamento.push_back(feito);
}

}
