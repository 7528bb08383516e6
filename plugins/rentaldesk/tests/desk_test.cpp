/*
 * Drives the rental windows the way a clerk does and checks what they say, show and store. A test
 * prepares contracts with the fixture's helpers or through the data modules, opens a module with
 * Mostrar or Rodar, and sends keys to whatever has the focus. Dialogs take their answers from
 * respostas->Fila, so an answer has to be queued before the key that raises the question. Dito
 * hands over the messages told since its last call, which is why it is also called just to discard
 * them. Grade reads the rows of a list and Linhas the database, so that the two can be compared.
 */
#include "../../../realtybase/rentals/tests/nLocacaoDeTeste.h"
#include "nCampoNaTela.h"
#include "nDesenhoPagina.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nFraControle.h"
#include "nFrmVisual.h"
#include "nImpressao.h"
#include "nPessoaNoBalcao.h"
#include "nPrepararDM.h"
#include "nProjeto.h"
#include "nSelecao.h"
#include "nViradaDoDia.h"
#include <QPainter>
#include <QTabWidget>
#include <QTest>

namespace {

class Balcao : public PessoaNoBalcao<Locacao> {
protected:
    void SetUp() override
    {
        PessoaNoBalcao::SetUp();
        AbrirPacotes({"realtydict", "realtydesk", "realtyparties", "realtyaddress", "paydesk", "rentaldesk"});
    }
    // Proposes the receipts of March and saves them with F4. Reading the message also clears it,
    // so that a test's next Dito starts with what the test itself causes. Only its beginning is
    // compared, because the number of receipts differs. The assertion ends this helper, not the
    // test that calls it.
    void Emitir()
    {
        Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}});
        Tecla(Qt::Key_F4);
        ASSERT_TRUE(Dito().starts_with("Recibos gravados"));
    }
};

TEST_F(Balcao, FromAnEmptyDatabaseToAPrintedReceipt)
{
    // Everything as a new office enters it.
    const auto eventos = ExecutarSQL("select DSEVENTO, CODIGOEVENTO, INQUILINO, PROPRIETARIO, IRRF from EVENTO order by CODIGOEVENTO");
    // The events were read just before, because this deletes them. They are entered again below
    // with the same codes, which the constants in the settings, such as Aluguel and Taxa, rely on.
    for (const QString tabela : {"EMPRESACONFIGURACAO", "EVENTO", "FPRCONTA", "ESCRITORIO", "PESSOAFINANCEIRO"})
        Executar("delete from " + tabela);
    Selecao().LimparSelecao();
    for (const auto &[codigo, nome, tipo, inscricao] :
         {std::tuple{1, "Imobiliária Sol", 2, "11.222.333/0001-81"}, {5, "Ivo", 1, "529.982.247-25"}, {7, "Ana", 1, "111.444.777-35"}})
        Incluir(Mostrar("TnMobDMPESSOA"),
                {{"CODIGOPESSOAFIN", codigo}, {"TIPOINSCFEDERAL", tipo}, {"INSCFEDERAL", inscricao}, {"NOME", nome}});
    Incluir(Mostrar("TnMobDMEMPRESA"), {{"CODIGOESCRIT", 1}});
    Selecao().SetParam("CODIGOESCRIT", 1);
    TnClientDataSet &opcoes = Mostrar("TnMobDMOPCAOSISTEMA").nClientDataSet;
    opcoes.Edit();
    opcoes["MASCEVENTO"] = "9.99";
    opcoes["SUGESTAOVALORESPAGAMENTO"] = 1;
    for (const char *taxa : {"VENPARCELATAXAMULTA", "VENPARCELATAXAJURO"})
        opcoes[taxa] = 0;
    opcoes.Post();
    auto &evento = Mostrar("TnMobDMEVENTO");
    Incluir(evento,
            {{"CODIGOEVENTO", 100}, {"TIPOCLASSIFICACAO", zIriTipos::tcSintetico}, {"CLASSIFICACAO", "1"}, {"DSEVENTO", "Locação"}});
    // The records hang below the heading entered above by their classification: record 3 becomes
    // 1.03. The mask 9.99 leaves two digits for the second part, so the pattern holds for up to
    // nine events.
    eventos->ForEach([&] {
        TnValores valores{
            {"TIPOCLASSIFICACAO", zIriTipos::tcAnalitico}, {"CLASSIFICACAO", QString("1.0%1").arg(eventos->RecNo())}, {"IMOBILIARIA", 0}};
        for (const char *campo : {"DSEVENTO", "CODIGOEVENTO", "INQUILINO", "PROPRIETARIO", "IRRF"})
            valores.emplace_back(campo, (*eventos)[campo].AsVariant());
        Incluir(evento, valores);
    });
    Incluir(Mostrar("TnMobDMEMPRESACONFIGURACAO"),
            {{"CODIGOEVENTOPROP", Repasse},
             {"CODIGOEVENTOINQUI", Aluguel},
             {"CODIGOEVENTOBONIF", Bonus},
             {"CODIGOEVENTOADMIN", Taxa},
             {"CODIGOEVENTOIRRF", Irrf},
             {"CODIGOEVENTORESCCONT", Rescisao},
             {"DATAVCTOIMOVEL", 1},
             {"COBRANCATAXAADM", 0},
             {"DIASOPCAO", "1"},
             {"COBRANCATAXAADMPROG", 0},
             {"CALCULOJUROMULTALOC", 0},
             {"TAXAMULTAPADRAO", 0},
             {"TAXAJUROPADRAO", 0},
             {"TARIFABANCARIAPADRAO", 0}});

    Incluir(Mostrar("TnMobDMMUNICIPIO"), {{"SIGLAESTADO", "SC"}, {"NOMEMUNIC", "Blumenau"}});
    Incluir(Mostrar("TnMobDMBairro"), {{"NOMEBAIRRO", "Centro"}});
    Incluir(Mostrar("TnMobDMTIPOLOGRADORO"), {{"DSTIPOLOGRADORO", "Rua"}});
    Incluir(Mostrar("TnMobDMLOGRADORO"), {{"NOMELOGRADORO", "XV de Novembro"}});
    Incluir(Mostrar("TnMobDMENDERECO"), {{"CODIGOMUNICIPIO", 1}, {"CODIGOBAIRRO", 1}, {"CODIGOTIPOLOGRADORO", 1}, {"CODIGOLOGRADORO", 1}});
    Incluir(Mostrar("TnMobDMMUNICIPIO"), {{"SIGLAESTADO", "SC"}, {"NOMEMUNIC", "Ilhota"}});
    TnDMClientDataSet &ilhota = Mostrar("TnMobDMENDERECO");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    // The city is typed by number and the district by name. The only address with this district is
    // in the other city, so the lookup must bring district 1 without putting the city back to 1.
    Teclar("2\nCentro\n");
    EXPECT_EQ(ilhota.Campo("CODIGOBAIRRO").AsInteger(), 1);
    EXPECT_EQ(ilhota.Campo("CODIGOMUNICIPIO").AsInteger(), 2) << "so far only Blumenau has the district";
    ilhota.nClientDataSet.Cancel();
    Incluir(Mostrar("TnMobDMTPIMOVEL"), {{"DSTPIMOVEL", "Casa"}, {"TIPOIMOVEL", 0}});
    // The second property gets no owner here. The run further down names it, leaves it out and
    // still proposes the first.
    for (const char *numero : {"10", "12"})
        Incluir(Mostrar("TnMobDMIMOVEL"), {{"CODIGOTPIMOVEL", 1}, {"CODIGOENDERECO", 1}, {"NRENDERECO", numero}, {"NEGOCIACAO", 1}});
    auto &imoveis = Mostrar("TnMobDMIMOVEL");
    ASSERT_TRUE(imoveis.nClientDataSet.Locate("CODIGOIMOVEL", 1));
    int aba = 0;
    while (imoveis.GetDetalhes(aba)->ClassName().compare("TnMobDMIMOVELPESSOAProp", Qt::CaseInsensitive) != 0)
        ++aba;
    Incluir(*imoveis.GetDetalhes(aba), {{"CODIGOPESSOAFIN", 7}, {"PORCENTAGEM", 100}});
    auto &contrato = Mostrar("TnLocDMCONTRATO");
    Incluir(contrato, {{"CODIGOIMOVEL", 1}, {"CODIGOPESSOAFIN", 5}});
    Incluir(*contrato.GetDetalhes(0),
            {{"DTVIGINI", Dia(11, 3)}, {"DTVIGFIM", Dia(31, 12)}, {"VLRALUGUEL", 4500}, {"VLRBONIFICACAO", 150}, {"PERCMULTA", 10}});
    TnClientDataSet &dias = contrato.GetDetalhes(1)->nClientDataSet;
    ASSERT_EQ(dias.RecordCount(), 1);
    dias.Edit();
    dias["IRRF"] = "1";
    dias.Post();
    Incluir(*contrato.GetDetalhes(2), {{"CODIGOEVENTO", Conserto}, {"REGRACALCULO", "vlrEvento(7) * 0.1"}});
    auto &tabela = Mostrar("TnLocDMIRRF");
    Incluir(tabela, {{"VALORIGNORADO", 10}});
    // From 2000.01 on there is no end. The third bracket, 1900 to 1950, lies within 0 to 2000 and
    // is refused when it is posted, so its row is still open and has to be cancelled.
    Incluir(*tabela.GetDetalhes(0), {{"VALORINICIAL", 0}, {"VALORFINAL", 2000}, {"ALIQUOTA", 0}});
    Incluir(*tabela.GetDetalhes(0), {{"VALORINICIAL", 2000.01}, {"ALIQUOTA", 15}, {"DESCONTO", 300}});
    EXPECT_THROW(Incluir(*tabela.GetDetalhes(0), {{"VALORINICIAL", 1900}, {"VALORFINAL", 1950}, {"ALIQUOTA", 7.5}}), EnField);
    tabela.GetDetalhes(0)->nClientDataSet.Cancel();
    auto &fixos = Mostrar("TnLocDMLCTOFIXO");
    // Property, month, event and amount go in by keyboard: event 7 with 40 for March. The save key
    // goes to the focused widget itself, as from a person who is still in a cell.
    Teclar("1\n032025\n7\n40\n");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_S, Qt::ControlModifier);
    EXPECT_FALSE(fixos.nClientDataSet.Editando());
    Incluir(fixos, {{"CODIGOIMOVEL", 1}, {"DTREFERENCIA", Marco}, {"CODIGOEVENTO", Conserto}, {"VLREVENTO", 9}, {"LCTOINQUI", 0}});
    EXPECT_EQ(Linhas("select SEQ, DTREFERENCIA, VLREVENTO, LCTOINQUI from LCTOFIXO order by SEQ"), "1 01/03/2025 40 1|2 01/03/2025 9 0");
    Incluir(Mostrar("TnLocDMLCTOPROGRAMADO"),
            {{"CODIGOIMOVEL", 1}, {"DTINICIO", Marco}, {"DTFIM", Marco}, {"VLREVENTO", 300}, {"EVINQUILINO", Condominio}});
    EXPECT_EQ(Dito(), "");

    auto &gerar = Mostrar<TnDMPowerParamTab>("TnLocDPGerarRecibos");
    Teclar("032025\n");
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Dito(), "O imóvel 2 não tem proprietário: nada foi lançado para ele.");
    EXPECT_EQ(Valor("select count(*) from RECIBO"), 0);
    respostas->Fila = {""};
    Tecla(Qt::Key_Return);
    EXPECT_EQ(Dito(), "Lançamentos do Imóvel 1");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Recibos gravados: 1.");
    // 20 of 30 days make 3000 of the rent of 4500 and 100 of the bonus of 150. The tax is 15
    // percent of 2900 less 300, so 135. With the fixed 40 and 200 of the programmed 300 the tenant
    // owes 3105. The owner gets 3000 + 40 - 100 - 135 - 9 - 4 = 2792, where 4 is the calculated
    // tenth of the 40.
    EXPECT_EQ(Grade(gerar, "CODIGORECIBO VLRALUGUEL VLREPASSE"), "1 3105 2792");
    EXPECT_EQ(Linhas("select CODIGOPESSOAFIN, VLR from TITULOS"), "7 2792");

    TnRelatoriosMostrados mostrados;
    Tecla(Qt::Key_F6, Qt::ControlModifier);
    ASSERT_EQ(mostrados.Relatorios.size(), 1u) << Dito();
    ASSERT_EQ(mostrados.Relatorios[0].Paginas.size(), 1u);
    QString pagina;
    for (const auto &texto : mostrados.Relatorios[0].Paginas[0].Textos)
        pagina += texto.Texto + u'|';
    // The two totals differ by the bonus: 3105 on the due day, 3005 when paid by the 5th. The
    // texts are joined with bars, so that a label and its amount are checked as neighbours.
    for (const char *trecho :
         {"Inquilino: Ivo", "Aluguel - Ref. à 20 dias|3.000,00", "IRRF|-135,00", "até 05/04/2025|3.005,00", "em 10/04/2025|3.105,00"})
        EXPECT_TRUE(pagina.contains(trecho)) << trecho << " em " << pagina.toStdString();
    EXPECT_FALSE(pagina.contains("Repasse"));

    Mostrar<TnDMPowerParam>("TnLocDPImprimirRecibos");
    Teclar("032025\n2\n");
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Dito(), "Não há recibos de inquilinos para estes parâmetros.");
}

