/*
 * Checks the numbered rules that a payroll summary answers for a contract or for a break, which
 * sums its contracts. A test first stores its rows with helpers such as Empregado, Evento,
 * Calcular and Incluir, then calls Listar to build the data sets of p, and then reads the rules
 * through Conferir, ConferirTextos or Fpa. Tests that store more rows call Listar again before
 * they read the new results. The current contract or break decides what a rule answers, so
 * NoContrato and moves within the data sets come before the checks that depend on them. Amounts
 * are powers of two, or the number of the rule itself, wherever a result must show which rows went
 * into it.
 */
#include "nFpaTabelas.h"
#include "nTotaisDeTeste.h"

using Regras = TotaisDeTeste;

TEST_F(Regras, EventsCountByTheirKindAndStructure)
{
    Empregado(1, 1234.5);
    // Within 98.03 the amounts are powers of two, so a sum has one reading: 5 for "104, 2, 7" can
    // only be events 10 and 12, with 1 + 4.
    const std::tuple<int, const char *, int, double> eventos[] = {
        {10, "98.03.01", 4, 1},  {11, "98.03.02", 4, 2},  {12, "98.03.05", 4, 4},  {13, "98.03.03", 4, 8},  {14, "98.03.06", 4, 16},
        {20, "98.02.01", 4, 10}, {21, "98.02.02", 4, 20}, {22, "98.02.03", 4, 40}, {23, "98.02.04", 4, 80}, {30, "98.04.01", 4, 3},
        {31, "98.04.02", 4, 6},  {40, "01.03.16", 2, 7},  {4999, "01.01", 1, 999}, {5020, "99", 4, 5},      {5041, "99", 4, 41},
    };
    for (const auto &[codigo, estrutura, tipo, valor] : eventos) {
        Evento(codigo, estrutura, tipo);
        Calcular(1, 1, codigo, valor);
    }
    // Makes value and base differ, so that a rule reading the wrong column fails: events 30 and 31
    // have bases 3 and 6, which rule 115 adds to 9, while rule 116 adds their doubled values to
    // 18. Event 1 is left out, so rule 100 still finds 1234.5.
    Executar("update CALCULOEVENTO set VALOREVENTO = 2 * BASEEVENTO, REFEREVENTO = 3 where CODIGOEVENTO > 1");
    Listar();
    Conferir({{"100", 1234.5}, {"101", 14}, {"103", 10},    {"104", 1},    {"104, 2, 2", 2},  {"104, 2, 7", 5},
              {"105", 8},      {"106", 6},  {"107", 16},    {"108", 30},   {"108, 2, 2", 40}, {"108, 2, 7", 90},
              {"109", 80},     {"110", 40}, {"115", 9},     {"115, 2", 6}, {"116", 18},       {"117", 82},
              {"118", 0},      {"132", 2},  {"133", 16},    {"134", 12},   {"135", 32},       {"469", 40},
              {"472", 0},      {"474", 9},  {"475, 2", 12}, {"476", 14},   {"158", -10},      {"166", 18},
              {"171", 3},      {"196", 32}, {"477", 14},    {"400", 0},    {"1000", 0},       {"100.4", 0}});
    // The second argument can change the form of a text: "9" gives "03", but "9, 0" gives the same
    // number as an amount, "3,00".
    ConferirTextos({{"100", "1.234,50"}, {"9", "03"}, {"10", "05"}, {"9, 0", "3,00"}, {"170", "1"}, {"1", "1"}, {"1, 2", ""}});
    EXPECT_EQ(p->cdsCE["Valor"].Text(), "1.234,50");
}

