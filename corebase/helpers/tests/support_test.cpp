/*
 * Exercises the supporting classes around the database: the statement cache, the job settings, the
 * parameter aliases, the observer list and the data module manager. Most tests use a fixture with
 * a test database, while the observers need none. Several tests change state that outlives a
 * single call, such as the class registry, the selection and the shared job settings, so the order
 * of the steps inside a test matters. What a test registers, it unregisters at its end.
 */
#include "ObserverControl_U.h"
#include "nBancoDeTeste.h"
#include "nConfigParam_U.h"
#include "nExcecoes.h"
#include "nGerenciadorDM_U.h"
#include "nSQLCache_U.h"
#include "nSelecao.h"
#include "nUtilConfiguracaoJobs_U.h"
#include "nUtilitarios.h"

using namespace nConfigParam_U;
using namespace nGerenciadorDM_U;
using namespace nSQLCache_U;
using namespace nUtilConfiguracaoJobs_U;
using namespace ObserverControl_U;

namespace {

struct Apoio : BancoDeTeste {
    // The helpers are released first, while what the base fixture set up still stands.
    void TearDown() override
    {
        LiberarUtilitarios();
        BancoDeTeste::TearDown();
    }
};

}

TEST_F(Apoio, AStatementHasOneDatasetButNoOtherValuesAnswer)
{
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 0, 'Ana')");
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (2, 0, 'ANA')");
    TnClientDataSet &primeira = SQLCache().ExecutarSQL("select DSTPIMOVEL from TPIMOVEL where CODIGOTPIMOVEL = :C", {1});
    EXPECT_EQ(primeira["DSTPIMOVEL"].AsString(), "Ana");
    // Case and outer spaces do not count in finding the dataset, so this call refills the one that
    // primeira refers to. From here on primeira shows the row of code 2 as well, and a caller must
    // read its values before running the same statement again.
    TnClientDataSet &segunda = SQLCache().ExecutarSQL("  SELECT dstpimovel from TPIMOVEL where CODIGOTPIMOVEL = :c ", {2});
    EXPECT_EQ(&primeira, &segunda);
    EXPECT_EQ(segunda["DSTPIMOVEL"].AsString(), "ANA");
    // Two spaces inside the text are enough to make it another statement with its own dataset.
    EXPECT_NE(&primeira, &SQLCache().ExecutarSQL("select DSTPIMOVEL from TPIMOVEL  where CODIGOTPIMOVEL = :C", {1}));

    // Text within quotes must keep its case: if 'Ana' and 'ANA' were taken as one statement, the
    // second query could be answered with code 1.
    const QString porNome = "select CODIGOTPIMOVEL from TPIMOVEL where DSTPIMOVEL = '%1'";
    EXPECT_EQ(SQLCache().ExecutarSQL(porNome.arg("Ana")).Fields(0).AsInteger(), 1);
    EXPECT_EQ(SQLCache().ExecutarSQL(porNome.arg("ANA")).Fields(0).AsInteger(), 2);
}

TEST_F(Apoio, JobSettingsAreReadWhenAskedTo)
{
    EXPECT_EQ(TnUtilConfiguracaoJobs::GetInstance().QtdLimiteJobsSimultaneo(), 1) << "nothing is stored";
    EXPECT_FALSE(TnUtilConfiguracaoJobs::GetInstance().Ativo());
    Executar("insert into JOBCONFIGSERVICO (CODIGOJOBCONFIGSERVICO, ATIVO, SERVIDOR, QTDLIMITEJOBSSIMULTANEO) values (1, 1, 'kardo', 5)");
    TnUtilConfiguracaoJobs &jobs = TnUtilConfiguracaoJobs::GetInstance();
    // The new row is not seen yet, because Servidor() only gives what was last read. Ativo() in
    // the next line reads the table, and after it the other values are current.
    EXPECT_EQ(jobs.Servidor(), "");
    EXPECT_TRUE(jobs.Ativo());
    EXPECT_EQ(jobs.Servidor(), "kardo");
    EXPECT_EQ(jobs.QtdLimiteJobsSimultaneo(), 5);
    EXPECT_EQ(TnConfigParam().GetCaptionNomePasta(), "Nome da Pasta no Servidor kardo");
    // With the connection broken the reading throws, and the server name read before is dropped
    // rather than kept.
    nDMConexao.Interromper();
    EXPECT_THROW(jobs.GetDadosJobs(), Exception);
    EXPECT_EQ(jobs.Servidor(), "");
}

