#pragma once
#include "nDMReport.h"

namespace realtymenuRRVistoria_U {

/// Inspections on paper, with their descriptions as plain text.
class TnMobRRVistoria : public TnDMReport {
public:
    void DataModuleCreate() override;
};

}
