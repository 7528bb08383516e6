/*
 * Tests the notices from writing and addressing to reading and answering, together with the
 * toolbar button that counts them and the timer that polls for them. A notice is a row of VKDAVISO
 * known by type and number, and each reader has a row in VKDAVISODESTIN, whose reading date stays
 * at 1899-12-30 until the notice is read. Tests either insert such rows with Aviso or work the
 * window by keyboard, and then compare selects or the reader's list. The reader keeps a list of
 * its own, so it has to be run again after rows are changed behind it. A few tests on the bare
 * office cover the help menu, the registered classes and two consultations.
 */
#include "nSuporteDeTeste.h"
#include "nDMClientDataSet.h"
#include "nUsuarioLimitado.h"
#include "nUtilArquivo.h"
#include "nVKDDPLerAviso_U.h"
#include <QMenu>
#include <QPlainTextEdit>
#include <QScopeGuard>

using nVKDDPLerAviso_U::TnVKDDPLerAviso;

namespace {

struct Avisos : Escritorio {
    // The number doubles as the day in March 2024, so a higher number is a newer notice and has to
    // be from 1 to 31. The sender is Bruno (2). With para at 0 the notice gets no reader.
    static void Aviso(const char *tipo, int numero, const QString &assunto, int para = 0, const QString &texto = "Texto")
    {
        InsertRegistro("VKDAVISO", "TIPOVKDAVISO, NUMEROVKDAVISO, DATAHORA, ASSUNTO, TEXTOAVISO, CODIGOUSUARIO",
                       {tipo, numero, EncodeDate(2024, 3, numero), assunto, texto, 2});
        // The date 1899-12-30 marks the row as unread.
        if (para)
            Executar("insert into VKDAVISODESTIN values (?, ?, ?, '1899-12-30')", {tipo, numero, para});
    }
    static std::string Lista(TnVKDDPLerAviso &leitor, const QString &campo = "ASSUNTO")
    {
        QStringList valores;
        leitor.nClientDataSet.ForEach([&] { valores << leitor.nClientDataSet[campo].AsString(); });
        return valores.join('|').toStdString();
    }
    // Gives "number,user" for internal notices; destinations of other types are left out.
    static std::string Destinos()
    {
        return Linhas("select NUMEROVKDAVISO, CODIGOUSUARIO from VKDAVISODESTIN where TIPOVKDAVISO = 'I' order by 1, 2");
    }
};

}

TEST_F(Avisos, AColleagueReadsAndAnswersByKeyboard)
{
    // Without canned answers the real dialogs open and take the keys below.
    respostas.reset();
    Abrir("TnVKDDPLerAviso");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Digitar("Chaves do 302");
    Letras("Ficaram na portaria.");
    // Saving opens the dialog that asks for the readers, so its keys must be scheduled before
    // Ctrl+S. The two Returns pass over the fields in front, and the 2 is taken as Bruno's code.
    NaJanela([](QWidget &) {
        Tecla(Qt::Key_Return);
        Tecla(Qt::Key_Return);
        Digitar("2");
        Tecla(Qt::Key_F9);
    });
    Tecla(Qt::Key_S, Qt::ControlModifier);
    ASSERT_EQ(Destinos(), "1,2");
    // The dialog had the focus, so the main window has to be active again before Escape can close
    // the tab. With no form left, Bruno's Abrir below starts from nothing.
    Ativar(*janela);
    Tecla(Qt::Key_Escape);
    ASSERT_EQ(janela->FormAtivo(), nullptr);

    Entrar(2, "BRUNO");
    auto *leitor = Abrir<TnVKDDPLerAviso>("TnVKDDPLerAviso");
    EXPECT_EQ(Lista(*leitor, "NOMEUSUARIO"), "ANA");
    EXPECT_EQ(janela->findChild<QPlainTextEdit *>("TEXTOAVISO")->toPlainText(), "Ficaram na portaria.");
    Tecla(Qt::Key_F7);
    // The time of reading cannot be foretold, so just the day is compared.
    EXPECT_EQ(Valor("select cast(DATAHORALEITURA as date) from VKDAVISODESTIN"), Valor("select current_date from RDB$DATABASE"));
    Tecla(Qt::Key_R, Qt::ControlModifier);
    Letras("Obrigado!");
    // Ana, who wrote the notice, is already filled in as the reader of the answer; F9 is enough to
    // confirm.
    NaJanela([](QWidget &) { Tecla(Qt::Key_F9); });
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Destinos(), "1,2|2,1");
    // The pattern stops after "de" because the text goes on with a date, and \s+ accepts whatever
    // line breaks separate the answer from the quotation.
    EXPECT_THAT(Linhas("select CODIGOUSUARIO, ASSUNTO, TEXTOAVISO from VKDAVISO where NUMEROVKDAVISO = 2"),
                testing::ContainsRegex("^2,Re: Chaves do 302,Obrigado!\\s+Em resposta ao aviso: Interno 1 de "));
}

