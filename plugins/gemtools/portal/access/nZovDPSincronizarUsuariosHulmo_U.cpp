/*
 * Loads users into a grid, one row for each e-mail, and sends the rows to one of two destinations.
 * Executar fills the grid through Ler and Mostrar; Sincronizar is the common frame around ComVyk
 * and ComCentral, which both walk that same grid. The grid's current row is the shared state:
 * Texto, Codigo, Reler and AbrirUsuario work on whichever row it stands on. ComVyk stores its
 * outcome in USUARIO and reads the row back, while ComCentral just reports in the messages.
 */
#include "nCripto.h"
#include "nDMClientDataSet.h"
#include "nDMPersonalizacao.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nDireitosDoUsuario.h"
#include "nSemControles.h"
#include "nSincronizaDadosVyk.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilPelvo.h"
#include "nWebServicesCentral.h"

using namespace nSincronizaDadosVyk;

namespace nZovDPSincronizarUsuariosHulmo_U {

/// Lists the active users who have an e-mail address, and sends them to the client central or to the portal.
class TnZovDPSincronizarUsuariosHulmo : public TnDMPowerParamGrid {
public:
    void DataModuleCreate() override
    {
        MsgTreeExibir = true;
        nDBGrid.OnDblClick = [this] { AbrirUsuario(); };
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        const QString central = "Sincronizar Usuários Central Cliente Mirvane";
        form.CriarToolButton("SINCRONIZAR", "Sincronizar os usuários com o Vyk", "F8", [this] { Sincronizar([this] { ComVyk(); }); }).Name =
            "actSicronizarUsuariosVyk";
        form.CriarToolButton(central, central, "F6", [this] { Sincronizar([this] { ComCentral(); }); });
        form.CriarToolButton("Usuário", "Abrir o cadastro do usuário", "F2", [this] { AbrirUsuario(); }, "alterar");
    }

    void Executar() override
    {
        // A user whose status is still null is filtered as status 0.
        QString condicao =
            "DATABAIXAUSUARIO is null" + FiltroInclusion("coalesce(STATUSSINCVYK, 0)", Param("pStatusSincronizacao").AsString());
        // A null group adds no condition. The subquery, unlike a join, keeps a user who is in
        // several groups down to one row.
        if (const TField &grupo = Campo("pCODIGOGRUPOUSUARIO"); !grupo.IsNull())
            condicao += QString(" and CODIGOUSUARIO in (select CODIGOUSUARIO from USUARIOGRUPOUSU where CODIGOGRUPOUSUARIO = %1)")
                            .arg(grupo.AsInteger());
        const TnSemControles semControles(nClientDataSet);
        nClientDataSet.EmptyDataSet();
        for (const auto usuarios = Ler(condicao); !usuarios->Eof(); usuarios->Next()) {
            const QString email = Email(*usuarios);
            // The column holds encrypted text, so this test can't be part of the SQL. A value that
            // decrypts to blanks counts as no e-mail.
            if (email.isEmpty())
                continue;
            // The e-mail identifies a row here, whatever its case. Ler sorts by NOMEUSUARIO, so
            // the first user by name keeps the address, and a later one with the same address is
            // named in a message and left out of the grid.
            if (nClientDataSet.Locate("emailusuario", email, loCaseInsensitive))
                Msg(ntMsgInformacao,
                    QString("Email %1 está vinculado com mais de um usuário, verifique o usuário %2")
                        .arg(email, (*usuarios)["NOMEUSUARIO"].AsString()));
            else
                Mostrar(*usuarios, TnEdicao::Nova);
        }
        nClientDataSet.First();
    }

private:
    // The condition comes straight after "where", so it must not be empty. The load and the reread
    // share this column list, because Mostrar reads these columns in both cases.
    static std::unique_ptr<TnClientDataSet> Ler(const QString &condicao)
    {
        return ExecutarSQL(
            "select CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, EMAILUSUARIO, PELVOAUTH, PERFILTOLVENA, STATUSSINCVYK from USUARIO where "
            + condicao + " order by NOMEUSUARIO");
    }
    static QString Email(const TnClientDataSet &usuario) { return DeCripto(usuario["EMAILUSUARIO"].AsString()).trimmed(); }
    QString Texto(const char *coluna) const { return nClientDataSet[coluna].AsString(); }
    int64_t Codigo() const { return nClientDataSet["codigousuario"].AsInteger(); }

    // Copies a database row into the grid: as a new row when Executar loads, over the current row
    // when Reler refreshes it.
    void Mostrar(const TnClientDataSet &usuario, TnEdicao::TnLinha qual)
    {
        TnClientDataSet &linha = nClientDataSet;
        TnEdicao edicao(linha, qual);
        linha["StatusVyk"] = NomeDoStatus(usuario["STATUSSINCVYK"].AsInteger());
        linha["codigousuario"] = usuario["CODIGOUSUARIO"];
        linha["NOMEUSUARIOCOMPL"] = usuario["NOMEUSUARIOCOMPL"];
        linha["emailusuario"] = Email(usuario);
        linha["login"] = usuario["NOMEUSUARIO"];
        // The key itself never reaches the grid. A stored key shows as 20 '#' and a missing one as
        // empty text, and ComVyk relies on that difference to know whether the user already has
        // one.
        linha["pelvoauth"] = QString(usuario["PELVOAUTH"].AsString().isEmpty() ? 0 : 20, u'#');
        linha["perfil"] = usuario["PERFILTOLVENA"];
        edicao.Post();
    }

