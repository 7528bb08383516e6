/*
 * Runs the texts of the audit statements against the test database, once for entries and once for
 * exits. The fixture writes one document whose three items differ only in product and CFOP. A test
 * then adds audit records, price rules or grid rows and compares a column of the result, sorted
 * and joined with blanks, with the expected text. The statements' inclusion lists are static, so a
 * test that sets them has to blank them again.
 */
#include "nOpcoesDeTeste.h"
#include "nUtil.h"
#include "nUtilQuarvelSQL_U.h"

using SQL = nUtilQuarvelSQL_U::TnUtilQuarvelSQL;

namespace {

/// One document of March 2024 with three items, the last on CFOP 1407; as an entry and as an exit.
class Auditoria : public OpcoesDeTeste, public testing::WithParamInterface<const char *> {
protected:
    void SetUp() override
    {
        // The base comes first, as the rows below need the database that it prepares.
        OpcoesDeTeste::SetUp();
        Incluir("PESSOA", {{"CODIGOPESSOA", 7}, {"SIGLAESTADO", "PR"}});
        for (const int cfop : {1102001, 1407}) {
            Incluir("CFOP", {{"CODIGOCFOP", cfop}});
            Incluir("CFOPST", {{"CODIGOCFOP", cfop}});
        }
        // The document lies on the last day of March, so the reads find it only if their last date
        // is inclusive.
        Incluir("LCTOFIS" + lado, {{chave, 1}, {"CODIGOPESSOA", 7}, {"DATALCTOFIS", Dia("31/03/2024")}});
        for (const int seq : {1, 2, 3}) {
            CriarProduto(seq, "2204");
            // The amounts give an item's total as 100 + 10 - 3 = 107 and its ICMS as 17% of 100 =
            // 17. Item 3 alone is on 1407, a purchase for use.
            Incluir("LCTOFIS" + lado + "PRODUTO",
                    {{chave, 1},
                     {"SEQ", seq},
                     {"CODIGOPRODUTO", seq},
                     {"CODIGOCFOP", seq == 3 ? 1407 : 1102001},
                     {"DATALCTOFIS", Dia("31/03/2024")},
                     {"VALORTOTAL", 100},
                     {"VLRFRETE", 10},
                     {"VALORDESCONTO", 3},
                     {"BASECALCULOICMS", 100},
                     {"ALIQICMS", 17}});
            Incluir("LCTOFIS" + lado + "PISCOFINS", {{chave, 1}, {"SEQ", seq}});
        }
    }
    /// A column of all rows, in order.
    static QString Coluna(const QString &sql, const QString &coluna, const VariantList &valores)
    {
        // The texts are sorted here because the order of a statement's rows isn't part of what is
        // tested. Equal values stay, so a row that a join doubles shows up, and no rows give an
        // empty text.
        QStringList textos;
        for (const auto linhas = ExecutarSQL(sql, valores); !linhas->Eof(); linhas->Next())
            textos << NumeroParaTexto((*linhas)[coluna].AsFloat());
        textos.sort();
        return textos.join(' ');
    }
    // One list of arguments serves all item statements: a text without %2:s just leaves the third
    // unused.
    QString Itens(const QString &modelo, const QString &coluna = "SEQ", const VariantList &valores = Marco()) const
    {
        return Coluna(Format(modelo, {"A", lado, tipo}), coluna, valores);
    }
    static VariantList Marco() { return {1, 1, Dia("01/03/2024"), Dia("31/03/2024")}; }
    // The grid's CFOP is 1102 while the items are on 1102001, and person 0 stands for no
    // particular person.
    void Grade(int produto, const char *ncm, int classe = 0, const char *estado = "PR")
    {
        Incluir("GRADETRIBUTARIA",
                {{"CODIGOPRODUTO", produto},
                 {"CLASSEFISCAL", classe},
                 {"SIGLAESTADO", estado},
                 {"CODIGOCFOP", 1102},
                 {"CODIGOPESSOA", 0},
                 {"CODIGONCM", ncm}});
    }

    // Members are initialised in the order of their declaration, so lado has to stay first: chave
    // and tipo are made from it. "ENT" gives CHAVELCTOFISENT and TIPOCREDITO.
    const QString lado = GetParam(), chave = "CHAVELCTOFIS" + lado, tipo = lado == "ENT" ? "TIPOCREDITO" : "TIPODEBITO";
};
INSTANTIATE_TEST_SUITE_P(Sides, Auditoria, testing::Values("ENT", "SAI"));

}

