/*
 * Checks the rules about payments to payees and to other companies, about the contribution guides
 * and union debits, and about the rates that apply to them. Pagar and PagarEmpresa store payments
 * of company 1 for March 2024, and Taxas stores the rates; the tests then call Listar and read the
 * rules for the current break, payment or guide. Moving to the next record of a data set of p
 * changes what the rules answer, so the order of the checks matters. PorQuebra shows one rule for
 * all breaks at once, as "code=amount" pairs in listing order.
 */
#include "nCadastrosDeTeste.h"
#include "nTotaisDeTeste.h"

class Pagamentos : public TotaisDeTeste {
protected:
    /// Services are "code, amount, amount withheld".
    static void Pagar(int terceiro, int seq, int origem, const QStringList &servicos, int estab = 1)
    {
        // Updates or inserts, because a payee may be paid more than once in a test and must exist
        // before its payments.
        Executar("update or insert into TERCEIRO (CODIGOTERC, NOMETERC) values (?, ?)", {terceiro, QString("Terceiro %1").arg(terceiro)});
        // The start of the key that the payment shares with its services; the callers' text is
        // appended to it as further columns, so the order of the values matters.
        const QString chave = QString("1, %1, '2024-03-01', %2, ").arg(terceiro).arg(seq);
        Incluir("TERCEIROPGTO (CODIGOEMPRESA, CODIGOTERC, COMPET, SEQ, GPSORIGEM, CODIGOESTAB)",
                {chave + QString("%1, %2").arg(origem).arg(estab)});
        for (const QString &servico : servicos)
            Incluir("TERCEIROPGTOSERVICO (CODIGOEMPRESA, CODIGOTERC, COMPET, SEQ, CODIGOSERVICO, VALOR, VALORRETIDO)", {chave + servico});
    }
    static void PagarEmpresa(int outEmp, int seq, int origem, double gps, int estab = 1)
    {
        Executar("update or insert into OUTRAEMPRESA (CODIGOOUTEMP, NOMEOUTEMP) values (?, 'Cooperativa')", {outEmp});
        InsertRegistro("OUTRAEMPPGTO", "CODIGOEMPRESA, CODIGOOUTEMP, COMPET, SEQ, GPSORIGEM, CODIGOESTAB",
                       {1, outEmp, Dia("01/03/2024"), seq, origem, estab});
        // The gross amount is ten times that of the guide, so the two cannot be confused: 570 for
        // the guide means 5700 gross.
        InsertRegistro("OUTRAEMPPGTOSERVICO", "CODIGOEMPRESA, CODIGOOUTEMP, COMPET, SEQ, VALORBRUTO, GPSVALOR",
                       {1, outEmp, Dia("01/03/2024"), seq, gps * 10, gps});
    }
    static void Taxas()
    {
        // Establishment 1 uses table 2 and establishment 2 uses table 3. Table 1 belongs to
        // neither, so its rate of 1 shows up only where a unit of the chart names it.
        Incluir("CFGESTABFPA (CODIGOEMPRESA, CODIGOESTAB, CODIGOTABGPS)", {"1, 1, 2", "1, 2, 3"});
        Incluir("GPS (CODIGOEMPRESA, CODIGOTABGPS, DATAINICIAL, PERCPARTEEMP, PERCDIRAUTON, PERCISENCAOFILANT, CODIGOIMPOSTO)",
                {"1, 1, '2010-01-01', 1, 0, 0, 0", "1, 2, '2019-01-01', 19, 0, 0, 0", "1, 2, '2020-01-01', 20, 15, 50, 2100",
                 "1, 3, '2020-01-01', 30, 0, 0, 0"});
    }
};

