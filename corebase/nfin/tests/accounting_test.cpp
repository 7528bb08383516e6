/*
 * Tests the path of an entry from a settlement or invoice to the integration tables, and from a
 * group to the file and the ledger. The first tests save a TTransacao or run the data module and
 * compare the stored rows; the last two build a group by hand and call a writer directly. Expected
 * texts part columns with a space and rows with "|", and "-" stands for null.
 */
#include "nFinanceiroDeTeste.h"
#include "nFprDMFprLctoCtb_U.h"
#include "nFprGravarContabilizacao.h"
#include "nUtilArquivo.h"

using namespace nContabilizacao;
using namespace nFprEntidadeTransacao;
using namespace nFprGravarContabilizacao;
using namespace nFprTipos;
using nFprDMFprLctoCtb_U::TnFprDMFprLctoCtb;
using nFprLancamento::TnFprLancamento;

namespace {

class Contabilizacao : public Financeiro {
protected:
    TTransacao t;
    // The group creates its entries through this function, so they are TnFprLancamento, as the
    // writers' casts require.
    TGrupoLancamento grupo{NovoLancamento<TnFprLancamento>};

    TnFprLancamento &Lancar(int64_t debito, int64_t credito, double valor)
    {
        // An account of 0 leaves that side open. The reference allows a test to set further fields
        // before writing.
        auto &l = grupo.AddLancamento<TnFprLancamento>();
        l.CodigoEscrit = l.CodigoEmpresa = l.CodigoEstab = 1;
        l.DataLcto = Dia;
        l.ContaCtbDebito = debito;
        l.ContaCtbCredito = credito;
        l.Valor = valor;
        return l;
    }
    static void Ratear(TnFprLancamento &l, double valor)
    {
        // Copies the debit account, so the entry must have it already.
        TLancamentoGerencialBase &gerencial = l.AddGerencial();
        gerencial.ContaCtb = l.ContaCtbDebito;
        gerencial.CodigoCentroCusto = 1;
        gerencial.Natureza = ncDebito;
        gerencial.Valor = valor;
    }
};

}

TEST_F(Contabilizacao, LinesGoToTheAccountOfTheirPersonElseOfTheChart)
{
    Executar("update FPRCONTA set CONTACTB = 1102 where CODIGOCONTA = 12");
    Executar("insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA, CODIGOCONTA, CONTACTB) values (7, 2, 31, 777)");
    // Person 7 has an account of their own for chart account 31, so the credit goes to 777.
    // Without a person it falls back to the chart's 31; the debit is 1102 both times.
    for (const int pessoa : {7, 0}) {
        Montar(t, Aluguel, 100);
        t.CodigoPessoaFin = pessoa;
        t.Salvar();
    }
    EXPECT_EQ(Lancamentos(), "1102 777 100|1102 31 100");
}

TEST_F(Contabilizacao, NegativeLinesChangeSidesAndADifferenceIsSavedWithAWarning)
{
    // With -100 on both sides, account 12 is debited and 41 credited with a positive 100, and the
    // split moves to the credit side as well. The line of 0 makes no entry; the 2.5 has no
    // counterpart and causes the warning.
    Montar(t, Obra, -100);
    t.Origem[0].SetValorConta(-100);
    t.Origem[0].CentroCusto = {{.CodigoCentroCusto = 1, .Valor = -100}};
    t.Destino[0].SetValorConta(-100);
    t.AddContaOrigemCalc(Linha(Juros, 0));
    t.AddContaOrigemCalc(Linha(Taxa, 2.5));
    t.Salvar();
    EXPECT_TRUE(t.OperacaoSucesso);
    EXPECT_EQ(Lancamentos(), "12 41 100|32 - 2.5");
    EXPECT_EQ(Linhas("select NATURLCTOCTB, CONTACTB, VALORLCTOGER from FPRLCTOGER"), "-1 41 100");
    EXPECT_EQ(t.ListaMensagens.at(0).Mensagem, "Os lançamentos contábeis têm diferença de 2,50 entre débitos e créditos.");
}

