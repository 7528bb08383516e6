/*
 * Works the agenda through its editor, questions, keys and mouse, and compares the database rows
 * and the days shown with short texts. Pessoa stands in for the user: Valores fills in the next
 * editor and Fila answers the next questions, so both are set before the step that needs them.
 * Agenda holds the clock at 09:00 on Monday, 11 March 2024, creates the users 3, 5 and 6, and
 * signs in as 3. No and Mes switch the view and the day of the one agenda that the steps share.
 * Linhas lists the rows by SEQAGENDA, which is mostly the order in which they were stored.
 */
#include "nCadastrosDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFraAgenda.h"
#include "nFrmMenu.h"
#include "nNavegadorMeses.h"
#include "nOrgFraLocalizar_U.h"
#include "nOrgFrmCompromisso_U.h"
#include "nOrgSFuncoesAgenda_U.h"
#include "nPessoaNoForm.h"
#include "nPrograma.h"
#include "nSecaoUsuario.h"
#include "nSelecao.h"
#include "nUsuarioLimitado.h"
#include "nUtilDB.h"
#include <QComboBox>
#include <QListWidget>
#include <QMenu>
#include <QTreeWidget>

using namespace nOrgAgenda_U;
using namespace nOrgDMAgendaUsuario_U;

namespace {

/// In March 2024, whose 11th is a Monday.
TDateTime Em(int dia, int hora = 0, int minuto = 0) { return EncodeDateTime(2024, 3, 1, hora, minuto, 0) + (dia - 1); }

/// Answers questions from its queue. At the editor it fills in the next values, or leaves the dialog to the real windows.
struct Pessoa : TnRespostas {
    explicit Pessoa(TnInterlocutor &janelas) : Janelas(janelas) {}
    TnInterlocutor &Janelas;
    // Without a value the dialog goes to the real windows; an empty map accepts the editor as it
    // stands.
    std::optional<std::map<QString, Variant>> Valores;
    // The message of the last refusal. It stays until a test takes it out.
    QString Recusa;

    bool SolicitarParametros(TnpqPowerParam &params, const QString &titulo) override
    {
        if (!Valores)
            return Janelas.SolicitarParametros(params, titulo);
        params.CriarForm();
        // The values are taken out first, so they serve one dialog only. They are set in the order
        // of their names, as the map sorts them.
        for (const auto valores = std::exchange(Valores, std::nullopt); const auto &[nome, valor] : *valores)
            params.Param(nome) = valor;
        try {
            params.ValidarDado();
            return true;
        } catch (const Exception &erro) {
            // A refused entry ends the dialog like a cancelled one, and the test reads the reason
            // afterwards.
            Recusa = erro.Message();
            return false;
        }
    }
    bool ShowModal(TnDM &modulo) override { return Janelas.ShowModal(modulo); }
};

class Agenda : public ComJanelas<PessoaNoForm> {
protected:
    void SetUp() override
    {
        PessoaNoForm::SetUp();
        FixarRelogio(Em(11, 9));
        // There is no user 4: the tests rely on that gap for an unknown code and for the range
        // "3..6".
        for (const auto &[codigo, nome] : {std::pair{3, "ANA"}, {5, "BIA"}, {6, "CAIO"}})
            InsertRegistro("USUARIO", "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO", {codigo, nome, nome, "x"});
        nDMConexao.CodigoUsuario = 3;
        DireitoUsuario().Atualizar();
        // The view is remembered per user; one left from an earlier test would change what the
        // next one starts with.
        for (const char *chave : {"TipoVisualizacao", "EscalaTempo"})
            CriarINIModuloCfg().Apagar(PegarSectionUsuario("nOrgFMAgendaUsuario"), chave);
        AbrirPacotes({"realtydict", "orgagenda"});
        EntrarSemDireitos({}, 3);
        pessoa.emplace(Interlocutor());
    }
    void TearDown() override
    {
        // The window and pessoa go first, since pessoa refers to the windows that the base class
        // takes down.
        form.reset();
        pessoa.reset();
        PessoaNoForm::TearDown();
        // Selection, clock and user are global and would otherwise reach the next test.
        Selecao().LimparSelecao();
        FixarRelogio({});
        nDMConexao.CodigoUsuario = 0;
    }

