#include "nCertificadosDeTeste.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include "nUtilSoap_U.h"
#include "nXMLDocument.h"
#include <QDir>
#include <gmock/gmock.h>

using namespace nUtilSoap_U;
using namespace testing;

namespace {

const std::string Prefixo = "Ocorreu um erro durante a comunicação com o Web Service: ";
const QByteArray Fault = "<s:Envelope><s:Fault>RPS inválido</s:Fault></s:Envelope>";

struct Soap : Test {
    TnCertificadosDeTeste certificados;
    TnServidorDeTeste prefeitura{TnServidorDeTeste::Https};
    QTemporaryDir pasta;
    TnEnviarMensagemSoapRequest req{"<e:Lote>José %1</e:Lote>", prefeitura.Endereco(), "urn:enviar", pasta.path(), "Enviar", {}, true};

    TnEnviarMensagemSoapResponse Exec() { return EnviarMensagemSoapClass().Exec(req); }
    QString Simple()
    {
        return EnviarMensagemSoapClass().EnviarMensagemSoap2(req.Mensagem, req.Url, req.SoapAction, req.PastaLog, req.NomeServico,
                                                             req.Envelopar);
    }
    QString Log(const char *nome) const
    {
        const QByteArray bytes = LerBytesDoArquivo(pasta.filePath(nome));
        EXPECT_TRUE(bytes.startsWith("\xEF\xBB\xBF"));
        return bytes.mid(3);
    }
};

}

TEST_F(Soap, AMessageGoesInItsEnvelopeAndBothWaysAreLogged)
{
    prefeitura.Respostas = {{200, "<ok>São</ok>"}};
    EXPECT_EQ(Exec().Conteudo, "<ok>São</ok>");
    const QString envelope = TnSoapUtils::EnveloparParaSoap(req.Mensagem);
    EXPECT_EQ(TXMLDocument(envelope).DocumentElement().FindNode("Body").FindNode("Lote").Text(), "José %1");
    EXPECT_TRUE(prefeitura.Pedidos[0].endsWith(envelope.toUtf8()));
    EXPECT_THAT(prefeitura.Pedidos[0].toLower().toStdString(),
                AllOf(HasSubstr("soapaction: urn:enviar\r\n"), HasSubstr("application/soap+xml; charset=utf-8")));
    const QString bloco = QString("------PARAMETROS------\r\nUrl: %1\r\nSoapAction: urn:enviar\r\nPastaLog: %2\r\nNomeServico: Enviar\r\n"
                                  "Cert: \r\nEnvelopar: -1\r\nVincularCert: 0\r\n----------------------\r\n")
                              .arg(req.Url, req.PastaLog);
    EXPECT_EQ(Log("Enviar_soap_request.xml"), bloco + envelope);
    EXPECT_EQ(Log("Enviar_soap_response.xml"), bloco + "\r\n<ok>São</ok>");

    req.Mensagem = TnSoapUtils::EnveloparParaSoapPadrao("<a/>");
    req.Envelopar = false;
    EXPECT_EQ(Simple(), "<ok>São</ok>");
    EXPECT_THAT(prefeitura.Pedidos[1].toStdString(), HasSubstr("text/xml; charset=utf-8"));
    EXPECT_TRUE(TXMLDocument(Log("Enviar_request.xml")).DocumentElement().FindNode("Body").FindNode("a"));
    EXPECT_EQ(Log("Enviar_response.xml"), "<ok>São</ok>");

    req.NomeServico = " ";
    Exec();
    EXPECT_EQ(FindFileInDir(pasta.path()).size(), 4);
}

