#pragma once
#include <cstdint>

namespace nUtilCFGImpNFEDespesas_U {

/// Which totals of an NF-e are spread over its items.
class TnCFGImpNFEDespesas {
public:
    void CarregarDados(int64_t empresa, int64_t seq);
    bool RatearFrete = false, RatearSeguro = false, RatearDesconto = false, RatearOutros = false;
};

}
