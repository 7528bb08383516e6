/*
 * Checks the payroll routines of nUtilFpa: what is owed on rural production, minutes shown as
 * days, the bases of maternity events and the column reader for formulas. The rural cases are pure
 * arithmetic and need no database; the others share a fixture with five contracts, two schedules
 * and a converter set to February 2023. Most tests run a table of inputs and expected results. The
 * expected days depend on the schedules that the fixture sets up, so a change there shifts them.
 */
#include "nContabilDeTeste.h"
#include "nUtilFpa.h"

using namespace nFpaTipos;
using namespace nUtilFpa;

namespace {

class PayrollRoutines : public ContabilDeTeste {
protected:
    /// All work 480 minutes a day; the company pays the months of admission and dismissal by the calendar.
    void SetUp() override
    {
        ContabilDeTeste::SetUp();
        Incluir("CFGEMPRESAFPA", "CODIGOEMPRESA, PGTODEMMENS, PGTOADMMENS", {{1, 2, 2}});
        Incluir("ESCALA", "CODIGOESCALA, CARGAHORDIARIA", {{1, 480}, {2, 240}});
        Contratar(Antigo, "01/02/2020");
        Contratar(NoDia1, "01/02/2023");
        Contratar(NoDia10, "10/02/2023");
        Contratar(Demitido, "01/01/2020", "20/02/2023");
        Contratar(Horista, "01/02/2023", "", 5);
        // From March this contract works 240 minutes a day, so the same reference gives twice as
        // many days as in February.
        Incluir("FUNCESCALA", "CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, CODIGOESCALA", {{1, Antigo, Dia("01/03/2023"), 2}});
        horas.CodigoEmpresa = 1;
        horas.CodigoFuncContr = Antigo;
    }
    // The numbers are the contract codes 1 to 5; tests that hire more people use codes from 6 on.
    enum { Antigo = 1, NoDia1, NoDia10, Demitido, Horista };
    // Contract, salary and schedule 1 all start on the day of admission, so before that day there
    // is no workload to find.
    static void Contratar(int contrato, const char *admissao, const char *demissao = "", int tipoSalario = 1)
    {
        Incluir("FUNCCONTRATO", "CODIGOEMPRESA, CODIGOFUNCCONTR, DATAADM, DATADEM", {{1, contrato, Dia(admissao), Dia(demissao)}});
        Incluir("FUNCSALARIO", "CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, TIPOSALARIO", {{1, contrato, Dia(admissao), tipoSalario}});
        Incluir("FUNCESCALA", "CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, CODIGOESCALA", {{1, contrato, Dia(admissao), 1}});
    }
    const TDateTime fevereiro = Dia("01/02/2023");
    // The list ends at 9, so a contract with a higher code is not read even when it has a
    // schedule.
    TnHorasParaDia horas{"1", "1..9", fevereiro};
};

// Takes the place of the payroll's own writer of references. Its two texts differ from each other
// and from days, so a result shows which way it was made.
class TTextos : public TnDMReferenciaEvento {
public:
    QString GetReferEvent(const TnReferenciaEvento &r) override { return QString("%1 min").arg(r.Referencia); }
    QString GetReferEventEx(int64_t, int64_t, int64_t evento, double referencia, bool, TDateTime) override
    {
        return QString("%1: %2").arg(evento).arg(referencia);
    }
};

TDateTime Mes(int mes, int ano) { return EncodeDate(ano, mes, 1); }

}

