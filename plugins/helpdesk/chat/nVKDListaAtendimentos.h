#pragma once
#include <QString>
#include <optional>

// This customer's attendances at the central, for a person to choose from.
namespace nVKDListaAtendimentos {

/// What is 0 or empty lets all through.
struct TnFiltroAtendimentos {
    int64_t Servico = 0, Usuario = 0;
    QString Tipos, Status; ///< letters joined by ";"
    QString Condicoes;     ///< each with its "and", over ATENDIMENTO A and the customer's USUARIO US
};
/// Nothing when the person gives up.
std::optional<TnFiltroAtendimentos> PedirFiltro();
/// The chosen one's number, or 0. Rows and conversations arrive while the person looks.
int64_t ListarAtendimentos(const TnFiltroAtendimentos &filtro);

}
