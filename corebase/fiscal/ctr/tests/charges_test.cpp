/*
 * Checks the fines, interest and small lookups of the tax module against a test database whose
 * rows each test writes itself. The fixture gives a company and an index, 90, to which tests add
 * monthly rates. Penalty tests go through Debito, which fills the one shared calculator, so a
 * value set there stays until something overwrites it. Tests that change rows by plain SQL then
 * refresh or reload the object that has already read them, and some check what it answers before
 * that.
 */
#include "nBancoDeTeste.h"
#include "nCalcularDataVencimento.h"
#include "nCtrDMControleContabil_U.h"
#include "nCtrDMControleEstab_U.h"
#include "nCtrDMControleMultaJuro_U.h"
#include "nCtrDMControleRegra_U.h"
#include "nCtrSConsts.h"
#include "nCtrSFuncoes_U.h"
#include "nDateUtil.h"
#include "nSelecao.h"
#include "nUtilDB.h"

using namespace nCtrSConsts;
using namespace nCtrSFuncoes_U;
using nCtrDMControleEstab_U::ControleEstab;

namespace {

// The day comes first: "01/03/2024" is 1 March.
TDateTime Dia(const char *texto) { return nStrToDateFmt("dd/mm/yyyy", texto); }

// Each inner list is one row, with its values in the order of "colunas"; an empty value, {}, goes
// in as null.
void Incluir(const QString &tabela, const QString &colunas, const std::vector<VariantList> &linhas)
{
    for (const VariantList &linha : linhas)
        InsertRegistro(tabela, colunas, linha);
}

// Tests that use rates depend on index 90 existing and on the taxes made by Debito pointing to it.
struct TaxControl : BancoDeTeste {
    void SetUp() override
    {
        // The base comes first, because the company and the index are written to the database that
        // it prepares.
        BancoDeTeste::SetUp();
        CriarEmpresa();
        Incluir("MOEDA", "CODIGOMOEDA, NOMEMOEDA", {{90, "Índice"}});
    }
    // One rate of index 90, as a percentage, dated on the first of its month by the callers: 0.83
    // means 0.83 %.
    static void Taxa(const char *mes, double taxa) { Incluir("COTACAO", "CODIGOMOEDA, DATACOTACAO, VALORCOTACAO", {{90, Dia(mes), taxa}}); }
    /// 1000.00 of a tax of this group.
    nCtrDMControleMultaJuro_U::TnCtrDMControleMultaJuro &Debito(const char *grupo, const char *apuracao, const char *vencimento,
                                                                const char *pagamento)
    {
        // This is a reference to the shared calculator, so the results of two calls are the same
        // object and the second debit replaces the first. TipoCalculo, FormaCalcINSS and
        // DeclaradoGFIP aren't touched here; a test that depends on them sets them after the call.
        auto &calculo = nCtrDMControleMultaJuro_U::ControleMultaJuro();
        // The code goes up before the insert, so each call has a tax of its own and can give it
        // another group without meeting the row of the call before.
        Incluir("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOGRUPOIMPOSTO, CODIGOMOEDA", {{++calculo.CodigoImposto, 1, grupo, 90}});
        calculo.CodigoEmpresa = calculo.CodigoEstab = calculo.VariacaoImposto = 1;
        calculo.DataApuracao = Dia(apuracao);
        calculo.DataVencimento = calculo.DataVencimentoTipo2 = Dia(vencimento);
        // The limit is the day of payment, up to which fine and interest run.
        calculo.DataLimite = Dia(pagamento);
        // With 1000, a percentage of p is an amount of p × 10, which makes the expected values
        // easy to work out.
        calculo.ValorDebito = 1000;
        return calculo;
    }
};

}

