/*
 * Tests the project workspace, where people of the customer and of the reseller start and conclude
 * the items of a project kept at the central. Comecar logs in and opens the window; a test then
 * uses keys, buttons or the module itself and reads the outcome from the central. Changes of
 * status are written in the background, so Esperar has to come before any look at the tables or
 * colours. Further tests cover the login, observations, the conclusion of a project, the counting
 * of time and the reports. The canned answers are used up in the order in which the dialogs
 * appear, so the sequence of the steps matters.
 */
#include "nSuporteDeTeste.h"
#include "nCatOrdemServico.h"
#include "nTransacao.h"
#include "nVKDDPProjeto_U.h"
#include "nVKDSFuncoes_U.h"
#include <QPushButton>
#include <QScrollArea>
#include <QScrollBar>
#include <QToolBar>

using namespace nVKDDPProjeto_U;

namespace {

// An answer fills a dialog with one "field=value" per line. N in pTipoUsuario asks to enter on the
// reseller's side, with the password ComCentral stored for Rui.
const QString Classe = "TnVKDDPProjeto", ComoRui = "pTipoUsuario=N\npUsuario=RUI\npSenha=segredo";

/// Project 1 has a title, two items of the customer below it, and one of the reseller. Project 2 is another customer's.
struct Projeto : ComCentral {
    void SetUp() override
    {
        ComCentral::SetUp();
        NaCentral("insert into ORDEMSERVICO (NUMEROOS, RESUMOOS) values (50, 'Implantar')");
        // The customer is 6 + codigo: project 1 belongs to the office, customer 7, and project 2
        // to customer 8. Each hangs on an item of order 50 whose status 0 keeps it open.
        for (const int codigo : {1, 2}) {
            InsertRegistro("PROJETO", "CODIGOPROJETO, DESCRPROJETO, CODIGOCLIENTE, CODIGOREVENDA, INICIOPROJETO",
                           {codigo, "Implantação", 6 + codigo, 3, EncodeDate(2024, 3, 1)}, central);
            InsertRegistro("ORDEMSERVICOITEM", "NUMEROOS, NUMEROOSITEM, CODIGOPROJETO, STATUS, CODIGOUSUARIODESTINO",
                           {50, codigo, codigo, 0, 5}, central);
        }
        const std::tuple<const char *, const char *, const char *> itens[] = {
            {"01.02", "Cadastros", "C"}, {"01.02.01", "Pessoas", "C"}, {"01.02.02", "Imóveis", "C"}, {"01.03", "Instalar", "N"}};
        // The position gives the code, so 1 is the title Cadastros, 2 Pessoas, 3 Imóveis and 4
        // Instalar. All of them start as P with an estimate of 20 minutes, and the tests name them
        // by these codes.
        for (int codigo = 1; const auto &[classificacao, descricao, lado] : itens) {
            InsertRegistro("PROJETOITEM",
                           "CODIGOPROJETO, CODIGOITEMPROJETO, TIPOPROJETO, CLASSIFPROJETO, DESCRITEMPROJETO, RESPONSAVELPROJETO, "
                           "SITUACAOPROJETO, TEMPOESTIMADO, CODIGOSERVICOMODULO",
                           {1, codigo, codigo == 1 ? 1 : 2, classificacao, descricao, lado, "P", 20, 4}, central);
            ++codigo;
        }
    }
    // The answer must be queued before Abrir, because the module asks for the login while it
    // opens. An empty login accepts the dialog as it stands and enters as Ana. The final Dito
    // throws away what was said so far.
    void Comecar(const QString &login = {})
    {
        respostas->Fila = {login};
        projeto = Abrir<TnVKDDPProjeto>(Classe);
        Ativar(Janela());
        Dito();
    }
    // The workspace is a window of its own, reached through the widget of item 1, which therefore
    // has to exist.
    QWidget &Janela() const { return *janela->findChild<QWidget *>("item1")->window(); }
    template <class T = QPushButton> T &Parte(int item, const char *nome) const
    {
        return *janela->findChild<QWidget *>(QString("item%1").arg(item))->findChild<T *>(nome);
    }
    QColor Cor(int item) const { return Parte<QFrame>(item, "situacao").palette().color(QPalette::Window); }
    // The item has to be in the list, since the result of the search is not checked.
    TnItemProjeto &Item(int codigo) const { return *std::ranges::find(projeto->Itens, codigo, &TnItemProjeto::CODIGOITEMPROJETO); }
    // Lets events run until no item is waiting for its status to be written, for 20 seconds at
    // most.
    void Esperar() const
    {
        EXPECT_TRUE(QTest::qWaitFor([&] { return std::ranges::none_of(projeto->Itens, &TnItemProjeto::SetandoSituacao); }, 20'000));
    }
    // A status letter per item, followed by the user if there is one: "P|I10001|P|P" says that Ana
    // has started item 2.
    std::string Situacoes()
    {
        return DaCentral("select SITUACAOPROJETO || coalesce(CODIGOUSUARIOITEM, '') from PROJETOITEM order by CODIGOITEMPROJETO");
    }

    // Belongs to the application and not to the fixture. It no longer holds once the workspace is
    // closed.
    TnVKDDPProjeto *projeto = nullptr;
};

}

TEST_F(Projeto, ACustomerWorksThroughTheItemsByKeyboard)
{
    respostas.reset();
    // Scheduled before Abrir, which does not return while the login dialog is open.
    NaJanela([](QWidget &) {
        ComFoco();
        Tecla(Qt::Key_Return, Qt::ControlModifier);
    });
    projeto = Abrir<TnVKDDPProjeto>(Classe);
    // In order: the users to be trained, then No and Yes to the two questions whether the running
    // item is to be concluded.
    respostas.emplace().Fila = {"BRUNO\nCARLA", "Não", "Sim"};
    Ativar(Janela());
    EXPECT_LE(janela->frameGeometry().right(), Janela().frameGeometry().left());
    QStringList contagem;
    // The handler in place is copied before it is replaced, and still gets each text, so the
    // display goes on working while the test collects them.
    projeto->AoContarUsuarios = [&, mostrar = projeto->AoContarUsuarios](const QString &texto) { mostrar(contagem.emplace_back(texto)); };
    Tecla(Qt::Key_U, Qt::ControlModifier);
    EXPECT_EQ(contagem.join(' '), "0 1/2 2/2 2");
    Tecla(Qt::Key_Space);
    Esperar();
    EXPECT_EQ(Situacoes(), "P|I10001|P|P");
    // Red is the item in progress, yellow one that is pending and blue the pending one that is the
    // reseller's task.
    EXPECT_EQ((QList{Cor(2), Cor(3), Cor(4)}), (QList<QColor>{Qt::red, Qt::yellow, Qt::blue}));
    Tecla(Qt::Key_Tab);
    Tecla(Qt::Key_Tab);
    Tecla(Qt::Key_Return);
    // Starting Imóveis while Pessoas runs asks whether to conclude Pessoas. After the No nothing
    // has changed; the second Return gets the Yes and does both.
    EXPECT_EQ(Item(3).SITUACAOPROJETO, 'P');
    Tecla(Qt::Key_Return);
    Esperar();
    EXPECT_THAT(Dito(), testing::EndsWith("O item \"Pessoas\" esta iniciada, concluir?"));
    EXPECT_EQ(Situacoes(), "P|C10001|I10001|P");
    // The office's Bruno and Carla were unknown to the central and got the new codes 10003 and
    // 10004. Code 10002 is the Bruno of the other customer.
    EXPECT_EQ(DaCentral("select CODIGOITEMPROJETO, CODIGOUSUARIOITEM from PROJETOITEMUSUARIO order by 1, 2"),
              "2,10003|2,10004|3,10003|3,10004");
    Tecla(Qt::Key_F, Qt::ControlModifier);
    // Items 1 and 3 are the title and the one in progress.
    for (const int item : {1, 2, 3, 4})
        EXPECT_EQ(Parte(item, "Mais").isVisible(), item % 2 == 1) << item;

    // The first answer hides the window on Escape. The others serve three attempts to close the
    // main window: one cancelled at once, one cancelled in the dialog for the subitem, and one
    // that concludes item 3 and creates item 5.
    respostas->Fila = {"Não Apenas Ocultar", "Cancelar", "Concluir e Criar Novo Subitem", "Cancelar", "Concluir e Criar Novo Subitem",
                       "pDescricao=Resto"};
    Tecla(Qt::Key_Escape);
    EXPECT_TRUE(Janela().isHidden() && janela->findChild<QToolBar *>("SituacaoProjeto")->isVisible());
    EXPECT_FALSE(janela->close());
    EXPECT_FALSE(janela->close());
    EXPECT_TRUE(janela->close());
    EXPECT_EQ(Situacoes(), "P|C10001|C10001|P|P");
}

TEST_F(Projeto, TheSecondToStartAnItemWritesNothingAndSeesWhoWasFirst)
{
    Comecar();
    // Set directly, which spares the test the dialog for choosing users.
    projeto->FUsuariosSelecionados = {10001};
    // Rui starts the item at the central while the workspace still shows it as pending.
    NaCentral("update PROJETOITEM set SITUACAOPROJETO = 'I', CODIGOUSUARIOITEM = 5 where CODIGOITEMPROJETO = 2");
    Parte(2, "Ini").click();
    // Queued behind the start. As that one is refused, this must not write anything either.
    Parte(2, "Con").click();
    Esperar();
    EXPECT_THAT(
        Dito(),
        HasSubstr("Alterando situação:\r\nEste item foi alterado por outro usuário:\r\nSituação: Iniciado\r\nUsuário: 5 RUI\r\nData: "));
    // Rui's I5 stands, and the empty second part shows that no trained user was recorded.
    EXPECT_EQ(Situacoes() + DaCentral("select * from PROJETOITEMUSUARIO"), "P|I5|P|P");
    // Black is an item that somebody else has in progress.
    EXPECT_EQ(Cor(2), QColor(Qt::black));
    Comecar();
    projeto->Executar();
    EXPECT_EQ(Cor(2), QColor(Qt::black));
    // Rui's item is not taken for one's own running item, even after loading anew, and cannot be
    // concluded from here.
    EXPECT_FALSE(projeto->FraIniciado || Parte(2, "Con").isEnabled());
}

TEST_F(Projeto, StatusAndTrainedUsersAreWrittenTogetherOrNotAtAll)
{
    NaCentral("create sequence FALHAS");
    NaCentral("create exception RECUSA 'Sem espaço.'");
    // A rollback does not take back what gen_id has counted, so the number grows with each try.
    // With one user selected a try inserts one row, and the first 12 fail.
    NaCentral(
        "create trigger FALHAR for PROJETOITEMUSUARIO before insert as begin if (gen_id(FALHAS, 1) <= 12) then exception RECUSA; end");
    Comecar();
    projeto->FUsuariosSelecionados = {10001};
    Parte(2, "Ini").click();
    Esperar();
    EXPECT_EQ(Dito(), "Erro ao Alterando situação do \"Pessoas\":\r\nSem espaço.");
    // The status had been changed before the insert failed, so both must be in one transaction for
    // it to be P again.
    EXPECT_EQ(Situacoes(), "P|P|P|P");
    EXPECT_EQ(Cor(2), QColor(Qt::yellow));
    Parte(2, "Ini").click(); // fails once more
    Esperar();
    // A failure that a later try makes good is not reported. The first click ran out of tries;
    // this one gets through at the 13th insert.
    EXPECT_EQ(Dito(), "");
    EXPECT_EQ(Situacoes() + ' ' + DaCentral("select * from PROJETOITEMUSUARIO"), "P|I10001|P|P 1,2,10001");
}

TEST_F(Projeto, WhatIsQueuedIsWrittenBeforeTheWorkspaceCloses)
{
    // Item 2 ends with the window being closed and item 3 with the module being destroyed. Neither
    // waits with Esperar, so the closing itself has to write both steps that are queued.
    for (const int item : {2, 3}) {
        Comecar();
        Parte(item, "Ini").click();
        Parte(item, "Con").click();
        respostas->Fila = {"Sim Fechar"};
        // The cast gives both branches the type void, which the conditional needs.
        item == 2 ? void(Janela().close()) : DestruirDM(projeto);
        QCoreApplication::processEvents();
        EXPECT_FALSE(FindGlobalDataModule(Classe) || janela->findChild<QToolBar *>("SituacaoProjeto"));
    }
    EXPECT_EQ(Situacoes(), "P|C10001|C10001|P");
}

TEST_F(Projeto, OnlyTheResellersPeopleEnterAsSuch)
{
    // Created without the menu, so that errors from Executar reach the test instead of a message
    // box.
    projeto = CriarDM<TnVKDDPProjeto>(Classe);
    // The last password is the right one, but Ana is a customer's user and is refused like a wrong
    // password.
    const std::pair<const char *, const char *> casos[] = {{"pUsuario=RUI", "não pode ser nulo."},
                                                           {"pUsuario=RUI\npSenha=errada", "não conferem."},
                                                           {"pUsuario=ANA\npSenha=dela", "não conferem."}};
    for (const auto &[login, recusa] : casos) {
        respostas->Fila = {QString("pTipoUsuario=N\n") + login};
        EXPECT_THAT(ErroDe([&] { projeto->Executar(); }), testing::EndsWith(recusa));
        EXPECT_EQ(projeto->Sessao.CodigoProjeto, 0);
    }
    // With its order item at status 2 the project no longer counts as open, and the office has no
    // other.
    NaCentral("update ORDEMSERVICOITEM set STATUS = 2 where CODIGOPROJETO = 1");
    EXPECT_THAT(ErroDe([&] { projeto->Executar(); }), HasSubstr("Sua empresa não tem projeto aberto"));
}

TEST_F(Projeto, SubItemsAndObservationsFindTheirPlaces)
{
    Comecar();
    // Used in turn by Novo and by the four calls of Obs up to the second session, with "Sumiu" for
    // the one that fails.
    respostas->Fila = {"pDescricao=Contratos", "pObservacao=Falta", "pObservacao=Feito", "pObservacao=Sumiu", "pObservacao=De novo"};
    projeto->Novo(Item(1));
    EXPECT_EQ(
        DaCentral(
            "select CLASSIFPROJETO, RESPONSAVELPROJETO, TIPOPROJETO, CODIGOSERVICOMODULO from PROJETOITEM where CODIGOITEMPROJETO = 5"),
        "01.02.03,C,2,4");
    // Fourth in the list, behind Imóveis (01.02.02) and ahead of Instalar (01.03), so new items
    // are placed by classification and not at the end.
    EXPECT_EQ(std::next(projeto->Itens.begin(), 3)->Descricao, "Contratos");
    projeto->Obs(Item(1));
    // The second observation on the same item replaces the text of the first, hence the single row
    // with "Feito".
    projeto->Obs(Item(1));
    const QString subitens =
        "select NUMEROOSSUBITEM, RESUMOSUBITEM, DESCROSSUBITEM, CODIGOREVENDAORIGEM, CODIGOUSUARIOCAD from ORDEMSERVICOSUBITEM";
    EXPECT_EQ(DaCentral(subitens), "1,Observação projeto, item Cadastros,Feito,3,10001");
    // The module still counts on the row that is deleted here, so the next change finds nothing
    // and raises an error. After that it has to insert a new row.
    NaCentral("delete from ORDEMSERVICOSUBITEM");
    EXPECT_THAT(ErroDe([&] { projeto->Obs(Item(1)); }), HasSubstr("Alterando observação:"));
    projeto->Obs(Item(1));
    EXPECT_THAT(DaCentral(subitens), HasSubstr("De novo"));
    Comecar(); // on another day
    respostas->Fila = {"pObservacao=De novo"};
    // A new session must find the earlier observation and change it; a second row would mean that
    // it was not recognised.
    projeto->Obs(Item(1));
    EXPECT_EQ(DaCentral("select count(*) from ORDEMSERVICOSUBITEM"), "1");
    InsertRegistro("ORDEMSERVICOITEM", "NUMEROOS, NUMEROOSITEM, CODIGOPROJETO, STATUS, CODIGOUSUARIODESTINO", {50, 3, 1, 0, 5}, central);
    // Project 1 now hangs on two items of order 50, so the login names project, order and order
    // item. The observation was written under order item 1 and is still shown under 3.
    respostas->Fila = {"pProjeto=1/50/3"};
    projeto->Executar();
    EXPECT_EQ(Item(1).Observacao, "De novo");
    EXPECT_EQ(projeto->Sessao.NumeroOSItem, 3);
}

TEST_F(Projeto, IsConcludedByTheResellerOnceItIsRatedAndDone)
{
    // Drops what was said before, so that the result is the reaction to Ctrl+L alone.
    const auto concluir = [&] {
        Dito();
        Tecla(Qt::Key_L, Qt::ControlModifier);
        return Dito();
    };
    // F9 runs the login again in the open workspace, which lets one test change sides.
    const auto entrar = [&](const QString &login) {
        respostas->Fila = {login};
        Tecla(Qt::Key_F9);
    };
    Comecar(ComoRui);
    EXPECT_THAT(concluir(), HasSubstr("faça a avaliação deste"));
    entrar({});
    // For the customer the key does nothing, not even a message.
    EXPECT_EQ(concluir(), "");
    respostas->Fila = {"pSatisfacao=2\npComentario=Correu bem"};
    Tecla(Qt::Key_A, Qt::ControlModifier);
    // The second part is the other customer's project, whose rating and comment are still null.
    EXPECT_EQ(DaCentral("select SATISFACAO, COMENTARIOCONCLUSAO from PROJETO order by CODIGOPROJETO"), "2,Correu bem|,");
    entrar(ComoRui);
    EXPECT_EQ(concluir(), "Não é possível concluir o projeto, há itens não concluídos");
    // Type 2 leaves out the title. It stays at P, and that must not stand in the way of
    // concluding.
    NaCentral("update PROJETOITEM set SITUACAOPROJETO = 'C' where TIPOPROJETO = 2");
    // After this choice the office's Ana may no longer conclude the project, while Carla still
    // may.
    respostas->Fila = {"ANA"};
    Tecla(Qt::Key_R, Qt::ControlModifier);
    EXPECT_EQ(concluir(), "Usuário não autorizado a executar esta ação.");
    Entrar(3, "CARLA");
    EXPECT_EQ(concluir(), "Projeto Concluído!");
    EXPECT_THAT(concluir(), HasSubstr("Projeto conluído em "));
    EXPECT_EQ(DaCentral("select CODIGOPROJETO from PROJETO where CONCLUSAOPROJETO = current_date"), "1");
}

TEST_F(Projeto, TimesAreCountedAgainstTheEstimate)
{
    // From 08:00 on one day to 09:00 on the next makes 25 hours.
    NaCentral("update PROJETOITEM set SITUACAOPROJETO = 'C', DATAHORAINICIO = '2024-03-01 08:00', DATAHORACONCLUSAO = '2024-03-02 09:00' "
              "where CODIGOITEMPROJETO = 2");
    // Items 3 and 4 have both run for 1801 seconds, but item 4 is Rui's. The extra second keeps
    // the time past the half hour.
    NaCentral("update PROJETOITEM set SITUACAOPROJETO = 'I', CODIGOUSUARIOITEM = iif(CODIGOITEMPROJETO = 3, 10001, 5), "
              "DATAHORAINICIO = dateadd(-1801 second to current_timestamp) where CODIGOITEMPROJETO > 2");
    Comecar();
    // The 25 hours and the 30 minutes of Ana's own item make 25:30; Rui's time is not added. Three
    // items of 20 minutes are estimated at 01:00, which leaves -24:30.
    EXPECT_EQ(projeto->TextoTotal, "Execução Projeto: 25:30  Tempo Estimado: 01:00  Saldo: -24:30");
    ASSERT_TRUE(projeto->nTimer.isActive());
    // Emits the signal by name, so the test need not wait for the timer.
    QMetaObject::invokeMethod(&projeto->nTimer, "timeout");
    EXPECT_EQ(projeto->TextoItem, "Item: Imóveis  Execução: 00:31  Tempo Estimado: 00:20");
    const QString total = projeto->TextoTotal;
    // Without a running item a tick must not add to the total. The pointer is put back below,
    // because closing asks about that item.
    TnItemProjeto *iniciado = std::exchange(projeto->FraIniciado, nullptr);
    QMetaObject::invokeMethod(&projeto->nTimer, "timeout");
    EXPECT_EQ(projeto->TextoTotal, total) << "nobody works on it";

    projeto->FraIniciado = iniciado;
    // The open connection is dropped and the settings point to a database that does not exist, so
    // concluding cannot reach the central. The window may close all the same, but the user is told
    // that the item goes on.
    nVKDSFuncoes_U::nSQLConnectionNewClose();
    Configurar("Suporte", "Banco", pasta.filePath("nenhum.fdb"));
    respostas->Fila = {"Concluir"};
    EXPECT_TRUE(projeto->DoCloseQuery());
    EXPECT_THAT(Dito(), HasSubstr("O item continua em execução na central"));
}

TEST_F(Projeto, OpensOrderItemsAndHandsItsReportsTheirParameters)
{
    // Static because the member function of a local struct cannot use the automatic variables of
    // the test.
    static QStringList recebidos;
    struct TnRelatorioDeFora : TnDMPowerParam {
        void Executar() override
        {
            for (int i = 0; i < GetCount(); ++i)
                recebidos << GetParams(i).AsString();
            // Ends the run like a report that was cancelled, once the parameters are noted.
            Abort();
        }
    };
    // The order of the fields here decides the order of the values in recebidos.
    Registrar<TnRelatorioDeFora>(
        "TnVKDRRProjetos",
        "[Fields]\npTipoRelatorio={}\npMostrarObserv={}\npMostrarUsu={}\npDataInicioItem={}\npDataFimItem={}\npUsuario={}\npProjeto={}");
    Registrar<TnRelatorioDeFora>(
        "TnCatRRAtendimentoCliente",
        "[Fields]\npConsultarPor={}\npNumeroOS={}\npNumeroOSItem={}\npNumeroOSSubItem={}\npUsuClienteAss={}\npQuantidadeVias={}");
    Comecar();
    // The first answer is for the new order item, the other two for the two reports.
    respostas->Fila = {"pVencimento=10/04/2024\npDescricao=Mais horas", "pUsuariosTreinados=0\npMeusItens=1", "pResponsavel=1"};
    Tecla(Qt::Key_M, Qt::ControlModifier);
    EXPECT_THAT(Dito(), testing::EndsWith("Novo item criado n°.: 3 ordem de serviço n°.: 50"));
    EXPECT_EQ(
        DaCentral(
            "select RESUMOOSITEM, CODIGOUSUARIODESTINO, CODIGOREVENDAORIGEM, DATALIMITE, DESCROSITEM from ORDEMSERVICOITEM where NUMEROOSITEM = 3"),
        "Implantar,10001,3,10/04/2024,Mais horas");
    for (const char *item : {"ItemProjeto", "ItemOS"})
        Janela().findChild<QAction *>(item)->trigger();
    // The first seven values are the project report's, with user 10001 and project 1. The other
    // six name order 50 and item 1, the one of the session and not the item 3 just created.
    EXPECT_EQ(recebidos.join(',').toStdString(), "1,0,1,,,10001,1,0,50,1,,10001,1") << Dito();
    EXPECT_EQ(nCatSfuncoes_U::REVENDAUSUARIOATIVO, 3);
    // Registered classes outlive the test. Left in place, they would offer printing to the test
    // that expects none.
    nUnRegisterClass("TnVKDRRProjetos");
    nUnRegisterClass("TnCatRRAtendimentoCliente");
}

TEST_F(Projeto, WithoutItsReportsNothingOffersToPrint)
{
    Comecar();
    // Would open the menu of reports if there were one.
    Tecla(Qt::Key_P, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(QApplication::activePopupWidget(), nullptr);
    for (const QAction *acao : Janela().findChildren<QAction *>())
        EXPECT_FALSE(acao->text().startsWith("Imprimir"));
}

TEST_F(Projeto, TheWheelMovesTheListFiveSteps)
{
    Comecar();
    auto *lista = Janela().findChild<QScrollArea *>();
    // Makes the list taller than its view, so that there is something to scroll.
    lista->widget()->setMinimumHeight(5000);
    QCoreApplication::processEvents();
    // One notch of the wheel is 120. Two notches down move 10 steps, and the second round goes on
    // from there, one notch up, to end at 5.
    for (const auto &[giro, passos] : {std::pair{-240, 10}, {120, 5}}) {
        QWheelEvent roda({}, {}, {}, {0, giro}, {}, {}, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(lista->viewport(), &roda);
        EXPECT_EQ(lista->verticalScrollBar()->value(), passos * lista->verticalScrollBar()->singleStep());
    }
}

TEST_F(Projeto, ASubItemIsTypedIntoItsDialog)
{
    Comecar();
    // Comes after Comecar, which needs the canned login; from here on the real dialog opens.
    respostas.reset();
    NaJanela([](QWidget &) {
        Digitar("Contratos");
        // The D picks the entry that is stored as N, the reseller's side, whereas a subitem of
        // this title left at its default gets C.
        Digitar("D");
        Letras("Antigos");
        Tecla(Qt::Key_Return, Qt::ControlModifier);
    });
    projeto->Novo(Item(1));
    EXPECT_EQ(DaCentral("select DESCRITEMPROJETO, RESPONSAVELPROJETO, OBSERVITEMPROJETO from PROJETOITEM where CODIGOITEMPROJETO = 5"),
              "Contratos,N,Antigos");
}
