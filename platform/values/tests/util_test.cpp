/*
 * Checks number and text helpers: rounding, splitting of amounts, masks, reading of typed numbers,
 * cleaning, cutting and wrapping of texts, phonetic codes and message formatting. Rounding gets
 * the most attention: it must follow the decimal number a person sees and not the nearby binary
 * one, so random values are compared with exact integer arithmetic. Numbers on screen use the
 * point for thousands and the comma for decimals, whereas masks are written the other way round.
 */
#include "nExcecoes.h"
#include "nUtil.h"
#include <cmath>
#include <gtest/gtest.h>
#include <random>

namespace {

/// A decimal number as its digits: the exact arithmetic that the quick one is held against.
struct Decimal {
    // The value is digitos divided by 10 to the power of casas: 1.005 is 1005 with 3 places. The
    // sign is kept apart, so all the arithmetic works on the magnitude.
    bool negativo;
    uint64_t digitos;
    int casas;

    double Valor() const
    {
        // Goes through text because parsing gives the double nearest to the decimal number, while
        // multiplying or dividing by powers of ten could add an error of its own.
        const QByteArray texto = (negativo ? "-" : "") + QByteArray::number(qulonglong(digitos)) + "e-" + QByteArray::number(casas);
        return texto.toDouble();
    }
    // Drops digits down to novas places. With no places to drop, the divisor stays 1 and the
    // number is unchanged.
    Decimal Para(int novas, bool arredondar) const
    {
        Decimal d = *this;
        uint64_t divisor = 1;
        for (; d.casas > novas; --d.casas)
            divisor *= 10;
        const uint64_t resto = digitos % divisor;
        // Asks whether the rest is at least half the divisor, without doubling it. For 1005 from 3
        // places to 2: divisor 10, rest 5, and 5 >= 10 - 5, so 100 becomes 101. Halves thus move
        // away from zero for either sign.
        d.digitos = digitos / divisor + (arredondar && resto && resto >= divisor - resto);
        return d;
    }
};

}

TEST(Numeros, RoundingIsThatOfTheDecimalNumber)
{
    // 1.005 is stored slightly below its decimal value and 0.285 * 100 falls just under 28.5, yet
    // both must round up as on paper. Halves go away from zero, and 1e300, which has no decimals
    // to lose, comes back as it is.
    const struct {
        double valor;
        int casas;
        double esperado;
    } casos[] = {{1.005, 2, 1.01},
                 {10.005, 2, 10.01},
                 {1234.565, 2, 1234.57},
                 {-2.5, 0, -3},
                 {0.285 * 100, 0, 29},
                 {100.0 / 3, 2, 33.33},
                 {1.1 * 1.1 * 50, 1, 60.5},
                 {12345678901234.565, 2, 12345678901234.57},
                 {9999999999999.993, 2, 9999999999999.99},
                 {100 / 7.0 * 7, 13, 100},
                 {1e300, 2, 1e300}};
    for (const auto &caso : casos)
        EXPECT_EQ(RoundValor(caso.valor, caso.casas), caso.esperado) << caso.valor;
    // A small negative must become plain zero, for the sign of a negative zero could show up in a
    // text.
    EXPECT_FALSE(std::signbit(RoundValor(-0.001)));

    // The product is a hair below 29 in binary, and a bare cut would give 28. A real difference
    // such as 0.27997 is still cut, and negatives are cut toward zero.
    EXPECT_EQ(TruncateValor(0.29 * 100, 0), 29);
    EXPECT_EQ(TruncateValor(16.83 * 100.00 / 100, 2), 16.83);
    EXPECT_EQ(TruncateValor(0.27997, 2), 0.27);
    EXPECT_EQ(TruncateValor(-20.0 / 3, 2), -6.66);

    // Unlike RoundValor, this takes the power of ten, -2 for cents, and sends a half to the even
    // digit: 2.665 goes down to 2.66, 2.675 up to 2.68. Round does the same with whole numbers, so
    // both 1.5 and 2.5 give 2.
    EXPECT_EQ(RoundTo(2.665, -2), 2.66);
    EXPECT_EQ(RoundTo(2.675, -2), 2.68);
    EXPECT_EQ(Round(1500 / 1000.0), 2);
    EXPECT_EQ(Round(2500 / 1000.0), 2);
}

