/*
 * Adds a note to the account field CONTACTB on the form, once the inherited setup has run.
 */
#include "nDMClientDataSet.h"

namespace nCtbDMBancoConta_U {

class TnCtbDMBancoConta : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        form.Anotar("CONTACTB", "Cada conta bancária precisa de uma conta contábil só dela.", 0x606060);
    }
};
N_CLASSE(TnCtbDMBancoConta);

}
