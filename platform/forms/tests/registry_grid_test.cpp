/*
 * Types and clicks through registry forms shown as grids, then compares what reached the database
 * with what was entered. The string constants are configurations: a test registers one under a
 * class name, and Abrir creates the data module of that name and shows its form, so Registrar must
 * come before Abrir. Keys then pass through the form into the module's data set, while Gravados
 * reads the table back by SQL, which tells a stored row from one still being edited. The last test
 * needs no form and works on a data set in memory.
 */
#include "nDBGrid.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFrmCadGrid.h"
#include "nFuncoesConfigurador.h"
#include "nGridMasterDetail.h"
#include "nPessoaNoForm.h"
#include <QClipboard>
#include <QHeaderView>
#include <QLineEdit>
#include <QToolButton>

namespace {

// The key numbers itself and the other two columns are required, so a new row takes two entries:
// "Casa" and "0" become "1 Casa 0". A row that lacks one of them is refused.
const char *const Tipos = R"x(
Caption       = "Tipos de Imóvel"
ChavePrimaria = "CODIGOTPIMOVEL"
TipoForm      = "ntfCadGrid"
CommandText   = "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL, t_t.TIPOIMOVEL from TPIMOVEL t_t order by t_t.CODIGOTPIMOVEL"
[Fields.CODIGOTPIMOVEL]
AutoIncrementar = true
[Fields.DSTPIMOVEL]
Required = true
[Fields.TIPOIMOVEL]
Required = true
)x";

const char *const Pessoas = R"x(
Caption       = "Pessoas"
ChavePrimaria = "CODIGOPESSOAFIN"
TipoForm      = "ntfCadGrid"
CommandText   = "select t_t.CODIGOPESSOAFIN, t_t.NOME from PESSOAFINANCEIRO t_t order by t_t.CODIGOPESSOAFIN"
)x";

const char *const Referencias = R"x(
Caption       = "Referências"
ChavePrimaria = "CODIGOPESSOAFIN;SEQ"
TipoForm      = "ntfCadGrid"
CommandText   = "select t_t.CODIGOPESSOAFIN, t_t.SEQ, t_t.DSREFERENCIA from PESSOAREFERENCIA t_t order by t_t.SEQ"
[Fields.CODIGOPESSOAFIN]
Visible = false
)x";

// The cell takes a code, and its name comes from TnMobDMTPIMOVEL, which is also the registry
// opened for a missing code. A test has to register that class too and create the table FICHA
// itself.
const char *const Imoveis = R"x(
Caption       = "Imóveis"
ChavePrimaria = "CODIGO"
TipoForm      = "ntfCadGrid"
CommandText   = "select t_t.CODIGO, t_t.CODIGOTPIMOVEL from FICHA t_t order by t_t.CODIGO"
[Fields.CODIGO]
AutoIncrementar = true
Enabled = false
[Fields.CODIGOTPIMOVEL]
TipoControle          = "ntcLinkEdit"
LinkKeyFields         = "CODIGOTPIMOVEL"
LinkLookupDataSetNome = "TnMobDMTPIMOVEL"
LinkLookupCadastro    = "TnMobDMTPIMOVEL"
LinkLookupResultField = "DSTPIMOVEL"
)x";

struct TnMobDMPESSOA : TnDMClientDataSet {
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        TnGridMasterDetail ladoALado(form);
        ladoALado.ConfigurarDetail("TnMobDMPESSOAREFERENCIA", "CODIGOPESSOAFIN");
        ladoALado.ConfigurarMaster(300);
    }
};

class GridCadastro : public PessoaNoForm {
protected:
    // The form goes first because it was built on *modulo. The classes are forgotten once neither
    // object is left, and the base's own clean-up comes last.
    void TearDown() override
    {
        form.reset();
        modulo.reset();
        EsquecerClasses();
        BancoDeTeste::TearDown();
    }
    void Abrir(const QString &classe)
    {
        modulo = CriarDMNovo<TnDMClientDataSet>(classe);
        form = Mostrar<TnFrmCadGrid>(*modulo);
    }
    // Joins the stored rows in the order of their keys, such as "1 Casa 0,2 Sala 2". A null in one
    // of the columns makes the row's whole text null, and list leaves nulls out, so such a row
    // would be missing.
    static QString Gravados()
    {
        return Valor(
                   "select list(CODIGOTPIMOVEL || ' ' || DSTPIMOVEL || ' ' || TIPOIMOVEL) from (select * from TPIMOVEL order by CODIGOTPIMOVEL)")
            .AsString();
    }
    TnDMPtr<TnDMClientDataSet> modulo;
    std::unique_ptr<TnFrmCadGrid> form;
};

}

