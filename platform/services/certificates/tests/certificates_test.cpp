#include "nCertificadosDeTeste.h"
#include "nCripto.h"
#include "nDialogos.h"
#include "nHTTP.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include <QProcess>
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

struct Certificates : testing::Test {
    void SetUp() override { DefinirPastaChave(pasta.path()); }
    void TearDown() override { DefinirPastaChave({}); }

    /// A file under the password "ação 1", as the openssl command writes it.
    QString Export(const TnCertificado &certificado, const QString &comando) const
    {
        GravarBytesNoArquivo(CertificadoEmPEM(certificado), pasta.filePath("origem.pem"));
        const QString arquivo = pasta.filePath("cliente.pfx");
        EXPECT_EQ(QProcess::execute("openssl",
                                    comando.split(' ')
                                        << "-in" << pasta.filePath("origem.pem") << "-out" << arquivo << "-passout" << "pass:ação 1"),
                  0);
        if (comando.startsWith("pkey"))
            GravarBytesNoArquivo(LerBytesDoArquivo(arquivo) + CertificadoEmPEM(certificado, false), arquivo);
        return arquivo;
    }

    QTemporaryDir pasta;
    TnCertificadosDeTeste certificados;
    TnCertificadoStore store{"MY"};
};

}

TEST_F(Certificates, FilesOfOldAndNewCiphersOpenAndKeepTheirPasswordSecret)
{
    for (const char *comando : {"pkcs12 -export", "pkcs12 -export -legacy", "pkey -aes256"}) {
        const TnCertificado original = CriarCertificadoDeTeste();
        const QString arquivo = Export(original, comando);
        EXPECT_THROW(store.Adicionar(arquivo, "errada"), ESenhaCertificado) << comando;
        EXPECT_FALSE(store.PeloSerial(original.SerialNumber));
        store.Adicionar(arquivo, "ação 1");
        QFile::remove(arquivo);
        EXPECT_EQ(TnCertificadoStore().PeloSerial(original.SerialNumber.toLower()).value().ChavePrivada, original.ChavePrivada);
    }
    for (const QString &arquivo : FindFileInDir(store.Pasta()))
        EXPECT_FALSE(LerArquivo(arquivo).contains("ação 1"));
    EXPECT_FALSE(QFile::permissions(store.Pasta()) & (QFile::ReadOther | QFile::ExeOther | QFile::ReadGroup));
    GravarArquivo("lixo", store.Pasta() + "/estragado.pfx");
    EXPECT_EQ(store.Certificates().size(), 3);
}

TEST_F(Certificates, TheSubjectBeginsWithTheNameAndARenewedOneIsFoundFirst)
{
    const std::pair<const char *, const char *> casos[] = {{"E=a@b.br, C=BR, CN=JOSÉ:52998224725, L=Blumenau, OU=A1, OU=RFB, O=ICP-Brasil",
                                                            "CN=JOSÉ:52998224725, OU=A1, OU=RFB, L=Blumenau, O=ICP-Brasil, C=BR, E=a@b.br"},
                                                           {"E=a@b.br, CN=Aurora, OU=A1, C=BR", "CN=Aurora, E=a@b.br, OU=A1, C=BR"}};
    for (const auto &[escrito, lido] : casos)
        EXPECT_EQ(CriarCertificadoDeTeste(escrito).SubjectName, lido);

    const TDateTime fim = EncodeDateTime(2024, 3, 5, 14, 30, 0);
    const TnCertificado vencido = certificados.Adicionar(CriarCertificadoDeTeste("CN=Aurora", fim - 365, fim));
    const TnCertificado novo = certificados.Adicionar(CriarCertificadoDeTeste("CN=Aurora"));
    certificados.Adicionar(novo, false);
    EXPECT_EQ(vencido.ValidToDate, fim);
    EXPECT_EQ(vencido.AlgoritmoChave, "1.2.840.113549.1.1.1");
    EXPECT_EQ(store.Certificates().size(), 2);
    EXPECT_EQ(store.PeloSubject("cn=AURORA").value().ChavePrivada, novo.ChavePrivada);
    EXPECT_FALSE(store.PeloSubject("CN=Auror"));
}

TEST_F(Certificates, TheChoiceCanAddAFile)
{
    certificados.Adicionar(CriarCertificadoDeTeste("CN=Sem chave"), false);
    const TnCertificado novo = CriarCertificadoDeTeste();
    TnRespostas respostas{"Adicionar um arquivo...", Export(novo, "pkcs12 -export"), "pSenha=errada", "pSenha=ação 1",
                          TnCertificadoStore::Descrever(novo)};
    EXPECT_EQ(store.Select(&TnCertificado::HasPrivateKey).value().SerialNumber, novo.SerialNumber);
    EXPECT_TRUE(respostas.Perguntas.contains("A senha do certificado não confere."));
    EXPECT_TRUE(respostas.Perguntas.first().startsWith("Certificados disponíveis"));
    EXPECT_TRUE(respostas.Perguntas.last().startsWith("Certificado disponível"));
    respostas.Fila = {""};
    EXPECT_FALSE(store.Select());
}

TEST_F(Certificates, AServerThatAsksGetsTheClientsCertificate)
{
    TnServidorDeTeste servidor(TnServidorDeTeste::HttpsComCertificado);
    servidor.Respostas = {{200, "olá"}};
    TnHTTP http;
    EXPECT_THAT(ErroDe([&] { http.PostHttps(servidor.Endereco(), "a"); }), HasSubstr("Não foi possível falar"));
    EXPECT_TRUE(servidor.Pedidos.empty());
    http.Certificado = CriarCertificadoDeTeste();
    EXPECT_EQ(http.PostHttps(servidor.Endereco(), "a"), "olá");
    EXPECT_EQ(servidor.Certificados, QStringList{http.Certificado->SerialNumber});
    // Its certificate is for the address, not for this name.
    EXPECT_THAT(ErroDe([&] { http.GetHttps(servidor.Endereco().replace("127.0.0.1", "localhost")); }), HasSubstr("Não foi possível falar"));
    http.Certificado->ChavePrivada.clear();
    EXPECT_THAT(ErroDe([&] { http.GetHttps(servidor.Endereco()); }), HasSubstr("Não foi possível obter o certificado"));
}
