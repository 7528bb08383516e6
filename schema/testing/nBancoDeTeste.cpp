/*
 * Gives each test its own database and plays other stations working on it. SetUp copies a ready
 * model into a temporary folder and connects nDMConexao to it through the checks of
 * AbrirBancoDoSistema; TearDown undoes connection, packages and user, which are shared by the
 * whole process. EmParalelo and CairNoMeio start a separate program on the same file, so its
 * transactions are truly foreign to the test's connection.
 */
#include "nBancoDeTeste.h"
#include "nBancoNovo.h"
#include "nDM.h"
#include "nPrograma.h"
#include <QFile>
#include <QStorageInfo>
#include <QProcess>

namespace {

/// The tests of a program have settings and keys of their own.
struct TnAmbiente {
    // Runs before main, as "ambiente" is a global object, so the folders are set before a test
    // asks for them. They are removed when the program ends.
    TnAmbiente()
    {
        for (const char *pasta : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"})
            qputenv(pasta, pastas.path().toUtf8());
    }
    QTemporaryDir pastas;
} const ambiente;

}

void BancoDeTeste::SetUp()
{
    ASSERT_TRUE(QFile::copy(QString(SUITE_BANCO_MODELO), Arquivo()));
    TnConfigBanco config;
    config.Banco = Arquivo();
    nDMConexao.Conectar(config, AbrirBancoDoSistema(config));
}

QString BancoDeTeste::ModeloDePasta()
{
    // A copy in memory costs a quarter of one on disk.
    const QStorageInfo memoria("/dev/shm");
    // Asks for more than 1 GiB free (1 << 30 bytes), else the copy goes to the ordinary temporary
    // folder.
    const bool cabe = memoria.isValid() && !memoria.isReadOnly() && memoria.bytesAvailable() > (int64_t(1) << 30);
    return (cabe ? "/dev/shm" : QDir::tempPath()) + "/suite Ação-XXXXXX"; // as people name theirs
}

void BancoDeTeste::AbrirPacotes(const QStringList &pacotes)
{
    // Set before the first one opens, so that TearDown also closes what was opened when a later
    // package raises.
    comPacotes = true;
    for (const QString &pacote : pacotes)
        AbrirPacote(pacote);
}

void BancoDeTeste::TearDown()
{
    // The order matters: the modules go first, then the connection, and only then the packages,
    // the last opened first, since objects may still need their code.
    if (comPacotes) {
        DestruirTodosDM();
        nDMConexao.Desconectar(); // a cache may be made of a plug-in's code
        while (!PacotesAbertos().isEmpty())
            FecharPacote(PacotesAbertos().last());
        Programa() = {};
    }
    nDMConexao.Desconectar();
    nDMConexao.CodigoUsuario = 0; // whoever was logged in leaves the next test to the administrator
}

Variant BancoDeTeste::Valor(const QString &sql, const VariantList &valores)
{
    TnSQLPreparado consulta = nDMConexao.Preparar(sql);
    consulta.Params(valores).Abrir();
    // Without a row the result is an empty Variant, not an error.
    return consulta.Buscar() ? consulta.Valor() : Variant();
}

void BancoDeTeste::CriarEmpresa(int empresa)
{
    // Town and street type may be there already from another company, hence "update or insert";
    // the company itself is a plain insert and needs a new number.
    Executar("update or insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC) values ('SC', 1, 1, 'Blumenau')");
    Executar("update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')");
    Executar("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (?, 'Aurora')", {empresa});
    Executar("insert into ESTAB (CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, "
             "SIGLAESTADO, CODIGOMUNIC, CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST) "
             "values (?, 1, 'Aurora', 'Aurora Ltda', 'Aurora', 2, '11.222.333/0001-81', 'SC', 1, 1, 'XV de Novembro', "
             "'2020-01-01', '2020-01-01', '2020-01-01')",
             {empresa});
}

void BancoDeTeste::EmParalelo(int estacoes, int vezes, const QString &sql) const
{
    std::vector<std::unique_ptr<QProcess>> processos;
    QProcessEnvironment semIdioma = QProcessEnvironment::systemEnvironment();
    semIdioma.insert("LC_ALL", "C"); // as on a machine that nobody has set up
    // All stations are started before the first is waited for; waiting within this loop would run
    // them one after another.
    for (int i = 1; i <= estacoes; ++i) {
        processos.push_back(std::make_unique<QProcess>());
        processos.back()->setProcessEnvironment(semIdioma);
        processos.back()->start(QString(SUITE_ESTACAO), {Arquivo(), QString::number(i), QString::number(vezes), sql});
    }
    for (const auto &processo : processos) {
        EXPECT_TRUE(processo->waitForFinished(120'000));
        EXPECT_EQ(processo->exitCode(), 0) << processo->readAllStandardError().toStdString();
    }
}

void BancoDeTeste::CairNoMeio(const QString &sql) const
{
    QProcess processo;
    // With 0 times the station runs the statement once, writes a line and waits inside its
    // transaction. That output shows that the statement is done, so the kill falls between it and
    // the commit.
    processo.start(QString(SUITE_ESTACAO), {Arquivo(), "1", "0", sql});
    EXPECT_TRUE(processo.waitForReadyRead(30'000)) << processo.readAllStandardError().toStdString();
    processo.kill();
    // The test goes on only when the process is gone.
    processo.waitForFinished();
}
