#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMENDERECO_U {

/// Addresses without their house number: a street in a district of a municipality. Several records can share one.
class TnMobDMENDERECO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void ValidarDado() override;
};

}
