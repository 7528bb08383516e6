/*
 * Posts written-off titles to the financial module, reverses them and compares the cash items that
 * result. A test rents properties, issues the month's receipts, writes off one side of them with
 * Pagar and hands the title numbers to an integration made by Nova; Reverter takes titles out
 * again. Owners' titles are numbered when the receipts are issued and tenants' when they pay, so
 * the literal numbers depend on the order of the calls. In each expected list of accounts and
 * amounts, debits and credits add up to 0.
 */
#include "nBaixasDeTeste.h"
#include "nLocEntidadeIntegracao.h"

using namespace nFprTipos;
using namespace nLocEntidadeRecibo;
using nLocEntidadeIntegracao::TnIntegracaoLocFpr;

namespace {

class Integracao : public Baixas {
protected:
    /// Interest, fine, fee and discount have the accounts 301 to 304 for tenants, 401 to 404 for owners.
    void SetUp() override
    {
        Baixas::SetUp();
        for (const int conta : {301, 302, 303, 304, 401, 402, 403, 404})
            CriarConta(conta);
        Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (1, 'H')");
        for (int historico = 1; historico <= 5; ++historico)
            InsertRegistro("FPRHISTORICO", "CODIGOHISTCTB, DESCRHISTCTB, CODIGOHISTCTBCTB", {historico, "H", 1});
        // The five history codes tell the kinds of item apart in the tests: 1 for tenants, 2 for
        // owners, 3 for cheques, 4 for remittances and 5 for cash. [NRRECIBO] stands twice in the
        // tenants' text to show that one occurrence is replaced and the other stays.
        Executar(
            "insert into FPRCFGLOCACAO (CODIGOESCRIT, CONTAJUROSDEB, CONTAMULTADEB, CONTATARIFADEB, CONTADESCONTODEB, CONTAJUROSCRED, "
            "CONTAMULTACRED, CONTATARIFACRED, CONTADESCONTOCRED, CODIGOHISTDEB, CODIGOHISTCRED, CODIGOHISTCHEQUE, CODIGOHISTREMESSA, "
            "CODIGOHISTCARTEIRA, COMPLHISTDEB, COMPLHISTCRED, COMPLHISTCARTEIRA) values (1, 301, 302, 303, 304, 401, 402, 403, 404, 1, 2, 3, "
            "4, 5, '[NRRECIBO] [NOMEINQUILINO] [DESCRIMOVEL] [NRRECIBO]', '[NOMEPROPRIETARIO] [NOMEINQUILINO]', 'De [NOMEINQUILINO]')");
    }

