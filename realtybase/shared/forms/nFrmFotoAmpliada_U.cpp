/*
 * Shows one picture scaled to its frame, with a button at each side and a read-only comment below.
 * The process supplies the picture through SetFoto and the rows through SetDatasource, in either
 * order. A resize of area leads to Arrumar, which places the widgets by hand and ends in
 * MostrarFoto, because the scale depends on the frame. The comment takes another path: the form
 * observes the rows and reads the field anew at each notice.
 */
#include "nFrmFotoAmpliada_U.h"
#include "nImagem.h"
#include "nPainelCampos.h"
#include <QEvent>
#include <QLabel>
#include <QPushButton>
#include <QTextEdit>
#include <QVBoxLayout>

namespace nFrmFotoAmpliada_U {

namespace {

constexpr QSize TamanhoFoto(800, 600);
constexpr int AlturaComentario = 55, EspacoBotao = 12, EspacoComentario = 3;

[[maybe_unused]] const bool registrado = [] {
    RegistrarFrm("TnFrmFotoAmpliada", FabricaFrm<TnFrmFotoAmpliada>());
    return true;
}();

}

TnFrmFotoAmpliada::TnFrmFotoAmpliada(TnDM &modulo)
    : TnFrmPowerParam(modulo), area(new QWidget), nPanelFoto(new QLabel(area)), nPanelComentario(new QTextEdit(area))
{
    setWindowTitle("Ampliar Foto");
    Formulario().Maximizado = true;
    Parametros().parentWidget()->hide();
    btnAnterior = new QPushButton("Anterior", area);
    btnProxima = new QPushButton("Próxima", area);
    nPanelFoto->setAlignment(Qt::AlignCenter);
    nPanelFoto->setFrameShape(QFrame::StyledPanel);
    nPanelComentario->setReadOnly(true);
    nPanelComentario->setFocusPolicy(Qt::ClickFocus); // the keyboard goes from photo to photo
    area->setMinimumSize(400, 300);
    // The widgets are placed within area, so its own resize counts, not that of the form.
    area->installEventFilter(this);
    Corpo()->addWidget(area, 1);
    if (auto *galeria = dynamic_cast<IGaleria *>(&modulo))
        galeria->SetFrmFoto(*this);
}

// The rows outlive the form, so it takes itself off their observers first.
TnFrmFotoAmpliada::~TnFrmFotoAmpliada() { SetDatasource(nullptr); }

void TnFrmFotoAmpliada::SetFoto(const QByteArray &arquivo)
{
    foto = QPixmap::fromImage(LerImagem(arquivo));
    MostrarFoto();
}

void TnFrmFotoAmpliada::SetDatasource(TnClientDataSet *dados)
{
    if (nDatasource)
        nDatasource->DeixarDeObservar(this);
    nDatasource = dados;
    if (nDatasource)
        nDatasource->Observar(this);
    MostrarComentario();
}

bool TnFrmFotoAmpliada::eventFilter(QObject *objeto, QEvent *evento)
{
    if (objeto == area && evento->type() == QEvent::Resize)
        Arrumar();
    return TnFrmPowerParam::eventFilter(objeto, evento);
}

void TnFrmFotoAmpliada::Arrumar()
{
    const QSize anterior = btnAnterior->sizeHint(), proxima = btnProxima->sizeHint();
    // Both sides reserve room for the wider button, which keeps the photo centred.
    const int aosLados = 2 * (std::max(anterior.width(), proxima.width()) + EspacoBotao);
    // On a small screen the photo gives way, so that buttons and comment stay in sight.
    const QSize tamanho = TamanhoFoto.boundedTo(area->size() - QSize(aosLados, EspacoComentario + AlturaComentario));
    // An area 500 high leaves 500 - 3 - 55 = 442 for the photo instead of 600.
    const QRect painel(QPoint((area->width() - tamanho.width()) / 2, 0), tamanho);
    const int meio = painel.center().y();
    nPanelFoto->setGeometry(painel);
    btnAnterior->setGeometry(QRect({painel.left() - anterior.width() - EspacoBotao, meio - anterior.height() / 2}, anterior));
    // Uses left() + width() because QRect::right() is one pixel less than that.
    btnProxima->setGeometry(QRect({painel.left() + painel.width() + EspacoBotao, meio - proxima.height() / 2}, proxima));
    nPanelComentario->setGeometry(painel.left(), painel.top() + painel.height() + EspacoComentario, painel.width(), AlturaComentario);
    MostrarFoto();
}

void TnFrmFotoAmpliada::MostrarFoto()
{
    // Scales from the picture as loaded, not from the one on show, so repeated resizing costs no
    // sharpness. In a space of 800 x 600, a picture of 4000 x 1000 becomes 800 x 200.
    nPanelFoto->setPixmap(foto.isNull() ? foto
                                        : foto.scaled(nPanelFoto->contentsRect().size(), Qt::KeepAspectRatio, Qt::SmoothTransformation));
}

void TnFrmFotoAmpliada::MostrarComentario()
{
    // No rows, closed rows or a missing field all give an empty text, which also clears the
    // previous comment.
    const TField *comentario = nDatasource && nDatasource->Active() ? nDatasource->FindField("Comentario") : nullptr;
    const QString texto = comentario ? comentario->AsString() : QString();
    Qt::mightBeRichText(texto) ? nPanelComentario->setHtml(texto) : nPanelComentario->setPlainText(texto);
}

}
