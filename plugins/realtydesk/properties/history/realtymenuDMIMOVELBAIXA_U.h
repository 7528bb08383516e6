#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMIMOVELBAIXA_U {

/// When and why properties were written off. The process that does it writes the rows; in the form they can only be read.
class TnMobDMIMOVELBAIXA : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    bool PodeAlterarEnabled(const TField &campo) const override { return !Form() && TnDMClientDataSet::PodeAlterarEnabled(campo); }

protected:
    void nClientDataSetBeforeInsert() override { RecusarNoForm(); }
    void nClientDataSetBeforeEdit() override { RecusarNoForm(); }
    void nClientDataSetBeforeDelete() override { RecusarNoForm(); }

private:
    void RecusarNoForm() const;
};

}
