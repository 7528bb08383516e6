/*
 * Checks a phone number and puts it into its mask when the field is left.
 */
#include "realtymenuDMAGENCIABANC_U.h"
#include "zIriUtils.h"

namespace realtymenuDMAGENCIABANC_U {

void TnMobDMAGENCIABANC::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PegarDefinicao("TELEFONE").OnExit = [this](TField &telefone) {
        // Leaving the field while merely browsing must not write to the row.
        if (!nClientDataSet.Editando())
            return;
        if (!zIriUtils::ValidaTelefone(telefone.AsString()))
            EdFocusedField(telefone.FieldName);
        telefone = zIriUtils::SetMascaraTelefone(zIriTipos::ttNumeroFone, telefone.AsString());
    };
}

}
