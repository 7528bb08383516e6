/*
 * Decodes a picture from its bytes, whose format QImageReader recognises by content.
 */
#include "nImagem.h"
#include <QBuffer>
#include <QImageReader>

QImage LerImagem(const QByteArray &arquivo)
{
    QBuffer entrada;
    entrada.setData(arquivo);
    QImageReader leitor(&entrada);
    leitor.setAutoTransform(true);
    return leitor.read();
}
