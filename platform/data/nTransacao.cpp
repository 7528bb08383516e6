#include "nTransacao.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"
#include <QScopeGuard>
#include <QThread>

TnTransacao::TnTransacao(TnDMConexao &conexao) : conexao(conexao)
{
    conexao.StartTransaction();
    nivel = conexao.Nivel();
}

TnTransacao::~TnTransacao()
{
    try {
        RollBack();
    } catch (const std::exception &) {
        // The connection is gone, and the transaction with it; the failure that is under way says so.
    }
}

void TnTransacao::Commit()
{
    while (nivel > 0 && conexao.Nivel() >= nivel)
        conexao.Commit();
    nivel = 0;
}

void TnTransacao::RollBack()
{
    // Levels that were left open inside go too; one that somebody has ended already isn't mistaken for the caller's.
    for (const int meu = std::exchange(nivel, 0); meu > 0 && conexao.Nivel() >= meu;)
        conexao.RollBack();
}

TnTransacoesJuntas *TnTransacoesJuntas::atual = nullptr;

TnTransacoesJuntas::TnTransacoesJuntas(std::function<void()> primeiro) : aoComecar(std::move(primeiro))
{
    if (!nDMConexao.InTransaction())
        atual = this;
}

TnTransacoesJuntas::~TnTransacoesJuntas()
{
    try {
        Concluir();
    } catch (const std::exception &) {
        // As with a transaction: the failure that is under way says so.
    }
    if (atual == this)
        atual = nullptr;
}

void TnTransacoesJuntas::Proxima()
{
    constexpr int Vez = 250, Pausa = 5; // milliseconds
    if (atual != this || (transacao && aberta.elapsed() < Vez))
        return;
    if (transacao) {
        Concluir();
        QThread::msleep(Pausa); // or this run has the locks again before anybody else
    }
    transacao.emplace();
    aberta.start();
    if (aoComecar)
        aoComecar();
}

void TnTransacoesJuntas::Concluir()
{
    if (!transacao)
        return;
    const auto fim = qScopeGuard([this] { transacao.reset(); });
    transacao->Commit();
}

void TnTransacoesJuntas::Soltar()
{
    if (atual && nDMConexao.Nivel() == 1)
        atual->Concluir();
}

void GravarEmTransacao(const std::function<void()> &acao)
{
    try {
        TnTransacao transacao;
        acao();
        transacao.Commit();
    } catch (const EAbort &) {
        throw;
    } catch (const std::exception &erro) {
        const QString inicio = "Problema ao gravar os dados: ", causa = MensagemDe(erro);
        throw Exception(causa.startsWith(inicio) ? causa : inicio + causa);
    }
}

TnEdicao::TnEdicao(TnClientDataSet &dados, TnLinha linha) : dados(dados)
{
    if (linha == Nova)
        dados.Append();
    else
        dados.Edit();
}

TnEdicao::~TnEdicao()
{
    try {
        if (!gravada && dados.Editando())
            dados.Cancel();
    } catch (const std::exception &) {
        // A handler that refuses to cancel can't be heard while another failure is under way.
    }
}

void TnEdicao::Post()
{
    if (dados.Editando())
        dados.Post();
    gravada = true;
}
