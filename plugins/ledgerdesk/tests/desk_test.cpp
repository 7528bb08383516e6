/*
 * Drives the accounting windows against a test database, largely by keystrokes, and checks what
 * reaches the tables, the screen and the list of questions asked. The Desk fixture opens the
 * packages, creates company 1 and chooses May 2024. Abrir replaces the open form and its module,
 * on which Preencher, Gravar and Modulo then act, so it has to come before them. Answers are
 * queued in respostas, which also records the questions; that record grows until a test clears it.
 * DeskRights is a fixture of its own, since there the rights must be registered before the
 * packages open.
 */
#include "nCadastrosDeTeste.h"
#include "nCtbDMLctoCtb_U.h"
#include "nDBGrid.h"
#include "nDMControleUsuario_U.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nDireitoUsuario.h"
#include "nFraControle.h"
#include "nFrmCadastro.h"
#include "nImpressao.h"
#include "nMestre.h"
#include "nPessoaNoForm.h"
#include "nPrograma.h"
#include "nProjeto.h"
#include "nSelecao.h"
#include "nTeclasAdiantadas.h"
#include "nTransacao.h"
#include "nUsuarioLimitado.h"
#include "nUtilDB.h"
#include <QLineEdit>
#include <QPointer>
#include <QScopeGuard>
#include <QTabWidget>
#include <QTimer>
#include <QToolButton>

using nCtbDMLctoCtb_U::TnCtbDMLctoCtb;

namespace {

/// A company of which accounting knows nothing yet, with May 2024 chosen.
struct Desk : PessoaNoForm {
    void SetUp() override
    {
        PessoaNoForm::SetUp();
        AbrirPacotes({"realtydict", "gemdesk", "ledgerdesk"});
        CriarEmpresa();
        Selecao().SetParam("CodigoEmpresa", 1);
        Selecao().SetParam("CodigoEstab", 1);
        Selecao().SetParam("DataLctoCtb_MAIORIGUAL", EncodeDate(2024, 5, 1));
        Selecao().SetParam("DataLctoCtb_MENORIGUAL", EncodeDate(2024, 5, 31));
    }
    // The form goes while the base fixture still stands. The selection is emptied so that company,
    // branch and period don't reach the next test.
    void TearDown() override
    {
        form.reset();
        Selecao().LimparSelecao();
        PessoaNoForm::TearDown();
    }
    void Abrir(const char *classe)
    {
        // Only the form is owned here. The module outlives it, so a setting made on a module still
        // counts when the same class is opened again; the test of the edit lock relies on that.
        form.reset();
        modulo = &ExigirDM(classe);
        form = Mostrar<TnFrmVisual>(*modulo);
    }
    /// One text for each field in turn; an empty one takes what stands there.
    void Preencher(std::initializer_list<const char *> textos)
    {
        for (const char *texto : textos) {
            Digitar(texto);
            // ASSERT_EQ returns from this helper only, not from the test. After a refused text the
            // remaining ones aren't typed, but the caller goes on with its next step.
            ASSERT_EQ(Aviso(*form), "") << texto;
        }
    }
    // For saves that are expected to go through. A test that wants to see a refusal presses Ctrl+S
    // itself and reads the notice, as incluir does for the chart of accounts.
    void Gravar()
    {
        Tecla(Qt::Key_S, Qt::ControlModifier);
        ASSERT_EQ(Aviso(*form), "");
    }
    // Needs an Abrir before it, since modulo starts out null. If the module opened last is of
    // another class, the cast throws std::bad_cast.
    template <class T> T &Modulo() const { return dynamic_cast<T &>(*modulo); }

    // Members are built in the order of their declaration and destroyed in reverse. The argument
    // count and array must therefore stand above programa, which is handed both, and form must
    // stand below it, so that the window is gone before the application.
    char nome[6] = "teste", *argumentos[2] = {nome, nullptr};
    int quantos = 1;
    TnAplicacao programa{quantos, argumentos};
    // Optional, so that a test can end it early and let another TnRespostas take its place, as the
    // one for the cost-centre window does.
    std::optional<TnRespostas> respostas{std::in_place};
    TnDM *modulo = nullptr;
    std::unique_ptr<TnFrmVisual> form;
};

}

// Person 7, Ana, has account 1000 through group 1. The chart first has 1000 under another name,
// which must be asked about, and then under hers, which must not. The question answered with "Não"
// ends the post in an EnField.
TEST_F(Desk, AGroupWhoseNumbersTheChartHasForOthersIsAskedAbout)
{
    InsertRegistro("PESSOA", "CODIGOPESSOA, NOMEPESSOA, TIPOINSCR", {7, "Ana", 2});
    Executar("insert into GRUPESSOA (CODIGOGRUPESSOA, INTCONTACLIINI, INTCONTACLIFIM, INTCONTAFORINI, INTCONTAFORFIM) "
             "values (1, 1000, 1999, 2000, 2999)");
    InsertRegistro("GRUPESSOACONTACTB", "CODIGOGRUPESSOA, CODIGOPESSOA, CONTACTBCLI, CONTACTBFOR", {1, 7, 1000, 2000});
    Abrir("TnCtbDMCfgPlanoEspec");
    for (const auto &[descricao, pergunta] : {std::pair{"Bruno antigo", true}, {"Ana", false}}) {
        Executar("update or insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA) values (1, 1000, '1', ?)",
                 {descricao});
        respostas->Perguntas.clear();
        respostas->Fila = {"Não"};
        auto &grupos = Modulo<TnDMClientDataSet>();
        // The refused Post of the first round can leave the record in edit, so Edit is called only
        // when that isn't the case.
        if (!grupos.nClientDataSet.Editando())
            grupos.nClientDataSet.Edit();
        grupos.Campo("CODIGOGRUPESSOA") = 1;
        if (pergunta)
            EXPECT_THROW(grupos.nClientDataSet.Post(), EnField);
        else
            grupos.nClientDataSet.Post();
        EXPECT_EQ(respostas->Perguntas.join('|').contains("a conta 1000 é de Ana"), pergunta);
    }
}