TEST_F(Apoio, ParametersAnswerToTheirPlainNamesInAJobsListToo)
{
    // The same checks run for a plain class and for a job list, where each parameter name carries
    // the suffix of the class it belongs to: "pData" is stored as "pDatazsepzTnFisDPImportar".
    // Callers use the plain name in both cases.
    for (const char *classe : {"TnFisDPImportar", "TnDPJobParamList"}) {
        const bool jobs = QString(classe) == "TnDPJobParamList";
        nRegisterClass({classe, {}, FabricarDM<TnDMPowerParam>});
        {
            // The inner block ends the life of the process before its class is unregistered.
            const auto processo = CriarDMNovo<TnDMPowerParam>(classe);
            const QString sufixo = jobs ? "zsepzTnFisDPImportar" : "";
            processo->AddParam("pTipo" + sufixo);
            processo->AddParam("pData" + sufixo);
            processo->CriarForm();
            TnConfigParam config;
            config.ConfiguraParam(*processo, processo->GetParams(0));
            EXPECT_EQ(config.EhClasseJobs(), jobs);
            EXPECT_EQ(config.GetNomeAlias("pData"), "pData" + sufixo);
            EXPECT_TRUE(config.CompararAlias("pTipo" + sufixo, "pTipo"));
            // CompararAlias tells upper from lower case, while GetCompararText does not and gives
            // 0 for equal texts, as a comparison function does.
            EXPECT_FALSE(config.CompararAlias("ptipo" + sufixo, "pTipo"));
            EXPECT_EQ(config.GetCompararText("ptipo" + sufixo, "pTipo"), 0);

            // The result tells whether the parameter was found, not whether it is enabled;
            // "pOutro" therefore gives false although true is passed.
            EXPECT_TRUE(config.SetRequiredEnabledField("pData", false));
            EXPECT_FALSE(processo->EdEnabledField("pData" + sufixo));
            EXPECT_FALSE(config.SetRequiredEnabledField("pOutro", true));
            EXPECT_EQ(config.GetFindFieldControl("pOutro"), nullptr);
            EXPECT_EQ(config.GetFindFieldControl("pData"), &processo->GetParams(1).Campo);
        }
        nUnRegisterClass(classe);
    }
    TnConfigParam config;
    QList<int> comData;
    for (int tipo = 0; tipo <= TpWebServiceSC; ++tipo) {
        config.TipoLocal = TnTipoImportacao(tipo);
        if (config.HabilitaDataLcto())
            comData << tipo;
    }
    EXPECT_EQ(comData, QList<int>({1, 2, 4, 5, 6, 10, 11, 14}));
}

TEST(Observadores, AreToldInTheirOrderAndOfFailures)
{
    struct TnPeriodos {
        TObserverControl<TnPeriodos> ObserverControl{*this};
    } periodos;
    QStringList ouvido;
    int a = 0, b = 0, c = 0, d = 0;
    const auto ouvir = [&](const char *quem) {
        return [&ouvido, quem](TnPeriodos &, TObserverNotifyType tipo) { ouvido << quem + QString::number(tipo); };
    };
    auto &controle = periodos.ObserverControl;
    // Notifying without observers must do nothing.
    controle.Notify(ntCdsPost);
    controle.Attach(&a, ouvir("a"));
    controle.Attach(&b, ouvir("b"));
    controle.Attach(&c, ouvir("c"));
    // An observer is known by its address, so attaching &a a second time changes nothing: "x" is
    // never heard and "a" keeps its place.
    controle.Attach(&a, ouvir("x"));
    controle.Detach(&b);
    controle.Notify(ntCdsPost);
    EXPECT_EQ(std::exchange(ouvido, {}), QStringList({"a2", "c2"}));

    controle.SendSuccessNotify = true;
    controle.Notify(ntCdsInsert);
    // With SendSuccessNotify a second round follows the first: everyone hears 1 for the insertion,
    // then everyone hears 7 for the success.
    EXPECT_EQ(std::exchange(ouvido, {}), QStringList({"a1", "c1", "a7", "c7"}));
    // This observer throws at the deletion and detaches itself at the next notice, the one of
    // failure. The list must bear being changed while it is walked through.
    controle.Attach(&d, [&](TnPeriodos &, TObserverNotifyType tipo) {
        if (tipo == ntCdsDelete)
            throw Exception("Não!");
        controle.Detach(&d);
    });
    EXPECT_THROW(controle.Notify(ntCdsDelete), Exception);
    // Observers a and c hear 5 before d throws, then 8 for the failure, and the exception still
    // reaches the caller.
    EXPECT_EQ(std::exchange(ouvido, {}), QStringList({"a5", "c5", "a8", "c8"}));
    controle.Notify(ntCdsDelete);
    EXPECT_EQ(ouvido.size(), 4) << "the one that left is gone";
}