// Takes one settlement through refusal, part payment, two lists that have gone out of date, and
// reversal. The steps build on each other, since the rents of 1000 and 500 stay the same records
// throughout.
TEST_F(Balcao, RentsAreReceivedInPartsAndGivenBack)
{
    Alugar(1, 1000);
    Alugar(2, 500);
    Emitir();
    const TnValores atrasado{{"pData", Dia(20, 3)}, {"pCodigoConta", Caixa}};
    auto &baixar = Rodar("TnLocDPBaixarRecibos", atrasado);
    EXPECT_EQ(Grade(baixar, "CODIGORECIBO MULTA TOTAL"), "1 100 1100|2 50 550");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Marque ao menos uma linha.");
    // The blank marks the first row, and six times Enter leads to the cell of the amount to
    // settle, where 600 replaces the proposed 1000.
    Teclar(" \n\n\n\n\n\n600\n");
    Tecla(Qt::Key_F4);
    EXPECT_NE(Dito().find("Falta a conta da multa em Configurações > Financeiro da Locação"), std::string::npos);
    EXPECT_EQ(Valor("select count(*) from TITULOSBAIXA"), 0);

    // Only the missing account is supplied. The next F4 must still find the mark and the typed
    // 600, because the refused attempt gave nothing up.
    Incluir(dynamic_cast<TnDMClientDataSet &>(*PrepararDM("TnLocDMFPRCFGLOCACAO")), {{"CONTAMULTADEB", 106}});
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Integração com o financeiro gerada com sucesso. Transação Nº 1");
    const QString caixa = "select CODIGOCONTA, TIPOMOVCAIXA * VALORCAIXA from FPRCAIXA order by CODIGOCAIXA";
    // The fine of 10 percent goes with the part: 600 and 60 are booked with a minus and 660 enters
    // the cash account, so the signed amounts add up to 0. The open rest is 400 with a fine of 40.
    EXPECT_EQ(Linhas(caixa), "102 -600|106 -60|11 660");
    EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", atrasado), "CODIGORECIBO VALOR TOTAL"), "1 400 440|2 500 550");

    // Another station has the rest paid in the meantime.
    Executar("update TITULOS set SITUACAO = 1 where VLR = 400");
    // The list was read before the update, so the row shows a title that is no longer open. Saving
    // has to compare it with the database again.
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "O recibo 1 foi baixado ou alterado depois de listado. Execute de novo.");

    // What was typed isn't lost with a key, though no row is marked.
    Rodar("TnLocDPBaixarRecibos", atrasado);
    // Two blanks mark the row and take the mark off again, which leaves nothing to lose. The 300
    // typed next is something to lose, even with no row marked.
    Teclar("  ");
    EXPECT_TRUE(form->PodeFechar());
    Teclar("\n\n\n\n\n\n300\n");
    respostas->Fila = {"Enter"};
    EXPECT_FALSE(form->PodeFechar());
    EXPECT_NE(Dito().find("Linhas marcadas: 0"), std::string::npos);

    // The title is open again and the list is read afresh, so that now only the dates of the
    // receipt differ. A proposal made under the old ones is refused as well.
    Executar("update TITULOS set SITUACAO = 0 where VLR = 400");
    Rodar("TnLocDPBaixarRecibos", atrasado);
    Executar("update RECIBO set DTVENCMULT = DTVENCMULT + 20"); // … or has made the receipts anew on other terms
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "O recibo 1 foi baixado ou alterado depois de listado. Execute de novo.");
    // Closes the rest of 400 once more, which is why the last list of this test shows only the 600
    // that the reversal gives back and not 1000.
    Executar("update TITULOS set SITUACAO = 1 where VLR = 400");

    auto &estornar = Rodar("TnLocDPEstornarBaixas", {{"pDataInicial", Marco}, {"pDataFinal", Dia(31, 3)}});
    EXPECT_EQ(Grade(estornar, "CODIGOACERTO VALOR"), "1 660");
    Teclar("d1"); // only Space ticks
    Tecla(Qt::Key_F2);
    EXPECT_TRUE(form->PodeFechar());
    EXPECT_EQ(Dito(), "");
    Tecla(Qt::Key_F6);
    respostas->Fila = {"Enter"};
    EXPECT_FALSE(form->PodeFechar());
    EXPECT_NE(Dito().find("Linhas marcadas: 1"), std::string::npos);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "A Transação Nº 1 foi removida com sucesso!");
    EXPECT_EQ(Linhas(caixa), "");
    EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", atrasado), "CODIGORECIBO VALOR"), "1 600|2 500");
}

TEST_F(Balcao, ARentThatIsPaidTheNextMorningIsThatDays)
{
    TnViradaDoDia noite;
    const TDateTime ontem = PegarDataServidor(true);
    Incluir(dynamic_cast<TnDMClientDataSet &>(*PrepararDM("TnLocDMFPRCFGLOCACAO")), {{"CONTAMULTADEB", 106}, {"CONTAJUROSDEB", 106}});
    Alugar(1, 1000);
    Emitir();
    Executar("update EMPRESACONFIGURACAO set TAXAJUROPADRAO = 3");
    // At 3 percent for 30 days, 1000 costs 1 a day, so one more day can be read directly from the
    // interest. The dates are relative to the server's day, because pData is left at its default
    // here.
    const TDateTime vencimento = ontem - 30;
    Executar("update RECIBO set DTREFERENCIA = ?, DTVENCIMENTO = ?, DTVENCBONIF = ?, DTVENCMULT = ?",
             {vencimento, vencimento, vencimento, vencimento});
    auto &baixar = Rodar("TnLocDPBaixarRecibos", {{"pCodigoConta", Caixa}});
    const double juros = baixar.nClientDataSet["JUROS"].AsFloat();
    noite.Virar();

    Tecla(Qt::Key_F6);
    // The list was computed for the day before. The first F4 settles nothing: it says that the
    // rows are listed again and brings the interest up to date. They are marked anew before the
    // second F4, which stores the payment under the new day.
    respostas->Fila = {"Enter"};
    Tecla(Qt::Key_F4);
    EXPECT_NE(Dito().find("As linhas são listadas de novo"), std::string::npos);
    EXPECT_EQ(Valor("select count(*) from TITULOSBAIXA"), 0);
    EXPECT_EQ(baixar.nClientDataSet["JUROS"].AsFloat(), juros + 1) << "of one more day";
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Integração com o financeiro gerada com sucesso. Transação Nº 1");
    EXPECT_EQ(Valor("select DATAACERTO from FPRACERTO").AsDateTime(), ontem + 1);

    auto &estornar = Mostrar<TnDMPowerParamTab>("TnLocDPEstornarBaixas");
    estornar.Param("pDataInicial") = ontem - 30;
    Tecla(Qt::Key_F9);
    EXPECT_EQ(estornar.nClientDataSet.RecordCount(), 1);
    // The window goes before the data module that it shows. A module created afterwards takes its
    // dates from the current day and not from the parameters of the destroyed one.
    form.reset();
    DestruirDM(&estornar);
    EXPECT_EQ(Mostrar<TnDMPowerParamTab>("TnLocDPEstornarBaixas").Param("pDataInicial").AsDate(), ontem + 1) << "not that of the last run";
}

TEST_F(Balcao, MarksAreNotLostWithoutAWord)
{
    Alugar(1, 1000);
    Emitir();
    auto &baixar = Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(10, 3)}, {"pCodigoConta", Caixa}});
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Dito(), "") << "nothing is marked yet";
    Tecla(Qt::Key_F6);
    // Assigning the day that is already there is no change, so no question comes and the mark
    // stays.
    baixar.Param("pData") = Dia(10, 3);
    EXPECT_EQ(Grade(baixar, "GRAVAR"), "1") << "the same day again";
    // The first answer is for the repeated F9, the second for the new date. Both refuse, so the
    // mark stays and pData goes back to the 10th; the empty queue shows that both questions were
    // really asked.
    respostas->Fila = {"Cancelar", "Não"};
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Grade(baixar, "GRAVAR"), "1");
    baixar.Param("pData") = Dia(11, 3);
    EXPECT_EQ(Grade(baixar, "GRAVAR"), "1");
    EXPECT_EQ(baixar.Param("pData").AsDate(), Dia(10, 3));
    EXPECT_TRUE(respostas->Fila.empty());

    // Nor is anything paid on the day that was just corrected, or on the one before.
    baixar.EdFocusedField("pData");
    // The date is typed but not confirmed when the save key comes. Confirming it raises the
    // question, and after Não the save must not go on, neither for the 11th nor for the 10th.
    respostas->Fila = {"Não"};
    Teclar("11/03/2025");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_TRUE(respostas->Fila.empty());
    EXPECT_EQ(Valor("select count(*) from TITULOSBAIXA"), 0);
    EXPECT_EQ(Grade(baixar, "GRAVAR"), "1");
    EXPECT_EQ(CampoComFoco(), &baixar.Param("pData").Campo);

    respostas->Fila = {"Sim"};
    baixar.Param("pData") = Dia(11, 3);
    EXPECT_TRUE(baixar.nClientDataSet.IsEmpty());
    EXPECT_EQ(baixar.Param("pData").AsDate(), Dia(11, 3));

    // An amount in a cell that is still open is one of them.
    Tecla(Qt::Key_F9);
    // No Enter follows the 600, so the number is still in the cell's editor. Closing the window
    // must count it all the same.
    Teclar("\n\n\n\n\n\n600");
    Dito();
    respostas->Fila = {"Cancelar"};
    EXPECT_FALSE(form->PodeFechar());
    EXPECT_TRUE(respostas->Fila.empty());
}

TEST_F(Balcao, ATypedPaymentWithoutItsMarkIsAskedAbout)
{
    Alugar(1, 1000);
    Alugar(2, 500);
    Emitir();
    // Marks the first row, goes down without marking the second, and types there. The last Dito
    // discards what was said so far, so that the caller reads only the messages of its own keys.
    const auto naSegunda = [&](const QString &teclas) -> TnDMPowerParamTab & {
        TnDMPowerParamTab &baixar = Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(10, 3)}, {"pCodigoConta", Caixa}});
        Teclar(" "); // marks the first row
        Tecla(Qt::Key_Down);
        Tecla(Qt::Key_Tab); // to the first cell that is typed
        Teclar(teclas);
        Dito();
        return baixar;
    };
    TnDMPowerParamTab &baixar = naSegunda("300\n");
    EXPECT_EQ(Grade(baixar, "GRAVAR NOMINAL"), "1 1000|0 300");
    Tecla(Qt::Key_Up);
    // The cursor is back on the first row, which is in order. F4 must ask, save nothing, and put
    // the cursor on the second row.
    respostas->Fila = {"Enter"};
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().starts_with("Linhas em que algo foi digitado e que não estão marcadas: 1."));
    EXPECT_EQ(Valor("select count(*) from TITULOSBAIXA"), 0);
    EXPECT_EQ(baixar.nClientDataSet["NOMINAL"].AsFloat(), 300) << "the cursor is where it is missing";

    // Enter has opened the next cell: the blank marks the row, and doesn't empty the fine.
    TnDMPowerParamTab &marcada = naSegunda("300\n");
    Tecla(Qt::Key_Space);
    EXPECT_EQ(Grade(marcada, "GRAVAR NOMINAL MULTA"), "1 1000 0|1 300 0");

    // What is as it was before, and a mark that was taken off, are no reason to ask.
    naSegunda("300\n");
    // Goes back to the amount, types the proposed 500 again, marks the row and takes the mark off.
    // Nothing differs from the proposal now, so the first row alone is settled without a question.
    Tecla(Qt::Key_Backtab);
    Teclar("500\n");
    Tecla(Qt::Key_Space);
    Tecla(Qt::Key_Space);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Integração com o financeiro gerada com sucesso. Transação Nº 1");
    EXPECT_EQ(Valor("select count(*) from TITULOSBAIXA"), 1);
}

TEST_F(Balcao, ReceiptsOfASortedListAreAllCounted)
{
    for (int imovel = 1; imovel <= 3; ++imovel)
        Alugar(imovel, 1000);
    auto &gerar = Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}});
    // Saving fills in the receipt number, the very column that sorts the list here, so rows can
    // move while they are being walked through. All three must still be saved and counted.
    gerar.nClientDataSet.SetIndexFieldNames("CODIGORECIBO");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Recibos gravados: 3.");
    EXPECT_EQ(Grade(gerar, "CODIGORECIBO"), "1|2|3");

    auto &alguns = Mostrar<TnDMPowerParamTab>("TnLocDPGerarRecibos");
    Teclar("032025\n");
    // In the property parameter F4 searches instead of saving. Several chosen lines come back as
    // one value: 1 and 3 give 1;3.
    respostas->Fila = {"1\n3"};
    Tecla(Qt::Key_F4); // the search for properties
    EXPECT_EQ(Dito(), "Imóveis");
    EXPECT_EQ(alguns.Param("pCodigoImovel").AsString(), "1;3");
}

TEST_F(Balcao, AWrongYearIsNoticed)
{
    Alugar(1, 1000);
    Emitir();
    const auto hoje = PegarDataServidor(true);
    // One date lies a year before the rent and one is still to come. Each raises a question, and
    // after Não nothing is paid.
    for (const TDateTime dia : {Dia(10, 3, 2024), hoje + 1}) {
        Rodar("TnLocDPBaixarRecibos", {{"pData", dia}, {"pCodigoConta", Caixa}});
        Tecla(Qt::Key_F6);
        respostas->Fila = {"Não"};
        Tecla(Qt::Key_F4);
        EXPECT_TRUE(Dito().ends_with("Gravar mesmo assim?"));
    }
    EXPECT_EQ(Valor("select count(*) from TITULOSBAIXA"), 0);
    // Who pays a year in advance does so today.
    Executar("update RECIBO set DTREFERENCIA = ?, DTVENCIMENTO = ?, DTVENCMULT = ?", {hoje + 330, hoje + 340, hoje + 341});
    // The update has moved the due date 340 days ahead, while the payment is dated today. That
    // distance alone is no reason to ask.
    Rodar("TnLocDPBaixarRecibos", {{"pData", hoje}, {"pCodigoConta", Caixa}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Valor("select count(*) from TITULOSBAIXA"), 1) << Dito();
}

TEST_F(Balcao, AContractWhosePeriodIsOverIsNamed)
{
    Alugar(1, 1000);
    // Contract 2 begins in June and is left out of March in silence. Contract 3, whose period
    // ended on 28 February, is named, since it would otherwise go uncharged unnoticed.
    Alugar(2, 1000, {100}, Dia(1, 6));
    Alugar(3, 1000);
    Aditar(3, 1, 1000, Dia(1, 1), Dia(28, 2));
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}}), "CODIGOIMOVEL"), "1");
    EXPECT_EQ(Dito(), "O contrato 3 não tem vigência neste mês: o aluguel não foi lançado.");
}

