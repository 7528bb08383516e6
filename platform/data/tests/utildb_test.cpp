/*
 * The database helpers are run against a small table of notes that is filled anew for each test,
 * and their answers are compared with what the table then holds. The tests go from reading single
 * values and whole results, through choosing the next code for a row, to writing rows one by one,
 * in batches and from datasets. Many expected numbers rest on the four starting rows, so a change
 * to these reaches far. Where two users matter, a second connection or parallel inserts play the
 * other one.
 */
#include "nBancoDeTeste.h"
#include "nBlockCommand.h"
#include "nDMSQLDataSet.h"
#include "nEstruturaSQL.h"
#include "nInserirLinhas.h"
#include "nProximoCodigo.h"
#include "nTabelasLidas.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <set>

namespace {

// Company 1 has the numbers 1, 2 and 4, with a gap at 3, and company 2 has 9. The code tests below
// live on that gap and on the highest number being another company's.
class UtilDB : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        // DOBRO is computed by the engine and can't be written, which is what the generated insert
        // is tested with.
        Executar(
            "create table T_NOTA (EMPRESA integer not null, NUMERO integer not null, NOME varchar(20), VALOR numeric(9,2), DOBRO computed by (VALOR * 2), "
            "constraint PKT_NOTA primary key (EMPRESA, NUMERO))");
        // NOME is unique besides the key, so a test can make an insert fail for a reason other
        // than its code.
        Executar("create unique index IXT_NOTA on T_NOTA (NOME)");
        for (const auto &[empresa, numero, nome, valor] :
             {std::tuple(1, 1, "Ana", 10.5), {1, 2, "Zeca", 20.0}, {1, 4, "Bia", 5.0}, {2, 9, "Caio", 1.0}})
            InsertRegistro("T_NOTA", "EMPRESA, NUMERO, NOME, VALOR", {empresa, numero, nome, valor});
    }
};

}

TEST_F(UtilDB, AQueryComesBackInItsOrderAndCanBeSearchedByIt)
{
    // :E and :e are one parameter, so a single value serves both places.
    const auto notas = ExecutarSQL(
        "select N.NOME, N.NUMERO, N.EMPRESA from T_NOTA N where N.EMPRESA = :E and N.EMPRESA <= :e order by N.NUMERO desc", {1});
    EXPECT_EQ((*notas)["NUMERO"].AsInteger(), 4);
    // The key searched is the column of the query's order by, not the table's primary key.
    EXPECT_TRUE(notas->FindKey({2}));
    EXPECT_EQ((*notas)["NOME"].AsString(), "Zeca");
    // The order is descending: 4, 3, 2, 1 puts the new row second.
    notas->AppendRecord({"Davi", 3, 1});
    EXPECT_EQ(notas->RecNo(), 2) << "a new row stands in its place";

    struct TMapNota : TnMapa {
        N_CAMPO(NOME);
    };
    const auto &mapa = notas->PegarMapper<TMapNota>();
    // The query runs again with company 2 in place of 1, and the mapper taken before must follow
    // to the new row. Without values, as in the next refresh, the last ones are kept, so one row
    // is expected again.
    RefreshSQL(*notas, {2});
    EXPECT_EQ(mapa.NOME.AsString(), "Caio");
    RefreshSQL(*notas);
    EXPECT_EQ(notas->RecordCount(), 1);
    EXPECT_TRUE(notas->FindKey({9}));
}

TEST_F(UtilDB, AKeptCursorIsOpenedOnceAndReadAgain)
{
    std::unique_ptr<TnClientDataSet> notas;
    const QString sql = "select * from T_NOTA where EMPRESA = :E";
    // The address is kept to show that the same text with another value reuses the dataset object.
    const TnClientDataSet *primeiro = &CarregarSQL(notas, sql, {1});
    EXPECT_EQ(&CarregarSQL(notas, sql, {2}), primeiro);
    EXPECT_EQ(notas->RecordCount(), 1);
    // Another text brings other fields: one column now, and the four rows of the table.
    CarregarSQL(notas, "select NUMERO from T_NOTA");
    EXPECT_EQ(notas->FieldCount(), 1);
    EXPECT_EQ(notas->RecordCount(), 4);
}

