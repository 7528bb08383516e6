/*
 * Checks the federal tax options against rows written to a test database, and three calculations
 * without one: the hidden formula variables, the credit shares and the operations of Simples
 * Nacional. The database tests insert dated rows, set company, establishment and date on the
 * application's shared controllers and then ask. Since the controllers keep what they have read,
 * some tests also change rows behind them to see when an answer stays and when it is read again.
 */
#include "nOpcoesDeTeste.h"
#include "nUtilCalcProporcaoLRDACON_U.h"
#include "nUtilCfgEmpresaFis_U.h"
#include "nUtilConfigEFDUnificado_U.h"
#include "nUtilContPatronal_U.h"
#include "nUtilIPI_U.h"
#include "nUtilOpcaoFunrural_U.h"
#include "nUtilSSimplesFederalControleOperacao_U.h"

using namespace nUtilContPatronal_U;
using namespace nUtilOpcaoEFD_U;

namespace {

// Its helpers move a shared controller to a date and return that same object, so a reference taken
// earlier moves along with the next call.
class Federal : public OpcoesDeTeste {
protected:
    static TnUtilOpcaoEFD &EFD(const char *data, int64_t estab = 1, int64_t empresa = 1)
    {
        ControleOpcaoEFD().DataOpcao = Dia(data);
        return Do(ControleOpcaoEFD(), estab, empresa);
    }
    static TnUtilContPatronal &Patronal(const char *data)
    {
        UtilControlePatronal().CodigoEmpresa = 1;
        UtilControlePatronal().SetDataFinal(Dia(data));
        return UtilControlePatronal();
    }
    // Stores the rate of an NCM code or of its first digits, without points. The exceptions are
    // codes split by semicolons.
    static void NCM(const char *codigo, double aliquota, const Variant &excecoes = {}, const char *de = "01/01/2020",
                    const char *ate = "31/12/2100")
    {
        Incluir("CFGNCMCONTRIBUICAOPREV",
                {{"CODIGONCM", codigo}, {"ALIQUOTA", aliquota}, {"EXCECOES", excecoes}, {"DATAINICIAL", Dia(de)}, {"DATAFINAL", Dia(ate)}});
    }
};

}

// Establishment 2 is an ordinary branch whose own row must be passed over, 3 an SCP with a row and
// 4 an SCP without one. So 2 and 4 both answer 1, from establishment 1.
TEST_F(Federal, BranchesShareTheEFDOptionAndAnSCPHasItsOwn)
{
    for (const int scp : {3, 4, 5})
        CriarEstabelecimento(1, scp);
    Executar("update ESTAB set SOCIEDADECONTAPARTICIPACAO = '1' where CODIGOESTAB >= 3");
    Executar("update ESTAB set DATAENCERATIV = '2020-12-31' where CODIGOESTAB = 5");
    Optar("EFD", "01/01/2020", 1, {{"INDINCTRIB", 1}, {"FORMARECDEBITOSCP", 1}});
    Optar("EFD", "01/01/2020", 1, {{"CODIGOESTAB", 2}, {"INDINCTRIB", 3}});
    Optar("EFD", "01/01/2020", 1, {{"CODIGOESTAB", 3}, {"INDINCTRIB", 2}, {"REGIMEAPU", 1}, {"FORMARECDEBITOSCP", 0}});
    EXPECT_EQ(EFD("01/06/2020", 2).GetIncTributaria(), 1);
    EXPECT_EQ(EFD("01/06/2020", 4).GetIncTributaria(), 1);
    EXPECT_FALSE(EFD("01/06/2020", 4).DeveGerarF525());
    EXPECT_TRUE(EFD("01/06/2020", 3).DeveGerarF525());
    // Establishment 3 itself says 0, but an SCP takes this choice from establishment 1, which says
    // 1.
    EXPECT_EQ(EFD("01/06/2020", 3).FormaRecDebitoSCP(), frdIndividual);

    // Establishment 5 closed on 31/12/2020, so January 2021 leaves only 3 and 4.
    EXPECT_EQ(EFD("01/06/2020").GetFiltroListaEstabSCP(Dia("01/01/2021"), Dia("31/01/2021"), "L."),
              "(L.CODIGOESTAB = 3 OR L.CODIGOESTAB = 4)");
    EXPECT_FALSE(EFD("01/06/2020").GetTemEstabSCPAtivo(Dia("01/01/2019"), Dia("31/12/2019")));
    EXPECT_FALSE(EFD("01/06/2020", 1, 2).GetTemEstabSCPAtivo(Dia("01/01/2021"), Dia("31/01/2021")));
}