TEST_P(Auditoria, AuditedItemsAreLeftOut)
{
    // Each tax has its own mark. Item 1 is done for ICMS but open for IPI, as 0 counts as not
    // audited.
    Incluir("AUDITORLCTOFIS" + lado + "PRODUTO", {{chave, 1}, {"SEQ", 1}, {"AUDITADOICMS", 1}, {"AUDITADOIPI", 0}});
    // Item 2 is the reverse: the mark 2 counts as audited too, and the ICMS mark that isn't given
    // leaves that tax open. Item 3 has no record here, which also means open.
    Incluir("AUDITORLCTOFIS" + lado + "PRODUTO", {{chave, 1}, {"SEQ", 2}, {"AUDITADOIPI", 2}});
    Incluir("AUDITORLCTOFIS" + lado + "PISCOFINS", {{chave, 1}, {"SEQ", 3}, {"AUDITADOPISCOFINS", 2}});
    Incluir("AUDITORLCTOFIS" + lado + "SUBSTRIBUT", {{chave, 1}, {"SEQ", 1}, {"AUDITADOSUBTRIB", 1}});
    EXPECT_EQ(Itens(SQL::GetSqlAuditoriaAliqICMS(), "VALORICMSCORRETO"), "17 17 17");
    // A period that ends one day before the document finds nothing.
    EXPECT_EQ(Itens(SQL::GetSqlAuditoriaAliqICMS(), "SEQ", {1, 1, Dia("01/03/2024"), Dia("30/03/2024")}), "");
    EXPECT_EQ(Itens(SQL::GetSqlAuditoriaICMS()), "2 3");
    EXPECT_EQ(Itens(SQL::GetSqlAuditoriaICMS(), "VALORTOTAL"), "107 107");
    EXPECT_EQ(Itens(SQL::GetSqlAuditoriaIPI()), "1 3");
    EXPECT_EQ(Itens(SQL::GetSqlAuditoriaPisCofins()), "1 2");
    // Audited items stay in this read: item 1 shows its mark 1, and item 2, without a record,
    // shows 0. Item 3 is missing because of its CFOP.
    EXPECT_EQ(Itens(SQL::GetSqlAuditoriaSubTribMVA(), "AUDITADOSUBTRIB"), "0 1");
}

TEST_P(Auditoria, ThePersonsOwnListedPriceHidesTheGeneralOne)
{
    // For product 1 the price 11 of person 7 wins over the general 10. For product 2 the general
    // 21 of February replaces 20, while 22 starts only in April, a price of 0 doesn't count and 23
    // belongs to person 8. Product 3 has a price, but its CFOP keeps it out.
    for (const auto &[produto, pessoa, seq, data, preco] : {std::tuple<int, Variant, int, const char *, int>{1, {}, 1, "01/01/2024", 10},
                                                            {1, 7, 2, "01/01/2024", 11},
                                                            {2, {}, 1, "01/01/2024", 20},
                                                            {2, {}, 1, "01/02/2024", 21},
                                                            {2, {}, 1, "01/04/2024", 22},
                                                            {2, {}, 2, "01/01/2024", 0},
                                                            {2, 8, 3, "01/01/2024", 23},
                                                            {3, {}, 1, "01/01/2024", 30}})
        Incluir("AUDITORREGRASUBTRIB",
                {{"CODIGOPRODUTO", produto},
                 {"CODIGOPESSOA", pessoa},
                 {"SEQ", seq},
                 {"DATAVIGENCIA", Dia(data)},
                 {"VALORPRECOPAUTA", preco},
                 {"SIGLAESTADO", "PR"},
                 {"CODIGOCFOP", produto == 3 ? 1407 : 1102001}});
    VariantList valores = Marco();
    // The date at which the rules count is bound last, apart from the period.
    valores.push_back(Dia("31/03/2024"));
    EXPECT_EQ(Itens(SQL::GetSqlAuditoriaSubTribPrecoPauta(), "VALORPRECOPAUTA", valores), "11 21");
}

