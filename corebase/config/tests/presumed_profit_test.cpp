/*
 * Checks the dated options of OPCAOLUCROPRESUMIDO: which one applies on a day, what it says, and
 * which accounting tables and operations go with its taxes. The fixture gives company 1 three
 * options and company 2 none. Presumido sets company and period on one shared object,
 * ProcurarDataOpcao turns a day into the date of the option in force, and the getters are asked
 * with that date. The tests without the fixture check rules on operation codes, for which no
 * option is needed.
 */
#include "nEmpresaDeTeste.h"
#include "nExcecoes.h"
#include "nUtilLucroPresumido_U.h"

using namespace nUtilLucroPresumido_U;

namespace {

class LucroPresumido : public EmpresaDeTeste {
protected:
    void SetUp() override
    {
        EmpresaDeTeste::SetUp();
        // Company 1 begins as a micro company, grows in July 2021 and leaves in 2023.
        Executar(
            "insert into OPCAOLUCROPRESUMIDO (CODIGOEMPRESA, DATALUCROPRESUMIDO, APURALUCROPRESUMIDO, TIPOEMPRESA, TIPOAPURACAO, PERIODOAPUIRPJCSLL, REGIMECAIXA, "
            "APURAPISFAT, CODIGOIMPOSTOPISFAT, VARIACAOIMPOSTOPISFAT, APURACSLL, CODIGOIMPOSTOCSLL, VARIACAOIMPOSTOCSLL, INDICADORALIQCSLL, "
            "APURAIRPJ, CODIGOIMPOSTOIRPJ, VARIACAOIMPOSTOIRPJ, CODIGOIMPOSTOIRPJLME, VARIACAOIMPOSTOIRPJLME) "
            "values (1, '2020-01-01', '1', 1, 3, 1, 1, 1, 8109, 2, 1, 2372, 1, 12.5, 1, 2089, 1, 2090, 4)");
        // Leaves out TIPOAPURACAO, PERIODOAPUIRPJCSLL and APURACSLL, which shows whether anything
        // leaks from the option before. It does hold 9 as INDICADORALIQCSLL and 2090 as the micro
        // company's tax, though neither applies to it.
        Executar(
            "insert into OPCAOLUCROPRESUMIDO (CODIGOEMPRESA, DATALUCROPRESUMIDO, APURALUCROPRESUMIDO, TIPOEMPRESA, INDICADORALIQCSLL, APURAIRPJ, CODIGOIMPOSTOIRPJ, "
            "VARIACAOIMPOSTOIRPJ, CODIGOIMPOSTOIRPJLME, APURAIRPJCSLLSCP, CODIGOIMPOSTOIRPJSCP, CODIGOIMPOSTOCSLLSCP) "
            "values (1, '2021-07-01', '1', 2, 9, 1, 2089, 1, 2090, 1, 2091, 2373)");
        Executar("insert into OPCAOLUCROPRESUMIDO (CODIGOEMPRESA, DATALUCROPRESUMIDO, APURALUCROPRESUMIDO) values (1, '2023-01-01', '0')");
        Executar(
            "insert into TABELACTBFISIMPOSTO (CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOTABCTBFIS, CODIGOTABCTBFISADICIONAL) values (1, 2089, 1, 30, 31)");
    }
    // Returns the shared object, not a copy: a call for another company or period also changes
    // what references from earlier calls answer.
    static TnUtilLucroPresumido &Presumido(int empresa, const char *inicio = "01/01/2020", const char *fim = "31/12/2023")
    {
        auto &presumido = ControleLucroPresumido();
        presumido.CodigoEmpresa = empresa;
        presumido.DataInicial = Dia(inicio);
        presumido.DataFinal = Dia(fim);
        return presumido;
    }
};

}