// Goes through the whole setup as a user would: exercise, chart settings, accounts, a transaction
// of three rows, the trial balance with its drill-down, and finally cost centres. Later steps
// depend on the account numbers and amounts of the earlier ones, so a changed row shifts the
// expectations further down.
TEST_F(Desk, TheBooksAreSetUpKeyedAndReadByKeysAlone)
{
    Abrir("TnCtbDMCfgEmpresaCtb");
    Preencher({"01012024", "31122024"});
    Gravar();
    Abrir("TnCtbDMCfgPlanoEspec");
    Preencher({""});
    Gravar();
    Abrir("TnCtbDMOpcaoSPEDCtb");
    Preencher({"01012024"});
    Gravar();
    Abrir("TnCtbDMPlanoEspec");
    for (const auto &[classificacao, sintetica, descricao] : {std::tuple("1", true, "Ativo"),
                                                              {"1.1", false, "Caixa"},
                                                              {"4", true, "Despesas"},
                                                              {"4.1", false, "Aluguel"},
                                                              {"4.2", false, "Energia elétrica da sede"}}) {
        Tecla(Qt::Key_N, Qt::ControlModifier);
        Preencher({classificacao});
        // The type field has the focus here. Up moves it to synthetic, and the empty text that
        // follows accepts it; without the key the proposed analytic type is taken.
        if (sintetica)
            Tecla(Qt::Key_Up);
        Preencher({"", descricao});
        Gravar();
    }

    // Date, document, debit, credit, standard text, complement, amount; the rows of a transaction follow each other until it balances.
    Abrir("TnCtbDMLctoCtb");
    // Accounts are typed by the number they got in order of registration: 4 is 4.1 Aluguel, 5 is
    // 4.2 Energia and 2 is 1.1 Caixa. All keys are sent at once, so those of the second row arrive
    // while the first is still being dealt with and must not be lost.
    Adiantar("10052024{Return}{Return}4{Return}{Return}{Return}Maio{Return}900{Return}" // both before the first one is stored
             "{Return}{Return}5{Return}{Return}{Return}{Return}100{Return}");
    // Two debits of 900 and 100 have no credit yet, so the period is off by 1000. The next row
    // credits that to account 2.
    EXPECT_EQ(Modulo<TnCtbDMLctoCtb>().Diferencas.Periodo["DIFERENCA"].AsFloat(), 1000);
    Preencher({"", "", "", "2", "", "", "1000"});
    // With 1000 on both sides no difference is left, and the form doesn't begin another row by
    // itself.
    EXPECT_TRUE(Modulo<TnCtbDMLctoCtb>().Diferencas.Periodo.IsEmpty());
    EXPECT_FALSE(Modulo<TnCtbDMLctoCtb>().nClientDataSet.Editando());
    // Only the first row had its date and "Maio" typed. The other two took them over through the
    // empty texts, so all three are counted.
    EXPECT_EQ(Valor("select count(*) from LCTOCTB where TRANSCTB = 1 and DATALCTOCTB = '2024-05-10' and COMPLHIST = 'Maio'").AsInteger(),
              3);

    Abrir("TnCtbDPBalancete");
    Tecla(Qt::Key_F9);
    QStringList saldos;
    TnClientDataSet &tabela = Modulo<TnDMPowerParamGrid>().nClientDataSet;
    tabela.ForEach([&] { saldos << tabela["CLASSIFCONTA"].AsString() + " " + tabela["SALDOATUAL"].Text(); });
    // Credits show as negative. Group 4 adds 900 and 100 of its two accounts, and group 1 repeats
    // the -1000 of its single account 1.1.
    EXPECT_EQ(saldos.join("; "), "1 -1.000,00; 1.1 -1.000,00; 4 1.000,00; 4.1 900,00; 4.2 100,00");
    EXPECT_EQ(tabela["CODIGOESTAB"].Text(), "Todas");
    EXPECT_FALSE(tabela["CODIGOESTAB"].Visible) << "those of the whole company belong to no establishment";
    const TnRelatoriosMostrados impressos;
    Tecla(Qt::Key_P, Qt::ControlModifier);
    // Rows count from 0 in the order of the balances above, so 0 and 2 are the groups 1 and 4.
    EXPECT_EQ(impressos.Relatorios.at(0).Tabelas.at(0).EmNegrito, (std::set<size_t>{0, 2})) << "groups, as on the screen";
    // From here on a module that is to be shown only gets its form created. F6 then returns at
    // once and the loop can read the list behind it. The null further down ends this, and the
    // cost-centre part needs real windows again.
    SetMostrador([](TnDM &modulo) { modulo.CriarForm(); });
    // F6 lists the entries behind the balance in the current row. For 4.1 that is 900, for group 4
    // the entries of both accounts below it, and for group 1 the 1000 credited to 1.1. The amounts
    // carry no sign, unlike the balances.
    for (const auto &[classificacao, valores] : {std::pair{"4.1", "900"}, {"4", "900 100"}, {"1", "1000"}}) {
        ASSERT_TRUE(tabela.Locate("CLASSIFCONTA", Variant(classificacao)));
        Tecla(Qt::Key_F6);
        QStringList lancamentos;
        TnClientDataSet &daConta = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnCtbDCLctoDaConta")).nClientDataSet;
        daConta.ForEach([&] { lancamentos << NumeroParaTexto(daConta["VALORLCTOCTB"].AsFloat()); });
        EXPECT_EQ(lancamentos.join(' '), valores) << classificacao;
        EXPECT_TRUE(ExigirDM("TnCtbDCLctoDaConta").Form()->MensagemTotais().startsWith(QString("Conta: %1 - ").arg(classificacao)));
    }
    SetMostrador(nullptr);
    EXPECT_EQ(respostas->Perguntas, QStringList());

    // Expenses go to cost centres: their window opens behind the entry, offers the rest and closes when nothing is left.
    Executar("update CFGEMPRESACTB set UTILCENTROCUSTO = '1', INICIOUTILCENTROCUSTO = '2024-05-01'");
    Abrir("TnCtbDMCentroCusto");
    Preencher({"1", "", "Loja", "2", "", "Oficina", "3", "", "Pátio"}); // their codes are given
    Abrir("TnCtbDMPlEspecCenCus");
    Preencher({"3"});
    Abrir("TnCtbDMLctoCtb");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    // Stops in front of the amount, which lancar types, because the cost-centre window follows
    // from it.
    Preencher({"11052024", "", "4", "2", "", ""});
    // Ends the answers of the fixture, so that those made inside the timer below are the ones in
    // force while the shares are typed.
    respostas.reset();
    // Types an amount, saves, and fills the modal window that opens meanwhile. That window holds
    // the calls below until it closes, so the shares have to be typed from a timer that was
    // started before them. Returns the shares of all entries, not just of the last one.
    const auto lancar = [&](const char *valor, std::initializer_list<const char *> rateio) {
        QTimer janelaAberta;
        janelaAberta.callOnTimeout([&] {
            // A tick may come before the window is there or active, and then the next one tries
            // again. QPointer turns null if the window is destroyed on closing, which the checks
            // below count as closed.
            const QPointer janela = QApplication::activeModalWidget();
            if (!janela || QApplication::activeWindow() != janela)
                return;
            // Stopped before anything is typed: qWaitFor runs the event loop, and another tick
            // would type the shares a second time.
            janelaAberta.stop();
            const TnRespostas nenhuma;
            Preencher(rateio);
            EXPECT_TRUE(QTest::qWaitFor([&] { return !janela || !janela->isVisible(); }));
            EXPECT_EQ(nenhuma.Perguntas, QStringList());
            // A window that failed to close is hidden, so that the test goes on and reports the
            // failure instead of waiting for good.
            if (janela)
                janela->hide();
        });
        janelaAberta.start(10);
        Preencher({valor});
        Tecla(Qt::Key_S, Qt::ControlModifier);
        return Valor("select list(CODIGOCENTROCUSTO || ' ' || VALORLCTOGER) from LCTOGER").AsString();
    };
    // Centre 1 gets the 60 typed. The empty amount of centre 2 takes what is offered, the rest of
    // 200 - 60 = 140, and with nothing left the window closes.
    EXPECT_EQ(lancar("200", {"1", "60", "2", ""}), "1 60.00,2 140.00");
    TnFraControle *valor = dynamic_cast<TnFrmCadScrollBox &>(*form).PegarFraControl(Modulo<TnCtbDMLctoCtb>().Campo("VALORLCTOCTB"));
    valor->setFocus();
    valor->SelecionarConteudo();
    // The amount rises from 200 to 300. The 60 and 140 stay, so centre 3 is offered 300 - 200 =
    // 100.
    EXPECT_EQ(lancar("300", {"3", ""}), "1 60.00,2 140.00,3 100.00") << "also behind a correction";
}

