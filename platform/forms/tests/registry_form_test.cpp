/*
 * Drives registry forms with simulated keys, mouse events and direct dataset calls, then checks
 * the controls, the dataset states and the rows in the database. The text constants describe
 * datasets, and SetUp registers them under class names; a test opens a name through Abrir, which
 * creates the data module and then shows a window on it. From there tests reach controls by field
 * name and read the tables back with SQL. Small module subclasses add rules between fields or
 * detail pages. The window works on the module, so it is created after it and must go before it.
 */
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nFraControle.h"
#include "nFrmCadGrid.h"
#include "nLinkCampo.h"
#include "nMestre.h"
#include "nPessoaNoForm.h"
#include "nSelecao.h"
#include "nTeclasAdiantadas.h"
#include "nUsuarioLimitado.h"
#include "nUtilDB.h"
#include <QClipboard>
#include <QMimeData>
#include <QAbstractScrollArea>
#include <QBuffer>
#include <QContextMenuEvent>
#include <QImage>
#include <QDialog>
#include <QLineEdit>
#include <QMenu>
#include <QTabBar>
#include <QTabWidget>
#include <QTableView>
#include <QTimer>
#include <QToolButton>
#include <QWheelEvent>

namespace {

/// A field of every kind that people fill in.
const char *const Fichas = R"x(
Caption       = "Fichas"
ChavePrimaria = "CODIGO"
CommandText   = "select t_t.CODIGO, t_t.NOME, t_t.VALOR, t_t.NASCIMENTO, t_t.TIPO, t_t.GOSTOS, t_t.CODIGOTPIMOVEL, t_t.CEP, t_t.OBS, t_t.TEXTO, t_t.FOTO, t_t.SENHA from FICHA t_t order by t_t.CODIGO"
[Fields.CODIGO]
AutoIncrementar = true
[Fields.NOME]
Required = true
[Fields.VALOR]
CopiarValor = true
[Fields.TIPO]
NomesValores = ["Casa=0", "Apartamento=1", "Apartamento Duplex=2"]
[Fields.GOSTOS]
TipoControle = "ntcCheckListBox"
NomesValores = ["Praia=P", "Campo=C"]
[Fields.CODIGOTPIMOVEL]
DisplayLabel          = "Tipo de Imóvel"
Dicionario            = "CODIGOTPIMOVEL"
LinkLookupDataSetNome = "TnMobDCTPIMOVEL"
LinkLookupCadastro    = "TnMobDMTPIMOVEL"
LinkLookupResultField = "DSTPIMOVEL"
LinkLookupPesquisa    = "DSTPIMOVEL"
[Fields.CEP]
EditMask = "99.999-999"
[Fields.OBS]
CaptionSeparador = "Textos"
[Fields.TEXTO]
TipoControle = "ntcDBRichEditEditor"
[Fields.FOTO]
TipoControle = "ntcImage"
Styles = "largura=100"
[Fields.SENHA]
MaxLength    = 20
PasswordChar = "#"
Criptografar = true
)x";

// SetUp registers this same text under two names, as the consultation that CadCons names and as
// the registry in which new rows are made, so both show the rows of TPIMOVEL.
const char *const Tipos = R"x(
Caption       = "Tipos de Imóvel"
CadCons       = "TnMobDCTPIMOVEL"
ChavePrimaria = "CODIGOTPIMOVEL"
CommandText   = "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL, t_t.TIPOIMOVEL from TPIMOVEL t_t order by t_t.CODIGOTPIMOVEL"
[Fields.CODIGOTPIMOVEL]
AutoIncrementar = true
)x";

// The two hidden columns get their values from default expressions, so typing NOME and INSCFEDERAL
// is enough to store a row. INSCFEDERAL is the last visible field, and some tests count on Enter
// there storing the row. Several tests derive variants from this text, by replacing "t_t.NOME" or
// by putting settings in front of it.
const char *const Pessoas = R"x(
Caption       = "Pessoas"
ChavePrimaria = "CODIGOPESSOAFIN"
CommandText   = "select t_t.CODIGOPESSOAFIN, t_t.NOME, t_t.INSCFEDERAL, t_t.TIPOINSCFEDERAL, t_t.SEQUENCIA from PESSOAFINANCEIRO t_t order by t_t.CODIGOPESSOAFIN"
[Fields.CODIGOPESSOAFIN]
AutoIncrementar = true
[Fields.INSCFEDERAL]
Required = true
[Fields.TIPOINSCFEDERAL]
DefaultExpression = "4"
Visible = false
[Fields.SEQUENCIA]
DefaultExpression = "0"
Visible = false
)x";

// The person's code comes from the master through the detail link and SEQ is counted up, which
// leaves DSREFERENCIA as the one field to type in. Tests build other pages from this text by
// replacing "Referências", "CODIGOPESSOAFIN;SEQ" or "t_t.DSREFERENCIA". QByteArray::replace does
// nothing when the text isn't found, so rewording these parts would silently leave such a page
// unchanged.
const char *const Referencias = R"x(
Caption       = "Referências"
ChavePrimaria = "CODIGOPESSOAFIN;SEQ"
CommandText   = "select t_t.CODIGOPESSOAFIN, t_t.SEQ, t_t.DSREFERENCIA from PESSOAREFERENCIA t_t order by t_t.SEQ"
[Fields.CODIGOPESSOAFIN]
Visible = false
[Fields.SEQ]
AutoIncrementar = true
Enabled = false
)x";

// Gives the registry a rule from one field to three others. With TIPO 0, "Casa", CEP is disabled,
// VALOR is required and GOSTOS is hidden; with another value all three are turned back.
struct TnMobDMFICHA : TnDMClientDataSet {
    void ConfigurarCampo(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarCampo(campo);
        if (Trata(campo, "TIPO")) {
            // The text is compared, not a number, so a new row whose TIPO is still null doesn't
            // count as a house and keeps its CEP open.
            const bool casa = Campo("TIPO").AsString() == "0";
            EdEnabledField("CEP", !casa);
            EdRequiredField("VALOR", casa);
            EdVisibleField("GOSTOS", !casa);
        }
    }
};

// Adds the references as the one detail of a person, linked by the person's code. Tests reach it
// as GetDetalhes(0), so another detail created before it would shift that index.
struct TnMobDMPESSOA : TnDMClientDataSet {
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnMobDMPESSOAREFERENCIA", "CODIGOPESSOAFIN");
    }
};

// Holds one data module and one window for each test. The window is declared after the module, so
// that C++ destroys it first even where TearDown doesn't get to do it.
class FormCadastro : public PessoaNoForm {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        // The columns have to match the select in Fichas. VALOR has two decimals, which is why a
        // typed 7 is read back as 7.00, and SENHA is far wider than the 20 characters that may be
        // typed, since its enciphered form is what gets stored.
        Executar(
            "create table FICHA (CODIGO integer not null primary key, NOME varchar(40), VALOR numeric(15,2), NASCIMENTO date, TIPO smallint, "
            "GOSTOS varchar(10), CODIGOTPIMOVEL integer, CEP varchar(10), OBS blob sub_type text, TEXTO blob sub_type text, FOTO blob, SENHA varchar(100))");
        // Code 7 is the row that the lookup tests count on. Tests that insert further rows into
        // this table use other codes.
        Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (7, 1, 'Flat')");
        Registrar<TnMobDMFICHA>("TnMobDMFICHA", Fichas);
        Registrar<TnDMClientDataSet>("TnMobDCTPIMOVEL", Tipos);
        Registrar<TnDMClientDataSet>("TnMobDMTPIMOVEL", Tipos);
        Registrar<TnMobDMPESSOA>("TnMobDMPESSOA", Pessoas);
        Registrar<TnDMClientDataSet>("TnMobDMPESSOAREFERENCIA", Referencias);
    }
    // Goes backwards through what was set up: the window, the module it shows, the registered
    // classes, and the database at last. Were the module dropped first, the window would still
    // refer to it.
    void TearDown() override
    {
        form.reset();
        modulo.reset();
        EsquecerClasses();
        BancoDeTeste::TearDown();
    }

    // Leaves the window shown, with a new row already begun if the table is empty. A test that
    // calls this a second time has to reset the form and then the module first, because the
    // assignment to modulo would otherwise replace the module under a window that is still there.
    void Abrir(const QString &classe)
    {
        modulo = CriarDMNovo<TnDMClientDataSet>(classe);
        form = Mostrar<TnFrmCadScrollBox>(*modulo);
    }
    TField &Campo(const char *nome) const { return modulo->Campo(nome); }
    // Finds controls of the main dataset only; fields of details have to be reached through the
    // keyboard or their own dataset. It throws when there is no control, so the test fails with
    // the field's name instead of dereferencing null.
    TnFraControle &Controle(const char *nome) const
    {
        TnFraControle *controle = form->PegarFraControl(Campo(nome));
        if (!controle)
            throw Exception(QString("%1 não está na tela.").arg(QString::fromUtf8(nome)));
        return *controle;
    }
    /// The field that the cursor is in.
    QString Foco() const
    {
        // The keyboard focus lies in an editor inside the control, hence the search for an
        // ancestor. Fields without a control are skipped. The result is empty when the cursor is
        // in a detail, on a button or nowhere, and several tests compare with "" to show just
        // that.
        for (int i = 0; i < modulo->Dados().FieldCount(); ++i)
            if (const TnFraControle *controle = form->PegarFraControl(modulo->Dados().Fields(i));
                controle && controle->isAncestorOf(QApplication::focusWidget()))
                return controle->Campo().FieldName;
        return {};
    }

    TnDMPtr<TnDMClientDataSet> modulo;
    std::unique_ptr<TnFrmCadScrollBox> form;
};

}

// Goes through the fields in the order of the select. Digitar types a text and then presses a key,
// Return unless another one is given, while Letras types only and stays in the field.
TEST_F(FormCadastro, AWholeRowIsTypedWithoutAMouse)
{
    Abrir("TnMobDMFICHA");
    EXPECT_EQ(Foco(), "NOME") << "an empty registry begins with a new row, which has its code";
    Tecla(Qt::Key_Backtab);
    EXPECT_EQ(Foco(), "CODIGO") << "another code can be given all the same";
    Tecla(Qt::Key_Return);
    Digitar("Érica");
    // A point groups thousands and a comma begins the decimals, so this is 1234.5. On leaving the
    // field it is shown with both decimals, and the database has 1234.50.
    Digitar("1.234,5");
    EXPECT_EQ(Controle("VALOR").GetAsString(), "1.234,50");
    // Six digits are read as day, month and a year of two digits: 05, 03 and 90 become 05/03/1990.
    Digitar("050390");
    EXPECT_EQ(Controle("NASCIMENTO").GetAsString(), "05/03/1990");
    // Two entries begin with this letter, Apartamento and Apartamento Duplex. The first of them is
    // taken, which stores 1.
    Digitar("a");
    EXPECT_EQ(Controle("TIPO").GetAsString(), "Apartamento");
    // In the check list Space ticks Praia, Down goes to Campo, Space ticks that too, and Return
    // leaves the field. The ticked values are stored together as "P;C".
    Tecla(Qt::Key_Space);
    Tecla(Qt::Key_Down);
    Tecla(Qt::Key_Space);
    Tecla(Qt::Key_Return);
    Digitar("7");
    // Only digits are typed; the mask 99.999-999 puts in the point and the hyphen, which are
    // stored as well: 80.010-000.
    Digitar("80010000");
    // In a text of several lines Return breaks the line, so the field is left with Tab. Both calls
    // thus fill OBS, with "primeira", a line break and "segunda".
    Digitar("primeira", Qt::Key_Return);
    Digitar("segunda", Qt::Key_Tab);
    Digitar("Olá", Qt::Key_Tab);
    Tecla(Qt::Key_S, Qt::ControlModifier);

    // In SQL a null in a concatenation makes the whole result null, so the comparison below also
    // fails when just one of these columns was left unfilled. If no row was written, Buscar
    // returns false and an empty Variant is compared.
    const Variant linha = [] {
        TnSQLPreparado consulta = nDMConexao.Preparar(
            "select NOME || '|' || VALOR || '|' || NASCIMENTO || '|' || TIPO || '|' || GOSTOS || '|' || CODIGOTPIMOVEL || '|' || CEP || '|' || OBS from FICHA where CODIGO = 1");
        consulta.Abrir();
        return consulta.Buscar() ? Variant(consulta.Valor().AsString()) : Variant();
    }();
    EXPECT_EQ(linha, Variant("Érica|1234.50|1990-03-05|1|P;C|7|80.010-000|primeira\nsegunda"));
    // A rich text may be stored with markup around the words, so only the word itself is looked
    // for.
    EXPECT_TRUE(Campo("TEXTO").AsString().contains("Olá"));
    EXPECT_EQ(modulo->Dados().State(), dsBrowse);
}

TEST_F(FormCadastro, TheButtonsAreFoundWithoutAMouse)
{
    Abrir("TnMobDMFICHA");
    // The name is typed but its field isn't left, so saving through the menu also has to take over
    // what is still in the editor.
    Letras("Ana");
    Tecla(Qt::Key_F1);
    auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    const QList<QAction *> acoes = menu->actions();
    const auto gravar = std::ranges::find(acoes, "Gravar", &QAction::text);
    ASSERT_NE(gravar, acoes.end());
    EXPECT_EQ((*gravar)->shortcut(), QKeySequence("Ctrl+S"));
    // The entry is made the active one and chosen with Return, as a person would do after going
    // there with the arrows.
    menu->setActiveAction(*gravar);
    QTest::keyClick(menu, Qt::Key_Return);
    EXPECT_EQ(Valor("select NOME from FICHA"), Variant("Ana"));
}

TEST_F(FormCadastro, AFieldThatIsToBeCorrectedIsReadyToBeTypedAnew)
{
    Abrir("TnMobDMPESSOA");
    Digitar("Ana");
    Digitar("123", Qt::Key_Tab);
    Controle("INSCFEDERAL").setFocus();
    // End drops any selection. Without the call to EdFocusedField, which selects the content anew,
    // the letters would be added and give "123456" instead of "456".
    Tecla(Qt::Key_End); // the cursor is in the text
    modulo->EdFocusedField("INSCFEDERAL");
    Letras("456");
    EXPECT_EQ(Controle("INSCFEDERAL").GetAsString(), "456");
}

