#pragma once
#include <QStringList>

namespace nFisSfuncoes_U {

/// The tables whose rows hang on those of this one, masters before their details: for tools that move or delete entries.
QStringList GetListaTabelasDependentes(const QString &tabela);
// Of LCTOFISENT and LCTOFISSAI. They are made once, and stay for as long as the connection.
const QStringList &GetListaTabelasDependentesEntrada();
const QStringList &GetListaTabelasDependentesSaida();

}
