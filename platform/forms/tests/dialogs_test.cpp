/*
 * Tests the message, question and list dialogs, the progress window, the message list, the text
 * editor and the splash window by using them as a person at the keyboard would. The modal dialogs
 * block their caller, so a test first sets a timer that presses the keys and then opens the
 * dialog. Where the questions themselves aren't the subject, TnRespostas supplies the answers in
 * advance and keeps what was asked.
 */
#include "nBancoDeTeste.h"
#include "nDialogos.h"
#include "nDialogosQt.h"
#include "nExcecoes.h"
#include "nFraListaMensagem.h"
#include "nFrmEditorTexto.h"
#include "nFrmSplash.h"
#include "nProgresso.h"
#include <QApplication>
#include <QClipboard>
#include <QLabel>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QTreeWidget>

namespace {

struct Dialogos : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        InstalarDialogos();
    }
};

/// Presses keys in the dialog that is about to open.
void Teclar(std::vector<int> teclas)
{
    // The timer fires in the event loop of the dialog, so Teclar has to be called before the
    // dialog is opened. The keys are moved into the lambda because it outlives this call.
    QTimer::singleShot(20, [teclas = std::move(teclas)] {
        for (const int tecla : teclas) {
            const auto ativa = [] {
                return QApplication::activeModalWidget() && QApplication::activeWindow() == QApplication::activeModalWidget();
            };
            ASSERT_TRUE(QTest::qWaitFor(ativa)) << "no dialog is open"; // only an active one hears Alt
            QWidget *janela = QApplication::activeModalWidget();
            // A key and its modifiers come in one number, as in Qt::ALT | Qt::Key_S; the two masks
            // take them apart again. The key goes to the widget with the focus or, if there is
            // none, to the window.
            QTest::keyClick(janela->focusWidget() ? janela->focusWidget() : janela,
                            Qt::Key(tecla & 0xFFFFFFF & ~int(Qt::KeyboardModifierMask)),
                            Qt::KeyboardModifiers(tecla & int(Qt::KeyboardModifierMask)));
        }
    });
}

}

TEST_F(Dialogos, AMessageIsAnsweredByKeyboard)
{
    const QStringList botoes = {"Sim", "Sim para todos", "Não"};
    const std::vector<std::pair<std::vector<int>, int>> casos = {{{Qt::Key_Return}, 0},
                                                                 {{Qt::Key_S}, 0},
                                                                 {{Qt::Key_I}, 1},
                                                                 {{Qt::Key_N}, 2},
                                                                 {{Qt::Key_Right, Qt::Key_Right, Qt::Key_Return}, 2},
                                                                 {{Qt::Key_Right, Qt::Key_Left, Qt::Key_Space}, 0},
                                                                 {{Qt::Key_X, Qt::Key_Escape}, -1}};
    for (const auto &[teclas, resposta] : casos) {
        Teclar(teclas);
        EXPECT_EQ(nMessageDlg("Excluir o contrato?", mtConfirmation, botoes), resposta) << teclas.front();
    }
    Teclar({Qt::Key_Return});
    EXPECT_EQ(nMessageDlg("Excluir?", mtConfirmation, botoes, 2), 2) << "the default button has the focus";
    // Here the plain S that comes first must not answer the question. N then gives 2, the default
    // button, while the first button needs Alt+S and gives 0.
    for (const int tecla : {int(Qt::Key_N), int(Qt::ALT) | Qt::Key_S}) {
        Teclar({Qt::Key_S, tecla});
        EXPECT_EQ(nMessageDlg("Cancelar a nota?", mtWarning, botoes, 2), tecla == Qt::Key_N ? 2 : 0) << "somebody is typing a name";
    }
}

