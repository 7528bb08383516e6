/*
 * Saves, loads, rebuilds and deletes financial transactions and checks what each step leaves in
 * the tables. Tests build the member t with Montar or MontarCompleta, save it, and compare rows or
 * a snapshot of the financial tables taken before and after. Deletar works from a second object
 * that knows just the office and the number, so deletion has to rely on what is stored. Later
 * tests cover titles and their write-offs, links to other modules, automatic apportionment and the
 * cache that follows changes.
 */
#include "nFinanceiroDeTeste.h"
#include "nFprRateioAutomatico.h"
#include "nTransacao.h"

using namespace nFprEntidadeTransacao;
using namespace nFprTipos;

namespace {

class Transacoes : public Financeiro {
protected:
    // Reused within a test; building it again clears what the last save left in it.
    TTransacao t;

    /// Every row of every financial table.
    static std::string Retrato()
    {
        std::string retrato;
        // The table list comes from the Firebird catalogue, so a new table with the FPR prefix
        // joins the snapshot by itself. Names are padded there, hence the trim.
        const auto tabelas =
            ExecutarSQL("select trim(RDB$RELATION_NAME) from RDB$RELATIONS where RDB$RELATION_NAME starting with 'FPR' order by 1");
        tabelas->ForEach([&] { retrato += Linhas("select * from " + tabelas->Fields(0).AsString()) + '\n'; });
        return retrato;
    }

    // Builds a transaction that touches every kind of line used here: two origins, a calculated
    // one, cost centres and a cheque. The bank line and the cheque both equal 1000 + 100 + 10.5 =
    // 1110.5; change one amount and the totals must follow.
    void MontarCompleta()
    {
        Montar(t, Aluguel, 1000);
        t.CodigoPessoaFin = 7;
        t.Origem[0].Observacao = "Março";
        // The shares add up to the 1000 of their line; 400 of it is the 40 percent expected after
        // loading.
        t.Origem[0].CentroCusto = {{.CodigoCentroCusto = 1, .Valor = 600}, {.CodigoCentroCusto = 2, .Valor = 400}};
        t.AddContaOrigem(Linha(Taxa, -100));
        t.AddContaOrigemCalc(Linha(Juros, -10.5));
        // Credits count as negative in the total before saving, whereas Carregar gives back 1110.5
        // without the sign.
        t.TotalOrigem = -1110.5;
        t.Destino[0].SetValorConta(1110.5);
        t.Destino[0].Cheque = {{.CodigoBanco = 1, .NumeroCheque = "850", .DataEmissao = Dia, .Valor = 1110.5, .StatusCheque = scRecebido}};
    }

    // With an empty erro the deletion must succeed. Otherwise it must fail with a message that
    // ends in erro; the start of the message is not compared.
    static void Deletar(int64_t codigo, bool cheques = true, const QString &erro = {})
    {
        TTransacao outra;
        outra.CodigoEscrit = 1;
        outra.CodigoTransacao = codigo;
        outra.RemoverCheques = cheques;
        outra.Deletar();
        EXPECT_EQ(outra.OperacaoSucesso, erro.isEmpty());
        EXPECT_TRUE(outra.MensagemErro().endsWith(erro)) << qPrintable(outra.MensagemErro());
    }
};

}