    // The helpers call this for every step and rely on getting the same agenda, as a view set by
    // one call has to hold for the next.
    static TnOrgAgenda &Calendario()
    {
        auto &modulo = *CriarDM<TnOrgDMAgendaUsuario>("TnOrgDMAgendaUsuario");
        modulo.CriarForm();
        return modulo.Agenda();
    }
    void Abrir() { form = Mostrar<TnFrmVisual>(Calendario().Modulo); }
    /// Of an hour, through the editor.
    void Novo(const QString &titulo, TDateTime inicio, std::map<QString, Variant> valores = {})
    {
        // Has to be set before CriarCompromisso, which opens the editor before it returns.
        pessoa->Valores = std::move(valores);
        Calendario().CriarCompromisso([&](TnCompromisso &novo) {
            novo.Caption = titulo;
            novo.Start = inicio;
            novo.Finish = TDateTime::DePartes(inicio.Partes() + EncodeTime(1, 0, 0).Partes());
        });
    }
    void Editar(const TnCompromisso &compromisso, std::map<QString, Variant> valores)
    {
        pessoa->Valores = std::move(valores);
        Calendario().EditEventUsingDialog(compromisso);
    }
    // Leaves the agenda in the day view of that day. at() raises when the day has fewer
    // appointments, so a missing one ends the test.
    static TnCompromisso No(TDateTime dia, size_t posicao = 0)
    {
        Calendario().SetVisao(nvDia);
        Calendario().SelecionarDia(dia);
        return Calendario().Eventos().at(posicao);
    }
    // Takes a copy, so the caller's appointment keeps its old times. False means that a question
    // was answered with a refusal.
    static bool Mover(TnCompromisso compromisso, TDateTime inicio)
    {
        compromisso.MoverPara(inicio);
        return Calendario().Gravar(compromisso);
    }
    /// The days of the month that have appointments, the concluded ones with a "*".
    static std::string Mes(TDateTime dia = Em(1))
    {
        Calendario().SetVisao(nvMes);
        Calendario().SelecionarDia(dia);
        QStringList dias;
        // The month view also loads days of the neighbouring months, which are left out here.
        for (const TnCompromisso &compromisso : Calendario().Eventos())
            if (MonthOf(compromisso.Start) == MonthOf(dia))
                dias << QString::number(DayOf(compromisso.Start)) + (Concluido(compromisso) ? "*" : "");
        return dias.join(' ').toStdString();
    }
    static std::string Linhas(const QString &expressao)
    {
        QStringList linhas;
        for (const auto lidas = ExecutarSQL("select " + expressao + " from AGENDAUSUARIO order by SEQAGENDA"); !lidas->Eof(); lidas->Next())
            linhas << lidas->Fields(0).AsString();
        return linhas.join(' ').toStdString();
    }
    // Empties the record as it reads it, so each check sees only what was said since the last one.
    std::string Dito() { return std::exchange(pessoa->Perguntas, {}).join('|').toStdString(); }
    /// What the person does in the next window that waits.
    static void NaJanela(std::function<void(QWidget &)> acao)
    {
        // The timer fires once the window runs its own event loop. NaJanela is therefore called
        // before the step that opens the window.
        QTimer::singleShot(0, [acao] {
            ASSERT_TRUE(QApplication::activeModalWidget());
            // acao may close and delete the window; the pointer is then null.
            const QPointer<QWidget> janela = QApplication::activeModalWidget();
            ComFoco();
            acao(*janela);
            if (janela && janela->isVisible()) {
                ADD_FAILURE() << "it stayed open";
                // A window left open would keep the test waiting for ever.
                janela->close();
            }
        });
    }

    std::optional<Pessoa> pessoa;
    std::unique_ptr<TnFrmVisual> form;
};

// 1 repeats weekly, 0 daily.
const std::map<QString, Variant> Semanal = {{"pRepetir", 1}};

}

TEST_F(Agenda, WhatAColleagueHasChangedMeanwhileStaysOrIsTold)
{
    // A connection of its own changes the rows behind the agenda's back.
    TnDMConexao colega;
    colega.Conectar(nDMConexao.Config());
    const auto mudar = [&](const char *mudanca) { colega.ExecutarSQLDireto(QString("update AGENDAUSUARIO set ") + mudanca); };
    Novo("Visita", Em(12, 9));
    Novo("Aula", Em(18, 9), Semanal);
    mudar("MENSAGEMTAREFA = 'Trazer'");

    // Read before the colleague's change, so what is moved below is out of date.
    TnCompromisso visto = No(Em(12));
    mudar("TITULOTAREFA = 'Vistoria', LABELCOR = 255 where SEQAGENDA = 1");
    EXPECT_TRUE(Mover(visto, Em(13, 9)));
    // Moving writes the new day and keeps the colleague's title, colour and message. The first 20
    // characters are just the first row.
    EXPECT_EQ(Linhas("TITULOTAREFA || extract(day from DATAHORAINICIO) || ':' || LABELCOR || MENSAGEMTAREFA").substr(0, 20),
              "Vistoria13:255Trazer");

    const auto recusa = [](const auto &acao) {
        try {
            acao();
        } catch (const Exception &erro) {
            // Any other error counts as a failure, not as the refusal looked for.
            return erro.Message().startsWith("Outra pessoa alterou");
        }
        return false;
    };
    visto = No(Em(13));
    // Only the end changes. A move writes start and end together, so it can't be merged with this.
    mudar("DATAHORAFIM = dateadd(hour, 1, DATAHORAFIM) where SEQAGENDA = 1");
    EXPECT_TRUE(recusa([&] { Mover(visto, Em(14, 9)); })) << "its times belong together";
    pessoa->Fila = {"Sim"};
    EXPECT_TRUE(recusa([&] { Calendario().Excluir(visto); }));
    visto = No(Em(13));
    mudar("TITULOTAREFA = 'Curso' where SEQAGENDA = 2");
    // Read between two changes of the series' title. The row made for the moved occurrence gets
    // the later one, "Palestra".
    const TnCompromisso aula = No(Em(25));
    mudar("TITULOTAREFA = 'Palestra' where SEQAGENDA = 2");
    EXPECT_TRUE(Mover(aula, Em(26, 9)));
    EXPECT_EQ(Linhas("TITULOTAREFA"), "Vistoria Palestra Palestra");

    // What is made of an occurrence doesn't go with its series before one has seen it.
    EXPECT_EQ(Mes(), "13 18 26");
    // The second appointment of the month, on the 18th, is an occurrence of the series.
    const TnCompromisso serie = Calendario().Eventos().at(1);
    // Row 3 is the moved occurrence. The agenda still has its old title, so deleting the series is
    // refused until Mes has loaded it again.
    mudar("TITULOTAREFA = 'Prova' where SEQAGENDA = 3");
    const auto excluir = [&] {
        pessoa->Fila = {"Série"};
        Calendario().Excluir(serie);
    };
    EXPECT_TRUE(recusa(excluir));
    Mes();
    excluir();
    EXPECT_EQ(Linhas("TITULOTAREFA"), "Vistoria");
}

