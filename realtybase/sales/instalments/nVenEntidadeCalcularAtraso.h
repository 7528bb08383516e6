#pragma once
#include "nLocShare.h"
#include "nVenTipos.h"

namespace nVenEntidadeCalcularAtraso {

enum TnTipoCalculo : uint8_t { caJuro, caMulta };

/// Interest or fine of an instalment that is paid late. Set all four members before each use.
class TnVenCalcularAtraso : public nLocShare::TIObject {
public:
    static TnVenCalcularAtraso &GetInstance();

    TDateTime DataVcto, DataBaixa;
    nVenTipos::TnTipoAcrescimoParc TipoAcrescimo = nVenTipos::arNenhum; ///< how the sale's own rate applies
    double SaldoDevedor = 0;

    /// Rates are per cent. Without one of the sale, the office's counts: interest by the day, a fine once.
    double Calcular(double taxaDaVenda, double taxaPadrao, TnTipoCalculo calculo) const;
};

}