TEST_F(Balcao, AContractOnALetFlatOrForAnInactiveTenantIsToldAtOnce)
{
    Alugar(1, 1000);
    auto &contrato = Mostrar("TnLocDMCONTRATO");
    // A property that is let already brings only a message. An inactive tenant is refused with an
    // exception, so that record stays open and has to be cancelled.
    Incluir(contrato, {{"CODIGOIMOVEL", 1}, {"CODIGOPESSOAFIN", 8}});
    EXPECT_TRUE(Dito().starts_with("O imóvel 1 já está alugado pelo contrato 1, de Ivo."));
    Executar("update PESSOAFINANCEIRO set BAIXADO = '1' where CODIGOPESSOAFIN = 7");
    EXPECT_TRUE(
        Recusa([&] { Incluir(contrato, {{"CODIGOIMOVEL", 1}, {"CODIGOPESSOAFIN", 7}}); }).starts_with("Este inquilino está desativado"));
    contrato.nClientDataSet.Cancel();
}

TEST_F(Balcao, AnEntryAfterItsReceiptIsToldAtOnce)
{
    Alugar(1, 1000);
    Fixo(1, 90, Condominio, 80, true);
    Emitir();
    auto &fixos = Mostrar("TnLocDMLCTOFIXO");
    for (const auto &[mes, dito] : {std::pair{4, ""}, {3, "O recibo de 03/2025 deste imóvel já foi gravado"}}) {
        Incluir(fixos,
                {{"CODIGOIMOVEL", 1}, {"DTREFERENCIA", Dia(1, mes)}, {"CODIGOEVENTO", Conserto}, {"VLREVENTO", 9}, {"LCTOINQUI", 0}});
        EXPECT_TRUE(Dito().starts_with(dito)) << mes;
    }
    // The window still shows the entry without its receipt, which another station has made.
    Executar("update LCTOFIXO set CODIGORECIBO = 1 where DTREFERENCIA = ?", {Marco});
    // The dataset was read before the update and knows nothing of the receipt, so the warning has
    // to come from the database.
    fixos.nClientDataSet.Edit();
    fixos.Campo("VLREVENTO") = 12;
    fixos.nClientDataSet.Post();
    EXPECT_TRUE(Dito().starts_with("O recibo 1 já tem este lançamento como ele era."));
    const std::string ja = "O recibo de 03/2025 deste imóvel já foi gravado sem o que você incluiu.";
    // Both entries run to December, but only the one that starts in February covers March, the
    // month with a receipt.
    for (const int mes : {4, 2}) {
        Incluir(Mostrar("TnLocDMLCTOPROGRAMADO"),
                {{"CODIGOIMOVEL", 1}, {"DTINICIO", Dia(1, mes)}, {"DTFIM", Dia(1, 12)}, {"VLREVENTO", 300}, {"EVINQUILINO", Condominio}});
        EXPECT_EQ(Dito().starts_with(ja), mes == 2);
    }

    // One that it has is corrected, and deleted.
    auto &cobrado = Mostrar("TnLocDMLCTOFIXO");
    // Found by office 1, property 1 and entry 90, which was there before Emitir. Correcting and
    // deleting it both go through with a message, since the receipt keeps the old 80.
    ASSERT_TRUE(cobrado.BuscarRegistro({1, 1, 90}));
    cobrado.nClientDataSet.Edit();
    cobrado.Campo("VLREVENTO") = 100;
    cobrado.nClientDataSet.Post();
    EXPECT_TRUE(Dito().starts_with("O recibo 1 já tem este lançamento como ele era. Exclua o recibo e gere-o de novo"));
    cobrado.nClientDataSet.Delete();
    EXPECT_TRUE(Dito().starts_with("O recibo 1 continua com este lançamento."));

    // Nobody lived there when the month's receipt was made.
    Administrar(2);
    // The receipt is written by hand and without a contract. A period from 11 March then falls
    // into a month that already has its receipt.
    Executar("insert into RECIBO (CODIGOESCRIT, CODIGORECIBO, CODIGOIMOVEL, DTREFERENCIA, RESCISAO) values (1, 90, 2, ?, 0)", {Marco});
    auto &contrato = Mostrar("TnLocDMCONTRATO");
    Incluir(contrato, {{"CODIGOIMOVEL", 2}, {"CODIGOPESSOAFIN", 5}});
    Incluir(*contrato.GetDetalhes(0), {{"DTVIGINI", Dia(11, 3)}, {"DTVIGFIM", Dia(31, 12)}, {"VLRALUGUEL", 900}});
    EXPECT_TRUE(Dito().starts_with(ja));
}

TEST_F(Balcao, WhoCorrectsAContractIsToldWhatItsReceiptsKeep)
{
    Alugar(1, 1000);
    Emitir();
    const auto alterar = [&](TnDMClientDataSet &cadastro, const char *campo, const Variant &valor) {
        cadastro.nClientDataSet.Edit();
        cadastro.Campo(campo) = valor;
        cadastro.nClientDataSet.Post();
        return Dito();
    };
    auto &contrato = Mostrar("TnLocDMCONTRATO");
    EXPECT_TRUE(alterar(*contrato.GetDetalhes(0), "VLRALUGUEL", 1100)
                    .starts_with("O recibo de 03/2025 deste imóvel já foi gravado antes desta correção. Gere de novo"));
    EXPECT_EQ(alterar(*contrato.GetDetalhes(0), "PERTAXADMIN", 5), "");
    // Each row starts from the dates that the one before left, and a message is due only when the
    // share of March changes. From 1 January to 15 March it is halved, to 1 April it disappears,
    // to 1 May it stays away, and back to 1 January it is whole again. An end moved from 31
    // December to 31 March leaves March whole; 20 March cuts it.
    for (const auto &[campo, dia, avisa] : {std::tuple{"DTVIGINI", Dia(15, 3), true}, // half of the month is owed
                                            {"DTVIGINI", Dia(1, 4), true},
                                            {"DTVIGINI", Dia(1, 5), false},
                                            {"DTVIGINI", Dia(1, 1), true},
                                            {"DTVIGINI", Dia(1, 2), false},
                                            {"DTVIGFIM", Dia(31, 3), false},
                                            {"DTVIGFIM", Dia(20, 3), true},
                                            {"DTVIGFIM", Dia(31, 12), true}}) {
        const std::string dito = alterar(*contrato.GetDetalhes(0), campo, dia);
        EXPECT_EQ(dito.starts_with("O recibo de 03/2025 deste imóvel já foi gravado antes desta correção."), avisa)
            << campo << ' ' << Variant(dia).AsString().toStdString() << ' ' << dito;
    }
    TnDMClientDataSet &calculados = *contrato.GetDetalhes(2);
    calculados.CriarForm();
    Incluir(calculados, {{"CODIGOEVENTO", Conserto}, {"REGRACALCULO", "10"}});
    EXPECT_TRUE(Dito().starts_with("O recibo de 03/2025 deste imóvel já foi gravado sem o que você incluiu."));
    EXPECT_TRUE(alterar(calculados, "REGRACALCULO", "20").starts_with("O recibo de 03/2025 deste imóvel já foi gravado antes desta"));
    EXPECT_EQ(alterar(calculados, "DSEVENTOCALC", "x"), "");
    EXPECT_TRUE(alterar(contrato, "CODIGOPESSOAFIN", 8).ends_with("dê baixa neste contrato e inclua um para ela."));
    // It had ended before, and was taken back.
    Executar("insert into RECIBO (CODIGOESCRIT, CODIGORECIBO, CODIGOIMOVEL, CODIGOCONTRATO, DTREFERENCIA, RESCISAO) "
             "values (1, 90, 1, 1, '2025-02-01', 1)");
    // Pairs of the ending day and the end of the period. Only 20 with 31 ends before the agreed
    // day although a receipt for the whole of March exists. The receipt 90 inserted above is a
    // termination of February and must not silence the message.
    for (const auto &[dia, fim] : {std::pair{31, 31}, {20, 31}, {15, 15}}) { // the last one stayed as long as agreed
        Executar("update CONTRATOLOCACAO set DTVIGFIM = ?", {Dia(fim, 3)});
        contrato.nClientDataSet.Edit();
        contrato.Campo("BAIXADO") = "1";
        contrato.Campo("DTBAIXA") = Dia(dia, 3);
        contrato.nClientDataSet.Post();
        const std::string dito = Dito();
        EXPECT_EQ(dito.starts_with("Depois de 20/03/2025 este contrato ainda tem recibos de meses inteiros, de 03/2025."), dia == 20);
        EXPECT_EQ(dito.empty(), dia != 20) << dito;
    }
    // An ending date far ahead doesn't stop the charges, so the message names the day up to which
    // they go on.
    EXPECT_EQ(alterar(contrato, "DTBAIXA", EncodeDate(2090, 12, 31)),
              "Este contrato continua a ser cobrado até 31/12/2090. Se ele já terminou, corrija a Data da Baixa.");
    Executar("delete from RECIBO where CODIGORECIBO = 90");
    EXPECT_TRUE(Recusa([&] { contrato.nClientDataSet.Delete(); }).starts_with("O contrato tem recibos gravados: 1."));
    EXPECT_EQ(Linhas("select count(*) from CONTRATO"), "1");

    auto &imovel = Mostrar("TnMobDMIMOVEL");
    ASSERT_TRUE(imovel.nClientDataSet.Locate("CODIGOIMOVEL", 1));
    int aba = 0;
    while (imovel.GetDetalhes(aba)->ClassName().compare("TnMobDMIMOVELPESSOAProp", Qt::CaseInsensitive) != 0)
        ++aba;
    TnDMClientDataSet &donos = *imovel.GetDetalhes(aba);
    const double parte = donos.Campo("PORCENTAGEM").AsFloat();
    // Lowering one share is usually followed by raising another, so it passes in silence. With the
    // old value back the shares are complete again, and the message comes.
    EXPECT_EQ(alterar(donos, "PORCENTAGEM", parte - 10), "") << "the other one's share comes next";
    EXPECT_TRUE(alterar(donos, "PORCENTAGEM", parte).starts_with("Os repasses em aberto deste imóvel continuam"));
}

TEST_F(Balcao, TheProposedDaysOfAContractGoByItsDueDay)
{
    Executar("update EMPRESACONFIGURACAO set TAXAJUROPADRAO = 2");
    Administrar(1);
    auto &contrato = Mostrar("TnLocDMCONTRATO");
    Incluir(contrato, {{"CODIGOIMOVEL", 1}, {"CODIGOPESSOAFIN", 5}});
    Incluir(*contrato.GetDetalhes(0), {{"DTVIGINI", Dia(1, 1)}, {"DTVIGFIM", Dia(31, 12)}, {"VLRALUGUEL", 1000}, {"PERCMULTA", 10}});
    contrato.GetDetalhes(1)->CriarForm();
    TnClientDataSet &dias = contrato.GetDetalhes(1)->nClientDataSet;
    const std::string pergunta = "Calcular de novo \"Último Dia da Bonificação\", \"Primeiro Dia da Multa\" e \"Dia do Repasse\"?";
    // Each case edits the one row that the former left. Gravados lists the last bonus day, the due
    // day, the first fine day and the transfer day. A question mark in Dito stands for the text of
    // pergunta, and an empty Resposta queues no answer.
    const struct {
        TnValores Digitados;
        const char *Resposta, *Gravados, *Dito;
    } casos[] = {
        {{{"DTVENCIMENTO", 20}},
         "Não",
         "5 20 11 15",
         "O aluguel vence no dia 20. A multa só começa no dia 11 do mês seguinte ao do vencimento. O repasse, no dia 15, vem antes do "
         "vencimento."},
        {{{"DTVENCIMENTO", 10}}, "", "5 10 11 15", ""},
        {{{"DTVENCIMENTO", 31}}, "Sim", "26 31 31 31", "?"},
        {{{"DTVENCIMENTO", 1}}, "Sim", "1 1 2 6", "?"},
        {{{"DTVENCIMENTO", 10}}, "Sim", "5 10 11 15", "?"},
        {{{"DTREPASSE", 25}}, "", "5 10 11 25", ""},
        {{{"DTVENCIMENTO", 20}}, "Sim", "15 20 21 25", "e \"Primeiro Dia da Multa\"?"},
        {{{"VENCIMENTO", 2}}, "", "15 20 21 25", ""},
        {{{"VENCIMENTO", 1}, {"REPASSE", 2}},
         "",
         "15 20 21 25",
         "O aluguel vence no dia 20. O repasse, no dia 25 do mês anterior, vem antes do vencimento."},
        {{{"REPASSE", 1}}, "", "15 20 21 25", ""},
    };
    Dito();
    for (const auto &caso : casos) {
        SCOPED_TRACE(&caso - casos);
        if (*caso.Resposta)
            respostas->Fila = {caso.Resposta};
        dias.Edit();
        for (const auto &[campo, valor] : caso.Digitados)
            dias[campo] = valor;
        dias.Post();
        const std::string dito = Dito(), esperado = *caso.Dito == '?' ? pergunta : caso.Dito;
        EXPECT_TRUE(esperado.empty() ? dito.empty() : dito.ends_with(esperado)) << dito;
        // With Sim the bonus ends 5 days before the due day, the fine starts 1 day after it and
        // the transfer comes 5 after, kept between 1 and 31: due 31 gives 26, 31 and 31, due 1
        // gives 1, 2 and 6. With the transfer already on the 25th, due 20 changes only the other
        // two, so the question names only them.
        EXPECT_EQ(Linhas("select DTVENCBONIF, DTVENCIMENTO, DTVENCMULTA, DTREPASSE from CONTRATOCONFIGURACAO"), caso.Gravados);
    }

    Emitir();
    // The cases leave the due day at the 20th, so on 30 April the rent is 10 days late. The fine
    // is 10 percent, and 2 percent a month for 10 of 30 days makes 6.67.
    EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(30, 4)}, {"pCodigoConta", Caixa}}), "MULTA JUROS TOTAL"),
              "100 6.67 1106.67");
    Dito();
    auto &aberto = Mostrar("TnLocDMCONTRATO");
    aberto.GetDetalhes(1)->CriarForm();
    TnClientDataSet &outros = aberto.GetDetalhes(1)->nClientDataSet;
    for (const auto &[campo, valor, dito] :
         {std::tuple{"DTVENCMULTA", 25, "Recibos em aberto que continuam com os dias de antes: 03/2025."},
          {"IRRF", 1, "O recibo de 03/2025 deste imóvel já foi gravado antes desta correção."}}) {
        outros.Edit();
        outros[campo] = valor;
        outros.Post();
        EXPECT_TRUE(Dito().starts_with(dito)) << campo;
    }
    // Open receipts are named because they keep their old days. Once the titles are closed, a new
    // fine day concerns none of them.
    Executar("update TITULOS set SITUACAO = 1");
    outros.Edit();
    outros["DTVENCMULTA"] = 21;
    outros.Post();
    EXPECT_EQ(Dito(), "") << "it was paid";
}