TEST_F(Transacoes, OneIsStoredReadBackAndDeletedWithoutATrace)
{
    Montar(t, Taxa, 5); // its neighbour, and the namesake in another office, must stay
    t.Salvar();
    Montar(t, Taxa, 6);
    t.CodigoEscrit = 2;
    // Forces number 2 in office 2, the number the next transaction of office 1 will get. A
    // statement that forgets the office would then touch this one as well.
    t.CodigoTransacaoRecriar = 2;
    t.Salvar();
    const std::string antes = Retrato();

    MontarCompleta();
    t.Salvar();
    ASSERT_TRUE(t.OperacaoSucesso) << qPrintable(t.MensagemErro());
    EXPECT_TRUE(t.ListaMensagens.empty());
    EXPECT_EQ(t.CodigoTransacao, 2);
    EXPECT_EQ(t.Destino[0].CodigoCaixa, 6);
    EXPECT_EQ(
        Linhas("select CODIGOCAIXA, ORIGEMCAIXA, CODIGOCONTA, VALORCAIXA from FPRACERTOCX where CODIGOESCRIT = 1 and CODIGOACERTO = 2"),
        "3 1 31 1000|4 1 32 100|5 3 33 10.5|6 2 12 1110.5");
    EXPECT_EQ(Linhas("select CODIGOCAIXA, CODIGOCENTROCUSTO, NATURLCTOCUSTO, VALORCUSTO from FPRCAIXACUSTO"), "3 1 -1 600|3 2 -1 400");
    // A transaction with one line on either side becomes a single entry with debit and credit.
    // With more lines, each one gets its own entry and the other side stays null.
    EXPECT_EQ(Lancamentos(), "12 32 5|12 32 6|- 31 1000|- 32 100|- 33 10.5|12 - 1110.5");

    // A new object, so the values compared below come from the database and not from what t still
    // holds.
    TTransacao lida;
    lida.CodigoEscrit = 1;
    lida.CodigoTransacao = 2;
    ASSERT_TRUE(lida.Carregar());
    EXPECT_EQ(lida.TotalOrigem, 1110.5);
    EXPECT_EQ(lida.DataTransacao, Dia);
    ASSERT_EQ(lida.Origem.size(), 2);
    EXPECT_EQ(lida.Origem[0].Observacao, "Março");
    EXPECT_EQ(lida.Origem[0].CodigoPessoaFin, 7);
    EXPECT_EQ(lida.Origem[0].CentroCusto.at(1).PercentualCentroCusto, 40);
    EXPECT_EQ(lida.OrigemCalc.at(0).DescrConta, "Juros");
    EXPECT_EQ(lida.Destino.at(0).ModalidadeConta, mcContaBancaria);
    EXPECT_EQ(lida.Destino.at(0).Cheque.at(0).NumeroCheque, "850");
    EXPECT_EQ(lida.Destino.at(0).Cheque.at(0).StatusAtual, scRecebido);

    Deletar(2);
    // Equal snapshots show that the lines, costs, entries and the cheque are gone and that both
    // neighbours are untouched.
    EXPECT_EQ(Retrato(), antes);
    Deletar(2, true, "A transação nº 2 não foi localizada.");
}

TEST_F(Transacoes, AFailedSaveLeavesTheDatabaseAsItWasAndTheTransactionAroundItUsable)
{
    // Each function adds one destination line that cannot be stored, for a different reason: an
    // unknown cost centre, account, history or title, a group account, or no movement type. The
    // rest of the transaction is valid, so there is work to undo.
    void (*const estragos[])(TTransacao &) = {
        [](TTransacao &t) { t.AddContaDestino(Linha(Caixa, 1)).CentroCusto = {{.CodigoCentroCusto = 99}}; },
        [](TTransacao &t) { t.AddContaDestino(Linha(99, 1)); },
        [](TTransacao &t) { t.AddContaDestino(Linha(3, 1)); }, // a synthetic one
        [](TTransacao &t) { t.AddContaDestino(Linha(Caixa, 1)).CodigoHistCtb = 99; },
        [](TTransacao &t) { t.AddContaDestino(Linha(Caixa, 1)).TipoMovimento = 0; },
        [](TTransacao &t) { t.AddContaDestino(Linha(Caixa, 1)).TituloBaixa = {{.CodigoTitulo = 1}}; },
        [](TTransacao &t) { t.AddContaDestino(Linha(Caixa, 1)).Titulo = {.CodigoTitulo = "1", .CodigoCabecalho = "1"}; },
    };
    // An outer transaction with an uncommitted change of its own. A failed save has to undo its
    // own work and leave this change in place.
    TnTransacao externa;
    Executar("update FPRCONTA set DESCRCONTA = 'Cofre' where CODIGOCONTA = 11");
    const std::string antes = Retrato();
    for (const auto estragar : estragos) {
        MontarCompleta();
        estragar(t);
        t.Salvar();
        EXPECT_FALSE(t.OperacaoSucesso);
        // The numbers given out during the attempt must be taken back from the object too, or a
        // second attempt would take the transaction and its cheque for stored ones.
        EXPECT_EQ(t.CodigoTransacao, 0);
        EXPECT_EQ(t.Destino[0].Cheque[0].CodigoCheque, 0);
        EXPECT_TRUE(t.MensagemErro().startsWith("Erro ao tentar salvar a transação! "));
        EXPECT_EQ(Retrato(), antes);
    }
    // Removes the bad line of the last case; the same object must now save without being built
    // again.
    t.Destino.pop_back();
    t.Salvar();
    externa.Commit();
    EXPECT_EQ(t.MensagemErro(), "");
    // The renamed account shows that the outer transaction survived the seven failures, and the
    // count of 1 that none of them left a cheque behind.
    EXPECT_EQ(Linhas("select (select count(*) from FPRCHEQUE), DESCRCONTA from FPRCONTA where CODIGOCONTA = 11"), "1 Cofre");
}

