/*
 * Checks the formulas of the calculation base in three ways: computed over the events of a
 * receipt, accepted or refused by the dialog, and written in the real window with keys and mouse.
 * The fixture supplies two events and fills the static list of variables that the rental formulas
 * know. TnRespostas stands in for the person: it holds the answers in advance and keeps the
 * questions that were asked.
 */
#include "nDMRegraBaseCalculo_U.h"
#include "nAplicacaoDeTeste.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include <QListWidget>
#include <QPlainTextEdit>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

using nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo;

namespace {

/// The events of a receipt, and two variables that somebody computes.
class Formulas : public testing::Test {
protected:
    Formulas()
    {
        TnDMRegraBaseCalculo::VariaveisLoc = {{"vlrAluguel", "Valor do Aluguel"}, {"vlrMulta", "Multa"}};
        eventos.AddField("CODIGOEVENTO", ftInteger);
        eventos.AddField("SOMAINQUILINO", ftFloat);
        eventos.AddField("SOMAPROPRIETARIO", ftFloat);
        eventos.CreateDataSet();
        eventos.SetIndexFieldNames("CODIGOEVENTO");
        eventos.AppendRecord({12, 80.0, 50.0});
        eventos.AppendRecord({3, 10.5, 0.0});
    }
    // The list is static and would outlive the fixture, so it is emptied lest later tests know
    // these variables.
    ~Formulas() override { TnDMRegraBaseCalculo::VariaveisLoc.clear(); }

    TnClientDataSet eventos;
};

// Gives the text of the Exception that the action raises, or an empty string when it ends
// normally. An exception of an unrelated type passes through and fails the test.
template <class Acao> QString Erro(Acao acao)
{
    try {
        acao();
    } catch (const Exception &erro) {
        return erro.Message();
    }
    return {};
}

}

TEST_F(Formulas, RentalsComputeWithTheEventsOfAReceipt)
{
    TnDMRegraBaseCalculo regra;
    regra.RegistrarLOC();
    regra.SetcdsLoc(eventos);
    // vlrMulta gets no value and counts as 0, so vlrAluguel / 100 + vlrMulta gives 10.
    regra.cdsVarLoc["vlrAluguel"] = 1000;
    // The column named in the call decides which amount an event yields. In the second case that
    // is 80 * 0.1 + 10.5 = 18.5 for SOMAINQUILINO and 50 * 0.1 + 0 = 5 for SOMAPROPRIETARIO. In
    // the last, event 3 has 10.5 and then 0, so the condition leads to 20 and then to 7. A missing
    // event counts as 0, and function names ignore case.
    const struct {
        const char *formula;
        double inquilino, proprietario;
    } casos[] = {{"vlrEvento(12)", 80, 50},
                 {"vlrEvento(12) * 0.1 + VLREVENTO(3)", 18.5, 5},
                 {"vlrEvento(99)", 0, 0},
                 {"  ", 0, 0},
                 {"vlrAluguel / 100 + vlrMulta", 10, 10},
                 {"IF(vlrEvento(3) > 0, MAX(vlrEvento(3), 20), 7)", 20, 7}};
    for (const auto &caso : casos) {
        EXPECT_DOUBLE_EQ(regra.ExecutarFormulaLOC(caso.formula, "SOMAINQUILINO"), caso.inquilino) << caso.formula;
        EXPECT_DOUBLE_EQ(regra.ExecutarFormulaLOC(caso.formula, "SOMAPROPRIETARIO"), caso.proprietario) << caso.formula;
    }

    const auto erro = [&](const char *formula) { return Erro([&] { regra.ExecutarFormulaLOC(formula, "SOMAINQUILINO"); }); };
    for (const char *errada : {"vlrEvento()", "vlrEvento(12, 3)", "vlrEvento(12", "vlrOutro"})
        EXPECT_TRUE(erro(errada).startsWith("Problema de sintaxe na fórmula!")) << errada;
    // The missing event makes the divisor 0, which shows only while computing, so the message
    // lacks the syntax heading. Positions count from 1: the fifth character is where the divisor
    // begins.
    EXPECT_EQ(erro("1 / vlrEvento(99)"), "Expressão \"1 / vlrEvento(99)\", posição 5: divisão por zero.") << "its syntax is right";

    // Afterwards neither the function nor the variables are known, though the data set and the
    // value of vlrAluguel are still there.
    regra.UnRegistrarLOC();
    EXPECT_NE(erro("vlrEvento(12)"), "");
    EXPECT_NE(erro("vlrAluguel"), "");
}

