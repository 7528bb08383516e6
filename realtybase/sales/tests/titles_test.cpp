/*
 * Runs the titles of a sale through saving, settling, cancelling and deleting, and checks the rows
 * and cash entries that follow. The fixture holds one list and one integration that points at it:
 * Comecar empties the list and picks the kind, Titulo adds titles in memory, and the methods of
 * the list write them to the database. GerarIntegracao turns the list into transactions;
 * ReverterIntegracao comes after CancelarTitulos and works from the same list. Results are
 * compared as text, read by Caixas, Situacoes and Dito.
 */
#include "nDialogos.h"
#include "nVenEntidadeIntegracao.h"
#include "nVendasDeTeste.h"

using namespace nFprTipos;
using namespace nVenEntidadeTitulo;
using namespace nVenTipos;

namespace {

class TitulosDeVenda : public Vendas {
protected:
    void SetUp() override
    {
        Vendas::SetUp();
        AbrirPacotes({"realtydict", "salesdesk"});
        Comecar(paSaldo);
    }
    // Must run before Titulo, which takes person and account from the kind set here. It also puts
    // the counterpart back to Caixa alone, so a test that splits the money sets its accounts
    // afterwards.
    void Comecar(TnTipoParcela tipo)
    {
        lista.Clear();
        lista.TipoParcela = tipo;
        lista.CodigoEscrit = lista.Cabecalho = integracao.CodigoEscrit = 1;
        lista.CodigoPessoaFin = 9;
        lista.DataLcto = Em(2, 1);
        integracao.ListaTitulos = &lista;
        integracao.CodigoContaContraP = {Caixa};
    }
    TnTitulosVendas &Titulo(int codigo, double valor = 300, TDateTime dia = Em(10, 2))
    {
        // Indexed by the kind. A commission to receive has 0 because its account comes from
        // CONTARECEBCRED in the settings, not from the title.
        constexpr int Contas[] = {Cliente, 0, Dono, Corretor};
        TnTitulosVendas &t = lista.AddTituloVenda();
        t.CodigoEscrit = t.Cabecalho = 1;
        t.CodigoTitulo = t.Parcela = codigo;
        t.CodigoPessoaFin = lista.TipoParcela <= paComissaoRec ? 9 : 7;
        t.NomePessoa = "Caio";
        t.CodigoConta = Contas[lista.TipoParcela];
        t.Valor = t.Nominal = valor;
        t.DataLcto = t.DataVencto = dia;
        // The titles here are of 300, so 100 or 60 counts as a part and 300 or more as paid in
        // full.
        t.SituacaoDoc = valor < 300 ? sdParcial : sdQuitado;
        return t;
    }
    // Settlements are numbered within their title, so the first one of title 2 is also 1. The list
    // is rebuilt with this title alone, as ReverterIntegracao will look at what the list holds.
    void Cancelar(int codigo, int baixa = 1)
    {
        Comecar(lista.TipoParcela);
        TnTitulosVendas &t = Titulo(codigo);
        t.CodigoTituloBaixa = baixa;
        t.CodigoTransacao = 1;
        lista.CancelarTitulos();
    }
    std::string Situacoes() const
    {
        const TnTabelasVenda &t = TabelasDe(lista.TipoParcela);
        return Linhas(QString("select %1 from %2 order by %3").arg(t.Situacao, t.Titulos, t.Codigo));
    }
    std::string Dito() const
    {
        QStringList textos;
        for (const auto &mensagem : integracao.ListaMensagens)
            textos << mensagem.Mensagem;
        return textos.join(u'|').toStdString();
    }

