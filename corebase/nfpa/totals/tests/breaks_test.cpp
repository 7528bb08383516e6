/*
 * Checks how payroll amounts are split over the breaks of a listing and what the rules total
 * there. Each test fills tables through the fixture's helpers, calls Listar with the parameters in
 * question and compares rows or rule results. PorQuebra writes the breaks in order as code=total,
 * the company first. Many tests change the tables and list again, so later steps rest on the data
 * of the earlier ones, and a change shows after the next Listar.
 */
#include "nTotaisDeTeste.h"

using Quebras = TotaisDeTeste;

// With two levels of the chart, 01.02.03 and 01.02.04 meet in 01.02, giving 1000 + 200 = 1200. The
// unit 02 has no second level, so it stands again under itself, and its description stays blank
// because no ORGANOGRAMA row exists for it.
TEST_F(Quebras, AmountsRollUpThroughTheChartToTheCompany)
{
    Empregado(1, 1000, 1, "01.02.03");
    Empregado(2, 200, 1, "01.02.04");
    Empregado(3, 30, 2, "02");
    Calcular(1, 1, 2, 100);
    Evento(3, "04.01.01", 1);
    Calcular(1, 1, 3, 0);
    Calcular(1, 2, 3, 0);
    // The reference becomes the contract's number, so the sum for event 1 is 1 + 2 + 3 = 6. Event
    // 3 has contracts 1 and 2, which would add up to 3, but 2 is expected.
    Executar("update CALCULOEVENTO set REFEREVENTO = CODIGOFUNCCONTR");
    Incluir("ORGANOGRAMA (CODIGOEMPRESA, CODIGOESTAB, CLASSIFORGAN, DESCRORGAN)", {"1, 1, '01', 'Vendas'", "1, 1, '01.02', 'Balcão'"});
    Listar({{"pQuebra", 3}, {"pNivel", 2}});
    EXPECT_EQ(Linhas(p->cdsQuebra, "IDQuebraPai;Descr"),
              "|0001 - Aurora;1|Filial: 0001 - Loja - CNPJ/CPF: 1;2|Organograma[1]: 01 - Vendas;3|Organograma[2]: 01.02 - Balcão;"
              "1|Filial: 0002 - Loja - CNPJ/CPF: 2;5|Organograma[1]: 02 - ;6|Organograma[2]: 02 - ");
    EXPECT_EQ(PorQuebra("150"), "1=1230 1=1200 01=1200 01.02=1200 2=30 02=30 02=30");
    EXPECT_EQ(Linhas(p->cdsCETotal, "CodigoEvento;Referencia;Valor"), "1|6|1230;2|1|100;3|2|0") << "twelfths are not added";
    EXPECT_EQ(Linhas(p->cdsProvTotal, "CodigoEvento") + '/' + Linhas(p->cdsDescTotal, "CodigoEvento"), "1;3/2");
    EXPECT_EQ(Linhas(p->cdsSituacao, "CodigoSit;QtdeFunc"), "1|3");

    // Without the separation the datasets for earnings stay empty, yet the total must not change.
    Listar({{"pSepararProvDesc", 0}});
    EXPECT_EQ(PorQuebra("150"), "1=1230");
    EXPECT_TRUE(p->cdsProv.IsEmpty() && p->cdsProvTotal.IsEmpty());
}

