/*
 * Compares a field's value with its optional bounds and raises EnField at the first one broken. A
 * value equal to a bound passes, as does a null value.
 */
#include "nLimites.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"

void ConferirLimites(const TField &campo)
{
    const Variant valor = campo.AsVariant();
    const auto recusar = [&](const char *sentido, const Variant &limite) {
        QString texto = limite.AsString();
        // For numeric fields the limit is written with a decimal comma: 1.5 reads "1,5" in the
        // message.
        if (campo.DataType <= ftFloat)
            texto.replace(u'.', u',');
        throw EnField(campo,
                      !campo.ConstraintErrorMessage.isEmpty()
                          ? campo.ConstraintErrorMessage
                          : QString("O campo \"%1\" não aceita %2 que %3.").arg(campo.Caption(), sentido, texto));
    };
    if (valor.IsNull())
        return;
    if (!campo.MinValue.IsNull() && CompareVariant(valor, campo.MinValue) < 0)
        recusar("menos", campo.MinValue);
    if (!campo.MaxValue.IsNull() && CompareVariant(valor, campo.MaxValue) > 0)
        recusar("mais", campo.MaxValue);
}
