#pragma once
#include "nDMControleEstab_U.h"

namespace nCtrDMControleEstab_U {

/// The options of the tax-payment control, for establishments that have a row in CFGESTABCTR: Contabiliza,
/// DataInicialContabiliza, ContabilizaGer and CodigoTabFeriado. One that posts and whose company keeps accounts also has
/// UsaContabilidade, with CodigoPadrao, DataInicialExerc, DataFinalExerc, UsaCentroCusto, DataInicialCentroCusto and
/// CodigoGruPessoa.
class TnCtrDMControleEstab : public nDMControleEstab_U::TnDMControleEstab {
public:
    TnCtrDMControleEstab();
    bool CarregarEstab(int64_t empresa, int64_t estab) override;
};

TnCtrDMControleEstab &ControleEstab();
void RegistrarControleEstab();

}
