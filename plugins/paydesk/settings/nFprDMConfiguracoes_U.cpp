/*
 * Registers three settings classes over one dataset class that, after the inherited table setup,
 * hands itself to zIriUtils::DesabilitaActionCadastrosUnico.
 */
#include "nDMClientDataSet.h"
#include "zIriUtils.h"

namespace nFprDMConfiguracoes_U {

class TnLinhaUnica : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        zIriUtils::DesabilitaActionCadastrosUnico(*this);
    }
};
N_CLASSE_COMO(TnFprDMFprCfgFinanceiro, TnLinhaUnica);
N_CLASSE_COMO(TnFprDMFprCfgConta, TnLinhaUnica);
N_CLASSE_COMO(TnFprDMFprCfgCentroCusto, TnLinhaUnica);

}
