/*
 * Drives record forms through simulated mouse and keyboard input and checks what then stands in
 * the FICHA table. The fixture registers one set of fields under two names, so a test can run the
 * same steps on a form with separate controls and on a grid. Abrir puts the row back to known
 * values and shows the form, Controle reaches a field's editor, Ctrl+S stores, and Gravada reads
 * the row back as one string. Other tests look at the focus, the marked text or the notice on the
 * form instead. Input mostly goes to native windows, so Qt's own choice of receiver is tested too.
 */
#include "nDBGrid.h"
#include "nDialogos.h"
#include "nDialogosQt.h"
#include "nFraControle.h"
#include "nFrmCadGrid.h"
#include "nPessoaNoForm.h"
#include "nTeclasAdiantadas.h"
#include <QClipboard>
#include <QComboBox>
#include <QContextMenuEvent>
#include <QLineEdit>
#include <QScrollArea>
#include <QScrollBar>
#include <QTableView>
#include <QTimer>
#include <QToolButton>

namespace {

/// A field of every kind; the same once with a control for each, once in the cells of a grid.
const char *const Fichas = R"x(
Caption       = "Fichas"
ChavePrimaria = "CODIGO"
CommandText   = "select t_t.CODIGO, t_t.NOME, t_t.VALOR, t_t.DIA, t_t.TIPO, t_t.IMOVEL, t_t.ATIVO from FICHA t_t order by t_t.CODIGO"
[Fields.CODIGO]
AutoIncrementar = true
Enabled         = false
[Fields.TIPO]
NomesValores = ["Casa=0", "Chácara=1", "Flat=2", "Loja=3", "Sala=4"]
[Fields.IMOVEL]
LinkLookupDataSetNome = "TnMobDCTPIMOVEL"
LinkLookupKeyFields   = "CODIGOTPIMOVEL"
LinkLookupResultField = "DSTPIMOVEL"
LinkLookupPesquisa    = "DSTPIMOVEL"
[Fields.ATIVO]
NomesValores = ["Sim=1", "Não=0"]
)x";

// The data set that IMOVEL looks its values up in. It has to be registered under the name in
// LinkLookupDataSetNome, and its window is the modal grid from which the mouse test picks an
// entry.
const char *const Tipos = R"x(
Caption       = "Tipos de Imóvel"
ChavePrimaria = "CODIGOTPIMOVEL"
TipoObjeto    = 2
TipoForm      = "ntfConGrid"
CommandText   = "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL from TPIMOVEL t_t order by t_t.CODIGOTPIMOVEL"
)x";

