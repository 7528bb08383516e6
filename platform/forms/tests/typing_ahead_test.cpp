/*
 * Checks that keys typed ahead of the program end up where slow typing would have put them, and
 * that they don't answer a question nobody has seen yet. Several tests enter one text twice,
 * through TeclarDevagar and through Adiantar, and expect the same rows. Dialogs block the code
 * that opens them, so a timer started beforehand plays the person who answers. Where the spacing
 * of keys decides, the events carry times counted in hora instead of real ones.
 */
#include "nDBGrid.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nDialogosQt.h"
#include "nFrmCadGrid.h"
#include "nFrmPowerParam.h"
#include "nPessoaNoForm.h"
#include "nProgresso.h"
#include "nTeclasAdiantadas.h"
#include <QComboBox>
#include <QEventLoop>
#include <QLineEdit>
#include <QTimer>

namespace {

const char *const Moradores = R"x(
Caption       = "Moradores"
ChavePrimaria = "CODIGO"
CommandText   = "select t_t.CODIGO, t_t.NOME, t_t.TIPO, t_t.CIDADE from MORADOR t_t order by t_t.CODIGO"
[Fields.CODIGO]
AutoIncrementar = true
[Fields.TIPO]
LinkKeyFields         = "TIPO"
LinkLookupKeyFields   = "CODIGOTPIMOVEL"
LinkLookupDataSetNome = "TnMobDCTPIMOVEL"
LinkLookupResultField = "DSTPIMOVEL"
LinkLookupPesquisa    = "DSTPIMOVEL"
)x";

const char *const Notas = R"x(
Caption       = "Notas"
ChavePrimaria = "CODIGO;SEQ"
TipoForm      = "ntfCadGrid"
CommandText   = "select t_t.CODIGO, t_t.SEQ, t_t.NOTA, t_t.OBS from NOTA t_t order by t_t.SEQ"
[Fields.CODIGO]
Visible = false
[Fields.SEQ]
AutoIncrementar = true
Enabled = false
)x";

const char *const Tipos = R"x(
Caption       = "Tipos de Imóvel"
ChavePrimaria = "CODIGOTPIMOVEL"
TipoObjeto    = 2
TipoForm      = "ntfConGrid"
CommandText   = "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL from TPIMOVEL t_t order by t_t.CODIGOTPIMOVEL"
)x";

const char *const Partes = R"x(
Caption = "Desmembrar"
[Grid.PARTE]
Tipo = "TnIntegerField"
[Grid.VALOR]
Tipo = "TnIntegerField"
)x";

struct TnMobDMMORADOR : TnDMClientDataSet {
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnMobDMNOTA", "CODIGO");
    }
};

struct TnPatDPPartes : TnDMPowerParamGrid {
    void DataModuleCreate() override
    {
        TnDMPowerParamGrid::DataModuleCreate();
        nDBGrid.ReadOnly = false;
        nDBGrid.Incluir = true;
    }
};

class TeclasAdiantadas : public PessoaNoForm {
protected:
    // InstalarDialogos makes questions appear as real modal windows, which the tests look for with
    // activeModalWidget. The types get the codes 1 and 7, so a stored 7 can't be mistaken for a
    // position in the list.
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        InstalarDialogos();
        Executar("create table MORADOR (CODIGO integer not null primary key, NOME varchar(40), TIPO integer, CIDADE varchar(30))");
        Executar(
            "create table NOTA (CODIGO integer not null, SEQ integer not null, NOTA varchar(20), OBS varchar(20), primary key (CODIGO, SEQ))");
        Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 1, 'Casa')");
        Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (7, 1, 'Flat')");
        Registrar<TnMobDMMORADOR>("TnMobDMMORADOR", Moradores);
        Registrar<TnDMClientDataSet>("TnMobDMNOTA", Notas);
        Registrar<TnDMClientDataSet>("TnMobDCTPIMOVEL", Tipos);
        Registrar<TnPatDPPartes>("TnPatDPPartes", Partes);
    }
    void TearDown() override
    {
        EsquecerClasses();
        BancoDeTeste::TearDown();
    }
    // A null TIPO or CIDADE shows as "-"; without coalesce it would make the row's text null, and
    // list would leave the row out. "Bruno - -" is a record with nothing but a name.
    static std::string Moram()
    {
        return Valor(
                   "select list(NOME || ' ' || coalesce(TIPO, '-') || ' ' || coalesce(CIDADE, '-')) from (select * from MORADOR order by CODIGO)")
            .AsString()
            .toStdString();
    }
    static std::string Anotadas()
    {
        return Valor("select list(CODIGO || ' ' || NOTA || ' ' || coalesce(OBS, '-')) from (select * from NOTA order by CODIGO, SEQ)")
            .AsString()
            .toStdString();
    }
};

}