TEST_F(Avisos, TheMainWindowSaysHowManyWaitAndOpensThem)
{
    // Searches anew on each call. The help menu has an entry about notices as well, so the action
    // must sit on a toolbar first and have no submenu.
    const auto botao = [this]() -> QAction * {
        for (QAction *acao : janela->findChildren<QAction *>())
            if (acao->text().contains("aviso", Qt::CaseInsensitive) && !acao->menu() && !acao->associatedObjects().isEmpty()
                && acao->associatedObjects()[0]->inherits("QToolBar"))
                return acao;
        return nullptr;
    };
    ASSERT_NE(botao(), nullptr);
    EXPECT_EQ(botao()->text(), "Avisos");
    Aviso("I", 1, "Lido", 1);
    // Has no where clause and marks every destination there is, so it must run before the next
    // notices are inserted. Of these, 2 is Bruno's, which leaves 3 and 4 waiting for Ana.
    Executar("update VKDAVISODESTIN set DATAHORALEITURA = current_timestamp");
    Aviso("I", 2, "Para outro", 2);
    Aviso("I", 3, "Chaves", 1);
    Aviso("I", 4, "Placa", 1);
    // Makes the main window set up its reader, so that ExigirDM finds one that reports to the
    // button. Running it by hand saves waiting for the timer.
    janela->FormActivate();
    auto &leitor = dynamic_cast<TnVKDDPLerAviso &>(ExigirDM("TnVKDDPLerAviso"));
    leitor.Executar();
    EXPECT_EQ(botao()->text(), "2 avisos novos");
    EXPECT_TRUE(botao()->font().bold());
    botao()->trigger();
    QCoreApplication::processEvents();
    EXPECT_EQ(Lista(leitor), "Placa|Chaves");
    // Marks Placa, the first in the list, as read. Chaves remains, and the text changes to the
    // singular.
    Tecla(Qt::Key_F7);
    EXPECT_EQ(botao()->text(), "1 aviso novo");
    // The list names what the user may not do. The button takes notice of it when the window is
    // activated again.
    EntrarSemDireitos({"actTnVKDDPLerAviso"});
    janela->FormActivate();
    EXPECT_FALSE(botao()->isVisible()) << "it would only lead to a refusal";
}

TEST_F(Avisos, AnAnswerToAnAnswerHasOneReAndIsDroppedUnasked)
{
    Aviso("I", 1, "Re: Chaves", 1);
    Abrir("TnVKDDPLerAviso");
    Tecla(Qt::Key_R, Qt::ControlModifier);
    EXPECT_EQ(static_cast<TnDMCampos &>(janela->FormAtivo()->Modulo()).PegarValor("ASSUNTO"), "Re: Chaves");
    // Nothing was typed into the answer, so Escape drops it without a question and the reader's
    // tab is in front again.
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(janela->FormAtivo()->windowTitle(), "Ler Avisos");
    EXPECT_EQ(Dito(), "");
}

