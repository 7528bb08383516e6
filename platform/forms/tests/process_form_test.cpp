/*
 * Opens process modules in their forms and works them by keyboard and mouse: parameters are typed
 * on the first page, F9 runs the process, and its rows appear in a grid on another page where they
 * may be corrected and stored. The modules declared here are small processes that count or record
 * what happens to them. Their fields come from TOML texts given at registration. A test creates
 * the module first and then shows the form on it, so the form has to go before the module. Much of
 * it is about where the focus lies, since the next letters go there.
 */
#include "nDBGrid.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDMPowerParamWizard.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFraControle.h"
#include "nFrmPowerParam.h"
#include "nPainelCampos.h"
#include "nPessoaNoForm.h"
#include <QLabel>
#include <QLineEdit>
#include <QMenuBar>
#include "nSemControles.h"
#include "nUtilDB.h"
#include <QTabWidget>
#include <QToolBar>
#include <QToolButton>

namespace {

// The order of the grid fields matters: Executar fills them by position, and one test clicks into
// column 2, which is PAGAR. The lower limit of VALOR is what makes the typed -5 a refused value.
const char *const Recibos = R"x(
Caption = "Gerar Recibos"
[Fields.pData]
Tipo     = "TnDateField"
Required = true
[Fields.pValor]
Tipo         = "TnFMTBCDField"
Precision    = 2
[Grid.CODIGO]
Tipo = "TnIntegerField"
[Grid.VALOR]
Tipo      = "TnFMTBCDField"
Precision = 2
MinValue  = 0.5
[Grid.PAGAR]
Tipo         = "TnStringField"
NomesValores = ["Sim=1", "Não=0"]
[Grid.VENCIMENTO]
Tipo = "TnDateField"
)x";

/// Makes three receipts of the value that was asked for.
struct TnLocDPRecibos : TnDMPowerParamTab {
    void DataModuleCreate() override
    {
        TnDMPowerParamTab::DataModuleCreate();
        NaoGravarIniParams = ActionGravar = true;
        // Allows the rows to be corrected in their cells, which the tests with refused amounts
        // need.
        nDBGrid.ReadOnly = false;
    }
    // The page for the result exists before the first run. The second page is added by Executar.
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamTab::DepoisConfigurar(form);
        CriarTab("Recibos");
    }
    void Executar() override
    {
        TnDMPowerParamTab::Executar();
        // Thrown before the rows are emptied, so a refused run leaves the former result alone. The
        // exception carries the name of the parameter, and the form puts the focus there.
        if (Param("pValor").AsFloat() < 0)
            throw EnParam("pValor", "O valor não pode ser negativo.");
        nClientDataSet.EmptyDataSet();
        for (int i = 1; i <= 3; ++i)
            nClientDataSet.AppendRecord({i, Param("pValor").AsFloat()});
        nClientDataSet.First();
        // There is one page after DepoisConfigurar and two after the first run, so further runs
        // don't add "Valores" again.
        if (Abas().size() == 1)
            CriarTab("Valores").Grade = &Valores;
        SetTemAlteracao(true);
    }
    void actGravarExecute() override
    {
        // Brings a row that is still being edited to its end first, so that the sum includes it.
        nClientDataSet.CheckBrowseMode();
        Gravado = nClientDataSet.Agregar("SUM(VALOR)").AsFloat();
        SetTemAlteracao(false);
    }
    // Clears the mark of unsaved changes but leaves the rows as they are.
    void actCancelarExecute() override { SetTemAlteracao(false); }
    double Gravado = 0;
    // This grid shows the same data set as the module's own one, so both pages have the same rows
    // and the same current row.
    TnGrade Valores{.DataSet = &nClientDataSet, .Nome = "Valores"};
};

}

class FormProcesso : public PessoaNoForm {
protected:
    void TearDown() override
    {
        EsquecerClasses();
        BancoDeTeste::TearDown();
    }
};

