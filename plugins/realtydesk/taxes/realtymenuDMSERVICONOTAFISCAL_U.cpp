/*
 * Gives the complement of a service a button that offers two placeholders for its text.
 */
#include "realtymenuDMSERVICONOTAFISCAL_U.h"
#include "realtymenuMarcadores_U.h"

using namespace realtymenuMarcadores_U;

namespace realtymenuDMSERVICONOTAFISCAL_U {

void TnMobDMSERVICONOTAFISCAL::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PegarDefinicao("COMPLDESCRSERVICO").OnButtonClick = [this](TField &campo) {
        // Without a row, stored or being entered, there is no text to add to.
        if (!nClientDataSet.IsEmpty() || nClientDataSet.Editando())
            AcrescentarMarcador(campo, "Dicionários", {"Data emissão [DICDATAEMISSAO]", "Período Nota [DICPERIODONOTA]"});
    };
}

N_CLASSE(TnMobDMSERVICONOTAFISCAL);

}