TEST_F(Avisos, AreInternalAndSentInOnesOwnName)
{
    const auto cadastro = ExigirDMNovo<TnDMClientDataSet>("TnVKDDMAviso");
    cadastro->nClientDataSetOpen();
    // A refused Post leaves the record in the dataset, so the next attempt begins with Cancel.
    // Returns the text of the error.
    const auto gravar = [&](const char *campo, const Variant &valor) {
        cadastro->nClientDataSet.Cancel();
        cadastro->nClientDataSet.Append();
        cadastro->Campo("ASSUNTO") = cadastro->Campo("TEXTOAVISO") = "Oi";
        cadastro->Campo(campo) = valor;
        return ErroDe([&] { cadastro->nClientDataSet.Post(); });
    };
    EXPECT_EQ(gravar("TIPOVKDAVISO", "E"), "Só é possível inserir/alterar do Tipo I=Interno.");
    EXPECT_EQ(gravar("CODIGOUSUARIO", 2), "Só administradores podem enviar aviso com outro remetente.");
    // User 0 counts as administrator and may send in Bruno's name. The result is not looked at
    // here; the select at the end finds the stored row.
    Entrar(0, "ADMINISTRADOR");
    gravar("CODIGOUSUARIO", 2);
    Entrar(1, "ANA");
    cadastro->nClientDataSet.Edit();
    // Ana tries to make Bruno's notice her own. The refusal shows that the stored sender is
    // checked and not the one just entered.
    cadastro->Campo("CODIGOUSUARIO") = 1;
    const char *deOutro = "Só administradores podem alterar ou excluir avisos de outro remetente.";
    EXPECT_EQ(ErroDe([&] { cadastro->nClientDataSet.Post(); }), deOutro);
    // The refused edit has to be given up first, so that Delete is tried on the stored record.
    cadastro->nClientDataSet.Cancel();
    EXPECT_EQ(ErroDe([&] { cadastro->nClientDataSet.Delete(); }), deOutro);
    // One row with number 1 means that neither of the refused inserts was written.
    EXPECT_EQ(Linhas("select TIPOVKDAVISO, NUMEROVKDAVISO, CODIGOUSUARIO from VKDAVISO"), "I,1,2");
}

TEST_F(Avisos, ADestinationTypedByHandIsUnread)
{
    Aviso("I", 1, "Oi");
    const auto cadastro = ExigirDMNovo<TnDMClientDataSet>("TnVKDDMAvisoDestin");
    cadastro->nClientDataSetOpen();
    // Gives type, number and user but no reading date; the module fills in the one that means
    // unread.
    cadastro->nClientDataSet.AppendRecord({"I", 1, 3});
    EXPECT_EQ(Valor("select CODIGOUSUARIO from VKDAVISODESTIN where DATAHORALEITURA = '1899-12-30'"), 3);
    cadastro->Refresh();
    const char *deOutro = "Só administradores podem alterar ou excluir destinos de avisos de outro remetente.";
    EXPECT_EQ(ErroDe([&] { cadastro->nClientDataSet.Delete(); }), deOutro);
    const auto ler = [&] {
        cadastro->nClientDataSet.Edit();
        cadastro->Campo("DATAHORALEITURA") = EncodeDate(2024, 5, 6);
        return ErroDe([&] { cadastro->nClientDataSet.Post(); });
    };
    EXPECT_EQ(ler(), deOutro);
    cadastro->nClientDataSet.Cancel();
    // The right depends on the sender of the notice, not on the reader. Once Ana is the sender she
    // may change and delete Carla's row.
    Executar("update VKDAVISO set CODIGOUSUARIO = 1");
    // This is the text ErroDe gives when the call went through.
    EXPECT_EQ(ler(), "nothing was raised");
    EXPECT_EQ(Valor("select DATAHORALEITURA from VKDAVISODESTIN"), EncodeDate(2024, 5, 6));
    cadastro->nClientDataSet.Delete();
    EXPECT_EQ(Destinos(), "");
}

