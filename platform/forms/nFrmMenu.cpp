#include "nFrmMenu.h"
#include "nDMConexao.h"
#include "nDMPowerParam.h"
#include "nDMSelecao.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nEstadoMenu.h"
#include "nExcecoes.h"
#include "nArvoreMenu.h"
#include "nFormSemSelecao.h"
#include "nFrmCadastro.h"
#include "nFrmDlg.h"
#include "nFrmVisual.h"
#include "nIconesAcao.h"
#include "nLeitorAvisos.h"
#include "nObservadorTabelas.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nTeclado.h"
#include "nUtil.h"
#include <QApplication>
#include <QCloseEvent>
#include <QFileInfo>
#include <QLabel>
#include <QMenu>
#include <QMenuBar>
#include <QPointer>
#include <QShortcut>
#include <QStatusBar>
#include <QTabBar>
#include <QTabWidget>
#include <QTimer>
#include <QToolBar>
#include <QToolButton>

namespace {

constexpr int SemOrdem = INT_MAX;
TnFrmMenuMirvane *principal = nullptr;
std::vector<bool> permitidas; ///< of the menu's actions, when the menus were made

/// Which of them the user may open.
std::vector<bool> Permitidas()
{
    std::vector<bool> pode;
    for (const auto &acao : MenuActions().Itens())
        pode.push_back(DireitoUsuario().Pode(*acao, ndLer));
    return pode;
}

/// A level of the menu: entries and further levels, ordered by their numbers.
struct TnNivel {
    QString Caption;
    int Ordem = SemOrdem;
    TnAction *Acao = nullptr;
    std::vector<TnNivel> Itens;
    std::map<std::pair<int, QString>, int> Pedidos; ///< how many entries want the level at this place, under this caption

