#pragma once
#include <QString>

namespace nFpaConstSqlIdeDmDevS1210_U {

/// The identifiers by which a payment names the pay statements that it settles. The placeholders are for Format.
struct TnFpaConstSqlIdeDmDevS1210 {
    /// Company, period: the contracts of all periods of its month that are paid in the same month as it is.
    static QString PegarSqlGeracaoLoteIdeDmDev();
    /// Company, contract, period, the monthly identifier and that of the termination.
    static QString PegarSqlInserirIdeDmDev();
    /// Company, contract, period.
    static QString PegarSqlDeletarIdeDmDev();
};

TnFpaConstSqlIdeDmDevS1210 &ControleConstSqlIdeDmDevS1210();
void ControleConstSqlIdeDmDevS1210Destroy();

}
