#pragma once
#include <cstdint>
#include <map>

namespace nUtilCalcProporcaoLRDACON_U {

enum TnTipoReceita { tpTributada = 0, tpNaoTributada = 1, tpExportacao = 2, tpCumulativo = 3 };

/// Percentages with 13 decimals.
struct TProporcoes {
    long double RecTributada = 0, RecNaoTributada = 0, RecExportacao = 0, RecCumulativa = 0;
};

/// Shares the PIS and COFINS credits of a Lucro Real company among the kinds of revenue that each credit situation (CST 50 to
/// 56, presumed 60 to 66) relates to. The shares of a CST add up to exactly 100; the largest takes the rest.
class TnCalcProporcaoLRDACON {
public:
    /// From the revenues of a period. Unless their sum is above zero, all shares are 0.
    void ExecutarProporcaoLR(long double tributada, long double naoTributada, long double exportacao, long double cumulativa);
    /// Zeros for any other CST.
    TProporcoes GetProporcaoCST(int64_t cst) const;
    TProporcoes ProporcaoTotal() const { return GetProporcaoCST(56); }

private:
    std::map<int64_t, TProporcoes> proporcoes;
};

TnCalcProporcaoLRDACON &CalcProporcaoLRDACON();

}
