#include "nUtilPelvo.h"
#include "nDateUtil.h"
#include "nHTTP.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>

namespace nUtilPelvo {
namespace {

class TnPortalHTTP : public IPortalPelvo {
public:
    void Enviar(const TnEnvioPelvo &envio) override
    {
        QString endereco = PegarValorCampo("OPCAOSISTEMA", "PELVOURL").AsString().trimmed();
        if (endereco.isEmpty() || nDMConexao.ChaveAcessoPortal.isEmpty())
            throw Exception("Informe o endereço do portal nas opções do sistema e a chave de acesso no cadastro do usuário.");
        if (!endereco.endsWith(u'/'))
            endereco += u'/';
        const QJsonObject documento{{"cnpj", envio.Cnpj},
                                    {"titulo", envio.Titulo},
                                    {"observacao", envio.Observacao},
                                    {"categoria", envio.Categoria},
                                    {"contatos", envio.Contatos},
                                    {"nomeArquivo", QFileInfo(envio.Arquivo).fileName()},
                                    {"conteudo", QString::fromLatin1(LerBytesDoArquivo(envio.Arquivo).toBase64())},
                                    {"data", FormatDateTime("yyyy-mm-dd'T'hh:nn:ss", envio.Data)},
                                    {"tipo", envio.Tipo},
                                    {"atributos", envio.Atributos},
                                    {"dorvik", envio.Dorvik},
                                    {"funcionario", envio.Funcionario}};
        TnHTTP http("application/json");
        http.AddToHeader("Authorization", "Bearer " + nDMConexao.ChaveAcessoPortal.toUtf8());
        http.PostHttps(endereco + "api/v1/documentos", QJsonDocument(documento).toJson(QJsonDocument::Compact));
    }
};

IPortalPelvo *instalado = nullptr;

}

void SetPortalPelvo(IPortalPelvo *portal) { instalado = portal; }

void EnviarPelvo(const QString &cnpj, const QString &titulo, const QString &observacao, const QString &categoria, const QString &contatos,
                 const QString &arquivo, TDateTime data, const QString &tipo, const QString &atributos, bool dorvik,
                 const QString &funcionario)
{
    TnPortalHTTP usual;
    (instalado ? *instalado : usual)
        .Enviar({cnpj, titulo, observacao, categoria, contatos, arquivo, data, tipo, atributos, dorvik, funcionario});
}

}
