/*
 * Answers questions about a select, and edits it, by cutting its text into tokens rather than by
 * parsing SQL in full. SepararSQL() feeds everything else; TnSelect keeps only the tokens outside
 * brackets, so that a "from" or a comma in a subquery or function call isn't taken for the
 * select's own. Tokens carry their positions in the original text, and the editing functions cut
 * that text by them, which brings back what the brackets hold. The tokens are views into the
 * statement, which must outlive them.
 */
#include "nLeitorSQL.h"
#include "nExcecoes.h"
#include <algorithm>
#include <array>
#include <span>

// Walks the text once; each turn either skips a blank or a comment or adds one token. The order of
// the tests matters: digits come before letra(), which accepts them as well, and comments before
// single symbols.
std::vector<TnTokenSQL> SepararSQL(const QString &sql)
{
    std::vector<TnTokenSQL> tokens;
    const QStringView texto(sql);
    const qsizetype total = texto.size();
    const auto letra = [](QChar c) { return c.isLetterOrNumber() || c == u'_' || c == u'$'; };
    const auto depoisDe = [&](QStringView fim, qsizetype de) {
        const qsizetype achado = texto.indexOf(fim, de);
        if (achado < 0)
            throw EDatabaseError(QString("Falta um fecho (%1) no comando: %2").arg(fim, sql.left(300)));
        return achado + fim.size();
    };
    for (qsizetype i = 0; i < total;) {
        const QChar c = texto[i], seguinte = i + 1 < total ? texto[i + 1] : QChar();
        qsizetype fim = i + 1;
        TnTokenSQL::TnTipo tipo = TnTokenSQL::Simbolo;
        if (c.isSpace()) {
            ++i;
            continue;
        }
        if (c == u'-' && seguinte == u'-') {
            // The line break itself is left for the blank test; without one the comment runs to
            // the end of the text.
            i = texto.indexOf(u'\n', i);
            if (i < 0)
                break;
            continue;
        }
        if (c == u'/' && seguinte == u'*') {
            i = depoisDe(u"*/", i + 2);
            continue;
        }
        if (c == u'\'' || c == u'"') { // a doubled quote begins another piece, which changes nothing for readers
            // The quotes stay in the token, so a column written as "ORDER" in quotes doesn't equal
            // the keyword.
            fim = depoisDe(texto.mid(i, 1), i + 1);
            tipo = c == u'"' ? TnTokenSQL::Palavra : TnTokenSQL::Literal;
        } else if (c.isDigit()) {
            while (fim < total && (letra(texto[fim]) || texto[fim] == u'.'))
                ++fim;
            tipo = TnTokenSQL::Literal;
        } else if (c == u'?' || (c == u':' && (seguinte.isLetter() || seguinte == u'_'))) {
            while (c == u':' && fim < total && letra(texto[fim]))
                ++fim;
            tipo = TnTokenSQL::Parametro;
        } else if (letra(c)) {
            while (fim < total && letra(texto[fim]))
                ++fim;
            tipo = TnTokenSQL::Palavra;
        } else if (c == u'|' && seguinte == u'|') {
            ++fim;
        }
        tokens.push_back({tipo, i, fim, texto.mid(i, fim - i)});
        i = fim;
    }
    return tokens;
}

namespace {

/// A select without what stands in its brackets.
class TnSelect {
public:
    // From "count(*) from (select A from T) Q" the tokens count ( ) from ( ) Q remain: the closing
    // bracket is counted before the test and the opening one after it, so that the outer pair
    // stays.
    explicit TnSelect(const QString &sql)
    {
        int nivel = 0;
        for (const TnTokenSQL &token : SepararSQL(sql)) {
            if (token.Eh(u")"))
                --nivel;
            if (nivel == 0)
                tokens.push_back(token);
            if (token.Eh(u"("))
                ++nivel;
        }
    }