TEST_F(Regras, TheFundOfATerminationGoesWithTheMonthUnlessItHasItsOwnGuide)
{
    Incluir("CAUSADEMISSAO (CODIGOCAUSA, DESCRCAUSA, EMITEGRFC)", {"1, 'Sem justa causa', '1'", "2, 'A pedido', '0'"});
    const char *estruturas[] = {"98.01.01", "98.01.02", "98.01.04", "98.01.06", "98.03.01"};
    // Gives event 10 + i the structure at position i; the loops below store 1, 2, 4, 8 and 16 for
    // these events in each contract.
    for (int i = 0; i < 5; ++i)
        Evento(10 + i, estruturas[i]);
    for (const int contrato : {1, 2, 3}) {
        Empregado(contrato, 100);
        for (int i = 0; i < 5; ++i)
            Calcular(1, contrato, 10 + i, 1 << i);
    }
    // Contract 1 ends in March with a cause that has EMITEGRFC set. Contract 3 ended in January
    // and has a second, complementary row paid in March. Contract 2 gets no row at all.
    Incluir(
        "RESCISAO (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPLEMENTAR, TIPORESCISAO, CODIGOCAUSA, DATARESC, DATAPGTORESC, DIASTRAB, AVISOPREVIO)",
        {"1, 1, 0, 1, 1, '2024-03-20', '2024-04-02', 20, 2", "1, 3, 0, 1, 1, '2024-01-20', '2024-01-30', 9, 1",
         "1, 3, 1, 4, 1, '2024-01-20', '2024-03-05', 0, 5"});
    // Only contract 1 has a dismissal date within March; that of the others is one day past the
    // month, and rule 50 stays empty for contract 2.
    Executar("update FUNCCONTRATO set DATADEM = iif(CODIGOFUNCCONTR = 1, '2024-03-31', '2024-04-01')");
    Listar();
    // With a guide of its own the four amounts stay apart as 1, 2, 4 and 8, and the 16 of
    // structure 98.03.01 moves from rule 104 to rule 472.
    Conferir({{"111", 1}, {"113", 2}, {"128", 4}, {"130", 8}, {"104", 0}, {"472", 16}, {"52", 1}, {"56", 20}});
    ConferirTextos({{"50", "31/03/2024"}, {"51", "Não"}, {"53", "Sem justa causa"}, {"55", "Indenizado"}});
    NoContrato(2); // no cause of its own, and none of the contract before
    // Without a termination the pairs are joined: 1 + 2 = 3 in rule 111 and 4 + 8 = 12 in rule
    // 128, and the 16 is back in rule 104.
    Conferir({{"111", 3}, {"113", 0}, {"128", 12}, {"104", 16}});
    ConferirTextos({{"50", ""}, {"51", ""}});
    // The same sums, 3 and 12, now appear in rules 112 and 129 instead of 111 and 128.
    NoContrato(3); // commissions after the termination
    Conferir({{"112", 3}, {"114", 0}, {"129", 12}, {"470", 32}});
    ConferirTextos({{"51", "Sim"}, {"55", ""}});
}

TEST_F(Regras, LeavesGiveSituationsToContractsAndEvents)
{
    Incluir("SITUACAO (CODIGOSIT, TIPOSIT, DESCRSIT)",
            {"1, '01', 'Ativo'", "33, '03', 'Doença'", "10, '10', 'Atestado'", "7, '07', 'Demitido'"});
    Evento(3, "02.01.01", 1);
    // Contract n earns 100 * n in salary and n in event 3, so the hundreds and the units of a sum
    // tell salaries from event 3.
    for (const int contrato : {1, 2, 3, 4}) {
        Empregado(contrato, contrato * 100);
        Calcular(1, contrato, 3, contrato);
    }
    // Contract 1 is away all month, contract 2 from the 25th without an end, and contract 3 from
    // the 20th in situation 7. The two leaves of contract 4 both miss March: one ended in
    // February, the other begins in April.
    Incluir("AFASTAMENTO (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAAFAST, SEQ, CODIGOSIT, DIASLICMEDICA, DATATERMINO)",
            {"1, 1, '2024-03-01', 1, 33, 15, '2024-03-31'", "1, 2, '2024-03-25', 1, 33, 15, null", "1, 3, '2024-03-20', 1, 7, 0, null",
             "1, 4, '2024-04-02', 1, 33, 0, null", "1, 4, '2024-02-01', 1, 33, 0, '2024-02-10'"});
    Listar();
    // The 15 days of medical licence count as situation 10 before situation 33 begins. Those of
    // contract 2 run past the end of March, so it is still in 10, while contract 1 has already
    // reached 33.
    EXPECT_EQ(Linhas(p->cdsSituacao, "CodigoSit;QtdeFunc"), "1|1;7|1;10|1;33|1");
    // The licence runs 15 days from the 1st, so the leave is split at the 16th, which closes one
    // stretch and opens the next.
    ConferirTextos({{"13", "Doença"}, {"20", "01/03/2024 a 16/03/2024 - Atestado | 16/03/2024 a 31/03/2024 - Doença"}});
    // Rule 401 goes by event: situation 33 gets only event 3 of contracts 1 and 2 (1 + 2 = 3),
    // while their salaries stay in situation 1, as 100 + 200 + 404 = 704. Rule 150 with 2 goes by
    // contract: 101 + 202 + 404 = 707.
    Conferir({{"401, 33", 3},
              {"401, 7", 303},
              {"401, 1", 704},
              {"403, 1", 0},
              {"401", 0},
              {"407, 10", 1},
              {"150, 2, 7", 303},
              {"150, 2, 1", 707},
              {"150, 2, 3", 0},
              {"170, 2, 7", 1},
              {"170, 2, 1", 4},
              {"fpa(401, 33)+fpa(170)", 7}});
    NoContrato(4);
    ConferirTextos({{"13", "Ativo"}, {"20", ""}});
}

