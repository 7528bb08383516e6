#include "nCaixaDasLetras.h"
#include "nUtil.h"
#include <QRegularExpression>

namespace nCaixaDasLetras {

/// Letter by letter, so that the text keeps its length. The capital of "µ" is Greek, and no column holds it.
static QString Maiusculas(QString texto)
{
    for (QChar &letra : texto)
        if (letra != u'µ')
            letra = letra.toUpper();
    return texto;
}

/// As names are written: "Rua XV de Novembro", "João D'Ávila dos Santos". A last "E" is a name itself, as in "Bloco E".
static QString Nomes(const QString &texto)
{
    static const QStringList Ligacoes{"da", "das", "de", "do", "dos", "e"};
    static const QRegularExpression romano("^X{0,3}(IX|IV|V?I{0,3})$"), apostrofo("['’´`]");
    QStringList palavras = CapitalizeCaption(texto).split(u' ');
    for (qsizetype i = 0; i < palavras.size(); ++i) {
        QString &palavra = palavras[i];
        if (i > 0 && i + 1 < palavras.size() && Ligacoes.contains(palavra.toLower()) && palavra.mid(1) == palavra.mid(1).toLower())
            palavra = palavra.toLower();
        else if (const QString maior = Maiusculas(palavra); romano.match(maior).hasMatch())
            palavra = maior;
        else if (const qsizetype depois = palavra.indexOf(apostrofo) + 1; depois > 0 && depois + 1 < palavra.size()) // not that of "Joe's"
            palavra[depois] = palavra[depois].toUpper();
    }
    return palavras.join(u' ');
}

QString ConverterCaixa(const QString &texto, int64_t formato)
{
    switch (formato) {
    case foPadrao: return Nomes(texto == Maiusculas(texto) ? texto.toLower() : texto);
    case foSentenca: return Maiusculas(texto.left(1)) + texto.mid(1).toLower();
    case foMinusculas: return texto.toLower();
    case foMaiusculas: return Maiusculas(texto);
    case foPalavras: return Nomes(texto.toLower());
    default: return texto;
    }
}

}
