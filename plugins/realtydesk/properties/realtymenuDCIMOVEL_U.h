#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDCIMOVEL_U {

/// The list of properties. Beside their own columns it shows the land registry's numbers and the owner and, by the running
/// module, tenant and rent or buyer, seller and price. Descriptions beside a property's code do without these.
class TnMobDCIMOVEL : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void nClientDataSetOpen() override;
    void PrepararSQL() override;
    void FetchRegistros(const QString &condicao, const VariantList &valores = {}) override;

private:
    void CriarColunas();
    QString ComColunas(QString sql) const;
    QString colunas; ///< the further ones, as the statement selects them
};

}