TEST_F(Regras, TheLastLeaveTellsWhoIsAtWork)
{
    Incluir("SITUACAO (CODIGOSIT, TIPOSIT)", {"1, '01'", "33, '03'", "7, '07'"});
    for (const int contrato : {1, 2, 3})
        Empregado(contrato, 100);
    // Contract 1 has two leaves in the month, and the one that ended on the 10th must not hide the
    // later one in situation 7. Contract 2 has been away since January, long past its 15 days.
    Incluir("AFASTAMENTO (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAAFAST, SEQ, CODIGOSIT, DIASLICMEDICA, DATATERMINO)",
            {"1, 1, '2024-03-01', 1, 33, 0, '2024-03-10'", "1, 1, '2024-03-20', 1, 7, 0, null", "1, 2, '2024-01-10', 1, 33, 15, null"});
    Listar();
    Conferir({{"170, 2, 7", 1}, {"170, 2, 3", 1}, {"170, 2, 1", 2}, {"407, 7", 1}, {"150, 2, 7", 100}});
}

TEST_F(Regras, APayrollThatBeginsLaterHasItsHealthPlansAndAlimony)
{
    Empregado(1, 100);
    // The payroll now begins in the middle of the month, yet the plan and the alimony stored for
    // period 1 must still be found.
    Executar("update PERIODOCALCULO set DATAINICIALFOLHA = '2024-03-16'");
    Incluir("CALCULOFUNCPLANOSAUDE (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOPERCALCULO, VALOR)", {"1, 1, 1, 50"});
    Incluir("CALCULOPENSAO (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOPERCALCULO, CODIGOBENEF, VALORPENSAO)", {"1, 1, 1, 1, 12"});
    Listar();
    EXPECT_EQ(Linhas(p->cdsPlanoSaude, "Valor") + '/' + Linhas(p->cdsPensaoJudicial, "Valor"), "50/12");
}