// Fixture that owns one module and the form showing it. The form works on the module, so wherever
// both go, the form goes first.
class Controles : public PessoaNoForm {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        InstalarDialogos();
        // Abrir inserts by position, without column names, so the order of the columns here must
        // match its values.
        Executar(
            "create table FICHA (CODIGO integer not null primary key, NOME varchar(20), VALOR numeric(15,2), DIA date, TIPO smallint, IMOVEL integer, ATIVO char(1))");
        // FICHA starts out with 7, "Flat"; choosing "Galpão" therefore has to store 8. "Flat" is
        // also an entry of TIPO, where it stands for 2.
        for (const char *tipo : {"7, 1, 'Flat'", "8, 1, 'Galpão'", "9, 1, 'Loja'"})
            Executar(QString("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (%1)").arg(QString::fromUtf8(tipo)));
        Registrar<TnDMClientDataSet>("TnMobDMFICHA", Fichas);
        // TipoForm is put in front because a key that came after a [Fields...] heading would
        // belong to that field.
        Registrar<TnDMClientDataSet>("TnMobDMFICHAGRADE", (QByteArray("TipoForm = \"ntfCadGrid\"\n") + Fichas).constData());
        Registrar<TnDMClientDataSet>("TnMobDCTPIMOVEL", Tipos);
    }
    void TearDown() override
    {
        // The form goes before the module that it shows, and both go before their classes are
        // forgotten and the database is taken down.
        form.reset();
        modulo.reset();
        EsquecerClasses();
        BancoDeTeste::TearDown();
    }

    /// The record that is to be changed, in a form or in a row of a grid.
    void Abrir(bool grade)
    {
        // The old form and module are dropped before the row is replaced, so nothing of the last
        // round is carried over into the next.
        form.reset();
        modulo.reset();
        Executar("delete from FICHA");
        // Gravada gives this row as "Eva|1500.00|2026-07-15|0|7|0"; the expected strings in the
        // tests differ from it just where something was changed.
        Executar("insert into FICHA values (1, 'Eva', 1500, '2026-07-15', 0, 7, '0')");
        modulo = CriarDMNovo<TnDMClientDataSet>(grade ? "TnMobDMFICHAGRADE" : "TnMobDMFICHA");
        form = Mostrar<TnFrmCadastro>(*modulo);
    }
    static std::string Gravada()
    {
        // CODIGO is left out. Joining with || gives null as soon as one column is null, so this
        // suits a row with all its columns filled; tests with a second record, which has no DIA,
        // query a single column instead.
        return Valor("select NOME || '|' || VALOR || '|' || DIA || '|' || TIPO || '|' || IMOVEL || '|' || ATIVO from FICHA")
            .AsString()
            .toStdString();
    }

    /// As the desktop brings it, to whatever lies there now.
    static void Clicar(const QWidget &alvo, QPoint onde, bool duas = false)
    {
        // The event goes to the native window and not to the widget, so Qt itself finds out which
        // widget lies at that place. Sending it to alvo would hide the very mistakes in focus and
        // popups that are looked for here.
        QWindow *janela = alvo.window()->windowHandle();
        onde = alvo.mapTo(alvo.window(), onde);
        QTest::mouseMove(janela, onde);
        duas ? QTest::mouseDClick(janela, Qt::LeftButton, {}, onde) : QTest::mouseClick(janela, Qt::LeftButton, {}, onde);
        // Work that the click has queued, such as a change of focus, is done before the caller
        // looks at the result.
        QCoreApplication::processEvents();
    }
    static void Clicar(const QWidget &alvo, bool duas = false) { Clicar(alvo, alvo.rect().center(), duas); }
    static void ClicarItem(const QAbstractItemView &lista, const QString &texto, bool duas = false)
    {
        // Searches row by row and clicks the first entry with exactly this text. visualRect counts
        // from the viewport, hence the click goes there and not to the view.
        const QAbstractItemModel &itens = *lista.model();
        for (int linha = 0; linha < itens.rowCount(); ++linha)
            for (int coluna = 0; coluna < itens.columnCount(); ++coluna)
                if (const QModelIndex item = itens.index(linha, coluna); item.data().toString() == texto)
                    return Clicar(*lista.viewport(), lista.visualRect(item).center(), duas);
        ADD_FAILURE() << texto.toStdString();
    }
    /// Whoever clicks has let the button go before he reads the message that this opens. Answers how many there were.
    int ClicarComMensagem(const TField &campo, bool noBotao = false)
    {
        // The control is found by the address of its field, not by a name: a master and its detail
        // can both have a VALOR. The field must have a control in the form, since alvo is used
        // unchecked below.
        const QWidget *alvo = nullptr;
        for (const QWidget *parte : form->findChildren<QWidget *>())
            if (const auto *controle = dynamic_cast<const TnFraControle *>(parte); controle && &controle->Campo() == &campo)
                alvo = noBotao ? controle->findChild<QToolButton *>() : controle->focusProxy();
        QWindow *janela = form->windowHandle();
        // Taken before the press, because the release has to come to the same place even if the
        // form has changed by then.
        const QPoint onde = alvo->mapTo(form.get(), alvo->rect().center());
        int lidas = 0;
        QTimer leitor;
        // A message opened by the press runs its own event loop inside mousePress. The timer fires
        // in that loop, lets the button go and closes the message, and thereby lets mousePress
        // return.
        QObject::connect(&leitor, &QTimer::timeout, [&] {
            if (QWidget *mensagem = QApplication::activeModalWidget()) {
                ++lidas;
                QTest::mouseRelease(janela, Qt::LeftButton, {}, onde);
                mensagem->close();
            }
        });
        leitor.start(20);
        QTest::mousePress(janela, Qt::LeftButton, {}, onde);
        // Gives a message that opens just after the press the time to appear and to be read by the
        // timer, which looks every 20 ms.
        QTest::qWait(50);
        return lidas;
    }
    /// The control of a field; that of a cell opens at the second click, and a tick takes the first.
    QWidget &Controle(const char *campo, int cliques = 2)
    {
        // A form with separate controls has the widget ready, so nothing is clicked and cliques
        // has no effect.
        if (const auto *ficha = dynamic_cast<TnFrmCadScrollBox *>(form.get()))
            return *ficha->PegarFraControl(modulo->Campo(campo))->focusProxy();
        // In a grid the column is found by the caption in its header, which must be the field's
        // own, and the clicks go to the first row. What has the focus afterwards is the answer:
        // after one click that is the grid itself, after two the editor in the cell.
        auto &grid = *form->findChild<TnDBGrid *>();
        for (int coluna = 0; coluna < grid.model()->columnCount(); ++coluna)
            if (grid.model()->headerData(coluna, Qt::Horizontal).toString() == modulo->Campo(campo).Caption())
                for (int vez = 0; vez < cliques; ++vez)
                    Clicar(*grid.viewport(), grid.visualRect(grid.model()->index(0, coluna)).center());
        return *ComFoco();
    }

    // Declared before the form, as members are destroyed in reverse order and the form must go
    // first.
    TnDMPtr<TnDMClientDataSet> modulo;
    std::unique_ptr<TnFrmCadastro> form;
};

}

