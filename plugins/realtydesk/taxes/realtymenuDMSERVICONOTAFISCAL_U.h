#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMSERVICONOTAFISCAL_U {

/// The services on an office's invoices. Their complement can name the day of issue and the period.
class TnMobDMSERVICONOTAFISCAL : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
};

}