TEST_F(Pagamentos, EachPayeeAndPaymentHasItsOwnAmounts)
{
    Taxas();
    // The null in service 9010 checks that a missing withheld amount does not wipe out the sum.
    Pagar(1, 1, 3,
          {"9000, 80, 10", "9010, 50, null", "9011, 7, 0", "9066, 200, 0", "9050, 11, 0", "9051, 1.5, 0", "9051, 0.5, 0", "9052, 3, 0",
           "9063, 4, 0"});
    Pagar(1, 2, 1, {"9001, 30, 0", "9054, 1, 0"}); // without a base for the guide
    Pagar(2, 1, 4, {"9000, 40, 0", "9066, 40, 0"});
    Listar();
    // Rule 465 is 20% of the 200 in this payment, while rule 276 covers both payees: 15% of 200 +
    // 40 is 36.
    Conferir({{"262", 100},
              {"251", 120},
              {"252", 7},
              {"253", 100},
              {"264", 79},
              {"268", 12},
              {"483", 1},
              {"465", 40},
              {"466", 40},
              {"261", 2100},
              {"269", 140},
              {"272", 240},
              {"467", 40},
              {"276", 36},
              {"277", 20},
              {"fpa(277)+fpa(270)+fpa(272, 0)", 267}});
    ConferirTextos({{"201", "Terceiro 1"}, {"258", "Transp.Autônomo - Cargas"}});
    p->cdsTercPgto.Next();
    Conferir({{"250", 2}, {"251", 30}, {"465", 0}});
    p->cdsQuebraTerc.Next();
    Conferir({{"262", 40}, {"200", 2}, {"466", 0}});

    // The option of 2 March begins a day after the payroll does, so the one of January is in
    // force.
    Incluir("CFGEMPRESAFPAOPCAO (CODIGOEMPRESA, DATAOPCAO, PORTEEMP)", {"1, '2024-01-01', 2", "1, '2024-03-02', 1"});
    Listar();
    Conferir({{"276", 0}, {"467", 0}, {"179", 0}, {"269", 140}});
    // Neither a listing of employees only nor a payroll of type 10 has payments to payees, so the
    // 140 of before becomes 0.
    Listar({{"pExibir", "FUNC"}});
    EXPECT_EQ(Fpa("269"), 0);
    CriarPeriodo(2, "01/03/2024", 10);
    Listar({{"pCodigoTipoCalc", 10}});
    EXPECT_EQ(Fpa("269"), 0);
}

TEST_F(Pagamentos, APaymentIsRelievedWhateverElseWasPaid)
{
    Taxas();
    Incluir("CFGEMPRESAFPAOPCAO (CODIGOEMPRESA, DATAOPCAO, PORTEEMP)", {"1, '2024-01-01', 10"});
    InsertRegistro("OUTRAOPERACAOFIS",
                   "CODIGOEMPRESA, CODIGOESTAB, DATALCTOFIS, CODIGOOPERACAOFIS, VALOROUTRAOPERACAOFIS, VALOROUTRAOPERACAOFIS2",
                   {1, 1, Dia("01/03/2024"), 13050, 50, 100});
    Pagar(1, 1, 3, {"9066, 1000, 0"});
    Listar();
    // Both amounts are halved: 15% of 1000 is 150 and becomes 75, and 20% is 200 and becomes 100.
    Conferir({{"276", 75}, {"465", 100}});
    // A payment to a company must leave the relief of the payee's payment as it was.
    PagarEmpresa(7, 1, 2, 10);
    Listar();
    Conferir({{"276", 75}, {"465", 100}});
}

TEST_F(Pagamentos, WhatRuralProducersPayIsSplit)
{
    Pagar(1, 1, 2, {"9050, 1000, 0"});
    Listar();
    // The two parts add up to the 1000 that was paid, with no cent lost in rounding.
    Conferir({{"481", 86.96}, {"482", 913.04}});
    Pagar(2, 1, 4, {"9050, 5, 0"});
    PagarEmpresa(7, 1, 4, 570);
    PagarEmpresa(8, 1, 2, 20);
    // GPSORIGEM 1 keeps this payment out: rule 296 is 570 + 20 + 10 = 600, and the 999 would be
    // plain to see in it.
    PagarEmpresa(8, 2, 1, 999);
    PagarEmpresa(8, 3, 5, 10);
    Listar();
    Conferir({{"fpa(481)+fpa(275)", 86.96 + 5 + 50 + 1005}, {"482", 913.04 + 5 + 520 + 30}, {"296", 600}, {"294", 6000}, {"293", 570}});
    // Company 8 is the next break, and its two remaining payments give 20 + 10 = 30.
    p->cdsQuebraOutEmp.Next();
    Conferir({{"280", 8}, {"293", 30}});
    ConferirTextos({{"281", "Cooperativa"}, {"290", "Coop. Trabalho"}});
}

