/*
 * Works the sales windows as a clerk does, with keys, cells and posted rows, and checks the
 * tables, postings and messages that result. The fixture provides sale 1, of 1,000 on 2 January
 * 2025, sold by persons 7 and 8 to person 9. Rodar runs a process and lists its rows; space marks
 * one, F6 marks them all, F4 stores and F8 deletes or undoes. Answers have to be queued in
 * respostas->Fila before the step that asks. Dito returns the messages so far, joined by "|", and
 * empties them, so a bare Dito() clears the way for the next check.
 */
#include "../../../realtybase/sales/tests/nVendasDeTeste.h"
#include "nImpressao.h"
#include "nPessoaNoBalcao.h"

namespace {

// Adds to the sales fixture the windows and the people's accounts, and the plans that the tests
// share.
class Balcao : public PessoaNoBalcao<Vendas> {
protected:
    void SetUp() override
    {
        PessoaNoBalcao::SetUp();
        AbrirPacotes({"realtydict", "realtydesk", "realtyparties", "realtyaddress", "paydesk", "salesdesk"});
        // The last column is the account to which a person's postings go in that role, so person 7
        // appears twice, as an owner and as a broker. A later test empties this column to see a
        // payment refused for want of an account.
        for (const VariantList &grupo : std::vector<VariantList>{{9, 14, Cliente}, {7, 1, Dono}, {8, 1, Outras}, {7, 0, Corretor}})
            InsertRegistro("PESSOAGRUPO", "CODIGOPESSOAFIN, TIPOGRUPOPESSOA, CODIGOCONTA", grupo);
    }
    // Gives sale 1 a plan of 1,000 in four instalments from 31 January, thus 250 each before
    // interest. The amortization system is set on all sales, and the tests use 1 for SAC and 2 for
    // Price. It inserts a fixed key, so a second call in the same test needs the earlier plan
    // deleted first.
    static void Planejar(int sistema)
    {
        Executar("update VENDAPARCELARECEBERCAB set TIPOPARCELAMENTO = ?", {sistema});
        InsertRegistro("VENDAPARCELARECEBERCABGERAR",
                       "CODIGOESCRIT, CODIGOVENDA, TIPOPARCELA, SEQPARCELA, VALORPARCELAR, QTDPARCELA, PRIMEIROVENCIMENTO",
                       {1, 1, 2, 1, 1000, 4, Em(31, 1)});
    }
    /// 120,000 in ten years, by SAC at 1 % a month.
    void Financiar()
    {
        // The small plan is made first and then enlarged. Each instalment pays off 1,000, and the
        // first bears 1,200 of interest, 1 % of the whole; each later one bears 10 less.
        Planejar(1);
        Executar("update VENDA set VALORTOTALVENDA = 120000");
        Executar("update VENDAPARCELARECEBERCABGERAR set TIPOACRESCIMO = 1, JUROSACRESCIMO = 1, VALORPARCELAR = 120000, QTDPARCELA = 120");
        Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
        Tecla(Qt::Key_F4);
    }
    /// What a renegotiation from that day on starts from.
    std::string Divida(TDateTime primeiroVencimento)
    {
        // Lists and doesn't store, so it can be asked repeatedly about different days. The window
        // stays open, and a caller may go on to mark and store the last list.
        return Grade(Rodar("TnVenDPRenegociar", {{"pCodigoVenda", 1}, {"pQuantidade", 2}, {"pPrimeiroVencimento", primeiroVencimento}}),
                     "VALOR");
    }
    /// Why the change of a cell was refused.
    static std::string Mudar(TnDMPowerParamTab &processo, int linha, const char *coluna, const Variant &valor)
    {
        // Record numbers start at 1. Recusa gives the text of the exception, or an empty string
        // when the row was posted. The final Cancel takes the table out of editing after a
        // refusal, so that the next call can move to another row.
        TnClientDataSet &linhas = processo.nClientDataSet;
        linhas.SetRecNo(linha);
        const std::string recusa = Recusa([&] { linhas.Edit(), linhas[coluna] = valor, linhas.Post(); });
        linhas.Cancel();
        return recusa;
    }
};

// One sale goes through the whole cycle: entry, instalments, receipt in part, transfer to the
// owners and both cancellations. Later amounts build on earlier ones, so a changed figure has to
// be followed down to the last check.
TEST_F(Balcao, FromASaleToTheOwnersMoney)
{
    auto &venda = Mostrar("TnVenDMVenda");
    Incluir(venda, {{"DATAVENDA", Em(2, 1)}, {"VALORTOTALVENDA", 900}});
    // The new property is offered for writing off, and "Manter" leaves it as it is. The messages
    // of that step, among them the one about sale 1 having the same property, are dropped below.
    respostas->Fila = {"Manter"};
    Incluir(*venda.GetDetalhes(0), {{"CODIGOIMOVEL", 1}, {"VALORVENDA", 900}});
    Dito();
    for (const int dono : {7, 8})
        Incluir(*venda.GetDetalhes(1), {{"CODIGOPESSOAFIN", dono}, {"PARTICIPACAO", 50}});
    Incluir(*venda.GetDetalhes(2), {{"CODIGOPESSOAFIN", 9}});
    Incluir(*venda.GetDetalhes(3), {{"CODIGOPESSOAFIN", 9}});
    // 900 in three instalments of 300, with 1 % interest a month and a fine of 2 % for delay. The
    // type of document makes each instalment get a promissory note when it is stored.
    Incluir(*venda.GetDetalhes(4),
            {{"VALORPARCELAR", 900},
             {"QTDPARCELA", 3},
             {"PRIMEIROVENCIMENTO", Em(31, 1)},
             {"TIPODOCUMENTO", 3},
             {"TIPOACRESCIMO", 1},
             {"JUROSACRESCIMO", 1},
             {"MULTAACRESCIMO", 2}});
    QTest::keyClick(form.get(), Qt::Key_A, Qt::AltModifier); // "Pagador da Comissão" has no button for a new row
    // The field gets the focus when events are processed, so the typing has to wait for it;
    // otherwise the keys could go to another widget.
    ASSERT_TRUE(QTest::qWaitFor([] { return QApplication::focusWidget() && QApplication::focusWidget()->inherits("QLineEdit"); }));
    Teclar("9\n");
    EXPECT_EQ(Valor("select CODIGOPESSOAFIN from VENDACOMISSAORECEBERCAB where CODIGOVENDA = 2"), 9);
    Incluir(*venda.GetDetalhes(6), {{"CODIGOPESSOAFIN", 7}, {"VALORCOMISSAO", 10}, {"DATAVENCIMENTO", Em(1, 3)}});

    auto &gerar = Mostrar<TnDMPowerParamTab>("TnVenDPGerarParcelaReceber");
    Teclar("2\n");
    Tecla(Qt::Key_F9);
    // The day before the sale, which was on 2 January.
    EXPECT_EQ(Mudar(gerar, 1, "DataVcto", Em(1, 1)), "Vencimento do repasse não pode anteceder a data da venda. Verifique!");
    // A date is typed without separators and Enter moves on to the amount. Down posts the row, and
    // the next call takes over what is still in the editor.
    Teclar("30012025\n310\n");
    Tecla(Qt::Key_Down);
    form->ConfirmarDigitacao();
    EXPECT_EQ(Grade(gerar, "ValorTotal"), "310|300|300");
    EXPECT_EQ(form->Formulario().Totais().back().Texto.toStdString(), "910,00");
    {
        TnRelatoriosMostrados mostrados;
        Tecla(Qt::Key_P, Qt::ControlModifier);
        EXPECT_EQ(mostrados.Relatorios.at(0).Parametros.last().toStdString(), "Total: 910,00");
    }
    // The instalments add up to 910 against a plan of 900, so storing asks first and needs this
    // answer.
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().ends_with("As parcelas somam 910,00, e o plano é de 900,00. Gravar assim?|Títulos gravados: 3."));
    EXPECT_EQ(Linhas("select DATAVENCIMENTO, VALOR, CODIGONOTAPROMISSORIA from VENDAPARCELARECEBER order by CODIGOPARCELA"),
              "30/01/2025 310 1|28/02/2025 300 2|31/03/2025 300 3");
    Mudar(Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 2}}), 1, "ValorParcela", 1);
    EXPECT_TRUE(Dito().ends_with("exclua antes as que estão em aberto (F8).|Parcela já gerada, não é possível alterar."));

    auto &receber = Rodar("TnVenDPReceberParcelas", {{"pData", Em(5, 3)}, {"pCodigoConta", Caixa}});
    // On 5 March the first, due 30 January, is more than a month late: 1 % of 310 is 3.10 and 2 %
    // is 6.20. The second, due 28 February, is late by days, so it has the fine of 6 and no
    // interest yet. The third isn't due.
    EXPECT_EQ(Grade(receber, "Juros Multa ValorTotal"), "3.1 6.2 319.3|0 6 306|0 0 300");
    // The first is paid in full and the second with 100 of its 300, on which the fine is 2. The
    // states below follow: 3 for the paid one, 2 for the one paid in part and 1 for the open one.
    Teclar(" ");
    Mudar(receber, 2, "Nominal", 100);
    Mudar(receber, 2, "Baixar", 1);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Integração com o financeiro gerada com sucesso. Transação Nº 1");
    EXPECT_EQ(Linhas("select SITUACAO from VENDAPARCELARECEBER order by CODIGOPARCELA"), "3|2|1");

    // The 310 of January are split into 155 for each owner, with a fee of 5. A fee of 156 would
    // exceed the part and is refused; 15 leaves 140 for the first owner, and the other keeps 150.
    auto &repassar = Rodar("TnVenDPGerarRepasseProprietario", {{"pCompetencia", Em(1, 1)}, {"pTipoTaxaAdmin", 2}, {"pValorTaxaAdmin", 5}});
    EXPECT_EQ(Mudar(repassar, 1, "TaxaAdmin", 156), "O valor da taxa de administração não pode ser maior que o valor do repasse");
    Mudar(repassar, 1, "TaxaAdmin", 15);
    Tecla(Qt::Key_F4);
    for (const int situacao : {1, 3}) { // another station takes the buyer's payment back, and stores it again
        Rodar("TnVenDPPagamentoRepasse", {{"pData", Em(6, 3)}, {"pCodigoConta", Banco}});
        Tecla(Qt::Key_F6);
        Dito();
        // The change is made between listing and storing. In the first pass the instalment is open
        // again when F4 is pressed, and the payment is refused; in the second it is paid, and the
        // owners get their money.
        Executar("update VENDAPARCELARECEBER set SITUACAO = ? where CODIGOPARCELA = 1", {situacao});
        Tecla(Qt::Key_F4);
        EXPECT_EQ(Dito() == "A venda 2 foi alterada depois de listada. Execute de novo.", situacao == 1);
    }
    // The first transaction is the receipt of 421.30: 410 of principal, 3.10 of interest and 8.20
    // of fines, which is 319.30 and 102. The other two pay the owners 140 and 150. In each
    // transaction the entries add up to zero.
    EXPECT_EQ(Caixas(), "1 51 -410|1 33 -3.1|1 32 -8.2|1 11 421.3|2 52 140|2 12 -140|3 55 150|3 12 -150") << Dito();
    Dito();

    auto &cancelar = Rodar("TnVenDPCancelarRecebimentoParcelas", {{"pDataInicial", Em(1, 3)}});
    EXPECT_EQ(Grade(cancelar, "CodigoParcela ValorTotal CodigoAcerto"), "1 319.3 1|2 102 1");
    // Both receipts belong to one settlement, and just the first is marked. The transaction is
    // left with the 102 of the second, while the 290 that the owners already have are named and
    // not taken back.
    Teclar(" ");
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Caixas().starts_with("1 51 -100|1 32 -2|1 11 102|2 52")) << Caixas();
    EXPECT_NE(Dito().find("Os proprietários já receberam 290,00 destas parcelas."), std::string::npos);
    // The same window with the other type lists the payments to owners. Once they are cancelled
    // too, the partial receipt is all that remains.
    Rodar("TnVenDPCancelarRecebimentoParcelas", {{"pTipoParcela", 2}, {"pDataInicial", Em(1, 3)}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Caixas(), "1 51 -100|1 32 -2|1 11 102");
}

