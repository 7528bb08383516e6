/*
 * Drives the main menu window as a person does, with keys, clicks and chosen entries. A test
 * registers module classes from small TOML texts, then opens the window, which makes its menu bar
 * from them; choosing an entry creates the module and puts its form in a tab. A class that is
 * registered later comes into the menu with FormActivate. The class list, the selection, the user
 * code and the count of living modules lie outside the fixture, so SetUp and TearDown put back
 * what the next test would otherwise inherit.
 */
#include "nBancoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDMSelecao.h"
#include "nDialogos.h"
#include "nDireitoUsuario.h"
#include "nEstadoMenu.h"
#include "nExcecoes.h"
#include "nFrmMenu.h"
#include "nFrmVisual.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nTeclasAdiantadas.h"
#include "nUsuarioLimitado.h"
#include <QApplication>
#include <QLineEdit>
#include <QMenu>
#include <QMenuBar>
#include <QPointer>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>
#include <QToolBar>

namespace {

/// A form with one line to type in; it asks before that is lost.
struct FormDeTeste : TnFrmVisual {
    // The line is a child of the form, so Qt deletes it together with the form.
    explicit FormDeTeste(TnDM &modulo) : TnFrmVisual(modulo), linha(new QLineEdit(this))
    {
        // F9 is also given to a menu entry in one of the tests; this count shows which of the two
        // received the key.
        CriarAcao("Mapa", "Mostra o mapa", "F9", [this] { ++Mapas; });
    }
    // Tests that expect the focus in `linha` right after a module opens rest on this.
    void Iniciar() override { linha->setFocus(); }
    bool PodeFechar() override
    {
        // An empty line closes without a question. Otherwise the result is the index of the
        // button: 0 is "Sim" and lets the form go, while "Não" keeps it.
        return linha->text().isEmpty() || nMessageDlg("Descartar o que foi digitado?", mtConfirmation, {"Sim", "Não"}) == 0;
    }
    QLineEdit *linha;
    int Mapas = 0;
};

// Counts its living instances, so that a test can see when a module really ends. DataModuleCreate
// adds one and the destructor takes one away, so the count is right only if each module that is
// built also gets its DataModuleCreate.
struct ModuloDeTeste : TnDM {
    ~ModuloDeTeste() override { --Vivos; }
    // Must be the name under which SetUp registers the form's factory.
    QString GetFormClass() const override { return "FormDeTeste"; }
    void DataModuleCreate() override { ++Vivos; }
    void AtualizarParametro(const QString &nome) override { Avisos << nome; }
    QStringList Avisos;
    static inline int Vivos = 0;
};

// Owns the window under test and offers the steps that the tests share. Registrar comes before
// Abrir, and the other helpers need an open window.
class Menu : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        RegistrarFrm("FormDeTeste", FabricaFrm<FormDeTeste>());
        Programa().Modulo = npmnMob;
        // The user code isn't part of the fixture: one that an earlier test logged in with would
        // still filter this test's menu.
        nDMConexao.CodigoUsuario = 0;
    }
    void TearDown() override
    {
        // The window goes first because its tabs still show the modules; then come the modules,
        // and after them the classes they were made from.
        menu.reset();
        DestruirTodosDM();
        // Unregistering shortens the list, so the last entry is asked for anew each time instead
        // of walking through the list.
        while (!nClassList().empty())
            nUnRegisterClass(nClassList().back()->Nome);
        Selecao().LimparSelecao();
        BancoDeTeste::TearDown();
    }
    static void Registrar(const QString &nome, const QString &caption, const QString &categoria, const QString &resto = {})
    {
        // The category stands in single quotes, which TOML takes literally, so the backslash
        // between levels needs no escape. `resto` follows the keys of the menu entry: plain keys
        // such as Index = 1 still belong to that entry, while a new [[Menus]] begins another.
        const QString toml = QString("Caption = \"%1\"\n[[Menus]]\nCaption = \"%1\"\nCategory = '%2'\nModulo = \"realtymenu\"\n%3")
                                 .arg(caption, categoria, resto);
        nRegisterClass({nome, TnDeclaracao::Ler(nome, toml), [] { return std::unique_ptr<TnDM>(std::make_unique<ModuloDeTeste>()); }});
    }
    // A test may pass a derived window to override parts of it. The window is stored in `menu`
    // before FormCreate runs; `janela` stays valid because moving the pointer doesn't move the
    // object. A window that was open before is destroyed by the assignment.
    template <class T = TnFrmMenuMirvane> T &Abrir()
    {
        auto novo = std::make_unique<T>();
        T &janela = *novo;
        menu = std::move(novo);
        janela.FormCreate();
        janela.show();
        // Without an active window there is no focus widget, and keys wouldn't arrive where the
        // tests expect them.
        EXPECT_TRUE(QTest::qWaitForWindowActive(&janela));
        QTest::qWait(1);
        return janela;
    }
    /// The menu as a person reads it, levels in brackets.
    static QString Texto(const QList<QAction *> &acoes)
    {
        // Works through submenus by calling itself. "&Bairros", a tab and "Ctrl+B" would give
        // "Bairros=Ctrl+B", and a separator gives "-". Visibility isn't looked at, so an entry
        // that is missing from the text isn't in the menu at all, rather than merely hidden.
        QStringList textos;
        for (QAction *acao : acoes)
            textos << (acao->isSeparator() ? "-"
                                           : acao->text().remove('&').replace('\t', '=')
                               + (acao->menu() ? "(" + Texto(acao->menu()->actions()) + ")" : ""));
        return textos.join(' ');
    }
    void Escolher(const QString &nivel, const QString &caption)
    {
        // The inner search finds the level, the outer one the entry in it. Both must exist, as the
        // result is used unchecked. Levels are named without their number.
        menu->ProcurarMenuItem(caption, menu->ProcurarMenuItem(nivel))->trigger();
    }
    QTabWidget &Abas() { return *menu->findChild<QTabWidget *>(); }
    void Teclar(int tecla, Qt::KeyboardModifiers com = Qt::NoModifier)
    {
        // The focus may lie in a form, in the menu bar or nowhere; in the last case the window
        // itself gets the key. An open popup is given its keys directly by the tests instead.
        QWidget *foco = QApplication::focusWidget();
        QTest::keyClick(foco ? foco : menu.get(), Qt::Key(tecla), com);
        // Gives work that the key has put off to the event loop a chance to run before the test
        // looks.
        QTest::qWait(1);
    }

    // TearDown empties this before the modules are destroyed; a test may also do so to start the
    // window a second time.
    std::unique_ptr<TnFrmMenuMirvane> menu;
};

}