TEST_F(Agenda, TheEditorAndTheMenuKeepAColleaguesChangeToo)
{
    TnDMConexao colega;
    colega.Conectar(nDMConexao.Config());
    const auto mudar = [&](const char *mudanca) { colega.ExecutarSQLDireto(QString("update AGENDAUSUARIO set ") + mudanca); };
    Novo("Visita", Em(12, 9));
    TnCompromisso visto = No(Em(12));
    mudar("LOCALIZACAOTAREFA = 'Sala 2', DATAHORAINICIO = dateadd(hour, 3, DATAHORAINICIO), DATAHORAFIM = dateadd(hour, 3, DATAHORAFIM)");
    Editar(visto, {{"pAssunto", "Vistoria"}});
    // Reads as "Vistoria", "Sala 2" and 12: the title from the editor, the place and the hour, 9 +
    // 3, from the colleague.
    EXPECT_EQ(Linhas("TITULOTAREFA || LOCALIZACAOTAREFA || extract(hour from DATAHORAINICIO)"), "VistoriaSala 212");
    visto = No(Em(12));
    mudar("TITULOTAREFA = 'Entrega'");
    // Concluding an outdated copy changes its state and leaves the new title alone.
    Calendario().ConcluirCompromisso(visto);
    EXPECT_EQ(Linhas("TITULOTAREFA || CONCLUIDA"), "Entrega1");

    Novo("Aula", Em(18, 9), Semanal);
    const TnCompromisso aula = No(Em(25));
    // The copy is moved first and so makes a row for the occurrence. Editing the outdated one must
    // then change that row instead of adding a second.
    TnCompromisso deOutro = aula;
    EXPECT_TRUE(Mover(deOutro, Em(26, 9)));
    pessoa->Fila = {"Ocorrência"};
    Editar(aula, {{"pAssunto", "Prova"}});
    EXPECT_EQ(Linhas("TITULOTAREFA || extract(day from DATAHORAINICIO)"), "Entrega12 Aula18 Prova26");
    colega.ExecutarSQLDireto("delete from AGENDAUSUARIO where SEQAGENDA = 1");
    visto.Caption = "Sumida";
    // The row is gone, so saving has to fail instead of creating it again.
    EXPECT_THROW(Calendario().Gravar(visto), Exception);
    EXPECT_EQ(Linhas("TITULOTAREFA"), "Aula Prova");
}

TEST_F(Agenda, AnAppointmentForSeveralUsersChangesAndGoesAsOne)
{
    Novo("Reunião", Em(11, 14), {{"pUsuarios", "3;5..6"}, {"pMensagem", "Pauta"}, {"pRepetir", 0}});
    // One row for each user, all with the same MULTIPLA, which ties them together.
    EXPECT_EQ(Linhas("SEQAGENDA || ':' || CODIGOUSUARIODEST || ':' || MULTIPLA || ':' || TIPOTAREFA"),
              "1:3:000030000000001:0 2:5:000030000000001:0 3:6:000030000000001:0");
    EXPECT_EQ(TnOrgAgenda::Usuarios(No(Em(11))), QStringList({"0003 - ANA", "0005 - BIA", "0006 - CAIO"}));
    Editar(No(Em(11)), {{"pAssunto", "Balanço"}, {"pMensagem", ""}});
    // The new title reaches all three rows, the emptied message only user 3's own. coalesce is
    // needed because joining a null makes the whole text null.
    EXPECT_EQ(Linhas("TITULOTAREFA || coalesce(MENSAGEMTAREFA, '')"), "Balanço BalançoPauta BalançoPauta");

    Novo("Da Bia", Em(11, 16), {{"pUsuarios", "5"}});
    pessoa->Fila = {"Cancelar"};
    // The clash of another user in the group stops the move as well.
    EXPECT_FALSE(Mover(No(Em(11)), Em(11, 16))) << "Bia has something then";
    EXPECT_EQ(Dito().find("O usuário BIA já tem compromissos"), 0u);
    // Takes user 6 out of the group and clears user 5's clash, so that the next edit has just one
    // user to add.
    Executar("delete from AGENDAUSUARIO where CODIGOUSUARIODEST = 6 or TITULOTAREFA = 'Da Bia'");
    Editar(No(Em(11)), {{"pUsuarios", "3;5;6"}});
    EXPECT_EQ(Linhas("CODIGOUSUARIODEST || ':' || MULTIPLA"), "3:000030000000001 5:000030000000001 6:000030000000001")
        << "a further user, under the group's key";
    Novo("Outro", Em(12, 9));
    pessoa->Fila = {"Sim"};
    // Deleting one's own row of a group takes the others' rows with it.
    Calendario().Excluir(No(Em(11)));
    EXPECT_EQ(Linhas("TITULOTAREFA"), "Outro");
}

TEST_F(Agenda, NobodyLosesTheirPartInAMeetingByTheOrderOfItsUsers)
{
    Novo("Reunião", Em(11, 14), {{"pUsuarios", "3;5"}});
    // User 3's row stays with 3 although 5 is typed first; only a row for 6 is added.
    Editar(No(Em(11)), {{"pUsuarios", "5;3;6"}});
    EXPECT_EQ(Linhas("CODIGOUSUARIODEST"), "3 5 6");
    // Here 3 is no longer in the text, so the row would go to 5, who has one already.
    Editar(No(Em(11)), {{"pUsuarios", "5"}});
    EXPECT_EQ(pessoa->Recusa, "O usuário BIA já tem este compromisso.");
    EXPECT_EQ(Linhas("CODIGOUSUARIODEST"), "3 5 6");
}

