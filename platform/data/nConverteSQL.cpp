#include "nConverteSQL.h"
#include <QRegularExpression>

TnSQLConvertido ConverterSQL(const QString &sql, TTipoCon)
{
    TnSQLConvertido resultado;
    // Bodies of procedures and triggers use the colon for variables of their own.
    static const QRegularExpression corpo(QStringLiteral(R"(^\s*(create|alter|recreate|execute\s+block)\b)"), QRegularExpression::CaseInsensitiveOption);
    if (corpo.match(sql).hasMatch()) {
        resultado.Texto = sql;
        return resultado;
    }
    for (qsizetype i = 0; i < sql.size();) {
        const QChar c = sql[i];
        qsizetype fim = i + 1;
        if (c == u'\'' || c == u'"') { // literals and quoted names pass unread
            fim = sql.indexOf(c, i + 1) + 1;
        } else if (c == u'-' && sql.mid(i, 2) == u"--") {
            fim = sql.indexOf(u'\n', i) + 1;
        } else if (c == u'/' && sql.mid(i, 2) == u"/*") {
            fim = sql.indexOf(QStringLiteral("*/"), i + 2) + 2;
            fim = fim == 1 ? 0 : fim;
        } else if (c == u':' && i + 1 < sql.size() && (sql[i + 1].isLetter() || sql[i + 1] == u'_')) {
            while (fim < sql.size() && (sql[fim].isLetterOrNumber() || sql[fim] == u'_'))
                ++fim;
            const QString nome = sql.mid(i + 1, fim - i - 1).toUpper();
            qsizetype indice = resultado.Parametros.indexOf(nome);
            if (indice < 0) {
                indice = resultado.Parametros.size();
                resultado.Parametros << nome;
            }
            resultado.Posicoes.push_back(int(indice));
            resultado.Texto += u'?';
            i = fim;
            continue;
        } else if (c == u'?') {
            resultado.Posicoes.push_back(int(resultado.Parametros.size()));
            resultado.Parametros << QStringLiteral("?%1").arg(resultado.Parametros.size() + 1);
        }
        if (fim <= i)
            fim = sql.size();
        resultado.Texto += QStringView(sql).mid(i, fim - i);
        i = fim;
    }
    return resultado;
}
