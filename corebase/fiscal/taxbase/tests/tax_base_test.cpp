/*
 * Runs the tax base processes on small books and compares their rows as text. Criar makes a
 * process by its class name, with a suffix for products or social security; Gerar makes the usual
 * one if there is none, starts its parameters afresh, runs it and returns the columns asked for.
 * The process lives on between calls of Gerar, so a property set on it, such as
 * AgruparPorAliquota, holds until Criar replaces it. In ORIGEM, A stands for entries, B for exits,
 * and C and D for withheld taxes of entries and exits.
 */
#include "fiscal_month.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nFisDPGerarBaseCalculoPrincipal_U.h"
#include "nPrograma.h"

using nFisDPGerarBaseCalculoPrincipal_U::TnFisDPGerarBaseCalculoPrincipal;

namespace {

class TaxBase : public Mes {
protected:
    void TearDown() override
    {
        // Released before the fixture takes its database down; left to the destructor, the process
        // would outlive that.
        base.reset();
        Mes::TearDown();
    }
    void Criar(const QString &tipo = {}) { base = ExigirDMNovo<TnFisDPGerarBaseCalculoPrincipal>("TnFisDPGerarBaseCalculo" + tipo); }
    /// Entries and exits of March, unless the parameters say otherwise.
    QString Gerar(const QString &colunas, Colunas parametros = {})
    {
        if (!base)
            Criar();
        base->IniciarParams();
        // Put in front, since Rodar assigns in order and the last value stays: a test that gives
        // pEntrada as "0" turns entries off.
        parametros.insert(parametros.begin(), {{"pEntrada", "1"}, {"pSaida", "1"}});
        Rodar(*base, parametros);
        return Ver(base->nClientDataSet, colunas);
    }
    static Colunas EmAbril(Colunas outros = {})
    {
        // These dates come after the March ones that Rodar sets, and so replace them.
        outros.insert(outros.end(), {{"pDataInicial", "01/04/2024"}, {"pDataFinal", "30/04/2024"}});
        return outros;
    }
    /// Lines of 60 and 40 on CFOPs that ask for everything, and every amount that a document can have.
    static void Completa(const QString &lado, int cfop, Colunas outras = {})
    {
        for (const int natureza : {cfop, cfop + 1})
            Natureza(natureza, {{"APURAIPI", "1"}, {"APURASUBTRIBUT", "1"}, {"APURAFUNRURAL", "1"}, {"APURAPISCOFINSOUTROS", "1"}});
        outras.insert(outras.end(), {{"BASECALCULOIPI", 100}, {"VALORIPI", 8}, {"OUTRASIPI", {}}, {"VLRPEDAGIO", 10}, {"VLROUTRDESP", 3}});
        outras.emplace_back(lado == "ENT" ? "VALORFUNRURAL" : "ACRESCIMOFINANCEIRO", 2);
        Nota(lado, 1, 100, outras);
        // The line of the higher CFOP is entered first, so rows in order of CFOP don't merely
        // repeat the order of entry.
        Item(lado, 1, cfop + 1, 40);
        Item(lado, 1, cfop, 60);
        Da(lado, "SUBTRIBUT", 1, {{"SEQ", 1}, {"CODIGOCFOP", cfop + 1}, {"VALORSUBTRIBUT", 4}});
        // This second amount has an operation of its own. The usual base adds it, 4 + 2 = 6, while
        // social security counts only the 4.
        Da(lado, "SUBTRIBUT", 1, {{"SEQ", 2}, {"CODIGOCFOP", cfop + 1}, {"VALORSUBTRIBUT", 2}, {"CODIGOOPERACAOFIS", 11407}});
        Da(lado, "PISCOFINS", 1, {{"SEQ", 1}, {"CODIGOCFOP", cfop}, {"RECEITAPISCOFINS", 90}, {"BASECALCULOPISCOFINS", 80}});
        Da(lado, "COMPL", 1, {{"CODIGOCFOP", cfop}, {"VALORCOMPL", 6}});
    }
    inline static const QString DoDocumento =
        "CODIGOCFOP vlrContabil vlrIPI vlrSubTribut bsPISOutros vlrCompl vlrPedagio vlrOutrDesp vlrFunRural vlrAcrescimoFin";

