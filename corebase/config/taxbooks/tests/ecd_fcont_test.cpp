/*
 * Checks the ECD option, the nature of accounts and the FCONT option against rows that each test
 * inserts. The objects from ControleSPEDContabil and UtilFCONT are shared, so a test sets their
 * company and date before it asks. The checks also cover what is remembered between questions,
 * which makes the order of the statements matter.
 */
#include "nContabilDeTeste.h"
#include "nUtilFCONT.h"
#include "nUtilSPEDContabil_U.h"

using namespace nUtilSPEDContabil_U;
using DigitalBooks = ContabilDeTeste;

TEST_F(DigitalBooks, TheLatestOptionOfTheKindAnswersWithItsEstablishments)
{
    Incluir("OPCAOSPEDCTB", "CODIGOEMPRESA, DATAOPCAO, TIPOESCRITURACAO", {{1, Dia("01/01/2015"), 1}, {1, Dia("01/01/2019"), 2}});
    Incluir("OPCAOSPEDCTBDET", "CODIGOEMPRESA, DATAOPCAO, CODIGOESTAB, BLOQUEARLCTO, FORMAGERACAODRE",
            {{1, Dia("01/01/2015"), 1, 0, 1}, {1, Dia("01/01/2019"), 1, 0, 1}, {1, Dia("01/01/2019"), 2, 1, 2}});
    auto &ecd = ControleSPEDContabil();
    TOpcaoSPED &opcao = ecd.DadosOpcao();
    // Company, day and kind asked, then the kind and number of establishments expected, with -1
    // for no option. Asking for teCentralizada on 01/01/2019 goes past that day's option of kind 2
    // to the one of 2015. The last case must stay last, as the lines after the loop use its two
    // establishments.
    const std::tuple<int, const char *, TTipoEscrituracao, int, size_t> casos[] = {
        {1, "31/12/2014", teAmbos, -1, 0},       {1, "31/12/2018", teAmbos, 1, 1},  {1, "31/12/2018", teDescentralizada, -1, 0},
        {1, "01/01/2019", teCentralizada, 1, 1}, {2, "01/01/2019", teAmbos, -1, 0}, {1, "01/01/2019", teAmbos, 2, 2}};
    for (const auto &[empresa, dia, procurado, tipo, estabs] : casos) {
        ecd.CodigoEmpresa = empresa;
        ecd.DataFinal = Dia(dia);
        ecd.TipoEscrituracao = procurado;
        EXPECT_EQ(ecd.EhOptanteSPEDContabil(), tipo > 0) << dia;
        EXPECT_EQ(std::pair(opcao.TipoEscrituracao, opcao.LstOpcaoSPEDDet.size()), std::pair(tipo, estabs)) << dia;
    }
    EXPECT_TRUE(opcao.GetItemDet(2)->BloquearLcto);
    // BloquearLcto isn't given, so it falls from true to false, while the 9 for FormaGeracaoDRE is
    // dropped and the stored 2 stays.
    opcao.Update({.CodigoEstab = 2, .FormaGeracaoDRE = 9});
    opcao.Delete(1);
    EXPECT_EQ(std::tuple(opcao.GetItem(1), opcao.GetItemDet(2)->BloquearLcto, opcao.GetItemDet(2)->FormaGeracaoDRE),
              std::tuple(-1, false, 2));

    Executar("delete from OPCAOSPEDCTB");
    // The delete alone doesn't change the answer to a repeated question; it takes LimparChaveOld
    // to have the table read again.
    EXPECT_TRUE(ecd.EhOptanteSPEDContabil());
    ecd.LimparChaveOld();
    EXPECT_FALSE(ecd.EhOptanteSPEDContabil());
}

TEST_F(DigitalBooks, AnAccountHasTheNatureOfASyntheticAncestor)
{
    Incluir("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA",
            {{1, 1, "1.1", 1}, {1, 2, "2.1", 1}, {1, 3, "3.1", 2}, {2, 4, "4", 1}});
    Incluir("DEFPLANOESPEC", "CODIGOEMPRESA, CONTACTB, TIPOCONTA", {{1, 1, 5}, {1, 2, 6}, {1, 3, 5}, {2, 4, 5}});
    TnContasPorNatureza contas(1, 5);
    EXPECT_TRUE(contas.TemClassifAncestral("1.1.01.002"));
    // In turn: not below "1.1" by level, of nature 6, not synthetic, of company 2, and empty.
    for (const char *outra : {"1.10", "2.1", "3.1", "4", ""})
        EXPECT_FALSE(contas.TemClassifAncestral(outra)) << outra;
}

TEST_F(DigitalBooks, AnFCONTOptionHoldsForItsYearAndNotesItsFile)
{
    Incluir("OPCAOFCONT", "CODIGOEMPRESA, DATAOPCAO, SALDOINICIALT3, UTILIZACENTCUSTO",
            {{1, Dia("01/06/2019"), 1, 0}, {1, Dia("01/06/2020"), 12.5, 1}, {2, Dia("01/06/2020"), 1, 0}});
    auto &fcont = nUtilFCONT::UtilFCONT();
    fcont.CodigoEmpresa = 1;
    // The option is dated 01/06/2020, later than the day asked: the year decides.
    ASSERT_TRUE(fcont.ProcurarOpcao(Dia("15/03/2020")));
    EXPECT_EQ(std::pair(fcont.SaldoInicialT3, fcont.UtilizaCentroCusto), std::pair(12.5, true));
    fcont.AtualizarInfoGeracao();
    EXPECT_FALSE(fcont.ProcurarOpcao(Dia("01/01/2021")));
    EXPECT_EQ(fcont.SaldoInicialT3, 0);
    // This call follows a search that found nothing, and the query below still expects the single
    // row marked by the first call.
    fcont.AtualizarInfoGeracao();
    EXPECT_EQ(Linhas("select CODIGOEMPRESA, DATAOPCAO from OPCAOFCONT where DATAHORAGER is not null"), "1 01/06/2020");
}