TEST_F(Menu, ActionsStandInTheirLevelsByNumberAndThenByName)
{
    // The numbers before the names give the order and aren't shown. In Cadastros, Empresas (Index
    // 1) and Pessoas (Index 2) precede the level numbered 05, and in that level Bairros precedes
    // Ruas by name. "02 Consultas" and "03 Consultas" become one level.
    Registrar("TnMobDMA", "Ruas", "01 Cadastros\\05 Localização");
    Registrar("TnMobDMB", "Bairros", "01 Cadastros\\05 Localização", "ShortCutStr = \"Shift+Ctrl+B\"");
    // The backslash at the end adds no empty level: the entry stands directly in Cadastros.
    Registrar("TnMobDMC", "Empresas", "01 Cadastros\\", "Index = 1");
    // Names the same keys as Bairros in another order. Bairros, registered earlier, keeps them,
    // and Pessoas appears without a shortcut. Separador puts the line before the entry.
    Registrar("TnMobDMD", "Pessoas", "01 Cadastros", "Index = 2\nSeparador = true\nShortCutStr = \"Ctrl+Shift+B\"");
    Registrar("TnMobDME", "Fotos", "03 Consultas");
    Registrar("TnMobDMF", "Cidades", "02 Consultas");
    // With CriarMenu = false the class is registered but gets no entry, so "Pela rua" is missing
    // from the expected text.
    Registrar("TnMobDMG", "Pela rua", "01 Cadastros\\Localização", "CriarMenu = false");
    Abrir();
    EXPECT_EQ(Texto(menu->menuBar()->actions()),
              "Cadastros(Empresas - Pessoas Localização(Bairros=Ctrl+Shift+B Ruas)) Consultas(Cidades Fotos)");
    EXPECT_EQ(GetMenuAction("actTnMobDMB"), "Cadastros > Localização > Bairros");

    Teclar(Qt::Key_B, Qt::ControlModifier | Qt::ShiftModifier);
    ASSERT_EQ(Abas().count(), 1);
    EXPECT_EQ(Abas().tabText(0), "Bairros") << "of two actions with one shortcut the first keeps it";

    // A plug-in that was opened later.
    Registrar("TnMobDMH", "Contratos", "02 Movimentos");
    // Registering alone doesn't touch a menu that is already made; this call takes the new class
    // in, along with its new level.
    menu->FormActivate();
    EXPECT_NE(menu->ProcurarMenuItem("Contratos", menu->ProcurarMenuItem("Movimentos")), nullptr);
}

