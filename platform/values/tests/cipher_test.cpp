/*
 * Checks texts encrypted under a key that lives in a folder, and the AES-SIV functions on their
 * own. Each Cipher test points the key folder into a temporary directory of its own where no key
 * exists yet, so the first Cripto has to create one. The tests then cover the round trip, refused
 * input, several processes making the key at once and a key file cut short.
 */
#include "nCripto.h"
#include "nExcecoes.h"
#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

class Cipher : public testing::Test {
protected:
    void SetUp() override { DefinirPastaChave(pasta.filePath("escritorio/config")); }
    // Runs before pasta is destroyed, so the setting does not outlive the directory it names.
    void TearDown() override { DefinirPastaChave({}); }
    QTemporaryDir pasta;
};

}

TEST_F(Cipher, SecretsComeBackAndCanBeCompared)
{
    // The last text already starts like a cipher text and must be encrypted all the same.
    for (const QString texto : {"a", "Çedilha € 123", "  bordas  ", "~C1~abc"}) {
        const QString cifrado = Cripto(texto);
        EXPECT_NE(cifrado, texto);
        EXPECT_EQ(cifrado, Cripto(texto, 0));
        EXPECT_EQ(DeCripto(cifrado), texto);
        for (const QChar c : cifrado)
            EXPECT_TRUE(c > u' ' && c <= u'~' && !QString("'\"%&:{}?#/+=\\").contains(c)) << cifrado.toStdString();
    }
    EXPECT_EQ(Cripto(""), "");
    EXPECT_EQ(DeCripto(""), "");
    EXPECT_EQ(DeCripto("senha de uma linha antiga"), "senha de uma linha antiga");
    // Four characters of prefix, then Base64 of 16 + 20 = 36 bytes, which is 48 characters without
    // padding: 52 in all.
    EXPECT_EQ(Cripto(QString(20, 'x')).size(), 4 + (16 + 20) * 4 / 3);
}

TEST_F(Cipher, AnythingElseIsRefused)
{
    const QString cifrado = Cripto("CodigoEmpresa=10", 1, "77");
    EXPECT_EQ(DeCripto(cifrado, 1, "77"), "CodigoEmpresa=10");
    EXPECT_NE(cifrado, Cripto("CodigoEmpresa=10", 1, "78"));
    QString trocado = cifrado;
    trocado[10] = trocado[10] == 'A' ? 'B' : 'A';
    EXPECT_THROW(DeCripto(cifrado, 1, "78"), Exception);
    EXPECT_THROW(DeCripto(cifrado), Exception);
    for (const QString &danificado : {trocado, cifrado.chopped(3), cifrado + "A", cifrado + " ", QString("~C1~"), QString("~C1~%%")})
        EXPECT_THROW(DeCripto(danificado, 1, "77"), Exception) << danificado.toStdString();

    DefinirPastaChave(pasta.filePath("outro"));
    EXPECT_THROW(DeCripto(cifrado, 1, "77"), Exception);
    // The first key must have been kept: coming back to its folder makes the old text readable
    // again.
    DefinirPastaChave(pasta.filePath("escritorio/config"));
    EXPECT_EQ(DeCripto(cifrado, 1, "77"), "CodigoEmpresa=10");
}

TEST_F(Cipher, ProgramsThatStartTogetherShareOneKey)
{
    // partida holds the children back: their read ends only when all copies of its write end are
    // closed, the parent's and each child's own. Otherwise they would wait forever.
    int canal[2], partida[2];
    ASSERT_EQ(pipe(canal) | pipe(partida), 0);
    constexpr int Programas = 12;
    for (int i = 0; i < Programas; ++i) {
        if (fork() == 0) {
            char c;
            ::close(partida[1]);
            ssize_t lidos = read(partida[0], &c, 1); // returns when the parent lets all go
            const QByteArray linha = Cripto("segredo").toLatin1() + '\n';
            lidos += write(canal[1], linha.constData(), linha.size());
            // _exit skips destructors, so a child does not delete the parent's temporary
            // directory. At the end of the pipe read gives 0, which leaves lidos equal to the
            // bytes written.
            _exit(lidos != linha.size());
        }
    }
    ::close(partida[0]);
    ::close(partida[1]);
    ::close(canal[1]);
    QFile saida;
    ASSERT_TRUE(saida.open(canal[0], QFile::ReadOnly, QFile::AutoCloseHandle));
    const QList<QByteArray> linhas = saida.readAll().trimmed().split('\n');
    while (wait(nullptr) > 0)
        ;
    EXPECT_EQ(linhas, QList<QByteArray>(Programas, Cripto("segredo").toLatin1()));

    const QDir config(pasta.filePath("escritorio/config"));
    const QFileInfoList arquivos = config.entryInfoList(QDir::Files | QDir::Hidden);
    ASSERT_EQ(arquivos.size(), 1);
    EXPECT_EQ(arquivos[0].permissions(), QFile::ReadOwner | QFile::WriteOwner | QFile::ReadUser | QFile::WriteUser);
}

TEST_F(Cipher, ADamagedKeyIsReportedAndKept)
{
    Cripto("x");
    const QDir config(pasta.filePath("escritorio/config"));
    QFile chave(config.filePath(config.entryList(QDir::Files)[0]));
    ASSERT_TRUE(chave.resize(10));
    DefinirPastaChave(config.path());
    EXPECT_THROW(Cripto("x"), Exception);
    // A new key in its place would make older secrets unreadable, so the short file must stay as
    // it is.
    EXPECT_EQ(chave.size(), 10);
}

TEST(AesSiv, PublishedVector)
{
    const auto hex = [](const char *texto) { return QByteArray::fromHex(texto); };
    const QByteArray chave = hex("fffefdfcfbfaf9f8f7f6f5f4f3f2f1f0f0f1f2f3f4f5f6f7f8f9fafbfcfdfeff");
    const QByteArray associado = hex("101112131415161718191a1b1c1d1e1f2021222324252627");
    const QByteArray texto = hex("112233445566778899aabbccddee");
    const QByteArray cifrado = hex("85632d07c6e8f37f950acd320a2ecc9340c02b9690c4dc04daef7f6afe5c");
    EXPECT_EQ(CifrarSIV(chave, associado, texto).toHex(), cifrado.toHex());
    EXPECT_EQ(DecifrarSIV(chave, associado, cifrado), texto);
    EXPECT_FALSE(DecifrarSIV(chave, {}, cifrado));
}
