/*
 * Checks which freight modalities are offered and how their codes are translated on the way in and
 * out, both of which depend on the document's date.
 */
#include "nFisLctoFisControleModalidadeFrete_U.h"
#include <gtest/gtest.h>

using Frete = nFisLctoFisControleModalidadeFrete_U::TnFisControleModalidadeFrete;

TEST(Freight, OwnTransportExistsSince2018AndOnlyOnInvoices)
{
    const TDateTime novo = EncodeDate(2018, 1, 1);
    EXPECT_EQ(Frete::GetListaModalidade(novo, "55").size(), 6u);
    EXPECT_EQ(Frete::GetListaModalidade(novo, "57").size(), 4u);
    EXPECT_EQ(Frete::GetListaModalidade(novo - 1, "55").back().MontarDescricaoModalidadeComboxBox(), "Sem Frete=9");
}

TEST(Freight, CodesGoBothWaysByYear)
{
    // Each row has the year, the incoming code, the one stored and the one sent out again. In 2012
    // a 0 is stored as 1 and goes out as 0. Where the year has no match the code becomes 9 and
    // can't be recovered, as with 3 in 2017.
    for (const auto &[ano, codigo, gravado, volta] : {std::array{2011, 3, 3, 3},
                                                      {2012, 0, 1, 0},
                                                      {2017, 2, 0, 2},
                                                      {2017, 3, 9, 9},
                                                      {2018, 1, 2, 1},
                                                      {2018, 4, 4, 4},
                                                      {2018, 7, 9, 9}}) {
        EXPECT_EQ(Frete::GetModFreteImportarConformeAno(codigo, EncodeDate(ano, 1, 1)), gravado);
        EXPECT_EQ(Frete::GetModFreteExportarConformeAno(QString::number(gravado), EncodeDate(ano, 1, 1)), volta);
    }
    EXPECT_EQ(Frete::GetModFreteImportarConformeAno("x", EncodeDate(2020, 1, 1)), 9);
    // This change falls in the middle of a year, so the day has to be compared here and not just
    // the year.
    EXPECT_EQ(Frete::GetModFreteConformeFormaPgtoCTE(1, EncodeDate(2012, 6, 30)), 1);
    EXPECT_EQ(Frete::GetModFreteConformeFormaPgtoCTE(1, EncodeDate(2012, 7, 1)), 2);
    EXPECT_EQ(Frete::GetModFreteVersaoCTE3_00(3), 2);
    EXPECT_EQ(Frete::GetModFreteVersaoCTE3_00(4), 9);
}
