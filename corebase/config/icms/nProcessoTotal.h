#pragma once
#include "nClientDataSet.h"

/// For a process that the ICMS calculators find by its class name and ask for totals: it derives from this as well, and its
/// run fills the dataset.
struct TnProcessoTotal {
    virtual ~TnProcessoTotal() = default;
    TnClientDataSet cdsTotal;
};
