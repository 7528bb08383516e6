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

/// What a total of the payroll's breaks goes through.
enum TnProcessarTipo {
    nptFuncionario,
    nptFuncionarioQTD,
    nptSituacao,
    nptImpostoCalculo,
    nptDebitoSindical,
    nptTerceiro,
    nptOutraEmpresa,
    nptGPS,
    nptFuncionarioValorDeducaoIRRF,
    nptSituacaoQtde,
    nptPagamento,   ///< each payment to a third party
    nptBaseOnerada, ///< the guide's base of these payments, as far as the company owes its part on it
};

enum TnTipoPessoa { ntpFuncionario, ntpTerceiro, ntpOutraEmpresa };

}
