/*
 * Runs statements, cash flow and account balances against titles stored in a database and compares
 * the rows they produce as text. Each test writes titles and settlements through the fixture's
 * Lancar and Baixar, or by plain SQL for the tables of other modules. It then sets the filter
 * fields of a statement or flow object, calls its loading method and reads the data set that this
 * fills. Linhas joins the fields of a row with spaces and the rows with bars; a dash stands for a
 * null field.
 */
#include "nFprEntidadeExtrato.h"
#include "nFprEntidadeFluxoCaixa.h"
#include "nTitulosDeTeste.h"

using namespace nFprEntidadeExtrato;
using namespace nFprEntidadeFluxoCaixa;
using namespace nFprTipos;

namespace {

// Rows run by client name and then by code: Bia (10) comes before both people called José Silva,
// and 8 comes before 9. Grouping by name alone would merge the two namesakes and give them a
// single opening balance.
TEST_F(Titulos, NamesakesHaveOneOpeningBalanceEach)
{
    CriarPessoa(8, "José Silva");
    CriarPessoa(9, "José Silva");
    CriarPessoa(10, "Bia");
    for (int documento = 1; documento <= 5; ++documento) {
        // Documents 1 and 3 go to client 9, 2 and 4 to client 8, and 5 to client 10. The
        // namesakes' titles therefore alternate by date, and only grouping by code keeps them
        // apart.
        Lancar(ttReceber, documento, {documento * 10.0}, documento == 5 ? 10 : 8 + documento % 2);
        Executar("update FPRCONTARECEBER set DATALANCAMENTOREC = ? where CODIGORECEBERCAB = ?", {Em(documento, 2), documento});
    }
    // This title keeps the entry date that Lancar gives it, which lies before February, so its 600
    // becomes the opening balance of client 8 and not a row of the period.
    Lancar(ttReceber, 6, {600}, 8);
    Lancar(ttReceber, 7, {700}, 7); // nothing in the period
    TnExtratoCliente extrato;
    extrato.DataInicial = Em(1, 2);
    extrato.DataFinal = Em(28, 2);
    extrato.CarregarItens();
    // Clients with no earlier title still get an opening row, with value 0 and an empty CredDeb.
    // Client 7 has no movement in the period and so gets no row, not even an opening one.
    EXPECT_EQ(Linhas(extrato.CdsExtrato, "CodigoCliente;Valor;CredDeb"), "10 0 |10 50 D|8 600 D|8 20 D|8 40 D|9 0 |9 10 D|9 30 D");
}

// The same titles are entered as receivables and as payables, so both statements can be checked on
// equal amounts. Afterwards document 3 is changed differently on each side.
TEST_F(Titulos, StatementsOfBothSides)
{
    Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (1, 'x')");
    Executar("insert into FPRHISTORICO values (1, 'Nota [n] de [mês]', 1)");
    for (const TTipoTitulo tipo : {ttReceber, ttPagar}) {
        // Settlements carry a sign: receipts are positive, payments negative.
        const int sinal = tipo == ttReceber ? 1 : -1;
        Lancar(tipo, 1, {100});
        Lancar(tipo, 2, {1000}, 7, 2);
        Lancar(tipo, 3, {5});
        Lancar(tipo, 4, {77}, 1);
        // Settlement codes run on through both passes: the receivables take 1 to 4 and the
        // payables 5 to 8. That is why CodigoAcerto is 2 for the client's 20 and 6 for the
        // supplier's.
        Baixar(1, 1, sinal * 30, Em(5, 1));
        Baixar(1, 1, sinal * 20, Em(6, 1));
        Baixar(3, 1, sinal, Em(6, 1));
        Baixar(4, 1, sinal, Em(6, 1));
    }
    // With status 4 the receivable document 3 drops out of the client's statement, both its 5 and
    // the receipt of 1. The payable document 3 is left in.
    Executar("update FPRCONTARECEBER set SITUACAOREC = 4 where CODIGORECEBERCAB = 3");
    // The parts of '12|maio' fill the bracketed marks of the history text in order, so 'Nota [n]
    // de [mês]' becomes 'Nota 12 de maio'.
    Executar("update FPRCONTAPAGARCAB set NUMERONF = 12, CODIGOHISTCTB = 1, HISTORICOCAIXACAB = '12|maio' where CODIGOPAGARCAB = 3");
    const QString colunas = "Data;Historico;Documento;Valor;CredDeb;CodigoAcerto";

    TnExtratoCliente clientes;
    clientes.DataInicial = clientes.DataFinal = Em(6, 1);
    clientes.CodigoCliente = "7";
    clientes.CarregarItens();
    // Without an office filter one opening balance covers both offices: 100 - 30 + 1000 = 1070,
    // dated the day before the period. The 77 belongs to person 1 and stays out.
    EXPECT_EQ(Linhas(clientes.CdsExtrato, colunas), "05/01/2025 Saldo Anterior  1070 D 0|06/01/2025 Recebimento.  Fatura 20 C 2");
    clientes.DataInicial = Em(1, 1);
    // A range of offices splits the statement by office, each with an opening row of its own. As
    // the period now starts on 1 January, the titles move from the opening balance into the rows.
    clientes.CodigoEscrit = "1..2";
    clientes.CarregarItens();
    EXPECT_EQ(Linhas(clientes.CdsExtrato, "CodigoEscrit;Valor"), "1 0|1 100|1 30|1 20|2 0|2 1000");

    TnExtratoFornecedor fornecedores;
    fornecedores.DataInicial = fornecedores.DataFinal = Em(6, 1);
    fornecedores.CodigoFornecedor = "7";
    fornecedores.CodigoEscrit = "1";
    fornecedores.CarregarItens();
    // Only office 1 counts here, so the opening balance is 100 - 30 + 5 = 75 without the 1000 of
    // office 2. The letters are the reverse of the client's: what is owed is C, a payment D.
    EXPECT_EQ(Linhas(fornecedores.CdsExtrato, colunas),
              "05/01/2025 Saldo Anterior  75 C 0|06/01/2025 Pagamento.  Fatura 20 D 6|06/01/2025 Nota 12 de maio NF Nº 12 1 D 7");
}

TEST_F(Titulos, TheCashFlowGathersAllModules)
{
    // The second instalment falls due a month after the first, outside January, so the 200 must
    // not appear.
    Lancar(ttReceber, 1, {100, 200});
    Lancar(ttPagar, 1, {60});
    // Office 2 is outside the filter, so the 9000 would show up at once if the office were
    // ignored.
    Lancar(ttReceber, 1, {9000}, 7, 2);
    // The sign decides the side: 30 is shown as received and -10 as 10 paid. They also reduce the
    // open titles, to 100 - 30 = 70 and 60 - 10 = 50.
    Baixar(1, 1, 30, Em(5, 1));
    Baixar(1, 1, -10, Em(5, 1));
    // One due item is added for each other source, with a different amount or day to tell the rows
    // apart. The commission of 41 has status 4 and must be left out.
    for (
        const char *sql : {
            "TITULOS (CODIGOESCRIT, CODIGOTITULO, CODIGOPESSOAFIN, DTVENCTO, OPERACAO, SITUACAO, VLR) values (1, 8, 7, '2025-01-11', 1, 2, 500)",
            "TITULOSBAIXA (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, VLRPAGO) values (1, 8, 1, 120)",
            "TITULOS (CODIGOESCRIT, CODIGOTITULO, CODIGOPESSOAFIN, DTVENCTO, OPERACAO, SITUACAO, VLR) values (1, 9, 7, '2025-01-11', -1, 2, 500)",
            "TITULOSBAIXA (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, VLRNOMINAL, VLRPAGO) values (1, 9, 1, 120, 120)",
            "VENDA (CODIGOESCRIT, CODIGOVENDA) values (1, 1)",
            "VENDACOMISSAORECEBERCAB (CODIGOESCRIT, CODIGOVENDA, CODIGOPESSOAFIN) values (1, 1, 7)",
            "VENDACOMISSAORECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC, VALOR, DATAVENCIMENTO, SITUACAODOC) values (1, 1, 1, 40, '2025-01-12', 2)",
            "VENDACOMISSAORECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC, VALOR, DATAVENCIMENTO, SITUACAODOC) values (1, 1, 2, 41, '2025-01-12', 4)",
            "VENDACOMISSAORECEBERBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC, CODIGOBAIXA, VALORBAIXA) values (1, 1, 1, 1, 15)",
            "VENDACOMISSAOPAGAR (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOPAG, VALORCOMISSAO, DATAVENCIMENTO, SITUACAODOC, CODIGOPESSOAFIN) "
            "values (1, 1, 1, 13, '2025-01-13', 1, 7)",
            "VENDAPARCELARECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, VALOR, DATAVENCIMENTO, SITUACAO) values (1, 1, 1, 14, '2025-01-14', 1)",
            "VENDAPARCELAREPASSE (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, VALORREPASSE, DATAVENCIMENTO, SITUACAODOC) "
            "values (1, 1, 1, 7, 15, '2025-01-15', 1)",
            "NOTAENTRADA (CODIGOESCRIT, CODIGONOTAENT, CODIGOPESSOAFIN) values (1, 1, 7)",
            "NOTAENTRADAPARCELA (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTPARCELA, DATAVENCIMENTOPARC, SALDOPAGAR, SITUACAOPGTOPARC) "
            "values (1, 1, 1, '2025-01-16', 16, 1)",
        })
        Executar(QString("insert into ") + sql);

    TnItensFluxoCaixa fluxo;
    fluxo.CodigoEscrit = 1;
    fluxo.DataInicial = Em(1, 1);
    fluxo.DataFinal = Em(31, 1);
    fluxo.OrigemLcto = "1;2;3;4";
    fluxo.DetalharCliFor = true;
    fluxo.CarregarItens();
    const QString caixa = "- - - 10 Recebimento/Pagamento|- 30 - - Recebimento/Pagamento";
    // Open items show what remains after partial settlement: 500 - 120 = 380 for titles 8 and 9,
    // and 40 - 15 = 25 for the commission.
    EXPECT_EQ(
        Linhas(fluxo.CdsDados, "Receber;Recebido;Pagar;Pago;Descricao"),
        caixa.toStdString()
            + "|70 0 - 0 Título: 1|- 0 50 0 Título: 1|380 0 - 0 Título: 8|- 0 380 0 Título: 9|25 0 - 0 Comissão a Receber|- 0 13 0 Comissão a Pagar|"
              "14 0 0 0 Parcelas a Receber|0 0 15 0 Repasses a pagar|0 0 16 0 Parcela a Pagar - Incorporação");
    // The detail rows follow the same order as the main ones. The cash rows and the sale
    // instalment have no name.
    EXPECT_EQ(Linhas(fluxo.CdsDadosDet, "Nome;Receber;Pagar"),
              "- 0 0|- 0 0|Ana 70 -|Ana - 50|Ana 380 -|Ana - 380|Ana 25 0|Ana 0 13|- 14 0|Ana 0 15|Ana 0 16");

    fluxo.OrigemLcto = "1;2";
    // Restricted to settled entries, the flow keeps just the two cash rows; the open remainders
    // disappear.
    fluxo.TipoRctoPgtoExibir = exLctoBaixado;
    fluxo.CarregarItens();
    EXPECT_EQ(Linhas(fluxo.CdsDados, "Receber;Recebido;Pagar;Pago;Descricao"), caixa.toStdString());
}

TEST_F(Titulos, WhatTheAccountsHeldBefore)
{
    Lancar(ttReceber, 1, {100});
    Baixar(1, 1, 30, Em(5, 1));
    Baixar(1, 1, 20, Em(6, 1));
    Executar("update PESSOACONTABANC set LIMITE = 800");
    Executar("update FPRCONTA set CODIGOPESSOACONTA = 1, CODIGOCONTABANC = 3 where CODIGOCONTA = 12");

    TnItensFluxoCaixa fluxo;
    fluxo.CodigoEscrit = 1;
    fluxo.DataInicial = Em(6, 1);
    // The balance is what was settled before DataInicial: the 30 of 5 January counts, the 20 of
    // the 6th does not. It comes with origin 2; without that origin the sum is null, not zero.
    for (const auto &[origens, soma] : {std::pair{"2", "30"}, {"1;3", "-"}}) {
        fluxo.OrigemLcto = origens;
        fluxo.CarregarSaldoAnterior();
        EXPECT_EQ(Linhas(fluxo.CdsSaldoAnterior, "SOMA"), soma);
    }
    TnDadosContasCorrentes contas;
    contas.DataInicial = Em(6, 1);
    // Office 0 means no office filter and lists both accounts. Office 1 leaves just the bank
    // account, which the update above ties to person 1; its limit comes from that bank account's
    // record.
    for (const auto &[escritorio, linhas] : {std::pair{0, "Banco 800 30|Caixa 0 0"}, {1, "Banco 800 30"}}) {
        contas.CodigoEscrit = escritorio;
        contas.CarregarItensCC();
        EXPECT_EQ(Linhas(contas.CdsDadosCC, "DESCRCONTA;LIMITE;SALDO"), linhas);
    }
}

}