TEST_F(Agenda, AnOldAppointmentGetsFurtherUsersUnderFreeNumbersOrNotAtAll)
{
    Novo("Antigo", Em(11, 14));
    Novo("Da Bia", Em(11, 14), {{"pUsuarios", "5"}});
    // Makes the database itself refuse the row for user 6, after user 3's row could already have
    // been changed.
    Executar("alter table AGENDAUSUARIO add constraint SEMCAIO check (CODIGOUSUARIODEST <> 6)");
    pessoa->Fila = {"OK"};
    Editar(No(Em(11)), {{"pUsuarios", "3..6"}, {"pAssunto", "Novo"}});
    EXPECT_NE(pessoa->Recusa, "");
    // Neither the new title nor a group key is left: the failed save was undone as a whole.
    EXPECT_EQ(Linhas("TITULOTAREFA || coalesce(MULTIPLA, '')"), "Antigo Da Bia");
    nDMConexao.EsquecerComandos();
    Executar("alter table AGENDAUSUARIO drop constraint SEMCAIO");
    pessoa->Fila = {"Cancelar"}; // for Bia, who is busy
    Editar(No(Em(11)), {{"pUsuarios", "3..6"}});
    // Declining user 5's clash skips that user alone; 6 still gets a row.
    EXPECT_EQ(Linhas("TITULOTAREFA || CODIGOUSUARIODEST"), "Antigo3 Da Bia5 Antigo6");
}

TEST_F(Agenda, OnlyARealOverlapIsAskedAbout)
{
    // From 9 to 10 and from 10 to 11: sharing an end and a start is no overlap.
    Novo("A", Em(12, 9));
    Novo("B", Em(12, 10));
    Novo("C", Em(12, 15));
    // 15:30 lies within its own old hour, from 15 to 16, which must not count.
    EXPECT_TRUE(Mover(No(Em(12), 2), Em(12, 15, 30))) << "it doesn't overlap itself";
    EXPECT_EQ(Dito(), "");
    for (const size_t movido : {1, 2}) {
        pessoa->Fila = {"Cancelar"};
        // The second is moved to overlap the first by one minute, the third to overlap it from
        // 8:30 to 9:30.
        EXPECT_FALSE(Mover(No(Em(12), movido), movido == 1 ? Em(12, 9, 59) : Em(12, 8, 30)));
        EXPECT_EQ(Dito(), "O usuário ANA já tem compromissos agendados neste mesmo período! Confirma o compromisso?");
    }
    // A concluded appointment takes up no time, so 9:30 is free for the second one.
    Calendario().ConcluirCompromisso(No(Em(12)));
    EXPECT_TRUE(Mover(No(Em(12), 1), Em(12, 9, 30)));
    EXPECT_EQ(Dito(), "");
    EXPECT_EQ(Linhas("LABELCOR"), "65535 536870912 536870912");
}

TEST_F(Agenda, EveryOccurrenceOfASeriesTakesItsTime)
{
    Novo("Visita", Em(11, 10), Semanal);
    pessoa->Fila = {"Cancelar"};
    // The series is stored as a single row for the 11th; its occurrence on the 18th has to count
    // too.
    Novo("Outro", Em(18, 10));
    EXPECT_EQ(Dito(), "O usuário ANA já tem compromissos agendados neste mesmo período! Confirma o compromisso?");
    EXPECT_EQ(Linhas("TITULOTAREFA"), "Visita");
    EXPECT_TRUE(Mover(No(Em(18)), Em(18, 10, 30))) << "it doesn't overlap itself";
    EXPECT_EQ(Dito(), "");
}

TEST_F(Agenda, AColleaguesOwnAppointmentCantBeTakenAndASharedOccurrenceStaysRemoved)
{
    Novo("Aula", Em(11, 10), Semanal);
    pessoa->Fila = {"Ocorrência"};
    // Sharing one occurrence makes a row of its own for each of the two users.
    Editar(No(Em(18)), {{"pUsuarios", "3;5"}});
    ASSERT_TRUE(Mover(No(Em(18)), Em(19, 10)));
    EXPECT_EQ(Mes(), "11 19 25");
    // Written straight into the table with user 5 as both sender and receiver, so user 3 has no
    // part in it.
    Executar(
        "insert into AGENDAUSUARIO (CODIGOUSUARIODEST, SEQAGENDA, CODIGOUSUARIOORIG, TIPOTAREFA, DATAHORAINICIO, DATAHORAFIM, TITULOTAREFA, "
        "CONCLUIDA, INDICERECORRENCIATAREFA) values (5, 90, 5, 0, '2024-03-12 15:00', '2024-03-12 16:00', 'Da Bia', '0', 0)");

    // Shows all of user 5's agenda while user 3 stays signed in.
    SetExternalVar(gCodigoUsuarioDest, 5);
    SetExternalVar(gListarCompromisso, "1");
    Calendario().Modulo.Refresh();
    TnCompromisso dela = No(Em(12));
    dela.CustomFields["CODIGOUSUARIODEST"] = 3;
    EXPECT_THROW(Calendario().Gravar(dela), Exception);
    SetConcluido(dela, true);
    EXPECT_THROW(Calendario().Gravar(dela), Exception) << "nor by ticking it off at the same time";
    // Number 90 puts this row last, and the other rows give an empty text, so the last character
    // is its user.
    EXPECT_EQ(Linhas("iif(TITULOTAREFA = 'Da Bia', CODIGOUSUARIODEST, '')").back(), '5');

    EntrarSemDireitos({}, 5);
    SetExternalVar(gCodigoUsuarioDest, {});
    Calendario().Modulo.Refresh();
    pessoa->Fila = {"Sim"};
    Calendario().Excluir(No(Em(19)));
    EntrarSemDireitos({}, 3);
    Calendario().Modulo.Refresh();
    // After user 5 deletes the shared occurrence, neither the 19th nor the series' original 18th
    // comes back for user 3.
    EXPECT_EQ(Mes(), "11 25");
}

