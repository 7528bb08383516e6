/*
 * Adjusts each posting parameter after the base class has configured it; in the cloud the base's
 * settings stand unchanged.
 */
#include "nUtilConfigParamContabilizar_U.h"
#include "nPrograma.h"
#include "nUtilitarios.h"

namespace nUtilConfigParamContabilizar_U {

TnUtilConfigParamContabilizar &TnUtilConfigParamContabilizar::GetInstance()
{
    return TnSingleton<TnUtilConfigParamContabilizar>::GetInstance();
}

void TnUtilConfigParamContabilizar::ConfiguraParam(TnpqPowerParam &params, TnpqParamItem item)
{
    constexpr int TipoDosJobs = 2;
    TnConfigParam::ConfiguraParam(params, item);
    if (EhCloud())
        return;
    if (!EhClasseJobs()) {
        SetRequiredField("pCodigoEmpresa", false);
    } else if (CompararAlias(item.Alias(), "pTipoContabilizar")) {
        // The nested call finds 2 already in place and skips the assignment, which ends the
        // recursion. Without the comparison it would go on without end.
        if (item.AsInteger() != TipoDosJobs) // the change comes back here
            item = TipoDosJobs;
        SetEnabledField("pTipoContabilizar", false);
        SetRequiredField("pTipoContabilizar", false);
    }
}

}
