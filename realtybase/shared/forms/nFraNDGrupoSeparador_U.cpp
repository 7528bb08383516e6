/*
 * Places a caption and a sunken line by hand, without a layout: the height is fixed, and each
 * resize stretches the line from the caption's end to near the right edge.
 */
#include "nFraNDGrupoSeparador_U.h"
#include <QLabel>

namespace nFraNDGrupoSeparador_U {

constexpr int Altura = 21, Recuo = 10, Espaco = 8;

TnFraNDGrupoSeparador::TnFraNDGrupoSeparador(QWidget *dono, const QString &caption, int largura)
    : QWidget(dono), nLabel(new QLabel(caption, this)), nPanel(new QFrame(this))
{
    nPanel->setFrameStyle(QFrame::HLine | QFrame::Sunken);
    setFixedHeight(Altura);
    // 420 becomes 400, one Recuo less at each side.
    resize(largura != 0 ? largura - 2 * Recuo : width(), Altura);
}

void TnFraNDGrupoSeparador::resizeEvent(QResizeEvent *)
{
    nLabel->setGeometry(Recuo, 0, nLabel->sizeHint().width(), Altura);
    const int inicio = Recuo + nLabel->width() + Espaco;
    // A caption wider than the frame would make this width negative, hence the 0.
    nPanel->setGeometry(inicio, Altura / 2 - 1, std::max(0, width() - Espaco - inicio), 2);
}

}
