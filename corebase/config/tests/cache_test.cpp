/*
 * Checks the classes that keep rows in memory: TnOpcoes finds the option in force at a date,
 * TnDadosChave holds the row of one key, and TnRegistros collects rows and writes its pending
 * changes. The tests change the tables behind their backs or cut the connection, and then look at
 * whether an answer came from memory or from the database. AvisarTabelaGravada stands for a save
 * made within the program.
 */
#include "nEmpresaDeTeste.h"
#include "nUtilCache_U.h"
#include "nUtilDB.h"

using namespace nUtilCache_U;

namespace {

struct TMapOpcao : TnMapa {
    N_CAMPO(DATALUCROREAL);
    N_CAMPO(APURALUCROREAL);
    N_CAMPO(REGIMEAPUPISCOFINS);
};

class Cache : public EmpresaDeTeste {
protected:
    /// Options such as "01/01/2020+ 01/01/2022-": adoptions and exits.
    static void GravarOpcoes(const QString &opcoes)
    {
        // Each call replaces the rows of the one before, and an empty text leaves the table empty.
        // In "01/01/2020+" the first ten characters are the date and the plus stores "1"; any
        // other ending stores "0".
        Executar("delete from OPCAOLUCROREAL");
        for (const QString &opcao : opcoes.split(u' ', Qt::SkipEmptyParts))
            Executar("insert into OPCAOLUCROREAL (CODIGOEMPRESA, DATALUCROREAL, APURALUCROREAL) values (1, ?, ?)",
                     {Dia(opcao.left(10)), opcao.endsWith(u'+') ? "1" : "0"});
    }
};

}

TEST_F(Cache, OptionInForceAtADate)
{
    using R = TnRegraOpcao;
    // Saida tells when an exit counts: by default from the day after it, with NoDia on its own
    // day, with Nunca not at all. Unica tells what a lone row does: by default it answers for any
    // date, with SeAdota only if it is an adoption, with Comum it gets no special treatment.
    // Ingresso asks for the adoption that began the present run.
    const R padrao, comum{.Unica = R::Comum}, noDia{.Saida = R::NoDia, .Unica = R::Comum}, seAdota{.Unica = R::SeAdota},
        semSaidas{.Saida = R::Nunca, .Unica = R::SeAdota}, ingresso{.Unica = R::Comum, .Ingresso = true};
    // The second history adopts twice in a row after its exit. At 01/08/2022 the latest adoption
    // is 01/01/2022, while the run began on 01/07/2021.
    const char *saiu = "01/01/2020+ 01/01/2022-", *voltou = "01/01/2020+ 01/01/2021- 01/07/2021+ 01/01/2022+";
    const struct {
        const char *opcoes;
        R regra;
        const char *data, *esperada;
    } casos[] = {
        {saiu, padrao, "15/06/2021", "01/01/2020"},
        {saiu, padrao, "01/01/2022", "01/01/2020"},
        {saiu, padrao, "15/06/2022", ""},
        {saiu, padrao, "31/12/2019", ""},
        {saiu, noDia, "31/12/2021", "01/01/2020"},
        {saiu, noDia, "01/01/2022", ""},
        {saiu, semSaidas, "15/06/2022", "01/01/2020"},
        {voltou, padrao, "01/03/2021", ""},
        {voltou, padrao, "01/08/2021", "01/07/2021"},
        {voltou, padrao, "01/08/2022", "01/01/2022"},
        {voltou, ingresso, "01/08/2022", "01/07/2021"},
        {"01/01/2020-", padrao, "01/01/2019", "01/01/2020"},
        {"01/01/2020-", seAdota, "01/01/2021", ""},
        {"01/01/2020+", seAdota, "01/01/2019", "01/01/2020"},
        {"01/01/2020+", comum, "01/01/2019", ""},
        {"", padrao, "01/01/2020", ""},
    };
    TnOpcoes<TMapOpcao, int> opcoes("LUCROREAL", "CODIGOEMPRESA = :EMPRESA");
    for (const auto &caso : casos) {
        GravarOpcoes(caso.opcoes);
        // The key is 1 in every case, so without true the rows of the first case would be kept.
        opcoes.Carregar(1, true);
        const TMapOpcao *opcao = opcoes.EmVigor(Dia(caso.data), caso.regra);
        // No option in force and an empty expected date both come out as an empty TDateTime, so
        // they compare equal.
        EXPECT_EQ(opcao ? opcao->DATALUCROREAL.AsDateTime() : TDateTime(), Dia(caso.esperada)) << caso.opcoes << " at " << caso.data;
    }
}

