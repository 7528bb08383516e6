#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMPESSOACONSULTA_U {

/// What the credit bureau has answered about a person. The answers can be seen again and deleted; only a query brings new ones.
class TnMobDMPESSOACONSULTA : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarTabela() override;

protected:
    void nClientDataSetBeforeInsert() override;

private:
    void VisualizarConsulta();
};

}