TEST(RuralProduction, TheBuyerOwesByKindOfPayment)
{
    // On 1,000 an amount of 20 is 2%, 12 is 1.2% and 17 is 1.7%. The two cases of kind 3 differ
    // only in the month: with origin 10, SENAR is 1 in May 2020 and nothing in July.
    const std::tuple<TDateTime, int, int, double, double, double> casos[] = {
        {Mes(12, 2017), 1, 2, 20, 1, 2}, {Mes(1, 2018), 2, 2, 12, 1, 2}, {Mes(7, 2020), 3, 10, 17, 1, 0}, {Mes(5, 2020), 3, 10, 17, 1, 1},
        {Mes(5, 2020), 4, 2, 0, 0, 1},   {Mes(5, 2020), 5, 1, 0, 0, 2},  {Mes(1, 2021), 6, 2, 0, 0, 0},   {Mes(1, 2021), 0, 2, 0, 0, 0}};
    for (const auto &[mes, tipo, origem, empresa, rat, senar] : casos) {
        SCOPED_TRACE(tipo);
        EXPECT_DOUBLE_EQ(CalcularValorCpEmpPagamento(1000, mes, TnTipoPagamento(tipo)), empresa);
        EXPECT_DOUBLE_EQ(CalcularValorRATPagamento(1000, TnTipoPagamento(tipo)), rat);
        EXPECT_DOUBLE_EQ(CalcularValorSENARPagamento(mes, origem, 1000, TnTipoPagamento(tipo)), senar);
    }
}

TEST(RuralProduction, TheProducerOwesByYearAndClassification)
{
    // Month, calculation, commercialisation, classification, origin; what is owed on 1,010.
    const std::tuple<TDateTime, int, int, int, int, double, double, double> casos[] = {
        {Mes(12, 2017), 1, 9, 7, 0, 20.2, 1.01, 2.02},  {Mes(12, 2018), 2, 9, 7, 0, 25.25, 1.01, 2.525},
        {Mes(2, 2019), 2, 9, 7, 0, 0, 0, 2.525},        {Mes(2, 2019), 1, 10, 7, 0, 17.17, 1.01, 2.02},
        {Mes(2, 2019), 1, 10, 6, 0, 25.25, 1.01, 2.02}, {Mes(2, 2019), 1, 10, 1, 0, 12.12, 1.01, 2.02},
        {Mes(2, 2019), 0, 2, 21, 0, 12.12, 0, 0},       {Mes(5, 2020), 2, 2, 1, 3, 0, 1.01, 1.01},
        {Mes(5, 2020), 2, 2, 1, 6, 0, 1.01, 1.26}};
    for (const auto &[mes, calculo, comercio, classificacao, origem, empresa, rat, senar] : casos) {
        auto valores = TnRecebimentoValoresHelper::Create(mes, 1010, calculo, comercio, classificacao, origem);
        valores.Calcular();
        EXPECT_DOUBLE_EQ(valores.FValorEmpresa, empresa);
        EXPECT_DOUBLE_EQ(valores.FValorRAT, rat);
        EXPECT_DOUBLE_EQ(valores.FValorSENAR, senar);
    }
}

TEST_F(PayrollRoutines, MinutesBecomeDaysAsTheirStructureRounds)
{
    const char *salario = "01.01.01.01", *decimal = "05.10.01.01", *ferias = "03.01.01.01";
    // A day has 480 minutes. Whole days round a half to the even number: 1200 is 2.5 and gives 2,
    // 1680 is 3.5 and gives 4. One decimal makes 2.375 into 2,4. Vacation days move to the half
    // from 2.4 (1152) and from just under 2.7 (1295), while 2.35 and 2.7 stay. The plural appears
    // only with whole days.
    const std::tuple<const char *, double, const char *> casos[] = {
        {salario, 1140, "2 Dias"},  {salario, 1200, "2 Dias"},  {salario, 1680, "4 Dias"}, {salario, 480, "1 Dia"},
        {decimal, 1140, "2,4 Dia"}, {decimal, 1127, "2,3 Dia"}, {ferias, 1152, "2,5 Dia"}, {ferias, 1296, "2,7 Dia"},
        {ferias, 1128, "2,35 Dia"}, {ferias, 1295, "2,5 Dia"}};
    for (const auto &[estrutura, minutos, texto] : casos)
        EXPECT_EQ(horas.ConverterEmDias(estrutura, minutos, true, 0, 0, true), texto) << minutos;
    // 14400 minutes are 30 days, of which 1 part in 3 is 10. The cases above pass a divisor of 0,
    // which leaves the reference whole.
    EXPECT_EQ(horas.ConverterEmDias(ferias, 14400, false, 1, 3, false), "10");
}