TEST_F(FormProcesso, ParametersAreTypedTheRunBringsItsPageAndThatIsSaved)
{
    Registrar<TnLocDPRecibos>("TnLocDPRecibos", Recibos);
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    const auto controle = [&](const char *nome) { return form->Parametros().PegarFraControl(processo->Campo(nome)); };
    EXPECT_TRUE(controle("pData")->isAncestorOf(QApplication::focusWidget()));
    {
        TnRespostas respostas;
        // pData is required and still empty, so the run stops with one message and the focus goes
        // to that field.
        Tecla(Qt::Key_F9);
        EXPECT_EQ(respostas.Perguntas.size(), 1) << "the date is missing";
        EXPECT_TRUE(controle("pData")->isAncestorOf(QApplication::focusWidget()));
        // Digitar also confirms the field, so the letters that follow reach the next one, pValor.
        // Letras leaves the text open.
        Digitar("050324");
        Letras("-1");
        Tecla(Qt::Key_Return, Qt::ControlModifier);
        EXPECT_EQ(respostas.Perguntas.last(), "O valor não pode ser negativo.");
        EXPECT_TRUE(controle("pValor")->isAncestorOf(QApplication::focusWidget()));
        EXPECT_EQ(controle("pValor")->GetAsString(), "-1,00");
    }
    // The refused -1,00 was left in the field for correction; with all of it selected, the new
    // amount replaces it.
    controle("pValor")->SelecionarConteudo();
    Letras("100,5"); // the run takes what is still being typed
    Tecla(Qt::Key_F9);
    auto *abas = form->findChild<QTabWidget *>();
    const auto pagina = [&] { return abas->tabText(abas->currentIndex()).remove('&'); };
    EXPECT_EQ(pagina(), "Recibos");
    TnDBGrid *grid = form->Grid(processo->nDBGrid);
    ASSERT_TRUE(grid && grid->hasFocus());
    EXPECT_TRUE(grid->TextoVazio.isEmpty()) << "it found rows, which storing may take away";
    Tecla(Qt::Key_P, Qt::AltModifier);
    EXPECT_EQ(pagina(), "Parâmetros");
    EXPECT_TRUE(controle("pData")->isAncestorOf(QApplication::focusWidget()));
    // Typed over 05/03/2024: day and month are replaced, and the year of the date that stood there
    // is kept.
    Digitar("0112");
    EXPECT_EQ(processo->Param("pData").AsString(), "01/12/2024") << "the year stays, though the last December is nearer";
    Tecla(Qt::Key_R, Qt::AltModifier);
    EXPECT_TRUE(grid->hasFocus());
    EXPECT_TRUE(form->Grid(processo->Valores)) << "a page that the run has added, with a grid of its own";

    // The result is corrected in its cells and saved.
    grid->SetSelectedField(processo->nClientDataSet["VALOR"]);
    // -5 is below the MinValue of 0.5, so the cell stays open with its message. Esc then gives
    // back the 100.5 of the run.
    Letras("-5");
    Tecla(Qt::Key_Return);
    const auto *aviso = grid->findChild<QLabel *>("aviso");
    EXPECT_EQ(aviso ? aviso->text() : QString(), "O campo \"VALOR\" não aceita menos que 0,5.");
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(processo->nClientDataSet["VALOR"].AsFloat(), 100.5) << "what was given up isn't stored";
    Letras("200");
    Tecla(Qt::Key_Return);
    {
        // The corrected 200 isn't saved yet, so leaving asks, and "Cancelar" keeps the form open.
        TnRespostas respostas{"Cancelar"};
        EXPECT_FALSE(form->PodeFechar());
    }
    Tecla(Qt::Key_P, Qt::AltModifier);
    // F4 has two meanings: in a date it opens the calendar, elsewhere it saves. `Gravado` staying
    // 0 shows that nothing was saved by the way.
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(QApplication::activePopupWidget()) << "the calendar of the date";
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(processo->Gravado, 0);
    Tecla(Qt::Key_R, Qt::AltModifier);
    grid->SetSelectedField(processo->nClientDataSet["VENCIMENTO"]);
    Tecla(Qt::Key_F2);
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(QApplication::activePopupWidget()) << "that of an open cell";
    // The first Esc closes the calendar, the second the cell.
    Tecla(Qt::Key_Escape);
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(processo->Gravado, 0);
    Tecla(Qt::Key_F4); // as right behind F9
    // The first row was corrected to 200 and the other two still have 100.5 each: 200 + 100.5 +
    // 100.5 = 401.
    EXPECT_EQ(processo->Gravado, 401);
    EXPECT_TRUE(form->PodeFechar());
    form.reset();
}

TEST_F(FormProcesso, WhatIsRefusedOnAnotherPageComesIntoSightAndIsTypedAnew)
{
    Registrar<TnLocDPRecibos>("TnLocDPRecibos", Recibos);
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    // pValor stays empty and counts as 0, which the process accepts, so there are three rows to
    // work with.
    processo->Param("pData") = "05/03/2024";
    Tecla(Qt::Key_F9);
    TnDBGrid *grid = form->Grid(processo->nDBGrid);
    QTabBar &barra = *form->findChild<QTabWidget *>()->tabBar();
    const auto irPara = [&](int pagina) {
        QTest::mouseClick(&barra, Qt::LeftButton, {}, barra.tabRect(pagina).center());
        QCoreApplication::processEvents();
    };
    // Leaves a refused amount behind: the page can be changed in spite of it, and the focus really
    // goes over to the parameters.
    const auto recusar = [&] {
        grid->SetSelectedField(processo->nClientDataSet["VALOR"]);
        Letras("-5");
        irPara(0);
        EXPECT_TRUE(form->Parametros().isAncestorOf(QApplication::focusWidget()));
    };
    recusar();
    irPara(1);
    // Back on the page, the refused cell is ready to be typed over: the result is 7, not something
    // added to the -5.
    Digitar("7");
    EXPECT_EQ(processo->nClientDataSet["VALOR"].AsFloat(), 7);

    processo->nClientDataSet.First();
    recusar();
    // Saving from the other page must neither store nor fail unseen: it goes back to the page with
    // the refused cell.
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(processo->Gravado, 0);
    EXPECT_EQ(barra.currentIndex(), 1);
    Digitar("8");
    EXPECT_EQ(processo->nClientDataSet["VALOR"].AsFloat(), 8);

    irPara(0);
    // The same the other way round: 31 February is refused among the parameters, and saving from
    // the rows leads back to page 0.
    Letras("3102");
    irPara(1);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(processo->Gravado, 0);
    EXPECT_EQ(barra.currentIndex(), 0);
    Digitar("060324");
    EXPECT_EQ(processo->Param("pData").AsString(), "06/03/2024");

    // With another date there are no rows any more, nor what was refused in them.
    irPara(1);
    processo->nClientDataSet.First();
    recusar();
    // The new date is taken over by the saving itself, and this handler then removes the rows. The
    // refused -5 goes with them, so nothing is left to hold the saving up.
    processo->Campo("pData").Definicao.OnChange = [&](TField &) { processo->nClientDataSet.EmptyDataSet(); };
    Letras("070324");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(barra.currentIndex(), 0);
    EXPECT_TRUE(processo->nClientDataSet.IsEmpty());
    EXPECT_FALSE(processo->TemAlteracao()) << "it was stored";
    form.reset();
}