// The selection says company 1, but the record being filled belongs to company 2. F4 on its
// account field must list the accounts of company 2, and an account registered from that list must
// go there too. Two modal windows lie on top of each other on the way.
TEST_F(Desk, AnAccountIsRegisteredForTheCompanyOfTheFieldThatAsksForIt)
{
    CriarEmpresa(2);
    InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {2, 7, "3", 2, "Compras"});
    struct : TnRespostas {
        QString Oferecida;
        // Notes which account the list stands on, then shows the list in a real modal window, so
        // that the keys prepared below have something to work on.
        bool Escolher(TnDMClientDataSet &lista) override
        {
            Oferecida = lista.Campo("DESCRCONTA").AsString();
            return MostrarModal(lista, QApplication::activeWindow());
        }
    } pessoa;
    Abrir("TnZovDMCFGPADRAOPRODUTO");
    auto &padrao = Modulo<TnDMClientDataSet>();
    padrao.nClientDataSet.Append();
    padrao.Campo("CODIGOEMPRESA") = 2;
    padrao.EdFocusedField("CONTACTBEFDDES");
    ComFoco();
    // Prepares an action for the next modal window and must be called before the key that opens
    // it, because that key returns only after the window has closed. The window given as de is
    // already open and is skipped, which lets a nested call wait for the one above it.
    const auto naJanela = [](std::function<void(const QWidget *)> acao, const QWidget *de = nullptr) {
        QTimer::singleShot(0, [=] {
            const auto aberta = [=] { return QApplication::activeModalWidget() && QApplication::activeModalWidget() != de; };
            ASSERT_TRUE(QTest::qWaitFor(aberta));
            const QPointer janela = QApplication::activeModalWidget();
            ComFoco();
            acao(janela);
            // A window left open is reported and closed, as the key that opened it would otherwise
            // not return.
            if (janela && janela->isVisible()) {
                ADD_FAILURE() << "the window stays";
                janela->close();
            }
        });
    };
    // Runs once the list is open. The inner action is queued first, then Ctrl+N opens the
    // registration, where classification 4, the proposed type and "Energia" are typed and saved.
    // Return is pressed after that window is gone and chooses the new account in the list.
    naJanela([&](const QWidget *lista) {
        naJanela(
            [](const QWidget *) {
                for (const char *texto : {"4", "", "Energia"})
                    Digitar(texto);
                Tecla(Qt::Key_S, Qt::ControlModifier);
            },
            lista);
        Tecla(Qt::Key_N, Qt::ControlModifier);
        Tecla(Qt::Key_Return);
    });
    Tecla(Qt::Key_F4);
    EXPECT_EQ(pessoa.Oferecida, "Compras");
    // It would be 1 if the registration had followed the selection instead of the record.
    EXPECT_EQ(Valor("select list(CODIGOEMPRESA) from PLANOESPEC where DESCRCONTA = 'Energia'").AsString(), "2");
    EXPECT_EQ(padrao.Campo("CODIGOEMPRESA").AsInteger(), 2);
    // Number 8 follows account 7, the highest of company 2, and comes back into the field that
    // asked.
    EXPECT_EQ(padrao.Campo("CONTACTBEFDDES").AsInteger(), 8);
    EXPECT_EQ(pessoa.Perguntas.join(u'|').toStdString(), "");
    padrao.nClientDataSet.Cancel();
}

// One stored entry of 100 dollars at a rate of 5, so 500 reais, is changed six times in a row.
// Each round starts from what the one before left and checks the stored reais, whichever of the
// three ways of saving was used.
TEST_F(Desk, ReaisFollowTheDollarsHoweverOneSaves)
{
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC) values (1, '2024-01-01', '2024-12-31')");
    Executar("insert into CFGPLANOESPEC (CODIGOEMPRESA, NATURGRUPO1, TIPOGRUPO1) values (1, 1, 1)");
    Executar("insert into MOEDA (CODIGOMOEDA, NOMEMOEDA, TIPOCOTACAO, CIFRAOMOEDA) values (3, 'Dólar', 1, 'US$')");
    Executar("insert into OPCAOMOEDAFUNCIONAL (CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL, CODIGOMOEDA) values (1, 1, '2024-01-01', 3)");
    for (const int conta : {1, 2})
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA) values (1, ?, ?, 'Caixa', 2)",
                 {conta, QString("1.%1").arg(conta)});
    Executar("insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBDEB, CONTACTBCRED, "
             "VALORLCTOCTB, COTACAOMOEDA, VALORLCTOMOEDA, TIPOLANCAMENTO) "
             "values (1, 1, 1, '2024-05-10', '2024-05-10', 1, 2, 500, 5, 100, 'LN')");
    Abrir("TnCtbDMLctoCtb");
    const auto gravar = [&] { Tecla(Qt::Key_S, Qt::ControlModifier); };
    // The mark of the shortcut key is part of a button's text, so it is removed before comparing.
    // If no visible button matches, the test fails here instead of silently saving nothing.
    const auto botao = [&] {
        for (QToolButton *cada : form->findChildren<QToolButton *>())
            if (cada->isVisible() && cada->text().remove(u'&') == "Gravar")
                return QTest::mouseClick(cada, Qt::LeftButton);
        ADD_FAILURE();
    };
    const auto enter = [&] {
        Tecla(Qt::Key_Return);
        gravar();
    };
    // Dollars first: 200 × 5 = 1000, 300 × 5 = 1500, 400 × 5 = 2000. The rate of 4 then gives 400
    // × 4 = 1600. Typed reais of 1700 stand as they are, and a changed complement must not
    // calculate them anew.
    for (const auto &[campo, valor, guardar, reais] :
         {std::tuple<const char *, const char *, std::function<void()>, double>{"VALORLCTOMOEDA", "200", gravar, 1000},
          {"VALORLCTOMOEDA", "300", botao, 1500},
          {"VALORLCTOMOEDA", "400", enter, 2000},
          {"COTACAOMOEDA", "4", gravar, 1600},
          {"VALORLCTOCTB", "1700", gravar, 1700},
          {"COMPLHIST", "Frete", gravar, 1700}}) {
        TnFraControle *controle = dynamic_cast<TnFrmCadScrollBox &>(*form).PegarFraControl(Modulo<TnCtbDMLctoCtb>().Campo(campo));
        ASSERT_TRUE(controle) << campo;
        controle->setFocus();
        controle->SelecionarConteudo();
        // Types without a key that leaves the field, so a save by Ctrl+S or by the button has to
        // take in the text and recalculate by itself.
        Letras(valor);
        respostas->Fila = {"Não"}; // the dollars stay
        guardar();
        EXPECT_EQ(Valor("select VALORLCTOCTB from LCTOCTB").AsFloat(), reais) << campo << ' ' << valor << ' ' << Aviso(*form).toStdString();
    }
    // Six saves may bring no more than these two texts. The question belongs to the fifth, where
    // 1700 is typed against 400 × 4 = 1600.
    EXPECT_EQ(respostas->Perguntas.join('|').toStdString(),
              "O valor em Real não esta fechando com o valor da moeda Estrangeira!|"
              "\"Valor R$\" passou de 1.600,00 para 1.700,00. Calcular de novo \"Valor US$\"?");
}

