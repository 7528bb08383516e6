/*
 * Checks the process that totals a period by CFOP, operation code and kind of tax, and the one
 * that derives revenue and margin from CFOP rules. Each test writes documents, items and rules to
 * the test database, runs a process found by its class name, and compares the resulting rows as
 * one string. The fixture keeps one process for the length of a test, so successive runs go
 * through the same instance.
 */
#include "../../taxbase/tests/fiscal_month.h"
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nDialogos.h"

namespace {

class CFOPTotals : public Mes {
protected:
    void TearDown() override
    {
        // The process goes first, while what the base fixture set up for it still stands.
        processo.reset();
        Mes::TearDown();
    }
    // The class name counts only on the first call of a test. Later calls return the process that
    // exists, whatever name they pass, so one test can't use both classes.
    TnDMPowerParamGrid &Processo(const char *classe = "TnFisDPGerarTotalCFOP")
    {
        if (!processo)
            processo = ExigirDMNovo<TnDMPowerParamGrid>(classe);
        return *processo;
    }
    /// The rows whose operation satisfies the condition.
    QString Gerar(const QString &operacoes = "> 0", Colunas parametros = {})
    {
        parametros.emplace_back("pCodigoEstab", 1);
        Rodar(Processo(), parametros);
        // The filter goes on a clone, so the process keeps its own rows unfiltered. The clone
        // takes over the index fields, because the expected strings depend on the order.
        const auto linhas = CloneCDS(processo->nClientDataSet);
        linhas->SetIndexFieldNames(processo->nClientDataSet.IndexFieldNames());
        // The condition is appended as text after the field name, so it may go on with further
        // terms, as in "< 560 and CodigoCFOP = 5102".
        linhas->SetFilter("CodigoOperacaoFis " + operacoes);
        linhas->SetFiltered(true);
        return Ver(*linhas, "CodigoCFOP CodigoOperacaoFis TipoImposto ValorTotal");
    }
    QString Faturamento(const QString &colunas, const Colunas &parametros)
    {
        Rodar(Processo("TnFisDPGerarFaturamento"), parametros);
        return Ver(processo->nClientDataSet, colunas);
    }
    static void Regra(int cfop, int operacao, const char *formula, int estab = 1)
    {
        // A rule needs its CFOP in the same establishment. It is created only when missing, so a
        // test may set one up beforehand with its own fields.
        if (!PegarTemRegistro("CFOP", "CODIGOESTAB = ? and CODIGOCFOP = ?", {estab, cfop}))
            Natureza(cfop, {{"CODIGOESTAB", estab}});
        Incluir("CFOPREGRA",
                {{"CODIGOESTAB", estab}, {"CODIGOCFOP", cfop}, {"CODIGOOPERACAOFIS", operacao}, {"REGRAOPERACAOFIS", formula}});
    }

