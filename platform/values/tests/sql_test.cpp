/*
 * Checks the building of SQL text from values and from lists of codes typed by users. Values
 * become literals of a wanted field type, inclusion lists such as "1;3..5" become conditions or
 * are tested against a value in memory, and long sets of codes are reduced to ranges or split into
 * pieces. Two rules run through it: text that does not fit the expected form raises EConvertError
 * instead of entering the SQL, and a list means the same to the database condition and to the
 * check in memory.
 */
#include "nExcecoes.h"
#include "nSQLTexto.h"
#include "nUtilInclusao.h"
#include <gtest/gtest.h>

TEST(LiteraisSQL, NoTextBreaksOut)
{
    // The field type, when given, decides over the value's own type: 7 as ftString is quoted, "12"
    // as ftInteger is not. An empty text stays '' without a type but becomes NULL for a number.
    // Doubles lose their binary noise, so 0.1 + 0.2 is written 0.3, while a 64-bit integer keeps
    // all its digits.
    const struct {
        Variant valor;
        TnFieldType tipo;
        const char *literal;
    } casos[] = {{"x' or '1'='1", ftUnknown, "'x'' or ''1''=''1'"},
                 {"", ftUnknown, "''"},
                 {"7", ftUnknown, "'7'"},
                 {7, ftString, "'7'"},
                 {"1.234,56", ftFloat, "1234.56"},
                 {"12", ftInteger, "12"},
                 {"", ftInteger, "NULL"},
                 {Variant(), ftString, "NULL"},
                 {0.1 + 0.2, ftUnknown, "0.3"},
                 {0.123456, ftUnknown, "0.123456"},
                 {100.0 / 3, ftUnknown, "33.3333333333333e0"},
                 {1234567890123456.0, ftFloat, "1234567890123456"},
                 {int64_t(1234567890123456789), ftFloat, "1234567890123456789"},
                 {true, ftUnknown, "1"},
                 {"0", ftBoolean, "0"},
                 {EncodeDate(2024, 12, 31), ftUnknown, "DATE '2024-12-31'"},
                 {"31/12/2024", ftDate, "DATE '2024-12-31'"},
                 {EncodeDateTime(2024, 12, 31, 23, 59, 59, 999), ftUnknown, "TIMESTAMP '2024-12-31 23:59:59.9990'"},
                 {EncodeDateTime(2024, 12, 31, 8, 0, 0), ftDate, "DATE '2024-12-31'"},
                 {EncodeDate(2024, 12, 31), ftTimeStamp, "TIMESTAMP '2024-12-31 00:00:00'"},
                 {TDateTime(), ftDate, "NULL"},
                 {TDateTime(), ftUnknown, "NULL"},
                 {EncodeTime(8, 30, 0), ftUnknown, "TIME '08:30:00'"},
                 {QByteArray("\x01'"), ftUnknown, "X'0127'"},
                 {VariantList{1, "a'", Variant()}, ftUnknown, "1, 'a''', NULL"}};
    for (const auto &caso : casos)
        EXPECT_EQ(ValorParaSQL(caso.valor, caso.tipo), caso.literal);
    for (const TnFieldType tipo : {ftInteger, ftFloat, ftDate, ftTimeStamp, ftBoolean})
        EXPECT_THROW(ValorParaSQL("1 or 1=1", tipo), EConvertError) << tipo;
}

TEST(LiteraisSQL, AMissingValueIsComparedByIsNull)
{
    EXPECT_EQ(ValorParaSQL("CODIGO", "=", 5), "CODIGO = 5");
    // In SQL a comparison with NULL by "=" or "<>" is never true, so the operator has to change.
    // An empty text for an integer field counts as missing too.
    EXPECT_EQ(ValorParaSQL("CODIGO", "=", Variant()), "CODIGO is null");
    EXPECT_EQ(ValorParaSQL("CODIGO", "<>", "", ftInteger), "CODIGO is not null");
    EXPECT_EQ(ValorParaSQL("NOME", "like", "D'%"), "NOME like 'D''%'");
}

