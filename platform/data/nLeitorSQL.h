#pragma once
#include <QString>
#include <vector>

/// A piece of a statement's text. Blanks and comments stand between the pieces.
struct TnTokenSQL {
    enum TnTipo {
        Palavra,   ///< a keyword or a name, "quoted" names included
        Literal,   ///< a number or a text in quotes
        Parametro, ///< ":NAME" or "?"
        Simbolo,   ///< "(", ",", "||" …
    };
    TnTipo Tipo;
    qsizetype Inicio, Fim;
    QStringView Texto;

    bool Eh(QStringView palavra) const { return Tipo != Literal && Texto.compare(palavra, Qt::CaseInsensitive) == 0; }
};
/// Raises a readable error for a text in quotes or a comment that doesn't end.
std::vector<TnTokenSQL> SepararSQL(const QString &sql);

/// The alias of the first table that a select reads from, or its name when it has none.
QString GetTableNameFromSQL(const QString &sql);
/// A column as the select writes it, with its table: "CODIGOEMPRESA" → "T_T.CODIGOEMPRESA". A column that isn't selected is
/// taken for one of the first table's.
QString PegarSqlCampoNomeCompl(const QString &campo, const QString &sql);

/// What the select computes under a name, in brackets: "t_t.A || t_t.B X" gives "(t_t.A || t_t.B)". Empty when it has no such column.
QString PegarSqlExpressao(const QString &coluna, const QString &sql);

/// One column of an "order by".
struct TnOrdemSQL {
    QString Tabela; ///< its table's name; empty when the text doesn't say it
    QString Campo;  ///< its name or, as a number, its position
    bool Decrescente = false;
};
/// The columns that a select is ordered by; none when it isn't, or when one of them is an expression.
std::vector<TnOrdemSQL> PegarOrdemSQL(const QString &sql);

/// The same rows in no order, with other columns: for a select inside another one.
QString TrocarColunas(const QString &sql, const QString &colunas);
/// The select without one of its columns.
QString RetirarColuna(const QString &sql, const QString &coluna);
/// Adds a condition to a select, beside those that it has.
QString AcrescentarCondicao(const QString &sql, const QString &condicao);
/// The select says "1 = 0" beside its other conditions: it is opened for its columns alone.
bool NuncaTemLinhas(const QString &sql);