TEST_F(Transacoes, OneIsRebuiltUnderItsNumberWithTheChequesThatItKept)
{
    MontarCompleta();
    t.Salvar();
    // Copied after saving, so it carries its cheque code; the status in it is still the one from
    // before the update below.
    const TnCheque cheque = t.Destino[0].Cheque[0];
    Executar("update FPRCHEQUE set STATUSCHEQUE = 2");
    // Returns the number the transaction got, which is 0 when the save failed.
    const auto salvar = [&](int64_t numero) {
        Montar(t, Aluguel, 500);
        t.CodigoTransacaoRecriar = numero;
        t.Destino[0].Cheque = {cheque};
        t.Salvar();
        return t.CodigoTransacao;
    };
    EXPECT_EQ(salvar(1), 0) << "the number is taken";
    // Keeps the cheque while its settlement goes, so it can be attached again.
    Deletar(1, false);
    EXPECT_EQ(salvar(5), 5);
    EXPECT_EQ(salvar(1), 1);
    // Two settlements now share one cheque row. Saving them added no second row and did not put
    // the old status of the copy over the 2 in the table.
    EXPECT_EQ(Linhas("select CODIGOCHEQUE, STATUSCHEQUE from FPRCHEQUE"), "1 2");
    Deletar(1);
    EXPECT_EQ(Linhas("select count(*) from FPRCHEQUE"), "1") << "another settlement has it too";
    Deletar(5);
    // The cheque goes with the last settlement that uses it.
    EXPECT_EQ(Linhas("select count(*) from FPRCHEQUE"), "0");
}

TEST_F(Transacoes, TitlesAreWrittenOffInPartsAndReopened)
{
    // One run for receivables and one for payables: the texts fill in table and column names, and
    // the sign turns the settlement into a receipt or a payment.
    const struct {
        QString Tipo, T;
        int Sinal;
    } casos[] = {{"RECEBER", "REC", 1}, {"PAGAR", "PAG", -1}};
    for (const auto &caso : casos) {
        SCOPED_TRACE(qPrintable(caso.Tipo));
        // Takes the text by value because replace changes it in place.
        const auto sql = [&](QString texto) { return texto.replace("%1", caso.Tipo).replace("%2", caso.T); };
        Executar(sql("insert into FPRCONTA%1CAB (CODIGOESCRIT, CODIGO%1CAB) values (1, 4)"));
        // Title 1 is not settled in this test; its unchanged "1 100" shows that updates reach
        // title 2 alone.
        for (const int titulo : {1, 2})
            Executar(
                sql("insert into FPRCONTA%1 (CODIGOESCRIT, CODIGO%1CAB, CODIGO%1, SITUACAO%2, VALOR%2, SALDO%2) values (1, 4, ?, 1, 100, 100)"),
                {titulo});
        const auto titulos = [&] { return Linhas(sql("select SITUACAO%2, SALDO%2 from FPRCONTA%1 order by CODIGO%1")); };
        // Settles part of title 2 and returns the number of the transaction, or 0 if it was
        // refused. The interest of 2 is stored with the write-off and does not reduce the balance.
        const auto baixar = [&](double valor) {
            Montar(t, Aluguel, valor * caso.Sinal);
            t.Origem[0].Juro = 2;
            t.Origem[0].Titulo = {.CodigoTitulo = "2", .CodigoCabecalho = "4"};
            t.Salvar();
            return t.CodigoTransacao;
        };
        const int64_t primeira = baixar(60.1);
        // 100 - 60.1 leaves 39.9 and situation 2. The second part brings the balance to exactly 0
        // and the situation to 3, without a rounding remainder.
        EXPECT_EQ(titulos(), "1 100|2 39.9");
        const int64_t segunda = baixar(39.9);
        EXPECT_EQ(titulos(), "1 100|3 0");
        EXPECT_EQ(Linhas(sql("select CODIGO%2BAIXA, VALORBAIXA, VALORJUROBAIXA, DATALANCAMENTOBAIXA from FPRCONTA%1BAIXA")),
                  "1 60.1 2 05/03/2024|2 39.9 2 05/03/2024");
        // Receipts alone have rows in FPRACERTOCR. The 0 for payables also relies on the first run
        // having deleted its transactions.
        EXPECT_EQ(Valor("select count(*) from FPRACERTOCR").AsInteger(), caso.Sinal > 0 ? 2 : 0);
        ASSERT_TRUE(t.Carregar());
        EXPECT_EQ(t.Origem[0].Titulo.CodigoBaixa, 2);
        EXPECT_EQ(baixar(1), 0);
        EXPECT_TRUE(t.MensagemErro().endsWith("O título 2 do documento 4 já está quitado."));

        Deletar(primeira);
        // The parts can be taken back in any order: with the first gone, its 60.1 is open again
        // while the 39.9 stays settled.
        EXPECT_EQ(titulos(), "1 100|2 60.1");
        // Situation 4 blocks the deletion. It is put back to 2 afterwards so that the same
        // transaction can be deleted and the title return to 1.
        Executar(sql("update FPRCONTA%1 set SITUACAO%2 = 4 where CODIGO%1 = 2"));
        Deletar(segunda, true, "está negociado.");
        Executar(sql("update FPRCONTA%1 set SITUACAO%2 = 2 where CODIGO%1 = 2"));
        Deletar(segunda);
        EXPECT_EQ(titulos(), "1 100|1 100");
        const int64_t terceira = baixar(1);
        EXPECT_EQ(terceira, segunda + 1) << "another station may still show the second one, to take it back";
        // Leaves no settlement behind for the next run of the loop.
        Deletar(terceira);
    }
}

