/*
 * Checks the SINTEGRA lines, the search for entries with references and the inventory of the
 * DRCST. The first two tests need only values and datasets in memory. The other two insert table
 * rows through the fixture, set the properties of the shared controllers and compare what these
 * return.
 */
#include "nOpcoesDeTeste.h"
#include "nUtilDRCSTBlocoH_U.h"
#include "nUtilLctoReferenciado_U.h"
#include "nUtilSintegra.h"

using namespace nUtilSintegra;
using Declaracoes = OpcoesDeTeste;

TEST(Sintegra, FieldsAreCutOrFilledToTheirWidth)
{
    EXPECT_EQ(FmtTexto("  ab ", 4) + FmtTexto("abcdef", 4), "ab  abcd");
    EXPECT_EQ(FmtNumero(" 7 ", 3) + FmtNumero("123456", 4), "0071234");
    // 2.5 without decimals shows that a half is rounded up, and 1234.5 that missing decimals are
    // filled before the separator goes.
    for (const auto &[valor, largura, decimais, campo] : {std::tuple{1234.5, 13, 2, "0000000123450"},
                                                          {0, 5, 2, "00000"},
                                                          {2.5, 4, 0, "0003"},
                                                          {12.346, 6, 2, "001235"},
                                                          {-1.5, 6, 2, "00-150"}})
        EXPECT_EQ(FmtDecimal(valor, largura, decimais), campo);
}

TEST(Sintegra, DetailsFollowTheirMaster)
{
    TnClientDataSet mestre, analitico, itens;
    const TDateTime dia = EncodeDate(2024, 3, 5);
    for (TnClientDataSet *cds : {&mestre, &analitico, &itens}) {
        cds->FieldDefs = {
            {"TIPO", ftInteger, 3}, {"OCULTO", ftString, 5}, {"DATA", ftDate, 8}, {"SERIE", ftString, 2}, {"VALOR", ftFMTBcd, 6, 2}};
        // The tag keeps OCULTO out of the lines, while DATA and SERIE remain the third and fourth
        // fields, which link the details.
        cds->CreateDataSet();
        (*cds)["OCULTO"].Definicao.Tag = 1;
    }
    mestre.AppendRecord({60, "x", dia, "B", 12.5});
    // VALOR is missing here, so the expected line ends in six blanks.
    mestre.AppendRecord({60, "x", dia, "A"});
    analitico.AppendRecord({61, "x", dia, "A", 1});
    analitico.AppendRecord({61, "x", dia, "B", 2});
    // The next day matches neither master, so this row appears in no line.
    analitico.AppendRecord({61, "x", dia + 1, "B", 3});
    itens.AppendRecord({62, "x", dia, "B", 4});
    analitico.SetIndexFieldNames("DATA;SERIE");
    itens.SetIndexFieldNames("DATA;SERIE");

    QStringList linhas{"10"};
    CDStoArquivo(mestre, linhas, {&analitico, nullptr, &itens});
    EXPECT_EQ(linhas.join('|'), "10|06020240305B 001250|06120240305B 000200|06220240305B 000400|06020240305A       |06120240305A 000100");
    // The count is 3 again only if the range of the last master was lifted.
    EXPECT_EQ(analitico.RecordCount(), 3);
}

TEST_F(Declaracoes, OnlyEntriesOfThePeriodWithReferencesHaveThem)
{
    // Entries and exits use the same key numbers, so the type has to tell them apart. Exit 1 lies
    // on the last day of the period, exit 2 one day after it.
    for (const auto &[lado, chave, data] :
         {std::tuple{"SAI", 1, "31/03/2024"}, {"SAI", 2, "01/04/2024"}, {"ENT", 1, "05/03/2024"}, {"ENT", 2, "05/03/2024"}})
        Incluir(QString("LCTOFIS") + lado, {{QString("CHAVELCTOFIS") + lado, chave}, {"DATALCTOFIS", Dia(data)}});
    // Both exits have a reference, so only its date can rule out exit 2.
    for (const int chave : {1, 2})
        Incluir("LCTOFISSAISPEDC113", {{"CHAVELCTOFISSAI", chave}, {"SEQSAISPEDC113", 1}});
    Incluir("LCTOFISENTSPEDC112", {{"CHAVELCTOFISENT", 2}});
    auto &referencias = nUtilLctoReferenciado_U::ControleLctoRefer();
    referencias.DataInicial = Dia("01/03/2024");
    referencias.DataFinal = Dia("31/03/2024");
    // The last case returns to establishment 1 after a question about establishment 2, so the rows
    // must follow a key that changes back.
    for (const auto &[estab, tipo, chave, possui] :
         {std::tuple{1, 1, 1, true}, {1, 0, 1, false}, {1, 1, 2, false}, {2, 0, 2, false}, {1, 0, 2, true}}) {
        referencias.TipoMovimento = tipo;
        referencias.ChaveLcto = chave;
        EXPECT_EQ(Do(referencias, estab).PossuiLctoRef(), possui) << estab << tipo << chave;
    }
}

