/*
 * Checks how much of the employer's social security contribution remains when part of the revenue
 * is relieved, for a month and for the thirteenth salary. The tests write options, revenue and
 * leaves to the database, set up one shared calculator through Em, and compare its results. An
 * option holds from its date until the next one, and the calculator keeps fields that Em doesn't
 * set, such as CodigoOutEmp.
 */
#include "nFolhaDeTeste.h"
#include "nFpaOCalculoINSSReceita_U.h"
#include "nServicoESocial.h"

using namespace nFpaOCalculoINSSReceita_U;

class Desoneracao : public FolhaDeTeste {
protected:
    static void Optar(const char *data, int porte)
    {
        InsertRegistro("CFGEMPRESAFPAOPCAO", "CODIGOEMPRESA, DATAOPCAO, PORTEEMP", {1, Dia(data), porte});
    }
    static void Receita(const char *data, double desonerada, double total, int estab = 1, int operacao = 13050)
    {
        InsertRegistro("OUTRAOPERACAOFIS",
                       "CODIGOEMPRESA, CODIGOESTAB, DATALCTOFIS, CODIGOOPERACAOFIS, VALOROUTRAOPERACAOFIS, VALOROUTRAOPERACAOFIS2",
                       {1, estab, Dia(data), operacao, desonerada, total});
    }
    // Returns the shared calculator itself, so a later call changes what an earlier reference
    // sees. Leaving out the dismissal clears the one before.
    TnFpaOCalculoINSSReceita &Em(const char *compet, TDateTime demissao = {})
    {
        calculo.CodigoEmpresa = calculo.CodigoEstab = calculo.CodigoFuncContr = 1;
        calculo.SetCompet(Dia(compet));
        calculo.DataDem = demissao;
        calculo.Configurar();
        return calculo;
    }
    TnFpaOCalculoINSSReceita calculo;
};

TEST_F(Desoneracao, SmallSharesOfTheRevenueDontCountSince2012)
{
    Optar("01/01/2012", 10);
    Optar("01/01/2020", 11);
    // The factor is what remains to be paid. In 2013 a share of 4.9 is ignored and 96 counts as
    // all, while 5 already gives 0.95. August 2012 and option 11 show plain shares.
    const std::tuple<const char *, double, double> casos[] = {{"01/03/2013", 4.9, 1},   {"01/03/2013", 96, 0},
                                                              {"01/03/2013", 50, 0.5},  {"01/03/2013", 5, 0.95},
                                                              {"01/08/2012", 96, 0.04}, {"01/03/2020", 4.9, 0.951}};
    for (const auto &[compet, desonerada, fator] : casos)
        EXPECT_NEAR(Em(compet).CalcularFator(desonerada, 100), fator, 1e-9) << compet << ' ' << desonerada;
}

