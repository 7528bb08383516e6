/*
 * Lists the stored answers and shows one again without asking the bureau. The button copies the
 * current row into the shared TnConsultaSPC, and VisualizarSPC takes it from there. Rows can't be
 * inserted or altered here, only deleted.
 */
#include "realtymenuDMPESSOACONSULTA_U.h"
#include "nExcecoes.h"
#include "nSelecao.h"
#include "zIriEntidadeSpc.h"
#include "zIriSFuncoes_U.h"
#include "zIriUtils.h"
#include <QScopeGuard>

using zIriEntidadeSpc::TnConsultaSPC;

namespace realtymenuDMPESSOACONSULTA_U {

void TnMobDMPESSOACONSULTA::ConfigurarTabela()
{
    TnDMClientDataSet::ConfigurarTabela();
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
    ConfigurarActionForm({nActFAlterar}, false);
    HabilitaDesabilitaActions("actDataSetDelete", true);
}

void TnMobDMPESSOACONSULTA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.CriarToolButton(
        "Visualizar Consulta aos Dados Cadastrais SPC", "Visualizar Consulta aos Dados Cadastrais ao distribuidor Serasa Experian", "F6",
        [this] { VisualizarConsulta(); }, "buscar");
}

// Aborting here stops an insert however it was begun, also by an Append from code.
void TnMobDMPESSOACONSULTA::nClientDataSetBeforeInsert() { throw EAbort(); }

void TnMobDMPESSOACONSULTA::VisualizarConsulta()
{
    // The row outlives its answer, so an empty ARQUIVOXML gets its reason before the office is
    // asked for.
    if (!nClientDataSet.IsEmpty() && Campo("ARQUIVOXML").AsString().isEmpty())
        throw Exception("A resposta desta consulta foi excluída a pedido do titular.");
    if (nClientDataSet.IsEmpty() || !Selecao().Exigir("CodigoEscrit"))
        return;
    TnConsultaSPC &consulta = TnConsultaSPC::GetInstance();
    // Runs on every way out, also when VisualizarSPC throws, so that this row's answer doesn't
    // stay in the shared instance.
    const auto fim = qScopeGuard(TnConsultaSPC::Destruir);
    consulta.CodigoEscrit = zIriSFuncoes_U::PegarCodigoEscritSelecao();
    consulta.CodigoPessoaFin = Campo("CODIGOPESSOAFIN").AsInteger();
    consulta.ServicoSerasa = Campo("CODIGOSERVICO").AsInteger();
    consulta.XMLDoc = Campo("ARQUIVOXML").AsString();
    consulta.VisualizarSPC();
}

N_CLASSE(TnMobDMPESSOACONSULTA);

}
