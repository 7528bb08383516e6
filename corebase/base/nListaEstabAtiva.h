#pragma once
#include "nClientDataSet.h"

/// The rows of ESTAB that were active on some day of the period, by company and establishment. Both are chosen by inclusion
/// lists ("1;3..5"); an empty one means all.
std::unique_ptr<TnClientDataSet> CriarListaEstabAtiva(const QString &empresas, const QString &estabs, TDateTime dataInicial,
                                                      TDateTime dataFinal);
