#pragma once
#include "nDMClientDataSet.h"
#include "nSelecao.h"

namespace nZovDMDaEmpresa_U {

/// Base of the registries that hold the rows of all companies and open on the first row of the chosen one.
class TnZovDMDaEmpresa : public TnDMClientDataSet {
protected:
    static int64_t EmpresaEscolhida() { return VarToIntDef(ExternalVar("gCodigoEmpresa")); }

    void nClientDataSetAfterOpen() override
    {
        TnDMClientDataSet::nClientDataSetAfterOpen();
        if (EmpresaEscolhida() != 0 && !DmMaster() && !nClientDataSet.Editando())
            nClientDataSet.Locate("CODIGOEMPRESA", EmpresaEscolhida());
    }
};

}