TEST_F(LucroPresumido, AMicroCompanyGrowsAndLeaves)
{
    auto &presumido = Presumido(1);
    // The latest option on or before the day applies: 30/06/2021 still belongs to 01/01/2020, and
    // one day later the option of 01/07/2021 takes over.
    const TDateTime micro = presumido.ProcurarDataOpcao(Dia("30/06/2021"));
    EXPECT_EQ(micro, Dia("01/01/2020"));
    EXPECT_TRUE(presumido.ApuraLucroPresumido(micro));
    EXPECT_EQ(presumido.TipoEmpresa(micro), 1);
    EXPECT_EQ(presumido.TipoApuracao(micro), 3);
    EXPECT_EQ(presumido.PeriodoApuIRPJCSLL(micro), 1);
    EXPECT_TRUE(presumido.RegimeCaixaIRPJCSLL(micro));
    EXPECT_EQ(presumido.ImpostoPIS(micro).Codigo, 8109);
    EXPECT_EQ(presumido.ImpostoCSLL(micro).Codigo, 2372);
    EXPECT_EQ(presumido.IndicadorAliqCSLL(micro), 12.5);
    EXPECT_EQ(presumido.ImpostoIRPJME(micro).Codigo, 2090);
    EXPECT_EQ(presumido.ImpostoIRPJME(micro).Variacao, 4);
    EXPECT_FALSE(presumido.APuraIRPJCSLLSCP(micro));

    const TDateTime pequena = presumido.ProcurarDataOpcao(Dia("01/07/2021"));
    EXPECT_EQ(pequena, Dia("01/07/2021"));
    EXPECT_EQ(presumido.TipoEmpresa(pequena), 2);
    EXPECT_EQ(presumido.TipoApuracao(pequena), 0) << "nothing stays of the option before";
    EXPECT_EQ(presumido.PeriodoApuIRPJCSLL(pequena), 2) << "quarterly unless set";
    EXPECT_FALSE(presumido.ApuraCSLL(pequena));
    // The row holds 9, but without CSLL being assessed it isn't reported.
    EXPECT_EQ(presumido.IndicadorAliqCSLL(pequena), 0);
    EXPECT_EQ(presumido.ImpostoIRPJ(pequena).Codigo, 2089);
    EXPECT_EQ(presumido.ImpostoIRPJME(pequena).Codigo, 0) << "only a micro company has it";
    EXPECT_EQ(presumido.ImpostoIRPJSCP(pequena).Codigo, 2091);
    EXPECT_EQ(presumido.ImpostoCSLLSCP(pequena).Codigo, 2373);

    // From 01/01/2023 an exit is in force, so there is no option to name; the empty date counts as
    // false.
    EXPECT_FALSE(presumido.ProcurarDataOpcao(Dia("02/01/2023")));
    EXPECT_FALSE(presumido.ApuraLucroPresumido()) << "the latest option is an exit";
    EXPECT_FALSE(Presumido(2).ApuraLucroPresumido(micro));
    // The line above moved the shared object to company 2, which has no options, so the same
    // question that gave 1 at the start now gives the default.
    EXPECT_EQ(presumido.PeriodoApuIRPJCSLL(micro), 2);
}

TEST_F(LucroPresumido, FirstAdoptionAndLastExitOfAPeriod)
{
    // An adoption within the period goes before the one already in force at its start: 2021 gives
    // 01/07/2021, not 01/01/2020. 2022 has none of its own and falls back on 01/07/2021, and 2019
    // has neither. From 2019 to 2023 the first of two adoptions counts, 01/01/2020, together with
    // the exit of 01/01/2023.
    const struct {
        const char *inicio, *fim, *adesao, *saida;
    } casos[] = {
        {"01/01/2021", "31/12/2021", "01/07/2021", ""},           {"01/01/2022", "31/12/2022", "01/07/2021", ""},
        {"01/01/2020", "31/12/2020", "01/01/2020", ""},           {"01/01/2019", "31/12/2019", "", ""},
        {"01/01/2019", "31/12/2023", "01/01/2020", "01/01/2023"},
    };
    for (const auto &caso : casos) {
        auto &presumido = Presumido(1, caso.inicio, caso.fim);
        EXPECT_EQ(presumido.PegarDataOpcaoInicial(), Dia(caso.adesao)) << caso.inicio;
        EXPECT_EQ(presumido.PegarDataOpcaoFinal(), Dia(caso.saida)) << caso.inicio;
    }
}