// The amount in the table tells whether the entry was open to changes: a typed value that doesn't
// arrive there means it was locked. The steps build on each other, from 10 to 30, 50 and 60.
TEST_F(Desk, UnderTheEditLockAStoredEntryIsChangedOnlyOnPurpose)
{
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC) values (1, '2024-01-01', '2024-12-31')");
    Executar("insert into CFGPLANOESPEC (CODIGOEMPRESA, NATURGRUPO1, TIPOGRUPO1) values (1, 1, 1)");
    for (const int conta : {1, 2})
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA) values (1, ?, ?, 'Caixa', 2)",
                 {conta, QString("1.%1").arg(conta)});
    // The lock is kept in the product's INI, outside the database. The guard removes it even when
    // an ASSERT ends the test early; otherwise the tests after this one would run with the lock
    // on.
    const auto destravar = qScopeGuard([] { CriarINIProduto().Apagar("Config", "EditLock"); });
    const auto digitarValor = [&](const char *valor) {
        TnFraControle *controle = dynamic_cast<TnFrmCadScrollBox &>(*form).PegarFraControl(Modulo<TnCtbDMLctoCtb>().Campo("VALORLCTOCTB"));
        controle->setFocus();
        controle->SelecionarConteudo();
        Letras(valor);
        Gravar();
        return Valor("select VALORLCTOCTB from LCTOCTB").AsFloat();
    };

    CriarINIProduto().Gravar("Config", "EditLock", "1");
    Abrir("TnCtbDMLctoCtb");
    Preencher({"", "10052024", "", "", "1", "2", "", "", "10"}); // the batch first, the origin before the accounts
    ASSERT_FALSE(Modulo<TnCtbDMLctoCtb>().nClientDataSet.IsEmpty());
    // The lock doesn't keep a new entry from being stored, but afterwards 20 is typed in vain and
    // 10 stays. Nor does the save bring a notice, since Gravar would fail on one.
    EXPECT_EQ(digitarValor("20"), 10);
    Tecla(Qt::Key_F2);
    EXPECT_EQ(digitarValor("30"), 30);
    EXPECT_EQ(digitarValor("40"), 30) << "saving locks it again";
    Abrir("TnCtbDMLctoCtb");
    EXPECT_EQ(digitarValor("40"), 30) << "it opens locked";

    // Set on the module, this survives the next Abrir and lets the entry open unlocked although
    // the INI still has the lock. It is emptied again further down, or the last check would pass
    // without the lock having been removed.
    Modulo<TnCtbDMLctoCtb>().SetVerificaSelecaoManual("CodigoEmpresa");
    Abrir("TnCtbDMLctoCtb");
    EXPECT_EQ(digitarValor("50"), 50) << "opened for this entry";

    Modulo<TnCtbDMLctoCtb>().SetVerificaSelecaoManual({});
    CriarINIProduto().Apagar("Config", "EditLock");
    Abrir("TnCtbDMLctoCtb");
    EXPECT_EQ(digitarValor("60"), 60);
}

// Entries 1 to 3 are alike, so only the key tells which one was changed. Typing a key into
// CHAVELCTOCTB brings that entry, and this must not pull the user out of one that is being
// corrected.
TEST_F(Desk, TheKeysThatCorrectAnEntryStayInIt)
{
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC, UTILLOTE) "
             "values (1, '2024-01-01', '2024-12-31', '0')");
    for (const int conta : {1, 2})
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA) values (1, ?, ?, 'Caixa', 2)",
                 {conta, QString("1.%1").arg(conta)});
    for (const int chave : {1, 2, 3})
        Executar("insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBDEB, CONTACTBCRED, "
                 "VALORLCTOCTB, TIPOLANCAMENTO) values (1, ?, 1, '2024-05-10', '2024-05-10', 1, 2, 10, 'LN')",
                 {chave});
    Selecao().SetParam("CodigoEstab", {}); // all of them: the branch is typed first
    Abrir("TnCtbDMLctoCtb");
    const auto procurar = [&](const char *chave) {
        TnFraControle *controle = dynamic_cast<TnFrmCadScrollBox &>(*form).PegarFraControl(Modulo<TnCtbDMLctoCtb>().Campo("CHAVELCTOCTB"));
        controle->setFocus();
        controle->SelecionarConteudo();
        Digitar(chave);
    };
    // Nothing has been changed yet, so going to entry 3 must not ask anything.
    procurar("3");
    EXPECT_EQ(respostas->Perguntas, QStringList());
    Tecla(Qt::Key_F2);
    Preencher({"1", "20052024"});
    // "Não" refuses to discard. Entry 3 must then stay in edit with its new branch and date, so
    // that the save below goes to 3 and not to the 2 just typed.
    respostas->Fila = {"Não"};
    procurar("2"); // after a click
    EXPECT_EQ(respostas->Perguntas, QStringList{"Deseja descartar as alterações deste lançamento?"});
    Gravar();
    EXPECT_EQ(Valor("select list(CHAVELCTOCTB) from LCTOCTB where DATALCTOCTB = '2024-05-20'").AsString(), "3");
}

