/*
 * Lets a person edit the fiscal operation and base formula of CFOPs in an in-memory grid, and
 * writes the marked rows to the database in one transaction. Executar fills the grid through the
 * descendant's CarregarDados. A row that the person posts is checked by ValidarLinha and then
 * marked by ChecarOperacao, which puts the pending statement in TIPOALTER and sets GERAR to 1.
 * actGravarExecute runs that statement for the rows with GERAR 1 and resets the marks after the
 * commit. Loading, marking and bulk changes run inside PeloProcesso, which silences the row events
 * and lifts the column protection meanwhile.
 */
#include "nFisDPManuConfigImpFederalBase_U.h"
#include "nConfirma.h"
#include "nDialogos.h"
#include "nFrmDlgScrollBox.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QScopeGuard>

namespace nFisDPManuConfigImpFederalBase_U {
namespace {

constexpr int Verde = 0x008000;

}

void TnFisDPManuConfigImpFederalBase::DataModuleCreate()
{
    TnDMPowerParamTab::DataModuleCreate();
    ActionGravar = ActionCancelar = true;
    // The grid's own delete question is off because BeforeDelete asks through
    // ChecarLimparRegistro.
    nDBGrid.Ordenar = nDBGrid.ReadOnly = nDBGrid.ConfirmaExclusao = false;
    nDBGrid.AutoSizeField = "DESCRCFOP";
    nDBGrid.OnEditButtonClick = [this](TField &campo) {
        if (&campo != &Regra()) // that one has a button of its own
            nDBGridEditButtonClick(campo);
    };
    // Rows that wait to be saved are green; saving sets GERAR back to 0 and so takes the colour
    // away.
    nDBGrid.OnDrawColumnCell = [this](const TField &, TnEstiloCelula &estilo) {
        if (nClientDataSet["GERAR"].AsInteger() == 1)
            estilo.Texto = Verde;
    };
    // The columns must exist before SetCodigoOperacao below is given one of them.
    CriarColunas();
    SeguirLinhas();
    FDMRegra.RegistrarFIS();
    FCtrlOper.SetCodigoOperacao(Operacao());
    FCtrlOper.LancaCFOP = true;
}

void TnFisDPManuConfigImpFederalBase::CriarColunas()
{
    nClientDataSet.Close();
    // A column without a caption is hidden, since Visible is true only for a non-null pointer.
    const auto coluna = [this](const char *nome, TnFieldType tipo, int tamanho = 0, const char *caption = nullptr, const char *hint = "",
                               int largura = 0) -> TField & {
        TField &campo = nClientDataSet.AddField(nome, tipo, tamanho);
        campo.Visible = caption;
        campo.DisplayLabel = caption;
        campo.Definicao.Hint = hint;
        campo.Definicao.DisplayWidth = largura;
        return campo;
    };
    coluna("GERAR", ftInteger, 0, "Gerar", "Demonstra se o registro sofreu alteração ou não", 5).Definicao.NomesValores = {{"Não", "0"},
                                                                                                                           {"Sim", "1"}};
    coluna("CODIGOCFOPTXT", ftString, 20, "Natureza");
    coluna("CODIGOCFOP", ftInteger);
    coluna("DESCRCFOP", ftString, 100, "Descrição");
    coluna("CODIGOOPERACAOFIS", ftLargeint, 0, "Operação", "Informe o código da operação fiscal");
    coluna("REGRABASECALCULO", ftString, 100, "Regra Base Cálculo", "Informe a regra para base de cálculo", 50);
    for (const char *nome : {"TIPOALTER", "DADOBANCO", "CODIGOITEM"})
        coluna(nome, ftSmallint);
    TField &descricao = coluna("DESCROPERACAOFIS", ftString, 0, "Descrição da Operação", "", 50);
    descricao.Calculado = true;
    descricao.Descreve = &Operacao();
    nClientDataSet.OnCalcFields = [this](TnClientDataSet &) { DescreverOperacao(); };
    Regra().Definicao.OnButtonClick = [this](TField &campo) { nDBGridEditButtonClick(campo); };
    // The offer is made only while the row is already in edit, so merely passing through an empty
    // rule changes nothing.
    Regra().Definicao.OnEnter = [this](TField &regra) {
        if (nClientDataSet.Editando() && regra.AsString().isEmpty() && !FUltRegraBase.isEmpty())
            regra = FUltRegraBase;
    };
    // The change log feeds ChangeCount in AfterCancel and CancelUpdates in actCancelarExecute, so
    // it has to be on before rows arrive.
    nClientDataSet.nLogChanges = true;
    nClientDataSet.CreateDataSet();
    DesabilitarFields();
}

// Keeps one query per operation code, as the calculation runs again and again for the same rows. A
// null operation reads as 0, which makes no query and gets an empty description.
void TnFisDPManuConfigImpFederalBase::DescreverOperacao()
{
    const int64_t codigo = Operacao().AsInteger();
    if (codigo != 0 && !operacoes.contains(codigo))
        operacoes[codigo] = PegarValorCampo("OPERACAOFIS", "DESCROPERACAOFIS", "CODIGOOPERACAOFIS = :CODIGO", {codigo}).AsString();
    nClientDataSet["DESCROPERACAOFIS"] = operacoes[codigo];
}

// The handlers act only while the controls are enabled, which is how PeloProcesso switches them
// off. Without this test the Post in Marcar would fire AfterPost, and so ChecarOperacao, again
// without end.
void TnFisDPManuConfigImpFederalBase::SeguirLinhas()
{
    const auto daPessoa = [](std::function<void()> acao) {
        return [acao](TnClientDataSet &linhas) {
            if (!linhas.ControlsDisabled())
                acao();
        };
    };
    nClientDataSet.BeforeInsert = daPessoa([] { throw Exception("Não é permitido inserir registros."); });
    nClientDataSet.AfterEdit = daPessoa([this] { SetTemAlteracao(true); });
    nClientDataSet.BeforePost = daPessoa([this] { ValidarLinha(); });
    nClientDataSet.AfterPost = daPessoa([this] { ChecarOperacao(); });
    // Changes posted earlier in other rows are still in the log, so cancelling one edit clears the
    // flag only when nothing else is unsaved.
    nClientDataSet.AfterCancel = daPessoa([this] { SetTemAlteracao(nClientDataSet.ChangeCount() > 0); });
    // Deleting a row means clearing its configuration. Abort runs whatever the answer was, so the
    // dataset's own deletion never goes through.
    nClientDataSet.BeforeDelete = daPessoa([this] {
        if (ChecarLimparRegistro())
            actDesconfigurarCFOP();
        Abort(); // the CFOP itself stays
    });
}

void TnFisDPManuConfigImpFederalBase::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    CriarTab(GetTituloTab());
    FCtrlOper.CriarControleOperacao();
    form.CriarToolButton("Desconfigurar natureza", "Limpar valores da configuração da natureza", "Shift+Del",
                         [this] { actDesconfigurarCFOP(); });
    form.CriarToolButton("Alterar operações", "Alterar todos os codigos de operações", {}, [this] { actAlterarOperacao(); });
    SetTemAlteracao(false);
}

