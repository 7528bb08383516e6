/*
 * Decides what a user may do in the task module and keeps the permission groups. Rights held under
 * text keys become bit sets in a TnKofConfiguracaoUsuario, which TnKofConfiguracaoUsuarioDAO
 * caches for the logged-in user and consults before it queries access to an activity or
 * establishment. User code 0 is the administrator and passes these checks without a query.
 * TnKofPermissoesDAO reads the groups with their flows, users and establishments, and writes such
 * links from text lists.
 */
#include "nKofPermissoes.h"
#include "nDireitoUsuario.h"
#include "nKofUtils.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace {

constexpr const char *Ocorrencia = "01 Movimentos\\Movimentar Ocorrência", *Terceiros = "01 Movimentos\\Atividades de Terceiros";

// One table serves two ends: nKofDoGerarPrincAction registers each Chave as the name of an action,
// and SetPermissaoAgendaSet asks for the right under the same key. A key changed here changes
// both. The order of the rows has no effect on the bits, as each row names its own permission.
const struct {
    const char *Categoria, *Caption, *Chave;
    TnKofPermissaoAgenda Permissao;
} Agenda[] = {
    {Ocorrencia, "Adicionar Notas", "agenda_AdicionarNotas", permAgendaAdicionarNota},
    {Ocorrencia, "Editar Notas Próprias", "agenda_EditarNotasProprias", permAgendaEditarNota},
    {Ocorrencia, "Editar Notas de Terceiros", "agenda_EditarNotasTerceiros", permAgendaEditarNotaTerceiro},
    {Ocorrencia, "Manutenção Status", "agenda_ManutencaoStatus", permAgendaManutencaoStatus},
    {Ocorrencia, "Editar Atividades de Terceiros", "agenda_EditarAtividadesTerceiros", permAgendaEditarAtividadeTerceiro},
    {Ocorrencia, "Marcar / Desmarcar Checklist", "agenda_MarcarDesmarcarChecklist", permAgendaMarcarDesmarcarCheklist},
    {Ocorrencia, "Alterar Responsáveis", "agenda_AlterarResponsaveis", permAgendaAlterarResponsaveis},
    {Ocorrencia, "Finalizar Atividade", "agenda_FinalizarAtividade", permAgendaFinalizarAtividade},
    {Ocorrencia, "Finalizar Chamados Kovra", "agenda_FinalizarChamadosKovra", permAgendaFinalizarOcorrenciaKovra},
    {Ocorrencia, "Reabrir Atividade", "agenda_ReabrirAtividade", permAgendaReabrirAtividade},
    {Ocorrencia, "Alterar Data Vencimento Legal", "agenda_AlterarDataVenctoLegal", permAgendaAlterarDataVenctoLegal},
    {Ocorrencia, "Alterar Data Vencimento Interno", "agenda_AlterarDataVenctoInterno", permAgendaAlterarDataVenctoInterno},
    {Terceiros, "Visualizar Atividades de Terceiros", "agenda_VisualizarAtividadesTerceiros", permAgendaVisualizarAtividadeTerceiro},
    {Terceiros, "Visualizar Histórico de Terceiros", "agenda_VisualizarHistoricoTerceiros", permAgendaVisualizarHistoricoTerceiro},
    {Terceiros, "Alterar Filtro de Terceiros", "agenda_AlterarFiltroTerceiros", permAgendaAlterarFiltrosTerceiros},
    {Terceiros, "Excluir Filtro de Terceiros", "agenda_ExcluirFiltroTerceiros", permAgendaExcluirFiltrosTerceiros},
};

/// The keys stand in the order of the set's members.
template <size_t N> void Conceder(std::bitset<N> &permissoes, const std::array<const char *, N> &chaves)
{
    // N comes from the bitset alone. A list with too many keys does not compile, but one with too
    // few does, and leaves null pointers at its end. Bits are only added here, so the set should
    // start out empty.
    for (size_t i = 0; i < N; ++i)
        if (TnKofConfiguracaoUsuario::TemDireito(chaves[i]))
            permissoes.set(i);
}