// The list of last entries has a cursor of its own beside the entry in the form. A click there
// only looks, while F2 and Ctrl+Delete act on the row clicked; saving stays with the form. The
// test walks through the events that make such a click count or lapse, each step starting from the
// state the former one left.
TEST_F(Desk, ARowThatIsClickedOnceIsNotTakenForTheFormsEntry)
{
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC, UTILLOTE, UTILLISTAULTIMOSLCTOCTB) "
             "values (1, '2024-01-01', '2024-12-31', '0', '1')");
    for (const int conta : {1, 2})
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA) values (1, ?, ?, 'Caixa', 2)",
                 {conta, QString("1.%1").arg(conta)});
    for (const int chave : {1, 2, 3})
        Executar("insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBDEB, CONTACTBCRED, "
                 "VALORLCTOCTB, TIPOLANCAMENTO, CODIGOUSUARIO) values (1, ?, 1, '2024-05-10', '2024-05-10', 1, 2, 10, 'LN', ?)",
                 {chave, nDMConexao.CodigoUsuario});
    Abrir("TnCtbDMLctoCtb");
    auto &lancamentos = Modulo<TnCtbDMLctoCtb>();
    TnClientDataSet &ultimos = lancamentos.nClientDataSetUlt;
    TnDBGrid *lista = nullptr;
    // The form can hold several grids, so the list is recognised by the data set it shows.
    for (auto *grade : form->findChildren<TnDBGrid *>())
        if (grade->DataSet() == &ultimos)
            lista = grade;
    ASSERT_TRUE(lista && lista->isVisible());
    // The list runs from the highest key down: entry 3 is in row 0, entry 1 in row 2. The events
    // are processed at once, so that what follows sees the effect of the click.
    const auto clicar = [&](int chave) {
        QTest::mouseClick(lista->viewport(), Qt::LeftButton, {}, lista->visualRect(lista->model()->index(3 - chave, 2)).center());
        QCoreApplication::processEvents();
    };
    // The key of the row marked in the list, or 0 if none is marked. The list's data set has a
    // current row in either case, so reading the key alone wouldn't tell.
    const auto marcado = [&] { return lista->MarcarSemTeclas ? ultimos["CHAVELCTOCTB"].AsInteger() : 0; };
    const auto noForm = [&] { return lancamentos.Lcto.CHAVELCTOCTB.AsInteger(); };
    // Clicks into the amount, which takes the focus from the list back to the form.
    const auto valor = [&] {
        QTest::mouseClick(dynamic_cast<TnFrmCadScrollBox &>(*form).PegarFraControl(lancamentos.Campo("VALORLCTOCTB"))->focusProxy(),
                          Qt::LeftButton);
        QCoreApplication::processEvents();
    };

    // Which entry the form opens with is not assumed. outro is 2 or 3 and differs from it, and 5 -
    // outro is then the other one of 2 and 3.
    const int64_t aberto = noForm(), outro = aberto == 2 ? 3 : 2;
    clicar(int(outro));
    EXPECT_EQ(ultimos["CHAVELCTOCTB"].AsInteger(), outro);
    EXPECT_EQ(noForm(), aberto) << "who only looks keeps the entry";
    valor();
    // Back in the form, the mark returns from the clicked row to the entry that is really open.
    EXPECT_EQ(marcado(), aberto);

    // What is chosen there is what these are for.
    clicar(int(outro));
    Tecla(Qt::Key_F2);
    EXPECT_EQ(noForm(), outro);
    EXPECT_EQ(lancamentos.nClientDataSet.State(), dsEdit);
    EXPECT_EQ(marcado(), outro);

    // So it is while that entry is still open, behind the question about its changes.
    valor();
    Digitar("160", Qt::Key_Tab);
    clicar(int(5 - outro));
    respostas->Perguntas.clear();
    respostas->Fila = {"Não"};
    Tecla(Qt::Key_F2);
    // The 160 typed into the open entry brings exactly one question. After it the form goes on to
    // the row that was clicked, already in edit.
    EXPECT_EQ(respostas->Perguntas.size(), 1);
    EXPECT_EQ(noForm(), 5 - outro);
    EXPECT_EQ(lancamentos.nClientDataSet.State(), dsEdit);
    clicar(int(outro));
    Tecla(Qt::Key_F2);

    // Behind a store the list is read anew, and nothing is chosen there.
    valor();
    Digitar("170", Qt::Key_Tab);
    clicar(1);
    // Saving is meant for the form's entry: the 170 goes to outro although row 1 was clicked. The
    // click has lapsed afterwards, so F2 stays on outro.
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Valor("select VALORLCTOCTB from LCTOCTB where CHAVELCTOCTB = ?", {outro}), 170);
    Tecla(Qt::Key_F2);
    EXPECT_EQ(noForm(), outro);
    Tecla(Qt::Key_Escape);
    clicar(1);
    respostas->Perguntas.clear();
    respostas->Fila = {"Sim"};
    // Deletes the clicked entry 1, not outro, which the form still shows.
    Tecla(Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_EQ(Valor("select list(CHAVELCTOCTB) from LCTOCTB").AsString(), "2,3") << respostas->Perguntas.join('|').toStdString();

    // What the toolbar brings is the form's entry again.
    clicar(3);
    // With entry 1 deleted, the first one is 2. Bringing it to the form cancels the click on 3, so
    // F2 edits 2.
    for (auto *botao : form->findChildren<QToolButton *>())
        if (botao->text() == "Primeiro")
            QTest::mouseClick(botao, Qt::LeftButton);
    Tecla(Qt::Key_F2);
    EXPECT_EQ(noForm(), 2);
    EXPECT_EQ(lancamentos.nClientDataSet.State(), dsEdit);
    Tecla(Qt::Key_Escape);

    // A new entry isn't among them.
    Tecla(Qt::Key_N, Qt::ControlModifier);
    // Clicking a row and returning to the amount must not leave the insert, and no row may be
    // marked as if it were the new entry.
    clicar(3);
    valor();
    EXPECT_EQ(lancamentos.nClientDataSet.State(), dsInsert);
    EXPECT_EQ(marcado(), 0);
    Tecla(Qt::Key_Escape);

    // Nor is the choice meant when another window has brought an entry since, even the same. After a mere look at one it is.
    Executar("insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBDEB, CONTACTBCRED, "
             "VALORLCTOCTB, TIPOLANCAMENTO) values (1, 9, 1, '2024-05-10', '2024-05-10', 1, 2, 10, 'LN')");
    // The form becomes one tab of a window, so that it can be left for another and returned to
    // while the same module goes on working behind it.
    QTabWidget janela;
    janela.addTab(form.get(), "Lançamentos");
    janela.addTab(new QLineEdit, "Saldos");
    janela.resize(1100, 700);
    janela.show();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&janela));
    // Three things that can happen behind the other tab: abrir brings entry 9 by its key, conferir
    // brings it by a filter and a refresh, and gravarOutro stores entry 2 through a separate
    // instance of the module.
    const auto abrir = [&] { lancamentos.BuscarRegistro({1, 9}); };
    const auto conferir = [&] {
        lancamentos.Filtrar = "t_t.CHAVELCTOCTB = 9";
        lancamentos.Refresh();
    };
    const auto gravarOutro = [&] {
        const auto outra = CriarDMNovo<TnDMClientDataSet>("TnCtbDMLctoCtb");
        ASSERT_TRUE(outra->BuscarRegistro({1, 2}));
        outra->nClientDataSet.Edit();
        outra->Campo("COMPLHIST") = "Corrigido";
        outra->nClientDataSet.Post();
    };
    // Each round clicks row 3, does something behind the other tab, returns and presses F2. A 3
    // means that the click still counted, a 9 that the entry brought meanwhile went before it.
    // Both abrir and conferir run twice, because the second time the form already has entry 9 and
    // nothing seems to change.
    for (const auto &[esperado, fazer] : std::initializer_list<std::pair<int, std::function<void()>>>{
             {3, [] {}}, {9, abrir}, {9, abrir}, {3, gravarOutro}, {9, conferir}, {9, conferir}}) {
        clicar(3);
        janela.setCurrentIndex(1);
        fazer();
        janela.setCurrentIndex(0);
        QCoreApplication::processEvents();
        Tecla(Qt::Key_F2);
        EXPECT_EQ(noForm(), esperado);
        Tecla(Qt::Key_Escape);
    }
    // The filter would hold the form to entry 9, so it is lifted before the last part.
    lancamentos.Filtrar.clear();
    lancamentos.Refresh();
    valor();
    Digitar("180", Qt::Key_Tab);
    clicar(3);
    respostas->Fila = {"Não"};
    // Settles the unsaved 180 the way another window does before it brings an entry. Then abrir
    // brings 9, and the earlier click on 3 no longer counts.
    EXPECT_TRUE(GravarAntesDeMostrar(lancamentos));
    abrir();
    Tecla(Qt::Key_F2);
    EXPECT_EQ(noForm(), 9);
    // The tab widget has become the parent of the form and would delete it on leaving the test,
    // and the fixture's pointer would do so again. Resetting here, while janela still lives, takes
    // it out of its parent.
    form.reset();
}

// The user may post from 01/07/2024 to 31/07/2024. An opening balance also counts in the months
// after its date, so changing one from before that period would change months closed to the user.
TEST_F(Desk, WhoPostsFromSomeDayOnChangesNoOpeningBalanceThatCountsBefore)
{
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC, DATAINICIALLCTOUSU, DATAFINALLCTOUSU) "
             "values (1, '2024-01-01', '2024-12-31', '2024-07-01', '2024-07-31')");
    for (const int conta : {1, 2})
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA) values (1, ?, ?, 2)",
                 {conta, QString("1.%1").arg(conta)});
    Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA) values (1, 3, '1', 1)");
    Executar("insert into IMPLSALDOCTB values (1, 1, 0, 1, '2024-05-31', 1, 1500, 'LN')");
    EntrarSemDireitos({"DireitoLctoCtb"});
    // User and rights are kept outside the fixture. They are put back even if the test ends early,
    // or the next one would run with this user's limits.
    const auto sair = qScopeGuard([] {
        nDMConexao.CodigoUsuario = 0;
        DireitoUsuario().Atualizar();
    });
    const auto saldos = ExigirDMNovo<TnDMClientDataSet>("TnCtbDMImplSaldoCtb");
    saldos->nClientDataSetOpen();
    // Tries one balance and returns the name of the field it was refused for, or an empty text if
    // it was stored. With Atual the values go into the current row, with Nova into a new one.
    const auto recusa = [&](TnEdicao::TnLinha linha, int conta, TDateTime data, double valor) -> QString {
        try {
            TnEdicao edicao(saldos->nClientDataSet, linha);
            for (const auto &[campo, novo] : {std::pair("CONTACTB", Variant(conta)), {"DATASALDO", data}, {"VALORSALDO", valor}})
                saldos->Campo(campo) = novo;
            saldos->Campo("NATUREZASALDO") = 1;
            saldos->Campo("TIPOLANCAMENTO") = "LN";
            edicao.Post();
            return {};
        } catch (const EnField &erro) {
            return erro.Campo;
        }
    };
    // The first day allowed is 01/07. A balance of 30/06 is what that day begins with and is
    // accepted; 31/05 and junho - 1, which is 29/06, lie before it and are refused.
    const TDateTime maio = EncodeDate(2024, 5, 31), junho = EncodeDate(2024, 6, 30);
    EXPECT_EQ(recusa(TnEdicao::Atual, 1, maio, 1600), "DATASALDO");
    EXPECT_EQ(recusa(TnEdicao::Atual, 1, junho, 1500), "DATASALDO") << "it would leave the months before";
    EXPECT_THROW(saldos->nClientDataSet.Delete(), EnField);
    EXPECT_EQ(recusa(TnEdicao::Nova, 2, junho - 1, 5), "DATASALDO");
    EXPECT_EQ(recusa(TnEdicao::Nova, 2, junho, 5), "") << "a new client's balances are those of the day before";
    EXPECT_EQ(recusa(TnEdicao::Nova, 3, junho, 5), "CONTACTB") << "it adds up those below it";
    // The refused attempts left nothing behind: the 1500 is unchanged, and only the accepted 5 was
    // added.
    EXPECT_EQ(Valor("select list(cast(VALORSALDO as integer)) from IMPLSALDOCTB").AsString(), "1500,5");
}

