#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDCCodigoCST_U {

/// The tax situations of PIS and COFINS: a fixed list, not a table.
class TnMobDCCodigoCST : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void Refresh() override {}

protected:
    void nClientDataSetAfterOpen() override;
};

}