// Asking for a field on a tab that isn't in front must not take the focus from the tab that is.
// Once the form's own tab is shown, the same call does move the cursor.
TEST_F(FormCadastro, AFieldOfAFormInTheBackgroundDoesntTakeTheKeys)
{
    Abrir("TnMobDMPESSOA");
    QTabWidget abas;
    auto *outro = new QLineEdit;
    // addTab makes the tab widget the parent of the form, although the fixture's unique_ptr still
    // owns it.
    abas.addTab(form.get(), "Pessoas");
    abas.addTab(outro, "Outro");
    abas.show();
    abas.activateWindow();
    abas.setCurrentWidget(outro);
    outro->setFocus();
    modulo->EdFocusedField("INSCFEDERAL"); // as a rule does that runs when one leaves a field
    EXPECT_EQ(abas.focusWidget(), outro);
    abas.setCurrentWidget(form.get());
    modulo->EdFocusedField("INSCFEDERAL");
    EXPECT_EQ(abas.focusWidget(), Controle("INSCFEDERAL").focusProxy());
    // The form is taken out before the tab widget goes out of scope. A Qt parent deletes its
    // children, and the unique_ptr would then delete the form a second time.
    form->setParent(nullptr);
}

// Checks that the rule on TIPO is applied again on each way to a row shown here: opening, deleting
// the row before it, changing the field, cancelling that change and reading the data again. Row 1
// is a house without CEP, row 2 an apartment with it.
TEST_F(FormCadastro, ARowHasItsOwnRulesHoweverOneComesToIt)
{
    Executar("insert into FICHA (CODIGO, TIPO) values (1, 0)");
    Executar("insert into FICHA (CODIGO, TIPO) values (2, 1)");
    Abrir("TnMobDMFICHA");
    EXPECT_FALSE(Controle("CEP").Editavel()) << "a house";
    // With row 1 gone the dataset stands on row 2, whose TIPO is 1, so CEP opens although nobody
    // touched TIPO.
    modulo->Dados().Delete();
    EXPECT_TRUE(Controle("CEP").Editavel());
    modulo->Dados().Edit();
    Campo("TIPO") = 0;
    EXPECT_FALSE(Controle("CEP").Editavel());
    modulo->Dados().Cancel();
    EXPECT_TRUE(Controle("CEP").Editavel());
    // Changes the stored row behind the module, so the rule can only follow once Refresh has read
    // the new value.
    Executar("update FICHA set TIPO = 0");
    modulo->Refresh();
    EXPECT_FALSE(Controle("CEP").Editavel());
}

// Two modules of one class run in the same program, one of them shown in the window. What is
// posted, deleted or appended through the other has to appear in the window's dataset by itself.
TEST_F(FormCadastro, ARegistryThatIsOpenTwiceShowsTheSame)
{
    Executar("insert into FICHA (CODIGO, NOME) values (1, 'Ana')");
    Abrir("TnMobDMFICHA");
    const auto outro = CriarDMNovo<TnDMClientDataSet>("TnMobDMFICHA");
    outro->nClientDataSetOpen();
    outro->nClientDataSet.Edit();
    outro->Campo("NOME") = "Ana Lima";
    outro->nClientDataSet.Post();
    EXPECT_EQ(Controle("NOME").GetAsString(), "Ana Lima");
    Tecla(Qt::Key_F2);
    Digitar("Ana Souza");
    // The window's copy of the row already has the change of the other module, so this post must
    // not be taken for a conflict with someone else's work.
    modulo->Dados().Post(); // nobody else has changed it
    EXPECT_EQ(Valor("select NOME from FICHA"), Variant("Ana Souza"));
    outro->nClientDataSet.Refresh();
    outro->nClientDataSet.Delete();
    EXPECT_TRUE(modulo->Dados().IsEmpty());
    // The window's dataset was left empty by the deletion, so there is no row whose reader could
    // be disturbed, and it may go to the new one.
    outro->nClientDataSet.AppendRecord({2, "Rui"});
    EXPECT_EQ(Controle("NOME").GetAsString(), "Rui") << "nobody was reading another one";
}

// Rows that another window adds have to reach this dataset without moving it off João, whether a
// detail row of his is being typed or not.
TEST_F(FormCadastro, AnotherWindowMovesNobodyWhoIsTypingOrReading)
{
    for (const auto &[codigo, nome] : {std::pair{1, "João"}, {2, "Maria"}})
        InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA", {codigo, nome, nome, 4, 0});
    Abrir("TnMobDMPESSOA");
    TnClientDataSet &referencias = modulo->GetDetalhes(0)->nClientDataSet;
    const auto outra = CriarDMNovo<TnDMClientDataSet>("TnMobDMPESSOA");
    outra->nClientDataSetOpen();
    // Adds a person through the second module and checks at once that the window's master is still
    // João. Codes are counted up, so Carlos, Rui and Eva become 3, 4 and 5, which is why the
    // lookup further down expects 5.
    const auto registrar = [&](const char *nome) {
        outra->nClientDataSet.Append();
        outra->Campo("NOME") = outra->Campo("INSCFEDERAL") = nome;
        outra->nClientDataSet.Post();
        EXPECT_EQ(Campo("NOME").AsString(), "João") << nome;
    };
    referencias.Append();
    registrar("Carlos"); // say, from within a field of the new row
    // Had the arrival of Carlos made the details reload, the row that was just begun would be lost
    // and the following assignment would have no row to go into.
    ASSERT_EQ(referencias.State(), dsInsert);
    referencias["DSREFERENCIA"] = "Banco";
    registrar("Rui");
    referencias.Post();
    // The code in front of the text shows whose reference it is: "1Banco" belongs to João,
    // although two persons were added while it was being typed.
    EXPECT_EQ(Valor("select list(CODIGOPESSOAFIN || DSREFERENCIA) from PESSOAREFERENCIA").AsString(), "1Banco");
    registrar("Eva");
    EXPECT_EQ(modulo->Dados().Lookup("NOME", "Eva", "CODIGOPESSOAFIN"), Variant(5)) << "she is there all the same";

    // Where the row itself goes, the details go along.
    ASSERT_EQ(referencias.RecordCount(), 1);
    // The reference is deleted in the table while the form still counts one in memory. The empty
    // detail at the end therefore shows that it followed the master from João to Maria.
    Executar("delete from PESSOAREFERENCIA");
    ASSERT_TRUE(outra->nClientDataSet.Locate("CODIGOPESSOAFIN", 1));
    outra->nClientDataSet.Delete();
    EXPECT_EQ(Campo("NOME").AsString(), "Maria");
    EXPECT_TRUE(referencias.IsEmpty());
}

TEST_F(FormCadastro, AMasterStaysWhileARowOfItsDetailsIsRefused)
{
    for (const auto &[codigo, nome] : {std::pair{1, "João"}, {2, "Maria"}})
        InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA", {codigo, nome, nome, 4, 0});
    Abrir("TnMobDMPESSOA");
    TnClientDataSet &referencias = modulo->GetDetalhes(0)->nClientDataSet;
    // The capture copies the handler that was there before the new one is assigned, and the new
    // one ends by calling it, so the dataset keeps its own preparations. Text "B" stands for a row
    // that isn't complete yet.
    referencias.BeforePost = [antes = referencias.BeforePost](TnClientDataSet &linha) {
        if (linha["DSREFERENCIA"].AsString() == "B")
            throw EnField(linha["DSREFERENCIA"], "Falta o resto.");
        antes(linha);
    };
    const auto comecar = [&] {
        referencias.Append();
        referencias["DSREFERENCIA"] = "B";
    };
    comecar();
    // Going to another master, or reading again, first has to store the open detail row. Since
    // that is refused, both calls throw and the master stays where it is.
    EXPECT_THROW(modulo->BuscarRegistro({2}), Exception);
    EXPECT_THROW(modulo->Refresh(), Exception);
    // The answers are for three calls of GravarAntesDeMostrar, one each. The first call asks and
    // Enter stays; the second asks, gets "Sim" and then shows the refusal, which is recorded in
    // Perguntas too but uses up no answer. That makes one entry and then three; the last "Sim"
    // serves the call after the correction.
    TnRespostas respostas{"Enter", "Sim", "Sim"};
    EXPECT_FALSE(GravarAntesDeMostrar(*modulo));
    EXPECT_EQ(respostas.Perguntas.size(), 1) << "as before a new record, Enter stays";
    EXPECT_FALSE(GravarAntesDeMostrar(*modulo));
    EXPECT_EQ(respostas.Perguntas.size(), 3) << "it is refused";
    EXPECT_EQ(Campo("NOME").AsString(), "João");
    EXPECT_EQ(referencias.State(), dsInsert);
    referencias["DSREFERENCIA"] = "Banco";
    EXPECT_TRUE(GravarAntesDeMostrar(*modulo));
    EXPECT_TRUE(modulo->BuscarRegistro({2}));
    // The stored row carries code 1 although the master went on to 2 right after it, so it was
    // written under the person for whom it was typed.
    EXPECT_EQ(Valor("select CODIGOPESSOAFIN from PESSOAREFERENCIA"), Variant(1));

    modulo->Dados().Append(); // where nothing was typed, nothing is asked for
    EXPECT_TRUE(GravarAntesDeMostrar(*modulo));
    EXPECT_EQ(Campo("NOME").AsString(), "Maria");

    // Deleting the master drops the open detail row with it; the refusing handler has no say in
    // that. João comes next, with the one reference that was stored for him.
    comecar(); // it goes with its master
    modulo->Dados().Delete();
    EXPECT_EQ(Campo("NOME").AsString(), "João");
    EXPECT_EQ(referencias.RecordCount(), 1);
}

// The same letters are typed in two records in a row, quickly enough to count as one search. If
// the search went on from the earlier record, the second "ap" would look for "apap" and find
// nothing.
TEST_F(FormCadastro, AChoiceIsTypedAnewInTheNextRecord)
{
    Abrir("TnMobDMFICHA");
    for (const int tipo : {1, 1, 0}) {
        // The row just begun is given up before another one, so the loop tests the list of choices
        // and not the saving of an incomplete row.
        modulo->Dados().Cancel();
        modulo->Dados().Append();
        Controle("TIPO").setFocus();
        Letras(tipo == 1 ? "ap" : "ca");
        EXPECT_EQ(Campo("TIPO").AsVariant(), Variant(tipo));
        Controle("NOME").setFocus();
    }
}

TEST_F(FormCadastro, AChoiceThatWasEmptiedShowsWhatIsStoredAndCanBeCorrected)
{
    // The two columns exist for this test only. The registry FICHA of the fixture doesn't select
    // them, so a class of its own is registered, without the rule on TIPO.
    Executar("alter table FICHA add ATIVA SIMNAO, add VEZES integer default 1");
    Registrar<TnDMClientDataSet>("TnMobDMATIVA", R"x(
Caption       = "Fichas"
ChavePrimaria = "CODIGO"
CommandText   = "select t_t.CODIGO, t_t.NOME, t_t.ATIVA, t_t.VEZES from FICHA t_t order by t_t.CODIGO"
[Fields.CODIGO]
AutoIncrementar = true
[Fields.ATIVA]
DefaultExpression = "1"
NomesValores      = ["Sim=1", "Não=0"]
)x");
    Abrir("TnMobDMATIVA");
    Letras("Ana");
    Tecla(Qt::Key_Tab);
    Tecla(Qt::Key_Home); // the empty entry
    EXPECT_TRUE(Campo("ATIVA").IsNull());
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // The choice was emptied and the row saved, and now the control has to show what the stored
    // row holds rather than the empty entry that was left in it.
    EXPECT_EQ(Controle("ATIVA").GetAsString(), "Não");
    // Each letter has to change the stored value without a question: "s" gives 1 and "n" gives 0.
    // The empty list of answers records anything that is asked.
    for (const auto &[letra, fica] : {std::pair{"s", "1"}, {"n", "0"}}) {
        TnRespostas respostas;
        Letras(letra);
        Tecla(Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(Valor("select ATIVA from FICHA").AsString(), fica);
        EXPECT_EQ(respostas.Perguntas, QStringList());
    }
    // A single digit is typed and the stored value has to be 5, so it must replace what the field
    // showed when the cursor came into it.
    Controle("VEZES").setFocus();
    Letras("5");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Valor("select VEZES from FICHA"), Variant(5));
}

