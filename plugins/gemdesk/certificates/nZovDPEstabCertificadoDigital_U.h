#pragma once
#include "nDMPowerParam.h"

namespace nZovDPEstabCertificadoDigital_U {

/// For the workspace: which establishments have a certificate, and which grants hold today. STATUS is 1 or -1.
class TnZovDPEstabCertificadoDigital : public TnDMPowerParam {
public:
    TnClientDataSet Estab, Outorga;
    void Executar() override;
};

}
