#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMSERVICOSERASA_U {

/// What the credit bureau can be asked, with its prices and the layouts of its answers.
class TnMobDMSERVICOSERASA : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
};

}
