/*
 * Joins the parameters of a run with the registry that shows the result. The registry module is
 * made once, together with this one, and kept; each run empties it and loads it anew, while
 * ValidarDado makes sure that an interest and a person given together belong together.
 */
#include "zIriDPCadastroInteressado_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "realtymenuDPGrade_U.h"

using zIriDMCadastroInteressado_U::TnMobDMCadastroInteressado;

namespace zIriDPCadastroInteressado_U {

void TnMobDPCadastroInteressado::DataModuleCreate()
{
    TnDMPowerParamTab::DataModuleCreate();
    FDMCadastro = ExigirDMNovo<TnMobDMCadastroInteressado>("TnMobDMCadastroInteressado");
    nDBGrid.DataSet = &FDMCadastro->nClientDataSet;
    PegarDefinicao("pCodigoInteressado").OnFiltrarLink = [this](const TField &, QString &condicao) {
        // Without a person the lookup isn't narrowed.
        if (const int64_t pessoa = Param("pCodigoPessoaFIN").AsInteger())
            Add(condicao, ValorParaSQL("t_t.CODIGOPESSOAFIN", "=", pessoa), " and ");
    };
}

void TnMobDPCadastroInteressado::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    realtymenuDPGrade_U::LiberarCtrlEnter(form); // a run drops what is being typed
    CriarTab("Interessados").Modulo = FDMCadastro.get();
}

void TnMobDPCadastroInteressado::ValidarDado()
{
    TnDMPowerParamTab::ValidarDado();
    const int64_t interessado = Param("pCodigoInteressado").AsInteger(), pessoa = Param("pCodigoPessoaFIN").AsInteger();
    // Only a pair can contradict itself; a code that stands alone passes here.
    if (interessado > 0 && pessoa > 0
        && !PegarTemRegistro("INTERESSADO", "CODIGOINTERESSADO = :INTERESSADO and CODIGOPESSOAFIN = :PESSOA", {interessado, pessoa}))
        throw EnParam("pCodigoInteressado", QString("Interesse %1 não cadastrado para esta pessoa %2").arg(interessado).arg(pessoa));
}

void TnMobDPCadastroInteressado::Executar()
{
    TnDMPowerParamTab::Executar();
    TnClientDataSet &interesses = FDMCadastro->nClientDataSet;
    // Loading adds to the rows that are there, so the old ones have to go first; a row still in
    // edit is cancelled, not saved.
    interesses.Cancel();
    interesses.EmptyDataSet();
    interesses.AfterScroll(interesses); // the notes of the last one go with it
    FDMCadastro->CarregarDadosInteressado(Param("pCodigoInteressado").AsInteger(), Param("pCodigoPessoaFIN").AsInteger(), true);
}

N_CLASSE(TnMobDPCadastroInteressado);

}