    TnVenListaTitulos lista;
    nVenEntidadeIntegracao::TnIntegracaoVenFpr integracao;
};

TEST_F(TitulosDeVenda, InstalmentsAreRecordedWithTheirDocumentsOrNotAtAll)
{
    Executar("insert into EMPRESACFGBOLETO (CODIGOESCRIT, CODIGOEMPRESACFGBOLETO, CARTEIRA, CODIGOCONTABANC, NOSSONUMERO, CONVENIOBANCO) "
             "values (1, 2, 17, 3, 90, '1234567')");
    // The configurations alternate 1, 2, 1 so that the counter of the first must be stored before
    // the second is opened. Otherwise the third bill could not get 43 after 42.
    Titulo(1).ConfigBoleto = 1;
    Titulo(2).ConfigBoleto = 2;
    Titulo(3).ConfigBoleto = 1;
    Titulo(4).GerarNotaPromissoria = true;
    for (const auto &titulo : lista.ListaTitulos)
        titulo->Acrescimo = 50; // which the buyer is billed too
    lista.SalvarTitulos();
    EXPECT_EQ(Linhas("select distinct VALORDOCUMENTO, (select VALORPROMISSORIA from NOTAPROMISSORIA) from BOLETO"), "350 350");
    Comecar(paSaldo);
    // The comma keeps a reference to title 5 itself, so its note code can be looked at after the
    // failed save.
    const TnTitulosVendas &quinta = (Titulo(5).GerarNotaPromissoria = true, DadosDeVenda(*lista.ListaTitulos[0]));
    // Instalment 1 is already recorded, so this one makes the whole save fail after the note of
    // title 5 was made.
    Titulo(1);
    EXPECT_TRUE(Recusa([&] { lista.SalvarTitulos(); }).starts_with("Erro ao salvar as parcelas/boletos\n"));
    EXPECT_EQ(quinta.CodigoNotaPromissoria, 0);
    // Without the duplicate the same list is saved again, and the note of title 5 gets number 2 as
    // if nothing had failed.
    lista.ListaTitulos.pop_back();
    lista.SalvarTitulos();
    EXPECT_EQ(Linhas("select P.SITUACAO, B.NOSSONUMERO, N.NUMERONOTAPROMISSORIA from VENDAPARCELARECEBER P "
                     "left join BOLETO B on B.CODIGOBOLETO = P.CODIGOBOLETO "
                     "left join NOTAPROMISSORIA N on N.CODIGONOTAPROMISSORIA = P.CODIGONOTAPROMISSORIA order by P.CODIGOPARCELA"),
              "1 42 -|1 91 -|1 43 -|1 - 1|1 - 2");
    // The list now holds titles 5 and 1. Deleting them takes two of five instalments, bill 1 of
    // three, and the note of title 5 of two, which leaves 3, 2 and 1.
    Titulo(1).Boleto = 1;
    lista.ExcluirTitulos();
    EXPECT_EQ(Linhas("select count(*), (select count(*) from BOLETO), (select count(*) from NOTAPROMISSORIA) from VENDAPARCELARECEBER"),
              "3 2 1");
}

TEST_F(TitulosDeVenda, OnlyTheListsOwnKindIsDeleted)
{
    TodosOsTitulos();
    // The cases build on each other from two rows in each table. Deleting instalment 2 also takes
    // its transfer, so the third count falls from 1 to 0 in the last case.
    const std::tuple<TnTipoParcela, int, const char *> casos[] = {
        {paComissaoRec, 1, "2 1 2 2"}, {paComissaoPag, 1, "2 1 2 1"}, {paRepasse, 1, "2 1 1 1"}, {paSaldo, 2, "1 1 0 1"}};
    for (const auto &[tipo, codigo, restam] : casos) {
        Comecar(tipo);
        Titulo(codigo);
        lista.ExcluirTitulos();
        EXPECT_EQ(Linhas("select count(*), (select count(*) from VENDACOMISSAORECEBER), (select count(*) from VENDAPARCELAREPASSE), "
                         "(select count(*) from VENDACOMISSAOPAGAR) from VENDAPARCELARECEBER"),
                  restam);
    }
}

TEST_F(TitulosDeVenda, ATransactionKeepsItsNumberAndWhatWasNotCancelled)
{
    TodosOsTitulos();
    struct Caso {
        TnTipoParcela Tipo;
        std::function<void(TnTitulosVendas &)> Ajuste;
        const char *Ambas, *Segunda;
    };
    // Title 2 carries the extras. For instalments 300 + 300 + 10 of currency variation makes 610,
    // and with 3 of interest and 5 of increase the cash gets 618. A fee stays an entry of its own
    // on the cash account, while a discount lowers the cash entry, as in 600 - 20 = 580.
    const Caso casos[] = {
        {paSaldo, [](auto &t) { t.Juro = 3, t.VariacaoMoeda = 10, t.Acrescimo = t.AcrescContrat = 5; },
         "1 51 -610|1 33 -3|1 55 -5|1 11 618", "1 51 -310|1 33 -3|1 55 -5|1 11 318"},
        {paComissaoRec, [](auto &t) { t.Tarifa = 5; }, "1 54 -600|1 32 5|1 11 600|1 11 -5", "1 54 -300|1 32 5|1 11 300|1 11 -5"},
        {paRepasse, [](auto &t) { t.Desconto = 20; }, "1 52 600|1 55 -20|1 11 -580", "1 52 300|1 55 -20|1 11 -280"},
        {paComissaoPag, [](auto &t) { t.Juro = 2; }, "1 53 600|1 33 2|1 11 -602", "1 53 300|1 33 2|1 11 -302"},
    };
    for (const Caso &caso : casos) {
        SCOPED_TRACE(int(caso.Tipo));
        Comecar(caso.Tipo);
        Titulo(1);
        caso.Ajuste(Titulo(2));
        lista.BaixarTitulos();
        EXPECT_EQ(lista.Mensagem.toStdString(), "");
        // Only the kinds to receive have receipts, and the second title gets the second number.
        EXPECT_EQ(DadosDeVenda(*lista.ListaTitulos[1]).NumeroRecibo, caso.Tipo <= paComissaoRec ? 2 : 0);
        EXPECT_EQ(integracao.GerarIntegracao(), 1);
        EXPECT_EQ(Caixas(), caso.Ambas);

        // Title 1 goes and title 2 stays, so the transaction is rebuilt under number 1 with 300
        // less.
        Cancelar(1);
        integracao.ReverterIntegracao();
        EXPECT_EQ(Dito(), "A Transação Nº 1 foi alterada com sucesso!");
        EXPECT_EQ(Caixas(), caso.Segunda);
        EXPECT_EQ(Situacoes(), "1|3");
        EXPECT_EQ(Valor("select CODIGOPESSOAFIN from FPRACERTO"), caso.Tipo <= paComissaoRec ? 9 : 7);

        Cancelar(2);
        integracao.ReverterIntegracao();
        EXPECT_EQ(Dito(), "A Transação Nº 1 foi removida com sucesso!");
        EXPECT_EQ(Caixas(), "");
        Executar("delete from NUMERADOR where NOME starting 'FPRACERTO'"); // else the next case would begin with 2
    }
}

TEST_F(TitulosDeVenda, PartsOfAnInstalmentOnTwoDays)
{
    Parcela(1, 300);
    // The special rate starts on 11 February, between the two payments, so the settlement of the
    // 10th gets 0 and that of the 11th gets 4.
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, ADESAORET, DATAADESAO) values (1, 1, '1', '2025-02-11')");
    Executar("update IMOVEL set CODIGOEMPREEND = 1");
    Executar("update or insert into CONFIGRET (CHAVE, ALIQRET, CODIGORECEITARET) values ('1', 4, '4095')");
    Titulo(1, 100);
    Titulo(1, 60, Em(11, 2));
    lista.BaixarTitulos();
    EXPECT_EQ(Linhas("select CODIGOBAIXA, ALIQRET from VENDAPARCELARECEBERBAIXA order by 1"), "1 0|2 4");
    // Three counterparts share 100 as 33.33, 33.33 and 33.34: the last one takes the remainder so
    // that the sum holds. Each day makes its own transaction.
    integracao.CodigoContaContraP = {Caixa, Banco, Outras};
    EXPECT_EQ(integracao.GerarIntegracao(), 2);
    EXPECT_EQ(Caixas(), "1 51 -100|1 11 33.33|1 12 33.33|1 55 33.34|2 51 -60|2 11 20|2 12 20|2 55 20");
    // The pattern of SetUp names PESSOAPAGAMENTO twice; the first is replaced and the second stays
    // as text.
    EXPECT_EQ(Linhas("select distinct COMPLHIST from FPRCAIXA"), "Ap 1 de Caio [PESSOAPAGAMENTO]");