TEST_F(Agenda, SharedOccurrencesGoWithTheirSeriesForAll)
{
    Novo("Da Bia", Em(12, 9), {{"pUsuarios", "5"}});
    Novo("Aula", Em(11, 10), Semanal);
    const auto compartilhar = [this] {
        pessoa->Fila = {"Ocorrência"};
        Editar(No(Em(25)), {{"pUsuarios", "3;5"}});
        // In order: user 5's own appointment, the series, and the shared occurrence for 3 and for
        // 5.
        EXPECT_EQ(Linhas("CODIGOUSUARIODEST"), "5 3 3 5");
    };
    compartilhar();
    // The first answer takes the whole series; the second agrees to drop its changed occurrences
    // along with the old rule.
    pessoa->Fila = {"Série", "Sim"};
    Editar(No(Em(11)), {{"pIntervalo", 2}});
    EXPECT_EQ(Linhas("CODIGOUSUARIODEST"), "5 3");
    compartilhar();
    pessoa->Fila = {"Série"};
    Calendario().Excluir(No(Em(11)));
    EXPECT_EQ(Linhas("TITULOTAREFA"), "Da Bia");
}

TEST_F(Agenda, TheUsersOfADeclinedAppointmentGetNothingOfTheNextOne)
{
    Novo("Da Bia", Em(11, 9), {{"pUsuarios", "5"}});
    Novo("Meu", Em(11, 14));
    // The editor has accepted users 5 and 6 when the clash is declined, so their list was set for
    // the save.
    pessoa->Fila = {"Cancelar"};
    Novo("Recusado", Em(11, 9), {{"pUsuarios", "5;6"}});
    Abrir();
    auto &calendario = dynamic_cast<TnFraAgenda &>(*ComFoco());
    // Dragging stores without the editor. Had the declined list stayed behind, users 5 and 6 would
    // get rows at 16 as well.
    QTest::mousePress(calendario.viewport(), Qt::LeftButton, {}, calendario.Celula(Em(11, 14)).center());
    QTest::mouseMove(calendario.viewport(), calendario.Celula(Em(11, 16)).center());
    QTest::mouseRelease(calendario.viewport(), Qt::LeftButton, {}, calendario.Celula(Em(11, 16)).center());
    EXPECT_EQ(Linhas("CODIGOUSUARIODEST || '@' || extract(hour from DATAHORAINICIO)"), "5@9 3@16");
}

TEST_F(Agenda, TheDestinationIsAUserAndTheRest)
{
    // The text after the bar is what goes to the further users; the first code is never repeated
    // in it.
    for (const auto &[texto, esperado] :
         {std::pair{"3", "3|"}, {"3;5..6", "3|5..6"}, {"3..5;8", "3|4..5;8"}, {"3..3", "3|"}, {"3;", "3|"}}) {
        const auto destinos = nOrgFrmCompromisso_U::SepararDestinos(texto);
        EXPECT_EQ(QString("%1|%2").arg(destinos.Primeiro).arg(destinos.Outros), esperado);
    }
    // "4" is well formed but names no user; the others fail already when the text is read.
    for (const char *texto : {"", ";3", "4", "3;5..", "3.5"}) {
        Novo("A", Em(11, 9), {{"pUsuarios", texto}});
        EXPECT_EQ(std::exchange(pessoa->Recusa, {}), "Usuário inválido!") << texto;
    }
    EXPECT_EQ(Linhas("1"), "");
}

TEST_F(Agenda, OccurrencesAreMovedAndRemovedWhateverDaysAreLoaded)
{
    // Six weeks from 4 March: the 4th, 11th, 18th and 25th, then 1 and 8 April.
    Novo("Visita", Em(4, 10), {{"pRepetir", 1}, {"pVezes", 6}});
    // Em counts on past the end of March: day 80 is 19 May, day 75 is 14 May.
    Novo("Férias", Em(80), {{"pDiaInteiro", 1}});
    EXPECT_TRUE(Mover(No(Em(11)), Em(75, 10)));
    pessoa->Fila = {"Ocorrência"};
    Calendario().Excluir(No(Em(4)));
    EXPECT_EQ(Mes(), "18 25");
    EXPECT_EQ(Mes(Em(40)), "1 8");
    EXPECT_EQ(Mes(Em(75)), "14 19");
    EXPECT_EQ(No(Em(80)).Finish, EncodeDateTime(2024, 5, 19, 23, 59, 59));
    // Type 1 is the series, 0 a single appointment, 4 the moved occurrence and 3 the removed one,
    // which is kept as a concluded row.
    EXPECT_EQ(Linhas("TIPOTAREFA || '/' || CONCLUIDA"), "1/0 0/0 4/0 3/1");
    Dito();
    // The row that marks the removed occurrence must not count as taking its time.
    Novo("No lugar da removida", Em(4, 10));
    EXPECT_EQ(Dito(), "");

    pessoa->Fila = {"Série", "OK"};
    Editar(No(Em(18)), {{"pAssunto", "Vistoria"}});
    EXPECT_EQ(No(Em(25)).Caption, "Vistoria");
    EXPECT_EQ(Linhas("TIPOTAREFA"), "1 0 4 3 0");
}

