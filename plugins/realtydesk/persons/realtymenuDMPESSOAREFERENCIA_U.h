#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMPESSOAREFERENCIA_U {

/// Who can be asked about a person, and under which telephone.
class TnMobDMPESSOAREFERENCIA : public TnDMClientDataSet {
public:
    void ValidarDado() override;
};

}