TEST_F(PayrollRoutines, TheWorkloadIsThatOfTheEmployeeInQuestion)
{
    // February 2023 has 28 days, and 8 hours times 30/28 is about 8.57. That applies to the
    // admission on the 1st and to the dismissal on the 20th, but neither to an admission on the
    // 10th nor to an hourly worker admitted on the 1st.
    const std::tuple<int, bool, bool, double> casos[] = {{NoDia1, true, false, 8.0 * 30 / 28},
                                                         {Antigo, false, false, 8},
                                                         {NoDia10, true, false, 8},
                                                         {Demitido, false, true, 8.0 * 30 / 28},
                                                         {Horista, true, false, 8}};
    for (const auto &[contrato, admitido, demitido, carga] : casos) {
        horas.CodigoFuncContr = contrato;
        EXPECT_EQ(std::pair(horas.Admissao(), horas.Demissao()), std::pair(admitido, demitido)) << contrato;
        EXPECT_DOUBLE_EQ(horas.PegaCargaDiaria(fevereiro), carga) << contrato;
    }
    // These are hired after the loop has asked for workloads, so contract 6 is found only if the
    // rows are read anew.
    Contratar(6, "01/01/2023");
    Contratar(7, "01/06/2023");
    Contratar(10, "01/01/2023");
    horas.CodigoFuncContr = 6;
    EXPECT_EQ(horas.PegaCargaDiaria(fevereiro), 8);
    // Contract 10 has a schedule, but it lies outside the list "1..9" and so counts as having
    // none.
    horas.CodigoFuncContr = 10;
    EXPECT_EQ(ErroDe([&] { horas.PegaCargaDiaria(fevereiro); }), "Escala não configurada para Funcionário 10 Empresa 1");
    // Contract 7 has no schedule in February, so Compet moves to the date asked for, where its
    // schedule of 01/06/2023 applies.
    horas.CodigoFuncContr = 7;
    EXPECT_EQ(horas.PegaCargaDiaria(Dia("15/06/2023")), 8);
    EXPECT_EQ(horas.Compet, Dia("15/06/2023"));
}

TEST_F(PayrollRoutines, WhatIsNotShownInDaysIsWrittenByThePayroll)
{
    // The package must offer the class before a reference is written by the payroll, as that
    // writer is asked for by its name.
    TnPacote pacote("folha");
    pacote.Classe<TTextos>("TnFpaDMReferenciaEvento");
    // Empty lists stand for all companies and employees.
    TnHorasParaDia dias("", "", fevereiro);
    const TnReferenciaEvento falta{.Referencia = 1200, .Estrutura = "02.07.01.01"}, outra{.Referencia = 1200, .Estrutura = "09.09.09.09"};
    EXPECT_EQ(dias.GetReferEvent(1, Antigo, fevereiro, falta, false), "2 Dias");
    // The month given in the call decides: 1200 minutes are 5 days of 240 in March, against 2.5
    // days of 480, rounded to 2, in February.
    EXPECT_EQ(dias.GetReferEvent(1, Antigo, Dia("01/03/2023"), falta, false), "5 Dias");
    EXPECT_EQ(dias.GetReferEvent(1, Antigo, fevereiro, outra, true), "1200 min");
    EXPECT_EQ(dias.GetReferEvent(1, Horista, fevereiro, falta, false), "1200 min");
    EXPECT_EQ(dias.GetReferEvent(1, Horista, fevereiro, falta, true), "2 Dias");
    // One is added to the reference, and 1201 / 480 is just above 2.5, so it rounds up to 3 where
    // 1200 gave 2. The divisor becomes 1 and takes no proportion.
    EXPECT_EQ(dias.GetReferEventMask(1, Antigo, 33, fevereiro, 1200, falta.Estrutura, false, false, 0, 0, false), "3");
    // Here the payroll's writer gets the reference as it came, without the added 1.
    EXPECT_EQ(dias.GetReferEventMask(1, Antigo, 33, fevereiro, 1200, outra.Estrutura, false, false, 0, 0, false), "33: 1200");
}

