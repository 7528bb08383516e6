/*
 * Drives the consultation windows of the form library as a person would, with keys, clicks and
 * waits, and checks the rows shown, the value handed back and the messages. SetUp fills a test
 * database, stops the clock at 10 June 2024 and registers the declared classes by name. A test
 * then either opens a form itself through Abrir or calls Consultar or ShowModal, which block until
 * the window closes. For those blocking calls the person's part has to be queued first with
 * Responder. Registered classes, clock and database are shared state that TearDown puts back in a
 * fixed order.
 */
#include "nBanco.h"
#include "nBancoDeTeste.h"
#include "nConsultar.h"
#include "nDBGrid.h"
#include "nDialogos.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nFrmConsulta.h"
#include "nImpressao.h"
#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QDialog>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QTest>
#include <QTreeWidget>

namespace {

// PacketRecords is smaller than the seven rows of the table, so even this short list arrives in
// more than one packet. CadCons names the class that Enter and Ctrl+N open. NomesValores makes a
// stored 1 read "Sim" and a 0 "Não", also in copied text.
const char *const Moradores = R"x(
Caption       = "Moradores"
CadCons       = "TnMobDMMORADOR"
ChavePrimaria = "CODIGO"
TipoObjeto    = 2
TipoForm      = "ntfConGrid"
Ordem         = "CODIGO"
CommandText   = "select t_t.CODIGO, t_t.NOME, t_t.CIDADE, t_t.DTBAIXA, t_t.SINDICO from MORADOR t_t order by t_t.CODIGO"
PacketRecords = 4
[[Indexs]]
Name   = "Nome"
Fields = "NOME"
[Fields.CODIGO]
DisplayLabel = "Código"
[Fields.DTBAIXA]
DisplayLabel = "Baixa"
[Fields.SINDICO]
NomesValores = ["Sim=1", "Não=0"]
)x";

// What CadCons of the consultation leads to. AutoIncrementar lets a test post a new row without a
// code: after 31 comes 32.
const char *const Cadastro = R"x(
Caption       = "Moradores"
CadCons       = "TnMobDCMORADOR"
ChavePrimaria = "CODIGO"
TipoObjeto    = 1
CommandText   = "select t_t.CODIGO, t_t.NOME, t_t.CIDADE, t_t.DTBAIXA from MORADOR t_t order by t_t.CODIGO"
[Fields.CODIGO]
AutoIncrementar = true
)x";

// The key needs both fields, as CLASSIF repeats between companies: there is a "1" in company 1 and
// another in company 2.
const char *const Contas = R"x(
Caption       = "Plano de Contas"
ChavePrimaria = "EMPRESA;CLASSIF"
TipoObjeto    = 2
FormClass     = "TnFrmConGridPlanos"
CommandText   = "select t_t.EMPRESA, t_t.CLASSIF, t_t.DESCR, t_t.TIPO, t_t.CODIGO, t_t.PAI from CONTA t_t order by t_t.EMPRESA, t_t.CLASSIF"
[[Indexs]]
Name   = "Classificação"
Fields = "EMPRESA;CLASSIF"
[[Indexs]]
Name   = "Descrição"
Fields = "DESCR"
)x";

// Adds the rule for inactive rows on DTBAIXA. With the clock at 10 June, a row dated 9 June is
// hidden, while one dated 10 June, one without a date and one with DataFinalAberta() stay. Classes
// registered as plain TnDMClientDataSet don't pass through this override.
struct TnMobDCMORADOR : TnDMClientDataSet {
    void AntesConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::AntesConfigurar(form);
        form.Inativo = {1, "DTBAIXA", {}};
    }
};
// Describes the same table in two ways. Plano ranks rows by CLASSIF within EMPRESA, for the grid;
// Arvore links PAI to CODIGO, for the tree. The FormClass of the declaration settles which form is
// made, so both tests can share this class.
struct TnCtbDCCONTA : TnDMClientDataSet {
    void AntesConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::AntesConfigurar(form);
        form.Plano = {"CLASSIF", "TIPO", "EMPRESA"};
        form.Arvore = {"CODIGO", "PAI", "TIPO", "DESCR"};
    }
};

/// Shows choices in a window and keeps the messages.
struct TJanelas : TnInterlocutor {
    // SetInterlocutor hands back the one that was set before, and the destructor puts it back. The
    // object must therefore live until the modal call under test has returned.
    TJanelas() : antes(SetInterlocutor(this)) {}
    ~TJanelas() override { SetInterlocutor(antes); }
    // Opens a real modal window, so a consultation or registry started by a key blocks there until
    // a queued Responder closes it.
    bool Escolher(TnDMClientDataSet &consulta) override { return MostrarModal(consulta); }
    // Answers 0 at once instead of opening a window, so a message doesn't block the keys that
    // follow it in the test.
    int MessageDlg(const QString &texto, TnTipoDialogo, const QStringList &, int) override
    {
        Mensagens << texto;
        return 0;
    }
    QStringList Mensagens;
    TnInterlocutor *antes;
};

/// What a person does once a modal window is there.
void Responder(std::function<void()> pessoa)
{
    // The timer fires only once an event loop runs, which is the one of the modal window that the
    // caller opens next; calling Responder after the blocking call would be too late. A focused
    // widget is waited for as well, because Tecla and Digitar send to it. The function is moved
    // into the timer, but what it captures by reference must still exist when it runs.
    QTimer::singleShot(0, qApp, [pessoa = std::move(pessoa)] {
        if (QTest::qWaitFor([] { return QApplication::activeModalWidget() && QApplication::focusWidget(); }))
            pessoa();
        else
            ADD_FAILURE() << "no window asks";
    });
}

