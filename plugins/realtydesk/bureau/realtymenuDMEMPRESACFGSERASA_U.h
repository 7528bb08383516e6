#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMEMPRESACFGSERASA_U {

/// The account of the chosen office at the credit bureau, with the services that it uses there.
class TnMobDMEMPRESACFGSERASA : public TnDMClientDataSet {
public:
    void ConfigurarTabela() override;
    void DepoisConfigurar(TnFormulario &form) override;

private:
    void ConsultarSaldo();
};

}