TEST_F(PayrollRoutines, MaternityEventsNeedTheirBase)
{
    Incluir("EVENTO", "CODIGOEVENTO, DESCREVENTO, CODIGOESTRUT",
            {{901, "A", "04.02.01.01"},
             {902, "B", "04.02.01.02"},
             {903, "C", "05.12.01.01"},
             {904, "D", "05.12.01.02"},
             {905, "E", "04.02.99.01"},
             {906, "F", "04.05.01.01"},
             {907, "G", "04.02.01.03"}});
    // Event 901 is content with 906 as type 90, while 904, of another structure, is not. 903 is
    // content with a base of type 1, but 902 is listed in spite of having one.
    Incluir("EVENTOBASE", "CODIGOEVENTOREF, CODIGOEVENTOUTIL, TIPO",
            {{901, 906, 90}, {902, 901, 92}, {902, 906, 1}, {903, 904, 1}, {904, 906, 90}});
    // 907 is listed for having no base at all; 905, with none either, is left out by its
    // structure.
    EXPECT_EQ(VerificarEventosSalarioMaternidade(), (QStringList{"902 B", "904 D", "907 G"}));
    const auto bases = ExecutarSQL("select TIPO from EVENTOBASE");
    // Moves to the second row first, so that the last check can tell whether counting leaves the
    // dataset where it was.
    bases->Next();
    EXPECT_EQ(PegarNumeroLinhasSelecionadas(*bases, "TIPO"), 2);
    EXPECT_EQ(bases->RecNo(), 2);
}

TEST_F(PayrollRoutines, FormulasReadPlainColumnsOfAFewRegistries)
{
    Incluir("CAUSADEMISSAO", "CODIGOCAUSA, CAUSAAFASTHOMOLOGNET, TIPOAFASTRAIS", {{2, "SJ2", 11}});
    Incluir("PENSAOJUD", "CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOBENEF, TIPOPGTO", {{1, 4, 1, 3}});
    // Quotes around arguments are dropped and the case of names does not matter. The key is
    // compared as a value, so the text with "or" matches no state. Where no row is found, a text
    // column gives empty text and a numeric one 0. Null is kept for what cannot be asked: a
    // registry not offered, a column not offered, or an expression in place of a column name.
    const std::pair<QStringList, Variant> casos[] = {{{"'estado'", "'NOMEESTADO'", "'SC'"}, "Santa Catarina"},
                                                     {{"ESTADO", "NOMEESTADO", "x' or '1'='1"}, ""},
                                                     {{"CAUSADEMISSAO", "CausaAfastHomolognet", "2"}, "SJ2"},
                                                     {{"CAUSADEMISSAO", "TIPOAFASTRAIS", "2"}, 11},
                                                     {{"PENSAOJUD", "TIPOPGTO", "1", "4"}, 3},
                                                     {{"PENSAOJUD", "TIPOPGTO", "1", "5"}, 0},
                                                     {{"MOTIVO", "CODIGOMOTIVO", "1"}, 0},
                                                     {{"EXAMEMEDICO", "MESESRENOV", "1"}, 0},
                                                     {{"LCTOFISSAIRETIDO", "BASECALCULOINSS", "1", "1"}, 0},
                                                     {{"LCTOFISSAIRETIDO", "CODIGOEMPRESA", "1", "1"}, {}},
                                                     {{"ESTADO", "(select 1 from USUARIO)", "SC"}, {}},
                                                     {{"EMPRESA", "NOMEEMPRESA", "1"}, {}}};
    for (const auto &[argumentos, valor] : casos)
        EXPECT_EQ(ExpressionPEGARVALORCAMPO(argumentos), valor) << qPrintable(argumentos.join(u' '));
}