// The amounts 1, 20 and 300 make each sum tell which contracts are in it: 301 is the first and the
// third. The second company uses the same codes with 4000, which would show in a total if the
// company were missing from a condition.
TEST_F(Quebras, FiltersWithSeveralCodesLeaveTheOthersOut)
{
    Empregado(1, 1, 1, "01", 1);
    Empregado(2, 20, 1, "02");
    Empregado(3, 300, 2, "03");
    CriarEmpresa(2); // with the same contract and period
    CriarContrato(1, "Rui", 2);
    CriarPeriodo(1, "01/03/2024", 1, 2);
    Calcular(1, 1, 1, 4000, 2);
    // Fifty branches that don't exist come before the real one, so the list has 51 codes and the
    // match is the last.
    QString muitas = "2";
    for (int estab = 10; estab < 60; ++estab)
        muitas.prepend(QString("%1;").arg(estab));
    const std::pair<TnValores, double> casos[] = {
        {{}, 321},
        {{{"pCodigoFuncContr", "1;3..5"}}, 301},
        {{{"pCodigoEstab", muitas}}, 300},
        {{{"pClassifOrgan", "01;02"}}, 21},
        {{{"pCodigoTipoContrato", "2;9"}}, 320},
        {{{"pExibir", "terc"}}, 0},
        {{{"pCompet", "01/04/2024"}}, 0},
        {{{"pCompet", Variant()}}, 0},
        {{{"pCodigoPerCalculo", 9}}, 0},
    };
    for (const auto &[parametros, total] : casos) {
        Listar(parametros);
        EXPECT_EQ(Fpa("150"), total) << (parametros.empty() ? "" : parametros[0].first);
    }
    // Text that isn't a list of codes must be refused with an exception, not turned into an empty
    // listing.
    EXPECT_THROW(Listar({{"pCodigoEstab", "1) or (1 = 1"}}), EnField);
}

// A total walks the same datasets the listing stands on, so each of them is first moved off its
// start. Afterwards the people, the events, the order and the range of the break must be as
// before.
TEST_F(Quebras, ATotalLeavesTheListingWhereItWas)
{
    Empregado(1, 10, 1, "01", 2, "Zilda");
    Empregado(2, 20, 1, "01", 2, "Ângela");
    Empregado(3, 40, 2);
    Calcular(1, 1, 2, 5);
    Listar({{"pQuebra", 2}, {"pOrdenarFunc", 2}, {"pOrdenarEvento", 2}});
    NaQuebra(2);
    p->cdsQuebraFunc.Next();
    p->cdsCE.Next();
    // The break goes back to the company while the people still have the range of break 2. The
    // totals therefore cover all three contracts, 10 + 20 + 40 = 70, but the list of people keeps
    // the two of the branch.
    p->cdsQuebra.First();
    Conferir({{"150", 70}, {"170", 3}, {"102", 5}});
    EXPECT_EQ(p->cdsCE["DescrEvento"].AsString(), "Salário");
    EXPECT_EQ(Texto("2"), "Zilda");
    EXPECT_EQ(Linhas(p->cdsQuebraFunc, "CodigoFuncContr"), "2;1");
    // Moves past Zilda, the last one. Being at the end is a position too, and a total must not
    // bring the dataset back to a row.
    p->cdsQuebraFunc.Next();
    EXPECT_EQ(Fpa("152"), 5);
    EXPECT_TRUE(p->cdsQuebraFunc.Eof());
}