TEST_F(Federal, NoEFDValueStaysFromTheLastCompany)
{
    Optar("EFD", "01/01/2020", 1,
          {{"APURAPIS", "1"}, {"INDNATPJ", 3}, {"INDINCTRIB", 3}, {"ORDEMCOMPENSACAO", "3;1;2"}, {"INDCREDAGRO", 0}});
    Optar("EFD", "01/01/2021", 0, {{"APURAPIS", "1"}, {"INDINCTRIB", 3}});
    const auto valores = [](TnUtilOpcaoEFD &efd) {
        return std::vector<int64_t>{
            efd.ApuraPis(),    efd.NaturezaPJ(),         efd.GetIncTributaria(),        efd.GetRegimeApuracao(),
            efd.IndCredAgro(), efd.GetProporcaoRecCum(), efd.GetFormaControleRetidos(), int64_t(efd.OrdemCompensacao().size())};
    };
    // An empty column and a missing option differ. The empty REGIMEAPU reads 2 in a row that opts,
    // but 0 without an option; the empty PROPORCAORECCUM reads 0 and 2. The stored 0 of
    // INDCREDAGRO must stay 0 and not turn into the default 1.
    const std::vector<int64_t> optante{1, 3, 3, 2, 0, 0, 1, 3}, outra{0, 0, 0, 0, 1, 2, 1, 0};
    EXPECT_EQ(valores(EFD("31/12/2020")), optante);
    EXPECT_EQ(valores(EFD("31/12/2020", 1, 2)), outra);
    EXPECT_EQ(EFD("31/12/2020").OrdemCompensacao(), (std::vector<int64_t>{3, 1, 2}));
    // The row of this day leaves the EFD, so its APURAPIS and INDINCTRIB must not show.
    EXPECT_EQ(valores(EFD("01/01/2021")), outra);
}

TEST_F(Federal, TheAccountingTablesOfCOFINSNeedItsOwnFlag)
{
    // The two flags swap between the years: tables of COFINS that followed APURAPIS would give 0
    // in 2020 and 77 in 2021.
    for (const auto &[data, pis, cofins] : {std::tuple{"01/01/2020", "0", "1"}, {"01/01/2021", "1", "0"}})
        Optar("EFD", data, 1, {{"APURAPIS", pis}, {"APURACOFINS", cofins}, {"CODIMPOSTOCOFINSNC", 5856}, {"VARIMPOSTOCOFINSNC", 1}});
    Incluir("TABELACTBFISIMPOSTO", {{"CODIGOIMPOSTO", 5856}, {"VARIACAOIMPOSTO", 1}, {"CODIGOTABCTBFIS", 77}});
    EXPECT_EQ(EFD("01/06/2020").GetTabCtbCOFINS(), 77);
    // COFINS is assessed here, but the row has no cumulative tax code, so no table matches.
    EXPECT_EQ(EFD("01/06/2020").GetTabCtbCOFINSCUM(), 0);
    EXPECT_EQ(EFD("01/06/2021").GetTabCtbCOFINS(), 0);

    EXPECT_TRUE(EFD("01/06/2021").GetUltimoPeriodoApuradoComSldSCPNaOstensiva().Vazia());
    Incluir("TOTALEFDOPERACAOFIS", {{"CODIGOOPERACAOFIS", 51999}, {"DATATOTAL", Dia("10/03/2021")}});
    // A later month under another operation must not count, or the answer would be April.
    Incluir("TOTALEFDOPERACAOFIS", {{"CODIGOOPERACAOFIS", 51998}, {"DATATOTAL", Dia("10/04/2021")}});
    EXPECT_EQ(EFD("01/06/2021").GetUltimoPeriodoApuradoComSldSCPNaOstensiva(), Dia("31/03/2021"));
}

