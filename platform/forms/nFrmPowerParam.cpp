/*
 * Builds the window for a process with parameters: fields on top, its grid, pages or tree below,
 * and the message list last. Every run started by a button of the process goes through a wrapper
 * set in the constructor, which refreshes the form, reports news and brings the result to the
 * front. Atualizar brings the form in line with the process and can be called again and again,
 * creating what is still lacking and hiding what isn't wanted. The form remembers one open cell,
 * and what is typed there must be confirmed or given up before its row goes. A second form leads
 * through the steps of a wizard by embedding the form of one step at a time.
 */
#include "nFrmPowerParam.h"
#include "nAbas.h"
#include "nArvoreNoForm.h"
#include "nConfirma.h"
#include "nDBGrid.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDMPowerParamWizard.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFraArvore.h"
#include "nFraControle.h"
#include "nFraListaMensagem.h"
#include "nFrmDlg.h"
#include "nIconesAcao.h"
#include "nPainelCampos.h"
#include "nParametrosDescritos.h"
#include "nSelecao.h"
#include "nSemControles.h"
#include "nUtil.h"
#include "nVisaoNavegador.h"
#include "nDMPowerParamWebChrome.h"
#include <QAction>
#include <QApplication>
#include <QKeyEvent>
#include <QLabel>
#include <QShortcut>
#include <QSplitter>
#include <QTabBar>
#include <QTabWidget>
#include <QToolBar>
#include <QVBoxLayout>

constexpr int MaiorAltura = 400; // more parameters scroll, and leave room for the result

// The order matters: the buttons are wrapped first, the save and cancel buttons exist before
// Atualizar shows or hides them, and Atualizar comes last because it creates the pages and the
// message list.
TnFrmPowerParam::TnFrmPowerParam(TnDM &modulo, QWidget *pai) : TnFrmVisual(modulo, pai), divisao(new QSplitter(Qt::Vertical))
{
    // Each button keeps its own action inside the new one. Only ActionExecutar counts as a run
    // from the start; another button counts as one when the grids had no rows before it and have
    // some after.
    for (const auto &botao : Formulario().Botoes())
        botao->OnExecute = [this, roda = botao->Name == "ActionExecutar", acao = std::move(botao->OnExecute)] {
            if (roda)
                return Rodar(acao);
            const bool vazio = SemLinhas();
            DizerNovas(acao);
            if (vazio && !SemLinhas()) // it has run the process too
                MostrarResultado();
        };
    auto *paginado = Paginas();
    const QStringList sempre = paginado ? paginado->MostrarParams.split(u';', Qt::SkipEmptyParts) : QStringList();
    if (!sempre.isEmpty()) {
        // These parameters stand above the tabs and stay in sight on each page. Their height is
        // fixed, so that the page below gets all the room that is left.
        fixos.push_back(new TnPainelCampos(Processo(), this, sempre));
        fixos.front()->setFixedHeight(fixos.front()->sizeHint().height());
        Corpo()->addWidget(fixos.front());
    }
    QStringList outros;
    // A parameter gets its control in one panel only; the aliases are compared without regard to
    // case, so "Data" in MostrarParams also takes out "DATA" here.
    for (int i = 0; i < Processo().GetCount(); ++i)
        if (const QString &alias = Processo().GetParams(i).Alias(); !sempre.contains(alias, Qt::CaseInsensitive))
            outros << alias;
    parametros = new TnPainelCampos(Processo(), divisao, outros);
    divisao->setChildrenCollapsible(false);
    divisao->addWidget(parametros);
    // Hidden parameters still have their panel, because ConfirmarDigitacao, Focar and Rodar use it
    // without asking whether it is there.
    parametros->setVisible(!Processo().PegarOcultarParametros());

    CriarBotoesDoModulo();
    if (paginado) {
        CriarBotoesDePaginas();
        abas = new QTabWidget;
        abas->setDocumentMode(true);
        // Lets eventFilter see the letter keys of the tabs; clicks come through tabBarClicked
        // below.
        abas->tabBar()->installEventFilter(this);
        abas->tabBar()->setFocusPolicy(Qt::NoFocus); // the keys of the page would not work there
        connect(abas, &QTabWidget::tabBarClicked, this, [this] { EntrarNaPagina(); }, Qt::QueuedConnection); // it is told before it shows
        abas->addTab(divisao, "Parâmetros");
        connect(abas, &QTabWidget::currentChanged, this, [this](int posicao) {
            // The page of the parameters isn't in this list, so going back to it runs nothing.
            for (const auto &[aba, pagina] : paginas)
                if (pagina == abas->widget(posicao) && aba->AoEntrar)
                    Executar(aba->AoEntrar);
        });
        Corpo()->addWidget(abas, 1);
    } else if (auto *comArvore = dynamic_cast<IArvoreNoForm *>(&Processo())) {
        // The tree gets about one fifth of the height, the parameters and what follows them the
        // rest.
        auto *acima = new QSplitter(Qt::Vertical);
        acima->addWidget(new TnFraArvore(comArvore->DadosDaArvore(), Formulario().Arvore));
        acima->addWidget(divisao);
        acima->setSizes({1000, 4000});
        Corpo()->addWidget(acima, 1);
    } else {
        Corpo()->addWidget(divisao, 1);
        if (auto *comGrid = dynamic_cast<TnDMPowerParamGrid *>(&Processo())) {
            // CriarGrid copies most settings once, so the process must have made them before.
            comGrid->ConfigurarDBGrid();
            divisao->addWidget(CriarGrid(comGrid->nDBGrid));
            divisao->setStretchFactor(1, 1);
            // The numbers are weights that the splitter fits to its real height. Parameters that
            // want 650 enter with 400, those that want 120 with 120.
            divisao->setSizes({std::min(parametros->sizeHint().height(), MaiorAltura), 2000});
        }
    }
    // A process with a grid gets a print button unless it shows a web page or one of its own
    // buttons already has Ctrl+P.
    if (const auto *comGrid = dynamic_cast<TnDMPowerParamGrid *>(&Processo()); comGrid
        && !dynamic_cast<const TnDMPowerParamWebChrome *>(comGrid)
        && std::ranges::none_of(Formulario().Botoes(), [](const auto &botao) { return botao->ShortCut == "Ctrl+P"; }))
        CriarBotaoImprimir();
    // From here on the process itself asks for a refresh; the call below does the first one.
    Formulario().AoMudar = [this] { Atualizar(); };
    Formulario().AoSelecionarProximo = [this] { parametros->SelecionarProximoControl(); };
    Atualizar();
}

