/*
 * Checks the Lucro Real controller: which option is in force on a date, which tax codes and
 * accounting tables follow from it, and when changed rows are noticed. A test first chooses
 * company and period through the fixture, then looks up the option's date and passes it to the
 * getters. The controller is shared and remembers what it read, so several tests depend on the
 * order of their calls. The last test covers the SQL filters for operations that generate others.
 */
#include "nEmpresaDeTeste.h"
#include "nUtilLucroReal_U.h"

using namespace nUtilLucroReal_U;

namespace {

class Regimes : public EmpresaDeTeste {
protected:
    void SetUp() override
    {
        EmpresaDeTeste::SetUp();
        // Company 1 assesses PIS in both regimes and leaves in 2022; company 2 has the same PIS, but another accounting table.
        Executar(
            "insert into OPCAOLUCROREAL (CODIGOEMPRESA, DATALUCROREAL, APURALUCROREAL, REGIMEAPUPISCOFINS, TIPOAPURACAO, CSTAJUSTECREDITO, "
            "APURAPISFAT, CODIGOIMPOSTOPISFAT, VARIACAOIMPOSTOPISFAT, CODIGOIMPOSTOPISCUM, VARIACAOIMPOSTOPISCUM, APURACOFINSFAT, CODIGOIMPOSTOCOFINSFAT) "
            "values (1, '2020-01-01', '1', 2, 1, 56, '1', 6912, 1, 8109, 2, '0', 5856)");
        Executar("insert into OPCAOLUCROREAL (CODIGOEMPRESA, DATALUCROREAL, APURALUCROREAL) values (1, '2022-01-01', '0')");
        Executar(
            "insert into OPCAOLUCROREAL (CODIGOEMPRESA, DATALUCROREAL, APURALUCROREAL, APURAPISFAT, CODIGOIMPOSTOPISFAT, VARIACAOIMPOSTOPISFAT) "
            "values (2, '2020-01-01', '1', '1', 6912, 1)");
        Executar(
            "insert into TABELACTBFISIMPOSTO (CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOTABCTBFIS) values (1, 6912, 1, 10)");
        Executar(
            "insert into TABELACTBFISIMPOSTO (CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOTABCTBFIS) values (1, 8109, 2, 11)");
        Executar(
            "insert into TABELACTBFISIMPOSTO (CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOTABCTBFIS) values (2, 6912, 1, 20)");
    }
    // The period covers both rows of company 1, the entry in 2020 and the exit in 2022. Switching
    // company through this one object is what the table tests rely on.
    static TnUtilLucroReal &LucroReal(int empresa)
    {
        auto &lucroReal = ControleLucroReal();
        lucroReal.CodigoEmpresa = empresa;
        lucroReal.DataInicial = Dia("01/01/2019");
        lucroReal.DataFinal = Dia("31/12/2022");
        return lucroReal;
    }
};

}

TEST_F(Regimes, LucroRealAnswersForTheOptionInForce)
{
    auto &lucroReal = LucroReal(1);
    const TDateTime opcao = lucroReal.ProcurarDataOpcao(Dia("15/06/2021"));
    EXPECT_EQ(opcao, Dia("01/01/2020"));
    EXPECT_TRUE(lucroReal.ApuraLucroReal(opcao));
    EXPECT_EQ(lucroReal.RegimeApuracao(opcao), 2);
    EXPECT_EQ(lucroReal.TipoApuracao(opcao), 1);
    EXPECT_EQ(lucroReal.CSTAjusteCredito(opcao), 56);
    EXPECT_EQ(lucroReal.ImpostoPIS(opcao).Codigo, 6912);
    EXPECT_EQ(lucroReal.ImpostoPISCum(opcao).Variacao, 2);
    EXPECT_FALSE(lucroReal.ApuraCOFINS(opcao));
    // The row does hold code 5856, but COFINS is marked as not assessed.
    EXPECT_EQ(lucroReal.ImpostoCOFINS(opcao).Codigo, 0) << "its code counts only while it is assessed";

    EXPECT_FALSE(lucroReal.ApuraLucroReal(Dia("15/06/2021"))) << "getters need the option's own date";
    // The row in force by then is the exit of January 2022, so there is no option to return.
    EXPECT_FALSE(lucroReal.ProcurarDataOpcao(Dia("15/06/2022")));
    // Company 1 opted in 2020 but left within the period; company 2 never left.
    EXPECT_FALSE(lucroReal.GetExisteOpcaoLucroReal(1));
    EXPECT_TRUE(lucroReal.GetExisteOpcaoLucroReal(2));

    EXPECT_EQ(lucroReal.PegarDataOpcaoInicial(), Dia("01/01/2020"));
    EXPECT_EQ(lucroReal.PegarDataOpcaoFinal(), Dia("01/01/2022"));
    lucroReal.DataFinal = Dia("31/12/2021");
    // With the period ending in 2021 the exit of 2022 lies outside it, and no end date is given.
    EXPECT_FALSE(lucroReal.PegarDataOpcaoFinal());
}