TEST_F(LucroPresumido, AccountingTablesUntilRefresh)
{
    auto &presumido = Presumido(1);
    // No option begins on this day. The getter finds the one of 01/07/2021 by itself, takes its
    // tax 2089 in variation 1 and looks up the table of that pair.
    EXPECT_EQ(presumido.GetTabCtbIRPJ(Dia("01/08/2021")), 30);
    EXPECT_EQ(presumido.GetTabCtbIRPJAdicional(Dia("01/08/2021")), 31);
    EXPECT_EQ(presumido.GetTabCtbPIS(Dia("01/03/2021")), 0) << "this tax has no table";
    EXPECT_EQ(presumido.GetTabCtbIRPJ(Dia("01/08/2023")), 30) << "not assessed any more: the last table stays";
    presumido.Refresh();
    // Refresh forgets the table that was kept, and under the exit of 2023 there is no tax to look
    // one up for.
    EXPECT_EQ(presumido.GetTabCtbIRPJ(Dia("01/08/2023")), 0);
    EXPECT_EQ(presumido.GetTabCtbIRPJ(Dia("01/08/2021")), 30);
}

TEST_F(LucroPresumido, ChangesAreSeenAtOnceUnlessSomebodyIsInAHurry)
{
    auto &presumido = Presumido(1);
    const TDateTime opcao = Dia("01/07/2021");
    EXPECT_EQ(presumido.TipoEmpresa(opcao), 2);
    Executar("update OPCAOLUCROPRESUMIDO set TIPOEMPRESA = 3 where CODIGOEMPRESA = 1");
    EXPECT_EQ(presumido.TipoEmpresa(opcao), 3);

    // From here on, rows that were already read are enough. The search before Interromper loads
    // them, and the two questions after it depend on that.
    presumido.ForcaRefresh = false;
    EXPECT_EQ(presumido.ProcurarDataOpcao(opcao), opcao);
    nDMConexao.Interromper();
    EXPECT_EQ(presumido.ProcurarDataOpcao(Dia("01/12/2022")), opcao);
    EXPECT_EQ(presumido.TipoEmpresa(opcao), 3);
}

TEST_F(LucroPresumido, AnAssessedTaxNeedsItsCode)
{
    const TDateTime opcao = Dia("01/01/2020");
    for (const QString campo : {"CODIGOIMPOSTOPISFAT", "VARIACAOIMPOSTOCSLL", "INDICADORALIQCSLL"}) {
        const Variant antes =
            Valor("select " + campo + " from OPCAOLUCROPRESUMIDO where CODIGOEMPRESA = 1 and DATALUCROPRESUMIDO = '2020-01-01'");
        Executar("update OPCAOLUCROPRESUMIDO set " + campo + " = null where DATALUCROPRESUMIDO = '2020-01-01'");
        // Asked twice, because a failed load must not be remembered as a finished one; otherwise
        // the second call would answer without an exception.
        for (int vez = 0; vez < 2; ++vez)
            try {
                Presumido(1).ApuraLucroPresumido(opcao);
                ADD_FAILURE() << campo.toStdString();
            } catch (const EConvertError &erro) {
                // The message has to name the column and the date of the option, so that the user
                // can find the row.
                EXPECT_TRUE(erro.Message().contains(campo) && erro.Message().contains("01/01/2020")) << erro.what();
            }
        // Put back so that the next column fails on its own account and the row is complete for
        // the last check.
        Executar("update OPCAOLUCROPRESUMIDO set " + campo + " = ? where DATALUCROPRESUMIDO = '2020-01-01'", {antes});
    }
    EXPECT_TRUE(Presumido(1).ApuraLucroPresumido(opcao));
}

TEST(OperacoesLucroPresumido, SomeEndedWith2008AndOthersCame)
{
    // An object of its own, without company or database: the validation depends on DataInicial.
    TnUtilLucroPresumido presumido;
    // The two days on either side of the change: 215 is valid up to the first, 185 from the
    // second, and 219 on both.
    for (const auto &[inicio, antiga, nova] : {std::tuple(EncodeDate(2008, 12, 31), true, false), {EncodeDate(2009, 1, 1), false, true}}) {
        presumido.DataInicial = inicio;
        EXPECT_EQ(presumido.ValidarCodigoOperacaoFis(215), antiga);
        EXPECT_EQ(presumido.ValidarCodigoOperacaoFis(185), nova);
        EXPECT_TRUE(presumido.ValidarCodigoOperacaoFis(219));
    }
}