TEST(Inclusao, OneReadingForConditionAndMembership)
{
    EXPECT_EQ(FilterInterval("COL", "1;3..5"), "(COL = 1 OR COL BETWEEN 3 AND 5)");
    // The flag puts AND in front, so the result can be appended to a condition that already
    // exists. A trailing semicolon is accepted.
    EXPECT_EQ(FilterInterval("COL", " ;1; -3 .. 5 ;", true), "  AND (COL = 1 OR COL BETWEEN  -3 AND 5)");
    // In text lists only two dots make a range, so "98.04.01" is one code. Quotes at the start of
    // an item protect a semicolon inside it; an apostrophe further in is just a character and is
    // doubled in the SQL.
    EXPECT_EQ(FilterInterval("C.CL", "98.04.01;1.01..1.05;D'A;'a;b'", false, ntiTexto),
              "(C.CL = '98.04.01' OR C.CL BETWEEN '1.01' AND '1.05' OR C.CL = 'D''A' OR C.CL = 'a;b')");
    // A blank list means no restriction: no condition at all, and even a missing value is
    // included.
    for (const char *vazia : {"", "  "}) {
        EXPECT_EQ(FilterInterval("COL", vazia, true), "");
        EXPECT_TRUE(CheckInInclusion(Variant(), vazia));
    }

    // Membership in a numeric list goes by value, so "05" matches 5. A value that is no number is
    // merely outside the list, not an error.
    for (const Variant &dentro : {Variant(1), Variant(4.0), Variant("05")})
        EXPECT_TRUE(CheckInInclusion(dentro, "1;3..5")) << dentro.AsString().toStdString();
    for (const Variant &fora : {Variant(2), Variant(), Variant("3x"), Variant("")})
        EXPECT_FALSE(CheckInInclusion(fora, "1;3..5")) << fora.AsString().toStdString();
    EXPECT_TRUE(CheckInInclusion(10, "10;9", ntiTexto));
    EXPECT_FALSE(CheckInInclusion("pr", "PR;SC", ntiTexto));
}

TEST(Inclusao, AnythingElseIsRefused)
{
    // One bad item refuses the whole list. That includes reversed or open ranges, a number beyond
    // 64 bits, and a lone ";", which is not the same as a blank list.
    for (const char *lista : {"1;x", "1) or (1=1", "1.5", "3..", "..3", "5..3", "1..2..3", "1,2", ";", "1e3", "9999999999999999999"})
        EXPECT_THROW(FilterInterval("COL", lista), EConvertError) << lista;
    for (const char *lista : {"'a", "'a' or 1=1", "'a'..", ";;"})
        EXPECT_THROW(CheckInInclusion("a", lista, ntiTexto), EConvertError) << lista;
}

TEST(ValorParaSQL, AGroupHoldsWholeLevels)
{
    // The dot before the % keeps the match to whole levels: 1.1.2 belongs to group 1.1, but 1.10
    // does not.
    EXPECT_EQ(FiltroDoGrupo("P.CLASSIF", "1.1."), "(P.CLASSIF = '1.1' or P.CLASSIF like '1.1.%')");
    EXPECT_EQ(SqlNoGrupo("A.X", "B.Y"), "(A.X = B.Y or A.X like B.Y || '.%')");
}

TEST(Inclusao, AListOfCodesReadsBack)
{
    EXPECT_EQ(MontarInclusao({3, 1, 2}), "3;1;2");
    EXPECT_EQ(MontarInclusao(std::vector<int>{7, 8}), "7;8");
    // Each of these would be read differently if written bare: as two items, a range, a quoted
    // item or a trimmed one. The second check makes sure that "a;b" and " a" do not let a plain
    // "a" in.
    for (const char *texto : {"a;b", "x..y", "'t Hoen", " a", "D'Avila"}) {
        const QString lista = MontarInclusao({texto, "z"});
        EXPECT_TRUE(CheckInInclusion(texto, lista, ntiTexto)) << texto;
        EXPECT_FALSE(CheckInInclusion("a", lista, ntiTexto)) << texto;
    }
}

