/*
 * Shows a picture in a modal dialog with coloured circles on it and returns the point that was
 * clicked. MostrarPlanta decodes the bytes and runs the dialog; the label inside paints the marks,
 * keeps the click and accepts the dialog, which ends exec.
 */
#include "nIncFrmPlanta.h"
#include "nDica.h"
#include "nExcecoes.h"
#include "nImagem.h"
#include <QApplication>
#include <QDialog>
#include <QHelpEvent>
#include <QLabel>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollArea>
#include <QToolTip>
#include <QVBoxLayout>

namespace nIncFrmPlanta {
namespace {

constexpr int Raio = 9;

class TnPlanta final : public QLabel {
public:
    TnPlanta(const QPixmap &foto, const std::vector<TnMarca> &marcas, QDialog &janela) : marcas(marcas), janela(janela)
    {
        setPixmap(foto);
        setFixedSize(foto.size());
        setCursor(Qt::CrossCursor);
    }
    std::optional<QPoint> Clicado;

protected:
    void paintEvent(QPaintEvent *evento) override
    {
        QLabel::paintEvent(evento);
        QPainter pincel(this);
        pincel.setRenderHint(QPainter::Antialiasing);
        for (const TnMarca &marca : marcas) {
            pincel.setPen(QPen(marca.Escolhida ? Qt::black : Qt::white, marca.Escolhida ? 3 : 1));
            pincel.setBrush(marca.Cor);
            pincel.drawEllipse(marca.Onde, Raio, Raio);
        }
    }
    void mousePressEvent(QMouseEvent *evento) override
    {
        // The label has the size of the picture and doesn't scale it, so this position is also the
        // one on the picture.
        Clicado = evento->pos();
        janela.accept();
    }
    bool event(QEvent *evento) override
    {
        if (evento->type() != QEvent::ToolTip)
            return QLabel::event(evento);
        const auto *pedido = static_cast<QHelpEvent *>(evento);
        // The distance is |dx| + |dy|, up to 18: a pointer 10 across and 8 down still hits. Of
        // several marks the first in the list wins.
        const auto marca =
            std::ranges::find_if(marcas, [&](const TnMarca &m) { return (m.Onde - pedido->pos()).manhattanLength() <= 2 * Raio; });
        QToolTip::showText(pedido->globalPos(), marca == marcas.end() ? QString() : ::Dica(marca->Dica), this);
        return true;
    }

private:
    // Held by reference, which works because exec returns before the caller's vector and the
    // dialog go.
    const std::vector<TnMarca> &marcas;
    QDialog &janela;
};

}

std::optional<QPoint> MostrarPlanta(const QString &titulo, const QByteArray &foto, const std::vector<TnMarca> &marcas)
{
    const QPixmap imagem = QPixmap::fromImage(LerImagem(foto));
    if (imagem.isNull())
        throw Exception("A planta não tem uma imagem que possa ser mostrada.");
    QDialog janela(QApplication::activeWindow());
    janela.setWindowTitle(titulo);
    auto *quadro = new QScrollArea;
    auto *planta = new TnPlanta(imagem, marcas, janela);
    quadro->setWidget(planta);
    (new QVBoxLayout(&janela))->addWidget(quadro);
    janela.resize(imagem.size().boundedTo({1000, 700}) + QSize(40, 40));
    janela.exec();
    // The dialog owns the label through its layout, so the answer is read before it goes out of
    // scope.
    return planta->Clicado;
}

}
