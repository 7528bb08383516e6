/*
 * Checks the ISSQN options against rows that adopt the tax and leave it again. The cases ask on
 * both sides of each change, because the date of an option and the getters differ on the day of an
 * exit. They also cover values left untouched, rows of several establishments and reading again
 * after a refresh.
 */
#include "nOpcoesDeTeste.h"
#include "nUtilISSQN_U.h"

using namespace nUtilISSQN_U;
using ISSQN = OpcoesDeTeste;

TEST_F(ISSQN, OnTheDayOfTheExitTheOptionIsFoundButNoLongerHolds)
{
    Optar("ISSQN", "01/01/2020", 1, {{"ALIQISSQN", 2.5}, {"CONTROLARECEBIMENTO", 2}, {"DETALHARNF", 1}, {"ENTRADARETIDA", 3}});
    // The 5 belongs to the exit, and no getter may return it: from this day on the rate is 0.
    Optar("ISSQN", "01/06/2020", 0, {{"ALIQISSQN", 5}});
    // Establishment 2 has an exit and nothing else, for the rule of the only row.
    Optar("ISSQN", "01/02/2020", 0, {{"CODIGOESTAB", 2}});
    auto &iss = Do(ControleISSQN());
    // The question's date, the option's date expected and whether the getters see an adoption. On
    // 01/06/2020 the two part: the exit counts for the getters at once, for ProcurarDataOpcao from
    // the next day.
    for (const auto &[data, opcao, optante] : {std::tuple{"31/12/2019", "", false},
                                               {"15/03/2020", "01/01/2020", true},
                                               {"01/06/2020", "01/01/2020", false},
                                               {"01/07/2020", "", false}}) {
        SCOPED_TRACE(data);
        EXPECT_EQ(iss.ProcurarDataOpcao(Dia(data)), Dia(opcao));
        EXPECT_EQ(iss.DetalharNF(Dia(data)), optante);
        EXPECT_EQ(iss.EhOptanteISSQN(Dia(data)), optante);
        EXPECT_EQ(iss.ControlaRecebimento(Dia(data)), optante);
        EXPECT_EQ(iss.GetAliqISSQN(Dia(data)), optante ? 2.5 : 0);
        EXPECT_EQ(iss.ApuracaoEntradaRetida(Dia(data)), optante ? 3 : 1);
    }
    // The only row up to the date gives its date although it is an exit; EhOptanteISSQN still says
    // no.
    EXPECT_EQ(Do(iss, 2).ProcurarDataOpcao(Dia("15/03/2020")), Dia("01/02/2020"));
    EXPECT_FALSE(iss.EhOptanteISSQN(Dia("15/03/2020")));
}

TEST_F(ISSQN, APeriodWithItsValues)
{
    Optar("ISSQN", "01/01/2020", 1,
          {{"CODIGOIMPOSTO", 10}, {"VARIACAOIMPOSTO", 1}, {"REGIMEESTIMAFIXA", "1"}, {"VALORREGIMEESTIMAFIXA", 300}});
    Optar("ISSQN", "01/06/2020", 0);
    Optar("ISSQN", "01/09/2020", 1, {{"CODIGOIMPOSTO", 20}, {"VALORREGIMEESTIMAFIXA", 400}});
    auto &iss = Do(ControleISSQN());
    iss.DataInicial = Dia("01/03/2020");
    iss.DataFinal = Dia("31/12/2020");
    // The adoption of 01/01 lies before DataInicial and would answer only if none came later.
    EXPECT_EQ(iss.PegarDataOpcaoInicial(), Dia("01/09/2020"));
    EXPECT_EQ(iss.PegarDataOpcaoFinal(), Dia("01/06/2020"));
    // Expected tax and estimate. Before the first row both stay -1, after the exit both become 0,
    // and in October the 400 is dropped because that option has no fixed estimate.
    for (const auto &[data, esperado, estimativa] :
         {std::tuple{"01/12/2019", -1, -1}, {"01/03/2020", 10, 300}, {"01/07/2020", 0, 0}, {"01/10/2020", 20, 0}}) {
        int64_t imposto = -1, variacao = -1, moeda = -1;
        bool fixa = false;
        double valor = -1;
        EXPECT_EQ(iss.ProcurarDataOpcao(Dia(data), imposto, variacao), iss.ProcurarDataOpcao(Dia(data), fixa, valor, moeda));
        EXPECT_EQ(imposto, esperado) << data;
        EXPECT_EQ(valor, estimativa) << data;
    }
}

TEST_F(ISSQN, TheConfigurationOfAnOptionIsThatOfTheEstablishment)
{
    Optar("ISSQN", "01/01/2020", 1, {{"CODIGOIMPOSTO", 10}});
    Optar("ISSQN", "01/01/2020", 1, {{"CODIGOESTAB", 2}, {"CODIGOIMPOSTO", 20}, {"ENTRADARETIDA", 2}, {"PERIODOAPUISSQN", 2}});
    auto &iss = ControleISSQN();
    // Establishment 3 has no row, so its 0 also shows that nothing of establishment 2 is left
    // over.
    for (const auto &[estab, imposto] : {std::pair{1, 10}, {2, 20}, {3, 0}}) {
        Do(iss, estab).PegarConfigOpcao(Dia("01/01/2020"));
        EXPECT_EQ(iss.CodigoImposto, imposto);
        EXPECT_EQ(iss.GetCodigoImpostoISSQN(Dia("01/01/2020")), imposto);
    }
    // With establishment 0 the rows of both match; both assess the tax, so the answer doesn't
    // depend on which is read.
    Do(iss, 0).PegarConfigOpcao(Dia("01/01/2020"));
    EXPECT_TRUE(iss.ApuraISSQN);

    Executar("update MUNICIPIO set CODIGORAIS = 4209102");
    EXPECT_TRUE(Do(iss, 2).EhExcecaoJoinville(Dia("01/01/2020")));
    EXPECT_FALSE(Do(iss, 1).EhExcecaoJoinville(Dia("01/01/2020")));
    Executar("delete from OPCAOISSQN");
    // Company, establishment and date are those of the last question, so the refresh is what makes
    // the next one read the emptied table.
    iss.Refresh();
    EXPECT_FALSE(iss.EhOptanteISSQN(Dia("01/01/2020")));
}
