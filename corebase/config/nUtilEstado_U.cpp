#include "nUtilEstado_U.h"

namespace nUtilEstado_U {

TnUtilEstado &ControleEstado() { return TnSingleton<TnUtilEstado>::GetInstance(); }

bool TnUtilEstado::Encontrar(const QString &campos, const VariantList &valores, int opcoes)
{
    estados.Buscar();
    return estados.Localizar(campos, valores, opcoes);
}

bool TnUtilEstado::InserirRegisro(const QString &siglaEstado)
{
    estados.Buscar();
    return estados.InserirRegisro("SIGLAESTADO", {siglaEstado});
}

bool TnUtilEstado::AtualizarRegistro(const QString &siglaEstado)
{
    estados.Buscar();
    return estados.AtualizarRegistro("SIGLAESTADO", {siglaEstado});
}

bool TnUtilEstado::ExcluirRegistro(const QString &siglaEstado)
{
    estados.Buscar();
    return estados.ExcluirRegistro("SIGLAESTADO", {siglaEstado});
}

}