TEST_F(Cache, AnUnchangedKeyCostsNoStatement)
{
    GravarOpcoes("01/01/2020+ 01/01/2022-");
    TnOpcoes<TMapOpcao, int> opcoes("LUCROREAL", "CODIGOEMPRESA = :EMPRESA");
    EXPECT_TRUE(opcoes.Carregar(1));
    const TMapOpcao *antes = opcoes.EmVigor(Dia("01/01/2021"));
    ASSERT_TRUE(antes);

    // From here on any statement would raise, so the answers below can only come from memory.
    nDMConexao.Desconectar();
    EXPECT_FALSE(opcoes.Carregar(1));
    EXPECT_FALSE(opcoes.EmVigor(Dia("01/01/2023")));
    // Moving to the last row, the exit, must change neither the pointer that EmVigor gives nor the
    // values behind the one given earlier.
    opcoes.Last();
    EXPECT_EQ(opcoes.EmVigor(Dia("01/01/2021")), antes);
    EXPECT_EQ(antes->DATALUCROREAL.AsDateTime(), Dia("01/01/2020")) << "whoever moved the rows meanwhile";
}

TEST_F(Cache, AFailedReadNeverAnswersForTheLastKey)
{
    TnDadosChave<int> empresa("select NOMEEMPRESA from EMPRESA where CODIGOEMPRESA = :EMPRESA");
    empresa.Carregar(1);
    EXPECT_EQ(empresa["NOMEEMPRESA"].AsString(), "Primeira");

    const TnConfigBanco config = nDMConexao.Config();
    nDMConexao.Desconectar();
    // The old row has to go before the new one arrives; otherwise "Primeira" would be shown as the
    // name of company 2.
    EXPECT_THROW(empresa.Carregar(2), EDatabaseError);
    EXPECT_EQ(empresa["NOMEEMPRESA"].AsString(), "");

    nDMConexao.Conectar(config);
    // True means that it was read now: the failed attempt didn't leave key 2 marked as loaded.
    EXPECT_TRUE(empresa.Carregar(2));
    EXPECT_EQ(empresa["NOMEEMPRESA"].AsString(), "Segunda");
    empresa.Carregar(3);
    EXPECT_EQ(empresa["NOMEEMPRESA"].AsString(), "") << "nor does a key without rows";
}

TEST_F(Cache, AMisspeltColumnIsRefused)
{
    // The second name has one letter more than the column in TMapOpcao. Carregar itself raises,
    // before a field is asked for.
    struct TMapErrado : TnMapa {
        N_CAMPO(DATALUCROREAL);
        N_CAMPO(REGIMEAPURPISCOFINS);
    };
    TnOpcoes<TMapErrado, int> opcoes("LUCROREAL", "CODIGOEMPRESA = :EMPRESA");
    EXPECT_THROW(opcoes.Carregar(1), EDatabaseError);
}

TEST_F(Cache, RegistryRowsAreFetchedOnceAndFollowTheRegistry)
{
    TnRegistros empresas("EMPRESA");
    EXPECT_TRUE(empresas.Encontrar("CODIGOEMPRESA", {1}));
    EXPECT_FALSE(empresas.Encontrar("CODIGOEMPRESA", {3}));
    EXPECT_TRUE(empresas.Valor("NOMEEMPRESA").IsNull()) << "nothing found, nothing answered";

    // These statements bypass the registry and give no notice, so it goes on with what it knew:
    // company 1 under its old name and company 3 as missing.
    Executar("update EMPRESA set NOMEEMPRESA = 'Outra' where CODIGOEMPRESA = 1");
    Executar("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (3, 'Nova')");
    EXPECT_FALSE(empresas.Encontrar("CODIGOEMPRESA", {3})) << "what was missing isn't asked for again";
    EXPECT_TRUE(empresas.InserirRegisro("CODIGOEMPRESA", {3}));
    EXPECT_FALSE(empresas.InserirRegisro("CODIGOEMPRESA", {3}));
    EXPECT_TRUE(empresas.AtualizarRegistro("CODIGOEMPRESA", {1}));
    // Company 2 is in the table but was never fetched here, and only rows that the registry holds
    // can be refreshed.
    EXPECT_FALSE(empresas.AtualizarRegistro("CODIGOEMPRESA", {2}));
    EXPECT_EQ(empresas.Valor("NOMEEMPRESA").AsString(), "");
    // The new name is found because AtualizarRegistro read row 1 again.
    EXPECT_TRUE(empresas.Localizar("NOMEEMPRESA", {"Outra"}));
    EXPECT_TRUE(empresas.ExcluirRegistro("CODIGOEMPRESA", {1}));
    EXPECT_FALSE(empresas.ExcluirRegistro("CODIGOEMPRESA", {1}));
    // Rows put in or taken out by these calls aren't pending changes, so there is nothing to write
    // and company 1 stays in the table.
    EXPECT_EQ(empresas.Gravar(), 0);
    EXPECT_EQ(Valor("select count(*) from EMPRESA").AsInteger(), 3) << "the database is left alone";

    empresas.Limpar();
    EXPECT_TRUE(empresas.Encontrar("CODIGOEMPRESA", {1}));
    // The miss is remembered as well, and the notice after the insert is what makes the registry
    // ask again.
    EXPECT_FALSE(empresas.Encontrar("CODIGOEMPRESA", {4}));
    Executar("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (4, 'Outra nova')");
    AvisarTabelaGravada("EMPRESA");
    EXPECT_TRUE(empresas.Encontrar("CODIGOEMPRESA", {4})) << "a registry of this program wrote it";
    EXPECT_FALSE(empresas.Encontrar("NOMEEMPRESA", {QString(200, u'x')})) << "longer than the column";
}

