/*
 * Reads one user's appointments over a span of days and writes them back, keeping the rows of a
 * shared appointment in step. Overlap questions are asked before the post; the users who remain
 * wait in copiarPara until GravarCopias turns them into rows, either while the posted row is
 * applied or, if it wasn't written, after the post. Whose agenda is read comes from context values
 * that are looked up whenever the query is prepared. The free functions run queries of their own,
 * so their answers don't depend on the days that are loaded.
 */
#include "nOrgDMAgendaUsuario_U.h"
#include "nDialogos.h"
#include "nLeitorSQL.h"
#include "nLogDB.h"
#include "nOrgAgenda_U.h"
#include "nOrgSFuncoesAgenda_U.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nOrgSFuncoesAgenda_U;

namespace nOrgDMAgendaUsuario_U {
namespace {

// Tells the store which column feeds which part of an appointment. MULTIPLA has to stay among the
// custom fields, since VerificaEventos recognises the rows of one group by it.
TnColunasCompromisso Colunas()
{
    return {.ID = "SEQAGENDA",
            .ParentID = "SEQAGENDAPAI",
            .EventType = "TIPOTAREFA",
            .Start = "DATAHORAINICIO",
            .Finish = "DATAHORAFIM",
            .Options = "OPCAOTAREFA",
            .Caption = "TITULOTAREFA",
            .RecurrenceIndex = "INDICERECORRENCIATAREFA",
            .RecurrenceInfo = "INFORECORRENCIATAREFA",
            .ResourceID = "IDRECURSO",
            .Location = "LOCALIZACAOTAREFA",
            .Message = "MENSAGEMTAREFA",
            .State = "ESTADOTAREFA",
            .LabelColor = "LABELCOR",
            .CustomFields = {"CODIGOUSUARIODEST", "CODIGOUSUARIOORIG", "CONCLUIDA", "CODIGOCONTATO", "MULTIPLA", "TIPOGRUPOPESSOA",
                             "CODIGOPESSOAFIN", "CODIGOESCRIT", "CODIGOIMOVEL"},
            .Concluida = "CONCLUIDA"};
}

/// What the rows of a group have in common.
constexpr const char *DoGrupo[] = {"TIPOTAREFA",        "DATAHORAINICIO",  "DATAHORAFIM",     "OPCAOTAREFA",  "TITULOTAREFA", "IDRECURSO",
                                   "LOCALIZACAOTAREFA", "MENSAGEMTAREFA",  "RELEMBRAR",       "ESTADOTAREFA", "LABELCOR",     "CONCLUIDA",
                                   "CODIGOCONTATO",     "TIPOGRUPOPESSOA", "CODIGOPESSOAFIN", "CODIGOESCRIT", "CODIGOIMOVEL"};

/// The key would let two users have one number at the same moment, and an occurrence knows its series by the number alone.
int64_t ProximoNumero() { return ReservarCodigos("AGENDAUSUARIO", "SEQAGENDA"); }

// The module that FOnPodeAvisarAgenda asks at present. With several modules the last one created
// takes over.
const TnOrgDMAgendaUsuario *avisador = nullptr;

}

// Falls back to the logged-in user when the context value is empty or not a number.
int64_t UsuarioVisto() { return VarToIntDef(Selecao().Param(gCodigoUsuarioDest), nDMConexao.CodigoUsuario); }
bool PodeAgendarParaOutros() { return DireitoUsuario().PegarDireito(actDireitoAgendaCompromisso()) == "8"; }

// Colour and flag are set together, so that the calendar's look and the queries on CONCLUIDA
// agree. It changes the object in memory; storing it is up to the caller.
void SetConcluido(TnCompromisso &compromisso, bool sim)
{
    compromisso.LabelColor = getColor(sim);
    compromisso.CustomFields["CONCLUIDA"] = sim ? "1" : "0";
}

std::vector<TnCompromisso> CompromissosVencidos(TDateTime desde)
{
    // A null CONCLUIDA counts as open. The query sets no limit of time, because the dates in a
    // series' row say nothing about its later occurrences; the store works those out up to now.
    const auto linhas = ExecutarSQL(SelectAgendaUsuario() + " and coalesce(CONCLUIDA, '0') = '0'", {nDMConexao.CodigoUsuario});
    return TnArmazemCompromissos(*linhas, Colunas()).Eventos(desde, Now());
}

bool VerificaEventos(int64_t destino, TDateTime inicio, TDateTime fim, const TnCompromisso *proprio)
{
    // The time is narrowed by a second at both ends, so that neighbours don't count: 9:00 to 10:00
    // is searched as 9:00:01 to 9:59:59, which leaves out one that ends at 9:00 or begins at
    // 10:00.
    const int64_t segundo = EncodeTime(0, 0, 1).Partes();
    // A coarse choice that the store then refines. A series passes whatever its end, since a later
    // occurrence may still overlap; one that begins after the time can't. The values follow the
    // order of the parameters in the text.
    const auto linhas = ExecutarSQL("select * from AGENDAUSUARIO where CODIGOUSUARIODEST = :DESTINO and DATAHORAINICIO < :FIM and "
                                    "(DATAHORAFIM > :INICIO or INFORECORRENCIATAREFA > '') and coalesce(CONCLUIDA, '0') = '0'",
                                    {destino, fim, inicio});
    auto outros = TnArmazemCompromissos(*linhas, Colunas())
                      .Eventos(TDateTime::DePartes(inicio.Partes() + segundo), TDateTime::DePartes(fim.Partes() - segundo));
    // An appointment with the number 0 has no row yet, so nothing found can be its own. If a whole
    // series is being changed, its changed occurrences are left out too, as they are rows that
    // point to it through ParentID.
    std::erase_if(outros, [proprio](const TnCompromisso &outro) {
        if (!proprio || proprio->ID == 0)
            return false;
        const Variant grupo = proprio->Custom("MULTIPLA");
        return outro.MesmoQue(*proprio) || (!proprio->EhOcorrencia() && outro.ParentID == proprio->ID)
            || (!grupo.IsNull() && outro.Custom("MULTIPLA") == grupo);
    });
    // Without an overlap nobody is asked and the answer is true; otherwise it takes the first
    // button, number 0.
    return outros.empty()
        || nMessageDlg("O usuário " + PegarValorCampo("USUARIO", "NOMEUSUARIOCOMPL", "CODIGOUSUARIO = :USUARIO", {destino}).AsString()
                           + " já tem compromissos agendados neste mesmo período! Confirma o compromisso?",
                       mtConfirmation, {"OK", "Cancelar"})
        == 0;
}

// ---- the module

TnOrgDMAgendaUsuario::TnOrgDMAgendaUsuario() : cxSchedulerDBStorage(nClientDataSet, Colunas()) {}
// Defined here because the header merely declares TnOrgAgenda, and the unique_ptr needs the whole
// type to delete it.
TnOrgDMAgendaUsuario::~TnOrgDMAgendaUsuario() = default;

void TnOrgDMAgendaUsuario::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    SetIgnorarLookup(true); // the editor has checked them; a property that went later must not keep a visit from being concluded
    avisador = this;
    FOnPodeAvisarAgenda = [this] { return PodeAvisarAgenda(); };
}

