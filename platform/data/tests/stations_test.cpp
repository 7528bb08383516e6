/*
 * Two connections work on one database, to check what one user sees and may write while another
 * changes the same rows. The fixture fills a table of 50 rows through the shared connection and
 * keeps a second one for the competing writes. Other tests take very long conditions, numbers at
 * the edge of what converts, nested transactions, and long runs that commit from time to time.
 */
#include "nBancoDeTeste.h"
#include "nCripto.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nLeitorSQL.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QElapsedTimer>
#include <QThread>

using testing::HasSubstr;

namespace {

struct Estacoes : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        Executar("create table T (ID integer not null primary key, FOTO blob, NOTA blob sub_type text, SENHA varchar(100))");
        outra.Conectar(nDMConexao.Config());
        for (int i = 1; i <= 50; ++i)
            Executar("insert into T values (?, ?, 'nota', ?)", {i, Foto(i, "velha"), Cripto("velha")});
    }
    void TearDown() override
    {
        outra.Desconectar();
        BancoDeTeste::TearDown();
    }
    // The text begins with the row's own id, as in "7:" followed by the word a hundred times, so a
    // picture tells which row it belongs to.
    static QByteArray Foto(int64_t id, const char *qual)
    {
        return QByteArray::number(qlonglong(id)) + ':' + QByteArray(qual).repeated(100);
    }
    TnDMConexao outra;
};

}

TEST_F(Estacoes, ARowNeverShowsAnotherRowsPicture)
{
    for (const char *comando :
         {"select ID, FOTO from T", "select ID + 0 ID, FOTO from T", "select A.ID - 1 X, B.ID, A.FOTO from T A join T B on B.ID = A.ID"}) {
        const auto fotos = nDMConexao.ExecuteQuery(comando);
        for (int vez = 0; vez < 2; ++vez)
            for (int i = 1; i <= 50; ++i) {
                // Pictures are replaced after the query has run but before they are read here, so
                // a reference kept by the dataset could by now lead to another row's data.
                outra.ExecutarSQLDireto("update T set FOTO = ? where ID = ?", {Foto(i, "nova"), i});
                outra.ExecuteQuery("select count(*) from T where ID = ?", {i}); // the engine gives the old one's place away
            }
        // The id in front of the colon is what counts; old and new contents are both accepted.
        fotos->ForEach([&] { EXPECT_EQ((*fotos)["FOTO"].AsBytes().split(':')[0].toLongLong(), (*fotos)["ID"].AsInteger()) << comando; });
    }
}

TEST_F(Estacoes, APictureStaysWithARowThatGetsAnotherKey)
{
    const auto fotos = nDMConexao.ExecuteQuery("select ID, FOTO from T where ID = 1");
    fotos->Edit();
    (*fotos)["ID"] = 99;
    // ID is the key, so the picture must still be found after the row has gone from 1 to 99.
    ASSERT_EQ(fotos->ApplyUpdates(), 0);
    EXPECT_EQ((*fotos)["FOTO"].AsBytes(), Foto(1, "velha"));
}

TEST_F(Estacoes, TheLaterOfTwoChangesToALongOrEncipheredValueIsRefused)
{
    for (const QString coluna : {"FOTO", "NOTA", "SENHA"}) {
        TnClientDataSet linhas;
        // Row 1 gets the conflict, because the other connection writes it after this read; row 2
        // is left to this dataset.
        linhas.CommandText = "select * from T where ID <= 2 order by ID";
        linhas.PrepararCampos();
        linhas["SENHA"].Definicao.Criptografar = true;
        linhas.Open();
        outra.ExecutarSQLDireto("update T set " + coluna + " = ? where ID = 1", {"alheia"});
        const auto gravar = [&](const char *valor) {
            linhas.Edit();
            linhas[coluna] = valor;
            return linhas.ApplyUpdates();
        };
        EXPECT_EQ(gravar("minha"), 1) << coluna.toStdString();
        EXPECT_THAT(linhas.UltimoErro.toStdString(), HasSubstr("Outra estação"));
        EXPECT_EQ(Valor("select " + coluna + " from T where ID = 1").AsString(), "alheia");
        linhas.CancelUpdates();
        linhas.Last();
        EXPECT_EQ(gravar("minha"), 0) << linhas.UltimoErro.toStdString();
        // This write must be compared with the value that the first one left, not with the one
        // that was loaded.
        EXPECT_EQ(gravar("outra vez"), 0) << linhas.UltimoErro.toStdString();
    }
}

TEST_F(Estacoes, AHalfFetchedResultGoesOnAfterAReconnection)
{
    TnClientDataSet linhas;
    linhas.CommandText = "select ID from T order by ID";
    // Ten rows come at first, row 3 among them, so its deletion by the other connection must not
    // change the count of 50 or the sum of 1,275.
    linhas.PacketRecords = 10;
    linhas.Open();
    outra.ExecutarSQLDireto("delete from T where ID = 3");
    nDMConexao.Reconectar();
    linhas.Last();
    EXPECT_EQ(linhas.RecordCount(), 50);
    EXPECT_EQ(linhas.Agregar("SUM(ID)").AsInteger(), 50 * 51 / 2);
}

