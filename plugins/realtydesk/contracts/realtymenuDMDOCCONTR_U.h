#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMDOCCONTR_U {

/// Shows only the rows of the running module, and new ones belong to it: rentals and sales have contracts of their own.
class TnDMDoModulo : public TnDMClientDataSet {
public:
    void DoMontarFiltro(QString &condicao) const override;

protected:
    void nClientDataSetNewRecord() override;
};

/// The model of a contract: a name, and on a tab its clauses in their order.
class TnMobDMDOCCONTR : public TnDMDoModulo {
public:
    void DepoisConfigurar(TnFormulario &form) override;
};

}
