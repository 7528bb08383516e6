#include "nDMClientDataSet.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "zIriSFuncoes_U.h"

namespace zIriDCInteressado_U {

/// The interests that the user may see; concluded ones are out of use.
class TnMobDCInteressado : public TnDMClientDataSet {
public:
    void DoMontarFiltro(QString &condicao) const override
    {
        if (const QString filtro = zIriSFuncoes_U::FiltroInteressados("t_t"); !filtro.isEmpty())
            condicao = TemDados("(", condicao, ") and ") + filtro;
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