/// The statement's first column is the group.
void Distribuir(TnKofPermissoesDAO::TnGrupos &grupos, const QString &sql,
                const std::function<void(TnKofGrupoUsu &, const TField &)> &incluir)
{
    // The sorting is appended here, so the statement must not bring its own "order by". Rows of a
    // group that is not in the list get position -1 and are skipped.
    for (const auto linhas = ExecutarSQL(sql + " order by 1"); !linhas->Eof(); linhas->Next())
        if (const int posicao = TnKofPermissoesDAO::GetIx(grupos, linhas->Fields(0).AsInteger()); posicao >= 0)
            incluir(grupos[size_t(posicao)], linhas->Fields(1));
}

void Associar(const QString &tabela, const QString &campos, int64_t grupo, const QString &lista)
{
    // One transaction spans the whole list. Commit is reached only when every item was inserted,
    // and an invalid item leaves by the exception before it.
    TnTransacao transacao;
    // Items are parted by ";", and the values within one by ",", with or without parentheses. For
    // group 5, "(1,2);(1,3)" inserts 5, 1, 2 and 5, 1, 3, while "7;8" inserts 5, 7 and 5, 8.
    for (QString item : TnKofUtils::Split(lista, ";")) {
        // Lets a trailing ";" or an empty list pass without an insert.
        if (item.trimmed().isEmpty())
            continue;
        VariantList valores{grupo};
        // The parentheses are removed from item itself, so the message below shows it without
        // them.
        for (const QString &codigo : item.remove(u'(').remove(u')').split(u','))
            valores.push_back(Variant(codigo.trimmed()).AsInteger());
        // The number of columns is the commas in campos plus one. Three columns need the group and
        // two values, so "(1)" yields only two in all and is refused.
        if (std::ssize(valores) != campos.count(u',') + 1)
            throw EConvertError(QString("\"%1\" não é um item válido da lista.").arg(item));
        InsertRegistro(tabela, campos, valores);
    }
    transacao.Commit();
}

}

void TnKofPermissoes::nKofDoGerarPrincAction(TnActionList &acoes)
{
    for (const auto &direito : Agenda)
        acoes.Add({.Category = direito.Categoria, .Caption = direito.Caption, .Name = direito.Chave, .MenuIndex = 1});
}

bool TnKofPermissoes::DeveCriarBotaoAgendaTributaria()
{
    // For the administrator the query is skipped. Anyone else needs at least one linked permission
    // whose ACESSOSAGENDA begins with "0;"; the same value further along the text does not count.
    return nDMConexao.CodigoUsuario == 0
        || PegarTemRegistro("KOFAPERMISSOES P join KOFAPERMISSAOFUNCIONARIO PF on PF.PERMISSAOID = P.ID",
                            "PF.FUNCIONARIOID = :USUARIO and P.ACESSOSAGENDA like '0;%'", {nDMConexao.CodigoUsuario});
}

// An administrator has every bit from the start, so no rights need to be read afterwards.
TnKofConfiguracaoUsuario::TnKofConfiguracaoUsuario(bool administrador) : IsAdmin(administrador)
{
    if (administrador)
        FillAllSets();
}

void TnKofConfiguracaoUsuario::FillAllSets()
{
    PermissaoAgendaSet.set();
    PermissaoBaixasAutomaticasSet.set();
    PermissaoEmpresasSet.set();
}

// Compares text, so a right counts only when it is exactly "8"; a missing or different value
// denies.
bool TnKofConfiguracaoUsuario::TemDireito(const QString &chave) { return DireitoUsuario().PegarDireito(chave) == "8"; }

void TnKofConfiguracaoUsuario::SetPermissaoAgendaSet()
{
    for (const auto &direito : Agenda)
        if (TemDireito(direito.Chave))
            PermissaoAgendaSet.set(direito.Permissao);
}

void TnKofConfiguracaoUsuario::SetPermissaoBaixasAutomaticasSet()
{
    // The position of a key is the number of its bit. A new key must go where the matching member
    // stands in the enumeration, or the rights after it shift by one.
    Conceder(PermissaoBaixasAutomaticasSet,
             {"baixas_automaticas_MovimentarConcluirAtividades", "baixas_automaticas_MovimentarConcluirAtividadesTerceiros",
              "baixas_automaticas_PermitirBaixarManualmente"});
}