/// A person at a consultation: types on whatever has the focus, and reads what is shown.
class Consultas : public BancoDeTeste {
protected:
    // The base class comes first because Executar needs its database. The clock is set before a
    // form can compare dates with today.
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        FixarRelogio(EncodeDate(2024, 6, 10));
        Executar(
            "create table MORADOR (CODIGO integer not null primary key, NOME varchar(40), CIDADE varchar(30), DTBAIXA date, SINDICO varchar(1))");
        // The values are picked to collide. "aca" is in Ação, Acácio and Acácia once accents are
        // ignored, but Ação belongs to the inactive row 2; the digit 2 is in 2, 12, 21 and 22;
        // "lima" is in rows 3 and 21.
        const std::tuple<int, const char *, const char *, Variant> pessoas[] = {{1, "Érica Conceição", "Curitiba", {}},
                                                                                {2, "João Ação", "Palmas", EncodeDate(2024, 6, 9)},
                                                                                {3, "Ana Lima", "Curitiba", EncodeDate(2024, 6, 10)},
                                                                                {12, "Beto Acácio", "Maringá", {}},
                                                                                {21, "Carla Lima", "Palmas", DataFinalAberta()},
                                                                                {22, "Davi", "Curitiba", {}},
                                                                                {31, "Acácia Dias", "Maringá", {}}};
        // Code 12 alone gets SINDICO 1, which the copying test reads as "Sim".
        for (const auto &[codigo, nome, cidade, baixa] : pessoas)
            Executar("insert into MORADOR values (:A, :B, :C, :D, :E)", {codigo, nome, cidade, baixa, codigo == 12 ? "1" : "0"});
        Registrar<TnMobDCMORADOR>("TnMobDCMORADOR", Moradores);
        Registrar<TnDMClientDataSet>("TnMobDMMORADOR", Cadastro);
        // The table CONTA doesn't exist yet at this point, and in tests outside Planos it is not
        // created at all; registering just reads the declaration.
        Registrar<TnCtbDCCONTA>("TnCtbDCCONTA", Contas);
    }
    void TearDown() override
    {
        // The form was made from the module, so it goes first. The module goes before
        // DestruirTodosDM and before its class is unregistered.
        form.reset();
        modulo.reset();
        // A test may have set a function that refers to its own local variables, which are gone by
        // now.
        SetMostrador(nullptr);
        DestruirTodosDM();
        // Tests register classes of their own, some under the same name with another declaration,
        // so the list is emptied whole rather than by known names.
        while (!nClassList().empty())
            nUnRegisterClass(nClassList().back()->Nome);
        FixarRelogio({});
        BancoDeTeste::TearDown();
    }
    // T is the class that gets created, nome the key under which it is found, and toml its
    // declaration. One text can serve two names, as the test of the masked number does.
    template <class T> static void Registrar(const QString &nome, const char *toml)
    {
        nRegisterClass({nome, TnDeclaracao::Ler(nome, toml), [] { return std::unique_ptr<TnDM>(std::make_unique<T>()); }});
    }

    void Abrir(const QString &classe)
    {
        // The old form is dropped before its module is replaced, so a test can call Abrir twice
        // and see what was kept in between.
        form.reset();
        modulo = CriarDMNovo<TnDMClientDataSet>(classe);
        form = CriarFrm(*modulo);
        form->resize(1000, 500);
        form->show();
        form->activateWindow();
        // Without an active window QApplication::focusWidget() is null, and the keys of the test
        // would have nowhere to go. A failed assertion leaves Abrir, not the test that called it.
        ASSERT_TRUE(QTest::qWaitForWindowActive(form.get()));
        form->Iniciar();
        // The rest of the rows, where the form has a grid.
        const auto linhas = [this] {
            const auto *grid = form->findChild<TnDBGrid *>();
            return grid ? grid->model()->rowCount() : 0;
        };
        // Ends when two counts taken 20 ms apart are equal. Starting from -1 forces at least one
        // wait: a form without a grid goes -1, 0, wait, 0 and stops. With 6 rows in view it might
        // go 4, 6, 6.
        for (int antes = -1; antes != linhas();) {
            antes = linhas();
            QTest::qWait(20);
        }
    }
    // Needs an open form that has a grid. The form with the tree is read through its QTreeWidget
    // instead.
    TnDBGrid &Grid() const { return *form->findChild<TnDBGrid *>(); }
    // The cast isn't checked, so the open form has to be a TnFrmConsulta. Boxes stand in the order
    // of the searched fields: with the declaration Moradores ordered by code, 0 is CODIGO and 1 is
    // NOME.
    const std::vector<TnFraBusca *> &Caixas() const { return static_cast<TnFrmConsulta &>(*form).Buscas(); }

    static void Tecla(Qt::Key tecla, Qt::KeyboardModifiers com = Qt::NoModifier)
    {
        // The focus is looked up at the moment of the key, so a key that moves the focus sends the
        // next one elsewhere. Pending events are handled before the test reads the result.
        QTest::keyClick(QApplication::focusWidget(), tecla, com);
        QCoreApplication::processEvents();
    }
    static void Digitar(const QString &texto)
    {
        // The focused widget is asked for again at each letter, because the first letter typed on
        // the grid moves the focus to a search box and the rest must follow it there. Letters
        // travel as text with Key_unknown, so accented ones need no key code.
        for (const QChar letra : texto)
            QTest::sendKeyEvent(QTest::Click, QApplication::focusWidget(), Qt::Key_unknown, QString(letra), Qt::NoModifier);
        QCoreApplication::processEvents();
    }
    /// The first column of the rows that the grid shows.
    QString Mostradas(int coluna = 0) const
    {
        // Counts the rows that the model holds at this moment, not those of the table. No rows
        // give an empty text.
        QStringList linhas;
        for (int i = 0; i < Grid().model()->rowCount(); ++i)
            linhas << Grid().model()->index(i, coluna).data().toString();
        return linhas.join(u' ');
    }
    /// Whether something in the row has the colour.
    bool TemCor(int linha, const QColor &cor) const
    {
        // Takes the row's height from its first cell but looks across the whole width of the
        // picture. The colour must match exactly; a blended pixel at the edge of a letter doesn't
        // count.
        const QImage imagem = Grid().viewport()->grab().toImage();
        const QRect onde = Grid().visualRect(Grid().model()->index(linha, 0));
        for (int y = onde.top(); y < onde.bottom(); ++y)
            for (int x = 0; x < imagem.width(); ++x)
                if (imagem.pixelColor(x, y) == cor)
                    return true;
        return false;
    }

    // Declared before the form so that it is destroyed after it, also when TearDown doesn't get
    // that far.
    TnDMPtr<TnDMClientDataSet> modulo;
    std::unique_ptr<TnFrmVisual> form;
};

}

