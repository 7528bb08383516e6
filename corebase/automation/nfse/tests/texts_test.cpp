#include "nAssinaturaXML.h"
#include "nCertificadosDeTeste.h"
#include "nDialogos.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include "nUtilNFSe_U.h"
#include "nXMLDocument.h"
#include <gmock/gmock.h>

using namespace nUtilNFSe_U;
using namespace testing;
using U = TnUtilNFSE;

TEST(NfseTexts, TextsAreRewritten)
{
    const std::pair<QString, const char *> casos[] = {
        {U::ReplaceComRegex("a1 b2", "(\\w)(\\d)", "$2\\1${1}0$10$&$$"), "1aa0a0a1$ 2bb0b0b2$"},
        {U::ArrumarDataJson(R"(["05/03/2021","05/03/2021","1/2/2021"])"), R"(["2021-03-05","2021-03-05","1/2/2021"])"},
        {U::SubstituirTextoEntre("1,5<v>1,5</v>,<v></v><v>2,\n5</v><v>3,", "<v>", "</v>", ",", "."),
         "1,5<v>1.5</v>,<v></v><v>2.\n5</v><v>3,"},
        {U::SubstituirTextoEntre("],[", "[", "]", ",", "."), "],["},
        {U::RemoverZerosEsquerda("0102"), "102"},
        {U::RemoverZerosEsquerda("000"), ""},
        {U::AjustarInscrMunicipal(" 00.123-4 ", 5102504), "1234"},
        {U::AjustarInscrMunicipal("012345678901234", 5106752), "12345678901234"},
        {U::AjustarInscrMunicipal("00", 5106752), "0"},
        {U::AjustarInscrMunicipal(" 00.123-4 ", 4209102), " 00.123-4 "},
        {U::TransformarDate("2021-09-08T17:30:48"), "08.09.2021 17.30.48"},
        {U::DateTimeToDateTimeXML(U::DateTimeXMLToDateTime("2021-09-08 17:30:48-03:00")), "2021-09-08T17:30:48"},
        {U::MontarDescrNFSe({.NumeroNS = "7", .SerieNS = "A", .NFSENumero = "15"}), "NFSe Nº 15 (RPS Nº 7; Série A)"},
        {U::GetDescricaoSituacaoLote(" 3 "), "Lote processado com erro"},
        {U::GetDescricaoSituacaoLote("5"), ""},
    };
    for (const auto &[obtido, esperado] : casos)
        EXPECT_EQ(obtido.toStdString(), esperado);
    EXPECT_THROW(U::ReplaceComRegex("a", "(", ""), Exception);
    for (const char *texto : {"2021-09-08", "2021-09-08T17:30:48+03:00", "2021-02-30T00:00:00", "2021-09-08T25:00:00"})
        EXPECT_THROW(U::DateTimeXMLToDateTime(texto), EConvertError) << texto;
    EXPECT_THROW(U::TransformarDate("2021-09-08"), EConvertError);
}

TEST(NfseTexts, TextsAreSearched)
{
    EXPECT_TRUE(U::TemTag("TransformC14N", "CanonicalizationUrl;TransformC14N"));
    EXPECT_FALSE(U::TemTag("TransformC14N", "TransformC14NWithComments;CanonicalizationUrl"));
    EXPECT_TRUE(U::TemSubstrings({"a", "c"}, "abc"));
    for (const QStringList &partes : {QStringList(), {"a", ""}, {"a", "C"}})
        EXPECT_FALSE(U::TemSubstrings(partes, "abc"));
    EXPECT_EQ(U::GetQtdeOcorrenciasSubstring("abAB", "ab"), 2);
    EXPECT_EQ(U::GetQtdeOcorrenciasSubstring("AABB", "AB"), 2);
    EXPECT_EQ(U::GetQtdeOcorrenciasSubstring("AABB", ""), 0);
    EXPECT_TRUE(U::EhCFOPEntrada("1102") && U::EhCFOPEntrada("8000"));
    EXPECT_FALSE(U::EhCFOPEntrada("5102") || U::EhCFOPEntrada(""));
}

TEST(NfseTexts, AFileIsReadAsLines)
{
    const QTemporaryDir pasta;
    const QString arquivo = pasta.filePath("a.txt");
    EXPECT_THROW(U::PegarConteudoArquivo(arquivo), Exception);
    U::SalvarArquivoComoUTF8("ã\nb\r\n\rc", arquivo);
    EXPECT_EQ(U::PegarConteudoArquivo(arquivo), "ã\r\nb\r\n\r\nc\r\n");
    GravarBytesNoArquivo("\xE3\r\n", arquivo);
    EXPECT_EQ(U::PegarConteudoArquivo(arquivo), "ã\r\n");
    GravarBytesNoArquivo("", arquivo);
    EXPECT_EQ(U::PegarConteudoArquivo(arquivo), "");
}