void TnOrgDMAgendaUsuario::DataModuleDestroy()
{
    // If a later module has taken over the hook, it must keep it. If not, the hook has to go now,
    // since its lambda holds this module.
    if (avisador == this) {
        avisador = nullptr;
        FOnPodeAvisarAgenda = nullptr;
    }
    TnDMClientDataSet::DataModuleDestroy();
}

void TnOrgDMAgendaUsuario::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    // The calendar must exist before FormActivate, which asks it for the navigator's days.
    agenda = std::make_unique<nOrgAgenda_U::TnOrgAgenda>(*this);
    FormActivate();
}

// The calendar goes with the form while the module may live on, hence the test for it in
// CarregarPeriodo. Agenda() must not be used after this.
void TnOrgDMAgendaUsuario::DoFormDestroy() { agenda.reset(); }
TnScheduler *TnOrgDMAgendaUsuario::cxScheduler() { return agenda.get(); }

// ---- which rows

void TnOrgDMAgendaUsuario::FormActivate()
{
    const TnDias dias = agenda->DiasDoNavegador();
    // The end is the midnight after the last day: for 1 to 31 March it is 1 April, 0:00, so that
    // the whole of the 31st is covered.
    CarregarPeriodo(dias.Primeiro, dias.Ultimo + 1);
}

