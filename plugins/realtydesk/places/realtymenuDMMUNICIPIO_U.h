#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMMUNICIPIO_U {

class TnMobDMMUNICIPIO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    /// The city hall's register of properties is a text file.
    void ValidarDado() override;
};

class TnMobDCMUNICIPIO : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;
};

}
