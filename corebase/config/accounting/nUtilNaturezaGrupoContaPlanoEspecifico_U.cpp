/*
 * Keeps the group natures of each company asked about and answers for the one chosen last.
 * CfgPlano() chooses and reads, NaturezaGrupo() only looks up.
 */
#include "nUtilNaturezaGrupoContaPlanoEspecifico_U.h"
#include "nGruposConta.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

using namespace nGruposConta;

namespace nUtilNaturezaGrupoContaPlanoEspecifico_U {

using TPlano = TnUtilNaturezaGrupoContaPlanoEspecifico;

TPlano &PlanoEspecifico() { return TnSingleton<TPlano>::GetInstance(); }
void PlanoEspecificoDestroy() { TnSingleton<TPlano>::ReleaseInstance(); }

TPlano &TPlano::CfgPlano(int64_t codigoEmpresa)
{
    empresa = codigoEmpresa;
    // A save of CFGPLANOESPEC just sets the flag; the map is emptied here, at the next choice.
    if (std::exchange(vencidas, false))
        LimparCfg();
    // A company without settings gets its entry too, so it isn't queried again before the map is
    // emptied.
    if (!naturezas.contains(empresa))
        naturezas.emplace(empresa,
                          PegarValorCampo("CFGPLANOESPEC", "cast(0 as integer) NATUREZAGRUPO0, " + ColunasDosGrupos("NATURGRUPO"),
                                          "CODIGOEMPRESA = :EMPRESA", {empresa}));
    return *this;
}

int TPlano::NaturezaGrupo(const QString &classificacao) const
{
    static const Variant nenhuma;
    const auto lidas = naturezas.find(empresa);
    return NaturezaDoGrupo(lidas == naturezas.end() ? nenhuma : lidas->second, classificacao,
                           "Grupo inválido ou não configurado para a empresa: ", empresa);
}

}
