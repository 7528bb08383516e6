#pragma once
#include "nDMClientDataSet.h"

namespace nDMClientDataSetRescisao_U {

/// Base of the registries that list contracts.
class TnDMClientDataSetRescisao : public TnDMClientDataSet {
public:
    /// Where a first date of dismissal is chosen (DATADEM_MAIORIGUAL), those who are still employed pass too.
    void PrepararSQL() override;
    /// Gives the contract a checklist of that date, with the admission documents that it has on no other one.
    static void IncluirDocumentos(int64_t empresa, int64_t contrato, TDateTime dataInicial);
};

}
