/*
 * Checks the due dates that GerarVencimentoImposto works out, all from days of 2024. The fixture
 * puts one holiday table in the test database and ties it to a single establishment. The first
 * test walks a table of period kinds without asking for quotas; the other two go through Mensal,
 * which asks for them and looks at the first period alone. The selection is shared by the whole
 * program, so TearDown clears what a test put there.
 */
#include "nCadastrosDeTeste.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nGeradorVencimentoImposto_U.h"
#include "nSelecao.h"

using namespace nGeradorVencimentoImposto_U;

namespace {

TDateTime Dia(const QString &texto) { return StrToDateDef(texto + "/2024"); }
QString Curta(TDateTime data) { return FormatDateTime("dd/mm", data); }

class DueDates : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        CriarEstabelecimento(1, 2);
        Executar("insert into TABELAFERIADO (CODIGOTABFERIADO, DESCRTABELAFERIADO) values (7, 'Local')");
        // The other establishment stays without a table, which lets the last test tell the chosen
        // establishment from the first that has holidays.
        Executar("update ESTAB set CODIGOTABFERIADO = 7 where CODIGOESTAB = 2");
        // In 2024 these are a Wednesday, a Friday and a Tuesday, so each of them takes away a day
        // that would otherwise be a working day.
        for (const char *dia : {"01/05", "31/05", "04/06"})
            Executar("insert into FERIADO values (7, :DIA, 'Feriado')", {Dia(dia)});
    }
    void TearDown() override
    {
        Selecao() = {};
        BancoDeTeste::TearDown();
    }
    // The value of feriados decides what happens to a due date on a day off: 2 postpones it, 1
    // advances it and 0 leaves it.
    static TVencimentoImposto Mensal(const char *mes, int dia, int feriados, int64_t empresa = 1, int tipoDias = tdCorridos)
    {
        return TGeradorVencimentoImposto::GerarVencimentoImposto(
                   {0, 0, pvMensal, 0, tvInicioPeriodo, dia, tipoDias, true, feriados, Dia(mes), Dia(mes), empresa})
            .at(0);
    }
    static std::string Quotas(const TVencimentoImposto &v)
    {
        return QStringList{Curta(v.VENCIMENTOQUOTA1), Curta(v.VENCIMENTOQUOTA2), Curta(v.VENCIMENTOQUOTA3)}.join(' ').toStdString();
    }
};

}

TEST_F(DueDates, EachPeriodHasItsDay)
{
    // Esperado lists start-end>due for each period. For January by the month, Tipo 2 with 20 gives
    // 20/02, Tipo 3 with 10 gives 10/03, and -1 stands for the last day. Working days skip
    // holidays too: the third of June is 06/06, because 1 and 2 are a weekend and 4 is a holiday.
    const struct {
        int Periodo, Tipo, Dias;
        const char *De, *Ate, *Esperado;
        int TipoDias = tdCorridos, Dctf = 0;
    } casos[] = {
        {pvMensal, 2, 20, "01/01", "31/03", "01/01-31/01>20/02 01/02-29/02>20/03 01/03-31/03>20/04"},
        {pvMensal, 2, -1, "01/01", "01/01", "01/01-31/01>29/02"},
        {pvMensal, 3, 10, "01/01", "01/01", "01/01-31/01>10/03"},
        {pvMensal, 1, 0, "01/01", "01/01", "01/01-31/01>31/01"},
        {pvMensal, 2, 1, "01/05", "01/05", "01/05-31/05>01/07", tdCorridos, pvTrimestral},
        {pvMensal, 2, 20, "05/01", "05/01", "01/01-31/01>20/02"},
        {pvSemanal, 2, 1, "03/01", "08/01", "31/12-06/01>07/01 07/01-13/01>14/01"},
        {pvDecendial, 2, -1, "01/01", "31/01", "01/01-10/01>20/01 11/01-20/01>31/01 21/01-31/01>10/02"},
        {pvDecendial, 1, 0, "05/01", "31/01", "01/01-10/01>10/01 11/01-20/01>20/01 21/01-31/01>31/01"},
        {pvQuinzenal, 3, -1, "01/01", "16/01", "01/01-15/01>15/02 16/01-31/01>29/02"},
        {pvQuinzenal, 1, 0, "31/01", "31/01", "16/01-31/01>31/01"},
        {pvTrimestral, 2, -1, "01/01", "01/01", "01/01-31/03>30/04"},
        {pvTrimestral, 1, 0, "15/02", "01/04", "01/01-31/03>31/03 01/04-30/06>30/06"},
        {pvAnual, 4, 31, "10/06", "10/06", "01/01-31/12>31/01"},
        {pvDiario, 1, 2, "01/01", "02/01", "01/01-01/01>02/01 02/01-02/01>03/01"},
        {pvIRRF, 1, 0, "20/01", "31/01", "11/01-20/01>20/01 21/01-31/01>31/01"},
        {pvMensal, 2, 3, "01/05", "01/05", "01/05-31/05>06/06", tdUteis},
        {pvMensal, 2, 5, "01/04", "01/04", "01/04-30/04>08/05", tdUteis},
        {pvMensal, 2, -1, "01/04", "01/04", "01/04-30/04>30/05", tdUteis},
        {pvMensal, 2, 20, "02/01", "01/01", ""},
    };
    // The last case ends before it starts, so no period comes back and the joined text stays
    // empty.
    for (const auto &c : casos) {
        QStringList textos;
        for (const TVencimentoImposto &v : TGeradorVencimentoImposto::GerarVencimentoImposto(
                 {0, 0, c.Periodo, c.Dctf, c.Tipo, c.Dias, c.TipoDias, false, 0, Dia(c.De), Dia(c.Ate), 1})) {
            textos << Curta(v.PERIODOAPURACAOINICIAL) + '-' + Curta(v.PERIODOAPURACAOFINAL) + '>' + Curta(v.VENCIMENTOQUOTA1);
            EXPECT_FALSE(v.VENCIMENTOQUOTA2);
        }
        EXPECT_EQ(textos.join(' ').toStdString(), c.Esperado);
    }
}

