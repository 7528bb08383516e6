/*
 * Tests the menu window on a test database, with the real packages. The fixture sets up one
 * application for the suite and clears the shared selection after each test. MenuDeTeste notes the
 * packages that activation asks for and can make a chosen one fail before the real opening is
 * reached. Packages may still be open from an earlier test, so one that needs them closed has to
 * close them itself.
 */
#include "nBecosSemSaida.h"
#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nMenuSemDireitos.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "realtymenuSMenu_U.h"
#include <QApplication>
#include <QLabel>
#include <QStatusBar>
#include <QTemporaryDir>

using namespace realtymenuSMenu_U;

namespace {

struct MenuDeTeste : TnMobSMenu {
    void AbrirPacote(const QString &nome) override
    {
        // Noted before the failure is thrown, so Abertos counts attempts, not successes.
        Abertos << nome;
        if (nome == Falta)
            throw Exception("O pacote \"" + nome + "\" não foi encontrado.");
        TnMobSMenu::AbrirPacote(nome);
    }
    // Index 2 is the panel that PegarNomeEmpresa writes to. It relies on the order in which the
    // labels are found.
    QString Painel() const { return statusBar()->findChildren<QLabel *>().at(2)->text(); }
    QStringList Abertos;
    QString Falta;
};

class Realtymenu : public BancoDeTeste {
protected:
    static void SetUpTestSuite()
    {
        // Static, so that the folder lasts as long as the application, and the variables are set
        // before the application is built and can read them.
        static QTemporaryDir pastas;
        for (const char *pasta : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"})
            qputenv(pasta, pastas.path().toUtf8());
        // QApplication keeps a reference to the count and the pointer to the arguments, so both
        // must live as long as it does.
        static int quantos = 1;
        static char nome[] = "teste", *argumentos[] = {nome, nullptr};
        static QApplication programa(quantos, argumentos);
    }
    void TearDown() override
    {
        Selecao().LimparSelecao();
        BancoDeTeste::TearDown();
    }
};

}

TEST_F(Realtymenu, EachActivationOpensTheFifteenPlugInsInOrder)
{
    const QStringList todos = {"realtydict",    "realtycore", "helpdesk",   "realtydesk", "realtyparties",
                               "realtyaddress", "gemtools",   "rentaldesk", "orgdesk",    "gemdesk",
                               "paydesk",       "currencies", "orgagenda",  "builddesk",  "salesdesk"};
    TnRespostas respostas;
    MenuDeTeste menu;
    menu.FormCreate();
    menu.FormActivate();
    menu.FormActivate();
    // The second activation asks for all fifteen again, yet the list of open packages holds them
    // once.
    EXPECT_EQ(menu.Abertos, todos + todos);
    EXPECT_EQ(PacotesAbertos(), todos);
    EXPECT_TRUE(respostas.Perguntas.isEmpty()) << respostas.Perguntas.join('\n').toStdString();
    EXPECT_EQ(menu.nTimer.interval(), 15 * 60 * 1000);
    EXPECT_TRUE(menu.nTimer.isActive());
}

TEST_F(Realtymenu, APlugInThatFailsIsToldOnceAndTheMenuWorksWithoutIt)
{
    TnRespostas respostas;
    MenuDeTeste menu;
    menu.Falta = "realtyparties";
    menu.FormCreate();
    menu.FormActivate();
    // The failing package is fifth in the order, so the first round stops after 5 attempts and the
    // second brings the count to 10. With the fault removed, a full round of 15 makes 25.
    EXPECT_EQ(menu.Abertos.size(), 5) << "those behind it wait";
    menu.FormActivate();
    EXPECT_EQ(menu.Abertos.size(), 10) << "and are tried again";
    // Two failures, one message: the second round is silent.
    EXPECT_EQ(respostas.Perguntas.size(), 1);
    EXPECT_NE(menu.ProcurarMenuItem("Selecionar Empresa", menu.ProcurarMenuItem("Utilitários")), nullptr);
    menu.Falta.clear();
    menu.FormActivate();
    EXPECT_EQ(menu.Abertos.size(), 25);
}

TEST_F(Realtymenu, EverythingOpensForAUserWithEveryRight)
{
    CriarEscritorio(1, "Aurora");
    ConferirMenuComTodosOsDireitos<TnMobSMenu>({{"CodigoEscrit", 1}}, "TnMobDMInteressado TnZovDMUsuarioRobo");
}

TEST_F(Realtymenu, NothingIsOpenToAUserWithoutRights) { ConferirMenuSemDireitos<TnMobSMenu>(); }

TEST_F(Realtymenu, TheStatusBarNamesTheChosenOffice)
{
    // Person and office share a code, which is how the menu finds the name. Office 8 below is
    // created without a name.
    for (const int codigo : {7, 12345}) {
        Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (?, 'Aurora', '1')", {codigo});
        Executar("insert into ESCRITORIO (CODIGOESCRIT) values (?)", {codigo});
    }
    CriarEscritorio(8);
    MenuDeTeste menu;
    menu.FormCreate();
    // Code 9 has no office at all, "7" is converted from text, and "x" and null both fall back to
    // 0.
    const std::vector<std::pair<Variant, QString>> casos = {{7, "0007 - Aurora"},
                                                            {12345, "12345 - Aurora"},
                                                            {"7", "0007 - Aurora"},
                                                            {8, "Empresa não selecionada"},
                                                            {9, "Empresa não selecionada"},
                                                            {"x", "Empresa não selecionada"},
                                                            {Variant(), "Empresa não selecionada"}};
    for (const auto &[codigo, texto] : casos) {
        SetExternalVar("pCodigoEscrit", codigo);
        menu.ConfigurarVisualMenu();
        EXPECT_EQ(menu.Painel(), texto) << codigo.AsString().toStdString();
    }
}

TEST_F(Realtymenu, ARememberedOfficeCountsWhileItExists)
{
    // Closes in reverse order of opening, reading the list anew at each turn because it shrinks.
    while (!PacotesAbertos().isEmpty())
        FecharPacote(PacotesAbertos().last());
    CriarEscritorio(7);
    MenuDeTeste menu;
    // Stores the code anew at each call, since a refusal clears the selection.
    const auto vale = [&](const Variant &codigo) {
        Selecao().SetParam("CodigoEscrit", codigo);
        return menu.ValidarUltSelecao();
    };
    EXPECT_FALSE(vale(7)) << "nobody can say whether it exists";
    EXPECT_FALSE(Selecao().Tem("CodigoEscrit"));
    menu.FormActivate();
    EXPECT_TRUE(vale(7));
    EXPECT_FALSE(vale(8));
    EXPECT_FALSE(Selecao().Tem("CodigoEscrit"));
    // Null becomes -1, which is refused without a search.
    EXPECT_FALSE(vale(Variant()));
}

TEST_F(Realtymenu, NoVisibleFieldLooksForAListThatThisProgramLacks)
{
    CriarEscritorio(1);
    MenuDeTeste menu;
    menu.FormCreate();
    menu.FormActivate();
    Selecao().SetParam("CodigoEscrit", 1);
    // Compared as one text, so that a failure prints all the dead ends found.
    EXPECT_EQ(BecosSemSaida().join(u'\n').toStdString(), "");
}
