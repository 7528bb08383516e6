#pragma once
#include "nLocShare.h"

namespace realtymenuEntidadeReajuste {

/// The value adjustment of a contract.
struct TnReajuste : nLocShare::TIObject {
    int64_t CodigoContrato = 0;
    double ValorReajuste = 0;
    double TaxaReajuste = 0;
};

}
