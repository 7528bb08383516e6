#pragma once
#include <QIconEngine>
#include <QPainter>

/// A picture that is drawn at the size asked for, so that it is sharp at any scale of the screen. Drawings override paint and clone.
class TnMotorIcone : public QIconEngine {
public:
    QPixmap pixmap(const QSize &tamanho, QIcon::Mode modo, QIcon::State estado) override
    {
        QPixmap imagem(tamanho);
        imagem.fill(Qt::transparent);
        QPainter pintor(&imagem);
        paint(&pintor, QRect(QPoint(), tamanho), modo, estado);
        return imagem;
    }
};
