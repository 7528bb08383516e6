#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMIMOVELVALORES_U {

/// Prices, financing and commissions of a property. Those for sale or rent are open as the property is offered.
class TnMobDMIMOVELVALORES : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;

    /// The amount of a percentage, in cents.
    static double CalculaPorcentagem(double base, double porcentagem);
    /// The percentage of an amount, with four decimals.
    static double CalculaValorPorcen(double valor, double base);

private:
    /// Keeps the percentage and the amount of a commission in step with each other and with the price.
    void LigarComissao(const QString &negocio);
};

}
