#pragma once
#include <QSaveFile>

/// Puts what was written in the place of the old file, or leaves that one as it is. commit() alone answers yes although a full disk has
/// refused the last bytes.
inline bool Concluir(QSaveFile &arquivo) { return arquivo.flush() && arquivo.commit(); }

/// The same for all of a file's bytes at once.
inline bool GravarInteiro(QSaveFile &arquivo, const QByteArray &bytes)
{
    return arquivo.open(QIODevice::WriteOnly) && arquivo.write(bytes) == bytes.size() && Concluir(arquivo);
}
