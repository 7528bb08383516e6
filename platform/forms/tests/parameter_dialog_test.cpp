/*
 * Answers modal dialogs from inside: a timer is set first, then a call opens the dialog and
 * blocks, and the timer's function types into the window in front. What is checked there runs
 * before that call returns; its result is checked afterwards. The last test needs no dialog, as it
 * reads the labels of a form's header.
 */
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nFrmDlgScrollBox.h"
#include "nFrmVisual.h"
#include <QApplication>
#include <QLabel>
#include <QTest>
#include <QTimer>

namespace {

/// Presses a key in the dialog in front.
void Tecla(Qt::Key tecla, Qt::KeyboardModifiers com = Qt::NoModifier)
{
    // A modal window must be open. It gets the key itself if none of its fields has the focus.
    QWidget *janela = QApplication::activeModalWidget();
    QTest::keyClick(janela->focusWidget() ? janela->focusWidget() : janela, tecla, com);
}

}

TEST(ParameterDialog, StaysUntilTheAnswersAreGoodAndEscGivesUp)
{
    TnpqPowerParam params;
    params.AddParam("pCodigoImovel", {{"DisplayLabel", "Imóvel"}, {"ReadOnly", true}}) = 10;
    params.AddParam("pNome", {{"DisplayLabel", "Nome"}, {"Required", true}});
    QStringList titulos;
    QTimer::singleShot(20, [&] {
        QWidget *janela = QApplication::activeModalWidget();
        titulos << janela->windowTitle();
        // Set before Ctrl+Return, because the error message blocks in a loop of its own and needs
        // this timer to close it. The check below the key press runs after that.
        QTimer::singleShot(20, [&] {
            titulos << QApplication::activeModalWidget()->windowTitle();
            Tecla(Qt::Key_Escape);
        });
        Tecla(Qt::Key_Return, Qt::ControlModifier); // without a name
        EXPECT_EQ(QApplication::activeModalWidget(), janela);
        QTest::keyClicks(janela->focusWidget(), "Ana");
        Tecla(Qt::Key_Return, Qt::ControlModifier);
    });
    EXPECT_TRUE(SolicitarParametros(params, "Saída de Chave"));
    EXPECT_EQ(titulos, QStringList({"Saída de Chave", "Erro"}));
    EXPECT_EQ(params.Param("pNome").AsString(), "Ana");
    EXPECT_EQ(params.Param("pCodigoImovel").AsInteger(), 10);

    QTimer::singleShot(20, [] { Tecla(Qt::Key_Escape); });
    EXPECT_FALSE(SolicitarParametros(params, "Saída de Chave"));
}

TEST(ParameterDialog, TheReasonOfARefusalDoesntHideTheField)
{
    TnpqPowerParam params;
    for (const char *nome : {"pDataInicial", "pDataFinal"})
        params.AddParam(nome, {{"DisplayLabel", "Data"}, {"Tipo", "TnDateField"}});
    QTimer::singleShot(20, [] {
        const QWidget &janela = *QApplication::activeModalWidget();
        for (int linha = 0; linha < 2; ++linha) {
            // 30 February doesn't exist, so Return leaves a message at the field. The good date
            // afterwards leads on to the second field, where the message has less room below it.
            QTest::keyClicks(janela.focusWidget(), "30022025");
            Tecla(Qt::Key_Return);
            // Screen coordinates, so that widgets with different parents can be compared.
            const auto lugar = [](const QWidget &controle) { return QRect(controle.mapToGlobal(QPoint()), controle.size()); };
            const auto avisos = janela.findChildren<QLabel *>("aviso");
            const auto aviso = std::ranges::find_if(avisos, &QLabel::isVisible);
            ASSERT_NE(aviso, avisos.end());
            EXPECT_FALSE(lugar(**aviso).intersects(lugar(*janela.focusWidget()))) << linha;
            EXPECT_TRUE(lugar(janela).contains(lugar(**aviso))) << linha;
            QTest::keyClicks(janela.focusWidget(), "28022025");
            Tecla(Qt::Key_Return);
        }
        Tecla(Qt::Key_Escape);
    });
    SolicitarParametros(params, "Seleção");
}

TEST(ParameterDialog, OneThatCannotBeCancelledEndsOnlyWithAnAnswerThatItsOwnerTakes)
{
    TnFrmDlgScrollBox dialogo("Nova operação");
    dialogo.Texto = "Informe o código da nova operação";
    dialogo.PodeCancelar = false;
    dialogo.AddParam("pCodigo", {{"DisplayLabel", "Código"}});
    // Abort ends the closing with an exception, so the dialog stays. An empty field isn't 12 and
    // is turned down too.
    dialogo.OnCloseQuery = [&] {
        if (dialogo.Param("pCodigo").AsInteger() != 12)
            Abort();
    };
    QTimer::singleShot(20, [&] {
        QWidget *janela = QApplication::activeModalWidget();
        // Three ways out are tried before the right answer: Esc, closing the window and confirming
        // an empty field.
        Tecla(Qt::Key_Escape);
        janela->close();
        Tecla(Qt::Key_Return, Qt::ControlModifier);
        ASSERT_TRUE(janela->isVisible());
        QTest::keyClicks(janela->focusWidget(), "12");
        Tecla(Qt::Key_Return, Qt::ControlModifier);
    });
    EXPECT_TRUE(dialogo.ShowModal());
}

TEST(FormHeader, ShowsTheVisibleParametersAndFollowsTheirValues)
{
    TnpqPowerParam documento;
    documento.AddParam("pEmpresa", {{"DisplayLabel", "Empresa"}, {"Visible", false}}) = 1;
    documento.AddParam("pNumero", {{"DisplayLabel", "Número"}}) = 123;
    documento.AddParam("pData", {{"DisplayLabel", "Data"}, {"Tipo", "TnDateField"}}) = EncodeDate(2024, 3, 5);
    TnDM itens;
    // The hidden company uses up no heading: "Nota" replaces the label of pNumero, the first
    // visible parameter, and pData keeps its own.
    DisplayParamsMake(documento, itens.CriarForm(), "Documento Fiscal").Colunas = {"Nota"};
    TnFrmVisual form(itens);
    // Changed after the form was made, so the label has to follow the parameter: it reads 124, not
    // 123.
    documento.Param("pNumero") = 124;
    QStringList textos;
    for (const QLabel *letreiro : form.findChildren<QLabel *>())
        textos << letreiro->text();
    EXPECT_EQ(textos.join('|'), "Documento Fiscal|Nota|124|Data|05/03/2024");
}