TEST_F(FormProcesso, WhatIsRefusedOutOfSightIsLookedForOnceAndToldUnderItsField)
{
    Registrar<TnDMClientDataSet>("TnMobDCTPIMOVEL", R"x(
Caption       = "Tipos de Imóvel"
ChavePrimaria = "CODIGOTPIMOVEL"
TipoObjeto    = 2
CommandText   = "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL from TPIMOVEL t_t order by t_t.CODIGOTPIMOVEL"
)x");
    Registrar<TnLocDPRecibos>("TnLocDPRecibos",
                              (QByteArray(Recibos) + R"x(
[Fields.pTipo]
Tipo                  = "TnIntegerField"
LinkLookupDataSetNome = "TnMobDCTPIMOVEL"
LinkLookupResultField = "DSTPIMOVEL"
LinkLookupPesquisa    = "DSTPIMOVEL"
)x")
                                  .constData());
    // "Sal" fits both Sala and Salão, so it can't be resolved to one entry and a list to choose
    // from has to be shown.
    for (const char *tipo : {"7, 1, 'Sala'", "8, 1, 'Salão'"})
        Executar(QString("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (%1)").arg(QString::fromUtf8(tipo)));
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    processo->Param("pData") = "05/03/2024";
    Tecla(Qt::Key_F9);
    QTabBar &barra = *form->findChild<QTabWidget *>()->tabBar();
    const auto irPara = [&](int pagina) {
        QTest::mouseClick(&barra, Qt::LeftButton, {}, barra.tabRect(pagina).center());
        QCoreApplication::processEvents();
    };
    irPara(0);
    TnFraControle &tipo = *form->Parametros().PegarFraControl(processo->Campo("pTipo"));
    tipo.setFocus();
    Letras("Sal");
    // Empty answers leave the list without a choice, so the typed text stays unresolved.
    TnRespostas respostas{"", "", ""};
    irPara(1);
    processo->EdVisibleField("pValor", false); // the field moves up
    // Changing the page has already looked for the text. The list is emptied here so that the
    // single entry below counts what the saving alone asks.
    respostas.Perguntas.clear();
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(respostas.Perguntas, QStringList{"Tipos de Imóvel"});
    EXPECT_EQ(barra.currentIndex(), 0);
    EXPECT_TRUE(tipo.isAncestorOf(QApplication::focusWidget()));
    const QRect dito = form->findChild<QLabel *>("aviso")->geometry();
    EXPECT_NE(Aviso(*form), "");
    // Shows the same message again, now that the layout has settled. If the first one had been
    // placed before the field moved up, the two positions would differ.
    tipo.MostrarErro(Aviso(*form));
    EXPECT_EQ(dito, form->findChild<QLabel *>("aviso")->geometry());
    form.reset();
}