    // Leaves the means of payment empty: a test that pays owners adds its cheques or payments
    // before GerarIntegracao, with amounts that match the write-offs.
    static TnIntegracaoLocFpr Nova(TFinalidadeAcerto finalidade, const std::vector<int64_t> &titulos)
    {
        TnIntegracaoLocFpr integracao;
        integracao.CodigoEscrit = 1;
        integracao.DataOperacao = Dia(12, 3);
        integracao.CodigoContaContraP = Caixa;
        integracao.Finalidade = finalidade;
        for (const int64_t titulo : titulos)
            integracao.Titulos << QString::number(titulo);
        return integracao;
    }
    static std::string Mensagens(const TnIntegracaoLocFpr &integracao)
    {
        QStringList textos;
        for (const auto &mensagem : integracao.ListaMensagens)
            textos << QString("%1 %2").arg(mensagem.Tipo).arg(mensagem.Mensagem);
        return textos.join(u'|').toStdString();
    }
    // Also checks, for each reversal that returns, that OperacaoSucesso is false exactly when a
    // message contains "Erro". An exception passes through to the caller, before that check.
    static std::string Reverter(const QStringList &titulos)
    {
        TnIntegracaoLocFpr integracao;
        integracao.CodigoEscrit = 1;
        integracao.TitulosBaixa = titulos;
        integracao.ReverterIntegracao();
        EXPECT_EQ(integracao.OperacaoSucesso, Mensagens(integracao).find("Erro") == std::string::npos);
        return Mensagens(integracao);
    }
    /// Of a transaction's cash items; by default account and amount, debits above 0.
    static std::string Itens(int acerto, const QString &colunas = "C.CODIGOCONTA, C.TIPOMOVCAIXA * C.VALORCAIXA")
    {
        // Ordering by the item's code gives the expected strings a fixed order.
        return Linhas(QString("select %1 from FPRACERTOCX A join FPRCAIXA C on C.CODIGOCAIXA = A.CODIGOCAIXA where A.CODIGOACERTO = %2 "
                              "order by C.CODIGOCAIXA")
                          .arg(colunas)
                          .arg(acerto));
    }
    // Issuing gives the single owner of each property the titles 1 to quantos, so the first tenant
    // to pay gets quantos + 1.
    void AlugarVarios(int quantos)
    {
        for (int imovel = 1; imovel <= quantos; ++imovel)
            Alugar(imovel, 100 * imovel);
        Emitir();
    }
};

TEST_F(Integracao, RentsComeInByTheAccountsOfTheirEvents)
{
    Alugar(1, 1000, {50, 50}); // both are marked as the responsible owner
    Alugar(2, 500);
    Alugar(3, 900);
    Executar("update CONTRATOLOCACAO set VLRBONIFICACAO = 100");
    Emitir();
    Executar("insert into FPRCENTROCUSTO values (1, '1.01', 2, 'Centro')");
    Executar("insert into FPRCONTACUSTO values (102, 1, 33.33)");
    Executar("insert into FPRCONTARATEIOAUTOR values (102)");
    const int64_t emDia = Pagar(1, 5, 1000, {.Bonificacao = 100});
    const int64_t atrasado = Pagar(2, 5, 500, {.Desconto = 4, .Juros = 10, .Multa = 50, .Tarifa = 3});
    // Paid but not handed to the integration, so its 900 must not appear in any item.
    Pagar(3, 5, 900);

    TnIntegracaoLocFpr integracao = Nova(faReceber, {atrasado, emDia});
    integracao.GerarIntegracao();
    EXPECT_EQ(Mensagens(integracao), "5 Integração com o financeiro gerada com sucesso. Transação Nº 1");
    EXPECT_EQ(integracao.Avisos, QStringList());
    // The two rents share account 102, and the bonus of 100 comes off on 103. The counter account
    // receives 1400 + 10 + 50 - 4 = 1456, and the fee of 3 leaves it as an item of its own.
    EXPECT_EQ(Itens(1), "102 -1500|103 100|301 -10|302 -50|303 3|304 4|11 1456|11 -3");
    EXPECT_EQ(Linhas("select TIPOACERTO, FINALIDADEACERTO, DATAACERTO, VALORACERTO from FPRACERTO"), "5 1 12/03/2025 1400");
    EXPECT_EQ(Linhas("select distinct ORIGEMLCTOCAIXA, COMPLHIST from FPRCAIXA where CODIGOHISTCTB = 1"),
              "1 2 Ivo Rua XV de Novembro, 10  Centro - Blumenau/SC [NRRECIBO]");
    EXPECT_EQ(Linhas("select CODIGOCONTA, CODIGOTITULO from FPRACERTOCXTT order by 1, 2"), "102 5|102 6|103 5");
    // 33.33 % of the 1500 on account 102.
    EXPECT_EQ(Linhas("select VALORCUSTO from FPRCAIXACUSTO"), "499.95");
}

TEST_F(Integracao, APartGoesToTheFirstChargeAndTheRestEvensItOut)
{
    Alugar(1, 1000);
    Fixo(1, 1, Irrf, 50, true);
    Fixo(1, 2, Condominio, 200, true);
    Emitir();
    // The receipt is 1000 + 200 - 50 = 1150. The tax comes first but is a deduction, so the whole
    // part of 600 goes to the condominium, although that charge is just 200.
    Nova(faReceber, {Pagar(1, 5, 1150, {.Nominal = 600})}).GerarIntegracao();
    EXPECT_EQ(Itens(1), "107 -600|11 600");
    Nova(faReceber, {Pagar(1, 5, 550)}).GerarIntegracao();
    // The second posting gives each event its full amount less what was posted before: the
    // condominium has 200 - 600 = -400, which turns into a debit of 400.
    EXPECT_EQ(Itens(2), "105 50|107 400|102 -1000|11 550");
}

TEST_F(Integracao, AnEntryNamesTheReceiptsTenant)
{
    Alugar(1, 1000);
    Emitir();
    CriarPessoa(6, "Bia");
    Executar("update CONTRATO set BAIXADO = '1', DTBAIXA = '2025-03-31'");
    Contratar(2, 1, 1000, Dia(1, 4));
    // Changes the tenant of both contracts, the ended one included, so the name Ivo can only come
    // from the receipt itself.
    Executar("update CONTRATO set CODIGOPESSOAFIN = 6");
    Nova(faReceber, {Pagar(1, 5, 1000)}).GerarIntegracao();
    EXPECT_TRUE(Itens(1, "C.COMPLHIST").starts_with("1 Ivo ")) << Itens(1, "C.COMPLHIST");
}

TEST_F(Integracao, ARefundToATenantGoesOut)
{
    Alugar(1, 0);
    Fixo(1, 1, Irrf, 30, true);
    Emitir();
    Nova(faReceber, {Pagar(1, 5, -30)}).GerarIntegracao();
    EXPECT_EQ(Itens(1), "105 30|11 -30");
}

TEST_F(Integracao, OwnersArePaidByChequeAndInCash)
{
    Alugar(1, 1000, {50, 50});
    Executar("update CONTRATOLOCACAO set VLRTAXADMIN = 100");
    // Puts the repair on the same account as the transfer, so that the two have to be merged into
    // one item.
    Executar("update EVENTO set CODIGOCONTAPRO = 201 where CODIGOEVENTO = 9");
    Fixo(1, 1, Conserto, 20, false); // comes first on the account of the transfer
    Emitir();
    // Each owner gets (1000 - 100 - 20) / 2 = 440. Interest raises the first to 450, paid by
    // cheque; bonus and discount lower the second to 434, paid in cash.
    TnIntegracaoLocFpr integracao = Nova(faPagar, {Pagar(1, 7, 440, {.Juros = 10}), Pagar(1, 8, 440, {.Bonificacao = 5, .Desconto = 1})});
    integracao.ListaCheque = {{.CodigoEscrit = 1, .DataEmissao = Dia(12, 3), .NumeroCheque = "850", .Valor = 450}};
    servico.GravarTitulo({Titulo(1)}, integracao.ListaCheque);
    integracao.ListaPagamento = {{.ValorPagamento = 434}};
    integracao.GerarIntegracao();
    // Account 201 holds 1000 - 20. For owners the bonus has no account of its own here: its 5
    // joins the discount of 1 on 404.
    EXPECT_EQ(Itens(1), "201 980|204 -100|401 10|404 -6|11 -450|11 -434");
    EXPECT_EQ(Itens(1, "C.CODIGOHISTCTB, nullif(C.COMPLHIST, '')"), "2 Ana [NOMEINQUILINO]|- Ana [NOMEINQUILINO]|- -|- -|3 850|5 De Ivo");
    EXPECT_EQ(Linhas("select CODIGOCHEQUE, STATUSNOACERTO, HISTORICO from FPRACERTOCH"), "1 6 Cheque Emitido na data 12/03/2025");

    // With both titles taken out nothing is left to rebuild, so the transaction goes together with
    // its cheque. The blank in " 2" must be tolerated.
    EXPECT_EQ(Reverter({"1", " 2"}), "6 A Transação Nº 1 foi removida com o cancelamento dos cheques selecionados!");
    EXPECT_EQ(Valor("select (select count(*) from FPRCAIXA) + (select count(*) from FPRCHEQUE) from RDB$DATABASE"), 0);
}

TEST_F(Integracao, ATitleWithTwoWriteOffsGivesItsEventsOnce)
{
    AlugarVarios(1);
    Pagar(1, 7, 100, {.Nominal = 60, .Juros = 1});
    TnIntegracaoLocFpr integracao = Nova(faPagar, {Pagar(1, 7, 100, {.Nominal = 40, .Juros = 2})});
    integracao.ListaPagamento = {{.ValorPagamento = 103}};
    integracao.GerarIntegracao();
    // Both write-offs belong to title 1. Its transfer of 100 counts once, while the interest of 1
    // and 2 is added up.
    EXPECT_EQ(Itens(1), "201 100|401 3|11 -103");
    EXPECT_EQ(Linhas("select CODIGOTITULO, CODIGOTITULOBAIXA from FPRACERTOCXTT"), "1 1");
    EXPECT_EQ(integracao.Avisos, QStringList());
}

TEST_F(Integracao, ARemittanceHasMorePaymentsThanAccountsAndKeepsThoseThatStay)
{
    AlugarVarios(3);
    TnIntegracaoLocFpr integracao = Nova(faPagar, {Pagar(1, 7, 100), Pagar(2, 7, 200), Pagar(3, 7, 300)});
    integracao.CodigoRemessa = 9;
    servico.GravarRemessa({1, 3, 9});
    for (int titulo = 1; titulo <= 3; ++titulo) {
        const TPagamento pagamento{
            .CodigoEscrit = 1, .CodigoContaBanc = 3, .CodigoRemessa = 9, .SeqRemessaDetalhe = titulo, .ValorPagamento = 100. * titulo};
        servico.GravarTitulo({Titulo(titulo)}, std::vector{pagamento});
        integracao.ListaPagamento.push_back(pagamento);
    }
    integracao.GerarIntegracao();
    EXPECT_EQ(Itens(1, "C.CODIGOHISTCTB, nullif(C.COMPLHIST, '')"), "2 Ana [NOMEINQUILINO]|4 Ana [NOMEINQUILINO]|4 -|4 -");
    // The payment of title 2 goes with it, and the other two keep their own items instead of being
    // joined into one of 400.
    Reverter({"2"});
    EXPECT_EQ(Itens(1), "201 400|11 -100|11 -300");
    EXPECT_EQ(Valor("select CODIGOREMESSA from FPRACERTO"), 9);
}

TEST_F(Integracao, NothingIsWrittenWhenSomethingIsMissing)
{
    AlugarVarios(1);
    TnIntegracaoLocFpr integracao = Nova(faReceber, {Pagar(1, 5, 100, {.Juros = 1})});
    // Event 8 gets the classification 0 and event 9 gets 1. Both lack accounts, but only event 8
    // is reported; this check ends without an exception.
    Executar(
        "update EVENTO set CODIGOCONTAINQ = null, CODIGOCONTAPRO = null, TIPOCLASSIFICACAO = CODIGOEVENTO - 8 where CODIGOEVENTO >= 8");
    integracao.GerarIntegracao();
    EXPECT_EQ(Mensagens(integracao), "0 O evento 8  Vago não possuí uma conta do plano vinculada!");
    EXPECT_FALSE(integracao.OperacaoSucesso);

    Executar("delete from EVENTO where CODIGOEVENTO = 8");
    Executar("update EVENTO set CODIGOCONTAINQ = null, CODIGOCONTAPRO = 202 where CODIGOEVENTO = 2"); // on the other side only
    EXPECT_THROW(integracao.GerarIntegracao(), Exception);
    EXPECT_NE(Mensagens(integracao).find("O evento 2 Aluguel não possui uma conta do plano para inquilinos."), std::string::npos);
    Executar("update EVENTO set CODIGOCONTAINQ = 102 where CODIGOEVENTO = 2");
    // The write-off carries interest of 1, so without this account the entry of 1,00 has nowhere
    // to go.
    Executar("update FPRCFGLOCACAO set CONTAJUROSDEB = null");
    for (const auto &[titulo, causa] : {std::pair{"2", "Falta a conta do lançamento de 1,00."},
                                        {"2) or (1=1", "não é o código de um título"},
                                        {"", "Nenhum dos títulos"}}) {
        integracao.Titulos = {titulo};
        // The exception has the same text for all three causes; what went wrong is found in the
        // messages. A title that isn't a number is refused rather than becoming part of a query.
        EXPECT_EQ(Recusa([&] { integracao.GerarIntegracao(); }), "Erro ao tentar gerar integração com o financeiro!");
        EXPECT_NE(Mensagens(integracao).find(causa), std::string::npos) << Mensagens(integracao);
    }
    EXPECT_EQ(Valor("select count(*) from FPRACERTO"), 0);
}

TEST_F(Integracao, TheFinancialModuleBringsItsOwnItems)
{
    // Interest goes to 401 here and to 301 in the rental configuration, so the expected items show
    // which of the two was read. The accounts of the events are cleared because this path must do
    // without them.
    Executar(
        "insert into FPRCFGFINANCEIRO (CODIGOESCRIT, CONTAJUROSDEB, CONTATARIFADEB, CODIGOHISTCRED, CODIGOHISTTARIFACRED) values (1, 401, 403, 4, 5)");
    Executar("insert into FPRCONTARECEBERCAB (CODIGOESCRIT, CODIGORECEBERCAB) values (1, 6)");
    Executar("insert into FPRCONTARECEBER (CODIGOESCRIT, CODIGORECEBERCAB, CODIGORECEBER, VALORREC, SITUACAOREC) values (1, 6, 2, 300, 1)");
    Executar("update EVENTO set CODIGOCONTAINQ = null, CODIGOCONTAPRO = null");
    TnIntegracaoLocFpr integracao = Nova(faReceber, {});
    integracao.ModuloIntegracao = npmnFpr;
    integracao.ListaItensIntegracao = {
        {.CodigoEscrit = 1, .CodigoCabecalho = "6", .CodigoTitulo = 2, .CodigoConta = 102, .ValorNominal = 300}};
    integracao.ValorJuro = 7;
    integracao.ValorTarifa = 2;
    integracao.ValorContraPartida = 307;
    integracao.GerarIntegracao();
    EXPECT_EQ(Itens(1), "102 -300|401 -7|403 2|11 307|11 -2");
    EXPECT_EQ(Itens(1, "C.ORIGEMLCTOCAIXA, C.CODIGOHISTCTB"), "2 4|1 -|1 -|2 -|1 5");
    EXPECT_EQ(Valor("select SITUACAOREC from FPRCONTARECEBER"), sdQuitado);
}

TEST_F(Integracao, EachTransactionIsRebuiltFromItsOwnRemainingTitles)
{
    AlugarVarios(4);
    // A braced list is evaluated from left to right, so the titles are 5 and 6 in the first
    // transaction, 7 and 8 in the second.
    for (const int primeiro : {1, 3})
        Nova(faReceber, {Pagar(primeiro, 5, 100 * primeiro, {.Juros = 1}), Pagar(primeiro + 1, 5, 100 * primeiro + 100, {.Juros = 2})})
            .GerarIntegracao();
    EXPECT_EQ(Reverter({}), "");
    EXPECT_NE(Recusa([] { Reverter({"5) or (1=1"}); }), "");
    // The messages follow the transactions, not the order of the titles asked for. Title 6 stays
    // in the first with 200 + 2, title 7 in the second with 300 + 1.
    EXPECT_EQ(Reverter({"8", "5"}), "4 A Transação Nº 1 foi alterada com sucesso!|4 A Transação Nº 2 foi alterada com sucesso!");
    EXPECT_EQ(Itens(1), "102 -200|301 -2|11 202");
    EXPECT_EQ(Itens(2), "102 -300|301 -1|11 301");
    EXPECT_EQ(Linhas("select distinct DATACAIXA from FPRCAIXA"), "12/03/2025");
}

TEST_F(Integracao, ARebuiltPaymentKeepsItsChequesAndTheCashOfWhoStays)
{
    Alugar(1, 1000, {60, 40});
    Alugar(2, 200, {60, 40});
    Emitir();
    TnIntegracaoLocFpr integracao = Nova(faPagar, {Pagar(1, 7, 600), Pagar(1, 8, 400), Pagar(2, 7, 120), Pagar(2, 8, 80)});
    integracao.ListaCheque = {{.CodigoEscrit = 1, .NumeroCheque = "850", .Valor = 600}};
    servico.GravarTitulo({Titulo(1)}, integracao.ListaCheque);
    servico.GravarTitulo({Titulo(2, 8), Titulo(3), Titulo(4, 8)});
    // One cash payment covers the three titles without a cheque: 400 + 120 + 80.
    integracao.ListaPagamento = {{.ValorPagamento = 600}};
    integracao.GerarIntegracao();
    EXPECT_EQ(Reverter({"4"}), "4 A Transação Nº 1 foi alterada com sucesso!") << "the cheque stays";
    // Once title 4 is out, the cash of 600 can't stand as it was; it is split into 120 and 400 for
    // the titles that stay, next to the unchanged cheque.
    EXPECT_EQ(Itens(1), "201 1120|11 -600|11 -120|11 -400");
    EXPECT_EQ(Linhas("select CODIGOCHEQUE, CODIGOTITULO from FPRACERTOCH natural join TITULOSCHEQUE"), "1 1");
}

TEST_F(Integracao, ATransactionThatCannotBeRebuiltIsStillThere)
{
    AlugarVarios(3);
    Nova(faReceber, {Pagar(1, 5, 100), Pagar(2, 5, 200, {.Juros = 2})}).GerarIntegracao();
    Nova(faReceber, {Pagar(3, 5, 300)}).GerarIntegracao();
    Executar("update FPRCFGLOCACAO set CONTAJUROSDEB = null");
    // Title 5 stays in the first transaction and has interest, which no longer has an account, so
    // rebuilding fails and the old items must survive. The second has no title left and is
    // removed, unaffected by that failure.
    EXPECT_EQ(Reverter({"4", "6"}), "6 Erro ao tentar alterar a transação Nº 1|6 A Transação Nº 2 foi removida com sucesso!");
    EXPECT_EQ(Itens(1), "102 -300|301 -2|11 302");

    // Without write-offs the rebuild fails in a way that reaches the caller as an exception; the
    // stored items must again be untouched.
    Executar("delete from TITULOSBAIXA");
    EXPECT_TRUE(Recusa([] {
                    Reverter({"4"});
                }).starts_with("Erro ao tentar trabalhar as transações. Erro: Erro ao tentar editar transação. Erro: "));
    EXPECT_EQ(Itens(1), "102 -300|301 -2|11 302");
}

}
