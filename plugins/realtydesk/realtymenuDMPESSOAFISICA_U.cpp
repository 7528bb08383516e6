/*
 * Sets the form's actions by the shared rule first and that of deletion last, so the latter
 * stands.
 */
#include "realtymenuDMPESSOAFISICA_U.h"
#include "zIriUtils.h"

namespace realtymenuDMPESSOAFISICA_U {

void TnMobDMPESSOAFISICA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
    HabilitaDesabilitaActions("actDataSetDelete", true);
}

}
