#pragma once
#include <QString>

/// Adds a condition to a select, beside those that it has: before its "group by" or "order by".
QString AcrescentarCondicao(const QString &sql, const QString &condicao);