TEST_F(TaxControl, EachGroupHasItsFine)
{
    // The establishment gets holiday table 1, and that table gets Friday 15/11/2024. From Thursday
    // the 14th to Monday the 18th there is then a single working day, hence 0.33 and not 4 × 0.33.
    Executar("update ESTAB set CODIGOTABFERIADO = 1");
    Executar("update or insert into FERIADO values (1, '2024-11-15', 'República')");
    // Neighbouring cases mark the limits of a rule. In group 2.03, 29 days give 29 × 0.33 = 9.57
    // and 30 days give 10. The federal case is 61 days late, which would be 20.13, and stops at
    // 20. In 2.01 a due date one day later, 07/12/2009, brings 25 down to 20. With form 1, "GPS"
    // counts all three days from Friday to Monday, 0.99, where the empty type counts one.
    const struct {
        const char *Grupo, *Vencimento, *Pagamento;
        double Percentual;
        const char *Tipo = "";
        int Forma = 0, Escala = 0;
    } casos[] = {
        {"1.01", "20/09/2024", "20/09/2024", 0},
        {"1.01", "20/09/2024", "21/09/2024", 0}, // a Friday
        {"1.01", "20/09/2024", "23/09/2024", 0.33},
        {"1.01", "14/11/2024", "18/11/2024", 0.33}, // a holiday and a weekend
        {"9", "19/09/2024", "19/11/2024", 20, "federal"},
        {"2.01", "06/12/2009", "06/12/2010", 25},
        {"2.01", "07/12/2009", "06/12/2010", 20},
        {"2.01", "20/09/2024", "22/09/2024", 0.6},
        {"2.03", "01/09/2024", "30/09/2024", 9.57},
        {"2.03", "01/09/2024", "01/10/2024", 10},
        {"2.02", "01/09/2024", "05/09/2024", 1},
        {"2.02", "01/09/2024", "05/12/2024", 15},
        {"4.02", "10/01/2008", "20/01/2008", 8, "", 0, 1},
        {"4.02", "10/01/2008", "01/02/2008", 7, "", 0, 2},
        {"9", "10/01/2008", "01/09/2008", 20, "INSS", 0, 1},
        {"4.02", "10/01/2008", "01/09/2008", 0, "", 0, 3},
        {"4.02", "20/09/2024", "23/09/2024", 0.99, "GPS", 1},
        {"4.02", "20/09/2024", "23/09/2024", 0.33, "", 1},
        {"4.02", "20/12/2008", "23/09/2024", 10, "", 1},
        {"4.02", "20/01/2009", "23/09/2024", 20, "", 1},
        {"9", "10/01/2020", "25/03/2020", 14, "GRCS"},
        {"4.03", "10/01/2020", "09/02/2020", 10},
        {"9", "10/01/2020", "25/03/2020", 0},
    };
    for (const auto &caso : casos) {
        // The distance from the start of the array is the number of the case, which a failure then
        // shows.
        SCOPED_TRACE(&caso - casos);
        // The due date also serves as the end of the period, since these cases don't vary the
        // period.
        auto &calculo = Debito(caso.Grupo, caso.Vencimento, caso.Vencimento, caso.Pagamento);
        calculo.TipoCalculo = caso.Tipo;
        calculo.FormaCalcINSS = caso.Forma;
        calculo.DeclaradoGFIP = caso.Escala;
        // No case expects -1, so a percentage that ValorMulta left unwritten would fail the
        // comparison below.
        double percentual = -1;
        EXPECT_NEAR(calculo.ValorMulta(percentual), caso.Percentual * 10, 1e-9);
        EXPECT_DOUBLE_EQ(percentual, caso.Percentual);
        // Group 9 has a rule only through its type: "federal", "INSS" and "GRCS" find one, and the
        // last case, with no type, has neither rule nor fine. The QString makes this a comparison
        // of text and not of pointers.
        EXPECT_EQ(calculo.TemRegra(), caso.Grupo != QString("9") || *caso.Tipo);
    }
}

