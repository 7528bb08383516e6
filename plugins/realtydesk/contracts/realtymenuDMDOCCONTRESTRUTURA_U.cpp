#include "realtymenuDMDOCCONTRESTRUTURA_U.h"
#include "nDialogos.h"
#include "nUtilDB.h"

namespace realtymenuDMDOCCONTRESTRUTURA_U {

void TnMobDMDOCCONTRESTRUTURA::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    if (PegarTemRegistro("DOCCONTRESTRUTURA", "CODIGOMODULO = :MODULO and CODIGODOCCONTR = :CONTRATO and CODIGOCLAUSULA = :CLAUSULA",
                         {Campo("CODIGOMODULO").AsInteger(), Campo("CODIGODOCCONTR").AsInteger(), Campo("CODIGOCLAUSULA").AsInteger()}))
        nMessageDlg("Atenção! Esta cláusula já existe na estrutura deste contrato.", mtWarning);
}

N_CLASSE(TnMobDMDOCCONTRESTRUTURA);

}
