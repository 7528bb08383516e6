#pragma once
#include "nDMPowerParam.h"

namespace realtymenuDPBaixaPessoa_U {

/// Writes a person off, unless it still has business here, or takes it back.
class TnMobDPBaixaPessoa : public TnDMPowerParam {
public:
    void Executar() override;

private:
    void ValidarVinculos(int64_t pessoa) const;
};

}
