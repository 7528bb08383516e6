#pragma once
#include "nObservadorTabelas.h"
#include <QStringList>
#include <functional>

/// A member of a cache, which has it forget its rows when a registry writes to a table whose name begins with one of these:
///     TnAoGravarTabela aoGravar{{"OPCAOIPI"}, [this] { LimparChave(); }};
class TnAoGravarTabela final : TnObservadorTabelas {
public:
    TnAoGravarTabela(QStringList prefixos, std::function<void()> esquecer) : prefixos(std::move(prefixos)), esquecer(std::move(esquecer)) {}

private:
    void TabelaGravada(const QString &tabela) override
    {
        if (std::ranges::any_of(prefixos, [&](const QString &prefixo) { return tabela.startsWith(prefixo); }))
            esquecer();
    }

    const QStringList prefixos;
    const std::function<void()> esquecer;
};
