#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDCImovelChave_U {

/// The keys of properties; those that were written off are out of use.
class TnMobDCImovelChave : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;
};

}