// Left to Qt, the grids would go as child widgets in the base destructor, when the members of this
// class are already gone. Deleting one here also takes it away from its parent, so it isn't
// deleted twice.
TnFrmPowerParam::~TnFrmPowerParam()
{
    for (const auto &[grade, grid] : grids)
        delete grid; // an open cell still speaks to this form while it closes
}

// Puts the widget right below the parameters; a message list that is there already moves down to
// third place. The third size has no effect while there are only two widgets.
void TnFrmPowerParam::InserirResultado(QWidget *resultado)
{
    divisao->insertWidget(1, resultado);
    divisao->setStretchFactor(1, 1);
    divisao->setSizes({std::min(parametros->sizeHint().height(), MaiorAltura), 2000, 1000});
}

// Null for a process without pages; the other methods use that to tell the two kinds of form
// apart.
TnDMPowerParamTab *TnFrmPowerParam::Paginas() const { return dynamic_cast<TnDMPowerParamTab *>(&Processo()); }

// Takes over what is being typed: the fixed parameters, then the others, then the open cell. It
// stops at the first refusal and returns false, and the callers then leave undone what they were
// about to do.
bool TnFrmPowerParam::ConfirmarDigitacao()
{
    // They come first: another date throws the rows away, and the open cell with them.
    if (!std::ranges::all_of(fixos, &TnPainelCampos::Confirmar))
        return false;
    // The refused control may be on a page behind another one, so its page is brought forward
    // before the refusal is shown.
    if (!parametros->Confirmar()) {
        if (!parametros->isVisible()) {
            MostrarPaginas(*parametros);
            parametros->MostrarRecusado();
        }
        return false;
    }
    // isHidden is true only for a cell that was hidden itself, so one on a page in the background
    // is confirmed too. The pointer is tested again afterwards, since confirming can run code that
    // closes the cell.
    if (celula && !celula->isHidden() && !celula->ConfirmarESair()) {
        if (celula) {
            MostrarPaginas(*celula);
            celula->setFocus();
        }
        return false;
    }
    FecharCelula();
    return true;
}

// Closes the open cell without confirming it, through the grid that holds it. The pointer is
// cleared before the editor closes, so that code called on the way finds no open cell.
void TnFrmPowerParam::FecharCelula()
{
    for (const auto &[grade, grid] : grids)
        if (celula && grid->isAncestorOf(celula))
            grid->FecharEditor(*std::exchange(celula, nullptr));
}

// Chooses how the form begins: it runs the process, shows rows that are there already, or puts the
// focus where typing starts.
void TnFrmPowerParam::Iniciar()
{
    // Once the form has its width, the result gets the room that the parameters don't need.
    QMetaObject::invokeMethod(
        this,
        [this] {
            // With heights of 400 and 300 and parameters that need 250, 150 are left over and the
            // heights become 250 and 450. Parameters that need more than they have give nothing,
            // and a hidden result, whose height is 0, gets nothing.
            QList<int> alturas = divisao->sizes();
            if (alturas.size() < 2 || alturas[1] == 0)
                return;
            const int sobra = std::max(alturas[0] - parametros->AlturaPara(parametros->viewport()->width()), 0);
            alturas[0] -= sobra;
            alturas[1] += sobra;
            divisao->setSizes(alturas);
        },
        Qt::QueuedConnection);
    if (Processo().ExecutaAoAbrir())
        return RodarPorSi();
    // Other code may have run it before the form appeared.
    const auto temLinhas = [](const TnGrade *grade) { return grade && grade->DataSet && !grade->DataSet->IsEmpty(); };
    if (std::ranges::any_of(paginas, [&](const auto &pagina) { return pagina.first->Visible && temLinhas(pagina.first->Grade); }))
        return MostrarResultado();
    // Each fixed panel is tried until one takes the focus, then the other parameters; the first
    // grid gets it only in a form without tabs.
    if (std::ranges::none_of(fixos, &TnPainelCampos::FocarPrimeiro))
        if (!parametros->FocarPrimeiro() && !abas && !grids.empty())
            grids.front().second->setFocus();
}

