#include "nDMClientDataSet.h"

namespace nZovDCEmpresa_U {

/// A list of companies or establishments in which those that have closed are out of use.
class TnZovDCComEncerramento : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        form.Inativo = {.Tipo = 1, .Campo = "DATAENCERATIV"};
    }
};

N_CLASSE_COMO(TnZovDCEmpresa, TnZovDCComEncerramento);
N_CLASSE_COMO(TnZovDCEstab, TnZovDCComEncerramento);
N_CLASSE_COMO(TnZovDCEstabEmpresa, TnZovDCComEncerramento);

}
