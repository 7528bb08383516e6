/*
 * Moves text and bytes between memory and files, and turns a failed read, write or deletion into
 * the exception that Falhar builds. LerArquivo fetches the bytes first and lets DecodificarTexto
 * find their encoding, with Windows-1252 as the last resort, while GravarArquivo encodes in UTF-8
 * and leaves the writing to GravarBytesNoArquivo.
 */
#include "nUtilArquivo.h"
#include "nArquivoInteiro.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include <QCryptographicHash>
#include <QDirIterator>
#include <QStringConverter>

namespace {

/// 0x80 to 0x9F; the other characters have their Latin number.
constexpr QStringView Win1252 = u"€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008DŽ\u008F\u0090‘’“”•–—˜™š›œ\u009DžŸ";

[[noreturn]] void Falhar(const QFileDevice &arquivo)
{
    throw Exception(QString("O arquivo \"%1\" não pode ser usado: %2").arg(arquivo.fileName(), arquivo.errorString()));
}

}

QString DecodificarTexto(const QByteArray &bytes)
{
    QStringDecoder decodificador(QStringConverter::encodingForData(bytes).value_or(QStringConverter::Utf8),
                                 QStringConverter::Flag::Stateless); // a last letter with an accent isn't the beginning of another
    // Decoding happens while the result becomes a QString, so hasError has to be asked after this
    // line. One invalid sequence sends all bytes to Windows-1252: a lone E9 for "é" isn't UTF-8.
    QString texto = decodificador(bytes);
    return decodificador.hasError() ? DecodificarWin1252(bytes) : texto;
}

QString DecodificarWin1252(const QByteArray &bytes)
{
    QString texto = QString::fromLatin1(bytes);
    for (QChar &c : texto)
        if (c >= QChar(0x80) && c <= QChar(0x9F))
            c = Win1252[c.unicode() - 0x80];
    return texto;
}

QByteArray CodificarWin1252(const QString &texto)
{
    QByteArray bytes(texto.size(), '?');
    for (qsizetype i = 0; i < texto.size(); ++i) {
        const char16_t c = texto[i].unicode();
        // The place in the table gives the byte: "€" stands at 0 and becomes 0x80, so 0 is a hit
        // and -1 is none.
        const qsizetype especial = c < 0x80 || (c >= 0xA0 && c <= 0xFF) ? -1 : Win1252.indexOf(texto[i]);
        if (c < 0x80 || (c >= 0xA0 && c <= 0xFF))
            bytes[i] = char(c);
        else if (especial >= 0)
            bytes[i] = char(0x80 + especial);
    }
    return bytes;
}

QByteArray LerBytesDoArquivo(const QString &nome)
{
    QFile arquivo(nome);
    if (!arquivo.open(QFile::ReadOnly))
        Falhar(arquivo);
    const QByteArray bytes = arquivo.readAll();
    // readAll also returns when reading breaks off; only error() tells a partial result from a
    // whole file.
    if (arquivo.error() != QFile::NoError)
        Falhar(arquivo);
    return bytes;
}

QString LerArquivo(const QString &arquivo) { return DecodificarTexto(LerBytesDoArquivo(arquivo)); }

void GravarArquivo(const QString &texto, const QString &arquivo) { GravarBytesNoArquivo(texto.toUtf8(), arquivo); }

void GravarBytesNoArquivo(const QByteArray &bytes, const QString &arquivo)
{
    // QSaveFile puts its temporary file into the target's folder, which therefore has to exist
    // first.
    QDir().mkpath(QFileInfo(arquivo).path());
    QSaveFile saida(arquivo);
    if (!GravarInteiro(saida, bytes))
        Falhar(saida);
}

QString GetMD5Arquivo(const QString &arquivo)
{
    return QString::fromLatin1(QCryptographicHash::hash(LerBytesDoArquivo(arquivo), QCryptographicHash::Md5).toHex());
}

QStringList FindFileInDir(const QString &pasta, const QString &mascaras, bool subpastas)
{
    QStringList arquivos;
    QDirIterator iterador(pasta, mascaras.split(u';', Qt::SkipEmptyParts), QDir::Files,
                          subpastas ? QDirIterator::Subdirectories : QDirIterator::NoIteratorFlags);
    while (iterador.hasNext())
        arquivos << iterador.next();
    arquivos.sort();
    return arquivos;
}

void DelFileInDir(const QString &pasta, const QString &mascaras)
{
    // The list is complete before the first deletion. A failure ends the loop, and what was
    // deleted until then stays deleted.
    for (const QString &nome : FindFileInDir(pasta, mascaras))
        if (QFile arquivo(nome); !arquivo.remove())
            Falhar(arquivo);
}

QString NomeArquivoSeguro(const QString &nome)
{
    // Without a separator both searches give -1, and adding 1 keeps the whole name. "docs/" leaves
    // nothing and becomes "arquivo".
    QString base = nome.mid(std::max(nome.lastIndexOf(u'/'), nome.lastIndexOf(u'\\')) + 1).trimmed();
    for (QChar &c : base)
        if (c < u' ' || QStringView(u":*?\"<>|").contains(c))
            c = u'_';
    return base.isEmpty() || base == "." || base == ".." ? "arquivo" : base;
}