TEST_F(TeclasAdiantadas, AWholeRecordIsTypedWhileTheProgramIsBusy)
{
    // A search opens, chooses and closes on the way, and a page is gone to by its letter.
    const QString ficha = "Ana{Return}{F4}flat{Return}{Return}Lapa{Ctrl+S}{Alt+N}{Ctrl+N}paga bem{Return}sempre{Ctrl+S}";
    // The text on its way: Ana, F4 for the search, "flat" to choose code 7, Lapa, store; Alt+N
    // goes to the notes, where Ctrl+N begins one. Both rounds must leave the same record and note,
    // under the codes 1 and 2.
    for (const bool adiante : {false, true}) {
        const auto modulo = CriarDMNovo<TnDMClientDataSet>("TnMobDMMORADOR");
        const auto form = Mostrar<TnFrmCadScrollBox>(*modulo);
        if (modulo->Dados().State() != dsInsert)
            TeclarDevagar("{Ctrl+N}");
        adiante ? Adiantar(ficha) : TeclarDevagar(ficha);
    }
    EXPECT_EQ(Moram(), "Ana 7 Lapa,Ana 7 Lapa");
    EXPECT_EQ(Anotadas(), "1 paga bem sempre,2 paga bem sempre");
}

TEST_F(TeclasAdiantadas, EachCellGetsItsOwnText)
{
    for (const bool adiante : {false, true}) {
        Executar("delete from NOTA");
        Executar("insert into NOTA values (1, 1, 'velha', 'antiga')");
        const auto modulo = CriarDMNovo<TnDMClientDataSet>("TnMobDMNOTA");
        const auto form = Mostrar<TnFrmCadGrid>(*modulo);
        // "nova" replaces "velha" and "outra" replaces "antiga". A letter that came too early or
        // too late would show in the wrong cell.
        const QString linha = "nova{Return}outra{Ctrl+S}";
        adiante ? Adiantar(linha) : TeclarDevagar(linha);
        EXPECT_EQ(Anotadas(), "1 nova outra") << adiante;
    }
}

TEST_F(TeclasAdiantadas, TheRowOfAProcessTakesWhatWasTypedBeforeItIsLeft)
{
    for (const bool adiante : {false, true}) {
        auto processo = CriarDMNovo<TnPatDPPartes>("TnPatDPPartes");
        const auto form = Mostrar<TnFrmPowerParam>(*processo);
        form->Grid(processo->nDBGrid)->setFocus();
        // Three rows get 2, 1 and 5 in PARTE, and Return goes on to VALOR for the 6. Two steps up
        // in that column lead to the first row, where the 4 makes "24"; the last Down leaves the
        // row so that it is taken over. Read back: "24 1 56".
        const QString linhas = "2{Down}1{Down}5{Return}6{Up}{Up}4{Down}";
        adiante ? Adiantar(linhas) : TeclarDevagar(linhas);
        QStringList partes;
        processo->nClientDataSet.ForEach(
            [&] { partes << processo->nClientDataSet["PARTE"].AsString() + processo->nClientDataSet["VALOR"].AsString(); });
        EXPECT_EQ(partes.join(' ').toStdString(), "24 1 56") << adiante;
    }
}

