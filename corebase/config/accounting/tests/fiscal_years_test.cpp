/*
 * Checks, against database rows, how a company's accounting periods are opened, zeroed and
 * reopened, and how its IFRS option is read. The fixture gives company 1 three periods in a row,
 * and the tests steer the control through its company and base date before they ask or change
 * anything. Rows are read back by separate queries and compared as text, so an answer merely
 * remembered by the control does not pass. Refusals go through one helper that also demands an
 * unchanged table.
 */
#include "nContabilDeTeste.h"
#include "nUtilControleExercicioSocialCtb_U.h"
#include "nUtilOpcaoIFRS_U.h"

using namespace nUtilControleExercicioSocialCtb_U;
using namespace nUtilOpcaoIFRS_U;

namespace {

class FiscalYears : public ContabilDeTeste {
protected:
    void SetUp() override
    {
        ContabilDeTeste::SetUp();
        // The three periods follow each other without a gap. The open one has an empty final date,
        // which the listings show as "-".
        Periodo("01/01/2019", "31/12/2019", tseFechado);
        Periodo("01/01/2020", "31/12/2020", tseZeramento);
        Periodo("01/01/2021", "", tseAberta);
        anos.SetCodigoEmpresa(1);
        anos.Database = Dia("15/06/2021");
    }
    static void Periodo(const char *de, const char *ate, TSituacaoExercicio situacao)
    {
        Incluir("STATUSEXERCSOCIALCTB", "CODIGOEMPRESA, DATAINICIAL, DATAFINAL, SITUACAO", {{1, Dia(de), Dia(ate), situacao}});
    }
    static QString Periodos()
    {
        // Closed periods are stored as 3 and stay out of this listing, so 2019 is missing from the
        // expected texts; there 2 stands for zeroed and 1 for open.
        return Linhas("select DATAINICIAL, DATAFINAL, SITUACAO from STATUSEXERCSOCIALCTB where SITUACAO <> 3 order by 1");
    }
    /// The action is refused with this text, and no row changes.
    static void Recusado(const char *texto, const std::function<void()> &acao)
    {
        const QString antes = Linhas("select * from STATUSEXERCSOCIALCTB order by 1, 2");
        const std::string erro = ErroDe(acao);
        EXPECT_NE(erro.find(texto), std::string::npos) << erro;
        EXPECT_EQ(Linhas("select * from STATUSEXERCSOCIALCTB order by 1, 2"), antes);
    }
    TControleExercicioSocialCtb anos;
};

}

TEST_F(FiscalYears, ADateLiesInOnePeriod)
{
    for (const auto &[dia, situacao, fim] :
         {std::tuple("15/06/2021", tseAberta, ""), {"31/12/2020", tseZeramento, "31/12/2020"}, {"31/12/2018", tseNenhuma, ""}}) {
        // Half a day is added because a time of day must not push a date out of its period:
        // 31/12/2020 12:00 still belongs to the year that ends on 31/12/2020.
        anos.Database = Dia(dia) + 0.5;
        EXPECT_EQ(std::pair(anos.SituacaoExercicio(), anos.DataFinal()), std::pair(situacao, Dia(fim))) << dia;
    }
    anos.SetCodigoEmpresa(2);
    EXPECT_FALSE(anos.ExistePeriodoEmAberto());
    anos.CriarPeriodoEmAberto(Dia("01/01/2018"), 1);
    // The base date is still 31/12/2018 from the last case of the loop, which lies inside the new
    // period.
    EXPECT_EQ(anos.DataInicial(), Dia("01/01/2018"));
    Recusado("Já existe um período em aberto", [&] { anos.CriarPeriodoEmAberto(Dia("01/01/2022"), 1); });
    anos.Database = {};
    Recusado("Informar a data base", [&] { anos.SituacaoExercicio(); });
    anos.Clear();
    Recusado("Informar a empresa", [&] { anos.SituacaoExercicio(); });
}

