#pragma once
#include "nDMClientDataSet.h"
#include "nPrograma.h"

namespace realtymenuDCAGENCIABANC_U {

class TnMobDCAGENCIABANC : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        if (PegarProduto() == 0)
            nClientDataSet.CadCons = "nZovDMAgencia"; // the enterprise product has a registry of its own
    }
};

}
