/*
 * Reads one member of a zip file into memory, in pieces of up to 16384 bytes, until libzip reports
 * its end.
 */
#include "nZip.h"
#include "nExcecoes.h"
#include "nLiberar.h"
#include <QFile>
#include <zip.h>

QByteArray ExtrairDoZip(const QString &arquivo, const QString &membro)
{
    const Exception falha(QString("O arquivo \"%1\" não pôde ser descompactado.").arg(arquivo));
    // zip_discard closes without writing. Declared before entrada, so the member is closed first.
    const TnDono<zip_t, zip_discard> zip(zip_open(QFile::encodeName(arquivo).constData(), ZIP_RDONLY, nullptr));
    if (!zip)
        throw falha;
    const zip_int64_t posicao = zip_name_locate(zip.get(), membro.toUtf8().constData(), ZIP_FL_NOCASE);
    if (posicao < 0)
        return {};
    const TnDono<zip_file_t, zip_fclose> entrada(zip_fopen_index(zip.get(), zip_uint64_t(posicao), 0));
    for (QByteArray conteudo;;) {
        char pedaco[16384];
        // A member that can't be opened counts as a failed read and raises the same exception.
        const zip_int64_t lidos = entrada ? zip_fread(entrada.get(), pedaco, sizeof pedaco) : -1;
        if (lidos < 0)
            throw falha;
        if (lidos == 0)
            return conteudo;
        conteudo.append(pedaco, lidos);
    }
}