TEST_F(FormCadastro, AChoiceOfTwoWordsIsTyped)
{
    Abrir("TnMobDMFICHA");
    const int intervalo = QApplication::keyboardInputInterval();
    // The interval decides whether a letter continues a search or begins a new one. Ten seconds
    // make all letters one search even on a slow machine. The setting holds for the whole
    // application and is put back afterwards.
    QApplication::setKeyboardInputInterval(10'000);
    Controle("TIPO").setFocus();
    Letras("apartamento");
    // In a closed list Space can mean opening it. In the middle of a search it has to be a part of
    // the text, or "apartamento d" could not reach Apartamento Duplex.
    Tecla(Qt::Key_Space);
    Letras("d");
    QApplication::setKeyboardInputInterval(intervalo);
    EXPECT_EQ(Controle("TIPO").GetAsString(), "Apartamento Duplex");
}

TEST_F(FormCadastro, AChoiceThatIsTypedInFullIsNoLongerOne)
{
    Abrir("TnMobDMFICHA");
    // The entries begin with one another, and the longer ones come first. An exact match has to
    // win: "cheque" gives 2 although Cheque Pré stands before it, and "i" gives 5 although II
    // does. One more letter leads on: "cheque p" gives 1 and "ii" gives 4.
    Campo("TIPO").Definicao.NomesValores = {{"Cheque Pré", "1"}, {"Cheque", "2"}, {"Cartão", "3"}, {"II", "4"}, {"I", "5"}};
    modulo->Dados().Append();
    const int intervalo = QApplication::keyboardInputInterval();
    // All texts are tried with the list closed and then with the list open, where F4 opens it and
    // Return takes the entry. Some texts come twice in a row, to see that the second time isn't
    // added to the first.
    for (const bool aberta : {false, true})
        for (const auto &[texto, valor] :
             {std::pair{"cheque", 2}, {"cheque", 2}, {"cheque p", 1}, {"ca", 3}, {"i", 5}, {"i", 5}, {"ii", 4}}) {
            QApplication::setKeyboardInputInterval(10'000);
            // Leaving the field ends the search. With an interval of ten seconds the letters of
            // the previous round would otherwise still count.
            Controle("NOME").setFocus();
            Controle("TIPO").setFocus();
            if (aberta)
                Tecla(Qt::Key_F4);
            Letras(texto);
            if (aberta)
                Tecla(Qt::Key_Return);
            EXPECT_EQ(Campo("TIPO").AsInteger(), valor) << texto << aberta;
        }
    // A letter that is pressed again after a while leads round all that begin with it.
    Controle("NOME").setFocus();
    Controle("TIPO").setFocus();
    // With an interval of 0, and the short wait in the loop, each letter begins a new search. The
    // field has 4 from the last round; "i" then leads to 5, on to 4 and back to 5.
    QApplication::setKeyboardInputInterval(0);
    QStringList valores;
    for (int vezes = 0; vezes < 3; ++vezes) {
        QTest::qWait(2);
        Letras("i");
        valores << Campo("TIPO").AsString();
    }
    EXPECT_EQ(valores.join(' '), "5 4 5");
    QApplication::setKeyboardInputInterval(intervalo);
}

TEST_F(FormCadastro, AFieldThatGetsTheKeysIsInSight)
{
    Abrir("TnMobDMFICHA");
    // The window is made so low that SENHA, the last field, is scrolled out of view. An empty
    // visible region proves that before the focus is set, so the check that follows says
    // something.
    form->resize(700, 250);
    QCoreApplication::processEvents();
    ASSERT_TRUE(Controle("SENHA").visibleRegion().isEmpty());
    Controle("SENHA").setFocus(Qt::BacktabFocusReason); // from below, where the details are
    EXPECT_FALSE(Controle("SENHA").visibleRegion().isEmpty());
}

// The person's form has a detail too, so the buttons looked at include those of more than one bar.
// They may be clicked, but Tab has to pass them by.
TEST_F(FormCadastro, TabLeadsToNoArrowOfABar)
{
    Abrir("TnMobDMPESSOA");
    for (const QToolButton *botao : form->findChildren<QToolButton *>())
        EXPECT_EQ(botao->focusPolicy(), Qt::NoFocus) << botao->objectName().toStdString();
}

TEST_F(FormCadastro, EscInAnOpenListClosesTheListAlone)
{
    Abrir("TnMobDMFICHA");
    Letras("Eva");
    // A required field that is empty would give a complaint when it is left or the row is saved.
    // With that at stake, Esc in the list must neither leave the field nor cancel the row.
    Campo("TIPO").Required = true;
    Campo("TIPO").Clear();
    Controle("TIPO").setFocus();
    TnRespostas respostas;
    Tecla(Qt::Key_F4);
    QWidget *lista = QApplication::activePopupWidget();
    ASSERT_TRUE(lista);
    // Down moves in the list before Esc, so closing it also has to pass over an entry that was
    // already highlighted.
    Adiantar("{Down}{Esc}");
    EXPECT_FALSE(QApplication::activePopupWidget());
    EXPECT_TRUE(modulo->Dados().Editando());
    EXPECT_EQ(respostas.Perguntas, QStringList());
    EXPECT_EQ(Foco(), "TIPO");
}

TEST_F(FormCadastro, TheSameChoiceAgainIsNoChange)
{
    Abrir("TnMobDMFICHA");
    int mudancas = 0;
    Campo("TIPO").Definicao.OnChange = [&](TField &) { ++mudancas; };
    // Empty to Casa is one change, Casa to Casa is none, and Casa to Apartamento is the second.
    for (const char *tipo : {"Casa", "Casa", "Apartamento"})
        Controle("TIPO").SetAsString(tipo);
    EXPECT_EQ(mudancas, 2);
}

TEST_F(FormCadastro, TheMenuOfATextHasWhatTheFieldAddsToIt)
{
    // Module and window are made separately here instead of through Abrir, so that the menu entry
    // is already in the definition when the controls are created.
    modulo = CriarDMNovo<TnDMClientDataSet>("TnMobDMFICHA");
    Campo("NOME").Definicao.OnMenu = [] {
        return std::vector<TnFieldDefinicao::TnItemMenu>{{"Filho & Cia.", [](TField &campo) { campo = campo.AsString() + " Filho"; }}};
    };
    form = Mostrar<TnFrmCadScrollBox>(*modulo);
    Controle("NOME").setFocus();
    Letras("Ana");
    // The event is given as one from the keyboard and sent to the editor that has the focus, so no
    // mouse position matters.
    QContextMenuEvent pedido(QContextMenuEvent::Keyboard, {}, {});
    QCoreApplication::sendEvent(QApplication::focusWidget(), &pedido);
    auto *menu = dynamic_cast<QMenu *>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    // A single ampersand in the text of a Qt action marks its shortcut letter and isn't shown. The
    // form therefore has to double the one that the field's definition gives.
    EXPECT_EQ(menu->actions()[0]->text(), "Filho && Cia.");
    EXPECT_GT(menu->actions().size(), 5) << "copying and pasting are still there";
    QTest::keyClick(menu, Qt::Key_Down);
    // The handler adds to the field's value, not to the editor's text. "Ana Filho" comes out only
    // if the typed "Ana" was put into the field before the handler ran.
    QTest::keyClick(menu, Qt::Key_Return);
    EXPECT_EQ(Campo("NOME").AsString(), "Ana Filho") << "what was being typed counts";
}

TEST_F(FormCadastro, WhatCantBeReadStaysWithItsReason)
{
    Abrir("TnMobDMFICHA");
    Controle("NASCIMENTO").setFocus();
    // Read as day and month this is 31 February. The text stays as it was typed, without slashes,
    // and the reason appears as a notice on the form.
    Digitar("3102");
    EXPECT_EQ(Foco(), "NASCIMENTO");
    EXPECT_EQ(Controle("NASCIMENTO").GetAsString(), "3102");
    EXPECT_TRUE(Aviso(*form).contains("não é uma data válida")) << Aviso(*form).toStdString();
    // With the mouse one doesn't get away either.
    Controle("NOME").setFocus(Qt::MouseFocusReason);
    QCoreApplication::processEvents();
    EXPECT_EQ(Foco(), "NASCIMENTO");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // Saving from within the field is refused as well, so the table is still empty.
    EXPECT_EQ(Valor("select count(*) from FICHA"), Variant(0));
    // Esc works in steps. This first one only takes back the unreadable text and its notice; the
    // new row is still being inserted.
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(Controle("NASCIMENTO").GetAsString(), "");
    EXPECT_EQ(Aviso(*form), "");
    EXPECT_EQ(modulo->Dados().State(), dsInsert) << "Esc took back the text, not the row";
}

TEST_F(FormCadastro, ADateIsChosenInTheCalendar)
{
    Abrir("TnMobDMFICHA");
    Controle("NASCIMENTO").setFocus();
    Digitar("050390");
    Controle("NASCIMENTO").setFocus();
    // Alt+Down opens the calendar on the date in the field. Right goes one day on, from 05/03/1990
    // to 06/03/1990, and Return takes it.
    Tecla(Qt::Key_Down, Qt::AltModifier);
    ASSERT_TRUE(QApplication::activePopupWidget());
    Tecla(Qt::Key_Right);
    Tecla(Qt::Key_Return);
    EXPECT_EQ(Controle("NASCIMENTO").GetAsString(), "06/03/1990");
    EXPECT_EQ(Foco(), "NASCIMENTO");

    auto &edit = static_cast<QLineEdit &>(*ComFoco());
    // Puts the cursor in front of the text without a selection, so that the selection found after
    // Esc must come from closing the calendar.
    edit.setCursorPosition(0);
    Tecla(Qt::Key_F4);
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(edit.selectedText(), "06/03/1990") << "what is typed now takes its place";

    TField &data = modulo->Campo("NASCIMENTO");
    // Follows the stored date through the three rounds. From 06/03/1990 Right gives 07/03. Then
    // 08/03 is reached, and the kind for month and year takes it back to 01/03. From there 02/03
    // is reached, and the kind for the year alone gives 01/01/1990. The unreadable text has no
    // part in it; the calendar begins from the stored date.
    for (const auto &[tipo, escolhida] : {std::pair("", "07/03/1990"), {"ntdMesAno", "01/03/1990"}, {"ntdAno", "01/01/1990"}}) {
        Letras("31022019"); // there is no such day
        Tecla(Qt::Key_Down, Qt::AltModifier);
        ASSERT_TRUE(QApplication::activePopupWidget());
        // Set only after the text was typed and the calendar opened, and cleared at the end of the
        // round, so that the eight digits are read as a full date in all three.
        data.Definicao.TipoData = tipo;
        Tecla(Qt::Key_Right);
        Tecla(Qt::Key_Return);
        EXPECT_EQ(FormatDateTime("dd/mm/yyyy", data.AsDateTime()), escolhida) << tipo;
        data.Definicao.TipoData.clear();
    }
}

TEST_F(FormCadastro, AltWithALetterThatLeadsNowhereWritesNothing)
{
    Abrir("TnMobDMFICHA");
    Controle("NOME").setFocus();
    Letras("Ana");
    // No label or tab of this form answers to Alt+Q. The letter must then vanish instead of being
    // written, while the same letter without Alt is written.
    Tecla(Qt::Key_Q, Qt::AltModifier);
    EXPECT_EQ(Controle("NOME").GetAsString(), "Ana");
    Letras("q");
    EXPECT_EQ(Controle("NOME").GetAsString(), "Anaq");
}

TEST_F(FormCadastro, ARefusedSaveTellsOnceAndKeepsWhatWasTyped)
{
    Abrir("TnMobDMFICHA");
    // Goes past NOME, which is required and still empty, so that saving has a reason to be refused
    // in a field other than the one with the cursor.
    Controle("VALOR").setFocus();
    Digitar("10");
    {
        TnRespostas respostas;
        Tecla(Qt::Key_S, Qt::ControlModifier);
        // The refusal has to be told in a single message. After it the cursor is in the field that
        // is wanting, and the amount typed before is still there in its display format.
        EXPECT_EQ(respostas.Perguntas.size(), 1) << respostas.Perguntas.join("|").toStdString();
    }
    EXPECT_EQ(Foco(), "NOME");
    EXPECT_EQ(Controle("VALOR").GetAsString(), "10,00");
    Letras("Ana"); // still in its field when the row is saved
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Valor("select NOME from FICHA"), Variant("Ana"));
}

TEST_F(FormCadastro, WhatFollowsFromAFieldIsStoredWithItWhenOneSavesFromWithinIt)
{
    Abrir("TnMobDMFICHA");
    int vezes = 0;
    // The handler has three outcomes. Above 1000 it complains about the field itself, which shows
    // as a notice on the form. With 500 it complains about NOME, which shows as a message.
    // Otherwise it fills in NOME from the amount.
    Campo("VALOR").Definicao.OnExit = [&](TField &valor) {
        ++vezes;
        if (valor.AsFloat() > 1000)
            throw EnField(valor, "É demais.");
        if (valor.AsFloat() == 500)
            throw EnField("NOME", "Por quem?");
        Campo("NOME") = "Por " + valor.AsString();
    };
    Controle("VALOR").setFocus();
    // Saving with the cursor still in VALOR has to run the handler first. 2000 is refused, so no
    // row exists and the name reads as empty; 350 inserts the row as "Por 350"; 400 changes it to
    // "Por 400".
    for (const auto &[valor, nome, aviso] : {std::tuple{"2000", "", "É demais."}, {"350", "Por 350", ""}, {"400", "Por 400", ""}}) {
        Controle("VALOR").SelecionarConteudo();
        Letras(valor);
        Tecla(Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(Valor("select NOME from FICHA").AsString(), nome);
        EXPECT_EQ(Aviso(*form), aviso);
    }
    Tecla(Qt::Key_Tab);
    // One run for each of the three saves. The Tab after the last save finds nothing new in the
    // field and must not run the handler a fourth time.
    EXPECT_EQ(vezes, 3) << "nothing new follows from leaving it";
    EXPECT_EQ(modulo->Dados().State(), dsBrowse);

    TnRespostas respostas;
    Controle("VALOR").setFocus();
    Controle("VALOR").SelecionarConteudo();
    Letras("500");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // Gives delayed events time to run, since a second message could come from the cursor leaving
    // VALOR for NOME.
    QTest::qWait(20);
    EXPECT_EQ(respostas.Perguntas, QStringList{"Por quem?"}) << "once, though the cursor is sent to the other field";
    EXPECT_TRUE(Controle("NOME").isAncestorOf(QApplication::focusWidget()));
    EXPECT_EQ(modulo->Dados().State(), dsEdit);
}

TEST_F(FormCadastro, AMistypedCodeFindsNoStranger)
{
    // The setting is put in front of the text because Pessoas ends inside a [Fields...] section;
    // at the end it would belong to that section and not to the dataset.
    Registrar<TnDMClientDataSet>("TnMobDCPESSOA",
                                 ("CamposPesquisa = \"CODIGOPESSOAFIN;NOME;INSCFEDERAL\"" + QByteArray(Pessoas)).constData());
    for (const auto &[codigo, nome, inscricao] : {std::tuple{1, "Boreal", "60.746.948/0001-12"},
                                                  {2, "Sala 13", "11.222.333/0001-81"},
                                                  {3, "Aurora", "529.982.247-25"},
                                                  {4, "Sul", "SALA 13"}})
        InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA",
                       {codigo, nome, inscricao, 4, 0});
    Abrir("TnMobDMFICHA");
    // Borrows the lookup field of the registry and points it at persons by changing its
    // definition, which saves a table and a class of their own.
    TField &pessoa = Campo("CODIGOTPIMOVEL");
    pessoa.Definicao.LinkLookupDataSetNome = "TnMobDCPESSOA";
    pessoa.Definicao.LinkLookupKeyFields = "CODIGOPESSOAFIN";
    pessoa.Definicao.LinkLookupResultField = pessoa.Definicao.LinkLookupPesquisa = "NOME";
    // Turns a search into one word: "código" if the text is taken as a code, "à escolha" if no
    // single row was found and a person has to choose, and otherwise the key of the row.
    const auto achar = [&](const char *texto) {
        const auto achado = TnLinkCampo(pessoa).Buscar(texto);
        return achado.EhCodigo ? "código" : achado.Chave.empty() ? "à escolha" : achado.Chave[0].AsString();
    };
    // 46 is found only inside 60.746.948, so it stays a code. 13 stands as a word of its own in
    // rows 2 and 4, and 0001-12 is just a piece of a registration, so both are left to the person.
    // "bor" fits Boreal alone. "sala 13" is the name of row 2 and the registration of row 4, and
    // the registration wins.
    for (const auto &[texto, achado] : {std::pair{"46", "código"}, // a part of a registration
                                        {"3", "código"},
                                        {"13", "à escolha"},
                                        {"0001-12", "à escolha"},
                                        {"bor", "1"},
                                        {"60.746.948/0001-12", "1"},
                                        {"sala 13", "4"}, // what was given to be typed comes before a name
                                        {"529.982.247-25", "3"}})
        EXPECT_EQ(achar(texto), achado) << texto;
}

TEST_F(FormCadastro, AnInvoiceGoesByItsNumberAndNotByItsKey)
{
    Executar("create table NOTA (CHAVE integer not null primary key, NUMERO integer)");
    Executar("create table GUIA (CODIGO integer not null primary key, CHAVE integer, BANCO integer)");
    // Numbers and keys are crossed on purpose: key 1 has number 118, key 2 has number 1 and key
    // 118 has number 7. If a typed number were taken for a key, 118 would show invoice 7 and the
    // tests below would notice.
    for (const auto &[chave, numero] : {std::pair{1, 118}, {2, 1}, {118, 7}})
        Executar("insert into NOTA values (?, ?)", {chave, numero});
    Registrar<TnDMClientDataSet>("TnMobDCNOTA", R"(
        CamposPesquisa = "NUMERO;CHAVE"
        ChavePrimaria  = "CHAVE"
        CommandText    = "select t_t.CHAVE, t_t.NUMERO from NOTA t_t order by t_t.CHAVE")");
    // Not const, because the variant for the grid is made further down by changing this text in
    // place. The form's class must therefore be registered before that.
    QByteArray guias = R"(
        Caption       = "Guias"
        ChavePrimaria = "CODIGO"
        CommandText   = "select t_t.CODIGO, t_t.CHAVE, t_t.BANCO from GUIA t_t order by t_t.CODIGO"
        [Fields.CODIGO]
        AutoIncrementar = true
        [Fields.CHAVE]
        TipoControle          = "ntcLinkEdit"
        LinkKeyFields         = "CHAVE"
        LinkLookupDataSetNome = "TnMobDCNOTA"
        LinkLookupResultField = "NUMERO"
        LinkLookupPesquisa    = "NUMERO")";
    Registrar<TnDMClientDataSet>("TnMobDMGUIA", guias);
    Abrir("TnMobDMGUIA");
    // Checks both sides of the link, the key that the field stores and the number that the control
    // shows.
    const auto mostra = [&](int chave, const char *numero) {
        EXPECT_EQ(Campo("CHAVE").AsInteger(), chave);
        EXPECT_EQ(Controle("CHAVE").GetAsString(), numero);
    };
    Digitar("118");
    mostra(1, "118");
    // Goes back into the field with its content selected, so that a text replaces it. With an
    // empty text only Return is pressed and the field is left as it was.
    const auto voltar = [&](const char *texto) {
        Controle("CHAVE").setFocus();
        Controle("CHAVE").SelecionarConteudo();
        Digitar(texto);
    };
    voltar("118");
    mostra(1, "118");
    // Number 118 now belongs to keys 1 and 3. Passing through the field without typing has to keep
    // key 1 and ask nothing.
    Executar("insert into NOTA values (3, 118)"); // by another supplier
    voltar("");
    mostra(1, "118");
    for (const int escolhida : {3, 1}) { // typed anew, the number asks which one is meant
        // The answer given is the key. Choosing 3 first and then 1 shows that both invoices are on
        // offer and that the choice isn't just the first match.
        TnRespostas pessoa{QString::number(escolhida)};
        voltar("118");
        mostra(escolhida, "118");
    }
    Tecla(Qt::Key_S, Qt::ControlModifier);
    Tecla(Qt::Key_N, Qt::ControlModifier);
    // Here the invoice is chosen from the consultation by its number, 7. The field takes the key
    // of that row, 118, which is also a number of other invoices and must not be looked up once
    // more.
    TnRespostas respostas{"7"};
    Tecla(Qt::Key_F4);
    mostra(118, "7");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    Tecla(Qt::Key_PageUp);
    mostra(1, "118");
    EXPECT_EQ(Valor("select list(CHAVE) from GUIA").AsString(), "1,118");

    // In a cell too.
    Registrar<TnDMClientDataSet>("TnMobDMGUIAS", guias.replace("Caption ", "TipoForm = 'ntfCadGrid'\nCaption "));
    const auto lista = CriarDMNovo<TnDMClientDataSet>("TnMobDMGUIAS");
    const auto grid = Mostrar<TnFrmCadGrid>(*lista);
    EXPECT_EQ(lista->Campo("CHAVE").Text(), "118");
    Tecla(Qt::Key_F2);
    EXPECT_EQ(qobject_cast<QLineEdit *>(ComFoco())->text(), "118");
    // In the grid a typed 1 also means the number, which belongs to key 2, so 2 is what gets
    // stored.
    Digitar("1", Qt::Key_Tab);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Valor("select CHAVE from GUIA where CODIGO = 1"), Variant(2));
}