// The span asked for is widened to the navigator's days. If 10 to 12 March is asked for while the
// navigator shows the whole month, the month is loaded.
void TnOrgDMAgendaUsuario::CarregarPeriodo(TDateTime PeriodoOrgInicial, TDateTime PeriodoOrgFinal)
{
    periodoInicial = PeriodoOrgInicial;
    periodoFinal = PeriodoOrgFinal;
    if (agenda) { // no day in sight goes blank
        periodoInicial = std::min(periodoInicial, agenda->DiasDoNavegador().Primeiro);
        periodoFinal = std::max(periodoFinal, agenda->DiasDoNavegador().Ultimo + 1);
    }
    nClientDataSet.Active() ? Refresh() : nClientDataSetOpen();
}

void TnOrgDMAgendaUsuario::PrepararSQL()
{
    TnDMClientDataSet::PrepararSQL();
    // Every series is loaded, however old; until days are asked for, nothing else is.
    const QString dias = "(DATAHORAFIM >= :PERIODOORGINICIAL and DATAHORAINICIO <= :PERIODOORGFINAL or INFORECORRENCIATAREFA > '')";
    // ORIGEM = -1 lets rows of any sender through; another value must equal the row's sender. The
    // brackets around the days keep their "or" from undoing the conditions on the users.
    nClientDataSet.CommandText =
        AcrescentarCondicao(nClientDataSet.CommandText, "CODIGOUSUARIODEST = :DESTINO and :ORIGEM in (-1, CODIGOUSUARIOORIG) and " + dias);
    SetarParamSQL(nClientDataSet, "PERIODOORGINICIAL", periodoInicial);
    SetarParamSQL(nClientDataSet, "PERIODOORGFINAL", periodoFinal);
    CfgParamSQL();
}

void TnOrgDMAgendaUsuario::CfgParamSQL()
{
    // If user 3 looks at the agenda of user 7 without the "1", DESTINO is 7 and ORIGEM is 3, which
    // gives what 3 has sent to 7. One's own agenda gets -1.
    const bool inteira = ExternalVar(gListarCompromisso) == "1" || UsuarioVisto() == nDMConexao.CodigoUsuario;
    SetarParamSQL(nClientDataSet, "DESTINO", UsuarioVisto());
    SetarParamSQL(nClientDataSet, "ORIGEM", inteira ? -1 : nDMConexao.CodigoUsuario);
}

void TnOrgDMAgendaUsuario::AtualizarParametro(const QString &nome)
{
    TnDMClientDataSet::AtualizarParametro(nome);
    if (!nome.compare("CodigoUsuario", Qt::CaseInsensitive))
        Refresh();
}

// ---- writing

void TnOrgDMAgendaUsuario::nClientDataSetAfterInsert()
{
    Campo("CODIGOUSUARIOORIG") = nDMConexao.CodigoUsuario;
    // The number is drawn at the insertion, because PerguntarPelasCopias builds the group's key
    // from it before the post.
    Campo("SEQAGENDA") = ProximoNumero();
    Campo("CODIGOUSUARIODEST").Clear();
}

// Sender and group key can't be edited: a changed row gets its old ones back, a new one starts
// without a group. This has to run before nClientDataSetBeforePost, as it would wipe a key that
// was given there.
void TnOrgDMAgendaUsuario::ValidarDado()
{
    const bool nova = nClientDataSet.State() == dsInsert;
    Campo("CODIGOUSUARIOORIG") = nova ? Variant(nDMConexao.CodigoUsuario) : Campo("CODIGOUSUARIOORIG").OldValue();
    Campo("MULTIPLA") = nova ? Variant() : Campo("MULTIPLA").OldValue();
    TnDMClientDataSet::ValidarDado();
}

