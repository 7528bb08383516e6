/*
 * Drives the forms for users, groups, companies and report sequences mainly by key presses, then
 * checks the outcome in the modules, the database, the log or a file. The fixture holds one data
 * module and the form shown on it; Abrir replaces both, so a test walks from form to form while
 * the database carries the data along. The first test creates a user, a group and their link in
 * that order, since the login after them relies on all three. The others follow how rights spread
 * from a module to its entries, and a sequence file that is written and then renamed.
 */
#include "nPessoaNoForm.h"
#include "nArvoreMenu.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nLogin.h"
#include "nPrograma.h"
#include "nProjeto.h"
#include "nUtilArquivo.h"
#include "nZovDMGrupoUsuario_U.h"
#include <QLabel>
#include <QToolBar>

using nZovDMGrupoUsuario_U::TnZovDMGrupoUsuario;

namespace {

class AdministracaoPeloTeclado : public PessoaNoForm {
protected:
    void SetUp() override
    {
        PessoaNoForm::SetUp();
        Programa() = {.Produto = 0, .Modulo = npmnZov};
        AbrirPacotes({"realtydict", "gemtools", "gemdesk"});
    }
    void TearDown() override
    {
        // The form goes before the module it was built on, and both go before the base class
        // clears up. The user code returns to 0 because a test may have logged in as somebody
        // else.
        form.reset();
        modulo.reset();
        nDMConexao.CodigoUsuario = 0;
        PessoaNoForm::TearDown();
    }
    void Abrir(const char *classe)
    {
        form.reset();
        modulo = ExigirDMNovo(classe);
        form = Mostrar<TnFrmVisual>(*modulo);
    }
    static void Control(Qt::Key tecla) { Tecla(tecla, Qt::ControlModifier); }

    // Declared ahead of programa, which is given both, so they exist before it and outlast it. Six
    // characters hold the five letters and the closing zero.
    char nome[6] = "teste", *argumentos[2] = {nome, nullptr};
    int quantos = 1;
    TnAplicacao programa{quantos, argumentos};
    TnRespostas respostas;
    TnDMPtr<> modulo;
    std::unique_ptr<TnFrmVisual> form;
};

}

TEST_F(AdministracaoPeloTeclado, AColleagueWhoMayOnlyReadCompaniesIsRefusedAChangeAndStandsInTheLog)
{
    CriarEmpresa();
    Abrir("TnZovDMUsuario");
    Control(Qt::Key_N);
    for (const char *texto : {"ana", "Ana Lima", "s3gredo", "s3gredo", "", "", "", "", "", "", "ana@example.org"})
        Digitar(texto);
    Control(Qt::Key_S);

    Abrir("TnZovDMGrupoUsuario");
    const auto *barra = form->findChild<QToolBar *>();
    EXPECT_TRUE(qobject_cast<QLabel *>(barra->widgetForAction(barra->actions().back()))) << "the row's state stands behind all buttons";
    Digitar("Leitores");
    Tecla(Qt::Key_N);
    Tecla(Qt::Key_Asterisk); // opens all levels
    const auto &arvore = dynamic_cast<TnArvoreMenu &>(*ComFoco());
    // Steps down until the company entry is current. Lines without an action yield null and are
    // passed over, and the limit of 500 turns a missing entry into failed expectations instead of
    // an endless loop.
    for (int passo = 0; passo < 500; ++passo, Tecla(Qt::Key_Down))
        if (const TnAction *acao = TnArvoreMenu::Acao(arvore.currentItem()); acao && acao->Classe == "TnZovDMEmpresa")
            break;
    for (const Qt::Key tecla : {Qt::Key_E, Qt::Key_A})
        Tecla(tecla);
    // E was pressed before A, yet Atualização comes first: the text doesn't follow the order of
    // the keys.
    EXPECT_EQ(arvore.currentItem()->text(1), "Atualização, Exclusão");
    Tecla(Qt::Key_L);
    Control(Qt::Key_S);

    Abrir("TnZovDMUsuarioGrupoUsu");
    Letras("leit"); // the group above the list is taken over, and the keys lead on from there
    Control(Qt::Key_N);
    Digitar("lima");
    Control(Qt::Key_S);
    // An ASSERT, because a question from one of the forms hints at a record that wasn't saved, and
    // the login below needs them all.
    ASSERT_EQ(respostas.Perguntas, QStringList());

    EntrarNoSistema("ana", "s3gredo");
    EXPECT_FALSE(UsuarioPode(*ExigirDMNovo("TnZovDMUsuario"), ndLer));
    Abrir("TnZovDMEmpresa");
    Tecla(Qt::Key_F2);
    Tecla(Qt::Key_Tab);
    Digitar("X");
    Control(Qt::Key_S);
    // Read from the table itself, since the form could still show the typed X.
    EXPECT_EQ(Valor("select NOMEEMPRESA from EMPRESA"), "Aurora");

    // The group of ana was given nothing for the log, so user 0 opens it.
    nDMConexao.CodigoUsuario = 0;
    Abrir("TnZovDPConsultaLog");
    Tecla(Qt::Key_F9);
    Control(Qt::Key_End);
    const TnClientDataSet &log = dynamic_cast<TnDMPowerParamGrid &>(*modulo).nClientDataSet;
    EXPECT_EQ(log["Usuario"].AsString() + ' ' + log["NomeObj"].AsString(), "ANA TnZovDMEmpresa");
}

