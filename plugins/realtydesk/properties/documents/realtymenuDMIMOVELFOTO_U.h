#pragma once
#include "realtymenuDMFotos_U.h"

namespace realtymenuDMIMOVELFOTO_U {

/// The photos of a property. A new one comes behind the others.
class TnMobDMIMOVELFOTO : public realtymenuDMFotos_U::TnDMFotos {
public:
    void ConfigurarAutoValor(TField *campo) override;
};

}