// No two synthetic accounts may newly share a classification, while a pair that already does can
// still be saved. Accounts 2 and 3 are such a pair; the rest of the test moves accounts about and
// depends on the order of its calls.
TEST_F(Desk, AGroupOfAccountsHasOneTitle)
{
    for (const auto &[conta, classificacao, tipo] : {std::tuple(1, "1", 1), {2, "2", 1}, {3, "2", 1}, {4, "1.1", 2}}) // an old pair
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA) values (1, ?, ?, ?)",
                 {conta, classificacao, tipo});
    const auto plano = ExigirDMNovo<TnDMClientDataSet>("TnCtbDMPlanoEspec");
    plano->nClientDataSetOpen();
    // Edits the account if its number exists, otherwise adds it. After a refusal account 5 still
    // doesn't exist, so the next call with 5 adds it as well.
    const auto aceita = [&](int conta, const char *classificacao, int tipo) {
        try {
            TnEdicao edicao(plano->nClientDataSet, plano->nClientDataSet.Locate("CONTACTB", conta) ? TnEdicao::Atual : TnEdicao::Nova);
            for (const auto &[campo, valor] : {std::pair("CONTACTB", Variant(conta)), {"CLASSIFCONTA", classificacao}, {"TIPOCONTA", tipo}})
                plano->Campo(campo) = valor;
            plano->Campo("DESCRCONTA") = "Conta";
            edicao.Post();
            return true;
        } catch (const EnField &) {
            return false;
        }
    };
    EXPECT_TRUE(aceita(3, "2", 1)) << "it stays as it was";
    // Account 1 already heads group 1. Neither the new account 5 nor the existing 2 may take that
    // classification too.
    EXPECT_FALSE(aceita(5, "1", 1));
    EXPECT_FALSE(aceita(2, "1", 1));
    EXPECT_TRUE(aceita(5, "1.2", 1));
    EXPECT_TRUE(aceita(4, "1.2.1", 2));

    // Its entries would be in no total. What the refusal advises leads on.
    Executar("insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBCRED, VALORLCTOCTB, "
             "TIPOLANCAMENTO) values (1, 1, 1, '2024-05-10', '2024-05-10', 4, 100, 'LN')");
    // Account 4 has an entry by now, so it can't become synthetic. Instead account 6 takes the
    // same classification 1.2.1 as the group, and 4 then moves below it to 1.2.1.1.
    EXPECT_FALSE(aceita(4, "1.2.1", 1));
    EXPECT_TRUE(aceita(6, "1.2.1", 1));
    EXPECT_TRUE(aceita(4, "1.2.1.1", 2));

    // Those of suppliers have its own classification.
    EXPECT_TRUE(aceita(7, "1.3", 1));
    Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA) values (1, 8, '1.3', 2)");
    // The analytic account 8 shares classification 1.3 with group 7. Moving or deleting the group
    // would leave 8 without it. Once 8 has moved to 1.5, the delete goes through.
    EXPECT_FALSE(aceita(7, "1.4", 1));
    respostas->Fila = {"Sim", "Sim"};
    ASSERT_TRUE(plano->nClientDataSet.Locate("CONTACTB", 7));
    EXPECT_THROW(plano->nClientDataSet.Delete(), Exception);
    Executar("update PLANOESPEC set CLASSIFCONTA = '1.5' where CONTACTB = 8");
    plano->nClientDataSet.Delete();
}

// Digits typed without points are cut by the mask of the group, and an account needs the synthetic
// one directly above it. A chart already stored without points must go on without them.
TEST_F(Desk, AChartThatIsKeyedWithoutPointsHasItsLevels)
{
    Abrir("TnCtbDMCfgPlanoEspec");
    TnFraControle *fornecedores =
        dynamic_cast<TnFrmCadScrollBox &>(*form).PegarFraControl(Modulo<TnDMClientDataSet>().Campo("CLASSIFFORNEC"));
    fornecedores->setFocus();
    Digitar("2101");
    Gravar();
    EXPECT_EQ(Valor("select CLASSIFFORNEC from CFGPLANOESPEC"), "2.1.01");
    Abrir("TnCtbDMPlanoEspec");
    // Tries to add one account and returns the notice and the questions as one text, empty when it
    // was stored. A record refused in the round before may still be open, so it is cancelled
    // before the new one.
    const auto incluir = [&](const char *classificacao, bool sintetica) {
        Modulo<TnDMClientDataSet>().nClientDataSet.Cancel();
        Tecla(Qt::Key_N, Qt::ControlModifier);
        Digitar(classificacao);
        if (sintetica)
            Tecla(Qt::Key_Up);
        Digitar("");
        Digitar("Conta");
        respostas->Perguntas.clear();
        Tecla(Qt::Key_S, Qt::ControlModifier);
        return Aviso(*form) + respostas->Perguntas.join('|');
    };
    for (const auto &[classificacao, sintetica, aviso] : {std::tuple("1", true, ""),
                                                          {"11", true, ""},
                                                          {"1201001", false, "Falta a conta sintética 1.2.01, acima desta."},
                                                          {"1101", true, ""},
                                                          {"1101001", false, ""},
                                                          {"1.1.02", true, ""},
                                                          {"110100123", false,
                                                           "\"110100123\" não cabe na máscara 9.9.99.999 do grupo. "
                                                           "Separe os níveis por pontos."}})
        EXPECT_EQ(incluir(classificacao, sintetica), aviso) << classificacao;
    EXPECT_THROW(Modulo<TnDMClientDataSet>().Campo("CLASSIFCONTA").SetText("1.1.020101"), EnField) << "digits mixed with older ones";
    EXPECT_NO_THROW(Modulo<TnDMClientDataSet>().Campo("CLASSIFCONTA").SetText("5.01")) << "a chart cut in another way begins";
    EXPECT_EQ(Valor("select list(CLASSIFCONTA, ' ') from (select CLASSIFCONTA from PLANOESPEC order by 1)"),
              "1 1.1 1.1.01 1.1.01.001 1.1.02");

    // An older chart goes on as it is.
    Executar("update PLANOESPEC set CLASSIFCONTA = replace(CLASSIFCONTA, '.', '')");
    Abrir("TnCtbDMPlanoEspec");
    EXPECT_EQ(incluir("1101002", false), "");
    // The column is text, so 1102 sorts behind 1101002 despite being the smaller number.
    EXPECT_EQ(Valor("select max(CLASSIFCONTA) from PLANOESPEC"), "1102");
    EXPECT_EQ(Valor("select count(*) from PLANOESPEC where CLASSIFCONTA = '1101002'"), 1);
    // Now the accounts are all analytic, with three digits and no group among them. The new 199
    // must be taken as typed, without a demand for an account above it.
    Executar("update PLANOESPEC set TIPOCONTA = 2, CLASSIFCONTA = 100 + CONTACTB");
    Abrir("TnCtbDMPlanoEspec");
    EXPECT_EQ(incluir("199", false), "");
    EXPECT_EQ(Valor("select max(CLASSIFCONTA) from PLANOESPEC"), "199");
}

