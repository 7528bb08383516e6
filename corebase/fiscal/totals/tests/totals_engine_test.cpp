/*
 * Runs TnFisDPListarLctoFisTotal against documents written to the test database and compares its
 * datasets as strings. A test sets up its documents, turns switches on by name, and reads the
 * documents, tax lines or totals of that run. The engine is kept between the runs of a test, so
 * Listar blanks earlier parameters first; what is set directly on the engine, such as an event,
 * isn't among them. Most expected amounts differ on purpose, so that a wrong sum shows which line
 * it took or missed.
 */
#include "../../taxbase/tests/fiscal_month.h"
#include "nFisDPListarLctoFisTotal_U.h"
#include "nUtilICMSDFSEF_U.h"

using nFisDPListarLctoFisTotal_U::TnFisDPListarLctoFisTotal;

namespace {

class Totals : public Mes {
protected:
    void SetUp() override
    {
        Mes::SetUp();
        Novo();
    }
    void TearDown() override
    {
        motor.reset();
        Mes::TearDown();
    }
    void Novo() { motor = ExigirDMNovo<TnFisDPListarLctoFisTotal>("TnFisDPListarLctoFisTotal"); }
    /// Both sides of March with these switches on, and nothing left from the run before.
    void Listar(const QString &ligados, Colunas parametros = {})
    {
        // Parameters stay on the engine from run to run. Without this a switch of an earlier call
        // would still be on in the next one.
        for (const QString &nome : anteriores)
            motor->Param(nome) = "";
        // Switches go in front of the caller's own parameters, so that these are applied later and
        // win: with pSaida given as "0" only entries are listed, although Saida is switched on
        // here.
        for (const QString &nome : ("Entrada Saida " + ligados).split(u' '))
            parametros.insert(parametros.begin(), {"p" + nome, "1"});
        for (const auto &[nome, valor] : parametros)
            anteriores << nome;
        Rodar(*motor, parametros);
    }
    QString Impostos(const QString &ligados, const QString &colunas, const Colunas &parametros = {})
    {
        Listar(ligados, parametros);
        return Ver(motor->cdsImposto, colunas);
    }
    QString Documentos(const QString &ligados, const QString &colunas, const Colunas &parametros = {})
    {
        // The blank is added only before a further switch, since split would turn a trailing one
        // into a switch without a name.
        Listar("ListarICMS" + (ligados.isEmpty() ? "" : " " + ligados), parametros);
        return Ver(motor->cdsDocFiscal, colunas);
    }
    QString Totais(int tipo, const QString &ligados, const QString &colunas, Colunas parametros = {})
    {
        parametros.emplace_back("pTipoTotal", tipo);
        Listar(ligados, parametros);
        return Ver(motor->cdsTotal, colunas);
    }
    /// Exit 1 to a neighbour in Blumenau, exits 2 and 3 to a farmer in Curitiba.
    static void Vendas()
    {
        CriarMunicipio(2, "Curitiba", "PR");
        Pessoa(8, 2, {}, "PR");
        // Person 7 gets municipality 1 and person 8 gets municipality 2; only 8 becomes a rural
        // producer.
        Executar(
            "update PESSOA set CODIGOMUNIC = CODIGOPESSOA - 6, PRODUTRURAL = iif(CODIGOPESSOA = 8, '1', '0') where CODIGOPESSOA in (7, 8)");
        InsertRegistro("HISTORICOFIS", "CODIGOHISTFIS, DESCRHISTFIS", {4, "Venda"});
        Nota("SAI", 1, 100,
             {{"CDMODELO", "55"},
              {"CONTRIBUINTE", "1"},
              {"ESPECIENF", "NFE"},
              {"CODIGOHISTFIS", 4},
              {"INDPAGTO", "0"},
              {"DATAHORALCTOFIS", EncodeDateTime(2024, 3, 10, 18, 0, 0)}});
        Item("SAI", 1, 5102, 100, 18);
        // This exit names RS and 9 as its own origin while its customer is from PR and 2, so a
        // test can tell which of the two was used. It is keyed one minute after exit 1, for the
        // limit on the hour.
        Nota("SAI", 2, 20,
             {{"CODIGOPESSOA", 8},
              {"CDMODELO", "2D"},
              {"SIGLAESTADOORIGEM", "RS"},
              {"CODIGOMUNICORIGEM", 9},
              {"DATAHORALCTOFIS", EncodeDateTime(2024, 3, 10, 18, 1, 0)}});
        Item("SAI", 2, 6102, 20, 12);
        Nota("SAI", 3, 3, {{"CODIGOPESSOA", 8}, {"DATALCTOFIS", Fim}, {"SIGLAESTADODESTINO", "PR"}});
        Item("SAI", 3, 6352, 3, 12);
        // Lies after the period. Its 9000 would stand out in any total that let it in.
        Nota("SAI", 4, 9000, {{"DATALCTOFIS", Abril}});
        Item("SAI", 4, 5102, 9000);
    }
    // The side is part of the table's and the key's name: "SAI" gives LCTOFISSAICFOPDET and
    // CHAVELCTOFISSAI. The detail belongs to document 1 and to its ICMS.
    static void Detalhe(const QString &lado, int cfop, double aliquota, double diferidas)
    {
        Incluir(
            "LCTOFIS" + lado + "CFOPDET",
            {{"CHAVELCTOFIS" + lado, 1}, {"CODIGOCFOP", cfop}, {"TIPOIMPOSTO", 1}, {"ALIQIMPOSTO", aliquota}, {"DIFERIDAS", diferidas}});
    }