// Changes six fields with the mouse, typing only the name and the amount, and stores them
// together. The same row has to come out of the form and of the grid.
TEST_F(Controles, EachTakesWhatIsChosenByMouse)
{
    for (const bool grade : {false, true}) {
        Abrir(grade);
        Clicar(Controle("NOME"), true);
        Letras("Rui");
        // In the grid the two clicks of Controle have already opened the cell with its value
        // marked. In the form a click has to mark it, or 50 would be added to the old number.
        if (QWidget &valor = Controle("VALOR"); !grade)
            Clicar(valor);
        Letras("50");
        Clicar(*Controle("DIA").findChild<QToolButton *>());
        ASSERT_TRUE(QApplication::activePopupWidget());
        // The view can also show 9 August in its last row; the search from the top meets 9 July
        // first.
        ClicarItem(*QApplication::activePopupWidget()->findChild<QTableView *>("qt_calendar_calendarview"), "9");
        QWidget &tipo = Controle("TIPO");
        Clicar(tipo);
        QTest::qWait(QApplication::doubleClickInterval()); // a list that has just opened takes no click yet
        ClicarItem(*static_cast<QComboBox &>(tipo).view(), "Flat");
        // The timer must be set before the click: the lookup window is modal, and the click
        // doesn't return until an entry in it has been chosen.
        QTimer::singleShot(200, [] { ClicarItem(*QApplication::activeModalWidget()->findChild<TnDBGrid *>(), "Galpão", true); });
        Clicar(*Controle("IMOVEL").findChild<QToolButton *>());
        if (grade) {
            // One click is enough to turn "0" into "1", as a tick has no editor to open.
            Controle("ATIVO", 1);
        } else {
            QWidget &ativo = Controle("ATIVO");
            Clicar(ativo);
            QTest::qWait(QApplication::doubleClickInterval());
            ClicarItem(*static_cast<QComboBox &>(ativo).view(), "Sim");
        }
        Tecla(Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(Gravada(), "Rui|50.00|2026-07-09|2|8|1") << grade;
    }
}

TEST_F(Controles, EachTakesWhatIsChosenByKeysHoweverQuick)
{
    // The sequences lead to the same row by different ways. In the calendar, {Up} goes from the
    // 15th to the 8th and {Right} on to the 9th; "090726" types that date. {Down}{Down} leads from
    // Casa over Chácara to Flat, as "fl" does. For IMOVEL, one {Down} from Flat, the letters "gal"
    // or the code 8 all give Galpão. In the grid {End} goes to ATIVO, the last column, and {Space}
    // ticks it; in the form "s" chooses Sim.
    const std::vector<std::pair<bool, QString>> casos = {
        {false,
         "{F2}Rui{Return}50{Return}{F4}{Up}{Right}{Return}{Return}{F4}{Down}{Down}{Return}{Return}{F4}{Down}{Return}{Return}s{Ctrl+S}"},
        {false, "{F2}Rui{Return}50{Return}{F4}090726{Return}fl{Return}gal{Return}s{Ctrl+S}"},
        {true,
         "Rui{Return}50{Return}{F4}{Up}{Right}{Return}{Return}{F4}{Down}{Down}{Return}{Return}{F4}{Down}{Return}{Ctrl+S}{End}{Space}{Ctrl+S}"},
        {true, "Rui{Return}50{Return}{F4}090726{Return}fl{Return}gal{Ctrl+S}{End}{Space}{Ctrl+S}"},
        // Tab and commands lead out of an open list or calendar, with what is marked there.
        {false, "{F2}Rui{Tab}50{Tab}{F4}{Up}{Right}{Tab}{F4}{Down}{Down}{Tab}8{Tab}{F4}s{Ctrl+S}"},
        {false, "{F2}Rui{Tab}{Tab}{F4}{Up}{Right}{Shift+Tab}50{Tab}{Tab}{F4}fl{Shift+Tab}{F4}{Tab}{Tab}8{Tab}{F4}s{Ctrl+S}"},
        {true, "Rui{Tab}50{Tab}{F4}{Up}{Right}{Tab}{F4}fl{Tab}gal{Ctrl+S}{End}{Space}{Ctrl+S}"},
        {true, "Rui{Ctrl+S}{Right}{Right}{F4}{Up}{Right}{Ctrl+S}{Right}{F4}fl{Tab}gal{Ctrl+S}{End}{Space}{Home}{Right}{Right}50{Ctrl+S}"},
    };
    // Each sequence runs through TeclarDevagar and through Adiantar, from a fresh row each time;
    // how fast the keys come must make no difference to what is stored.
    for (const auto &[grade, teclas] : casos)
        for (const bool adiante : {false, true}) {
            Abrir(grade);
            adiante ? Adiantar(teclas) : TeclarDevagar(teclas);
            EXPECT_EQ(Gravada(), "Rui|50.00|2026-07-09|2|8|1") << teclas.toStdString() << adiante;
        }
}

// Opens, closes and opens again the list or calendar, then leaves it by a click on NOME. That
// click must both close the popup and do its work in NOME.
TEST_F(Controles, TheClickThatLeavesAnOpenListOrCalendarReachesWhatItMeets)
{
    for (const bool grade : {false, true})
        for (const char *campo : {"TIPO", "DIA"}) {
            Abrir(grade);
            QWidget &aberto = Controle(campo);
            // The list opens by a click on the field itself, the calendar by its button; the first
            // letter of the name tells them apart.
            const auto abrir = [&] { Clicar(*campo == 'T' ? aberto : *aberto.findChild<QToolButton *>()); };
            abrir();
            ASSERT_TRUE(QApplication::activePopupWidget()) << campo << grade;
            abrir();
            EXPECT_FALSE(QApplication::activePopupWidget()) << "a click on the field itself only closes it: " << campo << grade;
            abrir();
            Clicar(Controle("NOME"), true);
            EXPECT_FALSE(QApplication::activePopupWidget());
            Letras("Flora");
            Tecla(Qt::Key_S, Qt::ControlModifier);
            // Just the name has changed: a list or calendar that is left by a click hands over
            // nothing here, as nothing in it was chosen.
            EXPECT_EQ(Gravada(), "Flora|1500.00|2026-07-15|0|7|0") << campo << grade;
        }
}

// Moves the pointer across an open list and then leaves by a click or straight away by Ctrl+S. An
// entry marked by a key counts, one merely passed over doesn't: without a letter TIPO stays 0,
// with "f" it becomes 2, Flat.
TEST_F(Controles, WhatThePointerHasPassedOverInAListIsNoChoice)
{
    for (const auto &[letra, gravada] : {std::pair("", "0"), {"f", "2"}})
        for (const bool clique : {false, true}) {
            Abrir(false);
            QWidget &tipo = Controle("TIPO");
            Clicar(tipo);
            const QWidget &lista = *QApplication::activePopupWidget();
            Adiantar(letra);
            // The first three places lie inside the list, the last one 30 pixels below it, so the
            // pointer also leaves the list.
            for (const int y : {15, 35, 55, lista.height() + 30})
                QTest::mouseMove(lista.windowHandle(), {20, y});
            QCoreApplication::processEvents();
            if (clique)
                Clicar(Controle("NOME"));
            Adiantar("{Ctrl+S}");
            EXPECT_EQ(Gravada(), std::string("Eva|1500.00|2026-07-15|") + gravada + "|7|0") << letra << clique;
        }
}

/// A slow desktop brings the end of a click with the place where the pointer is by then.
TEST_F(Controles, TheClickThatOpensAListChoosesNothingInIt)
{
    // With a delay of 1 ms the release still belongs to the click that opened the list, which
    // stays open until Chácara, 1, is clicked. After 300 ms the release is a choice by itself and
    // gives Flat, 2.
    for (const auto &[demora, gravado] : {std::pair(1, "1"), {300, "2"}}) { // who holds the button down goes to an entry
        Abrir(false);
        auto &tipo = static_cast<QComboBox &>(Controle("TIPO"));
        QWindow *janela = form->windowHandle();
        QTest::mousePress(janela, Qt::LeftButton, {}, tipo.mapTo(form.get(), tipo.rect().center()));
        const auto &itens = *tipo.view();
        // Row 3 is Flat, value 2, so one entry stands before Casa and a row is one more than its
        // value.
        const QPoint onde = itens.viewport()->mapToGlobal(itens.visualRect(itens.model()->index(3, 0)).center());
        QTest::mouseRelease(janela, Qt::LeftButton, {}, form->mapFromGlobal(onde), demora);
        EXPECT_EQ(QApplication::activePopupWidget() != nullptr, demora == 1);
        if (QApplication::activePopupWidget())
            ClicarItem(itens, QString::fromUtf8("Chácara"));
        Tecla(Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(Gravada(), std::string("Eva|1500.00|2026-07-15|") + gravado + "|7|0");
    }
}

/// While the program is at work, the desktop doesn't know yet that the list has closed.
TEST_F(Controles, AClickThatStillComesToAListThatHasClosedReachesWhatItMeets)
{
    Abrir(false);
    auto &tipo = static_cast<QComboBox &>(Controle("TIPO"));
    Clicar(tipo);
    QTest::qWait(QApplication::doubleClickInterval());
    // Kept while the list is open, because activePopupWidget no longer gives it once an entry has
    // been chosen.
    const QWidget &lista = *QApplication::activePopupWidget();
    ClicarItem(*tipo.view(), "Flat");
    const QWidget &nome = Controle("NOME");
    // The click is sent to the window of the closed list, with the place of NOME converted to that
    // window's coordinates, and has to be passed on to NOME.
    QTest::mouseClick(lista.windowHandle(), Qt::LeftButton, {}, lista.mapFromGlobal(nome.mapToGlobal(nome.rect().center())));
    Letras("Sara");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // A click into a text marks nothing, so "Sara" is added behind "Eva".
    EXPECT_EQ(Gravada(), "EvaSara|1500.00|2026-07-15|2|7|0");
}

// A second click can follow the first so quickly that it was still meant for the list. It must not
// give the focus to the field that appears where the entry was.
TEST_F(Controles, TheSecondOfTwoQuickClicksDoesntReachWhatLiesBeneath)
{
    Abrir(false);
    QWidget &tipo = Controle("TIPO");
    Clicar(tipo);
    QTest::qWait(QApplication::doubleClickInterval());
    QWidget &lista = *QApplication::activePopupWidget();
    const auto &itens = *static_cast<QComboBox &>(tipo).view();
    // Row 2 is Chácara, whose value 1 is checked after both rounds.
    const QPoint onde = itens.viewport()->mapToGlobal(itens.visualRect(itens.model()->index(2, 0)).center());
    QLineEdit abaixo(form.get());
    // Puts a field of 40 by 20 pixels with its centre where the entry lies, so the second click at
    // the same point would meet it.
    abaixo.setGeometry(QRect(form->mapFromGlobal(onde) - QPoint(20, 10), QSize(40, 20)));
    abaixo.show();
    for (const bool depressa : {true, false}) {
        QTest::mouseClick(lista.windowHandle(), Qt::LeftButton, {}, lista.mapFromGlobal(onde));
        // QTest moves its clock on by the double-click interval after a click, so that two never
        // make a double one. Taking back all but 100 ms makes the next click a quick one; in the
        // other round it comes late and does reach the field.
        if (depressa)
            QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval - 100;
        QTest::mouseClick(form->window()->windowHandle(), Qt::LeftButton, {}, form->window()->mapFromGlobal(onde));
        EXPECT_EQ(abaixo.hasFocus(), !depressa);
        EXPECT_EQ(modulo->Campo("TIPO").AsInteger(), 1);
        // Opens the list again for the next round; the Escape below closes the one that the last
        // round leaves open.
        Clicar(tipo);
        QTest::qWait(QApplication::doubleClickInterval());
    }
    Tecla(Qt::Key_Escape);
}

// One click chooses a cell without opening it, and typing then replaces its value. Tab must go on
// to VALOR and Shift+Tab back to NOME rather than leave the grid for the neighbouring field.
TEST_F(Controles, InAGridTabStaysInTheRowAndTwoClicksOpenACellWithAllOfItsValue)
{
    Abrir(true);
    QLineEdit vizinho(form.get()); // would be the next one to get the keys
    vizinho.show();
    auto &grid = *form->findChild<TnDBGrid *>();
    Controle("NOME", 1);
    EXPECT_TRUE(grid.hasFocus());
    Adiantar("{Tab}50{Ctrl+S}");
    EXPECT_EQ(Gravada(), "Eva|50.00|2026-07-15|0|7|0");
    Adiantar("{Shift+Backtab}Ivo{Ctrl+S}");
    EXPECT_EQ(Gravada(), "Ivo|50.00|2026-07-15|0|7|0");
    // Two clicks open the cell with 50,00 marked, so 70 replaces it instead of being added to it.
    Controle("VALOR");
    Adiantar("70{Ctrl+S}");
    EXPECT_EQ(Gravada(), "Ivo|70.00|2026-07-15|0|7|0") << "also where the cursor stood already";
}

TEST_F(Controles, AKeyThatACellHasNoUseForGoesOnFromTheGrid)
{
    for (const char *campo : {"NOME", "DIA", "TIPO", "IMOVEL"})
        for (const int cliques : {1, 2}) { // chosen, or open
            Abrir(true);
            Controle(campo, cliques);
            // Plain F2 and F4 have a use in these controls. With Ctrl or Alt the same keys, and F5
            // and W, must open no list or calendar, whether the cell is merely chosen or open.
            for (const Qt::Key tecla : {Qt::Key_F2, Qt::Key_F4, Qt::Key_F5, Qt::Key_W})
                for (const auto com : {Qt::ControlModifier, Qt::AltModifier}) {
                    Tecla(tecla, com);
                    EXPECT_FALSE(QApplication::activePopupWidget()) << campo;
                }
        }
}

// Sending the focus to a tick from the program must leave it with the grid and not with an editor.
// A single {Space} then turns "0" into "1", which would fail if the cell had been opened.
TEST_F(Controles, ARefusedTickStaysOne)
{
    Abrir(true);
    modulo->EdFocusedField("ATIVO");
    EXPECT_TRUE(form->findChild<TnDBGrid *>()->hasFocus());
    Adiantar("{Space}{Ctrl+S}");
    EXPECT_EQ(Gravada(), "Eva|1500.00|2026-07-15|0|7|1");
}

// After a refusal the next digits replace what was typed, while {Backspace} corrects it from the
// end. 30 February is replaced as a whole; "280220261" has one digit too many and becomes 28022026
// when the last one is removed.
TEST_F(Controles, WhatIsRefusedIsTypedAnewOrCorrectedFromItsEnd)
{
    for (const char *teclas : {"30022026{Tab}28022026{Ctrl+S}", "280220261{Tab}{Backspace}{Ctrl+S}"}) {
        Abrir(false);
        Controle("DIA").setFocus();
        Adiantar(teclas);
        EXPECT_EQ(Gravada(), "Eva|1500.00|2026-02-28|0|7|0") << teclas;
    }
    // The same by a click: it is refused too, so the new date goes to DIA and NOME stays "Eva".
    Controle("DIA").setFocus();
    Adiantar("30022026");
    Clicar(Controle("NOME"));
    Adiantar("27022026{Ctrl+S}");
    EXPECT_EQ(Gravada(), "Eva|1500.00|2026-02-27|0|7|0");
    Controle("VALOR").setFocus();
    Adiantar("Lia{Tab}{Backspace}12{Ctrl+S}"); // a name goes whole
    EXPECT_EQ(Gravada(), "Eva|12.00|2026-02-27|0|7|0");
}

// Follows the notice through three situations: clicked away, kept until another record comes, and
// shown in a window with hardly any room.
TEST_F(Controles, TheReasonOfARefusalIsInSightAndGoesWithItsRecordOrAClick)
{
    Abrir(false);
    // Looked up anew at each use, because Abrir replaces the form and with it the label.
    const auto aviso = [&] { return form->findChild<QLabel *>("aviso"); };
    Controle("DIA").setFocus();
    Adiantar("310226{Tab}");
    Clicar(*aviso());
    Clicar(*aviso());
    EXPECT_EQ(QApplication::focusWidget(), &Controle("DIA")) << "not what lies beneath";
    EXPECT_TRUE(QTest::qWaitFor([&] { return aviso()->isHidden(); }));
    Tecla(Qt::Key_Escape);

    Controle("NOME").setFocus();
    // The name has 23 characters and the column takes 20, so the last three are left out; the x
    // typed at the end finds no room either.
    Adiantar("Maria da Conceição Lima{Ctrl+S}{End}x"); // nothing of it fits
    EXPECT_EQ(Aviso(*form), "Cabem 20 caracteres; o resto ficou de fora.");
    // Going to the next field leaves the notice standing; {Ctrl+N} takes it away.
    Adiantar("{Tab}");
    EXPECT_NE(Aviso(*form), "");
    Adiantar("{Ctrl+N}");
    EXPECT_EQ(Aviso(*form), "");

    Abrir(false);
    form->resize(400, 185);
    QWidget &dia = Controle("DIA");
    dia.setFocus();
    QWidget *parte = &dia;
    // Goes up from the field to the scroll area around it; DIA must lie in one, or the loop would
    // run past the top window.
    while (!qobject_cast<QScrollArea *>(parte))
        parte = parte->parentWidget();
    auto &rolagem = static_cast<QScrollArea &>(*parte);
    // Starting from the top and asking for no margin brings the field just barely into view, which
    // leaves the notice the least room beside it.
    rolagem.verticalScrollBar()->setValue(0);
    rolagem.ensureWidgetVisible(&dia, 0, 0);
    Adiantar("310226{Tab}");
    EXPECT_NE(Aviso(*form), "");
    // The visible part must be as large as the label itself, so no edge of the notice may be cut
    // off.
    EXPECT_EQ(aviso()->visibleRegion().boundingRect(), aviso()->rect());
}

// "Ana" becomes the field's value when Tab leaves it. Ctrl+Z after " Lia" has to go back to that
// value and not to the empty one of the new record.
TEST_F(Controles, CtrlZLeavesWhatTheFieldHeldBefore)
{
    Abrir(false);
    modulo->Dados().Append();
    Controle("NOME").setFocus();
    Adiantar("Ana{Tab}{Shift+Tab}{End} Lia{Ctrl+Z}");
    // Joins the value in the module and the text in the control, so one comparison shows that both
    // are "Ana".
    EXPECT_EQ(modulo->Campo("NOME").AsString() + static_cast<QLineEdit &>(Controle("NOME")).text(), "AnaAna");
}

// The first click marks a number, a date or a code completely, the second sets the cursor, and
// after typing a click no longer marks anything. A name is never marked by a single click, but a
// double click marks the entire text in all four fields.
TEST_F(Controles, AClickIntoANumberOrDateMeansAllOfItAndTheNextOneAPlaceInIt)
{
    for (const bool grade : {false, true})
        for (const auto &[campo, texto] : {std::pair{"VALOR", "1.500,00"}, {"DIA", "15/07/2026"}, {"IMOVEL", "7"}, {"NOME", ""}}) {
            Abrir(grade);
            const auto &edit = static_cast<const QLineEdit &>(Controle(campo));
            const auto escolhido = [&](bool duas = false) {
                Clicar(edit, duas);
                return edit.selectedText();
            };
            if (!grade) // there the click that has opened the cell was the first one
                EXPECT_EQ(escolhido(), texto) << campo;
            EXPECT_EQ(escolhido(), "") << campo << grade;
            Letras("9");
            EXPECT_EQ(escolhido(), "") << "whoever is typing goes on where he clicks";
            EXPECT_EQ(escolhido(true), edit.text()) << campo << grade;
        }
}

TEST_F(Controles, AClickThatAMessageInterruptsMeansAllOfANumberToo)
{
    // ITEM becomes a detail of FICHA, so that a click from the record into its items stores the
    // record and AfterPost can bring the message.
    Executar("create table ITEM (CODIGO integer not null, SEQ integer not null, VALOR numeric(15,2), primary key (CODIGO, SEQ))");
    Registrar<TnDMClientDataSet>("TnMobDMITEM", R"x(
ChavePrimaria = "CODIGO;SEQ"
CommandText   = "select t_t.CODIGO, t_t.SEQ, t_t.VALOR from ITEM t_t order by t_t.SEQ"
)x");
    struct TnComItens : TnDMClientDataSet {
        void DepoisConfigurar(TnFormulario &form) override
        {
            TnDMClientDataSet::DepoisConfigurar(form);
            CriarDetalhe("TnMobDMITEM", "CODIGO");
        }
    };
    // The name is already taken by the fixture's registration and has to be freed before the class
    // with the detail can have it.
    nUnRegisterClass("TnMobDMFICHA");
    Registrar<TnComItens>("TnMobDMFICHA", Fichas);
    const auto dizer = [] { nShowMessage("Confira a soma."); };
    // Four moments at which a message can break into a click: in OnExit, just after it by a timer,
    // in the OnEnter of the target, and after storing. The functions reach modulo by reference, so
    // they set up whichever module is open when they are called.
    const std::map<std::string, std::function<void()>> vindas{
        {"leaving a field", [&] { modulo->Campo("NOME").Definicao.OnExit = [=](TField &) { dizer(); }; }},
        {"a little later", [&] { modulo->Campo("NOME").Definicao.OnExit = [=](TField &) { QTimer::singleShot(0, dizer); }; }},
        {"entering one", [&] { modulo->Campo("VALOR").Definicao.OnEnter = [=](TField &) { dizer(); }; }},
        {"storing the record", [&] { modulo->Dados().AfterPost = [=](TnClientDataSet &) { dizer(); }; }},
    };
    for (const auto &[quando, preparar] : vindas) {
        Executar("delete from ITEM");
        Executar("insert into ITEM values (1, 1, 480.10)");
        Abrir(false);
        // Must follow Abrir, which makes a new module without these handlers.
        preparar();
        Controle("NOME").setFocus();
        Letras("Rui");
        const bool grava = quando.starts_with("storing");
        // To have the record stored, the click goes to VALOR of the detail, otherwise to VALOR of
        // the record itself. Exactly one message may come.
        EXPECT_EQ(ClicarComMensagem((grava ? *modulo->GetDetalhes(0) : *modulo).Campo("VALOR")), 1) << quando;
        Adiantar("50{Ctrl+S}");
        // 50 has replaced 480.10 or 1500; had the click lost its mark to the message, the digits
        // would have been added to the old number.
        EXPECT_EQ(Valor(grava ? "select VALOR from ITEM" : "select VALOR from FICHA"), Variant(50)) << quando;
    }

    Abrir(false);
    modulo->Campo("NOME").Definicao.OnExit = [=](TField &) { dizer(); };
    Controle("NOME").setFocus();
    Adiantar("Ana");
    // The same with the button of the date: after the message, the typed digits replace the date.
    EXPECT_EQ(ClicarComMensagem(modulo->Campo("DIA"), true), 1);
    Adiantar("09072026{Ctrl+S}");
    EXPECT_EQ(modulo->Campo("DIA").AsString(), "09/07/2026");

    // Where the record is refused, it is to be corrected first.
    modulo->Dados().BeforePost = [](TnClientDataSet &) { throw Exception("O mês está fechado."); };
    Controle("VALOR").setFocus();
    Adiantar("70");
    // The click into the detail tries to store the record. The exception from BeforePost is the
    // one message, and the focus stays on the amount, marked as "70,00".
    EXPECT_EQ(ClicarComMensagem(modulo->GetDetalhes(0)->Campo("VALOR")), 1);
    EXPECT_EQ(QApplication::focusWidget(), &Controle("VALOR"));
    EXPECT_EQ(static_cast<QLineEdit &>(Controle("VALOR")).selectedText(), "70,00");
}

TEST_F(Controles, WhatIsPastedByMouseReplacesANumber)
{
    Abrir(false);
    QGuiApplication::clipboard()->setText("80");
    auto &valor = static_cast<QLineEdit &>(Controle("VALOR"));
    // Opens the context menu as the right button does, closes it and pastes directly, then stores
    // and gives the row. Opening the menu must not lose track of whether the number is to be
    // replaced.
    const auto colar = [&] {
        QContextMenuEvent menu(QContextMenuEvent::Mouse, {}, valor.mapToGlobal(QPoint()));
        QApplication::sendEvent(&valor, &menu);
        if (QWidget *aberto = QApplication::activePopupWidget())
            aberto->close();
        valor.paste();
        Tecla(Qt::Key_S, Qt::ControlModifier);
        return Gravada();
    };
    valor.setFocus(Qt::MouseFocusReason);
    EXPECT_EQ(colar(), "Eva|80.00|2026-07-15|0|7|0");
    Clicar(valor);
    // "9," replaces the marked number and leaves the cursor behind the comma, so the pasted 80
    // makes 9,80.
    Letras("9,");
    EXPECT_EQ(colar(), "Eva|9.80|2026-07-15|0|7|0") << "whoever is typing means the place";
}

// A refused date behaves like a valid one: the first click marks it, the second sets the cursor, a
// double click marks it again.
TEST_F(Controles, AClickIntoARefusedDateMeansAllOfIt)
{
    Abrir(false);
    const auto &edit = static_cast<const QLineEdit &>(Controle("DIA"));
    Clicar(edit);
    Letras("31022019");
    Clicar(Controle("NOME"));
    Clicar(edit);
    EXPECT_EQ(edit.selectedText(), "31022019");
    Clicar(edit);
    EXPECT_EQ(edit.selectedText(), "");
    Clicar(edit, true);
    Letras("28022019");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Gravada(), "Eva|1500.00|2019-02-28|0|7|0");
    Clicar(edit);
    Letras("31022019");
    // With 31 February still in the field, the click on TIPO must neither open the list nor take
    // the focus away.
    Clicar(Controle("TIPO"));
    QCoreApplication::processEvents();
    EXPECT_FALSE(QApplication::activePopupWidget()) << "it would take the date that is typed next";
    EXPECT_EQ(edit.window()->focusWidget(), &edit);
}

TEST_F(Controles, AFieldIsAsItWasBehindAMenuThatIsGivenUp)
{
    Abrir(false);
    QWidget menu(form.get());
    menu.show();
    auto &edit = static_cast<QLineEdit &>(Controle("VALOR"));
    // Takes the focus away and gives it back with the reason that Qt uses for a menu bar, as when
    // somebody opens a menu and closes it again.
    const auto olharMenu = [&] {
        menu.setFocus(Qt::MenuBarFocusReason);
        ASSERT_TRUE(menu.hasFocus());
        edit.setFocus(Qt::MenuBarFocusReason);
    };
    Controle("NOME").setFocus();
    // Tab marks the number, and the mark survives the first visit to the menu: 50 replaces 1500.
    // After the second visit the cursor is still behind the 50, so 7 makes 507.
    Adiantar("{Tab}");
    olharMenu();
    Adiantar("50");
    olharMenu();
    Adiantar("7{Ctrl+S}");
    EXPECT_EQ(Gravada(), "Eva|507.00|2026-07-15|0|7|0");
}

TEST_F(Controles, ATextWithAReadingOfItsOwnIsACode)
{
    Abrir(false);
    // Without this handler a click on NOME marks nothing. With it the field is treated like a code
    // and "Eva" is marked.
    modulo->Campo("NOME").OnSetText = [](TField &campo, const QString &texto) { campo = texto; }; // such as a classification's points
    const auto &edit = static_cast<const QLineEdit &>(Controle("NOME"));
    Clicar(edit);
    EXPECT_EQ(edit.selectedText(), "Eva");
}

TEST_F(Controles, WhatIsTypedInTheNextRecordReplacesItsValueAlsoWhereThatIsTheSame)
{
    Abrir(false);
    // The second record has the same amount on purpose: the text in the control doesn't change
    // with the record, so a change of text can't be what tells the control to start anew.
    Executar("insert into FICHA values (2, 'Ivo', 1500, null, 0, 7, '0')");
    modulo->Refresh();
    Controle("VALOR").setFocus();
    Tecla(Qt::Key_Left); // the cursor is in the number
    Adiantar("{PgDown}50{Ctrl+S}");
    // The inner query sorts by CODIGO, so the first number is that of the untouched first record.
    EXPECT_EQ(Valor("select list(VALOR) from (select VALOR from FICHA order by CODIGO)").AsString(), "1500.00,50.00");
}

// Storing leaves the focus where it is. 400 then replaces 300,50, but " Lia" is added to "Ana".
TEST_F(Controles, AfterStoringANumberIsTypedAnewAndATextGoesOn)
{
    Abrir(false);
    Controle("VALOR").setFocus();
    Adiantar("300,50{Ctrl+S}400{Ctrl+S}");
    Controle("NOME").setFocus();
    Adiantar("Ana{Ctrl+S} Lia{Ctrl+S}");
    EXPECT_EQ(Gravada(), "Ana Lia|400.00|2026-07-15|0|7|0");
}

// The letters typed before {PgDown} must not count towards the next choice: "fl" gives Flat, 2,
// and "ch" has to give Chácara, 1, and not be searched for as "flch".
TEST_F(Controles, AChoiceIsTypedAnewInTheNextRecordAlsoWhereTheListKeepsTheKeys)
{
    Abrir(false);
    Executar("insert into FICHA values (2, 'Ivo', 0, null, 0, 7, '0')");
    modulo->Refresh();
    Controle("TIPO").setFocus();
    Adiantar("fl{Ctrl+S}{PgDown}ch{Ctrl+S}");
    EXPECT_EQ(Valor("select list(TIPO) from (select TIPO from FICHA order by CODIGO)").AsString(), "2,1");
}