// Number 20 is reserved for person 7 as a supplier, though the chart doesn't have it yet. Taking
// it under another name must be asked about, while 19, or 20 under Ana's own name, must not.
TEST_F(Desk, ANewAccountDoesNotTakeASuppliersNumberUnasked)
{
    InsertRegistro("PESSOA", "CODIGOPESSOA, NOMEPESSOA, TIPOINSCR", {7, "Ana", 2});
    InsertRegistro("PESSOACONTACTB", "CODIGOEMPRESA, CODIGOPESSOA, CONTACTBFOR", {1, 7, 20});
    Abrir("TnCtbDMPlanoEspec");
    auto &plano = Modulo<TnDMClientDataSet>();
    for (const auto &[conta, descricao, pergunta] : {std::tuple(19, "Viagens", false), {20, "Ana", false}, {20, "Viagens", true}}) {
        respostas->Perguntas.clear();
        respostas->Fila = {"Não"};
        plano.nClientDataSet.Append();
        for (const auto &[campo, valor] :
             {std::pair("CONTACTB", Variant(conta)), {"CLASSIFCONTA", "4"}, {"TIPOCONTA", 2}, {"DESCRCONTA", descricao}})
            plano.Campo(campo) = valor;
        if (pergunta) {
            EXPECT_THROW(plano.nClientDataSet.Post(), EnField);
            EXPECT_TRUE(respostas->Perguntas.join('|').contains("O número 20 está reservado para Ana"));
        } else {
            plano.nClientDataSet.Post();
            EXPECT_EQ(respostas->Perguntas, QStringList());
            // Frees the number for the next round, which tries 20 again under another name.
            plano.nClientDataSet.Delete();
        }
    }

    // The next number is proposed beyond those, which a group may have for several companies.
    InsertRegistro("GRUPESSOA", "CODIGOGRUPESSOA", {1});
    // This number reaches company 1 only through the group that its chart settings name in the
    // next statement.
    InsertRegistro("GRUPESSOACONTACTB", "CODIGOGRUPESSOA, CODIGOPESSOA, CONTACTBCLI", {1, 7, 21});
    Executar("update or insert into CFGPLANOESPEC (CODIGOEMPRESA, CODIGOGRUPESSOA) values (1, 1)");
    plano.nClientDataSet.Cancel();
    InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA", {1, 19, "4", 2});
    plano.nClientDataSet.Append();
    // The chart goes up to 19, the person's own account is 20 and the group's is 21, so the first
    // number beyond all three is 22.
    EXPECT_EQ(plano.Campo("CONTACTB").AsInteger(), 22);
}

// A new IFRS option starts with the values of the last one, and a changed or deleted functional
// currency warns only if entries already have an amount in it.
TEST_F(Desk, OptionsGoOnFromThoseInForce)
{
    Executar("insert into OPCAOIFRS (CODIGOEMPRESA, DATAOPCAO, QTDMESSICLOOPER, CTRLAATIVIDADE, DATAINIATIVIDADE) "
             "values (1, '2023-01-01', 6, '1', '2023-02-01')");
    const auto ifrs = ExigirDMNovo<TnDMClientDataSet>("TnCtbDMOpcaoIFRS");
    ifrs->nClientDataSetOpen();
    ifrs->nClientDataSet.Append();
    EXPECT_EQ(ifrs->Campo("QTDMESSICLOOPER").AsInteger(), 6);
    EXPECT_TRUE(ifrs->Campo("CTRLAATIVIDADE").AsBoolean());
    EXPECT_EQ(ifrs->Campo("DATAINIATIVIDADE").AsDateTime(), EncodeDate(2023, 2, 1));

    // Balances in the functional currency stay as they were made.
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC) values (1, '2024-01-01', '2024-12-31')");
    for (const int moeda : {3, 4})
        Executar("insert into MOEDA (CODIGOMOEDA, NOMEMOEDA) values (?, ?)", {moeda, QString("Moeda %1").arg(moeda)});
    Executar("insert into OPCAOMOEDAFUNCIONAL (CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL, CODIGOMOEDA) values (1, 1, '2024-01-01', 3)");
    Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA) values (1, 1, '1', 2)");
    Abrir("TnCtbDMOpcaoMoedaFuncional");
    // Returns how many questions there have been so far, not just for this change, because the
    // list isn't cleared in between.
    const auto trocar = [&](int moeda) {
        TnEdicao edicao(Modulo<TnDMClientDataSet>().nClientDataSet);
        Modulo<TnDMClientDataSet>().Campo("CODIGOMOEDA") = moeda;
        edicao.Post();
        return respostas->Perguntas.size();
    };
    EXPECT_EQ(trocar(4), 0);
    Executar("insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBDEB, VALORLCTOCTB, "
             "VALORLCTOMOEDA, TIPOLANCAMENTO) values (1, 1, 1, '2024-05-10', '2024-05-10', 1, 10, 2, 'LN')");
    // The entry of 10/05 has 2 in the currency, and the period from 01/01 has no end, so it falls
    // within. The change before had no entry to warn about.
    EXPECT_EQ(trocar(3), 1);
    respostas->Fila = {"Sim"};
    Modulo<TnDMClientDataSet>().nClientDataSet.Delete();
    EXPECT_TRUE(respostas->Perguntas.last().contains("na moeda anterior")) << "another one may follow";
}

// Transaction 1 has a debit of 70 on 05/05 and no credit. Ctrl+F10 takes it up, and the two
// credits of 30 and 40 to account 2 complete it. With the empty texts they must land on 05/05 like
// the first row.
TEST_F(Desk, ATransactionIsContinuedFromItsFirstFieldAndOnItsDay)
{
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC, UTILLOTE) "
             "values (1, '2024-01-01', '2024-12-31', '0')");
    Executar("insert into OPCAOSPEDCTB (CODIGOEMPRESA, DATAOPCAO, TIPOESCRITURACAO) values (1, '2024-01-01', 1)");
    for (const int conta : {1, 2})
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA) values (1, ?, ?, 'Caixa', 2)",
                 {conta, QString("1.%1").arg(conta)});
    Executar("insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBDEB, VALORLCTOCTB, "
             "TIPOLANCAMENTO, TRANSCTB) values (1, 1, 1, '2024-05-05', '2024-05-05', 1, 70, 'LN', 1)");
    Abrir("TnCtbDMLctoCtb");
    Tecla(Qt::Key_F10, Qt::ControlModifier);
    // Set for the first row only; that the second one has it too shows that the complement is
    // carried over.
    Modulo<TnDMClientDataSet>().Campo("COMPLHIST") = "Luz";
    for (const char *valor : {"30", "40"})
        Preencher({"", "", "", "", "2", "", "", valor});
    EXPECT_EQ(
        Valor("select list(VALORLCTOCTB || ' ' || DATALCTOCTB || ' ' || COMPLHIST) from LCTOCTB where TRANSCTB = 1 and CONTACTBCRED = 2")
            .AsString(),
        "30.00 2024-05-05 Luz,40.00 2024-05-05 Luz")
        << "the next entry repeats what the last one had";
}

// No branch is selected and the standard entry doesn't fix one, so the form has to ask. Standard
// entry 7, branch 1 and the day are typed in this order; a form that skipped the branch would take
// the 1 for something else.
TEST_F(Desk, AStandardEntryOfAnyBranchAsksForItFirst)
{
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC, UTILLOTE) "
             "values (1, '2024-01-01', '2024-12-31', '0')");
    for (const int conta : {1, 2})
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA) values (1, ?, ?, 'Caixa', 2)",
                 {conta, QString("1.%1").arg(conta)});
    Executar("insert into TABLCTOCTBPROGESPEC (CODIGOEMPRESA, CODIGOLCTOPROG, DESCRLCTOPROG) values (1, 7, 'Tarifa')");
    Executar("insert into TABLCTOCTBPROGESPECDET (CODIGOEMPRESA, CODIGOLCTOPROG, SEQUENCIA, TIPOCODIGOESTAB, CONTACTBDEB, CONTACTBCRED, "
             "VALORLCTOCTB) values (1, 7, 1, 1, 1, 2, 50)");
    Selecao().SetParam("CodigoEstab", {});
    Abrir("TnCtbDMLctoCtbProgramado");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Preencher({"7", "1", "10052024"});
    Gravar();
    EXPECT_EQ(Valor("select CODIGOESTAB from LCTOCTB where DATALCTOCTB = '2024-05-10'").AsInteger(), 1);
}

