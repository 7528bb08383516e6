/*
 * Checks the trial balance by account and by cost centre, and the zeroing entries that it takes
 * in, against a handful of stored entries. The fixture stores these and sets the filters in b; a
 * test adds entries or changes filters, and Processar runs the calculation and flattens its trees
 * and lists into one string to compare. Entries that must be left out have amounts that would show
 * up in that string.
 */
#include "nDateUtil.h"
#include "nFprEntidadeBalancete.h"
#include "nFprEntidadeZeramento.h"
#include "nPlanoSaldo.h"
#include "nTitulosDeTeste.h"

using namespace nFprEntidadeBalancete;
using namespace nFprTipos;
using nFprEntidadeZeramento::TnZeramentoGer;

namespace {

/// March. Rents in cost centre 1: credits of 500 and debits of 200 before it, debits of 80 and credits of 30 in it.
class Balancetes : public Titulos {
protected:
    TnBalancete b;

    void SetUp() override
    {
        Titulos::SetUp();
        Executar("insert into FPRCENTROCUSTO values (10, '1', 1, 'Cidade')");
        Executar("insert into FPRCENTROCUSTO values (20, '2', 1, 'Litoral')");
        Executar("insert into FPRCFGCONTA (NATURGRUPO3) values (1)");
        // The dates sit on both edges of March: 28 February counts before it, 1 and 31 March in
        // it, and the 7000 of 1 April must not appear. The balance before is 500 - 200 = 300.
        Movimento(Em(5, 2), Aluguel, 1, -500);
        Movimento(Em(28, 2), Aluguel, 1, 200);
        Movimento(Em(1, 3), Aluguel, 1, 80);
        Movimento(Em(31, 3), Aluguel, 1, -30);
        Movimento(Em(1, 4), Aluguel, 1, 7000);
        b.CodigoEscrit = 1;
        b.DataInicial = Em(1, 3);
        b.DataFinal = Em(31, 3);
    }
    /// Above 0 a debit; cost centre 0 is none.
    void Movimento(TDateTime data, int conta, int centro, double valor, int escritorio = 1, int origem = olFinanceiro)
    {
        // Amounts are stored without their sign, which goes into natureza alone. The cost centre
        // row repeats the code that ++caixas has just given to the entry.
        const int natureza = valor > 0 ? 1 : -1;
        InsertRegistro("FPRCAIXA", "CODIGOESCRIT, CODIGOCAIXA, TIPOMOVCAIXA, ORIGEMLCTOCAIXA, DATACAIXA, VALORCAIXA, CODIGOCONTA",
                       {escritorio, ++caixas, natureza, origem, data, std::abs(valor), conta});
        if (centro)
            Executar("insert into FPRCAIXACUSTO values (?, ?, ?, ?, ?)", {escritorio, caixas, centro, natureza, std::abs(valor)});
    }
    /// Balance before, debits, credits, balance.
    static QString Arvore(const Plano::TPlanoItens &itens)
    {
        QStringList linhas;
        for (const auto &item : itens) {
            const auto &s = nPlanoSaldo::ComSaldo(*item);
            linhas << QString("%1: %2 %3 %4 %5")
                          .arg(item->Classificacao())
                          .arg(item->SaldoAnterior())
                          .arg(s.ValorDebito())
                          .arg(s.ValorCredito())
                          .arg(s.Saldo());
            if (!item->GetItens().empty())
                linhas << Arvore(item->GetItens());
        }
        return linhas.join(u'|');
    }
    // Both trees and both lists go into the text, so a full comparison also proves that the parts
    // missing from the expected string are empty.
    std::string Processar(TnTipoBalancete tipo)
    {
        b.TipoBalancete = tipo;
        b.ProcessarDados();
        QString texto = Arvore(b.PlanoConta->GetItens()) + Arvore(b.PlanoCusto->GetItens());
        for (const auto &i : b.ListaAnalitica)
            texto += QString(" [%1/%2: %3 %4 %5 %6]")
                         .arg(i.CodigoPai)
                         .arg(i.Codigo)
                         .arg(i.SaldoAnterior)
                         .arg(i.Debito)
                         .arg(i.Credito)
                         .arg(i.SaldoAtual);
        for (const auto &filial : b.ListaFiliais)
            texto += filial.DescrFilial + " (" + Arvore(filial.PlanoConta->GetItens()) + u')';
        return texto.toStdString();
    }
    int caixas = 0;
};

// By cost centre the balance is 300 - 80 + 30 = 250, by account 300 + 80 - 30 = 350. The 9000
// belongs to office 2 and must not count.
TEST_F(Balancetes, TheThreeLayouts)
{
    Movimento(Em(5, 2), Taxa, 2, -40);
    Movimento(Em(5, 3), Juros, 1, -9000, 2);
    EXPECT_EQ(Processar(tbCentCustoxContaCont),
              "1: 300 80 30 250|1.01: 300 80 30 250|2: 40 0 0 40|2.01: 40 0 0 40 [1/31: 300 -80 30 250] [2/32: 40 0 0 40]");
    EXPECT_EQ(b.RetornaListaAnalitica(1).size(), 1u);
    EXPECT_EQ(Processar(tbContaContxCentCusto),
              "3: 340 -80 30 390|3.01: 300 -80 30 350|3.02: 40 0 0 40 [31/1: 300 80 30 350] [32/2: 40 0 0 40]");
    // Accounts without entries in a cost centre must stay out of its tree with either setting.
    for (const bool comZeros : {false, true}) {
        b.ImprimirContaSaldoZero = comZeros;
        EXPECT_EQ(Processar(tbCentCustoxPlanCont),
                  "0001  1.01  Centro (3: 300 -80 30 350|3.01: 300 -80 30 350)0002  2.01  Praia (3: 40 0 0 40|3.02: 40 0 0 40)");
    }
}

// The four entries on each date differ in origin, cost centre, account or in having no centre at
// all, and their amounts tell which one slipped through. The filter on 10 must still take in
// centre 1 below it.
TEST_F(Balancetes, FiltersLeaveEntriesOut)
{
    const std::string sem = Processar(tbContaContxCentCusto);
    for (const TDateTime dia : {Em(5, 2), Em(5, 3)}) {
        Movimento(dia, Aluguel, 1, 11, 1, olVendas);
        Movimento(dia, Aluguel, 2, 12);
        Movimento(dia, Taxa, 1, 13);
        Movimento(dia, Aluguel, 0, 14);
    }
    b.OrigemDados = "3;4";
    b.CodigoCentroCusto = "10";
    b.CodigoConta = "31";
    EXPECT_EQ(Processar(tbContaContxCentCusto), sem);
}

// The tree counts 300 + 1000 = 1300 before the period and debits of 80 + 5 = 85, while the list by
// cost centre keeps the figures of the split entries.
TEST_F(Balancetes, EntriesWithoutCostCentreCountBeforeThePeriodToo)
{
    Movimento(Em(5, 2), Aluguel, 0, -1000);
    Movimento(Em(5, 3), Aluguel, 0, 5);
    b.ListaContaSemRateio = true;
    EXPECT_EQ(Processar(tbContaContxCentCusto), "3: 1300 -85 30 1355|3.01: 1300 -85 30 1355 [31/1: 300 80 30 350]");

    // Where nobody uses cost centres, the sums of all years are read in another way.
    Executar("delete from FPRCAIXACUSTO");
    // The next two dates, 29 February and 1 March 2024, lie on both sides of the point one year
    // before the period; neither may be skipped or counted twice: 1300 + 20 + 3 - 1 = 1322. The
    // 7000 of office 2 and the 9000 of sales stay out.
    Movimento(EncodeDate(1995, 2, 28), Aluguel, 0, -20);
    Movimento(IncMonth(b.DataInicial, -12) - 1, Aluguel, 0, -3);
    Movimento(IncMonth(b.DataInicial, -12), Aluguel, 0, 1);
    Movimento(Em(5, 2), Aluguel, 0, -7000, 2);
    Movimento(Em(5, 2), Aluguel, 0, -9000, 1, olVendas);
    b.OrigemDados = "3";
    EXPECT_EQ(Processar(tbContaContxCentCusto), "3: 1322 -85 30 1377|3.01: 1322 -85 30 1377");
}

// The account keeps the whole 1000 on each date though only 300 reached a centre, so tree and list
// differ by the 700 left over.
TEST_F(Balancetes, WhatASplitLeavesOverStaysOnItsAccount)
{
    for (const TDateTime dia : {Em(5, 2), Em(5, 3)}) {
        Movimento(dia, Taxa, 0, -1000);
        Executar("insert into FPRCAIXACUSTO values (1, ?, 1, -1, 300)", {caixas}); // 30 % to one centre
    }
    b.CodigoConta = "32";
    b.ListaContaSemRateio = true;
    EXPECT_EQ(Processar(tbContaContxCentCusto), "3: 1000 0 1000 0|3.02: 1000 0 1000 0 [32/1: 300 0 300 0]");
}

// Centre 3 has no parent and must still come out at the top with its 7. An account that the chart
// can't place raises an error instead of dropping out of the totals.
TEST_F(Balancetes, NoAmountIsLostAtTheTopOfTheChart)
{
    Executar("insert into FPRCENTROCUSTO values (3, '3', 2, 'Sede')");
    Movimento(Em(5, 2), Taxa, 3, -7);
    EXPECT_NE(Processar(tbCentCustoxContaCont).find("|3: 7 0 0 7"), std::string::npos);
    Movimento(Em(5, 3), Obra, 1, 5);
    EXPECT_EQ(Recusa([&] { Processar(tbContaContxCentCusto); }), "Conta 4 não encontrada no Plano!");
}

// February's zeroing takes the 300 before the period to 0, and March's 50 joins the credits: 30 +
// 50 = 80. The 999 is for centre 2, which has no entries on that account, so it doesn't appear.
TEST_F(Balancetes, ZeroingsCountBesideTheEntriesOfTheirPair)
{
    TnZeramentoGer fevereiro(1, Em(28, 2)), marco(1, Em(31, 3));
    fevereiro.AddItem(1, Aluguel, ncDebito, -300);
    fevereiro.AddItem(2, Aluguel, ncDebito, 999);
    marco.AddItem(1, Aluguel, ncCredito, 50);
    EXPECT_EQ(fevereiro.SalvarLancamentosZeramento(), 2);
    marco.SalvarLancamentosZeramento();
    EXPECT_EQ(Processar(tbCentCustoxContaCont), "1: 0 80 80 0|1.01: 0 80 80 0 [1/31: 0 -80 80 0]");
    b.ListarZeramentoGer = false;
    EXPECT_TRUE(Processar(tbCentCustoxContaCont).starts_with("1: 300 80 30 250"));

    // Saving again for the same day nets with what is stored: a credit of 50 and a debit of 1
    // leave a credit of 49.
    TnZeramentoGer denovo(1, Em(31, 3));
    denovo.AddItem(2, Taxa, ncCredito, 1);
    denovo.AddItem(1, Aluguel, ncDebito, 1);
    denovo.SalvarLancamentosZeramento();
    EXPECT_EQ(Linhas("select CODIGOCONTA, NATURLCTOCUSTO, VALORZERAGER from FPRZERAMENTOGER where DATAZERAGER = '2025-03-31' order by 1"),
              "31 -1 49|32 -1 1");
    denovo.AddItem(1, 999, ncCredito, 1e18);
    EXPECT_EQ(Recusa([&] { denovo.SalvarLancamentosZeramento(); }),
              "Não foi possível fazer o zeramento gerencial do centro de custo 1 conta 999");
    // Two rows from February and two from March: the refused save must add none.
    EXPECT_EQ(Linhas("select count(*) from FPRZERAMENTOGER"), "4");
}

}