TEST_F(Desoneracao, AMonthPaysByTheRevenueOfTheWholeCompany)
{
    CriarEstabelecimento(1, 2);
    Optar("01/01/2024", 10);
    Optar("01/05/2024", 9);
    Optar("01/06/2024", 2);
    Optar("01/07/2024", 1);
    Receita("01/03/2024", 100, 100);
    Receita("31/03/2024", 100, 200, 2);
    Receita("01/03/2024", 0, 900, 1, 13051);
    // Both establishments count and operation 13051 doesn't: 1 - 200 / 300, rounded to 0.3333,
    // leaves 333.3 of 1000. At 20 percent that is 66.66.
    EXPECT_NEAR(Em("15/03/2024").CalcPorOpcaoEmpresa(1000), 333.3, 1e-9);
    EXPECT_NEAR(calculo.CalcPorOpcaoEmpresa(1000, 20), 66.66, 1e-9);
    EXPECT_EQ(calculo.DadosINSSCompet.DifReceitaBaseCalculo, 100);

    // Company 7 opted by January 2024 and gets the factor. Company 8, dated a day earlier, pays in
    // full. Company 9 has neither a date nor a link and raises.
    Incluir("OUTRAEMPRESA (CODIGOOUTEMP, PORTEEMP, DATAOPCAODESONER)", {"7, 10, '2024-01-01'", "8, 10, '2023-12-31'", "9, 10, null"});
    Incluir("OUTRAEMPEMP (CODIGOEMPRESA, CODIGOOUTEMP)", {"1, 7", "1, 8"});
    calculo.CodigoOutEmp = 7;
    EXPECT_NEAR(calculo.CalcPorOpcaoEmpresa(1000), 333.3, 1e-9);
    calculo.CodigoOutEmp = 8;
    EXPECT_EQ(calculo.CalcPorOpcaoEmpresa(1000), 1000);
    EXPECT_EQ(calculo.CalcPorOpcaoEmpresa(1000, 20), 200);
    calculo.CodigoOutEmp = 9;
    EXPECT_THROW(calculo.CalcPorOpcaoEmpresa(1000), Exception);
    calculo.CodigoOutEmp = 0;
    // April has option 10 but no revenue, so it pays in full.
    for (const auto &[compet, devido] : {std::pair{"01/04/2024", 1000}, {"01/05/2024", 0}, {"01/06/2024", 0}, {"01/07/2024", 1000}})
        EXPECT_EQ(Em(compet).CalcPorOpcaoEmpresa(1000), devido) << compet;
}

TEST_F(Desoneracao, TheThirteenthSalaryPaysEachTwelfthByItsMonth)
{
    Optar("01/01/2020", 1);
    Optar("01/07/2024", 10);
    Receita("01/06/2024", 0, 900);
    Receita("01/08/2024", 75, 100);
    Receita("01/12/2024", 50, 100);
    const TnAvos desdeAbril{0, 0, 0, 1, 1, 1, 1, 1, 1, 1, 1, 1};
    const TDateTime admissao = Dia("10/04/2024"), demissao = Dia("20/12/2024");
    EXPECT_EQ(Em("01/12/2024").CompetPeriodo, Dia("01/11/2024"));
    EXPECT_EQ(calculo.AvosOpcao, 12);
    // Each twelfth is 100. April to June come before option 10 and pay 300 whole; the other six
    // pay by August's factor, 1 - 75 / 100. June's revenue is left out.
    EXPECT_NEAR(calculo.CalcPorOpcaoEmpresaProp(9, 900, admissao, {}, desdeAbril), 300 + 600 * 0.25, 1e-9);
    // For someone dismissed in December, that month's own revenue gives the factor, 1 - 50 / 100.
    EXPECT_NEAR(calculo.CalcPorOpcaoEmpresaProp(9, 900, admissao, demissao, desdeAbril), 300 + 600 * 0.5, 1e-9);
    EXPECT_EQ(Em("01/12/2024").PegarFatorAcumulado(), 0.25) << "the next employee is not dismissed";
    EXPECT_EQ(calculo.PegarAvosDireitoOpcaoRelatorio(desdeAbril), 6);

    Incluir("CFGESTABFPA (CODIGOEMPRESA, CODIGOESTAB, CODIGOTABGPS)", {"1, 1, 1"});
    Incluir("GPS (CODIGOEMPRESA, CODIGOTABGPS, DATAINICIAL, PERCPARTEEMP, PERCDIRAUTON)", {"1, 1, '2020-01-01', 20, 10"});
    // The 450 due from above at 20 percent is 90. The last argument picks the rate, and false
    // takes the 10 percent.
    EXPECT_NEAR(calculo.CalcPorOpcaoEmpresaPropPorMes(9, 900, 0.25, admissao, {}, desdeAbril, true), 90, 1e-9);
    EXPECT_NEAR(calculo.CalcPorOpcaoEmpresaPropPorMes(9, 900, 0.25, admissao, {}, desdeAbril, false), 45, 1e-9);

    // The first option becomes 8 and the one from July becomes 9, under which nothing is due.
    Executar("update CFGEMPRESAFPAOPCAO set PORTEEMP = iif(PORTEEMP = 1, 8, 9), ATIVIDADECONCOMITANTE = '1'");
    Incluir("SITUACAO (CODIGOSIT, TIPOSIT)", {"4, '04'"});
    Incluir("AFASTAMENTO (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAAFAST, SEQ, CODIGOSIT, DATATERMINO)",
            {"1, 1, '2024-04-20', 1, 4, '2024-05-10'"});
    Incluir("ORGANOGRAMA (CODIGOEMPRESA, CODIGOESTAB, CLASSIFORGAN, TIPOCONTA, ATIVIDADESIMPLES)", {"1, 1, '01', 2, '3'"});
    Incluir("GPSRECEITASIMPLES (CODIGOEMPRESA, COMPET, RECEITAANEXOOUTRAS, RECEITAANEXOIV)", {"1, '2024-05-01', 60, 40"});
    // Starts afresh, so nothing read before the updates can remain.
    calculo = {};
    calculo.ClassifOrgan = "01";
    EXPECT_EQ(Em("01/12/2024").CalcPorOpcaoEmpresaProp(9, 900, admissao, {}, desdeAbril), 200) << "April and June; May began on leave";
    // April to June make 300, of which the share 40 / (60 + 40) pays 20 percent, or 24. The leave
    // takes nothing off here.
    EXPECT_NEAR(calculo.CalcPorOpcaoEmpresaPropPorMes(9, 900, 0, admissao, {}, desdeAbril, true), 300 * 0.4 * 0.2, 1e-9);
}

