/*
 * Checks the conversions of a value that may hold nothing, a number, a text or a date, and the
 * arithmetic of dates. Missing values read as zero or empty, texts meet numbers and dates by their
 * meaning, and text that cannot be converted raises EConvertError.
 */
#include "nExcecoes.h"
#include "nVariant.h"
#include <gtest/gtest.h>

TEST(Variant, AMissingValueReadsAsNothing)
{
    const Variant nulo;
    EXPECT_EQ(nulo.AsInteger(), 0);
    EXPECT_EQ(nulo.AsString(), "");
    EXPECT_FALSE(nulo.AsBoolean());
    EXPECT_TRUE(nulo.AsDateTime().Vazia());
    // Reading as 0 does not make it equal to 0; comparisons still tell the two apart.
    EXPECT_FALSE(nulo == Variant(0));
}

TEST(Variant, TextsAndNumbersMeet)
{
    EXPECT_EQ(Variant("1"), Variant(1));
    EXPECT_EQ(Variant("1.234,56").AsFloat(), 1234.56);
    EXPECT_EQ(Variant("10").AsInteger(), 10);
    // Compared as numbers, since as text "9" would come after "10".
    EXPECT_LT(CompareVariant(9, "10"), 0);
    EXPECT_EQ(Variant("31/12/2024"), Variant(EncodeDate(2024, 12, 31)));
    EXPECT_EQ(Variant("2024-12-31 23:59").AsDateTime(), EncodeDateTime(2024, 12, 31, 23, 59, 0));
    // One part is a tenth of a millisecond: .9995 is 999 milliseconds and 5 parts.
    EXPECT_EQ(Variant("2024-12-31T23:59:59.9995").AsDateTime().Partes(), EncodeDateTime(2024, 12, 31, 23, 59, 59, 999).Partes() + 5);
    EXPECT_EQ(Variant("08:30").AsDateTime(), EncodeTime(8, 30, 0));
    for (const char *texto : {"31/02/2024", "31/12/2024 24:00", "1/2/2024", "08:30:1", "31/12/2024 08:30:00.x"})
        EXPECT_THROW(Variant(texto).AsDateTime(), EConvertError) << texto;
    EXPECT_THROW(Variant("12a").AsInteger(), EConvertError);
    EXPECT_THROW(Variant("1e30").AsInteger(), EConvertError);
    EXPECT_EQ(VarToIntDef("x", 7), 7);
    EXPECT_EQ(VarToIntDef("", 7), 7);
}

TEST(Variant, NumbersInFilesHaveNoNoiseAndNoExponent)
{
    // Values keep 15 significant digits, so the sum becomes 0.3 and 999999999999999.9 rounds up to
    // 1000000000000000.
    const struct {
        double numero;
        const char *texto;
    } casos[] = {{0.1 + 0.2, "0.3"},  {1e15, "1000000000000000"}, {-0.0, "0"},     {1234567890123456789.0, "1234567890123460000"},
                 {1e-7, "0.0000001"}, {16.83, "16.83"},           {-2.50, "-2.5"}, {999999999999999.9, "1000000000000000"}};
    for (const auto &caso : casos)
        EXPECT_EQ(NumeroParaTexto(caso.numero), caso.texto);
}

TEST(DateTime, DaysCountFromTheEndOf1899)
{
    EXPECT_EQ(EncodeDate(1899, 12, 30).Partes(), 0);
    EXPECT_EQ(EncodeDate(2024, 2, 29).Trunc(), 45351);
    EXPECT_EQ(EncodeDate(2024, 2, 28) + 2, EncodeDate(2024, 3, 1));
    EXPECT_EQ(DayOfWeek(EncodeDate(2024, 2, 25)), 1);
    EXPECT_THROW(EncodeDate(2023, 2, 29), EConvertError);
    const TDateTime fim = EncodeDateTime(2024, 12, 31, 23, 59, 59, 999);
    // The detour through a count of days as a double must not lose the last millisecond.
    EXPECT_EQ(TDateTime(fim.Dias()), fim);
    EXPECT_EQ(fim.Data(), EncodeDate(2024, 12, 31));
    // Before day zero the count is negative; the date must still go back to the start of the 29th
    // and not toward zero, to the 30th.
    EXPECT_EQ(EncodeDateTime(1899, 12, 29, 6, 0, 0).Data(), EncodeDate(1899, 12, 29));
}