TEST(OperacoesLucroPresumido, WhatAnOperationPosts)
{
    // Type 15 is PIS and 16 is COFINS. For PIS, operation 70 posts revenue and base, 73 revenue
    // alone, 82 base alone and 88 the tax, while 69 lies before the first range. Type 17 isn't
    // bound to these ranges, so there 73 posts all three.
    const struct {
        int operacao, imposto;
        bool receita, base, valor;
    } casos[] = {
        {70, 15, true, true, false},    {73, 15, true, false, false}, {82, 15, false, true, false},  {88, 15, false, false, true},
        {69, 15, false, false, false},  {132, 16, true, true, false}, {142, 16, true, false, false}, {148, 16, false, false, true},
        {143, 16, false, false, false}, {73, 17, true, true, true},
    };
    for (const auto &caso : casos) {
        EXPECT_EQ(LancaReceita(caso.operacao, caso.imposto), caso.receita) << caso.operacao;
        EXPECT_EQ(LancaBase(caso.operacao, caso.imposto), caso.base) << caso.operacao;
        EXPECT_EQ(LancaImposto(caso.operacao, caso.imposto), caso.valor) << caso.operacao;
    }
    EXPECT_EQ(GerarFiltroOutraOperacaoFisPIS(), "CODIGOOPERACAOFIS >= 70 and CODIGOOPERACAOFIS <= 118");
}

TEST_F(LucroPresumido, PISAndCOFINSKeepToTheirOwnColumnsAndOperations)
{
    using T = TnUtilLucroPresumido;
    // The numbers serve twice: Primeira is the first operation and also the tax code written to
    // the option, Tipo is also the variation, and FimBase is the last operation of the first base
    // range and also the code of the accounting table. They differ between the two taxes, so a
    // getter that reads the other one's columns is caught.
    const struct {
        const char *Nome;
        int Tipo;
        decltype(&T::ImpostoPIS) Imposto;
        decltype(&T::GetTabCtbPIS) Tabela;
        int Primeira, FimBase, FimReceita, PrimeiroImposto;
    } contribuicoes[] = {{"PIS", 15, &T::ImpostoPIS, &T::GetTabCtbPIS, 70, 72, 81, 88},
                         {"COFINS", 16, &T::ImpostoCOFINS, &T::GetTabCtbCOFINS, 127, 132, 142, 148}};
    const TDateTime opcao = Valor("select min(DATALUCROPRESUMIDO) from OPCAOLUCROPRESUMIDO where CODIGOEMPRESA = 1").AsDateTime();
    for (const auto &c : contribuicoes) {
        SCOPED_TRACE(c.Nome);
        // Both are switched off first, so each round assesses a single tax and the other needs no
        // code.
        Executar("update OPCAOLUCROPRESUMIDO set APURAPISFAT = '0', APURACOFINSFAT = '0'");
        // For PIS the three columns become APURAPISFAT, CODIGOIMPOSTOPISFAT and
        // VARIACAOIMPOSTOPISFAT.
        Executar(QString("update OPCAOLUCROPRESUMIDO set APURA%1FAT = '1', CODIGOIMPOSTO%1FAT = :C, VARIACAOIMPOSTO%1FAT = :V").arg(c.Nome),
                 {c.Primeira, c.Tipo});
        Executar("insert into TABELACTBFISIMPOSTO (CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOTABCTBFIS) values (1, ?, ?, ?)",
                 {c.Primeira, c.Tipo, c.FimBase});
        // Drops the shared object with all it remembers, so that the rows just written are read by
        // the one that Presumido gets next.
        ControleLucroPresumidoDestroy();
        EXPECT_EQ((Presumido(1).*c.Imposto)(opcao).Codigo, c.Primeira);
        EXPECT_EQ((Presumido(1).*c.Tabela)(opcao), c.FimBase);
        // 0 takes the operation at the edge of a range and 1 its neighbour outside. For PIS,
        // revenue runs from 70 to 81, so 69 and 82 must fail; 73 lies just past the base range and
        // 87 just before the tax.
        for (const int depois : {0, 1}) {
            EXPECT_EQ(LancaReceita(c.Primeira - depois, c.Tipo), !depois);
            EXPECT_EQ(LancaReceita(c.FimReceita + depois, c.Tipo), !depois);
            EXPECT_EQ(LancaBase(c.FimBase + depois, c.Tipo), !depois);
            EXPECT_EQ(LancaImposto(c.PrimeiroImposto - depois, c.Tipo), !depois);
        }
    }
}
