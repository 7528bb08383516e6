/*
 * Hands visits and service orders over to another user or reseller, and mails reminders of pending
 * visits. The Enviar functions for items check that the record exists, ask for the recipient in a
 * dialog, and write to the database only after it is confirmed. EnviarEmailPendenciaComercial
 * instead groups the rows it is given, composes one message per group and passes it to
 * FEnviarEmail. REVENDAUSUARIOATIVO must be set beforehand, since it decides what the dialogs ask
 * and which mail account is used.
 */
#include "nCatSQL.h"
#include "nCripto.h"
#include "nDialogos.h"
#include "nEmail.h"
#include "nFrmDlgScrollBox.h"
#include "nTransacao.h"
#include "nUtil.h"

namespace nCatSfuncoes_U {
using namespace sql;

namespace {

// The three values come first and in this order, as Destinatario returns them; the values for the
// condition after where must follow.
const QString Destinar = " set RESPONSAVEL = :RESPONSAVEL, CODIGOREVENDARESPONSAVEL = :REVENDA, CODIGOUSUARIODESTINO = :USUARIO where ";

void Sucesso() { nMessageDlg("Operação realizada com sucesso!"); }

/// Kind, reseller and user. A customer's user leaves it with the reseller that sends it.
VariantList Destinatario(int64_t usuario)
{
    const Variant revenda = RevendaDoUsuario(usuario);
    if (revenda.IsNull())
        return {respCliente, REVENDAUSUARIOATIVO, usuario};
    // With a reseller known, the kind depends only on whether it is the central unit.
    return {revenda == RevendaCentral ? respCentral : respRevenda, revenda, usuario};
}

void PedirCodigo(TnFrmDlgScrollBox &dialogo, const QString &nome, const QString &caption, const QString &dicionario)
{
    dialogo.AddParam(nome, {{"Dicionario", dicionario}, {"DisplayLabel", caption}, {"TipoControle", "ntcLinkEdit"}, {"Required", true}});
}

/// Resellers are few, and have no consultation here.
void PedirRevenda(TnFrmDlgScrollBox &dialogo)
{
    // In the list, "=" parts the text shown from the value, so one inside a name is turned into a
    // space. Code 7 named "A=B" becomes "7 - A B=7", and a reseller without a name shows just its
    // code.
    const auto revendas = ExecutarSQL("select CODIGOREVENDA || coalesce(' - ' || replace(NOMEREVENDA, '=', ' '), '') || '=' || "
                                      "CODIGOREVENDA ITEM from PERREVENDA order by CODIGOREVENDA");
    dialogo.AddParam("pCodigoRevenda",
                     {{"Dicionario", "CODIGOREVENDA"},
                      {"DisplayLabel", "Revenda Responsavel"},
                      {"TipoControle", "ntcComboBox"},
                      {"NomesValores", GetFieldRecordValues(*revendas, "ITEM")},
                      {"Required", true}});
}

std::optional<int64_t> PedirUsuario(const QString &caption)
{
    TnFrmDlgScrollBox dialogo(caption);
    PedirCodigo(dialogo, "pCodigoUsuario", "Usuário Destino", "CODIGOUSUARIOREVENDA");
    // A cancelled dialog gives nullopt, which callers treat the same as a missing record: they
    // stop without writing.
    return dialogo.ShowModal() ? std::optional(dialogo.Param("pCodigoUsuario").AsInteger()) : std::nullopt;
}

struct TnNovoItem {
    QString Resumo, Descricao;
    int64_t Responsavel, Revenda, Usuario;
};

/// Only the central unit chooses the responsible reseller.
std::optional<TnNovoItem> PedirItem(bool comResponsavel)
{
    const bool central = REVENDAUSUARIOATIVO == RevendaCentral;
    TnFrmDlgScrollBox dialogo("Enviar Item");
    dialogo.AddParam("pResumo", {{"DisplayLabel", "Resumo"}, {"Size", 100}, {"Required", true}});
    // The number after each "=" is what ends up in RESPONSAVEL, and has to agree with
    // RESPONSAVEL_LISTA.
    if (comResponsavel)
        dialogo.AddParam("pResponsavel",
                         {{"DisplayLabel", "Responsável"},
                          {"TipoControle", "ntcComboBox"},
                          {"NomesValores", VariantList{"Cliente=0", "Pirel=1", "Revenda=2"}},
                          {"Required", true}});
    if (central)
        PedirRevenda(dialogo);
    PedirCodigo(dialogo, "pUsuarioDestino", "Usuário Destino", "CODIGOUSUARIO");
    dialogo.AddParam("pDesc", {{"Tipo", "TnMemoField"}, {"DisplayLabel", "Descrição"}, {"TipoControle", "ntcDBRichEditEditor"}});
    if (!dialogo.ShowModal())
        return {};
    // A parameter is read only if it was added above. Without the question Responsavel is 0 and
    // means nothing, and outside the central unit the reseller is the user's own.
    return TnNovoItem{dialogo.Param("pResumo").AsString(), Trim(dialogo.Param("pDesc").AsString()),
                      comResponsavel ? dialogo.Param("pResponsavel").AsInteger() : 0,
                      central ? dialogo.Param("pCodigoRevenda").AsInteger() : REVENDAUSUARIOATIVO,
                      dialogo.Param("pUsuarioDestino").AsInteger()};
}

// One message to be sent. Rows with the same reseller, visit and user share it, and their item
// numbers collect in Retornos.
struct TnLembrete {
    VariantList Grupo; ///< reseller, visit, user
    QString Nome, Email, Retornos;
};

std::vector<TnLembrete> Agrupar(TnClientDataSet &linhas)
{
    std::vector<TnLembrete> lembretes;
    // Grouping compares a row only with the group before it, so rows of one group must be next to
    // each other. Without this order a user could get several mails about the same visit.
    linhas.SetIndexFieldNames("Revenda;NumeroVisita;Usuario;NumeroItem");
    linhas.ForEach([&] {
        const VariantList grupo{linhas["Revenda"].AsInteger(), linhas["NumeroVisita"].AsInteger(), linhas["Usuario"].AsInteger()};
        if (lembretes.empty() || lembretes.back().Grupo != grupo)
            lembretes.push_back({grupo, linhas["UsuarioNome"].AsString(), Trim(DeCripto(linhas["Email"].AsString())), {}});
        // Item 0 is the visit itself and adds no return; items 3 and 5 give "3;5".
        if (linhas["NumeroItem"].AsInteger())
            Add(lembretes.back().Retornos, linhas["NumeroItem"].AsString(), ";");
    });
    return lembretes;
}

}

void EnviarVisitaItemUsuario(int64_t visita, int64_t item)
{
    const auto usuario = CheckVisitaItemExiste(visita, item) ? PedirUsuario("Enviar Item ao Usuário") : std::nullopt;
    if (!usuario)
        return;
    VariantList valores = Destinatario(*usuario);
    // The key goes after the three values of Destinar, in the order that DoItemVisita expects.
    valores.insert(valores.end(), {visita, item});
    // Opened after the dialog has closed, so no transaction waits for the user to choose.
    TnTransacao transacao;
    // The visit takes the same user as its item, but only once the update of the item has
    // succeeded.
    const bool feito = ExecutarSQLDireto("update VISITAITEM" + Destinar + DoItemVisita, valores)
        && UpDateValorCampo("VISITA", "CODIGOUSUARIODESTINO", *usuario, DaVisita, {visita});
    transacao.Commit();
    if (feito)
        Sucesso();
}

void EnviarOSSubItemUsuario(int64_t ordem, int64_t item, int64_t subitem)
{
    const auto usuario = CheckOrdemServicoItemExiste(ordem, item) ? PedirUsuario("Enviar Subitem ao Usuário") : std::nullopt;
    if (!usuario)
        return;
    VariantList valores = Destinatario(*usuario);
    valores.insert(valores.end(), {ordem, item, subitem});
    // A single statement, so it needs no transaction of its own. Only the order and item were
    // checked; an unknown sub-item just matches no row.
    ExecutarSQLDireto("update ORDEMSERVICOSUBITEM" + Destinar + DoItem + " and NUMEROOSSUBITEM = :SUBITEM", valores);
}

void EnviarVisitaRevenda(int64_t visita)
{
    const auto novo = CheckVisitaItemExiste(visita, 0) ? PedirItem(true) : std::nullopt;
    if (!novo)
        return;
    // The next item number within the visit is passed to the callback, which must insert the row
    // with it. The column names and the values below are matched by position alone.
    IncluirComProximoCodigo("VISITAITEM", "NUMEROVISITAITEM", DaVisita, {visita}, [&](int64_t item) {
        InsertRegistro("VISITAITEM",
                       "CODIGOREVENDAORIGEM, NUMEROVISITA, NUMEROVISITAITEM, RESUMOVISITAITEM, CODIGOUSUARIOCAD, RESPONSAVEL, "
                       "CODIGOREVENDARESPONSAVEL, CODIGOUSUARIODESTINO, TIPOITEM, DESCRVISITAITEM, DATACADASTRO",
                       {REVENDAUSUARIOATIVO, visita, item, Cripto(novo->Resumo), nDMConexao.CodigoUsuario, novo->Responsavel,
                        novo->Responsavel == respCentral ? RevendaCentral : novo->Revenda, novo->Usuario, 0, Cripto(novo->Descricao),
                        PegarDataServidor(false)});
    });
    Sucesso();
}

void EnviarOrdemServicoRevenda(int64_t ordem, int64_t item)
{
    const auto novo = CheckOrdemServicoItemExiste(ordem, item) ? PedirItem(false) : std::nullopt;
    if (!novo)
        return;
    // The direction depends on who sends: the central unit sends to the reseller chosen in the
    // dialog, and a reseller sends to the central unit, whatever novo holds in Revenda.
    const bool daCentral = REVENDAUSUARIOATIVO == RevendaCentral;
    const TnResponsavelOS responsavel = daCentral ? respRevenda : respCentral;
    const int64_t revenda = daCentral ? novo->Revenda : RevendaCentral;
    // The new sub-item and the item's new responsible party belong together, so both are written
    // before the one commit.
    TnTransacao transacao;
    IncluirComProximoCodigo("ORDEMSERVICOSUBITEM", "NUMEROOSSUBITEM", DoItem, {ordem, item}, [&](int64_t subitem) {
        // Summary and description are stored as plain text here, while EnviarVisitaRevenda passes
        // them through Cripto.
        InsertRegistro("ORDEMSERVICOSUBITEM",
                       "CODIGOREVENDAORIGEM, NUMEROOS, NUMEROOSITEM, NUMEROOSSUBITEM, RESUMOSUBITEM, RESPONSAVEL, "
                       "CODIGOREVENDARESPONSAVEL, CODIGOUSUARIOCAD, CODIGOUSUARIODESTINO, TIPO, DESCROSSUBITEM",
                       {REVENDAUSUARIOATIVO, ordem, item, subitem, Trim(novo->Resumo), responsavel, revenda, nDMConexao.CodigoUsuario,
                        novo->Usuario, 0, novo->Descricao});
    });
    const bool feito = ExecutarSQLDireto("update ORDEMSERVICOITEM" + Destinar + DoItem, {responsavel, revenda, novo->Usuario, ordem, item});
    transacao.Commit();
    if (feito)
        Sucesso();
}

// All five outputs are strings, so a swapped argument compiles unnoticed: the password comes
// before the user, and the name before the address. They are overwritten even when the result is
// false, which means that the reseller has no account.
bool PegarCFGEnvioEmailRevenda(int64_t revenda, QString &servidor, QString &senha, QString &usuario, QString &nome, QString &email)
{
    const Variant conta =
        PegarValorCampo("PERCFGENVIOEMAIL C join PERREVENDA R on R.CODIGOENVIOEMAIL = C.CODIGOENVIOEMAIL",
                        "HOSTSERVER, SENHAORIGEM, USUARIOORIGEM, EMAILORIGEM, NOMEORIGEM", "CODIGOREVENDA = :REVENDA", {revenda});
    servidor = conta[0].AsString();
    senha = DeCripto(conta[1].AsString());
    usuario = conta[2].AsString();
    // The address is selected before the name, the reverse of the parameters.
    email = conta[3].AsString();
    nome = conta[4].AsString();
    return !conta.IsNull();
}

void EnviarEmailPendenciaComercial(TnClientDataSet &pendencias)
{
    if (pendencias.IsEmpty()) {
        nMessageDlg("Não existem pendências para enviar e-mail", mtInformation, {"OK"});
        return;
    }
    TnEmail email{.Assunto = "Notificação de visita e/ou retornos pendentes"};
    QString nome, endereco, erros;
    // Checked before the loop, so a missing account stops everything before the first message goes
    // out.
    if (!PegarCFGEnvioEmailRevenda(REVENDAUSUARIOATIVO, email.Servidor, email.Senha, email.Usuario, nome, endereco))
        throw Exception(Format("Nenhum e-mail foi enviado: a revenda %d não possui conta de envio de e-mail.", {REVENDAUSUARIOATIVO}));
    email.De = nome + " <" + endereco + ">";
    // Answers go to the user who sends the reminders, not to the reseller's account.
    email.ResponderPara =
        Trim(DeCripto(PegarValorCampo("USUARIO", "EMAILUSUARIO", "CODIGOUSUARIO = :USUARIO", {nDMConexao.CodigoUsuario}).AsString()));

    // Created once and run again for each visit: pNumeroVisita goes in, Executar runs it, and
    // pTextoMsg holds the text to send.
    const auto leitura = ExigirDMNovo<TnDMPowerParam>("TnCatDPLeituraVisita");
    const std::vector<TnLembrete> lembretes = Agrupar(pendencias);
    auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(0, int(lembretes.size()));
    for (const TnLembrete &lembrete : lembretes) {
        const Variant &visita = lembrete.Grupo[1];
        progresso->IncProgressoTotal(Format("Enviando Pendência, Visita: %d Para: %s <%s>", {visita, lembrete.Nome, lembrete.Email}));
        const QString titulo = "Visita: " + visita.AsString() + TemDados(" Retorno(s): ", lembrete.Retornos);
        // A missing address doesn't stop the others; it is noted and shown at the end.
        if (lembrete.Email.isEmpty()) {
            Add(erros, titulo + ". Usuário " + lembrete.Nome + " não possui endereço de e-mail.", "\r\n");
            continue;
        }
        leitura->Param("pNumeroVisita") = visita;
        leitura->Executar();
        email.Para = lembrete.Email;
        // The sender gets a copy, except when he is the recipient and would receive the message
        // twice.
        email.Copia = email.ResponderPara == email.Para ? QString() : email.ResponderPara;
        email.Texto = email.Assunto + ":  " + titulo + "\r\n\r\n" + leitura->Param("pTextoMsg").AsString();
        FEnviarEmail(email);
    }
    // Closes the progress window before the final message is shown. That message lists only
    // missing addresses, not the outcome of each sending.
    progresso.reset();
    nMessageDlg(erros.isEmpty() ? "Processo concluído" : erros, erros.isEmpty() ? mtInformation : mtWarning, {"OK"});
}

// A variable and not a plain function, so the way of sending can be replaced. It must hold a
// callable, because calling an empty std::function throws.
std::function<void(const TnEmail &)> FEnviarEmail = [](const TnEmail &email) { EnviarEmailDiretoEmSegundoPlano(email); };

}