TEST_F(Menu, MostEntriesPlaceTheirLevelAndAccentsAreNotTyped)
{
    // Spellings that differ by a plural become one level, named and placed as most of its entries
    // say. "04 Consultas" has two entries against one of "01 Consulta", so the level is called
    // Consultas and stands behind "02 Movimentos". Índices is sorted as if it had no accent,
    // between Bairros and Ruas.
    Registrar("TnMobDMA", "Índices", "05 Áreas");
    Registrar("TnMobDMB", "Bairros", "05 Área");
    Registrar("TnMobDMC", "Ruas", "05 Áreas");
    Registrar("TnMobDMD", "Extrato", "04 Consultas");
    Registrar("TnMobDME", "Saldos", "04 Consultas");
    Registrar("TnMobDMF", "Extras", "01 Consulta");
    Registrar("TnMobDMG", "Contratos", "02 Movimentos");
    Abrir();
    EXPECT_EQ(Texto(menu->menuBar()->actions()), "Movimentos(Contratos) Consultas(Extras Extrato Saldos) Áreas(Bairros Índices Ruas)");
    // Alt+A has to open Áreas and a plain i has to choose Índices, since the key for a menu letter
    // carries no accent.
    Teclar(Qt::Key_A, Qt::AltModifier);
    ASSERT_TRUE(QApplication::activePopupWidget());
    QTest::keyClick(QApplication::activePopupWidget(), 'i');
    QTest::qWait(1);
    ASSERT_EQ(Abas().count(), 1);
    EXPECT_EQ(Abas().tabText(0), "Índices");
}

TEST_F(Menu, WhatRulesSwitchOffCannotBeOpened)
{
    Registrar("TnMobDMA", "Ruas", "01 Cadastros", "ShortCutStr = \"Ctrl+B\"");
    Registrar("TnMobDMB", "Fotos", "03 Consultas");
    Abrir();
    // The last argument decides what a switched off entry looks like: with false it stays in sight
    // but can't be chosen, with true it is hidden.
    EnabledAction(MenuActions(), "actTnMobDMA", false, false);
    EnabledAction(MenuActions(), "actTnMobDMB", false, true);
    EXPECT_FALSE(menu->ProcurarMenuItem("Consultas")->isVisible()) << "a level goes with its last entry";
    Teclar(Qt::Key_B, Qt::ControlModifier);
    EXPECT_EQ(Abas().count(), 0);

    Registrar("TnMobDMH", "Contratos", "02 Movimentos");
    menu->FormActivate();
    // Searched for after FormActivate, because the menus are made anew there and an action fetched
    // earlier might not be the one shown now.
    const QAction *ruas = menu->ProcurarMenuItem("Ruas", menu->ProcurarMenuItem("Cadastros"));
    EXPECT_TRUE(ruas->isVisible() && !ruas->isEnabled()) << "also in menus that were made again";
    // Renaming reaches the action that is already in the menu and leaves the shortcut behind the
    // tab character in place.
    AlterarCaptionAction("actTnMobDMA", "Logradouros");
    EXPECT_EQ(ruas->text(), "Logradouros\tCtrl+B");
    // Fotos is still hidden; the level now stays in sight without a visible entry.
    EstadoMenu().SetSempreVisivel({"Consultas"}, true);
    EXPECT_TRUE(menu->ProcurarMenuItem("Consultas")->isVisible());
    EnabledAction(MenuActions(), "actTnMobDMA", true, false);
    Teclar(Qt::Key_B, Qt::ControlModifier);
    EXPECT_EQ(Abas().count(), 1);
}

TEST_F(Menu, WhatAUserMayNotReadIsNotOffered)
{
    Registrar("TnMobDMPESSOA", "Pessoas", "01 Cadastros");
    Registrar("TnMobDMIMOVEL", "Imóveis", "01 Cadastros");
    // The login comes before the window, since the menu is made with the rights of the user who is
    // logged in by then.
    EntrarSemDireitos({"actTnMobDMPESSOA"});
    Abrir();
    EXPECT_EQ(Texto(menu->menuBar()->actions()), "Cadastros(Imóveis)");
}

