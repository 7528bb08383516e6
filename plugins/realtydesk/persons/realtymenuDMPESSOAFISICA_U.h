#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMPESSOAFISICA_U {

/// What only natural persons have: parents, profession, identity card. A person has one row at most.
class TnMobDMPESSOAFISICA : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
};

}
