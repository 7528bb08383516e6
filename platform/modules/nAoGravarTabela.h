#pragma once
#include "nObservadorTabelas.h"
#include <functional>

/// A member of a cache, which has it forget its rows when a registry writes to a table whose name begins with one of these, and when
/// another station has changed options:
///     TnAoGravarTabela aoGravar{{"OPCAOIPI"}, [this] { LimparChave(); }};
class TnAoGravarTabela final : TnObservadorTabelas {
public:
    TnAoGravarTabela(QStringList prefixos, std::function<void()> esquecer) : prefixos(std::move(prefixos)), esquecer(std::move(esquecer)) {}

private:
    void TabelaGravada(const QString &tabela) override
    {
        if (EhTabela(tabela, prefixos))
            esquecer();
    }

    const QStringList prefixos;
    const std::function<void()> esquecer;
};
