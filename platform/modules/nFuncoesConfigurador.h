#pragma once
#include "nVariant.h"
#include <map>

class TnClientDataSet;

/// Changes all rows of a configuration grid at once.
class TnFuncoesConfigurador {
public:
    /// Writes the value into the field GRAVAR of every row.
    static void MarcarDesmarcarTodos(TnClientDataSet &dataSet, int value);
    /// Writes the values into the fields of these names, in every row.
    static void ReplicarDados(TnClientDataSet &dataSet, const std::map<QString, Variant> &values);
};
