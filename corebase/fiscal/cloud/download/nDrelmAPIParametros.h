#pragma once
#include <QStringList>

// CFGPARAMETROIMPORTACAODRELM.PARAMETROS: a JSON object whose members are the parameters of an import process. Only their
// order counts, not their names. A text of another form raises.
namespace nDrelmAPI {

/// The parameters of the process of a routine, "1" to "4", in their order.
QStringList NomesParametros(const QString &rotina);
/// Those of them that a person sets; the others follow from the download.
QStringList ParametrosDaPessoa(const QString &rotina);
/// The text for these values, in the order of all names.
QString MontarParametros(const QString &rotina, const QStringList &valores);
/// The stored values, each with its opening quote before it.
QStringList ConverterJSONParaParams(const QString &parametros);
/// The same text with the password enciphered, unless it is so already.
QString CifrarSenha(const QString &parametros, const QString &rotina);

}