TEST_F(Federal, TheUnifiedConfigurationPrefersTheEFDOption)
{
    auto &config = Do(nUtilConfigEFDUnificado_U::ConfigEFDUnificado());
    // This option starts in 2021, so a question about 2020 has to fall back on OPCAOSPEDPISCOFINS.
    Optar("EFD", "01/01/2021", 1, {{"INDNATPJ", 0}, {"INDATIV", 1}});
    config.DataFinal = Dia("31/12/2020");
    EXPECT_FALSE(config.PossuiConfigEFD());
    // With neither configuration the activity is the default 9 of TnConfig.
    EXPECT_EQ(config.IndAtivPrepond(), 9);
    // The older row goes in last, so a choice by order of insertion would give 4 and not 2.
    for (const auto &[data, atividade] : {std::pair{"01/01/2020", 2}, {"01/01/2019", 4}})
        Incluir("OPCAOSPEDPISCOFINS", {{"DATASPEDPISCOFINS", Dia(data)}, {"INDNATPJ", 4}, {"INDATIV", atividade}});
    // The same question gave 9 before the rows came; that answer must not stay.
    EXPECT_EQ(config.IndAtivPrepond(), 2);
    EXPECT_TRUE(config.EmpresaSociaOstensiva());
    config.DataFinal = Dia("01/01/2021");
    EXPECT_EQ(config.IndAtivPrepond(), 1);
    EXPECT_FALSE(config.EmpresaSociaOstensiva());
}

TEST_F(Federal, IPIAndFunruralEndOnTheDayOfTheExit)
{
    Optar("IPI", "01/01/2020", 1, {{"TIPOAPURACAO", 2}});
    // The exits carry values too, 1 and 2, which must not show from this day on.
    Optar("IPI", "01/06/2020", 0, {{"TIPOAPURACAO", 1}});
    Optar("FUNRURAL", "01/01/2020", 1, {{"ALIQUOTA", 1.5}});
    Optar("FUNRURAL", "01/06/2020", 0, {{"ALIQUOTA", 2}});
    auto &ipi = Do(nUtilIPI_U::ControleIPI());
    auto &funrural = nUtilOpcaoFunrural_U::ControleOpcaoFunrural();
    funrural.CodigoEmpresa = 1;
    ipi.DataInicial = funrural.DataOpcao = Dia("31/05/2020");
    EXPECT_TRUE(ipi.ApuraIPI() && funrural.EhOptanteFunrural());
    // One sum checks both controllers: 2 from IPI and 1.5 from Funrural.
    EXPECT_EQ(ipi.TipoApuracao() + funrural.Aliquota(), 3.5);
    // IPI is opted for by establishment, so 2 gets nothing from the option of 1.
    EXPECT_EQ(Do(ipi, 2).TipoApuracao(), 0);
    Do(ipi).DataInicial = funrural.DataOpcao = Dia("01/06/2020");
    EXPECT_FALSE(ipi.ApuraIPI() || funrural.EhOptanteFunrural());
    EXPECT_EQ(ipi.TipoApuracao() + funrural.Aliquota(), 0);
}