TEST_F(Consultas, LettersTypedInTheGridSearchWhileOneTypes)
{
    Abrir("TnMobDCMORADOR");
    EXPECT_EQ(Mostradas(), "1 3 12 21 22 31") << "the row written off yesterday is hidden, that of today is not";
    // The search grows with the typing: "aca" leaves Acácio and Acácia, "acaci" still both, and
    // "acacia" just row 31.
    Digitar("aca");
    EXPECT_EQ(Mostradas(), "12 31");
    Digitar("ci");
    EXPECT_EQ(Mostradas(), "12 31");
    Digitar("a");
    EXPECT_EQ(Mostradas(), "31");
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(Mostradas(), "1 3 12 21 22 31");
    Grid().setFocus();
    Digitar("2");
    EXPECT_EQ(Mostradas(), "12 21 22") << "digits search the code";
    // The combo boxes are found by position: 0 picks the order or field, 1 how to compare, 2
    // whether to filter or to go to the row. Beginning with 2 drops code 12, which merely contains
    // it.
    form->findChildren<QComboBox *>()[1]->setFocus();
    Tecla(Qt::Key_Up); // "Começa com"
    EXPECT_EQ(Mostradas(), "21 22");
    Caixas()[0]->Edit->setFocus();
    Tecla(Qt::Key_Escape);
    Digitar("acacia");
    EXPECT_EQ(Mostradas(), "31") << "a name typed for the code is looked for as a name";
}

TEST_F(Consultas, APrintedListSaysWhatItLeavesOut)
{
    const TnRelatoriosMostrados mostrados;
    // Prints and reads the parameters of the newest report, so one collector serves the whole
    // test.
    const auto dito = [&] {
        Grid().Imprimir();
        return mostrados.Relatorios.back().Parametros.join(", ");
    };
    Abrir("TnMobDCMORADOR");
    EXPECT_EQ(dito(), "Sem os inativos");
    Digitar("aca");
    EXPECT_EQ(dito(), "NOME contém \"aca\", Sem os inativos");
    form->findChildren<QComboBox *>()[2]->setFocus();
    Tecla(Qt::Key_Down); // "Localizar"
    // In "Localizar" the typed text no longer restricts the rows, so it vanishes from the print.
    // The filter set by code has no words for a reader and appears as "Lista parcial".
    modulo->Filtrar = "t_t.CODIGO > 3";
    EXPECT_EQ(dito(), "Lista parcial, Sem os inativos");
}

TEST_F(Consultas, DigitsThatAreTooManyForACodeAreLookedForInANumber)
{
    // DadoEscala allows the code two digits. "22" can be a code, while "221" and "52998" can't and
    // go on to CIDADE.
    Registrar<TnDMClientDataSet>("TnMobDCNUMERO", R"(
        ChavePrimaria  = "CODIGO"
        CamposPesquisa = "CODIGO;CIDADE"
        CommandText    = "select t_t.CODIGO, t_t.NOME, t_t.CIDADE from MORADOR t_t order by t_t.CODIGO"
        [Fields.CODIGO]
        DadoEscala = 2
        [Fields.CIDADE]
        EditMask = "cccccccccccccc")");
    // Stored with its punctuation, while the search types digits alone; "52998" must still match
    // "529.982...".
    Executar("update MORADOR set CIDADE = '529.982.247-25' where CODIGO = 22");
    Abrir("TnMobDCNUMERO");
    Digitar("22");
    EXPECT_EQ(Mostradas(), "22");
    Digitar("1");
    EXPECT_EQ(Mostradas(), "");
    Tecla(Qt::Key_Escape);
    Grid().setFocus();
    Digitar("52998");
    EXPECT_EQ(Mostradas(), "22");
    EXPECT_EQ(Caixas()[1]->GetAsString(), "52998");
}

TEST_F(Consultas, ATextIsLookedForInTheOtherBoxesToo)
{
    // Moves Carla out of Palmas, which leaves João as the one row there. This consultation is
    // registered with the plain class, so the rule that hides him elsewhere isn't set.
    Executar("update MORADOR set CIDADE = 'Lima' where CODIGO = 21");
    Registrar<TnDMClientDataSet>("TnMobDCCIDADE", R"(
        ChavePrimaria  = "CODIGO"
        CamposPesquisa = "CODIGO;NOME;CIDADE"
        CommandText    = "select t_t.CODIGO, t_t.NOME, t_t.CIDADE from MORADOR t_t order by t_t.CODIGO")");
    Abrir("TnMobDCCIDADE");
    Digitar("rui barbosa");
    EXPECT_EQ(Caixas()[1]->GetAsString(), "rui barbosa") << "what no row has stays as it was typed";
    Tecla(Qt::Key_Escape);
    Digitar("palmas");
    EXPECT_EQ(Caixas()[2]->GetAsString(), "palmas") << "nobody is called so";
    Tecla(Qt::Key_Escape);
    Caixas()[1]->Edit->setFocus();
    Digitar("lima");
    // The names of rows 3 and 21 both contain "lima", but the city of 21 is exactly "Lima". A
    // whole value in another box wins over a part in the box typed into.
    EXPECT_EQ(modulo->Campo("CODIGO").AsInteger(), 21) << "and not Ana, who has it within her name";
}