void TnKofConfiguracaoUsuario::SetPermissaoEmpresasSet()
{
    // Six keys for bits 0 to 5, bound to their order as in the set above: "empresas_Editar" sets
    // bit 0 and "empresas_ExcluirConfiguracao" bit 5.
    Conceder(PermissaoEmpresasSet,
             {"empresas_Editar", "empresas_AdicionarFluxoAtividade", "empresas_DesativarProcedimento", "empresas_EditarFluxoAtividade",
              "empresas_ExcluirFluxoAtividade", "empresas_ExcluirConfiguracao"});
}

TnKofConfiguracaoUsuario TnKofConfiguracaoUsuarioDAO::ConsultarConfiguracaoUsuario(int64_t usuario)
{
    // Code 0 makes the constructor fill all sets, and so the rights are read only for other users.
    TnKofConfiguracaoUsuario configuracao(usuario == 0);
    configuracao.FuncionarioId = usuario;
    if (usuario != 0) {
        configuracao.SetPermissaoAgendaSet();
        configuracao.SetPermissaoBaixasAutomaticasSet();
        configuracao.SetPermissaoEmpresasSet();
    }
    return configuracao;
}

// Loads again when Refresh is set, when nothing is cached or when the user code has changed.
// Refresh is tested first so that it is cleared whichever condition causes the load; otherwise it
// would force a second one. The reference points into the cache: a later reload overwrites what it
// shows, and DestruirConfiguracaoUsuarioLogado ends its life.
const TnKofConfiguracaoUsuario &TnKofConfiguracaoUsuarioDAO::GetConfiguracaoUsuarioLogado()
{
    // Whoever logs in next must not inherit it.
    if (std::exchange(Refresh, false) || !logado || logado->FuncionarioId != nDMConexao.CodigoUsuario)
        logado = ConsultarConfiguracaoUsuario(nDMConexao.CodigoUsuario);
    return *logado;
}

void TnKofConfiguracaoUsuarioDAO::DestruirConfiguracaoUsuarioLogado()
{
    logado.reset();
    // With the cache gone the next call loads anyway, so a pending refresh would only make it load
    // twice.
    Refresh = false;
}

bool TnKofConfiguracaoUsuarioDAO::EhAtividadePermitida(int64_t atividade)
{
    const TnKofConfiguracaoUsuario &usuario = GetConfiguracaoUsuarioLogado();
    // The way leads from the activity through its flow to that flow's OWNERID, then to the groups
    // linked with it and to their users. One matching group is enough. The last join also demands
    // that this group has at least one establishment.
    return usuario.IsAdmin
        || PegarTemRegistro("KOFAATIVIDADES A join KOFAFLUXOATIVIDADES FA on FA.ATIVIDADEID = A.ID join KOFAFLUXOS F on F.ID = FA.FLUXOID "
                            "join KOFAGRUPOUSUFLUXO PFL on PFL.FLUXOID = F.OWNERID "
                            "join USUARIOGRUPOUSU PFU on PFU.CODIGOGRUPOUSUARIO = PFL.CODIGOGRUPOUSUARIO "
                            "join KOFAGRUPOUSUESTAB PE on PE.CODIGOGRUPOUSUARIO = PFU.CODIGOGRUPOUSUARIO",
                            "PFU.CODIGOUSUARIO = :USUARIO and A.ID = :ATIVIDADE", {usuario.FuncionarioId, atividade});
}

bool TnKofConfiguracaoUsuarioDAO::EhEstabPermitida(int64_t empresa, int64_t estab)
{
    const TnKofConfiguracaoUsuario &usuario = GetConfiguracaoUsuarioLogado();
    // Company and establishment must match in the same row: a group with 1-2 and 3-4 does not give
    // access to 1-4.
    return usuario.IsAdmin
        || PegarTemRegistro("KOFAGRUPOUSUESTAB PE join USUARIOGRUPOUSU PF on PF.CODIGOGRUPOUSUARIO = PE.CODIGOGRUPOUSUARIO",
                            "PF.CODIGOUSUARIO = :USUARIO and PE.CODIGOEMPRESA = :EMPRESA and PE.CODIGOESTAB = :ESTAB",
                            {usuario.FuncionarioId, empresa, estab});
}