void TnOrgDMAgendaUsuario::nClientDataSetBeforePost()
{
    // Must come before the question about copies. That query compares users with the first one,
    // and a comparison with null would let nobody through.
    if (Campo("CODIGOUSUARIODEST").IsNull())
        Campo("CODIGOUSUARIODEST") = Campo("CODIGOUSUARIOORIG");
    PerguntarPelasCopias();
}

/// All questions come before the transaction. Who has a row of the group already gets no other.
void TnOrgDMAgendaUsuario::PerguntarPelasCopias()
{
    // Users left over from a post that failed must not get this appointment.
    copiarPara.clear();
    const QString outros = ExternalVar(gInclusionCodigoUsuarioDest).trimmed();
    if (outros.isEmpty())
        return;
    // With 5 as the first user, "5;8..10" entered and a row of the group already held by 9, this
    // yields 8 and 10. While MULTIPLA is null, no row matches it and nobody is left out for that
    // reason.
    const auto usuarios =
        ExecutarSQL("select CODIGOUSUARIO from USUARIO U where CODIGOUSUARIO <> :PRIMEIRO and " + FilterInterval("CODIGOUSUARIO", outros)
                        + " and not exists (select 1 from AGENDAUSUARIO A where A.MULTIPLA = :GRUPO "
                          "and A.CODIGOUSUARIODEST = U.CODIGOUSUARIO) order by CODIGOUSUARIO",
                    {Campo("CODIGOUSUARIODEST").AsVariant(), Campo("MULTIPLA").AsVariant()});
    // Refusing an overlap drops that one user; the appointment is still saved for the others.
    for (; !usuarios->Eof(); usuarios->Next())
        if (const int64_t usuario = usuarios->Fields(0).AsInteger();
            VerificaEventos(usuario, Campo("DATAHORAINICIO").AsDateTime(), Campo("DATAHORAFIM").AsDateTime()))
            copiarPara.push_back(usuario);
    // Sender 3 and number 42 give "000030000000042". The copies take over this value, which is
    // what joins them to the group.
    if (Campo("MULTIPLA").IsNull())
        Campo("MULTIPLA") =
            Campo("CODIGOUSUARIOORIG").AsString().rightJustified(5, '0') + Campo("SEQAGENDA").AsString().rightJustified(10, '0');
}

void TnOrgDMAgendaUsuario::nClientDataSetAfterPost()
{
    // Otherwise the next appointment would go to the same further users.
    SetExternalVar(gInclusionCodigoUsuarioDest, {});
    if (!copiarPara.empty()) { // a further user is all that has changed, so that the row itself wasn't written
        TnTransacao transacao;
        GravarCopias([this](const QString &coluna) { return Campo(coluna).AsVariant(); });
        transacao.Commit();
    }
    if (!nClientDataSet.ControlsDisabled()) // else the store reads again when it has written all
        Refresh();
}

void TnOrgDMAgendaUsuario::nClientDataSetAfterCancel() { SetExternalVar(gInclusionCodigoUsuarioDest, {}); }