TEST(Numeros, EveryDecimalOf15DigitsAndItsBinaryNeighboursRoundAlike)
{
    // The fixed seed repeats the same numbers on each run, so a failure can be reproduced.
    std::mt19937_64 sorteio(20241231);
    for (int i = 0; i < 300'000; ++i) {
        const int tamanho = 1 + sorteio() % 15;
        const int casas = sorteio() % 9;
        const int novas = sorteio() % 7;
        uint64_t limite = 1;
        for (int n = 0; n < tamanho; ++n)
            limite *= 10;
        Decimal d{sorteio() % 2 == 0, sorteio() % limite, casas};
        if (casas > novas && sorteio() % 2) { // the worst cases: a half, or the last digit beside one
            uint64_t unidade = 1;
            for (int n = novas; n < casas; ++n)
                unidade *= 10;
            // Keeps the digits that remain and sets the dropped ones to a half or one unit beside
            // it: with 1237 and one digit to drop, 1234, 1235 or 1236. The unsigned -1 may wrap
            // around, but the sum wraps back.
            d.digitos = d.digitos / unidade * unidade + unidade / 2 + sorteio() % 3 - 1;
        }
        // Beyond these sizes a double has too few digits left to tell the decimal number from its
        // neighbours.
        if (d.digitos >= 1'000'000'000'000'000 || std::fabs(d.Valor()) * std::pow(10, novas) >= 1e14)
            continue;
        const double valor = d.Valor(), arredondado = d.Para(novas, true).Valor(), cortado = d.Para(novas, false).Valor();
        // A calculation easily lands one step beside the decimal number it stands for, so both
        // neighbouring doubles must give the same result, also when cutting.
        for (const double vizinho : {valor, std::nextafter(valor, 1e300), std::nextafter(valor, -1e300)}) {
            ASSERT_EQ(RoundValor(vizinho, novas), arredondado) << d.digitos << "e-" << casas << " to " << novas;
            ASSERT_EQ(TruncateValor(vizinho, novas), cortado) << d.digitos << "e-" << casas << " to " << novas;
        }
    }
}

TEST(Numeros, AmountsOfTrillionsKeepTheirCents)
{
    std::mt19937_64 sorteio(7);
    for (int i = 0; i < 100'000; ++i) {
        // Between 1 trillion and just under 41 trillion, counted in cents. Rounding to 2 places
        // must leave such an amount exactly as it is.
        const uint64_t centavos = 100'000'000'000'000 + sorteio() % 4'000'000'000'000'000;
        const double valor = Decimal{false, centavos, 2}.Valor();
        ASSERT_EQ(RoundValor(valor, 2), valor) << centavos;
        ASSERT_EQ(TruncateValor(valor, 2), valor) << centavos;
        if (centavos < 1'500'000'000'000'000) { // beyond, a double no longer knows a half cent
            // Ten times the cents plus 5, with 3 places, is the amount plus half a cent.
            const Decimal meio{false, centavos * 10 + 5, 3};
            ASSERT_EQ(RoundValor(meio.Valor(), 2), meio.Para(2, true).Valor()) << centavos;
        }
    }
}

TEST(Numeros, PartsAddUpToTheValue)
{
    // The parts must sum to the amount, so the cents that do not divide go to the first ones: 5
    // cents in three parts are 2, 2 and 1. With zero parts there is nothing to return.
    EXPECT_EQ(DivisaoMonetaria(100, 3), (std::vector<double>{33.34, 33.33, 33.33}));
    EXPECT_EQ(DivisaoMonetaria(-0.05, 3), (std::vector<double>{-0.02, -0.02, -0.01}));
    EXPECT_TRUE(DivisaoMonetaria(10, 0).empty());
    EXPECT_EQ(Dividir(5, 0), 0);
}

TEST(Numeros, MasksOfTheScreen)
{
    // A 0 forces a digit and a # shows one only if needed. A comma before or after the decimal
    // point turns on grouping. Sections after ";" serve negatives and then zero, and the negative
    // one brings its own sign or parentheses. Rounding comes before the sign and the grouping, so
    // -0.001 shows no minus and 999.995 becomes 1.000,00.
    const struct {
        const char *mascara;
        double valor;
        const char *texto;
    } casos[] = {{"#,##0.00", 1234567.885, "1.234.567,89"},
                 {"#,##0.00", -0.5, "-0,50"},
                 {"#,##0.00", -0.001, "0,00"},
                 {"#,##0.00", 999.995, "1.000,00"},
                 {"0000", 7, "0007"},
                 {"0000", 12345, "12345"},
                 {"0.00#,##", 1234.5678, "1.234,5678"},
                 {"0.00#,##", 0.5, "0,50"},
                 {"#,####0.0000", 12345.5, "12.345,5000"},
                 {"#.##0", 0.5, ",500"},
                 {",0.00", 1000, "1.000,00"},
                 {"#", 0, ""},
                 {".00", 12.5, "12,50"},
                 {"##,###,##0.00;(##,###,##0.00)", -1234.5, "(1.234,50)"},
                 {"#,##0.00 D;(#,##0.00) C", -10, "(10,00) C"},
                 {"0'.'000", 1234, "1.234"},
                 {"(00)#000-0000", 4133334444, "(41)3333-4444"},
                 {"##0.00 %", 12.345, "12,35 %"},
                 {"0;-0;nada", 0, "nada"}};
    for (const auto &caso : casos)
        EXPECT_EQ(FormatFloat(caso.mascara, caso.valor), QString::fromUtf8(caso.texto)) << caso.mascara;
}

TEST(Numeros, AsPeopleTypeThem)
{
    const struct {
        const char *texto;
        double valor;
    } casos[] = {{"1.234", 1234}, {"1.234.567,89", 1234567.89}, {"1234,5", 1234.5}, {"-,5", -0.5}, {" +7, ", 7}, {"0,1", 0.1}};
    for (const auto &caso : casos)
        EXPECT_EQ(StrToFloat(caso.texto), caso.valor) << caso.texto;
    // A point is accepted only before groups of three digits. "1.5" is therefore refused rather
    // than silently read as 15.
    for (const char *texto : {"1.5", "1,234.5", "12.34.567", "", ",", "1e5", "1 000"})
        EXPECT_THROW(StrToFloat(texto), EConvertError) << texto;
    EXPECT_EQ(StrToFloatDef("x", 3), 3);
}

TEST(Textos, CleaningKeepsWhatCounts)
{
    // The no-break space is not trimmed, though the tab and the line end are.
    EXPECT_EQ(Trim(QString("\t a\u00A0\r\n")), QString("a\u00A0"));
    EXPECT_EQ(LimparAcentuacao(QString("Ação às 5º, ÇÃÜ, Šž")), QString("Acao as 5º, CAU, Sz"));
    EXPECT_EQ(LimparString(QString("  Rua \r\n  XV   de  Novembro ")), QString("Rua XV de Novembro"));
    // Only the digits 0 to 9 count; the Arabic digit is dropped like a letter. The optional second
    // argument is the answer when no digit is left.
    EXPECT_EQ(LimparStrToInteger(QString("12.345-٣x6")), QString("123456"));
    EXPECT_EQ(LimparStrToInteger(QString("s/n"), QString("0")), QString("0"));
    EXPECT_EQ(LimparStrToAlphaNumeric(QString("São João, 5"), {}, QString(" ")), QString("Sao Joao 5"));
    // A minus at the end, as on some statements, moves to the front.
    EXPECT_EQ(LimparStrToNumber(QString("R$ 1.234,56-")), QString("-1.234,56"));
    EXPECT_EQ(RemoverZerosAEsquerda(QString("000")), QString("0"));
    // The last zero before the comma has to stay.
    EXPECT_EQ(RemoverZerosAEsquerda(QString("000,05")), QString("0,05"));
    EXPECT_EQ(PegarValidIdent(QString("act Relação 1.nrw")), QString("actRelacao1nrw"));
}

TEST(Textos, PiecesAndLists)
{
    QString lista;
    // Empty pieces add neither text nor separator, so the list gets no doubled or leading ";".
    for (const char *parte : {"a", "", "b"})
        Add(lista, parte, ";");
    EXPECT_EQ(lista, "a;b");
    EXPECT_EQ(TemDados(" and ", "x = 1", ""), " and x = 1");
    EXPECT_EQ(TemDados(" and ", "", ")"), "");
    // Empty pieces between separators are kept, even the last one, but an empty text gives no
    // piece at all.
    EXPECT_EQ(StrToStrArray("a;;b;", ";"), QStringList({"a", "", "b", ""}));
    EXPECT_TRUE(StrToStrArray("", ";").isEmpty());
    EXPECT_THROW(StrToIntArray("1;x", ";"), EConvertError);

    QString chave = "A;B";
    // Takes the piece and its separator out of chave, so repeated calls walk through the text
    // until it is empty.
    EXPECT_EQ(PegarProximoToken(chave, ";"), "A");
    EXPECT_EQ(PegarProximoToken(chave, ";"), "B");
    EXPECT_TRUE(chave.isEmpty());
    EXPECT_EQ(PegarAnteriorToken("Rua X - Centro", " - "), "Rua X");

    QString xml = "<l><n>1</n><n>2</n></l>";
    EXPECT_EQ(PegarTextoEntre(xml, "<n>", "</n>"), "<n>1</n>");
    // Returns the same text as the call before, marks included, but also removes it from xml.
    // Marks that occur in the wrong order yield nothing.
    EXPECT_EQ(RecortarEntre(xml, "<n>", "</n>"), "<n>1</n>");
    EXPECT_EQ(xml, "<l><n>2</n></l>");
    EXPECT_EQ(RecortarEntre(xml, "</l>", "<l>"), "");
    // Positions count from 0 and the end is excluded: 1 to 3 takes the characters at 1 and 2.
    EXPECT_EQ(CopiarEntre("abcdef", 1, 3), "bc");
    EXPECT_EQ(CopiarEntre("abcdef", 3, 3), "");
}

TEST(Textos, NamesAndLines)
{
    EXPECT_EQ(CapitalizeCaption(QString("água e ESGOTO/gás|luz|")), QString("Água E ESGOTO/Gás|Luz|"));
    EXPECT_EQ(Capitalize(QString("JOÃO DA SILVA")), QString("João da Silva"));
    EXPECT_EQ(WordWrapString("Imobiliaria Sol Nascente", 12), "Imobiliaria\r\nSol Nascente");
    // A word longer than the width is cut into pieces, and line breaks already in the text are
    // kept, including the empty line.
    EXPECT_EQ(WordWrapString("abcdefgh ij\n\nk", 3), "abc\r\ndef\r\ngh\r\nij\r\n\r\nk");
    // Codes are compared with each other and not with fixed texts, so the coding may change as
    // long as words that sound alike still agree.
    EXPECT_EQ(CodiFonPT_BR(QString("Luiz Souza")), CodiFonPT_BR(QString("luís  sousa")));
    EXPECT_EQ(CodiFonPT_BR(QString("Conceição")), CodiFonPT_BR(QString("Conseissão")));
    EXPECT_TRUE(CodiFonPT_BR(QString("Rua Philadélfia, 1100")).contains(CodiFonPT_BR(QString("Filadelfia"))));
    // Repeated digits must not be merged as doubled letters are, or house numbers would be
    // confused.
    EXPECT_NE(CodiFonPT_BR(QString("Rua 11")), CodiFonPT_BR(QString("Rua 1")));
}

TEST(Textos, ValuesInAModelAreNeverReadAsPlaceholders)
{
    EXPECT_EQ(Format("%s = %d", {"%s", 7}), "%s = 7");
    // A placeholder without an index continues after the last one used: after %0 comes argument 1,
    // "b".
    EXPECT_EQ(Format("%1:s %0:S %s", {"a", "b"}), "b a b");
    EXPECT_EQ(Format("100%% de R$ %f, like '%'", {-0.014}), "100% de R$ -0,01, like '%'");
    EXPECT_THROW(Format("%s %s", {"a"}), Exception);
}
