#pragma once
#include "nAoGravarTabela.h"
#include "nVariant.h"
#include <optional>

namespace nUtilNaturezaGrupoContaPlanoConsolidado_U {

/// The natures of the account groups in the chart of a group of companies. Assets (1) and liabilities (2) are the same in all.
class TnUtilNaturezaGrupoContaPlanoConsolidado {
public:
    TnUtilNaturezaGrupoContaPlanoConsolidado &CfgPlano(int64_t codigoPlano);
    /// 1 debit, -1 credit; 0 for group 0. Raises for a group that has none.
    int NaturezaGrupo(const QString &classificacao) const;
    void LimparCfg() { plano = -1; }

private:
    int64_t plano = 0;
    std::optional<Variant> naturezas;
    TnAoGravarTabela aoGravar{{"PLANOGRUPOEMPRESACFG"}, [this] { LimparCfg(); }};
};

TnUtilNaturezaGrupoContaPlanoConsolidado &PlanoConsolidado();
void PlanoConsolidadoDestroy();

}
