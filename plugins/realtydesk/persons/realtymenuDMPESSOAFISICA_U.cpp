/*
 * Cleans the identity card number as it is typed and sets up the actions for a record that exists
 * once per person.
 */
#include "realtymenuDMPESSOAFISICA_U.h"
#include "nExcecoes.h"
#include "zIriUtils.h"

namespace realtymenuDMPESSOAFISICA_U {

void TnMobDMPESSOAFISICA::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    Campo("RGNUMERO").OnSetText = [](TField &campo, const QString &texto) {
        const QString numero = texto.trimmed();
        // Refused here, with a hint, instead of being cut off or failing in the database.
        if (numero.size() > campo.Size)
            throw EnField(campo, QString("O número tem mais de %1 caracteres. Informe-o sem pontos e traços.").arg(campo.Size));
        campo = numero.isEmpty() ? Variant() : Variant(numero);
    };
}

void TnMobDMPESSOAFISICA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    EdVisibleField("CODIGOPESSOAFIN", !DmMaster()); // whoever looks for an accountant can add one
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
    // Comes last, so deleting stays possible whatever the call before switched off.
    HabilitaDesabilitaActions("actDataSetDelete", true);
}

N_CLASSE(TnMobDMPESSOAFISICA);

}
