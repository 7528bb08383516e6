/*
 * Checks how payments of invoice instalments become cash transactions and how cancelling them is
 * carried back. Titulo fills a payment list, GerarIntegracao stores the payments with one
 * transaction per day, and Cancelar followed by ReverterIntegracao takes payments away and then
 * corrects or removes their transaction. The list and the integration object live as long as one
 * test, so a test that starts a new round has to clear the list itself. The last test goes another
 * way: it generates whole invoices in bulk and has them paid from the accounts they name.
 */
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nIncEntidadeGerarNotaEntrada.h"
#include "nIncEntidadeIntegracao.h"
#include "nObrasDeTeste.h"

namespace {

class Pagamentos : public Obras {
protected:
    void SetUp() override
    {
        Obras::SetUp();
        AbrirModulos();
        Nota(1);
        lista.CodigoEscrit = integracao.CodigoEscrit = 1;
        integracao.ListaTitulos = &lista;
        // These accounts take the opposite side of a payment; with two of them the total is split
        // equally.
        integracao.CodigoContaContraP = {Caixa};
    }
    // The reference is meant for setting one more field in the same statement. The codes of 1
    // matter when cancelling, where they designate payment 1 of this instalment of invoice 1; a
    // newly stored payment gets its own code.
    nFprEntidadeTitulo::TnTitulosFinanceiro &Titulo(int parcela, double valor = 100, TDateTime dia = Em(10, 2))
    {
        auto &t = lista.AddTitulo();
        t.CodigoEscrit = t.Cabecalho = t.CodigoTituloBaixa = t.CodigoTransacao = 1;
        t.Parcela = parcela;
        t.CodigoConta = Obra;
        t.Nominal = valor;
        t.DataLcto = t.DataVencto = dia;
        t.Documento = "501";
        t.NomePessoa = "Ana";
        return t;
    }
    // Rebuilds the list with default payments, since cancelling goes by their codes and not their
    // amounts. The list isn't cleared afterwards, because ReverterIntegracao has to find the
    // affected transaction through it.
    void Cancelar(std::initializer_list<int> parcelas)
    {
        lista.ListaTitulos.clear();
        for (const int parcela : parcelas)
            Titulo(parcela);
        lista.CancelarTitulos();
    }
    // The status is 1 while nothing is paid and 2 from the first part on, so an instalment of 300
    // with 150 paid reads "150 2".
    static std::string Parcelas()
    {
        return Linhas("select SALDOPAGAR, SITUACAOPGTOPARC from NOTAENTRADAPARCELA order by CODIGONOTAENT, CODIGONOTAENTPARCELA");
    }
    std::string Dito() const
    {
        return Lista(integracao.ListaMensagens, [](auto &m) { return VariantList{m.Mensagem}; });
    }

