/*
 * Checks the renegotiation of debts, which closes the old titles and puts new instalments in their
 * place, and its removal. A test sets n up with Comecar, adds debts with Entrada and saves; the
 * Salvar helper generates the instalments first, as there would be none to store otherwise.
 * Desfazer loads a renegotiation by its number before deleting it. Results are compared as text
 * taken from the messages, the instalments and the tables.
 */
#include "nFprEntidadeNegociacao.h"
#include "nTitulosDeTeste.h"

using namespace nFprEntidadeNegociacao;
using namespace nFprTipos;

namespace {

class Negociacoes : public Titulos {
protected:
    TnNegociacao n;

    void Comecar(int parcelas)
    {
        // Clear drops the debts and the interest rate of an earlier round but keeps ConfigBoleto,
        // which one test sets before calling this.
        n.Clear();
        n.CodigoEscrit = 1;
        n.CODIGOPESSOAFIN = 7;
        n.CodigoConta = Aluguel;
        n.DataAcerto = Em(1, 1);
        n.PrimeiroVencimento = Em(31, 1);
        n.Parcelas = parcelas;
    }
    // HashCode is the key by which GetEntrada and DelEntrada find the debt later. The returned
    // reference lets the caller add interest, a penalty or a discount.
    TnNegociacaoTitulos &Entrada(int64_t cabecalho, int64_t codigo, double valor, TnOrigemTitulo origem = otReceber)
    {
        TnNegociacaoTitulos &t = n.AddEntrada({});
        t.HashCode = codigo;
        t.OrigemLcto = origem;
        t.CodigoEscrit = 1;
        t.CODIGOPESSOAFIN = 7;
        t.CodigoCabecalho = cabecalho;
        t.CodigoTitulo = codigo;
        t.DataLcto = t.DataVencto = Em(1, 1);
        t.ValorNominal = t.ValorTotal = valor;
        return t;
    }
    std::string Dito() const
    {
        QStringList linhas;
        for (const TMensagem &m : n.ListaMensagens)
            linhas << QString("%1 %2").arg(m.Tipo).arg(m.Mensagem);
        return linhas.join(u'|').toStdString();
    }
    std::string Salvar()
    {
        n.GerarParcelamento();
        n.Salvar();
        return Dito();
    }
    std::string Desfazer(int64_t acerto)
    {
        n.CODIGOACERTO = acerto;
        n.Carregar();
        n.Excluir();
        return Dito();
    }
    // Day and month, nominal value, interest, penalty, discount and total, where the total is the
    // nominal value plus interest and penalty, less the discount.
    std::string Plano() const
    {
        QStringList linhas;
        for (const auto &t : n.ListaTitulosSaida)
            linhas << Variant(t.DataVencto).AsString().left(5)
                    + QString(" %1 %2 %3 %4 %5").arg(t.ValorNominal).arg(t.ValorJuros).arg(t.Multa).arg(t.Desconto).arg(t.ValorTotal);
        return linhas.join(u'|').toStdString();
    }
    static std::string Situacoes()
    {
        return Linhas("select CODIGORECEBERCAB, CODIGORECEBER, SITUACAOREC from FPRCONTARECEBER order by 1, 2");
    }
};

// Interest is 3 % for 30 days on the nominal share, plus a share of the old interest: for 58 days
// 333.33 * 0.03 * 58 / 30 = 19.33, and with 10 / 3 = 3.33 that makes 22.66. The last instalment
// takes the cents left by rounding: 1000 - 2 * 333.33 = 333.34.
TEST_F(Negociacoes, EachInstalmentHasItsShareAndTheInterestOfItsTerm)
{
    Comecar(3);
    n.TaxaJuros = 3;
    Entrada(1, 1, 1000).ValorJuros = 10;
    n.GerarParcelamento();
    // 30, 58 and 86 days
    EXPECT_EQ(Plano(), "31/01 333.33 13.33 0 0 346.66|28/02 333.33 22.66 0 0 355.99|28/03 333.34 32.01 0 0 365.35");
    EXPECT_EQ(n.TotalSaida(), 1068);

    // Shares that were rounded up leave the last one below 0.
    Comecar(4);
    n.TipoVencimento = 1;
    n.Prazo = 10;
    // A quarter of 0.02 rounds up to 0.01, and three of these leave -0.01 for the last share. It
    // is booked as a discount, which keeps the total at 100.02. In the same way a negative share
    // of a discount becomes interest.
    Entrada(1, 1, 100).Multa = 0.02;
    n.GerarParcelamento();
    EXPECT_TRUE(Plano().ends_with("20/02 25 0 0.01 0 25.01|02/03 25 0 0 0.01 24.99")) << Plano();
    n.GetEntrada(1)->Multa = 0;
    n.GetEntrada(1)->Desconto = 0.02;
    n.GerarParcelamento();
    EXPECT_TRUE(Plano().ends_with("02/03 25 0.01 0 0 25.01")) << Plano();

    n.Parcelas = 0;
    EXPECT_THROW(n.GerarParcelamento(), Exception);
    EXPECT_TRUE(n.DelEntrada(1));
    EXPECT_EQ(Salvar(), "0 Não foram localizadas parcelas de origem!|0 Não foram localizadas parcelas de destino!");
}

// Codes go on from 7 although that boleto belongs to another office, and numbers go on after those
// of the three titles. Undoing the first renegotiation deletes boletos 8 and 9 and must leave 10.
TEST_F(Negociacoes, NoTwoBoletosGetOneNumber)
{
    Lancar(ttReceber, 1, {100, 200, 300}, 7, 1, 1);
    Executar("insert into BOLETO (CODIGOESCRIT, CODIGOBOLETO) values (2, 7)");
    n.ConfigBoleto = 1;
    Comecar(2);
    Entrada(1, 1, 100);
    EXPECT_EQ(Salvar(), "5 Negociação Nº 1 realizada com sucesso!.");
    Comecar(1);
    Entrada(1, 2, 200);
    Salvar();
    EXPECT_EQ(Linhas("select B.CODIGOBOLETO, B.NOSSONUMERO, B.VALORDOCUMENTO, R.DOCUMENTOREC from FPRCONTARECEBER R "
                     "join BOLETO B on B.CODIGOBOLETO = R.CODIGOBOLETO where R.ORIGEMREC = 2 order by 1"),
              "8 45 50 Neg. 1|9 46 50 Neg. 1|10 47 200 Neg. 2");
    EXPECT_EQ(Linhas("select NOSSONUMERO from EMPRESACFGBOLETO"), "48");
    Desfazer(1);
    EXPECT_EQ(Linhas("select CODIGOBOLETO from BOLETO where CODIGOBOLETO > 7"), "10");
}

TEST_F(Negociacoes, OnlyItsOwnTitlesAreTouchedAndOnlyTheirUseBlocksTheRemoval)
{
    Lancar(ttReceber, 1, {100, 200});
    Lancar(ttReceber, 2, {500, 600});
    Baixar(1, 2, 50);
    Comecar(1);
    Entrada(1, 1, 100);
    Entrada(1, 2, 150);
    Salvar();
    EXPECT_EQ(Situacoes(), "1 1 4|1 2 4|2 1 1|2 2 1|3 3 1");
    EXPECT_EQ(Linhas("select A.TIPOACERTO, A.VALORACERTO, N.CODIGORECEBERCAB, N.CODIGOEMPRESACFGBOLETO from FPRACERTO A "
                     "join FPRACERTONEGOCIACAO N on N.CODIGOACERTO = A.CODIGOACERTO"),
              "2 250 3 -");

    // Transactions and renegotiations share one numbering: the first receipt took 1, the
    // renegotiation 2, and these receipts take 3 and 4. Only 4 uses the new title, so it alone
    // blocks the removal.
    Baixar(2, 1, 500);
    Baixar(3, 3, 10);
    EXPECT_TRUE(Desfazer(2).ends_with("nas seguintes operações:|2 Transação nº 4")) << Dito();
    EXPECT_FALSE(n.CommitTransacao);
    nFprEntidadeTransacao::TTransacao uso;
    uso.CodigoEscrit = 1;
    uso.CodigoTransacao = 4;
    uso.Deletar();
    EXPECT_EQ(Desfazer(2), "6 Negociação Nº 2 removida com sucesso!.");
    // Title 2 of header 1 returns to 2, not 1, because 50 of its 200 had been received before.
    EXPECT_EQ(Situacoes(), "1 1 1|1 2 2|2 1 3|2 2 1");
    EXPECT_EQ(Linhas("select CODIGOACERTO from FPRACERTO order by 1"), "1|3");
}

// Title 1 is open but title 2 is already paid, so nothing of the save may remain, not even its
// number: the next try gets 2, right after the receipt's 1.
TEST_F(Negociacoes, AFailureLeavesNothingAndCanBeTriedAgain)
{
    Lancar(ttReceber, 1, {100, 200});
    Baixar(1, 2, 200);
    Comecar(1);
    Entrada(1, 1, 100);
    Entrada(1, 2, 200);
    EXPECT_EQ(Salvar(), "0 Erro ao atualizar origens. Erro: O título 2 não está em aberto.");
    EXPECT_EQ(Situacoes(), "1 1 1|1 2 3");
    EXPECT_EQ(n.CODIGOACERTO, 0);
    n.DelEntrada(2);
    EXPECT_EQ(Salvar(), "5 Negociação Nº 2 realizada com sucesso!.");
}

TEST_F(Negociacoes, RentsAndCommissionsAreRenegotiatedToo)
{
    Executar("insert into RECIBO (CODIGOESCRIT, CODIGORECIBO) values (1, 6)");
    Executar("insert into VENDA (CODIGOESCRIT, CODIGOVENDA) values (1, 4)");
    for (const int comissao : {1, 2})
        InsertRegistro("VENDACOMISSAORECEBER", "CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC, SITUACAODOC", {1, 4, comissao, 1});
    const auto estado = [] {
        return Linhas("select T.SITUACAO, B.VLRNOMINAL from TITULOS T left join TITULOSBAIXA B on B.CODIGOTITULO = T.CODIGOTITULO") + "/"
            + Linhas("select SITUACAODOC from VENDACOMISSAORECEBER order by CODIGOCOMISSAOREC");
    };
    Comecar(1);
    Entrada(0, 0, 900, otRecibo).CodigoRecibo = 6;
    // For a commission the header is the sale, 4, and the code the commission, 2; commission 1
    // must keep its situation.
    Entrada(4, 2, 100, otComissao);
    EXPECT_EQ(Salvar(), "5 Negociação Nº 1 realizada com sucesso!.");
    EXPECT_EQ(estado(), "4 900/1|4");

    Comecar(1);
    Entrada(0, 0, 900, otRecibo).CodigoRecibo = 6;
    EXPECT_TRUE(Salvar().ends_with("O recibo 6 não está em aberto."));
    Executar("update VENDA set DATACANCELAMENTO = '2025-03-01'");
    Desfazer(1);
    EXPECT_EQ(estado(), "0 -/1|5") << "nobody owes the commission of a cancelled sale";
}

}
