#pragma once
#include "nDMControleEstab_U.h"

namespace nFpaDMControleEstab_U {

/// The payroll's options, for the establishments of companies that have a payroll:
///     Contabiliza         it is posted to accounting
///     UsaContabilidade    … and the company keeps accounts, from DataInicialExerc to DataFinalExerc
///     CodigoTabFeriado    0 for none
class TnFpaDMControleEstab : public nDMControleEstab_U::TnDMControleEstab {
public:
    TnFpaDMControleEstab();
    bool CarregarEstab(int64_t empresa, int64_t estab) override;
};

TnFpaDMControleEstab &ControleEstab();

}