TEST_F(Agenda, ASeriesTakesItsRowsWithItWhenItGetsAnotherRuleOrGoes)
{
    Novo("Visita", Em(4, 10), Semanal);
    Mover(No(Em(11)), Em(12, 10));
    // "Não" leaves the weekly rule and the moved 12th as they were. "Sim" applies the interval of
    // two weeks, and the 12th goes.
    for (const auto &[resposta, mes] : {std::pair{"Não", "4 12 18 25"}, {"Sim", "4 18"}}) {
        pessoa->Fila = {"Série", resposta};
        Editar(No(Em(4)), {{"pIntervalo", 2}});
        EXPECT_EQ(Mes(), mes);
    }
    // Day 100 is 8 June, outside the month in sight; deleting the series has to reach that row all
    // the same.
    Mover(No(Em(18)), Em(100, 10));
    pessoa->Fila = {"Série"};
    Calendario().Excluir(No(Em(4)));
    EXPECT_EQ(Linhas("1"), "");
}

TEST_F(Agenda, ASeriesIsNotLostByNamingFurtherUsers)
{
    Novo("Visita", Em(4, 10), Semanal);
    pessoa->Fila = {"Série"};
    // The rule is still set, so a second user is refused and the series stays whole.
    Editar(No(Em(11)), {{"pUsuarios", "3;5"}});
    EXPECT_EQ(pessoa->Recusa, "Um compromisso recorrente só pode ter um usuário.");
    EXPECT_EQ(Mes(), "4 11 18 25");
    pessoa->Fila = {"Série"};
    // Here the rule is taken away on purpose, so the series becomes a single appointment for both
    // users.
    Editar(No(Em(11)), {{"pRepetir", Variant()}, {"pUsuarios", "3;5"}});
    EXPECT_EQ(Linhas("CODIGOUSUARIODEST || '/' || TIPOTAREFA"), "3/0 5/0");
}

TEST_F(Agenda, ASeriesIsConcludedWholeInPartOrOnce)
{
    // Daily up to the 7th, which is included although pAte stands at its midnight.
    Novo("Remédio", Em(1, 8), {{"pRepetir", 0}, {"pAte", Em(7)}});
    pessoa->Fila = {"Ocorrência"};
    Calendario().Excluir(No(Em(2)));
    // Each step starts from what the one before it left. After the 2nd was removed, six days
    // remain.
    const struct {
        int Dia;
        bool Concluir;
        const char *Resposta, *Mes;
    } passos[] = {{6, true, "Ocorrência", "1 3 4 5 6* 7"},
                  {3, true, "Série", "1* 3* 4* 5* 6* 7*"},
                  {4, false, "Série até essa Ocorrência", "1 3 4 5* 6* 7*"},
                  {5, false, "Série", "1 3 4 5 6 7"},
                  {5, true, "Série até essa Ocorrência", "1* 3* 4* 5* 6 7"}};
    for (const auto &passo : passos) {
        pessoa->Fila = {passo.Resposta};
        passo.Concluir ? Calendario().ConcluirCompromisso(No(Em(passo.Dia))) : Calendario().ReiniciarCompromisso(No(Em(passo.Dia)));
        EXPECT_EQ(Mes(), passo.Mes);
    }
    // Restarting the series must not bring the removed 2nd back, so its row stays concluded.
    EXPECT_EQ(Valor("select CONCLUIDA from AGENDAUSUARIO where TIPOTAREFA = 3").AsString(), "1");
}

TEST_F(Agenda, AnotherUsersAgendaIsSeenWholeOrAsSentAndIsNotOnesOwn)
{
    Novo("Enviado", Em(12, 9), {{"pUsuarios", "5"}});
    Novo("Meu", Em(13, 9));
    EntrarSemDireitos({}, 5);
    Novo("Dela", Em(14, 9));
    nDMConexao.CodigoUsuario = 3;
    // "2" lists what user 3 has sent to the chosen user, "1" the whole agenda of that user.
    for (const auto &[listar, usuario, mes] : {std::tuple{"2", 3, "13"}, {"2", 5, "12"}, {"1", 5, "12 14"}}) {
        NaJanela([&](QWidget &) {
            // The dialog just opened is the last of the open modules.
            auto &selecao = dynamic_cast<TnpqPowerParam &>(*DMsAbertos().back());
            selecao.Param("pListar") = listar;
            selecao.Param("pUsuarioDest") = usuario;
            Tecla(Qt::Key_F9);
        });
        Calendario().Modulo.Form()->FindAction("ActCfgUsuario")->Execute();
        EXPECT_EQ(Mes(), mes);
    }
    // Seeing user 5's own appointment gives no right to move or delete it.
    EXPECT_THROW(Mover(No(Em(14)), Em(15, 9)), Exception);
    pessoa->Fila = {"Sim"};
    EXPECT_THROW(Calendario().Excluir(No(Em(14))), Exception);
    EXPECT_EQ(Mes(), "12 14");

    // Signs in without the right to make appointments.
    EntrarSemDireitos({"DireitoPodeAgendarCompromisso"}, 3);
    EXPECT_THROW(Novo("Sem direito", Em(20, 9)), Exception);
}