TEST_F(Consultas, DigitsThatFillAMaskAreNoCode)
{
    // Here DadoEscala is 9, so the eight digits would fit a code. They also fill the eight places
    // of the mask exactly, and that decides for CIDADE and leaves the code box empty.
    Registrar<TnDMClientDataSet>("TnMobDCNUMERO", R"(
        ChavePrimaria  = "CODIGO"
        CamposPesquisa = "CODIGO;CIDADE"
        CommandText    = "select t_t.CODIGO, t_t.NOME, t_t.CIDADE from MORADOR t_t order by t_t.CODIGO"
        [Fields.CODIGO]
        DadoEscala = 9
        [Fields.CIDADE]
        EditMask = "99.999-999")");
    Executar("update MORADOR set CIDADE = '89.010-000' where CODIGO = 22");
    Abrir("TnMobDCNUMERO");
    Digitar("89010000");
    EXPECT_EQ(Mostradas(), "22");
    EXPECT_EQ(Caixas()[0]->GetAsString(), "");
}

TEST_F(Consultas, ASearchCanGoToARowInsteadOfFiltering)
{
    Abrir("TnMobDCMORADOR");
    form->findChildren<QComboBox *>()[2]->setFocus();
    Tecla(Qt::Key_Down); // "Localizar"
    Grid().setFocus();
    Digitar("davi");
    // Nothing is filtered away; the search shows in the cursor, which moves to Davi.
    EXPECT_EQ(Mostradas(), "1 3 12 21 22 31");
    EXPECT_EQ(modulo->Campo("NOME").AsString(), "Davi");
}

TEST_F(Consultas, InactiveRowsAreRedAndShownOnRequest)
{
    Abrir("TnMobDCMORADOR");
    // Row index 1 is code 3 here. Once the inactive rows are shown it is code 2, written off on
    // the 9th, and code 3 moves to index 2.
    EXPECT_FALSE(TemCor(1, Estilo::Erro));
    Tecla(Qt::Key_I, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Mostradas() == "1 2 3 12 21 22 31"; }, 60'000)); // a click takes its time
    EXPECT_TRUE(TemCor(1, Estilo::Erro));
    EXPECT_FALSE(TemCor(2, Estilo::Erro)) << "today is the last day";
}

TEST_F(Consultas, RowsTakeThePickedOrder)
{
    Abrir("TnMobDCMORADOR");
    auto *ordem = form->findChildren<QComboBox *>()[0];
    ordem->setFocus();
    Tecla(Qt::Key_Down);
    // Sent by hand because the test must read afterwards whether the combo box accepted it. "\x17"
    // is the character that Ctrl+W carries; a combo box that took it as typed text would keep the
    // shortcut from its window.
    QKeyEvent fechar(QEvent::KeyPress, Qt::Key_W, Qt::ControlModifier, "\x17");
    QApplication::sendEvent(ordem, &fechar);
    EXPECT_FALSE(fechar.isAccepted()) << "it closes the tab";
    // By name: Acácia, Ana, Beto, Carla, Davi, Érica. É counts as E; sorted by character code it
    // would come after every plain letter.
    EXPECT_EQ(Mostradas(), "31 3 12 21 22 1") << "accents and case don't part names";
    const auto &caixas = Caixas();
    ASSERT_EQ(caixas.size(), 1u);
    EXPECT_EQ(caixas[0]->Campo.FieldName, "NOME");
}

TEST_F(Consultas, EnterOpensTheRegistryOnTheRowAndCtrlNOnANewOne)
{
    Abrir("TnMobDCMORADOR");
    TnDMClientDataSet *aberto = nullptr;
    // Stands in for the program's way of showing a module and keeps a pointer without owning it. A
    // module of another type would give null and fail the assertion below.
    SetMostrador([&](TnDM &dm) { aberto = dynamic_cast<TnDMClientDataSet *>(&dm); });
    Digitar("lima");
    Tecla(Qt::Key_Down); // without leaving the box
    Tecla(Qt::Key_Return);
    ASSERT_TRUE(aberto);
    EXPECT_EQ(aberto->Campo("NOME").AsString(), "Carla Lima");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    // The second key reuses the registry opened before, as the old pointer now shows a row being
    // inserted.
    EXPECT_EQ(aberto->nClientDataSet.State(), dsInsert);
    aberto->Campo("NOME") = "Zoé Lima";
    aberto->nClientDataSet.Post();
    // The new row gets code 32 and appears without a refresh, as its name fits the search "lima"
    // that is still in force.
    EXPECT_EQ(Mostradas(), "3 21 32") << "the consultation follows the registry";
    // Deleted behind the consultation's back, so row 3 is still listed. With the cursor on it and
    // the registry closed, Enter has to look the row up again and finds nothing.
    Executar("delete from MORADOR where CODIGO = 3");
    modulo->nClientDataSet.First();
    aberto->nClientDataSet.Close();
    TnRespostas respostas;
    Tecla(Qt::Key_Return);
    EXPECT_EQ(respostas.Perguntas, QStringList("O registro não existe mais. Atualize a consulta."));
}