// Property 2 belongs to a development and property 3 doesn't, so that the status rows can show
// which of the two is followed.
TEST_F(Balcao, ADevelopersSaleNamesItsKindAndItsUnitsFollowIt)
{
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (1, 1)");
    for (const int imovel : {2, 3})
        CriarImovel(1, imovel, 0);
    Executar("update IMOVEL set CODIGOEMPREEND = 1 where CODIGOIMOVEL = 2");
    auto &venda = Mostrar("TnVenDMVenda");
    TnClientDataSet &v = venda.nClientDataSet;
    // This kind of sale is refused with the operation of an ordinary one. The refused row stays in
    // insertion, so the missing field is filled in and the same row is posted below.
    EXPECT_NE(Recusa([&] {
                  Incluir(venda, {{"TIPOVENDA", 5}, {"TIPOOPERACAOIMOBILIARIO", 1}, {"DATAVENDA", Em(2, 1)}, {"VALORTOTALVENDA", 900}});
              }),
              "");
    v["TIPOOPERACAOINCORPORACAO"] = 4;
    v.Post();
    EXPECT_EQ(Valor("select TIPOOPERACAOINCORPORACAO from VENDA where CODIGOVENDA = 2"), 4);
    for (const int imovel : {2, 3})
        Incluir(*venda.GetDetalhes(0), {{"CODIGOIMOVEL", imovel}, {"VALORVENDA", 450}});
    // The columns are posted one at a time, because each stored change is what makes the status
    // follow.
    for (const auto &[campo, valor] : TnValores{{"TIPOVENDA", 0}, {"NUMEROCONTRATO", "7"}, {"DATACANCELAMENTO", Em(1, 3)}})
        v.Edit(), v[campo] = valor, v.Post();
    v.Delete();
    // Property 2 gets four status rows and ends at 0, no longer held by the sale. Property 3 has
    // none at all.
    EXPECT_EQ(Linhas("select CODIGOIMOVEL, STATUSESTRUTURA from IMOVELSTATUS order by SEQ"), "2 6|2 3|2 5|2 0");

    ASSERT_TRUE(v.Locate("CODIGOVENDA", 1));
    Executar("delete from VENDA"); // by another station, while its window is open here
    // The window still shows sale 1, so a buyer can be entered under it. The refusal names the
    // missing sale instead of storing a detail without its master.
    EXPECT_EQ(Recusa([&] { Incluir(*venda.GetDetalhes(2), {{"CODIGOPESSOAFIN", 7}}); }),
              "O registro 1 de \"Vendas\" foi excluído em outra estação. Atualize os dados.");
}

// Boletos and notes 1 to 6 are spread over open and paid titles, another sale and another person,
// so that a wrong choice of documents shows at its position in the lists.
TEST_F(Balcao, OpenBoletosAndNotesGoWithThePayer)
{
    TodosOsTitulos(); // instalment and commission 1 are due, 2 are paid; Caio's of another sale stay his
    Vender(2);
    Parcela(1, 300, Em(10, 2), 1, 2);
    for (const int codigo : {1, 2, 3, 4, 5, 6}) {
        Executar("insert into BOLETO (CODIGOESCRIT, CODIGOBOLETO, CODIGOPESSOAFIN) values (1, ?, ?)", {codigo, codigo == 6 ? 7 : 9});
        Executar("insert into NOTAPROMISSORIA (CODIGOESCRIT, CODIGONOTAPROMISSORIA, CODIGOPESSOAFIN) values (1, ?, 9)", {codigo});
    }
    Parcela(3, 300); // a person has given its boleto to Ana
    // Sale 2 gets document 5. In sale 1 instalment 3 gets boleto 6, which is person 7's, and the
    // others the document of their own number; instalment 2 is paid. The commissions take boletos
    // 3 and 4, the second of them being paid.
    Executar("update VENDAPARCELARECEBER set CODIGOBOLETO = decode(CODIGOVENDA, 2, 5, decode(CODIGOPARCELA, 3, 6, CODIGOPARCELA)), "
             "CODIGONOTAPROMISSORIA = decode(CODIGOVENDA, 2, 5, CODIGOPARCELA), SITUACAO = decode(CODIGOPARCELA, 2, 3, 1)");
    Executar("update VENDACOMISSAORECEBER set CODIGOBOLETO = CODIGOCOMISSAOREC + 2, SITUACAODOC = decode(CODIGOCOMISSAOREC, 2, 3, 1)");
    auto &venda = Mostrar("TnVenDMVenda");
    ASSERT_TRUE(venda.nClientDataSet.Locate("CODIGOVENDA", 1));
    // The payer of the instalments takes three documents along: boleto 1 and the notes 1 and 3.
    // Boleto 6 stays with the person it was given to. In the second pass the payer of the
    // commission takes boleto 3, the one still open.
    for (const auto &[aba, passaram, boletos] : {std::tuple{3, 3, "8 9 9 9 9 7"}, {5, 1, "8 9 8 9 9 7"}}) {
        TnClientDataSet &pagador = venda.GetDetalhes(aba)->nClientDataSet;
        pagador.Edit();
        pagador["CODIGOPESSOAFIN"] = 8;
        pagador.Post();
        EXPECT_TRUE(
            Dito().starts_with(QString("Boletos e promissórias em aberto que passaram ao novo pagador: %1.").arg(passaram).toStdString()));
        EXPECT_EQ(Linhas("select list(CODIGOPESSOAFIN, ' ') from (select CODIGOPESSOAFIN from BOLETO order by CODIGOBOLETO)"), boletos);
    }
    EXPECT_EQ(Linhas("select CODIGOPESSOAFIN from NOTAPROMISSORIA order by CODIGONOTAPROMISSORIA"), "8|9|8|9|9|9");
}

