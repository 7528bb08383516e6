#include "realtymenuDMSERVICOSERASA_U.h"
#include "zIriEntidadeSpc.h"

namespace realtymenuDMSERVICOSERASA_U {

void TnMobDMSERVICOSERASA::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    // A layout that was kept as rich text is edited as the style sheet that it holds.
    Campo("ARQUIVOXSL").OnGetText = [](TField &, QString &texto, bool) { texto = zIriEntidadeSpc::LerLeiaute(texto); };
}

N_CLASSE(TnMobDMSERVICOSERASA);

}
