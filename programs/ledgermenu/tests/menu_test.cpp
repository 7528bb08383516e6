/*
 * Tests the ledgermenu window itself: choosing a company and establishment, remembering that
 * choice, telling open windows about it, and showing entries according to rights. The fixture
 * prepares the data and Iniciar starts the menu, or restarts it as a new run would. Dialogs are
 * answered either by a function given to SetMostrador, which fills DMSelecao in code, or by a
 * timer that types into the real modal window. The selection, the user code and the INI are shared
 * state that outlives a menu, so the fixture resets them.
 */
#include "ledgermenuSMenu_U.h"
#include "nAplicacaoDeTeste.h"
#include "nBecosSemSaida.h"
#include "nCadastrosDeTeste.h"
#include "nCampoNaTela.h"
#include "nCripto.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDMSelecao.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFrmVisual.h"
#include "nMenuSemDireitos.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUsuarioLimitado.h"
#include <QApplication>
#include <QLabel>
#include <QPointer>
#include <QStatusBar>
#include <QTabWidget>
#include <QTest>

using namespace ledgermenuSMenu_U;

namespace {

// Starts no menu in SetUp, so a test can first add rows, INI values or packages that the menu
// should find when Iniciar builds it. Company 7 has establishments 1 and 2.
class Ledgermenu : public ComJanelas<BancoDeTeste, QApplication> {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacotes({});
        ConfigurarPrograma();
        CriarINIProduto().Apagar("SelecaoEmpresa", "Chaves");
        CriarEmpresa(7);
        CriarEstabelecimento(7, 2);
        // Has no where clause, so it renames the companies present now; those that a test adds
        // later keep their own names.
        Executar("update EMPRESA set NOMEEMPRESA = 'Aurora'");
    }
    void TearDown() override
    {
        menu.reset();
        // Some tests sign in as another user through this shared connection, and that code would
        // otherwise carry over to the next test.
        nDMConexao.CodigoUsuario = 0;
        Selecao().LimparSelecao();
        BancoDeTeste::TearDown();
    }
    void Iniciar()
    {
        menu.reset();
        // With the selection in memory cleared, whatever the new menu shows as chosen must have
        // been read back from storage.
        Selecao().LimparSelecao();
        menu = std::make_unique<TnZovSMenu>();
        menu->FormCreate();
        menu->FormActivate();
    }
    // Takes the third label found under the status bar, so a label added before it would change
    // what the tests compare.
    QString Painel() const { return menu->statusBar()->findChildren<QLabel *>().at(2)->text(); }
    /// The refusal of a choice; empty when it was taken.
    static QString Escolher(const Variant &empresa, const Variant &estab, const QStringList &chaves = {"CODIGOEMPRESA", "CODIGOESTAB"})
    {
        QString recusa;
        // Runs inside ShowSelecionar in place of the window. Only EnField is turned into text, and
        // the form is destroyed after a refusal as well as after success.
        SetMostrador([&](TnDM &) {
            DMSelecao().Campo("CodigoEmpresa") = empresa;
            DMSelecao().Campo("CodigoEstab") = estab;
            try {
                DMSelecao().Confirmar();
            } catch (const EnField &erro) {
                // The field name is put in upper case so that tests can compare it however the
                // field was declared.
                recusa = erro.Campo.toUpper() + ": " + erro.Message();
            }
            DMSelecao().DestruirForm();
        });
        DMSelecao().ShowSelecionar(chaves);
        return recusa;
    }

    TnRespostas respostas;
    std::unique_ptr<TnZovSMenu> menu;
};

}

