/*
 * Keeps write-offs read-only in a form: changing is switched off, and inserting, editing or
 * deleting throws.
 */
#include "realtymenuDMIMOVELBAIXA_U.h"
#include "nExcecoes.h"
#include "zIriUtils.h"

namespace realtymenuDMIMOVELBAIXA_U {

void TnMobDMIMOVELBAIXA::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PerfCadNaoTrazNadaManual = nmfNormal;
}

void TnMobDMIMOVELBAIXA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
    ConfigurarActionForm({nActFAlterar}, false);
}

// Without a form it lets the call through, so other code can write rows by this module.
void TnMobDMIMOVELBAIXA::RecusarNoForm() const
{
    if (Form())
        throw Exception("As baixas de imóveis só podem ser consultadas.");
}

N_CLASSE(TnMobDMIMOVELBAIXA);

}
