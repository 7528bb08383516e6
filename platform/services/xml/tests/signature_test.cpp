/*
 * Signs XML with a test certificate, either by adding a signature for chosen elements or by
 * filling templates already in the text, and then verifies the result. Signed texts from both ways
 * go through AcceptedByCommand, which compares the library's own count with the judgement of the
 * separate xmlsec1 program. That program must be installed for these tests to pass. The remaining
 * checks alter signed texts or ask for impossible signatures, and look at the reason given.
 */
#include "nAssinaturaXML.h"
#include "nCertificadosDeTeste.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include "nXMLDocument.h"
#include <QProcess>
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

// Neither Id value is a valid xs:ID, as one starts with a digit and the other has a colon, and the
// attribute is spelt both Id and id. Fim and Depois mark the places that the tests replace or
// expect signatures beside.
const QString Lote =
    "<Envio xmlns=\"urn:nfse\"><Lote Id=\"L1\"><Rps><Inf Id=\"1\">José</Inf><Fim/></Rps><Rps><Inf id=\"rps:2\">Ana</Inf></Rps></Lote><Depois/></Envio>";

struct XmlSignature : testing::Test {
    static const TnCertificado &Certificado()
    {
        // Made once and shared, so that signing and the later comparisons use the same key and
        // serial number.
        static const TnCertificado certificado = CriarCertificadoDeTeste();
        return certificado;
    }
    // An unsigned signature whose digest and value are still empty. The URI is inserted as given,
    // so a caller writes the "#" itself; an empty one means the whole document.
    static QString Template(const QString &uri, const QString &transformacao = AlgoritmoXML::EnvelopedSignature,
                            const QString &chave = "<ds:KeyInfo>    </ds:KeyInfo>")
    {
        return QString(
                   "<ds:Signature xmlns:ds='http://www.w3.org/2000/09/xmldsig#'><ds:SignedInfo><ds:CanonicalizationMethod Algorithm='%1'/><ds:SignatureMethod Algorithm='%2'/>"
                   "<ds:Reference URI='%3'><ds:Transforms><ds:Transform Algorithm='%4'/></ds:Transforms><ds:DigestMethod Algorithm='%5'/><ds:DigestValue/></ds:Reference>"
                   "</ds:SignedInfo><ds:SignatureValue/>%6</ds:Signature>")
            .arg(AlgoritmoXML::C14N, AlgoritmoXML::RsaSha1, uri, transformacao, AlgoritmoXML::Sha1, chave);
    }
    /// How many signatures the xmlsec1 command accepts; it must accept all.
    static size_t AcceptedByCommand(const QString &xml)
    {
        const QTemporaryDir pasta;
        GravarArquivo(xml, pasta.filePath("a.xml"));
        GravarBytesNoArquivo(Certificado().Der, pasta.filePath("a.der"));
        // The loop trusts this count for its length, so callers compare the returned number with
        // the one they expect.
        const size_t quantas = VerificarAssinaturasXML(xml).size();
        for (size_t i = 1; i <= quantas; ++i) {
            QProcess comando;
            // Without a DTD xmlsec1 doesn't know which attributes are identifiers, hence the
            // --id-attr options for both spellings. The brackets in the XPath make the position
            // count over the whole document and not within each parent.
            comando.start("xmlsec1",
                          {"--verify", "--trusted-der", pasta.filePath("a.der"), "--id-attr:Id", "Lote", "--id-attr:Id", "Inf",
                           "--id-attr:id", "Inf", "--node-xpath", QString("(//*[local-name()='Signature'])[%1]").arg(i),
                           pasta.filePath("a.xml")});
            EXPECT_TRUE(comando.waitForFinished() && comando.exitCode() == 0)
                << comando.readAllStandardError().toStdString() << xml.toStdString();
        }
        return quantas;
    }
};

}

TEST_F(XmlSignature, ANewSignatureStandsWhereItIsExpected)
{
    // Antes and Depois are the texts that must touch the signature on either side, and Tem must
    // occur somewhere. Elemento may be a tag name or an Id value such as L1. "Inf" matches two
    // elements and so gives two signatures; Envio has no Id and is the root, so its reference is
    // URI="".
    const struct {
        const char *Elemento;
        TnOpcoesAssinatura Opcoes;
        const char *Antes, *Depois, *Tem;
        size_t Quantas = 1;
    } casos[] = {
        {"Inf", {}, "</Inf>", "<Fim/>", "URI=\"#rps:2\"", 2},
        {"L1",
         {.RSAKeyValue = true, .X509SubjectName = true},
         "</Lote>",
         "<Depois/>",
         "</Exponent></RSAKeyValue></KeyValue><X509Data><X509SubjectName>CN=AURORA"},
        {"Envio", {.Transformacoes = {}}, "<Depois/>", "</Envio>", "URI=\"\""},
        {"Lote",
         {AlgoritmoXML::ExcC14N, AlgoritmoXML::RsaSha256, AlgoritmoXML::Sha256, {AlgoritmoXML::ExcC14N}, false, false, "</Rps>"},
         "<Fim/>",
         "</Rps>",
         "rsa-sha256"},
    };
    for (const auto &caso : casos) {
        SCOPED_TRACE(caso.Elemento);
        const QString assinado = AssinarElementoXML(Lote, caso.Elemento, Certificado(), caso.Opcoes);
        for (const QString &trecho : QStringList{QString(caso.Antes) + "<Signature xmlns=", QString("</Signature>") + caso.Depois, caso.Tem,
                                                 Certificado().Export()})
            EXPECT_THAT(assinado.toStdString(), HasSubstr(trecho.toStdString()));
        // Base64 values must come without line breaks too.
        EXPECT_FALSE(assinado.contains('\n'));
        EXPECT_EQ(AcceptedByCommand(assinado), caso.Quantas);
    }
}

