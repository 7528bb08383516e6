/*
 * Draws the signs of messages as a coloured disc with one character on it, painted anew for the
 * size asked for. IconeMensagem chooses colour and character by the kind of message; IconeDialogo
 * leads the dialog kinds to the same signs, except the question, which has its own.
 */
#include "nIcones.h"
#include "nEstilo.h"
#include "nMotorIcone.h"

namespace {

class TnSinal : public TnMotorIcone {
public:
    TnSinal(QColor cor, QString sinal) : cor(cor), sinal(std::move(sinal)) {}

    void paint(QPainter *pintor, const QRect &lugar, QIcon::Mode modo, QIcon::State) override
    {
        pintor->setRenderHint(QPainter::Antialiasing);
        pintor->setPen(Qt::NoPen);
        pintor->setBrush(modo == QIcon::Disabled ? Estilo::Linha : cor);
        // The shorter side keeps the disc round, and one pixel less keeps its smooth edge inside:
        // a place of 24 by 16 gets a disc of 15, centred.
        const qreal lado = qMin(lugar.width(), lugar.height());
        QRectF disco(0, 0, lado - 1, lado - 1);
        disco.moveCenter(QRectF(lugar).center());
        pintor->drawEllipse(disco);
        QFont letra = pintor->font();
        letra.setPixelSize(int(lado * 0.68));
        letra.setBold(true);
        pintor->setFont(letra);
        pintor->setPen(Estilo::Papel);
        pintor->drawText(disco, Qt::AlignCenter, sinal);
    }
    // QIcon asks for a copy when it has to part from a shared engine, and owns what it gets.
    QIconEngine *clone() const override { return new TnSinal(*this); }

private:
    QColor cor;
    QString sinal;
};

const QColor Aviso(0xD6, 0x8A, 0x10), Certo(0x2E, 0x8B, 0x57);

}

QIcon IconeMensagem(TnTipoMensagem tipo)
{
    const auto sinal = [](const QColor &cor, const char16_t *texto) { return QIcon(new TnSinal(cor, QString::fromUtf16(texto))); };
    switch (tipo) {
    case ntMsgErro: return sinal(Estilo::Erro, u"×");
    case ntMsgAviso: return sinal(Aviso, u"!");
    case ntMsgIncosistencia: return sinal(Aviso, u"≠");
    case ntMsgSQL: return sinal(Estilo::TextoFraco, u"S");
    case ntMsgInformacao: return sinal(Estilo::Destaque, u"i");
    case ntMsgConfirmacao: return sinal(Certo, u"✓");
    case ntMsgExclusao: return sinal(Estilo::TextoFraco, u"−");
    case ntMsgRobo: return sinal(Estilo::Destaque, u"R");
    case ntMsgRoboAlerta: return sinal(Aviso, u"R");
    }
    // A value outside the list gets an empty icon.
    return {};
}

QIcon IconeDialogo(TnTipoDialogo tipo)
{
    switch (tipo) {
    case mtWarning: return IconeMensagem(ntMsgAviso);
    case mtError: return IconeMensagem(ntMsgErro);
    case mtInformation: return IconeMensagem(ntMsgInformacao);
    case mtConfirmation: return QIcon(new TnSinal(Estilo::Destaque, "?"));
    }
    return {};
}
