/*
 * Checks the option lookups, rates, revenue limits and period rules of the Simples regimes. The
 * tests on the database fixture insert option rows and then query one shared object, which is
 * pointed at a company and a date range before it is asked. That object keeps what it loaded, so
 * several tests change company, period or rows under it and check what is kept and what is reset.
 * The calculation tests need no fixture: they call static functions or use objects of their own.
 */
#include "nCripto.h"
#include "nEmpresaDeTeste.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nUtilMP932.h"
#include "nUtilSSimplesFederal_U.h"

using namespace nFisSSimplesFederalFaixa_U;
using namespace nUtilSSimplesFederal_U;
using nUtilMP932::TnUtilMP932;
using nUtilSimplesFederal_U::CarregarLimitesSimplesFederal;
using nUtilSimplesFederal_U::ControleSIMPLESFederal;

namespace {

class Simples : public EmpresaDeTeste {
protected:
    // The texts in colunas and valores go into the statement as they are, so both must list the
    // same items in the same order, and text values bring their own quotes. The default pair only
    // keeps the statement valid when a test needs no further column. In apura, "1" adopts the
    // regime and "0" leaves it.
    static void Optar(int empresa, const char *data, const char *apura, const QString &colunas = "TIPOEMPRESA",
                      const QString &valores = "null")
    {
        Executar(
            QString("insert into OPCAOSSIMPLESFEDERAL (CODIGOEMPRESA, DATASSIMPLESFEDERAL, APURASSIMPLESFEDERAL, %1) values (?, ?, ?, %2)")
                .arg(colunas, valores),
            {empresa, Dia(data), apura});
    }
    // Returns the shared object itself, not a copy. A later call for another company therefore
    // also changes what an earlier reference answers, and some tests rely on that.
    static TnUtilSSimplesFederal &Nacional(int empresa, const char *fim = "31/12/2022")
    {
        auto &nacional = ControleSSIMPLESFederal();
        nacional.CodigoEmpresa = empresa;
        nacional.DataInicial = Dia("01/01/2020");
        nacional.DataFinal = Dia(fim);
        return nacional;
    }
};

}

TEST_F(Simples, ACompanyLeavesTheRegime)
{
    Optar(1, "01/01/2020", "1", "CODIGOIMPOSTO, VARIACAOIMPOSTO", "6106, 1");
    // The exit carries a tax of its own, 9999/9, so that a lookup reading the exit instead of the
    // adoption would show up in the Imposto check.
    Optar(1, "01/01/2022", "0", "CODIGOIMPOSTO, VARIACAOIMPOSTO", "9999, 9");
    Optar(2, "01/01/2020", "0");
    Executar("insert into TABELACTBFISIMPOSTO (CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOTABCTBFIS) values (1, 6106, 1, 40)");
    // An exit takes effect on the day after its date: on 01/01/2022 company 1 still opts, with the
    // option of 01/01/2020. In June the search with the flag finds nothing, while the one without
    // it still gives the last adoption. Company 2 has only an exit, which counts as no adoption at
    // all.
    const struct {
        int empresa;
        const char *data;
        bool optante;
        const char *opcao, *ultimaAdesao;
        int imposto;
    } casos[] = {
        {1, "31/12/2019", false, "", "", 0},
        {1, "01/01/2022", true, "01/01/2020", "01/01/2020", 6106},
        {1, "15/06/2022", false, "", "01/01/2020", 0},
        {2, "15/06/2022", false, "", "", 0},
    };
    for (const auto &caso : casos) {
        auto &nacional = Nacional(caso.empresa);
        // Starts as the opposite of the expected answer, so a search that leaves the flag
        // untouched fails.
        bool optante = !caso.optante;
        EXPECT_EQ(nacional.ProcurarDataOpcao(Dia(caso.data), optante), Dia(caso.opcao)) << caso.data;
        EXPECT_EQ(optante, caso.optante) << caso.data;
        EXPECT_EQ(nacional.ProcurarDataOpcao(Dia(caso.data)), Dia(caso.ultimaAdesao)) << caso.data;
        EXPECT_EQ(nacional.Imposto(Dia(caso.data)).Codigo, caso.imposto) << caso.data;
    }
    // Table 40 is reached through tax 6106/1 of the adoption. This call has to come before the
    // next one, which expects the table found here to stay.
    EXPECT_EQ(Nacional(1).GetTabelaCtbImposto(Dia("01/01/2022")), 40);
    EXPECT_EQ(Nacional(1).GetTabelaCtbImposto(Dia("15/06/2022")), 40) << "without an option the last table stays";
}

