/*
 * Writes lines to the debug log; LogDebugV makes the texts of its values before LogDebug looks at
 * the switch, so they cost time even when it is off.
 */
#include "nLogDebug.h"
#include "nKofUtils.h"
#include "nPrograma.h"

void LogDebug(const QString &texto)
{
    if (nConfig.Ligado("LogDebug"))
        TnKofUtils::GravarLog("debug", texto);
}

void LogDebugV(const VariantList &valores, const QString &separador)
{
    QStringList textos;
    for (const Variant &valor : valores)
        textos << valor.AsString();
    LogDebug(textos.join(separador));
}
