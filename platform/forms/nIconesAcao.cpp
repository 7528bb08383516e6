/*
 * Turns short texts of strokes into button icons. IconeAcao looks a name up in the table, has
 * TnDesenho parse its strokes once into a path, and keeps the icon for later calls. Painting only
 * scales that path to the place given.
 */
#include "nIconesAcao.h"
#include "nEstilo.h"
#include "nMotorIcone.h"
#include <QHash>
#include <QPainterPath>

namespace {

/// Strokes on a square of 16 by 16: M and L move and draw to a point, R is a box, O a circle, A an arc (box, start, degrees).
const QHash<QString, QString> &Tracos()
{
    static const QHash<QString, QString> tracos = {
        {"novo", "M 8 3 L 8 13 M 3 8 L 13 8"},
        {"alterar", "M 3 13 L 4 10 L 11 3 L 13 5 L 6 12 L 3 13"},
        {"gravar", "M 3 8.5 L 6.5 12 L 13 4"},
        {"cancelar", "M 4 4 L 12 12 M 12 4 L 4 12"},
        {"excluir", "M 3 4.5 L 13 4.5 M 6 4.5 L 6 3 L 10 3 L 10 4.5 M 4.5 4.5 L 5 13 L 11 13 L 11.5 4.5"},
        {"primeiro", "M 4 4 L 4 12 M 12 4 L 7 8 L 12 12"},
        {"anterior", "M 10 4 L 5 8 L 10 12"},
        {"proximo", "M 6 4 L 11 8 L 6 12"},
        {"ultimo", "M 12 4 L 12 12 M 4 4 L 9 8 L 4 12"},
        {"atualizar", "A 3 3 10 10 40 280 M 12.5 2 L 12 5 L 9 4.6"},
        {"buscar", "O 7 7 4 M 10 10 L 13.5 13.5"},
        {"historico", "O 8 8 5.5 M 8 5 L 8 8 L 10.5 9.5"},
        {"calendario", "R 3 4 10 9 M 3 7 L 13 7 M 5.5 2.5 L 5.5 5 M 10.5 2.5 L 10.5 5"},
        {"abrir", "M 9 3 L 13 3 L 13 7 M 13 3 L 8 8 M 7 4 L 3 4 L 3 13 L 12 13 L 12 9"},
        {"arquivo", "M 4 2.5 L 9 2.5 L 12 5.5 L 12 13.5 L 4 13.5 L 4 2.5 M 9 2.5 L 9 5.5 L 12 5.5"},
        {"executar", "M 5 3 L 12 8 L 5 13 L 5 3"},
        {"imprimir", "M 4.5 6 L 4.5 2.5 L 11.5 2.5 L 11.5 6 M 4.5 11.5 L 2.5 11.5 L 2.5 6 L 13.5 6 L 13.5 11.5 L 11.5 11.5 R 4.5 9 7 4.5"},
    };
    return tracos;
}

class TnDesenho : public TnMotorIcone {
public:
    explicit TnDesenho(const QString &tracos)
    {
        // Steps must be parted by exactly one space: a double one would give an empty step, which
        // would be taken for a letter. Each letter must also have all its numbers, since n() moves
        // on without looking for the end.
        const QStringList passos = tracos.split(u' ');
        for (qsizetype i = 0; i < passos.size();) {
            const QString passo = passos[i++];
            const auto n = [&] { return passos[i++].toDouble(); };
            if (passo == "M" || passo == "L") {
                // Declared one after the other, the numbers are read in order; as arguments of a
                // single call their order would not be certain.
                const double x = n(), y = n();
                passo == "M" ? caminho.moveTo(x, y) : caminho.lineTo(x, y);
            } else if (passo == "O") {
                const double x = n(), y = n(), raio = n();
                caminho.addEllipse(QPointF(x, y), raio, raio);
            } else {
                // Whatever is not M, L or O lands here, and whatever is not R is drawn as an arc,
                // so a new letter needs a branch of its own before this.
                const double x = n(), y = n(), largura = n(), altura = n();
                if (passo == "R") {
                    caminho.addRect(x, y, largura, altura);
                } else {
                    const double de = n(), graus = n();
                    // Without this move, arcTo would draw a line from the last point to the start
                    // of the arc. Angles run counterclockwise from the right: "40 280" goes from
                    // 40 to 320 degrees and leaves a gap of 80 on the right.
                    caminho.arcMoveTo(x, y, largura, altura, de);
                    caminho.arcTo(x, y, largura, altura, de, graus);
                }
            }
        }
    }

    void paint(QPainter *pintor, const QRect &lugar, QIcon::Mode modo, QIcon::State) override
    {
        const double lado = qMin(lugar.width(), lugar.height());
        pintor->setRenderHint(QPainter::Antialiasing);
        // Moving comes before scaling, as the offset is in pixels: a place of 32 by 16 shifts the
        // drawing 8 to the right.
        pintor->translate(QRectF(lugar).center() - QPointF(lado / 2, lado / 2));
        // The pen grows too: at 32 pixels the factor is 2 and the stroke 2.8 wide.
        pintor->scale(lado / 16, lado / 16);
        pintor->strokePath(
            caminho,
            QPen(modo == QIcon::Disabled ? Estilo::Linha.darker(110) : Estilo::Texto, 1.4, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    }
    QIconEngine *clone() const override { return new TnDesenho(*this); }

private:
    QPainterPath caminho;
};

}

QIcon IconeAcao(const QString &nome)
{
    static QHash<QString, QIcon> prontos;
    if (const auto pronto = prontos.constFind(nome); pronto != prontos.cend())
        return *pronto;
    const auto tracos = Tracos().constFind(nome);
    // Unknown names are kept as well, with an empty icon, so they are searched for in the table
    // only once.
    return prontos[nome] = tracos == Tracos().cend() ? QIcon() : QIcon(new TnDesenho(*tracos));
}