TEST_F(TaxControl, InterestFollowsTheMonthlyRates)
{
    // Only these four months have rates. March and April 2024 serve most cases: a debit due in
    // February and paid on 02/05 bears 0.83 + 0.89 + 1 for the month of payment, 2.72 % or 27.2.
    for (const auto &[mes, taxa] : {std::pair{"01/03/2024", 0.83}, {"01/04/2024", 0.89}, {"01/09/2007", 0.8}, {"01/10/2007", 0.93}})
        Taxa(mes, taxa);
    // Group 2.02 shows that a month begun counts whole: from 01/04 to 01/05 it is 10, and one day
    // more makes it 20.
    const struct {
        const char *Grupo, *Apuracao, *Vencimento, *Pagamento;
        double Juro;
        int Forma = 0;
    } casos[] = {
        {"1.01", "31/01/2024", "20/02/2024", "29/02/2024", 0},
        {"1.01", "31/01/2024", "20/02/2024", "02/05/2024", 27.2},
        {"2.01", "10/03/2024", "15/03/2024", "02/05/2024", 18.9},
        {"1.01", "31/12/1994", "10/01/1995", "10/04/1995", 72.3},
        {"1.01", "30/11/1994", "10/12/1994", "10/04/1995", 0},
        {"2.02", "31/01/2024", "10/02/2024", "10/02/2024", 0},
        {"2.02", "31/03/2024", "01/04/2024", "01/05/2024", 10},
        {"2.02", "31/03/2024", "01/04/2024", "02/05/2024", 20},
        {"4.02", "31/07/2007", "10/08/2007", "10/08/2007", 10},
        {"4.02", "31/07/2007", "10/08/2007", "10/11/2007", 39.3},
        {"4.02", "31/07/2007", "10/08/2007", "10/10/2007", 28, 1},
        {"4.03", "31/01/2024", "20/02/2024", "20/02/2024", 0},
        // Due two months or more after its period: from the month after the due date on.
        {"4.02", "31/01/2024", "20/08/2024", "10/09/2024", 10, 1},
        {"2.01", "31/12/2023", "15/02/2024", "02/05/2024", 27.2},
        {"1.01", "31/12/2023", "20/03/2024", "02/05/2024", 18.9},
        {"4.03", "31/01/2024", "20/02/2024", "02/05/2024", 40},
    };
    for (const auto &caso : casos) {
        auto &calculo = Debito(caso.Grupo, caso.Apuracao, caso.Vencimento, caso.Pagamento);
        calculo.FormaCalcINSS = caso.Forma;
        EXPECT_DOUBLE_EQ(calculo.ValorJuro(), caso.Juro) << &caso - casos;
    }
    // The calculator still holds the last case of the loop, group 4.03 due on 20/02 and paid on
    // 02/05/2024.
    EXPECT_DOUBLE_EQ(nCtrDMControleMultaJuro_U::ControleMultaJuro().ValorCorrecao(), 37.2);

    // A quota bears interest since the first one was due.
    auto &quota = Debito("1.01", "31/01/2024", "30/04/2024", "02/05/2024");
    // The tax must become quarterly before ValorJuro runs. Though due on 30/04, the quota then
    // bears the 27.2 of a debit due in February.
    Executar("update IMPOSTO set PERIODOAPURACAO = 6 where CODIGOIMPOSTO = ?", {quota.CodigoImposto});
    EXPECT_DOUBLE_EQ(quota.ValorJuro(), 27.2);

    // Payment in June needs the rates of March, April and May. After the failure the correction
    // must read 0 and not an earlier amount.
    auto &calculo = Debito("1.01", "31/01/2024", "20/02/2024", "02/06/2024");
    EXPECT_THROW(calculo.ValorJuro(), Exception) << "May has no rate";
    EXPECT_EQ(calculo.ValorCorrecao(), 0);
    // Variation 2 has no row yet, so even the fine fails. Once the row exists it must be found, so
    // the failed search may not be remembered.
    calculo.VariacaoImposto = 2;
    EXPECT_THROW(calculo.ValorMulta(), Exception);
    Incluir("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOGRUPOIMPOSTO, NUMERODIAS", {{calculo.CodigoImposto, 2, "1", 25}});
    // This accessor is of another namespace and takes no tax, yet must see the one set through
    // "calculo".
    EXPECT_EQ(nControleMultaJuro::ControleMultaJuro().PegarDiasVencimentoImposto(), 25);
    EXPECT_THROW(calculo.ValorJuro(), Exception) << "it has no index";
}