TEST(NfseTexts, NodesAreFoundInDocumentOrder)
{
    const TXMLNode raiz = TXMLDocument("<R xmlns:n='urn:n'><A><n:Numero>1</n:Numero></A><Numero>2</Numero>"
                                       "<M>\n <Codigo>E4</Codigo><Rps><N>7</N></Rps><Mensagem>Recusado</Mensagem></M></R>")
                              .DocumentElement();
    EXPECT_EQ(U::ValueTagOrEmpty(raiz, "Numero"), "1");
    EXPECT_EQ(U::ValueTagOrEmpty(raiz, "n:Numero"), "1");
    EXPECT_EQ(U::ValueTagOrEmpty(raiz, "numero"), "");
    EXPECT_EQ(U::SelectNodeByXPathExpression(raiz, "Numero").Text(), "2");
    EXPECT_FALSE(U::SelectNodeByXPathExpression({}, "Numero") || U::PegarNodePorNome({}, "Numero"));
    EXPECT_EQ(U::MontarMensagemRetornoPadraoAbrasf(raiz.FindNode("M")), "E4 - Recusado");
    EXPECT_THAT(U::SepararXML("<L><tcCompNfse>1\n</tcCompNfse><tcCompNfse>2</tcCompNfse><tcCompNfse>cut"),
                ElementsAre("<ArrayOfTcCompNfse><tcCompNfse>1\n</tcCompNfse></ArrayOfTcCompNfse>",
                            "<ArrayOfTcCompNfse><tcCompNfse>2</tcCompNfse></ArrayOfTcCompNfse>"));
}

TEST(NfseCall, AFailedCallKeepsItsRequestOnly)
{
    struct TnServico : TWsdlServico {
        using TWsdlServico::TWsdlServico;
        QString Chamar(const QString &xml) override { return xml == "<bad/>" ? throw EConsultarLote("sem rede") : QString("<ok/>"); }
    };
    const QTemporaryDir pasta;
    TnServico servico("", "Lote", pasta.path() + '/');
    EXPECT_THAT(ErroDe([&] { servico.ChamarAndLog("<bad/>"); }), StartsWith("Não foi possível conectar ao sistema da prefeitura."));
    EXPECT_THAT(FindFileInDir(pasta.path()), ElementsAre(pasta.filePath("Lote_request.xml")));
    servico.MostrarExceptionPadrao = false;
    EXPECT_THROW(servico.ChamarAndLog("<bad/>"), EConsultarLote);
    EXPECT_EQ(servico.ChamarAndLog("<a/>"), "<ok/>");
    EXPECT_EQ(LerArquivo(pasta.filePath("Lote_request.xml")) + LerArquivo(pasta.filePath("Lote_response.xml")), "<a/><ok/>");
}

TEST(NfseSignature, OptionsShapeTheSignature)
{
    const TnCertificadosDeTeste certificados;
    const TnCertificado certificado = certificados.Adicionar(CriarCertificadoDeTeste());
    TnRespostas respostas{TnCertificadoStore::Descrever(certificado), ""};
    const QString serial = U::PegarCertificado();
    EXPECT_EQ(ErroDe(U::PegarCertificado), "Para continuar, você deve escolher um certificado da lista.");

    const QString lote = "<Envio><Rps><Inf Id=\"1\">José</Inf><Fim/></Rps></Envio>";
    QString xml = lote;
    U::AssinarTagXML(xml, "Inf", serial, "TransformC14N;TransformEnvelopedSignature;transformexcc14n;UsarX509SubjectName");
    EXPECT_TRUE(AssinaturasXMLValidas(xml));
    EXPECT_THAT(xml.toStdString(),
                AllOf(HasSubstr("</Inf><Signature"), HasSubstr("enveloped-signature"), HasSubstr("<X509SubjectName>"),
                      Not(HasSubstr("exc-c14n")), Not(HasSubstr("WithComments")), Not(HasSubstr("RSAKeyValue"))));
    EXPECT_EQ(xml.count("<Transform "), 2);

    xml = U::AssinarXml2(lote, "Inf", serial, "</Rps>", "ExcC14NTransformUrl;UseRSAKeyValue");
    EXPECT_TRUE(AssinaturasXMLValidas(xml));
    EXPECT_THAT(xml.toStdString(),
                AllOf(HasSubstr("<Fim/><Signature"), HasSubstr("exc-c14n"), HasSubstr("<RSAKeyValue>"), Not(HasSubstr("<Transform"))));

    for (const char *opcao : {"MinimalCanonicalizationUrl", "TransformXPath", "TransformXSLT"})
        EXPECT_THAT(ErroDe([&] { U::AssinarXml2(lote, "Inf", serial, "", opcao); }),
                    AllOf(StartsWith("Ocorreu um erro durante a assinatura do arquivo XML: "), HasSubstr(opcao)));
    xml = lote;
    EXPECT_THAT(ErroDe([&] { U::AssinarTagXML(xml, "Inf", "0BAD", ""); }), HasSubstr("não foi encontrado"));
    EXPECT_EQ(xml, lote);
}