TEST_F(Pagamentos, APaymentToSomebodyUnknownBelongsToTheCompany)
{
    Pagar(1, 1, 4, {"9000, 10, 0"}, 2);
    Pagar(2, 1, 4, {"9000, 5, 0"}, 2);
    PagarEmpresa(7, 1, 2, 10, 2);
    PagarEmpresa(8, 1, 2, 5, 2);
    // As in a database that was converted without its keys.
    const auto chaves = ExecutarSQL("select trim(RDB$RELATION_NAME), trim(RDB$CONSTRAINT_NAME) from RDB$RELATION_CONSTRAINTS where "
                                    "RDB$CONSTRAINT_TYPE = 'FOREIGN KEY' and RDB$RELATION_NAME in ('TERCEIROPGTO', 'OUTRAEMPPGTO')");
    nDMConexao.Reconectar();
    chaves->ForEach([&] { Executar("alter table " + chaves->Fields(0).AsString() + " drop constraint " + chaves->Fields(1).AsString()); });
    Executar("delete from TERCEIRO where CODIGOTERC = 2");
    Executar("delete from OUTRAEMPRESA where CODIGOOUTEMP = 8");
    Listar({{"pQuebra", 2}});
    // The 5 paid to the deleted payee counts in the company's break, 10 + 5 = 15, but not in that
    // of establishment 2, which keeps 10.
    EXPECT_EQ(PorQuebra("269"), "1=15 2=10");
    EXPECT_EQ(PorQuebra("296"), "1=15 2=10");
}

TEST_F(Pagamentos, TheRatesAreThoseOfTheBreakAtTheStartOfThePayroll)
{
    Listar();
    // Without a table the rate is 0 and the listing goes on, leaving a warning about the
    // establishment.
    EXPECT_EQ(Fpa("454"), 0);
    EXPECT_EQ(p->GerenteAviso.Lista.Texto().trimmed(), "1 - Falta configuração de GPS no Estabelecimento");
    Taxas();
    // June 2019 falls within the rates of that year. June 2018 is earlier than any row of table 2,
    // and then the oldest one, 19, is used.
    for (int periodo = 2; const char *compet : {"01/06/2019", "01/06/2018"}) {
        CriarPeriodo(periodo++, compet);
        Listar({{"pCompet", compet}});
        EXPECT_EQ(Fpa("454"), 19) << compet;
    }
    Empregado(1, 10, 2, "01.01");
    Empregado(2, 10, 2, "01.02");
    // Only unit 01.02 names a table of its own, so it has a rate of 1 while 01.01 takes the 30 of
    // establishment 2.
    Incluir("ORGANOGRAMA (CODIGOEMPRESA, CODIGOESTAB, CLASSIFORGAN, CODIGOTABGPS)", {"1, 2, '01.02', 1"});
    Listar({{"pQuebra", 3}});
    EXPECT_EQ(PorQuebra("454"), "1=20 2=30 01.01=30 01.02=1");

    Incluir("CFGEMPRESAFPAOPCAO (CODIGOEMPRESA, QUEBRAGPS)", {"1, 2"});
    Incluir("DEBITOGPS (CODIGOEMPRESA, CHAVEDEBITOGPS, CODIGOESTAB, TIPOGPS, DATALCTOCTR, CLASSIFORGAN)",
            {"1, 1, 2, 1, '2024-03-01', '01.02'", "1, 2, 1, 1, '2024-03-01', '01.02'"});
    Listar({{"pQuebra", 3}});
    // The second guide is for 01.02 of establishment 1, where the chart has no such unit, so it
    // gets 20 and not the 1 of its namesake in establishment 2.
    EXPECT_EQ(PorQuebra("454"), "1=20 2=1 01.01=30 01.02=1 1=20 01.02=20") << "a unit without rates has those of its establishment";
}