TEST_F(FormCadastro, NothingLeadsToAHiddenPage)
{
    // Three details on the same table, told apart by their captions. They are created in this
    // order, so their pages have the indexes 0, 1 and 2, and the one in the middle is hidden.
    for (const char *classe : {"TnMobDMA", "TnMobDMB", "TnMobDMC"})
        Registrar<TnDMClientDataSet>(classe, QByteArray(Referencias).replace("Referências", classe));
    struct TnComPaginas : TnDMClientDataSet {
        void DepoisConfigurar(TnFormulario &form) override
        {
            TnDMClientDataSet::DepoisConfigurar(form);
            for (const char *classe : {"TnMobDMA", "TnMobDMB", "TnMobDMC"})
                CriarDetalhe(classe, "CODIGOPESSOAFIN");
            EdVisibleDetalhe("TnMobDMB", false);
        }
    };
    Registrar<TnComPaginas>("TnMobDMPAGINAS", Pessoas);
    Abrir("TnMobDMPAGINAS");
    auto &abas = *form->findChild<QTabWidget *>();
    // Turns the wheel over the tab bar by one notch. Turning it towards oneself gives a negative
    // delta, and that leads to the next page, hence the minus sign.
    const auto roda = [&](int passo) {
        QTabBar &barra = *abas.tabBar();
        const QPointF onde = barra.rect().center();
        QWheelEvent evento(onde, barra.mapToGlobal(onde), {}, {0, -120 * passo}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        QApplication::sendEvent(&barra, &evento);
    };
    const auto teclas = [&](int passo) { QTest::keyClick(&abas, passo > 0 ? Qt::Key_Tab : Qt::Key_Backtab, Qt::ControlModifier); };
    // Each way of moving starts on page 0, goes forward to 2 past the hidden page 1, and returns
    // to 0. The second way therefore begins where the first one did.
    for (const std::function<void(int)> &mover : {std::function<void(int)>(roda), std::function<void(int)>(teclas)})
        for (const int passo : {1, -1}) {
            mover(passo);
            EXPECT_EQ(abas.currentIndex(), passo > 0 ? 2 : 0);
        }
    // The page is shown again, and a single step forward from page 0 now ends on it.
    modulo->EdVisibleDetalhe("TnMobDMB", true);
    roda(1);
    EXPECT_EQ(abas.currentIndex(), 1);
    EXPECT_TRUE(abas.currentWidget()->isEnabled());

    // Nor is anything stored from there that was typed before it went.
    Campo("NOME") = Campo("INSCFEDERAL") = "Ana";
    // The master is stored first, since a detail row needs its person's code.
    modulo->Dados().Post();
    TnClientDataSet &detalhe = modulo->GetDetalhes(1)->nClientDataSet;
    // A row is typed on the page, which is then hidden or left in view before saving. Hidden, the
    // row is dropped and the table stays empty; in view, it is stored, which makes one row. Either
    // way the detail is no longer being edited.
    for (const bool fica : {false, true}) {
        detalhe.Append();
        detalhe["DSREFERENCIA"] = "Banco";
        modulo->EdVisibleDetalhe("TnMobDMB", fica);
        Tecla(Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(detalhe.State(), dsBrowse);
        EXPECT_EQ(Valor("select count(*) from PESSOAREFERENCIA"), Variant(int(fica)));
    }
}

TEST_F(FormCadastro, NothingTypedIsLostWithoutAQuestion)
{
    Executar("insert into FICHA (CODIGO, NOME) values (1, 'Ana')");
    Executar("insert into FICHA (CODIGO, NOME) values (2, 'Bia')");
    Abrir("TnMobDMFICHA");
    Tecla(Qt::Key_Tab);
    EXPECT_EQ(Foco(), "NOME") << "the key of a written row can't be changed";
    // The inner select puts the rows in the order of their codes, so the list can be compared as
    // one text.
    const auto nomes = [] { return Valor("select list(NOME) from (select NOME from FICHA order by CODIGO)").AsString(); };
    // Gives for each answer the names stored afterwards and the row one stands on. "Cancelar"
    // stays on row 1 with nothing stored, and "Não" drops the change and goes to row 2. "Sim" is
    // then given on row 2, which gets "Eva"; as it is the last row, Page Down ends there again.
    const struct {
        const char *resposta, *nomes, *codigo;
    } casos[] = {{"Cancelar", "Ana,Bia", "1"}, {"Não", "Ana,Bia", "2"}, {"Sim", "Ana,Eva", "2"}};
    for (const auto &caso : casos) {
        Controle("NOME").setFocus();
        Controle("NOME").SelecionarConteudo();
        Letras("Eva");
        TnRespostas respostas{caso.resposta};
        Tecla(Qt::Key_PageDown);
        EXPECT_EQ(respostas.Perguntas.size(), 1);
        EXPECT_EQ(nomes(), caso.nomes);
        EXPECT_EQ(Campo("CODIGO").AsString(), caso.codigo);
    }
    // Nothing was changed: nobody asks.
    TnRespostas respostas;
    Tecla(Qt::Key_PageUp);
    EXPECT_EQ(Campo("CODIGO").AsString(), "1");
    EXPECT_TRUE(form->PodeFechar());
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
}

TEST_F(FormCadastro, BehindADeletedRowNobodyTypesIntoTheMiddleOfAnother)
{
    Executar("insert into FICHA (CODIGO, NOME) values (1, 'Ana')");
    Executar("insert into FICHA (CODIGO, NOME) values (2, 'Bia')");
    Abrir("TnMobDMFICHA");
    // After the first deletion Bia's row comes up and no field has the cursor, so keys that were
    // meant for the deleted row can't change her. After the second the table is empty and a new
    // row begins, with the cursor in NOME.
    for (const char *foco : {"", "NOME"}) { // beside the one in its place, and where the next one begins
        Controle("VALOR").setFocus();
        TnRespostas respostas{"Sim"};
        Tecla(Qt::Key_Delete, Qt::ControlModifier);
        EXPECT_EQ(Foco(), foco);
    }
    Letras("Eva");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Valor("select list(NOME) from FICHA").AsString(), "Eva");
}

TEST_F(FormCadastro, WhoGivesUpTheOnlyRecordTypesTheNextOneFromItsName)
{
    Abrir("TnMobDMFICHA");
    for (const char *antes : {"", "Eva{Return}100"}) { // untouched, or half typed
        Adiantar(antes);
        TnRespostas respostas{"Sim"};
        // The number of Esc presses isn't fixed, because with something half typed one of them may
        // only take back the text. The loop goes on until the new row is given up, and "Sim"
        // answers a question if one comes.
        while (modulo->Dados().State() == dsInsert)
            Tecla(Qt::Key_Escape);
        EXPECT_EQ(Foco(), "NOME") << antes;
    }
    Adiantar("Ana{Ctrl+S}");
    // The code is still 1, so the rows that were given up have not used any up.
    EXPECT_EQ(Valor("select CODIGO || NOME from FICHA").AsString(), "1Ana");
}

TEST_F(FormCadastro, ANewRowThatWasClearedAgainIsNoRow)
{
    Executar("insert into FICHA (CODIGO, NOME) values (1, 'Ana')");
    Abrir("TnMobDMFICHA");
    // Replaces the content of a field and then presses a key. An empty text is turned into
    // Backspace on the selection, since typing nothing would leave the old content there.
    const auto digitar = [&](const char *campo, const char *texto, Qt::Key depois) {
        Controle(campo).setFocus();
        Controle(campo).SelecionarConteudo();
        *texto ? Letras(texto) : Tecla(Qt::Key_Backspace);
        Tecla(depois);
    };
    TnRespostas respostas;
    // Tab leaves the field after it was cleared. Shift alone does nothing, so in that round the
    // cleared text is still in the editor when Page Up comes.
    for (const Qt::Key depois : {Qt::Key_Tab, Qt::Key_Shift}) { // elsewhere, or still in the field
        for (const auto &[campo, texto] : {std::pair{"NOME", "Bia"}, {"VALOR", "5"}, {"CODIGOTPIMOVEL", "7"}}) {
            Tecla(Qt::Key_N, Qt::ControlModifier);
            digitar(campo, texto, Qt::Key_Tab);
            digitar(campo, "", depois);
            Tecla(Qt::Key_PageUp);
            EXPECT_EQ(modulo->Dados().State(), dsBrowse) << campo;
        }
    }
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Controle("TIPO").setFocus();
    // Down takes the first choice and Up goes back to the empty entry, so the row is as untouched
    // as before and the form may close without a question.
    for (const Qt::Key tecla : {Qt::Key_Down, Qt::Key_Up})
        Tecla(tecla);
    EXPECT_TRUE(form->PodeFechar());
    EXPECT_EQ(respostas.Perguntas, QStringList());

    // Here something stays behind. NOME keeps its text, and the typed code 2 is the very one that
    // the row has already, after the 1 in the table. Both count as typed, so closing has to ask
    // although VALOR was cleared again.
    for (const auto &[campo, texto] : {std::pair{"NOME", "Bia"}, {"CODIGO", "2"}}) { // the code that it has already
        Tecla(Qt::Key_N, Qt::ControlModifier);
        digitar(campo, texto, Qt::Key_Tab);
        digitar("VALOR", "5", Qt::Key_Tab);
        digitar("VALOR", "", Qt::Key_Tab);
        respostas.Fila = {"Não"};
        EXPECT_TRUE(form->PodeFechar());
        // The exchange empties the list of questions, so that the next round counts only its own.
        EXPECT_EQ(std::exchange(respostas.Perguntas, {}).size(), 1) << campo << " still stands there";
    }
}

TEST_F(FormCadastro, EnterPassesAPictureAndWhatIsTypedThereIsForTheNextField)
{
    Abrir("TnMobDMFICHA");
    Controle("TEXTO").setFocus();
    Tecla(Qt::Key_Tab);
    EXPECT_EQ(Foco(), "FOTO") << "its keys are still within reach";
    // The picture has the focus and can't take letters. The first letter moves the cursor on to
    // SENHA and must arrive there too, or the text would begin with 3.
    Letras("s3");
    EXPECT_EQ(Foco(), "SENHA");
    EXPECT_EQ(Controle("SENHA").GetAsString(), "s3");
    // Going back with Shift+Enter passes over the picture as Enter does on the way forward, and
    // ends in TEXTO.
    Tecla(Qt::Key_Return, Qt::ShiftModifier);
    EXPECT_EQ(Foco(), "TEXTO");
}

TEST_F(FormCadastro, WhoLosesTheRightReadsNoFurtherRow)
{
    Executar("insert into FICHA (CODIGO, NOME) values (1, 'Ana')");
    Executar("insert into FICHA (CODIGO, NOME) values (2, 'Bia')");
    EntrarSemDireitos({});
    Abrir("TnMobDMFICHA");
    TnRespostas respostas;
    Tecla(Qt::Key_PageDown);
    EXPECT_EQ(Campo("CODIGO").AsString(), "2");
    auto direitos = TnDMDireitoUsuario::Ler(7, PegarModuloAtual());
    // The right is kept under the code of an action whose name is "act" followed by the class
    // name. Only this entry is changed in what was read, and the whole is written back.
    direitos[TnAction{.Name = "actTnMobDMFICHA"}.CodigoObjeto()] = ndNenhum;
    TnDMDireitoUsuario::Gravar(7, PegarModuloAtual(), direitos); // at another station
    // The rights change in the database while the form is open. Neither going to another row nor
    // reading again may then show anything further, and both tell so once.
    for (const Qt::Key tecla : {Qt::Key_PageUp, Qt::Key_F5})
        Tecla(tecla);
    EXPECT_EQ(Campo("CODIGO").AsString(), "2");
    EXPECT_EQ(respostas.Perguntas, QStringList(2, "Você não tem o direito de consultar em \"Fichas\"."));
    // The connection is global, so the limited user must not remain for the tests that come after.
    nDMConexao.CodigoUsuario = 0;
}

TEST_F(FormCadastro, ControlsFollowTheRulesAtOnce)
{
    Abrir("TnMobDMFICHA");
    // Looks for a visible label with exactly this text. A required field has a no-break space and
    // an asterisk behind its name, and a hidden field has no visible label.
    const auto rotulo = [&](const QString &texto) {
        return std::ranges::any_of(form->findChildren<QLabel *>(), [&](const QLabel *r) { return r->isVisible() && r->text() == texto; });
    };
    EXPECT_TRUE(Controle("CEP").Editavel());
    EXPECT_TRUE(rotulo("VALOR"));
    Controle("TIPO").setFocus();
    Digitar("c");
    EXPECT_FALSE(Controle("CEP").Editavel());
    EXPECT_TRUE(rotulo("VALOR\u00a0*"));
    EXPECT_FALSE(rotulo("GOSTOS"));
    EXPECT_EQ(Foco(), "CODIGOTPIMOVEL") << "Enter passes what is hidden";
    Controle("TIPO").setFocus();
    // Goes from Casa to Apartamento with the cursor still in the list, so the other fields have to
    // follow the change itself and not the leaving of the field.
    Tecla(Qt::Key_Down);
    EXPECT_TRUE(rotulo("VALOR"));
    EXPECT_TRUE(rotulo("GOSTOS"));
}

TEST_F(FormCadastro, AFieldThatARuleShowsIsTheNextStop)
{
    Executar("insert into FICHA (CODIGO, NOME, TIPO) values (1, 'Ana', 0)");
    Abrir("TnMobDMFICHA");
    Controle("TIPO").setFocus();
    Letras("a");
    // GOSTOS was hidden while the row was a house. The wait lets the form show it before Tab looks
    // for the next field.
    QTest::qWait(20);
    Tecla(Qt::Key_Tab);
    EXPECT_EQ(Foco(), "GOSTOS");
    Tecla(Qt::Key_Tab);
    EXPECT_EQ(Foco(), "CODIGOTPIMOVEL");
}

TEST_F(FormCadastro, ACodeShowsItsRowAndANameFindsIt)
{
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (9, 1, 'Flat Grande')");
    Abrir("TnMobDMFICHA");
    // Joins the texts of all labels inside the control, which is where the description of the code
    // stands.
    const auto descricao = [&] {
        QStringList textos;
        for (const QLabel *texto : Controle("CODIGOTPIMOVEL").findChildren<QLabel *>())
            textos << texto->text();
        return textos.join(u' ');
    };
    Controle("CODIGOTPIMOVEL").setFocus();
    Digitar("8");
    EXPECT_EQ(descricao(), "não cadastrado");
    Controle("CODIGOTPIMOVEL").setFocus();
    Controle("CODIGOTPIMOVEL").SelecionarConteudo();
    // Two rows begin with this text, but one of them is named exactly so. That one is taken
    // without asking.
    Digitar("flat");
    EXPECT_EQ(Campo("CODIGOTPIMOVEL").AsInteger(), 7);
    EXPECT_EQ(Controle("CODIGOTPIMOVEL").GetAsString(), "7");
    EXPECT_EQ(descricao(), "Flat");
    Controle("CODIGOTPIMOVEL").setFocus();
    Controle("CODIGOTPIMOVEL").SelecionarConteudo();
    TnRespostas respostas{"Flat Grande"};
    Digitar("fla");
    EXPECT_EQ(Campo("CODIGOTPIMOVEL").AsInteger(), 9) << "several rows have the text: the person chooses";
}

TEST_F(FormCadastro, ACodeIsChosenInItsConsultationOrMadeInItsRegistry)
{
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (8, 1, 'Sala')");
    Abrir("TnMobDMFICHA");
    Controle("CODIGOTPIMOVEL").setFocus();
    // The answers are taken in order: Sala for F4, and Flat for the consultation that opens when
    // "fl" turns out to be no code.
    TnRespostas respostas{"Sala", "Flat"};
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Campo("CODIGOTPIMOVEL").AsInteger(), 8);
    Controle("CODIGOTPIMOVEL").SelecionarConteudo();
    Digitar("fl"); // no code: the consultation opens
    EXPECT_EQ(Campo("CODIGOTPIMOVEL").AsInteger(), 7);

    Controle("CODIGOTPIMOVEL").setFocus();
    Controle("CODIGOTPIMOVEL").SelecionarConteudo();
    Tecla(Qt::Key_Delete);
    // The key press below opens a modal dialog and returns only when that is closed. What happens
    // in the dialog must therefore be scheduled beforehand, and the timer fires in the dialog's
    // own event loop.
    QTimer::singleShot(0, [&] {
        auto *janela = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        ASSERT_TRUE(janela && QTest::qWaitFor([&] { return janela->isAncestorOf(QApplication::focusWidget()); }));
        Digitar("Castelo");
        Letras("1");
        Tecla(Qt::Key_S, Qt::ControlModifier);
        // A dialog that is still open here means that saving was refused. The messages are
        // reported and the dialog is closed, because the test would otherwise hang in it.
        if (janela->isVisible()) {
            ADD_FAILURE() << respostas.Perguntas.join("|").toStdString();
            janela->done(0);
        }
    });
    Tecla(Qt::Key_F4, Qt::ShiftModifier);
    EXPECT_EQ(Valor("select DSTPIMOVEL from TPIMOVEL where CODIGOTPIMOVEL = 9"), Variant("Castelo"));
    // Codes 7 and 8 are taken, so the new row gets 9, and that is also what the field has after
    // the dialog closes.
    EXPECT_EQ(Campo("CODIGOTPIMOVEL").AsInteger(), 9);
}

