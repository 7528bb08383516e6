#pragma once
#include <QString>

/// Lists of organ classifications, joined by ";".
namespace nSttSFuncoes_U {

/// Their top levels, the last first and each followed by ";": "1.01;1.02;2" → "2;1;".
QString FiltrarClassifOrgam(const QString &lista);
/// "and (…)": the field begins with one of them. Empty for an empty list.
QString MontarLikeClassifOrgam(const QString &campo, const QString &lista);

}
