#pragma once
#include <QImage>

/// The picture of a file, upright: telephones store it lying and say so beside it. Null when it can't be read.
QImage LerImagem(const QByteArray &arquivo);
