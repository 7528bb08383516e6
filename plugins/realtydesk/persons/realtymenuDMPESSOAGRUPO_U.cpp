/*
 * Protects the groups marked LCTOSYS from deletion and picks another lookup for the account under
 * product 2.
 */
#include "realtymenuDMPESSOAGRUPO_U.h"
#include "nExcecoes.h"
#include "nPrograma.h"

namespace realtymenuDMPESSOAGRUPO_U {

void TnMobDMPESSOAGRUPO::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    if (PegarProduto() == 2)
        PegarDefinicao("CODIGOCONTA").LinkLookupDataSetNome = "nFprDCFprContaPlanoPadrao";
}

void TnMobDMPESSOAGRUPO::nClientDataSetBeforeDelete()
{
    // Checked before the inherited handler, which thus never starts on a protected row.
    if (Campo("LCTOSYS").AsBoolean())
        throw Exception("Esse grupo foi adicionado pelo sistema. Sem permissão para exclusão.");
    TnDMClientDataSet::nClientDataSetBeforeDelete();
}

N_CLASSE(TnMobDMPESSOAGRUPO);

}