TEST_F(Federal, ThePayrollTaxReadsItsLatestRowWhateverItSays)
{
    Optar("CONTPATRONAL", "01/12/2015", 1, {{"TIPOAPURACAO", 1}});
    // Unlike the exit from IPI, this row is still read: ApuraEFDReinf comes out true beside a
    // false ApuraContPatronal.
    Optar("CONTPATRONAL", "01/07/2018", 0, {{"APURAEFDREINF", 1}});
    EXPECT_TRUE(Patronal("30/11/2015").DataOpcao().Vazia());
    EXPECT_TRUE(Patronal("30/06/2018").ApuraContPatronal());
    // The stored 1 means cash, whose enum value is 0, so column and enum can't be compared as
    // numbers.
    EXPECT_EQ(Patronal("30/06/2018").TipoApuracao(), taRegimeCaixa);
    // The date asked for has no say here; the latest row of all, of 01/07/2018, doesn't assess the
    // contribution.
    EXPECT_FALSE(Patronal("30/06/2018").ApuraContPatronalUltima());
    EXPECT_FALSE(Patronal("01/07/2018").ApuraContPatronal());
    EXPECT_TRUE(Patronal("01/07/2018").ApuraEFDReinf());
    Executar("update OPCAOCONTPATRONAL set APURACONTPATRONAL = '1'");
    // Executar changes the table behind the controller, so the old answer stays until ForcaRefresh
    // is set.
    EXPECT_FALSE(Patronal("01/07/2018").ApuraContPatronal());
    UtilControlePatronal().ForcaRefresh = true;
    EXPECT_TRUE(UtilControlePatronal().ApuraContPatronal() && UtilControlePatronal().ApuraContPatronalUltima());
}

TEST_F(Federal, TheMostSpecificNCMOfTheMonthGivesTheRate)
{
    // No month has been set yet, and a rate can't be given without one.
    EXPECT_THROW(UtilControlePatronal().ControleNCM().GetAliquotaNCM("8471"), Exception);
    NCM("8471", 2.5);
    NCM("84713012", 1.5, {}, "01/01/2020", "31/03/2020");
    // It starts on the last day of March, but a month is judged by its first day: March has no
    // rate for 85, and April has 4.
    NCM("85", 4, {}, "31/03/2020");
    const TnValores sempre{{"DATAINICIAL", Dia("01/01/2020")}, {"DATAFINAL", Dia("31/12/2100")}};
    Incluir("CFGNCMBENEFJUDIC", {sempre[0], sempre[1], {"CODIGONCM", "8471"}, {"ALIQUOTA", 1}});
    Incluir("OPERACAOFIS", {{"CODIGOOPERACAOFIS", 7}});
    Incluir("CFGOPERACAOCONTRIBUICAOPREV", {sempre[0], sempre[1], {"CODIGOOPERACAOFIS", 7}, {"CODIGOATIVIDADE", "25"}, {"ALIQUOTA", 4.5}});

    auto &ncm = Patronal("10/03/2020").ControleNCM();
    // This product falls under 8471 and 84713012, and the longer code wins; 8471.50.10 falls only
    // under 8471 and gets 2.5.
    EXPECT_EQ(ncm.GetAliquotaNCM("8471.30.12"), 1.5);
    EXPECT_EQ(ncm.GetAliquotaNCM("8471.50.10"), 2.5);
    EXPECT_EQ(ncm.GetAliquotaNCM("8504.40.10"), 0);
    // Two codes of eight digits run together: 8471 filled up with zeros, and the whole code of the
    // product without a rate.
    EXPECT_EQ(ncm.GetAgrupamentoNCM("8471.50.10") + ncm.GetAgrupamentoNCM("8504.40.10"), "8471000085044010");
    // Here the product without a rate becomes 09999999. For services, below, activity 25 is filled
    // from the left to 00000025 and an unknown operation gives 99999999.
    EXPECT_EQ(ncm.GetCodAtividadeFabrica("8471.50.10") + ncm.GetCodAtividadeFabrica("8504.40.10"), "8471000009999999");
    EXPECT_EQ(ncm.GetCodAtividadePrestServico(7) + ncm.GetCodAtividadePrestServico(8), "0000002599999999");
    EXPECT_EQ(ncm.GetAliquotaOperacao(7), 4.5);
    EXPECT_EQ(ncm.GetAliquotaNCMBenefAcaoJudic("8471", 1), 1);
    // The benefit wants the very code stored: 84715010 doesn't fall under 8471 as it does for the
    // common rate.
    EXPECT_EQ(ncm.GetAliquotaNCMBenefAcaoJudic("84715010", 1) + ncm.GetAliquotaNCMBenefAcaoJudic("8471", 2), 0);
    EXPECT_TRUE(ncm.EhAliquotaNCMBenefAcaoJudic(1, 1) && !ncm.EhAliquotaNCMBenefAcaoJudic(1, 2.5));

    Executar("update CFGNCMCONTRIBUICAOPREV set ALIQUOTA = 3 where CODIGONCM = '8471'");
    // March has been read already, so it keeps 2.5; the new 3 shows once the month changes.
    EXPECT_EQ(Patronal("31/03/2020").ControleNCM().GetAliquotaNCM("8471.50.10"), 2.5);
    EXPECT_EQ(Patronal("01/04/2020").ControleNCM().GetAliquotaNCM("8471.30.12"), 3);
    // The reference was taken in March, but it is the controller's own object and has moved to
    // April.
    EXPECT_EQ(ncm.GetAliquotaNCM("8504.40.10"), 4);
}

