/*
 * Fetches a company's data as JSON over HTTP, first without a token and then, if that fails, with
 * the one from the settings. Both attempts put their text in the same member, which is checked for
 * a refusal before it is returned.
 */
#include "vIreServiceDadosRFB_U.h"
#include "nCripto.h"
#include "nExcecoes.h"
#include "nHTTP.h"
#include "nOrvalo.h"
#include "nPrograma.h"
#include <QUrl>

namespace vIreServiceDadosRFB_U {
namespace {

QString Endereco(const QString &cnpj)
{
    const QString servico = EnderecoServico("DadosCNPJ");
    if (servico.isEmpty())
        throw Exception("O endereço do serviço de consulta de CNPJ não está configurado.");
    // Encoding keeps the slash of a formatted CNPJ from splitting the path.
    return servico + "/v1/cnpj/" + QUrl::toPercentEncoding(cnpj);
}

constexpr char Conteudo[] = "application/json; charset=utf-8";

}

bool TnWebServiceDadosRFB::ConsultarDadosRFBGratuita(const QString &cnpj)
{
    // A failed attempt must not leave the text of an earlier query behind.
    resposta.clear();
    try {
        resposta = QString::fromUtf8(TnHTTP(Conteudo).GetHttps(Endereco(cnpj))).remove(u'\n');
        return true;
    } catch (const Exception &) {
        return false;
    }
}

bool TnWebServiceDadosRFB::ConsultarDadosRFBPaga(const QString &cnpj)
{
    resposta.clear();
    try {
        TnHTTP http(Conteudo);
        http.AddToHeader("Authorization", "Bearer " + DeCripto(CriarINIProduto().Ler("Tokens", "DadosCNPJ")).toUtf8());
        resposta = QString::fromUtf8(http.GetHttps(Endereco(cnpj) + "/days/10"));
        return true;
    } catch (const Exception &erro) {
        throw Exception("Erro ao consultar dados da Receita Federal\r\n" + erro.Message());
    }
}

QString TnWebServiceDadosRFB::ConsultarDadosRFB(const QString &cnpj)
{
    // The result of the second call needs no check: it returns true or raises.
    if (!ConsultarDadosRFBGratuita(cnpj))
        ConsultarDadosRFBPaga(cnpj);
    const QJsonObject empresa = TnUtilJson::LerObjeto(resposta);
    // A refusal is a well-formed reply, so it shows only here, after the choice of tier.
    if (TnUtilJson::ExigirValorJson(empresa, "status") == "ERROR")
        throw Exception("Erro ao validar retorno JSON: \r\n" + TnUtilJson::GetValorJson(empresa, "message"));
    return resposta;
}

}
