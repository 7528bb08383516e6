/*
 * Checks month arithmetic, the splitting of a span into periods, quotation dates, dates written
 * and read by mask, and durations as text. Most cases are fixed dates built by D, which takes the
 * day first.
 */
#include "nDateUtil.h"
#include "nExcecoes.h"
#include <gtest/gtest.h>

namespace {
TDateTime D(int dia, int mes, int ano) { return EncodeDate(ano, mes, dia); }
}

TEST(Meses, AShorterMonthEndsTheStep)
{
    EXPECT_EQ(IncMonth(D(31, 1, 2024)), D(29, 2, 2024));
    // Thirteen months back from March 2024 is February 2023, where day 31 becomes 28.
    EXPECT_EQ(IncMonth(D(31, 3, 2024), -13), D(28, 2, 2023));
    EXPECT_EQ(IncMonth(EncodeDateTime(2024, 12, 15, 8, 30, 0), 1), EncodeDateTime(2025, 1, 15, 8, 30, 0));
    EXPECT_EQ(EndOfTheMonth(D(5, 2, 2024)), EncodeDateTime(2024, 2, 29, 23, 59, 59, 999));
    // The next month would fall in year 10000, so finding the end must not depend on that month
    // being representable.
    EXPECT_EQ(EndOfTheMonth(D(31, 12, 9999)).Data(), D(31, 12, 9999));
    EXPECT_EQ(StartOfTheMonth(EndOfTheMonth(D(5, 2, 2024))), D(1, 2, 2024));
}

TEST(Meses, TwoWaysToCountThem)
{
    // MonthsBetween counts the calendar months touched, both ends included and in either order.
    // MesesEntreDataInicialEFinal counts the changes of month with a sign, so 31 December to 1
    // January is 1.
    EXPECT_EQ(MonthsBetween(D(1, 1, 2024), D(31, 3, 2024)), 3);
    EXPECT_EQ(MonthsBetween(D(1, 2, 2025), D(1, 12, 2024)), 3);
    EXPECT_EQ(MesesEntreDataInicialEFinal(D(1, 1, 2024), D(31, 1, 2024)), 0);
    EXPECT_EQ(MesesEntreDataInicialEFinal(D(31, 12, 2023), D(1, 1, 2024)), 1);
    EXPECT_EQ(MesesEntreDataInicialEFinal(D(1, 3, 2024), D(1, 1, 2024)), -2);
    EXPECT_EQ(DaysBetween(EncodeDateTime(2024, 1, 2, 12, 0, 0), D(1, 1, 2024)), 1);
}

TEST(Periodos, TheySpanTheDates)
{
    const struct {
        int periodicidade;
        // Days on which the periods from 5 February to 3 March 2024 start. The first begins on the
        // 5th, wherever that falls, and later ones follow the calendar, with weeks starting on
        // Sunday (11, 18, 25, 3).
        std::vector<int> inicios;
    } casos[] = {{nprDecendial, {5, 11, 21, 1}}, {nprQuinzenal, {5, 16, 1}}, {nprMensal, {5, 1}}, {nprSemanal, {5, 11, 18, 25, 3}}};
    for (const auto &caso : casos) {
        const auto periodos = GerarDataPeriodo(D(5, 2, 2024), D(3, 3, 2024), caso.periodicidade);
        std::vector<int> inicios;
        for (size_t i = 0; i < periodos.size(); ++i) {
            inicios.push_back(DayOf(periodos[i].DataInicial));
            // Each period ends the day before the next one starts and the last ends on 3 March,
            // which leaves neither gap nor overlap.
            EXPECT_EQ(periodos[i].DataFinal + 1, i + 1 < periodos.size() ? periodos[i + 1].DataInicial : D(4, 3, 2024));
        }
        EXPECT_EQ(inicios, caso.inicios) << caso.periodicidade;
    }
    EXPECT_EQ(GerarQtdePeriodo(D(1, 1, 2024), D(1, 3, 2024), nprMensal), 3);
    EXPECT_THROW(GerarQtdePeriodo(D(1, 1, 2024), D(1, 3, 2024), 4), Exception);
}