TEST_P(Auditoria, ProductsAgainstTheGrid)
{
    // All products have NCM 2204. Product 1 agrees with the grid, and its row of fiscal class 1
    // with another NCM must not report it. Product 2 differs. Product 3 differs only in a row for
    // SC, while the person is from PR.
    Grade(1, "2204");
    Grade(1, "9999", 1);
    Grade(2, "2205");
    Grade(3, "2205", 0, "SC");
    EXPECT_EQ(Coluna(Format(SQL::GetSqlAuditoriaProduto(), {lado}), "CODIGOPRODUTO", Marco()), "2");
    // Only a row for the person's own state counts: product 1 is covered, product 2 has one for SC
    // alone and product 3 has none.
    Incluir("PRODUTOGRADETRIBUTARIA", {{"CODIGOPRODUTO", 1}, {"SIGLAESTADO", "PR"}});
    Incluir("PRODUTOGRADETRIBUTARIA", {{"CODIGOPRODUTO", 2}, {"SIGLAESTADO", "SC"}});
    EXPECT_EQ(Coluna(SQL::GetSqlAuditoriaProdutoNaoEnviado(), "CODIGOPRODUTO", Marco()), "2 3");

    // The functions are kept, not their texts, because the filter is built from the lists at the
    // moment of the call.
    for (const auto ler : {SQL::GetSqlGradeTributariaProdutoPisCofins, SQL::GetSqlGradeTributariaProdutoICMS,
                           SQL::GetSqlGradeTributariaProdutoIPI, SQL::GetSqlGradeTributariaSubTribMVA}) {
        // The range drops both rows of product 1 and the states drop product 3, which leaves
        // product 2.
        SQL::FCodigoProduto = "2..3";
        SQL::FSiglaEstado = "PR;RS";
        SQL::FCodigoCFOP = "1102";
        EXPECT_EQ(Coluna(ler(), "CODIGOPRODUTO", {1, 1}), "2");
        // Blank lists filter nothing, so all four grid rows come back. This also leaves the static
        // lists blank for the tests that follow.
        SQL::FCodigoProduto = SQL::FSiglaEstado = SQL::FCodigoCFOP = " ";
        EXPECT_EQ(Coluna(ler(), "CODIGOPRODUTO", {1, 1}), "1 1 2 3");
    }
    EXPECT_EQ(SQL::GetSiglaEstadoEstab(1, 1) + SQL::GetSiglaEstadoEstab(1, 9), "SC");
}

TEST_P(Auditoria, EachCorrectionWritesOneRow)
{
    const QString itens = "LCTOFIS" + lado + "PRODUTO", pisCofins = "LCTOFIS" + lado + "PISCOFINS";
    const bool entrada = lado == "ENT";
    // These are pieces of SQL for Format, not bound values, so texts carry their own quotes and
    // null is a word.
    VariantList substituicao{1, 1, 2, 1, "null", 0, 0, 2, 1102001, 17, 0, 100, 5, 0, 0, "'PR'", "null", "null"};
    // The insert for entries takes one value more than that for exits, between 100 and 5.
    if (entrada)
        substituicao.insert(substituicao.begin() + 12, 40);
    // The order matters at the end: the last update needs the substitution row that the insert
    // before it has written for item 2.
    const std::pair<QString, VariantList> correcoes[] = {
        {SQL::GetSqlUpdateAuditoriaAliqICMS(), {lado, 17, 1, 1, lado, 1, 2}},
        {SQL::GetSqlUpdateAuditoriaICMS(), {itens, "'020'", 1102001, 80, 17, 13, 20, 0, 1, 1, chave, 1, 2, 1102001, 2}},
        {SQL::GetSqlUpdateAuditoriaIPI(), {itens, "'49'", 1, 1, chave, 1, 2, 1102001, 2}},
        {SQL::GetSqlUpdateAuditoriaST(), {itens, "'060'", 1, 1, chave, 1, 2, 1102001, 2}},
        {SQL::GetSqlUpdateAuditoriaPisCofins(), {pisCofins, "'50'", 1, 1, "'50'", 7, 7, "'c'", 1, 1, chave, 1, 2}},
        {SQL::GetSqlUpdateAuditoriaPisCofinsTipoDebitoCredito(),
         {pisCofins, "'50'", 1, 1, "'50'", 7, 7, tipo, "'a'", tipo + "PIS", "'b'", "'c'", 1, 1, chave, 1, 2}},
        {SQL::GetSqlUpdateAuditoriaProdutoCEST(), {"null", 1, 2}},
        {SQL::GetSqlUpdateAuditoriaProdutoNCM(), {"'2205'", 1, 2}},
        {entrada ? SQL::GetSqlInsertLctoFisEntSubTributariaPrecoPauta() : SQL::GetSqlInsertLctoFisSaiSubTributariaPrecoPauta(),
         substituicao},
        {entrada ? SQL::GetSqlUpdateLctoFisEntSubTributariaPrecoPauta() : SQL::GetSqlUpdateLctoFisSaiSubTributariaPrecoPauta(),
         {0, 100, 6, "'PR'", "null", "null", 1, 1, 2}},
    };
    // Exactly one row must change: 0 would mean a wrong key, more a condition that also catches
    // the other items.
    for (const auto &[modelo, valores] : correcoes)
        EXPECT_EQ(Executar(Format(modelo, valores)), 1) << modelo.toStdString();
    // The 6 is what the last update wrote for item 2. Item 1 has no substitution row and reads as
    // 0.
    EXPECT_EQ(Itens(SQL::GetSqlAuditoriaSubTribMVA(), "VALORSUBTRIBUT"), "0 6");
}