TEST_F(Pagamentos, GuidesAndUnionDebitsLieInTheirEstablishments)
{
    Empregado(1, 10);
    Imposto(1, 1, "INSSENTFINANC", "6");
    PagarEmpresa(7, 1, 4, 0);
    PagarEmpresa(8, 1, 3, 0);
    // VALORCOMPENSACAO doubles from guide to guide, so a total tells which guides are in it. The
    // last one is of April and its 64 must never appear.
    Incluir(
        "DEBITOGPS (CODIGOEMPRESA, CHAVEDEBITOGPS, CODIGOESTAB, TIPOGPS, DATALCTOCTR, CODIGOOUTEMP, CHAVEACUM, FORMADEBITO, VALORCOMPENSACAO)",
        {"1, 1, 1, 1, '2024-03-01', null, null, 2, 1", "1, 2, 1, 3, '2024-03-01', 7, null, 0, 2", "1, 3, 1, 3, '2024-03-01', 8, null, 0, 4",
         "1, 4, 2, 1, '2024-03-01', null, null, 0, 8", "1, 5, 1, 1, '2024-03-01', null, 9, 1, 16",
         "1, 6, 1, 2, '2024-03-01', null, null, 0, 32", "1, 7, 1, 1, '2024-04-01', null, null, 0, 64"});
    Executar("update DEBITOGPS set VALORTERCEIRO = VALORCOMPENSACAO, VALOREMPRESA = 10 * VALORCOMPENSACAO, CODIGOIMPOSTO = 2100");
    CriarEstabelecimento(1, 3);
    Incluir("DEBITOSINDICAL (CODIGOEMPRESA, CHAVEDEBITOSIND, CODIGOESTAB, DATALCTOCTR, CODIGOIMPOSTO, TOTALREM, VALORDEBITO)",
            {"1, 1, 1, '2024-03-01', 9995, 100, 1", "1, 2, 3, '2024-03-01', 9995, 200, 2", "1, 3, 1, '2024-03-01', 9997, 400, 4",
             "1, 4, 1, '2024-02-01', 9995, 800, 8"});
    Listar({{"pQuebra", 2}});
    // The company has 1 + 2 + 8 = 11 and establishment 1 has 1 + 2 = 3. Out are the 4, whose
    // company was paid with GPSORIGEM 3, the 16 with a CHAVEACUM, and the 32 of TIPOGPS 2.
    EXPECT_EQ(PorQuebra("459"), "1=11 1=3 2=8");
    // The 200 of establishment 3 counts for the company, 100 + 200 = 300, although that
    // establishment has no break of its own here.
    EXPECT_EQ(PorQuebra("370"), "1=300 1=100 2=0");
    // Goes to the break of establishment 1; the rules below then answer for its first guide, and
    // after Next for its second.
    NaQuebra(2);
    Conferir({{"351", 10}, {"352", 6}, {"478", 20}, {"479", 2}, {"480", 1}, {"fpa(375)+fpa(170)", 5}, {"376", 0}, {"182", -3}});
    EXPECT_EQ(Texto("365"), "2100-0");
    p->cdsDebitoGPS.Next();
    Conferir({{"351", 20}, {"352", 0}, {"460", 0}, {"356", 2}});

    // Now the guide with a CHAVEACUM is in and the one with FORMADEBITO 2 is out: 2 + 16 = 18 for
    // establishment 1.
    p->ImprimirDebitoGPS = 1;
    Listar({{"pCodigoEstab", "1"}});
    EXPECT_EQ(Fpa("459"), 18);
    // A payroll of type 21 takes the guide of TIPOGPS 2 instead, hence 32.
    CriarPeriodo(2, "01/03/2024", 21);
    Listar({{"pCodigoTipoCalc", 21}});
    EXPECT_EQ(Fpa("459"), 32);

    Incluir("OUTRAEMPEMP (CODIGOEMPRESA, CODIGOOUTEMP, POSSUIGPS)", {"1, 7, '1'"});
    Listar({{"pQuebra", 4}, {"pExibir", "FUNC"}});
    // With all establishments back the total is 2 + 8 + 16 = 26, and the guide of company 7 lies
    // in a break of its own.
    EXPECT_EQ(PorQuebra("459"), "1=26 0=0 7=2");
}