TEST_F(Balcao, AContractThatMovesToAnotherPropertyIsChargedOnceAMonth)
{
    Alugar(1, 1000);
    Administrar(2);
    Emitir();
    auto &contrato = Mostrar("TnLocDMCONTRATO");
    contrato.nClientDataSet.Edit();
    contrato.Campo("CODIGOIMOVEL") = 2;
    contrato.nClientDataSet.Post();
    EXPECT_TRUE(Dito().starts_with("Os recibos já gravados deste contrato continuam no imóvel 1,"));

    // A month is charged once per contract, whatever the property: the receipt of property 1 keeps
    // March from being charged at property 2. April has none and is charged at the new one. After
    // F8 has deleted the March receipt, March goes to property 2 as well.
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}}), "CODIGOIMOVEL"), "");
    EXPECT_TRUE(Dito().starts_with("O contrato 1 não foi cobrado pelo imóvel 2: ele já tem o recibo deste mês, do imóvel 1."));
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Dia(1, 4)}}), "CODIGOIMOVEL VLRALUGUEL"), "2 1000");
    Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}});
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}}), "CODIGOIMOVEL VLRALUGUEL"), "2 1000");
}

TEST_F(Balcao, ACorrectedProgrammedEntryNamesTheMonthsThatKeepTheOldOne)
{
    Alugar(1, 1000);
    Emitir();
    auto &programado = Mostrar("TnLocDMLCTOPROGRAMADO");
    const TnValores valores{
        {"CODIGOIMOVEL", 1}, {"DTINICIO", Dia(1, 4)}, {"DTFIM", Dia(1, 12)}, {"VLREVENTO", 30}, {"EVINQUILINO", Condominio}};
    Incluir(programado, valores);
    EXPECT_EQ(Dito(), "");
    const std::string ja = "O recibo de 03/2025 deste imóvel já foi gravado antes desta correção.";
    // Each row starts from the range that the one before left, at first April to December. The
    // message comes when the entry appears in March, changes there or leaves it: a start in
    // January brings it in, 300 changes it, an end in February takes it out. An end moved from
    // December to March leaves March as it was, and OBS changes no amount.
    for (const auto &[campo, valor, avisa] : {std::tuple<const char *, Variant, bool>{"VLREVENTO", 40, false},
                                              {"DTINICIO", Dia(1, 1), true},
                                              {"VLREVENTO", 300, true},
                                              {"OBS", "x", false},
                                              {"DTFIM", Dia(1, 3), false}, // from April on it has none
                                              {"DTFIM", Dia(1, 2), true},
                                              {"DTINICIO", Dia(1, 2), false},
                                              {"DTFIM", Dia(1, 3), true}}) {
        programado.nClientDataSet.Edit();
        programado.Campo(campo) = valor;
        programado.nClientDataSet.Post();
        const std::string dito = Dito();
        EXPECT_EQ(dito.starts_with(ja), avisa) << campo << ' ' << valor.AsString().toStdString() << ' ' << dito;
    }
    programado.nClientDataSet.Delete();
    EXPECT_TRUE(Dito().starts_with(ja));
}

TEST_F(Balcao, WhatAPersonTookOutDoesntComeBack)
{
    Alugar(1, 1000);
    Executar("update EMPRESACONFIGURACAO set PORCPADRTXADMIN = 10");
    Executar("update CONTRATOLOCACAO set VLRBONIFICACAO = 50");
    TnDMClientDataSet &vigencias = *Mostrar("TnLocDMCONTRATO").GetDetalhes(0);
    // The values are set in this order. The rent of 120 proposes a fee, then fee and fine are
    // emptied, and the corrected rent of 1200 must not bring them back. The bonus, which nobody
    // touched, is still taken from the period before.
    Incluir(vigencias,
            {{"DTVIGINI", Dia(1, 1, 2026)},
             {"DTVIGFIM", Dia(31, 12, 2026)},
             {"VLRALUGUEL", 120},
             {"VLRTAXADMIN", Variant()},
             {"PERCMULTA", Variant()},
             {"VLRALUGUEL", 1200}});
    EXPECT_EQ(Linhas("select VLRTAXADMIN, PERTAXADMIN, PERCMULTA, VLRBONIFICACAO from CONTRATOLOCACAO where VLRALUGUEL = 1200"),
              "0 10 - 50");
    // A stored fee goes by the corrected rent if the person says so.
    Incluir(vigencias, {{"DTVIGINI", Dia(1, 1, 2027)}, {"DTVIGFIM", Dia(31, 12, 2027)}, {"VLRALUGUEL", 1300}, {"VLRTAXADMIN", 130}});
    Dito();
    // The stored fee of 130 is 10 percent of 1300. With a rent of 1400 the question comes in both
    // rounds: Não keeps 130, Sim gives 140. Rent and fee are set back together at the end, so that
    // the second round starts as the first did.
    for (const auto &[resposta, taxa] : {std::pair{"Não", 130}, {"Sim", 140}}) {
        Executar("update CONTRATOLOCACAO set VLRTAXADMIN = 100 where CODIGOCONTRATOLOCACAO = 1");
        Executar("update CONTRATOLOCACAO set VLRTAXADMIN = null where DTVIGINI = '2026-01-01'");
        respostas->Fila = {resposta};
        vigencias.nClientDataSet.Edit();
        vigencias.Campo("VLRALUGUEL") = 1400;
        vigencias.nClientDataSet.Post();
        EXPECT_TRUE(Dito().ends_with("Calcular de novo \"Taxa Adm.\"?"));
        EXPECT_EQ(vigencias.Campo("VLRTAXADMIN").AsFloat(), taxa);
        vigencias.nClientDataSet.Edit();
        vigencias.Campo("VLRALUGUEL") = 1300;
        vigencias.Campo("VLRTAXADMIN") = 130;
        vigencias.nClientDataSet.Post();
    }

    Emitir();
    auto &baixar = Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(20, 4)}, {"pCodigoConta", Caixa}});
    // Each call is an edit of its own and builds on the one before: the fine is 10 percent of the
    // amount until somebody types one.
    const auto digitar = [&](const char *coluna, double valor) {
        baixar.nClientDataSet.Edit();
        baixar.nClientDataSet[coluna] = valor;
        baixar.nClientDataSet.Post();
        return Grade(baixar, "NOMINAL MULTA");
    };
    EXPECT_EQ(digitar("NOMINAL", 600), "600 60");
    baixar.nClientDataSet.Edit();
    baixar.nClientDataSet["NOMINAL"] = 300;
    baixar.nClientDataSet.Cancel();
    EXPECT_EQ(digitar("NOMINAL", 500), "500 50") << "nobody typed the fine of before";
    EXPECT_EQ(digitar("MULTA", 100), "500 100");
    // 100 is also 10 percent of the full 1000, so comparing the fine with a proposal can't tell
    // that it was typed; that has to be remembered. The same holds for the 0 below, which stays
    // when the amount goes up to 1000.
    EXPECT_EQ(digitar("NOMINAL", 600), "600 100") << "typed, although it is the first one that was proposed";
    EXPECT_EQ(digitar("MULTA", 0), "600 0");
    EXPECT_EQ(digitar("NOMINAL", 1000), "1000 0");
}

TEST_F(Balcao, ATenantGetsARefundAndNoFineForATypingError)
{
    Alugar(1, 1000);
    Alugar(2, 0);
    Fixo(2, 1, Irrf, 30, true, true);
    Emitir();
    auto &baixar = Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(10, 3)}, {"pCodigoConta", Caixa}});
    EXPECT_EQ(Grade(baixar, "CODIGORECIBO VALOR TOTAL"), "1 1000 1000|2 -30 -30");
    baixar.nClientDataSet.Edit();
    // The assignment itself throws, so the open row is only cancelled afterwards. Fine and
    // interest have their own columns, hence no more than the open 1000 fits here.
    EXPECT_EQ(Recusa([&] { baixar.nClientDataSet["NOMINAL"] = 2000; }),
              "O valor a baixar, de 2.000,00, passa do que está em aberto, 1.000,00. Multa e juros têm as suas colunas.");
    for (const char *campo : {"DESCONTO", "MULTA", "JUROS"})
        EXPECT_NE(Recusa([&] { baixar.nClientDataSet[campo] = -50; }).find("não aceita menos que 0"), std::string::npos);
    baixar.nClientDataSet.Cancel();
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    // Both rows go through one run: 1000 comes in and 30 goes back, which leaves 970 in the cash
    // account.
    EXPECT_EQ(Linhas("select CODIGOCONTA, TIPOMOVCAIXA * VALORCAIXA from FPRCAIXA order by CODIGOCAIXA"), "102 -1000|105 30|11 970")
        << Dito();
    EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", {}), "CODIGORECIBO"), "");
}

TEST_F(Balcao, TheRentOfANewPeriodBringsTheUsualFee)
{
    Alugar(1, 1000);
    Executar("update EMPRESACONFIGURACAO set PORCPADRTXADMIN = 8.5");
    TnDMClientDataSet &vigencias = *Mostrar("TnLocDMCONTRATO").GetDetalhes(0);
    // 8.5 percent of 1200 is 102. In the next period the 0 is set before the rent, which must not
    // overwrite it. The period of 2029 says nothing of the fee, so its two zeros come from the one
    // of 2028 and not from the office's percentage.
    Incluir(vigencias, {{"DTVIGINI", Dia(1, 1, 2026)}, {"DTVIGFIM", Dia(31, 12, 2026)}, {"VLRALUGUEL", 1200}});
    Incluir(vigencias, {{"DTVIGINI", Dia(1, 1, 2027)}, {"DTVIGFIM", Dia(31, 12, 2027)}, {"VLRTAXADMIN", 0}, {"VLRALUGUEL", 1300}});
    // An agreed 0 stays, and so does one that is reached by emptying what was proposed.
    Incluir(vigencias, {{"DTVIGINI", Dia(1, 1, 2028)}, {"DTVIGFIM", Dia(31, 12, 2028)}, {"VLRALUGUEL", 1400}, {"PERTAXADMIN", Variant()}});
    Incluir(vigencias, {{"DTVIGINI", Dia(1, 1, 2029)}, {"DTVIGFIM", Dia(31, 12, 2029)}, {"VLRALUGUEL", 1500}});
    EXPECT_EQ(Linhas("select VLRTAXADMIN, PERTAXADMIN from CONTRATOLOCACAO where VLRALUGUEL > 1000 order by VLRALUGUEL"),
              "102 8.5|0 8.5|0 0|0 0");
}

TEST_F(Balcao, TheProposedFeeFollowsARentThatWasMistypedFirst)
{
    Alugar(1, 1000);
    Executar("update EMPRESACONFIGURACAO set PORCPADRTXADMIN = 10");
    TnDMClientDataSet &vigencias = *Mostrar("TnLocDMCONTRATO").GetDetalhes(0);
    // 120 first brings a fee of 12, and the corrected 1200 replaces it by 120, because nobody
    // typed it. In the second period 50 is typed between the two rents and stays, where 10 percent
    // of 1300 would be 130.
    Incluir(vigencias, {{"DTVIGINI", Dia(1, 1, 2026)}, {"DTVIGFIM", Dia(31, 12, 2026)}, {"VLRALUGUEL", 120}, {"VLRALUGUEL", 1200}});
    Incluir(
        vigencias,
        {{"DTVIGINI", Dia(1, 1, 2027)}, {"DTVIGFIM", Dia(31, 12, 2027)}, {"VLRALUGUEL", 130}, {"VLRTAXADMIN", 50}, {"VLRALUGUEL", 1300}});
    EXPECT_EQ(Linhas("select VLRTAXADMIN from CONTRATOLOCACAO where VLRALUGUEL > 1000 order by VLRALUGUEL"), "120|50");
}

TEST_F(Balcao, FreeMonthsSayNothingOfTheFee)
{
    Alugar(1, 0);
    Executar("update CONTRATOLOCACAO set VLRTAXADMIN = 0");
    Executar("update EMPRESACONFIGURACAO set PORCPADRTXADMIN = 10");
    TnDMClientDataSet &vigencias = *Mostrar("TnLocDMCONTRATO").GetDetalhes(0);
    // A fee of 0 beside a rent of 0 is not taken for an agreed one. So the rent of 1000 gets 100,
    // and after the free year 2027 the rent of 1200 gets 120 instead of the 0 before it.
    for (const auto &[ano, aluguel] : {std::pair{2026, 1000}, {2027, 0}, {2028, 1200}})
        Incluir(vigencias, {{"DTVIGINI", Dia(1, 1, ano)}, {"DTVIGFIM", Dia(31, 12, ano)}, {"VLRALUGUEL", aluguel}});
    EXPECT_EQ(Linhas("select VLRTAXADMIN from CONTRATOLOCACAO order by DTVIGINI"), "0|100|0|120");
}

TEST_F(Balcao, ANewPeriodIsComparedWithAllThatItMeets)
{
    Alugar(1, 1000);
    Aditar(1, 2, 900, Dia(1, 1, 2024), Dia(31, 12, 2024));
    TnDMClientDataSet &vigencias = *Mostrar("TnLocDMCONTRATO").GetDetalhes(0);
    // Sim ends the period of 2024 on 31 May, the day before the new one begins. The period of 2025
    // starts later than the new one and can't be ended that way, so it stays as it is and is only
    // named.
    respostas->Fila = {"Sim"};
    Incluir(vigencias, {{"DTVIGINI", Dia(1, 6, 2024)}, {"DTVIGFIM", Dia(31, 12, 2026)}, {"VLRALUGUEL", 950}});
    EXPECT_EQ(Linhas("select VLRALUGUEL, DTVIGFIM from CONTRATOLOCACAO order by DTVIGINI"),
              "900 31/05/2024|950 31/12/2026|1000 31/12/2025");
    EXPECT_TRUE(
        Dito().ends_with("A vigência de 01/01/2025 a 31/12/2025 coincide com a de 01/06/2024 a 31/12/2026, e os dois aluguéis serão "
                         "cobrados. Corrija uma delas."));
}

