#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDCPESSOA_U {

/// The list of persons, with their place and e-mail addresses. Those that were written off are shown on request.
class TnMobDCPESSOA : public TnDMClientDataSet {
public:
    void AntesConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::AntesConfigurar(form);
        form.Inativo = {.Tipo = 1, .Campo = QStringLiteral("DATABAIXA")};
    }
};

}
