/*
 * Lays out an icon and a wrapping label in a coloured strip, and passes the label's text,
 * alignment, colour and font through. The frame keeps no copy of these: the getters read the label
 * itself, so a change made directly on nLabel shows in them too. Pintar and MudarFonte copy the
 * present palette or font, change a part and set it back, which leaves the other parts as they
 * were.
 */
#include "nFisFraMsgInfo_U.h"
#include <QHBoxLayout>
#include <QLabel>
#include <QStyle>

namespace nFisFraMsgInfo_U {
namespace {

void Pintar(QWidget &parte, QPalette::ColorRole papel, const QColor &cor)
{
    QPalette cores = parte.palette();
    cores.setColor(papel, cor);
    parte.setPalette(cores);
}

// The change is called once, before the return, so callers may capture their arguments by
// reference.
void MudarFonte(QLabel &rotulo, const std::function<void(QFont &)> &mudanca)
{
    QFont fonte = rotulo.font();
    mudanca(fonte);
    rotulo.setFont(fonte);
}

}

TnFisFraMsgInfo::TnFisFraMsgInfo(QWidget *pai) : QFrame(pai), nImage(new QLabel(this)), nLabel(new QLabel(this))
{
    // Without this, a child widget doesn't fill itself with the Window colour that is set next.
    setAutoFillBackground(true);
    Pintar(*this, QPalette::Window, QColor(91, 133, 208));
    nImage->setPixmap(style()->standardIcon(QStyle::SP_MessageBoxInformation).pixmap(32));
    nImage->setAlignment(Qt::AlignCenter);
    nImage->setFixedWidth(50);
    // Tags in a message are shown as they stand and not read as rich text.
    nLabel->setTextFormat(Qt::PlainText);
    nLabel->setWordWrap(true);
    nLabel->setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    SetTextoFontStyle({.Bold = true});
    SetTextoFontColor(Qt::white);

    auto *linha = new QHBoxLayout(this);
    linha->setContentsMargins(3, 3, 3, 3);
    linha->addWidget(nImage);
    // The stretch gives the label all the spare width, while the icon keeps its 50 pixels.
    linha->addWidget(nLabel, 1);
}

QString TnFisFraMsgInfo::TextoInfo() const { return nLabel->text(); }
void TnFisFraMsgInfo::SetTextoInfo(const QString &texto) { nLabel->setText(texto); }
Qt::Alignment TnFisFraMsgInfo::TextoAlignment() const { return nLabel->alignment() & Qt::AlignHorizontal_Mask; }
// Qt holds both directions in one value, so the other half is read back and joined in. From left
// and centred, AlignRight gives right and still centred. Pass horizontal flags only: a vertical
// one would be added to the present one.
void TnFisFraMsgInfo::SetTextoAlignment(Qt::Alignment alinhamento) { nLabel->setAlignment(alinhamento | TextoLayout()); }
Qt::Alignment TnFisFraMsgInfo::TextoLayout() const { return nLabel->alignment() & Qt::AlignVertical_Mask; }
void TnFisFraMsgInfo::SetTextoLayout(Qt::Alignment alinhamento) { nLabel->setAlignment(alinhamento | TextoAlignment()); }
QColor TnFisFraMsgInfo::TextoFontColor() const { return nLabel->palette().color(QPalette::WindowText); }
void TnFisFraMsgInfo::SetTextoFontColor(const QColor &cor) { Pintar(*nLabel, QPalette::WindowText, cor); }
QString TnFisFraMsgInfo::TextoFont() const { return nLabel->font().family(); }
// Qt gives -1 when the font's size was set in pixels.
int TnFisFraMsgInfo::TextoFontSize() const { return nLabel->font().pointSize(); }

void TnFisFraMsgInfo::SetTextoFont(const QString &nome)
{
    MudarFonte(*nLabel, [&](QFont &fonte) { fonte.setFamily(nome); });
}

// Qt wants a size above zero.
void TnFisFraMsgInfo::SetTextoFontSize(int pontos)
{
    MudarFonte(*nLabel, [&](QFont &fonte) { fonte.setPointSize(pontos); });
}

TnFisFraMsgInfo::TFontStyle TnFisFraMsgInfo::TextoFontStyle() const
{
    const QFont &fonte = nLabel->font();
    return {fonte.bold(), fonte.italic(), fonte.underline(), fonte.strikeOut()};
}

// Sets all four, so a style that the caller leaves out is switched off. To change just one, start
// from what TextoFontStyle returns.
void TnFisFraMsgInfo::SetTextoFontStyle(TFontStyle estilo)
{
    MudarFonte(*nLabel, [&](QFont &fonte) {
        fonte.setBold(estilo.Bold);
        fonte.setItalic(estilo.Italic);
        fonte.setUnderline(estilo.Underline);
        fonte.setStrikeOut(estilo.StrikeOut);
    });
}

}