TEST_F(Agenda, AWeeklyVisitIsPlannedMovedConcludedAndRemindedOfByKeys)
{
    TnFrmMenuMirvane menu;
    // Ten minutes, so the timer doesn't fire by itself here; the test triggers it where it needs
    // it.
    menu.LigarAvisos(nOrgSFuncoesAgenda_U::ExibirAvisosAgenda, 600'000);
    menu.FormCreate();
    menu.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&menu));
    QCoreApplication::processEvents();
    QTest::keyClick(&menu, Qt::Key_A, Qt::ShiftModifier | Qt::ControlModifier);
    NaJanela([](QWidget &) {
        EXPECT_FALSE(Calendario().Modulo.Form()->FindAction("actLembrete")->Enabled());
        Digitar("Visita");
        Digitar("Rua XV");
        for (int i = 0; i < 5; ++i)
            Tecla(Qt::Key_Return);
        Tecla(Qt::Key_Return);
        Digitar("10:00");
        for (int i = 0; i < 5; ++i)
            Tecla(Qt::Key_Return);
        Digitar("S");
        for (int i = 0; i < 3; ++i)
            Tecla(Qt::Key_Return);
        Letras("Levar a chave");
        Tecla(Qt::Key_S, Qt::ControlModifier);
    });
    Tecla(Qt::Key_F3);
    ASSERT_EQ(Linhas("INFORECORRENCIATAREFA || ' ' || MENSAGEMTAREFA"), "S;1;0; Levar a chave") << Dito();
    menu.activateWindow();
    Tecla(Qt::Key_2, Qt::AltModifier);
    Tecla(Qt::Key_Tab);
    EXPECT_EQ(Calendario().Selecionado().value().Finish, Em(11, 10, 30));
    Tecla(Qt::Key_F10, Qt::ShiftModifier);
    // The answer has to wait in the queue before the menu key, as concluding an occurrence of a
    // series asks at once.
    pessoa->Fila = {"Ocorrência"};
    QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_C);
    menu.activateWindow();
    // Goes on a week to the 18th, and Ctrl+Right then moves that occurrence to the 19th.
    Tecla(Qt::Key_PageDown);
    Tecla(Qt::Key_Right, Qt::ControlModifier);
    EXPECT_EQ(Mes(), "11* 19 25");

    // One minute before the start nothing is due yet.
    FixarRelogio(Em(19, 9, 59));
    EXPECT_FALSE(nOrgSFuncoesAgenda_U::PodeAvisarAgenda());
    Dito();
    Tecla(Qt::Key_L, Qt::ShiftModifier | Qt::ControlModifier);
    EXPECT_EQ(Dito(), "Não há compromissos a lembrar.");
    Tecla(Qt::Key_Escape);
    FixarRelogio(Em(19, 10));
    QString lembrado;
    NaJanela([&](QWidget &janela) {
        Tecla(Qt::Key_Space);
        lembrado = janela.findChildren<QLabel *>().last()->text();
        // The reminder comes unasked, so stray Tabs and blanks must not press any of its buttons.
        for (int i = 0; i < 3; ++i) { // the rest of what somebody was typing
            Tecla(Qt::Key_Tab);
            Tecla(Qt::Key_Space);
        }
        EXPECT_EQ(janela.findChild<QTreeWidget *>()->topLevelItemCount(), 1) << "it concludes nothing";
        EXPECT_TRUE(janela.isVisible());
        Tecla(Qt::Key_Escape);
    });
    QMetaObject::invokeMethod(&menu.nTimer, "timeout");
    EXPECT_EQ(lembrado, "Horário Início: Terça-Feira, 19 de Março de 2024 10:00");

    // One that falls due while the editor is open comes when that closes.
    lembrado.clear();
    NaJanela([&](QWidget &) {
        // The editor holds reminders back, so this one must not show before Escape has closed it.
        QMetaObject::invokeMethod(&menu.nTimer, "timeout");
        Tecla(Qt::Key_Escape);
    });
    Calendario().CreateEventUsingDialog();
    // Set up only now that the editor has returned; processEvents then lets the waiting reminder
    // open.
    NaJanela([&](QWidget &janela) {
        lembrado = janela.windowTitle();
        Tecla(Qt::Key_Escape);
    });
    QCoreApplication::processEvents();
    EXPECT_EQ(lembrado, "Lembrete");
    EXPECT_EQ(Calendario().Visao(), nvMes) << "the view is kept from the last time";
}

TEST_F(Agenda, RemindersArePutOffAndConcludedInTheirOwnMonths)
{
    // Day -40 is 20 January and day 0 is 29 February, so the reminders lie in several months.
    Novo("Janeiro", Em(-40, 9));
    Novo("Virada", Em(0, 23, 30));
    Novo("Inteiro", Em(10), {{"pDiaInteiro", 1}});
    Novo("Hoje", Em(11, 7));
    Novo("Amanhã", Em(12, 7));
    // User 5's agenda is in view, while the reminders are those of user 3; the view has to be the
    // same afterwards.
    SetExternalVar(gCodigoUsuarioDest, 5);
    NaJanela([&](QWidget &janela) {
        const auto *lista = janela.findChild<QTreeWidget *>();
        const auto clicar = [&](const char *caption) {
            for (QAction *acao : lista->actions())
                if (acao->text() == caption)
                    acao->trigger();
        };
        // The fifth begins tomorrow and isn't due.
        EXPECT_EQ(lista->topLevelItemCount(), 4);
        for (const auto &[prazo, dito] : {std::pair{"abc", "Valor 'abc' é inválido para remarcar compromisso(s)."},
                                          {"-1 dia", "Valor '-1' é inválido para remarcar compromisso(s)."},
                                          {"45", "Compromisso de dia inteiro não pode ser remarcado em minutos."},
                                          {"1 semana", ""}}) {
            // Selected again in each round, because putting off rebuilds the list.
            clicar("&Selecionar Todos");
            janela.findChild<QComboBox *>()->setEditText(prazo);
            clicar("Re&marcar");
            EXPECT_EQ(Dito(), dito);
        }
        clicar("Concluir &Tudo");
    });
    Calendario().Modulo.Form()->FindAction("actLembrete")->Execute();
    EXPECT_EQ(Linhas("extract(day from DATAHORAINICIO) || '.' || extract(minute from DATAHORAINICIO) || '/' || CONCLUIDA"),
              "27.45/1 8.15/1 17.0/0 18.45/0 12.0/0");
    EXPECT_EQ(UsuarioVisto(), 5);
}