TEST_F(FiscalYears, ZeroingOpensTheNextYearAndIsCancelledFromTheLastOneBack)
{
    // Zeroing writes the end date into the open period and opens the next one on the following
    // day, here 01/01/2022.
    anos.AlterarPeriodoParaZeramento(Dia("31/12/2021"), 1);
    EXPECT_EQ(Periodos(), "01/01/2020 31/12/2020 2;01/01/2021 31/12/2021 2;01/01/2022 - 1");
    EXPECT_EQ(anos.SituacaoExercicio(), tseZeramento);
    // Only the latest zeroed period can be reopened, so 2020 has to wait for 2021. The closed 2019
    // and the unknown 2018 are refused with texts of their own.
    Recusado("ordem cronológica", [&] { anos.CancelarZeramentoPeriodo(Dia("31/12/2020"), 1); });
    Recusado("já foi fechado", [&] { anos.CancelarZeramentoPeriodo(Dia("31/12/2019"), 1); });
    Recusado("Não foi encontrado período para a data base 31/12/2018", [&] { anos.CancelarZeramentoPeriodo(Dia("31/12/2018"), 1); });
    // A day inside the period is enough to name it. Reopening 2021 empties its end date and
    // removes the period of 2022.
    anos.CancelarZeramentoPeriodo(Dia("10/03/2021"), 1);
    EXPECT_EQ(Periodos(), "01/01/2020 31/12/2020 2;01/01/2021 - 1");
    EXPECT_EQ(anos.SituacaoExercicio(), tseAberta);
}

TEST_F(FiscalYears, ARefusedZeroingChangesNothing)
{
    // Closed, already zeroed and unknown years get the same refusal; the expected text stops at
    // "31/12/20", the part the three dates share.
    for (const char *dia : {"31/12/2019", "31/12/2020", "31/12/2018"})
        Recusado("TControleExercicioSocialCtb: Não foi encontrado período para a data base 31/12/20",
                 [&] { anos.AlterarPeriodoParaZeramento(Dia(dia), 1); });
    // What another station wrote counts, although this one has read the periods already.
    EXPECT_EQ(anos.SituacaoExercicio(), tseAberta);
    Periodo("01/01/2030", "", tseAberta);
    Recusado("Já existe um período em aberto", [&] { anos.AlterarPeriodoParaZeramento(Dia("31/12/2021"), 1); });
    // The foreign row now starts on 01/01/2022, where the next period would begin. The insert hits
    // the primary key, and the end date given to 2021 must be undone with it.
    Executar("update STATUSEXERCSOCIALCTB set DATAINICIAL = '2022-01-01', SITUACAO = 3 where DATAINICIAL = '2030-01-01'");
    Recusado("PKSTATUSEXERCSOCIALCTB", [&] { anos.AlterarPeriodoParaZeramento(Dia("31/12/2021"), 1); });
    EXPECT_EQ(anos.SituacaoExercicio(), tseAberta);
}

TEST_F(FiscalYears, ACompanyAdoptsIFRSWithAModelForEachPeriod)
{
    Incluir("OPCAOIFRS", "CODIGOEMPRESA, DATAOPCAO, QTDMESSICLOOPER, CTRLAATIVIDADE", {{1, Dia("01/01/2010"), 12, "1"}});
    Incluir("OPCAOIFRSMODELO", "CODIGOEMPRESA, DATAINICIAL, DATAFINAL, MODELOADOCAO",
            {{1, Dia("01/01/2010"), Dia("31/12/2014"), nPME}, {1, Dia("01/01/2015"), Dia("31/12/2099"), nNormal}});
    auto &ifrs = ControleOpcaoIFRS();
    const auto opcao = [&] {
        return std::tuple(ifrs.EhOptanteIFRS(), ifrs.QTDMESSICLOOPER(), ifrs.CTRLAATIVIDADE(), ifrs.GetMODELOADOCAO(Dia("31/12/2014")));
    };
    ifrs.CodigoEmpresa = 1;
    EXPECT_EQ(opcao(), std::tuple(true, 12, true, nPME));
    EXPECT_EQ(ifrs.GetMODELOADOCAO(Dia("01/01/2015")), nNormal);
    Incluir("OPCAOIFRS", "CODIGOEMPRESA, DATAOPCAO, QTDMESSICLOOPER, CTRLAATIVIDADE", {{1, Dia("01/01/2024"), 6, "0"}});
    ifrs.LimparChave();
    // The months and the control flag come from the row of 2024, while the option date stays that
    // of the first row.
    EXPECT_EQ(opcao(), std::tuple(true, 6, false, nPME)) << "a second row changes what is controlled";
    EXPECT_EQ(ifrs.DATAOPCAO(), Dia("01/01/2010")) << "not since when";
    ifrs.CodigoEmpresa = 2;
    EXPECT_EQ(opcao(), std::tuple(false, 99, false, nNenhum));
    Incluir("OPCAOIFRS", "CODIGOEMPRESA, DATAOPCAO", {{2, Dia("01/01/2010")}});
    // The answer for company 2 was kept from the question before the insert, so the new row counts
    // only after LimparChave.
    EXPECT_FALSE(ifrs.EhOptanteIFRS());
    ifrs.LimparChave();
    EXPECT_TRUE(ifrs.EhOptanteIFRS());
}