TEST_F(Simples, EachEstablishmentAssessesICMSAndISSQN)
{
    // The codes are texts: '2' must read as a fixed ICMS and '3' as an ISSQN by rate.
    Optar(1, "01/01/2020", "1", "TIPOEMPRESA, ICMSFIXO, VALORICMS, ISSQNFIXO, VALORISSQN, CALCULARFATORR", "1, '2', 150.5, '3', 80, 1");
    // The tables belong to company, option date and establishment together. Only establishment 2
    // gets a row.
    Executar(
        "insert into OPCAOSSIMPLESFEDERALRED (CODIGOEMPRESA, DATASSIMPLESFEDERAL, CODIGOESTAB, CODTABSSREDICMS, CODTABSSREDISSQN, CODTABSSMAJISSQN, CODTABSSMAJICMS) "
        "values (1, '2020-01-01', 2, 11, 12, 13, 14)");
    auto &nacional = Nacional(1);
    nacional.CarregarDadosICMSEDadosISSQN(Dia("01/01/2020"), 2);
    EXPECT_EQ(nacional.TipoEmpresa(), 1);
    EXPECT_EQ(nacional.ApuracaoICMS(), taImpostoFixo);
    EXPECT_EQ(nacional.ValorICMS(), 150.5);
    EXPECT_EQ(nacional.ApuracaoISSQN(), taImpostoAliq);
    EXPECT_EQ(nacional.ValorISSQN(), 80);
    EXPECT_TRUE(nacional.CalculaFatorR());
    // Four different numbers, so that two swapped columns can't pass.
    EXPECT_EQ(
        (std::vector{nacional.CodTabSSRedICMS(), nacional.CodTabSSRedISSQN(), nacional.CodTabSSMajISSQN(), nacional.CodTabSSMajICMS()}),
        (std::vector{11, 12, 13, 14}));
    // Same option, other establishment: the table codes must fall back to 0 while the values of
    // the option itself remain.
    nacional.CarregarDadosICMSEDadosISSQN(Dia("01/01/2020"), 1);
    EXPECT_EQ(nacional.CodTabSSRedICMS(), 0) << "this one has no tables";
    EXPECT_EQ(nacional.ValorICMS(), 150.5);

    // Changes the row behind the object. Asked again with the same key it still answers 150.5 from
    // memory; only LimparChave makes it read the new 99.
    Executar("update OPCAOSSIMPLESFEDERAL set VALORICMS = 99");
    nacional.CarregarDadosICMSEDadosISSQN(Dia("01/01/2020"), 1);
    EXPECT_EQ(nacional.ValorICMS(), 150.5);
    nacional.LimparChave();
    nacional.CarregarDadosICMSEDadosISSQN(Dia("01/01/2020"), 1);
    EXPECT_EQ(nacional.ValorICMS(), 99);

    // Company 2 has no such option: nothing of company 1 answers for it.
    Nacional(2).CarregarDadosICMSEDadosISSQN(Dia("01/01/2020"), 2);
    // nacional is the object that the line above pointed at company 2, so these checks read what
    // that unsuccessful load left behind.
    EXPECT_EQ(nacional.ApuracaoICMS(), taJuntoSimples);
    EXPECT_EQ(nacional.ApuracaoISSQN(), taJuntoSimples);
    // None of these values is negative in the test data, so a sum of 0 means that each of them was
    // reset.
    EXPECT_EQ(
        nacional.TipoEmpresa() + nacional.ValorICMS() + nacional.ValorISSQN() + nacional.CodTabSSRedICMS() + nacional.CodTabSSMajICMS(), 0);
    EXPECT_FALSE(nacional.CalculaFatorR());
}