    // Gives tokens.size() when the word isn't there, so a caller that adds to the result must
    // compare it with the size before using it.
    size_t Achar(QStringView palavra, size_t de = 0) const
    {
        while (de < tokens.size() && !tokens[de].Eh(palavra))
            ++de;
        return de;
    }
    bool Nome(size_t i) const
    {
        // Words that can stand where an alias might: in "from T order by A", ORDER must not become
        // the alias of T.
        static constexpr QStringView reservadas[] = {u"WHERE",   u"JOIN",   u"LEFT",  u"RIGHT", u"INNER",  u"FULL",  u"CROSS",
                                                     u"NATURAL", u"ON",     u"ORDER", u"GROUP", u"HAVING", u"UNION", u"ROWS",
                                                     u"FETCH",   u"OFFSET", u"FOR",   u"WITH",  u"PLAN",   u"AS",    u"USING"};
        return i < tokens.size() && tokens[i].Tipo == TnTokenSQL::Palavra
            && std::ranges::none_of(reservadas, [&](QStringView palavra) { return tokens[i].Eh(palavra); });
    }
    /// The alias behind a table's name or closing bracket, if there is one.
    QString Apelido(size_t nome) const
    {
        size_t i = nome + 1;
        if (i < tokens.size() && tokens[i].Eh(u"AS"))
            ++i;
        return Nome(i) ? tokens[i].Texto.toString() : QString();
    }
    /// The table that an alias or a name stands for.
    QString TabelaDe(QStringView apelido) const
    {
        // Commas count too: in "from A x, B y" the alias "y" leads to "B". The first match wins.
        for (size_t i = Achar(u"FROM"); i < tokens.size(); ++i)
            if ((tokens[i].Eh(u"FROM") || tokens[i].Eh(u"JOIN") || tokens[i].Eh(u",")) && Nome(i + 1)
                && (tokens[i + 1].Eh(apelido) || !Apelido(i + 1).compare(apelido, Qt::CaseInsensitive)))
                return tokens[i + 1].Texto.toString().toUpper();
        return {};
    }

    std::vector<TnTokenSQL> tokens;
};

}

QString GetTableNameFromSQL(const QString &sql)
{
    const TnSelect select(sql);
    size_t tabela = select.Achar(u"FROM") + 1;
    if (tabela >= select.tokens.size())
        return {};
    // Of "from (select A from T) Q" only "(", ")" and Q are left, so a step to ")" lets Apelido()
    // look at Q. Without an alias the result is empty, as ")" is no name.
    if (select.tokens[tabela].Eh(u"("))
        ++tabela; // a query in the place of a table ends there
    const QString apelido = select.Apelido(tabela);
    return apelido.isEmpty() && select.Nome(tabela) ? select.tokens[tabela].Texto.toString() : apelido;
}

QString PegarSqlCampoNomeCompl(const QString &campo, const QString &sql)
{
    const TnSelect select(sql);
    const size_t fim = std::min(select.Achar(u"FROM"), select.tokens.size());
    // Starts at 2 because a match needs two tokens in front of it, the table and the dot.
    for (size_t i = 2; i < fim; ++i)
        if (select.tokens[i].Eh(campo) && select.tokens[i - 1].Eh(u"."))
            return select.tokens[i - 2].Texto.toString() + u'.' + campo;
    const QString tabela = GetTableNameFromSQL(sql);
    return tabela.isEmpty() ? campo : tabela + u'.' + campo;
}

QString PegarSqlExpressao(const QString &coluna, const QString &sql)
{
    const TnSelect select(sql);
    const auto &tokens = select.tokens;
    const size_t from = select.Achar(u"FROM");
    size_t inicio = select.Achar(u"SELECT") + 1;
    if (inicio < tokens.size() && tokens[inicio].Eh(u"DISTINCT"))
        ++inicio;
    // A column ends at a comma or, for the last one, at FROM; the token before that end is the
    // name it goes by. Without a FROM the loop doesn't run and the result is empty.
    for (size_t i = inicio; i <= from && from < tokens.size(); ++i) {
        if (i < from && !tokens[i].Eh(u","))
            continue;
        if (i > inicio && tokens[i - 1].Eh(coluna)) {
            // In "t_t.A || t_t.B X" the X is cut off, with an AS before it; in "t_t.A" the name
            // belongs to the expression and must stay, or "t_t." would be left.
            size_t fim = i - 1;
            if (fim > inicio && tokens[fim - 1].Eh(u"AS"))
                --fim;
            if (fim == inicio || tokens[fim - 1].Eh(u".")) // a column of a table, under its own name
                fim = i;
            return u'(' + sql.mid(tokens[inicio].Inicio, tokens[fim - 1].Fim - tokens[inicio].Inicio) + u')';
        }
        inicio = i + 1;
    }
    return {};
}

