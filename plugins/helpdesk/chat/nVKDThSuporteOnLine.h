#pragma once
#include "nVKDMensagens.h"
#include "nVKDThread.h"

/// Asks the central, again and again, for the support's new rows of one attendance.
class TnVKDThSuporteOnLine : public TnVKDThread {
public:
    /// The attendance (0: none), and the last row that the chat has.
    struct TnPosicao {
        int64_t Atendimento = 0, Seq = 0;
        bool operator==(const TnPosicao &) const = default;
    };
    void Seguir(TnPosicao nova);
    /// On the main thread, with the rows behind a position. They come again until Seguir has moved past them.
    std::function<void(TnPosicao, const std::vector<nVKDMensagens::TnItemAtendimento> &)> AoReceber;

    std::atomic<int> Interval = 3000;          ///< milliseconds
    std::atomic<int64_t> CountAtualizacao = 0; ///< steps that ended well
    QString erro;                              ///< the last one; to be read when it has ended

private:
    void Execute() override;
    void DoPegarMensagem(TnPosicao de);

    std::mutex trava;
    TnPosicao posicao;
};
