#include "nDateUtil.h"
#include "nRecorrencia.h"
#include <gtest/gtest.h>

TEST(Recurrence, GivesTheOccurrencesOfAYear)
{
    const struct {
        const char *Regra, *Primeira, *Em2024;
    } casos[] = {{"M;1;4;", "31/12/2023", "1:31/01 2:29/02 3:31/03"},
                 {"A;1;0;", "29/02/2016", "8:29/02"},
                 {"A;3;0;", "29/02/2016", ""},
                 {"S;2;0;20240115", "04/12/2023", "2:01/01 3:15/01"},
                 {"D;200;0;", "01/01/2014", "19:28/05 20:14/12"},
                 {"D;1;2;", "31/12/2024", "0:31/12"},
                 {"D;1;2;", "01/01/2020", ""}};
    for (const auto &caso : casos) {
        const TnRecorrencia regra = TnRecorrencia::Ler(caso.Regra).value();
        EXPECT_EQ(regra.Texto(), caso.Regra);
        const TDateTime primeira = StrToDateDef(caso.Primeira) + 0.5;
        QStringList achadas;
        for (auto [i, fim] = regra.Entre(primeira, EncodeDate(2024, 1, 1), EncodeDate(2025, 1, 1)); i < fim; ++i)
            achadas << QString("%1:%2").arg(i).arg(FormatDateTime("dd/mm", regra.Inicio(primeira, i)));
        EXPECT_EQ(achadas.join(' ').toStdString(), caso.Em2024) << caso.Regra;
    }
    for (const char *texto : {"", "D;0;0;", "X;1;0;", "D;1"})
        EXPECT_FALSE(TnRecorrencia::Ler(texto)) << texto;
}
