/*
 * Checks the computed Easter dates and then the filling of a year through the button, with the
 * year and "Sim" as prepared answers. The tests store holidays for one or two earlier years,
 * create the next year and look at which name stands on which date. Carnival falls on 21/02/2023,
 * 13/02/2024 and 04/03/2025, and most of the expected dates are counted from there.
 */
#include "nCalendario.h"
#include "nNoCadastro.h"

namespace {

class Feriados : public NoCadastro {
protected:
    static void Guardar(TDateTime data, const char *nome)
    {
        // ASSERT returns from the function, which is why Guardar has to be void.
        ASSERT_EQ(Incluir(Abrir("TnMobDMFERIADO"), {{"DATAFERIADO", data}, {"NOMEFERIADO", nome}}), "");
    }
    /// The last thing that the person was told or asked.
    static QString Criar(const QString &ano)
    {
        const TnRespostas respostas{ano, "Sim"};
        const QString recusa = Clicar(Abrir("TnMobDMFERIADO"), "Criar Feriados");
        // After a success this is the confirmation, or the warning if days were refused.
        return recusa.isEmpty() ? respostas.Perguntas.back() : recusa;
    }
    static QString Em2025(int mes, int dia)
    {
        // A date without a row gives an empty string, which shows as a gap in the joined results
        // below.
        return Valor("select NOMEFERIADO from FERIADO where DATAFERIADO = ?", {EncodeDate(2025, mes, dia)}).AsString();
    }
};

}

TEST(Calendario, KnowsEaster)
{
    // 2285 and 2038 have the earliest and latest Easter possible, 22 March and 25 April. 1954 and
    // 1981 are the years in which the simple form of Gauss's rule comes out a week late.
    for (const auto &[ano, mes, dia] :
         {std::tuple{1913, 3, 23}, {1954, 4, 18}, {1981, 4, 19}, {2000, 4, 23}, {2024, 3, 31}, {2038, 4, 25}, {2285, 3, 22}})
        EXPECT_EQ(TCalendario::PegaFeriados(ano)[2].Data, EncodeDate(ano, mes, dia)) << ano;
}

TEST_F(Feriados, OfAYearAreAddedOnce)
{
    for (const auto &[ano, recusa] :
         {std::pair{"1899", "Somente datas acima de 1900"}, {"x", "Somente datas acima de 1900"}, {"19999", "Data invalida"}})
        EXPECT_EQ(Criar(ano), recusa);
    // The second round finds each day stored with the same name, so it inserts nothing and gives
    // no warning.
    for (int vez = 0; vez < 2; ++vez) {
        EXPECT_EQ(Criar("2.025"), "Deseja incluir os feriados para o ano de 2025?");
        EXPECT_EQ(Linhas(Abrir("TnMobDMFERIADO"), "DATAFERIADO").remove("/2025"),
                  "01/01; 04/03; 18/04; 20/04; 21/04; 01/05; 19/06; 07/09; 12/10; 02/11; 15/11; 20/11; 25/12");
    }
    Criar("2023");
    // The fixed days depend on the year: 20/11 is there in 2025 but not in 2023.
    EXPECT_EQ(Valor("select count(*) from FERIADO where DATAFERIADO = '2023-11-20'").AsInteger(), 0);
}

TEST_F(Feriados, OfThePlaceAndOwnNamesComeAgain)
{
    // Renames the national day of the same date.
    Guardar(EncodeDate(2024, 1, 1), "Confraternização");
    // Moves to 04/03/2025, so 13/02/2025 stays empty.
    Guardar(EncodeDate(2024, 2, 13), "CARNAVAL");
    Guardar(EncodeDate(2024, 2, 29), "Padroeiro");
    // Already holds the date in the year to be filled, so the national day is refused and named in
    // the warning.
    Guardar(EncodeDate(2025, 5, 1), "Trabalhador");
    EXPECT_EQ(Criar("2025"), "Houve problemas ao inserir os feriados, verifique o(s) seguinte(s): \rData: 01/05/2025 - Dia do Trabalho");
    EXPECT_EQ(QStringList({Em2025(1, 1), Em2025(2, 13), Em2025(2, 28), Em2025(5, 1), Em2025(12, 25)}).join('|'),
              "Confraternização||Padroeiro|Trabalhador|Natal");
}

TEST_F(Feriados, ADayOfThePlaceStaysWhereItMeetsOneThatMoves)
{
    // The first year of an office.
    Guardar(EncodeDate(2025, 6, 19), "Padroeira");
    // The day meets Corpus Christi of 2025, but there are no rows for 2024 to show that it moved,
    // so it keeps 19/06.
    Criar("2026");
    EXPECT_EQ(Valor("select NOMEFERIADO from FERIADO where DATAFERIADO = '2026-06-19'").AsString(), "Padroeira");

    // Carnival Monday met a day of the town last year.
    for (const auto &[data, nome] : {std::pair{EncodeDate(2023, 2, 20), "Segunda de Carnaval"},
                                     {EncodeDate(2023, 2, 12), "Fundação da Cidade"},
                                     {EncodeDate(2024, 2, 12), "Fundação da Cidade"}})
        Guardar(data, nome);
    // Removes both filled years, so that 2025 is made again from the rows of 2023 and 2024 alone.
    Executar("delete from FERIADO where DATAFERIADO >= '2025-01-01'");
    Criar("2025");
    // Monday has no row in 2024 because the town's day held 12/02. It is taken from 2023, a day
    // before Carnival, and comes out on 03/03.
    EXPECT_EQ(QStringList({Em2025(2, 12), Em2025(3, 3), Em2025(3, 4)}).join('|'), "Fundação da Cidade|Segunda de Carnaval|Carnaval");
}

TEST_F(Feriados, MoveWithEasterUnderAnyName)
{
    // Shows that the 30/05 was there before it met Corpus Christi in 2024, so it stays. It also
    // gives 2023 a row, without which "Terça Gorda" couldn't be recognised as moving.
    Guardar(EncodeDate(2023, 5, 30), "Aniversário da Cidade");
    for (const auto &[mes, dia, nome] : {std::tuple{2, 12, "Carnaval"},
                                         {2, 13, "Terça Gorda"},
                                         {2, 14, "Quarta-feira de Cinzas"},
                                         {2, 21, "Terça de Carnaval"}, // of 2023
                                         {3, 29, "Paixão de Cristo"},
                                         {5, 30, "Aniversário da Cidade"}})
        Guardar(EncodeDate(2024, mes, dia), nome);
    // No warning follows, so no two of the created days compete for a date. "Terça de Carnaval"
    // lies 8 days after Carnival of 2024 and is left out.
    EXPECT_EQ(Criar("2025"), "Deseja incluir os feriados para o ano de 2025?");
    EXPECT_EQ(Valor("select list(NOMEFERIADO, '; ') from (select NOMEFERIADO from FERIADO where DATAFERIADO between '2025-02-01' and "
                    "'2025-06-30' order by DATAFERIADO)")
                  .AsString(),
              "Carnaval; Terça Gorda; Quarta-feira de Cinzas; Paixão de Cristo; Páscoa; Tiradentes; Dia do Trabalho; "
              "Aniversário da Cidade; Corpus Christi");
    // Pins the dates behind the names: one day before Carnival, one after, 45 after, and the local
    // day unmoved.
    EXPECT_EQ(QStringList({Em2025(3, 3), Em2025(3, 5), Em2025(4, 18), Em2025(5, 30)}).join('|'),
              "Carnaval|Quarta-feira de Cinzas|Paixão de Cristo|Aniversário da Cidade");
}
