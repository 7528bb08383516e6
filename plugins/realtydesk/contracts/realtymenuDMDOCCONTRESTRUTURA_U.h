#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMDOCCONTRESTRUTURA_U {

/// The clauses of a contract's model in their order. One may come twice, after a warning.
class TnMobDMDOCCONTRESTRUTURA : public TnDMClientDataSet {
public:
    void ValidarDado() override;
};

}