TEST(Periodos, QuotationsAreDatedAtTheStartOfTheirPeriod)
{
    const struct {
        int tipo;
        // Start of the period that holds 17 August, and start of the one after. Type 5 goes by
        // four months, so May to August gives 1 May and 1 September.
        TDateTime vigente, proxima;
    } casos[] = {{0, D(17, 8, 2024), D(18, 8, 2024)}, {1, D(17, 8, 2024), D(18, 8, 2024)}, {2, D(1, 8, 2024), D(1, 9, 2024)},
                 {3, D(1, 7, 2024), D(1, 9, 2024)},   {4, D(1, 7, 2024), D(1, 10, 2024)},  {5, D(1, 5, 2024), D(1, 9, 2024)},
                 {6, D(1, 7, 2024), D(1, 1, 2025)},   {7, D(1, 1, 2024), D(1, 1, 2025)}};
    for (const auto &caso : casos) {
        EXPECT_EQ(RetornaDataValidaCotacao(caso.tipo, D(17, 8, 2024)), caso.vigente) << caso.tipo;
        EXPECT_EQ(RetornaProximaDataCotacao(caso.tipo, D(17, 8, 2024)), caso.proxima) << caso.tipo;
    }
}

TEST(DatasEmTexto, Masks)
{
    const TDateTime momento = EncodeDateTime(2024, 3, 9, 8, 5, 7, 42);
    const struct {
        // After an hour mm means minutes, elsewhere the month, so ddmmyyyyhhmmss gives 03 first
        // and 05 later; nn gives minutes.
        const char *mascara, *texto;
    } casos[] = {{"dd/mm/yyyy", "09/03/2024"},
                 {"YYYYMMDDHHNNSS", "20240309080507"},
                 {"hh:mm", "08:05"},
                 {"ddmmyyyyhhmmss", "09032024080507"},
                 {"ddmmyyyyhhnnsszzz", "09032024080507042"},
                 {"d/m/yy", "9/3/24"},
                 {"dd/mm/yyyy - dddd", "09/03/2024 - sábado"},
                 {"dd 'de' mmmm 'de' yyyy", "09 de março de 2024"},
                 {"mmm/yyyy", "mar/2024"},
                 {"** dd/mm/yyyy hh:nn:ss **", "** 09/03/2024 08:05:07 **"}};
    for (const auto &caso : casos)
        EXPECT_EQ(FormatDateTime(caso.mascara, momento), QString::fromUtf8(caso.texto));
    EXPECT_EQ(FormatDateTime("dd/mm/yyyy hh:nn", {}), "") << "nothing happens in 1899";
    EXPECT_EQ(FormatDateTime("hh:nn", {}), "00:00");

    // The zone behind the date is passed over, while the extra digit of 2024-03-091 below is
    // refused.
    EXPECT_EQ(nStrToDateFmt("yyyy-mm-dd", "2024-03-09-03:00"), D(9, 3, 2024));
    EXPECT_EQ(nStrToDateFmt("yyyy-mm-ddThh:mm:ss", "2024-03-09T08:05:07"), EncodeDateTime(2024, 3, 9, 8, 5, 7));
    EXPECT_EQ(nStrToDateFmt("ddmmyy", "090399"), D(9, 3, 1999));
    EXPECT_EQ(nStrToDateFmt("d/m/yyyy", "9/3/2024"), D(9, 3, 2024));
    for (const char *texto : {"2024/03/09", "2024-02-30", "09-03-2024", "", "2024-03-091"})
        EXPECT_THROW(nStrToDateFmt("yyyy-mm-dd", texto), EConvertError) << texto;
    EXPECT_EQ(RecuperarData("20240309120000[-3:BRT]"), D(9, 3, 2024));
    EXPECT_TRUE(RecuperarData("amanhã").Vazia());
    EXPECT_EQ(StrToDateDef("31/02/2024", D(1, 1, 2024)), D(1, 1, 2024));
}

TEST(DatasEmTexto, DurationsGoBeyondADay)
{
    EXPECT_EQ(ConverteMinutoEmHoraStr(13200, "%h:%mm"), "220:00");
    EXPECT_EQ(ConverteMinutoEmHoraStr(-65), "-01:05");
    EXPECT_EQ(ConverteSegundoEmHoraStr(443045, "%hhhhh:%mm:%ss"), "123:04:05");
    TnTempo inicio = TempoInicio();
    // Moves the start back by 3725 seconds, which is 1 h 2 min 5 s, instead of waiting.
    inicio.Nanossegundos -= 3'725'000'000'000;
    EXPECT_EQ(TempoFinal(inicio), "01:02:05");
}
