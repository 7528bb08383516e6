/*
 * Asks for an item of a list and adds its bracketed part to a text field, which goes into edit
 * mode after the length check, so a refusal leaves the record untouched.
 */
#include "realtymenuMarcadores_U.h"
#include "nClientDataSet.h"
#include "nDialogos.h"
#include "nExcecoes.h"

namespace realtymenuMarcadores_U {

QString EscolherMarcador(const QString &titulo, const QStringList &itens)
{
    // An index outside the list gives an empty text.
    const QString item = itens.value(nInputQueryListBox(titulo, itens));
    return item.contains(u'[') ? item.mid(item.indexOf(u'[')) : QString();
}

void AcrescentarMarcador(TField &campo, const QString &titulo, const QStringList &itens)
{
    const QString marcador = EscolherMarcador(titulo, itens);
    if (marcador.isEmpty())
        return;
    const QString texto = campo.AsString() + marcador;
    if (texto.size() > campo.Size)
        throw EnField(campo, QString("Não há lugar para \"%1\" no campo \"%2\".").arg(marcador, campo.Caption()));
    campo.DataSet().Edit();
    campo = texto;
}

}
