#pragma once
#include <QStringList>

namespace nZovDCDicNomeArquivo_U {

/// The consultation with the placeholders that the name in this column of the options may have.
QString ConsultaDeVariaveis(const QString &coluna);
/// Those of a consultation: "[CodigoEmpresa]".
QStringList Variaveis(const QString &consulta);

}