std::vector<TnOrdemSQL> PegarOrdemSQL(const QString &sql)
{
    if (!sql.contains("order", Qt::CaseInsensitive))
        return {};
    const TnSelect select(sql);
    const auto &tokens = select.tokens;
    // Two further, behind ORDER and BY. Without an ORDER outside brackets this lies past the end,
    // and the empty list is returned.
    size_t i = select.Achar(u"ORDER") + 2;
    std::vector<TnOrdemSQL> ordem;
    while (i < tokens.size()) {
        TnOrdemSQL coluna;
        if (i + 2 < tokens.size() && tokens[i + 1].Eh(u".")) {
            coluna.Tabela = select.TabelaDe(tokens[i].Texto);
            if (coluna.Tabela.isEmpty())
                return {};
            i += 2;
        }
        // Literals are let through for positions, as in "order by 2".
        if (!select.Nome(i) && tokens[i].Tipo != TnTokenSQL::Literal)
            return {};
        coluna.Campo = tokens[i++].Texto.toString();
        if (i < tokens.size() && (tokens[i].Eh(u"ASC") || tokens[i].Eh(u"DESC")))
            coluna.Decrescente = tokens[i++].Eh(u"DESC");
        ordem.push_back(coluna);
        if (i == tokens.size() || !tokens[i].Eh(u","))
            break;
        ++i;
    }
    // Behind the columns only a limit may stand.
    const bool completa =
        i >= tokens.size() || tokens[i].Eh(u"{") || tokens[i].Eh(u"ROWS") || tokens[i].Eh(u"FETCH") || tokens[i].Eh(u"OFFSET");
    // "order by A + B" stops at "+" with A already gathered; half an order would mislead, so none
    // is given. The same happens with "upper(A)", which stops at the bracket.
    return completa ? ordem : std::vector<TnOrdemSQL>();
}

QString TrocarColunas(const QString &sql, const QString &colunas)
{
    const TnSelect select(sql);
    // What follows ORDER goes with it, a limit included: "select A from T order by A rows 5" with
    // "B" gives "select B from T".
    const size_t de = select.Achar(u"FROM"), ordem = select.Achar(u"ORDER", de);
    if (de == select.tokens.size())
        return sql;
    const qsizetype inicio = select.tokens[de].Inicio, fim = ordem == select.tokens.size() ? sql.size() : select.tokens[ordem].Inicio;
    return "select " + colunas + u' ' + sql.mid(inicio, fim - inicio).trimmed();
}

QString RetirarColuna(const QString &sql, const QString &coluna)
{
    const TnSelect select(sql);
    const auto &tokens = select.tokens;
    const size_t from = select.Achar(u"FROM");
    size_t inicio = select.Achar(u"SELECT") + 1;
    for (size_t i = inicio; i <= from && from < tokens.size(); ++i) {
        if (i < from && !tokens[i].Eh(u","))
            continue;
        if (i > inicio && tokens[i - 1].Eh(coluna)) {
            // One comma goes with it: the one behind, or before the last column the one in front.
            const qsizetype de = i < from ? tokens[inicio].Inicio : tokens[inicio - 1].Inicio;
            // In "select A, B, C from T", taking out B resumes behind the second comma, while
            // taking out C cuts from that comma to the end of C.
            return sql.left(de) + sql.mid(i < from ? tokens[i].Fim : tokens[i - 1].Fim);
        }
        inicio = i + 1;
    }
    return sql;
}