TEST_F(Transacoes, WriteOffsOfOtherModulesAreLinkedInTheTableOfTheirKind)
{
    CriarImovel(1, 1);
    Executar("insert into VENDA (CODIGOESCRIT, CODIGOVENDA) values (1, 8)");
    Executar("insert into VENDAPARCELARECEBERCAB (CODIGOESCRIT, CODIGOVENDA) values (1, 8)");
    Executar("insert into VENDACOMISSAORECEBERCAB (CODIGOESCRIT, CODIGOVENDA) values (1, 8)");
    // The kind of settlement, the sign of the value and Parcela together pick the link table,
    // whose suffix is in Link. Esperado doubles as the key of the title inserted for the sale
    // cases.
    const struct {
        TTipoAcerto Tipo;
        int Valor;
        bool Parcela;
        QString Link, Colunas, Titulo;
        std::string Esperado;
    } casos[] = {
        {taIntegracaoLocacao, 1, false, "TT", "CODIGOTITULO, CODIGOTITULOBAIXA", "", "2 3"},
        {taIntegracaoIncorporacao, -1, false, "NE", "CODIGONOTAENT, CODIGONOTAENTPARCELA, CODIGONOTAENTPARCELABAIXA", "", "8 2 3"},
        {taIntegracaoVenda, 1, false, "VCR", "CODIGOVENDA, CODIGOCOMISSAOREC", "VENDACOMISSAORECEBER", "8 2"},
        {taIntegracaoVenda, -1, false, "VCP", "CODIGOVENDA, CODIGOCOMISSAOPAG", "VENDACOMISSAOPAGAR", "8 2"},
        {taIntegracaoVenda, 1, true, "VPR", "CODIGOVENDA, CODIGOPARCELA", "VENDAPARCELARECEBER", "8 2"},
        {taIntegracaoVenda, -1, true, "VRP", "CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN", "VENDAPARCELAREPASSE", "8 2 7"},
    };
    for (const auto &caso : casos) {
        SCOPED_TRACE(qPrintable(caso.Link));
        // The sale cases need a title and its write-off to exist before they are linked. "8 2 7"
        // becomes "8,2,7" to serve as the list of inserted values.
        if (!caso.Titulo.isEmpty()) {
            const QString valores = QString::fromStdString(caso.Esperado).replace(u' ', u',');
            Executar(QString("insert into %1 (CODIGOESCRIT, %2) values (1, %3)").arg(caso.Titulo, caso.Colunas, valores));
            Executar(
                QString("insert into %1BAIXA (CODIGOESCRIT, %2, CODIGOBAIXA) values (1, %3, 3)").arg(caso.Titulo, caso.Colunas, valores));
        }
        Montar(t, Aluguel, caso.Valor, caso.Tipo);
        t.EhVendaParcela = caso.Parcela;
        t.CodigoPessoaFin = 7;
        // The three numbers differ, so a column filled from the wrong field shows up: 8 is the
        // header, 2 the title and 3 the write-off.
        t.Origem[0].TituloBaixa = {{.CodigoTitulo = 2, .CodigoTituloBaixa = 3, .Cabecalho = 8}};
        t.Salvar();
        const QString links = QString("select %1, CODIGOCONTA from FPRACERTOCX%2").arg(caso.Colunas, caso.Link);
        EXPECT_EQ(Linhas(links), caso.Esperado + " 31") << qPrintable(t.MensagemErro());
        ASSERT_TRUE(t.Carregar());
        EXPECT_EQ(t.Origem[0].TituloBaixa.at(0).CodigoTituloBaixa, 3);
        // Links must vanish from either end: when the settlement is deleted, or when the write-off
        // in the sale table is.
        if (caso.Titulo.isEmpty())
            Deletar(t.CodigoTransacao);
        else
            Executar("delete from " + caso.Titulo + "BAIXA");
        EXPECT_EQ(Linhas(links), "");
    }
}

