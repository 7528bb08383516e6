/*
 * Shows a user's appointments on screen and decides which changes to them are accepted. The
 * constructor hooks three free functions into the module's storage: inserts and edits go through a
 * conflict check, while edits and deletions also need a right over the appointment. Buttons and
 * the popup menu lead to the other methods, which refresh, switch user, show reminders or mark
 * appointments concluded. Which user's agenda is in sight depends on an external variable shared
 * with the module, so code that changes it must put it back and refresh. View settings are read on
 * construction and written on destruction.
 */
#include "nOrgAgenda_U.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nFrmMenu.h"
#include "nOrgFrmCompromisso_U.h"
#include "nOrgFrmLembrete_U.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nSecaoUsuario.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include <QMenu>
#include <QScopeGuard>

using namespace nOrgDMAgendaUsuario_U;

namespace nOrgAgenda_U {
namespace {

QString Secao() { return PegarSectionUsuario("nOrgFMAgendaUsuario"); }

/// The others of a group are asked about when it moves.
bool SemConflito(const TnCompromisso &compromisso)
{
    // The first entry is the user the appointment is for, or the logged-in user when that field
    // holds no number. It is also bound to :PRIMEIRO below, so nobody is asked about twice.
    VariantList usuarios{VarToIntDef(compromisso.Custom("CODIGOUSUARIODEST"), nDMConexao.CodigoUsuario)};
    const auto &lido = compromisso.Lido;
    // Needs both a group and an earlier reading with other times. For a group of users 5, 8 and
    // 11, with 5 as the target, moving 9:00 to 10:00 checks all three; changing just the caption,
    // or inserting a new appointment, checks 5 alone.
    if (const Variant grupo = compromisso.Custom("MULTIPLA");
        !grupo.IsNull() && lido && (lido->Start != compromisso.Start || lido->Finish != compromisso.Finish))
        for (const Variant &outro : GetFieldRecordValues(
                 *ExecutarSQL(
                     "select CODIGOUSUARIODEST from AGENDAUSUARIO where MULTIPLA = :GRUPO and CODIGOUSUARIODEST <> :PRIMEIRO order by 1",
                     {grupo, usuarios.front()}),
                 "CODIGOUSUARIODEST"))
            usuarios.push_back(outro);
    // Stops at the first user for whom VerificaEventos returns false, so later ones are not asked
    // about.
    return std::ranges::all_of(usuarios, [&](const Variant &usuario) {
        return VerificaEventos(usuario.AsInteger(), compromisso.Start, compromisso.Finish, &compromisso);
    });
}

void cxSchedulerDBStorageEventInserted(const TnCompromisso &compromisso, bool &handled)
{
    // A concluded appointment skips the conflict check, here and in the edit handler.
    handled = !Concluido(compromisso) && !SemConflito(compromisso);
}

/// Anybody who sees an appointment may tick it off; that takes nothing else along.
bool SoConclui(const TnCompromisso &compromisso)
{
    // Compares what was read with what is about to be saved; a field left out of this tuple can
    // change without the edit losing its exemption from the permission check.
    const auto dados = [](const TnCompromisso &c) {
        return std::tuple(c.Caption, c.Location, c.Message, c.RecurrenceInfo, c.Start.Partes(), c.Finish.Partes(),
                          c.Custom("CODIGOUSUARIODEST").AsString());
    };
    return Concluido(compromisso) && (!compromisso.Lido || dados(*compromisso.Lido) == dados(compromisso));
}

void cxSchedulerDBStorageEventModified(const TnCompromisso &compromisso, bool &handled)
{
    // Leaves handled untouched. An appointment with no originating user is open to everybody, and
    // a mere conclusion needs neither permission nor a conflict check.
    if (compromisso.Custom("CODIGOUSUARIOORIG").IsNull() || SoConclui(compromisso))
        return;
    // Permission comes before the conflict check, so a user without the right gets the exception
    // and no question about conflicts.
    if (!UsuarioPodeAlterarEvento(compromisso))
        throw Exception("Não é permitido alterar um compromisso agendado por outro usuário");
    handled = !Concluido(compromisso) && !SemConflito(compromisso);
}

void cxSchedulerDBStorageEventDeleted(const TnCompromisso &compromisso, bool &)
{
    if (!UsuarioPodeAlterarEvento(compromisso))
        throw Exception("Não é permitido excluir um compromisso agendado por outro usuário");
}

}

/// Whose it becomes says nothing about whose it is.
bool UsuarioPodeAlterarEvento(const TnCompromisso &compromisso)
{
    // Uses the values as read, when there are any. If user 7 reassigns to himself an appointment
    // read with origin 3 and target 5, the comparison is still with 3 and 5 and he is refused.
    const TnCompromisso &lido = compromisso.Lido ? *compromisso.Lido : compromisso;
    const Variant usuario = nDMConexao.CodigoUsuario;
    return lido.Custom("CODIGOUSUARIOORIG") == usuario || lido.Custom("CODIGOUSUARIODEST") == usuario;
}

QString GetNomeUsuario(int64_t codigo)
{
    const Variant nome = PegarValorCampo("USUARIO", "NOMEUSUARIO", "CODIGOUSUARIO = :CODIGO", {codigo});
    return nome.IsNull() ? "ADMINISTRADOR" : nome.AsString();
}

TnOrgAgenda::TnOrgAgenda(TnOrgDMAgendaUsuario &modulo) : TnAgenda(modulo.cxSchedulerDBStorage), Modulo(modulo)
{
    // Runs before OnPeriodChanged is assigned, so restoring the saved view cannot reach
    // Modulo.FormActivate through that handler.
    LerConfiguracao();
    Storage.OnEventInserted = cxSchedulerDBStorageEventInserted;
    Storage.OnEventModified = cxSchedulerDBStorageEventModified;
    Storage.OnEventDeleted = cxSchedulerDBStorageEventDeleted;
    CriarEditor = [this] { return std::make_unique<nOrgFrmCompromisso_U::TnOrgFrmCompromisso>(*this); };
    AntesDeAbrir = [this] { validausuario(); };
    OnEventPopupMenu = [this](QMenu &menu, const TnCompromisso &compromisso) { cxSchedulerEventPopupMenuPopup(menu, compromisso); };
    OnPeriodChanged = [this] { Modulo.FormActivate(); };
    nOrgFrmCompromisso_U::IncluirRotulos();
    CriarBotoes(*modulo.Form());
}

TnOrgAgenda::~TnOrgAgenda() { GravarConfiguracao(); }

void TnOrgAgenda::LerConfiguracao()
{
    const TnINI ini = CriarINIModuloCfg();
    const auto ler = [&](const char *chave, int padrao) { return int(VarToIntDef(ini.Ler(Secao(), chave), padrao)); };
    // A stored number outside the range is pulled to the nearest end before the cast, so the enum
    // never gets a value beyond nvDia to nvSemanaTrabalho.
    SetVisao(TnVisaoAgenda(std::clamp<int>(ler("TipoVisualizacao", nvDia), nvDia, nvSemanaTrabalho)));
    SetMeses(ler("LinhaMeses", 1), ler("ColunaMeses", 1));
    SetEscalaTempo(ler("EscalaTempo", 30));
}

void TnOrgAgenda::GravarConfiguracao() const
{
    TnINI ini = CriarINIModuloCfg();
    // These keys must match the ones LerConfiguracao asks for, or the setting falls back to its
    // default on the next opening.
    const std::pair<const char *, int> valores[] = {
        {"TipoVisualizacao", Visao()}, {"LinhaMeses", LinhaMeses()}, {"ColunaMeses", ColunaMeses()}, {"EscalaTempo", EscalaTempo()}};
    for (const auto &[chave, valor] : valores)
        ini.Gravar(Secao(), chave, QString::number(valor));
}

// ---- buttons

void TnOrgAgenda::CriarBotoes(TnFormulario &form)
{
    const auto atualizar = [this] {
        Selecionar({});
        Modulo.Refresh();
    };
    form.CriarToolButton("Atualizar", "Ler os compromissos novamente", "F5", atualizar, "atualizar").Name = "actDataSetRefresh";
    form.CriarToolButton(
            "Novo Compromisso", "Cadastrar Novo Compromisso", "F3", [this] { CreateEventUsingDialog(); }, "novo")
        .Name = "actNewEvent";
    form.CriarToolButton("Usuário", "Seleção Usuário", "F6", [this] { ActCfgUsuarioExecute(); }).Name = "ActCfgUsuario";
    form.CriarToolButton("Lembrete", "Lembrete", "Shift+Ctrl+L", [this] { actLembreteExecute(); }, "historico").Separador = true;
}

void TnOrgAgenda::validausuario() const
{
    // One's own agenda needs no special right; the exception stops the opening when AntesDeAbrir
    // calls this.
    if (UsuarioVisto() != nDMConexao.CodigoUsuario && !PodeAgendarParaOutros())
        throw Exception("Não tem direito de agendar um compromisso para outro usuário");
}

void TnOrgAgenda::ActCfgUsuarioExecute()
{
    Selecionar({});
    SetExternalVar("pUsuarioOrig", nDMConexao.CodigoUsuario);
    ShowModal(*ExigirDMNovo("TnOrgDPUsuario"));
}

void TnOrgAgenda::actLembreteExecute()
{
    // Ticks missed during this dialog are not replayed, since the user is already looking at the
    // reminders.
    const TnSemLembretes pausa(*this, false);
    nOrgFrmLembrete_U::TnOrgFrmLembrete frmLembrete(*this);
    if (!frmLembrete.CriarListEventos()) {
        nMessageDlg("Não há compromissos a lembrar.", mtInformation);
        return;
    }
    // The reminders are the user's own, whoever's agenda is in sight.
    const auto ver = [this](const Variant &usuario) {
        SetExternalVar(gCodigoUsuarioDest, usuario);
        Modulo.Refresh();
    };
    // User and day are noted before the first ver, because that call replaces the variable and
    // refreshes.
    const Variant visto = Selecao().Param(gCodigoUsuarioDest);
    const TDateTime dia = Dia();
    // Puts the variable back even if the dialog or a refresh throws; the normal path also calls
    // ver(visto), which reloads the agenda.
    const auto restaurar = qScopeGuard([&] { SetExternalVar(gCodigoUsuarioDest, visto); });
    ver({});
    frmLembrete.exec();
    ver(visto);
    SelecionarDia(dia);
}

TnOrgAgenda::TnSemLembretes::TnSemLembretes(const TnOrgAgenda &agenda, bool lembrarDepois)
    : lembrete(*agenda.Modulo.Form()->FindAction("actLembrete")), estavaLigado(lembrete.Enabled()), ouvinte(std::make_shared<QObject>())
{
    // The previous state was captured in the initialiser list, so pauses can nest: an inner one
    // finds the button off, leaves it off and replays nothing.
    lembrete.SetEnabled(false);
    // The listener is the connection's context object, so its destruction disconnects the lambda
    // that writes to this pause.
    if (MainForm() && lembrarDepois)
        QObject::connect(&MainForm()->nTimer, &QTimer::timeout, ouvinte.get(), [this] { perdido = true; });
}

TnOrgAgenda::TnSemLembretes::~TnSemLembretes()
{
    lembrete.SetEnabled(estavaLigado);
    // However many ticks were missed, one timeout is replayed. It is queued, so it runs from the
    // event loop and not inside this destructor.
    if (perdido && estavaLigado && MainForm())
        QMetaObject::invokeMethod(&MainForm()->nTimer, "timeout", Qt::QueuedConnection);
}

// ---- the menu of an appointment

void TnOrgAgenda::cxSchedulerEventPopupMenuPopup(QMenu &menu, const TnCompromisso &compromisso)
{
    const auto item = [&](const char *caption, std::function<void()> acao) {
        menu.addSeparator();
        // Exceptions are shown here because they must not escape into Qt's event handling.
        return menu.addAction(caption, &menu, [acao] {
            try {
                acao();
            } catch (const std::exception &erro) {
                nShowException(erro);
            }
        });
    };
    for (QAction *proprio : menu.actions())
        if (proprio->objectName() == "Rotulo")
            proprio->setVisible(!Concluido(compromisso));
    // The appointment is captured by value, as the action may run after the caller's reference is
    // gone. The new state is the opposite of that copy's, not the state of the check mark.
    QAction *concluido = item("&Concluído", [this, compromisso] { Concluir(compromisso, !Concluido(compromisso)); });
    concluido->setCheckable(true);
    concluido->setChecked(Concluido(compromisso));
    if (PegarProduto() == 2)
        item("Contato &Pessoa", [this, pessoa = compromisso.Custom("CODIGOPESSOAFIN").AsInteger()] { AbrirConsultaPessoaContato(pessoa); });
}

void TnOrgAgenda::AbrirConsultaPessoaContato(int64_t pessoa) const
{
    const auto contatos = ExigirDMNovo<TnDMClientDataSet>("TnMobDCPESSOACONTATO");
    // Person zero leaves the filter unset, so the contacts open without restriction to one person.
    if (pessoa)
        contatos->Filtrar = ValorParaSQL("t_t.CODIGOPESSOAFIN", "=", pessoa);
    ShowModal(*contatos);
}

QStringList TnOrgAgenda::Usuarios(const TnCompromisso &compromisso)
{
    VariantList codigos{compromisso.Custom("CODIGOUSUARIODEST")};
    // For a group the codes come from the table and replace the single one taken from the
    // appointment.
    if (const Variant grupo = compromisso.Custom("MULTIPLA"); !grupo.IsNull())
        codigos = GetFieldRecordValues(
            *ExecutarSQL("select CODIGOUSUARIODEST from AGENDAUSUARIO where MULTIPLA = :pMultipla order by 1", {grupo}),
            "CODIGOUSUARIODEST");
    QStringList linhas;
    // Pads to four digits without cutting: 7 becomes "0007", while 12345 stays whole.
    for (const Variant &codigo : codigos)
        linhas << QString::number(codigo.AsInteger()).rightJustified(4, '0') + " - " + GetNomeUsuario(codigo.AsInteger());
    return linhas;
}

// ---- concluding

void TnOrgAgenda::Concluir(const TnCompromisso &compromisso, bool sim)
{
    if (!compromisso.EhOcorrencia())
        return ConcluirEvento(compromisso, sim);
    const QString pergunta = QString("\"%1\" é um compromisso recorrente. Deseja %2 a série de compromisso ou só esta ocorrência?")
                                 .arg(compromisso.Caption, sim ? "concluir" : "reinicar");
    // Case numbers follow the order of the button captions. Any other answer matches no case and
    // changes nothing.
    switch (nMessageDlg(pergunta, mtConfirmation, {"Série", "Série até essa Ocorrência", "Ocorrência"}, 2)) {
    case 0: return ConcluirSerie(compromisso, sim);
    case 1: return ConcluirSerieAteAtual(compromisso, sim);
    case 2: return ConcluirEvento(compromisso, sim);
    }
}

// Takes a copy, so the caller's appointment keeps its old state.
void TnOrgAgenda::ConcluirEvento(TnCompromisso compromisso, bool sim)
{
    SetConcluido(compromisso, sim);
    Gravar(compromisso);
}

void TnOrgAgenda::ConcluirSerie(const TnCompromisso &ocorrencia, bool sim)
{
    const TnCompromisso serie = Storage.Serie(ocorrencia);
    // Occurrences altered on their own are stored apart from the series, so they must be marked
    // too; the series itself goes first.
    std::vector<TnCompromisso> todos = Storage.Alteradas(serie);
    todos.insert(todos.begin(), serie);
    for (TnCompromisso &compromisso : todos)
        SetConcluido(compromisso, sim);
    Storage.GravarTodos(std::move(todos));
}

void TnOrgAgenda::ConcluirSerieAteAtual(const TnCompromisso &ocorrencia, bool sim)
{
    std::vector<TnCompromisso> todos = Storage.OcorrenciasAte(ocorrencia);
    // Drops those already in the wanted state. With occurrences 1 to 4, number 2 concluded and 4
    // chosen, concluding saves 4, 3 and 1 in that order.
    std::erase_if(todos, [&](const TnCompromisso &compromisso) { return Concluido(compromisso) == sim; });
    std::ranges::reverse(todos); // questions are about the chosen one
    for (TnCompromisso &compromisso : todos)
        SetConcluido(compromisso, sim);
    Storage.GravarTodos(std::move(todos));
}

}