TEST_F(Balcao, CancellingASaleCancelsWhatIsDueOfIt)
{
    TodosOsTitulos();
    Executar("update VENDA set TIPOVENDA = 0, TIPOOPERACAOIMOBILIARIO = 0");
    // Instalment 2 is paid in full and commission 2 in part, with a payment row behind it. These
    // two show what cancelling leaves alone and what reopening has to restore.
    Executar("update VENDAPARCELARECEBER set SITUACAO = 3 where CODIGOPARCELA = 2");
    Executar("update VENDACOMISSAORECEBER set SITUACAODOC = 2 where CODIGOCOMISSAOREC = 2");
    Executar("insert into VENDACOMISSAORECEBERBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC, CODIGOBAIXA) values (1, 1, 2, 1)");
    // Puts the four kinds of title with the same number side by side: instalment, commission to
    // receive, transfer and commission to pay.
    const QString situacoes = "select P.SITUACAO, C.SITUACAODOC, R.SITUACAODOC, G.SITUACAODOC from VENDAPARCELARECEBER P "
                              "join VENDACOMISSAORECEBER C on C.CODIGOCOMISSAOREC = P.CODIGOPARCELA "
                              "join VENDAPARCELAREPASSE R on R.CODIGOPARCELA = P.CODIGOPARCELA "
                              "join VENDACOMISSAOPAGAR G on G.CODIGOCOMISSAOPAG = P.CODIGOPARCELA order by P.CODIGOPARCELA";
    TnClientDataSet &venda = Mostrar("TnVenDMVenda").nClientDataSet;
    // Cancelling turns open and partly paid titles into 5 and leaves the paid instalment at 3.
    // Clearing the date brings them back, the commission with a payment to 2 and not to 1: the
    // state comes from what was paid, not from a fixed value.
    for (const auto &[cancelamento, esperadas] : {std::pair<Variant, const char *>{Em(1, 3), "5 5 5 5|3 5 5 5"}, {{}, "1 1 1 1|3 2 1 1"}}) {
        venda.Edit();
        venda["DATACANCELAMENTO"] = cancelamento;
        venda.Post();
        EXPECT_EQ(Linhas(situacoes), esperadas);
    }
}

TEST_F(Balcao, BuyersShareASaleAndTheNextOneIsOfferedTheRest)
{
    auto &venda = Mostrar("TnVenDMVenda");
    TnDMClientDataSet &compradores = *venda.GetDetalhes(2);
    // The sale's own buyer would take a part of the whole, so the detail is emptied and read
    // again.
    Executar("delete from VENDACOMPRADOR");
    compradores.Refresh();
    Incluir(compradores, {{"CODIGOPESSOAFIN", 9}, {"PARTICIPACAO", 60}});
    // 60 and 50 exceed 100. The refused row is still being edited, hence the Cancel before the
    // next one is added.
    EXPECT_TRUE(Recusa([&] { Incluir(compradores, {{"CODIGOPESSOAFIN", 7}, {"PARTICIPACAO", 50}}); }).find("já têm 60 %")
                != std::string::npos);
    compradores.nClientDataSet.Cancel();
    // No share is given here, so the stored 40 is the proposal: what the 60 leave.
    Incluir(compradores, {{"CODIGOPESSOAFIN", 7}});
    EXPECT_EQ(Linhas("select PARTICIPACAO from VENDACOMPRADOR order by CODIGOPESSOAFIN"), "40|60");
    // 30 and 60 don't make the whole and are stored all the same, since a sum below 100 isn't
    // refused.
    compradores.nClientDataSet.Edit();
    compradores.Campo("PARTICIPACAO") = 30;
    compradores.nClientDataSet.Post();
}

TEST_F(Balcao, AnOwnerWhoSellsIsOfferedHisPart)
{
    // The percentages of each property add up to 100, and the properties differ in price. A plain
    // mean would give person 7 40 %, while the weighted one gives (1,000 x 60 + 3,000 x 20) /
    // 4,000 = 30.
    for (const auto &[imovel, dono, parte] : {std::tuple{1, 7, 60}, {1, 8, 40}, {2, 7, 20}, {2, 8, 80}}) {
        CriarImovel(1, imovel, 0);
        InsertRegistro("IMOVELPESSOA", "CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, PORCENTAGEM",
                       {1, imovel, dono, 1, parte});
    }
    Executar("delete from VENDAVENDEDOR");
    Executar("insert into VENDAIMOVEL values (1, 1, 2, 3000)"); // beside property 1 of 1,000
    auto &venda = Mostrar("TnVenDMVenda");
    TnDMClientDataSet &vendedores = *venda.GetDetalhes(1);
    // Person 9 owns neither property, so he is offered the whole rest of 70. He comes last and his
    // row is the current one, which is the one deleted below.
    for (const int pessoa : {7, 9})
        Incluir(vendedores, {{"CODIGOPESSOAFIN", pessoa}});
    EXPECT_EQ(Linhas("select CODIGOPESSOAFIN, PARTICIPACAO from VENDAVENDEDOR order by 1"), "7 30|9 70");
    vendedores.nClientDataSet.Delete();
    // Person 8 owns 70 % by the same weighting, but the 65 that is typed isn't replaced by the
    // suggestion.
    Incluir(vendedores, {{"CODIGOPESSOAFIN", 8}, {"PARTICIPACAO", 65}});
    EXPECT_EQ(Linhas("select CODIGOPESSOAFIN, PARTICIPACAO from VENDAVENDEDOR order by 1"), "7 30|8 65") << "what is typed stays";

    // Another code over that of a stored row isn't lost without a word.
    QTest::keyClick(form.get(), Qt::Key_V, Qt::AltModifier);
    QCoreApplication::processEvents();
    // Home goes to the first column, the person's code, which is part of what identifies the
    // stored row. One typed character is enough for the refusal to be explained.
    Tecla(Qt::Key_Home);
    Dito();
    Teclar("9");
    EXPECT_TRUE(Dito().starts_with("\"Vendedor\" não muda em uma linha gravada."));
}

// Disagreements are put to the user and he may go on, whereas data that changed behind his back
// are refused even after he says yes.
TEST_F(Balcao, SharesPlansAndPropertiesThatDontAgreeAreNamed)
{
    Planejar(0);
    Executar("update VENDAPARCELARECEBERCABGERAR set VALORPARCELAR = 500");
    Executar("update VENDAVENDEDOR set PARTICIPACAO = 30 where CODIGOPESSOAFIN = 8");
    auto &gerar = Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    EXPECT_EQ(Dito(), "Os planos de pagamento somam 500,00, e a venda é de 1.000,00.");
    // The plan of 500 gives four instalments of 125; with 25 in the last one they add up to 400.
    // The first answer declines, and nothing is stored.
    Mudar(gerar, 4, "ValorParcela", 25);
    respostas->Fila = {"Não"};
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "As parcelas somam 400,00, e o plano é de 500,00. Gravar assim?");
    // The list was made from a plan of 500. The yes to the question doesn't reach past the check
    // for changes, so the table stays empty.
    Executar("update VENDAPARCELARECEBERCABGERAR set VALORPARCELAR = 510"); // a colleague's
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().ends_with("|A venda 1 foi alterada depois de listada. Execute de novo."));
    EXPECT_EQ(Valor("select count(*) from VENDAPARCELARECEBER"), 0);

    // The sellers now have 50 % and 30 %. A transfer by those shares would leave a fifth of the
    // money with nobody, so none is listed.
    Parcela(1, 80);
    EXPECT_EQ(Grade(Rodar("TnVenDPGerarRepasseProprietario", {{"pCodigoVenda", 1}}), "ValorTotal"), "");
    EXPECT_TRUE(Dito().starts_with("Os vendedores da venda 1 somam 80,00 %, e não 100 %"));

    auto &venda = Mostrar("TnVenDMVenda");
    Incluir(venda, {{"DATAVENDA", Em(3, 1)}, {"VALORTOTALVENDA", 900}});
    respostas->Fila = {"Manter"};
    Incluir(*venda.GetDetalhes(0), {{"CODIGOIMOVEL", 1}, {"VALORVENDA", 900}});
    EXPECT_EQ(Dito(),
              "O imóvel 1 também está na venda 1, de 02/01/2025, que não foi cancelada.|"
              "O imóvel 1 foi vendido. Dar baixa nele, para que não seja mais oferecido?");
    EXPECT_EQ(Valor("select BAIXADO from IMOVEL where CODIGOIMOVEL = 1"), "0");
    CriarImovel(1, 2, 0);
    // This time the write-off is accepted, and the reason recorded is the one by which a later
    // cancellation recognizes a property written off for its sale.
    respostas->Fila = {"Baixar"};
    Incluir(*venda.GetDetalhes(0), {{"CODIGOIMOVEL", 2}, {"VALORVENDA", 1}});
    EXPECT_EQ(Valor("select TIPOMOTIVO from IMOVELBAIXA where CODIGOIMOVEL = 2"), 3) << Dito();

    Dito();
    // Property 1 is marked as written off, but sale 1 still stands. The cancellation of sale 2
    // must therefore offer property 2 alone, and the queued answer serves that one question.
    Executar("update IMOVEL set BAIXADO = '1' where CODIGOIMOVEL = 1"); // and still sold
    respostas->Fila = {"Reativar"};
    venda.nClientDataSet.Edit();
    venda.Campo("DATACANCELAMENTO") = Em(1, 4);
    venda.nClientDataSet.Post();
    EXPECT_TRUE(Dito().starts_with("A venda foi cancelada, e o imóvel 2 está baixado como vendido."));
    EXPECT_EQ(Linhas("select CODIGOIMOVEL, BAIXADO from IMOVEL order by CODIGOIMOVEL"), "1 1|2 0");

    // Two more ways for a sale to let go of a property: its row is deleted in the first pass, and
    // the whole sale in the second. Each pass sells and writes off property 2 again, because the
    // one before has reactivated it.
    for (const bool inteira : {false, true}) {
        Incluir(venda, {{"DATAVENDA", Em(3, 1)}, {"VALORTOTALVENDA", 900}});
        respostas->Fila = {"Baixar"};
        Incluir(*venda.GetDetalhes(0), {{"CODIGOIMOVEL", 2}, {"VALORVENDA", 1}});
        Dito();
        respostas->Fila = {"Reativar"};
        (inteira ? venda : *venda.GetDetalhes(0)).nClientDataSet.Delete();
        EXPECT_TRUE(Dito().starts_with(inteira ? "A venda foi excluída, e o imóvel 2" : "A venda mudou, e o imóvel 2"));
        EXPECT_EQ(Valor("select BAIXADO from IMOVEL where CODIGOIMOVEL = 2"), "0");
    }
}