TEST_F(FormCadastro, EnterInASearchTakesWhatWasMeant)
{
    // The counter is raised before each insert, so the rows run from 10 to 1500, named "Tipo 10"
    // and so on. That is enough for 12 to be found inside other codes and for 1400 to lie far
    // behind the first rows.
    Executar("execute block as declare i integer = 9; begin while (i < 1500) do begin i = i + 1; "
             "insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (:i, 1, 'Tipo ' || :i); end end");
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (2000, 1, 'Sobrado')");
    // Shows the real list in a dialog instead of giving an answer in advance, so that typing and
    // Enter in it can be tested.
    struct : TnRespostas {
        bool Escolher(TnDMClientDataSet &lista) override { return MostrarModal(lista, QApplication::activeWindow()); }
    } pessoa;
    Abrir("TnMobDMFICHA");
    // Each case has the text typed in the field, the one typed in the list, the code expected
    // afterwards, the beginning of an expected message, and the code that the field has before.
    const struct {
        const char *noCampo, *naLista;
        int fica;
        const char *dito = "";
        int antes = 1400;
    } casos[] = {
        {"", "", 7, "", 0},                                                                   // nothing was chosen: all are on offer
        {"", "", 1400},                                                                       // far behind the first rows
        {"sobr", "", 2000}, {"12", "", 12},                                                   // and not 112
        {"", "12", 12},     {"", "sobrado", 2000}, {"3", "", 1400, "Nenhum registro tem 3 "}, // 13 is a stranger
    };
    for (const auto &caso : casos) {
        modulo->Campo("CODIGOTPIMOVEL") = caso.antes;
        Controle("CODIGOTPIMOVEL").setFocus();
        Controle("CODIGOTPIMOVEL").SelecionarConteudo();
        Letras(caso.noCampo);
        ComFoco();
        QTimer::singleShot(0, [&] {
            auto *janela = qobject_cast<QDialog *>(QApplication::activeModalWidget());
            ASSERT_TRUE(janela && QTest::qWaitFor([&] { return janela->isAncestorOf(QApplication::focusWidget()); }));
            Digitar(caso.naLista);
            // Enter takes a row and closes the list, except where a message is expected. Then the
            // list stays open and has to be rejected, or F4 below would not return.
            EXPECT_EQ(janela->isVisible(), *caso.dito != 0);
            if (janela->isVisible())
                janela->reject();
        });
        Tecla(Qt::Key_F4);
        EXPECT_EQ(Campo("CODIGOTPIMOVEL").AsInteger(), caso.fica) << caso.noCampo << '|' << caso.naLista;
        EXPECT_TRUE(Controle("CODIGOTPIMOVEL").findChild<QLineEdit *>()->hasSelectedText()) << "what is typed next takes its place";
        // The expected beginning of the message is 22 characters long, and only that much is
        // compared. Where no message is expected the whole text is taken, so an unexpected one
        // shows up. Clearing the questions keeps the cases apart.
        EXPECT_EQ(std::exchange(pessoa.Perguntas, {}).join(u'|').left(caso.dito[0] ? 22 : 999).toStdString(), caso.dito);
    }
    Digitar("sobrado");
    EXPECT_EQ(Campo("CODIGOTPIMOVEL").AsInteger(), 2000);
}

TEST_F(FormCadastro, AListOffersNoNewRowThatItsRegistryDoesntTake)
{
    // Notes whether the list that is offered has its insert action and then chooses nothing. The
    // two notes are compared in order at the end.
    struct : TnRespostas {
        QString Ofertas;
        bool Escolher(TnDMClientDataSet &lista) override
        {
            Ofertas += lista.ActionFormLigada(nActFInserir) ? "Novo;" : "-;";
            return false;
        }
    } pessoa;
    Abrir("TnMobDMTPIMOVEL");
    Tecla(Qt::Key_F3);
    modulo->ConfigurarActionForm({nActFInserir}, false);
    Tecla(Qt::Key_F3);
    EXPECT_EQ(pessoa.Ofertas, "Novo;-;");
}

TEST_F(FormCadastro, WhoLooksElsewhereFromANewRowIsStillInIt)
{
    struct : TnRespostas {
        bool Escolher(TnDMClientDataSet &) override { return false; }
    } pessoa;
    // A person's registry is registered anew with a consultation, as CadCons names one; F3 then
    // has a list to open. The setting goes in front of the text, before its sections begin.
    Registrar<TnDMClientDataSet>("TnMobDCPESSOA", Pessoas);
    Registrar<TnMobDMPESSOA>("TnMobDMCLIENTE", ("CadCons = \"TnMobDCPESSOA\"\n" + QByteArray(Pessoas)).constData());
    InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA", {1, "João", "1", 4, 0});
    InsertRegistro("PESSOAREFERENCIA", "CODIGOPESSOAFIN, SEQ, DSREFERENCIA", {1, 1, "Loja"});
    Abrir("TnMobDMCLIENTE");
    // Keeps the earlier handler and then opens and cancels an edit on each stored row that comes,
    // which could throw the form out of its new row if that row were only left for a moment.
    modulo->Dados().AfterScroll = [antes = modulo->Dados().AfterScroll](TnClientDataSet &dados) {
        antes(dados);
        if (dados.State() == dsBrowse && !dados.IsEmpty()) { // as some rules do with the row that comes
            dados.Edit();
            dados.Cancel();
        }
    };
    // F3 opens a list in which nothing is chosen, and F5 reads again. Both are tried on an
    // untouched new person, on one with something typed, and on a new detail row.
    for (const auto &[tecla, referencia] : {std::pair{Qt::Key_F3, "Banco"}, {Qt::Key_F5, "Clube"}}) {
        Controle("NOME").setFocus();
        Tecla(Qt::Key_N, Qt::ControlModifier);
        Tecla(Qt::Key_Tab);
        Tecla(tecla);
        EXPECT_EQ(modulo->Dados().State(), dsInsert) << referencia;
        EXPECT_EQ(Foco(), "INSCFEDERAL") << "nothing has moved";
        Letras("2");
        // With a text typed the form asks, and "Não" drops the text. The row is then a fresh one
        // with the cursor back in NOME, while the untouched row before kept its cursor in
        // INSCFEDERAL.
        pessoa.Fila = {"Não"};
        Tecla(tecla);
        EXPECT_EQ(modulo->Dados().State(), dsInsert) << referencia;
        EXPECT_EQ(Foco(), "NOME") << "it begins anew";
        Tecla(Qt::Key_Escape);

        Tecla(Qt::Key_R, Qt::AltModifier);
        ASSERT_TRUE(QTest::qWaitFor([&] { return form->findChild<QTabWidget *>()->isAncestorOf(QApplication::focusWidget()); }));
        Tecla(Qt::Key_N, Qt::ControlModifier);
        Tecla(tecla);
        // The text is typed straight after the key, without going to a field. It reaches the
        // database only if the cursor is still in the new detail row.
        Letras(referencia);
        Tecla(Qt::Key_S, Qt::ControlModifier);
    }
    EXPECT_EQ(Valor("select list(DSREFERENCIA) from (select DSREFERENCIA from PESSOAREFERENCIA order by SEQ)").AsString(),
              "Loja,Banco,Clube");
}

TEST_F(FormCadastro, ASecretIsMaskedOnTheScreenAndEncipheredInTheDatabase)
{
    Executar("insert into FICHA (CODIGO, NOME, SENHA) values (1, 'Ana', 'antiga')"); // from before it was enciphered
    Abrir("TnMobDMFICHA");
    EXPECT_EQ(Campo("SENHA").AsString(), "antiga");
    // Eight signs stand for a text of six letters, so the display doesn't give away its length.
    EXPECT_EQ(Campo("SENHA").Text(), "########");
    Controle("SENHA").setFocus();
    EXPECT_FALSE(qobject_cast<QLineEdit *>(QApplication::focusWidget())->displayText().contains("antiga"));
    Controle("SENHA").SelecionarConteudo();
    Letras("s3nha nova");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // Read directly by SQL, past the module that deciphers it, to see what the table really holds.
    const QString guardada = Valor("select SENHA from FICHA").AsString();
    EXPECT_FALSE(guardada.isEmpty() || guardada.contains("nova")) << guardada.toStdString();
    Tecla(Qt::Key_F5);
    EXPECT_EQ(Campo("SENHA").AsString(), "s3nha nova");
    // Reading rows by a condition is another way than F5, and has to decipher the value too.
    modulo->FetchRegistros("t_t.CODIGO = 1");
    EXPECT_EQ(Campo("SENHA").AsString(), "s3nha nova");
}

