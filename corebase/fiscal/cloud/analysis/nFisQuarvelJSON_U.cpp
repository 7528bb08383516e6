#include "nFisQuarvelJSON_U.h"
#include "nCripto.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include "nProgresso.h"
#include "nServicoJSON.h"
#include "nUtil.h"
#include <QJsonDocument>
#include <QUrl>

using namespace nServicoJSON;

namespace nFisQuarvel {

static TnHTTP Cliente()
{
    TnINI ini = CriarINIProduto();
    const QString gravada = ini.Ler("Quarvel", "Senha"), senha = DeCripto(gravada);
    if (!senha.isEmpty() && senha == gravada)
        ini.Gravar("Quarvel", "Senha", Cripto(senha));
    TnHTTP http(TipoJSON);
    http.AddToHeader("login", ini.Ler("Quarvel", "Login").toUtf8());
    http.AddToHeader("senha", senha.toUtf8());
    return http;
}

QString EnderecoQuarvel()
{
    const QString endereco = ExigirEndereco("Quarvel");
    if (endereco.contains("://"))
        return endereco;
    QUrl url("http://" + endereco);
    url.setPort(url.port(8080));
    return url.toString();
}

void TnFisQuarvelPedido::Informar(TnTipoMensagem tipo, const QString &texto) const
{
    if (FMsgTreeLista)
        FMsgTreeLista->Add(tipo, texto, FEmpItem);
}

void TnFisQuarvelPostJSON::Executar()
{
    QString resposta;
    ExecutarPostJSON(MontarJSONEspecifico(), resposta);
    TratarRetornoPostJSON(resposta, true, 0);
}

void TnFisQuarvelPostJSON::ExecutarPostJSON(const QString &json, QString &resposta)
{
    resposta.clear();
    if (Trim(json).isEmpty())
        return;
    const QString endereco = URLPostJSON();
    TnHTTP http = Cliente();
    const auto progresso = CriarProgresso();
    try {
        Tentar(2, [&](int tentativa) {
            progresso->IncProgressoTotal(Format("Enviando %s tentativa %d...", {DescricaoArquivo(), tentativa}));
            resposta = DecodificarPagina(http.PostHttps(endereco, json.toUtf8()));
        });
    } catch (const Exception &erro) {
        throw Exception("Problemas de conexão ao enviar " + DescricaoArquivo() + erro.Message() + TenteMaisTarde);
    }
}

void TnFisQuarvelPostJSON::TratarRetornoPostJSON(const QString &resposta, bool, int)
{
    if (Trim(resposta).isEmpty())
        return;
    const QJsonValue status = QJsonDocument::fromJson(resposta.toUtf8())["status"];
    FErroPOST = Texto(status["registrosGravados"]).isEmpty() || Falhou(status["sucesso"]);
    FMsgErroPost = FErroPOST ? Texto(status["mensagem"]) : QString();
    if (FErroPOST)
        Informar(ntMsgErro, "Erro ao enviar " + DescricaoArquivo());
    else
        Informar(ntMsgConfirmacao, DescricaoArquivo() + "Enviados:" + Texto(status["registrosEnviados"]) + " registros. ");
}

void TnFisQuarvelGetJSON::ExecutarGetJSON()
{
    if (FProgresso)
        FProgresso->IncProgressoParcial(0);
    try {
        ProcessarGetJSONVariant(DecodificarPagina(Cliente().GetHttps(URLGetJSON())));
    } catch (const Exception &erro) {
        throw Exception("Problemas de conexão ao consultar " + DescricaoArquivo() + erro.Message() + TenteMaisTarde);
    }
}

}