TEST_F(Consultas, CodeAsksAPersonToChooseARow)
{
    Variant codigo = 22;
    // The filter leaves 1, 3, 12, 22 and 31, as 2 is inactive and 21 lives in Palmas. One step up
    // from 22 is therefore 12.
    Responder([&] {
        Tecla(Qt::Key_Up);
        Tecla(Qt::Key_Return);
    });
    ASSERT_TRUE(Consultar("TnMobDCMORADOR", "CODIGO", codigo, {.Filtrar = "t_t.CIDADE <> 'Palmas'"}));
    EXPECT_EQ(codigo, Variant(12)) << "the cursor began at 22";

    Responder([&] { Tecla(Qt::Key_Return); });
    // Several field names give a list of values in the same order, where a single name gives a
    // plain value.
    Variant valores;
    ASSERT_TRUE(Consultar("TnMobDCMORADOR", "CODIGO;NOME", valores, {.Texto = "carla"}));
    EXPECT_EQ(valores, Variant(VariantList{21, "Carla Lima"}));

    // A cancelled choice returns false and leaves the caller's variable as it was, here the 12 of
    // the first choice.
    Responder([&] { Tecla(Qt::Key_Escape); });
    EXPECT_FALSE(Consultar("TnMobDCMORADOR", "CODIGO", codigo));
    EXPECT_EQ(codigo, Variant(12));
    // No Responder is queued here: a name that isn't registered throws before a window opens.
    EXPECT_THROW(Consultar("TnMobDCOUTRO", "CODIGO", codigo), Exception);
}

TEST_F(Consultas, AWholeCodeIsNoPartOfAnother)
{
    const struct {
        int antes;
        const char *digitado;
        // "1" is also part of 21, where the cursor begins, yet the row whose whole code is 1 is
        // taken. "lima" fits 3 and 21, so the cursor stays on 21. With nothing typed, the inactive
        // row 2 is offered because it is the current value.
        int escolhido;
    } casos[] = {{21, "1", 1}, {21, "lima", 21}, {2, "", 2}}; // João is written off, and chosen already
    for (const auto &caso : casos) {
        Responder([&] {
            Digitar(caso.digitado);
            Tecla(Qt::Key_Return);
        });
        Variant codigo = caso.antes;
        ASSERT_TRUE(Consultar("TnMobDCMORADOR", "CODIGO", codigo));
        EXPECT_EQ(codigo, Variant(caso.escolhido)) << caso.digitado;
    }
}

TEST_F(Consultas, WhoSearchesForAnotherThanTheFoundOnesFindsThatToo)
{
    Responder([] {
        Digitar("davi");
        Tecla(Qt::Key_Return);
    });
    Variant codigo;
    // Achados begins the list with the two Limas, but unlike Filtrar it doesn't bound the search,
    // so "davi" still reaches row 22.
    ASSERT_TRUE(Consultar("TnMobDCMORADOR", "CODIGO", codigo, {.Achados = "t_t.NOME like '%Lima'"}));
    EXPECT_EQ(codigo, Variant(22));
}

TEST_F(Consultas, TicksStayWhileOneSearchesForMore)
{
    Responder([&] {
        // Ticks code 1, which the search for "lima" then hides. The focus must go back to the grid
        // before the second Space, or it would be typed into the search box.
        Tecla(Qt::Key_Space);
        Digitar("lima");
        Tecla(Qt::Key_Down);
        QApplication::activeModalWidget()->findChild<TnDBGrid *>()->setFocus();
        Tecla(Qt::Key_Space);
        Digitar("2"); // 21 and 22 have it
        Tecla(Qt::Key_Return);
    });
    Variant codigos;
    ASSERT_TRUE(Consultar("TnMobDCMORADOR", "CODIGO", codigos, {.MultiSelecao = true}));
    // Code 1 is returned although the last search doesn't show it, and 21 precedes it although it
    // was ticked later. The order of ticking isn't kept.
    EXPECT_EQ(codigos.AsString(), "21;1");
}

TEST_F(Consultas, ADoubleClickedRowIsChosenWithTheTickedOnes)
{
    Responder([&] {
        Tecla(Qt::Key_Space);
        auto *grid = QApplication::activeModalWidget()->findChild<TnDBGrid *>();
        // Row index 3 is code 21 and column 1 its name. visualRect gives coordinates of the
        // viewport, so the clicks go there and not to the grid.
        const QPoint nome = grid->visualRect(grid->model()->index(3, 1)).center();
        QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, nome);
        QTest::mouseDClick(grid->viewport(), Qt::LeftButton, {}, nome);
    });
    Variant codigos;
    ASSERT_TRUE(Consultar("TnMobDCMORADOR", "CODIGO", codigos, {.MultiSelecao = true}));
    EXPECT_EQ(codigos.AsString(), "1;21");
}

TEST_F(Consultas, ARowThatIsAddedCanBeChosenWhateverOneLookedFor)
{
    TJanelas janelas;
    Responder([] {
        Digitar("Gilberto");
        // Queued before Ctrl+N, because that key doesn't return until the registry closes. The
        // consultation is already a modal window with focus, which satisfies Responder at once;
        // hence the extra wait for a different window that holds the focus.
        Responder([escolha = QApplication::activeModalWidget()] {
            ASSERT_TRUE(QTest::qWaitFor([&] {
                return QApplication::activeModalWidget() != escolha
                    && QApplication::activeModalWidget()->isAncestorOf(QApplication::focusWidget());
            }));
            Digitar("Rui");
            Tecla(Qt::Key_S, Qt::ControlModifier);
        });
        Tecla(Qt::Key_N, Qt::ControlModifier);
        QApplication::activeModalWidget()->activateWindow(); // this platform has no window manager
        ASSERT_TRUE(QTest::qWaitFor([] { return QApplication::focusWidget() != nullptr; }));
        Tecla(Qt::Key_Return);
    });
    Variant codigo;
    // The new row takes Palmas from the equality in the filter, while the condition on the code
    // supplies no value. The row can be chosen even though the search was for Gilberto.
    ASSERT_TRUE(Consultar("TnMobDCMORADOR", "NOME", codigo, {.Filtrar = "t_t.CIDADE = 'Palmas' and t_t.CODIGO > 0"}));
    EXPECT_EQ(codigo, Variant("Rui"));
    EXPECT_EQ(Valor("select CIDADE from MORADOR where NOME = 'Rui'"), Variant("Palmas")) << "it is one of those on offer";
}