TEST_F(FormCadastro, F12RepeatsTheMarkedValuesOfTheLastRow)
{
    Abrir("TnMobDMFICHA");
    Controle("NOME").setFocus();
    Digitar("Ana");
    Letras("99,9");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    Tecla(Qt::Key_N, Qt::ControlModifier);
    // Only fields marked with CopiarValor are repeated. VALOR is, and comes back as 99,90, while
    // NOME stays empty.
    Tecla(Qt::Key_F12);
    EXPECT_EQ(Controle("VALOR").GetAsString(), "99,90");
    EXPECT_TRUE(Campo("NOME").IsNull());

    // One value brings another in an untouched field, which is repeated all the same.
    modulo->Dados().Cancel();
    modulo->Campo("TIPO").Definicao.CopiarValor = true;
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Campo("NOME") = "Bia";
    Campo("TIPO") = 2;
    Campo("VALOR") = 5;
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // VALOR stands before TIPO in the row, and repeating it now sets TIPO to 1. That value came
    // from a rule and wasn't typed, so the repeated 2 still has to take its place.
    modulo->Campo("VALOR").OnChange = [this](TField &) { Campo("TIPO") = 1; };
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Campo("NOME") = "Caio";
    Tecla(Qt::Key_F12);
    EXPECT_EQ(Campo("TIPO").AsInteger(), 2);
    EXPECT_EQ(Campo("VALOR").AsFloat(), 5);

    // A stored row keeps its own, and another company's rows have nothing to do with these.
    Campo("VALOR") = 7;
    Tecla(Qt::Key_S, Qt::ControlModifier);
    ASSERT_TRUE(modulo->Dados().Locate("NOME", "Ana"));
    // Ana's row is stored and not being edited. F12 must leave its 99.9 alone, although the last
    // row had 7, and must not begin an edit.
    Tecla(Qt::Key_F12);
    EXPECT_EQ(Campo("VALOR").AsFloat(), 99.9);
    EXPECT_EQ(modulo->Dados().State(), dsBrowse);
    // Announces another company. The remembered values belong to the earlier one, so F12 in the
    // next new row has nothing to repeat.
    modulo->AtualizarParametro("CodigoEmpresa");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Tecla(Qt::Key_F12);
    EXPECT_TRUE(Campo("VALOR").IsNull());
}

TEST_F(FormCadastro, ANewRecordIsStillOneAfterAnotherChoice)
{
    Abrir("TnMobDMFICHA");
    Controle("NOME").setFocus();
    Letras("Ana");
    Campo("TIPO") = 1;
    Tecla(Qt::Key_S, Qt::ControlModifier);
    Tecla(Qt::Key_N, Qt::ControlModifier);
    // Makes the dataset depend on the choice of TIPO, and the announcement below makes it read
    // again while a new row is open. Ana's row has TIPO 1 and is found; if the form went over to
    // it, saving "Bia" would overwrite her.
    modulo->SetVerificaSelecaoManual("TIPO");
    Selecao().SetParam("TIPO", 1);
    modulo->AtualizarParametro("TIPO");
    Controle("NOME").setFocus();
    Letras("Bia");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // The selection is shared by the program and is cleared before the test ends.
    Selecao().LimparSelecao();
    EXPECT_EQ(Valor("select list(NOME) from (select NOME from FICHA order by CODIGO)").AsString(), "Ana,Bia");
}

TEST_F(FormCadastro, APictureIsStoredAsItsFile)
{
    QByteArray png;
    QBuffer saida(&png);
    QImage imagem(30, 20, QImage::Format_RGB32);
    imagem.fill(Qt::red);
    imagem.save(&saida, "PNG");
    QTemporaryDir pasta;
    // The second file has the ending of a picture but not its content, so only reading it can
    // tell.
    const QString nome = pasta.filePath("foto.png"), ruim = pasta.filePath("texto.jpg");
    for (const auto &[arquivo, bytes] : {std::pair(nome, png), std::pair(ruim, QByteArray("nada"))}) {
        QFile f(arquivo);
        ASSERT_TRUE(f.open(QIODevice::WriteOnly) && f.write(bytes) == bytes.size());
    }
    Abrir("TnMobDMFICHA");
    Controle("FOTO").setFocus();
    // The paths answer the two file dialogs in turn. The message about the wrong file comes
    // between them and uses up no answer.
    TnRespostas respostas{ruim, nome};
    Tecla(Qt::Key_F4);
    EXPECT_TRUE(respostas.Perguntas.last().contains("não é uma imagem"));
    EXPECT_TRUE(Campo("FOTO").IsNull());
    Tecla(Qt::Key_F4);
    // The bytes are those of the file itself; the picture isn't encoded again on its way into the
    // field.
    EXPECT_EQ(Campo("FOTO").AsBytes(), png);
    // The picture is 30 pixels wide, but the style in the field's definition asks for 100.
    EXPECT_EQ(QApplication::focusWidget()->width(), 100);
    Tecla(Qt::Key_Delete);
    EXPECT_TRUE(Campo("FOTO").IsNull());

    // Its button may store the row at once, with what is still being typed, unless that is refused.
    Campo("FOTO").Definicao.OnButtonClick = [&](TField &) { modulo->Dados().Post(); };
    // The button posts the row from its own handler. "Ana" is stored with it, "caro" is no number
    // and keeps the row open, and 7 replaces it and is stored.
    for (const auto &[campo, texto, gravada] : {std::tuple{"NOME", "Ana", true}, {"VALOR", "caro", false}, {"VALOR", "7", true}}) {
        Controle(campo).setFocus();
        Controle(campo).SelecionarConteudo();
        Letras(texto);
        QTest::mouseClick(Controle("FOTO").findChild<QToolButton *>(), Qt::LeftButton);
        EXPECT_EQ(modulo->Dados().State() == dsBrowse, gravada) << texto;
    }
    EXPECT_EQ(Valor("select NOME || VALOR from FICHA").AsString(), "Ana7.00");
}

TEST_F(FormCadastro, ANewMasterIsWrittenBeforeItsDetails)
{
    Abrir("TnMobDMPESSOA");
    auto *detalhe = modulo->GetDetalhes(0);
    // The details belong to a person who isn't in the database yet, so their dataset stays closed
    // until the row is written.
    EXPECT_FALSE(detalhe->nClientDataSet.Active());
    Digitar("Ana");
    {
        TnRespostas respostas; // the number is still missing
        Tecla(Qt::Key_Return);
        EXPECT_EQ(respostas.Perguntas.size(), 1);
        EXPECT_EQ(Foco(), "INSCFEDERAL");
    }
    Digitar("123.456.789-09"); // the last field: the row is written, and the details come next
    EXPECT_EQ(Valor("select NOME from PESSOAFINANCEIRO"), Variant("Ana"));
    ASSERT_TRUE(detalhe->nClientDataSet.Active());
    EXPECT_TRUE(form->findChild<QTabWidget *>()->isAncestorOf(QApplication::focusWidget()));
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Letras("Loja da esquina");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Valor("select DSREFERENCIA from PESSOAREFERENCIA where CODIGOPESSOAFIN = 1 and SEQ = 1"), Variant("Loja da esquina"));

    // Their tab has a letter, which leads there from anywhere.
    Controle("NOME").setFocus();
    Tecla(Qt::Key_R, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return form->findChild<QTabWidget *>()->isAncestorOf(QApplication::focusWidget()); }));

    // Another master has details of its own.
    Controle("NOME").setFocus();
    Tecla(Qt::Key_N, Qt::ControlModifier);
    EXPECT_FALSE(detalhe->nClientDataSet.Active());
    // Only the required field is filled. Going to the page by its letter is then enough to have
    // the person stored and an editor waiting for the first reference.
    Campo("INSCFEDERAL") = "2";
    Tecla(Qt::Key_R, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return qobject_cast<QLineEdit *>(QApplication::focusWidget())
            && form->findChild<QTabWidget *>()->isAncestorOf(QApplication::focusWidget());
    })) << "ready to type";

    // The registry may outlive its window, and be shown again.
    modulo->Dados().Cancel();
    form.reset();
    form = Mostrar<TnFrmCadScrollBox>(*modulo);
    // Showing the module a second time must not add its detail once more.
    EXPECT_EQ(modulo->DetalheCount(), 1);
}

TEST_F(FormCadastro, OnAPageOfOneRowTheKeysForAnotherOneLeadToTheNextRecord)
{
    for (const auto &[codigo, nome] : {std::pair{1, "João"}, {2, "Maria"}})
        InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA", {codigo, nome, nome, 4, 0});
    Abrir("TnMobDMPESSOA");
    TnDMClientDataSet &pagina = *modulo->GetDetalhes(0);
    // Puts the cursor at the beginning of the embedded page, which is found as the child of the
    // window that is itself a registry form. The empty result of Foco confirms that none of the
    // master's fields has it.
    const auto irParaPagina = [&] {
        for (QWidget *parte : form->findChildren<QWidget *>())
            if (auto *detalhe = dynamic_cast<TnFrmCadastro *>(parte))
                detalhe->FocarInicio();
        QCoreApplication::processEvents();
        ASSERT_EQ(Foco(), "");
    };
    // These actions decide for whom the keys are meant. While the page has them switched off, Page
    // Down and Ctrl+N act on the person; once they are on again, Ctrl+N begins a row of the page.
    const std::initializer_list<TnActBtnForm> outras = {nActFInserir, nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo};
    pagina.ConfigurarActionForm(outras, false);
    irParaPagina();
    Tecla(Qt::Key_PageDown);
    EXPECT_EQ(Campo("NOME").AsString(), "Maria");
    irParaPagina();
    Tecla(Qt::Key_N, Qt::ControlModifier);
    EXPECT_EQ(modulo->Dados().State(), dsInsert);
    Digitar("Rui");
    EXPECT_EQ(Campo("NOME").AsString(), "Rui");
    modulo->Dados().Cancel();

    pagina.ConfigurarActionForm(outras, true); // where the page has rows of its own, they are meant
    irParaPagina();
    Tecla(Qt::Key_N, Qt::ControlModifier);
    EXPECT_EQ(modulo->Dados().State(), dsBrowse);
    EXPECT_EQ(pagina.nClientDataSet.State(), dsInsert);
}

TEST_F(FormCadastro, APageWithItsMastersKeyAndAListToLookAtLeadToTheNextRecordToo)
{
    struct TnMobDMCLIENTE : TnDMClientDataSet {
        void DepoisConfigurar(TnFormulario &form) override
        {
            TnDMClientDataSet::DepoisConfigurar(form);
            for (const char *classe : {"TnMobDMCLIENTEDADOS", "TnMobDCCLIENTELISTA"})
                CriarDetalhe(classe, "CODIGOPESSOAFIN");
        }
    };
    // With the person's code as the whole key, a person can have just one row on this page.
    const QByteArray dados = QByteArray(Referencias).replace("CODIGOPESSOAFIN;SEQ", "CODIGOPESSOAFIN");
    Registrar<TnMobDMCLIENTE>("TnMobDMCLIENTE", Pessoas);
    Registrar<TnDMClientDataSet>("TnMobDMCLIENTEDADOS", dados.constData());
    Registrar<TnDMClientDataSet>(
        "TnMobDCCLIENTELISTA",
        ("TipoObjeto = 2\nTipoForm = \"ntfConGrid\"\n" + QByteArray(dados).replace("Referências", "Lista")).constData());
    InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA", {1, "João", "1", 4, 0});
    Abrir("TnMobDMCLIENTE");
    auto *abas = form->findChild<QTabWidget *>();
    TnClientDataSet &unica = modulo->GetDetalhes(0)->nClientDataSet;
    // Goes to a page by its letter, presses Ctrl+N there and tells whether the master, and not the
    // page, has begun a new record.
    const auto novo = [&](Qt::Key aba) {
        Tecla(aba, Qt::AltModifier);
        EXPECT_TRUE(QTest::qWaitFor([&] { return abas->isAncestorOf(QApplication::focusWidget()); }));
        Tecla(Qt::Key_N, Qt::ControlModifier);
        return modulo->Dados().State() == dsInsert;
    };
    // The page has no row yet, so the first Ctrl+N begins it. The second finds it begun but not
    // stored, and still must not go to the master.
    for (int vezes = 0; vezes < 2; ++vezes)
        EXPECT_FALSE(novo(Qt::Key_R)) << "its row isn't there yet";
    EXPECT_EQ(unica.State(), dsInsert);
    Tecla(Qt::Key_Tab); // to where it began, and not into the stored person
    Letras("Banco");
    // With inserting switched off at the master, Ctrl+N has nowhere to lead and the text on the
    // page stays in place.
    modulo->ConfigurarActionForm({nActFInserir}, false);
    EXPECT_FALSE(novo(Qt::Key_R)) << "the master has no next one";
    modulo->ConfigurarActionForm({nActFInserir}, true);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // The page's only possible row is stored now, so a new record can only mean another person.
    EXPECT_TRUE(novo(Qt::Key_R));
    modulo->Dados().Cancel();
    for (int vezes = 0; vezes < 2; ++vezes) { // the page of the list is made when it is shown for the first time
        Tecla(Qt::Key_R, Qt::AltModifier);
        EXPECT_TRUE(novo(Qt::Key_L)) << vezes;
        modulo->Dados().Cancel();
    }
    // The master and the first page have no table view, so the one found is that of the list.
    EXPECT_EQ(form->findChildren<QTableView *>().size(), 1) << "and only then";
}

