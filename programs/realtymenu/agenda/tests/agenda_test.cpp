/*
 * Drives the agenda through its real forms over a test database. One test makes, reopens and
 * concludes an appointment from a note on an interested person. The other books a visit from the
 * property search and follows it from the toolbar's agenda to the contacts of its person. Dialogs
 * are answered by code prepared beforehand, either in NoEditor or in a timer that fires inside the
 * waiting window, so an answer has to be set up before the click that needs it.
 */
#include "nCadastrosDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nPessoaNoForm.h"
#include "nScheduler.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include "realtymenuSMenu_U.h"
#include <QMenu>
#include <QTimer>

namespace {

// Stands in for the person at a parameter dialog: it runs Acao on the editor and returns true, as
// if the dialog had been confirmed.
struct NoEditor : TnRespostas {
    std::function<void(TnpqPowerParam &)> Acao;
    bool SolicitarParametros(TnpqPowerParam &editor, const QString &) override
    {
        // The form is created before Acao, which reads links of its fields, and the validation
        // comes last so that it sees what Acao entered.
        editor.CriarForm();
        Acao(editor);
        editor.ValidarDado();
        return true;
    }
};

class AgendaOfTheProgram : public ComJanelas<PessoaNoForm> {
protected:
    /// What the person does in the next window that waits.
    static void NaJanela(std::function<void(QWidget &)> acao)
    {
        // A timer of zero fires once an event loop runs, here that of the modal window opened by
        // the next action. Call this before that action, which would otherwise wait in the window.
        QTimer::singleShot(0, [acao] {
            // The action may close and destroy the window; the QPointer then becomes null and the
            // check below stays valid.
            const QPointer<QWidget> janela = QApplication::activeModalWidget();
            ASSERT_TRUE(janela);
            ComFoco();
            acao(*janela);
            if (janela && janela->isVisible()) {
                ADD_FAILURE() << "it stayed open: " << Aviso(*janela).toStdString();
                // Ends the modal loop, so that a failed step is reported instead of hanging the
                // test.
                janela->close();
            }
        });
    }
};

}

TEST_F(AgendaOfTheProgram, ANoteOnAnInterestedPersonMakesOpensAndConcludesItsAppointment)
{
    AbrirPacotes({});
    NoEditor pessoa;
    realtymenuSMenu_U::TnMobSMenu menu;
    menu.FormActivate();
    CriarImovel(1, 7);
    CriarPessoa(2, "Bia");
    CriarPessoa(3, "Caio");
    Selecao().SetParam("CodigoEscrit", 1);
    Executar("insert into INTERESSADO (CODIGOINTERESSADO, CODIGOPESSOAFIN, CODIGOUSUARIO, TIPONEGOCIACAOCH) values (1, 2, 0, '1')");
    Executar("insert into INTERESSADOANOTACAO (CODIGOINTERESSADO, SEQ, DATA, CODIGOESCRIT, CODIGOIMOVEL, OBSERVACAO) "
             "values (1, 1, current_date, 1, 7, 'Quer ver')");
    auto &notas = *CriarDM<TnDMClientDataSet>("TnMobDMInteressadoAnotacao");
    ASSERT_TRUE(notas.BuscarRegistro({1, 1}));
    // Queues the choice first, because the action asks its question while it executes.
    const auto clicar = [&](const char *escolha) {
        pessoa.Fila = {escolha};
        notas.Form()->FindAction("actCompromissoAgenda")->Execute();
    };
    notas.CriarForm();

    pessoa.Acao = [](TnpqPowerParam &editor) {
        EXPECT_EQ(TnLinkCampo(editor.Campo("pUsuarios")).Texto(), "ADMINISTRADOR");
        EXPECT_TRUE(TnLinkCampo(editor.Campo("CODIGOIMOVEL")).Texto().contains("XV de Novembro"));
        // Caio exists too, so getting Bia alone shows that the field's restriction narrows the
        // persons to the one interested.
        EXPECT_EQ(
            PegarValorCampo("PESSOAFINANCEIRO t_t", "list(NOME)", TnLinkCampo(editor.Campo("CODIGOPESSOAFIN")).Restricao()).AsString(),
            "Bia");
        editor.Param("pDataInicio") = Date() + 70;
    };
    clicar("Compromisso");
    pessoa.Acao = [](TnpqPowerParam &editor) { editor.Param("pLocal") = "Portaria"; };
    clicar("Compromisso");
    clicar("Concluir");
    // The join goes through SEQAGENDA of the note. One row with both the title and the place
    // entered on the second click shows that the same appointment was reopened.
    EXPECT_EQ(Valor("select A.TITULOTAREFA || '|' || A.LOCALIZACAOTAREFA || '|' || A.CODIGOIMOVEL from AGENDAUSUARIO A "
                    "join INTERESSADOANOTACAO N on N.SEQAGENDA = A.SEQAGENDA")
                  .AsString(),
              "Interessado Bia|Portaria|7");
    EXPECT_EQ(CriarDM<IAgendaUsuario>("TnOrgDMAgendaUsuario")->cxScheduler()->VisibleEvents().at(0).LabelColor, 65535);
    DestruirTodosDM();
    Selecao().LimparSelecao();
}