TEST_F(Balcao, ARentsDatesWithoutTheirYearLieBehindTheLastOneAndItsBeginning)
{
    Alugar(1, 1000);
    TnDMClientDataSet &vigencias = *Mostrar("TnLocDMCONTRATO").GetDetalhes(0);
    const TDateTime outubro = Dia(15, 10, 2026), dezembro = Dia(28, 12, 2026);
    // Each case sets today, the period on the screen and the start of the stored one, then types a
    // date without its year. A start is looked for behind the last start: with that on 21 March
    // 2026, both 1/2 and 21/3 fall into 2027. An end is looked for behind its own start: 20/3 is
    // in 2028 for a period from 21 March 2027.
    const struct {
        TDateTime Hoje, Inicio, Fim;
        const char *Campo, *Digitado, *Valor;
        bool Corrige = false;
        TDateTime Ultima = Dia(21, 3, 2026);
    } casos[] = {{dezembro, {}, {}, "DTVIGINI", "1/2", "01/02/2027"},
                 {Dia(29, 12, 2026), {}, {}, "DTVIGINI", "1/2", "01/02/2027", false, Dia(10, 1, 2026)}, // and not last February
                 {dezembro, {}, {}, "DTVIGINI", "21/3", "21/03/2027"},                                  // else the tenant pays both
                 {Dia(15, 2, 2027), Dia(1, 10, 2026), Dia(31, 3, 2029), "DTVIGINI", "5/10", "05/10/2026", true},
                 {dezembro, Dia(1, 1, 2027), {}, "DTVIGFIM", "31/12", "31/12/2027"},
                 {dezembro, Dia(21, 3, 2027), {}, "DTVIGFIM", "20/3", "20/03/2028", true},
                 {dezembro, Dia(1, 6, 2026), {}, "DTVIGFIM", "31/8", "31/08/2026", true},
                 {outubro, Dia(1, 3, 2026), Dia(28, 2, 2027), "DTVIGFIM", "31/10", "31/10/2026"}, // the tenant leaves early
                 {outubro, Dia(1, 7, 2027), Dia(30, 6, 2028), "DTVIGFIM", "31/5", "31/05/2028"},
                 {dezembro, Dia(1, 1, 2026), Dia(31, 12, 2026), "DTVIGFIM", "31/1", "31/01/2027"}, // or stays on
                 {dezembro, Dia(1, 3, 2026), Dia(28, 2, 2027), "DTVIGFIM", "31/3", "31/03/2027"},
                 {dezembro, Dia(1, 3, 2026), Dia(31, 12, 2026), "DTVIGFIM", "30", "30/12/2026"},
                 {dezembro, Dia(1, 6, 2024), Dia(31, 5, 2027), "DTVIGFIM", "30/11", "30/11/2026"}}; // begun years ago
    for (const auto &[hoje, inicio, fim, campo, digitado, valor, corrige, ultima] : casos) {
        FixarRelogio(hoje);
        Executar("update CONTRATOLOCACAO set DTVIGINI = ?", {ultima});
        corrige ? vigencias.nClientDataSet.Edit() : vigencias.nClientDataSet.Append();
        vigencias.Campo("DTVIGINI") = inicio ? Variant(inicio) : Variant();
        vigencias.Campo("DTVIGFIM") = fim ? Variant(fim) : Variant();
        // The control sends the text through the field's own reading of typed dates, without a
        // window. The record is cancelled afterwards, so that no case leaves a period behind for
        // the next.
        TnFraControle controle(vigencias, vigencias.Campo(campo), nullptr);
        controle.SetAsString(digitado);
        controle.Digitar();
        EXPECT_TRUE(controle.Confirmar());
        EXPECT_EQ(vigencias.Campo(campo).AsString(), valor) << digitado;
        vigencias.nClientDataSet.Cancel();
    }
    FixarRelogio({});
}

TEST_F(Balcao, AReadjustedRentTakesThePlaceOfTheOldOne)
{
    Alugar(1, 1000);
    Executar("update CONTRATOLOCACAO set VLRTAXADMIN = 80, PERTAXADMIN = 5, PERCMULTA = 2, VLRBONIFICACAO = 50, VLRMULTACONTRATUAL = 3000");
    TnDMClientDataSet &vigencias = *Mostrar("TnLocDMCONTRATO").GetDetalhes(0);
    respostas->Fila = {"Sim"};
    // The fee keeps its ratio: 80 of 1000 becomes 88 of 1100, while percentages, bonus and
    // contractual fine are taken over as they are. With Sim the old period ends on 31 March, so
    // April is charged with 1100 and not with 2100.
    Incluir(vigencias, {{"DTVIGINI", Dia(1, 4)}, {"DTVIGFIM", Dia(31, 12, 2026)}, {"VLRALUGUEL", 1100}});
    EXPECT_EQ(Dito(),
              "A vigência de 01/01/2025 a 31/12/2025 coincide com a de 01/04/2025 a 31/12/2026, e os dois aluguéis serão cobrados.\n\n"
              "Encerrar a primeira em 31/03/2025?");
    EXPECT_EQ(vigencias.Campo("VLRALUGUEL").AsFloat(), 1100);
    EXPECT_EQ(Linhas("select DTVIGFIM, VLRTAXADMIN, PERTAXADMIN, PERCMULTA, VLRBONIFICACAO, VLRMULTACONTRATUAL from CONTRATOLOCACAO "
                     "order by DTVIGINI"),
              "31/03/2025 80 5 2 50 3000|31/12/2026 88 5 2 50 3000");
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Dia(1, 4)}}), "VLRALUGUEL"), "1100");
}

TEST_F(Balcao, TheOwnerIsOfferedWhatTheTenantPaidMore)
{
    Alugar(1, 1000, {60, 40});
    Fixo(1, 1, Condominio, 50, true, true); // a receipt of its own, without a rent
    Alugar(2, 1000);                        // of which the fee leaves nothing
    // Contract 1 has a fee of 10 percent. In contract 2 the bonus of 100 and the fee of 900 use up
    // the rent of 1000, so its transfer is 0.
    Executar("update CONTRATOLOCACAO set VLRBONIFICACAO = 100, PERTAXADMIN = 10, VLRTAXADMIN = iif(CODIGOCONTRATO = 2, 900, 0)");
    Emitir();
    Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(20, 3)}, {"pCodigoConta", Caixa}});
    Incluir(dynamic_cast<TnDMClientDataSet &>(*PrepararDM("TnLocDMFPRCFGLOCACAO")), {{"CONTAMULTADEB", 106}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    // The late tenant paid 200 more, the fine of 100 and the lost bonus of 100. Option 1 offers
    // nothing of it, option 2 offers 180 after the fee of 10 percent, and option 3 the full 200.
    // Shares of 60 and 40 percent make 108 and 72, or 120 and 80.
    for (const auto &[opcao, multas] : {std::pair{1, "0|0|0|0|0"}, {2, "108|72|0|0|0"}, {3, "120|80|0|0|0"}}) {
        Executar("update OPCAOSISTEMA set SUGESTAOVALORESPAGAMENTO = ?", {opcao});
        EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", {{"pGrupo", 1}, {"pData", Dia(15, 4)}, {"pCodigoConta", Caixa}}), "MULTA"), multas);
    }
    // A cent that two of a receipt share goes to one.
    Executar("update RECIBOEVENTO set VLRLANC = 500 where CODIGOEVENTO = 1 and TIPOPESSOA = 1");
    // The two owners now have equal shares, and the next update takes the bonus out of the sum, so
    // each would get half a cent. One gets it whole, which keeps the total at 0.01.
    Executar("update TITULOSBAIXA set VLRMULTA = 0.01");
    Executar("update RECIBO set VLRBONIFICADO = VLRALUGUEL");
    EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", {{"pGrupo", 1}, {"pData", Dia(15, 4)}, {"pCodigoConta", Caixa}}), "MULTA"),
              "0.01|0|0|0|0");
    // They are paid one after the other, until the tenant has paid something else than what is offered.
    Executar("update FPRCFGLOCACAO set CONTAMULTACRED = CONTAMULTADEB");
    Dito();
    // The list isn't run again between the rounds. The first writes the same cent once more, so
    // the offer holds and one owner is paid. In the second the fine has become 9, and the next
    // row, which rests on the old sum, is refused.
    for (const auto &[multa, dito] : {std::pair{0.01, "Integração com o financeiro gerada com sucesso. Transação Nº 2"},
                                      {9.0, "O que o inquilino pagou do recibo 1 mudou. Execute de novo."}}) {
        Executar("update TITULOSBAIXA set VLRMULTA = ?", {multa});
        Tecla(Qt::Key_Space);
        Tecla(Qt::Key_F4);
        EXPECT_TRUE(Dito().starts_with(dito));
    }
}

TEST_F(Balcao, TheOfficePaysOwnersNoInterestForTheTenantsDelay)
{
    Alugar(1, 1000);
    Emitir();
    Executar("update EMPRESACONFIGURACAO set TAXAJUROPADRAO = 3");
    Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(10, 3)}, {"pCodigoConta", Caixa}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    // The rent was due on 10 March, its transfer on the 15th or, where owners are paid first, on the 5th.
    const struct {
        int Vencimento;
        TDateTime Pago, Repasse;
        const char *Juros;
    } casos[] = {{15, Dia(10, 3), Dia(10, 4), "26"}, {15, Dia(9, 4), Dia(10, 4), "0"}, {15, Dia(9, 4), Dia(14, 4), "0"},
                 {15, Dia(9, 4), Dia(15, 4), "1"},   {5, Dia(9, 3), Dia(10, 3), "5"},  {5, Dia(9, 4), Dia(10, 4), "1"}};
    // At 3 percent a month 1000 costs 1 a day, so Juros is a number of days. With a tenant in time
    // it counts from the transfer's due day: 15 March to 10 April is 26. A tenant who pays on 9
    // April moves a transfer due five days after the rent to 14 April, so the 15th costs 1. Where
    // owners come first, it counts from that payment, and 10 April costs 1.
    for (const auto &caso : casos) {
        Executar("update TITULOS set DTVENCTO = ? where SITUACAO = 0", {Dia(caso.Vencimento, 3)});
        Executar("update TITULOSBAIXA set DTPAGAMENTO = ?", {caso.Pago});
        EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", {{"pGrupo", 1}, {"pData", caso.Repasse}, {"pCodigoConta", Caixa}}), "JUROS"),
                  caso.Juros);
    }
}

TEST_F(Balcao, AnOwnerWhoWasPaidBeforeTheTenantsFineIsNamed)
{
    Executar("update OPCAOSISTEMA set SUGESTAOVALORESPAGAMENTO = 3");
    Alugar(1, 1000, {60, 40});
    Executar("update CONTRATOLOCACAO set VLRBONIFICACAO = 100");
    Emitir();
    Incluir(dynamic_cast<TnDMClientDataSet &>(*PrepararDM("TnLocDMFPRCFGLOCACAO")), {{"CONTAMULTADEB", 106}, {"CONTAMULTACRED", 106}});
    Rodar("TnLocDPBaixarRecibos", {{"pGrupo", 1}, {"pData", Dia(10, 3)}, {"pCodigoConta", Caixa}});
    Tecla(Qt::Key_Space);
    Tecla(Qt::Key_F4);
    Dito();
    Rodar("TnLocDPBaixarRecibos", {{"pGrupo", 2}, {"pData", Dia(20, 3)}, {"pCodigoConta", Caixa}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    // The first owner was paid alone on the 10th. The tenant pays ten days later, with a fine of
    // 100 and without the bonus of 100, and 60 percent of these 200 are the 120 in the message.
    // The other owner isn't named, as his transfer is still open.
    EXPECT_TRUE(Dito().ends_with(
        "\nRecibo 1: Ana já teve o repasse, sem 120,00 do que o inquilino pagou além do aluguel. Acerte este valor à parte."));
}

TEST_F(Balcao, AContractThatEndsWithinTheMonthIsPaidUpToItsLastDay)
{
    Alugar(1, 1000);
    Emitir();
    // Two refusals with two reasons: for 15 March the receipt of the whole month is in the way and
    // can be deleted here with F8; for 15 February it is that of a later month, and the message
    // points to the monthly run.
    const TnValores escolha{{"pCodigoImovel", 1}, {"pDataRescisao", Dia(15, 3)}};
    auto &rescindir = Rodar("TnLocDPRescindirContrato", escolha);
    const std::string sePago = " Se já foi pago, estorne antes a baixa em Estornar Recebimentos e Repasses.";
    EXPECT_EQ(Dito(), "O contrato 1, de Ivo, já tem o recibo de 03/2025, do mês inteiro. Exclua-o primeiro (F8)." + sePago);
    Rodar("TnLocDPRescindirContrato", {{"pCodigoImovel", 1}, {"pDataRescisao", Dia(15, 2)}});
    EXPECT_EQ(Dito(),
              "O contrato 1, de Ivo, já tem recibo de 03/2025, depois deste dia. Exclua-o primeiro, em Gerar Recibos do Mês." + sePago);
    Rodar("TnLocDPRescindirContrato", escolha);
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    Dito();
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Grade(rescindir, "CODIGOIMOVEL VLRALUGUEL VLREPASSE"), "1 500 500") << Dito();
    // 15 of 30 days make 500 of 1000. Saving stores the receipt and also ends the contract; F8
    // further down takes both back.
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Recibos gravados: 1.");
    EXPECT_EQ(Linhas("select BAIXADO, DTBAIXA from CONTRATO"), "1 15/03/2025");
    EXPECT_EQ(Linhas("select RESCISAO, VLRALUGUEL from RECIBO"), "1 500");
    EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(10, 3)}, {"pCodigoConta", Caixa}}), "VALOR"), "500");
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Dia(1, 4)}}), "CODIGOIMOVEL"), "");
    Dito();
    // Reopening the contract by hand doesn't make March chargeable again, because the termination
    // receipt is still there. Deleting that receipt is what restores the contract with an empty
    // ending date.
    Executar("update CONTRATO set BAIXADO = '0'"); // taken back by hand
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}}), "VLRALUGUEL"), "");
    EXPECT_TRUE(Dito().starts_with("O contrato 1 não foi cobrado: ele já tem o recibo de rescisão deste mês."));
    Rodar("TnLocDPRescindirContrato", escolha);
    EXPECT_TRUE(Dito().starts_with("O contrato 1, de Ivo, já tem o recibo de rescisão, de 03/2025."));
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    EXPECT_TRUE(Dito().ends_with("Recibos excluídos: 1. O contrato voltou a vigorar."));
    EXPECT_EQ(Linhas("select BAIXADO, DTBAIXA from CONTRATO"), "0 -");
    EXPECT_EQ(Linhas("select count(*) from RECIBO"), "0");
}