TEST_F(Cache, PendingRowsAreWrittenTogetherOrNotAtAll)
{
    TnRegistros empresas("EMPRESA");
    const auto incluir = [&](int codigo, const char *nome) {
        empresas.Append();
        empresas["CODIGOEMPRESA"] = codigo;
        empresas["NOMEEMPRESA"] = nome;
        empresas.Post();
    };
    ASSERT_TRUE(empresas.Encontrar("CODIGOEMPRESA", {1}));
    // Another station changes the row meanwhile; the change here is still written.
    Executar("update EMPRESA set NOMEEMPRESA = 'De outra estação' where CODIGOEMPRESA = 1");
    empresas.Edit();
    empresas["NOMEEMPRESA"] = "Alterada";
    empresas.Post();
    incluir(5, "Pendente");
    // A pending row is already found by its name, before the database has it.
    EXPECT_TRUE(empresas.Encontrar("NOMEEMPRESA", {"Pendente"}));
    // One changed row and one new row make 2.
    EXPECT_EQ(empresas.Gravar(), 2);
    EXPECT_EQ(Valor("select NOMEEMPRESA from EMPRESA where CODIGOEMPRESA = 1").AsString(), "Alterada");
    EXPECT_EQ(Valor("select NOMEEMPRESA from EMPRESA where CODIGOEMPRESA = 5").AsString(), "Pendente");

    ASSERT_TRUE(empresas.Localizar("CODIGOEMPRESA", {1}));
    empresas.Edit();
    empresas["NOMEEMPRESA"] = "Perdida";
    empresas.Post();
    incluir(6, "Sexta");
    // Company 2 exists, so this row breaks the primary key and has to take the good change and
    // company 6 down with it.
    incluir(2, "Com o código de outra");
    try {
        empresas.Gravar();
        FAIL() << "company 2 exists";
    } catch (const std::exception &erro) {
        EXPECT_EQ(ErroBanco(erro), EDatabaseError::ChavePrimaria);
    }
    EXPECT_EQ(Valor("select list(NOMEEMPRESA, ';') from (select NOMEEMPRESA from EMPRESA order by CODIGOEMPRESA)").AsString(),
              "Alterada;Segunda;Pendente");
    // The registry goes back together with the database: company 6 is gone, the old name has
    // returned and no change is left to be written again.
    EXPECT_FALSE(empresas.Localizar("CODIGOEMPRESA", {6}));
    EXPECT_TRUE(empresas.Localizar("NOMEEMPRESA", {"Alterada"}));
    EXPECT_EQ(empresas.ChangeCount(), 0);
}

TEST_F(Cache, ARefusedRowCanBeCorrected)
{
    TnRegistros empresas("EMPRESA");
    empresas.AppendRecord({2, "Nova"});
    // Code 2 is taken, so the first attempt fails. The handler puts 7 in its place, raCorrect has
    // the row written with it, and Gravar counts one row.
    empresas.OnReconcileError = [](TnDelta &linha, const std::exception &) {
        linha.SetNewValue("CODIGOEMPRESA", 7);
        return raCorrect;
    };
    EXPECT_EQ(empresas.Gravar(), 1);
    EXPECT_EQ(Valor("select NOMEEMPRESA from EMPRESA where CODIGOEMPRESA = 7").AsString(), "Nova");
}
