/*
 * Passes the users that have an e-mail address on to MoviDesk, one after the other. Each is looked
 * up there and then created or updated, as far as the parameter pUsuariosMovidesk asks for it. The
 * outcome goes to the message tree in a group for its kind, and an error text returned for one
 * user does not keep the next from being sent.
 */
#include "nCripto.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nIntegracaoMovidesk.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nZovDPIntegrarUsuariosMovidesk_U {

class TnZovDPIntegrarUsuariosMovidesk : public TnDMPowerParam {
public:
    TnZovDPIntegrarUsuariosMovidesk() { MsgTreeExibir = true; }

    void Executar() override
    {
        // The answer is the position in the list of buttons, so anything but 0, "Sim", ends here.
        if (nMessageDlg("Este processo efetuará a integração de usuários Mirvane (com e-mail informado no cadastro) com o MoviDesk, e pode "
                        "ser demorado. Deseja prosseguir?",
                        mtConfirmation, {"Sim", "Não"})
            != 0)
            return;
        // Otherwise a second run of the same object would start with the flags of the first.
        criados = atualizados = false;
        const auto usuarios = ExecutarSQL("select NOMEUSUARIO, NOMEUSUARIOCOMPL, EMAILUSUARIO, DATABAIXAUSUARIO from USUARIO "
                                          "where trim(EMAILUSUARIO) <> '' order by NOMEUSUARIO");
        Progresso().ConfigurarProgressoTotal(*usuarios, "Processando Dados de Usuários...");
        for (; !usuarios->Eof(); usuarios->Next()) {
            Progresso().IncProgressoTotal();
            Integrar(*usuarios);
        }
        if (!atualizados)
            Msg(ntMsgInformacao, "Nenhum Usuário Atualizado no MoviDesk.");
        if (!criados)
            Msg(ntMsgInformacao, "Nenhum Novo Usuário Incluído no MoviDesk.");
    }

private:
    // These numbers are looked up in pUsuariosMovidesk, so they have to agree with the codes of
    // its options.
    enum { Atualizar = 1, Incluir = 2 };

    void Integrar(const TnClientDataSet &linha)
    {
        const TnIntegracaoMovidesk movidesk = IntegracaoMovidesk();
        const TnInclusao pedidos(Param("pUsuariosMovidesk").AsString());
        TRecordUsuarioMovidesk usuario{
            {}, linha["NOMEUSUARIOCOMPL"].AsString(), DeCripto(linha["EMAILUSUARIO"].AsString()), linha["DATABAIXAUSUARIO"].IsNull()};
        // An inactive user whose address is in use is passed over before the search, so nothing is
        // changed or reported for him.
        if (!usuario.Ativo && movidesk.EmailEmUso(usuario.Email))
            return;
        const QString descricao = QString("%1 (Login: %2 | E-mail: %3)").arg(usuario.Nome, linha["NOMEUSUARIO"].AsString(), usuario.Email);
        const auto contar = [&](const char *grupo, const char *verbo, const QString &erro) {
            MsgTree(erro.isEmpty() ? ntMsgConfirmacao : ntMsgErro,
                    erro.isEmpty() ? descricao : QString("Erro ao %1 o usuário %2: %3").arg(verbo, descricao, erro),
                    &Mensagens.Grupo(grupo, ntMsgInformacao, grupo));
        };
        usuario.Id = movidesk.BuscarUsuario(usuario);
        // An empty Id means that the search found nobody. An inactive user is then not created,
        // but one that was found is updated, which carries his inactive state over. The flags
        // record the attempt, so a failed call sets them too.
        if (usuario.Id.isEmpty() && usuario.Ativo && pedidos.Tem(Incluir)) {
            criados = true;
            contar("Usuários Criados:", "criar", movidesk.CriarUsuario(usuario));
        } else if (!usuario.Id.isEmpty() && pedidos.Tem(Atualizar)) {
            atualizados = true;
            contar("Usuários Atualizados:", "atualizar", movidesk.AtualizarUsuario(usuario));
        }
    }

    bool criados = false, atualizados = false;
};

N_CLASSE(TnZovDPIntegrarUsuariosMovidesk);

}