TEST_F(Menu, ARightThatIsTakenOrGivenBackElsewhereHoldsAtOnce)
{
    Registrar("TnMobDMPESSOA", "Pessoas", "01 Cadastros");
    Registrar("TnMobDMIMOVEL", "Imóveis", "01 Cadastros");
    EntrarSemDireitos({});
    Abrir();
    // Reads the rights of user 7, changes the one for Pessoas and writes them all back, so the
    // others stay as they were. The key is derived from the action's name.
    const auto dar = [](int direito) {
        auto direitos = TnDMDireitoUsuario::Ler(7, PegarModuloAtual());
        direitos[TnAction{.Name = "actTnMobDMPESSOA"}.CodigoObjeto()] = direito;
        TnDMDireitoUsuario::Gravar(7, PegarModuloAtual(), direitos);
    };
    TnRespostas respostas;
    dar(ndNenhum);
    // The menu was made while the right was still there, so the entry can be chosen; the right has
    // to be looked up again at that moment.
    Escolher("Cadastros", "Pessoas");
    EXPECT_EQ(respostas.Perguntas, QStringList{"Você não tem o direito de abrir \"Pessoas\"."});
    dar(ndTotal);
    Escolher("Cadastros", "Pessoas");
    EXPECT_EQ(Abas().count(), 1);

    // Stores the right and then tells the window that it has become active, as when somebody
    // returns from another program. That is when the menu follows the rights; reading is enough to
    // be offered an entry.
    const auto oferecidas = [&](int direito) {
        dar(direito);
        QEvent volta(QEvent::WindowActivate);
        QApplication::sendEvent(menu.get(), &volta);
        QTest::qWait(1);
        return Texto(menu->menuBar()->actions());
    };
    EXPECT_EQ(oferecidas(ndNenhum), "Cadastros(Imóveis)");
    EXPECT_EQ(oferecidas(ndLer), "Cadastros(Imóveis Pessoas)");
    // With an active title in the menu bar a choice is under way, so the right taken next doesn't
    // change the menu until it is closed and the window is activated again.
    menu->menuBar()->setActiveAction(menu->menuBar()->actions().front());
    EXPECT_EQ(oferecidas(ndNenhum), "Cadastros(Imóveis Pessoas)") << "it doesn't close while somebody chooses";
    menu->menuBar()->actions().front()->menu()->close();
    EXPECT_EQ(oferecidas(ndNenhum), "Cadastros(Imóveis)");
}

TEST_F(Menu, ModulesOpenOnceAsTabsAndCloseByKeyboard)
{
    Registrar("TnMobDMPESSOA", "Pessoas", "01 Cadastros");
    Registrar("TnMobDMIMOVEL", "Imóveis", "01 Cadastros", "ShortCutStr = \"F9\"");
    Abrir();
    Escolher("Cadastros", "Pessoas");
    Escolher("Cadastros", "Imóveis");
    // Chosen for the second time: the first tab comes to the front again instead of a third one
    // being made, hence two tabs and index 0.
    Escolher("Cadastros", "Pessoas");
    ASSERT_EQ(Abas().count(), 2);
    EXPECT_EQ(Abas().currentIndex(), 0);
    auto *pessoas = static_cast<FormDeTeste *>(menu->FormAtivo());
    EXPECT_TRUE(pessoas->linha->hasFocus());

    Teclar(Qt::Key_F9);
    EXPECT_EQ(pessoas->Mapas, 1) << "the form's own key goes before the menu's";
    EXPECT_EQ(Abas().currentIndex(), 0);
    // With two tabs the first Ctrl+Tab goes from 0 to 1 and the second wraps around to 0.
    Teclar(Qt::Key_Tab, Qt::ControlModifier);
    EXPECT_EQ(Abas().currentIndex(), 1);
    Teclar(Qt::Key_Tab, Qt::ControlModifier);
    EXPECT_EQ(Abas().currentIndex(), 0);

    // The answers are used up in order: "Não" for Ctrl+W, "Não" for closing the window, "Sim" for
    // Esc. Each question arises because the line holds the "a" that is typed next.
    TnRespostas respostas{"Não", "Não", "Sim"};
    Teclar(Qt::Key_A);
    Teclar(Qt::Key_W, Qt::ControlModifier);
    EXPECT_EQ(Abas().count(), 2);
    EXPECT_FALSE(menu->close());
    EXPECT_EQ(pessoas->linha->text(), "a") << "who stays finds everything as it was";
    Teclar(Qt::Key_Escape);
    EXPECT_EQ(Abas().count(), 1);
    EXPECT_TRUE(static_cast<FormDeTeste *>(menu->FormAtivo())->linha->hasFocus()) << "one goes on in the next";
    EXPECT_EQ(ModuloDeTeste::Vivos, 1) << "the module goes with its tab";
    EXPECT_EQ(respostas.Perguntas.size(), 3);

    // A module that ends by itself takes its tab along.
    nUnRegisterClass("TnMobDMIMOVEL");
    // Unregistering the class ends its open module too; the window has to drop the tab, or its
    // form would refer to a module that is gone.
    EXPECT_EQ(Abas().count(), 0);
    EXPECT_EQ(ModuloDeTeste::Vivos, 0);
}