    /// Levels with one caption are one, in the singular or the plural. Each stands where most of its entries put it.
    TnNivel &Abaixo(const QString &caption, int ordem)
    {
        const QString nome = NomeDeNivel(caption);
        auto achado = std::ranges::find_if(Itens, [&](const TnNivel &item) { return !item.Acao && NomeDeNivel(item.Caption) == nome; });
        if (achado == Itens.end())
            achado = Itens.insert(achado, TnNivel{caption, ordem, nullptr, {}, {}});
        ++achado->Pedidos[{ordem, caption}];
        const auto maioria = std::ranges::max_element(achado->Pedidos, {}, [](const auto &pedido) { return pedido.second; });
        std::tie(achado->Ordem, achado->Caption) = maioria->first;
        return *achado;
    }
    void Incluir(TnAction &acao)
    {
        const QStringList caminho = acao.Caminho();
        const QStringList categorias = acao.Category.split(u'\\', Qt::SkipEmptyParts);
        TnNivel *nivel = this;
        for (qsizetype i = 0; i < categorias.size(); ++i) {
            bool numerado = false;
            const int ordem = categorias[i].trimmed().section(u' ', 0, 0).toInt(&numerado);
            nivel = &nivel->Abaixo(caminho[i], numerado ? ordem : SemOrdem);
        }
        nivel->Itens.push_back({acao.Caption, acao.MenuIndex ? acao.MenuIndex : SemOrdem, &acao, {}, {}});
    }
    /// An entry that reads like a level beside it goes into that: nobody would know which of the two to open.
    void Separar()
    {
        for (size_t i = 0; i < Itens.size(); ++i) {
            const auto nivel = std::ranges::find_if(
                Itens, [&](const TnNivel &item) { return !item.Acao && NomeDeNivel(item.Caption) == NomeDeNivel(Itens[i].Caption); });
            if (!Itens[i].Acao || nivel == Itens.end())
                continue;
            nivel->Itens.push_back({Itens[i].Caption, INT_MIN, Itens[i].Acao, {}, {}});
            Itens.erase(Itens.begin() + ptrdiff_t(i--));
        }
        for (TnNivel &item : Itens)
            item.Separar();
    }
    void Ordenar()
    {
        std::ranges::stable_sort(Itens, [](const TnNivel &a, const TnNivel &b) {
            return a.Ordem != b.Ordem ? a.Ordem < b.Ordem : QString::localeAwareCompare(a.Caption, b.Caption) < 0;
        });
        for (TnNivel &item : Itens)
            item.Ordenar();
    }
};

int Tecla(const QString &atalho)
{
    const QKeySequence teclas(atalho, QKeySequence::PortableText);
    return teclas.isEmpty() ? 0 : teclas[0].toCombined();
}

/// Hides and disables as the rules say, and answers whether anything is left in sight.
bool AplicarEstado(const QList<QAction *> &itens, const QStringList &nivel = {})
{
    bool algum = false;
    for (QAction *item : itens) {
        if (item->menu()) {
            const QStringList abaixo = nivel + QStringList{item->text().remove(u'&')};
            item->setVisible(AplicarEstado(item->menu()->actions(), abaixo) || EstadoMenu().SempreVisivel(abaixo));
        } else if (const auto *acao = static_cast<const TnAction *>(item->data().value<void *>())) {
            item->setVisible(EstadoMenu().Visible(*acao));
            item->setEnabled(EstadoMenu().Enabled(*acao));
            item->setCheckable(EstadoMenu().Checked(*acao).has_value());
            item->setChecked(EstadoMenu().Checked(*acao).value_or(false));
            if (const QString caption = EstadoMenu().Caption(*acao); !caption.isEmpty())
                item->setText(caption + item->text().section(u'\t', 1, 1, QString::SectionIncludeLeadingSep));
        }
        algum |= item->isVisible() && !item->isSeparator();
    }
    return algum;
}

/// "Índices" opens with its I, which is typed without its accent.
QString ComLetraDoMenu(const QString &caption, QString &letras)
{
    const QString inicial = caption.left(1).toUpper(), tecla = LimparAcentuacao(inicial);
    if (inicial == tecla || letras.contains(tecla))
        return ComLetra(caption, letras);
    letras += tecla;
    return u'&' + QString(caption).replace(u'&', "&&");
}

/// The letter that opens the entry, where it has an accent.
QChar Acentuada(const QAction &item)
{
    const QString letra = item.text().section(u'&', 1, 1).left(1).toUpper();
    return LimparAcentuacao(letra) == letra ? QChar() : letra[0];
}

class TnMenu final : public QMenu {
public:
    using QMenu::QMenu;

protected:
    void keyPressEvent(QKeyEvent *evento) override
    {
        for (const QAction *item : actions())
            if (const QChar letra = Acentuada(*item); !letra.isNull() && LimparAcentuacao(letra) == evento->text().toUpper()) {
                QKeyEvent comAcento(QEvent::KeyPress, letra.unicode(), evento->modifiers(), letra);
                return QMenu::keyPressEvent(&comAcento);
            }
        QMenu::keyPressEvent(evento);
    }
};

void Preencher(QMenu &menu, const TnNivel &nivel, const std::map<int, TnAction *> &atalhos)
{
    QString letras;
    for (const TnNivel &item : nivel.Itens) {
        const QString caption = ComLetraDoMenu(item.Caption, letras);
        if (!item.Acao) {
            auto *abaixo = new TnMenu(caption, &menu);
            menu.addMenu(abaixo);
            Preencher(*abaixo, item, atalhos);
            continue;
        }
        if (item.Acao->MenuSeparador && !menu.isEmpty())
            menu.addSeparator();
        QAction *acao = menu.addAction(caption);
        acao->setData(QVariant::fromValue<void *>(item.Acao));
        // The key is only written here: the menu window handles it after the forms had their turn.
        if (const auto tecla = atalhos.find(Tecla(item.Acao->ShortCut)); tecla != atalhos.end() && tecla->second == item.Acao)
            acao->setText(caption + u'\t' + QKeySequence(tecla->first).toString(QKeySequence::NativeText));
        QObject::connect(acao, &QAction::triggered, &menu, [acao, executar = item.Acao] {
            acao->setChecked(EstadoMenu().Checked(*executar).value_or(false)); // a click alone doesn't change the tick
            executar->Execute();
        });
    }
}

/// A class that several of the program's modules offer stands where the first of them puts it.
void CriarActionsDoPrograma(TnActionList &acoes, const TnAcaoHandler &handler)
{
    QHash<QString, bool> noMenu;
    for (const TnPerModulo modulo : ModulosAtivos()) {
        TnActionList doModulo;
        CriarActions(doModulo, handler, {modulo});
        const QHash<QString, bool> antes = noMenu;
        for (const auto &acao : doModulo.Itens())
            if (!antes.contains(acao->Name) || (acao->CriarMenu && !antes[acao->Name]))
                noMenu[acao->Name] |= acoes.Add(*acao).CriarMenu;
    }
}

/// Keeps the notices between users, where a plug-in brings it.
constexpr char Leitor[] = "TnVKDDPLerAviso";
ILeitorAvisos &LeitorAvisos() { return dynamic_cast<ILeitorAvisos &>(ExigirDM(Leitor)); }

/// What a module's window shows of the choice: what it asks for, and what its parameters are named after.
VariantList Escolhas(const TnDM &modulo)
{
    QStringList nomes = SepararNomes(modulo.PegarVerificaSelecao());
    if (const auto *processo = dynamic_cast<const TnpqPowerParam *>(&modulo))
        for (int i = 0; i < processo->GetCount(); ++i)
            nomes << processo->GetParams(i).Alias();
    VariantList valores;
    for (const QString &nome : nomes)
        valores.push_back(Selecao().Param(nome));
    return valores;
}

QString TextoDoBanco(const TnConfigBanco &config)
{
    return config.Servidor.isEmpty() ? QFileInfo(config.Banco).fileName() : config.Servidor + u':' + config.Banco;
}

}

