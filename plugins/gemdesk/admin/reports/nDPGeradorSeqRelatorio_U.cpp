/*
 * Edits report sequences, files that hold an ordered list of reports and, for each, the parameters
 * that are not grouped. Carregar reads a file into two linked datasets, one with the reports and
 * one with their parameters; the editing methods change those rows and call Mudou, and Salvar
 * writes them back. State changes go through SetEstado, which keeps the state, the change mark and
 * the buttons in step and tells the form. Leaving a changed sequence passes through OferecerSalvar
 * first. The registration at the end puts the report files into the menu as actions.
 */
#include "nDPGeradorSeqRelatorio_U.h"
#include "nConfirma.h"
#include "nConsultar.h"
#include "nFrmMenu.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nZovAdministracao.h"
#include "npqUtil.h"
#include <QDir>
#include <QRegularExpression>

namespace nDPGeradorSeqRelatorio_U {
namespace {

/// Where new sequences go.
QString PastaDasSequencias() { return PastaDeRelatorios("UsuRelatorioSeq") + u'/' + PastaDoModulo(PegarModuloAtual()); }

void Apagar(const QString &nome)
{
    // A file that is already gone is no error; only one that exists and can't be removed throws.
    if (QFile arquivo(nome); arquivo.exists() && !arquivo.remove())
        throw Exception(QString("Não foi possível excluir o arquivo \"%1\": %2").arg(nome, arquivo.errorString()));
}

}

std::vector<TnArquivoRelatorio> TnDPGeradorSeqRelatorio::Sequencias()
{
    auto arquivos = ArquivosDeRelatorio(PegarModuloAtual());
    std::erase_if(arquivos, [](const TnArquivoRelatorio &um) { return !um.EhSequencia(); });
    std::ranges::stable_sort(arquivos, {}, &TnArquivoRelatorio::Posicao);
    return arquivos;
}

void TnDPGeradorSeqRelatorio::DataModuleCreate()
{
    // The order of the reports is the order of this number, so moving a report means renumbering
    // it.
    nClientDataSet.SetIndexFieldNames("Sequencia");
    TnClientDataSet &parametros = nClientDataSetParametro;
    parametros.nLogChanges = false;
    for (const char *nome : {"Sequencia", "Seq"})
        parametros.AddField(nome, ftInteger).Visible = false;
    parametros.AddField("Parametro", ftString, 50).Visible = false;
    TField &caption = parametros.AddField("Caption", ftString, 200);
    caption.DisplayLabel = "Parâmetro";
    caption.Definicao.Enabled = false;
    CriarCampo(parametros, {"Agrupar", {{"Dicionario", "DICSIMNAO"}, {"DisplayLabel", "Agrupar Semelhantes"}}}).OnChange =
        [this](TField &) { Mudou(); };
    parametros.CreateDataSet();
    // Links the parameters to the current report by its number: moving through the reports changes
    // which parameters are seen, and Itens relies on this.
    parametros.SetMaster(&nClientDataSet, "Sequencia");
}

// The link is undone before the two datasets are destroyed, so that neither refers to the other by
// then.
void TnDPGeradorSeqRelatorio::DataModuleDestroy() { nClientDataSetParametro.SetMaster(nullptr); }

void TnDPGeradorSeqRelatorio::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamGrid::DepoisConfigurar(form);
    // There is nothing to execute here: the buttons below do the work, so the inherited action is
    // hidden and also disabled.
    form.FindAction("ActionExecutar")->SetVisible(false);
    form.FindAction("ActionExecutar")->SetEnabled(false);
    // The names given here are the ones SetEstado looks for; a renamed button would no longer be
    // switched on and off.
    const auto criar = [&](const char *nome, const char *caption, const char *hint, const char *tecla, const char *imagem,
                           std::function<void()> acao) { form.CriarToolButton(caption, hint, tecla, std::move(acao), imagem).Name = nome; };
    criar("ActNovaSeq", "Nova Sequência", "Criar um nova Sequência de Relatórios", "Ctrl+N", "novo", [this] { Nova(); });
    criar("ActionSalvarSeq", "Salvar", "Salvar a Sequência de Relatórios Atual", "Ctrl+S", "gravar", [this] { Salvar(); });
    criar("ActCancelarSeq", "Cancelar", "Cancelar Atlerações", "Shift+Esc", "cancelar", [this] { Cancelar(); });
    criar("ActExcluirSeq", "Excluir Sequência", "Excluir a sequência de relatórios atual", "", "excluir", [this] { Excluir(); });
    criar("ActRelInsert", "Inserir", "Inserir Relatório na sequência", "Ctrl+I", "", [this] { InserirRelatorio(); });
    criar("ActRelDelete", "Remover", "Remover Relatório da Sequência", "Ctrl+Del", "", [this] { RemoverRelatorio(); });
    criar("ActRelAcima", "Subir", "Mover Relatório para Cima", "Ctrl+Up", "", [this] { MoverRelatorio(-1); });
    criar("ActRelAbaixo", "Descer", "Mover Relatório para Baixo", "Ctrl+Down", "", [this] { MoverRelatorio(1); });
    form.OnCloseQuery = [this] { OferecerSalvar(); };
    // The editor starts idle, with no sequence open.
    Carregar({});
}

