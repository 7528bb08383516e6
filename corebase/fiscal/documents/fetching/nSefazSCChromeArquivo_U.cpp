#include "nSefazSCChromeArquivo_U.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nTreeViewSerializer.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nZip.h"
#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>

namespace nSefazSCChromeArquivo_U {

static QString TextoJson(const QString &texto)
{
    return QString::fromUtf8(QJsonDocument(QJsonArray{texto}).toJson(QJsonDocument::Compact)).mid(1).chopped(1);
}

/// A job that failed may have left a plain text instead of its tree; that becomes the first node.
static QString Acrescentar(const QString &json, const QString &nos)
{
    const QString arvore = Trim(json);
    const bool ehLista = arvore.startsWith('[') && arvore.endsWith(']');
    if (Trim(ehLista ? arvore.mid(1).chopped(1) : arvore).isEmpty())
        return "[ " + nos + ']';
    return (ehLista ? arvore.chopped(1) : "[ " + TnSefazSCChromeArquivo::AddMensagem(arvore, ntMsgInformacao)) + ", " + nos + ']';
}

QString TnSefazSCChromeArquivo::GetCaminho()
{
    const QString pasta = PegarDirTemp() + "JobsSefazSC/";
    if (!QDir().mkpath(pasta))
        throw Exception(QString("A pasta \"%1\" não pôde ser criada.").arg(pasta));
    return pasta;
}

QString TnSefazSCChromeArquivo::GetCaminhoArquivoXML(const QString &chave) { return GetCaminho() + NomeArquivoSeguro(chave) + ".zip"; }

QString TnSefazSCChromeArquivo::GetAjustarChave(QString identificador, const QStringList &remover)
{
    for (const QString &texto : remover)
        identificador.replace(texto, QString());
    return identificador;
}

bool TnSefazSCChromeArquivo::DescompactarXmlNFe(QString &xml, const QString &arquivoZip)
{
    xml.clear();
    xml = Trim(DecodificarTexto(ExtrairDoZip(arquivoZip, "Autorizacao.xml")));
    return !xml.isEmpty();
}

std::vector<TnXMLSefaz> TnSefazSCChromeArquivo::GerarListaXML(const QStringList &identificadores, const QString &json)
{
    std::vector<TnXMLSefaz> documentos;
    QStringList ignorados;
    for (const QString &identificador : identificadores) {
        const QString chave = GetAjustarChave(identificador, {"ENT", "SAI"}),
                      aviso = chave + " - NFe ignorada! Problema ao efetuar o download...";
        try {
            const QString zip = GetCaminhoArquivoXML(chave);
            if (QString xml; QFile::exists(zip) && DescompactarXmlNFe(xml, zip))
                documentos.push_back({chave, xml});
            else
                ignorados << AddMensagem(aviso, ntMsgRoboAlerta);
        } catch (const Exception &erro) {
            ignorados << AddMensagem(aviso + "\r\n" + erro.Message(), ntMsgErro);
        }
    }
    jsonMensagem = ignorados.isEmpty() ? json : Acrescentar(json, ignorados.join(','));
    return documentos;
}

QString TnSefazSCChromeArquivo::AddMensagem(const QString &texto, TnTipoMensagem tipo)
{
    return QString(R"({"text": %1, "icon": "%2", "state": { "opened": true }})")
        .arg(TextoJson(texto), TnTreeViewSerializer::GetIconName(GetTipoMensagem(tipo)));
}

int TnSefazSCChromeArquivo::GetTipoMensagem(TnTipoMensagem tipo)
{
    constexpr int Outra = 39, Imagens[] = {9, 89, 90, 96, 95, Outra, 6, 350, 352};
    return size_t(tipo) < std::size(Imagens) ? Imagens[tipo] : Outra;
}

}
