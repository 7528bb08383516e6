#include "realtymenuDCImovelChave_U.h"

namespace realtymenuDCImovelChave_U {

void TnMobDCImovelChave::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.Inativo = {2, "DATABAIXA", {}}; // any date, that of today too
}

N_CLASSE(TnMobDCImovelChave);

}