TEST_F(Contabilizacao, AnInvoiceIsOwedToItsSupplierUntilItIsPaid)
{
    AbrirModulos();
    // Both invoices share number 123 and differ only in code, so an entry can be tied to its
    // invoice only by the code.
    for (const int nota : {5, 6})
        Executar(
            "insert into NOTAENTRADA (CODIGOESCRIT, CODIGONOTAENT, CODIGOPESSOAFIN, NUMERONOTA, CODIGOCONTA, VALORTOTALNOTA, DATAENTRADANOTA) "
            "values (1, ?, 7, 123, 41, 300, '2024-03-01')",
            {nota});
    Executar("insert into FPRCONTARATEIOAUTOR values (41)");
    Executar("insert into FPRCONTACUSTO values (41, 2, 100)");
    auto &ctb = *CriarDM<TnFprDMFprLctoCtb>("TnFprDMFPRLCTOCTB", "NotaEntradaCtbEstoque");
    ctb.GeraContabilizacao = gcNotaEntrada;
    ctb.Params.Param("pCodigoEscrit") = 1;
    // There is no invoice 9. That raises an exception at first; with ExibirExcessao off, the same
    // case ends up as an error in the message tree.
    ctb.Params.Param("pCodigoCabecalho") = 9;
    EXPECT_THROW(ctb.GerarContabilizacao(), Exception);
    ctb.ExibirExcessao = false;
    ctb.GerarContabilizacao();
    TnListaMensagem arvore;
    ctb.ExibirMensagemTreeView(arvore);
    EXPECT_TRUE(arvore.TemErro());

    ctb.Params.Param("pCodigoCabecalho") = 5;
    ctb.GerarContabilizacao();
    // Index 0 means that the warning is the first message. A supplier without an account stops the
    // posting, and nothing is written.
    EXPECT_EQ(ctb.ListaMsg.BuscarMsg(ntMsgAviso, "A nota 123 não foi contabilizada: o fornecedor 7 não tem conta no grupo Fornecedor."), 0);
    EXPECT_EQ(Lancamentos(), "");

    Executar("insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA, CODIGOCONTA, CONTACTB) values (7, 15, 0, 2107)");
    // The second pass over invoice 5 finds its entry and adds none, so three passes leave two
    // entries. pDataEmissao is set after the first pass: invoice 5 keeps its own date, 01/03/2024,
    // and invoice 6 takes Dia, 05/03/2024.
    for (const int nota : {5, 5, 6}) {
        ctb.Params.Param("pCodigoCabecalho") = nota;
        ctb.GerarContabilizacao();
        EXPECT_TRUE(ctb.ListaMsg.empty());
        EXPECT_EQ(ctb.nClientDataSet.RecordCount(), 1);
        ctb.Params.Param("pDataEmissao") = Dia;
    }
    // The payment refers to invoice 5, so it debits the supplier's 2107 instead of account 41. Its
    // cost centre adds no split: the cost was already split with the invoice, and only entries 1
    // and 2 have one.
    Montar(t, Obra, -300, taIntegracaoIncorporacao);
    t.Origem[0].TituloBaixa = {{.CodigoTitulo = 1, .CodigoTituloBaixa = 1, .Cabecalho = 5}};
    t.Origem[0].CentroCusto = {{.CodigoCentroCusto = 2, .Valor = 300}};
    t.Salvar();
    EXPECT_EQ(Lancamentos(), "41 2107 300|41 2107 300|2107 12 300");
    EXPECT_EQ(Linhas("select FPRCHAVELCTOCTB, DATALCTOCTB, VALORLCTOGER from FPRLCTOGER"), "1 01/03/2024 300|2 05/03/2024 300");

    // Clearing works on what was loaded, here invoice 5. Its entry, link and split go, while those
    // of invoice 6 stay.
    ctb.Params.Param("pCodigoCabecalho") = 5;
    ctb.CarregarContabilizacao();
    ctb.LimparIntegracaoContabil();
    EXPECT_EQ(Linhas("select CODIGONOTAENT, (select count(*) from FPRLCTOGER) from NOTAENTRADACTB"), "6 1");
    // A settlement's entry can be loaded but not cleared this way: entry 3 is still there
    // afterwards.
    ctb.GeraContabilizacao = gcPagamento;
    ctb.Params.Param("pCodigoCabecalho") = t.CodigoTransacao;
    ctb.CarregarContabilizacao();
    EXPECT_EQ(ctb.Chaves(), std::vector<int64_t>{3});
    ctb.LimparIntegracaoContabil();
    EXPECT_EQ(Lancamentos(), "41 2107 300|2107 12 300");
}

