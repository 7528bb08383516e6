/*
 * Fetches pending documents from the Pelvo portal, lets a person turn them into records and tells
 * the portal which ones are done. Buscar() fills documentos, MontarResumo() counts them by company
 * and category, and AbrirCategoria() hands one such group to mesa, which works on the rows of
 * FCdsGrid. Saving writes the records first, then Confirmar() moves the finished ids into
 * porConfirmar and sends them; Retirar() drops them from documentos once the portal accepts.
 * gravados remembers what was stored but not yet confirmed, so that it isn't stored twice. Linked
 * records run through a second, modal instance of the same class with vinculado set, which neither
 * fetches nor keeps these lists.
 */
#include "nZovDPIntegrarCadastrosPelvo_U.h"
#include "nConfirma.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nDirDados.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilPelvo.h"
#include "nZovDCPelvo_U.h"
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QScopeGuard>

using namespace nDocumentoPelvo;
using namespace nMesaIntegracao;
using namespace nZovDCPelvo_U;

namespace nZovDPIntegrarCadastrosPelvo_U {
namespace {

// DepoisConfigurar() gives the button this name, and EnviarConfirmacao() finds it again by the
// same name to show or hide it.
constexpr const char *Reenviar = "actReenviarConfirmacaoIntegracaoPelvo";

/// Where it exists it stands for the portal's answer, and the portal hears nothing.
QString ArquivoDeTeste() { return PegarDirDados() + "testeIntegracaoCadastros.txt"; }

/// What a person would look for in the registry.
QString NomeDo(const TnDocumentoPelvo &documento)
{
    // The first non-empty value whose field name starts with NOME or DESCR is taken, so a field
    // that is present but blank doesn't end the search.
    for (const QString &campo : documento.Valores.keys())
        if (const QString valor = documento.Valor(campo); (campo.startsWith("NOME") || campo.startsWith("DESCR")) && !valor.isEmpty())
            return documento.Descricao + ' ' + valor;
    // With no such value the id still tells the documents apart in messages.
    return documento.Descricao + ' ' + documento.Id;
}

}

void TnZovDPIntegrarCadastrosPelvo::DataModuleCreate()
{
    MsgExibir = ActionGravar = ActionCancelar = NaoExecutarAutomatico = true;
    FiltrarTipoDocumento(Campo("pTipoDocumento"), "1");
    // Contar() looks rows up with FindKey on these two fields in this order, so the index must
    // stay as it is; sorting by the person is turned off below for the same grid.
    nClientDataSet.SetIndexFieldNames("CodigoEmpresa;CategoryId");
    nDBGrid.Ordenar = nDBGrid.Pesquisa = false;
    // A row without CategoryId is the heading of a company, not something that can be opened.
    nDBGrid.OnDrawColumnCell = [this](const TField &, TnEstiloCelula &estilo) {
        if (nClientDataSet["CategoryId"].IsNull())
            estilo = {.Fundo = 0xC0DCC0, .Negrito = true};
    };
    nDBGrid.OnDblClick = [this] { IrPara(Integracao); };
    Documentos.OnDblClick = [this] { Digitar(); };
    // Both events are needed: scrolling shows another row's error, and a post may change the error
    // of the row that is already current.
    FCdsGrid.AfterScroll = FCdsGrid.AfterPost = [this](auto &) { MostrarErro(); };
    // The handler calls whatever OnDblClick the grid has at that moment, and the comma makes it
    // return true, so the key counts as handled; other keys return false.
    for (TnGrade *grade : {&nDBGrid, &Documentos})
        grade->OnKeyDown = [grade](const QString &tecla) { return tecla == "Ctrl+Enter" && (grade->OnDblClick(), true); };
}

void TnZovDPIntegrarCadastrosPelvo::DepoisConfigurar(TnFormulario &form)
{
    TnAcaoForm &executar = *form.FindAction("ActionExecutar");
    executar.ShortCut = "F9"; // Ctrl+Enter belongs to the grids
    executar.SetVisible(!vinculado);
    // The current page is shown again afterwards because an accepted confirmation removes
    // documents, which changes the counts of the summary.
    TnAcaoForm &reenviar = form.CriarToolButton("Reenviar confirmação", "Reenviar a confirmação de integração ao Pelvo", "Ctrl+R", [this] {
        Ocupar([this] { EnviarConfirmacao(); });
        Mostrar(pagina);
    });
    reenviar.Name = Reenviar;
    // A linked instance doesn't load the remembered lists: they belong to the main window, which
    // also does the confirming.
    if (vinculado)
        form.Tamanho = {1100, 700};
    else
        std::tie(gravados, porConfirmar) = std::tie(Guardados().Gravados, Guardados().PorConfirmar);
    // Confirmations left over from a window closed earlier can be sent again at once.
    reenviar.SetVisible(!porConfirmar.empty());
}

void TnZovDPIntegrarCadastrosPelvo::DoFormDestroy()
{
    // Must come before the lists are put away, since closing the category adds to gravados what
    // mesa has stored.
    FecharCategoria();
    if (!vinculado)
        Guardados() = {gravados, porConfirmar};
    TnDMPowerParamTab::DoFormDestroy();
}

// The lists are static, so they outlive the window but not the program, and are kept by database
// so that ids done in one aren't taken as done in another. The caller gets a reference and may
// assign to it.
auto TnZovDPIntegrarCadastrosPelvo::Guardados() -> TnFeitos &
{
    static std::map<QString, TnFeitos> guardados;
    return guardados[nDMConexao.Config().Banco];
}

// ---- fetching

void TnZovDPIntegrarCadastrosPelvo::Executar()
{
    // A linked instance already has its documents from actIntegrarVinculados().
    if (!vinculado)
        Buscar();
    Mostrar(Resumo);
}

// Builds the request and, in the same pass over ESTAB, appends the selected companies and
// establishments to the caller's lists. Buscar() filters the answer with those lists, so they must
// come from the same query as the request.
QByteArray TnZovDPIntegrarCadastrosPelvo::Pedido(QStringList &empresas, QStringList &estabs) const
{
    QJsonArray inscricoes;
    const auto lidos = ExecutarSQL("select INSCRFEDERAL, CODIGOEMPRESA, CODIGOESTAB from ESTAB where 1 = 1"
                                   + FiltroInclusion("CODIGOEMPRESA", Param("pCodigoEmpresa").AsString())
                                   + FiltroInclusion("CODIGOESTAB", Param("pCodigoEstab").AsString()));
    for (TnClientDataSet &estab = *lidos; !estab.Eof(); estab.Next()) {
        inscricoes << LimparStrToInteger(estab["INSCRFEDERAL"].AsString());
        empresas << estab["CODIGOEMPRESA"].AsString();
        estabs << estab["CODIGOESTAB"].AsString();
    }
    const QStringList tipos =
        ExigirDMNovo<TnZovDCTipoDocumentoPelvo>("TnZovDCTipoDocumentoPelvo")->Escolhidos(Param("pTipoDocumento").AsString());
    const TDateTime periodo = Param("pPeriodo").AsDate();
    // A period in March 2024 gives "Period":"03/2024"; without a period the field is left out
    // altogether, comma included.
    return '{' + (periodo ? "\"Period\":\"" + FormatDateTime("mm/yyyy", periodo).toLatin1() + "\"," : QByteArray())
        + "\"ClientFederalRegistrationList\":" + EscreverJson(inscricoes)
        + ",\"CategoryIdList\":" + EscreverJson(QJsonArray::fromStringList(tipos)) + '}';
}

void TnZovDPIntegrarCadastrosPelvo::Buscar()
{
    // Tries to clear old confirmations before asking for more. A failure here becomes a warning
    // and the fetch goes on; the documents concerned are filtered out further down.
    ConfirmarAnteriores();
    QStringList empresas{""}, estabs{""}; // documents of no company count too
    const QByteArray pedido = Pedido(empresas, estabs);
    const bool teste = QFile::exists(ArquivoDeTeste());
    if (teste)
        nShowMessage("modo teste!");
    Progresso().MostrarTexto("Obtendo dados do Pelvo...");
    const QString resposta = (teste ? LerArquivo(ArquivoDeTeste()) : nUtilPelvo::BuscarRegistrosIntegracao(pedido)).trimmed();
    // Logged before it is parsed, so that an answer that can't be read is on disk too. SemChave()
    // is applied to the log and to the error message, while parsing uses the answer as it came.
    GravarArquivo(QChar(QChar::ByteOrderMark) + nUtilPelvo::SemChave(resposta), PegarDirDados() + "log_integracao.txt");

    // The open category works on documents of the old list, so it is discarded before that list is
    // replaced.
    FecharCategoria();
    const auto lidos = LerDocumentos(resposta);
    // A refusal reported by the portal goes first and hides the more general messages. An entirely
    // empty answer gives no message here.
    if (const QString erro = QJsonDocument::fromJson(resposta.toUtf8())["Erro"].toString(); !erro.isEmpty())
        Msg(ntMsgAviso, "O Pelvo recusou o pedido: " + nUtilPelvo::SemChave(erro));
    else if (!lidos && !resposta.isEmpty())
        Msg(ntMsgAviso,
            resposta == "{}"                                       ? "Não há registros do Pelvo para integração com o Mirvane"
                : resposta.contains(QString("\"Token Inválido\"")) ? "Token Inválido"
                                                                   : "Não há registros de resposta do Pelvo para integração com o Mirvane");
    // An unreadable answer leaves an empty list, not the documents of the previous fetch.
    documentos = lidos.value_or(TnDocumentos());
    // The portal still sends what it hasn't heard is done; without this such a document would be
    // integrated a second time.
    std::erase_if(documentos, [this](const auto &d) { return porConfirmar.contains(d.Id); });
    // Keeps documents whose company and establishment were both read by Pedido(), or are blank. A
    // test file is taken whole, whatever was selected.
    if (!teste)
        std::erase_if(documentos, [&](const auto &d) {
            return !empresas.contains(d.Valor("CODIGOEMPRESA")) || !estabs.contains(d.Valor("CODIGOESTAB"));
        });
}

void TnZovDPIntegrarCadastrosPelvo::MontarResumo()
{
    // Lives to the end of the method, so it covers the emptying, the refilling and the move to the
    // first row.
    const TnSemControles semControles(nClientDataSet);
    nClientDataSet.EmptyDataSet();
    for (const TnDocumentoPelvo &documento : documentos)
        Contar(documento);
    nClientDataSet.First();
}

// Adds one document to the summary. Two documents of company 5 in category A and one in B give
// three rows: the heading of company 5, A with 1 raised to 2, and B with 1.
void TnZovDPIntegrarCadastrosPelvo::Contar(const TnDocumentoPelvo &documento)
{
    TnClientDataSet &resumo = nClientDataSet;
    const int64_t empresa = documento.Empresa();
    if (resumo.FindKey({empresa, documento.Categoria})) {
        TnEdicao edicao(resumo);
        resumo["QtdeRegistros"] = resumo["QtdeRegistros"].AsInteger() + 1;
        return edicao.Post();
    }
    // A document whose module has no menu action gets no row of its own, though it stays in
    // documentos. If a later one of the same category has an action, the row is made with that
    // one's module.
    const TnAction *acao = MainAction("act" + documento.Dm);
    if (!acao || documento.Categoria.isEmpty())
        return;
    // Searches by the first index field alone, so any row of the company will do. The heading is
    // therefore added just once, before the company's first category, and its empty CategoryId
    // marks it as a heading.
    if (!resumo.FindKey({empresa})) {
        const QString nome = PegarValorCampo("EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsString();
        resumo.AppendRecord({{}, empresa, empresa ? QString("Empresa %1 - %2").arg(empresa).arg(nome) : "Cadastros gerais"});
    }
    // The last step is dropped because the caption stands in front: the path A, B, C with caption
    // C reads "C (Menu: A > B)".
    QStringList menu = acao->Caminho();
    menu.removeLast();
    resumo.AppendRecord({documento.Categoria, empresa, documento.Descricao, documento.Valor("CODIGOESTAB"),
                         QString("%1 (Menu: %2)").arg(acao->Caption, menu.join(" > ")), 1, documento.Dm});
}

// ---- pages

void TnZovDPIntegrarCadastrosPelvo::IrPara(TnPagina nova)
{
    // Double clicks and Ctrl+Enter are ignored while something is running.
    if (Executando())
        return;
    if (nova == Resumo)
        Mostrar(Resumo);
    else if (nClientDataSet.IsEmpty())
        nShowMessage("Não há dados para integração");
    else if (nClientDataSet["CategoryId"].IsNull())
        nShowMessage("Selecione um item válido para integração");
    else
        AbrirCategoria();
}

// Rebuilds the summary from documentos each time it is shown, so whatever removes documents must
// run before this. AoMudarPagina comes last and finds the new page already in place.
void TnZovDPIntegrarCadastrosPelvo::Mostrar(TnPagina nova)
{
    pagina = nova;
    if (nova == Resumo)
        MontarResumo();
    SetTemAlteracao(nova == Integracao);
    MostrarErro();
    if (AoMudarPagina)
        AoMudarPagina();
}

/// Its column is the last of many.
void TnZovDPIntegrarCadastrosPelvo::MostrarErro() const
{
    // simplified() turns line breaks into spaces, so that the error fits on one line before it is
    // cut to 150 characters.
    if (Form())
        Form()->SetMensagemTotais(pagina == Integracao ? FCdsGrid["_Erro"].AsString().simplified().left(150) : QString());
}

// Copies the selected group out of documentos, settles what was stored before, and builds a new
// mesa with the rest. The originals stay in documentos until Retirar(), so leaving the category
// without saving loses none of them.
void TnZovDPIntegrarCadastrosPelvo::AbrirCategoria()
{
    TnDocumentos daLinha;
    std::ranges::copy_if(documentos, std::back_inserter(daLinha), [this](const auto &d) {
        return d.Categoria == nClientDataSet["CategoryId"].AsString() && d.Empresa() == nClientDataSet["CodigoEmpresa"].AsInteger();
    });
    OferecerSemVinculos(daLinha);
    // The person has just agreed to confirm these without their linked records, so they leave the
    // group and are sent now. A failure to send becomes a warning and doesn't stop the others from
    // being opened.
    if (std::erase_if(daLinha, [this](const auto &d) { return porConfirmar.contains(d.Id); }) > 0)
        Ocupar([this] { ConfirmarAnteriores(); });
    if (daLinha.empty())
        return Mostrar(Resumo); // which says what is still to be confirmed
    Ocupar([&] {
        // The old mesa must be gone before the next one is made, because both work on FCdsGrid.
        FecharCategoria();
        daLinha.front().Dm = nClientDataSet["Dm"].AsString(); // the one whose menu entry was found
        // The size is read here because the next line moves the list away.
        Progresso().ConfigurarProgressoTotal(0, int(daLinha.size()), "Tentando integrar registros automaticamente...");
        mesa = std::make_unique<TnMesaIntegracao>(FCdsGrid, std::move(daLinha), mestre);
        mesa->BaixarImagens(Progresso());
        mesa->IntegrarPendentes(Progresso());
        // Integrating walks through the rows, so grid and registry are both brought back to the
        // first one.
        FCdsGrid.First();
        mesa->Posicionar();
    });
    Mostrar(Integracao);
}

/// What was stored and left without its linked records is pending still, but would be stored a second time.
void TnZovDPIntegrarCadastrosPelvo::OferecerSemVinculos(TnDocumentos &daLinha)
{
    // A mesa that is still open may have stored documents that aren't in gravados yet.
    LembrarGravados();
    QStringList nomes;
    for (const TnDocumentoPelvo &documento : daLinha)
        if (gravados.contains(documento.Id) && !porConfirmar.contains(documento.Id))
            nomes << NomeDo(documento);
    if (nomes.isEmpty())
        return;
    const bool confirmar =
        ConfirmaSemVolta(QString("Já gravados aqui, mas sem todos os vinculados: %1.\r\nOs vinculados que faltam se digitam no cadastro "
                                 "deles. Depois da confirmação ao Pelvo eles não podem mais ser buscados.\r\nConfirmar os documentos?")
                             .arg(nomes.join("; ")));
    // The empty message means integrated, as opposed to discarded. The caller then takes these
    // documents out of the group and sends them.
    for (const TnDocumentoPelvo &documento : daLinha)
        if (confirmar && gravados.contains(documento.Id))
            porConfirmar.try_emplace(documento.Id, TnFeito{{}, NomeDo(documento)});
    // Refusing doesn't make them available for typing again: they are left out of the group, and
    // the question returns the next time it is opened.
    if (!confirmar)
        std::erase_if(daLinha, [this](const auto &d) { return gravados.contains(d.Id); });
}

// Asks for stored documents even when their linked records are pending. Linked instances are left
// out because their documents share one id, and test runs because nothing of them may reach the
// portal.
void TnZovDPIntegrarCadastrosPelvo::LembrarGravados()
{
    if (mesa && !vinculado && !QFile::exists(ArquivoDeTeste()))
        for (const auto &[documento, mensagem] : mesa->Concluidos(true))
            if (mensagem.isEmpty()) // others were discarded
                gravados.insert(documento.Id);
}

void TnZovDPIntegrarCadastrosPelvo::FecharCategoria()
{
    // Reads from mesa, so it must come before the reset below.
    LembrarGravados();
    // The agreement to give up linked records holds for one category and must not carry over to
    // the next.
    semVinculos = false;
    pagina = Resumo;
    if (mesa)
        mesa->Descartar();
    mesa.reset();
}

// ---- the second page

auto TnZovDPIntegrarCadastrosPelvo::Botoes() -> std::vector<TnBotao>
{
    const char *vinculados = "Integrar registros de cadastros vinculados", *exportar = "Exportar Cadastros para CSV";
    std::vector<TnBotao> botoes{
        {"Marcar como descartado",
         "Marcar registros selecionados como descartados",
         "F6",
         {},
         {{"Selecionado", [this] { mesa->Marcar(Descartado); }},
          {"Todos os Não integrados", [this] { mesa->MarcarTodas(Nao, Descartado); }}}},
        {"Marcar como não integrado",
         "Marcar registros como não integrados",
         "Ctrl+F7",
         {},
         {{"Selecionado", [this] { mesa->Marcar(Nao); }}, {"Todos os Descartados", [this] { mesa->MarcarTodas(Descartado, Nao); }}}},
        {"Integrar registros",
         "Integrar registros",
         "F8",
         {},
         {{"Selecionado", [this] { mesa->Integrar(); }},
          {"Todos os Não Integrados", [this] { Ocupar([this] { mesa->IntegrarPendentes(Progresso()); }); }}}},
        {exportar, exportar, "Ctrl+Shift+C", [this] { actExportarCSV(); }}};
    // Goes in third place, before "Integrar registros". A linked instance doesn't offer it, so
    // linking doesn't nest.
    if (!vinculado)
        botoes.insert(botoes.begin() + 2, {vinculados, vinculados, "Ctrl+F10", [this] { actIntegrarVinculados(); }});
    return botoes;
}

void TnZovDPIntegrarCadastrosPelvo::Digitar()
{
    TnDMClientDataSet &cadastro = mesa->Cadastro();
    // Runs when the method is left, also by an exception, and puts the cursor on the first field
    // that is visible and may be changed. The fields are looked at after mesa has put the record
    // in edition, not before.
    const auto focar = qScopeGuard([&] {
        for (int i = 0; i < cadastro.nClientDataSet.FieldCount(); ++i)
            if (TField &campo = cadastro.nClientDataSet.Fields(i); campo.Visible && cadastro.PodeAlterarEnabled(campo))
                return cadastro.EdFocusedField(campo.FieldName);
    });
    mesa->Digitar();
}

void TnZovDPIntegrarCadastrosPelvo::actExportarCSV() const
{
    const QString arquivo = SelecionarArquivo("Exportar Cadastros para CSV", "Parametros (*.csv);;Todos (*)", true);
    if (arquivo.isEmpty())
        return;
    // The extension is added only when none was typed: "dados" becomes "dados.csv", while
    // "dados.txt" stays.
    GravarBytesNoArquivo(CodificarWin1252(mesa->ExportarCadastrosParaCSV()),
                         QFileInfo(arquivo).suffix().isEmpty() ? arquivo + ".csv" : arquivo);
    nShowMessage("Exportação realizada com sucesso.");
}

// ---- saving

void TnZovDPIntegrarCadastrosPelvo::actGravarExecute()
{
    if (pagina != Integracao || !Confirma("Deseja finalizar a integração ?"))
        return;
    // Ends a pending edit of the grid row, so that its state is settled before it is read.
    FCdsGrid.CheckBrowseMode();
    // A current row that wasn't integrated gets a last try. A record in edition is left alone
    // here, because GravarRegistros() checks and posts it.
    if (!mesa->Cadastro().nClientDataSet.Editando() && mesa->Estado() == Nao)
        mesa->Integrar();
    // Asked before anything is written, so that a refusal leaves the page as it was.
    if (!AbandonarVinculos(false))
        return;
    GravarRegistros();
    // A linked instance sends nothing to the portal; the window that opened it confirms the main
    // document. Discarded rows count as success, since only those still "Não" are counted.
    if (vinculado) {
        FSucessoIntegracao = mesa->Quantas(Nao) == 0;
        Retirar();
    } else {
        TnMesaIntegracao::ApagarImagens();
        Confirmar();
    }
    // Rebuilds the summary, on which the test for an empty one below depends.
    Mostrar(Resumo);
    if (vinculado && nClientDataSet.IsEmpty() && Form())
        Form()->Fechar();
}

/// With the record that the person is correcting.
void TnZovDPIntegrarCadastrosPelvo::GravarRegistros()
{
    TnDMClientDataSet &cadastro = mesa->Cadastro();
    // Abort() leaves by an exception, so callers stop here and don't go on to confirm records that
    // weren't written.
    if (!cadastro.Form()->Gravar())
        Abort(); // the form has said why
    cadastro.nClientDataSet.Post();
    const auto progresso = CriarProgresso();
    progresso->MostrarTexto("Salvando os registros no banco de dados...");
    mesa->Gravar();
}

void TnZovDPIntegrarCadastrosPelvo::actCancelarExecute()
{
    if (mesa) {
        // Drops what was only posted. What an earlier integration of linked records already wrote
        // remains, and the question below is about that.
        mesa->Descartar();
        if (mesa->ComVinculosPendentes(true) && AbandonarVinculos(true)) // stored with another row's linked records
            Confirmar();
    }
    Mostrar(Resumo);
}

// Returns true without asking when nothing is pending. The answer is also kept in semVinculos,
// which Confirmar() and Retirar() pass to Concluidos() to decide whether such documents count as
// done.
bool TnZovDPIntegrarCadastrosPelvo::AbandonarVinculos(bool soGravadas)
{
    const int quantos = mesa->ComVinculosPendentes(soGravadas);
    return quantos == 0
        || (semVinculos = ConfirmaSemVolta(
                QString(
                    "Vínculos não integrados: %1 registro(s) têm outros vinculados, que se integram com Ctrl+F10 na sua linha.\r\nDepois "
                    "da confirmação ao Pelvo eles não podem mais ser buscados.\r\nConfirmar os documentos sem eles?")
                    .arg(quantos)));
}

/// What is done is no longer pending. Linked records share one id.
void TnZovDPIntegrarCadastrosPelvo::Retirar()
{
    if (!vinculado) {
        // Goes by id and then empties porConfirmar, so in the main window this may run only after
        // the portal has accepted the list.
        std::erase_if(documentos, [this](const auto &d) { return porConfirmar.contains(d.Id); });
        return porConfirmar.clear();
    }
    // As the id doesn't tell linked records apart, category and values are compared too, and each
    // finished one removes a single match. Of two identical documents with one done, the other
    // stays pending.
    for (const auto &concluido : mesa->Concluidos(semVinculos))
        if (const auto achado = std::ranges::find_if(documentos,
                                                     [&feito = concluido.first](const TnDocumentoPelvo &d) {
                                                         return d.Id == feito.Id && d.Categoria == feito.Categoria
                                                             && d.Valores == feito.Valores;
                                                     });
            achado != documentos.end())
            documentos.erase(achado);
}

// The try covers the whole body: a failed sending becomes a warning, so fetching or opening a
// category can continue.
void TnZovDPIntegrarCadastrosPelvo::ConfirmarAnteriores()
try {
    EnviarConfirmacao();
} catch (const Exception &erro) {
    Msg(ntMsgAviso, erro.Message());
}

void TnZovDPIntegrarCadastrosPelvo::Confirmar()
{
    // Entries are overwritten, so a newer message replaces an older one for the same id. With the
    // test file present nothing is added here.
    if (mesa && !QFile::exists(ArquivoDeTeste()))
        for (const auto &[documento, mensagem] : mesa->Concluidos(semVinculos))
            porConfirmar[documento.Id] = {mensagem, NomeDo(documento)};
    EnviarConfirmacao();
}

// Sends all of porConfirmar, not just the latest documents. The list is emptied only through
// Retirar() after acceptance, so a refusal or an exception leaves it complete for another try.
void TnZovDPIntegrarCadastrosPelvo::EnviarConfirmacao()
{
    if (porConfirmar.empty())
        return;
    QJsonArray corpo;
    QStringList nomes;
    for (const auto &[id, feito] : porConfirmar) {
        // One integrated and one discarded document give
        // [{"DocumentId":"1","Message":""},{"DocumentId":"2","Message":"..."}].
        corpo << QJsonObject{{"DocumentId", id}, {"Message", feito.Mensagem}};
        nomes << feito.Nome;
    }
    const QString feitos = "Já feitos aqui, que não devem ser integrados de novo, nem em outra estação: " + nomes.join("; ");
    bool aceita = false;
    // Runs on refusal, success and exception alike, so the button to send again shows exactly when
    // this attempt wasn't accepted.
    const auto oferecerReenvio = qScopeGuard([&] {
        if (Form())
            Form()->FindAction(Reenviar)->SetVisible(!aceita);
    });
    try {
        const auto progresso = CriarProgresso();
        progresso->MostrarTexto("Enviando confirmação de integração ao Pelvo.");
        // An answer without "sucesso" counts as a refusal, even though the call itself didn't
        // fail.
        aceita = nUtilPelvo::ConfirmarRegistrosIntegracao(EscreverJson(corpo)).contains("sucesso");
    } catch (const Exception &erro) {
        const bool seguranca = erro.Message().contains("SSL") || erro.Message().contains("TLS");
        // The new message carries the names of the finished documents, since the person must know
        // what not to integrate again, and adds a hint about HTTPS when the error speaks of SSL or
        // TLS.
        throw Exception(QString("Não foi possível enviar a confirmação de integração ao Pelvo.%1\n\n%2\n\nMensagem original: %3")
                            .arg(seguranca ? "\nVerifique se a URL configurada para o Mirvane Vyk no Menu Configurações / Opções Gerais - "
                                             "Campo Endereço utiliza HTTPS."
                                           : "",
                                 feitos, erro.Message()));
    }
    if (!aceita)
        return Msg(ntMsgAviso,
                   "O Pelvo não aceitou a confirmação: os registros foram gravados, mas os documentos continuam pendentes. "
                   "Reenvie a confirmação em vez de integrá-los de novo. "
                       + feitos);
    Retirar();
    Msg(ntMsgConfirmacao, "Confirmação efetuada com sucesso");
}

// ---- linked records

void TnZovDPIntegrarCadastrosPelvo::actIntegrarVinculados()
{
    TnDocumentos vinculados = AjustarJsonChildrens(FCdsGrid["_childrens"].AsString());
    if (vinculados.empty())
        return nShowMessage("Não há registros de outros cadastros vinculados à linha selecionada.");
    if (mesa->Estado() != Sim)
        return nShowMessage("Opção disponível apenas para registros já integrados.");
    if (!ConfirmaSemVolta("Para vincular o cadastro será necessário gravar no banco \r\nde dados o registro do cadastro principal. \r\n"
                          "Esta operação será irreversível, sendo necessário a exclusão diretamente no cadastro\r\nDeseja continuar ?"))
        return;
    // Saving may move the grid, and the linked records must be tied to the row that the person
    // chose.
    const auto linha = FCdsGrid.GetBookmark();
    GravarRegistros(); // only now is the record's key certain
    FCdsGrid.GotoBookmark(linha);
    // If the registry can't be moved to the record, the key values are read from the grid row
    // instead.
    const TnClientDataSet &principal = mesa->Posicionar() ? mesa->Cadastro().nClientDataSet : FCdsGrid;
    SetChavesMasterNosRegistrosVinculados(vinculados, principal);

    const auto outro = ExigirDMNovo<TnZovDPIntegrarCadastrosPelvo>(ClassName());
    outro->documentos = std::move(vinculados);
    outro->mestre.ChavesTabelaMaster = mesa->Cadastro().ChavePrimaria().toUpper();
    // The values are added in the order of the names in ChavesTabelaMaster, so that the two lists
    // match position by position.
    for (const QString &nome : SepararNomes(outro->mestre.ChavesTabelaMaster))
        outro->mestre.ChavesTabelaMasterValores.push_back(principal[nome].AsVariant());
    for (int i = 0; i < outro->GetCount(); ++i)
        outro->EdVisibleField(outro->GetParams(i).Alias(), false);
    // Must be set before Executar(), which would otherwise fetch from the portal and replace the
    // documents just handed over.
    outro->vinculado = true;
    outro->Executar();
    ShowModal(*outro);
    // Stays unmarked when the linked window was closed without saving or with rows still not
    // integrated.
    if (outro->FSucessoIntegracao) {
        TnEdicao edicao(FCdsGrid);
        FCdsGrid["_VinculosIntegrados"] = Sim;
        edicao.Post();
    }
    // The main record is in the database by now, whatever became of the linked ones; Concluidos()
    // decides which documents can be reported.
    Ocupar([this] { Confirmar(); });
    if (Mensagens.Quantidade(ntMsgAviso)) // their list is on the other page
        nMessageDlg(Mensagens.Texto().trimmed(), mtWarning);
}

/// Records of the registry's own details, and dependants, get the fields that tie them to the current record.
void TnZovDPIntegrarCadastrosPelvo::SetChavesMasterNosRegistrosVinculados(TnDocumentos &vinculados, const TnClientDataSet &principal) const
{
    for (TnDocumentoPelvo &documento : vinculados) {
        // Dependants have a fixed pair of link fields; a detail of the registry with the same
        // module replaces it with its own link fields. Any other document gets an empty list and
        // stays unchanged.
        QString campos = documento.Dm == "TnFpaDMDependente" ? "CODIGOEMPRESA;CODIGOFUNCCONTR" : "";
        for (const TnDetalhe &detalhe : mesa->Cadastro().Form()->Detalhes)
            if (InStrArray(documento.Dm.trimmed(), {detalhe.Modulo->ClassName()}))
                campos = detalhe.CamposLink;
        // Only fields that the document already carries and the main record also has are
        // overwritten; none is added. A dependant that came with CODIGOFUNCCONTR 0 gets 37 if the
        // stored record has 37.
        for (const QString &campo : SepararNomes(campos.toUpper()))
            if (documento.Valores.contains(campo) && principal.FindField(campo))
                documento.Valores[campo] = principal[campo].AsString();
    }
}

N_CLASSE(TnZovDPIntegrarCadastrosPelvo);

}
