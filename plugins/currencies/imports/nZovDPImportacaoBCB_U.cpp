/*
 * Carries the marking, cancelling and saving that the imports from the central bank share. A
 * derived class fills the list in its Executar, the person marks rows in SELECIONADO, and the
 * derived class turns the marked ones into a block of commands that ProcessarComandos runs in one
 * transaction. The flag of TemAlteracao follows the marks: it rises with a mark and falls when the
 * list is emptied, unmarked as a whole or saved.
 */
#include "nZovDPImportacaoBCB_U.h"
#include "nBlockCommand.h"
#include "nDialogos.h"
#include "nFisSfuncoesCodigos_U.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nZovMoedas.h"
#include <QScopeGuard>

namespace nZovDPImportacaoBCB_U {

void TnZovDPImportacaoBCB::DataModuleCreate()
{
    TnDMPowerParamTab::DataModuleCreate();
    ActionGravar = ActionCancelar = true;
    MsgTreeExibir = EhExecutorJobs();
    nDBGrid.ReadOnly = false;
    nClientDataSet.AutoInsert = false;
    // Only a mark raises the flag; taking a single mark away leaves it as it is.
    nClientDataSet["SELECIONADO"].OnChange = [this](TField &) {
        if (Marcada() && !TemAlteracao())
            SetTemAlteracao(true);
    };
}

void TnZovDPImportacaoBCB::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    form.CriarToolButton("Marcar Todos", "Marcar ou desmarcar todas as linhas", "Ctrl+A", [this] {
        nClientDataSet.CheckBrowseMode();
        // One unmarked row is enough to mark them all. With two of three marked, the first press
        // marks the third and the next one clears all three.
        MarcarTodos(nClientDataSet.Locate("SELECIONADO", 0));
    });
    if (EhCloud())
        form.CriarToolButton("Salvar", "Salvar", {}, [this] { GravarPeloUsuario(); }).Name = "nActSalvar";
}

bool TnZovDPImportacaoBCB::CancelarExecucao(const QString &passo)
{
    if (!Cancelado())
        Progresso().MostrarTexto(passo);
    // Asked again because showing the text may have let a click on cancel through.
    return Cancelado();
}

bool TnZovDPImportacaoBCB::ConfirmarCancelamento(const QString &doQue)
{
    return nMessageDlg(QString("Deseja realmente cancelar a importação das %1 do site Banco Central do Brasil?").arg(doQue), mtConfirmation,
                       {"Sim", "Não"}, 1)
        == 0;
}

void TnZovDPImportacaoBCB::LimparLista()
{
    // A row still in edit is dropped rather than posted into a list that is about to vanish.
    nClientDataSet.Cancel();
    nClientDataSet.EmptyDataSet();
    SetTemAlteracao(false);
}

void TnZovDPImportacaoBCB::MudarLista(const std::function<void()> &mudanca)
{
    nClientDataSet.CheckBrowseMode();
    nClientDataSet.DisableControls();
    // Runs also when the change throws; otherwise the grid would stay cut off from its data.
    const auto religar = qScopeGuard([this] {
        nClientDataSet.First();
        nClientDataSet.EnableControls();
    });
    mudanca();
}

void TnZovDPImportacaoBCB::MarcarTodos(bool sim)
{
    MudarLista([&] {
        // By the value, not row after row: the person may have sorted the list by this very column.
        while (nClientDataSet.Locate("SELECIONADO", int(!sim))) {
            // Posting takes the row out of the searched value, so the loop ends once no such row
            // is left.
            TnEdicao edicao(nClientDataSet);
            nClientDataSet["SELECIONADO"] = int(sim);
            edicao.Post();
        }
    });
    SetTemAlteracao(sim && !nClientDataSet.IsEmpty());
}

void TnZovDPImportacaoBCB::ProcessarComandos(const TBlockCommand &comandos)
{
    try {
        // Commit is reached only after every statement has run. A cancel throws like a failing
        // statement does, and both leave through the catch below with its message in front.
        TnTransacao transacao;
        for (const TnComandoSQL &comando : comandos.ToCommandList()) {
            if (CancelarExecucao("Gravando Informações! Aguarde..."))
                throw Exception("Operação Cancelada pelo usuário!");
            ExecutarSQLDireto(comando.Texto, comando.Valores);
        }
        transacao.Commit();
    } catch (const Exception &erro) {
        throw Exception("Erro ao gravar informações no banco de dados! \nMensagem Original: " + erro.Message());
    }
    Progresso().SetProgressoVisivel(0);
    SetTemAlteracao(false);
}

void Avisar(TnDMPowerParam &processo, const QString &texto, TnTipoMensagem tipo)
{
    if (EhExecutorJobs())
        processo.MsgTree(tipo, texto);
    else
        nMessageDlg(texto, tipo == ntMsgAviso ? mtWarning : mtInformation);
}

void AddCotacao(TBlockCommand &comandos, int64_t moeda, TDateTime data, double compra, std::optional<double> venda)
{
    // The source of the merge is the currency's own row, so an unregistered currency writes
    // nothing. A missing selling rate arrives as null: coalesce then keeps the stored one on
    // update, and an insert leaves it null.
    comandos.Add(QString("merge into %1 C using (select CODIGOMOEDA from %2 where CODIGOMOEDA = :MOEDA) M "
                         "on (C.CODIGOMOEDA = M.CODIGOMOEDA and C.DATACOTACAO = :DATA) "
                         "when matched then update set VALORCOTACAO = :COMPRA, VALORCOTACAOVENDA = coalesce(:VENDA, C.VALORCOTACAOVENDA) "
                         "when not matched then insert (CODIGOMOEDA, DATACOTACAO, VALORCOTACAO, VALORCOTACAOVENDA) "
                         "values (M.CODIGOMOEDA, :DATA, :COMPRA, :VENDA)")
                     .arg(nZovMoedas::TabelaCotacao(), nFisSfuncoes_U::TabelaMoeda()),
                 {moeda, data, compra, venda ? Variant(*venda) : Variant()});
}

}