// The debit is of December 2022, so its months run from February 2023 to February 2024: 13 × 0.5 +
// 1 for the payment = 7.5 %, or 75. The rate of March 2024 is there to show that it isn't added.
TEST_F(TaxControl, YearlyInterestLeavesOutOnlyTheMonthOfThePayment)
{
    for (TDateTime mes = Dia("01/02/2023"); mes <= Dia("01/03/2024"); mes = IncMonth(mes))
        Taxa(qPrintable(FormatDateTime("dd/mm/yyyy", mes)), 0.5);
    EXPECT_DOUBLE_EQ(Debito("1", "31/12/2022", "31/03/2023", "15/03/2024").ValorJuroAnual(), 75);
    EXPECT_EQ(Debito("1", "31/12/2022", "31/03/2023", "31/01/2023").ValorJuroAnual(), 0);
}

// Two GPS debits share key 7 and differ in company and establishment, which are null in one of
// them. After a call for each, the fines add up to 2 and, as count skips nulls, one row has a
// date. The last call also writes the table's name in another letter case.
TEST_F(TaxControl, AForecastGoesToItsOwnDebit)
{
    Incluir("DEBITOGPS", "CODIGOEMPRESA, CODIGOESTAB, CHAVEDEBITOGPS", {{1, 1, 7}, {{}, {}, 7}});
    Incluir("DEBITOSINDICAL", "CODIGOEMPRESA, CODIGOESTAB, CHAVEDEBITOSIND", {{1, 1, 7}});
    auto &calculo = nCtrDMControleMultaJuro_U::ControleMultaJuro();
    calculo.GravarPrevisao("DEBITOGPS", "CHAVEDEBITOGPS", 0, 0, 7, Dia("01/02/2024"), 1, 2, 3);
    calculo.GravarPrevisao("DEBITOGPS", "CHAVEDEBITOGPS", 1, 1, 7, Dia("01/02/2024"), 0, 0, 3);
    calculo.GravarPrevisao("DebitoSindical", "CHAVEDEBITOSIND", 1, 1, 7, Dia("01/02/2024"), 1, 2, 3);
    EXPECT_EQ(Valor("select sum(PREVVALORMULTA) from DEBITOGPS"), Variant(2));
    EXPECT_EQ(Valor("select count(DATAPREV) from DEBITOGPS"), Variant(1));
    EXPECT_EQ(Valor("select PREVVALORCORRECAO from DEBITOSINDICAL"), Variant(3));
}

// A settlement's key is "C", the origin, ten digits of the debit and five of the sequence; "FD"
// gives "DFC" and the ten digits, without the sequence. Reading back must return the origin for
// both sides of each kind.
TEST_F(TaxControl, EveryKeyReadsBackAsItsOrigin)
{
    EXPECT_EQ(PegarChaveOrigem("F", 123, 1), "CF000000012300001");
    EXPECT_EQ(PegarChaveOrigem("FD", 123, 1), "DFC0000000123");
    for (const TnTipoDebito &tipo : TiposDebito)
        for (const char *origem : {tipo.OrigemDebito, tipo.OrigemCredito})
            EXPECT_EQ(PegarOrigemLctoCtr(PegarChaveOrigem(origem, 1, 1)), origem);
    // The three answers together have two letters, so at least one of these inputs gives an empty
    // text.
    EXPECT_EQ(PegarOrigemLctoCtr("DT0000000001") + PegarOrigemLctoCtr("ME1") + PegarChaveOrigem("Q"), "FD");
}