void TnFisDPManuConfigImpFederalBase::Proteger(bool sim)
{
    for (const char *nome : {"GERAR", "CODIGOCFOPTXT", "CODIGOCFOP", "DESCRCFOP"})
        nClientDataSet[nome].ReadOnly = sim;
}

/// What the process writes passes none of the checks that are meant for the person.
void TnFisDPManuConfigImpFederalBase::PeloProcesso(const std::function<void()> &acao)
{
    nClientDataSet.DisableControls();
    HabilitarFields();
    // The guard restores protection and events even when acao throws, for instance on a failed
    // save. Don't nest calls: the inner guard would make the columns read-only while the outer
    // action is still writing.
    const auto devolver = qScopeGuard([this] {
        DesabilitarFields();
        nClientDataSet.EnableControls();
    });
    acao();
}

void TnFisDPManuConfigImpFederalBase::ValidarDado()
{
    TnDMPowerParamTab::ValidarDado();
    if (Param("pCodigoEmpresa").AsInteger() == 0)
        throw EnParam("pCodigoEmpresa", "Código da empresa inválido!");
    if (Param("pCodigoEstab").AsInteger() == 0)
        throw EnParam("pCodigoEstab", "Código da filial inválido!");
    FCodigoEmpresa = Param("pCodigoEmpresa").AsInteger();
    FCodigoEstab = Param("pCodigoEstab").AsInteger();
}