    TnDMPtr<TnFisDPListarLctoFisTotal> motor;
    QStringList anteriores;
};

TEST_F(Totals, EachGroupingHasItsKey)
{
    Vendas();
    // Groupings by state use the customer's, so exit 2 counts for PR, and 12 shows the document's
    // own state beside it. 13 is no grouping and yields no rows.
    const std::tuple<int, const char *, const char *> casos[] = {
        {1, "SiglaEstadoOrigem", "PR 23; SC 100"},
        {2, "SiglaEstadoOrigem CodigoMunicOrigem", "PR 2 23; SC 1 100"},
        {3, "AliqImposto", "12 23; 18 100"},
        {4, "CodigoCFOP", "5102 100; 6102 20; 6352 3"},
        {5, "CodigoPessoa", "7 100; 8 23"},
        {6, "CodigoHistFis", "- 23; 4 100"},
        {7, "DataLctoFis", "10/03/2024 120; 31/03/2024 3"},
        {8, "CodigoPessoa CodigoCFOP", "7 5102 100; 8 6102 20; 8 6352 3"},
        {9, "CodigoCFOP SiglaEstadoOrigem AliqImposto", "5102 SC 18 100; 6102 PR 12 20; 6352 PR 12 3"},
        {10, "CdModelo CodigoPessoa SiglaEstadoDestino", "- 8 PR 3; 2D 8 - 20; 55 7 - 100"},
        {11, "CodigoCFOP AliqImposto SiglaEstadoDestino", "5102 18 - 100; 6102 12 - 20; 6352 12 PR 3"},
        {12, "CodigoMunicOrigem SiglaEstadoOrigemLcto SiglaEstadoDestino", "2 - PR 3; 2 RS - 20; 1 - - 100"},
        {13, "Origem", ""}};
    // ControleDados throws the detail rows away after totalling, which must not change a total.
    for (const auto &[tipo, colunas, esperado] : casos)
        for (const char *dados : {"", " ControleDados"})
            EXPECT_EQ(Totais(tipo, QString("ListarICMS") + dados, QString(colunas) + " ValorContabil"), esperado) << tipo << dados;
    EXPECT_EQ(Ver(motor->cdsEstado, "SiglaEstado"), "PR; SC");
    EXPECT_EQ(Ver(motor->cdsMunicipio, "NomeMunic"), "Curitiba; Blumenau");
    EXPECT_EQ(Ver(motor->cdsHistoricoFis, "DescrHistFis"), "Venda");
    // Two separators mean three rows: the CFOP and the document key split the two states further.
    EXPECT_EQ(Totais(1, "ListarICMS ListarNatureza ListarChaveLcto", "CodigoCFOP ChaveLctoFis").count(u';'), 2);
    EXPECT_EQ(Totais(5, "ListarICMS", "NomePessoa", {{"pCampoAdicional", 3}}), "Comercial Boreal 7; Comercial Boreal 8");
    // The additional field leaves the rows of this grouping as they are.
    EXPECT_EQ(Totais(8, "ListarICMS", "CodigoPessoa", {{"pCampoAdicional", 3}}), "7; 8; 8");
    EXPECT_EQ(Ver(motor->cdsImposto, "NumeroNF"), "501; 502; 503");
    // The 12 per cent are 2.40 on 20 and 0.36 on 3.
    EXPECT_EQ(Totais(3, "ListarICMS ControleDados", "ValorImposto"), "2.76; 18");
    EXPECT_TRUE(motor->cdsImposto.IsEmpty() && motor->cdsDocFiscal.IsEmpty());
}

TEST_F(Totals, FiltersTakeDocumentsAndTheirLinesOutTogether)
{
    Vendas();
    // Each case names the exits that remain. RS finds exit 2 by its own origin only when
    // pUsaEstadoOrigemSaida is "01"; otherwise the customer's PR decides. The rate is given with a
    // decimal comma, and the kind of document with blanks and in small letters. Hours are minutes
    // of the day: 1080 is 18:00, which keeps exit 1 and drops exit 2, keyed at 18:01.
    const std::pair<Colunas, const char *> casos[] = {
        {{}, "1; 2; 3"},
        {{{"pCodigoEstab", "2"}}, ""},
        {{{"pSiglaEstado", "PR;RS"}}, "2; 3"},
        {{{"pSiglaEstado", "RS"}, {"pUsaEstadoOrigemSaida", "01"}}, "2"},
        {{{"pSiglaEstado", "RS"}, {"pUsaEstadoOrigemSaida", "2"}}, ""},
        {{{"pCodigoMunic", "1"}}, "1"},
        {{{"pCodigoPessoa", "8"}}, "2; 3"},
        {{{"pListarAgropecuario", "1"}}, "2; 3"},
        {{{"pAliquota", "18,00"}}, "1"},
        {{{"pCodigoCFOP", "6000..6200"}}, "2"},
        {{{"pEspecie", " nfe "}}, "1"},
        {{{"pIndPagto", "0"}}, "1"},
        {{{"pCodigoUsuario", "99"}}, ""},
        {{{"pModelosNotaSaiDesconsiderar", "55;2D"}}, "3"},
        {{{"pSomenteFrete", "1"}}, "3"},
        {{{"pTipoPeriodo", 2}, {"pDataInicial", Dia}, {"pDataFinal", Dia}, {"pHoraInicial", 480}, {"pHoraFinal", 1080}}, "1"},
        {{{"pTipoPeriodo", 2}, {"pDataInicial", Dia}, {"pDataFinal", Dia}}, "1; 2"}};
    for (const auto &[parametros, esperado] : casos) {
        const QString qual = parametros.empty() ? "" : parametros.back().first;
        EXPECT_EQ(Documentos("", "ChaveLctoFis", parametros), esperado) << qPrintable(qual);
        // A filter on lines, such as the rate, must take the document out as well, and one on
        // documents their lines.
        EXPECT_EQ(Ver(motor->cdsImposto, "ChaveLctoFis"), esperado) << qPrintable(qual);
    }

    // Refusing the only line of exit 2 also removes its document.
    motor->OnFiltrarRegistro = [](auto &linha, auto &, bool &aceita) { aceita = linha["CodigoCFOP"].AsInteger() != 6102; };
    EXPECT_EQ(Totais(5, "ListarICMS", "ValorContabil"), "100; 3");
    EXPECT_EQ(Ver(motor->cdsDocFiscal, "ChaveLctoFis") + " / " + Ver(motor->cdsImposto, "ChaveLctoFis"), "1; 3 / 1; 3");
}

TEST_F(Totals, AnEntryTakesStateAndTownTogetherFromItselfOrFromItsSupplier)
{
    Vendas();
    // A municipality without a state. The pair is taken together or not at all, so this 5 never
    // shows up.
    Nota("ENT", 1, 10, {{"CODIGOPESSOA", 8}, {"CODIGOMUNICORIGEM", 5}});
    Nota("ENT", 2, 10, {{"CODIGOPESSOA", 8}, {"SIGLAESTADOORIGEM", "RS"}});
    Nota("ENT", 3, 10, {{"CODIGOPESSOA", 8}, {"SIGLAESTADOORIGEM", "PR"}}); // the supplier's own
    for (const int chave : {1, 2, 3})
        Item("ENT", chave, 2102, 10);
    const QString colunas = "SiglaEstadoOrigem CodigoMunicOrigem";
    // Without data of persons only what the entries themselves name is filled in, and exits stay
    // blank.
    EXPECT_EQ(Documentos("", colunas), "- -; RS -; PR -; - -; - -; - -");
    // Entry 1 takes both from its supplier. Entry 2 keeps RS without a town, because the
    // supplier's town lies in PR. Entry 3 names the supplier's own state and so may take the town
    // too. Exit 2 keeps the RS and 9 that it names.
    EXPECT_EQ(Documentos("ListarDadosPessoa UsaEstadoOrigemSaida", colunas), "PR 2; RS -; PR 2; SC 1; RS 9; PR 2");
    EXPECT_EQ(Ver(motor->cdsPessoa, "TipoInscr"), "2; 2");
}

TEST_F(Totals, RowsByOriginRepeatPartsOfTheirTotal)
{
    Vendas();
    Item("SAI", 2, 6102, 7, 18);
    const auto porOrigem = [&](int origem) { return Totais(3, "ListarICMS", "TipoRegistro ValorContabil", {{"pDetalharOrigem", origem}}); };
    // Rows of type 0 are the whole and the others split it: 107 is 100 within the state and 7
    // outside. Adding up all rows would count each amount twice.
    for (const int origem : {2, 3})
        EXPECT_EQ(porOrigem(origem), "0 23; 2 23; 0 107; 1 100; 2 7") << origem;
    // Once PR no longer counts as a Brazilian state, its share moves from type 2 to type 3.
    Executar("update ESTADO set ESTADOBRASIL = '0' where SIGLAESTADO = 'PR'");
    EXPECT_EQ(porOrigem(1), "0 23; 3 23; 0 107; 1 100; 3 7");
}

TEST_F(Totals, ThePurposeOfACFOPDecidesWhichRunCountsIt)
{
    Nota("ENT", 1, 60);
    for (const int finalidade : {0, 1, 3, 4, 9}) {
        // 9 stays without a CFOP record, to show that a line whose CFOP doesn't exist is counted
        // in both kinds of run.
        if (finalidade != 9)
            Natureza(1100 + finalidade, {{"FINALIDADE", finalidade}});
        Item("ENT", 1, 1100 + finalidade, 10);
    }
    // The normal run leaves out purpose 1 only. The other one takes 1 and leaves out 0 and 4, and
    // purpose 3 counts in both.
    EXPECT_EQ(Totais(4, "ListarICMS", "CodigoCFOP"), "1100; 1103; 1104; 1109");
    EXPECT_EQ(Totais(4, "ListarICMS NaoUsaFinalidadeNormal", "CodigoCFOP"), "1101; 1103; 1109");
}

TEST_F(Totals, ALineOfBothTaxesIsOtherForTheICMSAndARuleGivesTheExcludedValue)
{
    Natureza(5933, {{"REGRABASEEXVALORADICIONAL", "vlrContabil / 4"}});
    Nota("SAI", 1, 100, {{"CDMODELO", "2D"}});
    Item("SAI", 1, 5933, 60, 5, 3, {{"VALOREXVALORADICIONAL", 1}});
    Item("SAI", 1, 5102, 40, 10);
    const QString colunas = "TipoImposto ValorContabil BaseImposto ValorImposto OutrasImposto ValorExValorAdicional";
    // The 60 of both taxes appear once for each: for the ICMS wholly as other amounts, without
    // base or tax, and for the ISS as a base with 3 of tax. The excluded 1 stands on the ICMS row
    // alone, so that it isn't counted twice.
    EXPECT_EQ(Totais(4, "ListarICMS ListarISS", colunas), "1 40 40 4 0 0; 1 60 0 0 60 1; 2 60 60 3 0 0");
    EXPECT_EQ(Totais(4, "ListarISS", colunas), "2 60 60 3 0 1") << "alone it has the exclusion";
    // Under SimplesNacional the tax becomes 0 while the base stays.
    EXPECT_EQ(Totais(4, "ListarICMS SimplesNacional", colunas), "1 40 40 0 0 0; 1 60 0 0 60 1");
    // The formula replaces the stored 1 by 60 / 4 = 15. The line of 5102, which has no formula,
    // isn't listed.
    EXPECT_EQ(Impostos("ListarICMS CalcularVlrAdicional", colunas), "1 60 - - 60 15");
    Item("SAI", 1, 5933, 20, 3, 3);
    EXPECT_EQ(Impostos("ListarICMS CalcularVlrAdicional", colunas), "1 60 - - 60 15; 1 20 - - 20 5") << "each rate by itself";
}

TEST_F(Totals, StreetVendorsOfRioGrandeDoSulOweNothingAndTheirDetailsCountOnce)
{
    Nota("SAI", 1, 300);
    for (const int aliquota : {12, 18}) {
        // Two lines of one CFOP that differ only by rate, each with its own detail. Joined without
        // the rate, the details would count twice and give 60 instead of 30.
        Item("SAI", 1, 5104, 100, aliquota);
        Detalhe("SAI", 5104, aliquota, aliquota);
    }
    Item("SAI", 1, 5102, 100);
    const auto totais = [&] {
        return Totais(4, "ListarICMS TratamentoAmbulanteRS TotalizaDetalheCFOP", "ValorContabil ValorImposto DIFERIDAS");
    };
    // The switch alone changes nothing while the establishment is outside Rio Grande do Sul.
    EXPECT_EQ(totais(), "100 10 -; 200 30 30");
    CriarMunicipio(3, "Pelotas", "RS");
    Executar("update ESTAB set SIGLAESTADO = 'RS', CODIGOMUNIC = 3");
    // Now the tax of 30 on 5104 becomes 0, but its book value and details stay, and 5102 keeps its
    // 10.
    EXPECT_EQ(totais(), "100 10 -; 200 0 30");
}

TEST_F(Totals, UnderTheCashRegimeAnInstalmentCountsWithItsFirstPayment)
{
    Natureza(5102, {{"REGRABASEEXVALORADICIONAL", "1"}});
    // Sale 4 is worth nothing and still has a paid instalment: its share can't be had by dividing
    // by its value, and it must give no row.
    for (const auto &[chave, valor, data, pagto] :
         {std::tuple{1, 50, Dia, "0"}, {2, 1000, Fevereiro, "1"}, {3, 70, Dia, "1"}, {4, 0, Fevereiro, "1"}}) {
        Nota("SAI", chave, valor, {{"DATALCTOFIS", data}, {"INDPAGTO", pagto}});
        Item("SAI", chave, 5102, valor, 10);
    }
    Item("SAI", 2, 5933, 500, 2, 2);
    Detalhe("SAI", 5102, 10, 6);
    Parcela("SAI", 1, "1", 50, {{Dia, 50}});
    // An instalment paid in three parts, of which two fall in March and one in April.
    Parcela("SAI", 2, "1", 400, {{Dia, 200}, {Fim, 100}, {Abril, 100}});
    Parcela("SAI", 2, "2", 600, {});
    Parcela("SAI", 4, "1", 5, {{Dia, 5}});

    const QString caixa = "ListarICMS ListarISS DeveCalcularRegimeCaixa";
    // Sale 1 counts by its date, and its paid instalment doesn't add to it. Of sale 2 the whole
    // instalment of 400 counts, not the 300 paid in March: 400 / 1000 of the line of 1000 is 400,
    // and of the 500 for the ISS it is 200. Sale 3 is neither chosen by pIndPagto nor paid.
    EXPECT_EQ(Impostos(caixa, "ChaveLctoFis ValorContabil AliqImposto ValorImposto", {{"pIndPagto", "0"}}),
              "1 50 10 5; 2 400 10 40; 2 200 2 4");
    // Without pIndPagto sale 3 counts by its date as well: 50 + 70 + 400 = 520.
    EXPECT_EQ(Totais(4, caixa + " TotalizaDetalheCFOP CalcularVlrAdicional ControleDados", "ValorContabil DIFERIDAS ValorExValorAdicional"),
              "520 6 2; 200 - 0");
    // The instalment was first paid in March, so its later payment brings nothing to April.
    EXPECT_EQ(Totais(4, caixa, "ValorContabil", {{"pIndPagto", "0"}, {"pDataInicial", "02/04/2024"}, {"pDataFinal", "30/04/2024"}}), "");

    Nota("SAI", 5, 1000, {{"DATALCTOFIS", Fevereiro}, {"INDPAGTO", "1"}}); // 160 are withheld
    Item("SAI", 5, 5933, 1000, 5, 2);
    Da("SAI", "RETIDO", 5, {{"VALORINSS", 160}});
    // 840 is what remains of 1000 after the 160 withheld. Paying it settles the sale, which
    // therefore counts in full, with 50 of tax, and not at 84 per cent.
    Parcela("SAI", 5, "1", 840, {{Dia, 840}});
    EXPECT_EQ(Impostos(caixa, "ChaveLctoFis ValorContabil ValorImposto", {{"pIndPagto", "0"}, {"pCodigoCFOP", "5933"}}),
              "2 200 4; 5 1000 50");
}

TEST_F(Totals, UnderTheCashRegimeACouponCountsOnceAndPaymentsHaveNoHour)
{
    Nota("SAI", 1, 30, {{"CDMODELO", "2D"}});
    Item("SAI", 1, 5102, 30);
    Parcela("SAI", 1, "1", 30, {{Dia, 30}});
    // The coupon lies in the period by its date and by its payment, and must still give 30 and not
    // 60.
    EXPECT_EQ(Impostos("ListarICMS DeveCalcularRegimeCaixa SimplesNacional", "ValorContabil ValorImposto"), "30 0");
    Nota("SAI", 2, 30, {{"DATALCTOFIS", Fevereiro}});
    Item("SAI", 2, 5102, 30);
    // A payment has a date but no time. Compared with the limits of 60 to 1439 minutes it would be
    // lost on the first day, so the hours must not apply to it.
    Parcela("SAI", 2, "1", 30, {{Inicio, 30}});
    Listar("ListarICMS DeveCalcularRegimeCaixa", {{"pTipoPeriodo", 2}, {"pHoraInicial", 60}, {"pHoraFinal", 1439}});
    EXPECT_EQ(Ver(motor->cdsDocFiscal, "ChaveLctoFis"), "1; 2");
}

TEST_F(Totals, UnderTheCashRegimeASaleCountsByItsDateOrByItsPaymentsNeverByBoth)
{
    // The three sales cover the combinations that matter: cash before the period, cash within it,
    // and credit within it. Each has an instalment paid in March, so counting by both ways would
    // show.
    for (const auto &[chave, data, pagto] : {std::tuple{1, Fevereiro, "0"}, {2, Dia, "0"}, {3, Dia, "1"}}) {
        Nota("SAI", chave, 100, {{"DATALCTOFIS", data}, {"INDPAGTO", pagto}});
        Item("SAI", chave, 5102, 100);
        Da("SAI", "COMPL", chave, {{"SEQ", 1}, {"CODIGOOPERACAOFIS", 77}, {"VALORCOMPL", 9}});
        Parcela("SAI", chave, "1", 40, {{Dia, 40}});
    }
    // Sale 2 counts by its date with its full 10 of tax, and sale 3 by its instalment of 40. Sale
    // 1 is a cash sale of February and has no part in March. Complements follow the date only, so
    // just sale 2 brings its 9.
    EXPECT_EQ(
        Impostos("ListarICMS ListarComplementar DeveCalcularRegimeCaixa", "ChaveLctoFis TipoImposto ValorImposto", {{"pIndPagto", "0"}}),
        "2 1 10; 3 1 4; 2 12 9");
    // Without pIndPagto the date decides for 2 and 3, and only the older sale 1 counts by its
    // payment.
    EXPECT_EQ(Impostos("ListarICMS DeveCalcularRegimeCaixa", "ChaveLctoFis ValorContabil"), "2 100; 3 100; 1 40");
}

TEST_F(Totals, DuplicatesOfTwoSuppliersMayShareTheirKey)
{
    Pessoa(8);
    for (const int pessoa : {7, 8}) {
        Nota("ENT", pessoa, 100, {{"CODIGOPESSOA", pessoa}});
        Item("ENT", pessoa, 1102, 100);
    }
    // Both instalments get the same last argument, their shared key, but only that of supplier 7
    // is paid.
    Parcela("ENT", 7, "1", 40, {{Dia, 40}}, 1);
    Parcela("ENT", 8, "1", 30, {}, 1);
    EXPECT_EQ(Totais(5, "ListarICMS DeveCalcularRegimeCaixa", "CodigoPessoa ValorContabil"), "7 100; 8 100");
    // Moved out of the period, the entries can only be found through their payments.
    Executar("update LCTOFISENT set DATALCTOFIS = ?", {Fevereiro});
    // The statement is built for the establishment in hand, which a run would set; here it is
    // called directly.
    motor->CodigoEstab = 1;
    const auto pagas = ExecutarSQL(motor->GetSQLCarregarICMSRegimeCaixa("A"));
    // A join by the key alone would also bring the unpaid 30 of supplier 8.
    EXPECT_EQ(Ver(*pagas, "CHAVELCTOFISENT VALORCONTABILIMPOSTO"), "7 40");
}

TEST_F(Totals, TheIPIOfADocumentGoesToItsLastCFOPUnlessItIsSplit)
{
    Incluir("PRODUTO", {{"CODIGOPRODUTO", 9}, {"REFERENPRODUTO", "9"}});
    for (const auto &[lado, cfop] : {std::pair{"ENT", 1101}, {"SAI", 5101}}) {
        Nota(lado, 1, 1050, {{"BASECALCULOIPI", 1000}, {"VALORIPI", 100}, {"OUTRASIPI", 7}});
        for (const auto &[mais, valor] : {std::pair{0, 600}, {1, 400}, {2, 50}}) {
            Natureza(cfop + mais, {{"APURAIPI", mais < 2 ? "1" : "0"}});
            Item(lado, 1, cfop + mais, valor);
        }
        Detalhe(lado, cfop, 10, 5);
        for (const auto &[seq, aliquota] : {std::pair{1, 10}, {2, 10}, {3, 18}})
            Da(lado, "PRODUTO", 1, {{"SEQ", seq}, {"CODIGOPRODUTO", 9}, {"CODIGOCFOP", cfop}, {"ALIQICMS", aliquota}, {"VALORIPI", 30}});
    }
    const QString colunas = "CodigoCFOP ValorContabil ValorImposto OutrasImposto";
    // The first two CFOPs assess the IPI, so their 600 + 400 go to the last of them, with the tax
    // of 100 and the other 7 of the document. The third, with 50, doesn't assess it and is left
    // out.
    EXPECT_EQ(Impostos("ListarIPI", colunas), "1102 1000 100 7; 5102 1000 100 7");
    // Here all lines count, 1050 in all, and go to the last CFOP. For the entry that is 1103,
    // which the filter refuses, though it accepts 1101.
    EXPECT_EQ(Impostos("ListarIPI EhTotalIPISP", colunas, {{"pCodigoCFOP", "1101;5103"}}), "5103 1050 100 7");
    EXPECT_EQ(Impostos("ListarIPI DetalharIPI", colunas, {{"pSaida", "0"}}), "1101 600 100 600; 1102 400 100 400");
    // The tax now comes from the products. The two at 10 per cent match the line's rate and give
    // 60; the one at 18 has no line. The detail of 5 is of the ICMS and doesn't appear.
    EXPECT_EQ(Totais(4, "ListarIPI ApurarIPIDetProd TotalizaDetalheCFOP", colunas + " DIFERIDAS"), "1101 600 60 0 -; 5101 600 60 0 -");
    Item("ENT", 1, 1101, 600, 18); // at another rate, and worth the same
    // The new line brings in the product at 18 per cent. It equals the first in CFOP and value, so
    // dropping duplicates without regard to the rate would give 600 and not 1200.
    EXPECT_EQ(Totais(4, "ListarIPI ApurarIPIDetProd", colunas, {{"pSaida", "0"}}), "1101 1200 90 0");
    Executar("delete from LCTOFISENTCFOP where ALIQIMPOSTO = 18");
    for (const char *tabela : {"LCTOFISENT", "LCTOFISSAI"})
        Executar(QString("update %1 set CODIGOTIPODCTOSINTEGRA = 60").arg(tabela));
    // With this document type the exit is split by CFOP without being asked, while the entry still
    // goes to its last one.
    EXPECT_EQ(Impostos("ListarIPI TotalizaDetalheCFOP", colunas), "1102 1000 100 7; 5101 600 100 600; 5102 400 100 400");
}

TEST_F(Totals, FunruralIsOfTheWholeEntryAndOfEachLineOfAnExit)
{
    for (const int cfop : {1101, 1102, 5101})
        Natureza(cfop, {{"APURAFUNRURAL", "1"}});
    Nota("ENT", 1, 1005, {{"BASECALCULOFUNRURAL", 1000}, {"VALORFUNRURAL", 23}});
    for (const auto &[cfop, valor] : {std::pair{1101, 700}, {1102, 300}, {1103, 5}})
        Item("ENT", 1, cfop, valor);
    Nota("ENT", 2, 9);
    Item("ENT", 2, 1101, 9);
    Nota("SAI", 1, 300);
    for (const int aliquota : {7, 12, 18})
        Item("SAI", 1, 5101, 100, aliquota);
    for (const int aliquota : {12, 18})
        Incluir("LCTOFISSAIFUNRURAL",
                {{"CHAVELCTOFISSAI", 1}, {"CODIGOCFOP", 5101}, {"ALIQIMPOSTOCFOP", aliquota}, {"VALORFUNRURAL", aliquota}});
    // The 23 of the entry are shared by value over the lines whose CFOP assesses it: 700 / 1000
    // gives 16.1 and 300 / 1000 gives 6.9. Entry 2 has no amount and no row. The exit counts just
    // the lines at 12 and 18 per cent, which have their own amounts, so 200 and not 300.
    EXPECT_EQ(Impostos("ListarFunRural", "CodigoCFOP ValorContabil ValorImposto"), "1101 700 16.1; 1102 300 6.9; 5101 200 30");
}

TEST_F(Totals, AComplementWithoutACFOPGoesToTheOneThatHasItsOperation)
{
    InsertRegistro("OPERACAOFIS", "CODIGOOPERACAOFIS, DESCROPERACAOFIS", {90, "Diferencial"});
    Natureza(2556);
    Incluir("CFOPCOMPL", {{"CODIGOESTAB", 1}, {"CODIGOCFOP", 2556}, {"CODIGOOPERACAOFIS", 90}});
    Nota("ENT", 1, 107);
    Item("ENT", 1, 2102, 60);
    Item("ENT", 1, 2556, 40);
    Item("ENT", 1, 2933, 7, 5, 2);
    for (const auto &[operacao, cfop, aliquota] : {std::tuple{90, 0, 0}, {91, 0, 0}, {92, 2556, 10}, {93, 2556, 18}})
        Da("ENT", "COMPL", 1, {{"CODIGOOPERACAOFIS", operacao}, {"CODIGOCFOP", cfop}, {"ALIQIMPOSTO", aliquota}, {"VALORCOMPL", 5}});
    // Operation 90 names no CFOP and goes to 2556, which is linked to it; 91 has no such link and
    // goes to 2102. Both take the 60 + 40 of the ICMS lines, without the 7 of the ISS. 92 names
    // its line and takes 40. 93 names a rate that no line has and is dropped.
    EXPECT_EQ(Totais(4, "ListarComplementar", "CodigoCFOP CodigoOperacaoFis ValorContabil ValorImposto"),
              "2102 91 100 5; 2556 90 100 5; 2556 92 40 5");
    EXPECT_EQ(Ver(motor->cdsOperacaoFis, "DescrOperacaoFis"), "Diferencial");
    // The filter looks at the CFOP that the complement was given, not at the one stored with it.
    EXPECT_EQ(Totais(4, "ListarComplementar", "CodigoCFOP CodigoOperacaoFis", {{"pCodigoCFOP", "2102"}}), "2102 91");
}

TEST_F(Totals, SubstitutionRowsShareTheirLineAndTheFirstTakesThePovertyFund)
{
    Nota("SAI", 1, 100);
    Item("SAI", 1, 5405, 100, 18);
    for (const auto &[seq, aliquota, estado] : {std::tuple{5, 18, Variant()}, {2, 18, "RS"}, {7, 18, "PR"}, {1, 12, "RS"}})
        Da("SAI", "SUBTRIBUT", 1,
           {{"SEQ", seq},
            {"CODIGOCFOP", 5405},
            {"ALIQIMPOSTOCFOP", aliquota},
            {"VALORSUBTRIBUT", seq},
            {"SIGLAESTADO", estado},
            {"CODIGOOPERACAOFIS", seq == 7 ? 71 : 70}});
    Da("SAI", "SPEDC191", 1, {{"CODIGOCFOP", 5405}, {"ALIQIMPOSTO", 18}, {"VALORFCPST", 0.5}});
    const QString colunas = "ValorContabil ValorImposto ValorSTDeduzido SiglaEstadoSubst";
    // Three rows share the line of 100, and the first by SEQ takes the odd cent. It also bears the
    // fund: 2 - 0.5 = 1.5. The row without a state gets SC, and the one at 12 per cent has no line
    // to go with.
    EXPECT_EQ(Impostos("ListarSubTribut", colunas), "33.34 2 1.5 RS; 33.33 5 5 SC; 33.33 7 7 PR");
    // When the filter leaves a single row, this one takes the whole 100.
    EXPECT_EQ(Impostos("ListarSubTribut", colunas, {{"pOperacaoFisST", "71"}}), "100 7 7 PR");
    // The substitution of 14 stands once without its operation and once split into 7 and 7, so
    // only one of the two forms may be summed.
    EXPECT_EQ(Totais(4, "ListarICMS ListarSubTribut", "TipoImposto CodigoOperacaoFis ValorImposto"), "1 - 18; 13 - 14; 13 70 7; 13 71 7");
    Executar("update LCTOFISSAI set DATAHORALCTOFIS = '2024-04-02 10:00'");
    EXPECT_EQ(Impostos("ListarSubTribut", "ValorSTDeduzido", {{"pTipoPeriodo", 2}, {"pDataInicial", Abril - 9}, {"pDataFinal", Abril}}),
              "1.5; 5; 7");
    // Set on the engine itself, since no parameter reaches it. The value of the row for RS stays
    // at its share of 33.34, so the line is divided before the other states are dropped.
    motor->setSubstTribRS(1);
    EXPECT_EQ(Impostos("ListarSubTribut", colunas), "33.34 2 1.5 RS");
}

TEST_F(Totals, TheFederalDistrictsStatementsLeaveTheExcludedSubstitutionOut)
{
    using namespace nUtilICMSDFSEF_U;
    const auto repositorio = TnTotalImpostosRepository::New();
    const std::tuple<const char *, int, std::shared_ptr<InCalculoDemonstLei5005>> lados[] = {
        {"SAI", 5403, TnCalculoDemonstSaidasLei5005::New()}, {"ENT", 1403, TnCalculoDemonstEntradasLei5005::New()}};
    for (const auto &[lado, cfop, calculo] : lados) {
        const auto demonstrativo = [&](TDateTime de, TDateTime ate) {
            QStringList linhas;
            for (const TnTotalCfopLei5005 &linha : calculo->Exec({1, 1, de, ate}, *repositorio))
                linhas << QString("%1 %2 %3").arg(linha.ValorContabil).arg(linha.ValorImposto).arg(linha.SubstituicaoTributaria);
            return linhas.join("; ");
        };
        Nota(lado, 1, 300);
        for (const auto &[natureza, valor] : {std::pair{cfop, 100}, {cfop + 2, 200}}) {
            if (!PegarTemRegistro("CFOP", "CODIGOCFOP = ?", {natureza}))
                Natureza(natureza);
            Incluir("CFOPIMPOSTODF", {{"CODIGOESTAB", 1}, {"CODIGOCFOP", natureza}, {"TIPOREGIMELEI", 2}, {"BCO", 1}});
            Item(lado, 1, natureza, valor, 18);
        }
        // Operation 11407 is the one left out: the first CFOP keeps 7 of its 12, and the second is
        // left with 0.
        for (const auto &[valor, natureza, operacao] : {std::tuple{5, cfop, 11407}, {7, cfop, 11408}, {9, cfop + 2, 11407}})
            Da(lado, "SUBTRIBUT", 1,
               {{"SEQ", valor},
                {"CODIGOCFOP", natureza},
                {"ALIQIMPOSTOCFOP", 18},
                {"VALORSUBTRIBUT", valor},
                {"CODIGOOPERACAOFIS", operacao}});
        EXPECT_EQ(demonstrativo(Inicio, Fim), "100 18 7; 200 36 0") << lado;
        // A period without documents still yields a row of zeros for each of the two CFOPs set up
        // here.
        EXPECT_EQ(demonstrativo(Abril, Abril), "0 0 0; 0 0 0") << lado;
    }
}

TEST_F(Totals, PISAndCOFINSAreTotalledOnceByCFOPOrDate)
{
    Nota("SAI", 1, 100);
    for (const int seq : {1, 2})
        Da("SAI", "PISCOFINS", 1,
           {{"SEQ", seq}, {"CODIGOCFOP", 5102}, {"RECEITAPISCOFINS", 50}, {"ALIQPIS", seq}, {"VALORPIS", seq}, {"VALORCOFINS", 4}});
    const QString ligados = "ListarPISCOFINS ListarSubTribut";
    // The two rows add up to 100 of revenue, 3 of PIS and 8 of COFINS. Listing tax substitution as
    // well must not have them totalled a second time.
    EXPECT_EQ(Totais(4, ligados, "TipoImposto CodigoCFOP ValorContabil ValorImposto"), "15 5102 100 3; 16 5102 100 8");
    Da("SAI", "PISCOFINS", 1, {{"SEQ", 3}, {"CODIGOCFOP", 5405}, {"VALORPIS", 1}, {"VALORCOFINS", 1}});
    EXPECT_EQ(Totais(7, ligados, "DataLctoFis ValorImposto"), "10/03/2024 4; 10/03/2024 9");
    Executar("delete from LCTOFISSAIPISCOFINS where SEQ = 3");
    // Grouped by rate, PIS and COFINS give no rows.
    EXPECT_EQ(Totais(3, ligados, "ValorImposto"), "");
    EXPECT_EQ(Totais(4, ligados, "ValorImposto", {{"pCodigoPessoa", "8"}}), "");
    Listar(ligados);
    // The document has no other tax line; its PIS and COFINS rows alone mark it, and so it is
    // kept.
    EXPECT_EQ(Ver(motor->cdsPISCOFINS, "Seq AliqPIS") + " / " + Ver(motor->cdsDocFiscal, "Flag"), "1 1; 2 2 / 1");
    Listar(ligados, {{"pCodigoPessoa", "8"}});
    EXPECT_TRUE(motor->cdsPISCOFINS.IsEmpty());
}

TEST_F(Totals, AnAssessmentTakesTheDocumentsOfTheRunBeforeWhileTheKeyIsTheSame)
{
    Vendas();
    EXPECT_EQ(Documentos("", "NumeroNF", {{"pAliquota", "18"}}), "501");
    Executar("update LCTOFISSAI set NUMERONF = 9");
    // Passed as a parameter the name has no effect, and the documents are read again with their
    // new number.
    EXPECT_EQ(Documentos("ApuracaoImp", "NumeroNF"), "9; 9; 9");
    // It has to be set in this event, because each run turns the flag off just before calling it.
    motor->AntesExecutar = [&] { motor->ApuracaoImp = true; };
    // The kept documents still have their first numbers, and all three are there, although the
    // first run listed only one after its filter by rate.
    EXPECT_EQ(Documentos("", "NumeroNF"), "501; 502; 503");
    // Another establishment parameter makes another key, so the documents are read again in spite
    // of the flag.
    EXPECT_EQ(Documentos("", "NumeroNF", {{"pCodigoEstab", "1"}}), "9; 9; 9");

    motor->Param("pIndPagto") = "0";
    motor->LimparParamsINI();
    // Clearing turns pListarICMS, which was on, to 0, while pIndPagto still reads 0.
    EXPECT_EQ(motor->Param("pIndPagto").AsString() + motor->Param("pListarICMS").AsString(), "00");
}

}
