/*
 * Checks both widgets by the geometry they have once shown, and the photo form also by the comment
 * that follows its rows. The expected numbers repeat the spacing constants of the two widgets, so
 * a change there has to be made here too. The tests share one application object, which lives as
 * long as the suite.
 */
#include "nDMPowerParam.h"
#include "nFraNDGrupoSeparador_U.h"
#include "nFrmFotoAmpliada_U.h"
#include "nProjeto.h"
#include <QBuffer>
#include <QFrame>
#include <QLabel>
#include <QPushButton>
#include <QTextEdit>
#include <gtest/gtest.h>

using namespace nFraNDGrupoSeparador_U;
using namespace nFrmFotoAmpliada_U;

namespace {

struct Janelas : testing::Test {
    static void SetUpTestSuite() { programa = std::make_unique<TnAplicacao>(quantos, argumentos); }
    static void TearDownTestSuite() { programa.reset(); }

    // Static, since Qt's application object refers to argc and argv for as long as it lives.
    static inline char nome[] = "teste", *argumentos[] = {nome, nullptr};
    static inline int quantos = 1;
    static inline std::unique_ptr<TnAplicacao> programa;
};

}

TEST_F(Janelas, AProcessShowsItsPhotoEnlarged)
{
    TnPacote pacote("galeria");
    TnClasse classe{"TnMobDPFoto", {}, FabricarDM<TnDMPowerParam>};
    classe.Declaracao.FormClass = "TnFrmFotoAmpliada";
    pacote.Registrar(classe);
    const auto processo = ExigirDMNovo("TnMobDPFoto");
    // Declared before the form and so destroyed after it: the form's destructor still has to leave
    // these rows.
    TnClientDataSet fotos;
    fotos.AddField("COMENTARIO", ftString, 250);
    fotos.CreateDataSet();
    fotos.AppendRecord({"Frente da casa"});
    fotos.AppendRecord({"Jardim"});

    const auto form = CriarFrm(*processo);
    auto *ampliada = dynamic_cast<TnFrmFotoAmpliada *>(form.get());
    ASSERT_TRUE(ampliada);
    EXPECT_TRUE(processo->Form()->Maximizado);
    QByteArray arquivo;
    QBuffer saida(&arquivo);
    QImage(4000, 1000, QImage::Format_RGB32).save(&saida, "PNG");
    ampliada->SetFoto(arquivo);
    ampliada->SetDatasource(&fotos);
    // The first size has room for the full frame; the second is too low for it, so the photo must
    // shrink for the comment to stay inside.
    for (const QSize tela : {QSize(1600, 1000), QSize(1000, 500)}) {
        form->resize(tela);
        form->show();
        QCoreApplication::processEvents();
        const QWidget *area = ampliada->btnAnterior->parentWidget();
        const auto *comentario = area->findChild<QTextEdit *>();
        const auto *foto = area->findChild<QLabel *>(QString(), Qt::FindDirectChildrenOnly);
        // QRect::right() is the last pixel inside, hence the + 1 before the gap of 12.
        EXPECT_EQ(ampliada->btnAnterior->geometry().right() + 1 + 12, foto->x());
        EXPECT_EQ(ampliada->btnProxima->x(), foto->geometry().right() + 1 + 12);
        EXPECT_EQ(comentario->y(), foto->geometry().bottom() + 1 + 3);
        EXPECT_TRUE(area->rect().contains(comentario->geometry()));
        const QSize mostrada = foto->pixmap(Qt::ReturnByValue).size();
        // The picture is 4:1, and rounding the height by one pixel shifts the product by 4.
        EXPECT_NEAR(mostrada.width(), 4 * mostrada.height(), 4);
        EXPECT_EQ(comentario->toPlainText(), fotos["COMENTARIO"].AsString());
        // Moving the cursor is enough: the form hears of it and shows the other comment.
        fotos.First();
        EXPECT_EQ(comentario->toPlainText(), "Frente da casa");
    }
}

TEST_F(Janelas, AGroupsLineBeginsBehindItsCaption)
{
    QWidget dono;
    TnFraNDGrupoSeparador separador(&dono, "Dados do Imóvel", 420);
    // The parts are placed in resizeEvent, which Qt holds back until the widget is shown.
    dono.show();
    const auto *rotulo = separador.findChild<QLabel *>();
    const auto linhas = separador.findChildren<QFrame *>();
    // QLabel is itself a QFrame, so the search finds the caption as well as the line.
    const QFrame *linha = linhas.front() == rotulo ? linhas.back() : linhas.front();
    EXPECT_EQ(separador.size(), QSize(400, 21));
    EXPECT_EQ(rotulo->x(), 10);
    EXPECT_EQ(linha->x(), rotulo->geometry().right() + 1 + 8);
    // The line ends 8 before the right edge: 400 - 8 = 392.
    EXPECT_EQ(linha->geometry().right() + 1, 392);
}