TEST_F(FormProcesso, TheKeysStayWithTheRowsWhenTheMenuIsAskedOrTheirRowGoes)
{
    Registrar<TnLocDPRecibos>("TnLocDPRecibos", Recibos);
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    processo->nDBGrid.Incluir = true;
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    processo->Param("pData") = "05/03/2024";
    Tecla(Qt::Key_F9);
    TnDBGrid *grid = form->Grid(processo->nDBGrid);
    grid->SetSelectedField(processo->nClientDataSet["VALOR"]);
    Letras("20");
    // The pointer becomes null if the cell's editor is deleted, so the check below can tell
    // whether the cell has outlived the visit to the menu.
    const QPointer<QWidget> celula = ComFoco();
    auto *menu = new QMenuBar(form.get());
    menu->addAction("Movimentos");
    menu->show();
    menu->setFocus(Qt::MenuBarFocusReason);
    ASSERT_TRUE(menu->hasFocus());
    QCoreApplication::processEvents();
    ASSERT_TRUE(celula && celula->isVisible());
    celula->setFocus(Qt::MenuBarFocusReason);
    // Added to the open "20", it gives 200. A cell that had been closed and opened anew would hold
    // 0.
    Digitar("0");
    processo->nClientDataSet.First();
    EXPECT_EQ(processo->nClientDataSet["VALOR"].AsFloat(), 200);

    // Another window comes to the front while a cell is open.
    {
        QTabWidget janelas;
        janelas.addTab(form.get(), "Recibos");
        auto *outra = new QLineEdit;
        janelas.addTab(outra, "Outra");
        janelas.show();
        janelas.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&janelas));
        grid->setFocus();
        grid->SetSelectedField(processo->nClientDataSet["VALOR"]);
        Letras("30");
        // Going to the other tab stores the open 30. On the way back the focus has to be in the
        // grid, as the cell is closed by then.
        janelas.setCurrentWidget(outra);
        QCoreApplication::processEvents();
        EXPECT_EQ(processo->nClientDataSet["VALOR"].AsFloat(), 30);
        janelas.setCurrentWidget(form.get());
        EXPECT_TRUE(QTest::qWaitFor([&] { return grid->hasFocus(); }, 1000));
        // The tab widget would delete the form as its child at the end of the block, although
        // `form` owns it, so the form is taken out first.
        form->setParent(nullptr);
    }
    form->show();
    form->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(form.get()));
    grid->setFocus();

    Tecla(Qt::Key_N, Qt::ControlModifier);
    grid->edit(grid->currentIndex());
    // The focus is now in the cell of the new row. That cell disappears when the empty row is
    // replaced, and the grid has to take the keys over.
    ASSERT_FALSE(grid->hasFocus());
    Tecla(Qt::Key_N, Qt::ControlModifier); // the row is still empty, and another one takes its place
    EXPECT_TRUE(grid->hasFocus());
    Digitar("7");
    EXPECT_EQ(processo->nClientDataSet["CODIGO"].AsInteger(), 7);
    // Drops the unfinished row, and the line after it clears the mark of changes, so nothing is
    // left to be asked about.
    processo->nClientDataSet.Cancel();
    processo->SetTemAlteracao(false);
    form.reset();
}

TEST_F(FormProcesso, TheMarkOfAFieldThatIsNeededNowIsSeenWhole)
{
    Registrar<TnDMPowerParam>("TnLocDPMover", R"x(
Caption = "Mover"
[Fields.pTipo]
Tipo = "TnIntegerField"
[Fields.pDestino]
Tipo              = "TnIntegerField"
DisplayLabel      = "Estoque de Destino"
ExpressaoRequired = "pTipo = 1"
)x");
    auto processo = CriarDMNovo<TnDMPowerParam>("TnLocDPMover");
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    // The condition becomes true after the form is laid out, so the label grows by its asterisk
    // and must be given more width; processEvents lets the layout do that.
    processo->Param("pTipo") = 1;
    QCoreApplication::processEvents();
    const auto rotulos = form->findChildren<QLabel *>();
    const auto rotulo = std::ranges::find_if(rotulos, [](const QLabel *r) { return r->text().startsWith("Estoque de Destino"); });
    ASSERT_NE(rotulo, rotulos.end());
    EXPECT_TRUE((*rotulo)->text().endsWith('*'));
    EXPECT_GE((*rotulo)->width(), (*rotulo)->sizeHint().width());
    form.reset();
}

TEST_F(FormProcesso, AClickTicksTheRowThatIsMeant)
{
    Registrar<TnLocDPRecibos>("TnLocDPRecibos", Recibos);
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    processo->Param("pData") = Date();
    const auto form = Mostrar<TnFrmPowerParam>(*processo);
    Tecla(Qt::Key_F9);
    TnDBGrid *grid = form->Grid(processo->nDBGrid);
    ASSERT_TRUE(grid);
    // Goes through all the rows and joins the codes of the ticked ones, such as "2,3".
    const auto marcadas = [&] {
        QStringList codigos;
        processo->nClientDataSet.EmTodas([&] {
            if (processo->nClientDataSet["PAGAR"].AsBoolean())
                codigos << processo->nClientDataSet["CODIGO"].AsString();
        });
        return codigos.join(',');
    };
    // Rows count from 0 and codes from 1, so lugar(1) lies on the receipt with code 2. Column 2 is
    // PAGAR.
    const auto lugar = [&](int linha) { return grid->visualRect(grid->model()->index(linha, 2)).center(); };
    QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, lugar(1));
    EXPECT_EQ(marcadas(), "2");
    QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, lugar(2));
    QTest::mouseDClick(grid->viewport(), Qt::LeftButton, {}, lugar(2)); // the second half of a double click
    EXPECT_EQ(marcadas(), "2,3");
    // A second click takes the tick of row 2 away again, which leaves 3 alone.
    QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, lugar(1));
    EXPECT_EQ(marcadas(), "3");
    grid->SetSelectedField(processo->nClientDataSet["VALOR"]);
    // The last click made row 2 the current one, so it is the one that Space ticks, although the
    // selected column is VALOR.
    Tecla(Qt::Key_Space); // an amount doesn't begin with it
    EXPECT_EQ(marcadas(), "2,3");
}

