#include "realtymenuDMPESSOAFISICA_U.h"
#include "zIriUtils.h"

namespace realtymenuDMPESSOAFISICA_U {

void TnMobDMPESSOAFISICA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    EdVisibleField("CODIGOPESSOAFIN", !DmMaster()); // whoever looks for an accountant can add one
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
    HabilitaDesabilitaActions("actDataSetDelete", true);
}

N_CLASSE(TnMobDMPESSOAFISICA);

}
