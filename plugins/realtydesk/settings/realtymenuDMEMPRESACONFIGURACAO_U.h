#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMEMPRESACONFIGURACAO_U {

/// The one row of an office with its settings for rentals: usual events, fees, fines and the taxes of its invoices.
class TnMobDMEMPRESACONFIGURACAO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;

protected:
    void nClientDataSetAfterPost() override;
    void nClientDataSetAfterRefresh() override;

private:
    void ValidarPorcentagens() const;
    void OferecerInclusao();
};

}
