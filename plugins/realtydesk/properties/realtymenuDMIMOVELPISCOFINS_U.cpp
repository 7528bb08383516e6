/*
 * Refuses a new row of rates when the property's development has ADESAORET set; existing rows stay
 * editable.
 */
#include "realtymenuDMIMOVELPISCOFINS_U.h"
#include "nDialogos.h"
#include "nUtilDB.h"

namespace realtymenuDMIMOVELPISCOFINS_U {

void TnMobDMIMOVELPISCOFINS::nClientDataSetNewRecord()
{
    TnDMClientDataSet::nClientDataSetNewRecord();
    // The inner join finds nothing for a property without a development, so that one passes.
    if (!PegarTemRegistro("IMOVEL I join EMPREENDIMENTO E on E.CODIGOESCRIT = I.CODIGOESCRIT and E.CODIGOEMPREEND = I.CODIGOEMPREEND",
                          "I.CODIGOESCRIT = :ESCRIT and I.CODIGOIMOVEL = :IMOVEL and E.ADESAORET = '1'",
                          {Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOIMOVEL").AsInteger()}))
        return;
    nMessageDlg("Empreendimento configurado para aderir ao RET", mtWarning, {"OK"});
    Abort();
}

N_CLASSE(TnMobDMIMOVELPISCOFINS);

}