TnFrmMenuMirvane *MainForm() { return principal; }

TnFrmMenuMirvane::TnFrmMenuMirvane()
{
    principal = this;
    setWindowTitle(QApplication::applicationDisplayName());
    resize(1200, 700);
    setContextMenuPolicy(Qt::NoContextMenu);
    barra = addToolBar("Atalhos");
    barra->setMovable(false);
    barra->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    abas = new QTabWidget;
    abas->setDocumentMode(true);
    abas->setMovable(true);
    abas->tabBar()->setFocusPolicy(Qt::NoFocus); // the keys of a form would not work there
    setCentralWidget(abas);
    for (QLabel *&painel : paineis) {
        statusBar()->addWidget(painel = new QLabel);
        painel->setTextFormat(Qt::PlainText); // a company may be called anything
    }
    statusBar()->setSizeGripEnabled(false);
    auto *dica = new QLabel("F1 mostra as teclas");
    dica->setForegroundRole(QPalette::PlaceholderText);
    statusBar()->addPermanentWidget(dica);
    dica->hide();
    connect(abas, &QTabWidget::currentChanged, dica, [this, dica](int aba) {
        dica->setVisible(aba >= 0);
        // Where the field that had the keys can't take them any more, Qt leaves them in the tab that has gone.
        const QWidget *foco = focusWidget();
        if (QWidget *form = abas->currentWidget(); form && abas->isAncestorOf(foco) && !form->isAncestorOf(foco))
            form->setFocus();
    });

    actTnDMSelecao.Name = "actTnDMSelecao";
    actTnDMSelecao.Caption = "Selecionar Empresa";
    actTnDMSelecao.Category = "15 Utilitários";
    actTnDMSelecao.ShortCut = "F7";
    actTnDMSelecao.ControlaDireito = false;
    actTnDMSelecao.OnExecute = [this](TnAction &acao) { Selecionar(acao.VerificaSelecao); };

    adiado.setSingleShot(true);
    for (const QTimer *relogio : {&nTimer, &adiado})
        connect(relogio, &QTimer::timeout, this, [this] {
            if (!OnAvisar || !PodeAvisarAgenda)
                return;
            // Nobody is reminded in the middle of a question, of a process or of what he is typing, but as soon as he looks up.
            if (QApplication::activeModalWidget() || QApplication::activePopupWidget() || SemNinguem() < Sossego)
                return adiado.start(1000);
            const QPointer<QWidget> antes = abas->currentWidget();
            Executar(OnAvisar);
            if (antes)
                abas->setCurrentWidget(antes); // one goes on in the record that was open
            adiado.stop();                     // what fell due meanwhile has been seen
        });
    SetMostrador([this](TnDM &modulo) { Mostrar(modulo); });
    Selecao().ShowSelecionar = [this](const QStringList &chaves) {
        std::map<const QWidget *, VariantList> antes;
        for (int i = 0; i < abas->count(); ++i)
            antes[abas->widget(i)] = Escolhas(static_cast<TnFrmVisual *>(abas->widget(i))->Modulo());
        const bool escolhido = DMSelecao().ShowSelecionar(chaves);
        if (escolhido)
            ConfigurarVisualMenu();
        // A first choice leaves nothing on the screen that belongs to another one.
        const auto vale = [](const Variant &antiga, const Variant &nova) { return antiga.IsNull() || antiga == nova; };
        for (int i = 0; i < abas->count(); ++i)
            if (auto *form = static_cast<TnFrmVisual *>(abas->widget(i)); !std::ranges::equal(antes[form], Escolhas(form->Modulo()), vale))
                form->SelecaoMudou();
        return escolhido;
    };
    TnEstadoMenu::AoMudar = [this] { AplicarEstado(menuBar()->actions()); };
    Selecao().ConfigurarVisual = [this] { ConfigurarVisualMenu(); };
}