TEST_F(FormProcesso, EscGivesUpTheChangesBeforeItClosesTheForm)
{
    Registrar<TnLocDPRecibos>("TnLocDPRecibos", Recibos);
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    processo->ActionCancelar = true;
    processo->Param("pData") = EncodeDate(2024, 3, 5);
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    Tecla(Qt::Key_F9);
    // "Enter" takes the button that is offered first, and that keeps the changes; "Sim" discards
    // them. Hence one question for each round.
    TnRespostas respostas{"Enter", "Sim"};
    for (const bool fica : {true, false}) {
        Tecla(Qt::Key_Escape);
        EXPECT_EQ(processo->PerguntaAoSair().isEmpty(), !fica);
    }
    EXPECT_EQ(respostas.Perguntas, QStringList(2, "Deseja descartar as alterações?"));
    QKeyEvent sair(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
    // Starts as not accepted, so it would count as taken only if the form accepted it expressly.
    sair.ignore();
    QApplication::sendEvent(form.get(), &sair);
    EXPECT_FALSE(sair.isAccepted()) << "now it is the window's";
    form.reset();
}

TEST_F(FormProcesso, ADayThatIsTypedOverADateStaysInItsMonth)
{
    Registrar<TnLocDPRecibos>("TnLocDPRecibos", Recibos);
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    processo->Param("pData") = EncodeDate(2024, 3, 1);
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    // Only the day is typed: month and year come from the 01/03/2024 in the field, whatever
    // today's date is.
    Digitar("15");
    EXPECT_EQ(processo->Param("pData").AsDate(), EncodeDate(2024, 3, 15));
    form.reset();
}

TEST_F(FormProcesso, ADayWithoutItsYearMeansWhatTheFieldIsFor)
{
    Registrar<TnDMPowerParam>("TnLocDPDatas", R"x(
Caption = "Datas"
[Fields.pData]
Tipo         = "TnDateField"
DisplayLabel = "Data do Pagamento"
[Fields.pVencimento]
Tipo = "TnDateField"
[Fields.pEmissao]
Tipo = "TnDateField"
[Fields.pDataRescisao]
Tipo = "TnDateField"
[Fields.pDataInicial]
Tipo = "TnDateField"
[Fields.pDataFinal]
Tipo = "TnDateField"
[Fields.pReferencia]
Tipo     = "TnDateField"
TipoData = "ntdMesAno"
)x");
    // Two days on either side of a new year, so that the nearest date often lies in another year
    // than today.
    const TDateTime dezembro = EncodeDate(2026, 12, 28), janeiro = EncodeDate(2027, 1, 5);
    // Each row gives today, the field, the date shown in it, what is typed and what must come out.
    // On 28/12/2026 a due date typed as 10/3 means 2027, since that March is nearer than the last
    // one. The order of the rows matters, because the other fields keep their values: 31 typed in
    // pDataFinal becomes 31/03/2025 because the row before has set pDataInicial to 01/03/2025.
    const struct {
        TDateTime hoje;
        const char *campo;
        TDateTime mostrada;
        const char *digitado, *valor;
    } casos[] = {{dezembro, "pVencimento", {}, "10/3", "10/03/2027"}, // near today
                 {janeiro, "pVencimento", {}, "28/12", "28/12/2026"},
                 {janeiro, "pVencimento", {}, "10/8", "10/08/2027"},
                 {dezembro, "pVencimento", EncodeDate(2028, 5, 10), "15/4", "15/04/2028"},
                 {dezembro, "pVencimento", EncodeDate(2026, 12, 10), "10/1", "10/01/2027"},
                 {dezembro, "pData", dezembro, "4/1", "04/01/2027"},
                 {janeiro, "pData", janeiro, "28/12", "28/12/2026"},
                 {dezembro, "pData", dezembro, "20/5", "20/05/2026"},
                 {dezembro, "pVencimento", {}, "20/6", "20/06/2026"}, // near its document's
                 {dezembro, "pVencimento", dezembro, "10/8", "10/08/2026"},
                 {dezembro, "pEmissao", {}, "10/1", "10/01/2027"},
                 {dezembro, "pDataRescisao", dezembro, "28/2", "28/02/2027"}, // given notice of

                 {dezembro, "pDataInicial", EncodeDate(2026, 12, 1), "1/12", "01/12/2026"},
                 {dezembro, "pDataInicial", EncodeDate(2025, 1, 1), "1/2", "01/02/2025"},
                 {dezembro, "pDataFinal", EncodeDate(2025, 12, 31), "28", "28/02/2025"}, // whatever stood there
                 {janeiro, "pDataInicial", janeiro, "1/1", "01/01/2027"},
                 {janeiro, "pDataFinal", {}, "31/12", "31/12/2027"},
                 {janeiro, "pDataFinal", EncodeDate(2027, 1, 31), "31/12", "31/12/2027"},
                 {janeiro, "pDataInicial", EncodeDate(2025, 1, 1), "1/3", "01/03/2025"},
                 {janeiro, "pDataFinal", EncodeDate(2025, 1, 31), "31", "31/03/2025"}, // not before its beginning
                 {dezembro, "pReferencia", {}, "1", "01/01/2027"},
                 {dezembro, "pReferencia", {}, "6", "01/06/2026"},
                 {dezembro, "pReferencia", {}, "11", "01/11/2026"}};
    auto processo = CriarDMNovo<TnDMPowerParam>("TnLocDPDatas");
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    for (const auto &[hoje, campo, mostrada, digitado, valor] : casos) {
        FixarRelogio(hoje);
        // A date left empty in the table clears the field, so that no former value gives a hint of
        // the year.
        processo->Param(campo) = mostrada ? Variant(mostrada) : Variant();
        form->Parametros().Focar(processo->Campo(campo));
        Digitar(digitado);
        EXPECT_EQ(processo->Campo(campo).AsString(), valor) << campo << " " << digitado;
    }
    // The fixed day would otherwise still hold for the tests that follow.
    FixarRelogio({});
    form.reset();
}

TEST_F(FormProcesso, TheSameBranchOfAnotherCompanyHasItsOwnName)
{
    // Both rows have CODIGOESTAB 1; only together with the company does the number say which
    // branch is meant.
    Executar("create table FILIAL (CODIGOEMPRESA integer, CODIGOESTAB integer, NOMEESTAB varchar(20))");
    for (const char *filial : {"1, 1, 'Norte'", "2, 1, 'Sul'"})
        Executar(QString("insert into FILIAL values (%1)").arg(filial));
    Registrar<TnDMClientDataSet>("TnZovDCFILIAL", R"x(
TipoObjeto  = 2
CommandText = "select t_t.CODIGOEMPRESA, t_t.CODIGOESTAB, t_t.NOMEESTAB from FILIAL t_t"
)x");
    // The lookup has two key fields. The company is declared after the branch and is found by its
    // name, pCodigoEmpresa for CODIGOEMPRESA.
    Registrar<TnDMPowerParam>("TnFisDPReceber", R"x(
Caption = "Receber"
[Fields.pCodigoEstab]
Tipo                  = "TnIntegerField"
LinkKeyFields         = "CODIGOEMPRESA;CODIGOESTAB"
LinkLookupDataSetNome = "TnZovDCFILIAL"
LinkLookupResultField = "NOMEESTAB"
[Fields.pCodigoEmpresa]
Tipo = "TnIntegerField"
)x");
    auto processo = CriarDMNovo<TnDMPowerParam>("TnFisDPReceber");
    processo->Param("pCodigoEmpresa") = processo->Param("pCodigoEstab") = 1;
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    const auto *nome = form->Parametros().PegarFraControl(processo->Campo("pCodigoEstab"))->findChild<QLabel *>();
    ASSERT_TRUE(nome);
    EXPECT_EQ(nome->text(), "Norte");
    // The branch number itself doesn't change here, yet its name has to be looked up again: (1, 1)
    // is Norte and (2, 1) is Sul.
    processo->Param("pCodigoEmpresa") = 2;
    EXPECT_EQ(nome->text(), "Sul");
    form.reset();
}

TEST_F(FormProcesso, WhatBelongsToAnotherOfficeLeavesTheScreen)
{
    Registrar<TnLocDPRecibos>("TnLocDPRecibos", Recibos);
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    processo->Param("pData") = EncodeDate(2024, 3, 5);
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    Tecla(Qt::Key_F9);
    ASSERT_EQ(processo->nClientDataSet.RecordCount(), 3);
    // The rows belong to the former selection. They have to go together with the mark of unsaved
    // changes, or leaving would ask about rows that nobody sees.
    form->SelecaoMudou();
    EXPECT_TRUE(processo->nClientDataSet.IsEmpty());
    EXPECT_TRUE(form->PodeFechar()) << "there is nothing to store";
    form.reset();
}

namespace {

/// A list to be marked, which is there as soon as the form is.
struct TnLocDPVencidos : TnDMPowerParamGrid {
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        // Keeps the controls from following each of the 101 rows. It works until the end of the
        // function, so the grid is brought up to date once.
        const TnSemControles semControles(nClientDataSet);
        nClientDataSet.EmptyDataSet();
        for (int i = 0; i < 100; ++i)
            nClientDataSet.AppendRecord({"0", "Ana", 1});
        // The row that can hold a long amount is the last one, while First() makes another one
        // current. The column's width must therefore come from more than the current row.
        nClientDataSet.AppendRecord({"0", "Total", Maior});
        nClientDataSet.First();
        ++Vezes;
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamGrid::DepoisConfigurar(form);
        form.CriarToolButton("Conciliar", "Conciliar", "Ctrl+K", [this] { ++Conciliados; });
        form.CriarToolButton("Descer", "Descer", "Ctrl+Down", [this] { ++Passos; });
    }
    double Maior = 1;
    int Vezes = 0, Conciliados = 0, Passos = 0;
};

}