TEST_F(GridCadastro, RowsAreTypedOneAfterTheOther)
{
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
    Abrir("TnMobDMTPIMOVEL");
    Digitar("Casa");
    Digitar("0"); // the end of the row: it is written, and the next one begins
    EXPECT_EQ(Gravados(), "1 Casa 0");
    Digitar("Sala");
    // "2x" isn't a number, so the form shows a notice and the second row stays unwritten.
    // Backspace takes away the x, and Return then ends the row with the 2.
    Digitar("2x");
    EXPECT_TRUE(Aviso(*form).contains("não é um número")) << Aviso(*form).toStdString();
    EXPECT_EQ(Gravados(), "1 Casa 0");
    Tecla(Qt::Key_Backspace);
    Tecla(Qt::Key_Return);
    EXPECT_EQ(Gravados(), "1 Casa 0,2 Sala 2");

    TnRespostas respostas;
    Tecla(Qt::Key_S, Qt::ControlModifier); // nothing stands in the third row
    EXPECT_EQ(respostas.Perguntas, QStringList());
    EXPECT_EQ(modulo->nClientDataSet.State(), dsBrowse);
}

// The text in the cell hasn't been confirmed when the header is clicked. The press alone mustn't
// move the row; after the release "Galpão" must be stored in row 2. RecNo counts from 1 and the
// grid's rows from 0, and comparing the two holds in whatever order the click leaves the rows.
TEST_F(GridCadastro, AClickOnAColumnsHeadKeepsTheRowAndStoresItsOpenCell)
{
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
    for (const char *linha : {"1, 'Casa', 0", "2, 'Flat', 0", "3, 'Loja', 0"})
        Executar(QString("insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (%1)").arg(linha));
    Abrir("TnMobDMTPIMOVEL");
    Tecla(Qt::Key_Down);
    Letras("Galpão");
    auto &grid = *form->findChild<TnDBGrid *>();
    const int coluna = grid.currentIndex().column();
    const QPoint titulo(grid.columnViewportPosition(coluna) + 20, 5);
    QTest::mousePress(grid.horizontalHeader()->viewport(), Qt::LeftButton, {}, titulo);
    EXPECT_EQ(grid.currentIndex().row(), 1);
    QTest::mouseRelease(grid.horizontalHeader()->viewport(), Qt::LeftButton, {}, titulo);
    EXPECT_EQ(Gravados(), "1 Casa 0,2 Galpão 0,3 Loja 0");
    EXPECT_EQ(grid.currentIndex().row(), modulo->nClientDataSet.RecNo() - 1);
}

TEST_F(GridCadastro, ACorrectedRowKeepsTheCursorWhereverItsColumnsHeadSendsIt)
{
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
    for (const char *linha : {"1, 'Casa', 0", "2, 'Flat', 0"})
        Executar(QString("insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (%1)").arg(linha));
    Abrir("TnMobDMTPIMOVEL");
    auto &grid = *form->findChild<TnDBGrid *>();
    const auto clicarNoTitulo = [&] {
        const QPoint titulo(grid.columnViewportPosition(modulo->nClientDataSet["DSTPIMOVEL"].Index()) + 20, 5);
        QTest::mouseClick(grid.horizontalHeader()->viewport(), Qt::LeftButton, {}, titulo);
    };
    Digitar("Sala"); // the next cell is open now
    // The click sorts by name, where "Flat" comes before "Sala": the corrected row moves from 0 to
    // 1, and the cursor has to go with it.
    clicarNoTitulo();
    EXPECT_EQ(modulo->nClientDataSet["DSTPIMOVEL"].AsString(), "Sala") << "what is typed next is still this row's";
    EXPECT_EQ(grid.currentIndex().row(), 1);
    modulo->nClientDataSet.First();
    clicarNoTitulo();
    EXPECT_EQ(grid.currentIndex().row(), 0) << "who only looks stays at the top";
}

