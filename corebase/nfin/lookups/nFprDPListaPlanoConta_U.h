#pragma once
#include "nDMPowerParam.h"

namespace nFprDPListaPlanoConta_U {

enum TnTipoFiltro { tfApelido = 1, tfClassificacao = 2 };

/// Finds an account of the financial chart among those that the chosen office may use. Its code goes into pResult.
class TnFprDPListaPlanoConta : public TnDMPowerParamInterno {
public:
    /// Gives a result when exactly one account has the text.
    void Executar() override;
    /// Shows the chart for a choice.
    void Escolher();

private:
    std::unique_ptr<TnClientDataSet> Ler(QString condicao) const;
};

}