// Contract 1 is shared 60 to 40 between companies 7 and 8, and contract 2 isn't shared, so its 50
// stand under 0. The later parts change these shares and the places behind them step by step.
TEST_F(Quebras, AnApportionedContractStandsOnlyWhereItHasAShare)
{
    Empregado(1, 100, 1, "01", 1);
    Empregado(2, 50);
    Incluir("CFGEMPRESAFPA (CODIGOEMPRESA, UTILRATEIO)", {"1, '1'"});
    Incluir("OUTRAEMPRESA (CODIGOOUTEMP, NOMEOUTEMP, INSCRFEDERAL)", {"7, 'Obra', '77'", "8, 'Ponte', '88'"});
    Incluir("OUTRAEMPEMP (CODIGOEMPRESA, CODIGOOUTEMP, CODIGOLOCALCTB)", {"1, 7, 12", "1, 8, 5"});
    Incluir("CALCULORATEIO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, CODIGOEVENTO, CODIGOOUTEMP, VALOREVENTO)",
            {"1, 1, 1, 1, 7, 60", "1, 1, 1, 1, 8, 40"});
    // The tax names company 8 itself, so its 4 go there whole and aren't split by the shares of
    // the salary.
    Imposto(1, 1, "CODIGOOUTEMP, VALORINSS", "8, 4");
    Listar({{"pQuebra", 4}});
    EXPECT_EQ(Linhas(p->cdsQuebra, "Descr"),
              "0001 - Aurora;Rateio: 0 - Sem Rateio;Rateio: 0007 - Obra - CNPJ/CPF: 77;Rateio: 0008 - Ponte - CNPJ/CPF: 88");
    EXPECT_EQ(PorQuebra("150"), "1=150 0=50 7=60 8=40");
    EXPECT_EQ(PorQuebra("173"), "1=4 0=0 7=0 8=4");
    EXPECT_EQ(PorQuebra("407, 1"), "1=2 0=1 7=1 8=0") << "a contract is counted once";
    NaQuebra(2);
    EXPECT_EQ(Linhas(p->cdsTipoContrato, "CodigoTipoContr"), "2") << "nothing stays of the director, who has no share here";
    Listar({{"pQuebra", 4}, {"pCodigoOutEmp", "8"}});
    EXPECT_EQ(PorQuebra("150"), "1=40 8=40");
    // A share without a company belongs to the payroll's own company, so its 40 join the 50 of
    // contract 2 and make 90. The deduction of 3 has no shares at all and lands under 0 as well.
    Executar("update CALCULORATEIO set CODIGOOUTEMP = null where CODIGOOUTEMP = 8");
    Calcular(1, 1, 2, 3);
    Listar({{"pQuebra", 4}});
    EXPECT_EQ(PorQuebra("150"), "1=150 0=90 7=60") << "the company's own share";
    EXPECT_EQ(PorQuebra("152"), "1=3 0=3 7=0") << "a deduction that isn't shared out";
    EXPECT_EQ(Fpa("170"), 2);
    // Undoes the two changes above, so that the next part starts from the first shares again.
    Executar("update CALCULORATEIO set CODIGOOUTEMP = 8 where CODIGOOUTEMP is null");
    Executar("delete from CALCULOEVENTO where CODIGOEVENTO = 2");

    // Each share goes to the accounting place of its company, 7 to place 12 and 8 to place 5.
    // Place 5 thus has 40 + 50 and the tax of 4, which is 94. Contract 2 moves to place 12 in
    // 2025, after the listed month, and still counts at place 5.
    Incluir("LOCALCONTABIL (CODIGOEMPRESA, CODIGOLOCALCTB, DESCRLOCALCTB)", {"1, 5, 'Sede'"});
    Incluir("FUNCLOCALCTB (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAOPCAO, CODIGOLOCALCTB, LOCALCTBRATEIO)",
            {"1, 1, '2020-01-01', 5, 2", "1, 2, '2020-01-01', 5, 1", "1, 2, '2025-01-01', 12, 1"});
    Listar({{"pQuebra", 5}});
    EXPECT_EQ(Linhas(p->cdsQuebra, "Descr"), "0001 - Aurora;Local Contábil: 0005 - Sede;Local Contábil: 0012 - Sem Local Contábil");
    EXPECT_EQ(PorQuebra("fpa(150)+fpa(173)"), "1=154 5=94 12=60");
    // Contract 1 now counts at its own place in spite of its shares, so place 5 has 100 + 50.
    Executar("update FUNCLOCALCTB set LOCALCTBRATEIO = 1");
    Calcular(1, 1, 2, 3); // which isn't shared out
    Listar({{"pQuebra", 5}});
    EXPECT_EQ(PorQuebra("150"), "1=150 5=150") << "others share him, but he counts at his own place";

    // The rows in CALCULORATEIO are still there. With the option off they must neither split the
    // 150 nor add to it.
    Executar("update CFGEMPRESAFPA set UTILRATEIO = '0'");
    Listar({{"pQuebra", 4}});
    EXPECT_EQ(PorQuebra("150"), "1=150 0=150") << "old shares don't multiply the payroll";
}