TEST_F(TeclasAdiantadas, AQuestionIsAnsweredOnceAndOnlyByWhoeverHasSeenIt)
{
    for (const char *nome : {"Ana", "Bruno", "Carla"})
        Executar("insert into MORADOR (CODIGO, NOME) values ((select count(*) + 1 from MORADOR), ?)", {nome});
    const auto modulo = CriarDMNovo<TnDMClientDataSet>("TnMobDMMORADOR");
    const auto form = Mostrar<TnFrmCadScrollBox>(*modulo);
    int perguntas = 0;
    QTimer pessoa; // she reads before she answers
    QStringList respostas;
    // Looks for a window at intervals of 30 ms and acts at the third look, provided an answer is
    // left. The keys are sent from a timer of their own, so this callback has ended before they
    // are worked off.
    pessoa.callOnTimeout([&, lendo = 0]() mutable {
        if (!QApplication::activeModalWidget() || ++lendo < 3 || respostas.isEmpty())
            return;
        lendo = 0;
        ++perguntas;
        const QString teclas = respostas.takeFirst();
        QTimer::singleShot(0, qApp, [teclas] { Adiantar(teclas); });
    });
    pessoa.start(30);
    const auto responder = [&](const char *teclas) { respostas << teclas; };
    responder("n{Return}s"); // "Não" is the answer; what follows is for the form
    // Both Ctrl+Del and the s are typed before a question shows. The first asks and gets the reply
    // prepared above; the second and the s were typed without knowledge of it, so nothing is
    // deleted and three records stay.
    Adiantar("{Ctrl+Del}{Ctrl+Del}s");
    EXPECT_EQ(perguntas, 1);
    EXPECT_FALSE(QApplication::activeModalWidget()) << "the second key came before the first question, and asks nothing";
    EXPECT_EQ(modulo->Dados().RecordCount(), 3);
    modulo->Dados().Cancel();
    responder("s");
    // One more question, answered with Sim: the count goes from 1 to 2 and Ana alone is deleted,
    // although Ctrl+Del came twice.
    Adiantar("{Ctrl+Del}{Ctrl+Del}");
    EXPECT_EQ(perguntas, 2);
    EXPECT_EQ(Moram(), "Bruno - -,Carla - -");
}

TEST_F(TeclasAdiantadas, ALetterAnswersAQuestionButATextDoesnt)
{
    QLineEdit linha;
    linha.show();
    linha.activateWindow();
    ulong hora = 0;
    // Asks with the last button as the default and returns the index of the one chosen, or -1
    // after Esc. The keys lie passo ms apart by their own clock, which first jumps 5000 ms to keep
    // them well away from the question before.
    const auto perguntar = [&](const QString &texto, ulong passo, const QStringList &botoes = {"Sim", "Não", "Cancelar"}) {
        QTimer pessoa;
        pessoa.callOnTimeout([&] {
            if (!QApplication::activeModalWidget())
                return;
            pessoa.stop();
            hora += 5000;
            for (const QString &tecla : TeclasDe(texto))
                if (tecla == "|")
                    hora += 2000;
                else
                    PressionarAs(hora += passo, tecla);
        });
        pessoa.start(botoes.size() > 1 ? 20 : 300); // she looks at what only tells her something
        return nMessageDlg("Deseja gravar as alterações?", mtConfirmation, botoes, int(botoes.size()) - 1);
    };
    // In "{Tab}{Return}" Tab goes from Cancelar round to Sim, hence 0. "sandra" begins with the
    // letter of Sim and still isn't an answer, so Esc ends it with -1, whereas "sCarlos" answers 0
    // and leaves "Carlos" to the line. After the 2000 ms of "|" a single n counts again.
    struct {
        const char *Teclas; ///< "|" is a pause
        ulong Passo;        ///< milliseconds from one key to the next
        int Resposta;
        const char *Depois; ///< what the form gets
    } const casos[] = {
        {"n", 100, 1, ""},
        {"{Tab}{Return}", 100, 0, ""},
        {"Carlos Souza{Tab}{Return}{Esc}", 100, -1, ""},
        {"sandra{Alt+N}{Return}{Esc}", 250, -1, ""},
        {"C A Silva{Esc}", 150, -1, ""},
        {"1{Tab}1{Tab}{Return}{Esc}", 300, -1, ""},
        {" Silva{Esc}", 100, -1, ""}, // what was before it has come too early
        {"{Tab} ", 100, 0, ""},
        {"ab{Return}{Return}{Return}{Return}{Return}{Tab}{Return}", 300, 0, ""}, // Enter needs a button that somebody has chosen
        {"sCarlos", 100, 0, "Carlos"},                                           // a practised person doesn't wait for the next record
        {"Carlos Silva{Tab}{Tab}|c{Tab}111{Tab}{Esc}", 100, -1, ""},             // somebody who looks at the paper
        {"Carlos|n", 100, 1, ""},                                                // … and who has seen the question now
        {"n3{Return}", 100, 1, "3"},
    };
    for (const auto &caso : casos) {
        linha.clear();
        EXPECT_EQ(perguntar(caso.Teclas, caso.Passo), caso.Resposta) << caso.Teclas;
        linha.activateWindow(); // no desktop does it here
        EsperarTeclas(20);
        EXPECT_EQ(linha.text(), caso.Depois) << caso.Teclas;
    }
    EXPECT_EQ(perguntar("ab {Return}{Esc}", 100, {"Ok"}), -1) << "it would be closed unseen";

    // The letter waits a moment before it answers, which makes people press it again: that isn't an answer to the next question.
    EXPECT_EQ(perguntar("ss", 100), 0);
    // Closes the second question after 1.5 seconds, which gives -1; if the second s had counted as
    // its answer, the result would be 0.
    QTimer::singleShot(1500, &linha, [] {
        if (QWidget *aberta = QApplication::activeModalWidget())
            aberta->close();
    });
    EXPECT_EQ(nMessageDlg("Excluir também as parcelas?", mtConfirmation, {"Sim", "Não"}, 1), -1);
}

