// What the save of an establishment sets in motion.
#include "nAlteracaoRetificacao.h"
#include "nDialogos.h"
#include "nEstabClientes.h"
#include "nEstabHistoricoConsulta_U.h"
#include "nEscolhaPerdida.h"
#include "nDateUtil.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include "nZovDMEstab_U.h"

namespace nZovDMEstab_U {

// Only collects the answer in combinado.Contato. The contact itself is written by
// nDataSetProviderAfterUpdateRecord, together with the row, so a save that is refused later leaves
// it untouched.
void TnZovDMEstab::PerguntarPeloContato()
{
    if (const TField &email = Campo("EMAIL"); email.OldValue() == email.NewValue())
        return; // a contact may have an address of their own
    const auto contatos = ExecutarSQL(
        "select CODIGOCONTATO, EMAIL from CONTATO where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB order by CODIGOCONTATO",
        {Empresa(), Estab()});
    QStringList codigos;
    bool difere = false;
    // Blanks around an address don't count as a difference. Without contacts difere stays false
    // and nothing is asked.
    contatos->ForEach([&] {
        codigos << (*contatos)["CODIGOCONTATO"].AsString();
        difere |= (*contatos)["EMAIL"].AsString().trimmed() != Campo("EMAIL").AsString().trimmed();
    });
    // The dialog returns the position of the button, so 0 is "Sim".
    if (!difere || nMessageDlg("Deseja atualizar o e-mail no cadastro de Contatos?", mtConfirmation, {"Sim", "Não"}) != 0)
        return;
    // With contacts 3 and 7 a "Sim" changes neither: nothing tells which of them is meant, and the
    // warning names both.
    if (codigos.size() == 1)
        combinado.Contato = (*contatos)["CODIGOCONTATO"].AsVariant();
    else
        nMessageDlg("Email do Contato não atualizado pois a filial está vinculada com vários contatos: " + codigos.join(", "), mtWarning,
                    {"OK"});
}

void TnZovDMEstab::PrepararHistoricoEstab()
{
    // Starts afresh, so that nothing from an earlier save, perhaps one that was given up, gets
    // into this history.
    historico = {};
    historico.CodigoEmpresa = Empresa();
    historico.CodigoEstab = Estab();
    historico.Importacao = Importacao() || !(PodeConfigurarVisual() || EhCloud()); // there is nobody to give a date
    bool datado = true;
    if (Incluindo()) {
        historico.CriarEstabHistoricoInserir(nClientDataSet);
        datado = historico.VerificarEstabHistoricoInserir(nClientDataSet);
    } else {
        historico.CriarEstabHistoricoAlterar(nClientDataSet);
        datado = historico.VerificarEstabHistoricoAlterar(nClientDataSet);
    }
    // Throwing here, during the checks, stops the save before anything is written.
    if (!datado)
        throw Exception("Operação cancelada pelo Usuário.");
}

void TnZovDMEstab::nClientDataSetBeforePost()
{
    // Cleared before the inherited step, so that it already works on the row as it will be stored.
    if (!Campo("SOCIEDADECONTAPARTICIPACAO").AsBoolean())
        EdClearField("INSCRICAOSCP");
    TnZovDMDaEmpresa::nClientDataSetBeforePost();
    // The conditions run from left to right, so the question comes only to a person, outside
    // Oracle, and when the client's data really differ. It stands after the inherited step because
    // ValidarDado empties combinado and would wipe an earlier answer.
    combinado.Clientes = PodeConfigurarVisual() && nDMConexao.PegarTipoCon() != Oracle && ClientesDesatualizados(nClientDataSet)
        && nMessageDlg("Deseja atualizar também, as informações do Cliente?", mtWarning, {"Sim", "Não"}) == 0;
}

/// Branches take from the head office what holds for the whole company.
void TnZovDMEstab::nClientDataSetBeforeDelete()
{
    TnZovDMDaEmpresa::nClientDataSetBeforeDelete();
    // In a company with establishments 1 and 2, number 2 has to go first; then 1 may go as the
    // last one.
    if (Estab() == 1 && PegarTemRegistro("ESTAB", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB <> 1", {Empresa()}))
        throw EnField("CODIGOESTAB", "A matriz não pode ser excluída enquanto a empresa tem filiais.");
}

void TnZovDMEstab::nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado)
{
    TnZovDMDaEmpresa::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
    // Runs for each kind of change, deletion included, and before the row is written, so that a
    // refusal leaves it as it was.
    AlteracaoRetificacao().ValidarAlteracaoRetificacaoESocial(nClientDataSet, linha, "ESTAB", linha.Kind);
}

void TnZovDMEstab::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnZovDMDaEmpresa::nDataSetProviderAfterUpdateRecord(linha);
    nEstabHistoricoConsulta_U::EstabHistoricoConsulta().LimparChave();
    if (linha.Kind == ukDelete) {
        // A deleted row has only old values. If another establishment is the chosen one, the
        // choice stays.
        if (Selecao().Param("CodigoEmpresa") == linha.OldValue("CODIGOEMPRESA")
            && Selecao().Param("CodigoEstab") == linha.OldValue("CODIGOESTAB"))
            DepoisDeGravar([this] { // reports and registries would go on with it
                // Put off until the save is through: if it fails, the establishment still exists
                // and should stay chosen.
                PerderEscolha("CodigoEstab", *this);
                Selecao().Remover("CodigoEstabAtiva");
                if (Selecao().ConfigurarVisual)
                    Selecao().ConfigurarVisual();
            });
        return;
    }
    // Both answers were given before the save; here they are carried out next to the row's own
    // change.
    if (!combinado.Contato.IsNull())
        UpDateValorCampo("CONTATO", "EMAIL", linha.NewValue("EMAIL"), "CODIGOCONTATO = :CONTATO", {combinado.Contato});
    if (combinado.Clientes)
        AtualizarClientes(linha);
    // May set PedeAjuste, which nClientDataSetAfterPost reads once the save is done.
    cnae.VerificarAlteracaoCnae(linha);
    if (linha.Kind == ukModify)
        return historico.AlterarEstabHistorico(nClientDataSet);
    // If 4 was proposed and another station stored its 4 first, the row got 5 and its history must
    // say 5 as well.
    historico.CodigoEstab = linha.NewValue("CODIGOESTAB").AsInteger(); // another station may have taken the proposed one
    historico.InserirEstabHistorico(nClientDataSet);
}

void TnZovDMEstab::nClientDataSetAfterPost()
{
    TnZovDMDaEmpresa::nClientDataSetAfterPost();
    // All that follows is for a person at the screen. A page that is being edited is not refreshed
    // below, as its typing would be lost.
    if (!PodeConfigurarVisual())
        return;
    // Other pages of the company's form show what was written with the row.
    for (int i = 0; DmMaster() && i < DmMaster()->DetalheCount(); ++i)
        if (TnDMClientDataSet *pagina = DmMaster()->GetDetalhes(i); pagina != this && !pagina->nClientDataSet.Editando())
            pagina->Refresh();
    if (cnae.PedeAjuste
        && nMessageDlg("A data de alteração da Atividade Federal é menor que a data anterior, é necessário ajustar a configuração do CNAE "
                       "manualmente.\r\rGostaria de fazer isso agora?",
                       mtConfirmation, {"Sim", "Não"})
            == 0)
        AbrirCadastroCnae();
}

void TnZovDMEstab::AbrirCadastroCnae()
{
    auto *cadastro = CriarDM<TnDMClientDataSet>(TnEstabCnae::Periodos.Classe);
    // Falta doesn't return, so cadastro is never null below.
    if (!cadastro)
        TnEstabCnae::Periodos.Falta();
    cadastro->nClientDataSetOpen();
    // A registry that is being edited is shown as it stands; moving to another row would disturb
    // the edit.
    if (TnClientDataSet &periodos = cadastro->nClientDataSet; !periodos.Editando()) {
        cadastro->Refresh();
        periodos.FetchAll();
        periodos.SetIndexFieldNames(cadastro->ChavePrimaria());
        // The values must follow the order of the primary key set as index, which is why all rows
        // are fetched and sorted first. The nearest row will do, as no period needs to start on
        // exactly that date; without a valid gDataIniCalc today is used.
        periodos.FindNearest(
            {Empresa(), Estab(), Campo("CODIGOATIVFEDERAL").AsString(), StrToDateDef(ExternalVar("gDataIniCalc"), Date())});
    }
    ShowForm(*cadastro);
}

}