// Property 1 gets into a second sale by a changed code and later by reopening a cancelled sale,
// rather than by a plain insertion.
TEST_F(Balcao, APropertyOfTwoSalesIsNamedHoweverItGotThere)
{
    const auto naVenda = [](int venda, int dia) {
        return QString("O imóvel 1 também está na venda %1, de 0%2/01/2025, que não foi cancelada.").arg(venda).arg(dia).toStdString();
    };
    Executar("update VENDA set TIPOVENDA = 0, TIPOOPERACAOIMOBILIARIO = 0");
    CriarImovel(1, 2, 0);
    auto &venda = Mostrar("TnVenDMVenda");
    Incluir(venda, {{"DATAVENDA", Em(3, 1)}, {"VALORTOTALVENDA", 900}, {"VALORTOTALCOMISSAO", 50}});
    TnDMClientDataSet &imoveis = *venda.GetDetalhes(0);
    // One answer is for the property that is added and one for the property that replaces it.
    respostas->Fila = {"Manter", "Manter"};
    Incluir(imoveis, {{"CODIGOIMOVEL", 2}, {"VALORVENDA", 900}});
    Dito();
    imoveis.nClientDataSet.Edit();
    imoveis.Campo("CODIGOIMOVEL") = 1;
    imoveis.nClientDataSet.Post();
    EXPECT_TRUE(Dito().starts_with(naVenda(1, 2)));

    // The commission of the sale is 50, so a payable one of 60 is named, and stays stored.
    Incluir(*venda.GetDetalhes(6), {{"CODIGOPESSOAFIN", 7}, {"VALORCOMISSAO", 60}, {"DATAVENCIMENTO", Em(1, 3)}});
    EXPECT_EQ(Dito(), "As comissões a pagar somam 60,00, e a da venda é de 50,00.");

    ASSERT_TRUE(venda.BuscarRegistro({1, 1}));
    TnClientDataSet &v = venda.nClientDataSet;
    // Cancelling sale 1 says nothing, as nobody has paid and no property is written off. Reopening
    // it names sale 2, of 3 January. The comparison is of the whole text, so an extra message in
    // either step would show.
    for (const Variant &cancelamento : {Variant(Em(1, 2)), Variant()})
        v.Edit(), v["DATACANCELAMENTO"] = cancelamento, v.Post();
    EXPECT_EQ(Dito(), naVenda(2, 3));
}

// The first attempt fails for want of an account and stores nothing. The account is then entered,
// and F4 in the same window succeeds without a new list, so it must be read at the moment of
// storing and not kept from before.
TEST_F(Balcao, AnAccountThatStoringAskedForCountsAtOnce)
{
    Parcela(1, 300);
    Executar("update PESSOAGRUPO set CODIGOCONTA = null");
    Rodar("TnVenDPReceberParcelas", {{"pData", Em(10, 2)}, {"pCodigoConta", Caixa}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().ends_with("Nada foi gravado."));
    Executar("update PESSOAGRUPO set CODIGOCONTA = ?", {Cliente});
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Caixas(), "1 51 -300|1 11 300");
}

TEST_F(Balcao, LaterInstalmentsMakeUpForAChangedOne)
{
    Planejar(3);
    // A separate module with the stored instalments is opened first. It has to show the four new
    // rows without being asked to refresh.
    const auto lista = ExigirDMNovo<TnDMClientDataSet>("TnVenDCVendaParcelaReceber");
    lista->nClientDataSetOpen();
    auto &gerar = Rodar("TnVenDPGerarParcelaReceberMult", {{"pCodigoVenda", 1}});
    Tecla(Qt::Key_Down);
    Teclar("\n300\n");
    Tecla(Qt::Key_Down);
    form->ConfirmarDigitacao();
    // With 250 and 300 taken, the remaining 450 of the 1,000 is shared by the last two, 225 each.
    // The earlier instalment isn't touched.
    EXPECT_EQ(Grade(gerar, "ValorTotalAReceber"), "250|300|225|225");
    // 250 and 751 would pass the 1,000 of the plan, with nothing left for the later ones.
    EXPECT_TRUE(Mudar(gerar, 2, "ValorTotal", 751).starts_with("Valor da parcela é inválido"));
    // After the first one falls to 150, the other 850 are spread in proportion to what they were:
    // 300, 225 and 225 of 750 become 340, 255 and 255.
    Mudar(gerar, 1, "ValorTotal", 150);
    EXPECT_EQ(Grade(gerar, "ValorTotal"), "150|340|255|255");
    // Fifteen days at 1 % a month are half a per cent: 1.70 on 340.
    Mudar(gerar, 2, "NroDias", 15);
    Mudar(gerar, 2, "PercJurosMes", 1);
    EXPECT_EQ(Grade(gerar, "ValorJuros"), "0|1.7|0|0");
    EXPECT_NE(Recusa([&] { gerar.nClientDataSet.Delete(); }), "");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Valor("select sum(VALOR) from VENDAPARCELARECEBER"), 1000);
    EXPECT_EQ(lista->nClientDataSet.RecordCount(), 4) << "the open list has them too";
    respostas->Fila = {"Sim"};
    // One instalment with a payment keeps the whole plan from being deleted. The other three stay
    // open, and the message points to the renegotiation.
    Executar("update VENDAPARCELARECEBER set SITUACAO = 2 where CODIGOPARCELA = 1");
    Tecla(Qt::Key_F8);
    EXPECT_EQ(Valor("select count(*) from VENDAPARCELARECEBER"), 4);
    EXPECT_TRUE(Dito().ends_with("Títulos excluídos: 0. Ficam em aberto 3, de planos que já têm pagamentos: para mudá-los, use "
                                 "\"Renegociar Venda\"."));
    Executar("update VENDAPARCELARECEBER set SITUACAO = 1");
    // Now no instalment is paid, but the owner has his part of the second one. That blocks the
    // deletion too, until the payment to him is cancelled; afterwards the unpaid transfer goes
    // away together with its instalment.
    Executar("insert into VENDAPARCELAREPASSE (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, VALORREPASSE, SITUACAODOC) "
             "values (1, 1, 2, 7, 250, 3)");
    Executar("insert into VENDAPARCELAREPASSEBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, CODIGOBAIXA, VALORBAIXA) "
             "values (1, 1, 2, 7, 1, 250)");
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    EXPECT_TRUE(Dito().ends_with("Cancele antes esses repasses, em \"Cancelar Recebimentos e Pagamentos\"."));
    Executar("delete from VENDAPARCELAREPASSEBAIXA");
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    EXPECT_EQ(Valor("select count(*) from VENDAPARCELARECEBER"), 0);
    EXPECT_TRUE(
        Dito().ends_with("Títulos excluídos: 4. Com eles saíram os repasses aos proprietários (1): depois das parcelas, gere-os de novo."));
}

// A plan of 1,000 with 250 paid is replaced for the open 750, then restored. The states tell the
// generations apart: 3 is paid, 1 is open and 4 is replaced by the renegotiation.
TEST_F(Balcao, ARenegotiationPutsAPlanInThePlaceOfWhatIsOpen)
{
    Planejar(0);
    Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    Tecla(Qt::Key_F4);
    Executar("update VENDAPARCELARECEBER set SITUACAO = 3 where CODIGOPARCELA = 1");
    Executar(
        "insert into VENDAPARCELARECEBERBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA, VALORBAIXA) values (1, 1, 1, 1, 250)");
    Dito();
    const auto planos = ExigirDMNovo<TnDMClientDataSet>("TnVenDMVendaParcelaReceberCabGerar");
    planos->nClientDataSetOpen();
    const TnValores escolha{{"pCodigoVenda", 1}, {"pQuantidade", 2}, {"pPrimeiroVencimento", Em(10, 6)}};
    // The three open instalments appear as one row, with the earliest due date and their sum.
    EXPECT_EQ(Linhas(Rodar("TnVenDPRenegociar", escolha).nClientDataSet, "PLANO;PARCELAS;VENCIMENTO;VALOR"),
              "Parcela (Seq. 1) 3 28/02/2025 750");
    Teclar(" ");
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().starts_with("A venda 1 tem um novo plano de pagamento, de 750,00."));
    EXPECT_EQ(planos->nClientDataSet.RecordCount(), 2) << "the sale's window shows it";
    // The paid instalment stays with the old plan, and the new one gives two of 375 from 10 June.
    // Together they still make 1,000, so no message about sums that disagree may follow.
    EXPECT_EQ(Linhas(Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}}).nClientDataSet, "SeqParcela;DataVcto;ValorParcela"),
              "1 31/01/2025 250|2 10/06/2025 375|2 10/07/2025 375");
    EXPECT_EQ(Dito(), "");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Linhas("select SITUACAO, sum(VALOR) from VENDAPARCELARECEBER group by 1"), "1 750|3 250|4 750");
    Dito();

    // Undoing is refused while the new plan has instalments, as they would be left without it.
    // Once they are deleted, the replaced ones become open again and the old plan has its 1,000
    // and no mark of a renegotiation.
    Rodar("TnVenDPRenegociar", escolha);
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    EXPECT_EQ(Dito(),
              "Desfazer a última renegociação da venda 1?|O novo plano já tem parcelas. Exclua-as primeiro, em \"Gerar Parcelas\" (F8).");
    Executar("delete from VENDAPARCELARECEBER where SITUACAO = 1");
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    EXPECT_EQ(Linhas("select SITUACAO, sum(VALOR) from VENDAPARCELARECEBER group by 1"), "1 750|3 250");
    EXPECT_EQ(Linhas("select SEQPARCELA, VALORPARCELAR, SEQNEGOCIACAO from VENDAPARCELARECEBERCABGERAR"), "1 1000 -");
}

