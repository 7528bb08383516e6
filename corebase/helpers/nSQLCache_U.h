#pragma once
#include "nUtilDB.h"

namespace nSQLCache_U {

/// Keeps one dataset for each statement that is asked again and again with other values, such as a look-up inside a loop.
/// Statements that differ only in letter case outside quotes, or in blanks around them, are the same one.
class TnSQLCache {
public:
    /// The rows for these values, at the first one. The dataset belongs to the cache; the next call with the same statement
    /// changes it.
    TnClientDataSet &ExecutarSQL(const QString &sql, const VariantList &valores = {});
    void LimparCache() { consultas.clear(); }

private:
    std::map<QString, std::unique_ptr<TnClientDataSet>> consultas;
};

TnSQLCache &SQLCache();
void SQLCacheDestroy();

}
