#include "nUtilRegistrarDLL_U.h"
#include "nAssinaturaXML.h"
#include "nCertificadoStore.h"

namespace nUtilRegistrarDLL_U {

namespace {

struct TnAlgoritmo {
    const char *Opcao, *Endereco;
};
constexpr TnAlgoritmo Canonicalizacoes[] = {
    {"CanonicalizationUrl", AlgoritmoXML::C14N},
    {"CanonicalizationWithCommentsUrl", AlgoritmoXML::C14NWithComments},
    {"ExcC14NTransformUrl", AlgoritmoXML::ExcC14N},
    {"ExcC14NWithCommentsTransformUrl", AlgoritmoXML::ExcC14NWithComments},
};
constexpr TnAlgoritmo Transformacoes[] = {
    {"TransformEnvelopedSignature", AlgoritmoXML::EnvelopedSignature},
    {"TransformBase64", AlgoritmoXML::Base64},
    {"TransformC14N", AlgoritmoXML::C14N},
    {"TransformC14NWithComments", AlgoritmoXML::C14NWithComments},
    {"TransformExcC14N", AlgoritmoXML::ExcC14N},
    {"TransformExcC14NWithComments", AlgoritmoXML::ExcC14NWithComments},
};

TnOpcoesAssinatura LerOpcoes(const QStringList &nomes, const QString &posicao)
{
    // The first has no definition; the others would need an expression or a style sheet, which no option brings.
    for (const char *nome : {"MinimalCanonicalizationUrl", "TransformXPath", "TransformXSLT"})
        if (nomes.contains(nome))
            throw Exception(QString("A opção de assinatura \"%1\" não está disponível.").arg(nome));
    TnOpcoesAssinatura opcoes{.Transformacoes = {},
                              .RSAKeyValue = nomes.contains("UseRSAKeyValue"),
                              .X509SubjectName = nomes.contains("UsarX509SubjectName"),
                              .Posicao = posicao};
    for (const auto &[nome, endereco] : Canonicalizacoes)
        if (nomes.contains(nome))
            opcoes.Canonicalizacao = endereco;
    for (const auto &[nome, endereco] : Transformacoes)
        if (nomes.contains(nome))
            opcoes.Transformacoes << endereco;
    return opcoes;
}

}

QString TnAssinador::PegarCertificado() const
{
    const auto escolhido = TnCertificadoStore().Select(&TnCertificado::HasPrivateKey);
    return escolhido ? escolhido->SerialNumber : QString();
}

QString TnAssinador::Assinar(const QString &xml, const QString &tag, const QString &certificado, const QString &posicao,
                             const QStringList &opcoes) const
{
    const auto guardado = TnCertificadoStore().PeloSerial(certificado);
    if (!guardado)
        throw Exception(QString("O certificado nº \"%1\" não foi encontrado.").arg(certificado));
    return AssinarElementoXML(xml, tag, *guardado, LerOpcoes(opcoes, posicao));
}

}
