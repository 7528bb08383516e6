#pragma once
#include <QStringList>
#include <set>
#include <vector>

namespace nZovManutencao {

/// A company, or one of its establishments.
struct TnLugar {
    int64_t Empresa = 0;
    int64_t Estab = 0; ///< 0: all of it, or a company that has none
    auto operator<=>(const TnLugar &) const = default;
};

/// Which establishments the users' own filters let through. It is made before codes change: a filter names codes, and would
/// then lock its user out of a company, or let one in whom it kept out.
class TnAcessoDosUsuarios {
public:
    TnAcessoDosUsuarios();

    /// After a change of code: rewrites filters so that everybody reaches what they reached before.
    void Seguir(const TnLugar &origem, const TnLugar &destino) const;
    /// The names of those who reach only one of the two. No rule says what they may see once these are merged.
    QStringList ComAcessoDiferente(const TnLugar &origem, const TnLugar &destino) const;

private:
    struct TnUsuario {
        int64_t Codigo;
        QString Nome, Filtro;
        std::set<TnLugar> Liberados;
    };
    std::vector<TnUsuario> usuarios;
};

}
