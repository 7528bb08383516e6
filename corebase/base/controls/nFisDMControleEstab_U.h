#pragma once
#include "nDMControleEstab_U.h"

namespace nFisDMControleEstab_U {

/// The options of the fiscal module, which the rest of the suite asks too. Every establishment has them. They are the columns
/// of ESTAB, CFGESTABFIS, CFGEMPRESAFIS and CFGEMPRESACTB, and
///     UsaContabilidade        unless CFGESTABFIS says so itself: it posts, and the company keeps accounts
///     UsaCentroCusto          with DataInicialCentroCusto
///     CodigoGruPessoa         where the company uses the standard group of clients and suppliers
///     UsaPessoaContaCtbAuto
class TnFisDMControleEstab : public nDMControleEstab_U::TnDMControleEstab {
public:
    TnFisDMControleEstab();
    bool CarregarEstab(int64_t empresa, int64_t estab) override;
};

TnFisDMControleEstab &ControleEstab();

}
