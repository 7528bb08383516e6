#include "nDMClientDataSet.h"

namespace nOrgDMContato_U {

/// The people whom an office calls at its clients, with their phones.
class TnOrgDMContato : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnOrgDMContatoFone", "CODIGOCONTATO");
    }
};

N_CLASSE(TnOrgDMContato);

}