TEST_F(FormProcesso, AListIsMarkedFromAnyColumnAndShowsItsAmountsWhole)
{
    Registrar<TnLocDPVencidos>("TnLocDPVencidos", R"x(
Caption = "Vencidos"
[Grid.MARCAR]
Tipo         = "TnStringField"
Size         = 1
NomesValores = ["Sim=1", "Não=0"]
[Grid.NOME]
Tipo    = "TnStringField"
Size    = 20
Enabled = false
[Grid.VALOR]
Tipo      = "TnFloatField"
Precision = 2
Enabled   = false
)x");
    auto processo = CriarDMNovo<TnLocDPVencidos>("TnLocDPVencidos");
    processo->nDBGrid.ReadOnly = false;
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    // No key was pressed: this process runs by itself when its form is shown.
    ASSERT_EQ(processo->Vezes, 1);
    TnDBGrid *grid = form->Grid(processo->nDBGrid);
    grid->setFocus();
    // NOME is disabled and can't be typed in, so Space marks the row through MARCAR instead.
    grid->SetSelectedField(processo->nClientDataSet["NOME"]);
    Tecla(Qt::Key_Space);
    EXPECT_EQ(processo->nClientDataSet["MARCAR"].AsString(), "1");

    // Another row than the current one has the long amount.
    const int antes = grid->columnWidth(2);
    processo->Maior = 123456789012.34;
    form->SelecaoMudou();
    EXPECT_EQ(processo->Vezes, 2);
    EXPECT_GT(grid->columnWidth(2), antes);

    // Behind another window it doesn't speak.
    form->hide();
    // While the form is hidden the change is only remembered. Showing it again makes up for it
    // with a single run, from 2 to 3.
    form->SelecaoMudou();
    QCoreApplication::processEvents();
    EXPECT_EQ(processo->Vezes, 2);
    form->show();
    QCoreApplication::processEvents();
    EXPECT_EQ(processo->Vezes, 3);

    // Each button gets two quick clicks. Executar and Conciliar must count them as one, while
    // Descer, meant for stepping, takes both.
    for (const QToolButton *botao : form->findChildren<QToolButton *>())
        if (QStringList{"Executar", "Conciliar", "Descer"}.contains(botao->text()))
            QTest::mouseDClick(form->windowHandle(), Qt::LeftButton, {}, botao->mapTo(form.get(), botao->rect().center()));
    QCoreApplication::processEvents();
    EXPECT_EQ(processo->Vezes, 4) << "a double click is one";
    EXPECT_EQ(processo->Conciliados, 1);
    EXPECT_EQ(processo->Passos, 2) << "these are clicked quickly";
    form.reset();
}

