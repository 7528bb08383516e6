#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMANUNCIO_U {

/// What an office has advertised, where, when and at what cost.
class TnMobDMANUNCIO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ValidarDado() override;

protected:
    void nClientDataSetAfterScroll() override;

private:
    void ValidarPeriodo(const TField &mudado) const;
};

}