// Contract 1 teaches two types of class, 70 for type 3 and 30 for type 4; contract 2 has none and
// stands under 0. Rule 6 gives the rate of the class type in its break and the contract's salary
// where there is no type.
TEST_F(Quebras, ATeacherHasTheRateOfEachClassType)
{
    Empregado(1, 100);
    Empregado(2, 50);
    Incluir("CFGEMPRESAFPA (CODIGOEMPRESA)", {"1"});
    Incluir("PROFTIPOAULA (CODIGOEMPRESA, CODIGOPROFTIPOAULA, DESCRPROFTIPOAULA)", {"1, 3, 'Piano'", "1, 4, 'Canto'", "1, 5, 'Dança'"});
    Incluir("CALCULOPROF (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, CODIGOEVENTO, CODIGOPROFTIPOAULA, VALOREVENTO)",
            {"1, 1, 1, 1, 3, 70", "1, 1, 1, 1, 4, 30"});
    Incluir("FUNCSALARIO (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, VALORSAL)", {"1, 1, '2020-01-01', 900", "1, 2, '2020-01-01', 800"});
    Incluir("FUNCSALARIOPROF (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, CODIGOPROFTIPOAULA, VALORAULA)",
            {"1, 1, '2020-01-01', 3, 35", "1, 1, '2020-01-01', 4, 15"});
    Listar({{"pQuebra", 6}});
    EXPECT_EQ(PorQuebra("150"), "1=150 1=150 0=50 3=70 4=30");
    // These are numbers of breaks, not of class types: 1 is the company, 2 the branch, and 3, 4
    // and 5 are the types 0, 3 and 4.
    for (const auto &[quebra, salario] : {std::pair{3, 800}, {4, 35}, {5, 15}}) {
        NaQuebra(quebra);
        EXPECT_EQ(Fpa("6"), salario);
    }
    EXPECT_EQ(p->cdsQuebra["Descr"].AsString(), "Tipo Aula: 0004 - Canto");

    // Each contract now gets a break of its own with its class types below it. Codes can therefore
    // repeat in the text: the second 1=150 is the branch, and 1=100 is the contract.
    Listar({{"pQuebra", 2}, {"pDetalharTipoAula", 1}, {"pOrdenarFunc", 2}});
    EXPECT_EQ(PorQuebra("150"), "1=150 1=150 2=50 0=50 1=100 3=70 4=30");
    // Type 5 has no amounts and gets no break, and the company's total shrinks to what the filter
    // leaves.
    Listar({{"pDetalharTipoAula", 1}, {"pTipoRel", 2}, {"pCodigoProfTipoAula", "4;5"}});
    EXPECT_EQ(PorQuebra("150"), "1=30 4=30");

    // Classes of another month, and what isn't shared out.
    Incluir("CALCULOPROF (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, CODIGOEVENTO, CODIGOPROFTIPOAULA, VALOREVENTO)",
            {"1, 9, 2, 1, 3, 1"});
    Calcular(1, 1, 2, 8);
    for (const int quebra : {1, 6}) {
        Listar({{"pDetalharTipoAula", 1}, {"pQuebra", quebra}});
        Conferir({{"150", 150}, {"152", 8}, {"170", 2}});
    }
}