    // The settlement of 60 remains, so the instalment is partly paid (2) and not open. The receipt
    // link of settlement 1 has to be gone as well, though CancelarTitulos names no such table.
    Cancelar(1, 1);
    EXPECT_EQ(Situacoes(), "2");
    EXPECT_EQ(Linhas("select CODIGOBAIXA, NUMERORECIBO from RECIBORECEBPARCELABAIXA"), "2 2");
    Executar("update VENDAPARCELARECEBER set SITUACAO = 4");
    EXPECT_TRUE(Recusa([&] { Cancelar(1, 2); }).ends_with("Parcela 1 da venda 1 foi renegociada: desfaça a negociação antes."));
    Executar("update VENDAPARCELARECEBER set SITUACAO = 2");
    EXPECT_EQ(Recusa([&] { Cancelar(1, 1); }),
              "Erro ao cancelar as baixas das parcelas\nBaixa 1 Referente a Parcela 1 e Venda 1 não localizada no banco de dados.");
    // In a cancelled sale the title becomes cancelled (5), even though its last settlement has
    // just gone and it would otherwise be open.
    Executar("update VENDA set DATACANCELAMENTO = '2025-03-01'");
    Cancelar(1, 2);
    EXPECT_EQ(Situacoes(), "5");
}

TEST_F(TitulosDeVenda, AMissingTitleStopsAllAndAMissingReceiptIsTold)
{
    Parcela(1, 300);
    Titulo(1);
    // Title 2 has no row. Title 1 was already updated when this is found, and its situation must
    // read 1 again afterwards.
    Titulo(2);
    EXPECT_EQ(Recusa([&] { lista.BaixarTitulos(); }),
              "Erro ao baixar as parcelas\nParcela 2 referente a venda 1 não localizada no banco de dados");
    EXPECT_EQ(Situacoes(), "1");

    lista.ListaTitulos.pop_back();
    nDMConexao.EsquecerComandos();
    // No receipt number is negative, so the link is refused after the receipt itself was stored.
    // The settlement must stay and the receipt must go, hence 1 and 0.
    Executar("alter table RECIBORECEBPARCELABAIXA add constraint NUNCA check (NUMERORECIBO < 0)");
    lista.BaixarTitulos();
    EXPECT_TRUE(lista.Mensagem.startsWith("A parcela 1 da venda 1 foi baixada, mas ficou sem recibo")) << lista.Mensagem.toStdString();
    EXPECT_EQ(Linhas("select count(*), (select count(*) from RECIBORECEBPARCELA) from VENDAPARCELARECEBERBAIXA"), "1 0");
}

