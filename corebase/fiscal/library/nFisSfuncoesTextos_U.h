#pragma once
#include <QStringList>

namespace nFisSfuncoes_U {

/// Whatever is no letter or digit becomes ";".
QString AjustarStringParaRegex(const QString &texto);
/// The words that tell most about a text, as alternatives: "CABO DE COBRE 2" → "CABO|COBRE".
QString MontarExpressaoRegular(const QString &texto);
/// A blank for each CR and each LF.
QString RemoverQuebraLinha(const QString &texto);
/// "0012" → "12", "000" → "0"; but "0" → "".
QString TirarZerosAEsquerda(const QString &texto);
/// The first list with those of the second that it lacks, in any letter case. The key changes places with the first item.
QStringList AgruparListasString(const QStringList &primeira, const QStringList &segunda, const QString &chave);

namespace TnFisFuncoes {
QString PegarSomenteNumeros(const QString &texto);
}

namespace TnUtils {
/// Blanks part items too; double quotes hold one together.
QStringList StrToStringList(const QString &texto, QChar separador);
}

}