// The transfer on 25 March comes after the first calculation, so its 100 stay in branch 1.
TEST_F(Quebras, WhoMovesAfterACalculationStaysWhereItWasMade)
{
    Empregado(1, 100);
    Incluir("FUNCLOCAL (CODIGOEMPRESA, CODIGOFUNCCONTR, DATATRANSF, CODIGOESTAB, CLASSIFORGAN)", {"1, 1, '2024-03-25', 2, '01'"});
    Listar({{"pQuebra", 2}});
    EXPECT_EQ(PorQuebra("150"), "1=100 1=100");

    CriarPeriodo(2, "01/03/2024");
    Calcular(2, 1, 1, 30);
    // The second calculation was made at the new place. Listed together, the contract stands once,
    // in branch 2, with both amounts: 100 + 30.
    Executar("update FUNCPERCALCULO set DATALOCAL = '2024-03-25' where CODIGOPERCALCULO = 2");
    Listar({{"pQuebra", 2}});
    EXPECT_EQ(PorQuebra("150"), "1=130 2=130");
}

// Period 10 groups 11 and 12, and each member's amounts equal its own number, so 23 means both
// were added, while 11 or 12 shows which one was taken.
TEST_F(Quebras, AGroupingAddsItsPeriodsAndAMemberKnowsTheOthersTaxes)
{
    Empregado(1, 0);
    Evento(3, "98.01.01");
    Evento(4, "98.02.01");
    for (const int periodo : {12, 11, 10})
        CriarPeriodo(periodo, periodo == 10 ? "01/03/2024" : "01/01/2024", 7);
    // nullif leaves period 10 without a grouping, since it would otherwise belong to itself, and
    // gives 10 to the other two.
    Executar(
        "update PERIODOCALCULO set TIPODCTOCOMPL = 3, CODIGOPERCALCULOAGRUPADOR = nullif(10, CODIGOPERCALCULO) where CODIGOTIPOCALC = 7");
    Incluir("PERIODOCALCULOOUTINF (CODIGOEMPRESA, CODIGOPERCALCULO, PERIODOINICIAL, PERIODOFINAL)", {"1, 10, '2024-01-01', '2024-03-31'"});
    for (const int periodo : {11, 12}) {
        for (const int evento : {1, 3, 4})
            Calcular(periodo, 1, evento, periodo);
        Imposto(periodo, 1, "ACRESFAP, CHAVEDEBITOGPS", QString("%1, %1").arg(periodo));
    }
    // Guide 11 matches the key in a tax of period 11. Guide 13 matches none and must stay out, and
    // the tax with key 12 has no guide.
    Incluir("DEBITOGPS (CODIGOEMPRESA, CHAVEDEBITOGPS, CODIGOESTAB, TIPOGPS, DATALCTOCTR)",
            {"1, 11, 1, 9, '2024-03-01'", "1, 13, 1, 9, '2024-03-01'"});
    Executar("update PERIODOCALCULO set TIPOINTEGRACAO = 2");
    const TnValores agrupador{{"pCodigoTipoCalc", 7}, {"pCodigoPerCalculo", 10}};
    Listar(agrupador);
    // The start comes from the period given for the grouping, which begins in January, though
    // period 10 itself is of March.
    EXPECT_EQ(p->DataInicialFolha, Dia("01/01/2024"));
    Conferir({{"100", 23}, {"108", 12}, {"111", 23}, {"112", 23}, {"368", 23}});
    EXPECT_EQ(Linhas(p->cdsDebitoGPS, "ChaveDebitoGPS"), "11");

    Evento(5, "98.01.16");
    Calcular(11, 1, 5, 100);
    Listar(agrupador);
    EXPECT_EQ(Fpa("112"), 111) << "with the FGTS of complementary payrolls, the smallest value";
    Incluir("CFGEMPRESAFPA (CODIGOEMPRESA, UTILRATEIO)", {"1, '1'"});
    // Sharing is switched on but nobody has shares, so under these breaks the members must still
    // add up.
    for (const int quebra : {4, 5, 6}) {
        Listar({agrupador[0], agrupador[1], {"pQuebra", quebra}});
        EXPECT_EQ(Fpa("150"), 23);
    }

    // Listed by itself, member 11 has its own tax of 11, and with the argument 1 the rule gives
    // the 12 of the other member. The last formula adds both to 23.
    Listar({{"pCodigoTipoCalc", 7}, {"pCodigoPerCalculo", 11}, {"pCompet", "01/01/2024"}});
    Conferir({{"368", 11}, {"368, 1", 12}, {"fpa(368, 1)+fpa(176)", 23}});
}