QString AcrescentarCondicao(const QString &sql, const QString &condicao)
{
    if (condicao.trimmed().isEmpty())
        return sql;
    qsizetype depoisDoWhere = -1, fim = sql.size();
    int nivel = 0;
    for (const TnTokenSQL &token : SepararSQL(sql)) {
        nivel += token.Eh(u"(") - token.Eh(u")");
        if (nivel > 0 || token.Tipo != TnTokenSQL::Palavra)
            continue;
        // The condition would reach only one of the selects that the union joins.
        if (token.Eh(u"UNION"))
            throw Exception(QString("Uma consulta com \"union\" não pode receber outra condição: %1").arg(sql.left(200)));
        if (token.Eh(u"WHERE")) {
            depoisDoWhere = token.Fim;
        } else if (token.Eh(u"GROUP") || token.Eh(u"HAVING") || token.Eh(u"PLAN") || token.Eh(u"ORDER") || token.Eh(u"ROWS")) {
            fim = token.Inicio;
            break;
        }
    }
    if (depoisDoWhere < 0)
        return sql.left(fim).trimmed() + " where " + condicao + u' ' + sql.mid(fim);
    // The brackets keep an "or" on its own side: "where A = 1 or B = 2" with "C = 3" becomes
    // "where (A = 1 or B = 2) and (C = 3)". Without them the new condition would bind to B = 2
    // alone.
    return sql.left(depoisDoWhere) + " (" + sql.mid(depoisDoWhere, fim - depoisDoWhere).trimmed() + ") and (" + condicao + ") "
        + sql.mid(fim);
}

namespace {

/// One of the conditions that are joined by "and" is "1 = 0", be it in brackets.
bool ExigeImpossivel(std::span<const TnTokenSQL> condicoes)
{
    // Splits at each AND outside brackets and tests the pieces; a piece in brackets is searched
    // again without them.
    int nivel = 0;
    bool impossivel = false;
    auto inicio = condicoes.begin();
    const auto conferir = [&](auto fim) {
        const std::span<const TnTokenSQL> uma(inicio, fim);
        // The texts are compared directly because Eh() is false for literals, which both numbers
        // are.
        if (uma.size() == 3)
            impossivel |= uma[0].Texto == u"1" && uma[1].Texto == u"=" && uma[2].Texto == u"0";
        else if (uma.size() > 3 && uma.front().Eh(u"(") && uma.back().Eh(u")"))
            impossivel |= ExigeImpossivel(uma.subspan(1, uma.size() - 2));
    };
    for (auto token = condicoes.begin(); token != condicoes.end(); ++token) {
        nivel += token->Eh(u"(") - token->Eh(u")");
        // An OR can let rows through whatever stands beside it, and an AND within a CASE may
        // belong to its WHEN. The level falls below 0 where the brackets taken off were no pair,
        // as when "(A) = (B)" is stripped to "A) = (B".
        if (nivel < 0 || (nivel == 0 && (token->Eh(u"OR") || token->Eh(u"CASE"))))
            return false;
        if (nivel == 0 && token->Eh(u"AND")) {
            conferir(token);
            inicio = token + 1;
        }
    }
    conferir(condicoes.end());
    return impossivel;
}

}

bool NuncaTemLinhas(const QString &sql)
{
    // Spares most of the work for other statements; only this spelling, with single blanks, is
    // looked at further.
    if (!sql.contains("1 = 0"))
        return false;
    const std::vector<TnTokenSQL> tokens = SepararSQL(sql);
    auto inicio = tokens.end(), fim = tokens.end();
    int nivel = 0;
    bool total = false;
    for (auto token = tokens.begin(); token != tokens.end(); ++token) {
        nivel += token->Eh(u"(") - token->Eh(u")");
        // A total has a row for nothing, too.
        total |= inicio == tokens.end()
            && std::ranges::any_of(std::array{u"COUNT", u"SUM", u"MIN", u"MAX", u"AVG", u"LIST"},
                                   [&](const char16_t *funcao) { return token->Eh(funcao); });
        if (nivel > 0)
            continue;
        if (token->Eh(u"UNION"))
            return false;
        if (token->Eh(u"WHERE"))
            inicio = token + 1;
        else if (fim == tokens.end() && (token->Eh(u"GROUP") || token->Eh(u"PLAN") || token->Eh(u"ORDER") || token->Eh(u"ROWS")))
            fim = token;
    }
    // Without a WHERE, inicio stays at the end and isn't below fim, so the answer is false. For
    // "select A from T where 1 = 0 and B = 2 order by A" the seven tokens between WHERE and ORDER
    // are examined.
    return !total && inicio < fim && ExigeImpossivel({inicio, fim});
}