TnFrmMenuMirvane::~TnFrmMenuMirvane()
{
    while (abas->count() > 0)
        Encerrar(static_cast<TnFrmVisual &>(*abas->widget(0)));
    DestruirDM(FindGlobalDataModule(Leitor)); // it goes on looking for notices, and would tell them to this window
    Selecao().ShowSelecionar = nullptr;
    Selecao().ConfigurarVisual = nullptr;
    TnEstadoMenu::AoMudar = nullptr;
    SetMostrador(nullptr);
    MenuActions().Clear();
    permitidas.clear();
    principal = nullptr;
}

// ---- steps that programs extend

void TnFrmMenuMirvane::FormCreate()
{
    CriarBtnToolBar();
    ConfigurarVisualMenu();
}

void TnFrmMenuMirvane::FormActivate()
{
    if (classesNoMenu != nClassList().size() || menuBar()->actions().isEmpty())
        CriarMenus();
    if (!selecaoLembrada) {
        selecaoLembrada = true;
        DMSelecao().Lembrar();
        ValidarUltSelecao();
        ConfigurarVisualMenu();
    }
    LigarLeitorAvisos();
}

void TnFrmMenuMirvane::CriarBtnToolBar()
{
    if (actTnDMSelecao.VerificaSelecao.isEmpty())
        return;
    QAction *selecionar = barra->addAction(actTnDMSelecao.Caption);
    selecionar->setToolTip(QString("%1 (%2)").arg(actTnDMSelecao.Caption, actTnDMSelecao.ShortCut));
    connect(selecionar, &QAction::triggered, this, [this] { actTnDMSelecao.Execute(); });
}

void TnFrmMenuMirvane::ConfigurarVisualMenu()
{
    SetTextoPainel(0, nDMConexao.NomeUsuario);
    SetTextoPainel(1, TextoDoBanco(nDMConexao.Config()));
    PegarNomeEmpresa();
}

void TnFrmMenuMirvane::AbrirPacote(const QString &nome) { ::AbrirPacote(nome); }

void TnFrmMenuMirvane::AbrirPacotes(const QStringList &nomes)
{
    try {
        for (const QString &nome : nomes)
            AbrirPacote(nome);
        falhaMostrada.clear();
    } catch (const std::exception &erro) {
        // Closing the message activates this window again: a failure that was told isn't told twice.
        if (std::exchange(falhaMostrada, MensagemDe(erro)) != MensagemDe(erro))
            nShowException(erro);
    }
}

void TnFrmMenuMirvane::LigarAvisos(std::function<void()> avisar, int intervalo)
{
    PodeAvisarAgenda = true;
    OnAvisar = std::move(avisar);
    if (intervalo > 0)
        nTimer.start(intervalo);
}

void TnFrmMenuMirvane::CriarToolButtonMain(const QString &classe, const QString &caption, bool separador, const QString &imagem)
{
    if (separador)
        botoes.push_back({classe, barra->addSeparator()});
    QAction *botao = barra->addAction(IconeAcao(imagem.toLower()), caption);
    connect(botao, &QAction::triggered, this, [this, classe] {
        if (TnAction *acao = MainAction("act" + classe))
            actShowForm(*acao);
        else
            Executar([&] { ShowForm(ExigirDM(classe)); });
    });
    botoes.push_back({classe, botao});
    MostrarBotoes();
}