// Rows and messages that belong to the former selection go away, and a process that runs by itself
// runs again. While it is working nothing is touched.
void TnFrmPowerParam::SelecaoMudou()
{
    if (Processo().Executando())
        return;
    // Must come before the rows are emptied, as the cell belongs to one of them.
    FecharCelula();
    const auto esvaziar = [](TnClientDataSet *dados) {
        // A registry reads its rows again by itself.
        const bool deCadastro = std::ranges::any_of(DMsAbertos(), [&](TnDM *modulo) {
            // A registry is recognised by the address of its data set among the open modules.
            const auto *cadastro = dynamic_cast<TnDMClientDataSet *>(modulo);
            return cadastro && &cadastro->nClientDataSet == dados;
        });
        if (deCadastro || !dados || !dados->Active())
            return;
        const TnSemControles semControles(*dados);
        // A row being edited is given up first, so that emptying finds none half typed.
        dados->Cancel();
        dados->EmptyDataSet();
    };
    for (const auto &[grade, grid] : grids) {
        esvaziar(grade->DataSet);
        // The text names the parameters of the last run, which no longer describe what the empty
        // grid stands for.
        grid->TextoVazio.clear();
    }
    // A form that was made for its process has grids of its own.
    bool daEscolha = false;
    // Grids that this form didn't create are emptied only when at least one parameter is a key of
    // the selection; otherwise their rows don't depend on it.
    for (int i = 0; i < Processo().GetCount(); ++i)
        daEscolha = daEscolha || Selecao().Tem(Processo().GetParams(i).Alias());
    for (QTableView *tabela : findChildren<QTableView *>())
        if (auto *grid = dynamic_cast<TnDBGrid *>(tabela); grid && daEscolha)
            esvaziar(grid->DataSet());
    Processo().Mensagens.Clear();
    // Without this, leaving the form could ask about changes to rows that are gone.
    if (Paginas())
        Paginas()->SetTemAlteracao(false);
    if (abas && abas->isTabVisible(0))
        abas->setCurrentIndex(0);
    // Behind another window it waits: its messages would be taken for what that one says.
    if (Processo().ExecutaAoAbrir() && !(rodarAoMostrar = !isVisible()))
        RodarPorSi();
}

// Uses the button's action, so a run that starts by itself takes the same way through Rodar as a
// click. Without ActionExecutar nothing happens.
void TnFrmPowerParam::RodarPorSi()
{
    if (TnAcaoForm *executar = Formulario().FindAction("ActionExecutar"))
        Executar([&] { executar->Execute(); });
}

void TnFrmPowerParam::showEvent(QShowEvent *evento)
{
    TnFrmVisual::showEvent(evento);
    // The mark is cleared as it is read, so one change of the selection causes one run. The run is
    // queued, to start after the show event has been dealt with.
    if (std::exchange(rodarAoMostrar, false))
        QMetaObject::invokeMethod(this, [this] { RodarPorSi(); }, Qt::QueuedConnection);
}

// Goes to the control or the column of a field. The parameters' page is brought forward only when
// the field has its control there; a grid is found by the data set to which the field belongs.
void TnFrmPowerParam::Focar(TField &campo)
{
    if (abas && parametros->PegarFraControl(campo))
        abas->setCurrentIndex(0);
    for (TnPainelCampos *painel : fixos)
        painel->Focar(campo);
    parametros->Focar(campo);
    for (const auto &[grade, grid] : grids)
        if (&campo.DataSet() == grade->DataSet) {
            grid->setFocus();
            grid->SetSelectedField(campo);
        }
}

// Carries out a run: refreshes the form, explains empty grids, then shows the result. After a
// failure only the refresh is done, and the exception goes on to the caller.
void TnFrmPowerParam::Rodar(const std::function<void()> &acao)
{
    const auto mostrar = [this] {
        Atualizar();
        if (mensagens)
            mensagens->ExpandirTudo();
    };
    // Remembers the required parameters that were filled in before the run; one that is empty
    // afterwards tells that the process wants the next entry.
    std::vector<const TField *> exigidos;
    for (int i = 0; i < Processo().GetCount(); ++i)
        if (const TField &campo = Processo().GetParams(i).Campo; campo.Required && !campo.IsNull() && parametros->PegarFraControl(campo))
            exigidos.push_back(&campo);
    try {
        acao();
    } catch (...) {
        // The messages written before the failure must be seen too, so the refresh comes before
        // the exception goes on.
        mostrar();
        throw;
    }
    mostrar();
    // An empty grid says what it was looked for: a typing error in a parameter is seen at once.
    const QString pedido = DescreverParametros(Processo()).join('\n');
    // A grid that accepts new rows says how to add one, a grid with rows needs no text, and the
    // others say that nothing was found and for which parameters.
    for (const auto &[grade, grid] : grids)
        grid->TextoVazio = grade->Incluir                  ? "Nenhuma linha. Ctrl+N inclui uma nova."
            : grade->DataSet && !grade->DataSet->IsEmpty() ? QString()
                                                           : "Nada foi encontrado." + TemDados("\n\n", pedido);
    MostrarResultado();
    // It has emptied what must be filled in: the next one is typed as the first was.
    if (std::ranges::any_of(exigidos, &TField::IsNull))
        parametros->FocarPrimeiro();
}

