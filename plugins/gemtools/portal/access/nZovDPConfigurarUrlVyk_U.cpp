/*
 * Edits the portal address, which is one for the whole system, together with the portal key of the
 * current user, and lets a user change that key after giving the password. TnZovDPConfigurarUrlVyk
 * works alone, with its own save button, or as the first page of TnZovDPWizardConexoes, which
 * saves through the callback given in SetControl. Either way Salvar writes the address first and
 * the key afterwards.
 */
#include "nCripto.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamWizard.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nSenha.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nZovDPConfigurarUrlVyk_U {

/// The portal's address, and the key of the user who works here.
class TnZovDPConfigurarUrlVyk : public TnDMPowerParam, public IWizardItem {
public:
    void DataModuleCreate() override { Ler(); }

    void SetControl(IWizardControl &controle) override
    {
        // Has to be set before DepoisConfigurar runs, which reads it to decide whether the save
        // button shows.
        noWizard = true;
        controle.RegistrarSalvar([this] { Salvar(); });
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnAcaoForm &executar = *form.FindAction("ActionExecutar");
        // Saving replaces executing in this window, so the usual action is switched off as well as
        // hidden.
        executar.SetEnabled(false);
        executar.SetVisible(false);
        TnAcaoForm &salvar = form.CriarToolButton("Salvar", "Salvar o endereço e a chave", "Ctrl+S", [this] { Salvar(); }, "gravar");
        salvar.Name = "actSalvarURL";
        salvar.SetVisible(!noWizard);
    }

private:
    void Ler()
    {
        Param("pUrlVyk") = PegarValorCampo("OPCAOSISTEMA", "PELVOURL");
        Param("pPelvoAuth") = nDMConexao.ChaveAcessoPortal;
    }

    void Salvar()
    {
        ValidarDado();
        // Trimmed before the comparison, so that stray blanks don't count as a change of address
        // and ask for a right the user may not have.
        const QString endereco = Param("pUrlVyk").AsString().trimmed();
        // Everybody's keys go there.
        if (const TnClasse *opcoes = ProcurarClasse("TnZovDMOpcaoSistema");
            opcoes && endereco != PegarValorCampo("OPCAOSISTEMA", "PELVOURL").AsString() && !UsuarioPode(*opcoes, ndAlterar))
            throw EnParam("pUrlVyk", "Só quem pode alterar as opções do sistema muda o endereço do portal.");
        try {
            ExecutarSQLDireto("update OPCAOSISTEMA set PELVOURL = :URL", {endereco});
        } catch (const Exception &erro) {
            throw Exception("Não foi possível gravar: " + erro.Message());
        }
        // Comes after the update, so that the system options are refreshed with the new address.
        AtualizarDM("TnZovDMOpcaoSistema");
        // Reached only once the address was accepted and written; a refusal or an error above
        // leaves the key unchanged too.
        SalvarChave(Param("pPelvoAuth").AsString().trimmed());
        if (!noWizard)
            nShowMessage("Cadastro de URL atualizado com sucesso!");
    }

    static void SalvarChave(const QString &chave)
    {
        // An unchanged key needs no edit of the user's record.
        if (chave == nDMConexao.ChaveAcessoPortal)
            return;
        const auto usuarios = ExigirDMNovo<TnDMClientDataSet>("TnZovDMUsuario");
        usuarios->PerfCadNaoTrazNadaManual = nmfDemanda;
        usuarios->EdRequiredField("EMAILUSUARIO", false); // the administrator of a new database has none
        if (usuarios->BuscarRegistro({nDMConexao.CodigoUsuario})) {
            TnEdicao edicao(usuarios->nClientDataSet);
            usuarios->Campo("PELVOAUTH") = chave;
            edicao.Post();
        }
        // The connection holds the key for this session, and Ler and the comparison above read it
        // from there.
        nDMConexao.ChaveAcessoPortal = chave;
    }

    // True when the wizard hosts this page: the save button is hidden and the success message is
    // left out.
    bool noWizard = false;
};

class TnZovDPWizardConexoes : public TnDMPowerParamWizard {
public:
    QString GetTituloWizard() const override { return {}; }

protected:
    void CriarListaDM() override
    {
        AddDP("TnZovDPConfigurarUrlVyk", "Configurações Vyk");
        AddDP("TnZovDPSincronizarUsuariosHulmo", "Sincronizar Usuários");
        AddDP("TnZovDPSincronizarEmpresas", "Sincronizar Empresas e Funcionários");
    }
};

/// The new key holds from the next login on.
class TnZovDPAlterarChaveAcessoUsuarioPelvo : public TnDMPowerParam {
public:
    void Executar() override
    {
        const VariantList usuario{nDMConexao.CodigoUsuario};
        // The current password is compared with the stored one before anything is written.
        if (!SenhaConfere(Param("pSenha").AsString(),
                          PegarValorCampo("USUARIO", "SENHAUSUARIO", "CODIGOUSUARIO = :USUARIO", usuario).AsString()))
            throw EnParam("pSenha", "Senha inválida");
        // Changes the stored key alone. nDMConexao.ChaveAcessoPortal isn't touched, so the running
        // session goes on with the old one.
        UpDateValorCampo("USUARIO", "PELVOAUTH", Cripto(Param("pChave").AsString()), "CODIGOUSUARIO = :USUARIO", usuario);
        nShowMessage("Chave de acesso alterada.");
    }
};

N_CLASSE(TnZovDPConfigurarUrlVyk);
N_CLASSE(TnZovDPWizardConexoes);
N_CLASSE(TnZovDPAlterarChaveAcessoUsuarioPelvo);

}
