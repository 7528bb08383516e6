/*
 * Fills in the postal code of the chosen municipality and checks the code on validation.
 */
#include "realtymenuDMENDERECO_U.h"
#include "nDialogos.h"
#include "nUtilInscr.h"

namespace realtymenuDMENDERECO_U {

void TnMobDMENDERECO::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    Campo("CODIGOMUNICIPIO").OnChange = [this](TField &municipio) {
        // A municipality without a CEPMUNIC leaves the CEP as it was.
        if (const Variant cep = EdFindValueDataSetLookup(municipio.FieldName, "CEPMUNIC"); !cep.IsNull())
            Campo("CEP") = cep;
    };
}

void TnMobDMENDERECO::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    // This warns without throwing, and skips imports and empty codes.
    if (const TField &cep = Campo("CEP"); !Importacao() && !cep.IsNull() && !ValidarCEP(cep.AsString()))
        nMessageDlg("O código do CEP é inválido", mtWarning);
}

N_CLASSE(TnMobDMENDERECO);

}
