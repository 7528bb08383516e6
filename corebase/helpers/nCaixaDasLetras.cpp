#include "nCaixaDasLetras.h"
#include "nUtil.h"

namespace nCaixaDasLetras {

/// Letter by letter, so that the text keeps its length. The capital of "µ" is Greek, and no column holds it.
static QString Maiusculas(QString texto)
{
    for (QChar &letra : texto)
        if (letra != u'µ')
            letra = letra.toUpper();
    return texto;
}

QString ConverterCaixa(const QString &texto, int64_t formato)
{
    switch (formato) {
    case foPadrao: return CapitalizeCaption(texto == Maiusculas(texto) ? texto.toLower() : texto);
    case foSentenca: return Maiusculas(texto.left(1)) + texto.mid(1).toLower();
    case foMinusculas: return texto.toLower();
    case foMaiusculas: return Maiusculas(texto);
    case foPalavras: return CapitalizeCaption(texto.toLower());
    default: return texto;
    }
}

}
