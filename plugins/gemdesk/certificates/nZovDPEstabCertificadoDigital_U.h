#pragma once
#include "nDMPowerParamGrid.h"

namespace nZovDPEstabCertificadoDigital_U {

/// Which establishments have a certificate, and which grants hold today. STATUS is 1 or -1.
class TnZovDPEstabCertificadoDigital : public TnDMPowerParamTab {
public:
    TnZovDPEstabCertificadoDigital();
    TnClientDataSet Estab, Outorga;
    void Executar() override;

private:
    TnGrade gradeEstab{.DataSet = &Estab, .Nome = "Estab"}, gradeOutorga{.DataSet = &Outorga, .Nome = "Outorga"};
};

}