TEST_F(GridCadastro, WhatIsPastedOntoACellTakesItsPlace)
{
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (1, 'Casa', 0)");
    Abrir("TnMobDMTPIMOVEL");
    // Outer blanks and the line end are dropped and the tab becomes a space, so this is stored as
    // "Sala comercial". "Casa" is replaced as a whole, not added to.
    QApplication::clipboard()->setText(" Sala\tcomercial\r\n");
    Tecla(Qt::Key_V, Qt::ControlModifier);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Gravados(), "1 Sala comercial 0");
    Tecla(Qt::Key_C, Qt::ControlModifier);
    EXPECT_EQ(QApplication::clipboard()->text(), "Sala comercial") << "what goes into another cell isn't the whole row";
}

TEST_F(GridCadastro, AfterARefusedRowOneTypesIntoTheCellThatIsMissing)
{
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
    Abrir("TnMobDMTPIMOVEL");
    Digitar("Casa");
    {
        // Return on the empty TIPOIMOVEL tries to end the row, which is refused with one message.
        // No cell is selected before the "0" below, so it completes the row only if the refusal
        // has put the cursor into the missing cell.
        TnRespostas respostas;
        Tecla(Qt::Key_Return);
        EXPECT_EQ(respostas.Perguntas.size(), 1);
    }
    Digitar("0");
    EXPECT_EQ(Gravados(), "1 Casa 0");
}

TEST_F(GridCadastro, WhatIsTypedIntoAnEmptyGridBeginsItsFirstRow)
{
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
    Abrir("TnMobDMTPIMOVEL");
    modulo->nClientDataSet.Cancel();
    form->Grid().setFocus();
    Digitar("Casa");
    Digitar("0");
    EXPECT_EQ(Gravados(), "1 Casa 0");
}

TEST_F(GridCadastro, ACodeIsRegisteredFromItsCell)
{
    Executar("create table FICHA (CODIGO integer not null primary key, CODIGOTPIMOVEL integer)");
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
    Registrar<TnDMClientDataSet>("TnMobDMFICHA", Imoveis);
    Abrir("TnMobDMFICHA");
    {
        TnRespostas respostas;
        Digitar("1");
        ASSERT_EQ(respostas.Perguntas.size(), 1);
        EXPECT_TRUE(respostas.Perguntas[0].contains("não está cadastrado"));
    }
    // Shift+F4 opens a modal window and doesn't return until that is closed. The steps inside it
    // are therefore queued beforehand and run in the window's own event loop.
    QMetaObject::invokeMethod(
        form.get(),
        [&] {
            QWidget *janela = QApplication::activeModalWidget();
            ASSERT_TRUE(janela && QTest::qWaitFor([&] { return janela->isAncestorOf(QApplication::focusWidget()); }));
            Digitar("Castelo");
            Letras("1");
            Tecla(Qt::Key_S, Qt::ControlModifier);
            // Storing closes the window. If a refusal keeps it open, it is closed here, or the
            // Shift+F4 below would go on waiting.
            if (janela->isVisible()) {
                ADD_FAILURE() << Aviso(*janela).toStdString();
                janela->close();
            }
        },
        Qt::QueuedConnection);
    Tecla(Qt::Key_F4, Qt::ShiftModifier);
    EXPECT_EQ(Gravados(), "1 Castelo 1");
    EXPECT_EQ(modulo->Campo("DSTPIMOVEL").AsString(), "Castelo") << "the list shows its name at once";
    form->activateWindow();
    Tecla(Qt::Key_Return); // past the name, which can't be typed: the row is written
    EXPECT_EQ(Valor("select CODIGOTPIMOVEL from FICHA"), Variant(1));
}

TEST_F(GridCadastro, EscTakesBackWhatWasTypedThenLeavesTheCell)
{
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 0, 'Casa')");
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
    Abrir("TnMobDMTPIMOVEL");
    form->Grid().SetSelectedField(modulo->Campo("DSTPIMOVEL"));
    Letras("Sobrado");
    // An open cell is an editor with its own focus. The first Escape takes "Sobrado" back but
    // leaves the editor open; the second closes it and hands the focus to the grid.
    Tecla(Qt::Key_Escape);
    EXPECT_NE(QApplication::focusWidget(), &form->Grid()) << "the cell is still open";
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(QApplication::focusWidget(), &form->Grid());
    EXPECT_EQ(modulo->Campo("DSTPIMOVEL").AsString(), "Casa");
}

