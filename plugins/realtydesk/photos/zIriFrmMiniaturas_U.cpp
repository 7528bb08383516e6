/*
 * Shows photos as tiles of one size in a scrolling page, grouped under headings. Iniciar builds
 * the page, runs the process and calls Mostrar, from which a subclass can pass its photos to
 * MostrarFotos. That makes one grid for each run of photos with the same group. A grid places its
 * tiles when it is resized, and a tile hands its photo's Seq to Ampliar.
 */
#include "zIriFrmMiniaturas_U.h"
#include "nDMPowerParam.h"
#include "nFraNDGrupoSeparador_U.h"
#include "nImagem.h"
#include <QKeyEvent>
#include <QLabel>
#include <QScrollArea>
#include <QShortcut>
#include <QVBoxLayout>

using namespace zIriMiniaturas_U;

namespace zIriFrmMiniaturas_U {
namespace {

// A tile's side and the step from row to row, which leaves 5 pixels between rows.
constexpr int Lado = 160, Passo = 165;

class TnLadrilho : public QLabel {
public:
    TnLadrilho(const TnMiniatura &foto, QWidget *pai, std::function<void()> ampliar) : QLabel(pai), ampliar(std::move(ampliar))
    {
        setPixmap(QPixmap::fromImage(LerImagem(foto.Foto))); // one that can't be read leaves its tile empty
        setObjectName("miniatura");
        setToolTip(foto.Comentario.isEmpty() ? "Imagem" : "<qt>" + foto.Comentario.toHtmlEscaped());
        setAlignment(Qt::AlignCenter);
        setFixedSize(Lado, Lado);
        setFocusPolicy(Qt::StrongFocus);
        setFrameStyle(Panel | Sunken);
    }

protected:
    void focusInEvent(QFocusEvent *) override { Moldura(Box | Plain, 3); }
    void focusOutEvent(QFocusEvent *) override { Moldura(Panel | Sunken, 1); }
    void mouseDoubleClickEvent(QMouseEvent *) override { ampliar(); }
    void keyPressEvent(QKeyEvent *evento) override
    {
        switch (evento->key()) {
        case Qt::Key_Return:
        case Qt::Key_Enter: ampliar(); break;
        case Qt::Key_Left: focusPreviousChild(); break;
        case Qt::Key_Right: focusNextChild(); break;
        default: evento->ignore();
        }
    }

private:
    void Moldura(int estilo, int largura)
    {
        setFrameStyle(estilo);
        setLineWidth(largura);
    }
    const std::function<void()> ampliar;
};

/// As many tiles in a row as fit, with what is left between them.
class TnLadrilhos : public QWidget {
public:
    // The tiles are children of this widget, which deletes them; the list gives their order.
    std::vector<QWidget *> Itens;

protected:
    void resizeEvent(QResizeEvent *) override
    {
        // A width of 700 takes 4 tiles and leaves 60, so the gap is 60 / 6 = 10 and the columns
        // start at 10, 180, 350 and 520. The max avoids a division by zero when the width is below
        // one tile.
        const int porLinha = std::max(width() / Lado, 1), espaco = width() % Lado / (porLinha + 2), total = int(Itens.size());
        for (int i = 0; i < total; ++i)
            Itens[size_t(i)]->move(espaco + i % porLinha * (Lado + espaco), i / porLinha * Passo);
        // Rounds the rows up: 5 tiles at 4 a row need 2 rows, 330 pixels.
        setFixedHeight((total + porLinha - 1) / porLinha * Passo);
    }
};

}

TnFrmMiniaturas::TnFrmMiniaturas(TnDM &modulo) : TnFrmVisual(modulo), rolagem(new QScrollArea)
{
    CriarBotoesDoModulo();
    rolagem->setWidgetResizable(true);
    rolagem->setFrameShape(QFrame::NoFrame);
    rolagem->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn); // its coming would change the rows, and they its need
    Corpo()->addWidget(rolagem, 1);
    auto *sair = new QShortcut(Qt::Key_Escape, this, nullptr, nullptr, Qt::WidgetWithChildrenShortcut);
    // Queued, so that the page closes after the shortcut's signal has returned.
    connect(sair, &QShortcut::activated, this, [this] { Formulario().Fechar(); }, Qt::QueuedConnection);
}

void TnFrmMiniaturas::Iniciar()
{
    auto *conteudo = new QWidget;
    pagina = new QVBoxLayout(conteudo);
    pagina->setContentsMargins(0, 0, 0, 0);
    Executar([this] {
        static_cast<TnDMPowerParam &>(Modulo()).ExecutarPeloUsuario();
        Mostrar();
    });
    // Takes the spare height, so that a few photos stay at the top.
    pagina->addStretch();
    rolagem->setWidget(conteudo);
    // Without photos the scroll area gets the focus, as Escape works only while the focus is
    // inside this page.
    QWidget *primeira = conteudo->findChild<QLabel *>("miniatura");
    (primeira ? primeira : rolagem)->setFocus();
}

void TnFrmMiniaturas::MostrarFotos(const std::vector<TnMiniatura> &fotos)
{
    TnLadrilhos *grupo = nullptr;
    for (size_t i = 0; i < fotos.size(); ++i) {
        const TnMiniatura &foto = fotos[i];
        // Only neighbours are compared, so photos of one group must come together: A, B, A makes
        // three grids.
        if (i == 0 || foto.Grupo != fotos[i - 1].Grupo) {
            if (!foto.Grupo.isEmpty())
                pagina->addWidget(new nFraNDGrupoSeparador_U::TnFraNDGrupoSeparador(this, foto.Grupo));
            pagina->addWidget(grupo = new TnLadrilhos);
        }
        // The tile keeps a copy of Seq, because the list may be gone when it is clicked.
        grupo->Itens.push_back(new TnLadrilho(foto, grupo, [this, seq = foto.Seq] { Executar([&] { Ampliar(seq); }); }));
    }
}

}
