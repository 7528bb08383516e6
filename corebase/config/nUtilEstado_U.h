#pragma once
#include "nUtilCache_U.h"

namespace nUtilEstado_U {

/// The states, read whole at the first question. A finder moves to the state that it found, whose columns GetValorCampo gives
/// until the next search.
class TnUtilEstado {
public:
    bool EncontrarEstadoSiglaEstado(const QString &siglaEstado) { return Encontrar("SIGLAESTADO", {siglaEstado}); }
    /// The country's first state.
    bool EncontrarEstadoCodigoPais(int64_t codigoPais) { return Encontrar("CODIGOPAIS", {codigoPais}); }
    /// By any fields, joined by ";"; letter case doesn't matter.
    bool EncontrarEstadoCustom(const QString &campos, const VariantList &valores) { return Encontrar(campos, valores, loCaseInsensitive); }
    Variant GetValorCampo(const QString &campo) const { return estados.Valor(campo); }

    // For the registry, after it wrote a state.
    bool InserirRegisro(const QString &siglaEstado);
    bool AtualizarRegistro(const QString &siglaEstado);
    bool ExcluirRegistro(const QString &siglaEstado);
    void Refresh() { estados.Limpar(); }

private:
    bool Encontrar(const QString &campos, const VariantList &valores, int opcoes = loExato);

    nUtilCache_U::TnRegistros estados{"ESTADO"};
};

TnUtilEstado &ControleEstado();

}
