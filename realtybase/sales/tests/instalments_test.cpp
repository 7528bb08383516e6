/*
 * Checks how instalment plans are calculated, what late payment and a risen currency add, and how
 * instalments are divided among the owners of a sale. Most tests set inputs, run a generator and
 * join its results into one text, so that amounts, order and number of rows are compared together.
 * Those on the Vendas fixture also write to the database, where each statement builds on the rows
 * before it.
 */
#include "nTransacao.h"
#include "nVenEntidadeCalcularAtraso.h"
#include "nVenEntidadeGerarParcela.h"
#include "nVenEntidadeGerarRepasse.h"
#include "nVenEntidadeVariacaoMoeda.h"
#include "nVendasDeTeste.h"

using namespace nVenEntidadeGerarParcela;
using namespace nVenTipos;

namespace {

using G = TnVenGerarParcela;

// The previous balance equals the total and all instalments are to be generated, as in a plan that
// starts from nothing. Cases override what they need on the returned reference.
G &Plano(G &g, double total, int parcelas)
{
    g.TipoProcesso = ppParcela;
    g.ValorTotal = g.SaldoAnteriorParcela = total;
    g.QuantidadeParcela = g.QuantidadeGerar = parcelas;
    g.PrimeiroVencimento = EncodeDate(2025, 1, 31);
    return g;
}

TEST_F(Vendas, PlansAreDividedByTheirSystem)
{
    Cotar(90, Em(1, 1), 5.5);
    struct Caso {
        std::function<void(G &)> Ajuste;
        const char *Esperado; // value, interest, amortisation, adjustment
    };
    const auto juros = [](G &g, TnTipoParcelamento sistema) {
        g.TipoParcelamento = sistema, g.TipoAcrescParc = arMes, g.PercentJuros = 10;
    };
    const auto reajuste = [](G &g, TnMontanteReajuste base) { g.TipoReajuste = reFixo, g.PercentReajuste = 10, g.MontanteReajuste = base; };
    // Some of the sums: a Price plan of 1000 in two at 10 per cent pays 576.19 each time, with
    // interest of 100 and then 52.38 on the remaining 523.81. An adjustment that multiplies gives
    // 500 × 1.1 × 1.1 = 605, hence 105. A sale recalculated from 1600 to 2000 splits 500 into 400
    // and an adjustment of 100. In a currency, units are rounded first: 576.19 / 5 = 115.24, and
    // 115.24 × 5.5 = 633.82.
    const Caso casos[] = {
        {[](G &g) { Plano(g, 100, 3); }, "33.33 0 0 0|33.33 0 0 0|33.34 0 0 0"},
        {[](G &g) { Plano(g, 100, 3).QuantidadeGerar = 2; }, "33.33 0 0 0|33.33 0 0 0"},
        {[&](G &g) { juros(g, tpSac); }, "600 100 500 0|550 50 500 0"},
        {[&](G &g) { juros(g, tpPrice); }, "576.19 100 476.19 0|576.19 52.38 523.81 0"},
        // The odd cents are paid too; with interest the instalments of a Price plan stay equal.
        {[&](G &g) { juros(Plano(g, 100, 3), tpSac); }, "43.33 10 33.33 0|40 6.67 33.33 0|36.67 3.33 33.34 0"},
        {[&](G &g) { juros(Plano(g, 100, 3), tpPrice); }, "40.21 10 30.21 0|40.21 6.98 33.23 0|40.21 3.66 36.56 0"},
        {[&](G &g) { juros(Plano(g, 100, 3), tpPrice), g.PercentJuros = 0; }, "33.33 0 33.33 0|33.33 0 33.33 0|33.34 0 33.34 0"},
        {[&](G &g) { juros(g, tpPrice), g.PercentJuros = 0; }, "500 0 500 0|500 0 500 0"},
        {[&](G &g) { juros(g, tpSac), g.TipoProcesso = ppEntrada; }, "500 0 0 0|500 0 0 0"},
        {[&](G &g) { juros(g, tpSac), g.TipoAcrescParc = arNenhum, reajuste(g, mrSaldoDevedor); }, "500 0 500 50|500 0 500 25"},
        {[&](G &g) { reajuste(g, rmValorParcela), g.DataIniReajuste = Em(1, 2); }, "500 0 0 0|500 0 0 50"},
        {[&](G &g) { reajuste(g, rmValorParcelaSomada), g.TipoParcelamento = tpMultiplos; }, "500 0 0 50|500 0 0 105"},
        {[&](G &g) { reajuste(g, rmValorParcela), g.TipoReajuste = reVariavel, g.MoedaReajuste = 90; }, "500 0 0 27.5|500 0 0 27.5"},
        {[](G &g) { g.ValorTotalVenda = 1600, g.ValorTotalVendaRecalcAcum = 2000; }, "400 0 0 100|400 0 0 100"},
        {[&](G &g) { juros(g, tpSac), g.TipoAcrescParc = arNenhum, g.ValorTotalVenda = 1600, g.ValorTotalVendaRecalcAcum = 2000; },
         "400 0 500 100|400 0 500 100"},
        {[](G &g) { g.MoedaVenda = 90, g.CotacaoMoedaDataVenda = 5; }, "550 0 0 0|550 0 0 0"},
        {[&](G &g) { juros(g, tpPrice), g.MoedaVenda = 90, g.CotacaoMoedaDataVenda = 5; }, "633.82 100 476.19 0|633.82 52.38 523.81 0"},
    };
    for (const Caso &caso : casos) {
        // A new object for each case, so that no setting leaks into the next. Cases with other
        // totals call Plano once more over this one.
        G g;
        caso.Ajuste(Plano(g, 1000, 2));
        g.Gerar();
        QStringList linhas;
        // Numbers print without trailing zeros, so 40.00 appears as 40 in the expected texts.
        for (const TnVenParcela &p : g.Parcela)
            linhas << QString("%1 %2 %3 %4").arg(p.ValorParcela).arg(p.ValorJuros).arg(p.ValorAmortizado).arg(p.ValorReajuste);
        EXPECT_EQ(linhas.join(u'|').toStdString(), caso.Esperado);
    }
}

TEST_F(Vendas, DueDatesNoticesAndRefusalsOfAPlan)
{
    // This is the shared object, so the settings made here remain for the later steps of the test.
    // A currency without quotation doesn't stop the plan; it only leaves a notice.
    G &g = Plano(G::GetInstance(), 100, 3);
    g.MoedaVenda = 91;
    g.Gerar();
    // The day is cut to the end of February but returns to 31 in March, so dates are counted from
    // the first one and not from the one before.
    EXPECT_EQ(g.Parcela[1].DataVencimento, Em(28, 2));
    EXPECT_EQ(g.Parcela[2].DataVencimento, Em(31, 3));
    ASSERT_EQ(g.Mensagem.size(), 1u);
    EXPECT_EQ(g.Mensagem[0].Texto.toStdString(), "Moeda 91 -  inválida, não possui cotação cadastrada.");

    Cotar(91, Em(31, 1), 2);
    g.TipoVencimento = vpDiaVariavel;
    g.PrazoEntreParcela = 30;
    g.Gerar();
    // Thirty days after 31 January is 2 March, and thirty more is 1 April. The first due date has
    // a quotation of its own, so the first notice concerns 2 March.
    EXPECT_EQ(g.Parcela[2].DataVencimento, Em(1, 4));
    EXPECT_EQ(
        g.Mensagem.at(0).Texto.toStdString(),
        "Não encontrada cotação para a moeda 91 - Dólar, na data de 02/03/2025 . Conversão realizada conforme cotação da data de 31/01/2025");

    G reajustada;
    Plano(reajustada, 100, 3).MoedaReajuste = 91;
    reajustada.TipoReajuste = reVariavel;
    reajustada.MontanteReajuste = rmValorParcela;
    const auto avisos = [&] {
        reajustada.Gerar();
        QString textos;
        for (const auto &mensagem : reajustada.Mensagem)
            textos += mensagem.Texto;
        return textos;
    };
    // One warning for the whole plan, not one for each of its three instalments.
    EXPECT_EQ(avisos().count("foi tomada como percentual"), 1) << "the price of a currency is no rate";
    Executar("update FPRMOEDA set TIPOMOEDA = 10");
    EXPECT_FALSE(avisos().contains("foi tomada como percentual"));
    // Pairs of system and adjustment base: the first two can't be combined and must be named in a
    // notice, the third can and has an empty name.
    for (const auto &[sistema, montante, semReajuste] : {std::tuple{tpSimples, rmValorParcelaSomada, "Valor da Parcela Somada"},
                                                         {tpMultiplos, mrSaldoDevedor, "Saldo Devedor"},
                                                         {tpMultiplos, rmValorParcelaSomada, ""}}) {
        reajustada.TipoParcelamento = sistema;
        reajustada.MontanteReajuste = montante;
        const QString textos = avisos();
        // Takes what stands between the first pair of quotation marks, which is empty when there
        // is none.
        EXPECT_EQ(textos.section(u'"', 1, 1).toStdString(), semReajuste);
        EXPECT_EQ(textos.contains("ficaram sem reajuste"), *semReajuste != 0);
    }

    EXPECT_EQ(Recusa([&] { Plano(g, 0.99, 1).Gerar(); }), "Verifique o valor total. Valor Inválido!");
    EXPECT_EQ(Recusa([&] { Plano(g, 10, 0).Gerar(); }), "Verifique a quantidade de parcelas. Valor Inválido!");
}

TEST(Surcharges, LatePaymentAndCurrency)
{
    using namespace nVenEntidadeCalcularAtraso;
    // Days late, kind, the sale's rate, the default rate, what is calculated, and the result on
    // 1000. The sale's rate wins unless it is zero. A fine is charged once: 2 per cent is 20 even
    // after 400 days. Monthly interest counts full months: 30 days from 10 January end on 9
    // February and give 0, 31 give 20, and 365 give 12 × 20 = 240. The 14.85 equals 45 days at
    // 0.033 per cent.
    const std::tuple<int, TnTipoAcrescimoParc, double, double, TnTipoCalculo, double> casos[] = {
        {0, arFixo, 2, 2, caMulta, 0}, {400, arDia, 0, 2, caMulta, 20}, {45, arMes, 0, 1, caJuro, 14.85}, {30, arMes, 2, 1, caJuro, 0},
        {31, arMes, 2, 1, caJuro, 20}, {365, arMes, 2, 1, caJuro, 240}, {9, arNenhum, 2, 1, caJuro, 0}};
    for (const auto &[dias, tipo, daVenda, padrao, calculo, esperado] : casos) {
        TnVenCalcularAtraso atraso;
        atraso.DataVcto = EncodeDate(2025, 1, 10);
        atraso.DataBaixa = atraso.DataVcto + dias;
        atraso.TipoAcrescimo = tipo;
        atraso.SaldoDevedor = 1000;
        EXPECT_EQ(atraso.Calcular(daVenda, padrao, calculo), esperado) << dias;
        atraso.DataBaixa = atraso.DataVcto + 0.5;
        EXPECT_EQ(atraso.Calcular(daVenda, padrao, calculo), 0) << "paid at noon of the day on which it was due";
    }
    using V = nVenEntidadeVariacaoMoeda::TnVenVariacaoMoeda;
    // 1000 at 5 are 200 units, half of them paid: 100 × 5.5 less 100 × 5 is 50.
    EXPECT_EQ((V{1, 5, 1000, 500}.Calcular(5.5)), 50);
    EXPECT_EQ((V{1, 5, 1000, 500}.Calcular(4)), 0);
    EXPECT_EQ((V{1, 5.4372, 10000, 10000}.Calcular(5.4372)), 0);
    // The part paid is 0.69 units, worth 2009.54 at the old quotation. Compared with the 2000
    // paid, it would show a variation although the quotation hasn't moved.
    EXPECT_EQ((V{1, 2912.37, 4164.69, 2000}.Calcular(2912.37)), 0) << "a part of a dear unit, rounded";
    EXPECT_EQ((V{0, 5, 1000, 500}.Calcular(6)), 0);
    // An instalment of zero must be caught before the division by it.
    EXPECT_EQ((V{1, 5, 0, 10}.Calcular(6)), 0);
}

TEST_F(Vendas, EachOwnerGetsHisShareOnce)
{
    Parcela(1, 280, Em(28, 2));
    // Runs while instalment 1 is the only one, so the others get no adjustment. Its 280 and 20
    // make the 300 that is divided below.
    Executar("update VENDAPARCELARECEBER set VALORACRESCIMOCONTRATUAL = 20"); // its adjustment
    Parcela(2, 100.01, Em(1, 3));
    // Instalments 3 and 4 differ from the others in their last argument, and no result may contain
    // them.
    Parcela(3, 300, Em(5, 2), 4);
    Parcela(4, 300, Em(5, 2), 5);
    nVenEntidadeGerarRepasse::TnVenGerarRepasse g;
    g.CodigoEscrit = 1;
    const auto gerar = [&] {
        g.Gerar();
        QStringList linhas;
        for (const auto &r : g.Repasse)
            linhas << QString("%1:%2 %3").arg(r.CodigoParcela).arg(r.CodigoProprietario).arg(r.ValorTotal);
        return linhas.join(u'|').toStdString();
    };
    // Of 100.01 the odd cent goes to the first owner, so that the parts add up to the instalment.
    EXPECT_EQ(gerar(), "1:7 150|1:8 150|2:7 50.01|2:8 50");
    Executar("insert into VENDAPARCELAREPASSE (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN) values (1, 1, 1, 8)");
    EXPECT_EQ(gerar(), "1:7 150|2:7 50.01|2:8 50");
    g.CodigoProprietario = "7";
    EXPECT_EQ(gerar(), "1:7 150|2:7 50.01");
    // Any day of the month will do: instalment 1, due on 28 February, stays, and instalment 2, due
    // on 1 March, drops out.
    g.Competencia = Em(1, 2);
    g.TipoTaxaAdmin = txPercentual;
    g.ValorTaxaAdmin = 5;
    // The share of 150 loses 50, because the percentage is taken from the whole sale; 5 per cent
    // of the share would be only 7.50.
    EXPECT_EQ(gerar(), "1:7 100");
    g.CodigoImovel = "2";
    EXPECT_EQ(gerar(), "");
}

TEST_F(Vendas, EqualOwnersDifferByACentAtMost)
{
    // A quarter is 25.005. Rounding every part up would give 100.04 and rounding down 100.00, so
    // two owners get a cent more than the others.
    Parcela(1, 100.02);
    Executar("update VENDAVENDEDOR set PARTICIPACAO = 25");
    CriarPessoa(10);
    for (int dono : {9, 10})
        Executar("insert into VENDAVENDEDOR values (1, 1, ?, '0', 25)", {dono});
    nVenEntidadeGerarRepasse::TnVenGerarRepasse g;
    g.CodigoEscrit = 1;
    g.Gerar();
    QStringList partes;
    for (const auto &r : g.Repasse)
        partes << QString::number(r.ValorTotal);
    EXPECT_EQ(partes.join('|').toStdString(), "25.01|25.01|25|25");
}

TEST_F(Vendas, NobodyIsPaidBesideThoseWhoHaveHadTheirParts)
{
    // Each case has a change to the data, the owners who already had 500, and what is still
    // proposed. Where 600 was paid to owner 7, only 400 of the 1000 remain for owner 8. With
    // shares of 40 and 60, owner 8 would be due 600 but gets the 500 left. A currency variation of
    // 100 is shared too: 1100 / 2 = 550.
    const struct {
        const char *Mudanca, *Repassados, *Esperado;
        bool ComOutrasPartes;
    } casos[] = {
        {"update VENDA set DATAVENDA = DATAVENDA", "", "7 500|8 500", false},
        {"update VENDA set DATAVENDA = DATAVENDA", "7", "8 500", false},
        {"update VENDAVENDEDOR set CODIGOPESSOAFIN = 9 where CODIGOPESSOAFIN = 8", "7;8", "", true},
        {"insert into VENDAVENDEDOR values (1, 1, 9, '0', 20)", "7;8", "", true},
        {"update VENDAPARCELAREPASSE set VALORREPASSE = 600", "7", "8 400", true}, // somebody typed more
        {"update VENDAPARCELAREPASSE set VALORREPASSE = 1000", "7", "", true},
        {"update VENDAVENDEDOR set PARTICIPACAO = iif(CODIGOPESSOAFIN = 7, 40, 60)", "7", "8 500", true},
        {"update VENDAVENDEDOR set CODIGOPESSOAFIN = 1 where CODIGOPESSOAFIN = 8", "", "7 500", false}, // the office's own half
        {"update VENDA set DATACANCELAMENTO = '2025-02-01'", "", "", false},
        {"insert into VENDAPARCELARECEBERBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA, VALORVARIACAOMOEDA) "
         "values (1, 1, 1, 1, 100)",
         "", "7 550|8 550", false},
    };
    Parcela(1, 1000);
    for (const auto &caso : casos) {
        // Undone at the end of each round, so that every case starts from the same single
        // instalment.
        const TnTransacao desfeita;
        // The transfers must exist before the change runs, because some changes alter their
        // amounts.
        for (const QString &dono : QString(caso.Repassados).split(';', Qt::SkipEmptyParts))
            Executar("insert into VENDAPARCELAREPASSE (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, VALORREPASSE) "
                     "values (1, 1, 1, ?, 500)",
                     {dono.toInt()});
        Executar(caso.Mudanca);
        nVenEntidadeGerarRepasse::TnVenGerarRepasse g;
        g.CodigoEscrit = 1;
        g.Gerar();
        QStringList linhas;
        for (const auto &r : g.Repasse)
            linhas << QString("%1 %2").arg(r.CodigoProprietario).arg(r.ValorTotal);
        EXPECT_EQ(linhas.join('|').toStdString(), caso.Esperado) << caso.Mudanca;
        EXPECT_EQ(g.VendasComOutrasPartes.contains(1), caso.ComOutrasPartes) << caso.Mudanca;
    }
}

}
