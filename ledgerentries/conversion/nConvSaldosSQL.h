#pragma once
#include "nTipos.h"
#include <vector>

/// The procedures and triggers that keep the balances, in the words of each engine.
namespace nConvSaldosSQL {

struct TnRotina {
    QString Nome, Texto;
};
struct TnRotinasSaldo {
    std::vector<TnRotina> Procedures; ///< each before those that call it
    std::vector<TnRotina> Gatilhos;
};
/// Firebird's are those of a new database.
TnRotinasSaldo RotinasDeSaldo(TTipoCon engine);

/// The expression of the first day of a date's month.
QString PrimeiroDia(TTipoCon engine, const QString &data);

}
