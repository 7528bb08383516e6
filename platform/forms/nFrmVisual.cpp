/*
 * Gives module forms their common part: toolbar, body, notices and totals. CriarFrm looks for a
 * factory by the module's form class, then by its form type. The constructor has the module create
 * its TnFormulario before reading it and hangs callbacks on it; the destructor has the module take
 * it down again, so the module must outlive the form. Actions run through Executar, which turns
 * exceptions into messages. MostrarModal puts such a form in a dialog and tells whether it was
 * confirmed.
 */
#include "nFrmVisual.h"
#include "nCores.h"
#include "nDMCampos.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nFormAtivavel.h"
#include "nFraColunas.h"
#include "nFrmConsulta.h"
#include "nIconesAcao.h"
#include "nLembretes.h"
#include "nDBGrid.h"
#include "npqUtil.h"
#include <QAction>
#include <QApplication>
#include <QDialog>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPointer>
#include <QScreen>
#include <QToolBar>
#include <QToolButton>
#include <QVBoxLayout>

namespace {

// A static inside the function exists from its first use, so registrations made by static
// initialisers of other files find the map in whatever order they run.
std::map<QString, TnFabricaFrm> &PorClasse()
{
    static std::map<QString, TnFabricaFrm> fabricas;
    return fabricas;
}
std::map<TnTipoForm, TnFabricaFrm> &PorTipo()
{
    static std::map<TnTipoForm, TnFabricaFrm> fabricas;
    return fabricas;
}

/// Both Enter keys mean the same.
QList<QKeySequence> Teclas(const QString &shortCut)
{
    QList<QKeySequence> teclas;
    // "F5; Ctrl+Enter" gives F5, Ctrl+Enter and Ctrl+Return; to Qt, Enter is the key of the number
    // pad and Return the main one.
    for (const QString &uma : shortCut.split("; ", Qt::SkipEmptyParts)) {
        teclas << QKeySequence(uma, QKeySequence::PortableText);
        if (uma.endsWith(u"Enter"))
            teclas << QKeySequence(QString(uma).replace("Enter", "Return"), QKeySequence::PortableText);
    }
    return teclas;
}

/// Tells when the person comes back to a form from another tab or window. A dialog over the form is no absence.
class TnVigiaVolta final : public QObject {
public:
    // The form is the parent, so the watcher goes with it and its reference stays valid.
    TnVigiaVolta(QWidget &form, std::function<void()> aoVoltar) : QObject(&form), form(form), aoVoltar(std::move(aoVoltar))
    {
        form.installEventFilter(this);
    }

    bool eventFilter(QObject *, QEvent *evento) override
    {
        switch (evento->type()) {
        // Or-ed in, so that a dialog doesn't wipe out an absence already noted.
        case QEvent::WindowDeactivate: fora |= !SobDialogo(); break;
        case QEvent::Hide: fora = true; break;
        case QEvent::WindowActivate:
        // Queued, so that the test runs after the change of windows has settled. The call is
        // dropped if the watcher is gone by then.
        case QEvent::Show: QMetaObject::invokeMethod(this, [this] { Voltar(); }, Qt::QueuedConnection); break;
        default: break;
        }
        return false;
    }

private:
    bool SobDialogo() const
    {
        const QWidget *modal = QApplication::activeModalWidget(), *ativa = QApplication::activeWindow();
        // A form may itself stand in a modal dialog; that window is its own and doesn't count as
        // one over it.
        return (modal && modal != form.window()) || (ativa && ativa->parentWidget() && ativa->parentWidget()->window() == form.window());
    }
    void Voltar()
    {
        // A hidden form keeps its mark until it is visible. Clearing it before the call means that
        // Show and WindowActivate from the same return run aoVoltar once.
        if (form.isVisible() && std::exchange(fora, false) && !SobDialogo())
            aoVoltar();
    }

    QWidget &form;
    std::function<void()> aoVoltar;
    bool fora = false;
};

}

