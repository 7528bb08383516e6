/*
 * Asks for a mask in a parameter dialog where a second field, masked by the first, lets the person
 * try it out. EditarMascara puts the result into a field.
 */
#include "nMascaraDlg.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nUtilMascara.h"

QString TestarMascaraDlg(const QString &mascara)
{
    TnpqPowerParam pedido;
    const TnpqParamItem nova = pedido.AddParam(
        "pMascara", {{"DisplayLabel", "Máscara (9: um dígito, c: qualquer caractere)"}, {"Required", true}, {"DisplayWidth", 25}});
    nova = mascara;
    pedido.AddParam("pTeste", {{"DisplayLabel", "Digite um número para testar"}, {"ExpressaoMask", "pMascara"}, {"DisplayWidth", 25}});
    // Raising EnField refuses a malformed mask at the field itself; null is left to Required.
    nova.Campo.OnValidate = [](TField &campo) {
        if (!campo.IsNull() && !ValidarFormatoMascara(campo.AsString()))
            throw EnField(campo, "Use 9 para um dígito, c para qualquer caractere e sinais entre eles.");
    };
    return SolicitarParametros(pedido, "Máscara") ? nova.AsString() : QString();
}

void EditarMascara(TField &campo)
{
    const QString mascara = TestarMascaraDlg(campo.AsString());
    // Giving up or leaving the mask as it was doesn't put the dataset into edit mode.
    if (mascara.isEmpty() || mascara == campo.AsString())
        return;
    campo.DataSet().Edit();
    campo = mascara;
}
