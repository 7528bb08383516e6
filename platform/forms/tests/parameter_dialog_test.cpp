#include "nDMPowerParam.h"
#include "nDialogos.h"
#include <QApplication>
#include <QTest>
#include <QTimer>

namespace {

/// Presses a key in the dialog in front.
void Tecla(Qt::Key tecla, Qt::KeyboardModifiers com = Qt::NoModifier)
{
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
