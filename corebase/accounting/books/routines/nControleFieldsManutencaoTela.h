#pragma once
#include <QScopeGuard>
#include <functional>
#include <set>

class TnDM;

/// Marks the time in which a module corrects its own fields: its handlers for what a person types then stay quiet.
class TnControleFieldsManutencaoTela {
public:
    static void Controlar(const TnDM &modulo, const std::function<void()> &passo)
    {
        const auto marca = modulos.insert(&modulo);
        const auto fim = qScopeGuard([&] { modulos.erase(marca); });
        passo();
    }
    static bool EmManutencao(const TnDM &modulo) { return modulos.contains(&modulo); }

private:
    static inline std::multiset<const TnDM *> modulos;
};