TEST_F(Soap, FaultsRefusalsAndBlankAnswersDiffer)
{
    const QString arquivo = PegarDirTemp() + "soap_fault_response.xml";
    prefeitura.Respostas = {{200, Fault}};
    EXPECT_EQ(ErroDe([&] { Exec(); }), "XML mal-formado: " + arquivo.toStdString());
    EXPECT_EQ(LerArquivo(arquivo), Fault);
    EXPECT_THROW(Simple(), EArquivoXMLMalFormado);

    prefeitura.Respostas = {{500, Fault}};
    QFile::remove(arquivo);
    EXPECT_THAT(ErroDe([&] { Exec(); }), AllOf(StartsWith(Prefixo + "127.0.0.1 recusou"), EndsWith(": RPS inválido")));
    EXPECT_EQ(LerArquivo(arquivo), Fault);
    EXPECT_TRUE(Log("Enviar_soap_response.xml").endsWith(Fault));
    prefeitura.Respostas = {{500, "<Fault><faultcode>7</faultcode><faultstring>Lote &amp;\n vazio</faultstring></Fault>"}};
    EXPECT_THAT(ErroDe([&] { Simple(); }), EndsWith(": Lote & vazio"));
    prefeitura.Respostas = {{500, Fault}};
    req.CapturarFault = true;
    EXPECT_EQ(Exec().Conteudo, Fault);
    prefeitura.Respostas = {{500, Fault.toLower()}};
    EXPECT_THROW(Exec(), EConexaoWebService);

    prefeitura.Respostas = {{200, " \r\n"}};
    EXPECT_EQ(ErroDe([&] { Exec(); }), Prefixo + "Verifique sua conexão.");
    EXPECT_TRUE(Log("Enviar_soap_response.xml").endsWith("-\r\n\r\n \r\n"));
    EXPECT_THROW(Simple(), EConexaoWebService);

    const size_t enviados = prefeitura.Pedidos.size();
    req.PastaLog = pasta.filePath("Enviar_request.xml"); // no folder
    EXPECT_THROW(Exec(), Exception);
    EXPECT_EQ(prefeitura.Pedidos.size(), enviados);
}

TEST_F(Soap, TheCertificateIsNamedOrChosen)
{
    certificados.Adicionar(CriarCertificadoDeTeste("CN=ABEL"));
    const TnCertificado aurora = certificados.Adicionar(CriarCertificadoDeTeste());
    EXPECT_EQ(TnSoapUtils::PegarSerialCertificadoViaSubject(aurora.SubjectName.toLower()), aurora.SerialNumber);
    EXPECT_EQ(TnSoapUtils::PegarSerialCertificadoViaSubject("CN=AURORA"), "");

    req.VincularCert = true;
    req.Cert = "0BAD";
    prefeitura.Respostas = {{200, "<ok/>"}};
    EXPECT_EQ(Exec().CertificadoVinculado, "0BAD") << "it goes out without one";

    TnServidorDeTeste exigente(TnServidorDeTeste::HttpsComCertificado);
    exigente.Respostas = {{200, "<ok/>"}};
    req.Url = exigente.Endereco();
    req.Cert = aurora.SerialNumber.toLower();
    EXPECT_EQ(Exec().CertificadoVinculado, req.Cert);

    TnRespostas respostas{TnCertificadoStore::Descrever(aurora), ""};
    req.Cert.clear();
    EXPECT_EQ(Exec().CertificadoVinculado, aurora.SerialNumber);
    EXPECT_THAT(exigente.Certificados, ElementsAre(aurora.SerialNumber, aurora.SerialNumber));
    EXPECT_EQ(ErroDe([&] { Exec(); }), Prefixo + "Você deve selecionar um certificado na lista para prosseguir.");
}

TEST(SoapEnvelope, UnwrappingTakesOffOnePairOfTags)
{
    EXPECT_EQ(TnSoapUtils::Desenvelopar("<B><r>&lt;r&gt;&lt;r&gt;1&lt;/r&gt;&lt;/r&gt;</r></B>", "r"), "<r>1</r>");
    EXPECT_EQ(TnSoapUtils::Desenvelopar("<B/>", "r"), "");
}