TEST_F(Balcao, ANewPlanSaysThatItLeavesOutWhatTheDelayCosts)
{
    Planejar(0);
    Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    Tecla(Qt::Key_F4);
    // The delay is measured from the server's day, so the due dates are set relative to it. An
    // instalment due today isn't late; one due yesterday is.
    const TDateTime hoje = PegarDataServidor(true);
    for (const int atraso : {0, 1}) {
        Executar("update VENDAPARCELARECEBER set DATAVENCIMENTO = ? where SITUACAO = 1", {hoje - atraso});
        Rodar("TnVenDPRenegociar", {{"pCodigoVenda", 1}, {"pQuantidade", 2}, {"pPrimeiroVencimento", hoje + 20}});
        Dito();
        Teclar(" ");
        Tecla(Qt::Key_F4);
        const std::string dito = Dito();
        EXPECT_TRUE(dito.starts_with("A venda 1 tem um novo plano de pagamento, de 1.000,00.")) << dito;
        EXPECT_EQ(dito.ends_with(" Os juros e a multa pelo atraso das parcelas vencidas não estão no novo plano."), atraso == 1) << dito;
        // The instalments of the new plan are stored so that the second pass finds open ones to
        // move and renegotiate.
        Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
        Tecla(Qt::Key_F4);
        Dito();
    }
}

// A plan of type 7 stands for an amount that yields no instalments. It is named beside a plan that
// yields some and also alone, and the wording differs from that for a sale without any plan.
TEST_F(Balcao, APlanThatMakesNoInstalmentsIsNamed)
{
    const std::string aviso =
        "O plano \"Antecip/Outro Rcto\", de 200,00, não gera parcelas. Se este valor ainda não foi pago, exclua o plano na venda e inclua "
        "um de outro tipo.";
    Planejar(0);
    Executar("update VENDAPARCELARECEBERCABGERAR set VALORPARCELAR = 800");
    InsertRegistro("VENDAPARCELARECEBERCABGERAR",
                   "CODIGOESCRIT, CODIGOVENDA, TIPOPARCELA, SEQPARCELA, VALORPARCELAR, QTDPARCELA, PRIMEIROVENCIMENTO",
                   {1, 1, 7, 1, 200, 1, Em(31, 1)});
    // The four instalments come from the 800 of the other plan; the 200 appear in none of them.
    EXPECT_EQ(Grade(Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}}), "ValorParcela"), "200|200|200|200");
    EXPECT_EQ(Dito(), aviso);
    Executar("delete from VENDAPARCELARECEBERCABGERAR where TIPOPARCELA = 2");
    Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    EXPECT_EQ(Dito(), aviso) << "as the only one";
    Executar("delete from VENDAPARCELARECEBERCABGERAR");
    Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    EXPECT_EQ(Dito(), "Informe na venda o pagador e os planos de pagamento.");
}

TEST_F(Balcao, WhatIsOpenIsRenegotiatedWithoutItsInterestAndAtTheQuotationOfTheSale)
{
    // The currency is worth 5.50, while the sale was agreed at 5. The debt is renegotiated at the
    // old value, and the rise shows up in the instalments.
    Cotar(90, Em(1, 1), 5.5);
    const struct {
        int Sistema;
        double Juros;
        Variant Moeda;
        // After one payment Price leaves 1,000 - (256.28 - 10) = 753.72, and three instalments at
        // the same rate are again 256.28. SAC leaves 750, with 7.50, 5 and 2.50 of interest on
        // three times 250. In the currency 750 / 3 x 5.5 / 5 gives 275.
        const char *Divida, *Parcelas;
    } casos[] = {{2, 1, {}, "753.72", "256.28|256.28|256.28"}, {1, 1, {}, "750", "257.5|255|252.5"}, {0, 0, 90, "750", "275|275|275"}};
    for (const auto &caso : casos) {
        Executar("delete from VENDAPARCELARECEBER");
        Executar("delete from VENDAPARCELARECEBERCABGERAR");
        Planejar(caso.Sistema);
        Executar(
            "update VENDAPARCELARECEBERCABGERAR set TIPOACRESCIMO = 1, JUROSACRESCIMO = ?, CODIGOMOEDAPARCELA = ?, VALORCOTACAOMOEDAPARC = 5",
            {caso.Juros, caso.Moeda});
        Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
        Tecla(Qt::Key_F4);
        Executar("update VENDAPARCELARECEBER set SITUACAO = 3 where CODIGOPARCELA = 1");
        EXPECT_EQ(Grade(Rodar("TnVenDPRenegociar", {{"pCodigoVenda", 1}, {"pQuantidade", 3}, {"pPrimeiroVencimento", Em(10, 2)}}), "VALOR"),
                  caso.Divida);
        Teclar(" ");
        Tecla(Qt::Key_F4);
        Dito();
        const std::string parcelas = Grade(Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}}), "ValorParcela");
        // The first amount is that of the paid instalment of the old plan, so it is cut off before
        // the comparison.
        EXPECT_EQ(parcelas.substr(parcelas.find('|') + 1), caso.Parcelas) << "below the one that is paid";
        EXPECT_EQ(Dito().find("somam"), std::string::npos) << caso.Sistema;
        // The undo makes each case also show that a plan in any of the three forms can be taken
        // back.
        Rodar("TnVenDPRenegociar", {{"pCodigoVenda", 1}});
        respostas->Fila = {"Sim"};
        Tecla(Qt::Key_F8);
        EXPECT_TRUE(Dito().ends_with("A renegociação foi desfeita.")) << caso.Sistema;
    }
}

TEST_F(Balcao, ATypedInstalmentPaysOffMoreOfTheDebt)
{
    Planejar(1);
    Executar("update VENDAPARCELARECEBERCABGERAR set TIPOACRESCIMO = 1, JUROSACRESCIMO = 1");
    auto &gerar = Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    EXPECT_EQ(Grade(gerar, "ValorAmortizado ValorParcela"), "250 260|250 257.5|250 255|250 252.5");
    // The last instalment has 2.50 of interest, so 352.50 pays off 350 instead of 250. With the
    // first one paid, 250 + 250 + 350 = 850 is what remains, not the 750 of the original plan.
    Mudar(gerar, 4, "ValorParcela", 352.5);
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F4);
    Executar("update VENDAPARCELARECEBER set SITUACAO = 3 where CODIGOPARCELA = 1");
    EXPECT_EQ(Grade(Rodar("TnVenDPRenegociar", {{"pCodigoVenda", 1}, {"pQuantidade", 3}, {"pPrimeiroVencimento", Em(10, 2)}}), "VALOR"),
              "850");
}

TEST_F(Balcao, ALateBuyerOwesTheInterestOfTheMonthsThatHavePassed)
{
    // Nothing is paid here. SAC on 1,000 at 1 % bears 10 in the first month and 7.50 in the
    // second, and these are added to the debt as the first due date of the new plan moves on.
    Planejar(1);
    Executar("update VENDAPARCELARECEBERCABGERAR set TIPOACRESCIMO = 1, JUROSACRESCIMO = 1");
    Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    Tecla(Qt::Key_F4);
    // 10 of January and 7.5 of February; from then on the new instalments have it.
    for (const auto &[mes, divida] : {std::pair{2, "1010"}, {3, "1017.5"}})
        EXPECT_EQ(Grade(Rodar("TnVenDPRenegociar",
                              {{"pCodigoVenda", 1}, {"pQuantidade", 2}, {"pPrimeiroVencimento", Em(mes == 2 ? 28 : 31, mes)}}),
                        "VALOR"),
                  divida);
    // The list still open is the one for 31 March, so the debt that is renegotiated here is
    // 1,017.50. The sums of the plans must agree even though interest has gone into the new one.
    Teclar(" ");
    Tecla(Qt::Key_F4);
    Dito();
    Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    EXPECT_EQ(Dito().find("somam"), std::string::npos);
    Rodar("TnVenDPRenegociar", {{"pCodigoVenda", 1}, {"pPrimeiroVencimento", Em(1, 1)}});
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    EXPECT_TRUE(Dito().ends_with("A renegociação foi desfeita."));
}

