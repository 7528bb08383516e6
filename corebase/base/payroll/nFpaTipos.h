#pragma once

// Types of the payroll.
namespace nFpaTipos {

/// A payment for rural production: to a person (PF) or a firm (PJ), within the food-purchase programme (PAA), exempt.
enum TnTipoPagamento : int {
    tnTipoPgtoNenhum = 0,
    tnTipoPgtoPFAquisicaoProducaoGeral = 1,
    tnTipoPgtoPFAquisicaoProducaoPAA = 2,
    tnTipoPgtoPJAquisicaoProducaoPAA = 3,
    tnTipoPgtoPFAquisicaoProducaoIsenta = 4,
    tnTipoPgtoPFAquisicaoProducaoPAAIsenta = 5,
    tnTipoPgtoPJAquisicaoProducaoPAAIsenta = 6,
};

}