TEST_F(Consultas, ANumberThatWasLookedForInVainIsAddedWithItsSigns)
{
    constexpr const char *cadastro = R"(
        CadCons        = "TnMobDMCEP"
        ChavePrimaria  = "CODIGO"
        CamposPesquisa = "CIDADE"
        CommandText    = "select t_t.CODIGO, t_t.CIDADE from MORADOR t_t order by t_t.CODIGO"
        [Fields.CODIGO]
        AutoIncrementar = true
        [Fields.CIDADE]
        EditMask = "99.999-999")";
    Registrar<TnDMClientDataSet>("TnMobDCCEP", cadastro);
    Registrar<TnDMClientDataSet>("TnMobDMCEP", cadastro);
    TJanelas janelas;
    Responder([] {
        Digitar("89010000");
        Responder([escolha = QApplication::activeModalWidget()] {
            ASSERT_TRUE(QTest::qWaitFor([&] {
                return QApplication::activeModalWidget() != escolha
                    && QApplication::activeModalWidget()->isAncestorOf(QApplication::focusWidget());
            }));
            // Saved without typing in the registry, so the number can only come from the search.
            // The digits 89010000 arrive through the mask as "89.010-000".
            Tecla(Qt::Key_S, Qt::ControlModifier);
        });
        Tecla(Qt::Key_N, Qt::ControlModifier);
        // Ctrl+N has returned, so the active modal window is the consultation again. It is closed
        // without a choice, as the test looks at the saved row alone.
        static_cast<QDialog *>(QApplication::activeModalWidget())->reject();
    });
    Variant codigo;
    Consultar("TnMobDCCEP", "CODIGO", codigo);
    EXPECT_EQ(Valor("select CIDADE from MORADOR where CODIGO = 32"), Variant("89.010-000"));
}

TEST_F(Consultas, AHeadingCanBeLookedAtButNotChosen)
{
    TnFrmConGridRapida frm("Consulta: Operações");
    frm.nClientDataSet.FieldDefs = {{"GRUPO", ftString, 10}, {"CODIGO", ftInteger}};
    frm.nClientDataSet.CreateDataSet();
    frm.nClientDataSet.AppendRecord({"01", Variant()});
    frm.nClientDataSet.AppendRecord({"01.1", 7});
    // Runs when the person confirms a row. The exception keeps the window open and its text goes
    // to janelas, hence one message for the heading "01" before row 7 is accepted.
    frm.OnCloseQuery = [&] {
        if (frm.Campo("CODIGO").IsNull())
            throw Exception("Este registro é somente para organização da consulta.");
    };
    TJanelas janelas;
    Responder([&] {
        Tecla(Qt::Key_Return);
        EXPECT_TRUE(QApplication::activeModalWidget()) << "the window stays";
        Tecla(Qt::Key_Down);
        Tecla(Qt::Key_Return);
    });
    ASSERT_TRUE(frm.ShowModal());
    EXPECT_EQ(frm.Campo("CODIGO").AsInteger(), 7);
    EXPECT_EQ(janelas.Mensagens.size(), 1);
}

TEST_F(Consultas, RowsStayInTheOrderThatTheCallerGaveThem)
{
    TnFrmConGridRapida frm("Consulta: Operações");
    frm.nClientDataSet.FieldDefs = {{"CODIGO", ftInteger}, {"DESCR", ftString, 20}};
    frm.nClientDataSet.CreateDataSet();
    frm.nClientDataSet.AppendRecord({5102, "Venda"});
    frm.nClientDataSet.AppendRecord({1102, "Compra"});
    // The rows were added as 5102, 1102. The index puts 1102 first, and the window must not fall
    // back to the order of adding.
    frm.nClientDataSet.SetIndexFieldNames("CODIGO");
    TJanelas janelas;
    Responder([] { Tecla(Qt::Key_Return); });
    ASSERT_TRUE(frm.ShowModal());
    EXPECT_EQ(frm.Campo("CODIGO").AsInteger(), 1102) << "the first row";
}

// ---- charts

class Planos : public Consultas {
protected:
    void SetUp() override
    {
        Consultas::SetUp();
        Executar(
            "create table CONTA (EMPRESA integer, CLASSIF varchar(20), DESCR varchar(40), TIPO smallint, CODIGO integer, PAI integer)");
        // Holds the awkward cases: 1.02 is a prefix of 1.020 but not its group, both companies
        // have a group 1, and the rows with CODIGO 7 and 8 name each other as PAI.
        const std::tuple<int, const char *, const char *, int, int, Variant> contas[] = {
            {1, "1", "Ativo", 1, 1, {}},        {1, "1.01", "Circulante", 1, 2, 1}, {1, "1.01.001", "Caixa", 2, 3, 2},
            {1, "1.01.002", "Bancos", 2, 4, 2}, {1, "1.02", "Fixo", 1, 5, 1},       {1, "1.020", "Garagem", 2, 6, 1},
            {1, "2", "Passivo", 1, 7, 8},       {2, "1", "Ativo", 1, 8, 7},         {2, "3", "Bancos", 2, 9, Variant()}};
        for (const auto &[empresa, classif, descr, tipo, codigo, pai] : contas)
            Executar("insert into CONTA values (:A, :B, :C, :D, :E, :F)", {empresa, classif, descr, tipo, codigo, pai});
    }
    /// Types into the search box of a field.
    void Procurar(const char *campo, const QString &texto)
    {
        // Clears the old text before typing, since Digitar would add to it; an empty text just
        // clears the box. A field without a box is passed over silently, so callers must name one
        // that is shown.
        for (TnFraBusca *busca : Caixas())
            if (busca->Campo.FieldName == QString(campo)) {
                busca->Edit->setFocus();
                busca->Edit->selectAll();
                Tecla(Qt::Key_Delete);
                Digitar(texto);
            }
    }
};

