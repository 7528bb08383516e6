#include "nDrelmAPIBase_U.h"
#include "nCripto.h"
#include "nDMPersonalizacao.h"
#include "nHTTP.h"
#include "nLogDebug.h"
#include "nPrograma.h"
#include "nServicoJSON.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nServicoJSON;

namespace nDrelmAPI {

void TnTokenSQL::GravarTokenBD(const QString &token) { ExecutarSQLDireto("update OPCAOSISTEMA set TOKENDRELM = :TOKEN", {Cripto(token)}); }

bool TnDrelmAPIBase::EhHomologacao() { return nConfig.Ligado("Homologacao"); }
QString TnDrelmAPIBase::GetURLBase() { return ExigirEndereco(EhHomologacao() ? "DrelmHomologacao" : "Drelm").section("://", -1); }
QString TnDrelmAPIBase::GetToken() { return DeCripto(PegarValorCampo("OPCAOSISTEMA", "TOKENDRELM").AsString()); }
QString TnDrelmAPIBase::GetCnpj() { return nDMPersonalizacao.GetPersoCnpj(); }
QString TnDrelmAPIBase::GetRazaoSocial() { return nDMPersonalizacao.GetPersoRazaoSocial(); }
QString TnDrelmAPIBase::GetMirvaneID() { return QString::number(nDMPersonalizacao.GetPersoCodigo()); }
QString TnDrelmAPIBase::GetCodigoAcesso() { return DeCripto(CriarINIProduto().Ler("Drelm", "CodigoAcesso")); }

QString TnDrelmAPIToken::MontarJSON() const
{
    // A QJsonObject would put the members in the order of their names.
    const std::pair<QString, QString> membros[] = {{"codigoAcesso", GetCodigoAcesso()},
                                                   {"cnpj", GetCnpj()},
                                                   {"razaoSocial", GetRazaoSocial()},
                                                   {"mirvaneId", GetMirvaneID()},
                                                   {"token", GetToken()}};
    QStringList textos;
    for (const auto &[nome, valor] : membros)
        textos << Escrever(QJsonObject{{nome, valor}}).mid(1).chopped(1);
    return '{' + textos.join(',') + '}';
}

void TnDrelmAPIToken::ProcessarRetorno(const QString &resposta)
{
    if (Trim(resposta).isEmpty())
        return;
    const QJsonObject objeto = LerObjeto(resposta);
    if (Falhou(objeto["success"]))
        throw Exception("O serviço não concedeu o acesso.");
    token = Texto(objeto["data"]);
}

void TnDrelmAPIToken::CarregarTokenAPI()
{
    try {
        Tentar(2, [this](int) { ProcessarRetorno(DecodificarPagina(TnHTTP(TipoJSON).PostHttps(GetURL(), MontarJSON().toUtf8()))); });
    } catch (const Exception &erro) {
        throw Exception("Problemas de conexão ao consultar " + erro.Message() + TenteMaisTarde);
    }
}

void TnDrelmAPIToken::GetTokenAPI()
{
    token.clear();
    try {
        CarregarTokenAPI();
        if (!token.isEmpty())
            TnTokenSQL::GravarTokenBD(token);
    } catch (const Exception &erro) {
        LogDebug(erro.Message());
    }
}

}
