/*
 * Runs a statement once and afterwards refreshes the stored dataset with new values. The key is
 * the normalised text without the values.
 */
#include "nSQLCache_U.h"
#include "nUtilitarios.h"

namespace nSQLCache_U {

namespace {

/// 'Ana' and 'ANA' are two values, and a quoted name is exact too.
QString Chave(const QString &sql)
{
    QString chave = sql.trimmed();
    // A null character means outside quotes; otherwise it holds the quote that must close the
    // text.
    QChar aspa;
    for (QChar &letra : chave) {
        if (!aspa.isNull())
            aspa = letra == aspa ? QChar() : aspa;
        else if (letra == u'\'' || letra == u'"')
            aspa = letra;
        else
            letra = letra.toUpper();
    }
    return chave;
}

}

TnClientDataSet &TnSQLCache::ExecutarSQL(const QString &sql, const VariantList &valores)
{
    const QString chave = Chave(sql);
    if (const auto achada = consultas.find(chave); achada != consultas.end()) {
        RefreshSQL(*achada->second, valores);
        achada->second->First();
        return *achada->second;
    }
    // The query runs before the insertion, so a statement that raises leaves no entry.
    return *consultas.emplace(chave, ::ExecutarSQL(sql, valores)).first->second;
}

TnSQLCache &SQLCache() { return TnSingleton<TnSQLCache>::GetInstance(); }
void SQLCacheDestroy() { TnSingleton<TnSQLCache>::ReleaseInstance(); }

}