TEST_F(Balcao, TheInterestOfAMissedMonthIsOwedWhateverItsLastDayIs)
{
    Financiar();
    // Two instalments are paid, so 118,000 is left and the one of 31 March is missed. A month from
    // then ends on 30 April, the last day of a shorter month: that day adds 1,180 and the day
    // before adds nothing.
    Executar("update VENDAPARCELARECEBER set SITUACAO = 3 where CODIGOPARCELA <= 2");
    EXPECT_EQ(Divida(Em(30, 4)), "119180");
    EXPECT_EQ(Divida(Em(29, 4)), "118000");

    // Every thirty days: 31/01, 02/03, 01/04.
    Executar("delete from VENDAPARCELARECEBER");
    // Counted by thirty days, the first two instalments were due before 1 April and none is paid
    // now. Their interest is 1,200 and 1,190, hence 122,390; a count by calendar months would not
    // fit these dates.
    Executar("update VENDAPARCELARECEBERCABGERAR set TIPOVENCIMENTOPARC = 1, PRAZOENTREPARCELA = 30");
    Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Divida(Em(1, 4)), "122390");
}

TEST_F(Balcao, AGracePeriodTakesNothingOffTheDebt)
{
    // A year of interest alone, which the last instalment makes up for.
    Financiar();
    // Twelve instalments become interest alone and the last one takes over the 12,000 they don't
    // pay off. The amortizations still add up to 107 x 1,000 + 13,000 = 120,000, so the debt is
    // the whole amount.
    Executar("update VENDAPARCELARECEBER set VALOR = VALORJUROS, VALORAMORTIZADO = 0 where CODIGOPARCELA <= 12");
    Executar("update VENDAPARCELARECEBER set VALOR = VALOR + 12000, VALORAMORTIZADO = 13000 where CODIGOPARCELA = 120");
    EXPECT_EQ(Divida(Em(10, 2)), "120000");

    // As it is typed, by SAC, and by SAC in a currency that has risen from 5 to 5.50 since the sale.
    Executar("update VENDA set VALORTOTALVENDA = 1000");
    Cotar(90, Em(1, 1), 5.5);
    // The typed amounts make the first instalment interest alone and give the last one twice the
    // amortization. In the currency both are 1.1 times as high: 10 becomes 11, and 502.50 becomes
    // 552.75.
    for (const auto &[moeda, juros, ultima] : {std::tuple{Variant(), 10.0, 502.5}, {Variant(90), 11.0, 552.75}}) {
        Executar("delete from VENDAPARCELARECEBER");
        Executar("delete from VENDAPARCELARECEBERCABGERAR");
        Planejar(1);
        Executar(
            "update VENDAPARCELARECEBERCABGERAR set TIPOACRESCIMO = 1, JUROSACRESCIMO = 1, CODIGOMOEDAPARCELA = ?, VALORCOTACAOMOEDAPARC = 5",
            {moeda});
        auto &gerar = Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
        Mudar(gerar, 1, "ValorParcela", juros);
        Mudar(gerar, 4, "ValorParcela", ultima);
        respostas->Fila = {"Sim"};
        Tecla(Qt::Key_F4);
        // The same four values are expected in both passes. The part that pays off the debt is
        // kept at the value of the sale, so the rise of the currency must not appear in it.
        EXPECT_EQ(Linhas("select VALORAMORTIZADO from VENDAPARCELARECEBER order by CODIGOPARCELA"), "0|250|250|500") << Dito();
        for (const auto &[dia, divida] : {std::pair{Em(28, 2), "1010"}, {Em(10, 2), "1000"}}) // a missed one still owes it
            EXPECT_EQ(Divida(dia), divida);
        Teclar(" ");
        Tecla(Qt::Key_F4);
        Dito();
        Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
        EXPECT_EQ(Dito().find("somam"), std::string::npos);
    }

    // Of several payments the interest isn't in the amount, though it may be as much: 1 % of 1000, in each of a hundred.
    Executar("delete from VENDAPARCELARECEBER");
    Executar("delete from VENDAPARCELARECEBERCABGERAR");
    Planejar(3);
    Parcela(1, 10);
    // The amount and the interest are both 10 and the amortization is 0. Subtracting the interest
    // would leave no debt, but with this system it comes on top of the amount, so the whole 10 is
    // owed.
    Executar("update VENDAPARCELARECEBER set SEQPARCELA = 1, TIPOPROCESSO = 2, VALORJUROS = 10, VALORAMORTIZADO = 0");
    EXPECT_EQ(Divida(Em(10, 2)), "10");
}

TEST_F(Balcao, ASaleThatWasCancelledBeforeItsDateIsStillCorrected)
{
    // The row is made inconsistent directly in the table, as the window would refuse it.
    Executar("update VENDA set DATACANCELAMENTO = dateadd(day, -1, DATAVENDA), VALORTOTALCOMISSAO = 5, TIPOVENDA = 0, "
             "TIPOOPERACAOIMOBILIARIO = 0");
    auto &venda = Mostrar("TnVenDMVenda");
    TnClientDataSet &v = venda.nClientDataSet;
    // The dates aren't touched, so their order isn't checked and the commission can be corrected.
    // Moving the date of the sale brings the check back, although the new date is still after the
    // cancellation by more than before.
    v.Edit(), v["VALORTOTALCOMISSAO"] = 6;
    EXPECT_EQ(Recusa([&] { v.Post(); }), "");
    EXPECT_EQ(Valor("select VALORTOTALCOMISSAO from VENDA"), 6);
    v.Edit(), v["DATAVENDA"] = v["DATAVENDA"].AsDateTime() + 1;
    EXPECT_EQ(Recusa([&] { v.Post(); }), "A venda não pode ser cancelada antes do dia em que foi feita.");
}

TEST_F(Balcao, MonthlyInstalmentsStayMonthlyAndPaidOwnersAreNotPaidAgain)
{
    Planejar(0);
    // The second plan has two instalments a year apart, beside the monthly ones of the first.
    // Together they are 1,200.
    InsertRegistro("VENDAPARCELARECEBERCABGERAR",
                   "CODIGOESCRIT, CODIGOVENDA, TIPOPARCELA, SEQPARCELA, VALORPARCELAR, QTDPARCELA, PRIMEIROVENCIMENTO, TIPOVENCIMENTOPARC, "
                   "PRAZOENTREPARCELA",
                   {1, 1, 1, 1, 200, 2, Em(1, 6), 1, 365});
    Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    Tecla(Qt::Key_F4);
    // The owner already has his part of an instalment that the buyer still owes. Replacing that
    // instalment would have him paid a second time, so the renegotiation is refused until the
    // transfer is open again.
    Executar("insert into VENDAPARCELAREPASSE (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, VALORREPASSE, SITUACAODOC) "
             "values (1, 1, 4, 7, 250, 3)");
    Rodar("TnVenDPRenegociar", {{"pCodigoVenda", 1}, {"pQuantidade", 2}, {"pPrimeiroVencimento", Em(10, 3)}});
    Tecla(Qt::Key_F6);
    Dito();
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().starts_with("O proprietário já recebeu a sua parte de parcelas em aberto (4)."));
    Executar("update VENDAPARCELAREPASSE set SITUACAODOC = 1");
    Tecla(Qt::Key_F4);
    // The new plan takes the monthly dates and not the 365 days. The dash stands for an empty
    // column, and the amount covers both old plans.
    EXPECT_EQ(Linhas("select TIPOVENCIMENTOPARC, VALORPARCELAR from VENDAPARCELARECEBERCABGERAR where SEQNEGOCIACAO is null"), "- 1200")
        << Dito();
}

TEST_F(Balcao, AFallenIndexNeedsNoAccountForDiscounts)
{
    // The adjustment is negative, so the buyer pays 990.50 of 1,000. The 9.50 go to the account
    // for adjustments when there is one, and otherwise to the buyer's account 51; the empty
    // account for discounts must not stop the payment. Each pass makes one transaction, so its
    // number equals that of the instalment.
    for (int parcela = 0; const auto &[reajustes, conta] : {std::pair{33, 33}, {0, 51}}) {
        Parcela(++parcela, 1000);
        Executar("update VENDAPARCELARECEBER set VALORACRESCIMOCONTRATUAL = -9.5");
        Executar("update FPRCFGVENDA set CONTADESCONTOPARCCRED = null, CONTAACRESCCONTRPARCCRED = ?", {reajustes});
        Rodar("TnVenDPReceberParcelas", {{"pData", Em(10, 2)}, {"pCodigoConta", Caixa}});
        Tecla(Qt::Key_F6);
        Tecla(Qt::Key_F4);
        EXPECT_TRUE(Caixas().ends_with(QString("%1 51 -1000|%1 %2 9.5|%1 11 990.5").arg(parcela).arg(conta).toStdString()))
            << Caixas() << Dito();
    }
}

