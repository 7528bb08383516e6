/*
 * Warns when a contract's model already holds the clause being saved, but lets the save go on.
 */
#include "realtymenuDMDOCCONTRESTRUTURA_U.h"
#include "nDialogos.h"
#include "nUtilDB.h"

namespace realtymenuDMDOCCONTRESTRUTURA_U {

void TnMobDMDOCCONTRESTRUTURA::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    // A stored clause may move: what it was doesn't count.
    const int64_t propria = nClientDataSet.State() == dsInsert ? -1 : VarToIntDef(Campo("SEQUENCIAL").OldValue(), -1);
    // If a clause moves from 10 to 5, its stored row still says 10. Excluding 5 instead would find
    // that row and warn about the clause itself.
    if (PegarTemRegistro(
            "DOCCONTRESTRUTURA",
            "CODIGOMODULO = :MODULO and CODIGODOCCONTR = :CONTRATO and CODIGOCLAUSULA = :CLAUSULA and SEQUENCIAL <> :PROPRIA",
            {Campo("CODIGOMODULO").AsInteger(), Campo("CODIGODOCCONTR").AsInteger(), Campo("CODIGOCLAUSULA").AsInteger(), propria}))
        nMessageDlg("Atenção! Esta cláusula já existe na estrutura deste contrato.", mtWarning);
}

N_CLASSE(TnMobDMDOCCONTRESTRUTURA);

}