// The row of totals under a form, built as totals turn up. The same index means the same total in
// totais, valores and notas, so the form must keep their order; caption and name are read once, in
// Criar, while text and note are renewed by each Mostrar.
class TnLinhaTotais final : public QWidget {
public:
    explicit TnLinhaTotais(QWidget *pai) : QWidget(pai), linha(new QHBoxLayout(this)), mensagem(new QLabel)
    {
        linha->setContentsMargins(Estilo::Margem, 0, Estilo::Margem, Estilo::Margem);
        linha->setSpacing(Estilo::Espaco);
        mensagem->setTextFormat(Qt::PlainText);
        mensagem->setWordWrap(true);
        linha->addWidget(mensagem, 1);
    }

    void Mostrar(const TnFormulario &form)
    {
        mensagem->setText(form.MensagemTotais());
        for (size_t i = 0; i < form.Totais().size(); ++i) {
            const TnFormulario::TnTotal &total = form.Totais()[i];
            if (i == valores.size())
                Criar(total);
            valores[i]->setText(total.Texto);
            const TnFormulario::TnNota nota = form.Nota(total.Name); // a total can have a word beside it, as a field can
            QPalette tinta = palette();
            tinta.setColor(QPalette::WindowText, CorDoNumero(nota.Cor));
            notas[i]->setPalette(tinta);
            notas[i]->setText(nota.Texto);
        }
        // Side by side, more of them would make the window wider than a small screen.
        constexpr size_t LadoALado = 3;
        // Three totals keep their captions beside the values; a fourth puts the captions of all
        // four on top.
        for (QBoxLayout *total : totais)
            total->setDirection(totais.size() > LadoALado ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight);
    }

private:
    void Criar(const TnFormulario::TnTotal &total)
    {
        auto *valor = new QLineEdit;
        valor->setObjectName(total.Name);
        valor->setReadOnly(true);
        valor->setFocusPolicy(Qt::NoFocus);
        valor->setAlignment(Qt::AlignRight);
        QFont grande = font();
        grande.setPointSizeF(grande.pointSizeF() * 1.5);
        valor->setFont(grande);
        QPalette tinta = palette();
        tinta.setColor(QPalette::Text, Estilo::Destaque);
        valor->setPalette(tinta);
        // A fixed width, measured in the enlarged font, keeps the row from shifting as amounts
        // change.
        valor->setFixedWidth(QFontMetrics(grande).horizontalAdvance("000.000.000,00") + 2 * Estilo::Espaco);
        notas.push_back(new QLabel);
        notas.back()->setTextFormat(Qt::PlainText);
        // Added before the total's own layout, so the note stands to the left of its caption.
        linha->addWidget(notas.back());
        totais.push_back(new QHBoxLayout);
        totais.back()->addWidget(new QLabel(total.Caption));
        totais.back()->addWidget(valor);
        linha->addLayout(totais.back());
        valores.push_back(valor);
    }

    QHBoxLayout *linha;
    QLabel *mensagem;
    std::vector<QBoxLayout *> totais; ///< each with its caption and value
    std::vector<QLineEdit *> valores;
    std::vector<QLabel *> notas;
};

TnFrmVisual::TnFrmVisual(TnDM &modulo, QWidget *pai) : QWidget(pai), modulo(modulo)
{
    modulo.CriarForm();
    setWindowTitle(Formulario().Caption);
    auto *tudo = new QVBoxLayout(this);
    tudo->setContentsMargins(0, 0, 0, 0);
    tudo->setSpacing(0);
    barra = new QToolBar(this);
    barra->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    barra->setIconSize({16, 16});
    tudo->addWidget(barra);
    corpo = new QVBoxLayout;
    corpo->setContentsMargins(Estilo::Margem, Estilo::Margem, Estilo::Margem, Estilo::Margem);
    corpo->setSpacing(Estilo::Espaco);
    tudo->addLayout(corpo, 1);
    const auto avisar = [this](const QStringList &avisos, bool negrito) {
        for (const QString &aviso : avisos) {
            auto *texto = new QLabel(aviso);
            texto->setTextFormat(Qt::PlainText);
            texto->setWordWrap(true);
            QFont letra = texto->font();
            letra.setBold(negrito);
            texto->setFont(letra);
            corpo->addWidget(texto);
        }
    };
    // This hook may be unset. Its reminders come first and in bold, above the module's own
    // notices.
    if (TnLembretes::DoModulo)
        avisar(TnLembretes::DoModulo(modulo), true);
    avisar(modulo.ListaAvisos(), false);
    for (const TnControleColuna &colunas : Formulario().Cabecalho)
        corpo->addWidget(new TnFraColunas(colunas));
    // Looks AoFechar up when it is called, because whoever opens the form sets it after
    // construction, as MostrarModal does.
    Formulario().AoFechar = [this] {
        if (AoFechar)
            AoFechar();
    };
    Formulario().AoFocar = [this](TField &campo) { Focar(campo); };
    Formulario().AoTotalizar = [this] { MostrarTotais(); };
    // Totals that were there before the callback was hung wouldn't be announced again.
    MostrarTotais();
    if (auto *ativavel = dynamic_cast<IFormAtivavel *>(&modulo))
        new TnVigiaVolta(*this, [this, ativavel] { Executar([&] { ativavel->FormActivate(); }); });
}