TEST_F(Simples, SettingsOfTheLastOptions)
{
    // The three rows fill different columns on purpose: each getter has to pass over options that
    // leave its column null, and some also over the exit.
    Optar(1, "01/01/2019", "1", "TIPOAPURACAO, REGRAQTDEFUNC, REGIMESSIMPLES, ICMSFIXO", "2, 'antes', 1, '1'");
    Optar(1, "01/01/2021", "1", "REGRAQTDEFUNC, REGIMESSIMPLES, IMPOSTOSFPA, ICMSFIXO, CODIGOACESSO",
          "'depois', 4, '1; 12;;', '3', 'velho'");
    // The exit is the latest row. Its access code and assessment regime are taken, but its
    // TIPOAPURACAO 1 and regime 9 must not win over the adoptions.
    Optar(1, "01/01/2022", "0", "CODIGOACESSO, REGIMEAPURACAO, TIPOAPURACAO, REGIMESSIMPLES", "'" + Cripto("123456") + "', 2, 1, 9");
    auto &nacional = Nacional(1);
    EXPECT_EQ(nacional.PegarRegraQtdeFuncionarios(), "depois");
    EXPECT_EQ(nacional.PegarTipoApuracao(), tassProduto) << "the last adoption that says it";
    EXPECT_EQ(nacional.PegarUltimoCodigoAcesso(), "123456") << "also of an exit";
    EXPECT_EQ(nacional.PegarUltimoRegimeApuracao(), 2);
    // Loads the last adoption up to DataFinal, here the one of 2021 with regime 4. The ICMS
    // setting comes with it: '3' already reads as taImpostoAliq, without a separate load.
    EXPECT_TRUE(nacional.CarregarDadosRegimeSSimples());
    EXPECT_EQ(nacional.RegimeSuperSimples, 4);
    // Blanks around a number and empty items are dropped: "1; 12;;" gives 1 and 12.
    EXPECT_EQ(nacional.ImpostosFolhaSalario, (std::vector{1, 12}));
    EXPECT_EQ(nacional.ApuracaoICMS(), taImpostoAliq);
    // A load for the option of 2019 replaces the ICMS setting with that option's '1'.
    nacional.CarregarDadosICMSEDadosISSQN(Dia("01/01/2019"), 1);
    EXPECT_EQ(nacional.ApuracaoICMS(), taJuntoSimples);
    // With the period ending in 2020 the adoption of 2021 is out of reach, so regime 1 of 2019
    // answers.
    EXPECT_TRUE(Nacional(1, "31/12/2020").CarregarDadosRegimeSSimples());
    EXPECT_EQ(nacional.RegimeSuperSimples, 1);

    // A failed load must also clear the fields. ICMS then reads taNaoAplicavel, unlike after
    // CarregarDadosICMSEDadosISSQN without an option, which gives taJuntoSimples.
    EXPECT_FALSE(Nacional(2).CarregarDadosRegimeSSimples());
    EXPECT_TRUE(nacional.RegimeSuperSimples == 0 && nacional.ImpostosFolhaSalario.empty() && nacional.ApuracaoICMS() == taNaoAplicavel)
        << "company 1 doesn't answer for 2";
    EXPECT_EQ(nacional.PegarRegraQtdeFuncionarios(), "");
    EXPECT_EQ(nacional.PegarTipoApuracao(), tassNatureza);
    // Empty items are skipped, but text that is not a number is an error.
    EXPECT_THROW(TnUtilSSimplesFederal::ToImpostoFolhaSalarioArray("1;x"), EConvertError);
}

TEST_F(Simples, SinceWhenWithoutABreak)
{
    // Two runs of adoptions, from 2015 and from 2018, each repeated a year later and closed by an
    // exit.
    for (const auto &[data, apura] : {std::pair("01/01/2015", "1"),
                                      {"01/01/2016", "1"},
                                      {"01/01/2017", "0"},
                                      {"01/01/2018", "1"},
                                      {"01/01/2019", "1"},
                                      {"01/01/2020", "0"}})
        Optar(1, data, apura);
    // The answer is the start of the unbroken run, not the latest adoption: the end of 2016 gives
    // 2015. The day of the exit, 01/01/2017, still belongs to the run and the next day does not.
    // After that the count starts anew in 2018.
    const struct {
        const char *final, *desde;
    } casos[] = {
        {"31/12/2014", ""}, {"31/12/2016", "01/01/2015"}, {"01/01/2017", "01/01/2015"},
        {"02/01/2017", ""}, {"31/12/2019", "01/01/2018"}, {"31/12/2020", ""},
    };
    for (const auto &caso : casos)
        EXPECT_EQ(DataUltimaOpSSimplesFederal(1, Dia(caso.final)), Dia(caso.desde)) << caso.final;
    EXPECT_FALSE(DataUltimaOpSSimplesFederal(2, Dia("31/12/2019")));
}