TEST_F(Desoneracao, BeforeTheLawEachTwelfthHadItsOwnFactor)
{
    Optar("01/03/2012", 10);
    Receita("01/03/2012", 98, 100);
    // February precedes the option and pays 100, March pays 2 percent of its 100, and April adds
    // nothing.
    EXPECT_NEAR(Em("01/04/2012").CalcPorOpcaoEmpresaProp(3, 300, Dia("01/02/2012"), Dia("30/04/2012"), {0, 1, 1, 1}), 100 + 2 + 0, 1e-9);
}

TEST_F(Desoneracao, ACompanyThatLostItsRegimePaysTheWholeYear)
{
    struct : TServicoESocial {
        bool AtendeEmpresa(int64_t) override { return true; }
    } servico;
    Optar("01/01/2020", 2);
    Optar("01/10/2024", 1);
    Incluir("CFGESTABFPA (CODIGOEMPRESA, CODIGOESTAB, CODIGOTABGPS)", {"1, 1, 1"});
    Incluir("GPS (CODIGOEMPRESA, CODIGOTABGPS, DATAINICIAL, PERCPARTEEMP)", {"1, 1, '2020-01-01', 20"});
    const auto devido = [&] { return Em("01/12/2024").CalcPorOpcaoEmpresaPropPorMes(12, 1200, 1, {}, {}, TnAvos(12, 1), true); };
    Executar("update CFGEMPRESAFPAOPCAO set DESENQUADROUSIMPLES = '1' where PORTEEMP = 1");
    // Only October to December pay: 300 at 20 percent is 60. Once the service attends the company,
    // the whole 1200 pays 240.
    EXPECT_NEAR(devido(), 60, 1e-9);
    EXPECT_EQ(Em("01/12/2024").CalcPorOpcaoEmpresa(100), 100) << "the next employee doesn't pay by January's regime";
    SetServicoESocial(&servico);
    EXPECT_NEAR(devido(), 240, 1e-9);
    // The service is a local object, so it has to be withdrawn before the test ends.
    SetServicoESocial(nullptr);
    // This flag brings the whole year back without the service.
    Executar("update CFGEMPRESAFPAOPCAO set PERDEDESONERACAO = '1' where PORTEEMP = 1");
    EXPECT_NEAR(devido(), 240, 1e-9);
}