/// All that it could show is rows, and there are none.
bool TnFrmPowerParam::SemLinhas() const
{
    // False for a form without grids, and also when a grid has no data set or accepts new rows:
    // such a form may have something else to show.
    return !grids.empty() && std::ranges::all_of(grids, [](const auto &par) {
        return par.first->DataSet && par.first->DataSet->IsEmpty() && !par.first->Incluir;
    });
}

/// What a run has brought comes to the front. When it brought only a message, it is the parameters that one goes on with.
void TnFrmPowerParam::MostrarResultado()
{
    if (abas && abas->currentIndex() == 0 && !Processo().Mensagens.IsEmpty() && SemLinhas())
        return;
    // Only from the parameters' page does the form move on, to the first visible page; a person
    // who is on another page stays there.
    if (abas && abas->currentIndex() == 0)
        for (const auto &[aba, pagina] : paginas)
            if (aba->Visible) {
                abas->setCurrentWidget(pagina);
                if (auto *embutido = dynamic_cast<TnFrmVisual *>(pagina))
                    embutido->Iniciar();
                break;
            }
    // isVisibleTo leaves out grids on pages behind, yet works before the form itself is on the
    // screen. The first grid with Foco wins.
    for (const auto &[grade, grid] : grids)
        if (grade->Foco && grid->isVisibleTo(this)) {
            grid->setFocus();
            if (!grade->ReadOnly && grade->DataSet)
                IrParaPrimeiraEditavel(*grid);
            break;
        }
}

// Asks in turn the process, the embedded forms, the module's own OnCloseQuery and finally the
// person. The first refusal keeps the form open.
bool TnFrmPowerParam::PodeFechar()
{
    if (Processo().Executando())
        return false;
    for (const auto &[aba, pagina] : paginas)
        if (auto *embutido = dynamic_cast<TnFrmVisual *>(pagina); embutido && !embutido->PodeFechar())
            return false;
    if (Formulario().OnCloseQuery) {
        bool aceito = false;
        if (ConfirmarDigitacao())
            Executar([&] {
                Formulario().OnCloseQuery();
                // Reached only when OnCloseQuery returns normally; an exception or a refused entry
                // leaves the answer at no.
                aceito = true;
            });
        if (!aceito)
            return false;
    }
    const QString pergunta = PerguntaAoSair();
    if (pergunta.isEmpty())
        return true;
    const TnAoSair resposta = PerguntarAoSair(pergunta);
    if (resposta == TnAoSair::Gravar)
        Executar([this] { Gravar(); });
    // After storing, the question is asked again: if something is still unsaved, because storing
    // failed or was refused, the form stays. Discarding closes it, and any other answer keeps it
    // open.
    return resposta == TnAoSair::Gravar ? PerguntaAoSair().isEmpty() : resposta == TnAoSair::Descartar;
}

/// What stands in an open cell isn't in its row yet.
QString TnFrmPowerParam::PerguntaAoSair() const
{
    const TnDMPowerParamTab *paginado = Paginas();
    const QString pergunta = paginado ? paginado->PerguntaAoSair() : QString();
    // When the module has nothing to ask but a cell is being typed in, the question of
    // TnDMPowerParamTab itself is used, past any override.
    return pergunta.isEmpty() && paginado && celula && celula->Digitando() ? paginado->TnDMPowerParamTab::PerguntaAoSair() : pergunta;
}

// ---- pages, messages, buttons

void TnFrmPowerParam::CriarBotoesDePaginas()
{
    gravar = CriarAcao("Gravar", "Gravar as alterações", "Ctrl+S; F4", [this] { Gravar(); });
    gravar->setIcon(IconeAcao("gravar"));
    // Esc is only named in the hint and isn't set as a shortcut; keyPressEvent decides when it
    // means this button.
    cancelar = CriarAcao("Cancelar", "Desistir das alterações (Esc)", {}, [this] {
        if (!Paginas()->PerguntaAoSair().isEmpty() && !ConfirmaSemVolta("Deseja descartar as alterações?"))
            return;
        // What was typed is given up before the cell closes and the process cancels its changes.
        if (celula)
            celula->Desistir();
        FecharCelula();
        Paginas()->CancelarPeloUsuario();
    });
    cancelar->setIcon(IconeAcao("cancelar"));
}

void TnFrmPowerParam::Gravar()
{
    if (ConfirmarDigitacao())
        DizerNovas([this] { Paginas()->GravarPeloUsuario(); });
}