// Opens one registry after another and presses Ctrl+N, which must lead to an insert in each of
// them. They run with little more than the company's exercise set up.
TEST_F(Desk, EveryRegistryOffersANewRecord)
{
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC) values (1, '2024-01-01', '2024-12-31')");
    for (const char *classe : {"LctoCtbProgramado", "LctoProg", "LctoProgDet", "LoteCtb", "OrigemLctoCtb", "ImplSaldoCtb",
                               "OpcaoMoedaFuncional", "OpcaoIFRS", "AtivDiferenc", "AtivDiferencRateio", "RatCentroCusto"}) {
        Abrir(QByteArray("TnCtbDM") + classe);
        Tecla(Qt::Key_N, Qt::ControlModifier);
        EXPECT_EQ(Modulo<TnDMClientDataSet>().nClientDataSet.State(), dsInsert) << classe;
    }
    // Each Abrir closes a window whose new record is still blank, and that must not bring a
    // question.
    EXPECT_EQ(respostas->Perguntas, QStringList());
}

TEST_F(Desk, AYearOfMoreThanTwelveMonthsIsNamedOnce)
{
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC) values (1, '2024-01-01', '2024-12-31')");
    Abrir("TnCtbDMCfgEmpresaCtb");
    TnClientDataSet &ano = Modulo<TnDMClientDataSet>().nClientDataSet;
    const auto gravar = [&](const char *campo, const Variant &valor) {
        TnEdicao edicao(ano);
        ano[campo] = valor;
        edicao.Post();
    };
    gravar("DATAFINALEXERC", EncodeDate(2025, 12, 31));
    EXPECT_EQ(respostas->Perguntas,
              QStringList{"O exercício de 01/01/2024 a 31/12/2025 passa de doze meses, e todos aceitam lançamentos. Confira as datas."});
    // The year is still too long, but its dates aren't touched, so no second warning comes.
    gravar("UTILLOTE", "1");
    // With the start moved to 01/01/2025 the year has twelve months again: its end of 31/12/2025
    // lies before 01/01/2026.
    gravar("DATAINICIALEXERC", EncodeDate(2025, 1, 1));
    EXPECT_EQ(respostas->Perguntas.size(), 1);
}

// Account 41 is related to centre 1 alone, a synthetic one. Centres 2 and 3 lie below it and may
// be used through that relation, while 4 belongs to another branch of the classification.
TEST_F(Desk, SharesThatNoEntryCouldFollowAreRefused)
{
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC, UTILCENTROCUSTO) "
             "values (1, '2024-01-01', '2024-12-31', '1')");
    Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA) values (1, 41, '4.1', 2)");
    for (const auto &[centro, classificacao, tipo] : {std::tuple(1, "1", 1), {2, "1.1", 2}, {3, "1.2", 2}, {4, "2.1", 2}})
        Executar("insert into CENTROCUSTO (CODIGOEMPRESA, CODIGOCENTROCUSTO, CLASSIFCENTROCUSTO, TIPOCENTROCUSTO) values (1, ?, ?, ?)",
                 {centro, classificacao, tipo});
    Executar("insert into PLESPECCENCUSRELAC (CODIGOEMPRESA, CONTACTB, CODIGOCENTROCUSTO) values (1, 41, 1)");
    const auto cotas = ExigirDMNovo<TnDMClientDataSet>("TnCtbDMRatCentroCusto");
    cotas->nClientDataSetOpen();
    const auto gravar = [&](TnEdicao::TnLinha linha, int centro, double percentual) -> std::string {
        try {
            TnEdicao edicao(cotas->nClientDataSet, linha);
            cotas->Campo("CODIGOEMPRESA") = 1;
            cotas->Campo("CONTACTB") = 41;
            cotas->Campo("CODIGOCENTROCUSTO") = centro;
            cotas->Campo("PERCRATEIO") = percentual;
            edicao.Post();
            return {};
        } catch (const EnField &erro) {
            return (erro.Campo + ": " + erro.Message()).toStdString();
        }
    };
    EXPECT_EQ(gravar(TnEdicao::Nova, 2, 60), "");
    // Raises the stored 60 to 80. If the old share were still counted, the sum would be 140 and
    // this would be refused.
    EXPECT_EQ(gravar(TnEdicao::Atual, 2, 80), "");
    EXPECT_EQ(gravar(TnEdicao::Nova, 3, 30), "PERCRATEIO: Os percentuais da conta 41 somariam 110,00 %. Eles não passam de 100 %.");
    // With the 80 already stored, 20 keeps the sum at exactly 100. These two refusals therefore
    // come from the centre and not from the percentage.
    EXPECT_EQ(gravar(TnEdicao::Nova, 1, 20), "CODIGOCENTROCUSTO: O centro de custo precisa ser analítico.");
    EXPECT_EQ(gravar(TnEdicao::Nova, 4, 20),
              "CODIGOCENTROCUSTO: Este centro de custo não está relacionado à conta, nem a um grupo acima dela.");
    EXPECT_EQ(gravar(TnEdicao::Nova, 3, 20), "");

    const auto exercicio = ExigirDMNovo<TnDMClientDataSet>("TnCtbDMCfgEmpresaCtb");
    exercicio->nClientDataSetOpen();
    exercicio->nClientDataSet.Edit();
    // An end before the start of 01/01/2024 is refused outright, unlike a year that is too long,
    // which is stored with a warning.
    exercicio->Campo("DATAFINALEXERC") = EncodeDate(2023, 12, 31);
    EXPECT_THROW(exercicio->nClientDataSet.Post(), EnField);
}

namespace {

/// The program has named its own rights before the desk opens, and keeps them afterwards.
struct DeskRights : BancoDeTeste {
    // Has the hook of the accounting module fill a fresh action list and returns the category of
    // each action with the given name. The size tells how often a right is registered: 0 when it
    // is gone, 2 when it was added twice.
    static QStringList Categorias(const QString &direito)
    {
        TnActionList acoes;
        DireitoUsuario().FOnGerarPrincActionMods.at(npmnCtb)(acoes);
        QStringList categorias;
        for (const auto &acao : acoes.Itens())
            if (acao->Name == direito)
                categorias << acao->Category;
        return categorias;
    }
    // Checks only after the base has torn down: DireitoLctoIgual, which came with the packages,
    // must be gone, while the program's own right remains once. The hooks are cleared last, as
    // they are kept outside the fixture and the checks still need them.
    void TearDown() override
    {
        BancoDeTeste::TearDown();
        EXPECT_EQ(Categorias("DireitoLctoCtb").size(), 1);
        EXPECT_EQ(Categorias("DireitoLctoIgual").size(), 0);
        DireitoUsuario().FOnGerarPrincActionMods.clear();
    }
};

}

// The program registers its rights before the packages open. DireitoLctoCtb must then keep its
// single place under "Direitos Especiais" instead of appearing twice, and DireitoLctoIgual must be
// added beside it.
TEST_F(DeskRights, JoinThoseOfTheProgram)
{
    nDMControleUsuario_U::RegistrarDireitosDeLancamento();
    AbrirPacotes({"realtydict", "gemdesk", "ledgerdesk"});
    EXPECT_EQ(Categorias("DireitoLctoCtb"), QStringList{"Direitos Especiais"});
    EXPECT_EQ(Categorias("DireitoLctoIgual").size(), 1);
}
