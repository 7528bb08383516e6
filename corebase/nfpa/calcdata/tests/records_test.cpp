/*
 * Checks the payroll's calculation records without running a calculation: parameter lists,
 * apportionments, key order, vacation days, provisions and salary files. Only the ParameterLists
 * test uses the test payroll's database; the others build their records in memory. Several tests
 * change one object step by step, so their expectations depend on the order of the lines.
 */
#include "CalculoParametros_U.h"
#include "DadoImpostoCalculo.h"
#include "DadosCaged.h"
#include "DadosContaExcluida.h"
#include "DadosFerias.h"
#include "DadosImpostoCalculoResumido_U.h"
#include "DadosMedia.h"
#include "DadosProvisao_U.h"
#include "DadosRais.h"
#include "DadosRateio.h"
#include "DadosSalario.h"
#include "DadosSefip.h"
#include "nFolhaDeTeste.h"
#include "nFpaMaps_U.h"

using namespace DadosProvisao_U;
using namespace DadosRateio;

namespace {

using ParameterLists = FolhaDeTeste;

TEST_F(ParameterLists, FillTheStatementsOfACalculation)
{
    CalculoParametros_U::TCalculoParametros listas;
    TParams &evento = *listas.prmCalculoEventoIns;
    // The names differ in letter case from each other and from the statement's, and must still
    // find their parameters.
    for (const char *nome : {"CODIGOEMPRESA", "CodigoPerCalculo", "CodigoFuncContr", "CodigoEvento"})
        evento.ParamByName(nome).Value = 7;
    TnSQLPreparado incluir =
        nDMConexao.Preparar("insert into CALCULOEVENTO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, CODIGOEVENTO, "
                            "VALOREVENTO, ORIGEMDADO) values (:CodigoEmpresa, :CodigoPerCalculo, :CodigoFuncContr, "
                            ":CodigoEvento, :ValorEvento, :OrigemDado)");
    evento.Aplicar(incluir).Executar();
    // VALOREVENTO was given no value and arrives empty, while ORIGEMDADO gets 1 from the list
    // itself.
    EXPECT_EQ(Linhas("select CODIGOEMPRESA, VALOREVENTO, ORIGEMDADO from CALCULOEVENTO"), "7||1");
    // Applying a list that does not suit the statement has to raise, not run with gaps.
    EXPECT_THROW(listas.prmBase->Aplicar(incluir), Exception);
    EXPECT_TRUE((*listas.prmEventoTipoAulaIns)[0].Value.IsNull());

    // The same name has a different type in each of these two lists, so they cannot share one
    // definition.
    EXPECT_EQ(listas.prmRescisaoUpd->ParamByName("Complementar").DataType, ftString);
    EXPECT_EQ(listas.prmRescisaoRateio->ParamByName("Complementar").DataType, ftSmallint);
    EXPECT_EQ(listas.prmValeIns->ParamByName("DescontoIR").Value, Variant(0));
    EXPECT_EQ(listas.prmProvisao->Count(), 46);
}

TEST(Apportionments, ShareTheSaveFlagsOfAnEventThatMayGoFirst)
{
    TDadosRateio a(0, 10, 0, 0), b(0, 2, 5, 6), c(0, 0, 0, 0);
    // Until an event is assigned there are no flags to set, so this call must leave Gravar false.
    a.SetGravar(true);
    EXPECT_FALSE(a.Gravar());
    {
        // The event ends with this block, while the apportionments go on using the flags they took
        // from it.
        DadosEventos::TDadosEvento evento(30);
        evento.Valor = 100;
        evento.SetGravarEvento(true);
        a.Assign(evento);
        b.Assign(evento);
        a.SetGravar(true);
        EXPECT_TRUE(evento.Gravar());
    }
    // Assigning from b ties c to the same flags, so switching Gravar off through c shows in a.
    // GravarEvento is a separate flag and stays on.
    c.Assign(b);
    c.SetGravar(false);
    EXPECT_FALSE(a.Gravar());
    EXPECT_TRUE(a.GravarEvento());
    EXPECT_EQ(a.CodigoEvento, 30);
    // The event's code is taken over, but not its value of 100.
    EXPECT_EQ(a.Valor, 0);
    // Keys compare as numbers, 10 above 2; c equals b because the assignment copied its keys too.
    EXPECT_EQ(LocalizarRateio(a, b), 1);
    EXPECT_EQ(LocalizarRateio(c, b), 0);
    EXPECT_EQ(LocalizarRateioBase({1, 9}, {2, 1}), -1);
}

TEST(CalculationRecords, AreOrderedByTheirKeys)
{
    // The first key is equal, so the second decides and the larger third one no longer counts.
    EXPECT_EQ(DadoImpostoCalculo::LocalizarImpostoCalc({3, 1, 9}, {3, 2, 1}), -1);
    // This code does not fit in 32 bits.
    EXPECT_EQ(DadoImpostoCalculo::LocalizarImpostoCalc({5'000'000'000}, {3}), 1);
    EXPECT_EQ(DadosImpostoCalculoResumido_U::LocalizarImpostoCalculoResumido({1, 5, 9, 9}, {1, 6, 1, 1}), -1);
    DadosMedia::TnListaDadosMedia meses;
    for (const double total : {300, 100, 200})
        meses.push_back({{}, 1, 0, total});
    meses.Sort();
    EXPECT_EQ(meses.front().TotalMedia, 100);
    EXPECT_EQ(meses.back().TotalMedia, 300);
}

TEST(Vacations, CountTheirDaysWithinThePeriod)
{
    const auto em = [](TDateTime abono, double diasAbono, const char *de = "01/01/2024") {
        return DadosFerias::TControleFerias(Dia("10/01/2024"), Dia("29/01/2024"), {}, {}, abono, Dia(de), EndOfTheMonth(Dia(de)), 20,
                                            diasAbono, 1, 0);
    };
    // Writes first day, last day, vacation days in the period and sold days in the period: "10-29
    // 20+2".
    const auto texto = [](const DadosFerias::TControleFerias &c) {
        return QString("%1-%2 %3+%4")
            .arg(DayOf(c.DataFerias()))
            .arg(DayOf(c.DataFinalFeriasReal()))
            .arg(c.DiasFeriasMes())
            .arg(c.DiasAbonoMes())
            .toStdString();
    };
    // Ten days sold from 30 January leave 2 in January and 8 in February. When the sale starts on
    // the 10th, it takes the 10th to the 19th and moves the start of the vacation to the 20th.
    EXPECT_EQ(texto(em(Dia("30/01/2024"), 10)), "10-29 20+2");
    EXPECT_EQ(texto(em(Dia("30/01/2024"), 10, "01/02/2024")), "10-29 0+8");
    EXPECT_EQ(texto(em(Dia("10/01/2024"), 10)), "20-29 10+10");
    EXPECT_EQ(texto(em({}, 0)), "10-29 20+0");

    DadosFerias::TControleFerias vendidos(Dia("10/01/2024"), Dia("15/01/2024"), {}, {}, Dia("16/01/2024"), Dia("01/01/2024"),
                                          Dia("31/01/2024"), 6, 10, 1, 0);
    EXPECT_EQ(texto(vendidos), "10-15 6+10");
    // A disregarded date among the sold days, here the 20th, does not lower their number.
    vendidos.DataDesconsiderar = {Dia("20/01/2024")};
    vendidos.SetDiasAbono(10);
    EXPECT_EQ(texto(vendidos), "10-15 6+10");

    auto controle = em(Dia("30/01/2024"), 10);
    // Setting the dates alone recounts nothing, so the count stays at 20 until a setter runs. Then
    // the 29th is taken off, giving 19, and the 9th, outside the vacation, has no effect.
    controle.DataDesconsiderar = {Dia("29/01/2024"), Dia("09/01/2024")};
    EXPECT_EQ(controle.DiasFeriasMes(), 20);
    controle.SetDataAbono(Dia("05/01/2024"));
    EXPECT_EQ(texto(controle), "10-29 19+0");
    // A sale dated before the vacation is read back as the vacation's first day, and counts no
    // sold days.
    EXPECT_EQ(controle.DataAbono(), Dia("10/01/2024"));
}

TEST(Provisions, TheSharesOfAVacationAddUpToWhatWasPaid)
{
    TDadosProvisaoFerias ferias;
    ferias.TotalDiasFeriasNoMes = 30;
    ferias.DiasFeriasNoMes = 10;
    std::vector<double> pagos, fgts, tercos;
    for (const int mes : {1, 2, 3}) {
        // The first month starts the running totals and the last one closes them, taking what is
        // left instead of its own share.
        ferias.AtualizarTotais = mes == 1;
        ferias.FecharTotais = mes == 3;
        ferias.SetPago(1000);
        ferias.SetPagoFGTS(20);
        ferias.SetPagoUmTerc(20);
        pagos.push_back(ferias.Pago()), fgts.push_back(ferias.PagoFGTS()), tercos.push_back(ferias.PagoUmTerc());
    }
    // A third of 1000 is 333.33, and the last month gets 1000 - 666.66 = 333.34. FGTS cuts 6.666
    // down to 6.66 and closes with 6.68; the additional third rounds to 6.67 and closes with 6.66.
    EXPECT_EQ(pagos, (std::vector{333.33, 333.33, 333.34}));
    EXPECT_EQ(fgts, (std::vector{6.66, 6.66, 6.68}));
    EXPECT_EQ(tercos, (std::vector{6.67, 6.67, 6.66}));

    // With either of these flags the amount is kept whole and only rounded to cents.
    ferias.ProporcPagoINSSRat = true;
    ferias.SetPagoINSS(55.556);
    EXPECT_EQ(ferias.PagoINSS(), 55.56);
    ferias.PegarValorMensalPelaFeriasEvDcto = true;
    ferias.SetPagoPIS(10.005);
    EXPECT_EQ(ferias.PagoPIS(), 10.01);
}

TEST(Provisions, KeepCentsAndTheBalanceBefore)
{
    TDadosProvisao13 decimo;
    // Mes rounds whatever is assigned to it, while PagoDifMes12 is a plain number and keeps the
    // half cent.
    decimo.Mes = decimo.PagoDifMes12 = 10.005;
    decimo.SetSaldo(100);
    // Each call first moves the present balance to SaldoOld, so 100 is kept there as 150.004 is
    // rounded to 150.
    decimo.SetSaldo(150.004);
    EXPECT_EQ(std::tuple(double(decimo.Mes), decimo.PagoDifMes12, decimo.SaldoOld, decimo.Saldo()),
              std::tuple(10.01, 10.005, 100.0, 150.0));
    EXPECT_EQ(decimo.EstrutsSalarioNormal, "04.02.01;04.02.07;04.02.08;04.02.09;04.02.11;04.02.13;04.03.01.01");
}

TEST(SalaryFiles, GroupTheirCreditsAndKnowTheirBanks)
{
    using namespace DadosSalario;
    TArqSal arquivo;
    TOperRegEList grupos;
    // Operations are told apart by letter case, so "a" opens a third group beside "A" and "B".
    for (const char *operacao : {"A", "B", "A", "a"})
        grupos.AddRegENoCodOper(operacao, arquivo.GetRegE(arquivo.AddRegE()));
    ASSERT_EQ(grupos.size(), 3u);
    // The groups hold addresses of the file's records, so adding further records must not move the
    // earlier ones.
    EXPECT_EQ(grupos[0].RegEList, (TRegEList{&arquivo.GetRegE(0), &arquivo.GetRegE(2)}));

    TRegA &banco = arquivo.FRegA;
    // Each kind of bank answers "00" to an instruction it does not use: "05" is lost for one and
    // "99" for the other.
    for (const auto &[codigo, geral, bnp] : {std::tuple{"05", "05", "00"}, {"99", "00", "99"}}) {
        banco.CodigoInstrucao = codigo;
        EXPECT_EQ(banco.ObterCodigoInstrucao(tiGeral), geral);
        EXPECT_EQ(banco.ObterCodigoInstrucao(tiBnpParibas), bnp);
    }
    // Without a limit set, even 9000 goes as DOC; once it is 5000, only an amount above it becomes
    // TED.
    EXPECT_EQ(banco.ObterOperacaoDocTed(9000, tiGeral), toDOC);
    banco.ValorTransfEletronica = 5000;
    EXPECT_EQ(banco.ObterOperacaoDocTed(5000, tiGeral), toDOC);
    EXPECT_EQ(banco.ObterOperacaoDocTed(5000.01, tiGeral), toTED);
}

}