void TnFrmVisual::MostrarTotais()
{
    // Without totals or a message no row is made; once made, it stays and is updated even when
    // both become empty.
    if (!totais && Formulario().Totais().empty() && Formulario().MensagemTotais().isEmpty())
        return;
    if (!totais)
        layout()->addWidget(totais = new TnLinhaTotais(this));
    totais->Mostrar(Formulario());
}

TnFrmVisual::~TnFrmVisual()
{
    // Cleared first, so that taking the form down here doesn't set off that callback while this
    // object is being destroyed.
    Formulario().AoDestruir = nullptr;
    modulo.DestruirForm();
}

QAction *TnFrmVisual::CriarAcao(const QString &caption, const QString &hint, const QString &shortCut, std::function<void()> executar)
{
    auto *acao = new QAction(caption, this);
    acao->setShortcuts(Teclas(shortCut));
    // Keys work only with the focus inside the widget that holds the action, so forms open side by
    // side can use the same ones.
    acao->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    // The hint names the first key alone; further ones work without being shown.
    acao->setToolTip(shortCut.isEmpty() ? hint : QString("%1 (%2)").arg(hint, acao->shortcut().toString(QKeySequence::NativeText)));
    connect(acao, &QAction::triggered, this, [this, executar = std::move(executar)] { Executar(executar); });
    teclas->addAction(acao);
    // Buttons go in before depoisDosBotoes, or at the end of the bar while that is null.
    barra->insertAction(depoisDosBotoes, acao);
    return acao;
}

void TnFrmVisual::CriarBotaoImprimir()
{
    const auto imprimir = [this] {
        // A grid with the focus is preferred, otherwise the first visible one with data prints
        // itself. If none qualifies, the module's report is made, with the form's restrictions
        // added.
        const auto *comFoco = dynamic_cast<TnDBGrid *>(focusWidget());
        for (QTableView *tabela : findChildren<QTableView *>())
            if (auto *grid = dynamic_cast<TnDBGrid *>(tabela);
                grid && grid->isVisible() && grid->DataSet() && (!comFoco || grid == comFoco))
                return grid->Imprimir();
        TnRelatorio relatorio = RelatorioDoModulo(modulo);
        relatorio.Parametros << RestricoesDe(*this);
        EmitirRelatorio(relatorio);
    };
    CriarAcao("Imprimir", "Visualizar, imprimir ou salvar as linhas em PDF", "Ctrl+P", imprimir)->setIcon(IconeAcao("imprimir"));
}

void TnFrmVisual::EscolherRelatorio()
{
    QStringList nomes, titulos;
    // Of reports with the same title the first is kept. Both lists grow together, so the position
    // chosen among the titles also finds the name; a single report is run without asking.
    for (const QString &nome : modulo.PegarRelatorios())
        if (const QString titulo = TituloDoRelatorio(modulo, nome); !titulos.contains(titulo)) {
            nomes << nome;
            titulos << titulo;
        }
    if (const int escolhido = nomes.size() == 1 ? 0 : nInputQueryListBox("Relatórios", titulos); escolhido >= 0)
        modulo.DoExecuteReport(nomes[escolhido]);
}

