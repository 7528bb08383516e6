#pragma once
#include "nFprEntidadeTransacao.h"
#include <map>

namespace nFprRateioAutomatico {

/// The cost centres of the accounts that are apportioned by themselves: those listed in FPRCONTARATEIOAUTOR and all below them.
/// It reads them when it is made; keep it for one run.
class TnRateioAutomatico {
public:
    TnRateioAutomatico();

    /// Adds a share for each cost centre of the line's account, each rounded to cents on its own. Set the value first.
    void Ratear(nFprEntidadeTransacao::TConta &conta) const;

private:
    std::map<int64_t, std::vector<std::pair<int64_t, double>>> centros; ///< by account, with their percentages
};

}