TEST_F(Transacoes, AnEditedValueKeepsItsOriginal)
{
    TConta conta = Linha(Caixa, 10);
    conta.SetValorConta(20);
    // A change before ocEditar is set records nothing. After it, the first change stores the value
    // it replaces, 20, and the second leaves that in place.
    EXPECT_EQ(conta.ValorOriginal, 0);
    conta.Operacao = ocEditar;
    conta.SetValorConta(30);
    conta.SetValorConta(40);
    EXPECT_EQ(conta.ValorOriginal, 20);
}

TEST_F(Transacoes, OnlyAccountsUnderAnAutomaticGroupAreApportionedAndOnlyOnce)
{
    // Account 31 is covered twice, by group 3 and by itself, so a plain join would apportion it
    // twice.
    Executar("insert into FPRCONTARATEIOAUTOR values (3)");
    Executar("insert into FPRCONTARATEIOAUTOR values (31)");
    Executar("insert into FPRCONTACUSTO values (31, 1, 33.335)");
    // Account 41 has a share of 100 percent but no automatic group above it, so it must stay
    // without cost centres.
    Executar("insert into FPRCONTACUSTO values (41, 1, 100)");
    TConta aluguel = Linha(Aluguel, 100), obra = Linha(Obra, 100);
    const nFprRateioAutomatico::TnRateioAutomatico rateio;
    rateio.Ratear(aluguel);
    rateio.Ratear(obra);
    ASSERT_EQ(aluguel.CentroCusto.size(), 1);
    // 33.335 percent of 100 is 33.335, rounded up to cents.
    EXPECT_EQ(aluguel.CentroCusto[0].Valor, 33.34);
    EXPECT_TRUE(obra.CentroCusto.empty());
}

TEST_F(Transacoes, TheCacheFollowsTheBankAccountsOfItsOfficeAndForgetsChequesThatChanged)
{
    using namespace nFprEntidadeObserver;
    // The cache must not survive from an earlier test; the first GetInstance creates it.
    EXPECT_FALSE(TListaCds::ExisteObjeto());
    TListaCds &cache = TListaCds::GetInstance();
    cache.CarregarContaBanc(1);
    Executar("update PESSOACONTABANC set NRCONTABANC = '999'");
    // A notice for person 7 does not concern the cached accounts of 1, so the old number stays
    // although the table has changed. The notice for 1 reloads it.
    SujeitoContaBanc().Notificar(7);
    EXPECT_EQ(cache.cdsContaBanc["NRCONTABANC"].AsString(), "1234");
    SujeitoContaBanc().Notificar(1);
    EXPECT_EQ(cache.cdsContaBanc["NRCONTABANC"].AsString(), "999");

    MontarCompleta();
    t.Salvar();
    cache.CarregarCheque(1);
    EXPECT_FALSE(cache.cdsCheque.IsEmpty());
    // The subject tells its observers which office changed, so the office is set before Notify.
    // The cached cheques are dropped and have to be loaded again by CarregarCheque.
    TnSujeitoContaRecPag titulos;
    titulos.CodigoEscrit = 1;
    titulos.Attach(cache);
    titulos.Notify();
    EXPECT_TRUE(cache.cdsCheque.IsEmpty());
    cache.CarregarCheque(1);
    // Deleting a transaction must clear the cached cheques by itself, with no notice sent from the
    // test.
    Deletar(1);
    EXPECT_TRUE(cache.cdsCheque.IsEmpty());
}
