#pragma once
#include "nClientDataSet.h"

namespace nUtilMirvane {

/// Fills a new dataset with the tax regimes of a company that are in force at a date, one row each: TIPOIMPOSTO, and
/// DATAOPCAO, the date of the option. Codes select the regimes; without any all of them are asked for:
///     30 Simples Federal   31 Lucro Presumido              32 Lucro Real, PIS and COFINS
///     33 Simples Nacional  34 Lucro Real, IRPJ and CSLL    71 ECF
void GerarRegimeEmpresaPeriodo(std::unique_ptr<TnClientDataSet> &regimes, int64_t codigoEmpresa, TDateTime data,
                               const std::vector<int> &tiposImposto = {});

}