// All callers share one instance, and with it one cached user and one Refresh flag.
TnKofConfiguracaoUsuarioDAO &ConfiguracaoUsuarioDAO() { return TnSingleton<TnKofConfiguracaoUsuarioDAO>::GetInstance(); }

TnKofPermissoesDAO::TnGrupos TnKofPermissoesDAO::GetPermissoes()
{
    TnGrupos grupos;
    for (const auto linhas = ExecutarSQL("select CODLGRUPOUSU, DESCRICAO from KOFAGRUPOUSU order by CODLGRUPOUSU"); !linhas->Eof();
         linhas->Next())
        grupos.push_back({.CodigoGrupoUsuario = linhas->Fields(0).AsInteger(), .Nome = linhas->Fields(1).AsString()});
    // The groups must be complete before these three calls, because Distribuir adds only to groups
    // it finds in the list. A group without links keeps empty lists.
    CarregarFluxosPermissoes(grupos);
    CarregarFuncionariosPermissoes(grupos);
    CarregarEmpresasPermissoes(grupos);
    return grupos;
}

// Gives the position in the list, not the group's code, and -1 when the code is absent. Callers
// must check for that before they index.
int TnKofPermissoesDAO::GetIx(const TnGrupos &grupos, int64_t codigo)
{
    const auto grupo = std::ranges::find(grupos, codigo, &TnKofGrupoUsu::CodigoGrupoUsuario);
    return grupo == grupos.end() ? -1 : int(grupo - grupos.begin());
}

void TnKofPermissoesDAO::CarregarFluxosPermissoes(TnGrupos &grupos)
{
    Distribuir(grupos, "select CODIGOGRUPOUSUARIO, FLUXOID from KOFAGRUPOUSUFLUXO",
               [](TnKofGrupoUsu &grupo, const TField &fluxo) { grupo.Fluxos.push_back(fluxo.AsInteger()); });
}

void TnKofPermissoesDAO::CarregarFuncionariosPermissoes(TnGrupos &grupos)
{
    Distribuir(grupos, "select CODLGRUPOUSU, CODIGOUSUARIO from KOFAGRUPOUSUUSUARIO",
               [](TnKofGrupoUsu &grupo, const TField &usuario) { grupo.Funcionarios.push_back(usuario.AsInteger()); });
}

void TnKofPermissoesDAO::CarregarEmpresasPermissoes(TnGrupos &grupos)
{
    // Company and establishment arrive as one text: company 1 with establishment 2 becomes "1-2".
    Distribuir(grupos, "select CODIGOGRUPOUSUARIO, CODIGOEMPRESA || '-' || CODIGOESTAB from KOFAGRUPOUSUESTAB",
               [](TnKofGrupoUsu &grupo, const TField &estab) { grupo.Empresas << estab.AsString(); });
}

void TnKofPermissoesDAO::AssociarFluxos(int64_t grupo, const QString &lista)
{
    // Two columns, so each item of the list is a single flow, as in "7;8". Existing links are not
    // removed first; the call only inserts.
    Associar("KOFAGRUPOUSUFLUXO", "CODIGOGRUPOUSUARIO, FLUXOID", grupo, lista);
}

void TnKofPermissoesDAO::AssociarUsuarios(int64_t grupo, const QString &lista)
{
    // The group's column has a different name in this table than in the two others. The order of
    // the names must stay group first, as Associar puts the group's code in front of the values.
    Associar("KOFAGRUPOUSUUSUARIO", "CODLGRUPOUSU, CODIGOUSUARIO", grupo, lista);
}

void TnKofPermissoesDAO::AssociarEmpresas(int64_t grupo, const QString &lista)
{
    // Three columns, so each item is a pair such as "(1,2)", the company before the establishment.
    Associar("KOFAGRUPOUSUESTAB", "CODIGOGRUPOUSUARIO, CODIGOEMPRESA, CODIGOESTAB", grupo, lista);
}