void TnFrmVisual::CriarBotoesDoModulo()
{
    if (!modulo.PegarRelatorios().isEmpty())
        CriarAcao("Relatórios", "Imprimir um relatório", "Ctrl+Shift+P", [this] { EscolherRelatorio(); })->setIcon(IconeAcao("imprimir"));
    // Taken before the module's buttons exist, so these take keys from the form's standard actions
    // and not from each other.
    const QList<QAction *> padroes = teclas->actions();
    for (const auto &botao : Formulario().Botoes()) {
        TnAcaoForm *origem = botao.get();
        if (origem->Separador || (origem == Formulario().Botoes().front().get() && !barra->actions().isEmpty()))
            barra->addSeparator();
        for (QAction *padrao : padroes) {
            QList<QKeySequence> restam = padrao->shortcuts();
            // Qt runs neither of two actions that share a key. If a module button uses Ctrl+P,
            // "Imprimir" loses that key but can still be clicked.
            restam.removeIf([&](const QKeySequence &tecla) { return Teclas(origem->ShortCut).contains(tecla); });
            padrao->setShortcuts(restam);
        }
        QAction *acao = CriarAcao(origem->Caption, origem->Hint, origem->ShortCut, [this, origem] {
            // What is being typed has to reach the data before the action works with it; if it is
            // refused, the action doesn't run.
            if (ConfirmarDigitacao())
                origem->Execute();
        });
        acao->setIcon(IconeAcao(origem->Image));
        // PgUp and PgDown match as well, so paging buttons also accept fast clicks.
        static const QRegularExpression setas("Up|Down|Left|Right"); // what moves or leads on is clicked quickly
        if (!origem->ShortCut.contains(setas))
            barra->widgetForAction(acao)->installEventFilter(this);
        doModulo << acao;
        // The module's button calls this when its state changes; the call below sets the initial
        // state. Captions of up to 36 characters are shown whole, longer ones are cut at the last
        // space within the first 35.
        origem->AoMudar = [origem, acao] {
            acao->setText(origem->Caption);
            // The button shows the beginning of a long caption; the hint has all of it.
            acao->setIconText(origem->Caption.size() > 36 ? origem->Caption.left(35).section(u' ', 0, -2) + u'…' : origem->Caption);
            acao->setEnabled(origem->Enabled());
            acao->setVisible(origem->Visible());
        };
        origem->AoMudar();
    }
}

/// Whoever clicks twice wants one run: the second would find its work done, and say that instead.
bool TnFrmVisual::eventFilter(QObject *objeto, QEvent *evento)
{
    // Qt sends the second press as a double click; swallowed here, it doesn't press the button, so
    // the release after it causes no click.
    return evento->type() == QEvent::MouseButtonDblClick && qobject_cast<QToolButton *>(objeto);
}

void TnFrmVisual::keyPressEvent(QKeyEvent *evento)
{
    if (evento->key() == Qt::Key_F1 && !evento->modifiers()) {
        MostrarTeclas();
        return;
    }
    // Function keys of the module's buttons work in its details too, where these have no use for them.
    const auto botao = std::ranges::find_if(doModulo, [&](const QAction *acao) {
        // A disabled or hidden button doesn't take the key, which then goes on to the base class.
        return acao->isEnabled() && acao->isVisible() && acao->shortcuts().contains(QKeySequence(evento->key()));
    });
    // F1 is left out, being the key for the list of keys.
    if (evento->key() > Qt::Key_F1 && evento->key() <= Qt::Key_F12 && !evento->modifiers() && botao != doModulo.end())
        (*botao)->trigger();
    else
        QWidget::keyPressEvent(evento);
}

