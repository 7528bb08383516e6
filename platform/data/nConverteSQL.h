#pragma once
#include "nTipos.h"
#include <QString>
#include <QStringList>
#include <vector>

/// A statement in the form that the connected engine prepares.
struct TnSQLConvertido {
    QString Texto;
    QStringList Parametros;    ///< distinct names, in order of first appearance
    std::vector<int> Posicoes; ///< for each "?" of Texto, which of them it takes
    bool Neutro = true;        ///< neutral forms were read
};

/// Turns a statement's named parameters into "?" and its neutral forms into the engine's dialect. Texts in quotes and
/// comments pass untouched, and so do the bodies of procedures and triggers.
///
/// Statements are written as Firebird reads them, except for these forms, in any letter case and one inside the other:
///     {LIMIT(n)}  {LIMIT(skip, n)}                at the end of a select, of a part of a union, or of the whole union
///     {EXTRACT(MONTH, date)}  {TIMESTAMPADD(DAY, n, date)}  {fn CURDATE()}
///     {CONCAT(a, b, …)}  {LCASE(a)}  {UCASE(a)}  {SUBSTRING(text, start, length)}  {fn LOCATE(part, text)}
///     {EMAILSPESSOAFINANCEIRO(person)}            the e-mail addresses of a person, as one text
/// Without braces every engine also takes SUBSTR, LPAD, STRLEN, ADD_MONTHS, DATEDIFF(DAY, from, to), F_COLLATEBR,
/// CURRENT_DATE, CURRENT_TIMESTAMP, NEXT VALUE FOR a sequence, "||" and literals such as DATE '2024-12-31'.
///
/// With "neutro" off only the parameters are read.
TnSQLConvertido ConverterSQL(const QString &sql, TTipoCon tipo, bool neutro = true);