void TnFrmMenuMirvane::MostrarBotoes()
{
    for (const auto &[classe, botao] : botoes)
        botao->setVisible(ProcurarClasse(classe) && UsuarioPode(*ProcurarClasse(classe), ndLer));
}

// ---- notices between users

void TnFrmMenuMirvane::LigarLeitorAvisos()
{
    const TnClasse *leitor = ProcurarClasse(Leitor);
    const bool pode = leitor && UsuarioPode(*leitor, ndLer);
    if (botaoAvisos)
        botaoAvisos->setVisible(pode);
    if (botaoAvisos || !pode)
        return;
    barra->addSeparator();
    botaoAvisos = barra->addAction("Avisos");
    connect(botaoAvisos, &QAction::triggered, this, [this] {
        Executar([this] {
            if (naoLidos > 0)
                LeitorAvisos().ListarNaoLidos(1);
            ShowForm(ExigirDM(Leitor));
        });
    });
    Executar([this] {
        LeitorAvisos().SetEventoAtualizarBotao([this](bool) { MostrarNaoLidos(); });
        MostrarNaoLidos();
    });
}

void TnFrmMenuMirvane::MostrarNaoLidos()
{
    const int antes = std::exchange(naoLidos, LeitorAvisos().NaoLidos());
    QFont letra = barra->font();
    letra.setBold(naoLidos > 0);
    botaoAvisos->setFont(letra);
    botaoAvisos->setText(naoLidos == 0 ? "Avisos" : naoLidos == 1 ? "1 aviso novo" : QString("%1 avisos novos").arg(naoLidos));
    barra->widgetForAction(botaoAvisos)->setFont(letra);
    if (naoLidos > antes)
        Interlocutor().ChamarAtencao();
}

void TnFrmMenuMirvane::SetTextoPainel(int painel, const QString &texto) { paineis[painel]->setText(texto); }

// ---- menu

void TnFrmMenuMirvane::CriarMenus()
{
    classesNoMenu = nClassList().size();
    TnActionList &acoes = MenuActions();
    menuBar()->clear();
    for (QMenu *antigo : menuBar()->findChildren<QMenu *>(QString(), Qt::FindDirectChildrenOnly))
        antigo->deleteLater(); // one of its entries may have led here
    acoes.Clear();
    acoes.Add(actTnDMSelecao).CriarMenu = !actTnDMSelecao.VerificaSelecao.isEmpty();
    CriarActionsDoPrograma(acoes, [this](TnAction &acao) { actShowForm(acao); });
    permitidas = Permitidas();
    for (TnDM *modulo : DMsAbertos())
        if (modulo->Action)
            modulo->Action = MainAction("act" + modulo->ClassName());

    atalhos.clear();
    TnNivel raiz;
    bool algumaClasse = false;
    for (const auto &acao : acoes.Itens()) {
        // Work areas have no page of their own: their screens stand in the menu, but for the helpers that no right guards.
        const bool daArea = acao->Category.startsWith("00 Áreas de Trabalho") && acao->ControlaDireito;
        if (!(acao->CriarMenu || daArea) || acao->Category.isEmpty() || !DireitoUsuario().Pode(*acao, ndLer))
            continue;
        raiz.Incluir(*acao);
        algumaClasse |= !acao->Classe.isEmpty();
        if (const int tecla = Tecla(acao->ShortCut))
            atalhos.try_emplace(tecla, acao.get());
    }
    if (!algumaClasse)
        raiz.Itens.clear(); // the choice of a company alone leads nowhere
    if (!algumaClasse && !DireitoUsuario().Administrador())
        statusBar()->showMessage(
            "Este usuário ainda não tem direitos neste programa: o administrador os dá, em cada programa, ao grupo de usuários dele.");
    else
        statusBar()->clearMessage();
    raiz.Separar();
    raiz.Ordenar();
    QString letras;
    for (const TnNivel &nivel : raiz.Itens) {
        auto *menu = new TnMenu(ComLetraDoMenu(nivel.Caption, letras), menuBar());
        QAction *item = menuBar()->addMenu(menu);
        Preencher(*menu, nivel, atalhos);
        if (const QChar letra = Acentuada(*item); !letra.isNull()) {
            auto *tecla = new QShortcut(QKeySequence(Qt::ALT | Qt::Key(LimparAcentuacao(letra)[0].unicode())), this);
            connect(tecla, &QShortcut::activated, item, [this, item] { menuBar()->setActiveAction(item); });
            connect(item, &QObject::destroyed, tecla, &QObject::deleteLater);
        }
    }
    AplicarEstado(menuBar()->actions());
    MostrarBotoes();
}

