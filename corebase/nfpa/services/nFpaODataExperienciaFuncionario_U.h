#pragma once
#include "nDateTime.h"

namespace nFpaODataExperienciaFuncionario_U {

/// When a contract's probation and its extension end. The day of admission is the first one.
struct TDataExperienciaFuncionario {
    int64_t CodigoEmpresa = 0, CodFuncContrato = 0;
    int DiasContrExp = 0, DiasProrrogContrExp = 0;
    TDateTime DataAdm;

    TDateTime DataFimExperiencia1() const { return DataAdm + (DiasContrExp - 1); }
    TDateTime DataFimExperiencia2() const { return DataFimExperiencia1() + DiasProrrogContrExp; }
};

}