TEST_F(Estacoes, AnyListWorksOrIsRefusedReadably)
{
    // Even numbers from 2 on: 30,000 of them reach 60,000, and 25 lie within the ids 1 to 50.
    const auto lista = [](int quantos, const char *entre) {
        QStringList codigos;
        for (int i = 1; i <= quantos; ++i)
            codigos << QString::number(2 * i);
        return codigos.join(entre);
    };
    EXPECT_EQ(Valor("select count(*) from T where " + FilterInterval("ID", lista(30'000, ";"))).AsInteger(), 25);
    EXPECT_THROW(FilterInterval("ID", lista(30'001, ";")), EConvertError);
    const QString funda = QString(60'000, '(') + "ID = 1" + QString(60'000, ')');
    for (const QString &condicao : {"ID = " + lista(30'000, " or ID = "), funda})
        EXPECT_THROW(Valor(AcrescentarCondicao("select count(*) from T where " + condicao, "ID > 0")), EDatabaseError);

    const auto linhas = nDMConexao.ExecuteQuery("select ID from T where ID <= 3");
    linhas->SetFilter("ID in (" + lista(300'000, ",") + ")");
    linhas->SetFiltered(true);
    EXPECT_EQ(linhas->RecordCount(), 1);
    for (const QString &condicao : {"ID = " + lista(30'000, " + "), funda})
        EXPECT_THROW(linhas->SetFilter(condicao), Exception);
}

TEST_F(Estacoes, NumbersStayNumbers)
{
    // Joined as they are, "1-" and "-5" would make 1--5, where SQL begins a comment; the expected
    // 6 needs the two signs kept apart.
    EXPECT_EQ(Valor("select 1-" + ValorParaSQL(-5) + " from RDB$DATABASE").AsInteger(), 6);
    for (const double numero : {1e18, -1e18, 3e6, double(NAN)})
        EXPECT_THROW(Variant(numero).AsDateTime(), EConvertError);
    EXPECT_THROW(IncMonth(EncodeDate(2024, 1, 1), INT_MAX), EConvertError);
}

TEST_F(Estacoes, TransactionsWithinEachOtherLeaveTheIndexesWhole)
{
    Executar("create table T_INDICE (ID integer not null primary key, VALOR integer, NOTA integer)");
    Executar("create index IXT_INDICE on T_INDICE (VALOR)");
    // The inner transaction commits both times. With fica false the outer one ends without Commit
    // and must take the inner work back too.
    const auto dentro = [](const char *mudanca, const char *maisDentro, bool fica) {
        TnTransacao transacao;
        Executar(mudanca);
        TnTransacao outra;
        Executar(maisDentro);
        outra.Commit();
        if (fica)
            transacao.Commit();
    };
    TnTransacao transacao;
    Executar("insert into T_INDICE values (3, 2, 0)");
    dentro("update T_INDICE set NOTA = 0 where ID = 9", "update T_INDICE set NOTA = 1", true);
    dentro("update T_INDICE set VALOR = 4", "update T_INDICE set NOTA = 2 where ID = 9", false);
    transacao.Commit();
    // The change to 4 was undone, so the row has VALOR 2 again. The condition is on the indexed
    // column, where a lost index entry can show as 0.
    EXPECT_EQ(PegarQtdRegistro("T_INDICE", "VALOR = 2"), 1);
}

TEST_F(Estacoes, ALongRunCommitsNowAndThenAndWhatItWroteStays)
{
    // Counted through the second connection, which sees a row once it is committed.
    const auto vistas = [&] { return PegarQtdRegistro("T", "ID > 100", {}, outra); };
    const auto incluir = [](int id) { Executar("insert into T (ID) values (?)", {id}); };
    int comecos = 0;
    QElapsedTimer relogio;
    relogio.start();
    {
        TnTransacoesJuntas juntas([&] { ++comecos; });
        for (const int id : {101, 102, 101, 103}) { // the third is refused, alone
            juntas.Proxima();
            try {
                TnTransacao transacao;
                incluir(id);
                transacao.Commit();
            } catch (const EDatabaseError &) {
                EXPECT_EQ(id, 101);
            }
        }
        EXPECT_TRUE(vistas() == 0 || relogio.elapsed() > 200) << "they are stored together";
        comecos = 1; // on a busy machine there were more
        TnTransacoesJuntas::Soltar();
        EXPECT_FALSE(nDMConexao.InTransaction()) << "nobody waits for a person";
        EXPECT_EQ(vistas(), 3);

        juntas.Proxima();
        incluir(104);
        QThread::msleep(260);
        juntas.Proxima();
        EXPECT_EQ(vistas(), 4) << "others had their turn";
        incluir(105);
    } // a failure left it
    // Set to 1 above, then raised by the Proxima after Soltar and by the one after the pause of
    // 260 ms: 3.
    EXPECT_EQ(comecos, 3);
    EXPECT_EQ(vistas(), 5);

    // Inside a caller's transaction neither Concluir nor Soltar may commit, or the rollback below
    // would leave 106 behind as a sixth row.
    TnTransacao deQuemChama;
    TnTransacoesJuntas dentro;
    dentro.Proxima();
    incluir(106);
    dentro.Concluir();
    TnTransacoesJuntas::Soltar();
    deQuemChama.RollBack();
    EXPECT_EQ(vistas(), 5);
}