TEST_F(TaxControl, SmallRoutines)
{
    // Letters, blanks and the quote fall out of the list, so " x2.0'2" becomes 2.02, and the last
    // code comes first. The dot before the % keeps 1.01 from taking in 1.011.
    EXPECT_EQ(MontarLikeInclusion("C", "1.01; x2.0'2", true), " and ((C = '2.02' or C like '2.02.%') or (C = '1.01' or C like '1.01.%'))");
    EXPECT_EQ(MontarLikeInclusion("C", "", true), "");
    EXPECT_TRUE(VerificarGrupo110(4112, 2) && !VerificarGrupo110(4112, 3));
    EXPECT_EQ(TTipoCreditoInternoHelper::DescricaoPlural(tciMunicipal) + TTipoCreditoInternoHelper::DescricaoPlural(tciFolhaPagamento),
              "MunicipaisFolha de Pagamento");
    // The row that starts on 20/05/2023 already holds on the 1st of that month: the month decides,
    // not the day.
    Incluir("TABELAIRRF", "DATAINICIAL, VALORMINRECOL", {{Dia("01/01/2020"), 10}, {Dia("20/05/2023"), 15}});
    EXPECT_EQ(PegarValorMinimoRecolhimentoTabelaIRRF(Dia("30/04/2023")), 10);
    EXPECT_EQ(PegarValorMinimoRecolhimentoTabelaIRRF(Dia("01/05/2023")), 15);

    // All start from Monday 12/02/2024, in a leap year: period 2 ends on the Saturday, 3 on the
    // 20th, 4 on the 15th and 5 on the 29th.
    const std::pair<int, const char *> fins[] = {{1, "12/02/2024"}, {2, "17/02/2024"}, {3, "20/02/2024"}, {4, "15/02/2024"},
                                                 {5, "29/02/2024"}, {6, "31/03/2024"}, {7, "31/12/2024"}};
    for (const auto &[periodo, fim] : fins) {
        // The variation repeats the period's number, so each period has its own row of tax 1; the
        // quarterly one, 6, is used again below.
        Incluir("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAO", {{1, periodo, periodo}});
        EXPECT_EQ(SugerirDataFinalDebito(1, periodo, Dia("12/02/2024")), Dia(fim)) << periodo;
    }
    Incluir(
        "IMPOSTOVENCIMENTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAOINICIAL, PERIODOAPURACAOFINAL, VENCIMENTOQUOTA2",
        {{1, 6, Dia("01/01/2024"), Dia("31/03/2024"), Dia("31/05/2024")}, {1, 6, Dia("01/04/2024"), Dia("30/06/2024"), Dia("30/08/2024")}});
    // The date picks the row whose range contains it, and the last argument the second quota.
    // 01/07 is in neither range and gives no date.
    EXPECT_EQ(CalcularDataVencimento(1, 1, 6, Dia("01/04/2024"), false, 2), Dia("30/08/2024"));
    EXPECT_FALSE(CalcularDataVencimento(1, 1, 6, Dia("01/07/2024"), false, 2));
}

TEST_F(TaxControl, AnEstablishmentUsesAccountingWhenItPostsAndItsCompanyKeepsAccounts)
{
    // Posting is on, but the company has no accounting row yet, so the answer is still no.
    // Establishment 2 later stays at no because it has no options.
    Incluir("CFGESTABCTR", "CODIGOEMPRESA, CODIGOESTAB, CONTABILIZA", {{1, 1, 2}});
    EXPECT_FALSE(ChecarContabilidade(1, 1));
    Incluir("CFGEMPRESACTB", "CODIGOEMPRESA, DATAINICIALEXERC", {{1, Dia("01/01/2024")}});
    // The row was written behind this object's back; Refresh makes it read again.
    ControleEstab().Refresh();
    EXPECT_TRUE(ChecarContabilidade(1, 1) && !ChecarContabilidade(1, 2));
    EXPECT_EQ(ControleEstab().AsDate(1, 1, "DataInicialExerc"), Dia("01/01/2024"));

    // Without an active company and establishment there is nothing to load, so the call raises
    // until both variables are set.
    EXPECT_THROW(AtualizarConfiguracaoEstabCtr(), Exception);
    SetExternalVar("gCodigoEmpresaAtiva", 1);
    SetExternalVar("gCodigoEstabAtiva", 1);
    AtualizarConfiguracaoEstabCtr();
    EXPECT_EQ(ExternalVar("gCONTABILIZA") + ExternalVar("pCONTABILIZA_Pad") + ExternalVar("gCodigoEstab"), "22");
    Selecao().LimparSelecao();

    Executar("update CFGESTABCTR set CONTABILIZA = 0");
    ControleEstab().Refresh();
    EXPECT_FALSE(ChecarContabilidade(1, 1));
}