    TnDMPtr<TnFisDPGerarBaseCalculoPrincipal> base;
};

// The toll of 10 is split by value into 6 and 4. The IPI of 8 stands on the first row of each
// document, and the complement of 6 and the other expenses of 3 are repeated on every line. The
// base of 80 is on both lines of the entry but only on the first of the exit.
TEST_F(TaxBase, AmountsOfADocumentCountOnceByShareOrOnEveryLine)
{
    Completa("ENT", 1101);
    Completa("SAI", 5101);
    EXPECT_EQ(Gerar(DoDocumento), "1101 60 8 - 80 6 6 3 2 -; 1102 40 - 6 80 6 4 3 2 -; 5101 60 8 - 80 6 6 3 - 2; 5102 40 - 6 - 6 4 3 - 2");
    // With one CFOP chosen, its row becomes the document's first and takes the whole IPI, while
    // the toll stays at its share of 4.
    EXPECT_EQ(Gerar("CODIGOCFOP vlrIPI vlrPedagio", {{"pCodigoCFOP", "5102"}}), "5102 8 4");

    // The basic formula still fills the value and the IPI, but leaves bsIPI and vlrICMS null.
    base->SetFormulaBasica(true);
    EXPECT_EQ(Gerar("vlrContabil vlrIPI bsIPI vlrICMS", {{"pEntrada", "0"}}), "60 8 - -; 40 - - -");
}

// A line of type 1 fills the ICMS columns and one of type 2 those of ISS. Type 3 puts its 300 in
// both values, with 300 in outICMS and 15 of ISS. The IPI of 9 stays null, as no CFOP here asks
// for it.
TEST_F(TaxBase, FormulasReadItsRowsByKindOfTax)
{
    Nota("SAI", 1, 600, {{"VALORIPI", 9}});
    Item("SAI", 1, 5101, 100, 10, 1);
    Item("SAI", 1, 5102, 200, 5, 2);
    Item("SAI", 1, 5103, 300, 5, 3);
    EXPECT_EQ(Gerar("vlrContICMS vlrContISS vlrICMS outICMS vlrISS vlrIPI"), "100 - 10 0 - -; - 200 - - 10 -; 300 300 - 300 15 -");

    nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo regra;
    regra.RegistrarFields(base->nClientDataSet);
    // Worked out on the row of 5101: 100 - 10 - 0 = 90, with the null ISS counting as 0.
    EXPECT_EQ(regra.ExecutarFormulaFIS(" vlrContabil - vlrICMS - vlrISS "), 90);
    EXPECT_FALSE(regra.ValidarFormulaFIS("vlrOutro"));
}

// Branch 1 sells at two rates; branch 2 has one document to a final consumer with lines under two
// CFOPs.
TEST_F(TaxBase, RatesFiltersAndConfiguredCFOPsChooseTheRows)
{
    Nota("SAI", 1, 300);
    Item("SAI", 1, 5102, 100, 12);
    Item("SAI", 1, 5102, 200, 18);
    Nota("SAI", 2, 30, {{"CODIGOESTAB", 2}, {"FINALIDADEOPERACAO", "1"}});
    Item("SAI", 2, 5102, 10);
    Item("SAI", 2, 6108, 20);
    const QString colunas = "CODIGOESTAB CODIGOCFOP ALIQUOTA vlrContabil";
    EXPECT_EQ(Gerar(colunas, {{"pCodigoEstab", "1"}, {"pAgruparPorAliquota", "1"}}), "1 5102 12 100; 1 5102 18 200");
    // Without grouping by rate the two lines of branch 1 become one row of 300 that shows 18. Of
    // the final consumer's document only the line under 5102 drops out; the one under 6108 stays.
    EXPECT_EQ(Gerar(colunas, {{"pIgnorarVendaConsumidorFinal", "1"}}), "1 5102 18 300; 2 6108 10 20");

    // Set on the object, not by parameter: it has to survive the validation of a run whose
    // pAgruparPorAliquota is "0".
    base->AgruparPorAliquota = true;
    // The query returns the pair 1 and 5102 twice, once for each rate, but the configuration keeps
    // it once. Branch 2 isn't in it and so disappears from the result.
    const auto pares = ExecutarSQL("select CODIGOESTAB E, CODIGOCFOP N from LCTOFISSAICFOP where CODIGOESTAB = 1");
    base->CarregarConfigCFOP(*pares, "N", "E");
    EXPECT_EQ(base->cdsConfigCFOP.RecordCount(), 1);
    EXPECT_EQ(Gerar(colunas), "1 5102 12 100; 1 5102 18 200");
}

// The values are powers of two, so a sum tells which documents are in it.
TEST_F(TaxBase, OnlyTheFirstMonthMayBeginLateAndAllRunToTheirEnd)
{
    int chave = 0;
    for (const auto &[mes, dia, valor] : {std::tuple{1, 14, 1}, {1, 15, 2}, {2, 14, 4}, {2, 29, 8}, {3, 31, 16}, {4, 1, 32}}) {
        Nota("ENT", ++chave, valor, {{"DATALCTOFIS", EncodeDate(2024, mes, dia)}});
        Item("ENT", chave, 1102, valor);
    }
    // 30 is 2 + 4 + 8 + 16. The 15th cuts off only 14 January, not 14 February, and March runs to
    // the 31st although the period ends on the 20th.
    EXPECT_EQ(Gerar("vlrContabil", {{"pDataInicial", "15/01/2024"}, {"pDataFinal", "20/03/2024"}}), "30");
    EXPECT_EQ(Gerar("vlrContabil", {{"pDataInicial", Fim}}), "16");
}

// Under the cash regime each amount is taken by the share of the exit that its instalments make
// up.
TEST_F(TaxBase, AnInstalmentPaidInPartsCountsOnceUnlessTheCallerAsksForWhatWasPaid)
{
    Natureza(5102, {{"APURAIPI", "1"}, {"APURASUBTRIBUT", "1"}});
    Nota("SAI", 1, 1000, {{"DATALCTOFIS", Fevereiro}, {"VALORIPI", 50}});
    Item("SAI", 1, 5102, 1000);
    for (const int seq : {1, 2})
        Da("SAI", "SUBTRIBUT", 1, {{"SEQ", seq}, {"CODIGOCFOP", 5102}, {"VALORSUBTRIBUT", 10}});
    // Paid in three parts, two in March and one in April. The instalment of 700 has no payment and
    // never counts.
    Parcela("SAI", 1, "1", 300, {{Dia, 150}, {Dia, 50}, {Abril, 100}});
    Parcela("SAI", 1, "2", 700, {});
    // A document of 0 has no whole to take a share of, so it gives no row even though its
    // instalment is paid.
    Nota("SAI", 2, 0, {{"VALORIPI", 1}});
    Item("SAI", 2, 5102, 5);
    Parcela("SAI", 2, "1", 5, {{Dia, 5}});

    const QString colunas = "vlrContabil vlrICMS vlrIPI vlrSubTribut ALIQUOTA";
    Colunas caixa{{"pRegimeApuracao", "2"}};
    // 300 of 1,000 is 30 percent: ICMS 30, IPI 15 of 50 and 6 of the 20 in the two SUBTRIBUT rows.
    // April is empty, because the instalment has already counted with its first payment.
    EXPECT_EQ(Gerar(colunas, caixa), "300 30 15 6 10");
    EXPECT_EQ(Gerar(colunas, EmAbril(caixa)), "");
    // Now every payment counts with its own value: 150 + 50 give 20 percent in March, and 100 give
    // 10 percent in April.
    caixa.emplace_back("pCampoProporcRegimeCaixa", "SUM(PG.VALORPAGO)");
    EXPECT_EQ(Gerar(colunas, caixa), "200 20 10 4 10");
    EXPECT_EQ(Gerar(colunas, EmAbril(caixa)), "100 10 5 2 10");
}

// Two equal instalments paid in different months each bring half of every amount, so that March
// and April together make up the document once.
TEST_F(TaxBase, UnderTheCashRegimeAllOfAnExitCountsWhenItIsPaid)
{
    Completa("SAI", 5101, {{"DATALCTOFIS", Fevereiro}});
    Parcela("SAI", 1, "1", 50, {{Dia, 50}});
    Parcela("SAI", 1, "2", 50, {{Abril, 50}});
    const Colunas caixa{{"pRegimeApuracao", "2"}};
    const QString metade = "5101 30 4 - 40 3 3 1.5 - 1; 5102 20 - 3 - 3 2 1.5 - 1";
    EXPECT_EQ(Gerar(DoDocumento, caixa), metade);
    EXPECT_EQ(Gerar(DoDocumento, EmAbril(caixa)), metade);

    Nota("SAI", 3, 1000); // 160 are withheld
    Item("SAI", 3, 5933, 1000, 5, 2);
    Da("SAI", "RETIDO", 3, {{"VALORINSS", 110}, {"VALORISSQN", 50}});
    Da("SAI", "COMPL", 3, {{"CODIGOCFOP", 5933}, {"VALORCOMPL", 10}});
    // The instalment is only 840, but with the 160 withheld it makes up the exit. The full 1,000
    // counts, with its tax of 50 and its complement of 10.
    Parcela("SAI", 3, "1", 840, {{Dia, 840}});
    EXPECT_EQ(Gerar("vlrContabil vlrISS vlrCompl", {{"pRegimeApuracao", "2"}, {"pCodigoCFOP", "5933"}}), "1000 50 10");
}

// The parameter is offered through the user's saved settings and through the selection. Neither
// may replace the default expression, even after the form is created.
TEST_F(TaxBase, ThePaidValueComesFromCodeAlone)
{
    CriarINIModuloCfg().Gravar(QString("TnFisDPGerarBaseCalculo.%1").arg(nDMConexao.CodigoUsuario), "pCampoProporcRegimeCaixa", "1");
    Selecao().SetParam("pCampoProporcRegimeCaixa", "2");
    Criar();
    base->CriarForm();
    EXPECT_EQ(base->GetSqlValorPago(), "SUM(P.VALORPARCELA)");
    base->LimparParamsINI();
}

// Two withheld records of entries under the same CFOP stay two rows, and their IRPJ isn't shown.
TEST_F(TaxBase, EachWithheldRecordIsARow)
{
    for (const int chave : {1, 2})
        Incluir("LCTOFISENTRETIDO",
                {{"CHAVELCTOFISENTRETIDO", chave},
                 {"CODIGOESTAB", 1},
                 {"DATALCTOFIS", Dia},
                 {"CODIGOCFOP", 1933},
                 {"VALORCONTABIL", 100 * chave},
                 {"VALORISSQN", chave},
                 {"VALORIRPJ", 9}});
    Nota("SAI", 1, 100);
    // The two rates under 5933 make one row of 50, as much as 6933 has, so the 5 and the 7
    // withheld are halved into 2.5 and 3.5.
    for (const int aliquota : {2, 5})
        Item("SAI", 1, 5933, 25, aliquota);
    Item("SAI", 1, 6933, 50);
    Da("SAI", "RETIDO", 1, {{"VALORISSQN", 5}, {"VALORIRPJ", 7}});
    const QString colunas = "ORIGEM CODIGOCFOP vlrContabil vlrISQNret vlrIRPJret";
    Colunas retidos{{"pSaida", "0"}, {"pEntradaRet", "1"}, {"pSaidaRet", "1"}};
    EXPECT_EQ(Gerar(colunas, retidos), "C 1933 100 1 -; C 1933 200 2 -; D 5933 - 2.5 3.5; D 6933 - 2.5 3.5");
    // The basic formula empties the withheld columns but keeps the rows and the value of the
    // entries.
    base->SetFormulaBasica(true);
    retidos.emplace_back("pCodigoCFOP", "1933;6933");
    EXPECT_EQ(Gerar(colunas, retidos), "C 1933 100 - -; C 1933 200 - -; D 6933 - - -");
    // Withheld taxes have no product, so the process by product adds nothing for them.
    Criar("Produto");
    EXPECT_EQ(Gerar("ORIGEM", retidos), "");
}

TEST_F(TaxBase, SocialSecurityLeavesOutCancelledDocumentsAndTellsWorksApart)
{
    Completa("ENT", 1101);
    CriarEscritorio();
    CriarEscritorio(2);
    // Work 1 of another office. Joined by its number alone, it would double the documents of work
    // 1 of office 1.
    Incluir("OBRA", {{"CODIGOESCRIT", 2}, {"CODIGOOBRA", 1}});
    Incluir("OBRA", {{"CODIGOESCRIT", 1}, {"CODIGOOBRA", 1}, {"DESONERA", 0}, {"ALIQUOTA", 4.5}, {"CONTACTBEFD", "3.1"}});
    Incluir("OBRA", {{"CODIGOESCRIT", 1}, {"CODIGOOBRA", 2}, {"DESONERA", 1}, {"ALIQUOTA", 4.5}});
    // Document 1 has no work, 2 and 3 share work 1, 4 and 5 share work 2, and 5 is cancelled.
    for (const auto &[chave, obra] : {std::pair{1, 0}, {2, 1}, {3, 1}, {4, 2}, {5, 2}}) {
        Nota("SAI", chave, 100, {{"CANCELADA", chave == 5 ? "1" : "0"}});
        Item("SAI", chave, 5933, 100);
        if (obra)
            Incluir("LCTOFISSAIOBRA", {{"CHAVELCTOFISSAI", chave}, {"CODIGOOBRA", obra}, {"CODIGOESCRIT", 1}});
    }
    Criar("ContrPrevid");
    // Here the toll isn't split: each line has the full 10.
    EXPECT_EQ(Gerar(DoDocumento + " CONTACTBEFD", {{"pSaida", "0"}}), "1101 60 8 - 80 6 10 3 2 - -; 1102 40 - 4 80 6 10 3 2 - -");
    // Work 1 adds up two documents to 200 and shows number 503; work 2 has only 504, without the
    // cancelled one. A DESONERA of 0 comes out as 2, and the rate of 4.5 as the fraction 0.045.
    // Without a work, number, relief and rate are 0.
    EXPECT_EQ(Gerar("CODIGOOBRA DESONERAOBRA ALIQUOTA CONTACTBEFD NUMERONF vlrContabil", {{"pEntrada", "0"}}),
              "0 0 0  501 100; 1 2 0.045 3.1 503 200; 2 1 0.045  504 100");
}

TEST_F(TaxBase, SocialSecurityByPaymentsSumsThemBeforeItAddsADocument)
{
    Completa("ENT", 1101);
    Completa("SAI", 5101, {{"DATALCTOFIS", Fevereiro}});
    // March pays 24 plus a discount of 8, and another 8: 40 of 80, half of the instalment. The
    // gross value of 100 set below makes that 50, half of the document.
    Parcela("SAI", 1, "1", 80, {{Dia, 24, 8}, {Fim, 8}, {Abril, 40}});
    Executar("update DUPLICATASAIPARCELA set VALORBRUTO = 100");
    // A payment on an instalment of 0 has no whole to be divided by and must add nothing.
    Parcela("SAI", 1, "2", 0, {{Dia, 1}});
    Criar("ContrPrevidRegCaixa");
    // The entry gives no row in this process, and the toll of 10 is halved but not split between
    // the lines.
    EXPECT_EQ(Gerar(DoDocumento), "5101 30 4 - 40 3 5 - - 1; 5102 20 - 3 - 3 5 - - 1");
    EXPECT_EQ(Gerar("vlrContabil vlrIPI", {{"pCodigoCFOP", "5102"}}), "20 4");

    // Each half is 50.005.
    Nota("SAI", 2, 100.01, {{"CODIGOESTAB", 2}});
    Item("SAI", 2, 5102, 100.01);
    Parcela("SAI", 2, "1", 100, {{Dia, 50}, {Fim, 50}});
    Executar("update DUPLICATASAIPARCELA set VALORBRUTO = 100.01 where CHAVEDUPLICATASAI = 2");
    // Two halves rounded up to 50.01 each, hence one cent more than the document.
    EXPECT_EQ(Gerar("vlrContabil", {{"pCodigoEstab", "2"}}), "100.02");

    // 160 of 1,000 are withheld; whoever keys the instalments needn't say what they were before.
    Nota("SAI", 3, 1000, {{"CODIGOESTAB", 2}});
    Item("SAI", 3, 5933, 1000, 5, 2);
    Da("SAI", "RETIDO", 3, {{"VALORINSS", 110}, {"VALORISSQN", 50}});
    for (const char *parcela : {"1", "2"})
        Parcela("SAI", 3, parcela, 420, {{Dia, 420}});
    // Null, 0 and the instalment's own value all mean that no gross value was given. Each 420 then
    // counts as 420 * 1000 / 840 = 500.
    for (const Variant &bruto : {Variant(), Variant(0), Variant(420)}) {
        Executar("update DUPLICATASAIPARCELA set VALORBRUTO = ? where CHAVEDUPLICATASAI = 3", {bruto});
        EXPECT_EQ(Gerar("vlrContabil vlrISS", {{"pCodigoEstab", "2"}, {"pCodigoCFOP", "5933"}}), "1000 50");
    }
    Executar("update DUPLICATASAIPARCELA set VALORBRUTO = 600 where CHAVEDUPLICATASAI = 3 and NUMEROPARCELA = '1'");
    EXPECT_EQ(Gerar("vlrContabil vlrISS", {{"pCodigoEstab", "2"}, {"pCodigoCFOP", "5933"}}), "1000 50") << "the other one has the rest";
    // 550 + 550 + 160 is 1,260 and not the 1,000 of the exit, so nothing is scaled and the
    // instalments count as they are.
    Executar("update DUPLICATASAIPARCELA set VALORPARCELA = 550, VALORBRUTO = null where CHAVEDUPLICATASAI = 3");
    Executar("update DUPLICATASAIPGTO set VALORPAGO = 550 where CHAVEDUPLICATASAI = 3");
    EXPECT_EQ(Gerar("vlrContabil", {{"pCodigoEstab", "2"}, {"pCodigoCFOP", "5933"}}), "1100") << "interest is paid too";
    // Takes document 3 out of the last check, which looks at all establishments.
    Executar("delete from DUPLICATASAIPGTO where CHAVEDUPLICATASAI = 3");

    Executar("update LCTOFISSAI set CANCELADA = '1' where CHAVELCTOFISSAI = 2");
    // Of the other two, one is now cancelled and the other has a value of 0, so that neither gives
    // a row despite the payments.
    Executar("update LCTOFISSAI set VALORCONTABIL = 0 where CHAVELCTOFISSAI = 1");
    EXPECT_EQ(Gerar("vlrContabil"), "");
}

// The entries of February and March come together in one row of 200, with one more row for the
// exit.
TEST_F(TaxBase, AProductHasOneRowForEachSideOverAllMonths)
{
    Incluir("PRODUTO", {{"CODIGOPRODUTO", 9}, {"REFERENPRODUTO", "9"}});
    Natureza(1102);
    for (const auto &[lado, chave, data, cfop] : {std::tuple{"ENT", 1, Fevereiro, 1102}, {"ENT", 2, Dia, 1102}, {"SAI", 1, Dia, 5102}}) {
        Nota(lado, chave, 100, {{"DATALCTOFIS", data}});
        Da(lado, "PRODUTO", chave, {{"SEQ", 1}, {"CODIGOPRODUTO", 9}, {"CODIGOCFOP", cfop}, {"VALORTOTAL", 100}, {"VALORSUBTRIBUT", 3}});
    }
    Da("ENT", "SUBTRIBUT", 2, {{"SEQ", 1}, {"CODIGOPRODUTO", 9}, {"VALORSUBTRIBUT", 4}});
    Da("ENT", "PISCOFINS", 2, {{"SEQ", 1}, {"CODIGOPRODUTO", 9}, {"VALORPIS", 1.65}});
    // The product has no line with SEQ 2 in this document, so these 50 must stay out and vlrPIS
    // remains 1.65.
    Da("ENT", "PISCOFINS", 2, {{"SEQ", 2}, {"CODIGOPRODUTO", 9}, {"VALORPIS", 50}});
    Criar("Produto");
    const QString colunas = "ORIGEM CODIGOPRODUTO vlrProduto vlrSubTributProduto vlrSubTribut vlrPIS VlrISSProduto";
    EXPECT_EQ(Gerar(colunas, {{"pDataInicial", "01/02/2024"}}), "A 9 200 6 4 1.65 -; B 9 100 3 0 0 -");
    EXPECT_EQ(Gerar("ORIGEM vlrProduto", {{"pCodigoEstab", "1"}}), "A 100; B 100");
    // Once cancelled, the entries take their row with them.
    Executar("update LCTOFISENT set CANCELADA = '1'");
    EXPECT_EQ(Gerar("ORIGEM vlrProduto"), "B 100");
}

}