TEST_F(Declaracoes, TheInventoryOfTheDRCST)
{
    for (const int estab : {1, 2})
        Optar("ICMSSC", "01/01/2020", 1, {{"CODIGOESTAB", estab}, {"APURARDRCST", 1}});
    // From 2024 the newest option has form 2, the consolidated one; a 2023 period still finds form
    // 1.
    for (const int estab : {1, 2})
        Optar("ICMSSC", "01/01/2024", 1, {{"CODIGOESTAB", estab}, {"APURARDRCST", 2}});
    for (const int produto : {5, 2400, 9000, 9001, 9002})
        CriarProduto(produto, "2204");
    // Product 9001 is left out for its reason and 9002 for its ownership. 9000 lies in February,
    // before the days of H005, yet H010 returns it because that query doesn't limit the inventory
    // date.
    for (const auto &[estab, produto, data, motivo, propriedade] : {std::tuple{1, 5, "01/03/2023", 1, 0},
                                                                    {1, 2400, "01/03/2023", 1, 0},
                                                                    {1, 9000, "28/02/2023", 1, 0},
                                                                    {1, 9001, "02/03/2023", 2, 0},
                                                                    {1, 9002, "01/03/2023", 1, 1},
                                                                    {2, 5, "03/03/2023", 1, 0}}) {
        TnValores linha{{"CODIGOESTAB", estab}, {"CODIGOPRODUTO", produto}, {"DATAINVENT", Dia(data)}, {"MOTIVOINVENTARIO", motivo}};
        Incluir("LCTOINV", linha);
        linha.insert(linha.end(), {{"SEQ", 1}, {"INDICADORPROPRIEDADE", propriedade}});
        Incluir("LCTOINVPROPRIEDADE", linha);
    }
    auto &blocoH = Do(nUtilDRCSTBlocoH_U::ControleDRCSTBlocoH());
    const auto produtos = [&] { return GetFieldRecordValues(*blocoH.CarregarRegistrosH010(), "CODIGOPRODUTO"); };
    blocoH.DataInicial = Dia("15/03/2023");
    blocoH.DataFinal = Dia("30/04/2023");
    EXPECT_EQ(GetFieldRecordValues(*blocoH.CarregarRegistrosH005(), "DATAINVENT"), VariantList{Dia("01/03/2023")});
    EXPECT_EQ(produtos(), (VariantList{5, 2400, 9000}));
    // The codes run downwards so that 2400 falls in the first thousand and 5 in the last piece,
    // which gives the order 2400, 5. Product 9000 isn't among them.
    for (int codigo = 2500; codigo > 0; --codigo)
        blocoH.ListaProdutos0200 << QString::number(codigo);
    // The second round shows that asking again doesn't add rows to the earlier result.
    for (int vez = 0; vez < 2; ++vez)
        EXPECT_EQ(produtos(), (VariantList{2400, 5}));
    // Under the 2024 option the goods of establishment 2 are included, so product 5 appears twice.
    blocoH.DataInicial = blocoH.DataFinal = Dia("31/01/2024");
    EXPECT_EQ(produtos(), (VariantList{2400, 5, 5}));
    // The conversion to a number fails while the list is built, before the query of the goods
    // runs.
    blocoH.ListaProdutos0200 = QStringList{"1) or (1 = 1"};
    EXPECT_THROW(produtos(), EConvertError);
}