TEST_F(TitulosDeVenda, MissingAccountsAreNamedAndAMirrorIsTiedToNothing)
{
    TnTitulosVendas &titulo = Titulo(1);
    titulo.CodigoConta = 0;
    EXPECT_EQ(integracao.GerarIntegracao(), 0);
    EXPECT_EQ(
        Dito(),
        R"(Cliente 9 - Caio, não possui uma conta do plano vinculada!|Para prosseguir configure a conta do(s) cliente(s)  em: Cadastros \ Pessoas / Pessoas )");
    titulo.CodigoConta = Cliente;
    integracao.CodigoContaContraP.clear();
    EXPECT_EQ(integracao.GerarIntegracao(), 0);
    EXPECT_NE(Dito().find("contrapartida"), std::string::npos);

    integracao.CodigoContaContraP = {Caixa};
    // A mirror has the signs turned round: the client's account gets +300 and the cash -303. No
    // settlement was recorded here, so the entries must do without one.
    integracao.EhExtornoTransacao = true;
    // SetUp fills a discount account for transfers but none for instalments.
    titulo.Desconto = 1;
    EXPECT_EQ(Recusa([&] { integracao.GerarIntegracao(); }), "Erro ao tentar gerar integração com o financeiro!");
    titulo.Desconto = 0;
    titulo.Juro = 3;
    // This account serves commissions, so instalments must not miss it.
    Executar("update FPRCFGVENDA set CONTARECEBCRED = null");
    EXPECT_EQ(integracao.GerarIntegracao(), 1);
    EXPECT_EQ(Caixas(), "1 51 300|1 33 3|1 11 -303");
}

TEST_F(TitulosDeVenda, AMissingAccountIsNamedWithItsPlace)
{
    TodosOsTitulos();
    Comecar(paComissaoRec);
    Titulo(1).Juro = 2;
    lista.BaixarTitulos();
    Executar("update FPRCFGVENDA set CONTARECEBCRED = null, CONTAJUROCRED = null");
    EXPECT_THROW(integracao.GerarIntegracao(), Exception);
    const std::string dito = Dito();
    // Both missing accounts are looked for in one answer, so the user need not repair them one at
    // a time.
    for (const char *conta : {"da comissão", "dos juros"})
        EXPECT_NE(dito.find(std::string("Falta a conta ") + conta
                            + " em Configurações > Financeiro das Vendas, no grupo Recebimento de Comissões."),
                  std::string::npos)
            << dito;
}

