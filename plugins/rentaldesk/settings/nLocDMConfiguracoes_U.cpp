#include "nDMClientDataSet.h"
#include "zIriUtils.h"

namespace nLocDMConfiguracoes_U {

class TnLocDMIRRF : public TnDMClientDataSet {
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnLocDMIRRFFAIXA", ChavePrimaria(), "Faixas");
    }
};
N_CLASSE(TnLocDMIRRF);

class TnLocDMFPRCFGLOCACAO : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        zIriUtils::DesabilitaActionCadastrosUnico(*this);
    }
};
N_CLASSE(TnLocDMFPRCFGLOCACAO);

}
