/*
 * Brings the telephone into the same form as a person's contacts whenever a reference is
 * validated.
 */
#include "realtymenuDMPESSOAREFERENCIA_U.h"
#include "nExcecoes.h"
#include "realtymenuDMPESSOACONTATO_U.h"

namespace realtymenuDMPESSOAREFERENCIA_U {

void TnMobDMPESSOAREFERENCIA::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    TField &telefone = Campo("TELEFONE");
    try {
        telefone = realtymenuDMPESSOACONTATO_U::FormatarTelefone(telefone.AsString());
    } catch (const Exception &erro) {
        // Thrown again with the field, so the message points to it.
        throw EnField(telefone, erro.Message());
    }
}

N_CLASSE(TnMobDMPESSOAREFERENCIA);

}