TEST_F(Avisos, DestinationsAreGeneratedOnce)
{
    // Has the same number as the internal notice below but another type, so Carla's row here must
    // not count as a destination of that one.
    Aviso("E", 1, "De fora", 3);
    Aviso("I", 1, "Para grupos");
    for (const int grupo : {11, 12}) {
        InsertRegistro("GRUPOUSUARIO", "CODIGOGRUPOUSUARIO, DESCRGRUPOUSUARIO", {grupo, QString("Grupo %1").arg(grupo)});
        // Bruno is in both groups and must still get a single row.
        InsertRegistro("USUARIOGRUPOUSU", "CODIGOGRUPOUSUARIO, CODIGOUSUARIO", {grupo, 2});
    }
    const auto gerador = ExigirDMNovo<TnDMPowerParam>("TnVKDDPGerarAvisoDestin");
    gerador->Param("pNumeroAviso") = 1;
    gerador->Param("pCodigoUsuario") = "3";
    gerador->Param("pCodigoGrupoUsuario") = "11;12";
    // With groups given, the field for single users is locked and the 3 in it has no effect:
    // Bruno, the member of the groups, is the one reader generated.
    EXPECT_FALSE(gerador->EdEnabledField("pCodigoUsuario"));
    gerador->Executar();
    EXPECT_EQ(Destinos(), "1,2");
    EXPECT_EQ(gerador->Mensagens.Quantidade(ntMsgErro), 1);

    gerador->Param("pCodigoGrupoUsuario") = "";
    gerador->Executar();
    // Without groups the notice goes to all the users, 0 included. Bruno's row from the first run
    // is kept and not doubled.
    EXPECT_EQ(Destinos(), "1,0|1,1|1,2|1,3");
    // Everybody has a row by now, so there is nothing to insert and the run ends with EAbort.
    EXPECT_THROW(gerador->Executar(), EAbort);
    EXPECT_EQ(gerador->Mensagens.Texto().trimmed(), "Linhas inseridas no VKDAvisoDestin:0");
}

