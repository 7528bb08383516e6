/*
 * Shortens lists of organ classifications to their top levels and turns a list into an SQL
 * condition. Both skip empty pieces, so a closing ";" does no harm.
 */
#include "nSttSFuncoes_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"

namespace nSttSFuncoes_U {

// Empty pieces don't count: the ";" that ends a filtered list would otherwise let every organ through.

QString FiltrarClassifOrgam(const QString &lista)
{
    QStringList topos;
    for (QString classif : lista.split(';', Qt::SkipEmptyParts)) {
        classif.removeIf([](QChar c) { return c != '.' && (c < '0' || c > '9'); });
        const QString topo = classif.section('.', 0, 0);
        // Repeats are dropped for entries with a dot; one without a dot is added regardless, so
        // "1.01;1" gives "1;1;".
        if (!classif.contains('.') || !topos.contains(topo))
            topos.prepend(topo);
    }
    return topos.isEmpty() ? QString() : topos.join(';') + ";";
}

QString MontarLikeClassifOrgam(const QString &campo, const QString &lista)
{
    QString condicao;
    for (const QString &classif : lista.split(';', Qt::SkipEmptyParts))
        Add(condicao, FiltroDoGrupo(campo, classif), " or ");
    return TemDados("and (", condicao, ")");
}

}
