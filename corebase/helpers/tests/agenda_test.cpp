/*
 * Checks the agenda's helpers: the reminder interval, the query for a user's appointments, the
 * hook that allows reminders and the filter on interested persons. The clock, the hook and the
 * logged user are global, so the test that changes one puts it back itself.
 */
#include "nBancoDeTeste.h"
#include "nDireitoUsuario.h"
#include "nOrgSFuncoesAgenda_U.h"
#include "nPrograma.h"
#include "nUtilDB.h"

using namespace nOrgSFuncoesAgenda_U;

struct Agenda : BancoDeTeste {};

TEST_F(Agenda, ReminderInterval)
{
    EXPECT_EQ(PegarTempoAtualizaAgenda(), 900000);
    // The option is in minutes and the answer in milliseconds: 5 gives 300000. A stored 0 stays 0,
    // while null gives the default of 15 minutes.
    const std::pair<Variant, int> tempos[] = {{5, 300000}, {0, 0}, {{}, 900000}};
    for (const auto &[minutos, tempo] : tempos) {
        Executar("update OPCAOSISTEMA set TEMPOATUALIZAAGENDA = :M", {minutos});
        EXPECT_EQ(PegarTempoAtualizaAgenda(), tempo);
    }
}

TEST_F(Agenda, AppointmentsOfTheUserUntilTonight)
{
    const TDateTime hoje = EncodeDate(2024, 6, 10);
    // Noon, so that a query ending at the present moment would miss the appointment of the late
    // evening.
    FixarRelogio(hoje + 0.5);
    // User 4 has one three days ago and one within the last second of today, and both count. The
    // one at midnight belongs to tomorrow and the last to user 5, which leaves 2.
    const std::tuple<int, TDateTime> compromissos[] = {{4, hoje - 3}, {4, hoje + 0.99999}, {4, hoje + 1}, {5, hoje}};
    for (const int usuario : {4, 5})
        Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIOCOMPL, NOMEUSUARIO, SENHAUSUARIO) values (:C, 'Ana', :N, '')",
                 {usuario, QString::number(usuario)});
    int seq = 0;
    for (const auto &[usuario, inicio] : compromissos)
        Executar(
            "insert into AGENDAUSUARIO (CODIGOUSUARIOORIG, SEQAGENDA, CODIGOUSUARIODEST, DATAHORAINICIO, INDICERECORRENCIATAREFA) values (4, :S, :U, :I, 0)",
            {++seq, usuario, inicio});
    const auto linhas = ExecutarSQL(SelectAgendaUsuario() + " order by SEQAGENDA", {4});
    FixarRelogio({});
    EXPECT_EQ(GetFieldRecordValues(*linhas, "SEQAGENDA").size(), 2u);
    // The text is compared whole, including the space after "Outros" and the final line break.
    EXPECT_EQ(GetNomesValoresTipoPessoa(),
              "Proprietário(a)=1\r\nInquilino(a)=2\r\nInteressado(a)=3\r\nConstrutora=6\r\nFiador(a)=10\r\nOutros =99\r\n");
}

TEST_F(Agenda, OnlyAnExistingAgendaHasReminders)
{
    // Without a hook the answer is no; with one, the hook decides.
    EXPECT_FALSE(PodeAvisarAgenda());
    FOnPodeAvisarAgenda = [] { return true; };
    EXPECT_TRUE(PodeAvisarAgenda());
    FOnPodeAvisarAgenda = {};
}

TEST_F(Agenda, InterestedPersonsOfOthersNeedTheFullRight)
{
    // With no user logged there is no restriction, so the filter is empty.
    EXPECT_EQ(FiltroAcessoInteressadoImobiliario("T"), "");
    Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIOCOMPL, NOMEUSUARIO, SENHAUSUARIO) values (4, 'Ana', 'ANA', '')");
    Executar("insert into GRUPOUSUARIO values (1, 'Corretores')");
    Executar("insert into USUARIOGRUPOUSU values (1, 4)");
    // ndLer is less than the full right, so the user is limited to his own records.
    TnDMDireitoUsuario::Gravar(1, PegarModuloAtual(), {{TnAction{.Name = "DireitoInteressado"}.CodigoObjeto(), ndLer}});
    nDMConexao.CodigoUsuario = 4;
    // The rights must be loaded again after the user changes, here and when he is reset below.
    DireitoUsuario().Atualizar();
    EXPECT_EQ(FiltroAcessoInteressadoImobiliario("T"), "T.CodigoUsuario = 4");
    EXPECT_EQ(FiltroAcessoInteressadoImobiliario(), "CodigoUsuario = 4");
    nDMConexao.CodigoUsuario = 0;
    DireitoUsuario().Atualizar();
}