TEST_F(FormCadastro, APageFindsWhatItLooksUpOnTheOneThatWasTypedBefore)
{
    struct TnMobDMCLIENTE : TnDMClientDataSet {
        void DepoisConfigurar(TnFormulario &form) override
        {
            TnDMClientDataSet::DepoisConfigurar(form);
            for (const char *classe : {"TnMobDMCLIENTEREF", "TnMobDMCLIENTEBANCO"})
                CriarDetalhe(classe, "CODIGOPESSOAFIN");
        }
    };
    Registrar<TnMobDMCLIENTE>("TnMobDMCLIENTE", Pessoas);
    Registrar<TnDMClientDataSet>("TnMobDMCLIENTEREF", ("CadCons = \"TnMobDCCLIENTEREF\"\n" + QByteArray(Referencias)).constData());
    Registrar<TnDMClientDataSet>("TnMobDCCLIENTEREF", Referencias);
    // The section is added at the end because it is one of its own. It makes the second page look
    // up its DSREFERENCIA in the rows of the first.
    Registrar<TnDMClientDataSet>(
        "TnMobDMCLIENTEBANCO",
        (QByteArray(Referencias).replace("Referências", "Banco") + "[Fields.DSREFERENCIA]\nLinkLookupDataSetNome = \"TnMobDCCLIENTEREF\"")
            .constData());
    InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA", {1, "João", "1", 4, 0});
    Abrir("TnMobDMCLIENTE");
    auto *abas = form->findChild<QTabWidget *>();
    TnClientDataSet &referencias = modulo->GetDetalhes(0)->nClientDataSet;
    const TnRespostas respostas;
    // Types a reference on the first page, goes to the second by its letter and returns what the
    // table holds then. The second page looks up rows of the first, so going there has to store
    // them.
    const auto digitar = [&](const char *texto) {
        Tecla(Qt::Key_R, Qt::AltModifier);
        EXPECT_TRUE(QTest::qWaitFor([&] { return abas->isAncestorOf(QApplication::focusWidget()); }));
        Tecla(Qt::Key_N, Qt::ControlModifier);
        Letras(texto);
        Tecla(Qt::Key_B, Qt::AltModifier);
        QTest::qWait(20);
        return Valor("select list(DSREFERENCIA) from PESSOAREFERENCIA").AsString();
    };
    EXPECT_EQ(digitar("Loja"), "Loja");
    // Now the row can't be stored. Going to the other page still works, without a message, and the
    // typed text waits in the open row.
    referencias.BeforePost = [](TnClientDataSet &) { throw Exception("Falta o resto."); };
    EXPECT_EQ(digitar("Bar"), "Loja") << "it waits";
    EXPECT_EQ(referencias["DSREFERENCIA"].AsString(), "Bar");
    EXPECT_EQ(respostas.Perguntas, QStringList()) << "one may look elsewhere first";
}

TEST_F(FormCadastro, WhatIsRefusedOnAnotherPageComesIntoSight)
{
    struct TnMobDMCLIENTE : TnDMClientDataSet {
        void DepoisConfigurar(TnFormulario &form) override
        {
            TnDMClientDataSet::DepoisConfigurar(form);
            // The backslash puts both pages into one tab named "Outros", with tabs of its own
            // inside. The bank page is created first and is detail 0.
            for (const auto &[classe, pagina] :
                 {std::pair{"TnMobDMCLIENTEBANCO", "Outros\\Bancos"}, {"TnMobDMCLIENTEREF", "Outros\\Referências"}})
                CriarDetalhe(classe, "CODIGOPESSOAFIN", pagina);
        }
    };
    Registrar<TnMobDMCLIENTE>("TnMobDMCLIENTE", Pessoas);
    Registrar<TnDMClientDataSet>("TnMobDMCLIENTEREF", Referencias);
    Registrar<TnDMClientDataSet>(
        "TnMobDMCLIENTEBANCO",
        ("TipoForm = \"ntfCadGrid\"\n" + QByteArray(Referencias).replace("t_t.DSREFERENCIA", "t_t.DSREFERENCIA, t_t.TIPOREFERENCIA"))
            .constData());
    for (const auto &[codigo, nome] : {std::pair{1, "João"}, {2, "Maria"}})
        InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA", {codigo, nome, nome, 4, 0});
    Abrir("TnMobDMCLIENTE");
    TnClientDataSet &referencias = modulo->GetDetalhes(1)->nClientDataSet, &bancos = modulo->GetDetalhes(0)->nClientDataSet;
    // Refuses texts of fewer than three characters: "B" and "C" are stopped, while "Bar", "Itu"
    // and "Clube" pass on to the earlier handler.
    referencias.BeforePost = [antes = referencias.BeforePost](TnClientDataSet &linha) {
        if (linha["DSREFERENCIA"].AsString().size() < 3)
            throw EnField(linha["DSREFERENCIA"], "Falta o resto.");
        antes(linha);
    };
    // The outer tab widget has the one tab "Outros"; the widget wanted here is the one inside it.
    QTabWidget &paginas = *form->findChild<QTabWidget *>()->currentWidget()->findChild<QTabWidget *>();
    const auto irPara = [&](int pagina) {
        QTest::mouseClick(paginas.tabBar(), Qt::LeftButton, {}, paginas.tabBar()->tabRect(pagina).center());
        QCoreApplication::processEvents();
    };
    // The pages have bars of their own with the same texts, so buttons inside them are left out
    // and only the master's button is clicked.
    const auto proximo = [&] {
        for (auto *botao : form->findChildren<QToolButton *>())
            if (botao->text() == "Próximo" && !paginas.isAncestorOf(botao))
                QTest::mouseClick(botao, Qt::LeftButton);
        QCoreApplication::processEvents();
    };
    irPara(1);
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Letras("B");
    irPara(0);
    Tecla(Qt::Key_N, Qt::ControlModifier);

    // Rows are open on both pages. "Cancelar" stays on the page that is shown. "Sim" tries to
    // store, the refusal comes from the other page, and that page comes to the front.
    TnRespostas respostas{"Cancelar", "Sim"};
    proximo();
    EXPECT_EQ(paginas.currentIndex(), 0) << "who stays goes on where he was";
    EXPECT_EQ(bancos.State(), dsInsert);
    proximo();
    EXPECT_EQ(respostas.Perguntas.last(), "Falta o resto.");
    EXPECT_EQ(paginas.currentIndex(), 1);
    EXPECT_EQ(bancos.State(), dsInsert) << "nothing that is typed there later overwrites a stored row";
    Letras("Bar");
    irPara(0);
    Letras("Itu");
    // Two answers, because each of the two pages has an open row and is asked about separately.
    // Both rows are stored and the master goes on to Maria.
    respostas.Fila = {"Sim", "Sim"};
    proximo();
    EXPECT_EQ(paginas.currentIndex(), 0) << "it was stored";
    EXPECT_EQ(Campo("NOME").AsString(), "Maria");
    EXPECT_EQ(Valor("select list(DSREFERENCIA) from (select DSREFERENCIA from PESSOAREFERENCIA order by DSREFERENCIA)").AsString(),
              "Bar,Itu");

    irPara(1);
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Letras("C");
    irPara(0);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(paginas.currentIndex(), 1);
    Letras("Clube");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Valor("select DSREFERENCIA from PESSOAREFERENCIA where CODIGOPESSOAFIN = 2"), Variant("Clube"));

    irPara(0); // a refused cell
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Digitar("Loja");
    // The second column holds a number, so this cell is refused. Saving from the form above has to
    // bring its page back, where the 2 typed next replaces the letter.
    Letras("x");
    irPara(1);
    Controle("NOME").setFocus();
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(paginas.currentIndex(), 0);
    Letras("2");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Valor("select TIPOREFERENCIA from PESSOAREFERENCIA where DSREFERENCIA = 'Loja'"), Variant(2));
}

TEST_F(FormCadastro, ARefusedCellAndARefusedFieldAboveItDontTakeTheKeysFromEachOther)
{
    struct TnMobDMCLIENTE : TnDMClientDataSet {
        void DepoisConfigurar(TnFormulario &form) override
        {
            TnDMClientDataSet::DepoisConfigurar(form);
            for (const auto &[classe, pagina] : {std::pair{"TnMobDMCLIENTEBANCO", "Bancos"}, {"TnMobDMCLIENTEREF", "Referências"}})
                CriarDetalhe(classe, "CODIGOPESSOAFIN", pagina);
        }
    };
    // Adds a date to the person, so that the form above the pages can have an entry that is
    // refused as well.
    Registrar<TnMobDMCLIENTE>("TnMobDMCLIENTE", QByteArray(Pessoas).replace("t_t.NOME", "t_t.NOME, t_t.DATANASC").constData());
    Registrar<TnDMClientDataSet>("TnMobDMCLIENTEREF", Referencias);
    InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA", {1, "João", "1", 4, 0});
    const auto irPara = [&](int pagina) {
        QTabBar &barra = *form->findChild<QTabWidget *>()->tabBar();
        QTest::mouseClick(&barra, Qt::LeftButton, {}, barra.tabRect(pagina).center());
        QCoreApplication::processEvents();
    };
    // Both kinds of page are tried, a grid and one with a control for each field. The old window,
    // module and class go first, in this order, before the name is registered with the other kind.
    for (const char *tipo : {"ntfCadGrid", "ntfCadScrollBox"}) {
        form.reset();
        modulo.reset();
        nUnRegisterClass("TnMobDMCLIENTEBANCO");
        Registrar<TnDMClientDataSet>(
            "TnMobDMCLIENTEBANCO",
            (QByteArray("TipoForm = \"") + tipo + "\"\n" + QByteArray(Referencias).replace("t_t.DSREFERENCIA", "t_t.TIPOREFERENCIA"))
                .constData());
        Executar("delete from PESSOAREFERENCIA");
        Abrir("TnMobDMCLIENTE");
        irPara(0);
        Tecla(Qt::Key_N, Qt::ControlModifier);
        // A letter in a number on the page and 31 February in the form above: two entries that
        // can't be accepted wait at the same time.
        Letras("x");
        irPara(1);
        Controle("DATANASC").setFocus();
        Letras("31022026");
        irPara(0);
        TnRespostas respostas{"Sim"};
        for (auto *botao : form->findChildren<QToolButton *>())
            if (botao->text() == "Novo" && !form->findChild<QTabWidget *>()->isAncestorOf(botao))
                QTest::mouseClick(botao, Qt::LeftButton);
        QCoreApplication::processEvents();
        // One question only, about the page. Its wrong entry is presented first; when that is
        // corrected and saved, the cursor goes to the date.
        EXPECT_EQ(respostas.Perguntas, QStringList{"Bancos: deseja gravar as alterações?"});
        EXPECT_EQ(Foco(), "") << "first the page";
        Letras("2");
        Tecla(Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(Foco(), "DATANASC");
        Letras("28022026");
        Tecla(Qt::Key_S, Qt::ControlModifier);
        // The join uses the columns that both tables share, so the single text proves that the
        // date and the reference are stored for the same person.
        EXPECT_EQ(Valor("select DATANASC || '|' || TIPOREFERENCIA from PESSOAFINANCEIRO natural join PESSOAREFERENCIA").AsString(),
                  "2026-02-28|2")
            << tipo;
    }
}

TEST_F(FormCadastro, ShiftTabTakesBackTheTabThatLedRoundANewRow)
{
    // The fixture has already registered this name, so it is removed before the class is
    // registered again with a second field to type in.
    nUnRegisterClass("TnMobDMPESSOAREFERENCIA");
    Registrar<TnDMClientDataSet>("TnMobDMPESSOAREFERENCIA",
                                 QByteArray(Referencias).replace("t_t.DSREFERENCIA", "t_t.DSREFERENCIA, t_t.TELEFONE").constData());
    InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA", {1, "João", "1", 4, 0});
    Abrir("TnMobDMPESSOA");
    Tecla(Qt::Key_R, Qt::AltModifier);
    ASSERT_TRUE(QTest::qWaitFor([&] { return form->findChild<QTabWidget *>()->isAncestorOf(QApplication::focusWidget()); }));
    // The Tab behind the last field leads round to the first one of the row. Shift+Tab has to go
    // back to the phone number, where 2 replaces the 1, which gives "Loja2".
    Adiantar("{Ctrl+N}Loja{Tab}1{Tab}{Shift+Backtab}2{Ctrl+S}");
    EXPECT_EQ(Valor("select DSREFERENCIA || TELEFONE from PESSOAREFERENCIA").AsString(), "Loja2");
    Adiantar("{Ctrl+N}{Shift+Backtab}");
    EXPECT_FALSE(form->findChild<QTabWidget *>()->isAncestorOf(QApplication::focusWidget())) << "from the first field to the form above";
}

TEST_F(FormCadastro, EnterBehindTheOnlyRowOfAGridStoresIt)
{
    struct TnMobDMCLIENTE : TnDMClientDataSet {
        void DepoisConfigurar(TnFormulario &form) override
        {
            TnDMClientDataSet::DepoisConfigurar(form);
            CriarDetalhe("TnMobDMCLIENTEDADOS", "CODIGOPESSOAFIN");
        }
    };
    Registrar<TnMobDMCLIENTE>("TnMobDMCLIENTE", Pessoas);
    // The key is the person's code alone, so the grid can hold only one row for João.
    Registrar<TnDMClientDataSet>(
        "TnMobDMCLIENTEDADOS",
        ("TipoForm = \"ntfCadGrid\"\n" + QByteArray(Referencias).replace("CODIGOPESSOAFIN;SEQ", "CODIGOPESSOAFIN")).constData());
    InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA", {1, "João", "1", 4, 0});
    Abrir("TnMobDMCLIENTE");
    Tecla(Qt::Key_R, Qt::AltModifier);
    ASSERT_TRUE(QTest::qWaitFor([&] { return form->findChild<QTabWidget *>()->isAncestorOf(QApplication::focusWidget()); }));
    TnRespostas respostas;
    // Typing begins the row and Enter leaves its last column. No second row may follow, so the row
    // is stored, and neither the page nor the master begins another.
    Digitar("Banco"); // into an empty grid
    EXPECT_EQ(Valor("select list(DSREFERENCIA) from PESSOAREFERENCIA").AsString(), "Banco");
    EXPECT_EQ(modulo->Dados().State(), dsBrowse);
    EXPECT_EQ(modulo->GetDetalhes(0)->nClientDataSet.State(), dsBrowse);
    EXPECT_EQ(respostas.Perguntas, QStringList());
}

TEST_F(FormCadastro, ADueDateIsOfItsDocumentsYearUnlessThatIsOver)
{
    struct TnIncDMNOTA : TnDMClientDataSet {
        void DepoisConfigurar(TnFormulario &form) override
        {
            TnDMClientDataSet::DepoisConfigurar(form);
            CriarDetalhe("TnIncDMPARCELA", "CODIGO");
        }
    };
    Executar("create table NOTA (CODIGO integer not null primary key, EMISSAO date)");
    Executar("create table PARCELA (CODIGO integer not null, SEQ integer not null, VENCIMENTO date, DATAINICIAL date, DTVIGINI date, "
             "DATAINICIALLCTOUSU date, DATAFINALLCTOUSU date, primary key (CODIGO, SEQ))");
    Executar("insert into NOTA values (1, null)");
    Registrar<TnIncDMNOTA>("TnIncDMNOTA",
                           "ChavePrimaria = 'CODIGO'\nCommandText = 'select t_t.CODIGO, t_t.EMISSAO from NOTA t_t order by t_t.CODIGO'");
    Registrar<TnDMClientDataSet>("TnIncDMPARCELA",
                                 "ChavePrimaria = 'CODIGO;SEQ'\nMasterVerificaSelecao = 'CODIGO'\n"
                                 "CommandText = 'select t_t.CODIGO, t_t.SEQ, t_t.VENCIMENTO, t_t.DATAINICIAL, t_t.DTVIGINI, "
                                 "t_t.DATAINICIALLCTOUSU, t_t.DATAFINALLCTOUSU from PARCELA t_t order by t_t.CODIGO'\n"
                                 "[Fields.DATAINICIAL]\nDisplayLabel = 'Início'");
    Abrir("TnIncDMNOTA");
    TnClientDataSet &parcelas = modulo->GetDetalhes(0)->nClientDataSet;
    // The results depend on the current day, so the clock is fixed; late in December the choice
    // between two years matters most.
    FixarRelogio(EncodeDate(2026, 12, 28));
    // Types a date into a control of its own on a fresh detail row and returns what the field
    // gets. The second argument is the date shown beforehand, where an empty one leaves the field
    // null. The row is cancelled, so nothing is left for the next call.
    const auto digitar = [&](const char *coluna, const TDateTime &mostrada, const char *texto) {
        parcelas.Append();
        parcelas[coluna] = mostrada ? Variant(mostrada) : Variant();
        TnFraControle controle(*modulo->GetDetalhes(0), parcelas[coluna], nullptr);
        controle.SetAsString(texto);
        controle.Digitar();
        EXPECT_TRUE(controle.Confirmar());
        const QString valor = parcelas[coluna].AsString();
        parcelas.Cancel();
        return valor;
    };
    // Issued in May 2026, 20/6 falls in that year. Issued on 20 December 2026, 10/1 would lie
    // before the document, so it is in 2027. Issued in 2025, a year that is over by the fixed
    // clock, 30/12 is taken in 2026.
    for (const auto &[emissao, digitado, valor] : {std::tuple{EncodeDate(2026, 5, 20), "20/6", "20/06/2026"},
                                                   {EncodeDate(2026, 12, 20), "10/1", "10/01/2027"},
                                                   {EncodeDate(2025, 3, 6), "30/12", "30/12/2026"}}) {
        modulo->Dados().Edit();
        Campo("EMISSAO") = emissao;
        modulo->Dados().Post();
        EXPECT_EQ(digitar("VENCIMENTO", {}, digitado), valor);
    }
    // The master's day, which a beginning proposes, may be years old.
    EXPECT_EQ(digitar("DATAINICIAL", Campo("EMISSAO").AsDateTime(), "1/1"), "01/01/2027");
    // Only a day is typed. Month and year come from the clock, December 2026, and not from the
    // date of January 2025 that was shown.
    EXPECT_EQ(digitar("DATAINICIAL", EncodeDate(2025, 1, 14), "15"), "15/12/2026");
    EXPECT_EQ(digitar("DTVIGINI", {}, "1/2"), "01/02/2027") << "a lease is typed two months ahead";
    // From 28 December 2026, 1 February of the next year is near enough to be meant, but 1 March
    // is not and falls in the current year.
    EXPECT_EQ(digitar("DTVIGINI", {}, "1/3"), "01/03/2026");
    // In January both years are plausible for a closing day: 31/12 belongs to the year that has
    // just ended, and 31/1 to the new one.
    FixarRelogio(EncodeDate(2027, 1, 12));
    EXPECT_EQ(digitar("DATAFINALLCTOUSU", EncodeDate(2026, 11, 30), "31/12"), "31/12/2026") << "the month that is closed";
    EXPECT_EQ(digitar("DATAFINALLCTOUSU", EncodeDate(2026, 12, 31), "31/1"), "31/01/2027");
    // Lets the clock run again, since later tests use it too.
    FixarRelogio({});
}

TEST_F(FormCadastro, DetailsThatAColleagueHasJustAddedDontGoUnseen)
{
    Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, INSCFEDERAL, TIPOINSCFEDERAL, SEQUENCIA) values (1, 'Ana', '1', 4, 0)");
    const QString incluir = "insert into PESSOAREFERENCIA (CODIGOPESSOAFIN, SEQ, DSREFERENCIA) values (1, ?, 'Loja')";
    Executar(incluir, {1});
    Abrir("TnMobDMPESSOA");
    TnClientDataSet &detalhe = modulo->GetDetalhes(0)->nClientDataSet;
    // A second connection plays the colleague, so this program isn't told of the change and has to
    // find it out when it deletes.
    TnDMConexao outra;
    outra.Conectar(nDMConexao.Config());
    // The first round adds reference 2 and the second changes it. In both the master's deletion is
    // refused and nothing goes, and the details are read again, so the next attempt starts from
    // what is really there.
    for (const QString &doColega : {incluir, QString("update PESSOAREFERENCIA set DSREFERENCIA = 'Banco' where SEQ = ?")}) {
        outra.ExecutarSQLDireto(doColega, {2});
        EXPECT_THROW(modulo->Dados().Delete(), Exception);
        EXPECT_EQ(Valor("select count(*) from PESSOAREFERENCIA"), Variant(2));
        EXPECT_EQ(detalhe.RecordCount(), 2) << "now they are seen";
    }
    // This row comes over the program's own connection. It doesn't hold up the deletion, which
    // removes all three references with the person.
    Executar(incluir, {3}); // by this program, behind the form
    modulo->Dados().Delete();
    EXPECT_EQ(Valor("select count(*) from PESSOAREFERENCIA"), Variant(0));
}