void TnFrmVisual::MostrarTeclas()
{
    auto *menu = new QMenu(this);
    // popup returns at once, so the menu has to delete itself when it closes.
    menu->setAttribute(Qt::WA_DeleteOnClose);
    // The menu shows the toolbar's own actions, so state and effect are the same. Entries without
    // text, such as embedded widgets, are left out.
    for (QAction *botao : barra->actions())
        if (botao->isSeparator() || !botao->text().isEmpty())
            menu->addAction(botao);
    menu->addSeparator();
    // What fields do by themselves.
    const auto doCampo = [&](const char *caption, Qt::KeyboardModifiers com) {
        connect(menu->addAction(QString::fromUtf8(caption)), &QAction::triggered, this,
                [foco = QPointer(QApplication::focusWidget()), com] {
                    if (foco)
                        QCoreApplication::postEvent(foco, new QKeyEvent(QEvent::KeyPress, Qt::Key_F4, com));
                });
    };
    doCampo("Pesquisar no campo\tF4", Qt::NoModifier);
    doCampo("Abrir o cadastro do campo\tShift+F4", Qt::ShiftModifier);
    menu->popup(barra->mapToGlobal(barra->rect().bottomLeft()));
}

void TnFrmVisual::Executar(const std::function<void()> &acao)
{
    try {
        acao();
    } catch (const EnField &erro) {
        nShowException(erro);
        if (auto *campos = dynamic_cast<TnDMCampos *>(&modulo))
            campos->EdFocusedField(erro.Campo);
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
}

// Upper case here and in CriarFrm makes the class name independent of case. A second registration
// replaces the first.
void RegistrarFrm(const QString &classe, TnFabricaFrm fabrica) { PorClasse()[classe.toUpper()] = std::move(fabrica); }
void RegistrarFrm(TnTipoForm tipo, TnFabricaFrm fabrica) { PorTipo()[tipo] = std::move(fabrica); }

std::unique_ptr<TnFrmVisual> CriarFrm(TnDM &modulo)
{
    // Asked before any form is built, so a missing right leaves nothing to undo.
    ExigirDireitoEm(modulo, ndLer);
    // A form registered for the class goes before the general one for the type.
    if (const auto propria = PorClasse().find(modulo.GetFormClass().toUpper()); propria != PorClasse().end())
        return propria->second(modulo);
    if (const auto padrao = PorTipo().find(modulo.Declaracao().TipoForm); padrao != PorTipo().end())
        return padrao->second(modulo);
    throw Exception(QString("%1 não tem um formulário que possa ser mostrado.").arg(modulo.ClassName()));
}

namespace {

/// Closes when its form agrees.
class TnJanelaModal final : public QDialog {
public:
    using QDialog::QDialog;
    // Esc and the window's close button arrive here too; accept doesn't ask the form.
    void reject() override
    {
        if (!Form || Form->PodeFechar())
            QDialog::reject();
    }
    std::unique_ptr<TnFrmVisual> Form;
};

}

bool MostrarModal(TnDM &modulo, QWidget *pai)
{
    TnJanelaModal janela(pai);
    auto *tudo = new QVBoxLayout(&janela);
    tudo->setContentsMargins(0, 0, 0, 0);
    janela.Form = CriarFrm(modulo);
    janela.setWindowTitle(janela.Form->windowTitle());
    tudo->addWidget(janela.Form.get());
    // Closing from within the form counts as confirmed, while leaving through reject gives false.
    janela.Form->AoFechar = [&] { janela.accept(); };
    const QSize tamanho = modulo.Form()->Tamanho;               // by itself a dialog takes two thirds of the screen at most
    const QSize tela = janela.screen()->availableSize() * 0.95; // the rest is for the window's frame
    // Without a size of its own the form gets the dialog's hint. A form of 1400 x 900 on a screen
    // of 1280 x 800 is held to 1216 x 760.
    janela.resize((tamanho.isEmpty() ? janela.sizeHint() : tamanho).boundedTo(tela));
    if (modulo.Form()->Maximizado)
        janela.setWindowState(Qt::WindowMaximized);
    janela.Form->Iniciar();
    const bool confirmado = janela.exec() == QDialog::Accepted;
    // The layout made the dialog the form's parent, though the unique_ptr owns it; detached, it
    // has one owner when the dialog is destroyed.
    janela.Form->setParent(nullptr);
    return confirmado;
}