TEST_F(Avisos, TheReaderListsTheNewestOfItsOwnAndMarksTheOneRestedOn)
{
    Aviso("I", 1, "Velho", 1);
    // The sender of an external notice is read from the signature in its text, here Rui Lima,
    // although the row itself carries Bruno's code.
    Aviso("E", 2, "De fora", 1, "Saiu a versão.\r\nRui Lima\r\n suporte MIRVANE \r\n");
    Aviso("I", 3, "Novo", 1);
    Aviso("I", 4, "Da Carla", 3);
    auto *leitor = Abrir<TnVKDDPLerAviso>("TnVKDDPLerAviso");
    EXPECT_EQ(Lista(*leitor, "NOMEUSUARIO"), "BRUNO|Rui Lima|BRUNO");
    EXPECT_EQ(leitor->nTimerLida.interval(), 9500);
    // A row has to be rested on for 9.5 seconds before it is marked as read. The test shortens
    // this to 30 ms.
    leitor->nTimerLida.setInterval(30);
    ASSERT_TRUE(QTest::qWaitFor([&] { return leitor->nClientDataSet["LIDO"].AsString() == "1"; }, 60'000));

    // pListar 1 gives the read ones, 2 the unread and 0 both. The timer has marked Novo by now,
    // and a limit of 2 cuts Velho, the oldest, from the last list.
    const std::tuple<int, Variant, const char *> casos[] = {{1, {}, "Novo"}, {2, {}, "De fora|Velho"}, {0, 2, "Novo|De fora"}};
    for (const auto &[listar, limite, esperado] : casos) {
        leitor->Param("pListar") = listar;
        leitor->Param("pFiltroLimite") = limite;
        leitor->Executar();
        EXPECT_EQ(Lista(*leitor), esperado);
    }
    // The last row is De fora, which is still unread, so the timer starts for it.
    leitor->nClientDataSet.Last();
    EXPECT_TRUE(leitor->nTimerLida.isActive());
    Abrir("TnVKDDMAviso");
    EXPECT_FALSE(leitor->nTimerLida.isActive()) << "nobody reads behind another tab";
}

TEST_F(Avisos, TheButtonHearsOfPollsAlsoAfterTheWindowHasClosed)
{
    Aviso("I", 1, "Lido", 1);
    Executar("update VKDAVISODESTIN set DATAHORALEITURA = current_timestamp");
    Aviso("I", 2, "Por ler", 1);
    std::string chamadas;
    auto *paraOBotao = CriarDM<ILeitorAvisos>("TnVKDDPLerAviso");
    // Leaves a letter for each call, T or F after its argument. An F throws as well, to show what
    // becomes of an error raised by the button.
    paraOBotao->SetEventoAtualizarBotao([&](bool lido) {
        chamadas += lido ? 'T' : 'F';
        if (!lido)
            throw Exception("O botão falhou.");
    });
    paraOBotao->ListarNaoLidos(1);
    auto *leitor = Abrir<TnVKDDPLerAviso>("TnVKDDPLerAviso");
    EXPECT_EQ(Lista(*leitor), "Por ler");
    EXPECT_TRUE(leitor->Campo("pFiltroLimite").IsNull());
    Tecla(Qt::Key_F7);
    Tecla(Qt::Key_Escape);
    // Escape closes the form but not the module, which goes on polling for the button. It is
    // looked up again here rather than trusting the old pointer.
    leitor = dynamic_cast<TnVKDDPLerAviso *>(FindGlobalDataModule("TnVKDDPLerAviso"));
    ASSERT_TRUE(leitor && !leitor->Form() && leitor->nTimer.isActive());
    // The error from the button is kept quiet here, since a timer has no caller to handle it. With
    // UsoInterno set to 1, as below, it comes through with the class and method in front.
    leitor->nTimerTimer();
    EXPECT_EQ(chamadas, "TTF");
    Configurar("Config", "UsoInterno", "1");
    EXPECT_EQ(ErroDe([&] { leitor->nTimerTimer(); }), "TnVKDDPLerAviso.nTimerTimer\r\n\r\nO botão falhou.");

    Abrir("TnVKDDPLerAviso");
    // The code of the readers belongs to the package, so none of them, with a form or without, may
    // outlive it.
    FecharPacote("helpdesk");
    EXPECT_TRUE(std::ranges::none_of(DMsAbertos(), [](TnDM *modulo) { return dynamic_cast<ILeitorAvisos *>(modulo); }));
}

TEST_F(Avisos, ThePollFollowsTheFileThenTheOption)
{
    const QString arquivo = PegarDiretorioArqProg() + "intervalo.avisos";
    // Removes the file even when the test is left early; otherwise readers in later tests would
    // take their interval from it.
    const auto apagar = qScopeGuard([&] { QFile::remove(arquivo); });
    // No option and no file give 300 seconds, and an option of 2 minutes gives 120. A file goes
    // before the option: " 30\n" is read as 30 and text that is no number ends at 5. The file
    // stays once written, so the cases without one come first.
    const std::tuple<Variant, const char *, int> casos[] = {{{}, nullptr, 300}, {2, nullptr, 120}, {2, "abc", 5}, {2, " 30\n", 30}};
    for (const auto &[opcao, texto, segundos] : casos) {
        Executar("update OPCAOSISTEMA set TEMPOATUALIZAAVISO = ?", {opcao});
        if (texto)
            GravarArquivo(texto, arquivo);
        EXPECT_EQ(ExigirDMNovo<TnVKDDPLerAviso>("TnVKDDPLerAviso")->nTimer.interval(), segundos * 1000);
    }
}

TEST_F(Escritorio, WithoutACentralTheHelpMenuSaysSo)
{
    QStringList entradas;
    // Takes out the mnemonic signs and the shortcut, which follows the text after a tab.
    for (const QAction *acao : janela->ProcurarMenuItem("Ajuda")->menu()->actions())
        entradas << acao->text().remove('&').section('\t', 0, 0);
    EXPECT_THAT(entradas.join('|').toStdString(), HasSubstr("Suporte Online|Projeto|"));
    EXPECT_TRUE(entradas.contains("Ler Avisos e Notas Técnicas"));
    // No module may come of either entry, and the reason has to be told to the user.
    for (const char *classe : {"TnVKDDPSuporteOnLine", "TnVKDDPProjeto"}) {
        EXPECT_EQ(Abrir(classe), nullptr);
        EXPECT_THAT(Dito(), HasSubstr("A central de suporte não está configurada"));
    }
}

TEST_F(Escritorio, TheClassesComeAndGoInTheirOrder)
{
    const auto classes = [] {
        QStringList nomes;
        // Cuts the five letters of "TnVKD", so that TnVKDDCProjeto becomes DCProjeto.
        for (const auto &classe : nClassList())
            if (classe->Nome.startsWith("TnVKD") && classe->Nome != "TnVKDDPEstatistica") // another plug-in's
                nomes << classe->Nome.mid(5);
        return nomes.join(' ').toStdString();
    };
    FecharPacote("helpdesk");
    EXPECT_EQ(classes(), "");
    AbrirPacote("helpdesk");
    EXPECT_EQ(classes(),
              "DCProjeto DCProjetoItem DMAviso DCAviso DMAvisoDestin DCAvisoDestin DCServicoModulo DPSuporteOnLine DPProjeto "
              "DPLeituraAtendimento DPLerAviso DPGerarAvisoDestin");
}

TEST_F(Escritorio, ConsultationsShowItemsAsAChartAndServicesInUse)
{
    Executar("insert into PROJETO (CODIGOPROJETO, DESCRPROJETO, CODIGOCLIENTE, CODIGOREVENDA) values (1, 'Implantação', 7, 3)");
    for (const int tipo : {1, 2}) {
        InsertRegistro("PROJETOITEM", "CODIGOPROJETO, CODIGOITEMPROJETO, TIPOPROJETO, CLASSIFPROJETO, DESCRITEMPROJETO, TEMPOESTIMADO",
                       {1, tipo, tipo, "01", "Fiscal", 1});
        // BAIXADO is 0 for module 1 and 1 for module 2, which is why the consultation below lists
        // 1 alone.
        InsertRegistro("SERVICOMODULO", "CODIGOSERVICOMODULO, TIPOSERVICOMODULO, DESCRSERVICOMODULO, BAIXADO",
                       {tipo, 2, "Fiscal", tipo - 1});
    }
    auto &itens = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnVKDDCProjetoItem"));
    ShowForm(itens);
    itens.nClientDataSet.Last();
    // The value holds a dot where the chart goes, while the displayed text has a blank in its
    // place and the same length.
    EXPECT_EQ(itens.Campo("DESCRITEMPROJETO").AsString(), "01  .  Fiscal");
    EXPECT_EQ(itens.Campo("DESCRITEMPROJETO").Text(), "01     Fiscal");
    auto *servicos = Abrir<TnDMClientDataSet>("TnVKDDCServicoModulo");
    EXPECT_EQ(GetFieldRecordValues(servicos->nClientDataSet, "CODIGOSERVICOMODULO"), VariantList{1});
}

TEST_F(Avisos, ATicketShowsItsOwnNumberAndAMarkThatFailsLeavesItUnread)
{
    // Not every database has this column, so it is added where it is lacking.
    if (!TabelaCampoExiste("VKDAVISO", "NROCHAMADOKOVRA"))
        Executar("alter table VKDAVISO add NROCHAMADOKOVRA varchar(20)");
    Executar("create exception RECUSA 'Ocupado.'");
    // Any update of a destination fails from here on. Inserts are not affected, so Aviso still
    // works.
    Executar("create trigger FALHAR for VKDAVISODESTIN before update as begin exception RECUSA; end");
    Aviso("Q", 1, "Chamado", 1);
    Aviso("I", 2, "Interno", 1);
    Executar("update VKDAVISO set NROCHAMADOKOVRA = '77', NUMEROATENDIMENTO = 5");
    auto *leitor = Abrir<TnVKDDPLerAviso>("TnVKDDPLerAviso");
    // Both notices carry both numbers. The newer, internal one shows 5 from NUMEROATENDIMENTO, and
    // the one of type Q shows 77 from the other column.
    EXPECT_EQ(Lista(*leitor, "NUMEROATENDIMENTO"), "5|77");
    Tecla(Qt::Key_F7);
    EXPECT_THAT(Dito(), HasSubstr("Ocupado."));
    EXPECT_EQ(Lista(*leitor, "LIDO"), "0|0");
}

TEST_F(Avisos, TheSupportsOwnProgramWritesExternalOnesWithoutAskingForReaders)
{
    // The module is a global setting. It is put back before the final check, so that a failure
    // there cannot carry it into other tests.
    const TnPerModulo antes = std::exchange(Programa().Modulo, npmnVKD);
    EntrarSemDireitos({}, 1); // rights are given in each program
    auto *cadastro = Abrir<TnDMClientDataSet>("TnVKDDMAviso");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    cadastro->Campo("ASSUNTO") = cadastro->Campo("TEXTOAVISO") = "Versão nova";
    EXPECT_TRUE(cadastro->Campo("NUMEROATENDIMENTO").Visible);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    Programa().Modulo = antes;
    // An E with nothing after it proves two things at once: the type that is stored, and that
    // saving raised no question.
    EXPECT_EQ(Linhas("select TIPOVKDAVISO from VKDAVISO") + Dito(), "E");
}