TEST_F(FormCadastro, ADetailBeginsItsMasterWhereThereIsNone)
{
    Abrir("TnMobDMPESSOA");
    // Gives up the row that an empty registry begins with, so that there is no master at all.
    Tecla(Qt::Key_Escape);
    EXPECT_TRUE(modulo->Dados().IsEmpty());
    Tecla(Qt::Key_R, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return form->findChild<QTabWidget *>()->isAncestorOf(QApplication::focusWidget()); }));
    TnRespostas respostas;
    // A reference needs a person, so one is begun and has to be stored first. That fails on the
    // required registration, which is told once and gets the cursor.
    Tecla(Qt::Key_N, Qt::ControlModifier);
    ASSERT_EQ(respostas.Perguntas.size(), 1);
    EXPECT_TRUE(respostas.Perguntas[0].contains("deve ser informado")) << respostas.Perguntas[0].toStdString();
    EXPECT_EQ(Foco(), "INSCFEDERAL");
}

TEST_F(FormCadastro, AStyleSheetIsLoadedFromItsFile)
{
    Abrir("TnMobDMFICHA");
    Campo("OBS").Definicao = {.TipoControle = ntcHtml};
    // The definition was replaced after the window was built, so a control is made here that
    // follows the new kind.
    TnFraControle controle(*modulo, Campo("OBS"));
    QTemporaryDir pasta;
    QFile arquivo(pasta.filePath("a.xsl"));
    ASSERT_TRUE(arquivo.open(QIODevice::WriteOnly));
    // The bytes E7 and E3 are ç and ã in Latin-1 and aren't valid UTF-8 here. The file has to be
    // recognised as such, and its line break and spaces are kept.
    arquivo.write("<p>\n  Situa\xE7\xE3o</p>"); // by an older program
    arquivo.close();
    TnRespostas respostas{arquivo.fileName()};
    QTest::keyClick(controle.focusProxy(), Qt::Key_F4);
    EXPECT_EQ(Campo("OBS").AsString(), "<p>\n  Situação</p>");
    EXPECT_EQ(controle.GetAsString(), Campo("OBS").AsString());
}

TEST_F(FormCadastro, ControlsStandInColumnsAndNeverOverlap)
{
    Abrir("TnMobDMFICHA");
    // Asks for CEP to stand beside NOME, although other fields lie between them in the select. The
    // checks at the end of the loop look for the same height and a place further right.
    modulo->Form()->AlinharFrame("CEP", "NOME");
    modulo->Form()->Anotar("CODIGO", "Baixada", 255);
    for (const int largura : {500, 820, 1100, 1366, 1900}) {
        form->resize(largura, 700);
        QCoreApplication::processEvents();
        std::vector<std::pair<QString, QRect>> lugares;
        for (int i = 0; i < modulo->Dados().FieldCount(); ++i) {
            const TnFraControle &controle = Controle(modulo->Dados().Fields(i).FieldName.toUtf8());
            EXPECT_LE(controle.geometry().right(), controle.parentWidget()->width())
                << largura << " " << controle.Campo().FieldName.toStdString();
            // Collects the rectangle of each control and of the visible label that belongs to it,
            // so labels are checked for overlapping as well.
            lugares.emplace_back(controle.Campo().FieldName, controle.geometry());
            for (const QLabel *rotulo : controle.parentWidget()->findChildren<QLabel *>(Qt::FindDirectChildrenOnly))
                if (rotulo->isVisible() && rotulo->buddy() == &controle)
                    lugares.emplace_back(controle.Campo().FieldName + " rótulo", rotulo->geometry());
        }
        // Comparing the names takes each pair once and keeps a rectangle from being compared with
        // itself.
        for (const auto &a : lugares)
            for (const auto &b : lugares)
                EXPECT_FALSE(a.first < b.first && a.second.intersects(b.second))
                    << largura << " " << a.first.toStdString() << " " << b.first.toStdString();
        if (largura > 500) { // there is room for two
            EXPECT_EQ(Controle("CEP").y(), Controle("NOME").y());
            EXPECT_GT(Controle("CEP").x(), Controle("NOME").x());
        }
    }
}

TEST_F(FormCadastro, ALongNoteLeavesItsFieldRoom)
{
    Abrir("TnMobDMFICHA");
    const QString longa = "Não calculado: o imposto não tem um índice cadastrado para o dia do pagamento que foi informado aqui";
    for (const int largura : {500, 820, 1366, 1900})
        for (const char *campo : {"VALOR", "NOME", "OBS"}) {
            // Sets or removes the note, gives the window its width, lets the layout run and
            // returns the width that is left for the control.
            const auto arrumar = [&](const QString &nota) {
                modulo->Form()->Anotar(campo, nota);
                form->resize(largura, 900);
                QCoreApplication::processEvents();
                return Controle(campo).width();
            };
            const int sozinho = arrumar({});
            // The note may take room from the control, but not below 200 pixels, or below the
            // width that it has alone if that is less.
            EXPECT_GE(arrumar(longa), std::min(sozinho, 200)) << largura << campo;
            const QWidget &painel = *Controle(campo).parentWidget();
            const QLabel *nota = nullptr;
            for (const QLabel *rotulo : painel.findChildren<QLabel *>(Qt::FindDirectChildrenOnly))
                if (rotulo->text() == longa)
                    nota = rotulo;
            ASSERT_TRUE(nota && nota->isVisible());
            EXPECT_LE(nota->geometry().right(), painel.width()) << largura << campo;
            EXPECT_GE(nota->height(), nota->heightForWidth(nota->width())) << "all of it can be read";
            for (const QWidget *outro : painel.findChildren<QWidget *>(Qt::FindDirectChildrenOnly))
                EXPECT_FALSE(outro != nota && outro->isVisible() && outro->geometry().intersects(nota->geometry())) << largura << campo;
            // Removes the note again, because the search above goes by the text and the next field
            // might find this one.
            arrumar({});
        }
}

TEST_F(FormCadastro, CharactersThatAFieldCantHaveAreNotTyped)
{
    Abrir("TnMobDMFICHA");
    Campo("NOME").Definicao.ValidChars = "0123456789";
    Controle("NOME").setFocus();
    // The letter and the hyphen are dropped one by one while the digits around them arrive, so the
    // rest of the text isn't lost.
    Letras("12a-3");
    EXPECT_EQ(Controle("NOME").GetAsString(), "123");
}

TEST_F(FormCadastro, AFileOfAnOlderProgramKeepsItsAccents)
{
    Abrir("TnMobDMFICHA");
    // With this kind of control the field stores the file's name, while the content goes into OBS,
    // the field that comes after it in the select. The content is in Latin-1 and has to keep its
    // accents.
    Campo("CEP").Definicao = {.TipoControle = ntcActBlob};
    TnFraControle controle(*modulo, Campo("CEP"));
    QTemporaryDir pasta;
    QFile arquivo(pasta.filePath("a.txt"));
    ASSERT_TRUE(arquivo.open(QIODevice::WriteOnly));
    arquivo.write("S\xE3o Jo\xE3o");
    arquivo.close();
    TnRespostas respostas{arquivo.fileName()};
    QTest::keyClick(controle.focusProxy(), Qt::Key_F4);
    EXPECT_EQ(Campo("CEP").AsString(), "a.txt");
    EXPECT_EQ(Campo("OBS").AsString(), "São João");
}

TEST_F(FormCadastro, WhereNothingWasCopiedNothingIsPasted)
{
    Abrir("TnMobDMFICHA");
    for (const auto tipo : {ntcMemo, ntcDBRichEditEditor}) {
        Campo("OBS").Definicao = {.TipoControle = tipo};
        TnFraControle controle(*modulo, Campo("OBS"));
        for (const bool vazia : {true, false}) {
            // An empty object stands for a clipboard without text. The clipboard takes ownership
            // of it, so it isn't deleted here.
            auto *copiado = new QMimeData;
            if (!vazia)
                copiado->setText("Ana");
            QGuiApplication::clipboard()->setMimeData(copiado);
            QTest::keyClick(controle.focusProxy(), Qt::Key_V, Qt::ControlModifier);
            EXPECT_EQ(controle.GetAsString().contains("Ana"), !vazia);
        }
        // Gives up what was pasted, so that the control of the next kind begins without it on the
        // same field.
        controle.Desistir();
    }
}

TEST_F(FormCadastro, RulesFollowTheTypingAndShowTotals)
{
    Abrir("TnMobDMFICHA");
    TnFormulario &conteudo = *modulo->Form();
    QStringList digitado;
    // The handler gets the text as it stands after each change, before the field has it. Two
    // letters and Esc make three calls, with "O", "Oi" and the empty text.
    Campo("OBS").Definicao.OnDigitar = [&](TField &campo, const QString &texto) {
        digitado << texto;
        conteudo.Anotar(campo.FieldName, QString::number(texto.size()));
    };
    Controle("OBS").setFocus();
    Letras("Oi");
    EXPECT_EQ(Controle("OBS").GetAsString(), "Oi");
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(digitado, QStringList({"O", "Oi", ""}));

    EXPECT_FALSE(form->findChild<QLineEdit *>("EditTotal"));
    conteudo.CriarTotal("Total");
    // The first total is named EditTotal and the second EditTotal2. SetTotal gets the one that
    // CriarTotal has just returned, so the first stays empty.
    conteudo.SetTotal(conteudo.CriarTotal("Saldo"), "12,00");
    EXPECT_EQ(form->findChild<QLineEdit *>("EditTotal")->text(), "");
    QCoreApplication::processEvents();
    EXPECT_TRUE(form->findChild<QLineEdit *>("EditTotal2")->isVisible());
    EXPECT_EQ(form->findChild<QLineEdit *>("EditTotal2")->text(), "12,00");
}