namespace {

/// What it does can be done once, or again.
struct TnPatDPBaixar : TnDMPowerParamGrid {
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        // Rows are added without removing the former ones, so the result of several runs gathers
        // in the grid: 13, then 6.
        nClientDataSet.AppendRecord({Param("pBem").AsInteger()});
        // Emptying a required parameter tells the form that another one is to be typed.
        if (Esvazia)
            Param("pValor") = Variant();
    }
    bool Esvazia = true;
};

}

TEST_F(FormProcesso, TheNextOneIsTypedAsTheFirstWas)
{
    Registrar<TnPatDPBaixar>("TnPatDPBaixar", R"x(
Caption            = "Baixar"
NaoGravarIniParams = true
[Fields.pBem]
Tipo     = "TnIntegerField"
Required = true
[Fields.pValor]
Tipo     = "TnIntegerField"
Required = true
[Grid.BEM]
Tipo = "TnIntegerField"
)x");
    auto processo = CriarDMNovo<TnPatDPBaixar>("TnPatDPBaixar");
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    TnRespostas respostas; // of a key in the wrong field
    // The same keys are typed in both rounds. After the first run the focus must be in pBem again,
    // although pValor is the one that was emptied, or the 6 would end up in the wrong field.
    for (const char *bem : {"13", "6"}) {
        Digitar(bem);
        Letras("23");
        Tecla(Qt::Key_F9);
    }
    EXPECT_EQ(GetFieldRecordValues(processo->nClientDataSet, "BEM"), (VariantList{13, 6}));

    // Now both parameters keep their values, so the form has nothing left to ask for.
    processo->Esvazia = false;
    Digitar("7");
    Letras("23");
    Tecla(Qt::Key_F9);
    EXPECT_TRUE(form->Grid(processo->nDBGrid)->hasFocus()) << "nothing is asked for: one looks at the result";
    form.reset();
}

