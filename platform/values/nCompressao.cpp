/*
 * Packs a text by compressing, enciphering and Base64 encoding it, and unpacks it in the reverse
 * order.
 */
#include "nCompressao.h"
#include "nCripto.h"
#include "nExcecoes.h"
#include <QCryptographicHash>

namespace {

// Hashing turns a key text of any length into the 32 bytes that AES-SIV accepts.
QByteArray Derivar(const QString &chave) { return QCryptographicHash::hash(chave.toUtf8(), QCryptographicHash::Sha256); }

}

QString CompressString(const QString &texto, const QString &chave)
{
    // qCompress gives a header even for an empty text, so the cipher never gets empty input.
    return QString::fromLatin1(CifrarSIV(Derivar(chave), {}, qCompress(texto.toUtf8())).toBase64());
}

QString DeCompressString(const QString &pacote, const QString &chave)
{
    const auto aberto = DecifrarSIV(Derivar(chave), {}, QByteArray::fromBase64(pacote.toLatin1()));
    if (!aberto)
        throw Exception("O pacote de dados não pôde ser lido.");
    return QString::fromUtf8(qUncompress(*aberto));
}