TEST_F(GridCadastro, ARowIsWrittenWhenOneLeavesItAndStaysWhenItCantBe)
{
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 0, 'Casa')");
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (2, 2, 'Sala')");
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
    Abrir("TnMobDMTPIMOVEL");
    form->Grid().SetSelectedField(modulo->Campo("DSTPIMOVEL"));
    Letras("Sobrado"); // typing replaces the cell
    Tecla(Qt::Key_Return);
    Tecla(Qt::Key_Escape); // out of the next cell
    Tecla(Qt::Key_Down);
    EXPECT_EQ(Gravados(), "1 Sobrado 0,2 Sala 2");
    EXPECT_EQ(modulo->Campo("CODIGOTPIMOVEL").AsInteger(), 2);

    form->Grid().SetSelectedField(modulo->Campo("DSTPIMOVEL"));
    // The required name is emptied through the data set, so leaving the row is the moment at which
    // it is refused. Up must then neither change the record nor end the editing.
    modulo->Dados().Edit();
    modulo->Campo("DSTPIMOVEL").Clear();
    {
        TnRespostas respostas;
        Tecla(Qt::Key_Up);
        EXPECT_EQ(respostas.Perguntas.size(), 1) << respostas.Perguntas.join("|").toStdString();
    }
    EXPECT_EQ(modulo->Campo("CODIGOTPIMOVEL").AsInteger(), 2);
    EXPECT_EQ(modulo->Dados().State(), dsEdit);
}

TEST_F(GridCadastro, TheButtonThatChangesARowLeavesTheClickedCell)
{
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 0, 'Casa')");
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (2, 2, 'Sala')");
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
    Abrir("TnMobDMTPIMOVEL");
    TnDBGrid &grid = form->Grid();
    // Column 2 is changed directly. Column 0 holds the key, so the button has to lead from there
    // to the name: the second row becomes "2 Loja 7".
    for (const auto &[coluna, texto] : {std::pair{2, "7"}, {0, "Loja"}}) { // what can't be changed leads to what can
        QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.visualRect(grid.model()->index(1, coluna)).center());
        for (auto *botao : form->findChildren<QToolButton *>())
            if (botao->text() == "Alterar")
                QTest::mouseClick(botao, Qt::LeftButton);
        Letras(texto);
        Tecla(Qt::Key_S, Qt::ControlModifier);
    }
    EXPECT_EQ(Gravados(), "1 Casa 0,2 Loja 7");

    grid.SetSelectedField(modulo->Campo("TIPOIMOVEL"));
    Letras("x");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    form->FocarInicio(); // its page comes back
    Letras("3");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Gravados(), "1 Casa 0,2 Loja 3");
}

TEST_F(GridCadastro, AKeyThatIsWrittenLeavesTheFocusWithTheGrid)
{
    // The key is chosen by name here: "c" finds "Casa na praia ou na montanha", whose value is 1.
    // The default expressions fill the other columns, so one letter makes a row that can be
    // stored.
    Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", R"x(
ChavePrimaria = "CODIGOTPIMOVEL"
TipoForm      = "ntfCadGrid"
CommandText   = "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL, t_t.TIPOIMOVEL from TPIMOVEL t_t order by t_t.CODIGOTPIMOVEL"
[Fields.CODIGOTPIMOVEL]
TipoControle = "ntcComboBox"
NomesValores = ["Casa na praia ou na montanha=1", "Sala=2"]
[Fields.DSTPIMOVEL]
DefaultExpression = "'Casa'"
[Fields.TIPOIMOVEL]
DefaultExpression = "0"
)x");
    Abrir("TnMobDMTPIMOVEL");
    QLineEdit vizinho(form.get()); // would be the next one to get it
    vizinho.show();
    Letras("c");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Gravados(), "1 Casa 0");
    EXPECT_TRUE(form->Grid().hasFocus());
    Tecla(Qt::Key_N, Qt::ControlModifier);
    EXPECT_EQ(modulo->Dados().State(), dsInsert);
}

