/*
 * Changes a user's password, and authenticates a user with the central web service. Both
 * operations fetch the user's row with ExigirUsuario and put it through SenhaConfere before they
 * write or call out. They differ in the parameter that holds the typed password, whose name their
 * constructors hand to the base class. A wrong password stops the change with an exception, while
 * the authentication reports it in the message tree and returns.
 */
#include "nCripto.h"
#include "nDMPersonalizacao.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nPrograma.h"
#include "nSenha.h"
#include "nUtilDB.h"
#include "nWebServicesCentral.h"

namespace nZovDPAlterarSenhaUsuario_U {

constexpr const char *SenhaNaoEncontrada = "A senha informada não confere.";

/// Names a user, whose password everybody but the administrator has to know.
class TnZovDPComSenha : public TnDMPowerParam {
public:
    explicit TnZovDPComSenha(const char *senha) : senha(senha) { MsgTreeExibir = true; }

    // On the call with a null field, the password parameter is enabled and required together, for
    // whoever is not the administrator. This has to agree with SenhaConfere, which doesn't read
    // the parameter for an administrator.
    void ConfigurarCampo(TField *campo) override
    {
        TnDMPowerParam::ConfigurarCampo(campo);
        if (!campo)
            EdRequiredField(senha, EdEnabledField(senha, !DireitoUsuario().Administrador()));
    }

protected:
    // The name is trimmed and put in upper case before the search, so " suporte " finds SUPORTE.
    // An unknown name throws, so callers can read the row without testing for an empty result.
    std::unique_ptr<TnClientDataSet> ExigirUsuario() const
    {
        auto usuario = ExecutarSQL("select CODIGOUSUARIO, SENHAUSUARIO, EMAILUSUARIO from USUARIO where NOMEUSUARIO = :LOGIN",
                                   {Param("pUsuario").AsString().trimmed().toUpper()});
        if (usuario->IsEmpty())
            throw EnParam("pUsuario", "Usuário não cadastrado.");
        return usuario;
    }

    bool SenhaConfere(const TnClientDataSet &usuario) const
    {
        // The administrator passes before the typed password is read. The :: selects the free
        // function, since the plain name would mean this method.
        return DireitoUsuario().Administrador() || ::SenhaConfere(Param(senha).AsString(), usuario["SENHAUSUARIO"].AsString());
    }

private:
    const char *senha;
};

class TnZovDPAlterarSenhaUsuario : public TnZovDPComSenha {
public:
    TnZovDPAlterarSenhaUsuario() : TnZovDPComSenha("pSenhaAtual") {}

    void Executar() override
    {
        const QString nova = Param("pSenhaNova").AsString();
        if (nova != Param("pConfirmSenhaNova").AsString())
            throw EnParam("pConfirmSenhaNova", "A senha e a sua confirmação não conferem.");
        const auto usuario = ExigirUsuario();
        // User 7 changes their own password without the right to grant. To change that of user 9
        // they need it, and unless they are the administrator they must also give the current
        // password of user 9.
        if ((*usuario)["CODIGOUSUARIO"].AsInteger() != nDMConexao.CodigoUsuario && !PodeConcederDireitos())
            throw EnParam("pUsuario", "Só quem concede direitos altera a senha de outra pessoa.");
        if (!SenhaConfere(*usuario))
            throw EnParam("pSenhaAtual", SenhaNaoEncontrada);
        // The try holds just the write, so that the EnParam errors above still point to their
        // parameters.
        try {
            UpDateValorCampo("USUARIO", "SENHAUSUARIO", GuardarSenha(nova), "CODIGOUSUARIO = :USUARIO",
                             {(*usuario)["CODIGOUSUARIO"].AsVariant()});
        } catch (const Exception &erro) {
            throw Exception("A alteração da senha foi cancelada: " + erro.Message());
        }
        if (EhCloud())
            MsgTree(ntMsgInformacao, "Senha atualizada.");
        else
            nShowMessage("Senha atualizada.");
    }
};

class TnZovDPAutenticarUsuarioCentral : public TnZovDPComSenha {
public:
    TnZovDPAutenticarUsuarioCentral() : TnZovDPComSenha("pSenha") {}

    void Executar() override
    {
        const auto usuario = ExigirUsuario();
        if (!SenhaConfere(*usuario)) {
            MsgTree(ntMsgErro, SenhaNaoEncontrada);
            return;
        }
        const QString email = DeCripto((*usuario)["EMAILUSUARIO"].AsString());
        if (email.isEmpty())
            MsgTree(ntMsgAviso, "Email não cadastrado!");
        const TnWebServicesCentral central = GetWebServicesCentral();
        MsgTree(ntMsgInformacao, central.AutenticarUsuario(central.GerarToken(nDMPersonalizacao.GetPersoCodigo(), 1000), email).Mensagem);
    }
};

N_CLASSE(TnZovDPAlterarSenhaUsuario);
N_CLASSE(TnZovDPAutenticarUsuarioCentral);

}
