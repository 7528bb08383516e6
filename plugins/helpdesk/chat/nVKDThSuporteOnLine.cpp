/*
 * Polls the central in a loop and passes new rows to the main thread. Each round works on its own
 * copy of the position that Seguir sets; a failed round is logged, and the next one tries again.
 */
#include "nVKDThSuporteOnLine.h"
#include "nDateUtil.h"
#include "nKofUtils.h"
#include "nVKDSFuncoes_U.h"

using namespace nVKDMensagens;

void TnVKDThSuporteOnLine::Seguir(TnPosicao nova)
{
    const std::lock_guard posse(trava);
    posicao = nova;
}

void TnVKDThSuporteOnLine::Execute()
{
    for (; !Terminated(); Dormir(std::chrono::milliseconds(Interval))) {
        std::unique_lock posse(trava);
        const TnPosicao de = posicao;
        // Released before the query, so that Seguir doesn't wait for the database.
        posse.unlock();
        try {
            if (de.Atendimento)
                DoPegarMensagem(de);
            ++CountAtualizacao;
        } catch (const std::exception &causa) {
            if (Terminated())
                return;
            erro = MensagemDe(causa) + QString("\r\nNum: %1 SEQnew: %2").arg(de.Atendimento).arg(de.Seq);
            TnKofUtils::GravarLog("SOLTh" + FormatDateTime("yy mm dd", Now()), erro);
            LiberarCon();
        }
    }
}

void TnVKDThSuporteOnLine::DoPegarMensagem(TnPosicao de)
{
    TnTransacao transacao = nVKDSFuncoes_U::StartTransaction(Con());
    std::vector<TnItemAtendimento> itens = PegarItens(Con(), de.Atendimento, Suporte, de.Seq);
    transacao.Commit();
    for (TnItemAtendimento &item : itens)
        item.DataHora = Now();
    // The position goes along, so that the receiver can tell which request the rows answer.
    if (!itens.empty())
        Synchronize([&] { AoReceber(de, itens); });
}
