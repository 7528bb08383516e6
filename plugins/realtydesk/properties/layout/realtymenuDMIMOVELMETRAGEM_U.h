#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMIMOVELMETRAGEM_U {

/// The lengths of a plot's four sides.
class TnMobDMIMOVELMETRAGEM : public TnDMClientDataSet {
public:
    void ValidarDado() override;
};

}
