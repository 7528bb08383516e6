#pragma once
#include "nClientDataSet.h"

/// A dataset filter such as "VALOR > 50 and (NOME like 'CR%' or CODIGO in (1, 2)) and DATA is not null", made ready to be
/// asked for many rows. A comparison with a missing value is neither true nor false, so that its row stays out.
class TnFiltro {
public:
    /// Raises a readable error for a text that is no filter or names a field that isn't there.
    TnFiltro(const TnClientDataSet &dataSet, const QString &texto);
    ~TnFiltro();
    bool Aceita(uint32_t linha) const;

    struct TnNo;

private:
    std::unique_ptr<TnNo> raiz;
};