TEST_F(Agenda, TheSearchGoesToAnAppointmentInSight)
{
    CriarEscritorio();
    CriarImovel(1, 7);
    CriarPessoa(9, "Davi");
    Selecao().SetParam("CodigoEscrit", 1);
    Novo("Zeladoria", Em(12, 9), {{"pMensagem", "Levar a CHAVE"}, {"CODIGOIMOVEL", 7}});
    Novo("Chaveiro", Em(20, 15), {{"CODIGOPESSOAFIN", 9}});
    Novo("Almoço", Em(21, 12));
    Mes();
    Abrir();
    Tecla(Qt::Key_F11);
    nOrgFraLocalizar_U::TnOrgFraLocalizar *busca = nullptr;
    // Climbs from the focused control to the search bar that holds it.
    for (QWidget *parte = ComFoco(); parte && !busca; parte = parte->parentWidget())
        busca = dynamic_cast<decltype(busca)>(parte);
    for (const auto &[filtro, valor, achados] : {std::tuple<const char *, Variant, int>{"CODIGOIMOVEL", 7, 1},
                                                 {"CODIGOPESSOAFIN", 9, 1},
                                                 {"pAte", Em(20), 2},
                                                 {"pDe", Em(21), 1}}) {
        busca->Filtros.Param(filtro) = valor;
        busca->Localizar();
        EXPECT_EQ(busca->ClientDataSet.RecordCount(), achados) << filtro;
        // Emptied again, so that each filter is tried by itself.
        busca->Filtros.Param(filtro) = Variant();
    }
    Tecla(Qt::Key_Escape);
    // Finds "CHAVE" in a message and "Chaveiro" in a title, whatever the case.
    Digitar("chave");
    EXPECT_EQ(busca->ClientDataSet["NomePessoa"].AsString(), "Davi");
    Tecla(Qt::Key_Return);
    EXPECT_TRUE(busca->ClientDataSet["DescrImovel"].AsString().endsWith("XV de Novembro"));
    // Return went on to the other hit; with Ctrl it takes the calendar there.
    Tecla(Qt::Key_Return, Qt::ControlModifier);
    EXPECT_EQ(Calendario().Selecionado().value().Caption, "Zeladoria");
    EXPECT_EQ(Calendario().Dia(), Em(12));
    Tecla(Qt::Key_F11);
}

TEST_F(Agenda, TheNavigatorLoadsTheMonthsThatItGoesTo)
{
    Novo("Abril", Em(46, 9));
    Novo("Maio", Em(81, 9));
    Calendario().SelecionarDia(Em(11));
    Abrir();
    QWidget *navegador = nullptr;
    for (QWidget *parte : form->findChildren<QWidget *>())
        navegador = dynamic_cast<TnNavegadorMeses *>(parte) ? parte : navegador;
    const auto visto = [] {
        const auto &eventos = Calendario().Eventos();
        return (FormatDateTime("dd/mm", Calendario().Dia()) + (eventos.empty() ? "" : " " + eventos[0].Caption)).toStdString();
    };
    const QSize umMes = navegador->size();
    const auto clicar = [&](int linha, int coluna) {
        // Clicks the middle of a cell in a month of 7 columns and 8 rows: column 6 is at 13/14 of
        // the width. Row 0 holds the arrows, and the weeks begin at row 2.
        QTest::mouseClick(navegador, Qt::LeftButton, {}, {umMes.width() * (2 * coluna + 1) / 14, umMes.height() * (2 * linha + 1) / 16});
        return visto();
    };
    EXPECT_EQ(clicar(0, 6), "11/04");
    // April 2024 begins on a Monday, so the third week's Monday is the 15th.
    EXPECT_EQ(clicar(4, 1), "15/04 Abril");
    EXPECT_EQ(clicar(7, 1), "06/05") << "a day of the next month turns to it";
    EXPECT_EQ(clicar(5, 1), "20/05 Maio");
    EXPECT_EQ(clicar(0, 0), "20/04");

    Tecla(Qt::Key_Tab);
    ASSERT_EQ(ComFoco(), navegador);
    // Each key goes on from the day before it; Home returns to the 11th of March, which is today
    // here.
    for (const auto &[tecla, dia] : {std::pair{Qt::Key_PageDown, "20/05 Maio"},
                                     {Qt::Key_Left, "19/05"},
                                     {Qt::Key_Up, "12/05"},
                                     {Qt::Key_Home, "11/03"},
                                     {Qt::Key_PageUp, "11/02"}}) {
        Tecla(tecla);
        EXPECT_EQ(visto(), dia);
    }
    // Two by two months starting with February, so the appointments of April and May are both
    // loaded.
    Calendario().SetMeses(2, 2);
    EXPECT_EQ(Calendario().Modulo.nClientDataSet.RecordCount(), 2) << "February to May";
    Calendario().SetMeses(1, 1);
}

TEST_F(Agenda, TheEnterpriseProductLinksAContact)
{
    // Closed and opened again around the change, so that the package is set up for the other
    // product.
    FecharPacote("orgagenda");
    Programa().Produto = 0;
    AbrirPacote("orgagenda");
    Executar("insert into CONTATO (CODIGOCONTATO, NOMECONTATO) values (4, 'Eva')");
    Novo("Ligar", Em(11, 9), {{"CODIGOCONTATO", 4}, {"pUsuarios", "3;5"}, {"pConcluir", 1}});
    EXPECT_EQ(Linhas("CODIGOCONTATO || '/' || LABELCOR"), "4/65535 4/65535");
    EXPECT_FALSE(Calendario().Modulo.nClientDataSet.FindField("CODIGOIMOVEL"));
    // Reopening through one user's row reopens it for the other user too.
    Editar(No(Em(11)), {{"pConcluir", 0}});
    EXPECT_EQ(Linhas("CONCLUIDA || '/' || LABELCOR"), "0/536870912 0/536870912");
}
