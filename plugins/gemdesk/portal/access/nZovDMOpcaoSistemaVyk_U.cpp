/*
 * Edits the system's options and, in a detail, the access keys of users; both forms switch off
 * insertion and deletion. Keys are shown masked, and when the current user's own key is posted the
 * connection takes it over at once, without a new login.
 */
#include "nDMClientDataSet.h"
#include "nDMConexao.h"

namespace nZovDMOpcaoSistemaVyk_U {

class TnZovDMOpcaoSistemaVyk : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &) override
    {
        HabilitaDesabilitaActions("actDataSetInsert;actDataSetDelete", false);
        CriarDetalhe("TnZovDMUsuarioRobo", {}, "Usuários");
    }
};

/// The access keys of the active users.
class TnZovDMUsuarioRobo : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        // The mask is as long as the key and applies to display alone.
        Campo("PELVOAUTH").OnGetText = [](TField &chave, QString &texto, bool display) {
            if (display)
                texto = chave.Definicao.PasswordChar.repeated(chave.AsString().size());
        };
    }
    void DepoisConfigurar(TnFormulario &) override { HabilitaDesabilitaActions("actDataSetInsert;actDataSetDelete", false); }

protected:
    void nClientDataSetAfterPost() override
    {
        // An empty key, or one of another user, leaves the connection's key as it is.
        if (const QString chave = Campo("PELVOAUTH").AsString();
            !chave.isEmpty() && Campo("CODIGOUSUARIO").AsInteger() == nDMConexao.CodigoUsuario)
            nDMConexao.ChaveAcessoPortal = chave;
    }
};

N_CLASSE(TnZovDMOpcaoSistemaVyk);
N_CLASSE(TnZovDMUsuarioRobo);

}
