/*
 * Raises the silent cancellation and reads exception texts as UTF-8.
 */
#include "nExcecoes.h"

void Abort() { throw EAbort(); }

QString MensagemDe(const std::exception &erro) { return QString::fromUtf8(erro.what()); }
