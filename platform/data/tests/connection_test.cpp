/*
 * Exercises the connection to a real Firebird database and the way a TnClientDataSet writes its
 * log back to a table. SetUp adds a parent and a child table with named constraints, and one
 * parent row that the counts start from. Statements run through the shared nDMConexao, while a
 * second TnDMConexao plays another station where a change has to come from outside. Other tests
 * run statements in parallel, cut them off, or open files that can't be used. The last one needs
 * no database, only a socket that never answers.
 */
#include "nBancoDeTeste.h"
#include "nExcecoes.h"
#include <QDir>
#include <QFile>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QTemporaryDir>
#include <fcntl.h>
#include <netinet/in.h>
#include <unistd.h>

namespace {

/// Tables of the test's own, beside those of the system.
class Conexao : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        // The constraints have names because the tests look for these in the error messages.
        Executar("create table T_PAI (ID integer not null constraint PKT_PAI primary key, NOME varchar(20), VALOR numeric(9,2), "
                 "QUANDO timestamp, OBS blob sub_type text, FOTO blob, PESO double precision, SIGLA char(4))");
        Executar("create table T_FILHO (ID integer not null primary key, PAI integer constraint FKT_PAI references T_PAI, COR varchar(5))");
        Executar("create unique index IXT_COR on T_FILHO (COR)");
        Executar("insert into T_PAI (ID, NOME, VALOR) values (1, 'Ana', 10)");
    }
    // Counts through the shared connection, so rows of its open transaction are included.
    static int Quantos(const QString &tabela = "T_PAI") { return int(Valor("select count(*) from " + tabela).AsInteger()); }
};

}