/// The list of messages is on the page of the parameters: nobody must take a failure for a success.
void TnFrmPowerParam::DizerNovas(const std::function<void()> &acao)
{
    const TnListaMensagem &ditas = Processo().Mensagens;
    // The text alone wouldn't do: a run may clear the list and write the same words again.
    // Limpezas is compared along with it.
    const auto estado = [&] { return std::pair(*ditas.Limpezas().lock(), ditas.Texto()); };
    const auto antes = estado();
    acao();
    // The dialog appears only for a list that exists but is out of sight; a visible one speaks for
    // itself.
    if (!ditas.IsEmpty() && estado() != antes && mensagens && !mensagens->isVisible())
        nMessageDlg(ditas.Texto().trimmed(), ditas.TemErro() ? mtError : mtInformation);
}

/// As in a registry, Esc gives up what waits to be stored before it closes anything.
void TnFrmPowerParam::keyPressEvent(QKeyEvent *evento)
{
    // Esc without other keys cancels only while the button is visible and there is something to
    // lose; otherwise it takes its usual way.
    if (evento->key() == Qt::Key_Escape && !evento->modifiers() && cancelar && cancelar->isVisible()
        && !Paginas()->PerguntaAoSair().isEmpty())
        cancelar->trigger();
    else
        TnFrmVisual::keyPressEvent(evento);
}

// Brings controls, buttons, pages and messages in line with the process. It runs after each run
// and whenever the process reports a change, so each part is created once and afterwards only
// shown, hidden or renamed.
void TnFrmPowerParam::Atualizar()
{
    parametros->Refazer();
    if (const TnDMPowerParamTab *paginado = Paginas()) {
        gravar->setVisible(paginado->ActionGravar);
        cancelar->setVisible(paginado->ActionCancelar);
        for (QAction *acao : {gravar, cancelar})
            acao->setEnabled(paginado->TemAlteracao());
        CriarPaginas();
    }
    const bool comMensagens = Processo().MsgExibir || Processo().MsgTreeExibir;
    // The list is made when it is first wanted and goes below everything else. With only the
    // parameters above it they keep their full height; with a result between them they are limited
    // to MaiorAltura.
    if (comMensagens && !mensagens) {
        mensagens = new TnFraListaMensagem(Processo().Mensagens, divisao);
        divisao->addWidget(mensagens);
        divisao->setStretchFactor(divisao->indexOf(mensagens), 1);
        if (divisao->count() == 2)
            divisao->setSizes({parametros->sizeHint().height(), 2000});
        else
            divisao->setSizes({std::min(parametros->sizeHint().height(), MaiorAltura), 2000, 1000});
    }
    if (mensagens)
        mensagens->setVisible(comMensagens);
    if (abas) {
        // The first page stays as long as it has parameters or messages to show.
        MostrarAba(*abas, 0, comMensagens || !Processo().PegarOcultarParametros());
        DarLetras();
    }
}

/// Each page has a letter that no menu has, nor a tab of a registry in a page: the keys lead back to the parameters too.
void TnFrmPowerParam::DarLetras()
{
    // Collects the letters already taken. A tab "C&onta" inside a page gives "onta", then "o", and
    // adds "O".
    QString letras = LetrasDosMenus();
    for (const auto &[aba, pagina] : paginas)
        for (const QTabBar *dentro : pagina->findChildren<QTabBar *>())
            for (int i = 0; i < dentro->count(); ++i)
                letras += dentro->tabText(i).section(u'&', 1, 1).left(1).toUpper();
    // A caption that already contains "( &" is passed on as it is; otherwise the plain name is
    // used again, so letters don't pile up with each refresh.
    abas->setTabText(0, ComLetra(abas->tabText(0).contains("( &") ? abas->tabText(0) : "Parâmetros", letras));
    for (const auto &[aba, pagina] : paginas)
        if (aba->Visible)
            abas->setTabText(abas->indexOf(pagina), ComTecla(aba->Caption.trimmed(), letras));
}

// Handles only the letter keys of the tab bar. The event goes straight to the tab bar, which
// doesn't come back through this filter, and true keeps Qt from delivering it a second time.
bool TnFrmPowerParam::eventFilter(QObject *objeto, QEvent *evento)
{
    if (!abas || objeto != abas->tabBar() || evento->type() != QEvent::Shortcut)
        return TnFrmVisual::eventFilter(objeto, evento);
    objeto->event(evento); // shows the page
    EntrarNaPagina();
    return true;
}

// Puts the focus inside the page in front, after a click or a letter key. A cell still open there
// comes first, then the parameters, an embedded form, or the page itself.
void TnFrmPowerParam::EntrarNaPagina()
{
    QWidget *pagina = abas->currentWidget();
    if (celula && celula->isVisible()) // what was refused there is typed anew
        celula->setFocus();
    else if (pagina == divisao)
        parametros->FocarPrimeiro();
    else if (auto *embutido = dynamic_cast<TnFrmVisual *>(pagina))
        embutido->Iniciar();
    else if (pagina)
        pagina->setFocus();
}

