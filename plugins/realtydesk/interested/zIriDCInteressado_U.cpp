#include "nDMClientDataSet.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "zIriSFuncoes_U.h"

namespace zIriDCInteressado_U {

/// The interests of the running module's negotiation that the user may see; concluded ones are out of use.
class TnMobDCInteressado : public TnDMClientDataSet {
public:
    void DoMontarFiltro(QString &condicao) const override
    {
        condicao = TemDados("(", condicao, ") and ") + ValorParaSQL("t_t.TIPONEGOCIACAOCH", "=", zIriSFuncoes_U::TipoNegociacaoCHByModulo())
            + TemDados(" and ", zIriSFuncoes_U::FiltroAcessoInteressado("t_t"));
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        form.Inativo = {1, "DATACONCLUSAO", {}};
    }
    /// An interest that was just saved is shown only if it belongs here.
    void SincroCopiarDados(TnDMClientDataSet &) override { Refresh(); }
};

N_CLASSE(TnMobDCInteressado);

}