TEST_F(Menu, ClosingATabLeadsBackToTheFieldThatWasLeft)
{
    Registrar("TnMobDMPESSOA", "Pessoas", "01 Cadastros");
    Registrar("TnMobDMIMOVEL", "Imóveis", "01 Cadastros");
    Abrir();
    Escolher("Cadastros", "Pessoas");
    // A second field beside the one that Iniciar focuses: if the form were merely started anew,
    // `linha` would have the focus and the test would fail. It needs its own show() because its
    // parent is already visible.
    auto *segunda = new QLineEdit(menu->FormAtivo());
    segunda->show();
    segunda->setFocus();
    Escolher("Cadastros", "Imóveis");
    Teclar(Qt::Key_W, Qt::ControlModifier);
    EXPECT_TRUE(segunda->hasFocus());
}

TEST_F(Menu, AClosedWindowEndsAtOnceAndItsFieldsAreLeftNoMore)
{
    // This test needs a real data module with a table behind it, as it is about leaving a field
    // whose text was refused.
    constexpr const char *Toml = R"x(
Caption       = "Tipos de Imóvel"
ChavePrimaria = "CODIGOTPIMOVEL"
CommandText   = "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL, t_t.TIPOIMOVEL from TPIMOVEL t_t order by t_t.CODIGOTPIMOVEL"
[[Menus]]
Caption  = "Tipos de Imóvel"
Category = "01 Cadastros"
Modulo   = "realtymenu"
)x";
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (7, 1, 'Flat')");
    nRegisterClass({"TnMobDMTPIMOVEL", TnDeclaracao::Ler("TnMobDMTPIMOVEL", QString::fromUtf8(Toml)), FabricarDM<TnDMClientDataSet>});
    Registrar("TnMobDMPESSOA", "Pessoas", "01 Cadastros");
    Abrir();
    Escolher("Cadastros", "Tipos de Imóvel");
    auto &tipos = dynamic_cast<TnDMClientDataSet &>(menu->FormAtivo()->Modulo());
    int saidas = 0;
    tipos.Campo("TIPOIMOVEL").Definicao.OnExit = [&](TField &) { ++saidas; };
    tipos.EdFocusedField("TIPOIMOVEL");
    // The field takes a number, so "abc" is refused and a message is left at the field. The 2 then
    // replaces it and is stored. OnExit must have run once by then, for the accepted value and not
    // for the refused one.
    Adiantar("abc{Return}");
    Adiantar("2{Ctrl+S}");
    EXPECT_EQ(Valor("select TIPOIMOVEL from TPIMOVEL"), Variant(2));
    EXPECT_EQ(saidas, 1);
    Adiantar("{Ctrl+W}");
    EXPECT_EQ(Abas().count(), 0);
    EXPECT_EQ(saidas, 1) << "its message, which goes with it, would be sent away once more";

    Escolher("Cadastros", "Pessoas");
    ASSERT_EQ(ModuloDeTeste::Vivos, 1);
    // Closing has to end the modules itself: the window object still exists here, as `menu` owns
    // it until TearDown.
    EXPECT_TRUE(menu->close());
    EXPECT_EQ(ModuloDeTeste::Vivos, 0) << "the program ends now";
}

TEST_F(Menu, AClickOnAnotherTabTakesTheKeysFromAMenuThatWasGivenUp)
{
    Registrar("TnMobDMPESSOA", "Pessoas", "01 Cadastros");
    Registrar("TnMobDMIMOVEL", "Imóveis", "01 Cadastros");
    Abrir();
    Escolher("Cadastros", "Pessoas");
    Escolher("Cadastros", "Imóveis");
    // The click goes to the native window at a position mapped into it, so Qt finds the widget
    // below and moves the focus as it does for a real mouse. A click sent straight to a widget
    // would skip that.
    const auto clicar = [&](const QWidget &onde, const QRect &parte) {
        QTest::mouseClick(menu->windowHandle(), Qt::LeftButton, {}, onde.mapTo(menu.get(), parte.center()));
        QTest::qWait(1);
    };
    // Imóveis is in front at the start, so a click on tab 0 and then on tab 1 changes the page
    // each time.
    for (const int aba : {0, 1}) {
        clicar(*menu->menuBar(), menu->menuBar()->actionGeometry(menu->ProcurarMenuItem("Cadastros")));
        ASSERT_TRUE(QApplication::activePopupWidget());
        // Esc closes the popup but leaves the keys with the menu bar, which is the state that the
        // next click has to end.
        QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_Escape);
        ASSERT_TRUE(menu->menuBar()->hasFocus());
        clicar(*Abas().tabBar(), Abas().tabBar()->tabRect(aba));
        EXPECT_TRUE(static_cast<FormDeTeste *>(Abas().widget(aba))->linha->hasFocus());
    }
}

