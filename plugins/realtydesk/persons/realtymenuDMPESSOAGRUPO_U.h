#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMPESSOAGRUPO_U {

/// The roles of a person: owner, tenant, supplier … Those that the system gave stay.
class TnMobDMPESSOAGRUPO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;

protected:
    void nClientDataSetBeforeDelete() override;
};

}