TEST_F(DueDates, ShiftsAreExplainedAndNoMonthGoesWithoutItsQuota)
{
    // 31/08 is a Saturday and moves to 02/09, yet the second quota still falls in September: with
    // -1 each quota takes the end of its own month.
    EXPECT_EQ(Quotas(Mensal("01/08", -1, 2)), "02/09 30/09 31/10");
    EXPECT_EQ(Quotas(Mensal("01/01", -1, 1)), "31/01 29/02 29/03");
    // The last working day of each month, though that of the first isn't its last.
    EXPECT_EQ(Quotas(Mensal("01/03", -1, 0, 1, tdUteis)), "29/03 30/04 30/05");
    // 20/01 is a Saturday and moves to 22/01; the later quotas then keep the 22, not the 20.
    EXPECT_EQ(Quotas(Mensal("01/01", 20, 2)), "22/01 22/02 22/03");
    EXPECT_EQ(Quotas(Mensal("01/01", 20, 0)), "20/01 20/02 20/03");
    // The date moves one day at a time, with a message for each step, so Saturday 01/06 passes
    // through the holiday 31/05.
    EXPECT_EQ(Mensal("01/06", 1, 1).MENSAGEMADIC.left(104).toStdString(),
              " Vencimento em 01/06/2024 adiantado, fim de semana. Vencimento em 31/05/2024 adiantado, feriado. Vencime");
    // Two steps for the first quota, Saturday to Sunday to Monday; 22/02 and 22/03 are working
    // days and add none.
    EXPECT_EQ(Mensal("01/01", 20, 2).MENSAGEMADIC.count("postergado, fim de semana."), 2);
}

TEST_F(DueDates, HolidaysAreThoseOfTheChosenEstablishmentOrOfTheFirstThatHasAny)
{
    // Without a company, and with nothing selected, there is nobody whose holidays could be used.
    EXPECT_THROW(Mensal("01/05", 1, 2, 0), Exception);
    Selecao().ShowSelecionar = [](const QStringList &chaves) {
        Selecao().SetParam(chaves.join(';'), 1);
        return true;
    };
    EXPECT_EQ(Mensal("01/05", 1, 2, 0).VENCIMENTOQUOTA1, Dia("02/05"));
    // Establishment 1 has no holidays, so 01/05 stays where it is.
    Selecao().SetParam("CODIGOESTAB", 1);
    EXPECT_EQ(Mensal("01/05", 1, 2).VENCIMENTOQUOTA1, Dia("01/05"));
    // The selected establishment now belongs to another company, so it no longer counts for
    // company 1 and the first one with a table does.
    Selecao().SetParam("CODIGOEMPRESA", 9);
    EXPECT_EQ(Mensal("01/05", 1, 2).VENCIMENTOQUOTA1, Dia("02/05"));
    Executar("update ESTAB set CODIGOTABFERIADO = null");
    EXPECT_THROW(Mensal("01/05", 1, 2), Exception);
}