TEST_F(Simples, TheOldRegimeKnowsTheKindOfCompany)
{
    Executar(
        "insert into OPCAOSIMPLESFEDERAL (CODIGOEMPRESA, DATASIMPLESFEDERAL, APURASIMPLESFEDERAL, CODIGOIMPOSTO, VARIACAOIMPOSTO, TIPOEMPRESA) values (1, '1999-01-01', '1', 6106, 3, 1)");
    Executar(
        "insert into OPCAOSIMPLESFEDERAL (CODIGOEMPRESA, DATASIMPLESFEDERAL, APURASIMPLESFEDERAL, TIPOEMPRESA) values (1, '2004-01-01', '1', 2)");
    auto &federal = ControleSIMPLESFederal();
    federal.CodigoEmpresa = 1;
    federal.DataFinal = Dia("30/06/2007");
    // TipoEmpresa answers for the option found by the last search, so each check of it has to
    // follow its own ProcurarDataOpcao. The option of 2004 rules from its very first day.
    EXPECT_EQ(federal.ProcurarDataOpcao(Dia("31/12/2003")), Dia("01/01/1999"));
    EXPECT_EQ(federal.TipoEmpresa(), 1);
    EXPECT_EQ(federal.Imposto(Dia("31/12/2003")).Variacao, 3);
    EXPECT_EQ(federal.ProcurarDataOpcao(Dia("01/01/2004")), Dia("01/01/2004"));
    EXPECT_EQ(federal.TipoEmpresa(), 2);
    // A search that finds nothing must bring the kind back to 0 instead of keeping the 2 of
    // company 1.
    federal.CodigoEmpresa = 2;
    EXPECT_FALSE(federal.ProcurarDataOpcao(Dia("01/01/2004")));
    EXPECT_EQ(federal.TipoEmpresa(), 0);
}

TEST_F(Simples, UnderTestTheCacheIsHandedOver)
{
    // This switch is global. It has to be off again at the end, or later tests could not get the
    // shared object.
    Programa().ModoTeste = true;
    try {
        ControleSSIMPLESFederal();
        // Reached only if the shared object was handed out in spite of the test mode.
        ADD_FAILURE();
    } catch (const Exception &erro) {
        EXPECT_TRUE(erro.Message().startsWith("Deve ser utilizado injeção de dependencia na classe que utiliza este singleton!\n"))
            << erro.what();
        EXPECT_TRUE(erro.Message().contains("ControleSSIMPLESFederal")) << "who asked: " << erro.what();
    }
    Programa().ModoTeste = false;
}

TEST(CalculosSimples, RatesOfABracket)
{
    // The last argument cuts instead of rounding: 1000.25 at 3.456% is 34.56864, which rounds to
    // 34.57 and is cut to 34.56.
    EXPECT_EQ(TnUtilSSimplesFederal::AplicarAliquota(1000, 3.456, false), 34.56);
    EXPECT_EQ(TnUtilSSimplesFederal::AplicarAliquota(1000.25, 3.456, false), 34.57);
    EXPECT_EQ(TnUtilSSimplesFederal::AplicarAliquota(1000.25, 3.456, true), 34.56);

    TnFaixa faixa;
    faixa.AliqTotal = 100; // not one of the taxes
    faixa.AliqIRPJ = 0.35;
    faixa.AliqIPI = 0.5;
    faixa.AliqICMS = 1.25;
    faixa.AliqISS = 2;
    // Half of each rate on 1,000.99: 1.7517 + 2.5025 and 6.2562 + 10.0099, each rounded by itself.
    EXPECT_EQ(TnUtilSSimplesFederal::AplicarAliquotasFederais(1000.99, faixa, 0.5), 4.25);
    EXPECT_EQ(TnUtilSSimplesFederal::AplicarAliquotasEstaduais(1000.99, faixa, 0.5), 16.27);
    EXPECT_EQ(TnUtilSSimplesFederal::AplicarAliquotas(1000.99, faixa, 0.5), 20.52);

    // The function is static but remembers whose turn it is: calls give the federal part, then the
    // state part, then the federal one again. Creating an object starts the sequence anew, so the
    // loop begins with 4.25 although a call came before it.
    TnUtilSSimplesFederal::AplicarAliquotas2020(1000.99, faixa, 0.5);
    const TnUtilSSimplesFederal outra;
    for (const double esperado : {4.25, 16.27, 4.25})
        EXPECT_EQ(TnUtilSSimplesFederal::AplicarAliquotas2020(1000.99, faixa, 0.5), esperado);
}