TEST_F(TaxControl, RulesReadTheValuesOfTheirRecord)
{
    Incluir("DEBITOFEDERAL", "CODIGOEMPRESA, CODIGOESTAB, CHAVEDEBITOFED, VALORDEBITO", {{1, 1, 7, 300}});
    Incluir("CREDITOFEDERAL", "CODIGOEMPRESA, CODIGOESTAB, CHAVEDEBITOFED, SEQ, VALORCREDITO, VALORJUROS",
            {{1, 1, 7, 1, 100, 2.5}, {1, 1, 7, 2, 5, 0}});
    Incluir("DEBITOGPS", "CODIGOEMPRESA, CODIGOESTAB, CHAVEDEBITOGPS, VALORSEGURADO", {{1, 1, 7, 11}});
    Incluir("CREDITOGPS", "CODIGOEMPRESA, CODIGOESTAB, CHAVEDEBITOGPS, SEQ", {{1, 1, 7, 1}});
    auto &regra = nCtrDMControleRegra_U::ControleRegra();
    regra.CarregarLctoBD(1, 1, "X", 7, 0);
    EXPECT_EQ(regra.ExecutarFormula("vlrGPSSegurado"), 11) << "the debit itself";
    // ProcurarLcto makes the record current and the formula then reads it, so the order matters.
    const auto valor = [&](const char *origem, const char *formula) {
        return regra.ProcurarLcto(1, 1, origem, 7, 1), regra.ExecutarFormula(formula);
    };
    // The settlement is in the database but not loaded, and the last argument keeps the search
    // from loading it. The next search loads it: 100 + 2.5 + 300 of its debit = 402.5.
    EXPECT_FALSE(regra.ProcurarLcto(1, 1, "F", 7, 1, false));
    EXPECT_EQ(valor("F", "vlrCredito + vlrJuros + vlrDebito"), 402.5);
    EXPECT_EQ(valor("FD", "vlrCredito") + valor("G", "vlrGPSSegurado"), 0);
    // The settlement of the GPS gave 0 for this value until its debit's amounts were loaded, and
    // gives their 11 from here on.
    regra.CarregarLctoBDGPS(1, 1, 7, 1);
    EXPECT_EQ(valor("G", "vlrGPSSegurado"), 11);
    // The loaded record outlives its row: the formula still gives 100, until AtualizarLcto reads
    // the database again and finds nothing.
    Executar("delete from CREDITOFEDERAL");
    EXPECT_EQ(valor("F", "vlrCredito"), 100);
    regra.AtualizarLcto(1, 1, "F", 7, 1);
    EXPECT_EQ(valor("F", "vlrCredito"), 0);

    Incluir("TABELACTBCTR", "CODIGOEMPRESA, CODIGOTABCTBCTR, DESCRTABCTBCTR", {{1, 1, "a"}, {1, 2, "b"}});
    Incluir("TABELACTBCTRLCTOCTB", "CODIGOEMPRESA, CODIGOTABCTBCTR, SEQ, REGRAVALORLCTOCTB, CODIGOESTAB",
            {{1, 1, 1, "VLRCREDITO", 0}, {1, 2, 1, "vlrCredito", 0}, {1, 2, 2, "vlrJuros", 2}});
    auto &tabelas = nCtrDMControleContabil_U::ControleContabil();
    // Table 1 has one line, on the credit and for establishment 0. Table 2 adds a line on interest
    // for establishment 2, which fails the first check and passes the second. Table 3 has no lines
    // and fails both.
    for (const int tabela : {1, 2, 3}) {
        EXPECT_EQ(tabelas.ChecarTabelaCtbVlrContabil(1, tabela), tabela == 1);
        EXPECT_EQ(tabelas.ChecarTabelaCtbEstabDist(1, tabela), tabela == 2);
    }
}
