#pragma once
#include "nDMPowerParam.h"

namespace realtymenuDPExcluirEmpresa_U {

/// Deletes an office with everything that it has in any module.
class TnMobDPExcluirEmpresa : public TnDMPowerParam {
public:
    void Executar() override;
};

}