TEST_F(Planos, FoundAccountsStandUnderTheirGroups)
{
    Abrir("TnCtbDCCONTA");
    const QString todas = "1 1.01 1.01.001 1.01.002 1.02 1.020 2 1 3";
    EXPECT_EQ(Mostradas(1), todas);
    Procurar("DESCR", "banco");
    EXPECT_EQ(Mostradas(1), "1 1.01 1.01.002 3") << "the other company's group 1 has no such account";
    EXPECT_EQ(modulo->Campo("CLASSIF").AsString(), "1.01.002") << "the cursor is on what was found";
    Procurar("DESCR", "garagem");
    EXPECT_EQ(Mostradas(1), "1 1.020") << "1.02 is no part of 1.020";
    Procurar("DESCR", "caixa");
    EXPECT_EQ(Mostradas(1), "1 1.01 1.01.001");
    // The group 2 was not in view before. F5 reads the new account 2.01 and must bring in its
    // group as well, with the search for "caixa" still in force.
    Executar("insert into CONTA values (1, '2.01', 'Caixa de terceiros', 2, 10, 7)");
    Tecla(Qt::Key_F5);
    EXPECT_EQ(Mostradas(1), "1 1.01 1.01.001 2 2.01") << "groups of rows that are new";
    Procurar("DESCR", "");
    Procurar("EMPRESA", "2");
    EXPECT_EQ(Mostradas(1), "1 3") << "the key of the charts only parts them";
}

TEST_F(Planos, ThePickerChoosesWhatIsSearchedAndNotTheOrder)
{
    Abrir("TnCtbDCCONTA");
    const QString antes = Mostradas(1);
    form->findChildren<QComboBox *>()[0]->setFocus();
    // Goes to the last entry, "Descrição". In a chart the order has to stay by CLASSIF, or
    // accounts would no longer stand under their groups, so picking changes the search box and
    // Ctrl+O does nothing.
    Tecla(Qt::Key_End);
    EXPECT_EQ(Mostradas(1), antes);
    const auto &caixas = Caixas();
    ASSERT_EQ(caixas.size(), 1u);
    EXPECT_EQ(caixas[0]->Campo.FieldName, "DESCR");
    Grid().setFocus();
    Tecla(Qt::Key_O, Qt::ControlModifier);
    EXPECT_EQ(Mostradas(1), antes);
}

TEST_F(Planos, ATreeShowsWhereAFoundRowBelongs)
{
    TnDeclaracao declaracao = TnDeclaracao::Ler("TnVKDDCCONTA", Contas);
    declaracao.FormClass = "TnFrmConTreeView";
    nRegisterClass({"TnVKDDCCONTA", declaracao, [] { return std::unique_ptr<TnDM>(std::make_unique<TnCtbDCCONTA>()); }});
    Abrir("TnVKDDCCONTA");
    auto *arvore = form->findChild<QTreeWidget *>();
    // Writes a branch as its text with the visible children in brackets. Hidden items are skipped
    // together with what is below them; the root has no text, so the whole result begins with a
    // bracket.
    std::function<QString(QTreeWidgetItem *)> ler = [&](QTreeWidgetItem *item) {
        QStringList abaixo;
        for (int i = 0; i < item->childCount(); ++i)
            if (!item->child(i)->isHidden())
                abaixo << ler(item->child(i));
        return item->text(0) + (abaixo.isEmpty() ? QString() : "(" + abaixo.join(' ') + ")");
    };
    EXPECT_EQ(ler(arvore->invisibleRootItem()), "(Ativo(Circulante(Caixa Bancos) Fixo Garagem) Ativo(Passivo) Bancos)")
        << "rows that name each other are shown too";
    Digitar("caixa");
    EXPECT_EQ(ler(arvore->invisibleRootItem()), "(Ativo(Circulante(Caixa)))");
    EXPECT_EQ(modulo->Campo("DESCR").AsString(), "Caixa");
    arvore->setFocus();
    // The item above Caixa is Circulante, which is visible merely as its group, so the cursor of
    // the module doesn't follow.
    Tecla(Qt::Key_Up);
    EXPECT_EQ(modulo->Campo("DESCR").AsString(), "Caixa") << "a group that isn't found itself can't be chosen";
}

// ---- the grid

TEST_F(Consultas, ColumnsAreArrangedByKeysAndFoundSoTheNextTime)
{
    // Walks the headings by their place on screen and turns each into its number in the model,
    // which doesn't change when columns move. So column 2 is CIDADE throughout the test.
    const auto colunas = [&] {
        QStringList nomes;
        const QHeaderView *titulos = Grid().horizontalHeader();
        for (int i = 0; i < titulos->count(); ++i)
            if (const int logica = titulos->logicalIndex(i); !titulos->isSectionHidden(logica))
                nomes << Grid().model()->headerData(logica, Qt::Horizontal).toString();
        return nomes.join(u' ');
    };
    Abrir("TnMobDCMORADOR");
    EXPECT_EQ(colunas(), "Código NOME CIDADE Baixa SINDICO");
    Tecla(Qt::Key_Right);
    Tecla(Qt::Key_Right);
    // Moves CIDADE before NOME. Ctrl+Right then widens it by 16, and after one step right the
    // cursor is on NOME, which Ctrl+Minus hides.
    Tecla(Qt::Key_Left, Qt::ControlModifier | Qt::ShiftModifier);
    const int largura = Grid().columnWidth(2);
    Tecla(Qt::Key_Right, Qt::ControlModifier);
    Tecla(Qt::Key_O, Qt::ControlModifier);
    EXPECT_EQ(Mostradas(2), "Curitiba Curitiba Curitiba Maringá Maringá Palmas");
    EXPECT_EQ(Grid().model()->headerData(2, Qt::Horizontal).toString(), "CIDADE ▴");
    Tecla(Qt::Key_O, Qt::ControlModifier);
    EXPECT_EQ(Mostradas(2), "Palmas Maringá Maringá Curitiba Curitiba Curitiba");
    Tecla(Qt::Key_Right);
    Tecla(Qt::Key_Minus, Qt::ControlModifier);
    EXPECT_EQ(colunas(), "Código CIDADE ▾ Baixa SINDICO");
    Abrir("TnMobDCMORADOR");
    // Place, width and hidden columns survive the reopening; the sorting doesn't, as the heading
    // has no arrow.
    EXPECT_EQ(colunas(), "Código CIDADE Baixa SINDICO");
    EXPECT_EQ(Grid().columnWidth(2), largura + 16);
    // From here on the changes come from code, and none of them may be reported as a column moved
    // by the person.
    Grid().OnColumnMoved = [] { ADD_FAILURE() << "the person hasn't moved it"; };
    Grid().resize(Grid().width(), 60); // the scroll bar comes and goes meanwhile
    Grid().ConfigurarGridFields();
    Grid().VoltarInicial();
    EXPECT_EQ(colunas(), "Código NOME CIDADE Baixa SINDICO");
}

