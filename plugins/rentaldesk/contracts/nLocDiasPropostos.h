#pragma once
#include <algorithm>

namespace nLocDiasPropostos {

/// What a contract's due day brings until a person types other days: the bonus ends five days before it, the fine begins the day after,
/// and the owner is paid five days later. All of them stay within the month.
struct TnDias {
    explicit TnDias(int vencimento)
        : Vencimento(vencimento), Bonificacao(std::max(vencimento - 5, 1)), Multa(std::min(vencimento + 1, 31)),
          Repasse(std::min(vencimento + 5, 31))
    {}
    int Vencimento, Bonificacao, Multa, Repasse;
};

}