// First a sale gets four instalments of 250, their transfers and one receipt. Then its rows are
// changed one by one, and the messages must name what no longer agrees and be silent about columns
// that don't matter.
TEST_F(Balcao, WhatAChangedSaleLeavesBehindIsNamed)
{
    Executar("update VENDA set TIPOVENDA = 0, TIPOOPERACAOIMOBILIARIO = 0");
    Planejar(0);
    Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    Tecla(Qt::Key_F4);
    Rodar("TnVenDPGerarRepasseProprietario", {{"pCodigoVenda", 1}});
    Tecla(Qt::Key_F4);
    Rodar("TnVenDPReceberParcelas", {{"pVencimento", Em(31, 1)}, {"pData", Em(31, 1)}, {"pCodigoConta", Caixa}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    Dito();

    Executar("update VENDAPARCELARECEBERCABGERAR set TIPOVENCIMENTOPARC = 0, TIPODOCUMENTO = 0, TIPOACRESCIMO = 1, TIPOREAJUSTE = 0, "
             "MONTANTEREAJUSTE = 0");
    auto &venda = Mostrar("TnVenDMVenda");
    TnClientDataSet &vendedores = venda.GetDetalhes(1)->nClientDataSet;
    // The person in charge has no part in the split, so changing him is silent. The row is located
    // anew in each pass.
    for (const auto &[coluna, valor, avisa] :
         {std::tuple{"RESPONSAVEL", Variant("1"), false}, {"PARTICIPACAO", Variant(40), true}, {"CODIGOPESSOAFIN", Variant(9), true}}) {
        vendedores.Locate("CODIGOPESSOAFIN", 8);
        vendedores.Edit(), vendedores[coluna] = valor, vendedores.Post();
        EXPECT_EQ(Dito().starts_with("Esta venda já tem repasses gravados"), avisa) << coluna;
    }
    TnClientDataSet &planos = venda.GetDetalhes(4)->nClientDataSet;
    // A fine is read from the plan when someone pays late, so stored instalments aren't out of
    // date. Their number is another matter.
    for (const auto &[coluna, avisa] : {std::pair{"MULTAACRESCIMO", false}, {"QTDPARCELA", true}}) {
        planos.Edit(), planos[coluna] = planos[coluna].AsInteger() + 1, planos.Post();
        EXPECT_EQ(Dito().starts_with("Este plano já tem parcelas gravadas, que ficam como estavam."), avisa) << coluna;
    }
    EXPECT_EQ(Recusa([&] { planos.Delete(); }), "Este plano já tem parcelas gravadas. Exclua-as antes, em \"Gerar Parcelas\" (F8).");

    TnClientDataSet &sistema = venda.GetDetalhes(3)->nClientDataSet;
    // From here on the sale is under SAC, where interest is part of the instalments. That is why a
    // change of the rate, which would have been silent before, is now named.
    sistema.Edit(), sistema["TIPOPARCELAMENTO"] = 1, sistema.Post();
    EXPECT_TRUE(Dito().starts_with("Esta venda já tem parcelas gravadas, que ficam como estavam."));
    planos.Edit(), planos["JUROSACRESCIMO"] = 2, planos.Post();
    EXPECT_TRUE(Dito().starts_with("Este plano já tem parcelas gravadas")) << "which bear its interest now";

    TnClientDataSet &v = venda.nClientDataSet;
    Executar(
        "insert into VENDACOMISSAORECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC, VALOR, SITUACAODOC) values (1, 1, 1, 400, 1)");
    // The stored commission to receive is 400. It disagrees with 300 and agrees again when the
    // sale has 400; the empty text in the table means that no message at all may come.
    for (const auto &[coluna, valor, dito] :
         {std::tuple{"VALORTOTALCOMISSAO", 300, "As comissões a receber gravadas somam 400,00, e a da venda é de 300,00."},
          {"VALORTOTALCOMISSAO", 400, ""},
          {"VALORTOTALVENDA", 1200, "Esta venda já tem parcelas gravadas"}}) {
        v.Edit(), v[coluna] = valor, v.Post();
        const std::string avisos = Dito();
        EXPECT_TRUE(*dito ? avisos.starts_with(dito) : avisos.empty()) << coluna << valor << avisos;
    }
    // 1 January is before the sale. The refused row stays in editing, so a valid day is put in and
    // posted without a new Edit.
    v.Edit();
    v["DATACANCELAMENTO"] = Em(1, 1);
    EXPECT_EQ(Recusa([&] { v.Post(); }), "A venda não pode ser cancelada antes do dia em que foi feita.");
    v["DATACANCELAMENTO"] = Em(1, 2);
    v.Post();
    // One instalment of 250 was received and its two transfers of 125 are still open. The
    // transfers of the unpaid instalments were cancelled too, but aren't in this sum.
    EXPECT_TRUE(
        Dito().starts_with("O comprador já pagou 250,00 desta venda. Foram cancelados os repasses em aberto dessas parcelas, de 250,00."));

    Vender(2);
    Executar("update VENDA set TIPOVENDA = 0, TIPOOPERACAOIMOBILIARIO = 0");
    Parcela(1, 300, Em(10, 2), 1, 2);
    // The reverse case: the owner got 150 and the buyer has paid nothing, so the message is about
    // the money that has to come back from the owner.
    Executar("insert into VENDAPARCELAREPASSE (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, VALORREPASSE, SITUACAODOC) "
             "values (1, 2, 1, 7, 150, 3)");
    Executar("insert into VENDAPARCELAREPASSEBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, CODIGOBAIXA, VALORBAIXA) "
             "values (1, 2, 1, 7, 1, 150)");
    ASSERT_TRUE(venda.BuscarRegistro({1, 2}));
    v.Edit(), v["DATACANCELAMENTO"] = Em(1, 2), v.Post();
    EXPECT_TRUE(Dito().starts_with("O comprador não pagou nada desta venda, mas os proprietários já receberam 150,00"));
}

TEST_F(Balcao, AFallenIndexIsADiscountAndARisenCurrencyGoesToTheOwners)
{
    Executar("update FPRCFGVENDA set CONTADESCONTOPARCCRED = 55");
    Parcela(1, 1000);
    // A fallen index is stored as a negative adjustment. The window shows it as a discount of 9.50
    // with no increase, and a negative increase typed by hand is refused on storing.
    Executar("update VENDAPARCELARECEBER set VALORACRESCIMOCONTRATUAL = -9.5");
    const TnValores pagamento{{"pData", Em(10, 2)}, {"pCodigoConta", Caixa}};
    auto &receber = Rodar("TnVenDPReceberParcelas", pagamento);
    EXPECT_EQ(Grade(receber, "Nominal Acrescimo Desconto ValorTotal"), "1000 0 9.5 990.5");
    Tecla(Qt::Key_F6);
    Mudar(receber, 1, "Acrescimo", -9.5);
    Dito();
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().ends_with("não pode ser negativo. O que se paga a menos é um desconto."));
    Mudar(receber, 1, "Acrescimo", 0);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Caixas(), "1 51 -1000|1 55 9.5|1 11 990.5") << Dito();

    Cotar(90, Em(1, 2), 5.5);
    Parcela(2, 300);
    // 300 at a quotation of 5 are 330 at 5.50. The transfer is stored before the payment and lacks
    // the rise of 30, so the receipt names it.
    Executar("update VENDAPARCELARECEBER set CODIGOMOEDA = 90, VALORCOTACAOMOEDA = 5 where CODIGOPARCELA = 2");
    Rodar("TnVenDPGerarRepasseProprietario", {{"pCodigoVenda", 1}});
    Tecla(Qt::Key_F4);
    Rodar("TnVenDPReceberParcelas", pagamento);
    Tecla(Qt::Key_F6);
    Dito();
    Tecla(Qt::Key_F4);
    EXPECT_NE(Dito().find("O repasse da parcela 2 da venda 1 já estava gravado, sem os 30,00 de variação da moeda."), std::string::npos);
    // Generated after the payments, the transfers follow what came in: 990.50 gives 495.25 to each
    // owner, and 330 gives 165.
    Executar("delete from VENDAPARCELAREPASSE");
    EXPECT_EQ(Grade(Rodar("TnVenDPGerarRepasseProprietario", {{"pCodigoVenda", 1}}), "ValorTotal"), "495.25|495.25|165|165");
}

