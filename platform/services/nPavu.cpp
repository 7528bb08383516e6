#include "nPavu.h"
#include "nDateUtil.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

QStringList TnPavuUtils::GetRoboConf()
{
    const QString pasta = CriarINIProduto().Ler("Pavu", "Pasta").trimmed();
    return {"Pavu", pasta.isEmpty() || pasta.endsWith(u'/') ? pasta : pasta + u'/'};
}

QString TnPavuUtils::CaminhoArquivoAtribs(const QString &arquivo) { return GetRoboConf()[1] + QFileInfo(arquivo).fileName() + ".json"; }

void TnPavuUtils::RegistrarJsonAtribs(const QString &arquivo, const TnAtributos &atributos)
{
    QJsonObject json;
    for (const auto &[nome, valor] : atributos)
        json[nome] = valor;
    GravarBytesNoArquivo(QJsonDocument(json).toJson(), CaminhoArquivoAtribs(arquivo));
}

std::vector<std::pair<TnTipoMensagem, QString>> TnMensagemRobo::MontarAvisoEnvioRobo(const QString &documento)
{
    return {{ntMsgRobo, QString("%1 entregue ao robô na pasta %2").arg(documento, TnPavuUtils::GetRoboConf()[1])}};
}

void EnviarPelvo(const TnEnvioPelvo &envio)
{
    const QString endereco = EnderecoServico("Pelvo");
    if (endereco.isEmpty())
        throw Exception("O portal de documentos não está configurado.");
    QJsonArray arquivos;
    for (const QString &arquivo : envio.Arquivos.split(SeparadorPelvo, Qt::SkipEmptyParts))
        arquivos << QJsonObject{{"nome", QFileInfo(arquivo).fileName()}, {"conteudo", QString(LerBytesDoArquivo(arquivo).toBase64())}};
    const QJsonObject pedido{{"empresas", QJsonArray::fromStringList(envio.Empresas.split(SeparadorPelvo, Qt::SkipEmptyParts))},
                             {"titulo", envio.Titulo},
                             {"tipoDado", envio.TipoDado},
                             {"tipoEnvio", envio.TipoEnvio},
                             {"data", FormatDateTime("yyyy-mm-dd hh:nn:ss", envio.Data)},
                             {"arquivos", arquivos}};
    TnHTTP("application/json").PostHttps(endereco, QJsonDocument(pedido).toJson(QJsonDocument::Compact));
}