void TnDPGeradorSeqRelatorio::SetEstado(TProcState novo, bool comAlteracoes)
{
    estado = novo;
    alterada = comAlteracoes;
    const bool aberta = estado != tpsNenhum;
    EdEnabledFields(aberta);
    // Saving and cancelling depend on the change mark and the report buttons on an open sequence.
    // Deleting needs a sequence that came from a file, so it is off while a new one is being
    // created.
    for (const auto &[nome, ligada] : {std::pair{"ActRelInsert", aberta},
                                       {"ActRelDelete", aberta},
                                       {"ActRelAcima", aberta},
                                       {"ActRelAbaixo", aberta},
                                       {"ActionSalvarSeq", alterada},
                                       {"ActCancelarSeq", alterada},
                                       {"ActExcluirSeq", estado == tpsAlterando}})
        if (TnAcaoForm *acao = Form() ? Form()->FindAction(nome) : nullptr)
            acao->SetEnabled(ligada);
    if (AoMudar)
        AoMudar();
}

// ---- the sequence

void TnDPGeradorSeqRelatorio::Carregar(const QString &outro)
{
    // The file is read before anything is cleared: if reading throws, the sequence on the screen
    // stays as it was.
    const auto itens = outro.isEmpty() ? std::vector<TnItemSequencia>() : LerSequencia(outro);
    arquivo = outro;
    // An open parameter edit is dropped first, and the numbers can start again at 1 because both
    // datasets are emptied.
    nClientDataSetParametro.Cancel();
    nClientDataSetParametro.EmptyDataSet();
    nClientDataSet.EmptyDataSet();
    ultima = 0;
    const TnArquivoRelatorio partes = ExtrairPart(arquivo);
    // A position of 0 is shown as an empty parameter.
    Param("pPosicaoArquivo") = partes.Posicao ? Variant(partes.Posicao) : Variant();
    Param("pNomeArquivo") = partes.Nome;
    Param("pNomeMenu") = partes.Caption;
    for (const TnItemSequencia &item : itens)
        Incluir(item);
    nClientDataSet.First();
    // Comes last so that a change mark set while the parameters and rows were being filled doesn't
    // remain.
    SetEstado(arquivo.isEmpty() ? tpsNenhum : tpsAlterando, false);
}

void TnDPGeradorSeqRelatorio::OferecerSalvar()
{
    if (!alterada)
        return;
    const TnAoSair resposta = PerguntarAoSair("Deseja salvar as alterações efetuadas?");
    // Staying aborts, which also stops the caller, be it Nova, Selecionar or the closing of the
    // form. A failed validation in Salvar stops it in the same way.
    if (resposta == TnAoSair::Ficar)
        Abort();
    resposta == TnAoSair::Gravar ? Salvar() : Cancelar();
}

void TnDPGeradorSeqRelatorio::Nova()
{
    OferecerSalvar();
    Carregar({});
    // A new sequence counts as changed from the start, so it can be saved or cancelled at once.
    // The state must be set before ArquivosMudaram, since the form's tree looks at it to add a
    // node for the new one.
    SetEstado(tpsCriando, true);
    ArquivosMudaram();
    EdFocusedField("pPosicaoArquivo");
}

void TnDPGeradorSeqRelatorio::Selecionar(const QString &outro)
{
    OferecerSalvar();
    Carregar(outro);
}

