/*
 * Fills the bracketed gaps of a standard text with the parts of a complement.
 */
#include "nMontarHist.h"
#include "nUtil.h"
#include <QRegularExpression>

QString MontarHist(const QString &historico, const QString &complemento)
{
    static const QRegularExpression lacuna(R"(\[[^\[\]]*\])");
    const QStringList trechos = historico.split(lacuna), partes = complemento.split('|');
    QString texto = trechos.first();
    for (qsizetype i = 1; i < trechos.size(); ++i)
        texto += partes.value(i - 1) + trechos[i];
    texto = Trim(texto);
    // Two gaps make three pieces of text, so leftovers start at index 2.
    for (const QString &parte : partes.mid(trechos.size() - 1))
        Add(texto, Trim(parte), " ");
    return texto;
}