    TnDMPtr<TnDMPowerParamGrid> processo;
};

TEST_F(CFOPTotals, EachAmountHasItsCodeAndOnlyGoodsOnTheRoadAreDeclaredWithNothing)
{
    Nota("SAI", 1, 100);
    Item("SAI", 1, 5102, 100, 10, 1, {{"ISENTASIMPOSTO", 3}, {"VALOREXVALORADICIONAL", 6}});
    Item("SAI", 1, 5904001, 0);
    Item("SAI", 1, 5949, 0);
    Incluir("LCTOFISSAICFOPDET", {{"CHAVELCTOFISSAI", 1}, {"CODIGOCFOP", 5102}, {"TIPOIMPOSTO", 1}, {"ALIQIMPOSTO", 10}, {"SUSPENSAS", 2}});
    // The item of 100 at 10 per cent gives 100 under 560 and 561, 10 under 562, its exempt 3 under
    // 563 and its excluded 6 under 566; amounts of zero get no row. 5904001 gets its rows even
    // with zeros, while 5949, also worth nothing, gets none.
    EXPECT_EQ(Gerar(),
              "5102 560 1 100; 5102 561 1 100; 5102 562 1 10; 5102 563 1 3; 5102 566 1 6; 5904001 560 1 0; 5904001 561 1 0; "
              "5904001 562 1 0; 5904001 563 1 0; 5904001 564 1 0; 5904001 566 1 0");
    // The suspended 2 of the detail table shows only when pTotalizaDetalheCFOP asks for it.
    EXPECT_EQ(Gerar("< 560 and CodigoCFOP = 5102", {{"pTotalizaDetalheCFOP", "1"}}), "5102 555 1 2");
    EXPECT_EQ(PegarQtdRegistro("TOTALCFOP"), 0);
    EXPECT_EQ(Recusa([&] { Gerar("> 0", {{"pDataInicial", Abril}}); }), "A data inicial não pode ser posterior a final.");
}

TEST_F(CFOPTotals, EveryLineBringsItsShareOfTheFreightOnce)
{
    Natureza(1102, {{"APURAIPI", "1"}});
    Nota("ENT", 1, 100, {{"VLRFRETE", 40}, {"VALORIPI", 5}, {"INDPAGTO", "0"}});
    Item("ENT", 1, 1102, 50, 12);
    Item("ENT", 1, 1102, 50, 18);
    Nota("ENT", 2, 100, {{"VLRFRETE", 10}});
    Item("ENT", 2, 1102, 100, 5, 3);
    Nota("SAI", 1, 1000, {{"VLRDESC", 40}});
    Item("SAI", 1, 5102, 250);
    Item("SAI", 1, 5949, 750);
    Natureza(5949, {{"FINALIDADE", 1}});
    // The entries bring 40 + 10 = 50 of freight, though the first is split over two rates and the
    // line of the second is of both taxes. Of the discount of 40, 5102 takes 250 / 1000, which is
    // 10. The other 30 belong to 5949, whose purpose 1 keeps it out.
    EXPECT_EQ(Gerar("> 1000"), "1102 1064 3 50; 5102 1060 3 10");
    EXPECT_EQ(Gerar("> 1000", {{"pIndPagto", "0"}}), "1102 1064 3 40");
}

TEST_F(CFOPTotals, RulesReadTheVariablesOfTheirOwnCFOP)
{
    Natureza(5405, {{"APURAIPI", "1"}, {"EXVALORADICIONAL", 13}});
    Natureza(5102, {{"EXVALORADICIONAL", 21}});
    Natureza(5103, {{"EXVALORADICIONAL", 12}, {"REGRABASEEXVALORADICIONAL", "vlrContabil + 1"}});
    Nota("SAI", 1, 170, {{"VALORIPI", 8}, {"VLRFRETE", 17}});
    Item("SAI", 1, 5405, 100, 18);
    Item("SAI", 1, 5405, 50, 2, 2);
    Item("SAI", 1, 5102, 20, 10, 1, {{"VALOREXVALORADICIONAL", 6}});
    for (const auto &[operacao, valor] : {std::pair{70, 1}, {800, 2}, {11407, 4}})
        Da("SAI", "SUBTRIBUT", 1,
           {{"SEQ", valor}, {"CODIGOCFOP", 5405}, {"ALIQIMPOSTOCFOP", 18}, {"VALORSUBTRIBUT", valor}, {"CODIGOOPERACAOFIS", operacao}});
    Da("SAI", "COMPL", 1, {{"CODIGOOPERACAOFIS", 90}, {"CODIGOCFOP", 5405}, {"ALIQIMPOSTO", 18}, {"VALORCOMPL", 9}});
    int operacao = 0;
    // The formulas get the operations 1 to 6 in this order, so a result can be traced back by its
    // number.
    for (const char *formula : {"vlrContabil", "vlrContISS + vlrICMS / 100", "vlrSubTribut", "vlrCompl", "vlrFrete", "vlrSeguro"})
        Regra(5405, ++operacao, formula);
    Regra(5102, 1, "vlrContabil");
    Regra(6102, 1, "vlrContabil");
    Item("SAI", 1, 5933, 60, 5, 3); // of both taxes, and yet worth 60
    Regra(5933, 1, "vlrContabil");
    // For 5405 the book value is 100 + 50, rule 2 gives 50 + 18 / 100, and the freight is 17 * 150
    // / 170 = 15. Substitution gives 1 + 2 = 3, since operation 11407 is left out. The insurance
    // is zero and 6102 has no items, so neither has a row.
    EXPECT_EQ(Gerar("< 10"), "5102 1 0 20; 5405 1 0 150; 5405 2 0 50.18; 5405 3 0 3; 5405 4 0 9; 5405 5 0 15; 5933 1 0 60");
    // 5103 has no items, yet its formula vlrContabil + 1 still yields 1.
    EXPECT_EQ(Gerar("> 1000 and TipoImposto = 0"), "5102 1034 0 6; 5103 1032 0 1; 5405 1025 0 8; 5405 1031 0 3");
    EXPECT_EQ(Gerar("> 0 and TipoImposto = 0", {{"pCodigoOperacaoFis", "3..4"}}), "5405 3 0 3; 5405 4 0 9");
    Executar("update CFOP set FINALIDADE = 1 where CODIGOCFOP = 5933"); // it isn't declared, nor taken off
    EXPECT_EQ(Gerar("< 10 and CodigoCFOP = 5933"), "");
}

TEST_F(CFOPTotals, ThePeriodIsReplacedWhollyOrNotAtAll)
{
    Nota("SAI", 1, 100);
    Item("SAI", 1, 5102, 100, 0);
    Regra(5102, 501, "vlrContabil / 3");
    Incluir("TOTALCFOP", {{"CODIGOESTAB", 1}, {"DATAINICIAL", Fevereiro}, {"VALORTOTAL", 7}});
    // Values are read as whole cents, so that a third of 100 compares as 3333.
    const auto gravados = [] { return Linhas("select cast(VALORTOTAL * 100 as integer) from TOTALCFOP order by 1"); };
    // The second run must replace the rows of the first and not add to them. The 7 of February
    // lies outside the period and stays.
    for (int vez = 0; vez < 2; ++vez)
        Gerar("> 0", {{"pGravarTotal", "1"}});
    const QString antes = "700; 3333; 10000; 10000";
    EXPECT_EQ(gravados(), antes);

    Regra(5102, 9000, "vlrContabil * 1000000000 * 1000000000"); // no column holds it
    EXPECT_NE(Recusa([&] { Gerar(); }), "");
    Executar("update CFOPREGRA set REGRAOPERACAOFIS = 'vlrNada' where CODIGOOPERACAOFIS = 9000");
    EXPECT_TRUE(Recusa([&] { Gerar(); }).startsWith("Problema nas regras da natureza: 5102\n"));
    // With the rules gone, the next refusal can only come from the unfinished formula on the CFOP
    // itself.
    Executar("delete from CFOPREGRA");
    Executar("update CFOP set EXVALORADICIONAL = 1, REGRABASEEXVALORADICIONAL = '1 +'");
    EXPECT_TRUE(Recusa([&] { Gerar(); }).contains("Natureza nº: 5.102. Favor verificar"));
    Executar("update CFOP set EXVALORADICIONAL = 0");
    Incluir("ARQUIVOMORTO", {{"TABELA", "LCTOFISSAI"}, {"COMPETENCIA", StartOfTheMonth(Dia)}});
    EXPECT_TRUE(Recusa([&] { Gerar(); }).contains("arquivo morto")) << "its documents are there";
    // After four refused runs the table still holds what the two good ones wrote.
    EXPECT_EQ(gravados(), antes);
}

TEST_F(CFOPTotals, FromTheMenuItAsksAndThenWrites)
{
    Nota("SAI", 1, 100);
    Item("SAI", 1, 5102, 100, 0);
    TnAction menu;
    Processo().Action = &menu;
    // One answer for each run that asks: the first declines and leaves no rows, the second accepts
    // and writes two, and the third serves the run over two months below.
    const TnRespostas respostas{"Não", "Sim", "Sim"};
    for (const int gravados : {0, 2}) {
        Gerar();
        EXPECT_EQ(PegarQtdRegistro("TOTALCFOP"), gravados);
    }
    // Parts of months count as whole ones.
    Nota("SAI", 2, 7, {{"DATALCTOFIS", Abril}});
    Item("SAI", 2, 5102, 7, 0);
    Incluir("TOTALCFOP", {{"CODIGOESTAB", 1}, {"DATAINICIAL", Dia}, {"DATAFINAL", Fim}, {"VALORTOTAL", 9}});
    // From the last day of March into April, the run writes both months whole. The row of 9, which
    // covers only a part of March, has to give way to them.
    Gerar("> 0", {{"pDataInicial", Fim}, {"pDataFinal", Abril}});
    EXPECT_EQ(Linhas("select DATAINICIAL, DATAFINAL, VALORTOTAL from TOTALCFOP where CODIGOOPERACAOFIS = 560 order by 1"),
              "01/03/2024,31/03/2024,100; 01/04/2024,30/04/2024,7");
    EXPECT_EQ(PegarQtdRegistro("TOTALCFOP", "VALORTOTAL = 9"), 0);
}

TEST_F(CFOPTotals, RevenueAndMarginComeFromTheRulesOfEveryEstablishment)
{
    for (const int estab : {1, 2}) {
        Regra(5102, 501, "vlrContabil", estab);
        Nota("SAI", estab, 100, {{"CODIGOESTAB", estab}});
        Item("SAI", estab, 5102, 100);
    }
    Regra(5102, 502, "vlrICMS");
    Regra(5933, 503, "vlrContISS");
    Item("SAI", 1, 5933, 30, 5, 2);
    Regra(1102, 504, "vlrContabil");
    for (const auto &[chave, data, valor] : {std::tuple{1, Fevereiro, 100}, {2, Dia, 150}}) {
        Nota("ENT", chave, valor, {{"DATALCTOFIS", data}});
        Item("ENT", chave, 1102, valor);
    }
    const QString colunas = "TotalFaturado TotalCompras TotalLucro PercentualLucro TotalServ";
    // The period starts with the month of 15/12/2023, and months without movement get a row of
    // zeros. February has purchases only and shows a margin of -100 per cent. March has 100 from
    // each establishment against 150 of purchases: 50 / 200 is 25 per cent.
    EXPECT_EQ(Faturamento("Data " + colunas, {{"pTipoFaturamento", 501}, {"pDataInicial", "15/12/2023"}, {"pDataFinal", "01/03/2024"}}),
              "01/12/2023 0 0 0 0 0; 01/01/2024 0 0 0 0 0; 01/02/2024 0 100 -100 -100 0; 01/03/2024 200 150 50 25 0");
    EXPECT_EQ(Faturamento(colunas, {{"pTipoFaturamento", ""}}), "200 150 50 25 0");
    // Rule 502 exists in establishment 1 only and yields the tax of 10, so the margin is (10 -
    // 150) / 10, or -1400 per cent.
    EXPECT_EQ(Faturamento(colunas, {{"pTipoFaturamento", 502}}), "10 150 -140 -1400 0");
    EXPECT_EQ(Faturamento(colunas, {{"pTipoFaturamento", 507}}), "200 150 50 25 30");
    EXPECT_EQ(PegarQtdRegistro("TOTALCFOP"), 0);

    for (const int moeda : {91, 92, 93})
        InsertRegistro("MOEDA", "CODIGOMOEDA, NOMEMOEDA", {moeda, "Índice"});
    for (const auto &[moeda, data, valor] :
         {std::tuple{91, Fevereiro, 2}, {91, Fim, 3}, {91, Abril, 4}, {92, Fevereiro, 5}, {93, Abril, 1}})
        InsertRegistro("COTACAO", "CODIGOMOEDA, DATACOTACAO, VALORCOTACAO", {moeda, data, valor});
    // Establishment 2 alone has a revenue of 100. Currency 91 divides it by 3, the last quotation
    // up to the end of the period, and not by the later 4. Currency 92 falls back on the 5 of
    // February. Currency 93 is quoted only after the period and gives 0, as does a run that
    // doesn't index.
    for (const auto &[moeda, indexar, esperado] : {std::tuple{91, 1, "33.3333"}, {92, 1, "20"}, {92, 0, "0"}, {93, 1, "0"}})
        EXPECT_EQ(Faturamento("TotalFaturadoInx", {{"pCodigoEstab", "2"}, {"pCodigoMoeda", moeda}, {"pIndexarMoeda", indexar}}), esperado);
    InsertRegistro("COTACAO", "CODIGOMOEDA, DATACOTACAO, VALORCOTACAO", {93, Fim, 10});
    EXPECT_EQ(Faturamento("TotalFaturadoInx", {{"pCodigoEstab", "2"}, {"pCodigoMoeda", 93}, {"pIndexarMoeda", 1}}), "10");
}

}
