#pragma once
#include "nTipos.h"
#include "nVariant.h"

/// The complete literal of a value for a statement or a dataset filter. No text can break out of it.
/// Texts are quoted, numbers plain with a point, yes and no 1 and 0, dates DATE '2024-12-31', a missing value NULL, and a
/// list gives its literals with commas between them. With a type the value is read as that type first: an empty text is
/// NULL as a number or a date, and a text that is neither raises EConvertError.
QString ValorParaSQL(const Variant &valor, TnFieldType tipo = ftUnknown);
/// "COLUMN = literal". A missing value is compared by "is null" or "is not null".
QString ValorParaSQL(const QString &coluna, const QString &operador, const Variant &valor, TnFieldType tipo = ftUnknown);

/// Filters and conditions read the same literals.
inline QString ValorParaFiltro(const Variant &valor, TnFieldType tipo = ftUnknown) { return ValorParaSQL(valor, tipo); }

/// What PertenceAoGrupo tells, as a condition on two columns or other expressions.
QString SqlNoGrupo(const QString &classificacao, const QString &grupo);
/// The same for a group that was read or typed, perhaps with the point that an editor puts behind a full level.
QString FiltroDoGrupo(const QString &classificacao, QString grupo);

/// An expression whose comparisons ignore case and accents; both sides of the comparison need it.
inline QString F_COLLATEBR(const QString &expressao) { return "F_COLLATEBR(" + expressao + u')'; }
