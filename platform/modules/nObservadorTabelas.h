#pragma once
#include <QString>

/// Hears of every row that a registry of this program writes or deletes, for as long as it exists: what keeps options in
/// memory learns so that they are out of date, also from registries that have no rules.
class TnObservadorTabelas {
public:
    TnObservadorTabelas();
    TnObservadorTabelas(const TnObservadorTabelas &) = delete;
    /// The name is in upper case. Somebody may be in the middle of reading what is kept: only take note here.
    virtual void TabelaGravada(const QString &tabela) = 0;

protected:
    ~TnObservadorTabelas();
};

void AvisarTabelaGravada(const QString &tabela);
