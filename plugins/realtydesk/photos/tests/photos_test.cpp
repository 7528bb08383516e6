/*
 * Opens the album and the gallery of enlarged photos in a window and looks at what they really
 * show. The fixture stores plain coloured pictures, so that a photo can be recognised by one
 * pixel. Each test leaves a callback in NaJanela, which receives the module once it is opened,
 * checks it and closes the window by resetting janela.
 */
#include "nNoProcesso.h"
#include "realtymenuSSql_U.h"
#include "zIriDPAlbumFotos_U.h"
#include "zIriDPAmpliarFotos_U.h"
#include "zIriSFuncoes_U.h"
#include <QBuffer>

using namespace realtymenuSSql_U;

namespace {

/// Property 1 has a red and a green photo, both the first in order; its development a blue one and one that can't be read.
class Fotos : public NoProcesso {
protected:
    void SetUp() override
    {
        NoProcesso::SetUp();
        CriarImovel(1, 1);
        Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (1, 9)");
        // One picture serves as both the small and the large photo.
        Executar("insert into IMOVELFOTO values (1, 1, 1, 1, :F, :F, 'Sala', '1')", {Foto(Qt::red)});
        Executar("insert into IMOVELFOTO values (1, 1, 2, 1, :F, :F, 'Quintal', '1')", {Foto(Qt::green)});
        Executar("insert into EMPREENDIMENTOFOTO values (1, 9, 1, :F, :F, 'Fachada')", {Foto(Qt::blue)});
        // This is no image at all, so it must keep its place in the lists while showing nothing.
        Executar("insert into EMPREENDIMENTOFOTO values (1, 9, 2, 'x', 'x', 'Estragada')");
    }
    static QByteArray Foto(Qt::GlobalColor cor)
    {
        QImage imagem(160, 120, QImage::Format_RGB888);
        imagem.fill(cor);
        QBuffer arquivo;
        imagem.save(&arquivo, "jpg");
        return arquivo.data();
    }
    QString CorMostrada() const
    {
        // Takes the first label that has a picture. JPEG alters colours slightly, hence the limit
        // of 200 instead of exact values; what is neither red nor green counts as blue.
        for (const QLabel *rotulo : janela->findChildren<QLabel *>())
            if (!rotulo->pixmap().isNull()) {
                const QColor cor = rotulo->pixmap().toImage().pixelColor(5, 5);
                return cor.red() > 200 ? "vermelha" : cor.green() > 200 ? "verde" : "azul";
            }
        return "nenhuma";
    }
};

}

TEST_F(Fotos, AnAlbumGroupsItsPhotos)
{
    const auto grupos = [&](const QString &sql, const QString &titulo) {
        QStringList vistos;
        pessoa->NaJanela = [&](TnDM &album) {
            Mostrar(album);
            for (const auto &foto : dynamic_cast<zIriDPAlbumFotos_U::TnMobDPAlbumFotos &>(album).Fotos)
                vistos << foto.Grupo;
            // Each photo has its thumbnail, the unreadable one included. The button to enlarge is
            // off only when the album is empty.
            EXPECT_EQ(janela->findChildren<QLabel *>("miniatura").size(), vistos.size());
            EXPECT_EQ(Clicar(album, "Ampliar Imagem"), vistos.isEmpty() ? "desligado" : "");
            janela.reset();
        };
        zIriSFuncoes_U::AbrirAlbumFotos(sql, SelectFotoGrandeEmpreen(1, 9), titulo);
        return vistos.join(',');
    };
    // Photos of a property and of its development are told apart by fixed group names, whatever
    // the title; those of a development alone take the caller's title.
    EXPECT_EQ(grupos(SelectFotoPequenaImovelEmpreend(1, 1, 9), ""), "Imóvel,Imóvel,Empreendimento,Empreendimento");
    EXPECT_EQ(grupos(SelectFotoPequenaEmpreen(1, 9), "Obra"), "Obra,Obra");
    EXPECT_EQ(grupos("", "Obra"), "");
}

TEST_F(Fotos, EnlargedPhotosGoRoundByKeysAndByThemselves)
{
    Executar("update OPCAOSISTEMA set TEMPOEXIBIRFOTO = 2");
    pessoa->NaJanela = [&](TnDM &modulo) {
        auto &galeria = dynamic_cast<zIriDPAmpliarFotos_U::TnMobDPAmpliarFotos &>(modulo);
        Mostrar(galeria);
        QStringList vistas = {CorMostrada()};
        // The order is red, green, blue, unreadable, and the gallery opens at the third. The keys
        // lead to places 4, 1, 2, 1 and 4, so the round is closed once in each direction.
        for (const Qt::Key tecla : {Qt::Key_Right, Qt::Key_PageDown, Qt::Key_Down, Qt::Key_Left, Qt::Key_Up}) {
            Tecla(tecla);
            vistas << CorMostrada();
        }
        EXPECT_EQ(vistas.join(' '), "azul nenhuma vermelha verde vermelha nenhuma");
        EXPECT_FALSE(galeria.FCdsFoto.FindField("FOTOGRANDE")) << "only the one in sight is read";

        EXPECT_EQ(galeria.nTimer.interval(), 2000);
        // Shortened from two seconds to keep the test quick. The show starts at the unreadable
        // photo, so any colour that appears proves that it moved on by itself.
        galeria.nTimer.setInterval(10);
        Tecla(Qt::Key_E, Qt::ControlModifier);
        EXPECT_TRUE(QTest::qWaitFor([&] { return CorMostrada() != "nenhuma"; }, 60'000));
        Tecla(Qt::Key_P, Qt::ControlModifier);
        EXPECT_FALSE(galeria.nTimer.isActive());
        janela.reset();
    };
    zIriSFuncoes_U::AmpliarFoto(SelectFotoGrandeImovelEmpreend(1, 1, 9), 20001);

    pessoa->NaJanela = [&](TnDM &galeria) {
        Mostrar(galeria);
        EXPECT_EQ(CorMostrada(), "azul") << "a number that isn't there is the first one";
        janela.reset();
    };
    zIriSFuncoes_U::AmpliarFoto(SelectFotoGrandeEmpreen(1, 9), 77);
    EXPECT_FALSE(pessoa->NaJanela);
}
