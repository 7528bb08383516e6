#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMIMOVELDOC_U {

/// Meters, property tax, land registry and insurance of a property. Year and amount of the tax come from a process.
class TnMobDMIMOVELDOC : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;

protected:
    void nClientDataSetBeforePost() override;
    void nClientDataSetAfterPost() override;

private:
    void LancarIptu();
};

}