void TnFisDPManuConfigImpFederalBase::Executar()
{
    TnDMPowerParamTab::Executar();
    FDadosCopiados = {};
    FUltRegraBase.clear();
    operacoes.clear();
    nClientDataSet.Cancel();
    LimparCDS(nClientDataSet);
    SetTemAlteracao(false);
    // Comes after the grid is emptied, so when it raises, no rows of an earlier load stay on
    // screen under the new parameters.
    ValidarImpostoApuracao();
    PeloProcesso([this] { CarregarDados(); });
    // The loaded rows were logged as insertions; merging makes them the base state, so that only
    // later edits count as changes.
    nClientDataSet.MergeChangeLog();
    nClientDataSet.First();
}

// Reloads from the database after dropping the edits. As Executar does the loading, the copied
// configuration and the last rule are forgotten too.
void TnFisDPManuConfigImpFederalBase::actCancelarExecute()
{
    nClientDataSet.Cancel();
    nClientDataSet.CancelUpdates();
    Executar();
}

// ---- editing

void TnFisDPManuConfigImpFederalBase::ValidarLinha()
{
    const bool semRegra = Regra().AsString().isEmpty();
    // Operation and rule must be both filled or both empty. With a rule but no operation, IsNull
    // is true and semRegra false, so the error points at the operation; in the opposite case it
    // points at the rule.
    if (Operacao().IsNull() != semRegra) {
        const TField &vazio = semRegra ? Regra() : Operacao();
        throw EnField(vazio, QString("O campo %1 não pode ser nulo.").arg(vazio.Caption()));
    }
    if (!FCtrlOper.ValidarOperacaoGrupo())
        throw EnField(Operacao(),
                      QString("Código de Operação inválido para %1! Utilize a consulta para ver os códigos de operações válidos.")
                          .arg(Operacao().Caption()));
    if (!semRegra && !FDMRegra.ValidarFormulaFIS(Regra().AsString()))
        throw EnField(Regra(), "A regra definida é inválida.");
}

/// Posts the row.
void TnFisDPManuConfigImpFederalBase::Marcar(TnTipoAlter alteracao)
{
    nClientDataSet.Edit();
    // GERAR is derived from the change here, so the filter used for saving and TIPOALTER can't
    // disagree.
    nClientDataSet["GERAR"] = alteracao == taNenhuma ? 0 : 1;
    nClientDataSet["TIPOALTER"] = alteracao;
    nClientDataSet.Post();
}

// Derives the pending statement from what the row holds now and whether it is stored. Both fields
// filled give taAlterar for a stored row and taInserir otherwise. Both empty give taExcluir for a
// stored row, while a row that was never stored goes back to taNenhuma, so filling it in and
// clearing it again leaves nothing to save.
void TnFisDPManuConfigImpFederalBase::ChecarOperacao()
{
    SetTemAlteracao(true);
    const bool operacao = !Operacao().IsNull(), regra = !Regra().AsString().isEmpty();
    PeloProcesso([&] {
        if (operacao && regra)
            Marcar(Gravada() ? taAlterar : taInserir);
        else
            Marcar(!operacao && !regra && Gravada() ? taExcluir : taNenhuma);
    });
    FUltRegraBase = Regra().AsString();
}

// Returns false without asking when either field is empty.
bool TnFisDPManuConfigImpFederalBase::ChecarLimparRegistro()
{
    return !Operacao().IsNull() && !Regra().AsString().isEmpty() && ConfirmaSemVolta("Deseja apagar a Operação e a Fórmula do registro?");
}

void TnFisDPManuConfigImpFederalBase::LimparRegistro()
{
    Operacao().Clear();
    Regra().Clear();
}

// Asks nothing itself; the question belongs to the deletion path in BeforeDelete. As the row
// events are silent here, ChecarOperacao doesn't run, so the row is marked directly and
// FUltRegraBase keeps the last rule for the next empty row.
void TnFisDPManuConfigImpFederalBase::actDesconfigurarCFOP()
{
    if (nClientDataSet.ControlsDisabled() || nClientDataSet.IsEmpty())
        return;
    SetTemAlteracao(true);
    PeloProcesso([this] {
        nClientDataSet.Edit();
        LimparRegistro();
        Marcar(taExcluir);
    });
}

