/*
 * Gives a photo without an ORDEM the next number among those of its property.
 */
#include "realtymenuDMIMOVELFOTO_U.h"
#include "nUtilDB.h"

namespace realtymenuDMIMOVELFOTO_U {

void TnMobDMIMOVELFOTO::ConfigurarAutoValor(TField *campo)
{
    TnDMFotos::ConfigurarAutoValor(campo);
    // A call for a single field stops at the base's part, and an ORDEM that is already there is
    // kept.
    if (!campo && nClientDataSet.Editando() && Campo("ORDEM").IsNull() && !Campo("CODIGOIMOVEL").IsNull())
        Campo("ORDEM") = PegarProximoCodigo("IMOVELFOTO", "ORDEM", "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL",
                                            {Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOIMOVEL").AsInteger()});
}

N_CLASSE(TnMobDMIMOVELFOTO);

}