TEST_F(Ledgermenu, ACompanyIsChosenByKeyboardAndRememberedApartFromTheOffice)
{
    // Stands for another program's choice, kept under a different section than SelecaoEmpresa. The
    // last line checks that choosing a company here has not overwritten it.
    CriarINIProduto().Gravar("Selecao", "Chaves", "CodigoEscrit");
    Iniciar();
    EXPECT_EQ(respostas.Perguntas.join('\n'), "") << "every plug-in opens";
    EXPECT_EQ(Painel(), "Nenhuma empresa selecionada!");
    // Must be armed before F7 is pressed: the key opens a modal window and does not return until
    // it closes, so the typing has to come from within its event loop.
    QTimer::singleShot(50, [] {
        QWidget *janela = QApplication::activeModalWidget();
        for (const char *codigo : {"7", "2"}) {
            // The focus is looked up again for every key because Return moves it on: 7 goes to the
            // company, 2 to the establishment, and the last Return should close the window.
            QTest::keyClicks(janela->focusWidget(), codigo);
            QTest::keyClick(janela->focusWidget(), Qt::Key_Return);
        }
        EXPECT_FALSE(janela->isVisible());
        // If the choice was not accepted, this ends the modal loop so that the test fails instead
        // of hanging.
        janela->close();
    });
    QTest::keyClick(menu.get(), Qt::Key_F7);
    // The first pass checks the menu where the choice was made; Iniciar at its end restarts, so
    // the second pass sees only what was remembered.
    for (const char *quando : {"now", "in the next run"}) {
        EXPECT_EQ(Painel(), "Aurora - 0007   Filial 2") << quando;
        // The patterns expand to names such as gCodigoEmpresa, pCodigoEmpresa_Pad and
        // gCodigoEmpresaAtiva, which must agree with one another.
        for (const char *nome : {"g%1", "p%1", "p%1_Pad", "g%1Ativa"}) {
            EXPECT_EQ(ExternalVar(QString(nome).arg("CodigoEmpresa")), "7") << nome;
            EXPECT_EQ(ExternalVar(QString(nome).arg("CodigoEstab")), "2") << nome;
        }
        Iniciar();
    }
    EXPECT_EQ(CriarINIProduto().Ler("Selecao", "Chaves"), "CodigoEscrit");
}

TEST_F(Ledgermenu, OnlyWhatExistsAndIsTheUsersCanBeChosen)
{
    Executar("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (8, 'Nova')");
    Iniciar();
    EXPECT_EQ(Escolher({}, 1), "CODIGOEMPRESA: O campo Empresa é obrigatório");
    // Company 7 has establishments, so one is demanded even when only the company was asked for.
    // Company 8 has none and passes in that case, but not when the establishment is among the
    // keys.
    EXPECT_EQ(Escolher(7, {}, {"CodigoEmpresa"}), "CODIGOESTAB: O campo Filial é obrigatório");
    EXPECT_EQ(Escolher(8, {}), "CODIGOESTAB: O campo Filial é obrigatório");
    EXPECT_EQ(Escolher(8, {}, {"CodigoEmpresa"}), "") << "so that it can get its first establishment";
    EXPECT_TRUE(Escolher(9, 1).startsWith("CODIGOEMPRESA"));
    EXPECT_TRUE(Escolher(7, 3).startsWith("CODIGOESTAB"));
    EXPECT_EQ(Escolher(7, 1), "");

    // This user's filter admits only establishment 2, so 7/1, accepted just above, is now refused
    // while 7/2 passes.
    Executar(
        "insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, FILTROEMPRESA) values (5, 'ANA', 'Ana', 'x', ?)",
        {Cripto("CodigoEstab = 2", 1, "5")});
    nDMConexao.CodigoUsuario = 5;
    Iniciar();
    EXPECT_EQ(Painel(), "Nenhuma empresa selecionada!") << "what the user before her had chosen";
    EXPECT_TRUE(Escolher(7, 1).contains("não está liberada"));
    EXPECT_EQ(Escolher(7, 2), "");
}

TEST_F(Ledgermenu, ACompanysOnlyEstablishmentNeedntBeTyped)
{
    CriarEmpresa(8);
    Iniciar();
    EXPECT_EQ(Escolher(7, 2), "");
    SetMostrador([](TnDM &) {
        // The order matters, as each step starts from the last one. Company 8 fills in its only
        // establishment, 1; going to 7 keeps 1, which exists there too; 9 does not exist and
        // empties the field; back at 7 it stays empty, because two establishments are possible.
        for (const auto &[empresa, filial] : {std::pair(8, "1"), {7, "1"}, {9, ""}, {7, ""}}) {
            DMSelecao().Campo("CodigoEmpresa") = empresa;
            EXPECT_EQ(DMSelecao().Campo("CodigoEstab").AsString(), filial) << empresa;
        }
        DMSelecao().DestruirForm();
    });
    DMSelecao().ShowSelecionar({"CODIGOEMPRESA", "CODIGOESTAB"});
}

