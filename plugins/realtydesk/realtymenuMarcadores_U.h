#pragma once
#include <QStringList>

class TField;

namespace realtymenuMarcadores_U {

/// Lets the person pick an item such as "Empresa - Nome [pNomeEmpresa]" and answers its placeholder, "[pNomeEmpresa]".
/// Empty when none was picked.
QString EscolherMarcador(const QString &titulo, const QStringList &itens);
/// Puts the picked placeholder at the end of a text field. Raises when the column has no room for all of it.
void AcrescentarMarcador(TField &campo, const QString &titulo, const QStringList &itens);

}
