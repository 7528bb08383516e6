#pragma once
#include "nClientDataSet.h"

// A dataset in a file of its own: the columns, with their labels and formats, and all rows whatever the filter.

/// The file appears when it is complete.
void SalvarCDS(TnClientDataSet &dados, const QString &arquivo);
/// Raises for a file that is missing, cut short or of another kind.
std::unique_ptr<TnClientDataSet> LerCDS(const QString &arquivo);
/// The target gets the rows and columns of the source. Its fields stay the same objects where the columns agree.
void SubstituirCDS(TnClientDataSet &origem, TnClientDataSet &destino);
/// Gives a dataset without fields those of another one, and opens it empty.
void CopiarColunasCDS(const TnClientDataSet &modelo, TnClientDataSet &destino);