TEST_F(Consultas, ChosenRowsAreCopiedAsTheyAreShown)
{
    Abrir("TnMobDCMORADOR");
    Tecla(Qt::Key_Down);
    Tecla(Qt::Key_Down);
    Tecla(Qt::Key_Down, Qt::ShiftModifier);
    Tecla(Qt::Key_C, Qt::ControlModifier);
    // Fields are parted by tabs and rows by line breaks. Carla's DTBAIXA holds DataFinalAberta()
    // and is copied as empty, just like Beto's missing date.
    EXPECT_EQ(QApplication::clipboard()->text(), "12\tBeto Acácio\tMaringá\t\tSim\n21\tCarla Lima\tPalmas\t\tNão");
    modulo->Refresh();
    Tecla(Qt::Key_C, Qt::ControlModifier);
    EXPECT_EQ(QApplication::clipboard()->text().count('\n'), 0) << "read again, the rows may be others";
}

TEST_F(Consultas, OneScrollsAndSearchesWhileRowsArrive)
{
    Executar(
        "execute block as declare i integer = 100; begin while (i < 3000) do begin insert into MORADOR (CODIGO, NOME) values (:i, 'Pessoa ' || :i); i = i + 1; end end");
    // Abrir would wait for the rows to stop coming, and this test needs the form while they are
    // still on their way.
    modulo = CriarDMNovo<TnDMClientDataSet>("TnMobDCMORADOR");
    form = CriarFrm(*modulo);
    form->show();
    form->Iniciar();
    EXPECT_LT(Grid().model()->rowCount(), 10);
    Caixas()[1]->Edit->setText("pessoa 2999");
    EXPECT_EQ(Mostradas(), "") << "it isn't here yet";
    // The search stays in force while packets arrive, so the count becomes 1 when row 2999, the
    // last by code, comes in.
    ASSERT_TRUE(QTest::qWaitFor([&] { return Grid().model()->rowCount() == 1; }, 60'000));
    EXPECT_EQ(modulo->Campo("CODIGO").AsInteger(), 2999);
}

TEST_F(Consultas, WhatGoesWrongWhileRowsArriveIsToldOnce)
{
    Executar(
        "execute block as declare i integer = 100; begin while (i < 900) do begin insert into MORADOR (CODIGO, NOME) values (:i, 'Pessoa'); i = i + 1; end end");
    TnDeclaracao declaracao = TnDeclaracao::Ler("TnMobDCFALHA", Moradores);
    // The division fails at code 500. Before it come the seven people and codes 100 to 499, 407
    // rows in total, so more than 300 must remain after the failure.
    declaracao.CommandText = "select t_t.CODIGO, 100 / (t_t.CODIGO - 500) X from MORADOR t_t order by t_t.CODIGO";
    declaracao.Fields.clear();
    declaracao.Indexs.clear();
    nRegisterClass({"TnMobDCFALHA", declaracao, [] { return std::unique_ptr<TnDM>(std::make_unique<TnDMClientDataSet>()); }});
    TnRespostas respostas;
    Abrir("TnMobDCFALHA");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !respostas.Perguntas.isEmpty(); }, 60'000));
    Tecla(Qt::Key_Down);
    Tecla(Qt::Key_O, Qt::ControlModifier); // wants all rows
    QTest::qWait(20);
    // One message from the rows arriving by themselves and one from Ctrl+O, which needs the rest.
    // The Down key in between adds none.
    EXPECT_EQ(respostas.Perguntas.size(), 2);
    EXPECT_GT(Grid().model()->rowCount(), 300);
}

TEST_F(Consultas, ALostConnectionLeavesTheRows)
{
    Abrir("TnMobDCMORADOR");
    {
        const auto outra = AbrirBanco(nDMConexao.Config());
        outra->Iniciar(ntEscrita);
        // In Firebird, deleting from this table closes the connections concerned. The condition
        // spares the one that runs the statement, so the program's own connection is cut.
        outra->Preparar("delete from MON$ATTACHMENTS where MON$ATTACHMENT_ID <> current_connection")->Executar(ntEscrita);
        outra->Efetivar(ntEscrita);
    }
    // Answers are used in this order: the first F5 declines and keeps the old rows, the second
    // connects again.
    TnRespostas respostas{"Agora não", "Conectar novamente"};
    Tecla(Qt::Key_F5);
    EXPECT_EQ(Mostradas(), "1 3 12 21 22 31");
    Tecla(Qt::Key_F5);
    EXPECT_EQ(respostas.Perguntas.size(), 2);
    EXPECT_EQ(Mostradas(), "1 3 12 21 22 31");
    EXPECT_EQ(Valor("select count(*) from MORADOR"), Variant(7)) << "connected again";
}
