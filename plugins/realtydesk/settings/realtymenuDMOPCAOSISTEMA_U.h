#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMOPCAOSISTEMA_U {

/// The options of the whole installation that the real-estate programs use. The table has one row.
class TnMobDMOPCAOSISTEMA : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;
};

}
