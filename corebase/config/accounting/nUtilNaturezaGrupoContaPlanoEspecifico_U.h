#pragma once
#include "nAoGravarTabela.h"
#include "nVariant.h"
#include <unordered_map>

namespace nUtilNaturezaGrupoContaPlanoEspecifico_U {

/// The natures of the account groups in the companies' own charts: PlanoEspecifico().CfgPlano(empresa).NaturezaGrupo("2.1.01").
/// Each company is read once, until LimparCfg().
class TnUtilNaturezaGrupoContaPlanoEspecifico {
public:
    TnUtilNaturezaGrupoContaPlanoEspecifico &CfgPlano(int64_t codigoEmpresa);
    /// 1 debit, -1 credit; 0 for group 0. Raises for a group that has none.
    int NaturezaGrupo(const QString &classificacao) const;
    void LimparCfg() { naturezas.clear(); }

private:
    int64_t empresa = 0;
    bool vencidas = false;
    std::unordered_map<int64_t, Variant> naturezas;
    TnAoGravarTabela aoGravar{{"CFGPLANOESPEC"}, [this] { vencidas = true; }};
};

TnUtilNaturezaGrupoContaPlanoEspecifico &PlanoEspecifico();
void PlanoEspecificoDestroy();

}