TEST(CalculosSimples, FactorR)
{
    EXPECT_EQ(TnUtilSSimplesFederal::CalcularFatorR(100000, 28000, true), 0.28);
    // Without revenue there is nothing to divide by: payroll alone gives 100, and no payroll gives
    // 0 with or without revenue.
    EXPECT_EQ(TnUtilSSimplesFederal::CalcularFatorR(0, 5000, true), 100);
    EXPECT_EQ(TnUtilSSimplesFederal::CalcularFatorR(100000, 0, true), 0);
    EXPECT_EQ(TnUtilSSimplesFederal::CalcularFatorR(0, 0, true), 0);
    // 83990 / 300000 is 0.27997. Up to March 2018 it is rounded to 0.28, from April it is cut to
    // 0.27. The time of 23:00 checks that the last day counts to its end, and the 84000 below that
    // an exact 0.28 survives the cutting.
    EXPECT_EQ(TnUtilSSimplesFederal::CalcularFatorRConformePeriodo(300000, 83990, EncodeDateTime(2018, 3, 31, 23, 0, 0)), 0.28);
    EXPECT_EQ(TnUtilSSimplesFederal::CalcularFatorRConformePeriodo(300000, 83990, EncodeDate(2018, 4, 1)), 0.27);
    EXPECT_EQ(TnUtilSSimplesFederal::CalcularFatorRConformePeriodo(300000, 84000, EncodeDate(2018, 4, 1)), 0.28);
}

TEST(CalculosSimples, RevenueLimits)
{
    TnUtilSSimplesFederal nacional;
    // The state limit may be lower than the federal one: half of it for AM in 2012, a quarter for
    // AC in 2018. The EPP limit is ten times the ME limit in each case.
    const struct {
        int ano;
        const char *uf;
        double federal, estadual;
    } casos[] = {{2011, "SP", 240000, 240000}, {2012, "AM", 360000, 180000}, {2018, "AC", 480000, 120000}};
    for (const auto &caso : casos) {
        nacional.DataInicial = EncodeDate(caso.ano, 1, 1);
        nacional.SiglaEstado = caso.uf;
        nacional.CarregarInfoSSimplesFederal();
        EXPECT_EQ(nacional.LimiteFederalME, caso.federal);
        EXPECT_EQ(nacional.LimiteFederalEPP, caso.federal * 10);
        EXPECT_EQ(nacional.LimiteEstadualME, caso.estadual);
        EXPECT_EQ(nacional.LimiteEstadualEPP, caso.estadual * 10);
    }

    // The old regime: in the first year in proportion to the whole months.
    const struct {
        TDateTime inicio, referencia;
        double me;
    } antigos[] = {
        {EncodeDate(2007, 3, 10), EncodeDate(2008, 6, 15), 240000},
        {EncodeDate(2004, 3, 10), EncodeDate(2005, 12, 31), 120000},
        {EncodeDate(2005, 2, 1), EncodeDate(2005, 6, 15), 110000},
        {EncodeDate(2007, 3, 10), EncodeDate(2007, 6, 15), 180000},
    };
    for (const auto &caso : antigos) {
        const auto limites = CarregarLimitesSimplesFederal(caso.inicio, caso.referencia);
        EXPECT_EQ(limites.ME, caso.me);
        EXPECT_EQ(limites.EPP, caso.me * 10);
        // This limit is not reduced in the first year.
        EXPECT_EQ(limites.Terceiro, 720000);
    }
}