TEST_F(Apoio, ARegistryWritesForAnOfficeThatIsNotTheChosenOne)
{
    struct TnMobDMObra : TnDMClientDataSet {
        void ValidarDado() override
        {
            // The base validation runs first, so the rule on the name only sees data that passed
            // it.
            TnDMClientDataSet::ValidarDado();
            if (Campo("NOMEEMPRE").AsString() == "x")
                throw EnField(Campo("NOMEEMPRE"), "Nome inválido!");
        }
    };
    for (const int escrit : {1, 2}) {
        Executar("insert into ESCRITORIO (CODIGOESCRIT) values (?)", {escrit});
        Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (?, 1)", {escrit});
    }
    nRegisterClass({"TnMobDMEMPREENDIMENTO", TnDeclaracao::Ler("TnMobDMEMPREENDIMENTO", R"(
        ChavePrimaria = "CODIGOESCRIT;CODIGOEMPREEND"
        VerificaSelecao = "CODIGOESCRIT"
        CommandText = "select t_t.CODIGOESCRIT, t_t.CODIGOEMPREEND, t_t.NOMEEMPRE, t_t.SINDICO from EMPREENDIMENTO t_t"
        [Fields.CODIGOEMPREEND]
        AutoIncrementar = true)"),
                    FabricarDM<TnMobDMObra>});
    Selecao().SetParam("CodigoEscrit", 1);
    {
        // The manager is opened for office 2 while the selection says 1. It must see only the
        // development of office 2, and must leave the selection as it was.
        TnGerenciadorDM obras("TnMobDMEMPREENDIMENTO", 2);
        EXPECT_EQ(obras.DM().nClientDataSet.RecordCount(), 1);
        obras.Inserir();
        obras.SetValorCadastro("NOMEEMPRE", "x");
        EXPECT_THROW(obras.Salvar(), EnField);
        // A refused save leaves the record open, so correcting the value and saving again is
        // enough.
        obras.SetValorCadastro("NOMEEMPRE", "Aurora");
        obras.Salvar();
        // Office 2 already has development 1, so the automatic number is 2, which gives "2/2".
        EXPECT_EQ(Valor("select CODIGOESCRIT || '/' || CODIGOEMPREEND from EMPREENDIMENTO where NOMEEMPRE = 'Aurora'"), Variant("2/2"));

        obras.Inserir();
        obras.SetValorCadastro("SINDICO", 99);
        try {
            // The exception is caught by hand because its message must name the violated foreign
            // key.
            obras.Salvar();
            ADD_FAILURE();
        } catch (const Exception &erro) {
            EXPECT_TRUE(erro.Message().contains("FKEMPREENDIMENTOSINDICO")) << erro.what();
        }
        EXPECT_EQ(obras.DM().Campo("SINDICO").AsInteger(), 99) << "what was set is still there";
        obras.SetValorCadastroAsNull("SINDICO");
        obras.Salvar();
        obras.Deletar();
        // Three rows existed after the last save, and Deletar removed the current one.
        EXPECT_EQ(Valor("select count(*) from EMPREENDIMENTO where CODIGOESCRIT = 2"), Variant(2));
    }
    EXPECT_EQ(Selecao().Param("CodigoEscrit"), Variant(1));
    EXPECT_THROW(TnGerenciadorDM("TnMobDMNada", 1).DM(), Exception);
    Selecao().LimparSelecao();
    nUnRegisterClass("TnMobDMEMPREENDIMENTO");
}