// Runs for a row once it has been applied. Other users' copies of a changed occurrence have no
// SEQAGENDAPAI, so they are found through the key they share with it. For the start the date alone
// counts: moving a series from 9:00 to 14:00 keeps its changed occurrences, moving it to the next
// day drops them.
void TnOrgDMAgendaUsuario::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    const Variant grupo = linha.NewValue("MULTIPLA");
    // The changed occurrences go with their series, or with its old rule, also for those who share them.
    if (linha.Kind == ukDelete
        || (linha.Kind == ukModify
            && (linha.Mudou("INFORECORRENCIATAREFA")
                || linha.NewValue("DATAHORAINICIO").AsDateTime().Data() != linha.OldValue("DATAHORAINICIO").AsDateTime().Data())))
        LimpaRegistro(
            "AGENDAUSUARIO",
            "coalesce(SEQAGENDAPAI, 0) = 0 and MULTIPLA in (select O.MULTIPLA from AGENDAUSUARIO O where O.SEQAGENDAPAI = :SERIE)",
            {linha.OldValue("SEQAGENDA")});
    if (linha.Kind == ukDelete) {
        if (!grupo.IsNull()) { // an occurrence without its row would be where its series has it
            // CONCLUIDA is set as well, so that the queries for open appointments pass over the
            // removed occurrence.
            ExecutarSQLDireto(
                "update AGENDAUSUARIO set TIPOTAREFA = :REMOVIDA, CONCLUIDA = '1' where MULTIPLA = :GRUPO and SEQAGENDAPAI > 0",
                {etRemovida, grupo});
            LimpaRegistro("AGENDAUSUARIO", "MULTIPLA = :GRUPO and coalesce(SEQAGENDAPAI, 0) = 0", {grupo});
        }
        return;
    }
    // A key that was given in this very post has no other rows yet; the copies written at the end
    // start with the new values.
    if (linha.Kind == ukModify && !grupo.IsNull())
        AtualizarGrupo(linha);
    if (linha.Kind == ukModify && linha.Mudou("CODIGOUSUARIODEST")) // a series takes its changed occurrences along
        UpDateValorCampo("AGENDAUSUARIO", "CODIGOUSUARIODEST", linha.NewValue("CODIGOUSUARIODEST"),
                         "SEQAGENDAPAI = :SERIE and CODIGOUSUARIODEST = :ANTIGO",
                         {linha.NewValue("SEQAGENDA"), linha.OldValue("CODIGOUSUARIODEST")});
    // Also reached by a new row, which is how a new appointment gets to its further users.
    GravarCopias([&linha](const QString &coluna) { return linha.NewValue(coluna); });
}

void TnOrgDMAgendaUsuario::AtualizarGrupo(const TnDelta &linha) const
{
    QStringList atribuicoes;
    VariantList valores;
    // Columns that haven't changed stay out of the statement. The user, the row's number and its
    // recurrence aren't in DoGrupo, since they belong to the single row.
    for (const char *coluna : DoGrupo)
        if (nClientDataSet.FindField(coluna) && linha.Mudou(coluna) && !linha.NewValue(coluna).IsNull()) {
            atribuicoes << QString("%1 = :%1").arg(coluna);
            valores.push_back(linha.NewValue(coluna));
        }
    if (atribuicoes.isEmpty())
        return;
    // The key goes last because its parameter stands last in the statement.
    valores.push_back(linha.NewValue("MULTIPLA"));
    ExecutarSQLDireto("update AGENDAUSUARIO set " + atribuicoes.join(", ") + " where MULTIPLA = :GRUPO", valores);
}

// The values come through a function because they have two sources: the delta while a row is being
// applied, the dataset's fields after a post that wrote nothing.
void TnOrgDMAgendaUsuario::GravarCopias(const std::function<Variant(const QString &)> &valor)
{
    // The list is emptied before writing, so the call after the post finds nothing to do if the
    // provider's has already run.
    const auto usuarios = std::exchange(copiarPara, {});
    if (usuarios.empty())
        return;
    // The impossible condition yields the columns without any rows.
    const auto copias = ExecutarSQL(AcrescentarCondicao(Declaracao().CommandText, "1 = 0"));
    // These rows go through a dataset of their own, so their log entries are made here, under this
    // module's name.
    copias->AfterUpdateRecord = [this](TnDelta &copia) {
        LogarRegistro({ClassName(), Caption(), PegarTipoObjeto()}, ChavePrimaria(), copia);
    };
    for (const int64_t usuario : usuarios) {
        copias->Append();
        // Everything is copied first, the group's key included; user, number and parent must be
        // replaced after that.
        for (int i = 0; i < copias->FieldCount(); ++i)
            copias->Fields(i) = valor(copias->Fields(i).FieldName);
        (*copias)["CODIGOUSUARIODEST"] = usuario;
        (*copias)["SEQAGENDA"] = ProximoNumero();
        (*copias)["SEQAGENDAPAI"].Clear(); // the series of an occurrence is not that user's
        copias->Post();
        if (copias->ApplyUpdates(0) > 0)
            throw Exception(copias->UltimoErro);
    }
}

N_CLASSE(TnOrgDMAgendaUsuario);

}