TEST_F(GridCadastro, DetailsStandBesideTheirMaster)
{
    for (int pessoa = 1; pessoa <= 2; ++pessoa) {
        Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL, INSCFEDERAL, SEQUENCIA) values (?, ?, 4, ?, 0)",
                 {pessoa, pessoa == 1 ? "Ana" : "Bia", pessoa});
        Executar("insert into PESSOAREFERENCIA (CODIGOPESSOAFIN, SEQ, DSREFERENCIA) values (?, 1, 'Loja')", {pessoa});
    }
    Registrar<TnMobDMPESSOA>("TnMobDMPESSOA", Pessoas);
    Registrar<TnDMClientDataSet>("TnMobDMPESSOAREFERENCIA", Referencias);
    Abrir("TnMobDMPESSOA");
    TnClientDataSet &referencias = modulo->GetDetalhes(0)->nClientDataSet;
    EXPECT_EQ(referencias["CODIGOPESSOAFIN"].AsInteger(), 1);
    EXPECT_TRUE(form->Grid().hasFocus());
    form->Grid().SetSelectedField(modulo->Campo("CODIGOPESSOAFIN"));
    Tecla(Qt::Key_Return); // not the last row: it goes on to the next column
    // The events are built by hand so that isAccepted can be read afterwards: the grid has to
    // ignore these combinations, which leaves them to the window around it.
    for (const QKeyCombination daJanela : {Qt::CTRL | Qt::Key_Tab, Qt::CTRL | Qt::SHIFT | Qt::Key_A}) {
        QKeyEvent tecla(QEvent::KeyPress, daJanela.key(), daJanela.keyboardModifiers());
        QApplication::sendEvent(&form->Grid(), &tecla);
        EXPECT_FALSE(tecla.isAccepted()) << daJanela.key();
    }
    EXPECT_TRUE(form->Grid().hasFocus());
    Tecla(Qt::Key_Tab);
    EXPECT_FALSE(form->Grid().hasFocus());
    EXPECT_TRUE(form->isAncestorOf(QApplication::focusWidget()));
    Tecla(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_TRUE(form->Grid().hasFocus());
    Tecla(Qt::Key_Down);
    EXPECT_EQ(referencias["CODIGOPESSOAFIN"].AsInteger(), 2);
    // Person 2 is the last row, so Return now goes out of the grid instead of on to another cell.
    Tecla(Qt::Key_Return);
    EXPECT_FALSE(form->Grid().hasFocus());

    Registrar<TnDMClientDataSet>("TnMobDMOUTRO", "Caption = 'Outro'\nTipoForm = 'ntfCadScrollBox'");
    auto outro = CriarDMNovo("TnMobDMOUTRO");
    TnFormulario outroForm(*outro);
    // The side-by-side layout needs a grid form, and ntfCadScrollBox isn't one. The braces matter:
    // with parentheses the statement would declare a variable named outroForm.
    EXPECT_THROW(TnGridMasterDetail{outroForm}, Exception);
}

TEST(Configurador, AllRowsAreMarkedAndFilledInWhateverTheirOrder)
{
    TnClientDataSet cds;
    cds.FieldDefs = {{"CODIGO", ftInteger}, {"GRAVAR", ftInteger}, {"TAXA", ftInteger}};
    cds.CreateDataSet();
    for (int i = 1; i <= 3; ++i)
        cds.AppendRecord({i, 0, i});
    // The index is on the very columns that are changed below, so a row can move as soon as it is
    // written, and a plain walk from first to last could skip some.
    cds.SetIndexFieldNames("GRAVAR;TAXA");
    cds.Locate("CODIGO", 2);
    TnFuncoesConfigurador::MarcarDesmarcarTodos(cds, 1);
    // TAXA becomes 9 in three rows, 27 together; OUTRA isn't a field of this data set and is
    // passed over. The cursor must be back on CODIGO 2 afterwards.
    TnFuncoesConfigurador::ReplicarDados(cds, {{"TAXA", 9}, {"OUTRA", 1}});
    EXPECT_EQ(cds.Agregar("SUM(GRAVAR)"), Variant(3));
    EXPECT_EQ(cds.Agregar("SUM(TAXA)"), Variant(27));
    EXPECT_EQ(cds["CODIGO"].AsInteger(), 2);
}
