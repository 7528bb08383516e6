#pragma once
#include "nDateTime.h"

namespace nFisUtilLctoFisTmp_U {

/// Puts the exits that are returns into LCTOFISTMP, for queries to join. Each connection sees only its own rows, which stay
/// until they are cleared.
struct TnFisUtilLctoFisTmp {
    /// The establishments are a list, "1;3..5". With "porPagamento" the period is that of the payments of their duplicates.
    static void CarregarTempDevolucao(int64_t empresa, const QString &estabs, TDateTime dataInicial, TDateTime dataFinal,
                                      bool porPagamento);
    static void LimparTempDevolucao();
};

}
