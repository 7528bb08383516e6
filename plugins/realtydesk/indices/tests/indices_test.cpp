/*
 * Checks the accumulated rates by entering them through the index form and reading INDICEVALOR
 * directly. SetUp opens one index and its detail; Taxa adds a month and Gravado reads a period
 * back.
 */
#include "nDateUtil.h"
#include "nNoCadastro.h"

namespace {

class Indices : public NoCadastro {
protected:
    void SetUp() override
    {
        NoCadastro::SetUp();
        indices = &Abrir("TnMobDMINDICEREAJUST");
        ASSERT_EQ(Incluir(*indices, {{"DSINDICEREAJUST", "IGP-M"}}), "");
        meses = &Aba(*indices, "TnMobDMINDICEVALOR");
    }
    /// Months are counted from November 2024.
    static TDateTime Mes(int numero) { return IncMonth(EncodeDate(2024, 11, 1), numero); }
    // The 15th is entered while Gravado looks for the 1st, so a reading also proves that the date
    // was moved.
    void Taxa(int mes, const Variant &taxa) const { ASSERT_EQ(Incluir(*meses, {{"MES", Mes(mes) + 14}, {"MENSAL", taxa}}), ""); }
    static double Gravado(const QString &periodo, int mes)
    {
        return Valor("select " + periodo + " from INDICEVALOR where MES = ?", {Mes(mes)}).AsFloat();
    }

    TnDMClientDataSet *indices, *meses;
};

}

TEST_F(Indices, AccumulateOverEachPeriodThatHasAllItsMonths)
{
    // The later month goes in first, so its 1.01 × 1.02 = 1.0302 appears only if adding the
    // earlier one recomputes it.
    Taxa(1, 2);
    Taxa(0, 1);
    EXPECT_EQ(meses->Campo("MENSAL").AsFloat(), 1) << "the cursor stays";
    EXPECT_EQ(Linhas(*meses, "BIMESTRAL;TRIMESTRAL"), "3,0200|0,0000; 0,0000|0,0000");
    EXPECT_EQ(Gravado("BIMESTRAL", 1), 3.02);
    for (int mes = 2; mes < 12; ++mes)
        Taxa(mes, 1);
    for (const auto &[periodo, valor] :
         {std::pair{"BIMESTRAL", 2.01}, {"TRIMESTRAL", 3.0301}, {"QUADRIMESTRAL", 4.060401}, {"SEMESTRAL", 6.152015}, {"ANUAL", 13.798171}})
        EXPECT_EQ(Gravado(periodo, 11), valor) << periodo;
    // Month 10 has just eleven months behind it, counting itself, from 0 to 10.
    EXPECT_EQ(Gravado("ANUAL", 10), 0);
    // Month 8 lies outside the three months ending at 11 but inside the four.
    ASSERT_TRUE(meses->nClientDataSet.Locate("MES", Mes(8)));
    meses->nClientDataSet.Delete();
    EXPECT_EQ(Gravado("TRIMESTRAL", 11), 3.0301);
    EXPECT_EQ(Gravado("QUADRIMESTRAL", 11) + Gravado("ANUAL", 11), 0);
}

TEST_F(Indices, FollowACorrectedMonthOrRate)
{
    Taxa(0, 1.2345);
    Taxa(2, 0.1);
    ASSERT_EQ(Alterar(*meses, {{"MES", Mes(1)}}), "");
    EXPECT_EQ(Gravado("BIMESTRAL", 1), 1.335735) << "1.3357345 has its half";
    // 1.012345 × 0.98 = 0.9920981, a fall of 0.79019 per cent.
    ASSERT_EQ(Alterar(*meses, {{"MENSAL", -2}}), "");
    EXPECT_EQ(meses->Campo("BIMESTRAL").AsFloat(), -0.79019);
    ASSERT_EQ(Alterar(*meses, {{"MENSAL", {}}}), "");
    EXPECT_EQ(Gravado("BIMESTRAL", 1), 0);
}

TEST_F(Indices, HaveOneRateForAMonth)
{
    Taxa(0, 1);
    EXPECT_EQ(Incluir(*meses, {{"MES", Mes(0) + 3}, {"MENSAL", 7}}), "MES O índice já tem uma taxa para este mês.");
    EXPECT_EQ(Incluir(*meses, {{"MES", Mes(1)}, {"MENSAL", 7}}) + Alterar(*meses, {{"MENSAL", 8}}), "");
    EXPECT_FALSE(meses->EdEnabledField("ANUAL"));
}

TEST_F(Indices, KeepToTheirOwnMonths)
{
    Taxa(0, 1);
    ASSERT_EQ(Incluir(*indices, {{"DSINDICEREAJUST", "INPC"}}), "");
    Taxa(1, 2);
    // Month 0 belongs to the other index, so month 1 has no pair here.
    EXPECT_EQ(Linhas(*meses, "SEQ;BIMESTRAL"), "1|0,0000");
}