// Period 6 is created first, so the order of insertion would give the wrong one. The final date is
// moved by the period's code to tell them apart: 5 days after 01/03 is 06/03.
TEST_F(Quebras, TheFirstPeriodByCodeGivesTheDates)
{
    CriarPeriodo(6, "01/03/2024", 2);
    CriarPeriodo(5, "01/03/2024", 2);
    Executar("update PERIODOCALCULO set DATAFINALFOLHA = DATAINICIALFOLHA + CODIGOPERCALCULO");
    Listar({{"pCodigoTipoCalc", 2}});
    EXPECT_EQ(p->DataFinalFolha, Dia("06/03/2024"));
}

// The taxes on the thirteenth salary paid in June are 10, 20 and 30 for the three contracts. In
// December the first two are due; contract 3 ended in August and isn't among them.
TEST_F(Quebras, AnEarlyThirteenthSalaryPaysItsTaxesInTheContractsOwnBreak)
{
    CriarPeriodo(20, "01/06/2024", 23);
    CriarPeriodo(21, "01/12/2024", 21);
    for (const int contrato : {1, 2, 3}) {
        Empregado(contrato, 0, contrato == 1 ? 1 : 2);
        Calcular(20, contrato, 1, 500);
        Imposto(20, contrato, "VALORINSS13", QString::number(contrato * 10));
    }
    Calcular(21, 1, 1, 70);
    Incluir("RESCISAO (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPLEMENTAR, DATAPGTORESC)", {"1, 3, 0, '2024-08-10'"});
    Listar({{"pCodigoTipoCalc", 21}, {"pCompet", "01/12/2024"}, {"pQuebra", 2}});
    EXPECT_EQ(PorQuebra("461"), "1=30 1=10 2=20");
    // Contract 1 is in June's and December's periods, and the 500 paid in June must not come into
    // December's earnings.
    EXPECT_EQ(Fpa("150"), 70) << "a contract of both periods stands there once";

    for (const int periodo : {30, 31})
        CriarPeriodo(periodo, "01/08/2024", 7);
    Executar("update PERIODOCALCULO set TIPODCTOCOMPL = 1, CODIGOPERCALCULOAGRUPADOR = 29 where CODIGOTIPOCALC = 7");
    // Gives contract 1 a place in the August listing, so that branch 1 appears with 0. The 30
    // belong to contract 3, whose termination was paid in that month.
    Calcular(30, 1, 1, 5);
    Listar({{"pCodigoTipoCalc", 7}, {"pCodigoPerCalculo", 30}, {"pCompet", "01/08/2024"}, {"pQuebra", 2}});
    EXPECT_EQ(PorQuebra("461"), "1=30 1=0 2=30");
}

// Two payrolls of the same month add up, 100 + 60 and 10 + 16, while the contract is counted once.
// Rule 158 expects 16 and not 26. Going through all six breaks makes sure that none of them
// doubles or drops a period.
TEST_F(Quebras, PayrollsOfOneMonthAddUpUnderEveryBreak)
{
    Empregado(1, 100);
    CriarPeriodo(2, "01/03/2024");
    Calcular(2, 1, 1, 60);
    Evento(3, "98.01.01");
    Evento(4, "98.02.01");
    Incluir("EVENTO (CODIGOEVENTO, TIPOEVENTO)", {"5, 2"}); // without a structure
    for (const int evento : {3, 4, 5}) {
        Calcular(1, 1, evento, 10);
        Calcular(2, 1, evento, 16);
    }
    Incluir("CFGEMPRESAFPA (CODIGOEMPRESA, UTILRATEIO)", {"1, '1'"});
    for (int quebra = 1; quebra <= 6; ++quebra) {
        SCOPED_TRACE(quebra);
        Listar({{"pQuebra", quebra}});
        Conferir({{"150", 160}, {"151", 26}, {"161", 26}, {"158", 16}, {"170", 1}, {"401, 1", 160}});
    }
    Listar({{"pCodigoPerCalculo", 2}});
    EXPECT_EQ(Fpa("150"), 60);

    Executar("update PERIODOCALCULO set CODIGOTIPOCALC = 7, TIPODCTOCOMPL = 1");
    Listar({{"pCodigoTipoCalc", 7}});
    // For complementary payrolls the amounts aren't added: 100 is expected, not 160.
    EXPECT_EQ(Fpa("150"), 100) << "one complementary payroll may repeat another";
}

