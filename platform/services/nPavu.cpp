/*
 * Finds the robot's folder in the settings and writes a file's attributes there as JSON, under the
 * file's own name plus ".json".
 */
#include "nPavu.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>

QStringList TnPavuUtils::GetRoboConf()
{
    const QString pasta = CriarINIProduto().Ler("Pavu", "Pasta").trimmed();
    // An empty folder stays empty: with a "/" added, Ativo would take the robot for configured.
    return {"Pavu", pasta.isEmpty() || pasta.endsWith(u'/') ? pasta : pasta + u'/'};
}

// Only the last part of the path is kept, so "/tmp/guia.pdf" leads to "guia.pdf.json" in the
// folder.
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
