#pragma once
#include <QStringList>

/// Hears of every row that a registry of this program writes or deletes, for as long as it exists: what keeps options in
/// memory learns so that they are out of date, also from registries that have no rules.
class TnObservadorTabelas {
public:
    TnObservadorTabelas();
    TnObservadorTabelas(const TnObservadorTabelas &) = delete;
    /// The name is in upper case. It is empty when another station has changed options, which may be in any table: EhTabela says yes
    /// then. Somebody may be in the middle of reading what is kept: only take note here.
    virtual void TabelaGravada(const QString &tabela) = 0;

protected:
    ~TnObservadorTabelas();
    /// Whether the table that was written is one whose name begins like this.
    static bool EhTabela(const QString &tabela, const QStringList &inicios);
};

void AvisarTabelaGravada(const QString &tabela);

/// Each step of a person begins with this one question: has any station changed options since? What is kept of them is forgotten then.
/// Within a run or a transaction they stay as they are. The tables that count are listed in 33_triggers.sql.
void ConferirOpcoes();