// A message with nothing to decide must not vanish under the hands of somebody who is typing.
// Letters and the space bar leave it open, even the K of its button; Return and Escape close it.
TEST_F(Dialogos, WhoIsTypingOnSeesAMessageThatOnlyTellsSomething)
{
    for (const int fim : {Qt::Key_Return, Qt::Key_Escape}) {
        QWidget *janela = nullptr;
        // Capturing by reference is fine here, since nShowMessage doesn't return before the lambda
        // has closed the message.
        QTimer::singleShot(20, [&] {
            janela = QApplication::activeModalWidget();
            for (const int tecla : {Qt::Key_O, Qt::Key_Space, Qt::Key_K}) // "óleo", and the button is "Ok"
                QTest::keyClick(janela->focusWidget() ? janela->focusWidget() : janela, Qt::Key(tecla));
            ASSERT_TRUE(janela->isVisible());
            QTest::keyClick(janela, Qt::Key(fim));
            ASSERT_FALSE(janela->isVisible());
        });
        nShowMessage("O prazo terminou.");
        // Shows that the timer did find a message; otherwise its checks might never have run.
        EXPECT_TRUE(janela);
    }
}

TEST_F(Dialogos, AMessageIsPlainTextThatCanBeCopied)
{
    // The tag and the ampersand must appear as they are typed. The 300 lines would be higher than
    // a screen, yet the window has to stay lower than the space available.
    const QString texto = "O campo <b>Nome</b> & outros\n" + QString("linha\n").repeated(300);
    QTimer::singleShot(20, [&] {
        QWidget *janela = QApplication::activeModalWidget();
        EXPECT_LT(janela->height(), janela->screen()->availableSize().height());
        // The text is in the second label of the window.
        EXPECT_EQ(janela->findChildren<QLabel *>()[1]->text(), texto);
        QTest::keyClick(janela, Qt::Key_C, Qt::ControlModifier);
        QTest::keyClick(janela, Qt::Key_Escape);
    });
    nShowMessage(texto);
    EXPECT_EQ(QApplication::clipboard()->text(), texto);
}

TEST_F(Dialogos, QuestionsAndChoices)
{
    QString nome = "Ana";
    // The keys come without Shift, hence the small "bia".
    Teclar({Qt::Key_B, Qt::Key_I, Qt::Key_A, Qt::Key_Return});
    EXPECT_TRUE(nInputQuery("Pessoa", "Nome", nome));
    EXPECT_EQ(nome, "bia") << "typing replaces the suggestion";
    Teclar({Qt::Key_X, Qt::Key_Escape});
    // Giving up answers false and leaves the variable as it was, without the x.
    EXPECT_FALSE(nInputQuery("Pessoa", "Nome", nome));
    EXPECT_EQ(nome, "bia");
    // The list starts at index 1, so one step down gives 2; below, J jumps back to "Janeiro", 0,
    // and Escape gives -1.
    Teclar({Qt::Key_Down, Qt::Key_Return});
    EXPECT_EQ(nInputQueryListBox("Mês", {"Janeiro", "Fevereiro", "Março"}, 1), 2);
    Teclar({Qt::Key_J, Qt::Key_Return});
    EXPECT_EQ(nInputQueryListBox("Mês", {"Janeiro", "Fevereiro", "Março"}, 1), 0);
    Teclar({Qt::Key_Escape});
    EXPECT_EQ(nInputQueryListBox("Mês", {"Janeiro"}), -1);
}

TEST_F(Dialogos, ProgressAppearsForLongWorkAndCanBeCancelled)
{
    {
        // The block ends the first progress before the second one is created.
        const auto curto = CriarProgresso();
        curto->ConfigurarProgressoTotal(0, 10, "Rápido");
        curto->IncProgressoTotal();
        EXPECT_EQ(QApplication::activeModalWidget(), nullptr) << "short work shows nothing";
    }
    const auto progresso = CriarProgresso();
    progresso->ConfigurarBtnCancel(true);
    progresso->ConfigurarProgressoTotal(0, 1000, "Gerando recibos...");
    int feitos = 0;
    // The click on the button only asks for the end; the loop is left by the EAbort that comes out
    // of progresso.
    EXPECT_THROW(
        for (; feitos < 1000; ++feitos) {
            // A thousand steps of 5 ms make at least five seconds, long enough for the window to
            // appear. qSleep handles no events, so the window has to be brought up by the calls to
            // progresso.
            QTest::qSleep(5);
            progresso->IncProgressoTotal();
            if (QWidget *janela = QApplication::activeModalWidget(); janela && feitos > 100) {
                // The bar may lag behind the count, but after more than 100 steps it must show at
                // least 50.
                EXPECT_GE(janela->findChild<QProgressBar *>()->value(), 50);
                janela->findChild<QPushButton *>()->click();
            }
        },
        EAbort);
    EXPECT_LT(feitos, 200);
}

