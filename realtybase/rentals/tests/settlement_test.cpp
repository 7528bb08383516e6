/*
 * Settles rental receipts against a test database and compares the resulting titles and write-offs
 * with literal rows. The first three tests check calculated bonuses, fines and interest. The
 * others follow one chain: Alugar sets up a rent, Emitir makes the receipts and the owners'
 * titles, and Pagar or servico writes them off. A tenant's title appears only on payment, so the
 * title numbers in the expected rows depend on the order of these calls.
 */
#include "nBaixasDeTeste.h"
#include "nLocServicoCalcularRecibo.h"

using namespace nLocEntidadeRecibo;
using namespace nLocServicoBaixaRecibo;
using namespace nLocServicoCalcularRecibo;

namespace {

// Linhas joins columns with spaces and rows with bars: "1 7 -1 1000 2" is title 1 of person 7, to
// be paid out (-1), over 1000, partly settled. SITUACAO is 0 while a title is open and 1 once it
// is settled.
const char Titulos[] = "select CODIGOTITULO, CODIGOPESSOAFIN, OPERACAO, VLR, SITUACAO from TITULOS order by 1";

TEST_F(Baixas, WhatIsDueDependsOnTheDay)
{
    Executar("update EMPRESACONFIGURACAO set TAXAJUROPADRAO = 3");
    // At 3% a month 1000 earns 1 a day, so the tenant who pays on the 20th owes 10 of interest,
    // counted from the 10th, plus the fine of 1100 - 1000. On the 14th neither is due, as the
    // fine's day is the 15th, while person 7 gets interest of 1 on the 11th without a fine.
    const struct {
        int Pessoa, UltimoDoBonus, PrimeiroDaMulta, Pago;
        double Bonus, Multa, Juros;
    } casos[] = {{5, 5, 15, 5, 100, 0, 0},   {5, 5, 15, 6, 0, 0, 0},  {5, 10, 15, 10, 0, 0, 0}, {5, 5, 15, 14, 0, 0, 0},
                 {5, 5, 15, 20, 0, 100, 10}, {5, 5, 10, 10, 0, 0, 0}, {7, 10, 10, 10, 0, 0, 0}, {7, 5, 15, 11, 0, 0, 1}};
    for (const auto &c : casos) {
        TReciboABaixar recibo = Aberto(1, c.Pessoa, 1000);
        recibo.DataVencBonificado = Dia(c.UltimoDoBonus, 3);
        recibo.DataVencMulta = Dia(c.PrimeiroDaMulta, 3);
        recibo.ValorBonificacao = 100;
        recibo.ValorcomMulta = 1100;
        // Leftovers of 9 that the calculation has to overwrite. The 7 in the next call comes off
        // the amount, hence the 993 below.
        recibo.Baixa.Tarifa = recibo.Baixa.Juros = 9;
        TServicoCalcularRecibo::CalcularRecibo(recibo, Dia(c.Pago, 3), 7);
        const TBaixa &b = recibo.Baixa;
        EXPECT_EQ(std::tuple(b.Bonificacao, b.Multa, b.Juros, b.Tarifa), std::tuple(c.Bonus, c.Multa, c.Juros, 0)) << &c - casos;
        EXPECT_EQ(b.TotalPago(), 993 - c.Bonus + c.Multa + c.Juros);
    }

    // After 200 of 1000, 800 are still open, so a nominal of 830 is cut to 800 and the 30 above it
    // becomes a fine.
    TReciboABaixar demais = Aberto(1, 5, 1000);
    demais.ValorPago = 200;
    demais.Baixa.Nominal = 830;
    TServicoCalcularRecibo::CalcularBaixa(demais);
    EXPECT_EQ(std::pair(demais.Baixa.Nominal, demais.Baixa.Multa), std::pair(800., 30.));
}

TEST_F(Baixas, InterestByEventCountsTheOwnLinesThatHaveARate)
{
    Alugar(1, 2000, {50, 50});
    Fixo(1, 1, Condominio, 500, true);
    Emitir();
    Executar("update EMPRESACONFIGURACAO set CALCULOJUROMULTALOC = 1, TAXAJUROPADRAO = 3");
    // Event 7, the condominium fee, gets a fine rate but no interest rate. The owner's half is
    // 1000 of rent and 250 of fee: 1% over 15 days gives 5 and 10% gives 100, so the fee's line
    // counts for neither. The tenant's fine is 2750 - 2500 instead.
    Executar("update EVENTO set TAXAMULTAEVENTO = 10, TAXAJUROEVENTO = case when CODIGOEVENTO = 7 then 0 else 1 end");
    TReciboABaixar repasse = Aberto(1, 7, 1250);
    TServicoCalcularRecibo::CalcularRecibo(repasse, Dia(25, 3), 0);
    EXPECT_EQ(std::pair(repasse.Baixa.Juros, repasse.Baixa.Multa), std::pair(5., 100.));

    TReciboABaixar aluguel = Aberto(1, 5, 2500);
    aluguel.ValorcomMulta = 2750;
    TServicoCalcularRecibo::CalcularRecibo(aluguel, Dia(25, 3), 0);
    EXPECT_EQ(std::pair(aluguel.Baixa.Juros, aluguel.Baixa.Multa), std::pair(10., 250.));
}

TEST_F(Baixas, InterestByAnIndexAddsUpItsMonths)
{
    Executar("insert into INDICEREAJUST values (1, 'IGP-M')");
    // A month is reckoned as 30 days: 3% on 1000 is 1 a day, so the first period gives 21 + 10 + 0
    // + 10 = 41. July's 50% lies past the end and must not show.
    for (const auto &[mes, indice] : {std::pair{3, 3.0}, {4, 1.0}, {6, 6.0}, {7, 50.0}})
        InsertRegistro("INDICEVALOR", "CODIGOINDICEREAJUST, SEQ, MES, MENSAL", {1, mes, Dia(1, mes), indice});
    double multa = 8;
    // 21 days of March, April, nothing for May, 5 days of June.
    EXPECT_EQ(zIriUtils::CalcularJuros(1, nFprTipos::tcMoeda, 1, Dia(10, 3), Dia(5, 6), 1000, multa), 41);
    // 10 days of March alone.
    EXPECT_EQ(zIriUtils::CalcularJuros(1, nFprTipos::tcMoeda, 1, Dia(10, 3), Dia(20, 3), 1000, multa), 10);
    // A day of March, the whole of April, 5 days of May.
    EXPECT_EQ(zIriUtils::CalcularJuros(1, nFprTipos::tcMoeda, 1, Dia(30, 3), Dia(5, 5), 1000, multa), 11);
    EXPECT_EQ(multa, 8);
}

TEST_F(Baixas, APartBecomesATitleOfItsOwn)
{
    Alugar(1, 1000);
    Emitir();
    // Paying 600 of 1000 leaves title 2 open with the remaining 400 and puts the settled part into
    // a new title 3. The interest of 5 raises VLRPAGO to 605 but not the nominal.
    Pagar(1, 5, 1000, {.Nominal = 600, .Juros = 5});
    EXPECT_EQ(Linhas(Titulos), "1 7 -1 1000 0|2 5 1 400 0|3 5 1 600 1");
    Pagar(1, 5, 400);
    EXPECT_EQ(Linhas(Titulos), "1 7 -1 1000 0|2 5 1 400 1|3 5 1 600 1");
    EXPECT_EQ(Linhas("select CODIGOTITULO, VLRNOMINAL, VLRPAGO from TITULOSBAIXA order by 1"), "2 400 400|3 600 605");
    EXPECT_EQ(Linhas("select CODIGOTITULO, CODIGORECIBO, TIPOPESSOA from RECIBOTITULOS order by 1"), "1 1 1|2 1 2|3 1 2");
}

TEST_F(Baixas, AnOwnerIsPaidInSeveralWriteOffsOfOneTitle)
{
    Alugar(1, 1000);
    Administrar(2);
    Fixo(2, 1, Conserto, 80, false);
    Alugar(3, 0);
    Emitir();
    EXPECT_EQ(Linhas("select DTVENCTO, DATAREFERENCIA from TITULOS where CODIGOTITULO = 1"), "15/03/2025 01/04/2025");
    // Situation 2 marks the title as partly paid; no second title is made for the rest, and 600
    // and 400 become write-offs 1 and 2 of title 1.
    Pagar(1, 7, 1000, {.Nominal = 600});
    EXPECT_EQ(Linhas(Titulos), "1 7 -1 1000 2|2 7 1 80 0");
    Pagar(1, 7, 1000, {.Nominal = 400});
    Pagar(2, 7, -80);
    EXPECT_EQ(Linhas(Titulos), "1 7 -1 1000 1|2 7 1 80 1");
    EXPECT_EQ(Linhas("select CODIGOTITULO, CODIGOTITULOBAIXA, VLRPAGO from TITULOSBAIXA order by 1, 2"), "1 1 600|1 2 400|2 1 80");

    // Each call for person 7 appends a row, numbered 1 and 2 in the fourth column, with -12 stored
    // as 12 and the sign kept in its own column. The third call stores nothing.
    for (const int pessoa : {7, 7, 5}) { // the tenant has no title
        TReciboABaixar recibo = Aberto(1, pessoa, 1000);
        recibo.BaixaEvento = {Conserto, -12, -1};
        servico.GravarTituloBaixaEvento(recibo);
    }
    EXPECT_EQ(Linhas("select * from TITULOSBAIXAEVENTOS order by 4"), "1 1 1 1 9 12 -1|1 1 1 2 9 12 -1");
}

TEST_F(Baixas, DebtsAndRefundsOnIsolatedReceiptsHaveTitles)
{
    Alugar(1, 0);
    Fixo(1, 1, Conserto, 80, false, true);
    Fixo(1, 2, Bonus, 30, true, true);
    Emitir();
    EXPECT_EQ(Linhas(Titulos), "1 7 1 80 0");
    Pagar(1, 5, -30);
    EXPECT_EQ(Linhas(Titulos), "1 7 1 80 0|2 5 -1 30 1");
}

TEST_F(Baixas, TheEventsOfAPartBelongToItsOwnWriteOff)
{
    Alugar(1, 1000);
    Emitir();
    TReciboABaixar recibo = Aberto(1, 5, 1000);
    recibo.Baixa = {.DataPagamento = Dia(10, 3), .Nominal = 600};
    // The write-off comes first and on the same recibo: the event must then land on title 3, the
    // 600 paid, and not on title 2 with the rest.
    servico.BaixarRecibo(recibo, recibo.TipoPessoa);
    recibo.BaixaEvento = {Conserto, 12, 1};
    servico.GravarTituloBaixaEvento(recibo);
    EXPECT_EQ(Linhas("select CODIGOTITULO, CODIGOTITULOBAIXA from TITULOSBAIXAEVENTOS natural join TITULOSBAIXA"), "3 1");
}

TEST_F(Baixas, ATitleNumberThatAnotherStationTookIsPassed)
{
    Alugar(1, 1000);
    Emitir();
    Executar("insert into TITULOS (CODIGOESCRIT, CODIGOTITULO) values (1, 2)");
    EXPECT_EQ(Pagar(1, 5, 1000), 3);
}

TEST_F(Baixas, TheFirstWayOfPayingStays)
{
    for (int imovel = 1; imovel <= 4; ++imovel)
        Alugar(imovel, 100);
    Emitir();
    for (int imovel = 1; imovel <= 4; ++imovel)
        Pagar(imovel, 7, 100);
    Executar("insert into BANCO (CODIGOBANCO) values (1)");
    Executar("insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (5, 1, 95, 'Centro')");
    Executar(
        "insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC, NRCONTABANC, DGCONTABANC) values (7, 2, 5, '1234', '5')");

    // Titles 1 and 2 go to TITULOSCARTEIRA, 3 to two cheques that add up to its 100, then 3 and 4
    // to a remittance of 200. PAGADORTITULO keeps the first choice, so title 3 stays at 2 and only
    // title 4 becomes 1.
    servico.GravarTitulo({Titulo(1), Titulo(2)});
    std::vector<TCheque> cheques{{.CodigoEscrit = 1, .NumeroCheque = "850", .Valor = 60},
                                 {.CodigoEscrit = 1, .NumeroCheque = "851", .Valor = 40}};
    servico.GravarTitulo({Titulo(3)}, cheques);
    servico.GravarRemessa({1, 3, 9});
    servico.GravarTitulo({Titulo(3), Titulo(4)},
                         std::vector<TPagamento>{{.CodigoEscrit = 1,
                                                  .CodigoContaBanc = 3,
                                                  .CodigoRemessa = 9,
                                                  .SeqRemessaDetalhe = 1,
                                                  .CODIGOPESSOAFIN = 7,
                                                  .ValorPagamento = 200,
                                                  .CodigoContaBancPes = 2}});
    EXPECT_EQ(Linhas("select SEQ, CODIGOTITULO, DATAPAGAMENTO from TITULOSCARTEIRA order by 2"), "1 1 15/03/2025|1 2 15/03/2025");
    EXPECT_EQ(
        Linhas(
            "select CODIGOCHEQUE, NUMEROCHEQUE, SITUACAO, TIPOCHEQUE, STATUSCHEQUE, CODIGOTITULO from FPRCHEQUE natural join TITULOSCHEQUE order by 1"),
        "1 850 0 1 6 3|2 851 0 1 6 3");
    EXPECT_EQ(Linhas("select CODIGOTITULO, OBSERVACAO from REMDETTITULOS order by 1"), "3 001/95-/1234-5|4 001/95-/1234-5");
    const QString pagadores = "select PAGADORTITULO from TITULOSBAIXA order by CODIGOTITULO";
    EXPECT_EQ(Linhas(pagadores), "3|3|2|1");
    // Undoing the remittance clears the payer of title 4 alone, since that of title 3 came from
    // its cheques.
    for (const int titulo : {3, 4})
        TTiulosBaixa::ExtornarSituacaoTitulosBaixa(ptRemessa, 1, titulo);
    EXPECT_EQ(Linhas(pagadores), "3|3|2|-");

    TTiulosBaixa::CancelarBaixas(1, 3);
    EXPECT_EQ(Linhas("select SITUACAO from TITULOS order by CODIGOTITULO"), "1|1|0|1");
    EXPECT_EQ(Linhas("select SITUACAO from FPRCHEQUE"), "3|3");
}

}
