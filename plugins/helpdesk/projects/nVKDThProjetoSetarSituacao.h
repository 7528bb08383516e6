#pragma once
#include "nVKDThread.h"
#include <QDeadlineTimer>
#include <deque>

/// A user starts ("I") or concludes ("C") an item.
struct TnVKDObProjetoSetarSituacaoInfo {
    int64_t Projeto, Item, Usuario;
    char Situacao;
    std::vector<int64_t> Treinados;

    /// Writes the status and the trained users, both or neither. False when somebody else was first.
    bool Gravar(TnDMConexao &central) const;
    /// The item stands as this change leaves it.
    bool Gravada(TnDMConexao &central) const;
};

/// Who has changed an item, how and when, in words.
QString AvisarOutroAlterou(TnDMConexao &central, int64_t projeto, int64_t item);

/// Writes status changes one after the other, so that nobody waits for the central after a click.
class TnVKDThProjetoSetarSituacao : public TnVKDThread {
public:
    enum TnResultado { Gravada, Conflito, Falhou };
    /// On the main thread, after each change; the text says what the conflict or failure was.
    std::function<void(const TnVKDObProjetoSetarSituacaoInfo &, TnResultado, const QString &texto)> AoTerminar;

    void Add(TnVKDObProjetoSetarSituacaoInfo mudanca);
    /// Returns when all that was added is written, or given up.
    void Esvaziar();

private:
    void Execute() override;
    std::optional<TnVKDObProjetoSetarSituacaoInfo> Primeira();
    std::pair<TnResultado, QString> Aplicar(const TnVKDObProjetoSetarSituacaoInfo &mudanca, const QDeadlineTimer &prazo);

    std::mutex trava;
    std::deque<TnVKDObProjetoSetarSituacaoInfo> FList; ///< the first one stays while it is written
};