TEST_F(Dialogos, MessagesArriveInTheListWithTheirGroups)
{
    TnListaMensagem lista;
    // Added before the frame exists, so the frame also has to take over what the list already
    // holds.
    lista.Add(ntMsgInformacao, "Início");
    TnFraListaMensagem quadro(lista);
    const auto *arvore = quadro.findChild<QTreeWidget *>();
    TnTreeNode &grupo = lista.Grupo("recibos", ntMsgAviso, "{qtde} recibos com problemas");
    for (const char *texto : {"Recibo 1", "Recibo 2"})
        lista.Add(ntMsgErro, texto, &grupo).AddLinkDM("TnMobDMRECIBO");
    // The tree isn't expected to be filled at once. Two entries at the top are the single message
    // and the group; the two errors lie below the group.
    ASSERT_TRUE(QTest::qWaitFor([&] { return arvore->topLevelItemCount() == 2; }));
    // {qtde} has become the number of messages in the group.
    EXPECT_EQ(arvore->topLevelItem(1)->text(0), "2 recibos com problemas");
    EXPECT_TRUE(arvore->topLevelItem(1)->isExpanded()) << "errors are in sight";
    EXPECT_EQ(quadro.Texto(), "Início\n2 recibos com problemas\n  Recibo 1\n  Recibo 2\n");

    // The link leads to a module that isn't there.
    TnRespostas respostas;
    // Activates "Recibo 1" as a double click would. The signal can't be emitted on the const
    // pointer, hence the cast.
    Q_EMIT const_cast<QTreeWidget *>(arvore)->itemActivated(arvore->topLevelItem(1)->child(0), 0);
    ASSERT_EQ(respostas.Perguntas.size(), 1);
    EXPECT_TRUE(respostas.Perguntas[0].contains("TnMobDMRECIBO"));

    lista.Clear();
    EXPECT_EQ(arvore->topLevelItemCount(), 0);
}

TEST_F(Dialogos, TheTextEditorLoadsAndSaves)
{
    QTemporaryDir pasta;
    const QString nome = pasta.filePath("carta.txt");
    TnFrmEditorTexto editor;
    editor.SynEditTexto->setPlainText("Olá,\nção");
    {
        // The answers are used in order: the empty one gives up the first time, the file name
        // serves the second. The block ends them before new ones are prepared for opening.
        TnRespostas respostas{"", nome};
        editor.nBotaoSalvarClick();
        EXPECT_EQ(editor.SynEditTexto->toPlainText(), "Olá,\nção") << "giving up changes nothing";
        editor.nBotaoSalvarClick();
        EXPECT_EQ(editor.SynEditTexto->toPlainText(), "") << "what was saved is done with";
    }
    TnRespostas respostas{"", nome};
    editor.nBotaoAbrirClick();
    EXPECT_EQ(editor.SynEditTexto->toPlainText(), "");
    editor.nBotaoAbrirClick();
    EXPECT_EQ(editor.SynEditTexto->toPlainText(), "Olá,\nção");

    editor.show();
    // Ctrl+Return accepts the dialog and leaves the text in AArquivo, one entry for each line.
    QTest::keyClick(editor.SynEditTexto, Qt::Key_Return, Qt::ControlModifier);
    EXPECT_EQ(editor.result(), QDialog::Accepted);
    EXPECT_EQ(editor.AArquivo, QStringList({"Olá,", "ção"}));
}

// Builds the splash without showing it; the name, the nine entries and the size must be there from
// the constructor on.
TEST_F(Dialogos, TheSplashOfTheCommandProgramNamesItsParts)
{
    const TnFrmSQLSplash splash;
    EXPECT_EQ(splash.GetAppName(), "EXECUTOR DE COMANDOS SQL");
    EXPECT_EQ(splash.GetListaSplashItens().size(), 9);
    EXPECT_EQ(splash.GetListaSplashItens().last(), "Gerador de Relatórios");
    EXPECT_EQ(splash.size(), QSize(700, 467));
}
