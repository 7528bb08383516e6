#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMIMOVELPISCOFINS_U {

/// Situation and rates of PIS and COFINS of a property, from a day on. Units of a development under RET have none.
class TnMobDMIMOVELPISCOFINS : public TnDMClientDataSet {
protected:
    void nClientDataSetNewRecord() override;
};

}