    // integracao keeps a pointer to lista. Declared first, lista is destroyed last and outlives
    // that pointer.
    nIncEntidadeTitulo::TnIncListaTitulos lista;
    nIncEntidadeIntegracao::TnIntegracaoIncFpr integracao;
};

TEST_F(Pagamentos, EachDayPaysItsOwnInstalmentsOnce)
{
    // An empty list is no error when paying, but it is when reverting.
    EXPECT_EQ(integracao.GerarIntegracao(), 0);
    EXPECT_EQ(Recusa([&] { integracao.ReverterIntegracao(); }), "Erro ao tentar gerar integração com o financeiro!");
    Titulo(1).Juro = 3;
    Titulo(2).Desconto = 5;
    Titulo(3, 100, Em(11, 2)).Multa = 2;
    integracao.GerarParcela = true;
    // Without a contra account nothing may be stored, not even the instalments that GerarParcela
    // asks for.
    integracao.CodigoContaContraP.clear();
    EXPECT_EQ(integracao.GerarIntegracao(), 0);
    EXPECT_EQ(Parcelas(), "");

    integracao.CodigoContaContraP = {Caixa};
    // The result counts transactions, here two days. The first takes 100 + 100 + 3 - 5 = 198 from
    // cash, the second 100 + 2 = 102.
    EXPECT_EQ(integracao.GerarIntegracao(), 2);
    EXPECT_EQ(Caixas(), "1 41 100|1 41 100|1 33 3|1 31 -5|1 11 -198|2 41 100|2 32 2|2 11 -102");
    EXPECT_EQ(Parcelas(), "0 2|0 2|0 2");
    EXPECT_EQ(Valor("select count(*) from NOTAENTRADAPARCELABAIXA"), 3);
    EXPECT_EQ(Linhas("select distinct COMPLHIST from FPRCAIXA where CODIGOCONTA in (11, 41)"), "NF 501 Ana");
}

TEST_F(Pagamentos, PartsAreLinkedByTheCodesThatTheyGetAndAFailedDayLeavesNothing)
{
    Titulo(1, 300);
    lista.SalvarTitulos();
    EXPECT_TRUE(Recusa([&] { lista.SalvarTitulos(); }).starts_with("Erro ao salvar as parcelas...\r\n"));
    lista.ListaTitulos.clear();
    Titulo(1, 100);
    Titulo(1, 50, Em(11, 2));
    // Account 0 makes the third day fail. The two earlier days stay stored, hence 300 - 100 - 50 =
    // 150 left to pay.
    Titulo(1, 50, Em(12, 2)).CodigoConta = 0;
    EXPECT_TRUE(Recusa([&] { integracao.GerarIntegracao(); }).starts_with("Erro ao tentar gerar integração com o financeiro!\r\n"));
    // Both parts were built with payment code 1, but the link must hold the code given on storing,
    // which is 2 for the second.
    EXPECT_EQ(Linhas("select CODIGOACERTO, CODIGONOTAENTPARCELABAIXA from FPRACERTOCXNE order by 1"), "1 1|2 2");
    EXPECT_EQ(Parcelas(), "150 2");

    EXPECT_EQ(
        Recusa([&] { Cancelar({1, 9}); }),
        "Erro ao cancelar as baixas das parcelas\r\nBaixa 1 Referente a Parcela 9 e Nota de Entrada 1 não localizada no banco de dados.");
    // This works only if the failed attempt with instalment 9 also left payment 1 in place. It
    // gives back 100: 150 + 100 = 250.
    Cancelar({1});
    EXPECT_EQ(Parcelas(), "250 2");
}

TEST_F(Pagamentos, AnInstalmentIsPaidInTwoPartsOnOneDay)
{
    Titulo(1, 300);
    lista.SalvarTitulos();
    lista.ListaTitulos.clear();
    Titulo(1, 100);
    Titulo(1, 50);
    integracao.GerarIntegracao();
    EXPECT_EQ(Parcelas(), "150 2");
    // Cancels the part of 100 alone; the transaction that held both parts is then rewritten with
    // the remaining 50.
    Cancelar({1});
    integracao.ReverterIntegracao();
    EXPECT_EQ(Caixas(), "1 41 50|1 11 -50");
}

TEST_F(Pagamentos, ATransactionKeepsItsChequesUntilItsLastPaymentGoes)
{
    // Plays the user who fills in the cheque dialog. The cast to a reference throws if any other
    // kind of module is shown.
    struct Caixeiro : TnRespostas {
        bool ShowModal(TnDM &modulo) override
        {
            auto &janela = dynamic_cast<TnDMPowerParamTab &>(modulo);
            janela.nClientDataSet.Append();
            janela.nClientDataSet["NUMEROCHEQUE"] = "77";
            janela.nClientDataSet["CODIGOCONTABANC"] = 3;
            janela.GravarPeloUsuario();
            return true;
        }
    } caixeiro;
    Titulo(1);
    Titulo(2).Juro = 4;
    Titulo(3);
    integracao.GerarParcela = true;
    integracao.CodigoContaContraP = {Caixa, Banco};
    integracao.GerarIntegracao();
    const std::string antes = Caixas();

    Cancelar({1});
    // The payment that remains has interest of 4, so the transaction can't be rewritten without an
    // interest account. The failed attempt must leave the old lines intact.
    Executar("update FPRCFGINCORPORACAO set CONTAJURODEB = null");
    EXPECT_EQ(Recusa([&] { integracao.ReverterIntegracao(); }), "Erro ao tentar gerar integração com o financeiro!");
    EXPECT_EQ(Caixas(), antes);
    Executar("update FPRCFGINCORPORACAO set CONTAJURODEB = 33");
    integracao.ReverterIntegracao();
    EXPECT_EQ(Dito(), "A Transação Nº 1 foi alterada com sucesso!");
    // 100 + 100 + 4 = 204 remain, 102 for each contra account, and the cheque must be linked to
    // the new line of account 12.
    EXPECT_EQ(Caixas(), "1 41 100|1 41 100|1 33 4|1 11 -102|1 12 -102");
    EXPECT_EQ(Parcelas(), "100 1|0 2|0 2");
    EXPECT_EQ(Linhas("select H.CODIGOCHEQUE, C.CODIGOCONTA from FPRACERTOCH H join FPRCAIXA C on C.CODIGOCAIXA = H.CODIGOCAIXA"), "1 12");

    Cancelar({2, 3});
    integracao.ReverterIntegracao();
    EXPECT_EQ(Dito(), "A Transação Nº 1 foi removida com o cancelamento dos cheques selecionados!");
    EXPECT_EQ(Linhas("select count(*), (select count(*) from FPRCHEQUE) from FPRACERTO"), "0 0");
}

TEST_F(Pagamentos, InvoicesInBulkReplaceOthersAndArePaidFromTheirOwnAccounts)
{
    using namespace nIncEntidadeGerarNotaEntrada;
    const TnRespostas semCheques;
    Cadastros();
    TnGerarNotaEntrada gerar(1, Em(1, 1));
    gerar.NotaEntradaExcluir = {1};
    // With no invoice to generate, the exclusion isn't carried out either: 501 is still there
    // further down.
    gerar.GravaNotaEntradaDB();
    for (const auto &[conta, dia] : {std::pair{Caixa, 2}, {Banco, 3}, {Caixa, 1}})
        gerar.NotaEntradaGerar.push_back({.CodigoFornecedor = 7,
                                          .NumeroNF = 10 + dia,
                                          .CodigoConta = Obra,
                                          .FormaPagamento = nIncTipos::fpAVista,
                                          .CodigoContaCaixa = conta,
                                          .Itens = {{Cimento, 1, 2}, {Areia, 1, 5}},
                                          .Parcelas = {{Em(dia, 1), 40, nFprTipos::sdAberto, 40}}});
    // Supplier 99 doesn't exist. The third invoice fails, and the two before it and the removal of
    // 501 must be undone with it.
    gerar.NotaEntradaGerar[2].CodigoFornecedor = 99;
    EXPECT_EQ(Recusa([&] { gerar.GravaNotaEntradaDB(); }), "Falha ao tentar gravar a nota nro 11");
    EXPECT_EQ(Linhas("select NUMERONOTA from NOTAENTRADA"), "501");

    gerar.NotaEntradaGerar[2].CodigoFornecedor = 7;
    gerar.GravaNotaEntradaDB();
    // Codes follow the order of the list, not the numbers, so invoice 11 has code 3. Its
    // instalment falls on the date given to the constructor and stays open.
    EXPECT_EQ(Linhas("select NUMERONOTA, STATUSNOTA, ORIGEMDADO from NOTAENTRADA order by CODIGONOTAENT"), "12 2 3|13 2 3|11 2 3");
    EXPECT_EQ(Linhas("select CODIGONOTAENTITEM, QUANTIDADE from NOTAENTRADAITEM where CODIGONOTAENT = 3 order by 1"), "1 2|2 5");
    EXPECT_EQ(Caixas(), "1 41 40|1 11 -40|2 41 40|2 12 -40");
    EXPECT_EQ(Parcelas(), "0 2|0 2|40 1");

    gerar.NotaEntradaExcluir.clear();
    EXPECT_NE(Recusa([&] { gerar.GravaNotaEntradaDB(); }), "") << "another station has stored them meanwhile";
    EXPECT_EQ(Linhas("select count(*) from NOTAENTRADA"), "3");

    gerar.NotaEntradaGerar.resize(1);
    gerar.NotaEntradaGerar[0].NumeroNF = 77;
    gerar.NotaEntradaGerar[0].CodigoConta = 0;
    gerar.GravaNotaEntradaDB();
    // The key is the position in NotaEntradaGerar. "Nota 77: " has 9 characters, so a longer text
    // proves that a reason follows.
    EXPECT_TRUE(gerar.SemPagamento.value(0).startsWith("Nota 77: ") && gerar.SemPagamento[0].size() > 9) << "it is stored, but not paid";
    EXPECT_EQ(Linhas("select NUMERONOTA from NOTAENTRADA where NUMERONOTA = 77"), "77");

    Executar("insert into ESTOQUEMOVIMENTO (CODIGOESCRIT, CODIGOESTOQUE, CODIGOMVTOESTOQUE) values (1, 1, 1)");
    Executar("insert into NOTAENTRADAITEMMVTOESTOQUE values (1, 3, 1, 1, 1)");
    gerar.NotaEntradaExcluir = {3};
    EXPECT_THROW(gerar.GravaNotaEntradaDB(), EDatabaseError) << "its stock would pass to the next invoice of that code";
}

}
