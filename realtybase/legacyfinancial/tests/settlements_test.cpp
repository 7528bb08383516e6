/*
 * Checks the settlements made from receipts, cash invoices and lists of titles by comparing the
 * lines they leave in the cash table. Recebimentos keeps one importer, r, for a whole test: fields
 * set on it stay in force for later calls, so each step builds on the one before. An import
 * gathers the data and SalvarTransacao then writes it, which is why errors are expected sometimes
 * from the one and sometimes from the other. The amounts of a balanced settlement add up to 0.
 */
#include "nFinIntegracaoFprReceb.h"
#include "nFinIntegracaoTitulos.h"
#include "nLegadoDeTeste.h"
#include "nUtilNFSe_U.h"

using namespace nFinIntegracaoFpr;
using namespace nFinIntegracaoFprReceb;
using namespace nFinIntegracaoTitulos;
using namespace nFprTipos;

namespace {

/// Invoice A/5 has services of 600 and 400 on two accounts, less 15.01 of IRRF.
class Recebimentos : public Legado {
protected:
    TnFinIntegracaoFprRecebCR r;

    // The three items add up to 1000, of which 500 + 100 go to account 31 and 400 to 32; 984.99
    // net and 15.01 of tax make the same 1000. Office 2 gets an equal invoice, so that a mix-up of
    // offices would show. The settings have no history for fines, which later refusals depend on.
    void SetUp() override
    {
        Legado::SetUp();
        Executar("insert into SERVICOESCRIT (CODIGOSERVICOESCRIT, TIPOSERVICO, CODIGOCAIXAPLANO) values (1, 1, 31)");
        Executar("insert into SERVICOESCRIT (CODIGOSERVICOESCRIT, TIPOSERVICO, CODIGOCAIXAPLANO) values (2, 2, 32)");
        for (const int escritorio : {1, 2}) {
            InsertRegistro("CFGESCRITORIO",
                           "CODIGOESCRIT, CODIGOCAIXAPLANORCTOJURO, CODIGOCAIXAPLANORCTOTARIFA, CODIGOHISTJUROSREC, CODIGOHISTTARIFASREC, "
                           "CODIGOCONTAIRRF, CODIGOHISTIRRF",
                           {escritorio, Juros, Taxa, 1, 1, Obra, 1});
            InsertRegistro("SERVICONOTA", "CODIGOESCRIT, SERIENS, NUMERONS, CODIGOCLIENTE, DATAEMISSAONS, VALORLIQUIDO, VALORIRRF",
                           {escritorio, "A", 5, 7, Em(3, 1), 984.99, 15.01});
            for (const auto &[seq, servico, valor] : {std::tuple{1, 1, 500}, {2, 1, 100}, {3, 2, 400}})
                InsertRegistro("SERVICONOTAITEM",
                               "CODIGOESCRIT, SERIENS, NUMERONS, SEQSERVNOTAITEM, CODIGOSERVICOESCRIT, VALORTOTALSERVNOTAITEM",
                               {escritorio, "A", 5, seq, servico, valor});
        }
        r.Seq = 1;
        r.DataRecebimento = Em(10, 1);
        r.CodigoCaixaPlanoCR = Aluguel;
        r.CodigoCaixaPlanoDestino = Banco;
    }
    std::string Importar(const QString &documento, double valor, int escritorio = 1)
    {
        r.CODIGOESCRIT = escritorio;
        r.NumeroDcto = documento;
        r.ValorRecebido = valor;
        r.Importar();
        return Partidas(r.SalvarTransacao(), escritorio);
    }
};

TEST_F(Recebimentos, AReceiptWithInterestFeeAndChange)
{
    Receber("10", 100);
    r.TarifaRecebida = 2;
    // With nothing received, only the fee is booked: 2 leave the bank.
    EXPECT_EQ(Importar("10", 0), "12 -2|32 2");
    r.JuroRecebido = 5;
    r.ObsRecebimento = " pix ";
    // The bank gets 100 + 5 in one line and gives the fee of 2 in another, so the settlement is
    // worth 103. The note is trimmed before it joins the text.
    EXPECT_EQ(Importar("10", 100), "31 -100|33 -5|32 2|12 105|12 -2");
    EXPECT_EQ(Linhas("select COMPLHIST from FPRCAIXA where CODIGOCONTA = 31"), "Recebido Doc. 10 de Ana - pix");
    EXPECT_EQ(
        Linhas(
            "select TIPOACERTO, VALORACERTO, (select count(*) from FPRACERTOCXFINCR where CODIGOACERTO = 2) from FPRACERTO where CODIGOACERTO = 2"),
        "7 103 5");

    // 110 against a receivable of 100 leaves 10 of change, which needs an account. After the
    // refused import there is nothing to save, so SalvarTransacao fails too.
    EXPECT_TRUE(Recusa([&] { Importar("10", 110); }).starts_with("Faltou Informar o Serviço para o Lançamento do Troco."));
    EXPECT_THROW(r.SalvarTransacao(), Exception);
    r.CodigoCaixaPlanoDev = Obra;
    EXPECT_EQ(Importar("10", 110), "31 -100|41 -10|33 -5|32 2|12 115|12 -2");
    r.MultaRecebida = 1;
    EXPECT_EQ(Recusa([&] { Importar("10", 100); }), "\"Histórico Multa Recebimentos\" não informado na configuração do escritório.");
}

TEST_F(Recebimentos, TheCallersRowTakesThePlaceOfTheReceivable)
{
    Receber("10", 100);
    // The row says 80 where the receivable says 100, and the 80 is booked. r only points at the
    // mapper, so linha has to live as long as r uses it.
    const auto linha = ExecutarSQL("select NUMERODCTOCR, 80 VALORRECEBER, SERIENS, NUMERONS, OBSERVCR, 'Bia' NOME from CONTARECEBER");
    r.MapContaRecebidaExterno = &linha->PegarMapper<TMapContaRecebida>();
    r.CODIGOESCRIT = 1;
    r.NumeroDcto = "10";
    r.ValorRecebido = 80;
    r.JuroRecebido = 1;
    r.Importar2();
    // Importar2 accepts the interest without an account; the gap shows only on saving.
    EXPECT_TRUE(Recusa([&] { r.SalvarTransacao(); }).find("Falta a conta") != std::string::npos);
    r.ContaJuros = Taxa;
    r.Importar2();
    r.Seq = 2; // which isn't there
    EXPECT_THROW(r.SalvarTransacao(), EDatabaseError);
    // The failure over the missing receipt leaves no cash lines behind.
    EXPECT_EQ(Linhas("select count(*) from FPRCAIXA"), "0");
    r.Seq = 1;
    r.Importar2();
    EXPECT_EQ(Partidas(r.SalvarTransacao()), "31 -80|32 -1|12 81");
}

// The tax of 15.01 is spread over the instalments until it is used up: 7.51, then the remaining
// 7.50, then nothing. In the first, 492.50 + 7.51 = 500.01 is split into 300.01 and 200. The two
// full receipts entered before them book the tax for documents of their own; counted here, they
// would leave none to spread.
TEST_F(Recebimentos, InstalmentsBookATaxOnce)
{
    // Neither another office's document nor one that "_" would match counts.
    Receber("A_1-1", 984.99, true, 2);
    Importar("A_1-1", 984.99, 2);
    Receber("AB1-1", 984.99, true);
    Importar("AB1-1", 984.99);

    for (const char *documento : {"A_1-1", "A_1-2", "A_1-3"})
        Receber(documento, 492.5, true);
    EXPECT_EQ(Importar("A_1-1", 492.5), "31 -300.01|32 -200|41 7.51|12 492.5");
    EXPECT_EQ(Importar("A_1-2", 492.5), "31 -300|32 -200|41 7.5|12 492.5");
    EXPECT_EQ(Importar("A_1-3", 492.5), "31 -292.5|32 -200|12 492.5");
}

TEST_F(Recebimentos, CashInvoices)
{
    TnFinIntegracaoFprRecebNF notas;
    notas.CODIGOESCRIT = 1;
    // Invoice 4 doesn't exist and is passed over without an error, so one settlement comes out of
    // two entries.
    notas.AddNF("A", 4, Caixa, {});
    notas.AddNF("A", 5, Caixa, "balcão");
    notas.Importar();
    ASSERT_EQ(notas.CodigoTransacao().size(), 1u);
    EXPECT_EQ(Partidas(1), "31 -600|32 -400|41 15.01|11 984.99");
    EXPECT_EQ(
        Linhas(
            "select C.COMPLHIST, L.NUMERONS from FPRCAIXA C join FPRACERTOCXFINSERVICONOTA L on L.CODIGOCAIXA = C.CODIGOCAIXA where C.CODIGOCONTA = 11"),
        "Recebido Doc. A5 de Ana Ltda - balcão 5");
    // The first entry has no settlement number and does no harm; the second deletes settlement 1.
    TnFinIntegracaoFprUtil::DeletarTransacoesNF({{.CodigoEscrit = 1}, {.CodigoEscrit = 1, .CodigoTransacao = 1}});
    EXPECT_EQ(Partidas(1), "");

    EXPECT_TRUE(Recusa([&] { notas.VerificarDadosTransacao(); }).starts_with("\"Histórico Multa Recebimentos\""));
    Executar("update CFGESCRITORIO set CODIGOCONTAIRRF = null");
    EXPECT_TRUE(Recusa([&] { notas.Importar(); }).starts_with("\"Plano Receita / Despesa IRRF Recebimentos\""));
    Executar("update SERVICOESCRIT set CODIGOCAIXAPLANO = null");
    // The missing tax account is still missing here, yet the message is about the services and
    // lists both codes.
    EXPECT_TRUE(Recusa([&] { notas.Importar(); }).ends_with("Cadastro\\Serviços.\n\n0001\n0002\n"));
}

// One title object serves receiving and paying, since the receivable and the payable both have
// number 1. Changing FinalidadeAcerto flips the sign of each line and picks the other title to
// write off, so both balances fall from 100 to 40.
TEST_F(Legado, TitlesAreReceivedAndPaid)
{
    Executar("insert into FPRCFGFINANCEIRO (CODIGOESCRIT, CODIGOHISTDEB, COMPLHISTDEB) values (1, 1, '[nomeclifor] [CodPagar]/[QtdParc]')");
    Lancar(ttReceber, 1, {100});
    Lancar(ttPagar, 1, {100});
    nFprEntidadeTitulo::TnListaTitulos lista;
    TnIntegracaoFinFpr integracao;
    integracao.ListaTitulos = &lista;
    EXPECT_EQ(integracao.GerarIntegracao(), 0);

    auto &t = lista.AddTitulo<TnTituloFin>();
    t.CodigoEscrit = t.FCodigoTitulo = t.QuantidadeParcela = 1;
    t.FCodigoCabecalho = "1";
    t.FNumeroDcto = "77";
    t.NomePessoa = "Ana";
    t.DataLcto = Em(10, 1);
    t.CodigoConta = Aluguel;
    t.FCodigoContaContraPartida = Banco;
    t.FCodigoContaMulta = t.FCodigoContaJuro = Juros;
    t.FCodigoContaDesconto = Taxa;
    t.Valor = 60, t.Multa = 2, t.Juro = 3, t.Desconto = 1;
    integracao.FinalidadeAcerto = faReceber;
    EXPECT_EQ(Partidas(integracao.GerarIntegracao()), "31 -60|33 -2|33 -3|32 1|12 64");
    integracao.FinalidadeAcerto = faPagar;
    EXPECT_EQ(Partidas(integracao.GerarIntegracao()), "31 60|33 2|33 3|32 -1|12 -64");
    // Each settlement has five lines: 1 is the first of the receipt, 6 the first of the payment
    // and 7 its fine. Receiving leaves the text empty, and the fine of a payment has a text but no
    // history code.
    EXPECT_EQ(Linhas("select CODIGOHISTCTB, COMPLHIST from FPRCAIXA where CODIGOCAIXA in (1, 6, 7) order by CODIGOCAIXA"),
              "- |1 Pago Doc. 77 de Ana|- Recebido Doc. 77 de Ana");
    EXPECT_EQ(Linhas("select SALDOREC, (select SALDOPAG from FPRCONTAPAGAR) from FPRCONTARECEBER"), "40 40");

    TnIntegracaoFinFprPgtoAVista aVista;
    aVista.ListaTitulos = &lista;
    aVista.FinalidadeAcerto = faPagar;
    aVista.GerarIntegracao();
    // Lines above 10 are those of this third settlement. One distinct text shows that the template
    // also covers fine, interest and discount.
    EXPECT_EQ(Linhas("select distinct COMPLHIST from FPRCAIXA where CODIGOCAIXA > 10"), "Ana 1/1");
    EXPECT_EQ(Recusa([&] { aVista.GerarIntegracao(); }), "Erro ao tentar gerar integração com o financeiro!"); // it is paid by now
}

}
