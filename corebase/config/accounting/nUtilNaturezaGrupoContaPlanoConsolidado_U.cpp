/*
 * Answers whether a group of a shared chart is debit or credit from natures read in one query and
 * kept for the chart chosen last. CfgPlano() has to come first, since NaturezaGrupo() reads
 * nothing itself.
 */
#include "nUtilNaturezaGrupoContaPlanoConsolidado_U.h"
#include "nGruposConta.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

using namespace nGruposConta;

namespace nUtilNaturezaGrupoContaPlanoConsolidado_U {

using TPlano = TnUtilNaturezaGrupoContaPlanoConsolidado;

TPlano &PlanoConsolidado() { return TnSingleton<TPlano>::GetInstance(); }
void PlanoConsolidadoDestroy() { TnSingleton<TPlano>::ReleaseInstance(); }

TPlano &TPlano::CfgPlano(int64_t codigoPlano)
{
    if (std::exchange(plano, codigoPlano) != codigoPlano)
        naturezas.reset();
    // Also empty after LimparCfg(), whose -1 differs from the next chart's code. Groups 0 to 2 get
    // constants, and the table's columns follow from group 3.
    if (!naturezas)
        naturezas =
            PegarValorCampo("PLANOGRUPOEMPRESACFG",
                            "cast(0 as integer) NATUREZAGRUPO0, cast(1 as integer) NATUREZAGRUPO1, cast(-1 as integer) NATUREZAGRUPO2, "
                                + ColunasDosGrupos("NATUREZAGRUPO", 3),
                            "CODIGOPLANOGRUPOEMP = :PLANO", {plano});
    return *this;
}

int TPlano::NaturezaGrupo(const QString &classificacao) const
{
    return NaturezaDoGrupo(naturezas.value_or(Variant()), classificacao, "Grupo inválido ou não configurado para o plano: ", plano);
}

}