TEST_F(Federal, TheNCMConditionTakesProductsAsTheyAreStored)
{
    EXPECT_EQ(Patronal("31/12/2019").ControleNCM().GetFiltoSQLNCM("N"), "");
    // The exceptions take out one product, 0207.14.00, and the whole of 0210. That of 847130 below
    // has no effect on 8471.30.12, which 8471 still covers.
    NCM("02", 1, "02071400;0210");
    NCM("8471", 1);
    NCM("847130", 1, "84713012");
    NCM("8472", 1);
    NCM("84733049", 1);
    NCM("1901Ex01", 1);
    const QString filtro = Patronal("31/01/2020").ControleNCM().GetFiltoSQLNCM("CODIGONCM");
    // The neighbours 8471 and 8472 become one range, written with the points of the mask.
    EXPECT_TRUE(filtro.contains("between '8471.00.00' and '8472.99.99'")) << filtro.toStdString();
    // Kept in ascending order, since it is compared with a list that the query sorts.
    const QStringList dentro{"0207.11.00", "1901.Ex.01", "8471.30.12", "8472.90.10", "8473.30.49"};
    int64_t codigo = 0;
    // The last five must stay out: two exceptions, a code without a rate, 1901 without its Ex 01,
    // and the code just after 8473.30.49.
    for (const QString &ncm : dentro + QStringList{"0207.14.00", "0210.00.00", "0301.11.10", "1901.10.10", "8473.30.50"})
        CriarProduto(++codigo, ncm);
    EXPECT_EQ(Valor("select cast(list(CODIGONCM) as varchar(200)) from (select CODIGONCM from PRODUTO where " + filtro + " order by 1)")
                  .AsString(),
              dentro.join(','));

    Executar("update CFGEMPRESAGEM set MASCCLASSIFFISCALPROD = '99999999'");
    // The mask is kept under the company's key, and Executar doesn't announce the change, so the
    // key has to be dropped by hand.
    UtilControlePatronal().LimparChave();
    EXPECT_TRUE(UtilControlePatronal().ControleNCM().GetFiltoSQLNCM("N").contains("not(N = '02071400')"));
}

TEST(PayrollTax, FormulasSeeOnlyTheVariablesOfRevenue)
{
    // OcultarFormulaFIS is a template and uses just these two members, so a plain struct will do
    // and can record the hidden names.
    struct {
        TnClientDataSet cdsVarFis;
        QStringList Ocultas;
        void DeixarFieldOculto(TField &campo) { Ocultas << campo.FieldName; }
    } regra;
    regra.cdsVarFis.FieldDefs = {{"vlrContabil", ftFloat}, {"vlrIRRF", ftFloat}, {"vlrPedagio", ftFloat}};
    // The dataset must be open: on a closed one OcultarFormulaFIS returns at once and hides
    // nothing.
    regra.cdsVarFis.CreateDataSet();
    TnUtilContPatronal::OcultarFormulaFIS(&regra);
    EXPECT_EQ(regra.Ocultas, QStringList{"vlrIRRF"});
}

