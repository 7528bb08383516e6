// Any ODBC driver serves to try the way to Oracle and SQL Server.
#include "nClientDataSet.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nUtilDB.h"
#include <QCoreApplication>
#include <QDirIterator>
#include <QFileInfo>
#include <QTemporaryDir>

namespace {

// Opens a new SQLite file through ODBC for each test and creates the table NOTA in it. The tests
// use the same connection class and helpers as the other databases, passing conexao explicitly.
class BancoODBC : public ::testing::Test {
protected:
    void SetUp() override
    {
        config.Tipo = OpenOdbc;
        // Looks through the subfolders because the library path differs between systems; if there
        // are several matches, the last one is used.
        for (QDirIterator busca("/usr/lib", {"libsqlite3odbc.so"}, QDir::Files, QDirIterator::Subdirectories); busca.hasNext();)
            config.Driver = busca.next();
        config.Banco = pasta.filePath("origem.db");
        config.Usuario.clear();
        if (!QFileInfo::exists(config.Driver))
            GTEST_SKIP() << "the package libsqliteodbc is not installed";
        conexao.Conectar(config);
        conexao.ExecutarSQLDireto(
            "create table NOTA (NUMERO integer primary key, NOME varchar(20), VALOR numeric(9,2), DATA date, QUANDO timestamp, PESO double, FOTO blob)");
    }
    int64_t Quantas() { return PegarQtdRegistro("NOTA", {}, {}, conexao); }

    // QCoreApplication keeps referring to argumentos and lista, so they are declared before it and
    // outlive it. In the same way pasta comes before conexao, so the connection is closed before
    // its folder is deleted.
    int argumentos = 1;
    char programa[5] = "test";
    char *lista[2] = {programa, nullptr};
    QCoreApplication aplicacao{argumentos, lista};
    QTemporaryDir pasta;
    TnConfigBanco config;
    TnDMConexao conexao;
};

}

TEST_F(BancoODBC, ValuesComeBackAsTheyWent)
{
    // The length is given because the text starts with a zero byte, where a plain C string would
    // end.
    const QByteArray foto("\0\xFF jpeg", 7);
    const TDateTime quando = EncodeDateTime(2024, 12, 31, 23, 59, 58);
    EXPECT_EQ(InsertRegistro("NOTA", "NUMERO, NOME, VALOR, DATA, QUANDO, PESO, FOTO",
                             {7, "João D'Ávila", 1234.56, EncodeDate(2024, 2, 29), quando, 0.1, foto}, conexao),
              1);
    InsertRegistro("NOTA", "NUMERO, NOME", {8, {}}, conexao);
    // :N and :n are one parameter, so a single value fills both places.
    const auto notas = ExecutarSQL("select * from NOTA where NUMERO >= :N and :n > 0 order by NUMERO", {7}, conexao);
    EXPECT_EQ((*notas)["NOME"].AsString(), "João D'Ávila");
    EXPECT_EQ((*notas)["VALOR"].AsFloat(), 1234.56);
    EXPECT_EQ((*notas)["DATA"].AsDateTime(), EncodeDate(2024, 2, 29));
    EXPECT_EQ((*notas)["QUANDO"].AsDateTime(), quando);
    EXPECT_EQ((*notas)["PESO"].AsFloat(), 0.1);
    EXPECT_EQ((*notas)["FOTO"].AsBytes(), foto);
    // Moves to row 8, so the next check reads the name that was sent as null.
    EXPECT_TRUE(notas->FindKey({8}));
    EXPECT_TRUE((*notas)["NOME"].IsNull());
}

TEST_F(BancoODBC, TransactionsNest)
{
    conexao.StartTransaction();
    InsertRegistro("NOTA", "NUMERO", {1}, conexao);
    conexao.StartTransaction();
    InsertRegistro("NOTA", "NUMERO", {2}, conexao);
    EXPECT_EQ(Quantas(), 2);
    // Undoes only the inner level: row 2 goes and row 1 stays pending in the outer one.
    conexao.RollBack();
    EXPECT_EQ(Quantas(), 1);
    // A failed insert must not spoil the open transaction; the Commit below still saves row 1.
    EXPECT_THROW(InsertRegistro("NOTA", "NUMERO", {1}, conexao), EDatabaseError);
    conexao.Commit();
    conexao.StartTransaction();
    InsertRegistro("NOTA", "NUMERO", {3}, conexao);
    conexao.RollBack();
    // Counting through a new connection shows what was really saved: row 1, but not row 3.
    conexao.Reconectar();
    EXPECT_EQ(Quantas(), 1);
}

TEST_F(BancoODBC, ADatabaseThatCantBeOpenedIsNamed)
{
    // SQLite creates a missing file but not a missing folder, so opening this path fails.
    config.Banco = pasta.filePath("nada/origem.db");
    try {
        AbrirBanco(config);
        ADD_FAILURE();
    } catch (const EDatabaseError &erro) {
        EXPECT_TRUE(erro.Message().contains(config.Banco)) << erro.what();
    }
}
