#pragma once
#include "nDMPowerParam.h"

namespace realtymenuDPExcluirEmpresa_U {

/// Deletes an office with everything that it has in any module.
class TnMobDPExcluirEmpresa : public TnDMPowerParam {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;

private:
    /// Writes the office's rows into a folder, a file for each table, and how many there are.
    void Exportar() const;
};

}
