#include "AssinadorXML_U.h"
#include "nAssinaturaXML.h"
#include "nCertificadoStore.h"
#include "nDialogos.h"
#include "nLogDebug.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nXmlUtils_U.h"
#include <QFileInfo>
#include <QScopeGuard>

namespace AssinadorXML_U {

static void ExigirModelos(const QString &xml)
{
    QString detalhes;
    try {
        if (TXMLDocument(xml).DocumentElement().SelectNode(
                "//*[local-name()='Signature' and namespace-uri()='http://www.w3.org/2000/09/xmldsig#']"))
            return;
    } catch (const EXMLDocError &erro) {
        detalhes = MarcaDeDetalhes + erro.Message();
    }
    throw Exception("A Tag Signature não foi encontrada no XML." + detalhes);
}

bool TAssinadorXML::InitObjects()
{
    documento.emplace();
    return true;
}

bool TAssinadorXML::LoadXML(const QString &arquivo)
{
    if (!documento)
        throw Exception(R"(Must initialize objects before loading signature.\n)");
    if (!QFileInfo(arquivo).isFile())
        throw Exception("Can't load " + arquivo);
    QString texto;
    for (const QString &linha : nXmlUtils_U::TnUtils::Linhas(LerArquivo(arquivo)))
        texto += TemDados({}, Trim(linha), "\r\n");
    documento = texto;
    return true;
}

bool TAssinadorXML::SignXML(int, const TnCertificado &certificado)
{
    ExigirModelos(XML());
    if (!certificado.HasPrivateKey())
        throw Exception(R"(Invalid key.\n)");
    try {
        documento = AssinarModelosXML(XML(), certificado);
    } catch (const Exception &erro) {
        throw Exception(QString(R"(Falha durante assinatura.\n)") + MarcaDeDetalhes + erro.Message());
    }
    return true;
}

QString TAssinadorXML::AssinarXML(const QString &arquivo, const TnCertificado &certificado)
{
    const auto limpar = qScopeGuard([this] { CleanObjects(); });
    InitObjects();
    LoadXML(arquivo);
    SignXML(CertificadosEPurge, certificado);
    return XML();
}

std::optional<TnCertificado> TAssinadorXML::PegarCertificado(const QString &)
{
    return TnCertificadoStore().Select(&TnCertificado::HasPrivateKey);
}

std::optional<TnCertificado> TAssinadorXML::PegarCertificadoDataValida(const QString &)
{
    const auto escolhido = TnCertificadoStore().Select([](const TnCertificado &um) { return um.HasPrivateKey() && um.ValidoEm(Now()); });
    if (!escolhido)
        LogDebug("Erro: nenhum certificado foi escolhido.");
    return escolhido;
}

}
