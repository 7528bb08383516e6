#pragma once
#include "nDMSelecao.h"

namespace realtymenuDMSelecao_U {

/// The choice of the office. Statements and reports know it under further names, and read what the office is called and
/// where it is from the context values "pNOMEEMPRESA_Pad", "pLOGRADEMPRE_Pad" and "pBAIRROEMPRE_Pad".
class TnMobDMSelecao : public TnDMSelecao {
public:
    bool ShowSelecionar(const QStringList &chaves) override;
    bool Atualizar(TnFormulario &form, const QString &nomes) override;
    void DepoisConfirmacao(TnFormulario &form) override;
    void CarregarExternalVal(TnFormulario &form) override;
};

}