TEST_F(AdministracaoPeloTeclado, AWholeModuleGivesNoRightToGiveRightsAndReadingLeavesOnesOwnPassword)
{
    Abrir("TnZovDMGrupoUsuario");
    const auto direito = [&](const QString &classe) {
        return dynamic_cast<TnZovDMGrupoUsuario &>(*modulo).Direitos().Direito({.Name = "act" + classe});
    };
    Digitar("Folha");
    for (const Qt::Key tecla : {Qt::Key_T, Qt::Key_I}) {
        Tecla(tecla);
        EXPECT_EQ(direito("TnZovDMEmpresa") | ndIncluir, ndTotal);
        for (const char *classe : {"TnZovDMGrupoUsuario", "TnZovDMUsuarioGrupoUsu", "TnZovDMUsuario", "TnZovDPConsultaLog"})
            EXPECT_EQ(direito(classe), ndNaoInformado) << classe;
    }
    Tecla(Qt::Key_L);
    // Reading for the module isn't one value for every entry: here it is ndLer, for the deletion
    // of companies ndNenhum, and for one's own password ndTotal.
    EXPECT_EQ(direito("TnZovDMGrupoUsuario"), ndLer);
    EXPECT_EQ(direito("TnZovDPExcluirEmpresa"), ndNenhum);
    EXPECT_EQ(direito("TnZovDPAlterarSenhaUsuario"), ndTotal);

    Tecla(Qt::Key_Asterisk);
    const auto &arvore = dynamic_cast<TnArvoreMenu &>(*ComFoco());
    for (int passo = 0; passo < 500; ++passo, Tecla(Qt::Key_Down))
        if (const TnAction *acao = TnArvoreMenu::Acao(arvore.currentItem()); acao && acao->Classe == "TnZovDMGrupoUsuario")
            break;
    Tecla(Qt::Key_T);
    EXPECT_EQ(direito("TnZovDMGrupoUsuario"), ndTotal) << "who means it chooses it";
    Tecla(Qt::Key_Home);
    for (const Qt::Key tecla : {Qt::Key_T, Qt::Key_E})
        Tecla(tecla);
    // The entry had ndTotal by its own choice. T on the module leaves that alone and E takes
    // deletion away, so ndIncluir and ndAlterar remain.
    EXPECT_EQ(direito("TnZovDMGrupoUsuario"), ndIncluir | ndAlterar) << "what is taken from the module is taken from it too";
    EXPECT_EQ(direito("TnZovDMUsuario"), ndLer);
}

TEST_F(AdministracaoPeloTeclado, ASequenceIsComposedAndOpenedAgain)
{
    const QTemporaryDir sequencias;
    // Written before the form opens, so that the sequences land in a folder that vanishes with the
    // test.
    CriarINIProduto().Gravar("PowerCaminhos", "UsuRelatorioSeq", sequencias.path());
    Abrir("TnDPGeradorSeqRelatorio");
    Control(Qt::Key_N);
    for (const char *texto : {"3", "Fech", "Mensal Final"})
        Digitar(texto);
    // The answer has to be queued before Ctrl+I, which brings up the question.
    respostas.Fila = {"nZovRRLog"};
    Control(Qt::Key_I);
    Tecla(Qt::Key_Tab);
    Tecla(Qt::Key_Right);
    Letras("N"); // only Space ticks
    Tecla(Qt::Key_Space);
    Control(Qt::Key_S);
    EXPECT_EQ(LerArquivo(sequencias.filePath("nZov/3 Fech Mensal Final.nrs")), "nZovRRLog=pDataHoraInicial\n");

    Abrir("TnDPGeradorSeqRelatorio");
    Tecla(Qt::Key_Down);
    Tecla(Qt::Key_Return);
    Letras("4");
    Control(Qt::Key_S);
    // Finding a single file proves the renaming: after a mere copy the one numbered 3 would be
    // listed as well.
    EXPECT_EQ(FindFileInDir(sequencias.path(), "*", true), QStringList{sequencias.filePath("nZov/4 Fech Mensal Final.nrs")});
}