TEST_F(Conexao, EveryTypeComesBackAsItWent)
{
    // Has 110,000 characters, more than one blob segment can carry, so it must be written and read
    // in pieces. The dash, the curly quotes and the euro sign are outside Latin-1.
    const QString texto = QString("ação – “€”\n").repeated(10'000);
    // The length is given because the data begins with a zero byte, which would otherwise end it
    // at once.
    const QByteArray foto("\0\xFF\x01 jpeg", 8);
    const TDateTime quando = EncodeDateTime(2024, 12, 31, 23, 59, 59, 999);
    Executar("update T_PAI set NOME = :N, VALOR = :V, QUANDO = :Q, OBS = :O, FOTO = :F, PESO = :P, SIGLA = :S where ID = 1",
             {"João", 1234567.885, quando, texto, foto, 0.1, "SC"});
    const auto cds = nDMConexao.ExecuteQuery("select * from T_PAI");
    EXPECT_EQ((*cds)["NOME"].AsString(), "João");
    // The half cent is rounded up, to two places as in the column.
    EXPECT_EQ((*cds)["VALOR"].AsFloat(), 1234567.89);
    EXPECT_EQ((*cds)["QUANDO"].AsDateTime(), quando);
    EXPECT_EQ((*cds)["OBS"].AsString(), texto);
    EXPECT_EQ((*cds)["FOTO"].AsBytes(), foto);
    EXPECT_EQ((*cds)["PESO"].AsFloat(), 0.1);
    // The engine fills a char(4) up with blanks, and these must not reach the program.
    EXPECT_EQ((*cds)["SIGLA"].AsString(), "SC");
    // The size is in characters, as declared, whatever number of bytes a character takes.
    EXPECT_EQ((*cds)["NOME"].Size, 20);
}

TEST_F(Conexao, WhatAColumnCantHoldIsRefusedInReadableWords)
{
    // The fragments show what a message must tell: the letter that doesn't fit, the length found
    // (21 characters for a column of 20), or the kind of value expected. 12345678901 has eleven
    // digits before the point, where numeric(9,2) declares seven. 30 February looks like a date
    // but isn't one.
    const struct {
        const char *coluna;
        Variant valor;
        const char *mensagem;
    } casos[] = {
        {"NOME", "Жанна", "Ж"},         {"NOME", "12345678901234567890X", "21 caracteres"}, {"VALOR", 12345678901.0, "grande demais"},
        {"ID", "x", "não é um número"}, {"QUANDO", "30/02/2024", "não é uma data"},
    };
    for (const auto &caso : casos) {
        try {
            Executar(QString("update T_PAI set %1 = :V").arg(caso.coluna), {caso.valor});
            ADD_FAILURE() << caso.mensagem;
        } catch (const Exception &erro) {
            EXPECT_TRUE(erro.Message().contains(caso.mensagem)) << erro.what();
        }
    }
    // None of the refused statements may have changed the row.
    EXPECT_EQ(Valor("select NOME from T_PAI"), Variant("Ana"));
    // A parameter without a value is an error; it isn't taken as null.
    EXPECT_THROW(Executar("update T_PAI set NOME = :A", {}), EDatabaseError);
    // A letter and its accent, as some systems send them, are one character here.
    Executar("update T_PAI set NOME = :N", {"Jose\u0301"});
    EXPECT_EQ(Valor("select NOME from T_PAI"), Variant("José"));
}

TEST_F(Conexao, RefusalsTellTheirKindAndTheConstraint)
{
    // A missing parent is reported with the column and value that have none, PAI = 7, so that the
    // user can find it. A missing required value has no kind of its own and comes as Outro.
    const struct {
        const char *sql;
        EDatabaseError::Tipo tipo;
        const char *nome;
    } casos[] = {
        {"insert into T_PAI (ID) values (1)", EDatabaseError::ChavePrimaria, "PKT_PAI"},
        {"insert into T_FILHO (ID, PAI) values (1, 7)", EDatabaseError::ChaveEstrangeira, "(PAI = 7). (FKT_PAI,"},
        {"delete from T_PAI", EDatabaseError::ChaveEstrangeira, "FKT_PAI"},
        {"insert into T_FILHO (ID, COR) values (3, 'azul')", EDatabaseError::IndiceUnico, "IXT_COR"},
        {"insert into T_PAI (NOME) values ('x')", EDatabaseError::Outro, "obrigatório"},
    };
    // This child makes two of the cases fail: it holds on to parent 1 and already uses the colour
    // azul.
    Executar("insert into T_FILHO (ID, PAI, COR) values (2, 1, 'azul')");
    // All refusals happen inside one transaction, where each must undo its own statement and
    // nothing else.
    nDMConexao.StartTransaction();
    for (const auto &caso : casos) {
        try {
            Executar(caso.sql);
            ADD_FAILURE() << caso.sql;
        } catch (const EDatabaseError &erro) {
            EXPECT_EQ(erro.Erro, caso.tipo) << erro.what();
            EXPECT_TRUE(erro.Message().contains(caso.nome)) << erro.what();
        }
    }
    Executar("insert into T_PAI (ID) values (5)"); // the transaction is still usable
    nDMConexao.Commit();
    EXPECT_EQ(Quantos(), 2);
}

TEST_F(Conexao, AnInnerRollbackUndoesItsOwnLevelOnly)
{
    nDMConexao.StartTransaction();
    Executar("insert into T_PAI (ID) values (2)");
    nDMConexao.StartTransaction();
    Executar("insert into T_PAI (ID) values (3)");
    nDMConexao.StartTransaction();
    Executar("insert into T_PAI (ID) values (4)");
    // Hands row 4 over to the second level and doesn't make it permanent: the RollBack that
    // follows takes 3 and 4 away together.
    nDMConexao.Commit();
    EXPECT_EQ(Quantos(), 4) << "reads see the open transaction";
    nDMConexao.RollBack();
    EXPECT_EQ(Quantos(), 2);
    // Only the outermost Commit writes for good, here row 2.
    nDMConexao.Commit();
    nDMConexao.RollBack(); // harmless: nothing is open
    EXPECT_EQ(Quantos(), 2);

    nDMConexao.StartTransaction();
    nDMConexao.StartTransaction();
    Executar("insert into T_PAI (ID) values (6)");
    // Makes row 6 permanent although two levels are open, then opens both again. The first
    // RollBack therefore undoes 7 and the second 8, which leaves 1, 2 and 6. With only one level
    // reopened, 8 would have stayed.
    nDMConexao.ForceCommitStartTransaction();
    Executar("insert into T_PAI (ID) values (7)");
    nDMConexao.RollBack();
    Executar("insert into T_PAI (ID) values (8)");
    nDMConexao.RollBack();
    EXPECT_EQ(Quantos(), 3);
}

TEST_F(Conexao, AppliedChangesReachTheirTable)
{
    TnClientDataSet cds;
    // FILHOS is computed and OBS is a blob. Applying has to leave the first out and still write
    // the second.
    cds.CommandText =
        "select p.ID, p.NOME, p.VALOR, p.OBS, (select count(*) from T_FILHO f where f.PAI = p.ID) FILHOS from T_PAI p order by p.ID";
    cds.Open();
    cds.Edit();
    // The key itself changes, so the row has to be looked for under its old ID, 1.
    cds["ID"] = 10;
    cds["VALOR"].Clear();
    cds["OBS"] = "texto longo";
    cds.Post();
    cds.AppendRecord({2, "Bia", 7.5});
    // The result is the number of refused rows, so 0 means that everything was written and the log
    // is empty.
    EXPECT_EQ(cds.ApplyUpdates(), 0) << cds.UltimoErro.toStdString();
    EXPECT_EQ(cds.ChangeCount(), 0);
    EXPECT_TRUE(Valor("select VALOR from T_PAI where ID = 10").IsNull());
    EXPECT_EQ(Valor("select OBS from T_PAI where ID = 10"), Variant("texto longo"));
    EXPECT_EQ(Valor("select VALOR from T_PAI where ID = 2"), Variant(7.5));

    // Somebody else changed the same value in the meantime: it isn't overwritten.
    Executar("update T_PAI set VALOR = 99 where ID = 2");
    // The cursor still holds 7.5 as the old value while the table has 99, and this difference is
    // what gives the conflict away.
    cds.Edit();
    cds["VALOR"] = 8;
    cds.Post();
    EXPECT_EQ(cds.ApplyUpdates(), 1);
    EXPECT_TRUE(cds.UltimoErro.contains("Outra estação"));
    // A refused change stays in the log until it is applied or cancelled.
    EXPECT_EQ(cds.ChangeCount(), 1);
    // Cancelling comes first, so that Refresh reads the table with no pending change in the way.
    cds.CancelUpdates();
    cds.Refresh();
    EXPECT_EQ(cds["VALOR"].AsFloat(), 99);
    EXPECT_EQ(cds["ID"].AsInteger(), 2);

    // Nor is it deleted unseen, whichever of its values is another one; but for what this program has changed itself.
    TnDMConexao outra;
    // A connection of its own, because what goes through nDMConexao counts as this program's
    // change and wouldn't be a conflict.
    outra.Conectar(nDMConexao.Config());
    for (const char *mudanca : {"VALOR = 100", "NOME = null", "OBS = 'visto'"}) {
        outra.ExecutarSQLDireto(QString("update T_PAI set %1 where ID = 2").arg(mudanca));
        cds.Delete();
        EXPECT_EQ(cds.ApplyUpdates(), 1) << mudanca;
        cds.CancelUpdates();
        cds.Refresh();
        // The row was deleted and brought back, so the cursor has to be placed on it again for the
        // next round.
        cds.Locate("ID", 2);
    }
    // The same kinds of change as above, but through the program's own connection, so this
    // deletion goes through.
    Executar("update T_PAI set VALOR = 101, OBS = null where ID = 2");
    cds.Delete();
    EXPECT_EQ(cds.ApplyUpdates(), 0);
    EXPECT_EQ(Quantos(), 1);
}

TEST_F(Conexao, ARowThatNobodyTouchedIsDeletedWhateverItHolds)
{
    Executar("create table T_TUDO (ID integer not null constraint PKT_TUDO primary key, TEXTO varchar(20), SIGLA char(4), HORA time, "
             "DIA date, QUANDO timestamp, VALOR numeric(18,6), PESO double precision, LEVE float, GRANDE bigint, OBS blob sub_type text, "
             "FOTO blob, ATIVO boolean)");
    // Each text is the middle of an insert: a column, then its value, with the last bracket added
    // below. The values are those that may come back a little different from what is stored, such
    // as blanks at the end, times finer than a millisecond, or 1/3. Comparing them with the table
    // must not report a change that nobody made.
    const char *const valores[] = {"TEXTO) values (1, 'Ana  '",
                                   "TEXTO) values (1, ''",
                                   "TEXTO) values (1, '  x'",
                                   "SIGLA) values (1, 'SC'",
                                   "SIGLA) values (1, ''",
                                   "HORA) values (1, '08:30:15.1234'",
                                   "DIA) values (1, '0001-01-01'",
                                   "QUANDO) values (1, '2026-12-27 05:30:15.9999'",
                                   "QUANDO) values (1, '1850-12-27 05:30:15.0001'",
                                   "QUANDO) values (1, current_timestamp",
                                   "VALOR) values (1, 123456789.123457",
                                   "VALOR) values (1, -0.000001",
                                   "PESO) values (1, 1e0 / 3",
                                   "PESO) values (1, 1.7e308",
                                   "LEVE) values (1, 0.1",
                                   "GRANDE) values (1, 9223372036854775807",
                                   "OBS) values (1, ''",
                                   "OBS) values (1, 'a' || ascii_char(13) || ascii_char(10) || ' '",
                                   "FOTO) values (1, x'00FF'",
                                   "ATIVO) values (1, true"};
    TnDMConexao colega;
    colega.Conectar(nDMConexao.Config());
    TnClientDataSet cds;
    cds.Conexao = &nDMConexao;
    cds.CommandText = "select * from T_TUDO";
    for (const char *valor : valores) {
        // Written by the other station, so the program knows of the row only what it reads.
        colega.ExecutarSQLDireto(QString("insert into T_TUDO (ID, %1)").arg(valor));
        cds.Active() ? cds.Refresh() : cds.Open();
        ASSERT_EQ(cds.RecordCount(), 1);
        cds.Delete();
        EXPECT_EQ(cds.ApplyUpdates(), 0) << valor << ": " << cds.UltimoErro.toStdString();
        cds.CancelUpdates();
        // The table must be empty again, as each round inserts ID 1.
        Executar("delete from T_TUDO");

        colega.ExecutarSQLDireto(QString("insert into T_TUDO (ID, %1)").arg(valor));
        cds.Refresh();
        cds.Edit();
        // Takes the column's name from the text before the first bracket, as TEXTO from "TEXTO)
        // values (1, ''". Clearing it compares the old value in an update, as the deletion above
        // does for a whole row.
        cds[QString(valor).section(u')', 0, 0)].Clear();
        cds.Post();
        EXPECT_EQ(cds.ApplyUpdates(), 0) << valor << ": " << cds.UltimoErro.toStdString();
        cds.CancelUpdates();
        Executar("delete from T_TUDO");
    }
}

TEST_F(Conexao, ARefusedRowKeepsTheWholeApplyOrIsCorrected)
{
    TnClientDataSet cds;
    cds.CommandText = "select ID, NOME from T_PAI";
    cds.Open();
    const auto incluir = [&] {
        // ID 1 exists already, so the second of the three rows is the one refused.
        for (const int id : {2, 1, 3})
            cds.AppendRecord({id, "novo"});
    };
    incluir();
    // A limit of 0 tolerates no refusal, so the good rows 2 and 3 are held back too and all three
    // stay in the log.
    EXPECT_EQ(cds.ApplyUpdates(0), 1);
    EXPECT_EQ(Quantos(), 1) << "nothing is written beside a refusal that isn't tolerated";
    EXPECT_EQ(cds.ChangeCount(), 3);
    // With -1 there is no limit: 2 and 3 are written and only the refused row stays in the log.
    EXPECT_EQ(cds.ApplyUpdates(-1), 1);
    EXPECT_EQ(Quantos(), 3);
    EXPECT_EQ(cds.ChangeCount(), 1);

    int perguntas = 0;
    cds.OnReconcileError = [&](TnDelta &linha, const std::exception &) {
        ++perguntas;
        EXPECT_EQ(linha.Kind, ukInsert);
        // The corrected row is tried again at once: 1 becomes 2, then 3, both taken by now, and
        // then 4, which is free. That makes three questions.
        linha.SetNewValue("ID", linha.NewValue("ID").AsInteger() + 1);
        return raCorrect;
    };
    std::vector<int64_t> gravadas;
    // Called for a row that was written, so the attempts with 1, 2 and 3 leave no trace here.
    cds.AfterUpdateRecord = [&](TnDelta &linha) { gravadas.push_back(linha.NewValue("ID").AsInteger()); };
    EXPECT_EQ(cds.ApplyUpdates(0), 0);
    EXPECT_EQ(perguntas, 3);
    EXPECT_EQ(gravadas, std::vector<int64_t>{4});
    EXPECT_EQ(Quantos(), 4);
}

TEST_F(Conexao, ARowThatCantBeWrittenThroughStaysAsItWasTyped)
{
    TnClientDataSet cds;
    cds.CommandText = "select ID, NOME from T_PAI";
    // Runs as part of Post and Delete and writes each change straight to the table. An exception
    // from here has to take the change back out of the log and leave the row as it was being
    // typed.
    cds.OnGravar = [](TnClientDataSet &ds) {
        if (ds.ApplyUpdates(0) > 0)
            throw Exception(ds.UltimoErro);
    };
    cds.Open();
    cds.Append();
    cds["ID"] = 1;
    cds["NOME"] = "Bia";
    EXPECT_THROW(cds.Post(), Exception);
    EXPECT_EQ(cds.State(), dsInsert);
    EXPECT_EQ(cds["NOME"].AsString(), "Bia");
    // The row being inserted counts neither twice nor as an extra one: the table has Ana, and the
    // result shows one row.
    EXPECT_EQ(cds.RecordCount(), 1);
    cds["ID"] = 2;
    cds.Post();
    EXPECT_EQ(Quantos(), 2);

    cds.Edit();
    // The same for an edit: ID 1 belongs to Ana, so Post is refused while the typed 1 stays until
    // Cancel.
    cds["ID"] = 1;
    EXPECT_THROW(cds.Post(), Exception);
    EXPECT_EQ(cds.State(), dsEdit);
    EXPECT_EQ(cds["ID"].AsInteger(), 1);
    cds.Cancel();
    EXPECT_EQ(cds["ID"].AsInteger(), 2);
    // Neither the refusal nor the Cancel leaves anything in the log that a later apply would try
    // again.
    EXPECT_EQ(cds.ChangeCount(), 0);

    Executar("insert into T_FILHO (ID, PAI) values (1, 2)");
    EXPECT_THROW(cds.Delete(), Exception);
    EXPECT_EQ(cds["NOME"].AsString(), "Bia") << "a row that is used stays";
    Executar("delete from T_FILHO");
    cds.Delete();
    EXPECT_EQ(Quantos(), 1);
}

TEST_F(Conexao, FieldsSurviveANewStatement)
{
    TnClientDataSet cds;
    // ID is selected twice, and both columns must get a field.
    cds.CommandText = "select ID, NOME, ID from T_PAI";
    cds.PrepararCampos();
    // The reference is taken before the data set is opened, and it has to stay valid through
    // closing and another statement, as forms and handlers may hold it.
    TField &nome = cds["NOME"];
    nome.DisplayLabel = "Nome";
    cds.Open();
    EXPECT_EQ(cds.FieldCount(), 3);
    cds.Close();
    cds.CommandText = "select VALOR, NOME from T_PAI";
    cds.Open();
    EXPECT_EQ(&cds["NOME"], &nome);
    EXPECT_EQ(nome.AsString(), "Ana");
    EXPECT_EQ(cds["VALOR"].AsFloat(), 10);
    // A column that the new statement lacks loses its field.
    EXPECT_EQ(cds.FindField("ID"), nullptr);
}

TEST_F(Conexao, ALongResultComesInPackets)
{
    // One transaction around all the insertions spares a commit for each.
    nDMConexao.StartTransaction();
    for (int i = 2; i <= 1000; ++i)
        Executar("insert into T_PAI (ID) values (:I)", {i});
    nDMConexao.Commit();
    TnClientDataSet cds;
    cds.CommandText = "select ID from T_PAI order by ID";
    cds.PacketRecords = 100;
    cds.Open();
    EXPECT_EQ(cds.RecordCount(), 100);
    Executar("insert into T_PAI (ID) values (2000)"); // writing beside it doesn't cut it off
    int64_t soma = 0;
    // Walking on fetches packet after packet until Eof. Row 2000 adds 0, so the sum is that of 1
    // to 1000 whether or not the open query sees it.
    for (cds.First(); !cds.Eof(); cds.Next())
        soma += cds["ID"].AsInteger() <= 1000 ? cds["ID"].AsInteger() : 0;
    EXPECT_EQ(soma, 500'500);
    cds.Refresh();
    EXPECT_TRUE(cds.Locate("ID", 2000)) << "a search fetches what it needs";

    cds.Close();
    cds.Open();
    EXPECT_TRUE(cds.Locate("ID", 70));
    EXPECT_EQ(cds.RecordCount(), 100) << "and no more";
    // The filter now looks only at what has been fetched and doesn't fetch more to find a match.
    // None of the first 100 rows is above 850, so nothing shows.
    cds.FiltroParcial = true;
    cds.SetFilter("ID > 850");
    cds.SetFiltered(true);
    EXPECT_TRUE(cds.IsEmpty());
    // Eight packets more make 900 rows, of which 851 to 900 pass.
    for (int i = 0; i < 8; ++i)
        cds.GetNextPacket();
    EXPECT_EQ(cds.RecordCount(), 50);
    EXPECT_EQ(cds["ID"].AsInteger(), 851) << "the first one that came is the current row";
    int linhas = 0;
    for (cds.First(); !cds.Eof(); cds.Next())
        ++linhas;
    // Walking fetches the rest: 851 to 1000 are 150 rows, and 2000 is one more.
    EXPECT_EQ(linhas, 151);
}

TEST_F(Conexao, StationsThatPostToOneRowWaitForEachOther)
{
    Executar("update T_PAI set VALOR = 0");
    // Six stations add 1 fifty times each, which must give 300. "with lock" makes a station wait
    // before it reads; without it two could read the same value and one addition would be lost or
    // refused.
    EmParalelo(6, 50,
               "execute block as declare V numeric(9,2); begin "
               "select VALOR from T_PAI where ID = 1 with lock into :V; update T_PAI set VALOR = :V + 1 where ID = 1; end");
    EXPECT_EQ(Valor("select VALOR from T_PAI"), Variant(300));
}

TEST_F(Conexao, APowerCutLeavesNothingOfAnOpenTransaction)
{
    // The block is cut off before a commit, so none of its rows may remain, only the one from
    // SetUp.
    CairNoMeio(
        "execute block as declare I int = 10; begin while (I < 5000) do begin insert into T_PAI (ID) values (:I); I = I + 1; end end");
    EXPECT_EQ(Quantos(), 1);
    nDMConexao.Reconectar();
    EXPECT_EQ(Quantos(), 1);
    Executar("insert into T_PAI (ID) values (10)"); // and nothing stays locked
}

TEST_F(Conexao, FilesThatCantBeOpenedAreNamedAndLeftAlone)
{
    // Returns the error text, or "aberto" if the file could be opened after all.
    const auto mensagem = [](const QString &arquivo) -> QString {
        TnConfigBanco config;
        config.Banco = arquivo;
        try {
            AbrirBanco(config);
        } catch (const EDatabaseError &erro) {
            return erro.Message();
        }
        return "aberto";
    };
    const QString outro = Arquivo() + ".outro";
    EXPECT_TRUE(mensagem(outro).contains(outro));
    // A failed opening must not leave a new empty file under that name.
    EXPECT_FALSE(QFile::exists(outro));

    QFile arquivo(outro);
    ASSERT_TRUE(arquivo.open(QIODevice::WriteOnly));
    // A file with content that is no database. Neither opening nor creating may touch it, so its
    // size is checked after both.
    arquivo.write(QByteArray(100'000, 'x'));
    arquivo.close();
    EXPECT_TRUE(mensagem(outro).contains("danificado")) << mensagem(outro).toStdString();
    EXPECT_EQ(QFileInfo(outro).size(), 100'000);
    TnConfigBanco config;
    config.Banco = outro;
    EXPECT_THROW(CriarBanco(config), EDatabaseError);
    EXPECT_EQ(QFileInfo(outro).size(), 100'000);
}

TEST_F(Conexao, TheFolderOfTheSettingsMayBeALink)
{
    const QTemporaryDir casas;
    // The link's target is relative, so it is resolved from the folder that holds the link.
    ASSERT_TRUE(QDir(casas.path()).mkdir("ana") && QFile::link("ana", casas.filePath("home")));
    // The environment belongs to the whole process, so both values are kept and put back for the
    // tests that follow.
    const QByteArray motor = qgetenv("FIREBIRD"), ajustes = qgetenv("XDG_CONFIG_HOME");
    // With FIREBIRD set, the folder reached through the link wouldn't be put to use.
    qunsetenv("FIREBIRD");
    qputenv("XDG_CONFIG_HOME", QFile::encodeName(casas.filePath("home")));
    // Capital letters with accents come out right only if the engine's character support was found
    // from that folder.
    EmParalelo(1, 1, "update T_PAI set NOME = upper('ação')");
    qputenv("FIREBIRD", motor);
    qputenv("XDG_CONFIG_HOME", ajustes);
    EXPECT_EQ(Valor("select NOME from T_PAI").AsString(), "AÇÃO");
}

TEST_F(Conexao, AFileThatAnotherAccountHasOpenIsLeftToIt)
{
    const TnConfigBanco config = nDMConexao.Config();
    const int dela = open(QFile::encodeName(Arquivo()), O_RDONLY | O_CLOEXEC);
    // The range starts at 2^60, far beyond any data, and a length of 0 extends it to the end of
    // the file. It therefore meets the locks that mark an open file, not its content.
    struct flock bytes{.l_type = F_RDLCK, .l_whence = SEEK_SET, .l_start = off_t(1) << 60, .l_len = 0}; // those of all accounts
    // This kind of lock belongs to the open descriptor and not to the process, so it conflicts
    // even with an opening by this same program.
    ASSERT_EQ(fcntl(dela, F_OFD_SETLK, &bytes), 0);
    EXPECT_THROW(AbrirBanco(config), EDatabaseError);
    // Closing the descriptor also gives up its lock, so the same call succeeds next.
    close(dela);
    EXPECT_TRUE(AbrirBanco(config)) << "beside the one that is open already, which is of this account";
}

TEST_F(Conexao, ASignalBeforeACallDoesntKeepTheEngineWaiting)
{
    // Stands for a signal that interrupted some earlier call. Code that repeats a call while errno
    // is EINTR, without looking at the result, would never end here; the test passes by coming to
    // its end.
    errno = EINTR;
    nDMConexao.Reconectar();
    errno = EINTR;
    nDMConexao.Desconectar();
}

TEST_F(Conexao, AKeptStatementStartsWithoutValuesAndOutlivesItsConnection)
{
    const QString sql = "insert into T_PAI (ID, NOME) values (:ID, :NOME)";
    Executar(sql, {2, "Bia"});
    // The same text gives the statement that was kept from the line above, whose values 2 and
    // "Bia" must be gone. Only ID is set next, so NOME has to arrive as null.
    TnSQLPreparado incluir = nDMConexao.Preparar(sql);
    incluir.Param("ID", 3).Executar();
    EXPECT_TRUE(Valor("select NOME from T_PAI where ID = 3").IsNull()) << "nothing is left of its last user";

    nDMConexao.Reconectar();
    // The statement object survives and can be used again, but only with new values: running it
    // bare is an error, not a repetition of ID 3.
    EXPECT_THROW(incluir.Executar(), EDatabaseError) << "its values went with the connection";
    incluir.Params({4, "Caio"}).Executar();
    nDMConexao.Reconectar();
    EXPECT_EQ(Quantos(), 4);
}

TEST(ServidorCalado, IsGivenUpInTime)
{
    // A full queue drops what comes, as a network may.
    const int soquete = socket(AF_INET, SOCK_STREAM, 0);
    // No port is given, so the system picks a free one, and getsockname tells which.
    sockaddr_in endereco{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t tamanho = sizeof endereco;
    auto *generico = reinterpret_cast<sockaddr *>(&endereco);
    ASSERT_TRUE(bind(soquete, generico, tamanho) == 0 && listen(soquete, 0) == 0 && getsockname(soquete, generico, &tamanho) == 0);
    std::vector<int> espera;
    // Nobody accepts these connections, so they fill the queue and the one under test gets no
    // answer. They don't block, or the test itself would hang here.
    for (int i = 0; i < 4; ++i)
        connect(espera.emplace_back(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0)), generico, tamanho);
    QElapsedTimer relogio;
    relogio.start();
    // One second is the limit under test. Without it the system would go on trying for much
    // longer.
    const TnConfigBanco config{.Servidor = "127.0.0.1", .Porta = ntohs(endereco.sin_port), .Banco = "escritorio", .LimiteEspera = 1};
    EXPECT_THROW(AbrirBanco(config), EDatabaseError);
    // Far above the limit, so a slow machine doesn't fail the test, but below the time the system
    // itself would take to give up.
    EXPECT_LT(relogio.elapsed(), 30'000);
    for (const int aberto : espera)
        close(aberto);
    close(soquete);
}