TEST_F(TeclasAdiantadas, WhatComesAsAKeyIsPassedOnGoesIntoTheDialogThatItOpens)
{
    QWidget janela;
    janela.show();
    janela.activateWindow();
    QLineEdit nome;
    QAction procurar(&janela);
    procurar.setShortcut(Qt::Key_F4);
    janela.addAction(&procurar);
    QObject::connect(&procurar, &QAction::triggered, &janela, [&] {
        nome.setWindowModality(Qt::ApplicationModal);
        nome.show();
    });
    Pressionar("{F4}");
    QCoreApplication::processEvents(); // it has come, and waits
    // This pass takes in no new input; F4 is already there. "Souza" comes behind it and has to
    // land in the window that F4 opens, not in the one that had the focus.
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    Adiantar("Souza");
    EXPECT_EQ(nome.text(), "Souza");
}

TEST_F(TeclasAdiantadas, AMessageIsClosedOnlyByWhoeverCanHaveSeenIt)
{
    // Shows a message, presses the early keys soon after it is opened and tells whether it was
    // still there after 500 ms, when the person presses Return. True means that the early keys
    // didn't close it.
    const auto avisar = [](const char *logo, bool segurada = false) {
        QTimer antes, pessoa;
        antes.callOnTimeout([&] {
            for (const QString &tecla : TeclasDe(logo))
                Pressionar(tecla);
            // The held key comes as a release and a press without the repeat mark, both at the
            // time 100; that mustn't pass for a new press.
            if (segurada)
                for (const QEvent::Type tipo : {QEvent::KeyRelease, QEvent::KeyPress})
                    EnfileirarTecla(*QApplication::activeModalWidget()->windowHandle(), tipo, Qt::Key_Return, "\r", false, 100);
        });
        antes.setSingleShot(true);
        antes.start(segurada ? 300 : 10);
        bool vista = false;
        pessoa.callOnTimeout([&] {
            vista = true;
            Pressionar("{Return}");
        });
        pessoa.start(500);
        nShowMessage("Falta a conta sintética 4.9, acima desta.");
        return vista;
    };
    // Each text answers with Sim and has one key left over, which mustn't close the message that
    // follows. In the third, Tab goes from Não round to Sim.
    for (const char *teclas : {"s{Return}", "s{Esc}", "{Tab}{Return}{Return}"}) {
        QTimer::singleShot(20, qApp, [&] { std::ranges::for_each(TeclasDe(teclas), Pressionar); });
        EXPECT_EQ(nMessageDlg("Deseja gravar as alterações?", mtConfirmation, {"Sim", "Não"}, 1), 0);
        EXPECT_TRUE(avisar("")) << teclas << " was pressed in the question before it";
    }
    EXPECT_TRUE(avisar("{Return}")) << "pressed as it opened";
    EXPECT_TRUE(avisar("{Esc}"));
    EXPECT_TRUE(avisar("", true)) << "held down since before it";

    // Nor does a second Enter answer the question that follows a message.
    const auto teclar = [](int quando, const char *teclas) {
        QTimer::singleShot(quando, qApp, [teclas] { std::ranges::for_each(TeclasDe(teclas), Pressionar); });
    };
    // One Return closes the message; the second would choose Sim, the default of the next
    // question. Getting -1 shows that it was Esc that ended it.
    teclar(300, "{Return}{Return}");
    nShowMessage("Gravado.");
    teclar(300, "{Esc}");
    EXPECT_EQ(nMessageDlg("Emitir agora?", mtConfirmation, {"Sim", "Não"}, 0), -1);
}