// Creates the page of each tab once and finds it again by the tab's address, so the tabs must stay
// where they are while the form lives. Later calls only show or hide it.
void TnFrmPowerParam::CriarPaginas()
{
    for (const auto &aba : Paginas()->Abas()) {
        auto pronta = std::ranges::find(paginas, aba.get(), &std::pair<const TnAba *, QWidget *>::first);
        if (pronta == paginas.end()) {
            QWidget *pagina = nullptr;
            if (aba->Modulo) {
                Executar([&] { pagina = CriarFrm(*aba->Modulo).release(); });
            } else if (aba->Navegador) {
                Executar([&] {
                    pagina = CriarVisaoNavegador(*aba->Navegador);
                    // Web pages keep every key to themselves: without a mouse nobody would get out.
                    auto *sair = new QShortcut(Qt::Key_Escape, pagina, nullptr, nullptr, Qt::WidgetWithChildrenShortcut);
                    // Queued, because closing at once could destroy the page while its shortcut is
                    // still being handled.
                    connect(sair, &QShortcut::activated, this, [this] { Formulario().Fechar(); }, Qt::QueuedConnection);
                });
            } else if (aba->Grade) {
                Paginas()->ConfigurarDBGrid();
                pagina = CriarGrid(*aba->Grade);
            }
            // A page that couldn't be made becomes an empty one. It is remembered like the others,
            // so the failure isn't repeated with each refresh.
            if (!pagina)
                pagina = new QWidget;
            abas->addTab(pagina, {});
            pronta = paginas.insert(paginas.end(), {aba.get(), pagina});
        }
        MostrarAba(*abas, abas->indexOf(pronta->second), aba->Visible);
    }
}

// ---- grids

TnDBGrid *TnFrmPowerParam::Grid(const TnGrade &grade) const
{
    // Null for a grid that this form hasn't created.
    const auto achado = std::ranges::find(grids, &grade, &std::pair<const TnGrade *, TnDBGrid *>::first);
    return achado == grids.end() ? nullptr : achado->second;
}

// Creates the view for a grid description and ties its events to this form. The handlers keep a
// reference to the description, which must outlive the view; settings such as Ordenar,
// MultiSelecao and ReadOnly are read here once, so later changes to them don't alter the view's
// setup.
TnDBGrid *TnFrmPowerParam::CriarGrid(TnGrade &grade)
{
    auto *grid = new TnDBGrid;
    grids.emplace_back(&grade, grid);
    grid->PodeOrdenar = grade.Ordenar;
    grid->SetMultiSelecao(grade.MultiSelecao);
    grid->OnDrawColumnCell = grade.OnDrawColumnCell;
    grid->OnColExit = grade.OnColExit;
    // Throws again the exception being handled, so that Executar deals with it; this works only
    // while the grid calls it from inside a catch block.
    grid->AoFalhar = [this](const std::exception &) { Executar([] { throw; }); };
    if (grade.OnDblClick)
        grid->AoEscolher = [this, &grade] { Executar(grade.OnDblClick); };
    if (!grade.ReadOnly) {
        grid->UmClique = true;
        grid->Editores.PodeAlterar = [this](const TField &campo) { return Processo().PodeAlterarEnabled(campo); };
        grid->Editores.Criar = [this, &grade](TField &campo, QWidget *lugar) {
            auto *controle = new TnFraControle(Processo(), campo, lugar, true);
            // The latest editor becomes the open cell that ConfirmarDigitacao, FecharCelula and
            // the key handling work with.
            celula = controle;
            controle->AoAbrir = [&grade, &campo] {
                if (grade.OnEditButtonClick)
                    grade.OnEditButtonClick(campo);
            };
            return controle;
        };
        grid->Editores.Gravar = [](TField &, QWidget &controle) {
            if (!static_cast<TnFraControle &>(controle).Confirmar())
                throw EAbort(); // the control has said why
        };
        grid->Editores.Desistir = [](QWidget &controle) { return static_cast<TnFraControle &>(controle).DesistirDoDigitado(); };
        grid->AoPassarDoFim = [this, &grade, grid] { Incluir(grade, *grid); };
    }
    if (auto *comandos = dynamic_cast<IComandosDoGrid *>(&Processo())) {
        for (const TnItemPopup &item : comandos->PopupMenu())
            grid->PopupMenu.push_back({item.Caption, item.Tecla, [this, item] {
                                           // A command from the menu may read the row, so what is
                                           // typed must be in it first.
                                           if (ConfirmarDigitacao())
                                               item.Executar();
                                       }});
    }
    // Keys typed in an open cell come here, those typed in the grid itself go to Tecla; both ask
    // the commands of the process first.
    grid->Editores.Tecla = [this, grid](QKeyEvent &tecla) { return Comandar(*grid, tecla) || EspacoDaLinha(*grid, tecla); };
    grid->OnKeyDown = [this, &grade, grid](QKeyEvent &tecla) { return Tecla(grade, *grid, tecla); };
    grid->SetAutoSizeField(grade.AutoSizeField);
    grid->SetDataSet(grade.DataSet, Processo().ClassName() + grade.Nome);
    return grid;
}

static QString NomeDaTecla(const QKeyEvent &tecla)
{
    // Gives both Enter keys the same word: Ctrl+Return becomes "Ctrl+Enter". A key of the numeric
    // pad keeps its "Num+" prefix, which Comandar removes.
    return QKeySequence(tecla.keyCombination()).toString(QKeySequence::PortableText).replace("Return", "Enter");
}