TEST_F(Pagamentos, AGuideByChartPaysByTheUnitOfItsOwnEstablishment)
{
    Taxas();
    Incluir("CFGEMPRESAFPAOPCAO (CODIGOEMPRESA, QUEBRAGPS)", {"1, 2"});
    // Both establishments have a unit "01" with different tables, so a search by the unit alone
    // could return the wrong rate.
    Incluir("ORGANOGRAMA (CODIGOEMPRESA, CODIGOESTAB, CLASSIFORGAN, CODIGOTABGPS)", {"1, 1, '01', 1", "1, 2, '01', 3"});
    Incluir("DEBITOGPS (CODIGOEMPRESA, CHAVEDEBITOGPS, CODIGOESTAB, TIPOGPS, DATALCTOCTR, CLASSIFORGAN)",
            {"1, 1, 2, 1, '2024-03-01', '01'", "1, 2, 2, 1, '2024-03-01', null", "1, 3, 1, 1, '2024-03-01', '01'"});
    Listar();
    // In order: unit 01 of establishment 2 by table 3, a guide without a unit by the table of its
    // establishment, also 3, and unit 01 of establishment 1 by table 1.
    for (const int percentual : {30, 30, 1}) {
        EXPECT_EQ(Fpa("454"), percentual);
        p->cdsDebitoGPS.Next();
    }
}

TEST_F(Pagamentos, EveryColumnOfGuidesRatesAndPaymentsHasItsRule)
{
    Taxas();
    // Amounts equal the numbers of the rules that must return them, as in the loop below; with a
    // single payment its own amounts and the totals coincide.
    Pagar(1, 1, 1, {"9066, 254, 0", "9051, 256, 0", "9057, 257, 0", "9055, 260, 0", "9053, 263, 0"});
    PagarEmpresa(7, 285, 2, 1);
    Incluir("DEBITOGPS (CODIGOEMPRESA, CHAVEDEBITOGPS, CODIGOESTAB, TIPOGPS, DATALCTOCTR)", {"1, 1, 1, 1, '2024-03-01'"});
    // Each CODIGOIMPOSTO has its own pair of rules, for example 9997 gives 371 for TOTALREM and
    // 375 for VALORDEBITO.
    Incluir("DEBITOSINDICAL (CODIGOEMPRESA, CHAVEDEBITOSIND, DATALCTOCTR, CODIGOIMPOSTO, TOTALREM, VALORDEBITO)",
            {"1, 1, '2024-03-01', 9995, 370, 374", "1, 2, '2024-03-01', 9997, 371, 375", "1, 3, '2024-03-01', 9996, 372, 376",
             "1, 4, '2024-03-01', 9998, 373, 377"});
    // The updates have no condition, so every row of GPS gets the same values and it does not
    // matter which table is chosen. GPSVALOR is stored as twice 468 because rule 468 returns half
    // of it.
    for (const char *comando : {
             "DEBITOGPS set VALORSEGURADO = 350, VALORDEDUCAO = 357, VALORCOMPENSACAO = 358, VALORCOMPENSACAOMOBRA = 359, VALORREAL = 360, "
             "VALORDEBITO = 361, VALORSALCONTRIBFUNC = 362, VALORSALCONTRIBDIR = 363, VALORSALCONTRIBTERC = 364, ISENCAOFILANTROPICA = 462",
             "GPS set TERCEIROS = '0366', CODIGOFPAS = 367, PERCENTFINANC = 455, PERCPARTESAT = 456, PERCDIRAUTON = 457, "
             "PERCPARTETERC = 458, PERCACRESCFAP = 463",
             "TERCEIROPGTO set PERCGPS = 259, CODIGOIMPOSTOGPS = 261, ACRESSAT = 298, DATAPGTO = '2024-03-08'",
             "OUTRAEMPPGTO set GPSVALOR = 2 * 468, NUMERODCTO = 'NF 5'",
             "OUTRAEMPPGTOSERVICO set VALORBRUTO = 291, BASEGPS = 292",
             "TERCEIRO set CODIGOTIPOCONTR = 1",
         })
        Executar(QString("update ") + comando);
    Listar();
    for (const int regra : {350, 357, 358, 359, 360, 361, 362, 363, 364, 462, 366, 367, 455, 456, 457, 458, 463, 254, 256,
                            257, 259, 260, 261, 263, 298, 285, 291, 292, 468, 370, 371, 372, 373, 374, 375, 376, 377})
        EXPECT_EQ(Fpa(QString::number(regra)), regra);
    // These rules repeat an amount already checked under another number, such as 256 in rules 266
    // and 273.
    Conferir(
        {{"460", 359}, {"266", 256}, {"267", 257}, {"273", 256}, {"274", 257}, {"299", 298}, {"178", 298}, {"179", 260}, {"295", 292}});
    ConferirTextos({{"255", "08/03/2024"}, {"286", "NF 5"}, {"204", "Diretor"}, {"366", "366"}});
}
