#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMCONFIGRET_U {

/// The one row with the rate of the special regime of developments (RET) and its split into four taxes.
class TnMobDMCONFIGRET : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;

private:
    /// In hundredths of a per cent. Raises for one outside 0 to 100.
    int64_t Aliquota(const QString &imposto) const;
};

}