    // Filters by the user's code alone, so a row stays in the grid even when its new status no
    // longer fits the parameters. It goes when the user no longer exists.
    void Reler()
    {
        if (const auto usuario = Ler(QString("CODIGOUSUARIO = %1").arg(Codigo())); !usuario->IsEmpty())
            Mostrar(*usuario, TnEdicao::Atual);
        else
            nClientDataSet.Delete();
    }

    void AbrirUsuario()
    {
        if (nClientDataSet.IsEmpty())
            return;
        const auto cadastro = ExigirDMNovo<TnDMClientDataSet>("TnZovDMUsuario");
        cadastro->Filtrar = QString("t_t.CODIGOUSUARIO = %1").arg(Codigo());
        cadastro->CriarForm().Tamanho = {1100, 700};
        ShowModal(*cadastro);
        // The dialog is modal, so by now any change to the user has been made and the row can be
        // refreshed.
        Reler();
    }

    // Runs either sender over the grid. Both turn the failure of one user into a message, so
    // success is judged afterwards by whether the messages hold an error. An exception that leaves
    // the sender skips the success message as well.
    void Sincronizar(const std::function<void()> &envio)
    {
        // Pressing the key again during a run does nothing.
        if (Executando())
            return;
        if (nClientDataSet.IsEmpty())
            throw Exception("Não há usuários na lista: execute o processo antes de sincronizar.");
        Ocupar([&] {
            const TnSemControles semControles(nClientDataSet);
            Progresso().ConfigurarProgressoTotal(nClientDataSet, "Sincronizando usuários...");
            envio();
            if (!Mensagens.TemErro())
                Msg(ntMsgInformacao, "Processo concluído com sucesso");
        });
    }

    void ComVyk()
    {
        nClientDataSet.ForEach([this] {
            // The try stands inside the loop so that one refused user doesn't stop those after
            // him.
            try {
                const QString chave =
                    nUtilPelvo::EnviarSoUsuario(Texto("NOMEUSUARIOCOMPL"), Texto("emailusuario"), StrToIntArray(Texto("perfil"), ";"),
                                                Param("pSincronizarTolvena").AsBoolean());
                // An empty answer is an error just for a user without a key. With pelvoauth
                // "####################" and an empty answer, the status becomes 1 and the old key
                // stays; with both empty, the exception comes before any update.
                if (chave.trimmed().isEmpty() && Texto("pelvoauth").isEmpty())
                    throw Exception("O portal não devolveu a chave de acesso. Sem ela, o usuário não envia nada.");
                ExecutarSQLDireto("update USUARIO set STATUSSINCVYK = 1 where CODIGOUSUARIO = :USUARIO", {Codigo()});
                if (!chave.trimmed().isEmpty()) // a working key isn't given up for nothing
                    UpDateValorCampo("USUARIO", "PELVOAUTH", Cripto(chave), "CODIGOUSUARIO = :USUARIO", {Codigo()});
                // Shows the stored status and the mask of a key that was just saved.
                Reler();
            } catch (const Exception &erro) {
                Msg(ntMsgErro, Texto("NOMEUSUARIOCOMPL") + " - " + erro.Message());
            }
            // Outside the try, so that failed users move the progress too.
            Progresso().IncProgressoTotal();
        });
    }

    void ComCentral()
    {
        const TnWebServicesCentral central = GetWebServicesCentral();
        // The permission list and the token are fetched once and serve every row. An exception
        // here ends the run before the first user is sent.
        const QStringList permissoes = central.ListarPermissoes();
        const QString token = central.GerarToken(nDMPersonalizacao.GetPersoCodigo(), 1000);
        nClientDataSet.ForEach([&] {
            const QString nome = Texto("NOMEUSUARIOCOMPL"), email = Texto("emailusuario");
            const auto contar = [&](const TnWebServicesCentral::TnRetorno &retorno) {
                Msg(retorno.Sucesso ? ntMsgInformacao : ntMsgErro, nome + " - " + retorno.Mensagem);
            };
            // Only the code for an unknown user leads to a creation. After another kind of failed
            // search the permissions are still sent, and their answer is what gets reported. A new
            // user gives two messages, one for the creation and one for the permissions.
            if (const auto busca = central.BuscarUsuario(token, email); !busca.Sucesso && busca.Codigo == central.UsuarioDesconhecido)
                contar(central.CriarUsuario(token, nome, email));
            const QStringList concedidas = Concedidas(permissoes);
            if (concedidas.size() > central.MaximoPermissoes)
                Msg(ntMsgAviso,
                    QString("%1 - A central aceita %2 permissões: as demais não foram enviadas.").arg(nome).arg(central.MaximoPermissoes));
            contar(central.GravarPermissoes(token, email, concedidas));
            Progresso().IncProgressoTotal();
        });
    }

    /// Outside the office only what a group grants in so many words counts. The administrator has everything.
    QStringList Concedidas(QStringList permissoes) const
    {
        auto direitos = DireitosDoUsuario(Codigo(), npmcHulmo);
        // The list is this method's own copy, so removing from it leaves the caller's list whole
        // for the next user. A permission stays when the right to its action's object has the
        // ndIncluir bit; user 0 keeps them all.
        permissoes.removeIf(
            [&](const QString &permissao) { return Codigo() != 0 && !(direitos[ActionDaCentral(permissao).CodigoObjeto()] & ndIncluir); });
        return permissoes;
    }
};

N_CLASSE(TnZovDPSincronizarUsuariosHulmo);

}
