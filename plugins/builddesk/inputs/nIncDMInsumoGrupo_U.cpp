/*
 * Hands CLASSIFGRUPO to PontuarComoOGrupo once the base module is set up, with a lambda that reads
 * the mask from OPCAOSISTEMA whenever it is called.
 */
#include "nDMClientDataSet.h"
#include "nPontuarCampo.h"
#include "nUtilDB.h"

namespace nIncDMInsumoGrupo_U {

class TnIncDMInsumoGrupo : public TnDMClientDataSet {
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        PontuarComoOGrupo(*this, "CLASSIFGRUPO", "INSUMOGRUPO",
                          [](const QString &) { return PegarValorCampo("OPCAOSISTEMA", "MASCINSUMOGRUPO").AsString(); });
    }
};

N_CLASSE(TnIncDMInsumoGrupo);

}
