#pragma once
#include <QString>

// A text packed under a key, in characters that any column holds.
QString CompressString(const QString &texto, const QString &chave);
/// Raises for a damaged text, or one of another key.
QString DeCompressString(const QString &pacote, const QString &chave);
