#pragma once
#include "nDMPowerParam.h"

namespace realtymenuDPExcluirPessoa_U {

/// Deletes persons without business here: those that no other table refers to.
class TnMobDPExcluirPessoa : public TnDMPowerParam {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;
};

}