void TnDPGeradorSeqRelatorio::Cancelar()
{
    // Passes a copy, as Carregar assigns to the very member that its reference would point to.
    // With a new sequence the name is empty, and cancelling leaves the editor idle.
    Carregar(QString(arquivo));
    ArquivosMudaram();
}

void TnDPGeradorSeqRelatorio::ValidarDado()
{
    TnDMPowerParamGrid::ValidarDado();
    const QString nome = Param("pNomeArquivo").AsString();
    // The file name puts the three parts one after another with spaces between them, so a space
    // inside this one would blur where it ends. The description comes last and may have spaces.
    if (nome != LimparStrToAlphaNumeric(nome))
        throw EnParam("pNomeArquivo", "O nome do arquivo só pode ter letras e números.");
    if (Param("pNomeMenu").AsString().contains(QRegularExpression(R"([\\/:*?"<>|\x00-\x1f])")))
        throw EnParam("pNomeMenu", R"(A descrição não pode ter os caracteres \ / : * ? " < > |)");
    // The name must be unique among the reports and sequences of all active modules, not just this
    // one. The file being edited is left out, or it could never be saved under its own name.
    for (const TnPerModulo modulo : ModulosAtivos())
        for (const TnArquivoRelatorio &outro : ArquivosDeRelatorio(modulo))
            if (outro.Arquivo != arquivo && InStrArray(nome, {outro.Nome}))
                throw EnParam("pNomeArquivo", "Já existe um relatório ou uma sequência com este nome.");
}

void TnDPGeradorSeqRelatorio::Salvar()
{
    if (!alterada)
        return;
    ValidarDado();
    // A new sequence goes to the user's folder for the module; an existing one stays in the folder
    // it came from, even when its name changes.
    const QString pasta = estado == tpsCriando ? PastaDasSequencias() : QFileInfo(arquivo).path();
    const QString novo =
        QString("%1/%2 %3 %4.nrs")
            .arg(pasta, Param("pPosicaoArquivo").AsString(), Param("pNomeArquivo").AsString(), Param("pNomeMenu").AsString().trimmed());
    // The new file is written before the old one is touched, so a failed write loses nothing.
    // Position 10, name Folha and description "Resumo mensal" give "10 Folha Resumo mensal.nrs".
    GravarSequencia(Itens(), novo);
    const QString antigo = arquivo;
    Carregar(novo);
    // Where names ignore the letter case, both may be one file.
    if (const QStringList presentes = QDir(pasta).entryList(QDir::Files);
        antigo != novo && presentes.contains(QFileInfo(antigo).fileName()) && presentes.contains(QFileInfo(novo).fileName()))
        Apagar(antigo);
    ArquivosMudaram();
    EdFocusedField("pPosicaoArquivo");
}

void TnDPGeradorSeqRelatorio::Excluir()
{
    // A sequence not saved yet has no file to delete. Only button 0, "Sim", goes on.
    if (estado != tpsAlterando || nMessageDlg("Deseja realmente excluir a sequência atual?", mtConfirmation, {"Sim", "Não"}, 1) != 0)
        return;
    Apagar(arquivo);
    Carregar({});
    ArquivosMudaram();
}

void TnDPGeradorSeqRelatorio::ArquivosMudaram() const
{
    // Sequences are also menu entries, so the main menu is built again along with the form's tree.
    if (MainForm())
        MainForm()->CriarMenus();
    if (AoMudarArquivos)
        AoMudarArquivos();
}

// ---- its reports

std::vector<TnItemSequencia> TnDPGeradorSeqRelatorio::Itens()
{
    TnClientDataSet &parametros = nClientDataSetParametro;
    // Finishes a parameter edit that is still open, so that its value is in the rows read below.
    parametros.CheckBrowseMode();
    std::vector<TnItemSequencia> itens;
    for (nClientDataSet.First(); !nClientDataSet.Eof(); nClientDataSet.Next()) {
        TnItemSequencia &item = itens.emplace_back(TnItemSequencia{nClientDataSet["NomeRelatorio"].AsString()});
        // Sees only the parameters of the current report, because of the link to the outer
        // dataset. Only the ones not grouped are noted, so a parameter missing from the file
        // counts as grouped.
        parametros.ForEach([&] {
            if (!parametros["Agrupar"].AsBoolean())
                item.NaoAgrupados << parametros["Parametro"].AsString();
        });
    }
    return itens;
}

void TnDPGeradorSeqRelatorio::Incluir(const TnItemSequencia &item)
{
    std::vector<std::pair<QString, QString>> parametros;
    // The file doesn't list every parameter, so the report is created just to ask for its visible
    // ones and their captions.
    try {
        const auto processo = CriarRelatorio(item.Relatorio);
        for (int i = 0; i < processo->GetCount(); ++i)
            if (const TField &campo = processo->GetParams(i).Campo; campo.Definicao.Visible)
                parametros.emplace_back(campo.FieldName, campo.Caption());
    } catch (const Exception &) {
        // A report that isn't there now keeps its line, until somebody removes it.
        for (const QString &alias : item.NaoAgrupados)
            parametros.emplace_back(alias, alias);
    }
    const auto relatorio = ProcurarRelatorio(item.Relatorio);
    nClientDataSet.AppendRecord({++ultima, item.Relatorio, relatorio ? relatorio->Caption : QString()});
    // The parameters get the number just given to the report, which links them to it. With B alone
    // in NaoAgrupados, parameters A and B start with "1" and "0".
    for (int posicao = 0; const auto &[alias, caption] : parametros)
        nClientDataSetParametro.AppendRecord({ultima, posicao++, alias, caption, InStrArray(alias, item.NaoAgrupados) ? "0" : "1"});
    nClientDataSetParametro.First();
}

void TnDPGeradorSeqRelatorio::InserirRelatorio()
{
    if (Variant nome; Consultar("TnDCRelatorio", "NOMERELATORIO", nome)) {
        Incluir({nome.AsString()});
        Mudou();
    }
}

void TnDPGeradorSeqRelatorio::RemoverRelatorio()
{
    if (nClientDataSet.IsEmpty())
        return;
    nClientDataSetParametro.Cancel();
    nClientDataSet.Delete(); // its number is never given again, and nobody sees its parameters
    Mudou();
}

void TnDPGeradorSeqRelatorio::MoverRelatorio(int passo)
{
    nClientDataSetParametro.CheckBrowseMode();
    // Record numbers start at 1; beyond either end there is no neighbour, and nothing is swapped.
    if (const int vizinho = nClientDataSet.RecNo() + passo; vizinho >= 1 && vizinho <= nClientDataSet.RecordCount()) {
        const int64_t a = nClientDataSet["Sequencia"].AsInteger();
        nClientDataSet.SetRecNo(vizinho);
        const int64_t b = nClientDataSet["Sequencia"].AsInteger();
        // Swaps two numbers by way of a negative one, which is free because real ones start at 1.
        // With 2 and 3: 2 becomes -2, 3 becomes 2, and -2 becomes 3. Without the detour both
        // reports would share a number and their parameters would mix.
        Renumerar(a, -a);
        Renumerar(b, a);
        Renumerar(-a, b);
    }
    Mudou();
}

void TnDPGeradorSeqRelatorio::Renumerar(int64_t de, int64_t para)
{
    TnClientDataSet parametros;
    // Works on the same parameter rows through a cursor of its own, apart from the one the grid
    // shows.
    parametros.CloneCursor(nClientDataSetParametro);
    parametros.nLogChanges = false;
    for (TnClientDataSet *dados : {&parametros, &nClientDataSet})
        while (dados->Locate("Sequencia", de)) {
            TnEdicao edicao(*dados);
            (*dados)["Sequencia"] = para;
            edicao.Post();
        }
}

}

void RegistrarRelatorios(TnPacote &pacote)
{
    pacote.Registrar({"TnDPGeradorSeqRelatorio",
                      {},
                      FabricarDM<nDPGeradorSeqRelatorio_U::TnDPGeradorSeqRelatorio>,
                      [](const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos) {
                          // The module's own action is added first, then one for each report file
                          // of the modules that were asked for and have a folder.
                          GerarPrincActionDeclarado(classe, acoes, handler, modulos);
                          for (int numero = FnPerModuloLow; numero <= FnPerModuloHigh; ++numero)
                              if (const auto modulo = TnPerModulo(numero); modulos.Tem(modulo) && !PastaDoModulo(modulo).isEmpty())
                                  for (const TnArquivoRelatorio &arquivo : ArquivosDeRelatorio(modulo))
                                      acoes.Add(arquivo.Action());
                      }});
}