void TnFisDPManuConfigImpFederalBase::nDBGridEditButtonClick(TField &campo)
{
    if (FDBGridEditClickEvent)
        FDBGridEditClickEvent(campo);
    if (&campo != &Regra() || nClientDataSet.IsEmpty())
        return;
    // An unchanged formula leaves the row out of edit, so closing the editor without a change
    // doesn't count as an alteration.
    const QString nova = DMRegraMontarFormula(campo.AsString());
    if (nova == campo.AsString())
        return;
    nClientDataSet.Edit();
    campo = nova;
    // Without an operation ValidarLinha would refuse the row, so it stays in edit until the person
    // fills that in.
    if (!Operacao().IsNull())
        nClientDataSet.Post();
}

void TnFisDPManuConfigImpFederalBase::CopiarDados()
{
    // Posts a pending edit first, so the values copied have passed ValidarLinha. A row that lacks
    // either value leaves the previous copy in place.
    nClientDataSet.CheckBrowseMode();
    if (Operacao().IsNull() || Regra().AsString().isEmpty())
        return;
    FDadosCopiados.CodigoOperacao = Operacao().AsInteger();
    FDadosCopiados.RegraCalculo = Regra().AsString();
}

void TnFisDPManuConfigImpFederalBase::ColarDados()
{
    if (nClientDataSet.IsEmpty())
        return;
    nClientDataSet.Edit();
    if (FDadosCopiados.CodigoOperacao == 0 || FDadosCopiados.RegraCalculo.isEmpty())
        return;
    Operacao() = FDadosCopiados.CodigoOperacao;
    Regra() = FDadosCopiados.RegraCalculo;
    // Posted with the events on, so the pasted values are checked and marked just like typed ones.
    nClientDataSet.Post();
}

std::vector<TnItemPopup> TnFisDPManuConfigImpFederalBase::PopupMenu()
{
    return {{"Desconfigurar natureza", "Shift+Del", [this] { actDesconfigurarCFOP(); }},
            {"Copiar Configuração", "Ctrl+C", [this] { CopiarDados(); }},
            {"Colar Configuração", "Ctrl+V", [this] { ColarDados(); }}};
}

bool TnFisDPManuConfigImpFederalBase::nDBGridKeyDown(const TnTeclaGrid &tecla)
{
    const bool configura = tecla.Coluna == &Operacao() || tecla.Coluna == &Regra();
    if (tecla.Nome == "Ctrl+C") {
        if (tecla.Confirmar())
            CopiarDados();
    } else if (tecla.Nome == "Ctrl+V") {
        tecla.Desistir();
        ColarDados();
    } else if (tecla.Nome == "Shift+Del" || (tecla.Nome == "Ctrl+Backspace" && configura)) {
        tecla.Desistir();
        actDesconfigurarCFOP();
    } else if (tecla.Nome == "Shift+Enter" && configura) {
        // Goes one column back: from the rule to the operation, and from the operation to the
        // description.
        if (tecla.Confirmar())
            Form()->Focar(tecla.Coluna == &Regra() ? Operacao() : nClientDataSet["DESCRCFOP"]);
    } else if (tecla.Nome == "Enter" && !configura && !nClientDataSet.Editando()) {
        tecla.Pesquisar();
    } else {
        return false;
    }
    return true;
}

// Del in an empty cell of a row in edit clears both the operation and the rule, not just that
// cell.
bool TnFisDPManuConfigImpFederalBase::nDBGridKeyUp(const TnTeclaGrid &tecla)
{
    if (tecla.Nome != "Del" || !tecla.CelulaVazia || !nClientDataSet.Editando())
        return false;
    tecla.Desistir();
    actDesconfigurarCFOP();
    return true;
}

void TnFisDPManuConfigImpFederalBase::actAlterarOperacao()
{
    if (nClientDataSet.IsEmpty())
        return;
    const QString antiga = Operacao().AsString();
    TnFrmDlgScrollBox dialogo("Código da nova operação");
    dialogo.Texto = "Informe o código da nova operação";
    const TnpqParamItem nova =
        dialogo.AddParam("pCodigoOperacaoFis", {{"Tipo", "TnIntegerField"}, {"DisplayLabel", Operacao().Caption()}, {"Required", true}});
    nova = Operacao().AsVariant();
    nControleOperacaoFis_U::TnControleOperacaoFis consulta;
    consulta.FrameOperacaoFis = &nova.Campo;
    consulta.LancaCFOP = true;
    consulta.CriarControleOperacao();
    // Closing the dialog, keeping the same code or refusing the question leaves the rows as they
    // were.
    if (!dialogo.ShowModal() || nova.AsString() == antiga
        || !ConfirmaSemVolta(QString("Deseja alterar todos os registro com codigo de operação %1 para %2?").arg(antiga, nova.AsString())))
        return nClientDataSet.Cancel();

    TnEdicao edicao(nClientDataSet); // its checks stand for all rows
    Operacao() = nova.AsInteger();
    edicao.Post();
    // Reached only if the current row was accepted with the new code. That row no longer matches
    // the old one, so the loop passes over it.
    TrocarOperacao(antiga, nova.AsInteger());
}

