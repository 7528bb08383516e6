/*
 * Deletes an office and its data in the tables reached from ESCRITORIO, once the person has
 * confirmed twice. TabelasDoEscritorio builds the filtered set of tables that the deletion, the
 * export and the diagnostic listing share, so a change there affects all three. Afterwards
 * Executar refreshes the modules that show offices and drops the office from the current
 * selection.
 */
#include "realtymenuDPExcluirEmpresa_U.h"
#include "nCopiarTabelas.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nEscolhaPerdida.h"
#include "nSelecao.h"
#include "nUtilArquivo.h"

namespace realtymenuDPExcluirEmpresa_U {
namespace {

TnCopiarTabelas TabelasDoEscritorio(int64_t escrit)
{
    TnCopiarTabelas tabelas;
    tabelas.AddEntityByTable("ESCRITORIO");
    // The filter is a range; equal ends limit it to this one office.
    tabelas.SetarValorFiltro("CodigoEscrit", escrit, escrit);
    return tabelas;
}

}

void TnMobDPExcluirEmpresa::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    if (EhUsoInterno() && !ModoTeste())
        GravarArquivo(TabelasDoEscritorio(0).AsDisplayText(), PegarDirTemp() + ClassName() + ".txt");
}

void TnMobDPExcluirEmpresa::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParam::DepoisConfigurar(form);
    Campo("CodigoEscrit").Clear(); // the office that one works on is hardly the one to delete
    if (EhUsoInterno())
        form.CriarToolButton("Exportar", "Exportar (EhUsoInterno)", "Ctrl+E", [this] { Exportar(); }, "arquivo");
}

void TnMobDPExcluirEmpresa::Exportar() const
{
    const QString pasta = SelecionarDiretorio("Exportar");
    if (pasta.isEmpty())
        return;
    const TnCopiarTabelas tabelas = TabelasDoEscritorio(Param("CodigoEscrit").AsInteger());
    GravarArquivo(tabelas.DisplayCount(true), pasta + "/_Count.txt");
    tabelas.ExportarDados(pasta);
}

void TnMobDPExcluirEmpresa::Executar()
{
    TnDMPowerParam::Executar();
    if (nMessageDlg("Você excluirá todos os dados desta empresa DE TODOS OS MÓDULOS. Esta operação é irreversível. Confirma??",
                    mtConfirmation, {"Sim excluir ", "Não excluir"}, 1)
        != 0)
        return;
    // The buttons are in the opposite order to the first question, where yes is 0. Here confirming
    // is 1, so pressing the same position twice does not delete.
    if (nMessageDlg(
            "**** Muita atenção ****\r\nEsta operação é irreversível. Se não houver realmente mais necessidade destes dados EM TODOS OS MÓDULOS. Confirme!!!",
            mtConfirmation, {"Cancelar", "Confirmar"})
        != 1)
        return;

    // Read before the field is cleared below, because the message and the comparison with the
    // selection still need it.
    const int64_t escrit = Param("CodigoEscrit").AsInteger();
    TabelasDoEscritorio(escrit).Executar(true);
    for (const char *classe : {"TnMobDCEscritorio", "TnMobDCEMPRESA", "TnMobDMEMPRESA"})
        AtualizarDM(QString(classe));
    Campo("CodigoEscrit").Clear();
    MsgTree(ntMsgConfirmacao, QString("A empresa %1 foi excluída.").arg(escrit));
    if (Selecao().Param("CodigoEscrit") == escrit)
        PerderEscolha("CodigoEscrit", *this);
    if (Selecao().ConfigurarVisual)
        Selecao().ConfigurarVisual();
}

N_CLASSE(TnMobDPExcluirEmpresa);

}
