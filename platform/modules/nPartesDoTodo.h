#pragma once
#include <QString>

class TnDMClientDataSet;

// Rows that share a whole, such as the buyers of a sale: they have the same key but for its last field. A condition may leave
// some of them out.

/// The sum of a column over the stored rows beside the current one.
double SomaDasOutrasPartes(const TnDMClientDataSet &cadastro, const QString &campo, const QString &condicao = {});
/// Refuses a share with which all have more than 100 %.
void ExigirPartesDoTodo(const TnDMClientDataSet &cadastro, const QString &campo, const QString &condicao = {});
