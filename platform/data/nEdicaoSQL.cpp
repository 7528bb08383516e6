/*
 * Scans a select for the places of its outermost "where" and of the clause that follows the
 * conditions, then inserts the new condition between them. Parentheses and quoted texts are passed
 * over, so a subselect's own "where" doesn't count.
 */
#include "nEdicaoSQL.h"
#include "nExcecoes.h"

QString AcrescentarCondicao(const QString &sql, const QString &condicao)
{
    if (condicao.trimmed().isEmpty())
        return sql;
    const auto deNome = [](QChar c) { return c.isLetterOrNumber() || c == u'_' || c == u'$'; };
    qsizetype onde = -1, fim = sql.size();
    int nivel = 0;
    for (qsizetype i = 0; i < sql.size() && fim == sql.size(); ++i) {
        const QChar c = sql[i];
        if (c == u'\'' || c == u'"') {
            // Jumps to the closing quote. A doubled quote inside a text reads as two texts side by
            // side, with the same result.
            i = sql.indexOf(c, i + 1);
            if (i < 0)
                break;
        } else if (c == u'(') {
            ++nivel;
        } else if (c == u')') {
            --nivel;
        } else if (nivel == 0 && c.isLetter() && (i == 0 || !deNome(sql[i - 1]))) {
            qsizetype ate = i;
            while (ate < sql.size() && deNome(sql[ate]))
                ++ate;
            const QString palavra = sql.mid(i, ate - i).toUpper();
            if (palavra == u"WHERE")
                onde = ate;
            else if (palavra == u"GROUP" || palavra == u"ORDER" || palavra == u"HAVING" || palavra == u"PLAN" || palavra == u"ROWS")
                fim = i;
            else if (palavra == u"UNION")
                throw Exception(QStringLiteral("Uma consulta com \"union\" não pode receber outra condição: %1").arg(sql.left(200)));
            i = ate - 1;
        }
    }
    if (onde < 0)
        return sql.left(fim).trimmed() + QStringLiteral(" where ") + condicao + u' ' + sql.mid(fim);
    // The parentheses keep an "or" together: "where B = 1 or C = 2 order by A" with "D = 3"
    // becomes "where (B = 1 or C = 2) and (D = 3) order by A".
    return sql.left(onde) + QStringLiteral(" (") + sql.mid(onde, fim - onde).trimmed() + QStringLiteral(") and (") + condicao + QStringLiteral(") ") + sql.mid(fim);
}