QAction *TnFrmMenuMirvane::ProcurarMenuItem(const QString &caption, QAction *abaixo) const
{
    for (QAction *acao : abaixo ? abaixo->menu()->actions() : menuBar()->actions())
        if (!acao->text().remove(u'&').section(u'\t', 0, 0).compare(caption, Qt::CaseInsensitive))
            return acao;
    return nullptr;
}

// ---- modules

void TnFrmMenuMirvane::Executar(const std::function<void()> &acao)
{
    try {
        acao();
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
}

void TnFrmMenuMirvane::actShowForm(TnAction &acao)
{
    Executar([&] {
        ConferirOpcoes(); // a right may have been given or taken since
        if (!DireitoUsuario().Pode(acao, ndLer))
            throw Exception(QString("Você não tem o direito de abrir \"%1\".").arg(acao.Caption));
        // Keys and buttons lead here past the menu, and the choice may switch the action off.
        const auto oferecida = [&] { return EstadoMenu().Enabled(acao) && EstadoMenu().Visible(acao); };
        if (!oferecida() || !Selecao().Exigir(acao.VerificaSelecao) || !oferecida())
            return;
        TnDM *modulo = CriarDM(acao.Classe, &acao);
        if (!modulo)
            throw Exception(QString("%1 não está disponível: falta o módulo \"%2\".").arg(acao.Caption, acao.Classe));
        try {
            ShowForm(*modulo);
        } catch (...) {
            if (!modulo->Form())
                DestruirDM(modulo); // the next try begins anew
            throw;
        }
    });
}

void TnFrmMenuMirvane::Mostrar(TnDM &modulo)
{
    for (int i = 0; i < abas->count(); ++i)
        if (&static_cast<TnFrmVisual *>(abas->widget(i))->Modulo() == &modulo) {
            abas->setCurrentIndex(i);
            return;
        }
    if (modulo.PegarEhShowModal() || QApplication::activeModalWidget()) {
        MostrarModal(modulo, JanelaAtiva());
        return;
    }
    TnFrmVisual *form = CriarFrm(modulo).release();
    form->AoFechar = [this, form] { Executar([&] { FecharForm(*form); }); };
    form->Formulario().AoDestruir = [form] { delete form; };
    // A registry and its consultation have one name.
    const int aba = abas->addTab(form, modulo.PegarTipoObjeto() == 2 ? IconeAcao("buscar") : QIcon(), form->windowTitle());
    auto *fechar = new QToolButton;
    fechar->setAutoRaise(true);
    fechar->setIcon(IconeAcao("cancelar"));
    fechar->setIconSize({12, 12});
    fechar->setFocusPolicy(Qt::NoFocus);
    fechar->setToolTip("Fechar (Ctrl+W)");
    connect(fechar, &QToolButton::clicked, form, [form] { form->AoFechar(); });
    abas->tabBar()->setTabButton(aba, QTabBar::RightSide, fechar);
    abas->setCurrentIndex(aba);
    form->Iniciar();
}

bool TnFrmMenuMirvane::FecharForm(TnFrmVisual &form)
{
    if (abas->indexOf(&form) < 0)
        return true;
    if (!form.PodeFechar())
        return false;
    // The person goes on where the next form was left. A tab that goes hands the focus to that form's first control instead.
    QHash<QWidget *, QPointer<QWidget>> focos;
    for (int i = 0; i < abas->count(); ++i)
        focos[abas->widget(i)] = abas->widget(i)->focusWidget();
    abas->removeTab(abas->indexOf(&form));
    if (QWidget *foco = focos.value(FormAtivo()))
        foco->setFocus();
    // A button or key of the form itself may have asked for it: it goes when that has ended.
    QMetaObject::invokeMethod(
        this,
        [this, form = QPointer(&form)] {
            if (form)
                Encerrar(*form);
        },
        Qt::QueuedConnection);
    return true;
}

void TnFrmMenuMirvane::Encerrar(TnFrmVisual &form)
{
    const QPointer<TnFrmVisual> resta(&form);
    DestruirDM(&form.Modulo());
    if (resta)
        resta->Modulo().DestruirForm(); // somebody else keeps the module
}

TnFrmVisual *TnFrmMenuMirvane::FormAtivo() const { return static_cast<TnFrmVisual *>(abas->currentWidget()); }

void TnFrmMenuMirvane::Selecionar(const QString &chaves)
{
    std::vector<std::function<void()>> novas;
    Executar([&] {
        // Open modules read again for what is chosen: nothing that was typed may get lost on the way.
        for (int i = 0; i < abas->count(); ++i) {
            auto *form = static_cast<TnFrmVisual *>(abas->widget(i));
            if (dynamic_cast<IFormSemSelecao *>(form))
                continue;
            if (auto *cadastro = dynamic_cast<TnFrmCadastro *>(form))
                novas.push_back(cadastro->LembrarNovas());
            if (!form->PodeFechar())
                return;
        }
        if (!chaves.isEmpty())
            Selecao().ShowSelecionar(chaves.split(u';'));
    });
    for (const auto &comecar : novas)
        Executar(comecar);
}

// ---- window

bool TnFrmMenuMirvane::event(QEvent *evento)
{
    const bool tratado = QMainWindow::event(evento);
    // Not every desktop activates a window that it shows.
    if (evento->type() == QEvent::WindowActivate || evento->type() == QEvent::Show)
        QMetaObject::invokeMethod(this, [this] { Ativar(); }, Qt::QueuedConnection);
    return tratado;
}

void TnFrmMenuMirvane::Ativar()
{
    if (ativando || !isVisible())
        return;
    ativando = true;
    try {
        ConferirOpcoes();
        // Whoever gets a right, or loses one, finds it in the menu. An entry that waits for an answer must not go, nor a menu that is
        // open. What windows have added since stands at the end.
        if (!QApplication::activeModalWidget() && !QApplication::activePopupWidget()
            && std::ranges::mismatch(permitidas, Permitidas()).in1 != permitidas.end())
            CriarMenus();
    } catch (const std::exception &) {
        // What the person does next will tell: a message here would bring this window to the front again, and itself with it.
    }
    Executar([&] { FormActivate(); });
    ativando = false;
}

void TnFrmMenuMirvane::keyPressEvent(QKeyEvent *evento)
{
    // Only keys that no form wanted come here.
    const int tecla = QKeyCombination(evento->modifiers() & ~Qt::KeypadModifier, Qt::Key(evento->key())).toCombined();
    TnFrmVisual *form = FormAtivo();
    if (const auto atalho = atalhos.find(tecla); atalho != atalhos.end())
        atalho->second->Execute();
    else if (form && (tecla == Qt::Key_Escape || tecla == (Qt::CTRL | Qt::Key_W).toCombined()))
        Executar([&] { FecharForm(*form); });
    else if (form && tecla == Qt::Key_F8)
        Selecionar(form->Modulo().PegarVerificaSelecao());
    else if (const int passo = evento->key() == Qt::Key_Tab ? 1
                 : evento->key() == Qt::Key_Backtab         ? -1
                                                            : 0;
             form && passo && evento->modifiers() & Qt::ControlModifier)
        abas->setCurrentIndex((abas->currentIndex() + passo + abas->count()) % abas->count());
    else
        QMainWindow::keyPressEvent(evento);
}

void TnFrmMenuMirvane::closeEvent(QCloseEvent *evento)
{
    while (TnFrmVisual *form = FormAtivo()) {
        bool fechado = false;
        Executar([&] { fechado = FecharForm(*form); });
        if (!fechado) {
            evento->ignore();
            return;
        }
    }
    QCoreApplication::sendPostedEvents(this, QEvent::MetaCall); // as this one hides, a refused cell would open its search
    evento->accept();
}