// Company 9 and class type 9 have no share, so nothing but the company's row is left. The formula
// includes the tax of 8, so that it can't slip past the filter either.
TEST_F(Quebras, AFilterThatFindsNoShareListsNobody)
{
    Empregado(1, 100);
    Imposto(1, 1, "VALORINSS", "8");
    Incluir("CFGEMPRESAFPA (CODIGOEMPRESA, UTILRATEIO)", {"1, '1'"});
    for (const auto &[quebra, filtro] : {std::pair{4, "pCodigoOutEmp"}, {6, "pCodigoProfTipoAula"}}) {
        Listar({{"pQuebra", quebra}, {filtro, "9"}});
        EXPECT_EQ(PorQuebra("fpa(150)+fpa(173)"), "1=0") << filtro;
    }
}

// Combines all these filters with each break and two orders, twelve listings in all, so that
// conditions which work one by one are also tried together. Contract 2 is in branch 2, which
// pCodigoEstab leaves out, so its 20 must not appear.
TEST_F(Quebras, AllFiltersGoTogetherUnderEveryBreak)
{
    Empregado(1, 100, 1, "01", 2, "Maria Aparecida dos Santos Albuquerque Cavalcanti");
    Empregado(2, 20, 2);
    // Names of this length go through the descriptions and the sorting of each listing.
    Executar("update ESTAB set NOMEESTAB = rpad('Loja', 50, 'a')");
    Incluir("CFGEMPRESAFPA (CODIGOEMPRESA, UTILRATEIO)", {"1, '1'"});
    Incluir("OUTRAEMPRESA (CODIGOOUTEMP)", {"7"});
    Incluir("PROFTIPOAULA (CODIGOEMPRESA, CODIGOPROFTIPOAULA)", {"1, 3"});
    // The same amount of 100 is entered as a share of a company and as a class, so the contract
    // has one part either way and the total stays 100 under each break.
    for (const char *tabela : {"CALCULORATEIO", "CALCULOPROF"})
        Incluir(QString(tabela) + " (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, CODIGOEVENTO, CODIGOPROFTIPOAULA, VALOREVENTO)",
                {"1, 1, 1, 1, 3, 100"});
    Executar("update CALCULORATEIO set CODIGOOUTEMP = 7");
    for (int quebra = 1; quebra <= 6; ++quebra)
        for (const int ordem : {2, 3}) { // nobody has a time-clock number
            Listar({{"pQuebra", quebra},
                    {"pDetalharTipoAula", 1},
                    {"pOrdenarFunc", ordem},
                    {"pCodigoEstab", "1;5..6"},
                    {"pCodigoFuncContr", "1..2;9"},
                    {"pCodigoTerc", "1;2"},
                    {"pCodigoOutEmp", "7;8"},
                    {"pClassifOrgan", "01;03..04"},
                    {"pCodigoTipoContrato", "1;2"},
                    {"pCodigoProfTipoAula", "3;4"}});
            EXPECT_EQ(Fpa("150"), 100) << quebra << ' ' << ordem;
            EXPECT_EQ(Fpa("100"), 100) << quebra << ' ' << ordem;
        }
}