TEST(CalculosSimples, OperationsByPeriod)
{
    EXPECT_EQ(TnUtilSSimplesFederal::GetVersaoValidadorOperacaoFisOrdem(EncodeDate(2015, 12, 31)), "SSIMPLESvVERSAO2006");
    EXPECT_EQ(TnUtilSSimplesFederal::GetVersaoValidadorOperacaoFisOrdem(EncodeDate(2016, 1, 1)), "SSIMPLESvVERSAO2016");
    // Gives the first day from which the version in force applies, not the date asked for.
    EXPECT_EQ(TnUtilSSimplesFederal::GetCompetenciaOperacaoFisOrdem(EncodeDate(2015, 12, 31)), EncodeDate(2006, 1, 1));
    for (const int exterior : {2610, 2638, 2640, 2647, 2677, 2649, 70030, 2681, 70050, 2682, 2772, 2678, 2679})
        EXPECT_TRUE(TnUtilSSimplesFederal::EhOperacaoMercadoExterno(exterior)) << exterior;
    // 2680 lies between the listed 2679 and 2681, so the operations can't be tested as a range.
    EXPECT_FALSE(TnUtilSSimplesFederal::EhOperacaoMercadoExterno(2680));
}

TEST(FaixaSimples, RatesAndDescriptions)
{
    TnFaixa faixa;
    EXPECT_EQ(faixa.GetDescricao(), "De 0,00 a 0,00");
    // Each rate is a quarter of its enumerator: ICMS is 7 and gets 1.75, ISS is 9 and gets 2.25.
    // The nine together make 11.25, so 7.25 remains as the total once these two are zeroed.
    for (int imposto = TnAliqIRPJ; imposto <= TnAliqISS; ++imposto)
        faixa.SetValorAliquota(TnAliqImposto(imposto), imposto * 0.25);
    EXPECT_EQ(faixa.AliqTotal, 0) << "whoever fills the rates adds them up";
    EXPECT_EQ(faixa.AliqICMS, 1.75);
    faixa.ZerarAliquotas({TnAliqICMS, TnAliqISS});
    EXPECT_EQ(faixa.GetValorAliquota(TnAliqTotal), 7.25);
    // 10 comes just after TnAliqISS; a value outside the enumerators answers 0 instead of failing.
    EXPECT_EQ(faixa.GetValorAliquota(TnAliqImposto(10)), 0);

    faixa.NumeroFaixa = 6;
    faixa.ReceitaInicial = 3600000.01;
    faixa.ReceitaFinal = 4800000;
    // This form shows only the end of the bracket. The tdAcima form below shows its start without
    // the extra cent: 3,600,000.01 is written as 3.600.000,00.
    faixa.TipoDescricao = tdAte;
    EXPECT_EQ(faixa.GetDescricao(), "Até 4.800.000,00");
    faixa.TipoDescricao = tdAcima;
    const QStringList linhas = faixa.GetDescricaoCompleta().split("\r\n");
    EXPECT_EQ(linhas.mid(0, 4), (QStringList{"----- Faixa 6-----", "Acima de 3.600.000,00", "classe: TnFaixa", "AliqPIS: 1"}));
    // The rates between AliqPIS and the total are not compared; the text must end with the total
    // and a rule of 30 dashes.
    EXPECT_EQ(linhas.mid(12), (QStringList{"AliqTotal: 7,25", QString(30, u'-')}));
}

TEST(MP932, ReducedContributionsInThreeMonths)
{
    // Only April to June 2020 count, both ends included, and the same month of another year does
    // not.
    EXPECT_FALSE(TnUtilMP932::PeriodoValido(EncodeDate(2020, 3, 31)));
    EXPECT_TRUE(TnUtilMP932::PeriodoValido(EncodeDate(2020, 4, 1)));
    EXPECT_TRUE(TnUtilMP932::PeriodoValido(EncodeDate(2020, 6, 30)));
    EXPECT_FALSE(TnUtilMP932::PeriodoValido(EncodeDate(2020, 7, 1)));
    EXPECT_FALSE(TnUtilMP932::PeriodoValido(EncodeDate(2021, 4, 15)));
    const TDateTime maio = EncodeDate(2020, 5, 1);
    // Inside the period the further arguments decide: 1 passes with 6 but not with 4, 2 passes
    // alone and 3 does not.
    EXPECT_FALSE(TnUtilMP932::PeriodoValido(maio, 7, 3));
    EXPECT_FALSE(TnUtilMP932::PeriodoValido(maio, 1, 4));
    EXPECT_TRUE(TnUtilMP932::PeriodoValido(maio, 1, 6));
    EXPECT_TRUE(TnUtilMP932::PeriodoValido(maio, 2));
    EXPECT_FALSE(TnUtilMP932::PeriodoValido(maio, 3));
}
