#include "nTransacao.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"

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