// Offers a key to the process, when it has commands for its grid, along with the column and ways
// to confirm, give up or search. True means that the key goes no further.
bool TnFrmPowerParam::Comandar(TnDBGrid &grid, const QKeyEvent &tecla)
{
    auto *comandos = dynamic_cast<IComandosDoGrid *>(&Processo());
    if (!comandos)
        return false;
    // The search holds a reference to the grid, so this request is meant for the duration of the
    // call alone.
    const TnTeclaGrid pedido{
        .Nome = NomeDaTecla(tecla).remove("Num+"),
        .Coluna = grid.SelectedField(),
        .CelulaVazia = celula && celula->isVisible() && celula->GetAsString().isEmpty(),
        .Confirmar = [this] { return ConfirmarDigitacao(); },
        .Desistir =
            [this] {
                if (celula)
                    celula->Desistir();
                FecharCelula();
            },
        .Pesquisar = [&] { Pesquisar(grid, false); },
    };
    bool feito = true; // also when it is refused
    Executar([&] { feito = tecla.type() == QEvent::KeyPress ? comandos->nDBGridKeyDown(pedido) : comandos->nDBGridKeyUp(pedido); });
    return feito;
}

/// Enter opens one cell after the other. A blank, with which no amount begins, does there what it does in a closed one: it marks the row.
bool TnFrmPowerParam::EspacoDaLinha(TnDBGrid &grid, QKeyEvent &tecla)
{
    // Holds for a plain blank in a cell not yet typed in, whose field type comes before ftString
    // and has no list of named values; elsewhere a blank can be part of the entry.
    if (tecla.type() != QEvent::KeyPress || tecla.key() != Qt::Key_Space || tecla.modifiers() || !celula || celula->Digitando()
        || celula->Campo().DataType >= ftString || !celula->Campo().Definicao.NomesValores.empty())
        return false;
    FecharCelula();
    // With the cell closed, the grid gets the key as if it had been pressed there.
    QApplication::sendEvent(&grid, &tecla);
    return true;
}

// Asks the commands of the process first, then the grid's own OnKeyDown, and only then applies the
// common keys. False lets the key go on to the grid.
bool TnFrmPowerParam::Tecla(TnGrade &grade, TnDBGrid &grid, QKeyEvent &tecla)
{
    if (Comandar(grid, tecla))
        return true;
    const QString nome = NomeDaTecla(tecla);
    bool feito = false;
    if (grade.OnKeyDown)
        Executar([&] { feito = grade.OnKeyDown(nome); });
    if (feito)
        return true;
    TnClientDataSet *dados = grade.DataSet;
    // A letter counts with or without Shift, and so does a digit of the numeric pad; Ctrl+A
    // doesn't.
    const bool texto =
        !tecla.text().isEmpty() && tecla.text()[0].isPrint() && !(tecla.modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier));
    // In an empty grid a letter or Enter starts the first row, provided none has been begun.
    const bool primeira = (texto || nome == "Enter") && dados->IsEmpty() && !dados->Editando();
    if (!grade.ReadOnly && grade.Incluir && (primeira || nome == "Ctrl+N")) {
        Executar([&] { Incluir(grade, grid); });
        return !texto; // the letter goes on into the new row
    }
    // Only while a row is being edited; otherwise Esc goes on and can cancel or close in the form.
    if (nome == "Esc" && !grade.ReadOnly && dados->Editando()) {
        Executar([&] { dados->Cancel(); });
        return true;
    }
    if (nome == "Ctrl+Del" && !grade.ReadOnly) {
        Executar([&] { Excluir(grade); });
        return true;
    }
    // F3 repeats the last search, while Ctrl+F and Ctrl+F3 ask for the text anew.
    const bool outra = nome == "F3";
    if (!grade.Pesquisa || !grade.DataSet || (!outra && nome != "Ctrl+F3" && nome != "Ctrl+F"))
        return false;
    Executar([&] { Pesquisar(grid, outra); });
    return true;
}

/// The row that is left is posted, also where no other one may follow.
void TnFrmPowerParam::Incluir(TnGrade &grade, TnDBGrid &grid)
{
    // A refused cell ends the whole step by exception, so neither the row is left nor a new one
    // begun.
    if (celula && !celula->ConfirmarESair())
        Abort();
    FecharCelula(); // it belongs to the row that is left
    TnClientDataSet &dados = *grade.DataSet;
    dados.CheckBrowseMode();
    if (!grade.Incluir)
        return;
    dados.Append();
    IrParaPrimeiraEditavel(grid);
}

// Selects the first field, in the order of the data set, that is visible and may be changed now;
// without one the selection stays as it is.
void TnFrmPowerParam::IrParaPrimeiraEditavel(TnDBGrid &grid) const
{
    const TnClientDataSet &dados = *grid.DataSet();
    for (int i = 0; i < dados.FieldCount(); ++i)
        if (const TField &campo = dados.Fields(i); campo.Visible && Processo().PodeAlterarEnabled(campo))
            return grid.SetSelectedField(campo);
}

void TnFrmPowerParam::Excluir(TnGrade &grade)
{
    if (!grade.DataSet || grade.DataSet->IsEmpty())
        return;
    // Only the first answer, number 0, deletes; closing the question in another way keeps the row.
    if (grade.ConfirmaExclusao && nMessageDlg("Deseja excluir este registro?", mtConfirmation, {"Sim", "Não"}, 1) != 0)
        return;
    grade.DataSet->Delete();
}

