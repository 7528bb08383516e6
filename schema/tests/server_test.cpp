/*
 * Starts a real Firebird server in a temporary folder and on a free loopback port, for cases that
 * need one: a creation cut short, a user without rights, a server that falls silent. SetUp writes
 * the configuration, lets isql create the users, and only then starts the server and waits until
 * it answers; TearDown kills it. The last test does without that server and checks that the key
 * for stored secrets is the one the database expects.
 */
#include "nBancoDeTeste.h"
#include "nBancoNovo.h"
#include "nCripto.h"
#include <QElapsedTimer>
#include <QProcess>
#include <QThread>
#include <csignal>
#include <netinet/in.h>
#include <unistd.h>

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// The port in the address stays 0, so the system picks a free one and getsockname reads it back.
// The socket is closed so that the server can bind that port itself.
int PortaLivre()
{
    const int soquete = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in endereco{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t tamanho = sizeof endereco;
    EXPECT_EQ(bind(soquete, reinterpret_cast<sockaddr *>(&endereco), tamanho), 0);
    getsockname(soquete, reinterpret_cast<sockaddr *>(&endereco), &tamanho);
    close(soquete);
    return ntohs(endereco.sin_port);
}

/// A server with a folder and port of its own. DONA may create databases, VISITA has no rights.
struct Servidor : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        config = {.Servidor = "127.0.0.1", .Porta = PortaLivre(), .Banco = "escritorio", .Usuario = "DONA", .Senha = "senha1"};
        QDir(pasta.path()).mkdir("intl");
        // The server gets this folder as its FIREBIRD and looks there for the character set
        // module. The copy comes from the FIREBIRD of the test's own environment, which must be
        // set.
        QFile::copy(qEnvironmentVariable("FIREBIRD") + "/intl/libfbintl.so", pasta.filePath("intl/libfbintl.so"));
        Gravar("firebird.conf",
               QString("RemoteBindAddress = 127.0.0.1\nRemoteServicePort = %1\nSecurityDatabase = %2\n")
                   .arg(config.Porta)
                   .arg(pasta.filePath("usuarios.fdb")));
        Gravar("databases.conf", "escritorio = " + pasta.filePath("escritorio.fdb") + '\n');
        Gravar("usuarios.sql",
               QString("create database '%1'; create user DONA password 'senha1'; create user VISITA password 'senha2'; commit;"
                       "grant create database to user DONA; commit;\n")
                   .arg(pasta.filePath("usuarios.fdb")));
        QProcessEnvironment ambiente = QProcessEnvironment::systemEnvironment();
        for (const char *nome : {"FIREBIRD", "FIREBIRD_LOCK", "FIREBIRD_TMP"})
            ambiente.insert(nome, pasta.path());
        processo.setProcessEnvironment(ambiente);
        // Must finish before the server starts, which needs the users. With -bail a failed
        // statement ends the script with an exit code other than 0.
        processo.start("isql-fb", {"-user", "SYSDBA", "-bail", "-input", pasta.filePath("usuarios.sql")});
        ASSERT_TRUE(processo.waitForFinished(60'000));
        ASSERT_EQ(processo.exitCode(), 0) << processo.readAllStandardError().toStdString();
        processo.start("/usr/sbin/firebird", QStringList());
        for (int vez = 0; vez < 300 && !Atende(); ++vez)
            QThread::msleep(100);
    }
    void TearDown() override
    {
        BancoDeTeste::TearDown();
        processo.kill();
        processo.waitForFinished();
    }
    bool Atende() const
    {
        try {
            return AbrirBanco(config) != nullptr;
        } catch (const EDatabaseError &erro) {
            // A reply that the database doesn't exist is still a reply, and the one to expect in
            // SetUp, where escritorio.fdb isn't created yet.
            return BancoNaoExiste(erro);
        }
    }
    void Gravar(const QString &nome, const QString &texto) const
    {
        QFile arquivo(pasta.filePath(nome));
        ASSERT_TRUE(arquivo.open(QIODevice::WriteOnly));
        arquivo.write(texto.toUtf8());
    }
    QTemporaryDir pasta;
    QProcess processo;
    TnConfigBanco config;
};

}

