#pragma once
#include <cstdint>

// For the FGTS return. ArredFGTS is a rounding difference.
namespace DadosSefip {

/// The amounts of one deposit percentage.
struct TDadosPercBase {
    double PercTotal = 0, PercFGTS = 0, PercAdic = 0;
    double BaseFGTS = 0, ValorFGTS = 0, ValorAdic = 0, BaseFGTS13 = 0, ValorFGTS13 = 0, ValorAdic13 = 0, ArredFGTS = 0;
};

/// Those of one employee.
struct TDadosArredSefip {
    int64_t PISFunc = 0, CodigoEmp = 0, CodigoFuncContr = 0;
    double ValorFGTS = 0, ValorFGTS13 = 0, ArredFGTS = 0;
};

}
