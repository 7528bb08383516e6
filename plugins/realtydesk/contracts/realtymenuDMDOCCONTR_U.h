#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMDOCCONTR_U {

/// Each row belongs to rentals or to sales, which have contracts of their own.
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
