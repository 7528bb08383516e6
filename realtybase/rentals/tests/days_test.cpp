/*
 * Pins the date arithmetic of rents against tables of worked cases. The first two tests pass their
 * rows to Conferir, with one calculator for an ordinary month and one for a termination. The
 * others run on the Locacao fixture: business days depend on the holidays inserted there, due
 * dates are asked of a receipt whose contract is changed afterwards, and the log stamp is tried on
 * an in-memory dataset.
 */
#include "nDateUtil.h"
#include "nLocCalculoValorDiaImp.h"
#include "nLocacaoDeTeste.h"
#include "zIriUtils.h"

using namespace nLocCalculoValorDiaImp;
using namespace nLocEntidadeRecibo;
using namespace zIriTipos;
using namespace zIriUtils;

namespace {

// 2025 is no leap year, so D(28, 2) is the last day of February; the leap case has to name 2024.
TDateTime D(int dia, int mes, int ano = 2025) { return EncodeDate(ano, mes, dia); }

struct TnCaso {
    TDateTime Base, Inicio, Fim;
    int Cobrados;
    bool Comentado;
};
// A rent of 1500 is worth 50 a day over 30 days, so a row of 20 days expects 1000. The text has
// its own flag because it doesn't follow from the amount: the row ending on 29 March charges 29
// days and expects an empty string.
void Conferir(const nLocObjValor::ICalcularValorDia &calculo, const std::vector<TnCaso> &casos)
{
    for (const TnCaso &c : casos) {
        SCOPED_TRACE(&c - casos.data());
        EXPECT_EQ(calculo.CalcularValor(c.Base, c.Inicio, c.Fim, 1500), 50 * c.Cobrados);
        EXPECT_EQ(calculo.GerarComentario(c.Base, c.Inicio, c.Fim), c.Comentado ? QString("Ref. à %1 dias").arg(c.Cobrados) : QString());
    }
}

TEST(DayValues, OfAnOrdinaryMonth)
{
    const TCalcularValorDiaRecibo calculo;
    // The last day of a month counts up to day 30: 15 to 28 February is 16 days, and 30 to 31
    // March is one. In 2024 the 28th isn't the last day, so it gives 28.
    Conferir(calculo,
             {{D(1, 3), D(11, 3), D(31, 12), 20, true},
              {D(1, 3), D(31, 3), D(31, 12), 1, true},
              {D(1, 3), D(2, 3), D(31, 12), 29, true},
              {D(1, 3), D(1, 3), D(31, 12), 30, false},
              {D(1, 3), D(1, 1), D(31, 12), 30, false},
              {D(1, 3), D(1, 1), D(10, 3), 10, true},
              {D(1, 3), D(1, 1), D(1, 3), 1, true},
              {D(1, 3), D(1, 3), D(29, 3), 29, false},
              {D(1, 3), D(1, 3), D(31, 3), 30, false},
              {D(1, 3), D(6, 3), D(15, 3), 10, true},
              {D(1, 3), D(21, 3), D(21, 3), 1, true},
              {D(1, 3), D(1, 3), D(1, 3), 1, true},
              {D(1, 3), D(30, 3), D(31, 3), 1, true},
              {D(1, 2), D(1, 1), D(28, 2), 30, false},
              {D(1, 2), D(1, 2), D(28, 2), 30, false},
              {D(1, 2), D(15, 2), D(28, 2), 16, true},
              {D(1, 2, 2024), D(1, 1, 2024), D(28, 2, 2024), 28, true}});
    EXPECT_EQ(calculo.CalcularValor(D(1, 3), D(11, 3), 300), 200);
    // A start in March of the year before means a whole month; comparing month numbers alone would
    // give 200.
    EXPECT_EQ(calculo.CalcularValor(D(1, 3), D(11, 3, 2024), 300), 300);
}

TEST(DayValues, OfATermination)
{
    const TCalcularValorDiaResicao calculo;
    // Base is the day of termination; days run from the 1st, or a later start, up to it or an
    // earlier end. 28 February counts as day 30, so a start on that day gives 3 days. A start
    // after the termination gives 0 days and still a text.
    Conferir(calculo,
             {{D(15, 3), D(1, 1), D(31, 12), 15, true},
              {D(15, 3), D(6, 3), D(31, 12), 10, true},
              {D(15, 3), D(1, 1), D(10, 3), 10, true},
              {D(15, 3), D(20, 3), D(31, 12), 0, true},
              {D(29, 3), D(1, 1), D(31, 12), 29, true},
              {D(31, 3), D(1, 1), D(31, 12), 30, false},
              {D(31, 3), D(11, 3), D(31, 12), 20, true},
              {D(28, 2), D(1, 1), D(31, 12), 30, false},
              {D(28, 2), D(28, 2), D(31, 12), 3, true},
              {D(28, 2), D(3, 2), D(31, 12), 28, true},
              {D(28, 2), D(5, 2), D(10, 2), 6, true}});
    EXPECT_EQ(calculo.CalcularValor(D(12, 3), D(1, 1), 300), 120);
    EXPECT_EQ(calculo.CalcularValor(D(28, 2), D(1, 1), 300), 300);
}

TEST_F(Locacao, BusinessDaysPassWeekendsAndHolidays)
{
    EXPECT_EQ(CalculaDiaUtil(5, Marco), Dia(7, 3)); // the 1st is a Saturday
    for (const VariantList &feriado : {VariantList{1, Dia(4, 3)}, {2, Dia(4, 3)}, {1, Dia(9, 3)}, {1, Dia(10, 3)}}) {
        Executar("update or insert into TABELAFERIADO (CODIGOTABFERIADO, DESCRTABELAFERIADO) values (?, 'Local')", {feriado[0]});
        Executar("insert into FERIADO values (?, ?, 'Festa')", feriado);
    }
    // The 4th is in two holiday tables but counts once, and the 9th is a Sunday, so only the 4th
    // and the 10th remain. The fifth business day moves from the 7th to the 11th.
    EXPECT_EQ(PegarQtdFeriadosNaoEhFindi(Dia(4, 3), Dia(10, 3)), 2);
    EXPECT_EQ(CalculaDiaUtil(5, Marco), Dia(11, 3));
    EXPECT_EQ(CalculaDiaUtil(1, Dia(4, 3)), Dia(5, 3));
    EXPECT_EQ(CalculaDiaUtil(0, Marco), Marco);
}

TEST_F(Locacao, DueDatesFollowTheContract)
{
    // A fine day before the due day falls in the month after it: due on 10 March, fined on 5
    // April. The contracted days are compared, before they are cut to the month's length: 31 and
    // 30 give 28 February and 30 March. With Considera at 2 the numbers are business days.
    const struct {
        int Mes, Aluguel, Multa, Vencimento, Considera;
        TDateTime Vence, Multado;
    } casos[] = {{3, 10, 11, 2, 1, D(10, 3), D(11, 3)}, {3, 10, 5, 2, 1, D(10, 3), D(5, 4)}, {3, 10, 5, 1, 1, D(10, 4), D(5, 5)},
                 {2, 31, 31, 2, 1, D(28, 2), D(28, 2)}, {3, 5, 6, 2, 2, D(7, 3), D(10, 3)},  {3, 0, 0, 2, 1, D(1, 3), D(1, 3)},
                 {2, 31, 31, 1, 1, D(31, 3), D(31, 3)}, {2, 30, 5, 1, 1, D(30, 3), D(5, 4)}, {1, 31, 30, 1, 1, D(28, 2), D(30, 3)}};
    for (const auto &c : casos) {
        SCOPED_TRACE(&c - casos);
        const TRecibo recibo({1, std::make_shared<nLocEntidadeImovel::TImovel>(1), D(1, c.Mes)}, dcNao);
        // The contract is filled in after the receipt is built, so the dates must be worked out
        // when they are asked for.
        auto &contrato = recibo.Contrato();
        contrato.DataVencAluguel = contrato.DataVencBonificado = c.Aluguel;
        contrato.DataVencMulta = c.Multa;
        contrato.Vencimento = c.Vencimento;
        contrato.Considera = c.Considera;
        contrato.Repasse = 1;
        EXPECT_EQ(recibo.DataVencimento(), c.Vence);
        EXPECT_EQ(recibo.DataVencimentoBonificado(), c.Vence);
        EXPECT_EQ(recibo.DataVencimentoMulta(), c.Multado);
        EXPECT_EQ(recibo.DataRepasse(), D(1, c.Mes + 1));
        contrato.DataRepasse = 31;
        EXPECT_EQ(recibo.DataRepasse().Data(), EndOfTheMonth(D(1, c.Mes + 1)).Data());
    }
}

TEST_F(Locacao, OnlyARowInEditionIsStamped)
{
    TnClientDataSet dados;
    dados.FieldDefs = {{"DATAHORAALTER", ftTimeStamp}, {"CODIGOUSUARIO", ftInteger}};
    dados.CreateDataSet();
    // The appended row is already posted, so the first GravarLog must leave it alone; Edit opens
    // it for the second.
    dados.AppendRecord({Variant(), 9});
    GravarLog(dados);
    EXPECT_TRUE(dados["DATAHORAALTER"].IsNull());
    dados.Edit();
    GravarLog(dados);
    EXPECT_GE(dados["DATAHORAALTER"].AsDateTime(), Now() - 1);
    EXPECT_EQ(dados["CODIGOUSUARIO"].AsInteger(), nDMConexao.CodigoUsuario);
}

}