TEST_F(Balcao, AnOpenContractShowsThatItEndedAndKeepsWhatIsTyped)
{
    Alugar(1, 1000);
    TnDMClientDataSet &contrato = Mostrar("TnLocDMCONTRATO");
    Rodar("TnLocDPRescindirContrato", {{"pCodigoImovel", 1}, {"pDataRescisao", Dia(20, 3)}});
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(contrato.Campo("BAIXADO").AsBoolean()) << Dito();
    // The contract's window has an edit in progress when the termination is deleted. The database
    // goes back to an open contract with tenant 5, while the window must keep the unsaved 8.
    contrato.nClientDataSet.Edit();
    contrato.Campo("CODIGOPESSOAFIN") = 8;
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    EXPECT_TRUE(contrato.nClientDataSet.Editando());
    EXPECT_EQ(Linhas("select CODIGOPESSOAFIN, BAIXADO from CONTRATO"), "5 0");
}

TEST_F(Balcao, ATerminationIsCorrectedWhileTheNextTenantHasPaid)
{
    CriarPessoa(6, "Bia");
    Alugar(1, 1000, {60, 40});
    Contratar(2, 1, 1500, Dia(1, 4));
    Executar("update CONTRATO set CODIGOPESSOAFIN = 6 where CODIGOCONTRATO = 2");
    // Runs the termination of the first contract for a day in March: 20 of 30 days make 666.67, 25
    // make 833.33 and 15 make 500.
    const auto rescindir = [this](int dia) -> TnDMPowerParamTab & {
        return Rodar("TnLocDPRescindirContrato", {{"pCodigoImovel", 1}, {"pDataRescisao", Dia(dia, 3)}});
    };
    EXPECT_EQ(Grade(rescindir(20), "VLRALUGUEL"), "666.67");
    Tecla(Qt::Key_F4);

    // The flat is empty for eleven days, and Bia pays her first rent.
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}}), "VLRALUGUEL"), "");
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Dia(1, 4)}}), "VLRALUGUEL"), "1500");
    Tecla(Qt::Key_F4);
    Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(10, 4)}, {"pCodigoConta", Caixa}, {"pCodigoPessoaFin", "6"}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    // The next tenant's receipts with their titles, compared before and after. Correcting how the
    // first contract ends must change no number, amount or state of them.
    const QString daBia = "select R.CODIGORECIBO, T.CODIGOTITULO, T.VLR, T.SITUACAO from RECIBO R join RECIBOTITULOS L on L.CODIGORECIBO = "
                          "R.CODIGORECIBO join TITULOS T on T.CODIGOTITULO = L.CODIGOTITULO where R.CODIGOCONTRATO = 2 order by 1, 2";
    const std::string antes = Linhas(daBia);
    EXPECT_TRUE(antes.ends_with("1500 1")) << antes;

    // Each round finds the termination that the one before saved, at first that of the 20th. It
    // has to be deleted with F8 before F9 can propose the new day, and F4 then ends the contract
    // again.
    for (const auto &[dia, valor] : {std::pair{25, "833.33"}, {15, "500"}}) {
        Dito();
        rescindir(dia);
        EXPECT_TRUE(
            Dito().starts_with("O contrato 1, de Ivo, já tem o recibo de rescisão, de 03/2025. Para corrigi-lo, exclua-o primeiro (F8)."));
        respostas->Fila = {"Sim"};
        Tecla(Qt::Key_F8);
        EXPECT_EQ(Dito(),
                  "Excluir o recibo de rescisão de 03/2025, do contrato 1, de Ivo?|Recibos excluídos: 1. O contrato voltou a vigorar.");
        Tecla(Qt::Key_F9);
        EXPECT_EQ(Grade(dynamic_cast<TnDMPowerParamTab &>(ExigirDM("TnLocDPRescindirContrato")), "VLRALUGUEL"), valor) << Dito();
        Tecla(Qt::Key_F4);
    }
    EXPECT_EQ(Linhas(daBia), antes);
    EXPECT_EQ(Linhas("select CODIGOCONTRATO, BAIXADO, DTBAIXA from CONTRATO order by 1"), "1 1 15/03/2025|2 0 -");

    // Tenants are settled first, then owners. The tenants pay 500 and 1500, and the owners share
    // these 2000 as 1200 and 800.
    for (const int grupo : {2, 1}) {
        Rodar("TnLocDPBaixarRecibos", {{"pGrupo", grupo}, {"pData", Dia(15, 3)}, {"pCodigoConta", Caixa}, {"pCodigoPessoaFin", ""}});
        Tecla(Qt::Key_F6);
        Tecla(Qt::Key_F4);
    }
    EXPECT_EQ(Linhas("select T.CODIGOPESSOAFIN, sum(B.VLRPAGO) from TITULOSBAIXA B join TITULOS T on T.CODIGOTITULO = B.CODIGOTITULO "
                     "group by 1 order by 1"),
              "5 500|6 1500|7 1200|8 800")
        << Dito();
    Dito();
    rescindir(15);
    // With payments on it the receipt is kept, and then the contract must stay ended too: the last
    // run still finds the termination.
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    EXPECT_TRUE(Dito().ends_with("Recibos excluídos: 0. Mantidos, por terem baixa, negociação ou nota: 1. As baixas são estornadas em "
                                 "Estornar Recebimentos e Repasses."));
    rescindir(10);
    EXPECT_TRUE(Dito().starts_with("O contrato 1, de Ivo, já tem o recibo de rescisão"));
}

TEST_F(Balcao, ATenantsLastBillIsHisOwn)
{
    Alugar(1, 1000);
    const TnValores escolha{{"pCodigoImovel", 1}, {"pDataRescisao", Dia(20, 3)}};
    // An entry of February that no receipt charged is named but not added, so the amounts below
    // contain no 70.
    Fixo(1, 1, Conserto, 70, false, false, Dia(1, 2));
    Rodar("TnLocDPRescindirContrato", escolha);
    EXPECT_TRUE(Dito().starts_with("Lançamentos fixos do imóvel 1 que nenhum recibo cobrou: 70,00 de 02/2025."));
    Tecla(Qt::Key_F4);
    Dito();
    // One entry for each side. Only the tenant's would be missing from the bill he already has, so
    // only that one is told. Proposed again, his bill is 666.67 + 80, and the transfer has both
    // entries, 666.67 + 160.
    for (const int inquilino : {0, 1}) {
        Incluir(Mostrar("TnLocDMLCTOFIXO"),
                {{"CODIGOIMOVEL", 1}, {"DTREFERENCIA", Marco}, {"CODIGOEVENTO", Condominio}, {"VLREVENTO", 80}, {"LCTOINQUI", inquilino}});
        EXPECT_EQ(Dito().starts_with("O recibo de rescisão de Ivo já foi gravado e não terá este lançamento."), inquilino == 1);
    }
    Rodar("TnLocDPRescindirContrato", escolha);
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Grade(dynamic_cast<TnDMPowerParamTab &>(ExigirDM("TnLocDPRescindirContrato")), "VLRALUGUEL VLREPASSE"), "746.67 826.67");
    Tecla(Qt::Key_F4);
    Dito();

    // One that comes when he has paid.
    Incluir(Mostrar("TnLocDMLCTOFIXO"),
            {{"CODIGOIMOVEL", 1}, {"DTREFERENCIA", Marco}, {"CODIGOEVENTO", Condominio}, {"VLREVENTO", 30}, {"GERARRECIBOISOLADO", 1}});
    EXPECT_EQ(Dito(), "");
    // GERARRECIBOISOLADO gives the entry a receipt of its own, so the termination receipt is no
    // obstacle. It goes to the ended contract and is due on its last day.
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}}), "VLRALUGUEL VLREPASSE"), "30 30");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Linhas("select CODIGOCONTRATO, DTVENCIMENTO from RECIBO where RESCISAO = 0"), "1 20/03/2025");

    // The second one is charged as the first was.
    Dito();
    const TnValores conta{
        {"CODIGOIMOVEL", 1}, {"DTREFERENCIA", Marco}, {"CODIGOEVENTO", Condominio}, {"VLREVENTO", 40}, {"GERARRECIBOISOLADO", 1}};
    Incluir(Mostrar("TnLocDMLCTOFIXO"), conta);
    EXPECT_EQ(Dito(), "");
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}}), "VLRALUGUEL VLREPASSE"), "40 40");
    Tecla(Qt::Key_F4);

    // Another month would be the next tenant's.
    Contratar(2, 1, 1500, Dia(26, 3));
    // Five of 30 days from the 26th make 250 of 1500. With a new tenant in the flat, the entry
    // that passed in silence above brings the message with the ways to charge either of the two.
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}}), "VLRALUGUEL"), "250");
    Tecla(Qt::Key_F4);
    Dito();
    Incluir(Mostrar("TnLocDMLCTOFIXO"), conta);
    EXPECT_EQ(Dito(),
              "O recibo de rescisão de Ivo já foi gravado e não terá este lançamento. Para cobrá-lo de quem saiu, exclua esse recibo em "
              "Rescindir Contrato (F8) e grave-o de novo ou, se já foi pago, use \"Lançar Conta a Receber ou a Pagar\" no lugar deste "
              "lançamento.\n\nPara cobrá-lo de quem mora lá agora, mude a competência dele, ou exclua o recibo do mês e gere-o de novo.");
}

TEST_F(Balcao, ALongTextGoesOnInTheNextLineOfAReceipt)
{
    Alugar(1, 1000);
    Emitir();
    QString texto = "Aluguel - Conserto do portão";
    while (texto.size() < 280)
        texto += " e do interfone";
    // The first ten characters, the event's name and the dash, are left out here, because the
    // print puts them in front by itself.
    Executar("update RECIBOEVENTO set OBSERVACAO = ? where CODIGOEVENTO = 2", {texto.mid(10)});
    TnRelatoriosMostrados mostrados;
    auto &imprimir = Mostrar<TnDMPowerParam>("TnLocDPImprimirRecibos");
    imprimir.Param("pReferencia") = Marco;
    imprimir.Param("pCodigoImovel") = 1;
    Tecla(Qt::Key_F9);
    ASSERT_EQ(mostrados.Relatorios.size(), 1u) << Dito();
    QStringList partes;
    QImage folha(100, 100, QImage::Format_RGB32);
    QPainter pintor(&folha);
    // Each printed text must fit its own area in its own font. Pieces of the long text are
    // collected, and fim keeps the lower edge of the piece before, so that each one starts no
    // higher than the last one ended. Joined with blanks they must give the whole text, so no word
    // is lost or repeated at the end of a line.
    for (double fim = 0; const TnPagina::TnTexto &t : mostrados.Relatorios[0].Paginas.at(0).Textos) {
        pintor.setFont(FonteRelatorio(t.Tamanho, t.Negrito));
        EXPECT_TRUE(t.Area.contains(pintor.boundingRect(t.Area, int(t.Alinhamento) | Qt::TextWordWrap, t.Texto))) << t.Texto.toStdString();
        if (texto.contains(t.Texto)) {
            partes << t.Texto;
            EXPECT_GE(t.Area.top(), std::exchange(fim, t.Area.bottom()));
        }
    }
    EXPECT_GT(partes.size(), 2);
    EXPECT_EQ(partes.join(' '), texto);
}

TEST_F(Balcao, AContractThatWontBeChargedIsNamed)
{
    Alugar(1, 1000);
    Contratar(2, 1, 1000, Dia(1, 1), Dia(1, 2));
    auto &contrato = Mostrar("TnLocDMCONTRATO");
    ASSERT_TRUE(contrato.BuscarRegistro({1, 2}));
    // Contract 2 starts out ended. Writing 0 opens it again and 1 ends it; the result is the
    // message of that one change.
    const auto baixar = [&](const char *sim) {
        contrato.nClientDataSet.Edit();
        contrato.Campo("BAIXADO") = sim;
        contrato.nClientDataSet.Post();
        return Dito();
    };
    EXPECT_TRUE(baixar("0").starts_with("O imóvel 1 já está alugado pelo contrato 1, de "));
    Executar("update CONTRATO set BAIXADO = '1', DTBAIXA = '2025-02-01' where CODIGOCONTRATO = 1");
    // Contract 1 has ended by the update above, so reopening contract 2 no longer meets another
    // tenant. Then the property's NEGOCIACAO is set to 0, and both the contract's window and the
    // monthly run must name that cause.
    EXPECT_EQ(baixar("1"), "");
    Executar("update IMOVEL set NEGOCIACAO = 0");
    EXPECT_EQ(baixar("0"), "O imóvel 1 está baixado, ou a sua Negociação não é Locação: enquanto for assim, nada será cobrado.");
    Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}});
    EXPECT_TRUE(Dito().starts_with("O contrato 2 não foi cobrado: o imóvel 1 está baixado, ou a sua Negociação não é Locação."));
}

TEST_F(Balcao, WhoLeavesEarlyOwesTheFineForTheDaysThatAreLeft)
{
    Alugar(1, 1000);
    Executar("update CONTRATOLOCACAO set VLRMULTACONTRATUAL = 3650");
    // The period of 365 days has a fine of 3650, which is 10 a day. After 15 March 291 days are
    // left, so the fine by days is 2910, and 3410 with the rent of 500. In full it is 3650 + 500 =
    // 4150. The last round charges none, and its 500 is what F4 saves.
    for (const auto &[cobrar, rateada, total] : {std::tuple{"1", "1", "3410"}, {"1", "0", "4150"}, {"0", "1", "500"}}) {
        const TnValores escolha{{"pCodigoImovel", 1}, {"pDataRescisao", Dia(15, 3)}, {"pLancarMulta", cobrar}, {"pMultaRateada", rateada}};
        EXPECT_EQ(Grade(Rodar("TnLocDPRescindirContrato", escolha), "VLRALUGUEL"), total);
    }
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Recibos gravados: 1.");
    Alugar(2, 1000);
    Rodar("TnLocDPRescindirContrato", {{"pCodigoImovel", 2}, {"pDataRescisao", EncodeDate(2030, 1, 5)}});
    EXPECT_TRUE(Dito().starts_with("Neste dia não há aluguel a cobrar: o contrato 2, de Ivo, vigora de 01/01/2025 a 31/12/2025."));
    // Now there is something to charge on that day, the fixed 80, but still no period that reaches
    // it. The message has to come even though the list has an amount.
    Fixo(2, 1, Condominio, 80, true, false, Dia(1, 1, 2030));
    Rodar("TnLocDPRescindirContrato", {{"pCodigoImovel", 2}, {"pDataRescisao", EncodeDate(2030, 1, 5)}});
    EXPECT_TRUE(Dito().ends_with("Se o inquilino ficou além disso, prolongue a vigência e execute de novo.")) << "the bill alone isn't all";
    EXPECT_EQ(Linhas("select DTVENCIMENTO, VLRALUGUEL from RECIBO"), "15/03/2025 500") << "it can't be due before it is known";
}