TEST_F(Regras, VacationsProvisionsAndTheRestOfAContract)
{
    Empregado(1, 100);
    Incluir("PERIODOAQUIS (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, DATAFINAL)",
            {"1, 1, '2023-01-01', '2023-12-31'", "1, 1, '2024-01-01', '2024-12-31'"});
    // The second receipt has the same acquisition period but TIPORECIBO 3; its 5 days must not
    // show up in rules 71 and 72.
    Incluir(
        "RECIBOFERIAS (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, DATAINICIALFERIAS, TIPORECIBO, DIASFERIAS, DIASABONO, CONCESSAOABONO, DATAABONO)",
        {"1, 1, '2023-01-01', '2024-03-10', 1, 20, 10, 0, '2024-03-10'", "1, 1, '2023-01-01', '2024-03-01', 3, 5, 5, 0, null"});
    // Only the rows of March count, whatever their acquisition period: 30 + 10 + 300 + 100 = 440
    // in rule 120 and 1 + 2 = 3 in rule 121. The nines of February would spoil either sum.
    Incluir("PROVISAOFERIAS (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, COMPET, MES, MES1TERC, AJUSTEINSS)",
            {"1, 1, '2022-01-01', '2024-03-01', 30, 10, 1", "1, 1, '2024-01-01', '2024-03-01', 300, 100, 2",
             "1, 1, '2024-01-01', '2024-02-01', 9, 9, 9"});
    Incluir("PROVISAO13 (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPET, MES, AJUSTE)", {"1, 1, '2024-02-01', 9, 9", "1, 1, '2024-03-01', 80, 3"});
    Incluir("CARGO (CODIGOCARGO, DESCRCARGO, CBO)", {"1, 'Caixa', '421125'", "2, 'Gerente', '1'"});
    // The second post begins after the month, so the contract is still "Caixa".
    Incluir("FUNCCARGO (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, CODIGOCARGO)", {"1, 1, '2020-01-01', 1", "1, 1, '2024-04-01', 2"});
    // The monthly load is in minutes: 13230 / 60 is 220 hours and 30 minutes, printed as "220:30".
    Incluir("ESCALA (CODIGOESCALA, CARGAHORMENSAL)", {"1, 13230"});
    Incluir("FUNCESCALA (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, CODIGOESCALA)", {"1, 1, '2020-01-01', 1"});
    Incluir("FUNCSINDICATO (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, CODIGOSIND)", {"1, 1, '2020-01-01', 6"});
    Incluir("DEPENDENTE (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGODEPEND, NOMEDEPEND)", {"1, 1, 1, 'Bia'"});
    // A row without a dependent belongs to the employee, so its 50 is listed under "Ana". The 9
    // belongs to another period and must stay out.
    Incluir("CALCULOFUNCPLANOSAUDE (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOPERCALCULO, CODIGODEPEND, VALOR)",
            {"1, 1, 1, 1, 25", "1, 1, 1, null, 50", "1, 1, 2, null, 9"});
    Incluir("RESCISAO (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPLEMENTAR)", {"1, 1, 0", "1, 1, 1"}); // they don't double the charges
    Incluir("PENSAOJUD (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOBENEF, NOMEBENEF)", {"1, 1, 1, 'Caio'"});
    // Two payments to one beneficiary make a single line of 12 + 3 = 15.
    Incluir("CALCULOPENSAO (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOPERCALCULO, CODIGOBENEF, VALORPENSAO)",
            {"1, 1, 1, 1, 12", "1, 1, 1, 1, 3"});
    Incluir("TABELAIRRF (DATAINICIAL, DEDUCAODEPENDENTE)", {"'2024-01-01', 150", "'2024-04-01', 189.59"});
    // The tax table follows the payment date, not the month of the payroll: paid on 5 April, it
    // takes the deduction of 189.59 that began on 1 April.
    Executar("update PERIODOCALCULO set DATAPGTO = '2024-04-05'");
    Listar();
    // Moves the shared CARGO record to another post after the listing; rules 5 and 7 must still
    // answer with the post of this contract.
    nFpaTabelas::CARGO->ExecuteQueryFilter("CODIGOCARGO = 2"); // somebody else uses the shared record
    EXPECT_EQ(Texto("70"), "01/01/2023 a 31/12/2023");
    Conferir({{"120", 440}, {"121", 3}, {"124", 83}, {"464", 189.59}});
    // CONCESSAOABONO 0 puts the 10 paid days first, from the 10th to the 19th, and the 20 days of
    // rest follow, from 20 March to 8 April.
    ConferirTextos({{"72", "10"},
                    {"73", "20/03/2024 a 08/04/2024"},
                    {"74", "10/03/2024 a 19/03/2024"},
                    {"71", "20"},
                    {"3", "01/01/2020"},
                    {"5", "Caixa"},
                    {"7", "421125"},
                    {"8", "CLT"},
                    {"500", "0006"},
                    {"501", "220:30"},
                    {"502", "Filial: 0001 - CNPJ/CPF: 1"}});
    EXPECT_EQ(Linhas(p->cdsPlanoSaude, "NomeBenef;Valor"), "Ana|50;Bia|25");
    EXPECT_EQ(Linhas(p->cdsPensaoJudicial, "NomeBenef;Valor"), "Caio|15");
    EXPECT_EQ(p->cdsQuebraFunc["TipoQuebraCaixa"].AsInteger(), 1) << "the union has no convention";
    EXPECT_TRUE(p->PegarValorCampo("FUNCCONTRATO", "NADA").IsNull());

    // The convention of May 2024 is later than the payroll, so the one of 2023 applies.
    Incluir("SINDCONVENCAO (CODIGOSIND, DATAINICIAL, TIPOQUEBRACAIXA)", {"6, '2023-05-01', 3", "6, '2024-05-01', 2"});
    Listar();
    EXPECT_EQ(p->cdsQuebraFunc["TipoQuebraCaixa"].AsInteger(), 3);
}

