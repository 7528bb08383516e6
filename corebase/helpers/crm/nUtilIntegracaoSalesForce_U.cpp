/*
 * Removes duplicated accounts from Sales Force over SOAP and collects the outcome as success,
 * error and warning texts. Constructing a TnSalesForce logs in, and the session id it stores goes
 * into the header of each later call until the destructor logs out. Query and Delete both go
 * through Chamar, which builds the envelope, posts it and hands back the response element.
 * TnIntegradorSalesForce opens that session on first use, then alternates between looking for
 * duplicates and deleting them in batches until a round deletes nothing.
 */
#include "nUtilIntegracaoSalesForce_U.h"
#include "nCripto.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nHTTP.h"
#include "nLogDebug.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <QDir>
#include <QScopeGuard>

namespace nUtilIntegracaoSalesForce_U {

static const QString Envelope = "http://schemas.xmlsoap.org/soap/envelope/", Interface = "urn:enterprise.soap.sforce.com";
/// The service takes no more in one call.
constexpr int MaisPorVez = 200;

static QString Arquivo(const QString &nome)
{
    return QDir(TnSalesForce::Pasta.isEmpty() ? PegarDiretorioArqProg() : TnSalesForce::Pasta).filePath(nome);
}
static std::vector<TXMLNode> Todos(const TXMLNode &raiz, const QString &nome)
{
    // Matching on local-name() finds the element whatever its namespace prefix. The search covers
    // descendants at any depth, but not raiz itself.
    return raiz.SelectNodes(".//*[local-name()='" + nome + "']");
}
static QString Texto(const TXMLNode &raiz, const QString &nome) { return raiz.SelectNode(".//*[local-name()='" + nome + "']").Text(); }

TnSalesForce::TnSalesForce()
{
    // Chamar posts to serverUrl, so it first holds the login address; the login's answer then
    // replaces it with the address for the rest of the session.
    LoginResult.serverUrl = EnderecoServico("SalesForce");
    if (LoginResult.serverUrl.isEmpty())
        throw Exception("O endereço do Sales Force não está configurado.");
    // The text before the first space is the user name; the next part is the password, which goes
    // through DeCripto.
    const QStringList conta = Trim(LerArquivo(Arquivo("login_sales_force.txt"))).split(u' ');
    const TXMLNode resposta = Chamar("login", {{"username", conta[0]}, {"password", DeCripto(conta.value(1))}});
    LoginResult = {Texto(resposta, "serverUrl"), Texto(resposta, "sessionId")};
    if (LoginResult.sessionId.isEmpty())
        throw Exception("O Sales Force não abriu uma sessão.");
}

TnSalesForce::~TnSalesForce()
{
    try {
        Chamar("logout", {});
    } catch (const Exception &erro) {
        LogDebug("Sales Force: " + erro.Message()); // the session expires by itself
    }
}

TXMLNode TnSalesForce::Chamar(const QString &operacao, const std::vector<std::pair<QString, QString>> &argumentos)
{
    const bool emSessao = !LoginResult.sessionId.isEmpty(); // the login, with its password, is neither kept nor logged
    TXMLDocument pedido;
    const TXMLNode envelope = pedido.AddChild("soapenv:Envelope", Envelope);
    if (emSessao)
        envelope.AddChild("soapenv:Header").AddChild("SessionHeader", Interface).AddChild("sessionId").SetText(LoginResult.sessionId);
    const TXMLNode chamada = envelope.AddChild("soapenv:Body").AddChild(operacao, Interface);
    // Arguments keep their order and may repeat a name, which Delete relies on to send one "ids"
    // element per account.
    for (const auto &[nome, valor] : argumentos)
        chamada.AddChild(nome).SetText(valor);
    if (emSessao)
        Logar(operacao + "_request", XMLUltimoRequisicao = pedido.XML());

    TnHTTP http("text/xml; charset=UTF-8");
    http.AddToHeader("SOAPAction", "\"\"");
    // A refusal can arrive as an HTTP error whose body holds a SOAP fault. That one is let through
    // so that its faultstring reaches the exception below; other failures are rethrown.
    try {
        http.PostHttps(LoginResult.serverUrl, pedido.SaveToBytes());
    } catch (const Exception &) {
        if (!http.ReplyText().contains("faultstring"))
            throw;
    }
    if (emSessao)
        Logar(operacao + "_response", XMLUltimoRetorno = QString::fromUtf8(http.ReplyText()));
    TXMLDocument resposta;
    resposta.LoadFromBytes(http.ReplyText());
    const std::vector<TXMLNode> corpo = Todos(resposta.DocumentElement(), operacao + "Response");
    if (corpo.empty())
        throw Exception("O Sales Force recusou o pedido: " + Texto(resposta.DocumentElement(), "faultstring"));
    return corpo.front();
}

void TnSalesForce::Logar(const QString &nome, QString xml) const
{
    // The mere existence of this file turns logging on, and it is checked at each call.
    if (!QFile::exists(Arquivo("logar_salesforce")))
        return;
    const auto em = [&](int segundos) {
        return PegarDirTemp() + nome + "_" + FormatDateTime("ddmmyyhhnnss", Now() + segundos / 86400.0) + ".txt";
    };
    // The name is only precise to the second, so a taken name moves the stamp forward: a second
    // log of the same operation at 10:15:30 is saved as 10:15:31.
    int depois = 0;
    while (QFile::exists(em(depois)))
        ++depois;
    // The session id is masked in its escaped form, as it stands in the XML. Chamar logs only
    // within a session, so the text to replace is not empty.
    GravarArquivo(xml.replace(LoginResult.sessionId.toHtmlEscaped(), "********"), em(depois));
}

std::vector<TXMLNode> TnSalesForce::Query(const QString &consulta)
{
    return Todos(Chamar("query", {{"queryString", consulta}}), "records");
}

std::vector<TXMLNode> TnSalesForce::Delete(const QStringList &ids)
{
    std::vector<std::pair<QString, QString>> argumentos;
    for (const QString &id : ids)
        argumentos.emplace_back("ids", id);
    return Todos(Chamar("delete", argumentos), "result");
}

TnSalesForce &TnIntegradorSalesForce::PegarObjSalesForce()
{
    // If the login throws, sessao stays empty and the next call tries again.
    if (!sessao)
        sessao = std::make_unique<TnSalesForce>();
    return *sessao;
}

QStringList TnIntegradorSalesForce::CarregarIdsAccountsDeletarInscrsDuplicadas()
{
    // Backslashes are escaped before quotes; the other way round, the backslash put before a quote
    // would itself be doubled.
    QStringList repetidas, ids;
    for (const TXMLNode &grupo :
         PegarObjSalesForce().Query("select CNPJ_CPF__c,  count(Id) c from Account b  where CNPJ_CPF__c <> ''  group by "
                                    "CNPJ_CPF__c having count(Id) > 1  order by CNPJ_CPF__c limit 150"))
        if (QString inscricao = Texto(grupo, "CNPJ_CPF__c"); !inscricao.isEmpty())
            repetidas << "'" + inscricao.replace("\\", "\\\\").replace("'", "\\'") + "'";
    if (repetidas.isEmpty())
        return {};
    // Rows come sorted by inscription and then Id, so the first account of each group is kept and
    // the rest are listed. Rows A/1, A/2, A/3, B/4, B/5 give 2, 3 and 5.
    QString anterior;
    for (const TXMLNode &conta :
         sessao->Query("select CNPJ_CPF__c, Id  from Account where CNPJ_CPF__c in (" + repetidas.join(u',') + ") order by CNPJ_CPF__c, Id"))
        if (const QString inscricao = Texto(conta, "CNPJ_CPF__c"); !inscricao.isEmpty() && std::exchange(anterior, inscricao) == inscricao)
            ids << Texto(conta, "Id");
    return ids;
}

// Needs the session already opened by the search for duplicates, and at most MaisPorVez ids.
// Returns true if at least one account was deleted.
bool TnIntegradorSalesForce::ExecutarDeleteAccounts(const QStringList &ids)
{
    if (Processo)
        Processo->Progresso().SetTextoTotal("Excluindo contas de clientes inativos...");
    const qsizetype antes = FSucessos.size();
    int posicao = 0;
    // Results carry no id of their own when a deletion fails, so each is paired with the id at the
    // same position in the request.
    for (const TXMLNode &resultado : sessao->Delete(ids)) {
        const QString id = ids.value(posicao++), sucesso = Texto(resultado, "success");
        QString motivo = Texto(resultado, "message");
        if (Texto(resultado, "statusCode") == "REQUIRED_FIELD_MISSING")
            motivo.replace("[Name]", "Nome");
        if (sucesso == "true")
            FSucessos << "Conta e contato do cliente  deletados com sucesso (chave: " + id + ")";
        else if (!sucesso.isEmpty())
            FErros << "Erro ao integrar Conta do cliente : " + motivo;
    }
    return FSucessos.size() > antes;
}

void TnIntegradorSalesForce::ExcluirDuplicados()
{
    const auto mostrar = [this](const QString &texto) {
        if (!Processo)
            return;
        Processo->Progresso().MostrarSimples();
        Processo->Progresso().MostrarTexto(texto);
        Processo->Progresso().SetProgressoVisivel(texto.isEmpty() ? 0 : 2);
    };
    mostrar("Excluindo Contas...");
    // Hides the progress display on every way out, exceptions included.
    const auto ocultar = qScopeGuard([&] { mostrar({}); });
    QStringList ids = CarregarIdsAccountsDeletarInscrsDuplicadas();
    if (ids.isEmpty())
        FWarnings << "Não existem contas no Sales Force com duplicação de CPF/CNPJ";
    // One search covers at most 150 repeated inscriptions, hence the new search after each round.
    // Stopping when nothing was deleted also ends the loop for accounts the service refuses to
    // delete, which would otherwise come back forever.
    for (;; ids = CarregarIdsAccountsDeletarInscrsDuplicadas()) {
        bool excluiu = false;
        // With 450 ids this makes calls of 200, 200 and 50; mid() shortens the last one.
        for (qsizetype de = 0; de < ids.size(); de += MaisPorVez)
            excluiu |= ExecutarDeleteAccounts(ids.mid(de, MaisPorVez));
        if (!excluiu)
            return;
    }
}

}