TEST_F(Contabilizacao, TheFileHasALineForEachEntryAndSplit)
{
    // The missing credit account is written as 0, and the line break in the history becomes a
    // single space.
    TnFprLancamento &l = Lancar(10, 0, 1234.5);
    l.ComplHistCtb = "Aluguel\r\nmarço";
    Ratear(l, 1234.5);
    EXPECT_THROW(TnFprFactoryGravarContabilizacao::NovaGravacao(tgArquivo, grupo, " ")->Gravar(), Exception);
    TnFprFactoryGravarContabilizacao::NovaGravacao(tgArquivo, grupo, Arquivo() + ".txt")->Gravar();
    EXPECT_EQ(LerArquivo(Arquivo() + ".txt"), "1, 05032024, 10, 0, 1234.50, 0, \"Aluguel março\"\r\nXX; D, 1, 1234.50\r\n");
}

TEST_F(Contabilizacao, EntriesReachTheLedgerInTransactionsThatBalance)
{
    CriarEmpresa();
    for (const int conta : {10, 20})
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) values (1, ?, '1')", {conta});
    Executar("insert into CENTROCUSTO (CODIGOEMPRESA, CODIGOCENTROCUSTO) values (1, 1)");
    // The splits of 12 and 18 share side and centre, so one row of 30 is expected.
    Ratear(Lancar(10, 0, 30), 12);
    Ratear(dynamic_cast<TnFprLancamento &>(*grupo.Lancamentos[0]), 18);
    // These two join into one double entry with a transaction of its own, and the credit's
    // reconciliation mark must survive the joining.
    Lancar(10, 0, 5);
    Lancar(0, 20, 5).LctoConcCred = "1";
    // Together these credits balance the debit of 30, so all three share transaction 1.
    Lancar(0, 20, 10.1);
    Lancar(0, 20, 19.9);
    // The codes 1 and 2 are part of the key from GetChaveLcto, so these equal amounts aren't
    // joined. They still balance each other and share transaction 3.
    Lancar(10, 0, 7).CodigoCabecalho = 1;
    Lancar(0, 20, 7).CodigoCabecalho = 2;
    TnFprFactoryGravarContabilizacao::NovaGravacao(tgContabilidade, grupo, {}, true)->Gravar();
    EXPECT_EQ(Linhas("select CONTACTBDEB, CONTACTBCRED, LCTOCONCILCRED, TRANSCTB from LCTOCTB order by CHAVELCTOCTB"),
              "10 - 0 1|10 20 1 2|- 20 0 1|- 20 0 1|10 - 0 3|- 20 0 3");
    EXPECT_EQ(Linhas("select VALORLCTOGER, (select count(*) from LCTOCTBFPR), (select count(*) from LCTOGERFPR) from LCTOGER"), "30 6 1");
    // Deleting the ledger rows must take the rows of both link tables with them.
    Executar("delete from LCTOCTB");
    EXPECT_EQ(Linhas("select count(*) + (select count(*) from LCTOGERFPR) from LCTOCTBFPR"), "0");
}