TEST_F(Regras, NoRuleLeavesItsTestToTheNext)
{
    Empregado(1, 1000, 1, "01", 1);
    Empregado(2, 200);
    Evento(5041, "99");
    Calcular(1, 1, 5041, 70);
    Calcular(1, 2, 5041, 7);
    Imposto(1, 1, "BASEINSSEMP, VALORINSS, BASEINSSCVA", "1000, 110, 1");
    Imposto(1, 1, "BASEINSS13EMP, BASEINSSCVA", "50, 2", 2);
    Imposto(1, 2, "BASEINSSEMP, VALORINSS, SALFAMILIA", "200, 16, 500");
    Imposto(1, 2, "VALORINSS", "999", 2);
    // Marks the row holding 999 so that it stays out of the sums; the amount is large enough to be
    // noticed if it slipped in.
    Executar("update IMPOSTOCALCULO set COMPROCESSO = '0' where VALORINSS = 999");
    Listar();
    // The first sum is 1000 + 50 + 110 + 16 = 1176. Rule 182 is 110 + 16 - 500 = -374, so a family
    // allowance above the contributions gives a negative amount.
    Conferir({{"fpa(183)+fpa(173)", 1176},
              {"184", 200},
              {"182", -374},
              {"fpa(150, 1, 2)+fpa(150)", 1400},
              {"150, 1", 0},
              {"170, 1, 1", 1},
              {"167", 7},
              {"117", 0},
              {"506", 1}});
    // Rule 506 reads the current tax row, not a sum: 1 in the first row and 2 in the next.
    p->cdsIC.Next();
    EXPECT_EQ(Fpa("506"), 2);
}

TEST_F(Regras, AValueIsComputedOnceAndThatOfABreakAnswersForItsContracts)
{
    Empregado(1, 10);
    Empregado(2, 20);
    Listar();
    EXPECT_EQ(Fpa("100"), 10);
    // Changes the amount in the data set after rule 100 has been computed, to tell a kept result
    // from a new one.
    p->cdsCE.Edit();
    p->cdsCE["Valor"] = 11;
    p->cdsCE.Post();
    // Rule 100 still gives the 10 it computed before. "100, 0" and rule 150 had not been asked
    // yet, so they see the change: 11, and 11 + 20 = 31.
    Conferir({{"100", 10}, {"100, 0", 11}, {"150", 31}});
    Listar();
    p->cdsQuebraFunc.Last();
    EXPECT_EQ(Fpa("100"), 20);
    p->cdsQuebraFunc.First();
    EXPECT_EQ(Fpa("100"), 10);

    // A parser that does not belong to the report can register the function too, and must get 0
    // rather than an amount of p.
    TnMathParser alheio;
    alheio.RegisterUserFunction("fpa", nFpaDPListarFpaTotal_U::fpaValorRegra);
    EXPECT_EQ(alheio.Execute("fpa(100)"), 0);
}

