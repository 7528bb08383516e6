#pragma once
#include "nDateTime.h"

// How the payroll counts days.
namespace nFpaSFuncoes_U {

/// Whether events of this structure are absences.
bool EstruturaDeFalta(const QString &estrutura);
/// The days that a month is paid for, by a company's option: 2 those of the calendar, 4 these but at least 30, else 30.
int PegarDiasMesParamEmpresa(int opcao, TDateTime mes);

}