// Searches the selected column from the row after the current one, going round at the end. The
// text is kept for the next F3, which asks only when nothing has been searched yet.
void TnFrmPowerParam::Pesquisar(TnDBGrid &grid, bool outra)
{
    TnClientDataSet &dados = *grid.DataSet();
    const TField *coluna = grid.SelectedField();
    if (!coluna || dados.IsEmpty() || ((!outra || procurado.isEmpty()) && !nInputQuery("Pesquisar", coluna->Caption(), procurado)))
        return;
    // Rows not yet fetched would otherwise be missing from the count and from the search.
    dados.FetchAll();
    const int total = dados.RecordCount(), atual = dados.RecNo() - 1;
    for (int passo = 1; passo <= total; ++passo) {
        // RecNo counts from 1, positions from 0. In the fourth of 5 rows atual is 3, and the
        // positions tried are 4, 0, 1, 2 and 3: the current row comes last.
        const int posicao = (atual + passo) % total;
        bool achou = false;
        dados.NaPosicao(posicao, [&] { achou = ContemSemCaixa(coluna->Text().toUtf8(), procurado.toUtf8()); });
        if (achou) {
            // The current row changes only for a hit; without one the person stays where they
            // were.
            dados.SetRecNo(posicao + 1);
            return;
        }
    }
    nShowMessage(QString("\"%1\" não foi encontrado em \"%2\".").arg(procurado, coluna->Caption()));
}

// ---- wizards

TnFrmPowerParamWizard::TnFrmPowerParamWizard(TnDM &modulo, QWidget *pai)
    : TnFrmVisual(modulo, pai), roteiro(new QLabel(this)), lugar(new QWidget(this))
{
    // The cast isn't checked; the registration at the end makes this form only for modules of that
    // type.
    auto &assistente = static_cast<TnDMPowerParamWizard &>(modulo);
    setWindowTitle(assistente.GetTituloWizard());
    voltar = CriarAcao("Voltar", "Passo anterior", "Alt+Left", [&assistente, this] {
        // The step confirms what is typed before the wizard moves, and the form is rebuilt only
        // when it has really gone back.
        if (ConfirmarDigitacao() && assistente.Voltar())
            Mostrar();
    });
    voltar->setIcon(IconeAcao("anterior"));
    avancar = CriarAcao("Avançar", "Próximo passo", "Alt+Right", [&assistente, this] {
        if (ConfirmarDigitacao())
            assistente.Avancar() ? Mostrar() : Formulario().Fechar();
    });
    avancar->setIcon(IconeAcao("proximo"));
    (new QVBoxLayout(lugar))->setContentsMargins(0, 0, 0, 0);
    roteiro->setTextFormat(Qt::RichText);
    Corpo()->addWidget(roteiro);
    Corpo()->addWidget(lugar, 1);
}

void TnFrmPowerParamWizard::Iniciar() { Mostrar(); }

/// A step isn't left while it works.
bool TnFrmPowerParamWizard::ConfirmarDigitacao()
{
    // Before the first step is shown there is nothing to confirm.
    return !passo || (!static_cast<TnDMPowerParam &>(passo->Modulo()).Executando() && passo->ConfirmarDigitacao());
}

// Rebuilds the form for the current step, with its buttons, title and the line that lists the
// steps. A wizard without steps is left as it is.
void TnFrmPowerParamWizard::Mostrar()
{
    const auto &assistente = static_cast<const TnDMPowerParamWizard &>(Modulo());
    const auto &passos = assistente.Passos();
    if (passos.empty())
        return;
    // The former step's form is gone before the next one is made, so the two never exist side by
    // side.
    passo.reset();
    passo = CriarFrm(*assistente.Passo().Processo);
    lugar->layout()->addWidget(passo.get());
    // First and last step are told by address, as Passo gives back the element of the list itself.
    voltar->setEnabled(&assistente.Passo() != &passos.front());
    avancar->setText(&assistente.Passo() == &passos.back() ? "Concluir" : "Avançar");
    setWindowTitle(TemDados({}, assistente.GetTituloWizard(), " - ") + assistente.Passo().Caption);
    QStringList nomes;
    for (const auto &outro : passos)
        nomes
            << QString(&outro == &assistente.Passo() ? "<b>%1. %2</b>" : "%1. %2").arg(nomes.size() + 1).arg(outro.Caption.toHtmlEscaped());
    roteiro->setText(nomes.join(" &nbsp;›&nbsp; "));
    passo->show(); // it takes the focus only while it is in sight
    passo->Iniciar();
}

namespace {

// Runs while the program's static objects are set up, so the forms are known before one is asked
// for. The variable serves only to make that happen.
[[maybe_unused]] const bool registrado = [] {
    RegistrarFrm(ntfParametros, [](TnDM &modulo) -> std::unique_ptr<TnFrmVisual> {
        // The wizard is tested first, as any other module of this kind gets the common form.
        if (dynamic_cast<TnDMPowerParamWizard *>(&modulo))
            return std::make_unique<TnFrmPowerParamWizard>(modulo);
        return std::make_unique<TnFrmPowerParam>(modulo);
    });
    return true;
}();

}