TEST_F(Regras, EveryColumnThatARuleNamesHasItsAmount)
{
    Empregado(1, 10);
    const std::pair<const char *, const char *> deImpostos[] = {
        {"174", "INSSPARTEEMP"},        {"175", "INSSENTFINANC"},     {"176", "INSSPARTESAT"},
        {"177", "INSSDIRAUTON"},        {"178", "ACRESSAT"},          {"179", "INSSPARTETERC"},
        {"180", "SALFAMILIA"},          {"181", "DEDUCAO"},           {"189", "VALORFGTSNORM"},
        {"190", "VALORFGTS13"},         {"191", "VALORADICFGTSNORM"}, {"192", "VALORADICFGTS13"},
        {"197", "ISENCAOFILANTROPICA"}, {"450", "BASEPISNORM"},       {"451", "VALORPISNORM"},
        {"452", "BASEPIS13"},           {"453", "VALORPIS13"},        {"484", "ISENCAOCONVENIOS"},
        {"504", "VALORRETSEST"},        {"505", "VALORRETSENAT"},     {"507", "BASEINSSCVA"}};
    // Creates the tax row that the updates below fill in; its own contribution is 0, so it adds
    // nothing to rule 182.
    Imposto(1, 1, "VALORINSS", "0");
    // Each column receives the number of its rule, so a rule that reads its neighbour's column
    // returns the wrong number.
    for (const auto &[regra, coluna] : deImpostos)
        Executar(QString("update IMPOSTOCALCULO set %1 = %2").arg(coluna, regra));
    Listar();
    for (const auto &[regra, coluna] : deImpostos)
        EXPECT_EQ(Fpa(regra), atoi(regra)) << coluna;
    // Rule 182 adds five columns and takes three away, which makes 326; the 175 of INSSENTFINANC
    // is not in it and appears in rule 352 instead.
    Conferir({{"182", 174 + 176 + 177 + 178 + 179 - 180 - 181 - 197}, {"352", 175}, {"353", 176}, {"354", 177}, {"355", 178}});
}

TEST_F(Regras, EveryColumnOfAContractHasItsRule)
{
    Empregado(1, 10);
    Executar("update FUNCCONTRATO set FORMACALCULO = 4, DIACONTREXP = 11, DIAPRORROGCONTREXP = 12");
    Incluir("RESCISAO (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPLEMENTAR, TIPORESCISAO, DATARESC, DATAAVPREVIO, DIASAVINDEN, DIASAVREAV)",
            {"1, 1, 0, 1, '2024-03-20', '2024-02-19', 57, 58"});
    // A rule that adds two columns gets its number in parts: AJUSTE 100 + AJUSTE1TERC 20 = 120,
    // and AJUSTEFGTS 100 + MESFGTS 22 = 122.
    Incluir("PROVISAOFERIAS (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, COMPET, AJUSTE, AJUSTE1TERC, MESINSS, AJUSTEFGTS, MESFGTS, "
            "AJUSTEPIS, MESPIS)",
            {"1, 1, '2023-01-01', '2024-03-01', 100, 20, 121, 100, 22, 100, 23"});
    Incluir("PROVISAO13 (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPET, AJUSTEINSS, MESINSS, AJUSTEFGTS, MESFGTS, AJUSTEPIS, MESPIS)",
            {"1, 1, '2024-03-01', 100, 25, 100, 26, 100, 27"});
    // With CONCESSAOABONO 1 the rest comes first, so its 20 days run from the 10th to the 29th. No
    // DATAABONO is given, and rule 74 stays empty.
    Incluir("RECIBOFERIAS (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, DATAINICIALFERIAS, TIPORECIBO, DIASFERIAS, DIASABONO, "
            "CONCESSAOABONO, DATAPGTO, DATARETORNOFERIAS)",
            {"1, 1, '2023-01-01', '2024-03-10', 1, 20, 10, 1, '2024-03-08', '2024-03-30'"});
    Incluir("ORGANOGRAMA (CODIGOEMPRESA, CODIGOESTAB, CLASSIFORGAN, DESCRORGAN)", {"1, 1, '01', 'Vendas'"});
    for (const auto &[evento, tipo, regra] :
         {std::array{5042, 4, 118}, {5043, 4, 119}, {12, 2, 402}, {14, 4, 404}, {15, 5, 405}, {16, 6, 406}}) {
        Evento(evento, "99", tipo);
        Calcular(1, 1, evento, regra);
    }
    Listar();
    // atoi stops at the comma, so "402, 1" is expected to give 402.
    for (const char *regra : {"4", "11", "12", "57", "58", "118", "119", "120", "121", "122", "123", "125", "126", "127", "402, 1",
                              "404, 1", "405, 1", "406, 1"})
        EXPECT_EQ(Fpa(regra), atoi(regra));
    ConferirTextos({{"54", "19/02/2024"},
                    {"73", "10/03/2024 a 29/03/2024"},
                    {"74", ""},
                    {"75", "08/03/2024"},
                    {"76", "30/03/2024"},
                    {"503", "Organograma: 001 - Vendas"}});
}
