/*
 * Lets the user choose whose agenda is shown and how much of it, starting from the present context
 * values.
 */
#include "nDMPowerParam.h"
#include "nOrgDMAgendaUsuario_U.h"
#include "nSelecao.h"

using namespace nOrgDMAgendaUsuario_U;

namespace nOrgDPUsuario_U {

/// Chooses whose agenda is shown.
class TnOrgDPUsuario : public TnDMPowerParam {
public:
    TnOrgDPUsuario() { FecharDepoisExecutar = true; }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParam::DepoisConfigurar(form);
        form.Tamanho = {560, 150};
        Param("pUsuarioDest") = UsuarioVisto();
        // Without a value the parameter keeps its own default.
        if (const QString listar = ExternalVar(gListarCompromisso); !listar.isEmpty())
            Param("pListar") = listar;
    }

    void Executar() override
    {
        TnDMPowerParam::Executar();
        SetExternalVar(gCodigoUsuarioDest, Param("pUsuarioDest").AsString().trimmed());
        SetExternalVar(gListarCompromisso, Param("pListar").AsString().trimmed());
        // The context values must be set before this, because the modules look them up when they
        // read again.
        ParaCadaDM([](TnDM &modulo) {
            if (dynamic_cast<TnOrgDMAgendaUsuario *>(&modulo))
                modulo.AtualizarParametro("CodigoUsuario");
        });
    }
};

N_CLASSE(TnOrgDPUsuario);

}
