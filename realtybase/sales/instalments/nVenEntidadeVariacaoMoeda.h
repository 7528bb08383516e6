#pragma once
#include "nUtil.h"

namespace nVenEntidadeVariacaoMoeda {

/// What is owed on top of an instalment in a currency whose quotation has risen since it was generated.
struct TnVenVariacaoMoeda {
    int64_t CodigoMoeda = 0;
    double ValorCotacaoMoedaBase = 0; ///< by which the instalment was converted
    double ValorParcela = 0;
    double ValorPgtoParcela = 0; ///< the part of it that is paid now
    int CasaDecimal = 2;

    bool TemMoedaECotacao() const { return CodigoMoeda >= 1 && ValorCotacaoMoedaBase > 0; }

    /// A fall of the currency takes nothing off.
    double Calcular(double cotacaoDoPagamento) const
    {
        if (!TemMoedaECotacao() || ValorParcela == 0)
            return 0;
        const double unidades = RoundValor(ValorParcela / ValorCotacaoMoedaBase, CasaDecimal);
        const double pagas = RoundValor(unidades * (ValorPgtoParcela / ValorParcela), CasaDecimal);
        // Rounded units are worth more or less than what is paid for them: they are compared with themselves.
        return std::max(0.0, RoundValor(RoundValor(pagas * cotacaoDoPagamento) - RoundValor(pagas * ValorCotacaoMoedaBase)));
    }
};

}
