/*
 * Tests how payroll values become text and which options apply at a given date. The tests put a
 * few rows into the test database, call the payroll functions and compare the answers with fixed
 * ones. The EventTexts tests share one set of contracts, unions and events, while the
 * PayrollOptions tests insert their own rows. The rows often differ only in date, company or key,
 * so that a lookup which picks the wrong one gives another answer.
 */
#include "fpaOMascEvento_U.h"
#include "nFolhaDeTeste.h"
#include "nFpaDMControleEstab_U.h"
#include "nFpaSFuncoes_U.h"
#include "nSelecao.h"
#include "nUtilFpa.h"

using namespace nFpaSFuncoes_U;

namespace {

class EventTexts : public FolhaDeTeste {
protected:
    void SetUp() override
    {
        FolhaDeTeste::SetUp();
        Incluir("EVENTO (CODIGOEVENTO, CODIGOPROCED, CODIGOESTRUT, REFEREVENTO)",
                {"1, 1, '01.02.01', 1", "2, 9, '01.04.05', 2", "3, 9, '01.04.06', 2", "4, 1, '97.01.06', 3", "5, 1, '97.01.02', 7",
                 "6, 11, '01.05.01', 2", "7, 1, '04.02.01.01', 4"});
        Incluir("ANUIDADE", {"1, 1", "2, 2"});
        Incluir("CFGEMPRESAFPA (CODIGOEMPRESA, CODIGOANUIDADE)", {"1, 2"});
        Incluir("TIPOCONTRATO (CODIGOTIPOCONTR, PROPORCCALCULO13DIA)", {"1, '0'", "2, '1'"});
        CriarContrato(1);
        CriarContrato(2);
        // Contract 1 gets type 1 and contract 2 type 2, which differ in PROPORCCALCULO13DIA: event
        // 7 is expected as 7/12 for the first and in days for the second.
        Executar("update FUNCCONTRATO set CODIGOTIPOCONTR = CODIGOFUNCCONTR");
        Incluir("FUNCHISTANUIDADE", {"1, 2, '2020-01-01', 2", "1, 2, '2021-01-01', 1"});
        // The rows of 2099, here and in the union's agreement, are not in force yet and must not
        // affect the texts.
        Incluir("FUNCSINDICATO", {"1, 1, '2020-01-01', 1", "1, 1, '2099-01-01', 2"});
        Incluir("SINDCONVENCAO (CODIGOSIND, DATAINICIAL, TIPOQUEBRACAIXA, ANUIDADETEMPOSERVICO, CODIGOANUIDADE)",
                {"1, '2020-01-01', 3, 1, 1", "1, '2099-01-01', 1, 2, 2"});
        Incluir("SINDCONTRIB", {"1, 1, '2019-01-01', 1", "1, 1, '2020-01-01', 2", "1, 3, '2020-01-01', 1"});
    }
    void TearDown() override
    {
        Selecao().LimparSelecao();
        FolhaDeTeste::TearDown();
    }
    // gtest builds the fixture anew for each test, so a company or a Compet held here does not
    // reach the next one.
    fpaOMascEvento_U::TfpaOMascEvento textos;
};

TEST_F(EventTexts, TheUnitComesFromTheEventTheContractAndTheUnion)
{
    // For event 1 the value counts minutes: 765 is 12 * 60 + 45, hence 12:45 hs. Event 99 has no
    // row, so the same number stays a plain decimal.
    const struct {
        int Empresa, Contrato, Evento;
        double Valor;
        const char *Texto;
    } casos[] = {
        {1, 1, 1, 765, "12:45 hs"},    {1, 1, 99, 765, "765,00"},       // an unknown event is not the one before
        {1, 1, 2, 1234.5, "1.234,50"}, {1, 1, 3, 1234.5, "1.234,50 %"}, // the company's table before the union's
        {1, 2, 2, 5, "5,00 %"},        {1, 99, 2, 5, "5,00"},           // nor is an unknown contract
        {1, 1, 4, 1, "1,00 Dia"},      {1, 1, 4, 2.5, "2,50 Dias"},     {1, 1, 5, 2, "2,00 %"},
        {2, 1, 5, 2, "2,00"},          {1, 1, 6, 90, "1:30 hs"},        {1, 1, 7, 7, "7/12"},
        {1, 2, 7, 7, "7,00 Dias"},
    };
    for (const auto &c : casos)
        EXPECT_EQ(textos.GetReferEventEx(c.Empresa, c.Contrato, c.Evento, c.Valor, true).toStdString(), c.Texto);
    // The calls from here on name no company and go on with company 1 of the last case. The false
    // leaves out the unit, so no "Dia" follows.
    EXPECT_EQ(textos.GetReferEventEx(1, 4, 1, false), "1,00");
    EXPECT_EQ(textos.GetReferEventExMask(2, 2, 1234.5, true), "1.234,50");
    EXPECT_EQ(textos.GetBaseEventEx(1, 1, 1234.5), "1234,50");
    EXPECT_EQ(textos.GetBaseEventExMask(1, 1, 1234.5), "1.234,50");

    Executar("delete from SINDCONTRIB"); // the company is in memory
    EXPECT_EQ(textos.GetReferEventEx(1, 5, 2, true), "2,00 %");
    textos.Compet = Dia("01/06/2020"); // of a past month
    EXPECT_EQ(textos.GetReferEventEx(1, 5, 2, true), "2,00");
    // In June 2020 contract 2 is still under its older row in FUNCHISTANUIDADE, so event 2 has no
    // percent sign, unlike in the cases above.
    EXPECT_EQ(textos.GetReferEventEx(2, 2, 5, true), "5,00");
}

TEST_F(EventTexts, FollowWhatIsChosenInTheProgram)
{
    // This new textos has not been given a company, so both calls throw until gCodigoEmpresa is
    // set.
    EXPECT_THROW(textos.GetReferEventEx(1, 1, 100, false), Exception);
    EXPECT_THROW(textos.CodigoEmpresa(), Exception);
    SetExternalVar("gCodigoEmpresa", 1);
    SetExternalVar("gHoraCent", "1");
    // 100 minutes are 1.666... hours: cut to hundredths they give 1:66, and rounded, with
    // gArrendCentHora, 1:67.
    EXPECT_EQ(textos.GetReferEventEx(1, 1, 100, false), "1:66");
    SetExternalVar("gArrendCentHora", 1);
    EXPECT_EQ(textos.GetReferEventEx(1, 1, 100, false), "1:67");
}

TEST_F(EventTexts, ReachTheConverterOfHours)
{
    // Declared before the converter, so it is destroyed after it.
    TnPacote pacote("teste");
    pacote.Incluir("corebase_nfpa");
    nUtilFpa::TnHorasParaDia conversor("1", "", Date());
    EXPECT_EQ(conversor.GetReferEventMask(1, 1, 1, Date(), 765, "01.02.01", false, true, 0, 0, false), "12:45 hs");
}

using PayrollOptions = FolhaDeTeste;

TEST_F(PayrollOptions, AccountingCountsOnlyWhereThePayrollIsPosted)
{
    for (const int empresa : {2, 3, 4})
        CriarEmpresa(empresa);
    // Company 4 gets no row here, so ProcurarEstab must not find it, although it has an accounting
    // year.
    Incluir("CFGEMPRESAFPA (CODIGOEMPRESA, CONTABILIZA)", {"1, 1", "2, 0", "3, 1"});
    Incluir("CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC)",
            {"1, '2024-01-01', '2024-12-31'", "2, '2024-01-01', '2024-12-31'", "4, '2024-01-01', '2024-12-31'"});
    // For company 1 the sign is 0 and nullif gives 1; for the others the sign is 1 and nullif
    // gives null, which is read back as 0.
    Executar("update ESTAB set CODIGOTABFERIADO = nullif(1, sign(CODIGOEMPRESA - 1))");
    auto &controle = nFpaDMControleEstab_U::ControleEstab();
    for (const int empresa : {1, 2, 3, 4})
        EXPECT_EQ(controle.ProcurarEstab(empresa, 1), empresa < 4);
    // Company 2 has an accounting year but does not post, and company 3 posts without having a
    // year, so UsaContabilidade is 0 for both.
    EXPECT_EQ(Linhas(controle.cdsConfig, "Contabiliza;UsaContabilidade;DataFinalExerc;CodigoTabFeriado"), "1|1|31/12/2024|1;0|0||0;1|0||0");
}

TEST_F(PayrollOptions, AreThoseInForceAtTheDate)
{
    Incluir("CFGEMPRESAFPAOPCAO (CODIGOEMPRESA, DATAOPCAO, PORTEEMP, PERDEDESONERACAO)",
            {"1, '2020-01-01', '10', '0'", "1, '2024-03-01', '1', '1'", "2, '2023-01-01', '2', '1'"});
    // The last day of February still answers from the row of 2020; the second row counts from its
    // own first day.
    EXPECT_EQ(PegarPorteEmp(1, Dia("29/02/2024")), 10);
    EXPECT_FALSE(PegarPerdeDesoneracao(1, Dia("29/02/2024")));
    EXPECT_TRUE(PegarPerdeDesoneracao(1, Dia("01/03/2024")));
    EXPECT_EQ(PegarDataOpcaoEmpresa(1, Dia("01/01/2025")), Dia("01/03/2024"));
    EXPECT_EQ(PegarPorteEmp(1, Dia("01/01/2019")), 0);

    Incluir("GPS (CODIGOEMPRESA, CODIGOTABGPS, DATAINICIAL, PERCPARTEEMP, PERCDIRAUTON)",
            {"1, 1, '2020-01-01', 20, 11", "1, 1, '2030-01-01', 25, 0", "1, 2, '2020-01-01', 15, 0", "1, 3, '2020-01-01', 10, 0"});
    Incluir("CFGESTABFPA (CODIGOEMPRESA, CODIGOESTAB, CODIGOTABGPS)", {"1, 1, 1"});
    Incluir("ORGANOGRAMA (CODIGOEMPRESA, CODIGOESTAB, CLASSIFORGAN, CODIGOTABGPS)", {"1, 1, '1.1', 2"});
    Incluir("OUTRAEMPRESA (CODIGOOUTEMP)", {"7"});
    Incluir("OUTRAEMPEMP (CODIGOEMPRESA, CODIGOOUTEMP, CODIGOTABGPS)", {"1, 7, 3"});
    const TDateTime data = Dia("01/03/2024");
    // Table 3 of the other company 7 wins. Company 8 is unknown, so table 2 of the organogram's
    // 1.1 counts, and 1.2 is not there either, which leaves table 1 of the establishment.
    EXPECT_EQ(PegarPercParteEmpresa(1, 1, data, 7, 1, "1.1"), 10);
    EXPECT_EQ(PegarPercParteEmpresa(1, 1, data, 8, 1, "1.1"), 15);
    EXPECT_EQ(PegarPercParteEmpresa(1, 1, data, 0, 1, "1.2"), 20);
    EXPECT_EQ(PegarPercGPSDirAuton(1, 1, data, 0, 1, ""), 11);

    Incluir("FUNCRATEIO", {"1, 1, '2024-03-20', 7", "1, 1, '2024-04-01', null"});
    Incluir("TABELAIRRF (DATAINICIAL, DEDUCAODEPENDENTE)", {"'2024-03-20', 189.59", "'2024-04-01', 200"});
    // data is 1 March, yet the rows of 20 March count, so the whole month matters. data + 31 is 1
    // April, where the null gives 0.
    EXPECT_EQ(PegarUltimoRateioCompet(1, 1, data), 7);
    EXPECT_EQ(PegarUltimoRateioCompet(1, 1, data + 31), 0);
    EXPECT_EQ(GetDeducaoPorDependenteIRRF(data), 189.59);
    EXPECT_EQ(GetDeducaoPorDependenteIRRF(data + 31), 200);
}

TEST_F(PayrollOptions, EventsAreFoundByTheNearestKeyAndGetTheirIncidence)
{
    Incluir("EVENTO (CODIGOEVENTO, CODIGOESTRUT, INCIDESOCIALIRRF)", {"10, '03.01.50.01', 13", "20, '03.01.52', 13", "30, '01.01', 0"});
    AtualizarINCIDESOCIALIRRF();
    // The rows come in the order of the key that is searched below.
    const auto eventos = ExecutarSQL("select CODIGOEVENTO, INCIDESOCIALIRRF from EVENTO order by 1");
    EXPECT_EQ(Linhas(*eventos), "10|9;20|13;30|9");
    // Each case has the kind of search, the key sought and the event expected, with 0 for none:
    // below 20 the nearest is 10, and below 10 there is nothing.
    const std::tuple<TgkaTipo, int, int> casos[] = {{gkaME, 20, 10}, {gkaMEIG, 20, 20}, {gkaMEIG, 99, 30},
                                                    {gkaIG, 15, 0},  {gkaIG, 20, 20},   {gkaMAIG, 15, 20},
                                                    {gkaMA, 20, 30}, {gkaMA, 30, 0},    {gkaME, 10, 0}};
    for (const auto &[tipo, chave, achado] : casos)
        EXPECT_EQ(EncontrarRegistro(*eventos, tipo, {chave}) ? eventos->Fields(0).AsInteger() : 0, achado) << tipo << ' ' << chave;
}

}