TEST_F(Balcao, WithoutAnythingToReverseOneGoesOnWithTheParameters)
{
    Rodar("TnLocDPEstornarBaixas", {{"pDataInicial", Dia(1, 3)}, {"pDataFinal", Dia(1, 3)}});
    EXPECT_TRUE(Dito().starts_with("Não há recibos para estes parâmetros."));
    EXPECT_EQ(form->findChild<QTabWidget *>()->currentIndex(), 0);
}

TEST_F(Balcao, ARefusedCellOutOfSightLeavesTheKeysAlone)
{
    Alugar(1, 1000);
    Emitir();
    Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(10, 3)}, {"pCodigoConta", Caixa}});
    Teclar(" \n\n\n\n\n\nx");
    // The cell with the refused x disappears behind the other tab while it is still open. Pending
    // events are run, so that an editor that asks for the focus back would have it before the
    // check.
    form->findChild<QTabWidget *>()->setCurrentIndex(0);
    QCoreApplication::processEvents();
    EXPECT_TRUE(QApplication::focusWidget() && QApplication::focusWidget()->isVisible());
}

TEST_F(Balcao, AListOfChoicesLeavesTheClosingKeyToTheWindow)
{
    Mostrar<TnDM>("TnLocDPBaixarRecibos");
    ASSERT_TRUE(QApplication::focusWidget()->inherits("QComboBox"));
    QKeyEvent fechar(QEvent::KeyPress, Qt::Key_W, Qt::ControlModifier, "\x17"); // with the text that a real keyboard sends
    QApplication::sendEvent(QApplication::focusWidget(), &fechar);
    // Qt offers a key event to the parent when the widget leaves it unaccepted, and so the window
    // can still act on it while the list has the focus.
    EXPECT_FALSE(fechar.isAccepted());
}

TEST_F(Balcao, OnlyUntouchedReceiptsOfTheChosenPropertiesAreDeleted)
{
    for (const int imovel : {1, 2, 3, 4, 5})
        Alugar(imovel, 1000);
    Fixo(1, 1, Condominio, 80, true);
    Emitir();
    // Property 2 gets its tenant's payment, property 3 its owner's, and property 4 an invoice
    // number below: the three reasons to keep a receipt. Property 5 is outside the choice and in
    // neither count, which leaves property 1 as the one deleted.
    for (const auto &[grupo, imovel] : {std::pair{2, "2"}, {1, "3"}}) {
        Rodar("TnLocDPBaixarRecibos", {{"pGrupo", grupo}, {"pData", Dia(10, 3)}, {"pCodigoConta", Caixa}, {"pCodigoImovel", imovel}});
        Tecla(Qt::Key_F6);
        Tecla(Qt::Key_F4);
    }
    Executar("update RECIBO set NUMERONOTASERV = 9 where CODIGOIMOVEL = 4");
    Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}, {"pCodigoImovelNaoGerar", "5"}});
    Dito();
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_F8);
    EXPECT_NE(Dito().find("Recibos excluídos: 1. Mantidos, por terem baixa, negociação ou nota: 3."), std::string::npos);
    EXPECT_EQ(Linhas("select CODIGOIMOVEL from RECIBO order by 1"), "2|3|4|5");
    EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {}), "CODIGOIMOVEL VLRALUGUEL"), "1 1080");
}

TEST_F(Balcao, APartThatIsGivenBackJoinsTheOpenRest)
{
    Alugar(1, 1000);
    Emitir();
    for (const int dia : {8, 9}) {
        Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(dia, 3)}, {"pCodigoConta", Caixa}});
        Teclar(" \n\n\n\n\n\n300");
        Tecla(Qt::Key_F4);
    }
    // After two parts of 300 the open rest is 400. Giving back the part of the 8th raises that
    // rest to 700 instead of adding a second open title, while the part of the 9th stays settled.
    for (const auto &[dia, titulos] : {std::pair{8, "700 0|300 1"}, {9, ""}}) {
        Rodar("TnLocDPEstornarBaixas", {{"pDataInicial", Dia(dia, 3)}, {"pDataFinal", Dia(dia, 3)}});
        Tecla(Qt::Key_F6);
        Tecla(Qt::Key_F4);
        EXPECT_EQ(Linhas("select VLR, SITUACAO from TITULOS where OPERACAO = 1 order by CODIGOTITULO"), titulos);
    }
}

TEST_F(Balcao, APartOfALateRentHasItsPartOfTheInterest)
{
    Alugar(1, 1000);
    Emitir();
    Executar("update EVENTO set TAXAJUROEVENTO = 6");
    // Ten days late at 3 percent a month make 10 on 1000 and 6 on 600. By event the rate is 6
    // percent, which doubles both. Cancelling the list at the end of a round drops the typed
    // amount before the next run.
    for (const auto &[modo, inteiro, parte] : {std::tuple{zIriTipos::mjPadrao, "10", "6"}, {zIriTipos::mjPorEvento, "20", "12"}}) {
        Executar("update EMPRESACONFIGURACAO set TAXAJUROPADRAO = 3, CALCULOJUROMULTALOC = ?", {modo});
        auto &baixar = Rodar("TnLocDPBaixarRecibos", {{"pData", Dia(20, 3)}, {"pCodigoConta", Caixa}});
        EXPECT_EQ(Grade(baixar, "JUROS"), inteiro);
        Teclar(" \n\n\n\n\n\n600\n");
        EXPECT_EQ(Grade(baixar, "JUROS"), parte);
        baixar.actCancelarExecute();
    }
}

TEST_F(Balcao, AnAmountThatIsStillBeingTypedIsTheOneSettled)
{
    Alugar(1, 1000);
    Emitir();
    const TnValores emDia{{"pData", Dia(10, 3)}, {"pCodigoConta", Caixa}};
    const QString titulos = "select VLR, SITUACAO from TITULOS where OPERACAO = 1 order by CODIGOTITULO";
    Rodar("TnLocDPBaixarRecibos", emDia);
    // No Enter ends the number: F4 has to take it out of the open cell first, or the proposed 1000
    // would be settled. The second part is saved with the other key, sent to the cell itself; 400
    // less 150 leaves 250.
    Teclar(" \n\n\n\n\n\n600");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Linhas(titulos), "400 0|600 1") << Dito();

    Rodar("TnLocDPBaixarRecibos", emDia);
    Teclar(" \n\n\n\n\n\n150");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Linhas(titulos), "250 0|600 1|150 1") << Dito();

    // What is no amount settles nothing.
    Rodar("TnLocDPBaixarRecibos", emDia);
    // The run must stop at this number instead of falling back on the proposed 250, so titles and
    // cash stay as they were.
    Teclar(" \n\n\n\n\n\n99999999999999999999999");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Linhas(titulos), "250 0|600 1|150 1") << Dito();
    EXPECT_EQ(Linhas("select VALORCAIXA from FPRCAIXA where CODIGOCONTA = 11 order by CODIGOCAIXA"), "600|150");
}

TEST_F(Balcao, EachOwnerGetsOneChequeLessWhatIsOwed)
{
    Alugar(1, 1000, {60, 40});
    Administrar(2);
    Fixo(2, 1, Conserto, 80, false);
    Emitir();
    Executar("insert into BANCO (CODIGOBANCO) values (1)");
    Executar("insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (5, 1, 95, 'Centro')");
    Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC) values (1, 3, 5)");
    const TnValores comCheque{{"pGrupo", 1}, {"pData", Dia(15, 3)},   {"pCodigoConta", Caixa},
                              {"pForma", 1}, {"pCodigoContaBanc", 3}, {"pNumeroCheque", 850}};
    auto &baixar = Rodar("TnLocDPBaixarRecibos", comCheque);
    EXPECT_EQ(Grade(baixar, "CODIGORECIBO TOTAL"), "2 -80|1 600|1 400") << Dito();
    // Marks the first row only, the -80 of the vacant property, for which no cheque can be
    // written. With all rows marked its owner gets 600 - 80 = 520 and the other one 400, on leaves
    // 850 and 851, and the parameter moves on to 852.
    Teclar(" ");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Ana deve mais do que tem a receber nas linhas marcadas. Se pagar a diferença, escolha Carteira.");
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(),
              "Cheque 850: 520,00 a Ana\nCheque 851: 400,00 a Beto\nIntegração com o financeiro gerada com sucesso. Transação Nº 1");
    EXPECT_EQ(baixar.Param("pNumeroCheque").AsInteger(), 852);
    Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC) values (1, 4, 5)");
    // A 0 in the second place means that nothing is typed. Account 4 has issued no cheque and
    // shows 0, account 3 its next one, 852. After 77 was typed for account 4, going back to
    // account 3 keeps 77: a typed number isn't replaced by a proposal.
    for (const auto &[conta, digitado, numero] : {std::tuple{4, 0, 0}, {3, 0, 852}, {4, 77, 77}, {3, 0, 77}, {3, 852, 852}}) {
        baixar.Param("pCodigoContaBanc") = conta;
        if (digitado > 0)
            baixar.Param("pNumeroCheque") = digitado;
        EXPECT_EQ(baixar.Param("pNumeroCheque").AsInteger(), numero) << conta;
    }
    const QString cheques = "select NUMEROCHEQUE, NOMINAL, VALOR, SITUACAO from FPRCHEQUE order by 1";
    EXPECT_EQ(Linhas(cheques), "850 Ana 520 0|851 Beto 400 0");

    auto &estornar = Rodar("TnLocDPEstornarBaixas", {{"pDataInicial", Marco}, {"pDataFinal", Dia(31, 3)}});
    EXPECT_EQ(Grade(estornar, "VALOR"), "520|400");
    EXPECT_EQ(estornar.nClientDataSet["FORMA"].AsString(), "Cheque 850");
    // Marks the first cheque alone, so the transaction loses that part but remains: 850 is
    // cancelled, the other 400 stay booked, and two of the three titles are open again.
    Teclar(" ");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "A Transação Nº 1 foi alterada com o cancelamento dos cheques selecionados!");
    EXPECT_EQ(Linhas(cheques), "850 Ana 520 3|851 Beto 400 0");
    EXPECT_EQ(Linhas("select CODIGOCONTA, TIPOMOVCAIXA * VALORCAIXA from FPRCAIXA order by CODIGOCAIXA"), "201 400|11 -400");
    EXPECT_EQ(Linhas("select SITUACAO from TITULOS order by CODIGOTITULO"), "0|1|0");
    auto &deNovo = Rodar("TnLocDPBaixarRecibos", comCheque);
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(Dito().starts_with("Cheque 850: 520,00 a Ana\n")) << "the cancelled leaf is still there";
    EXPECT_EQ(deNovo.Param("pNumeroCheque").AsInteger(), 852) << "851 went out with the first ones";

    TnValores deInquilinos = comCheque;
    // The parameters are set in order, so the later pGrupo overrides the one from comCheque.
    // Nothing is listed for property 2, and the message must then not speak of cheques.
    deInquilinos.insert(deInquilinos.end(), {{"pGrupo", 2}, {"pCodigoImovel", 2}});
    Rodar("TnLocDPBaixarRecibos", deInquilinos);
    const std::string nada = Dito();
    EXPECT_TRUE(nada.starts_with("Não há recibos")) << nada;
    EXPECT_EQ(nada.find("Cheque"), std::string::npos) << nada;
    Executar("insert into FPRCONTA (CODIGOCONTA, TIPOCONTA, CLASSIFCONTA) values (1, 1, '1')");
    Rodar("TnLocDPBaixarRecibos", {{"pCodigoConta", 1}});
    EXPECT_NE(Dito().find("deve ser do tipo analítica!"), std::string::npos) << "before anything is marked or typed";
}

TEST_F(Balcao, AnOwnerOfAVacantFlatPaysItsRepairs)
{
    Administrar(1, {60, 40});
    Fixo(1, 1, Conserto, 80, false);
    Emitir();
    Rodar("TnLocDPBaixarRecibos", {{"pGrupo", 1}, {"pData", Dia(20, 3)}, {"pCodigoConta", Caixa}, {"pCodigoPessoaFin", "7"}});
    Tecla(Qt::Key_F6);
    // 60 percent of 80 are the 48 owed. The count at the start of each round also checks the one
    // before: after Não nothing was booked. After Sim the 48 come into the cash account, and the
    // other owner's part stays open.
    for (const char *resposta : {"Não", "Sim"}) {
        EXPECT_EQ(Valor("select count(*) from FPRCAIXA"), 0);
        respostas->Fila = {resposta};
        Tecla(Qt::Key_F4);
        EXPECT_TRUE(Dito().starts_with("Ana deve 48,00 além do que tem a receber nas linhas marcadas. Já pagou esta diferença?"));
    }
    EXPECT_EQ(Linhas("select CODIGOCONTA, TIPOMOVCAIXA * VALORCAIXA from FPRCAIXA order by CODIGOCAIXA"), "209 -48|11 48");
    EXPECT_EQ(Linhas("select CODIGOPESSOAFIN, SITUACAO from TITULOS order by 1"), "7 1|8 0");
}

