#include "nDMClientDataSet.h"

namespace nFisDMTabelaCtbFis_U {

/// An accounting table with its lines below it.
class TnFisDMTabelaCtbFis : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnFisDMTabelaCtbFisLctoCtb", ChavePrimaria());
    }
};

N_CLASSE(TnFisDMTabelaCtbFis);

}