TEST(Inclusao, ManyCodesBecomeFewRanges)
{
    // Without codes the condition must match nothing yet remain valid SQL, hence a range that is
    // empty.
    EXPECT_EQ(FaixasDeCodigos("A", {}), "(A between 1 and 0)");
    EXPECT_EQ(FaixasDeCodigos("A", {90, 3, 1, 2, 90, 4}), "(A between 1 and 4 or A between 90 and 90)");
    std::vector<int64_t> codigos{100'000};
    // Even numbers only, yet they end up in one range: ranges may cover codes that were not asked
    // for, such as 1, so the condition narrows the rows without selecting exactly.
    for (int64_t codigo = 0; codigo < 2000; codigo += 2)
        codigos.push_back(codigo);
    EXPECT_EQ(FaixasDeCodigos("A", codigos), "(A between 0 and 1998 or A between 100000 and 100000)");
    for (int64_t &codigo : codigos)
        codigo *= 1000;
    const QString condicao = FaixasDeCodigos("A", codigos);
    // Nineteen "or" join twenty ranges, for 1001 codes that now lie far apart. The widest gap,
    // before 100000000, still separates that code from the others.
    EXPECT_EQ(condicao.count(" or "), 19);
    EXPECT_TRUE(condicao.contains("A between 100000000 and 100000000"));
}

TEST(Inclusao, LongListsAreSplit)
{
    const auto lista = [](int de, int ate) {
        QStringList itens;
        for (int i = de; i <= ate; ++i)
            itens << QString::number(i);
        return itens.join(u',');
    };
    // Exactly 1000 items need no split, and "in (" inside a quoted text is not the start of a
    // list.
    const QString curta = QString("X = 'in (' and CODIGO in (%1)").arg(lista(1, 1000));
    EXPECT_EQ(QuebrarFiltro(curta), curta);
    // 2001 items become lists of 1000, 1000 and 1, wrapped in parentheses so that the "or" does
    // not escape the surrounding "and".
    EXPECT_EQ(
        QuebrarFiltro(QString("A = 1 and (P.CONTACTB IN (%1))").arg(lista(1, 2001))),
        QString("A = 1 and ((P.CONTACTB IN (%1) or P.CONTACTB IN (%2) or P.CONTACTB IN (2001)))").arg(lista(1, 1000), lista(1001, 2000)));
    // Pieces of a "not in" are joined by "and", since the value must be absent from all of them.
    // The whole call to upper is repeated, despite the parenthesis in its text, and the subquery
    // is left alone.
    EXPECT_EQ(
        QuebrarFiltro(QString("Z = 1 and upper(a, 'x)') not in(%1) or B in (select in_ from T)").arg(lista(1, 1001))),
        QString("Z = 1 and (upper(a, 'x)') not in(%1) and upper(a, 'x)') not in(1001)) or B in (select in_ from T)").arg(lista(1, 1000)));
}

TEST(Inclusao, CodesOfManyRowsAreNamedByTheirRanges)
{
    EXPECT_EQ(FiltrosDosCodigos("C", {}), QStringList());
    EXPECT_EQ(FiltrosDosCodigos("C", {7}), QStringList{"C between 7 and 7"});
    // Sorted and without duplicates. The range alone would also bring 6 and 8, so the list is
    // added; for consecutive codes, as in the case of 1 to 1000, the range is enough.
    EXPECT_EQ(FiltrosDosCodigos("C", {9, 5, 7, 5}), QStringList{"C between 5 and 9 and C in (5, 7, 9)"});
    std::vector<int64_t> seguidos(1000), pares(150);
    for (size_t i = 0; i < seguidos.size(); ++i)
        seguidos[i] = int64_t(i) + 1;
    EXPECT_EQ(FiltrosDosCodigos("C", seguidos), QStringList{"C between 1 and 1000"});
    for (size_t i = 0; i < pares.size(); ++i)
        pares[i] = 2 * int64_t(i);
    // 150 codes with gaps give two filters: 100 codes from 0 to 198 and the other 50 from 200 to
    // 298.
    const QStringList dois = FiltrosDosCodigos("C", pares);
    ASSERT_EQ(dois.size(), 2);
    EXPECT_TRUE(dois[0].startsWith("C between 0 and 198 and C in (0, 2, 4"));
    EXPECT_TRUE(dois[1].startsWith("C between 200 and 298 and C in (200, ") && dois[1].endsWith(", 298)"));
}