TEST_F(Balcao, WhatATypedAdjustmentAddsToAnInstalmentIsOwed)
{
    Planejar(0);
    Executar("update VENDAPARCELARECEBERCABGERAR set TIPOACRESCIMO = 1, JUROSACRESCIMO = 1, MULTAACRESCIMO = 2, TIPOREAJUSTE = 1, "
             "MONTANTEREAJUSTE = 1, PERCENTUALREAJUSTE = 4, DATAINICIOREAJUSTE = '2025-04-01'");
    auto &gerar = Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
    // The adjustment of 4 % starts on 1 April and reaches the last instalment: 10 on 250. The 50
    // typed into the first one is added by hand, outside that rule.
    EXPECT_EQ(Grade(gerar, "ValorReajuste"), "0|0|0|10");
    Mudar(gerar, 1, "ValorReajuste", 50);
    Tecla(Qt::Key_F4);
    Dito();
    // Interest and fine are taken on the adjusted amount: 1 % and 2 % of 300 are 3 and 6.
    EXPECT_EQ(Grade(Rodar("TnVenDPReceberParcelas", {{"pVencimento", Em(31, 1)}, {"pData", Em(5, 3)}, {"pCodigoConta", Caixa}}),
                    "Nominal Acrescimo Juros Multa ValorTotal"),
              "250 50 3 6 309");

    // The debt is kept apart from the adjustments, 50 and 10, so that the new plan can spread
    // both: two instalments of 500 with 30 each.
    EXPECT_EQ(
        Grade(Rodar("TnVenDPRenegociar", {{"pCodigoVenda", 1}, {"pQuantidade", 2}, {"pPrimeiroVencimento", Em(10, 3)}}), "VALOR REAJUSTE"),
        "1000 60");
    Teclar(" ");
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().starts_with("A venda 1 tem um novo plano de pagamento, de 1.000,00 mais 60,00 de reajuste."));
    EXPECT_EQ(Grade(Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}}), "ValorParcela ValorReajuste"), "500 30|500 30");

    Tecla(Qt::Key_F4);
    // The same with a negative adjustment: twice -25 are 50 less, and the new plan splits them
    // again.
    Executar("update VENDAPARCELARECEBER set VALORACRESCIMOCONTRATUAL = -25 where SITUACAO = 1"); // less than the notes once said
    Rodar("TnVenDPRenegociar", {{"pCodigoVenda", 1}});
    Teclar(" ");
    Dito();
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().starts_with("A venda 1 tem um novo plano de pagamento, de 1.000,00 menos 50,00 de reajuste."));
    EXPECT_EQ(Grade(Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}}), "ValorParcela ValorReajuste"), "500 -25|500 -25");
}

TEST_F(Balcao, AFeeAboveTheTransferHasToBeLowered)
{
    // A fee in per cent is reckoned on the sale of 1,000 and not on the instalment of 80: 5 % is
    // 50, taken from both transfers. The message is there because the fee would be taken twice.
    Parcela(1, 80);
    Rodar("TnVenDPGerarRepasseProprietario", {{"pTipoTaxaAdmin", 1}, {"pValorTaxaAdmin", 5}});
    EXPECT_TRUE(Dito().starts_with("A taxa em percentual é calculada sobre a venda inteira, em cada repasse: nestes 2, soma 100,00."));
    auto &repassar = Rodar("TnVenDPGerarRepasseProprietario", {{"pCodigoPessoaFin", "7"}, {"pTipoTaxaAdmin", 1}, {"pValorTaxaAdmin", 5}});
    // The owner's part of 40 can't bear a fee of 50, and the row is listed with -10 so that it can
    // be seen and lowered. A fee equal to the part is accepted in the cell.
    EXPECT_EQ(Grade(repassar, "ValorRepasse TaxaAdmin ValorTotal"), "40 50 -10") << Dito();
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Confira o vencimento e o valor da parcela 1 da venda 1.");
    EXPECT_EQ(Mudar(repassar, 1, "TaxaAdmin", 40), "");
    Mudar(repassar, 1, "TaxaAdmin", 4);
    // After the increase the listed amount is out of date and storing is refused. Once it is taken
    // back, the same list can be stored without being run again: what counts is the amount, not
    // that the row was touched. The character at position 6 is the sign.
    for (const char *mudanca : {"VALOR + 10", "VALOR - 10"}) { // a colleague's, taken back afterwards
        Executar(QString("update VENDAPARCELARECEBER set VALOR = %1").arg(mudanca));
        if (mudanca[6] == '+') {
            Tecla(Qt::Key_F4);
            EXPECT_EQ(Dito(), "A venda 1 foi alterada depois de listada. Execute de novo.");
        }
    }
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Linhas("select VALORREPASSE from VENDAPARCELAREPASSE"), "36");

    Dito();
    Vender(2);
    Parcela(1, 80, Em(10, 2), 1, 2);
    // Person 8 has one transfer in each of two sales, so 2 % of 1,000 is taken once in each and
    // there is nothing to warn about.
    auto &umDeCada = Rodar("TnVenDPGerarRepasseProprietario", {{"pCodigoPessoaFin", "8"}, {"pTipoTaxaAdmin", 1}, {"pValorTaxaAdmin", 2}});
    EXPECT_EQ(Grade(umDeCada, "CodigoVenda TaxaAdmin"), "1 20|2 20");
    EXPECT_EQ(Dito(), "") << "each sale's fee is taken once";
}

TEST_F(Balcao, CommissionsComeInAndGoOut)
{
    auto &gerar = Rodar("TnVenDPGerarComissaoReceber", {{"pCodigoVenda", 1}, {"pQuantidade", 4}, {"pPrimeiroVencimento", Em(10, 2)}});
    // The commission of 400 starts as four times 100. Lowering the second to 70 leaves 230 for the
    // last two, 115 each. The last one has none after it that could make up for a change, so its
    // 116 just stands.
    Mudar(gerar, 2, "ValorTotal", 70);
    Mudar(gerar, 4, "ValorTotal", 116);
    EXPECT_EQ(Grade(gerar, "ValorTotal"), "100|70|115|116");
    Tecla(Qt::Key_F4);
    Dito();
    const TnValores pagamento{{"pVencimento", Em(10, 3)}, {"pData", Em(10, 3)}, {"pCodigoConta", Caixa}};
    Rodar("TnVenDPRecebimentoComissao", pagamento);
    Tecla(Qt::Key_F6);
    // Another station settles the first commission after both due ones were listed and marked. The
    // whole payment is refused, and the new list has the second one alone, with its 70.
    Executar("update VENDACOMISSAORECEBER set SITUACAODOC = 3 where CODIGOCOMISSAOREC = 1");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "A venda 1 foi alterada depois de listada. Execute de novo.");
    Rodar("TnVenDPRecebimentoComissao", pagamento);
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);

    Executar("insert into VENDACOMISSAOPAGAR values (1, 1, 1, 40, 1, 7, '2025-03-01', 2)");
    const auto naVenda = ExigirDMNovo<TnDMClientDataSet>("TnVenDMVendaComissaoPagar");
    naVenda->nClientDataSetOpen();
    auto &pagar = Rodar("TnVenDPPagamentoComissao", pagamento);
    EXPECT_EQ(Linhas(pagar.nClientDataSet, "SituacaoRec;NomeProprietario"), "Quitado Ana, Beto");
    Tecla(Qt::Key_F6);
    // A fine needs an account that isn't configured. The payment is refused as a whole, with no
    // payment row left behind, and goes through once the fine is removed.
    Mudar(pagar, 1, "Multa", 1); // without an account
    Dito();
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().ends_with("Nada foi gravado."));
    EXPECT_EQ(Valor("select count(*) from VENDACOMISSAOPAGARBAIXA"), 0);
    Mudar(pagar, 1, "Multa", 0);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Caixas(), "1 54 -70|1 11 70|2 53 40|2 11 -40");
    EXPECT_EQ(naVenda->Campo("SITUACAODOC").AsInteger(), 3) << "the open sale shows that it is paid";

    TnDMClientDataSet &aPagar = *Mostrar("TnVenDMVenda").GetDetalhes(6);
    // A paid commission locks the person it was paid to, and an open one leaves the field
    // editable. The state is changed in the table, so the detail has to be read again before it is
    // edited.
    for (const int situacao : {3, 1}) {
        Executar("update VENDACOMISSAOPAGAR set SITUACAODOC = ?", {situacao});
        aPagar.Refresh();
        aPagar.nClientDataSet.Edit();
        EXPECT_EQ(aPagar.EdEnabledField("CODIGOPESSOAFIN"), situacao == 1) << "who was paid stays so";
        aPagar.nClientDataSet.Cancel();
    }
}

// The cheque's data are asked for in a window that waits for the user. If a transaction were open
// meanwhile, its locks would hold up other stations for as long as he types.
TEST_F(Balcao, ChequesAreKeyedBeforeAnythingIsLockedAndACurrencyAddsItsRise)
{
    struct Caixeiro : TnRespostas {
        // Stands in for the user at the cheque window: it checks that no transaction is open,
        // enters a number and a bank and stores the row. The amount isn't entered, so the one
        // checked at the end comes from the payment itself.
        bool ShowModal(TnDM &modulo) override
        {
            EXPECT_FALSE(nDMConexao.InTransaction());
            auto &janela = dynamic_cast<TnDMPowerParamTab &>(modulo);
            janela.nClientDataSet.Append();
            janela.nClientDataSet["NUMEROCHEQUE"] = "77";
            janela.nClientDataSet["CODIGOBANCO"] = Valor("select min(CODIGOBANCO) from BANCO");
            janela.GravarPeloUsuario();
            return true;
        }
    } caixeiro;
    Cotar(90, Em(1, 2), 5.5);
    Parcela(1, 300);
    Executar("update VENDAPARCELARECEBER set CODIGOMOEDA = 90, VALORCOTACAOMOEDA = 5, VALORACRESCIMOCONTRATUAL = 7");
    Rodar("TnVenDPReceberParcelas", {{"pData", Em(10, 2)}, {"pCodigoConta", Cheques}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    // 300 at 5 are 330 at 5.50, and the adjustment of 7 is posted on its own. The cheque is for
    // the sum of both, 337.
    EXPECT_EQ(Caixas(), "1 51 -330|1 55 -7|1 56 337");
    EXPECT_EQ(Linhas("select NUMEROCHEQUE, VALOR from FPRCHEQUE"), "77 337");
}

}