TEST_F(AgendaOfTheProgram, AVisitFromThePropertySearchIsInTheAgendaOfTheToolbarAndLeadsToItsPerson)
{
    AbrirPacotes({});
    CriarImovel(1, 7);
    CriarPessoa(2, "Bia");
    CriarPessoa(3, "Caio");
    Executar("insert into INTERESSADO (CODIGOINTERESSADO, CODIGOPESSOAFIN, CODIGOUSUARIO, TIPONEGOCIACAOCH) values (1, 2, 0, '1')");
    // Each contact's value is its person's own name, so the list opened at the end tells whose
    // contacts it shows.
    Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) "
             "select CODIGOPESSOAFIN, 1, 1, NOME from PESSOAFINANCEIRO");
    // Its title is longer than an appointment's may be.
    Executar("update TPIMOVEL set DSTPIMOVEL = 'Apartamento de cobertura dupla'");
    Executar("update IMOVEL set TIPOCONSTRUCAO = 0, ESTADODOIMOVEL = 0, REF = 'COB-2024/7'");
    Selecao().SetParam("CodigoEscrit", 1);
    realtymenuSMenu_U::TnMobSMenu menu;
    menu.FormCreate();
    menu.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&menu));
    QCoreApplication::processEvents();

    auto &pesquisa = *CriarDM<TnDMPowerParam>("TnMobDPPesquisaImoveis");
    pesquisa.NaoGravarIniParams = true;
    ShowForm(pesquisa);
    pesquisa.Param("pTpNegociacao") = "1";
    pesquisa.Param("pTipoPessoa") = 3;
    pesquisa.Param("pCodigoPessoaFin") = 2;
    Tecla(Qt::Key_F9);
    NaJanela([](QWidget &) { Tecla(Qt::Key_Return, Qt::ControlModifier); });
    Tecla(Qt::Key_A, Qt::ControlModifier);
    // The first 23 characters end just after "Apartamento", so the comparison does not depend on
    // where the long title is cut. The last number is the length of the visit in minutes.
    EXPECT_EQ(Valor("select left(TITULOTAREFA, 23) || '|' || CODIGOESCRIT || '|' || CODIGOIMOVEL || '|' || TIPOGRUPOPESSOA || '|' || "
                    "CODIGOPESSOAFIN || '|' || LABELCOR || '|' || datediff(minute, DATAHORAINICIO, DATAHORAFIM) from AGENDAUSUARIO")
                  .AsString()
                  .toStdString(),
              "Imóvel: 7 - Apartamento|1|7|3|2|12250516|30");

    menu.activateWindow();
    for (QAction *botao : menu.findChildren<QAction *>())
        if (botao->text() == "Agenda de Compromissos")
            botao->trigger();
    Tecla(Qt::Key_F10, Qt::ShiftModifier); // the new visit is the chosen one
    ASSERT_TRUE(QApplication::activePopupWidget());
    QString contatos;
    // Set up before the key P opens the list. The module opened last is that list, and its rows
    // are gathered before Escape closes it.
    NaJanela([&](QWidget &) {
        TnClientDataSet &linhas = dynamic_cast<TnDMClientDataSet &>(*DMsAbertos().back()).nClientDataSet;
        linhas.ForEach([&] { contatos += linhas["VALOR"].AsString(); });
        Tecla(Qt::Key_Escape);
    });
    QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_P);
    QCoreApplication::processEvents();
    EXPECT_EQ(contatos, "Bia");
    DestruirTodosDM();
    Selecao().LimparSelecao();
}