TEST_F(Menu, NoTabLeavesTheKeysInTheOneBeforeIt)
{
    Registrar("TnMobDMPESSOA", "Pessoas", "01 Cadastros");
    Registrar("TnMobDMIMOVEL", "Imóveis", "01 Cadastros");
    Abrir();
    Escolher("Cadastros", "Pessoas");
    QLineEdit *nome = static_cast<FormDeTeste *>(menu->FormAtivo())->linha;
    Escolher("Cadastros", "Imóveis");
    const QLineEdit *endereco = static_cast<FormDeTeste *>(menu->FormAtivo())->linha;
    for (const bool escondido : {false, true}) {
        // The first round disables the line, the second hides it. Either way the form can't hand
        // the focus to it and has to take it itself, or keys would still go to Imóveis.
        escondido ? nome->hide() : nome->setEnabled(false); // a rule may do so meanwhile
        Escolher("Cadastros", "Pessoas");
        EXPECT_TRUE(menu->FormAtivo()->hasFocus()) << escondido;
        Escolher("Cadastros", "Imóveis");
        EXPECT_TRUE(endereco->hasFocus());
        // Enabled again, so that the second round is about hiding alone.
        nome->setEnabled(true);
    }
}

TEST_F(Menu, NobodyIsRemindedInTheMiddleOfATextButSoonAfterIt)
{
    Registrar("TnMobDMPESSOA", "Pessoas", "01 Cadastros");
    Registrar("TnOrgDMAgenda", "Agenda", "02 Movimentos");
    Abrir();
    Escolher("Cadastros", "Pessoas");
    const QLineEdit *linha = static_cast<FormDeTeste *>(menu->FormAtivo())->linha;
    int avisos = 0;
    // The reminder opens a tab of its own and would take the focus away; that makes it visible if
    // it comes during typing.
    menu->LigarAvisos(
        [&] {
            ++avisos;
            Escolher("Movimentos", "Agenda");
        },
        0);
    menu->Sossego = 500;
    Adiantar("Vila");
    // Sends the timer's signal at once instead of waiting for it. The text has just been typed, so
    // the reminder must hold back now and come later without another push.
    QMetaObject::invokeMethod(&menu->nTimer, "timeout");
    EXPECT_EQ(avisos, 0);
    EXPECT_TRUE(QTest::qWaitFor([&] { return avisos > 0; }));
    EXPECT_TRUE(linha->hasFocus()) << "the text goes on";
    // 1200 against the 500 in Sossego leaves room for a second reminder to show itself, if the one
    // that was held back were also repeated.
    QTest::qWait(1200);
    EXPECT_EQ(avisos, 1);
}

TEST_F(Menu, AClosedWindowIsOpenedAgainAtOnce)
{
    Registrar("TnMobDMPESSOA", "Pessoas", "01 Cadastros", "ShortCutStr = \"Ctrl+Shift+P\"");
    Abrir();
    // All keys are given in one go, with no step of the test between them. The "a" must reach the
    // line of the second window, not the closed one or the menu.
    Adiantar("{Ctrl+Shift+P}{Ctrl+W}{Ctrl+Shift+P}a");
    ASSERT_EQ(Abas().count(), 1);
    EXPECT_EQ(static_cast<FormDeTeste *>(menu->FormAtivo())->linha->text(), "a");
}

TEST_F(Menu, AClassThatIsntThereIsToldAndNothingElseHappens)
{
    struct ComBotoes : TnFrmMenuMirvane {
        void CriarBtnToolBar() override
        {
            // One of these classes is registered and the other isn't. Only the button of the first
            // may be seen.
            CriarToolButtonMain("TnMobDMPESSOA", "Cadastro de Pessoas", true);
            CriarToolButtonMain("TnOutroDMAgenda", "Agenda", false);
        }
    };
    Registrar("TnMobDMPESSOA", "Pessoas", "01 Cadastros");
    Abrir<ComBotoes>();
    QStringList visiveis;
    for (QAction *botao : menu->findChild<QToolBar *>()->actions())
        if (botao->isVisible() && !botao->isSeparator())
            visiveis << botao->text();
    EXPECT_EQ(visiveis, QStringList{"Cadastro de Pessoas"});

    TnRespostas respostas;
    TnAction acao{.Caption = "Agenda", .Classe = "TnOutroDMAgenda"};
    menu->actShowForm(acao);
    ASSERT_EQ(respostas.Perguntas.size(), 1);
    EXPECT_TRUE(respostas.Perguntas[0].startsWith("Agenda não está disponível"));
    // The missing class opened no tab, so the single tab counted below comes from this button.
    menu->findChild<QToolBar *>()->actions().at(1)->trigger();
    EXPECT_EQ(Abas().count(), 1);
}