TEST_F(UtilDB, SingleValuesComeFromTheFirstRowOrAreMissing)
{
    EXPECT_EQ(PegarValorCampo("T_NOTA", "NOME", "NUMERO = 9"), Variant("Caio"));
    EXPECT_EQ(PegarValorCampo("T_NOTA N join T_NOTA M on M.EMPRESA = N.EMPRESA", "max(M.NUMERO) X", "N.NOME = :NOME", {"Ana"}), Variant(4));
    EXPECT_TRUE(PegarValorCampo("T_NOTA", "NOME", "NUMERO = 99").IsNull());
    // The comma inside coalesce doesn't part columns: two values come back, to be read by index.
    const Variant varios = PegarValorCampo("T_NOTA", "coalesce(NOME, 'x'), VALOR", "NUMERO = 4");
    EXPECT_EQ(varios[0], Variant("Bia"));
    EXPECT_EQ(varios[1], Variant(5.0));
    // Without a row the result is null as a whole, and an element of it can still be asked for and
    // is null too.
    const Variant nenhum = PegarValorCampo("T_NOTA", "NOME, VALOR", "NUMERO = 99");
    EXPECT_TRUE(nenhum.IsNull());
    EXPECT_TRUE(nenhum[0].IsNull());
    EXPECT_TRUE(PegarTemRegistro("T_NOTA"));
    // The quotes in the value stay data; pasted into the text they would make the condition true
    // for the whole table.
    EXPECT_FALSE(PegarTemRegistro("T_NOTA", "NOME = :N", {"x' or 'a' = 'a"}));
    EXPECT_EQ(PegarQtdRegistro("T_NOTA", "EMPRESA = 1"), 3);
}

TEST_F(UtilDB, WritingAnswersHowManyRowsAndRefusesALostCondition)
{
    // Numbers 1 and 2 of company 1 are below 3, hence 2 rows.
    EXPECT_EQ(UpDateValorCampo("T_NOTA", "VALOR", 7, "EMPRESA = :E and NUMERO < :N", {1, 3}), 2);
    EXPECT_EQ(UpDateValorCampo("T_NOTA", "VALOR", 7, "EMPRESA = 3"), 0);
    EXPECT_EQ(LimpaRegistro("T_NOTA", "NUMERO = 9"), 1);
    // An empty or blank condition would reach the whole table, so it is refused; the count of 3
    // below shows that nothing went beyond the one row deleted above.
    EXPECT_THROW(LimpaRegistro("T_NOTA", " "), EDatabaseError);
    EXPECT_THROW(UpDateValorCampo("T_NOTA", "VALOR", 0, ""), EDatabaseError);
    EXPECT_EQ(PegarQtdRegistro("T_NOTA"), 3);

    // DOBRO is missing from the list because it is computed, and the table's name stays as it was
    // typed.
    EXPECT_EQ(CriarSQLInsert("t_nota"), "insert into t_nota (EMPRESA,NUMERO,NOME,VALOR) values (:EMPRESA, :NUMERO, :NOME, :VALOR)");
    // Preparing the text is enough to show that the engine accepts it; no row is written.
    nDMConexao.Preparar(CriarSQLInsert("FERIADO"));
    EXPECT_THROW(CriarSQLInsert("NADA"), EDatabaseError);
    EXPECT_TRUE(TabelaCampoExiste("T_Nota", "dobro"));
    EXPECT_FALSE(TabelaCampoExiste("T_NOTA", "TRIPLO"));
}

TEST_F(UtilDB, AConditionGrowsColumnByColumn)
{
    Executar("update T_NOTA set VALOR = null where NUMERO = 2");
    TFieldsWhere onde;
    onde.Add("EMPRESA", 1);
    // A missing value must become a test for null, since a comparison with = null is true for no
    // row. Condicao and Valores have to be handed on together.
    onde.Add("VALOR", {});
    EXPECT_EQ(LimpaRegistro("T_NOTA", onde.Condicao, onde.Valores), 1);
    EXPECT_EQ(PegarQtdRegistro("T_NOTA"), 3);
}