TEST_F(FormProcesso, TheRoomThatIsLeftGoesToTheColumnThatAsksForIt)
{
    Registrar<TnDMPowerParamGrid>("TnLocDPNomes", R"x(
Caption = "Nomes"
[Grid.NOME]
Tipo = "TnStringField"
Size = 40
[Grid.RUA]
Tipo = "TnStringField"
Size = 40
)x");
    // Makes a module and a form for each measurement, so no width is carried over. Locals end in
    // reverse order, the form before its module.
    const auto larguras = [](const QString &campo) {
        auto processo = CriarDMNovo<TnDMPowerParamGrid>("TnLocDPNomes");
        processo->nDBGrid.AutoSizeField = campo;
        auto form = Mostrar<TnFrmPowerParam>(*processo);
        const TnDBGrid *grid = form->Grid(processo->nDBGrid);
        return std::pair{grid->columnWidth(0), grid->columnWidth(1)};
    };
    const auto juntas = larguras(""), rua = larguras("RUA");
    // Both columns have the same Size. When RUA asks for the room, NOME gets less, and the equal
    // sums show that the grid is filled to the same width in both cases.
    EXPECT_LT(rua.first, juntas.first);
    EXPECT_EQ(rua.first + rua.second, juntas.first + juntas.second);
}

TEST_F(FormProcesso, TheRowsOfAResultAreSearched)
{
    Registrar<TnLocDPRecibos>("TnLocDPRecibos", Recibos);
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    processo->Param("pData") = EncodeDate(2024, 3, 5);
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    Tecla(Qt::Key_F9);
    TnDBGrid *grid = form->Grid(processo->nDBGrid);
    grid->SetSelectedField(processo->nClientDataSet["CODIGO"]);
    // This is the text to search for; it is typed into the question that Ctrl+F asks.
    TnRespostas respostas{"3"};
    Tecla(Qt::Key_F, Qt::ControlModifier);
    EXPECT_EQ(processo->nClientDataSet["CODIGO"].AsInteger(), 3);
    // Searching on from the only match must not lose the row.
    Tecla(Qt::Key_F3); // there is no other one
    EXPECT_EQ(processo->nClientDataSet["CODIGO"].AsInteger(), 3);
    form.reset();
}

namespace {

/// A step that wants a value and hands it to the others.
struct TnLocDPPasso : TnDMPowerParam, IWizardItem {
    void SetControl(IWizardControl &assistente) override
    {
        // The assistant calls this function when the step is to be left. An exception keeps the
        // step open, while a good value is stored under the name of its class. Two classes share
        // this type, so a fixed key would let one overwrite the other. An empty field reads as 0
        // and is refused as well.
        assistente.RegistrarSalvar([this, &assistente] {
            if (Param("pValor").AsInteger() == 0)
                throw EnParam("pValor", "Informe o valor.");
            assistente.Valores[ClassName()] = Param("pValor").AsString();
        });
    }
    void Show() override { ++Vezes; }
    int Vezes = 0;
};

struct TnLocDPAssistente : TnDMPowerParamWizard {
    void CriarListaDM() override
    {
        TnDMPowerParamWizard::CriarListaDM();
        AddDP("TnLocDPPasso1", "Primeiro");
        // No test registers this class, so the assistant has to pass over it without leaving a gap
        // between the first and second step.
        AddDP("TnLocDPAusente", "Ausente");
        AddDP("TnLocDPPasso2", "Segundo");
    }
};

}

TEST_F(FormProcesso, AnAssistantGoesOnWhenItsStepIsRight)
{
    for (const char *passo : {"TnLocDPPasso1", "TnLocDPPasso2"})
        Registrar<TnLocDPPasso>(passo, "[Fields.pValor]\nTipo = 'TnIntegerField'");
    Registrar<TnLocDPAssistente>("TnLocDPAssistente", "Caption = 'Novo Contrato'");
    auto assistente = CriarDMNovo<TnLocDPAssistente>("TnLocDPAssistente");
    auto form = Mostrar<TnFrmPowerParamWizard>(*assistente);
    EXPECT_EQ(form->windowTitle(), "Novo Contrato - Primeiro");
    {
        TnRespostas respostas;
        // Alt+Right goes on and Alt+Left goes back. Without a value the step's function throws,
        // and the title shows that the first step is still open.
        Tecla(Qt::Key_Right, Qt::AltModifier);
        EXPECT_EQ(respostas.Perguntas, QStringList("Informe o valor."));
        EXPECT_EQ(form->windowTitle(), "Novo Contrato - Primeiro");
    }
    Letras("12");
    Tecla(Qt::Key_Right, Qt::AltModifier); // takes what is still being typed
    EXPECT_EQ(form->windowTitle(), "Novo Contrato - Segundo") << "a step that isn't there is left out";
    Letras("34");
    // Back to the first step and forward again; the values typed so far must survive this. One
    // more step forward, from the last one, finishes the assistant and closes its form.
    Tecla(Qt::Key_Left, Qt::AltModifier);
    Tecla(Qt::Key_Right, Qt::AltModifier);
    bool fechado = false;
    form->AoFechar = [&] { fechado = true; };
    Tecla(Qt::Key_Right, Qt::AltModifier);
    EXPECT_TRUE(fechado);
    EXPECT_EQ(assistente->Valores, (std::map<QString, QString>{{"TnLocDPPasso1", "12"}, {"TnLocDPPasso2", "34"}}));
    // Shown twice: at the start and after going back.
    EXPECT_EQ(static_cast<TnLocDPPasso &>(*assistente->Passos()[0].Processo).Vezes, 2);
    form.reset();
}