TEST_F(Menu, AMissingSelectionIsAskedForFirstAndRemembered)
{
    // The extra text begins a second [[Menus]] table, so the class has two entries with different
    // Modulo.
    Registrar("TnMobDMIMOVEL", "Imóveis", "01 Cadastros", "[[Menus]]\nCaption = \"x\"\nModulo = \"nLoc\"");
    struct ComEmpresa : TnFrmMenuMirvane {
        // The name is written here in another case than in the action below; both mean the same
        // selection.
        ComEmpresa() { actTnDMSelecao.VerificaSelecao = "CodigoEscrit"; }
        void PegarNomeEmpresa() override { Nome = ExternalVar("pCodigoEscrit"); }
        QString Nome;
    };
    auto &janela = Abrir<ComEmpresa>();
    TnAction &acao = *MainAction("actTnMobDMIMOVEL");
    acao.VerificaSelecao = "CODIGOESCRIT";
    // Has to be called before the dialog is opened, as opening blocks until it closes; the timer
    // then fires inside the dialog's own event loop. It waits until the focus is in the dialog,
    // and it captures by value because responder has returned by then.
    const auto responder = [](const QString &codigo, int tecla) {
        QTimer::singleShot(20, [=] {
            ASSERT_TRUE(QTest::qWaitFor([] {
                return QApplication::activeModalWidget() && QApplication::activeModalWidget()->isAncestorOf(QApplication::focusWidget());
            }));
            QWidget *linha = QApplication::focusWidget();
            QTest::keyClicks(linha, codigo);
            QTest::keyClick(linha, Qt::Key(tecla));
        });
    };
    responder("", Qt::Key_Escape);
    menu->actShowForm(acao);
    EXPECT_EQ(Abas().count(), 0) << "without an office the module stays closed";

    responder("7", Qt::Key_Return);
    menu->actShowForm(acao);
    EXPECT_EQ(Abas().count(), 1);
    EXPECT_EQ(janela.Nome, "7");

    // Another office: open modules hear of it.
    auto &modulo = static_cast<ModuloDeTeste &>(menu->FormAtivo()->Modulo());
    responder("8", Qt::Key_Return);
    Teclar(Qt::Key_F7);
    EXPECT_EQ(janela.Nome, "8");
    // One notice only: when 7 was chosen the module wasn't open yet, so it hears of the 8 alone.
    EXPECT_EQ(modulo.Avisos, QStringList{"CodigoEscrit"});

    // With an office, the choice begins at the period.
    responder("10032024", Qt::Key_Return);
    // The office 8 is already known, so the typed text goes to the date: 10032024 is read as 10
    // March 2024.
    janela.Selecionar("CodigoEscrit;DataLcto_MAIORIGUAL");
    EXPECT_EQ(Selecao().Param("DataLcto_MAIORIGUAL").AsDateTime(), EncodeDate(2024, 3, 10));
    EXPECT_EQ(janela.Nome, "8");
    // Office and beginning are both set, so the 5 goes to the end of the period. 5 March lies
    // before the beginning on 10 March, so it becomes 5 April.
    responder("5", Qt::Key_Return);
    janela.Selecionar("CodigoEscrit;DataLcto_MAIORIGUAL;DataLcto_MENORIGUAL");
    EXPECT_EQ(Selecao().Param("DataLcto_MENORIGUAL").AsDateTime(), EncodeDate(2024, 4, 5)) << "the first one from the beginning on";

    menu.reset();
    // Emptying the selection shows that the 8 below comes from what was remembered, not from
    // values still in memory.
    Selecao().LimparSelecao();
    EXPECT_EQ(Abrir<ComEmpresa>().Nome, "8") << "the next start goes on with it";
}