TEST_F(TeclasAdiantadas, TheKeysOfADialogThatHasEndedAreThoseOfWhatFollows)
{
    // As after the login: the program's own event loop begins where that of the dialog was.
    QTimer pessoa;
    pessoa.callOnTimeout([&] {
        if (QApplication::activeModalWidget()) {
            pessoa.stop();
            Pressionar("{Return}");
        }
    });
    pessoa.start(300);
    nShowMessage("Bem-vindo");
    QLineEdit linha;
    linha.show();
    linha.activateWindow();
    QEventLoop laco;
    QTimer::singleShot(100, &linha, [] { Pressionar("a"); });
    QObject::connect(&linha, &QLineEdit::textChanged, &laco, &QEventLoop::quit);
    // Ends the loop after 20 seconds if the letter doesn't arrive, so the test fails instead of
    // hanging.
    QTimer::singleShot(20'000, &laco, &QEventLoop::quit);
    laco.exec();
    EXPECT_EQ(linha.text(), "a");
}

TEST_F(TeclasAdiantadas, AClickDoesntOvertakeTheKeys)
{
    QWidget janela;
    QLineEdit nome(&janela), apelido(&janela);
    apelido.move(0, 60);
    janela.show();
    janela.activateWindow();
    nome.setFocus();
    std::ranges::for_each(TeclasDe("Conceição"), Pressionar);
    QCoreApplication::sendPostedEvents();
    QCoreApplication::processEvents(); // they have come, and wait
    // Sent to the window and not to the widget, so it goes through the application like a real
    // click. At 65 it hits the second line, which begins at 60, while the waiting keys still
    // belong to the first.
    QTest::mouseClick(janela.windowHandle(), Qt::LeftButton, {}, {5, 65});
    Adiantar("Ção");
    EXPECT_EQ(nome.text(), "Conceição");
    EXPECT_EQ(apelido.text(), "Ção");
}

TEST_F(TeclasAdiantadas, ALetterWhoseAccentIsShownFirstKeepsItsPlace)
{
    // Plays an input method: the accent is first shown as unfinished text, then the finished
    // letter is committed. Both events go straight to the focused widget, where "ã" could get in
    // before the waiting "Mar".
    const auto compor = [](const QString &acento, const QString &letra) {
        QInputMethodEvent mostrado(acento, {}), composta;
        composta.setCommitString(letra);
        QWidget *foco = ComFoco();
        QCoreApplication::sendEvent(foco, &mostrado);
        QCoreApplication::sendEvent(foco, &composta);
    };
    QLineEdit serra;
    serra.show();
    serra.activateWindow();
    std::ranges::for_each(TeclasDe("Mar"), Pressionar);
    QCoreApplication::sendPostedEvents();
    QCoreApplication::processEvents(); // they have come, and wait
    compor("~", "ã");
    Adiantar("o");
    EsperarTeclas(4); // those before it
    EXPECT_EQ(serra.text(), "Marão");
    EnfileirarTecla(*serra.windowHandle(), QEvent::KeyPress, Qt::Key_Dead_Tilde, {}); // typed where there was no text
    Adiantar("Oes");
    EXPECT_EQ(serra.text(), "MarãoÕes");
    serra.hide();

    Executar("insert into NOTA values (1, 1, 'velha', 'antiga')");
    const auto modulo = CriarDMNovo<TnDMClientDataSet>("TnMobDMNOTA");
    const auto form = Mostrar<TnFrmCadGrid>(*modulo);
    compor("´", "Á");
    Adiantar("gua{Ctrl+S}");
    EsperarTeclas(1);
    EXPECT_EQ(Anotadas(), "1 Água antiga") << "it opens the cell as any letter does";
}

TEST_F(TeclasAdiantadas, EnterInAnOpenListOnlyChooses)
{
    // Counts the Returns that the combo box lets through to its parent. With the list open, Return
    // chooses "Flat" and ends there; the second, with the list closed, reaches the window, so the
    // count is 1.
    struct : QWidget {
        void keyPressEvent(QKeyEvent *tecla) override { Enters += tecla->key() == Qt::Key_Return; }
        int Enters = 0;
    } janela;
    QComboBox tipos(&janela);
    tipos.addItems({"Casa", "Flat", "Loja"});
    janela.show();
    janela.activateWindow();
    tipos.setFocus();
    Adiantar("{Alt+Down}{Down}{Return}{Return}");
    EXPECT_EQ(tipos.currentText(), "Flat");
    EXPECT_EQ(janela.Enters, 1);
}

TEST_F(TeclasAdiantadas, OnlyAKeyThatIsHeldDownIsLeftOut)
{
    QLineEdit linha("0123456789");
    linha.show();
    linha.activateWindow();
    ulong hora = 1000;
    // Sends press and release pairs, marked as repeats from the second on; each pair is two
    // events, hence 2 * vezes. Pairs at the same time count in full, so 3 Backspaces leave
    // "0123456". At 30 ms apart one Backspace of 5 counts, while the character 5 is still typed 3
    // times.
    const auto repetir = [&](Qt::Key tecla, const QString &texto, int vezes, int intervalo) {
        for (int i = 0; i < vezes; ++i, hora += intervalo)
            for (const QEvent::Type tipo : {QEvent::KeyPress, QEvent::KeyRelease})
                EnfileirarTecla(*linha.windowHandle(), tipo, tecla, texto, i > 0, hora);
        hora += 1000;
        EsperarTeclas(2 * vezes);
    };
    repetir(Qt::Key_Backspace, "\b", 3, 0); // a scanner, or a slow network: all at once
    EXPECT_EQ(linha.text(), "0123456");
    repetir(Qt::Key_Backspace, "\b", 5, 30);
    EXPECT_EQ(linha.text(), "012345") << "the program was busy, and the key isn't pressed any more";
    repetir(Qt::Key_5, "5", 3, 30);
    EXPECT_EQ(linha.text(), "012345555");
}

TEST_F(TeclasAdiantadas, TheKeysWaitUntilTheProgressIsOver)
{
    const auto modulo = CriarDMNovo<TnDMClientDataSet>("TnMobDMMORADOR");
    const auto form = Mostrar<TnFrmCadScrollBox>(*modulo);
    // Keeps the former handler and calls it first, then adds a progress of at least half a second,
    // 100 steps of 5 ms. Keys still waiting must not get lost in it; the second Ctrl+S finds
    // nothing left to store.
    modulo->Dados().AfterPost = [antes = modulo->Dados().AfterPost](TnClientDataSet &dados) {
        antes(dados);
        const auto progresso = CriarProgresso();
        progresso->ConfigurarProgressoTotal(0, 100, "Somando...");
        for (int i = 0; i < 100; ++i) {
            QTest::qSleep(5);
            progresso->IncProgressoTotal();
        }
    };
    Adiantar("Ana{Ctrl+S}{Ctrl+S}{Ctrl+N}Bia{Ctrl+S}");
    EXPECT_EQ(Moram(), "Ana - -,Bia - -");
}

TEST_F(TeclasAdiantadas, EscGivesWorkUpAlsoBehindWaitingKeys)
{
    const auto progresso = CriarProgresso();
    progresso->ConfigurarBtnCancel(true);
    progresso->ConfigurarProgressoTotal(0, 1000, "Somando...");
    bool teclado = false;
    EXPECT_THROW(
        for (int i = 0; i < 1000; ++i) {
            QTest::qSleep(5);
            progresso->IncProgressoTotal();
            // The exchange lets the keys be pressed once, at the first step that finds the
            // progress window open. Esc stands behind two waiting keys and must still end the loop
            // with EAbort.
            if (QApplication::activeModalWidget() && !std::exchange(teclado, true))
                std::ranges::for_each(TeclasDe("{Return}a{Esc}"), Pressionar);
        },
        EAbort);
}

TEST_F(TeclasAdiantadas, TheRecordBeforeAnEmptyNewOneIsTheLastThatWasStored)
{
    const auto modulo = CriarDMNovo<TnDMClientDataSet>("TnMobDMMORADOR");
    const auto form = Mostrar<TnFrmCadScrollBox>(*modulo);
    // The last Ctrl+N opens a record that stays empty. PgUp drops it and goes to Bia, the last one
    // stored, not past her to Ana; the next PgUp gets there.
    Adiantar("Ana{Ctrl+S}{Ctrl+N}Bia{Ctrl+S}{Ctrl+N}{PgUp}");
    EXPECT_EQ(modulo->Campo("NOME").AsString(), "Bia");
    Adiantar("{PgUp}");
    EXPECT_EQ(modulo->Campo("NOME").AsString(), "Ana");
}