TEST_F(TitulosDeVenda, ACommissionComesInOnAnAccountOfDebitNatureToo)
{
    // Whatever the nature of the account, the commission must still enter as -300 against the
    // cash.
    Executar("update FPRCONTA set NATURSALDO = 1 where CODIGOCONTA = ?", {Comissao});
    Executar("update FPRCFGVENDA set CONTADESCONTOCRED = ?", {Outras});
    TodosOsTitulos();
    Comecar(paComissaoRec);
    TnTitulosVendas &titulo = Titulo(1);
    lista.BaixarTitulos();
    // One more than the 300 settled, so it is refused; the next try with 1 leaves 299 in cash. The
    // reference still holds because settling does not empty the list.
    titulo.Desconto = 301;
    EXPECT_THROW(integracao.GerarIntegracao(), Exception);
    EXPECT_EQ(Dito(), "O desconto é maior que o valor baixado.");
    titulo.Desconto = 1;
    integracao.GerarIntegracao();
    EXPECT_EQ(Caixas(), "1 54 -300|1 55 1|1 11 299");
}

TEST_F(TitulosDeVenda, EachTransactionIsRevertedOnceAndToldOf)
{
    for (const int codigo : {1, 2, 3, 4, 5}) {
        Parcela(codigo, 300);
        Titulo(codigo, 300, Em(codigo <= 3 ? 10 : 11, 2)).CodigoTransacao = codigo <= 3 ? 1 : 2;
    }
    lista.BaixarTitulos();
    integracao.GerarIntegracao();
    const auto todos = lista.ListaTitulos;
    // Titles 1, 4 and 2 belong to transactions 1, 2 and 1. Number 1 comes up twice, apart, yet may
    // be rebuilt and told of only once. Titles 3 and 5 remain with 300 each. The titles are the
    // settled ones, so they still know their settlement codes.
    lista.ListaTitulos = {todos[0], todos[3], todos[1]};
    lista.CancelarTitulos();
    integracao.ReverterIntegracao();
    EXPECT_EQ(Dito(), "A Transação Nº 1 foi alterada com sucesso!|A Transação Nº 2 foi alterada com sucesso!");
    EXPECT_EQ(Caixas(), "1 51 -300|1 11 300|2 51 -300|2 11 300");
}

TEST_F(TitulosDeVenda, ARebuildKeepsTheChequesAndAFailedOneChangesNothing)
{
    TodosOsTitulos();
    Titulo(1);
    Titulo(2).Juro = 4;
    lista.BaixarTitulos();
    integracao.CodigoContaContraP = {Caixa, Banco};
    integracao.GerarIntegracao();
    // 300 + 304 over two accounts makes 302 each, the amount of this cheque, which hangs on the
    // entry of account 12.
    Executar("insert into FPRCHEQUE (CODIGOESCRIT, CODIGOCHEQUE, VALOR) values (1, 5, 302)");
    Executar("insert into FPRACERTOCH select 1, 1, 5, CODIGOCAIXA, 1, 'Bom' from FPRCAIXA where CODIGOCONTA = 12");
    const std::string antes = Caixas();

    // Cancelar sets the counterpart back to Caixa alone. That the rebuild still shares 304 as 152
    // and 152 means the accounts come from the stored transaction.
    Cancelar(1);
    // Title 2 still has interest, so the rebuild lacks an account and must leave the old entries
    // as they were.
    Executar("update FPRCFGVENDA set CONTAJUROPARCCRED = null");
    EXPECT_EQ(Recusa([&] { integracao.ReverterIntegracao(); }), "Erro ao tentar gerar integração com o financeiro!");
    EXPECT_EQ(Caixas(), antes);
    Executar("update FPRCFGVENDA set CONTAJUROPARCCRED = 33");
    integracao.ReverterIntegracao();
    EXPECT_EQ(Caixas(), "1 51 -300|1 33 -4|1 11 152|1 12 152");
    EXPECT_EQ(
        Linhas("select H.CODIGOCHEQUE, C.CODIGOCONTA, H.HISTORICO from FPRACERTOCH H join FPRCAIXA C on C.CODIGOCAIXA = H.CODIGOCAIXA"),
        "5 12 Bom");
    // With the last title gone the transaction is removed, and its cheque with it.
    Cancelar(2);
    integracao.ReverterIntegracao();
    EXPECT_EQ(Valor("select count(*) from FPRCHEQUE"), 0);
}

}
