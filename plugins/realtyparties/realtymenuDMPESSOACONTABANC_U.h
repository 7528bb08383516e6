#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMPESSOACONTABANC_U {

/// Bank accounts of a person, or of the chosen office when it stands alone. One of them is the one in use.
class TnMobDMPESSOACONTABANC : public TnDMClientDataSet {
public:
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;

protected:
    void nClientDataSetAfterPost() override;
    void nClientDataSetBeforeDelete() override;
    void nClientDataSetAfterDelete() override;

private:
    int64_t pessoaExcluida = 0; ///< whose account is being deleted
};

}