TEST_F(Balcao, OwnersArePaidByTransferToTheirAccounts)
{
    Alugar(1, 1000, {60, 40});
    Emitir();
    Executar("insert into BANCO (CODIGOBANCO) values (1)");
    Executar("insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (5, 1, 95, 'Centro')");
    // Owner 7 has two accounts, and the one marked as usual, number 2, receives the transfer.
    // Owner 8 has none yet, which stops the whole run.
    for (const VariantList &conta : {VariantList{1, 3, "1"}, {7, 1, "0"}, {7, 2, "1"}})
        Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC, NRCONTABANC, PADRAO) "
                 "values (?, ?, 5, '123', ?)",
                 conta);
    const TnValores escolha{{"pGrupo", 1}, {"pData", Dia(15, 3)}, {"pCodigoConta", Caixa}, {"pForma", 2}, {"pCodigoContaBanc", 3}};
    Rodar("TnLocDPBaixarRecibos", escolha);
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Beto não tem conta bancária em seu cadastro.");
    // This account isn't marked as the usual one, but it is the owner's only one and is used.
    Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC, NRCONTABANC) values (8, 1, 5, '456')");
    Tecla(Qt::Key_F4);
    EXPECT_NE(Dito().find("Remessa 1: transferir 600,00 a Ana, banco 1, agência 95, conta 123"), std::string::npos);
    EXPECT_EQ(
        Linhas("select CODIGOREMESSA, CODIGOPESSOAFIN, CODIGOCONTABANCPES, VALORPAGAMENTO from REMESSADET order by SEQREMESSADETALHE"),
        "1 7 2 600|1 8 1 400");
    EXPECT_EQ(Linhas("select PAGADORTITULO from TITULOSBAIXA"), "1|1");
    auto &estornar = Rodar("TnLocDPEstornarBaixas", {{"pDataInicial", Marco}, {"pDataFinal", Dia(31, 3)}});
    EXPECT_EQ(estornar.nClientDataSet["FORMA"].AsString(), "Remessa 1");
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", escolha), "TOTAL"), "600|400") << Dito();
}

TEST_F(Balcao, OwnersArePaidAsTheirPropertySays)
{
    Alugar(1, 1000, {60, 40});
    Alugar(2, 500, {60, 40});
    Emitir();
    Executar("insert into BANCO (CODIGOBANCO) values (1)");
    Executar("insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (5, 1, 95, 'Centro')");
    for (const VariantList &conta : {VariantList{1, 3, "1"}, {7, 1, "0"}, {7, 2, "1"}, {7, 4, "0"}})
        Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC, NRCONTABANC, PADRAO) "
                 "values (?, ?, 5, '123', ?)",
                 conta);
    // The kind of transfer is set by owner and property, and pForma 5 goes by it. The results
    // below show kind 3 as a remittance and kind 0 as an entry in TITULOSCARTEIRA.
    Executar("update IMOVELPESSOA set TIPOREPASSE = case CODIGOPESSOAFIN when 7 then 3 else 0 end");
    for (const VariantList &parte : {VariantList{1, 1, 33.335}, {1, 4, 66}, {2, 2, 100}})
        Executar("insert into IMOVELPESSOAREPASSE values (1, ?, 7, ?, ?)", parte);

    TnValores escolha{{"pGrupo", 1}, {"pData", Dia(15, 3)}, {"pCodigoConta", Caixa}, {"pForma", 5}};
    const auto pagar = [&] {
        Rodar("TnLocDPBaixarRecibos", escolha);
        Tecla(Qt::Key_F6);
        Tecla(Qt::Key_F4);
        return Dito();
    };
    // Property 1 splits the owner's transfer over accounts 1 and 4, property 2 sends it to account
    // 2, so one payment for both is refused. Restricted to property 1, the run gets further and
    // then lacks the paying account.
    EXPECT_NE(pagar().find("Ana recebe de formas diferentes por seus imóveis."), std::string::npos);
    escolha.emplace_back("pCodigoImovel", 1);
    auto &baixar = Rodar("TnLocDPBaixarRecibos", escolha);
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_NE(Dito().find("para o repasse a Ana."), std::string::npos);
    EXPECT_EQ(Linhas("select * from TITULOSBAIXA"), "");

    escolha.emplace_back("pCodigoContaBanc", 3);
    baixar.Param("pCodigoContaBanc") = 3; // the marks stay
    Tecla(Qt::Key_F4);
    EXPECT_NE(Dito().find("Remessa 1: transferir 200,01 a Ana, banco 1, agência 95, conta 123"), std::string::npos);
    // 33.335 percent of 600 is 200.01. 66 percent would be 396, yet the second account gets
    // 399.99: the shares add up to only 99.335, and still the full 600 is sent.
    EXPECT_EQ(Linhas("select CODIGOPESSOAFIN, CODIGOCONTABANCPES, VALORPAGAMENTO, TIPOREPASSE from REMESSADET order by SEQREMESSADETALHE"),
              "7 1 200.01 3|7 4 399.99 3");
    EXPECT_EQ(Linhas("select CODIGOPESSOAFIN from TITULOSCARTEIRA"), "8");

    Rodar("TnLocDPEstornarBaixas", {{"pDataInicial", Marco}, {"pDataFinal", Dia(31, 3)}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    Dito();
    Executar("update IMOVELPESSOA set TIPOREPASSE = 4 where CODIGOPESSOAFIN = 7");
    escolha.emplace_back("pNumeroCheque", 850);
    pagar();
    EXPECT_EQ(Linhas("select NUMEROCHEQUE, NOMINAL, VALOR from FPRCHEQUE order by 1"), "850 Ana 200.01|851 Ana 399.99");
    // Added at the end, these override the earlier values of the same parameters: property 2 is to
    // be paid with cheque 850, which is already in use. The cash total of -1000 shows that only
    // property 1 was paid.
    escolha.emplace_back("pCodigoImovel", 2);
    escolha.emplace_back("pForma", 1);
    EXPECT_NE(pagar().find("O cheque 850 desta conta já foi emitido."), std::string::npos);
    EXPECT_EQ(Linhas("select sum(TIPOMOVCAIXA * VALORCAIXA) from FPRCAIXA where CODIGOCONTA = 11"), "-1000");
}

TEST_F(Balcao, WhatASplitLeavesOutGoesToTheUsualAccount)
{
    for (const int imovel : {1, 2})
        Alugar(imovel, 600);
    Emitir();
    Executar("insert into BANCO (CODIGOBANCO) values (1)");
    Executar("insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (5, 1, 95, 'Centro')");
    for (const VariantList &conta : {VariantList{1, 3, "1"}, {7, 1, "0"}, {7, 2, "1"}})
        Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC, PADRAO) values (?, ?, 5, ?)", conta);
    Executar("update IMOVELPESSOA set TIPOREPASSE = 3");
    // The share names account 1 for property 1 and account 2 for property 2, each with 30 percent.
    // For the first, 180 go to account 1 and the other 420 to the usual account 2. For the second,
    // both parts meet in account 2 and are sent as one sum of 600.
    for (const int imovel : {1, 2}) { // the second one names the usual account itself
        Executar("insert into IMOVELPESSOAREPASSE values (1, ?, 7, ?, 30)", {imovel, imovel});
        Rodar("TnLocDPBaixarRecibos",
              {{"pGrupo", 1},
               {"pData", Dia(15, 3)},
               {"pCodigoConta", Caixa},
               {"pForma", 5},
               {"pCodigoContaBanc", 3},
               {"pCodigoImovel", imovel}});
        Tecla(Qt::Key_F6);
        Tecla(Qt::Key_F4);
    }
    EXPECT_EQ(Linhas("select CODIGOCONTABANCPES, VALORPAGAMENTO from REMESSADET order by CODIGOREMESSA, SEQREMESSADETALHE"),
              "1 180|2 420|2 600")
        << Dito();
}

TEST_F(Balcao, AMonthThatIsAllFeeIsBookedAndDeclared)
{
    CriarPessoa(9, "Caio", 1, "529.982.247-25");
    Executar("update ESCRITORIO set CODIGORESPPESSOAJURRFB = 9");
    Executar("update EVENTO set VLRALUGUEL = iif(CODIGOEVENTO = 2, 1, 0), VLRCOMISSAO = iif(CODIGOEVENTO = 4, 1, 0)");
    Alugar(1, 1000, {100, 0}); // the second owner has nothing in it
    Executar("update CONTRATOLOCACAO set VLRTAXADMIN = 1000");
    Administrar(2);
    // The two entries of property 2 cancel each other, 80 for the owner and 80 against him. Its
    // transfer is 0, like that of property 1, where the fee uses up the rent.
    Fixo(2, 1, Condominio, 80, false, true);
    Fixo(2, 2, Conserto, 80, false, true);
    Emitir();
    // What the cash table holds after the tenants' run, and what the owners' run adds. No money
    // moves for the owners, but rent and fee are booked against each other, and so are the two
    // entries of 80.
    const std::string caixa[] = {"102 -1000|11 1000", "201 1000|204 -1000|207 80|209 -80"};
    for (const int grupo : {2, 1}) {
        auto &baixar = Rodar("TnLocDPBaixarRecibos", {{"pGrupo", grupo}, {"pData", Dia(10, 3)}, {"pCodigoConta", Caixa}});
        EXPECT_EQ(Grade(baixar, "CODIGORECIBO VALOR"), grupo == 2 ? "1 1000" : "2 0|1 0");
        Tecla(Qt::Key_F6);
        Tecla(Qt::Key_F4);
        EXPECT_EQ(Linhas("select CODIGOCONTA, TIPOMOVCAIXA * VALORCAIXA from FPRCAIXA where VALORCAIXA <> 0 order by CODIGOCAIXA"),
                  grupo == 2 ? caixa[0] : caixa[0] + "|" + caixa[1])
            << Dito();
    }
    EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", {}), "CODIGORECIBO"), "");
    EXPECT_EQ(Grade(Rodar("TnLocDPDimob", {{"pAno", 2025}}), "MES VALOR COMISSAO"), "3 1000 1000");

    // Transfers of 0 can be reversed like others, and both are then listed as open again.
    Rodar("TnLocDPEstornarBaixas", {{"pDataInicial", Dia(10, 3)}, {"pDataFinal", Dia(10, 3)}, {"pCodigoPessoaFin", "7"}});
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Grade(Rodar("TnLocDPBaixarRecibos", {{"pGrupo", 1}}), "CODIGORECIBO"), "2|1") << Dito();
}

TEST_F(Balcao, APaidMonthReachesInvoicesStatementsAndTheDeclaration)
{
    CriarPessoa(9, "Caio", 1, "529.982.247-25");
    Executar("update ESCRITORIO set CODIGORESPPESSOAJURRFB = 9");
    Executar("insert into SERVICONOTAFISCAL values (1, 'Administração', null, '0', '0', '0', '0', '1', null)");
    Executar("update EVENTO set VLRALUGUEL = 1 where CODIGOEVENTO = 2");
    Executar("update EVENTO set VLRCOMISSAO = 1, CODIGOSERVICONOTA = 1 where CODIGOEVENTO = 4");
    Executar("update EMPRESACONFIGURACAO set EMITIRNOTALOCACAO = '1', LOCALIQISS = 2");
    Alugar(1, 1000, {60, 40});
    Executar("update CONTRATOLOCACAO set VLRTAXADMIN = 100");
    Emitir();
    for (const int grupo : {2, 1}) {
        Rodar("TnLocDPBaixarRecibos", {{"pGrupo", grupo}, {"pData", Dia(5, 3)}, {"pCodigoConta", Caixa}});
        Tecla(Qt::Key_F6);
        Tecla(Qt::Key_F4);
    }
    Dito();

    auto &gerar = Mostrar<TnDMPowerParamTab>("TnLocDPGerarNotasServico");
    Teclar("01032025\n31032025\n\na\n");
    Executar("update EVENTO set CODIGOSERVICONOTA = null");
    Tecla(Qt::Key_F9);
    EXPECT_NE(Dito().find("escolha-o em Cadastros > Tabelas > Eventos."), std::string::npos);
    Executar("update EVENTO set CODIGOSERVICONOTA = 1 where CODIGOEVENTO = 4");
    const Variant hoje = gerar.Param("pDataEmissao").AsDate();
    // A day in the future is asked about before the invoices are generated, so after Não the table
    // is still empty.
    gerar.Param("pDataEmissao") = EncodeDate(2090, 12, 31);
    respostas->Fila = {"Não"};
    Tecla(Qt::Key_F9);
    EXPECT_TRUE(Dito().starts_with("O dia 31/12/2090 ainda não chegou"));
    EXPECT_EQ(Valor("select count(*) from NOTASERVICO"), 0);
    gerar.Param("pDataEmissao") = hoje;
    Tecla(Qt::Key_F9);
    // The fee of 100 is invoiced to the two owners by their shares, 60 and 40, with a service tax
    // of 2 percent: 1.2 and 0.8.
    EXPECT_EQ(Grade(gerar, "NUMERO BRUTO ISS"), "1 60 1.2|2 40 0.8") << Dito();
    EXPECT_EQ(Grade(Rodar("TnLocDPListarNotasServico", {{"pNumeroInicial", 2}}), "NUMERO LIQUIDO"), "2 40");
    respostas->Fila = {"Sim"};
    // The list starts at number 2 and has one row, so F8 cancels that invoice and number 1 stays
    // valid.
    Tecla(Qt::Key_F8);
    EXPECT_EQ(Linhas("select NUMERONOTASERV, CANCELADANOTA from NOTASERVICO order by 1"), "1 0|2 1");
    // March is split by owner: 600 with 60 of the fee for one, 400 with 40 for the other. The
    // declaration for owner 8 has only the second row.
    EXPECT_EQ(Grade(Rodar("TnLocDPInformeRendimentos", {{"pAno", 2025}}), "MES VALOR COMISSAO"), "3 600 60|3 400 40");
    EXPECT_EQ(Grade(Rodar("TnLocDPDimob", {{"pAno", 2025}, {"pCodigoPessoaFin", 8}}), "MES VALOR COMISSAO"), "3 400 40");

    Executar("insert into VENDA (CODIGOESCRIT, CODIGOVENDA, TIPOVENDA, TIPOOPERACAOIMOBILIARIO, DATAVENDA, VALORTOTALVENDA) "
             "values (1, 5, 0, 0, '2025-03-01', 1000)");
    Executar("insert into VENDAIMOVEL values (1, 5, 1, 1000)");
    Executar("insert into VENDACOMPRADOR values (1, 5, 9, 100)");
    Dito();
    Rodar("TnLocDPDimob", {{"pAno", 2025}, {"pLocacao", 0}, {"pIntermediacao", 1}});
    EXPECT_NE(Dito().find("A venda 5 sai com o valor 0"), std::string::npos) << "it has no seller";
}

}