TEST_F(Regimes, AccountingTablesFollowTheCompany)
{
    const TDateTime data = Dia("15/06/2021");
    // Unlike the option getters, the table getters accept a day inside the option's time.
    EXPECT_EQ(LucroReal(1).GetTabCtbPIS(data), 10);
    EXPECT_EQ(LucroReal(1).GetTabCtbPISCum(data), 11);
    EXPECT_EQ(LucroReal(1).GetTabCtbCOFINS(data), 0);
    EXPECT_EQ(LucroReal(2).GetTabCtbPIS(data), 20);
    EXPECT_EQ(LucroReal(1).GetTabCtbPIS(data), 10);
    // The 10 is carried over from the call just above; 2022 itself assesses no PIS. The order of
    // these calls is part of the test.
    EXPECT_EQ(LucroReal(1).GetTabCtbPIS(Dia("15/06/2022")), 10) << "not assessed any more: the last table stays";
    EXPECT_EQ(LucroReal(3).GetTabCtbPIS(data), 0) << "but not for another company";
}

TEST_F(Regimes, EachContributionHasItsOwnCodeAndTable)
{
    using T = TnUtilLucroReal;
    // Pointers to members let one loop check four getter pairs, so a getter that reads a
    // neighbour's column shows up.
    const std::tuple<const char *, decltype(&T::ImpostoPIS), decltype(&T::GetTabCtbPIS)> contribuicoes[] = {
        {"PISFAT", &T::ImpostoPIS, &T::GetTabCtbPIS},
        {"PISCUM", &T::ImpostoPISCum, &T::GetTabCtbPISCum},
        {"COFINSFAT", &T::ImpostoCOFINS, &T::GetTabCtbCOFINS},
        {"COFINSCUM", &T::ImpostoCOFINSCum, &T::GetTabCtbCOFINSCUM}};
    const TDateTime opcao = Dia("01/01/2020");
    int n = 0;
    for (const auto &[coluna, imposto, tabela] : contribuicoes) {
        ++n;
        // Each pass uses its own numbers: the second writes code 102, variation 12 and table 52.
        // PIS is assessed in passes 1 and 2, COFINS in 3 and 4. Codes of earlier passes stay in
        // their columns.
        Executar(
            QString("update OPCAOLUCROREAL set APURAPISFAT = :PIS, APURACOFINSFAT = :COFINS, CODIGOIMPOSTO%1 = :C, VARIACAOIMPOSTO%1 = :V")
                .arg(coluna),
            {n <= 2, n > 2, 100 + n, 10 + n});
        Executar("insert into TABELACTBFISIMPOSTO (CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOTABCTBFIS) values (1, ?, ?, ?)",
                 {100 + n, 10 + n, 50 + n});
        // Without this the controller would go on answering from the options it read in the
        // previous pass.
        ControleLucroRealDestroy();
        EXPECT_EQ((LucroReal(1).*imposto)(opcao).Codigo, 100 + n) << coluna;
        EXPECT_EQ((LucroReal(1).*imposto)(opcao).Variacao, 10 + n) << coluna;
        EXPECT_EQ((LucroReal(1).*tabela)(opcao), 50 + n) << coluna;
        EXPECT_EQ(LucroReal(1).ApuraCOFINS(opcao), n > 2);
    }
}

TEST_F(Regimes, ChangedOptionsAreSeenOnDemand)
{
    const TDateTime opcao = Dia("01/01/2020");
    EXPECT_EQ(LucroReal(1).RegimeApuracao(opcao), 2);
    EXPECT_EQ(LucroReal(1).GetTabCtbPIS(opcao), 10);
    Executar("update OPCAOLUCROREAL set REGIMEAPUPISCOFINS = 3 where CODIGOEMPRESA = 1");
    Executar("update TABELACTBFISIMPOSTO set CODIGOTABCTBFIS = 12 where CODIGOEMPRESA = 1");
    // Still the old 2, as the update isn't noticed by itself.
    EXPECT_EQ(LucroReal(1).RegimeApuracao(opcao), 2);

    ControleLucroReal().LimparDados();
    EXPECT_EQ(LucroReal(1).RegimeApuracao(opcao), 3);
    EXPECT_EQ(LucroReal(1).GetTabCtbPIS(opcao), 12);

    // Stays set on the shared controller, so the next call reads the update without LimparDados.
    LucroReal(1).ForcaRefresh = true;
    Executar("update OPCAOLUCROREAL set REGIMEAPUPISCOFINS = 1 where CODIGOEMPRESA = 1");
    EXPECT_EQ(LucroReal(1).RegimeApuracao(opcao), 1);
}

TEST_F(Regimes, OperationsThatGenerateOthers)
{
    // The codes sit at the edges of the ranges: 2299, 2583, 8125 and 8175 fall outside both
    // filters, and 2003 is left out because it generates nothing.
    for (const int codigo : {2001, 2003, 2005, 2299, 2300, 2582, 2583, 8003, 8125, 8126, 8174, 8175, 9000})
        Executar("insert into OPERACAOFIS (CODIGOOPERACAOFIS, LANCAOUTRAOPE) values (?, ?)", {codigo, codigo == 2003 ? "0" : "1"});
    EXPECT_EQ(GerarFiltroOutraOperacaoLucroRealPIS(), "(CODIGOOPERACAOFIS in (2001,2005) or CODIGOOPERACAOFIS in (8003))");
    EXPECT_EQ(GerarFiltroOutraOperacaoLucroRealCOFINS(), "(CODIGOOPERACAOFIS in (2300,2582) or CODIGOOPERACAOFIS in (8126,8174))");
    Executar("delete from OPERACAOFIS");
    // An empty list in parentheses isn't valid SQL, so 0 fills in when no operation qualifies.
    EXPECT_EQ(GerarFiltroOutraOperacaoLucroRealCOFINS(), "(CODIGOOPERACAOFIS in (0) or CODIGOOPERACAOFIS in (0))");
}