TEST_F(XmlSignature, TemplatesAreFilledInOrderAndEachIsChecked)
{
    // The signature of #1 lies inside Lote, which the signature of #L1 covers. The inner one must
    // therefore be filled first, or filling it would change what the outer one had already
    // digested.
    const QString modelo =
        QString(Lote).replace("<Fim/>", "\r\n" + Template("#1")).replace("<Depois/>", Template("#L1", AlgoritmoXML::C14N, ""));
    // Empty templates are not valid, and neither is a text with no signature at all.
    EXPECT_FALSE(AssinaturasXMLValidas(modelo) || AssinaturasXMLValidas(Lote));
    const QString assinado = AssinarModelosXML(modelo, Certificado());
    EXPECT_EQ(AcceptedByCommand(assinado), 2);
    EXPECT_TRUE(AssinaturasXMLValidas(assinado));

    // Ana is inside L1 but outside the element with Id 1, so the change breaks the second
    // signature and leaves the first intact.
    const auto alterado = VerificarAssinaturasXML(QString(assinado).replace(">Ana<", ">Eva<"));
    EXPECT_TRUE(alterado[0].Valida);
    EXPECT_EQ(alterado[0].Certificado.SerialNumber, Certificado().SerialNumber);
    EXPECT_FALSE(alterado[1].Valida);
    EXPECT_EQ(alterado[1].Referencia, "#L1");
    // Another certificate carries another public key, which doesn't match the signature values.
    EXPECT_FALSE(AssinaturasXMLValidas(QString(assinado).replace(Certificado().Export(), CriarCertificadoDeTeste().Export())));
    // With two elements of Id 1 it is unclear which one was signed, so the reference is refused
    // even though the signed element is unchanged.
    EXPECT_THAT(VerificarAssinaturasXML(QString(assinado).replace("</Envio>", "<Inf Id='1'>Falso</Inf></Envio>"))[0].Motivo.toStdString(),
                HasSubstr("se repete"));
}

TEST_F(XmlSignature, WhatCannotBeSignedIsAnError)
{
    // Puts one text inside the first Rps and the other after Lote, and returns the message of the
    // error that signing raises.
    const auto modelos = [](const QString &primeiro, const QString &segundo) {
        return ErroDe([&] { AssinarModelosXML(QString(Lote).replace("<Fim/>", primeiro).replace("<Depois/>", segundo), Certificado()); });
    };
    EXPECT_EQ(modelos("", ""), "A Tag Signature não foi encontrada no XML.");
    EXPECT_THAT(modelos(Template("#1"), Template("#falta")), HasSubstr("não existe"));
    // A reference to a file gets the same answer as a missing Id.
    EXPECT_THAT(modelos(Template("#1"), Template("file:///etc/passwd")), HasSubstr("não existe"));
    EXPECT_THAT(modelos(Template("#1"), Template("#L1", "http://www.w3.org/TR/1999/REC-xslt-19991116")), HasSubstr("não é aceito"));
    // The first signature covers the whole document, so filling the second one afterwards would
    // invalidate it.
    EXPECT_THAT(modelos(Template(""), Template("#L1")), HasSubstr("deixa de conferir"));
    EXPECT_THAT(ErroDe([] { AssinarElementoXML(Lote, "Nota", Certificado()); }), HasSubstr("não foi encontrado"));
    // Unlike the root Envio, Rps can't be referred to without an Id.
    EXPECT_THAT(ErroDe([] { AssinarElementoXML(Lote, "Rps", Certificado()); }), HasSubstr("não tem o atributo Id"));
    EXPECT_THAT(ErroDe([] { AssinarElementoXML(Lote, "Lote", Certificado(), {.Posicao = "</Nota>"}); }), HasSubstr("não tem lugar"));
    // Reading the certificate back from its DER bytes gives the public part only.
    EXPECT_THAT(ErroDe([] { AssinarElementoXML(Lote, "Lote", TnCertificado::Ler(Certificado().Der)); }),
                HasSubstr("não tem a chave privada"));
}