TEST_F(UtilDB, AValueThatCantBeIsNamedBeforeAnythingRuns)
{
    // In turn: no values at all, a text too long for varchar(20), letters that can't be stored in
    // the column, a number beyond 32 bits, and a word for an integer. The message must name the
    // column at fault.
    const struct {
        VariantList valores;
        const char *mensagem;
    } casos[] = {
        {{}, "EMPRESA, NOME"},      {{1, QString(30, u'x')}, "(NOME)"}, {{1, "Жанна"}, "(NOME)"}, {{3'000'000'000, "x"}, "(EMPRESA)"},
        {{"um", "x"}, "(EMPRESA)"},
    };
    for (const auto &caso : casos) {
        try {
            ExecutarSQLDireto("update T_NOTA set EMPRESA = :EMPRESA, NOME = :NOME", caso.valores);
            ADD_FAILURE() << caso.mensagem;
        } catch (const Exception &erro) {
            EXPECT_TRUE(erro.Message().contains(caso.mensagem)) << erro.what();
        }
    }
}

TEST_F(UtilDB, TheDatabaseDescribesItself)
{
    EXPECT_TRUE(ExecutarSQL(PegarEstruturaSQL(neTabelas, FireBird))->Locate("TAB_KEY", "T_NOTA"));
    // The order puts the primary key's columns first, by their position, and then the unique index
    // on NOME.
    const auto indices = ExecutarSQL("select * from (" + PegarEstruturaSQL(neIndices, FireBird)
                                     + ") I where TAB_KEY = 'T_NOTA' and UNICO = 'UNIQUE' order by PRIMARIA desc, POSICAO");
    EXPECT_EQ(GetFieldRecordValues(*indices, "FLD"), (VariantList{"EMPRESA", "NUMERO", "NOME"}));
    EXPECT_EQ(nDMConexao.PegarChavePrimaria("t_nota"), QStringList({"EMPRESA", "NUMERO"}));
}

TEST_F(UtilDB, CodesAreTheNextOrTheFirstFree)
{
    // proximo is the code after the highest one, vago the first free one. Here a maximo of 0 sets
    // no limit. With a limit of 4, which is taken, the next code falls back to the gap at 3; with
    // a minimum of 100 both start there; where no row matches, both give the minimum.
    const struct {
        const char *condicao;
        int64_t minimo, maximo, proximo, vago;
    } casos[] = {
        {"", 1, 0, 10, 3},
        {"EMPRESA = :E", 1, 0, 5, 3},
        {"EMPRESA = :E", 1, 4, 3, 3},
        {"EMPRESA = :E", 100, 0, 100, 100},
        {"EMPRESA = :E + 10", 1, 0, 1, 1},
    };
    for (const auto &caso : casos) {
        const VariantList valores = QString(caso.condicao).isEmpty() ? VariantList() : VariantList{1};
        EXPECT_EQ(PegarProximoCodigo("T_NOTA", "NUMERO", caso.condicao, valores, caso.maximo, caso.minimo), caso.proximo) << caso.condicao;
        // This variant takes no values, so the company is written into the condition itself.
        const QString literal = QString(caso.condicao).replace(":E", "1");
        EXPECT_EQ(nDMSQLDataSet.PegarProximoCodigoInt("T_NOTA", "NUMERO", literal, caso.maximo, caso.minimo), caso.proximo)
            << caso.condicao;
        EXPECT_EQ(PegarCodigoVago("T_NOTA", "NUMERO", caso.condicao, valores, caso.maximo, caso.minimo), caso.vago) << caso.condicao;
    }
    // Company 1 has both 1 and 2, so nothing is left up to the limit of 2.
    EXPECT_THROW(PegarProximoCodigo("T_NOTA", "NUMERO", "EMPRESA = 1", {}, 2), EDatabaseError);
    LimpaRegistro("T_NOTA", "NUMERO = 9");
    EXPECT_EQ(PegarProximoCodigo("T_NOTA", "NUMERO"), 5) << "the code of a deleted row comes back";
    const int64_t primeiro = PegarProximaSequence("GEN_IDLCTOCTBEXCL");
    EXPECT_EQ(PegarProximaSequence("GEN_IDLCTOCTBEXCL"), primeiro + 1);
}

// Within one transaction, codes whose rows were deleted are given out again, and codes typed by
// hand are stepped over. Rows 1 to 9 are there at first; deleting those above 3 brings back 4, 5
// and 6. The typed 7 leads to 8, deleting those above 2 leads to 3, and 20 leads to 21.
TEST_F(UtilDB, RowsThatAreWrittenAnewGetTheirCodesBack)
{
    const auto incluir = [](int64_t codigo) { InsertRegistro("T_NOTA", "EMPRESA, NUMERO", {7, codigo}); };
    const auto proximo = [] { return PegarProximoCodigo("T_NOTA", "NUMERO", "EMPRESA = ?", {7}); };
    for (int i = 1; i <= 9; ++i)
        incluir(proximo());
    TnTransacao transacao;
    LimpaRegistro("T_NOTA", "EMPRESA = 7 and NUMERO > 3");
    std::vector<int64_t> codigos;
    for (int i = 0; i < 3; ++i)
        incluir(codigos.emplace_back(proximo()));
    incluir(7); // typed by somebody
    codigos.push_back(proximo());
    LimpaRegistro("T_NOTA", "EMPRESA = 7 and NUMERO > 2");
    codigos.push_back(proximo());
    incluir(20);
    codigos.push_back(proximo());
    EXPECT_EQ(codigos, (std::vector<int64_t>{4, 5, 6, 8, 3, 21}));
}

// While the object lives, a question about a listed table is answered from what was read the first
// time, even after the row was changed. Hence it suits runs that don't write the tables they list.
TEST_F(UtilDB, ARunReadsATableThatItDoesntChangeOnce)
{
    const auto nome = [](int64_t numero) {
        return PegarValorCampo("T_NOTA", "NOME", "EMPRESA = 1 and NUMERO = :NUMERO", {numero}).AsString();
    };
    const QString antes = nome(1), outro = nome(2);
    const auto mudar = [](const char *novo) { UpDateValorCampo("T_NOTA", "NOME", novo, "EMPRESA = 1 and NUMERO = 1"); };
    {
        const TnTabelasLidas lidas({"T_NOTA"});
        EXPECT_EQ(nome(1), antes);
        mudar("Novo");
        EXPECT_EQ(nome(1), antes);
        EXPECT_EQ(nome(2), outro) << "another question";
        // The inner object lists another table, and while it lives T_NOTA is read afresh; the
        // inner list replaces the outer one instead of adding to it.
        const TnTabelasLidas outras({"T_OUTRA"});
        EXPECT_EQ(nome(1), "Novo") << "of the inner run's tables only";
    }
    EXPECT_EQ(nome(1), "Novo");
}

// Company 8 gets 1 to 3000 without gaps, then single codes far behind them. Company 9's numbers,
// from 500001 on, must not be taken for those of company 8.
TEST_F(UtilDB, TheHighestOfManyCodesIsFoundBehindGaps)
{
    // The rows of company 9 have higher ones.
    Executar("execute block as declare i integer = 0; begin while (i < 3000) do begin i = i + 1; "
             "insert into T_NOTA (EMPRESA, NUMERO) values (8, :i); insert into T_NOTA (EMPRESA, NUMERO) values (9, :i + 500000); end end");
    for (const int maior : {3000, 3001, 70000, INT32_MAX - 1}) {
        if (maior > 3000)
            InsertRegistro("T_NOTA", "EMPRESA, NUMERO", {8, maior});
        // The second term is true for company 8 in each round and gives the condition a new text
        // each time. The last round expects 2147483647, the highest 32-bit integer.
        EXPECT_EQ(PegarProximoCodigo("T_NOTA", "NUMERO", QString("EMPRESA = %1 and EMPRESA < %2").arg(8).arg(maior), {}), maior + 1);
    }
}

TEST_F(UtilDB, ACodeThatAnotherStationTookIsFollowedByTheNext)
{
    std::vector<int64_t> tentados;
    const int64_t codigo = IncluirComProximoCodigo("T_NOTA", "NUMERO", "EMPRESA = :E", {1}, [&](int64_t numero) {
        tentados.push_back(numero);
        // Another connection stores 5 between the choice of the code and the insert, so the insert
        // fails on the key and the function is called again with 6.
        if (numero == 5)
            EmParalelo(1, 1, "insert into T_NOTA (EMPRESA, NUMERO) values (1, 5)");
        InsertRegistro("T_NOTA", "EMPRESA, NUMERO", {1, numero});
    });
    EXPECT_EQ(codigo, 6);
    EXPECT_EQ(tentados, (std::vector<int64_t>{5, 6}));

    // Another reason stays the caller's, and nothing of the attempt is left.
    int vezes = 0;
    try {
        IncluirComProximoCodigo("T_NOTA", "NUMERO", "EMPRESA = :E", {1}, [&](int64_t numero) {
            ++vezes;
            UpDateValorCampo("T_NOTA", "VALOR", 0, "NUMERO = 9");
            // The name Ana is taken, so the failure has nothing to do with the code and another
            // number wouldn't help: one attempt, and the error goes to the caller.
            InsertRegistro("T_NOTA", "EMPRESA, NUMERO, NOME", {1, numero, "Ana"});
        });
        ADD_FAILURE();
    } catch (const std::exception &erro) {
        EXPECT_EQ(ErroBanco(erro), 4);
    }
    EXPECT_EQ(vezes, 1);
    // The update made inside the failed attempt was undone along with it, so the starting value is
    // back.
    EXPECT_EQ(PegarValorCampo("T_NOTA", "VALOR", "NUMERO = 9"), Variant(1.0));
}

// Rows are added to a dataset that may hold some of them already; they are matched by key, so a
// row read again is brought up to date instead of doubled.
TEST_F(UtilDB, FetchedRowsJoinTheDatasetOnce)
{
    TnClientDataSet cache;
    EXPECT_FALSE(PegarRegistro(cache, "T_NOTA", "NUMERO = 99"));
    EXPECT_TRUE(PegarRegistro(cache, "T_NOTA", "NUMERO = :N", {2}));
    cache.SetIndexFieldNames("NUMERO");
    Executar("update T_NOTA set VALOR = 21 where NUMERO = 2");
    EXPECT_TRUE(PegarRegistro(cache, "T_NOTA", "EMPRESA = 1 order by NUMERO desc"));
    EXPECT_EQ(cache["NOME"].AsString(), "Bia") << "on the first one fetched";
    // Numbers 1, 2 and 4: row 2, fetched before, is there once and has the new value 21. Fetching
    // leaves no pending changes.
    EXPECT_EQ(cache.RecordCount(), 3);
    EXPECT_TRUE(cache.FindKey({2}));
    EXPECT_EQ(cache["VALOR"].AsFloat(), 21);
    EXPECT_EQ(cache.ChangeCount(), 0);

    // Changes that wait to be written stay, beside what others wrote meanwhile.
    cache.Edit();
    cache["NOME"] = "Minha";
    cache.Post();
    cache.Append();
    cache["EMPRESA"] = 1;
    cache["NUMERO"] = 50;
    cache["NOME"] = "Nova";
    cache.Post();
    Executar("update T_NOTA set VALOR = 22, NOME = 'Dela' where NUMERO = 2");
    InsertRegistro("T_NOTA", "EMPRESA, NUMERO, NOME", {1, 50, "De outra estação"});
    // An empty condition reads the whole table. In row 2 the fields are merged one by one: VALOR
    // comes from the database, NOME keeps the pending edit. Row 50, added on both sides, stays as
    // it was typed here.
    EXPECT_TRUE(PegarRegistro(cache, "T_NOTA", ""));
    ASSERT_TRUE(cache.FindKey({2}));
    EXPECT_EQ(cache["VALOR"].AsFloat(), 22);
    EXPECT_EQ(cache["NOME"].AsString(), "Minha");
    ASSERT_TRUE(cache.FindKey({50}));
    EXPECT_EQ(cache["NOME"].AsString(), "Nova");
    EXPECT_EQ(cache.ChangeCount(), 2);
}

// A copy has its own rows, cursor and changes, so deleting in it or emptying the source leaves the
// other side as it was.
TEST_F(UtilDB, CopiesOfADatasetStandAlone)
{
    Executar("alter table T_NOTA add FOTO blob");
    Executar("update T_NOTA set FOTO = :F where NUMERO = 9", {QByteArray("jpeg")});
    const auto notas = ExecutarSQL("select * from T_NOTA order by NUMERO");
    notas->SetFilter("EMPRESA = 1");
    notas->SetFiltered(true);
    notas->Last();
    // The plain copy takes the four rows in spite of the active filter; the second argument keeps
    // to the three visible ones.
    const auto todas = CloneCDS(*notas), filtradas = CloneCDS(*notas, true);
    EXPECT_EQ(todas->RecordCount(), 4);
    EXPECT_EQ(filtradas->RecordCount(), 3);
    EXPECT_EQ(todas->ChangeCount(), 0);
    EXPECT_TRUE(todas->FindKey({9}));
    EXPECT_EQ((*todas)["FOTO"].AsBytes(), "jpeg");
    todas->Delete();
    EXPECT_EQ((*notas)["NUMERO"].AsInteger(), 4);
    LimparCDS(*notas);
    EXPECT_EQ(filtradas->RecordCount(), 3);
    // The copy lost row 9 above, so 1, 2 and 4 come back.
    CopyDataCDS(*todas, *notas);
    EXPECT_EQ(GetFieldRecordValues(*notas, "NUMERO;NOME"), (VariantList{1, "Ana", 2, "Zeca", 4, "Bia"}));
    LimparFieldsDefCDS(*notas);
    notas->FieldDefs = {{"TOTAL", ftFMTBcd, 0, 2}};
    notas->CreateDataSet();
    EXPECT_EQ(notas->FieldCount(), 1);
}

TEST_F(UtilDB, RowsAreWrittenByTheirKeyAlone)
{
    const auto notas = ExecutarSQL("select * from T_NOTA where EMPRESA = 1 order by NUMERO");
    notas->Edit();
    (*notas)["VALOR"] = 11;
    notas->Post();
    // Written behind the dataset's back. The save goes by the key alone and doesn't compare old
    // values, so 11 replaces 99.
    Executar("update T_NOTA set VALOR = 99 where NUMERO = 1");
    notas->AppendRecord({1, 5, "Eva", 3});
    // This key exists in the table though not in the dataset, so the save must update the row
    // instead of inserting it; together with the edit and the new row that makes 3.
    notas->AppendRecord({2, 9, "Caio", 2});
    EXPECT_EQ(GravarCDS(*notas, "T_NOTA", "EMPRESA, NUMERO"), 3);
    EXPECT_EQ(notas->ChangeCount(), 0);
    EXPECT_EQ(Valor("select sum(VALOR) from T_NOTA"), Variant(11 + 20 + 5 + 3 + 2));

    TnClientDataSet novas;
    CopyDataCDS(*notas, novas);
    novas.AppendRecord({3, 1, "Gil", 4});
    Executar("update T_NOTA set VALOR = 0");
    // With false, existing keys are skipped: of the copied rows and the new one, company 3's is
    // the one written. The sum of 4 confirms it, as the others had been set to 0.
    EXPECT_EQ(GravarCDS(novas, "T_NOTA", "EMPRESA;NUMERO", false), 1) << "rows that are there stay as they are";
    EXPECT_EQ(Valor("select sum(VALOR) from T_NOTA"), Variant(4));

    novas.AppendRecord({3, 2, "Hugo", 1});
    // Gil is already the name of row (3, 1), so this row breaks the unique index. Hugo's row is
    // undone with it, and both changes stay pending in the dataset.
    novas.AppendRecord({3, 3, "Gil", 1});
    try {
        GravarCDS(novas, "T_NOTA", "EMPRESA;NUMERO");
        ADD_FAILURE();
    } catch (const EDatabaseError &erro) {
        EXPECT_EQ(erro.Objeto, "IXT_NOTA");
    }
    EXPECT_EQ(PegarQtdRegistro("T_NOTA", "EMPRESA = 3"), 1);
    EXPECT_EQ(novas.ChangeCount(), 2);
}

TEST_F(UtilDB, AnotherConnectionWorksForItself)
{
    TnConfigBanco config;
    config.Banco = Arquivo();
    TnDMConexao outra;
    outra.Conectar(config);
    outra.StartTransaction();
    UpDateValorCampo("T_NOTA", "VALOR", 50, "NUMERO = 9", {}, outra);
    const auto dela = ExecutarSQL("select * from T_NOTA where NUMERO = :N", {9}, outra);
    EXPECT_EQ((*dela)["VALOR"].AsFloat(), 50);
    // The shared connection reads the old value until the other one commits.
    EXPECT_EQ(PegarValorCampo("T_NOTA", "VALOR", "NUMERO = 9"), Variant(1.0));
    dela->Edit();
    (*dela)["NOME"] = "Outro";
    dela->Post();
    // The dataset writes through the connection it was read with, inside that one's open
    // transaction.
    EXPECT_EQ(dela->ApplyUpdates(), 0);
    outra.Commit();
    EXPECT_EQ(PegarValorCampo("T_NOTA", "NOME", "VALOR = 50"), Variant("Outro"));
}

// The object hands out codes without rows being written, and counts for each filter separately:
// after company 3 was asked, company 1 goes on with 6. Past the limit of 7 it turns to the free
// code 3.
TEST_F(UtilDB, AGeneratorCountsOnFromTheHighestCodeOfEachFilter)
{
    TnProximoCodigo codigos("T_NOTA", "NUMERO", 7);
    codigos.Filtro = "EMPRESA = 1";
    EXPECT_EQ(codigos.GetProximoCodigo(), 5);
    codigos.Filtro = "EMPRESA = 3";
    EXPECT_EQ(codigos.GetProximoCodigo(), 1);
    codigos.Filtro = "EMPRESA = 1";
    EXPECT_EQ(codigos.GetProximoCodigo(), 6);
    EXPECT_EQ(codigos.GetProximoCodigo(), 7);
    EXPECT_EQ(codigos.GetProximoCodigo(), 3) << "the highest one is taken: the gaps serve";
    EXPECT_EQ(codigos.Codigo(), 3);
    // After Refresh the count is made from the table again, where 3 is still free.
    codigos.Refresh();
    EXPECT_EQ(codigos.GetProximoCodigo(), 3) << "nobody has written it";

    // A long run reserves several at a time, and leaves few behind.
    TnProximoCodigo sequencia("T_NOTA", "NUMERO"), outra("T_NOTA", "NUMERO");
    sequencia.Filtro = outra.Filtro = "EMPRESA = 4";
    for (int i = 1; i <= 100; ++i)
        ASSERT_EQ(sequencia.GetProximoCodigo(), i);
    const int64_t depois = outra.GetProximoCodigo();
    EXPECT_GT(depois, 100);
    // The first generator may hold up to 12 codes that it hasn't given out: 100 + 12, and the
    // other one starts at 113 at the latest.
    EXPECT_LE(depois, 113);
    // Served from the codes already reserved, so it lies below the one that the second generator
    // got.
    EXPECT_LT(sequencia.GetProximoCodigo(), depois);
}

TEST_F(UtilDB, CodesThatWaitForTheirRowsBelongToOneStation)
{
    // Three codes are set aside, 5 to 7, and the first of them is returned.
    EXPECT_EQ(ReservarCodigos("T_NOTA", "NUMERO", "EMPRESA = 1", {}, 3), 5);
    // Other letter case, other spacing and a parameter instead of the number still mean the same
    // count, so it goes on at 8.
    EXPECT_EQ(ReservarCodigos("t_nota", "numero", "EMPRESA=:E", {1}), 8);
    // This function respects the reservations but takes nothing: 9 comes here and again from the
    // reservation below.
    EXPECT_EQ(PegarProximoCodigo("T_NOTA", "NUMERO", "EMPRESA = ?", {1}), 9);
    EXPECT_EQ(PegarProximoCodigo("T_NOTA", "NUMERO", "EMPRESA = 2"), 10);

    // Given out at once, whatever becomes of the work that asked.
    nDMConexao.StartTransaction();
    EXPECT_EQ(ReservarCodigos("T_NOTA", "NUMERO", "EMPRESA = 1"), 9);
    // 100 inserts run over 4 connections with 25 each and take 10 to 109 without a clash, while
    // the transaction here is still open.
    EmParalelo(4, 25, "insert into T_NOTA (EMPRESA, NUMERO) select 1, NUMERO from PROXIMONUMERO('T_NOTA.NUMERO EMPRESA = 1', 0, 1)");
    EXPECT_EQ(ReservarCodigos("T_NOTA", "NUMERO", "EMPRESA = 1"), 110);
    nDMConexao.RollBack();
    // The rollback above doesn't touch these rows, which were stored by other connections.
    EXPECT_EQ(PegarQtdRegistro("T_NOTA", "EMPRESA = 1 and NUMERO between 10 and 109"), 100);

    // A row with a code of its own pushes the count on.
    InsertRegistro("T_NOTA", "EMPRESA, NUMERO", {1, 500});
    EXPECT_EQ(ReservarCodigos("T_NOTA", "NUMERO", "EMPRESA = 1"), 501);
}

TEST_F(UtilDB, ABatchIsWrittenWholeOrNotAtAll)
{
    const QString incluir = "insert into T_NOTA (EMPRESA, NUMERO, NOME) values (:E, :N, :NOME)";
    TBlockCommand bloco;
    // The semicolon inside the literal must not part the statement in two.
    bloco.Add("update T_NOTA set NOME = 'a;b' where NUMERO = 1");
    // Blank text isn't taken into the batch, so the count below is 2.
    bloco.Add("  ");
    bloco.Add(incluir, {5, 1, "Eva"});
    EXPECT_EQ(bloco.Count(), 2);
    EXPECT_EQ(bloco.ExecutarComTransacao(), 2);
    // A batch is empty once it has run, so running it again does nothing.
    EXPECT_EQ(bloco.ExecutarComTransacao(), 0);
    bloco.Add("delete from T_NOTA");
    // The table doesn't exist, so the delete before it must be undone: the four starting rows and
    // Eva's make 5. The batch is emptied after a failure too.
    bloco.Add("delete from NADA");
    EXPECT_THROW(bloco.ExecutarComTransacao(), EDatabaseError);
    EXPECT_EQ(bloco.Count(), 0);
    EXPECT_EQ(PegarQtdRegistro("T_NOTA"), 5);

    // Errors of the kinds listed here are passed over. Eva's key is there already, so one row is
    // counted, Gil's.
    TBlockCommand tolerante({neKeyViolation});
    tolerante.Add(incluir, {5, 1, "Eva"});
    tolerante.Add(incluir, {5, 2, "Gil"});
    EXPECT_EQ(tolerante.ExecutarComTransacao(), 1);

    TAutoExecBlockCommand muitos;
    nDMConexao.StartTransaction();
    for (int i = 0; i < 1500; ++i)
        muitos.Add(incluir, {6, i, {}});
    // The batch runs by itself when 1,000 statements have gathered; the other 500 wait for the
    // call below. The rollback takes back both parts, because they ran in the caller's
    // transaction.
    EXPECT_EQ(PegarQtdRegistro("T_NOTA", "EMPRESA = 6"), 1000);
    muitos.ExecutarComTransacao();
    EXPECT_EQ(PegarQtdRegistro("T_NOTA", "EMPRESA = 6"), 1500);
    nDMConexao.RollBack();
    EXPECT_EQ(PegarQtdRegistro("T_NOTA", "EMPRESA = 6"), 0);
}

TEST_F(UtilDB, RowsOfABatchTakeTheirKeysFromASequence)
{
    const int64_t antes = PegarProximaSequence("GEN_IDLCTOCTBEXCL");
    TCommandInsert notas("T_NOTA", {"EMPRESA", "NOME", "VALOR"});
    notas.ConfigurarSequence("NUMERO", "GEN_IDLCTOCTBEXCL");
    // The empty text for VALOR is stored as null, and the apostrophe needs no care from the
    // caller.
    notas.AddValues({7, "D'Ávila", ""});
    // One value for three columns is refused before a number is drawn: the highest key is antes +
    // 4, for one row here and three from the query.
    EXPECT_THROW(notas.AddValues({7}), EDatabaseError);
    notas.AddValues(*ExecutarSQL("select 7 EMPRESA, 'x' || NOME NOME, VALOR from T_NOTA where EMPRESA = 1"));
    EXPECT_EQ(notas.ExecutarComTransacao(), 4);
    EXPECT_EQ(PegarValorCampo("T_NOTA", "min(NUMERO), max(NUMERO), sum(VALOR)", "EMPRESA = 7")[1], Variant(antes + 4));
    EXPECT_TRUE(PegarValorCampo("T_NOTA", "VALOR", "NOME = :N", {"D'Ávila"}).IsNull());
}

// Rows are gathered and sent many at a time, yet each value must come back as it went in, and in
// the order of the calls. The types are mixed on purpose: a number beyond 32 bits, decimals, text
// with accents, a date, a time and a null.
TEST_F(UtilDB, ManyRowsAreWrittenWithFewStatementsEachAsItIs)
{
    Executar("create sequence GEN_T");
    Executar("create table T_TIPOS (ID integer not null primary key, LONGO bigint, VALOR numeric(18,4), REAL_ double precision, "
             "TEXTO varchar(30), DIA date, HORA timestamp, NADA integer, MEMO blob sub_type text)");
    const QStringList colunas{"LONGO", "VALOR", "REAL_", "TEXTO", "DIA", "HORA", "NADA"};
    const auto gravar = [&](const QStringList &nomes) {
        TnInserirLinhas linhas("T_TIPOS", nomes);
        // ID isn't among the values: the expression is put into the statement as it stands, and
        // the engine works it out for each row.
        linhas.Fixar("ID", "next value for GEN_T");
        for (int i = 1; i <= 73; ++i) {
            VariantList valores{9'000'000'000 + i,
                                i + 0.1234,
                                i / 3.0,
                                QString("ação %1").arg(i),
                                EncodeDate(2024, 2, 29) + i,
                                EncodeDate(2024, 2, 29) + 0.5,
                                {}};
            // True in the second run, where MEMO is added to the columns and each row needs a
            // value more.
            if (nomes.size() > std::ssize(valores))
                valores.push_back(QString("nota %1").arg(i));
            linhas.Incluir(valores);
        }
        linhas.Concluir();
        const auto lidas = ExecutarSQL("select * from T_TIPOS order by ID");
        ASSERT_EQ(lidas->RecordCount(), 73);
        for (int i = 1; i <= 73; ++i, lidas->Next()) {
            EXPECT_EQ((*lidas)["LONGO"].AsInteger(), 9'000'000'000 + i) << "in their order";
            EXPECT_DOUBLE_EQ((*lidas)["VALOR"].AsFloat(), i + 0.1234);
            EXPECT_EQ((*lidas)["REAL_"].AsFloat(), i / 3.0);
            EXPECT_EQ((*lidas)["TEXTO"].AsString(), QString("ação %1").arg(i));
            EXPECT_EQ((*lidas)["DIA"].AsDateTime(), EncodeDate(2024, 2, 29) + i);
            EXPECT_EQ((*lidas)["HORA"].AsDateTime(), EncodeDate(2024, 2, 29) + 0.5);
            EXPECT_TRUE((*lidas)["NADA"].IsNull());
        }
    };
    gravar(colunas);
    Executar("delete from T_TIPOS");
    gravar(colunas + QStringList{"MEMO"});

    TnInserirLinhas notas("T_NOTA", {"EMPRESA", "NUMERO"});
    for (int i = 1; i < 50; ++i)
        notas.Incluir({3, i});
    // The first 49 rows raise nothing; the fiftieth repeats number 7, and its failure leaves none
    // of them in the table.
    EXPECT_THROW(notas.Incluir({3, 7}), EDatabaseError);
    EXPECT_EQ(PegarQtdRegistro("T_NOTA", "EMPRESA = 3"), 0);
    EXPECT_THROW(notas.Incluir({3}), EDatabaseError);
    // There is nothing left to write here: neither the refused group nor the row with too few
    // values comes back.
    notas.Concluir();
    EXPECT_EQ(PegarQtdRegistro("T_NOTA", "EMPRESA = 3"), 0) << "refused ones are forgotten";
}

TEST_F(UtilDB, CodesMoveToANewMask)
{
    Executar("update T_NOTA set NOME = case NUMERO when 1 then '12.34' when 2 then '56.7' when 4 then 'ISENTO' else '99.99' end");
    // With the old mask given, 12.34 becomes 123-4. A value that doesn't fill the old mask, such
    // as 56.7 or ISENTO, stays, and company 2 is outside the condition.
    FormatarNovaMascara("999-9", "99.99", "T_NOTA", "NOME", "EMPRESA, NUMERO", "EMPRESA = :E", {1});
    const char *nomes = "select list(NOME, ' ') from (select NOME from T_NOTA order by NUMERO)";
    EXPECT_EQ(Valor(nomes), Variant("123-4 56.7 ISENTO 99.99"));
    // No old mask is passed here: 123-4 and 99.99 both have four digits and fit the new one,
    // whatever stood between them before.
    FormatarNovaMascaraDB("9.9.9.9", "T_NOTA", "NOME", "EMPRESA, NUMERO", "EMPRESA >= 1");
    EXPECT_EQ(Valor(nomes), Variant("1.2.3.4 56.7 ISENTO 9.9.9.9"));
    // A mask with a single place can't hold codes of four digits, so the change is refused.
    EXPECT_THROW(FormatarNovaMascaraDB("9", "T_NOTA", "NOME", "EMPRESA, NUMERO", ""), Exception);
}
