#include "nDMClientDataSet.h"

namespace nOrgDMCfgApontModulo_U {

/// What is counted of the users' work, and by which dates.
class TnOrgDMCfgApontModulo : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnOrgDMCfgApontModuloData", ChavePrimaria());
    }
};

N_CLASSE(TnOrgDMCfgApontModulo);

}