TEST_F(Ledgermenu, AWindowIsToldOnlyOfAChoiceThatItUses)
{
    CriarEmpresa(8);
    Iniciar();
    const QString inicio = "DataLctoCtb_MAIORIGUAL", fim = "DataLctoCtb_MENORIGUAL";
    for (const auto &[nome, valor] : {std::pair<QString, Variant>("CodigoEmpresa", 7),
                                      {"CodigoEstab", 1},
                                      {inicio, EncodeDate(2024, 1, 1)},
                                      {fim, EncodeDate(2024, 1, 31)}})
        Selecao().SetParam(nome, valor);
    auto &balancete = dynamic_cast<TnDMPowerParamGrid &>(ExigirDM("TnCtbDPBalancete"));
    ShowForm(balancete);
    // The row is a marker: it disappears if the window's data is emptied, which shows whether the
    // window reacted to a choice.
    balancete.nClientDataSet.Append();
    balancete.nClientDataSet.Post();
    ShowForm(ExigirDM("TnOrgDPConsultaGeral"));
    // QPointer turns null when the widget is destroyed, so it tells whether the query window
    // rebuilt its page.
    const QPointer<QWidget> consulta = menu->FormAtivo()->findChild<QTabWidget *>()->currentWidget();
    ASSERT_TRUE(consulta);

    const auto escolher = [&](const QString &campo, const Variant &valor) {
        SetMostrador([&](TnDM &) {
            DMSelecao().Campo(campo) = valor;
            DMSelecao().Confirmar();
            DMSelecao().DestruirForm();
        });
        Selecao().ShowSelecionar({"CodigoEmpresa", "CodigoEstab", inicio, fim});
        EXPECT_EQ(Selecao().Param(campo), valor);
    };
    SetMostrador([&](TnDM &) {
        // The period ends on 31 January, so a start of 1 February must be refused.
        DMSelecao().Campo(inicio) = EncodeDate(2024, 2, 1);
        EXPECT_THROW(DMSelecao().Confirmar(), EnField) << "it would end before it begins, and every window be empty";
        DMSelecao().DestruirForm();
    });
    Selecao().ShowSelecionar({"CodigoEmpresa", "CodigoEstab", inicio, fim});
    escolher(fim, EncodeDate(2024, 2, 29)); // the period of the entries, which neither has
    EXPECT_EQ(balancete.nClientDataSet.RecordCount(), 1);
    EXPECT_TRUE(consulta);
    // Another establishment of the same company leaves the row in place; the change of company
    // below removes it.
    escolher("CodigoEstab", 2);
    EXPECT_EQ(balancete.nClientDataSet.RecordCount(), 1);
    escolher("CodigoEmpresa", 8);
    EXPECT_TRUE(balancete.nClientDataSet.IsEmpty());
    EXPECT_FALSE(consulta) << "it begins again with the other company";
}

TEST_F(Ledgermenu, AClassOfSeveralModulesStandsInTheMenuOnceAndUnderTheRightsOfEach)
{
    TnPacote pacote("teste");
    // Three declarations for one class: one hidden by CriarMenu, one for npmnFis and one shared by
    // two modules. Only a single visible action may result, and it stands under the last category.
    const QString menus = "TipoObjeto = 1\n"
                          "[[Menus]]\nModulo = 'npmnZov'\nCategory = 'Oculto'\nCaption = 'Prova'\nCriarMenu = false\n"
                          "[[Menus]]\nModulo = 'npmnFis'\nCategory = 'Fiscal de Prova'\nCaption = 'Prova'\n"
                          "[[Menus]]\nModulo = 'npmnCtb;npmnCtr'\nCategory = 'Contábil de Prova'\nCaption = 'Prova'\n";
    pacote.Registrar({"TnDMProva", TnDeclaracao::Ler("TnDMProva", menus), FabricarDM<TnDMClientDataSet>});
    Iniciar();
    ASSERT_NE(menu->ProcurarMenuItem("Contábil de Prova"), nullptr);
    EXPECT_EQ(
        std::ranges::count_if(MenuActions().Itens(), [](const auto &acao) { return acao->Name == "actTnDMProva" && acao->CriarMenu; }), 1);

    EntrarSemDireitos({"actTnDMProva"});
    Iniciar();
    EXPECT_EQ(menu->ProcurarMenuItem("Contábil de Prova"), nullptr);
}

TEST_F(Ledgermenu, EverythingOpensForAUserWithEveryRight)
{
    std::map<QString, Variant> escolha{{"CodigoEmpresa", 7}, {"CodigoEstab", 1}};
    for (const QString modulo : {"Ctb", "Fis", "Ctr"}) {
        escolha["DataLcto" + modulo + "_MAIORIGUAL"] = EncodeDate(2024, 1, 1);
        escolha["DataLcto" + modulo + "_MENORIGUAL"] = EncodeDate(2024, 1, 31);
    }
    ConferirMenuComTodosOsDireitos<TnZovSMenu>(
        escolha, "TnMobDMInteressado TnZovDMUsuarioRobo TnZovDMEmpresa TnZovDPExcluirEmpresa TnZovDMOpcaoSistema");
}