TEST_F(Formulas, WhatIsWrongIsSaidBeforeAFormulaIsAccepted)
{
    // The dialog checks rental formulas without a call to RegistrarLOC before it.
    TnDMRegraBaseCalculo regra;
    {
        // One answer for each of the three dialogs: an accepted text loses its final line break,
        // cancelling gives back the formula passed in, and an emptied field gives an empty
        // formula.
        TnRespostas respostas{"pFormula=vlrAluguel / vlrMulta\n", "Cancelar", "pFormula="};
        EXPECT_EQ(regra.MontarFormulaLOC("vlrMulta"), "vlrAluguel / vlrMulta");
        EXPECT_EQ(regra.MontarFormulaLOC("vlrMulta"), "vlrMulta");
        EXPECT_EQ(regra.MontarFormulaLOC("vlrMulta"), "");
        EXPECT_EQ(respostas.Perguntas[0], "Regra para Base de Cálculo Locação");
    }
    // Answers the dialog with this formula and returns the text of the refusal; empty means that
    // it was accepted.
    const auto recusa = [&](const char *formula, int tamanho) {
        TnRespostas respostas{QString("pFormula=") + formula};
        return Erro([&] { regra.MontarFormulaLOC({}, tamanho); });
    };
    EXPECT_EQ(recusa("vlrAluguel * 0,5", 0),
              "Problema de sintaxe na fórmula!\n\n"
              "Expressão \"vlrAluguel * 0,5\", posição 15: as casas decimais levam ponto, não vírgula.");
    // The limit is inclusive: the 8 characters of vlrMulta fit into 8, the 10 of the next formula
    // don't.
    EXPECT_EQ(recusa("vlrMulta", 8), "");
    EXPECT_EQ(recusa("vlrMulta*2", 8), "A fórmula tem 10 caracteres, mas só há lugar para 8.");

    // The financial family has neither these variables nor that function.
    TnDMRegraBaseCalculo financeira;
    // The fixture has filled the rental variables here too, so the refusal of vlrAluguel shows
    // that the financial family doesn't look at them.
    TnRespostas respostas{"pFormula=MAX(1, 2)", "pFormula=vlrAluguel", "pFormula=vlrEvento(1)"};
    EXPECT_EQ(financeira.MontarFormulaFPR({}), "MAX(1, 2)");
    EXPECT_EQ(respostas.Perguntas[0], "Regra para Base de Cálculo Financeiro");
    for (int i = 0; i < 2; ++i)
        EXPECT_THROW(financeira.MontarFormulaFPR({}), Exception);
}

namespace {

/// What has the focus; behind a closed dialog it comes back a moment later.
QWidget *ComFoco()
{
    // Raises instead of handing a null widget to the key functions.
    if (!QTest::qWaitFor([] { return QApplication::focusWidget() != nullptr; }))
        throw Exception("Nada tem o foco.");
    return QApplication::focusWidget();
}
void Tecla(Qt::Key tecla, Qt::KeyboardModifiers com = Qt::NoModifier)
{
    QTest::keyClick(ComFoco(), tecla, com);
    // Lets whatever the key has queued, such as a change of focus, happen before the next step
    // looks for the focus.
    QCoreApplication::processEvents();
}
void Letras(const char *texto) { QTest::keyClicks(ComFoco(), texto); }

}

TEST_F(Formulas, APersonWritesOneWithKeysAndMouse)
{
    AplicacaoDeTeste programa;
    QStringList textos;
    // MontarFormulaLOC blocks in its modal dialog, so the steps are queued beforehand and run
    // inside the dialog's own event loop.
    QTimer::singleShot(50, [&] {
        QWidget *janela = QApplication::activeModalWidget();
        auto *formula = janela->findChild<QPlainTextEdit *>();
        const auto anotar = [&] { textos << formula->toPlainText(); };
        Letras(" + ");
        Tecla(Qt::Key_Tab); // the variables
        // Moves from the first variable to the second, vlrMulta. Return inserts it at the cursor
        // and gives the focus back to the formula.
        Tecla(Qt::Key_Down);
        Tecla(Qt::Key_Return);
        anotar();
        EXPECT_TRUE(formula->hasFocus());
        Letras(" * ");
        Tecla(Qt::Key_Tab);
        Tecla(Qt::Key_Tab); // the functions
        Tecla(Qt::Key_Return);
        anotar();
        {
            // The text still ends in an open bracket, so Ctrl+Return must complain and leave the
            // dialog open. The answers live in this block only, to receive that message in place
            // of a second window.
            TnRespostas respostas;
            Tecla(Qt::Key_Return, Qt::ControlModifier);
            EXPECT_TRUE(respostas.Perguntas.value(0).startsWith("Problema de sintaxe na fórmula!"));
            EXPECT_TRUE(formula->hasFocus());
        }
        Letras("12)");

        formula->moveCursor(QTextCursor::Start);
        auto *variaveis = janela->findChild<QListWidget *>();
        const QPoint primeira = variaveis->visualItemRect(variaveis->item(0)).center();
        QTest::mouseClick(variaveis->viewport(), Qt::LeftButton, {}, primeira);
        // A single click precedes the double click, yet the name must go in just once, at the
        // start where the cursor was put.
        QTest::mouseDClick(variaveis->viewport(), Qt::LeftButton, {}, primeira);
        Letras(" + ");
        anotar();
        Tecla(Qt::Key_Return, Qt::ControlModifier);
    });
    TnDMRegraBaseCalculo regra;
    EXPECT_EQ(regra.MontarFormulaLOC("5"), "vlrAluguel + 5 + vlrMulta * vlrEvento(12)");
    EXPECT_EQ(textos, QStringList({"5 + vlrMulta", "5 + vlrMulta * vlrEvento(", "vlrAluguel + 5 + vlrMulta * vlrEvento(12)"}));
}