TEST_F(Menu, BehindTheChoiceOfAnOfficeOneTypesItsNewRecordFromTheStart)
{
    Executar("create table FICHA (CODIGOESCRIT integer not null, CODIGO integer not null, NOME varchar(40), OBS varchar(40), "
             "primary key (CODIGOESCRIT, CODIGO))");
    Executar("insert into FICHA values (7, 1, 'Ana', null)");
    // The office is hidden and follows from the selection, and CODIGO is counted up and disabled.
    // So NOME is the first field in which a new record can be typed.
    nRegisterClass({"TnMobDMFICHA", TnDeclaracao::Ler("TnMobDMFICHA", R"x(
Caption         = "Fichas"
ChavePrimaria   = "CODIGOESCRIT;CODIGO"
CommandText     = "select t_t.CODIGOESCRIT, t_t.CODIGO, t_t.NOME, t_t.OBS from FICHA t_t order by t_t.CODIGO"
VerificaSelecao = "CODIGOESCRIT"
[[Menus]]
Caption  = "Fichas"
Category = '01 Cadastros'
Modulo   = "realtymenu"
[Fields.CODIGOESCRIT]
Visible = false
[Fields.CODIGO]
AutoIncrementar = true
Enabled         = false
)x"),
                    FabricarDM<TnDMClientDataSet>});
    struct ComEmpresa : TnFrmMenuMirvane {
        ComEmpresa() { actTnDMSelecao.VerificaSelecao = "CodigoEscrit"; }
    };
    Abrir<ComEmpresa>();
    Selecao().SetParam("CodigoEscrit", 7); // whatever the last start has left
    menu->actShowForm(*MainAction("actTnMobDMFICHA"));
    // Each row names the office to change to, whether Ctrl+N comes before, and the name typed
    // afterwards. A new record asked for with Ctrl+N carries over to the next office, even through
    // the empty office 9: that is how Ivo gets into 7. One that begins merely because the office
    // has no rows doesn't, so the last change from 9 to 7 shows Ana.
    const struct {
        const char *escritorio;
        bool nova;
        const char *nome;
    } casos[] = {{"8", false, "Bia"}, {"7", true, "Rui"}, {"8", true, "Eva"}, {"9", true, ""},
                 {"7", false, "Ivo"}, {"9", false, ""},   {"7", false, ""}};
    for (const auto &caso : casos) {
        if (caso.nova)
            Teclar(Qt::Key_N, Qt::ControlModifier);
        Teclar(Qt::Key_Tab); // further down than the next record begins
        // `caso` may be captured by reference: the F7 below doesn't return until the dialog is
        // closed, which happens within the same round.
        QTimer::singleShot(20, [&] {
            ASSERT_TRUE(QTest::qWaitFor([] {
                return QApplication::activeModalWidget() && QApplication::activeModalWidget()->isAncestorOf(QApplication::focusWidget());
            }));
            QTest::keyClicks(QApplication::focusWidget(), caso.escritorio);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        });
        Teclar(Qt::Key_F7);
        menu->activateWindow();
        // Here only the office changes; whatever record has begun is left untouched for the next
        // round.
        if (!*caso.nome)
            continue;
        ASSERT_TRUE(QTest::qWaitFor([] { return qobject_cast<QLineEdit *>(QApplication::focusWidget()) != nullptr; })) << caso.nome;
        QTest::keyClicks(QApplication::focusWidget(), caso.nome);
        Teclar(Qt::Key_S, Qt::ControlModifier);
    }
    // CODIGO rises with each record of an office, so within an office the names stand in the order
    // in which they were typed.
    EXPECT_EQ(
        Valor("select list(CODIGOESCRIT || NOME) from (select CODIGOESCRIT, NOME from FICHA order by CODIGOESCRIT, CODIGO)").AsString(),
        "7Ana,7Rui,7Ivo,8Bia,8Eva");
    EXPECT_EQ(static_cast<TnDMClientDataSet &>(menu->FormAtivo()->Modulo()).Campo("NOME").AsString(), "Ana")
        << "behind an office without any, the rows are seen";
}

TEST_F(Menu, AnErrorInAnEventHandlerIsShownAndWorkGoesOn)
{
    Abrir();
    TnRespostas respostas;
    // The exception leaves a function that the event loop has called, so no code of the test can
    // catch it; the application object has to turn it into a message.
    QTimer::singleShot(0, menu.get(), [] { throw Exception("O arquivo sumiu."); });
    EXPECT_TRUE(QTest::qWaitFor([&] { return !respostas.Perguntas.isEmpty(); }));
    EXPECT_EQ(respostas.Perguntas, QStringList{"O arquivo sumiu."});
    EXPECT_TRUE(menu->isVisible());
}