void TnFisDPManuConfigImpFederalBase::TrocarOperacao(const QString &antiga, const Variant &nova)
{
    const auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(nClientDataSet, "Aguarde...");
    progresso->OnCancelar = [] { return Confirma("Deseja realmente cancelar a duplicação?"); };
    progresso->ConfigurarBtnCancel(true);
    PeloProcesso([&] {
        const auto voltar = qScopeGuard([this, atual = nClientDataSet.GetBookmark()] { nClientDataSet.GotoBookmark(atual); });
        nClientDataSet.ForEach([&] {
            // A null operation also reads as an empty text, so without the null test an empty old
            // code would match the rows that have none.
            if (!Operacao().IsNull() && Operacao().AsString() == antiga) {
                nClientDataSet.Edit();
                Operacao() = nova;
                // The choice rests on DADOBANCO, not on the earlier mark: a new row that still
                // waits for its insertion stays taInserir instead of becoming an update of a row
                // the database lacks.
                Marcar(Gravada() ? taAlterar : taInserir);
            }
            progresso->IncProgressoTotal();
        });
    });
}

// ---- saving

void TnFisDPManuConfigImpFederalBase::GravarLinha()
{
    const Variant cfop = nClientDataSet["CODIGOCFOP"].AsVariant(), regra = Regra().AsVariant(), operacao = Operacao().AsVariant();
    VariantList nova = {cfop, regra, operacao};
    // Only the insertion takes the item; the other two statements find their row by CFOP.
    if (FLalur)
        nova.push_back(nClientDataSet["CODIGOITEM"].AsInteger());
    switch (nClientDataSet["TIPOALTER"].AsInteger()) {
    case taInserir: ExecutarSQLDireto(nSQLDataSetINSERIR, nova); break;
    case taAlterar: ExecutarSQLDireto(nSQLDataSetALTERAR, {operacao, regra, cfop}); break;
    case taExcluir: ExecutarSQLDireto(nSQLDataSetEXCLUIR, {cfop}); break;
    }
}

void TnFisDPManuConfigImpFederalBase::actGravarExecute()
{
    if (nClientDataSet.IsEmpty())
        return;
    // Must come before PeloProcesso, where the events are silent: this post is what checks the
    // pending edit and marks it for saving.
    if (nClientDataSet.Editando())
        nClientDataSet.Post();
    PeloProcesso([this] {
        // The bookmark is taken before the filter is set, and the guard brings back the full list
        // and the person's row even if a statement fails.
        const auto mostrarTodas = qScopeGuard([this, atual = nClientDataSet.GetBookmark()] {
            RemoverFiltrosCDS(nClientDataSet);
            nClientDataSet.GotoBookmark(atual);
        });
        nClientDataSet.SetFilter("GERAR = 1");
        nClientDataSet.SetFiltered(true);
        // An exception in a statement leaves before Commit and before the marks are reset, so the
        // rows still wait for the next save.
        TnTransacao transacao;
        PrepararSQLs();
        nClientDataSet.ForEach([this] { GravarLinha(); });
        transacao.Commit();
        // Only now they count as saved. Each leaves the filter as it is posted.
        for (nClientDataSet.First(); !nClientDataSet.IsEmpty();) {
            nClientDataSet.Edit();
            // Read before Marcar resets TIPOALTER. A deleted row becomes 0, so configuring it
            // again will be an insertion; the others become 1 and will be updated.
            nClientDataSet["DADOBANCO"] = nClientDataSet["TIPOALTER"].AsInteger() == taExcluir ? 0 : 1;
            Marcar(taNenhuma);
        }
    });
    // Makes the saved state the new base, so a later cancel can't bring back the values from
    // before the save.
    nClientDataSet.MergeChangeLog();
    SetTemAlteracao(false);
    AtualizarCadastro(FCodigoEmpresa);
    nShowMessage("Operação concluída com sucesso!");
}

}