TEST_F(Servidor, AnOrdinaryUserCreatesTheDatabaseWholeOrNotAtAllAndWorksOnIt)
{
    EXPECT_THROW(CriarBancoDoSistema(config, [](int feitos, int) { feitos < 20 ? void() : Abort(); }), EAbort);
    EXPECT_FALSE(QFile::exists(pasta.filePath("escritorio.fdb")));

    { // as a station leaves it that loses its power meanwhile
        const auto cortado = CriarBanco(config);
        // This table is the mark by which AbrirBancoDoSistema knows an unfinished creation.
        cortado->Preparar("create table CRIACAOINCOMPLETA (X integer)")->Executar(ntEscrita);
        cortado->Efetivar(ntEscrita);
    }
    EXPECT_THROW(AbrirBancoDoSistema(config), EBancoIncompleto);

    config.LimiteEspera = 0;
    // The unfinished database gives way to a new one here, whereas the complete one is refused
    // below and keeps its row in ESTAB.
    nDMConexao.Conectar(config, CriarBancoDoSistema(config));
    CriarEmpresa();
    EXPECT_THAT([&] { CriarBancoDoSistema(config); }, ThrowsMessage<EDatabaseError>(HasSubstr("já existe")));
    EXPECT_EQ(Valor("select count(*) from ESTAB").AsInteger(), 1);

    config.Usuario = "VISITA";
    config.Senha = "senha2";
    EXPECT_THAT([&] { AbrirBancoDoSistema(config); }, ThrowsMessage<EDatabaseError>(HasSubstr("não tem direitos")));
}

TEST_F(Servidor, APostOnASilentLineIsGivenUpAndKeepsWhatWasTyped)
{
    nDMConexao.Conectar(config, CriarBanco(config));
    Executar("create table T (ID integer not null primary key)");
    config.LimiteEspera = 3;
    nDMConexao.Conectar(config);
    const auto linhas = nDMConexao.ExecuteQuery("select ID from T");
    // ApplyUpdates gives nonzero on failure; the exception carries its message out through Post.
    linhas->OnGravar = [](TnClientDataSet &dados) { dados.ApplyUpdates() ? throw Exception(dados.UltimoErro) : void(); };
    linhas->Append();
    (*linhas)["ID"] = 7;

    // SIGSTOP freezes the server but leaves the connection open, so the client gets neither an
    // answer nor a hang-up and has to give up by its own limit.
    kill(pid_t(processo.processId()), SIGSTOP);
    QElapsedTimer relogio;
    relogio.start();
    EXPECT_THAT([&] { linhas->Post(); }, ThrowsMessage<Exception>(HasSubstr("deixou de responder")));
    EXPECT_LT(relogio.elapsed(), 30'000);
    EXPECT_TRUE(nDMConexao.Perdida());
    kill(pid_t(processo.processId()), SIGCONT);

    nDMConexao.Reconectar();
    // The row is still in the dataset, so Post sends it again. The primary key would refuse it had
    // the first attempt been stored.
    linhas->Post();
    EXPECT_EQ(Valor("select ID from T").AsInteger(), 7);
}

using ChaveDosSegredos = BancoDeTeste;

TEST_F(ChaveDosSegredos, AStationWithAnotherKeyOrNoneIsToldWhatToCopyAndMakesNone)
{
    const QTemporaryDir primeira, segunda;
    DefinirPastaChave(primeira.path());
    ConferirChaveDosSegredos(nDMConexao);
    const QString guardada = Cripto("senha");

    DefinirPastaChave(segunda.path());
    const auto conferir = [] { ConferirChaveDosSegredos(nDMConexao); };
    EXPECT_THAT(conferir, ThrowsMessage<Exception>(HasSubstr(primeira.filePath("secrets.key").toStdString())));
    EXPECT_THROW(DeCripto(guardada), Exception);
    // Neither the check nor the decryption may make a key. Cripto does make one below, and the
    // message changes from what to copy to a key that isn't the database's.
    EXPECT_FALSE(QFile::exists(ArquivoDaChave()));
    Cripto("outra");
    EXPECT_THAT(conferir, ThrowsMessage<Exception>(HasSubstr("não é a do banco")));

    // QFile::copy doesn't overwrite, so the wrong key has to go first.
    QFile::remove(ArquivoDaChave());
    QFile::copy(primeira.filePath("secrets.key"), ArquivoDaChave());
    conferir();
    EXPECT_EQ(DeCripto(guardada), "senha");
    // The folder setting outlives the test, while both temporary folders are removed at its end.
    DefinirPastaChave({});
}