TEST_F(Ledgermenu, NothingIsOpenToAUserWithoutRights) { ConferirMenuSemDireitos<TnZovSMenu>(); }

TEST_F(Ledgermenu, NoTwoEntriesShareARight)
{
    Iniciar();
    std::map<int64_t, QString> donos;
    // try_emplace keeps the first owner of a code and returns it, so a second entry with the same
    // code fails the comparison and the message names both.
    for (const auto &acao : MenuActions().Itens())
        EXPECT_EQ(donos.try_emplace(acao->CodigoObjeto(), acao->Name).first->second, acao->Name);
}

TEST_F(Ledgermenu, TheRealEstateProductKeepsItsChoiceOfOffice)
{
    // Undoes the configuration made in SetUp, so the selection text is judged without ledgermenu's
    // settings.
    Programa() = {};
    AbrirPacotes({"realtydict", "realtycore", "gemtools"});
    EXPECT_EQ(DMSelecao().TextoSelecao(), "");
}

TEST_F(Ledgermenu, TaxDebitsOpenFromTheMenuOnceAPeriodIsChosen)
{
    Iniciar();
    Selecao().SetParam("CodigoEmpresa", 7);
    Selecao().SetParam("CodigoEstab", 1);
    QTimer::singleShot(50, [] {
        QWidget *janela = QApplication::activeModalWidget();
        // Company and establishment are already set, so only the start date is typed, and only
        // when its field is empty and has the focus. Three Returns at most, then close, keep a
        // stuck window from blocking Execute below.
        for (int campos = 3; campos > 0 && janela->isVisible(); --campos) {
            if (DMSelecao().Campo("DataLctoCtr_MAIORIGUAL").IsNull() && CampoComFoco() == &DMSelecao().Campo("DataLctoCtr_MAIORIGUAL"))
                QTest::keyClicks(janela->focusWidget(), "01012024");
            QTest::keyClick(janela->focusWidget(), Qt::Key_Return);
        }
        janela->close();
    });
    MainAction("actTnCtrDMDebitoFederal")->Execute();
    EXPECT_EQ(Selecao().Param("DataLctoCtr_MAIORIGUAL"), Variant(EncodeDate(2024, 1, 1)));
    const TnDM *debitos = FindGlobalDataModule("TnCtrDMDebitoFederal");
    EXPECT_TRUE(debitos && debitos->Form());
}

TEST_F(Ledgermenu, TheScreensOfWorkAreasOpenFromTheMenuAndTheirHelpersDoNot)
{
    Iniciar();
    // Walks down one caption at a time from the work areas menu; a missing step yields null and
    // stays null to the end.
    const auto item = [this](const QStringList &caminho) {
        QAction *acao = menu->ProcurarMenuItem("Áreas de Trabalho");
        for (const QString &caption : caminho)
            acao = acao ? menu->ProcurarMenuItem(caption, acao) : nullptr;
        return acao;
    };
    for (const auto &[caminho, classe] : {std::pair{QStringList{"Conexões", "Vyk"}, "TnZovDPWizardConexoes"},
                                          {{"Pavu", "Obrigações"}, "TnDPPainelPavu"},
                                          {{"Pavu", "Configurações", "Integração Vyk"}, "TnZovDMOpcaoSistemaVyk"}}) {
        ASSERT_NE(item(caminho), nullptr) << classe;
        item(caminho)->trigger();
        const TnDM *aberto = FindGlobalDataModule(classe);
        EXPECT_TRUE(aberto && aberto->Form()) << classe;
    }
    // The loop above has already reached an entry under the same submenu, so null here means that
    // this entry itself is absent.
    EXPECT_EQ(item({"Pavu", "Configurações", "Estab Certificado Digital"}), nullptr);
    EXPECT_EQ(respostas.Perguntas, QStringList());
}

TEST_F(Ledgermenu, NoVisibleFieldLooksForAListThatThisProgramLacks)
{
    Iniciar();
    ASSERT_EQ(Escolher(7, 2), "");
    // Joined by line breaks, so a failure lists every field found.
    EXPECT_EQ(BecosSemSaida().join(u'\n').toStdString(), "");
}