TEST_F(Federal, CompanySettingsAreThoseOfTheCompanyAskedFor)
{
    using namespace nUtilCfgEmpresaFis_U;
    // The "x" is no valid choice and has to read as prManual, like a company without a row.
    Incluir("CFGEMPRESAFIS",
            {{"USAPGTOSAIRETIDO", "2"}, {"USAPGTOSAIRETPISCOFINSCSLL", "x"}, {"FORMACONTABILIZACAORETENT", "2"}, {"DMED", "1"}});
    auto &cfg = UtilCfgEmpresaFis();
    // Going back to company 1 shows that the defaults of company 2 don't stay either.
    for (const int empresa : {1, 2, 1}) {
        EXPECT_EQ(cfg.GetUsaPgtoSaiRetido(empresa), empresa == 1 ? prCompensacaoNaDuplicata : prManual);
        EXPECT_EQ(cfg.GetUsaPgtoSaiRetPisCofinsCsll(empresa), prManual);
        EXPECT_EQ(cfg.GetFormaContabilizacaoRetEnt(empresa), empresa == 1 ? 2 : 1);
        EXPECT_EQ(cfg.GetDMED(empresa), empresa == 1);
    }
    Executar("delete from CFGEMPRESAFIS");
    // The row is gone, but the answer stays until LimparChaveConfig drops the key.
    EXPECT_TRUE(cfg.GetDMED(1));
    cfg.LimparChaveConfig();
    EXPECT_FALSE(cfg.GetDMED(1));
}

TEST(CreditShares, AddUpToExactlyAHundred)
{
    // Three rounded thirds make 99.9999999999999, so one of them ends in 4. In the case of 4, 1
    // and 1 the rounded shares would exceed 100 by the same last digit, so the first ends in 6 and
    // not 7.
    const struct {
        long double T, N, E, C;
        int CST;
        const char *Esperadas;
    } casos[] = {
        {1, 1, 1, 0, 56, "33.3333333333333 33.3333333333333 33.3333333333334 0"},
        {2, 1, 0, 0, 63, "66.6666666666667 33.3333333333333 0 0"},
        {4, 1, 0, 1, 53, "66.6666666666666 16.6666666666667 0 16.6666666666667"},
        {1000, 0, 0, 0, 50, "100 0 0 0"},
        {1000, 0, 0, 0, 55, "0 0 0 0"},
        {1000, 0, 0, 0, 70, "0 0 0 0"},
        {1, -2, 0, 0, 50, "100 0 0 0"},
        {300, -50, 0, 100, 51, "0 0 0 100"}, // not the 75 of CST 50
        {300, -100, 0, 100, 51, "0 0 0 100"},
    };
    nUtilCalcProporcaoLRDACON_U::TnCalcProporcaoLRDACON calculo;
    // The CST decides which revenues take part: 1000 of T alone gives 100 under 50, but nothing
    // under 55 or 70. A negative N takes no share, which under 51 leaves the whole 100 to C.
    for (const auto &caso : casos) {
        calculo.ExecutarProporcaoLR(caso.T, caso.N, caso.E, caso.C);
        const auto p = calculo.GetProporcaoCST(caso.CST);
        // Fifteen significant digits are just enough to show the last decimal, where the rounding
        // is settled.
        EXPECT_EQ(QString::asprintf("%.15Lg %.15Lg %.15Lg %.15Lg", p.RecTributada, p.RecNaoTributada, p.RecExportacao, p.RecCumulativa),
                  caso.Esperadas);
    }
}

TEST(SimplesNacional, ItsOperationsChangedWith2016)
{
    using Operacoes = nUtilSSimplesFederalControleOperacao_U::TnUtilSSimplesFederalControleOperacao;
    // The time of day must not carry the last minute of 2015 over into 2016.
    EXPECT_EQ(Operacoes::GetOpeReceitaBrutaAcumulada(EncodeDateTime(2015, 12, 31, 23, 59, 0)), 2688);
    EXPECT_EQ(Operacoes::GetOpeReceitaBrutaAcumulada(EncodeDate(2016, 1, 1)), 2783);
}
