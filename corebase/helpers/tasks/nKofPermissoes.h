/*
 * Keeps rights as bit sets whose positions are the enumerators, gathered in one configuration per
 * user. A DAO holds the configuration of the logged user, and a flag raised by changes to the
 * group tables asks for it to be built anew. The permission groups, with their flows, users and
 * establishments, are read and written separately by static calls that take the group's code.
 */
#pragma once
#include "nAoGravarTabela.h"
#include "nAction.h"
#include <bitset>
#include <memory>

// What a user may do in the task product, which works on the same database.

enum TnKofPermissaoAgenda {
    // Each enumerator is a bit position, counted from 0: permAgendaAlterarDataVenctoInterno is 15,
    // the last that fits in the 16 bits of TnKofPermissaoAgendaSet. Another right needs a wider
    // set.
    permAgendaVisualizarAtividadeTerceiro,
    permAgendaVisualizarHistoricoTerceiro,
    permAgendaAdicionarNota,
    permAgendaEditarNota,
    permAgendaEditarNotaTerceiro,
    permAgendaManutencaoStatus,
    permAgendaEditarAtividadeTerceiro,
    permAgendaMarcarDesmarcarCheklist,
    permAgendaAlterarResponsaveis,
    permAgendaFinalizarAtividade,
    permAgendaFinalizarOcorrenciaKovra,
    permAgendaReabrirAtividade,
    permAgendaAlterarFiltrosTerceiros,
    permAgendaExcluirFiltrosTerceiros,
    permAgendaAlterarDataVenctoLegal,
    permAgendaAlterarDataVenctoInterno,
};
enum TnKofPermissaoBaixasAutomaticas {
    // Positions 0 to 2, matching a set of three bits; std::bitset's set and test throw
    // std::out_of_range beyond them.
    permBaixasAutMovimentarConcluirAtividades,
    permBaixasAutMovimentarConcluirAtividadesTerc,
    permBaixasAutPermitirBaixarManualmente,
};
enum TnKofPermissaoEmpresas {
    permEmpresasEditar,
    permEmpresasAdicionarFluxoEAtividade,
    permEmpresasDesativarProcedimento,
    permEmpresasEditarFluxoEAtividade,
    permEmpresasExcluirFluxoEAtividade,
    permEmpresasExcluirConfiguracao,
};
using TnKofPermissaoAgendaSet = std::bitset<16>;
using TnKofPermissaoBaixasAutomaticasSet = std::bitset<3>;
using TnKofPermissaoEmpresasSet = std::bitset<6>;

struct TnKofPermissoes {
    /// The agenda's actions that exist only as rights.
    static void nKofDoGerarPrincAction(TnActionList &acoes);
    static bool DeveCriarBotaoAgendaTributaria();
};

class TnKofConfiguracaoUsuario {
public:
    explicit TnKofConfiguracaoUsuario(bool administrador);

    int64_t FuncionarioId = 0;
    // Has no default value, unlike FuncionarioId, so the constructor has to set it.
    bool IsAdmin;
    TnKofPermissaoAgendaSet PermissaoAgendaSet;
    TnKofPermissaoBaixasAutomaticasSet PermissaoBaixasAutomaticasSet;
    TnKofPermissaoEmpresasSet PermissaoEmpresasSet;

    void FillAllSets();
    // Add what the logged user's rights grant.
    void SetPermissaoAgendaSet();
    void SetPermissaoBaixasAutomaticasSet();
    void SetPermissaoEmpresasSet();
    static bool TemDireito(const QString &chave);
};

/// Keeps the logged user's configuration.
class TnKofConfiguracaoUsuarioDAO {
public:
    bool Refresh = false; ///< the next request builds it anew

    static TnKofConfiguracaoUsuario ConsultarConfiguracaoUsuario(int64_t usuario);
    // Hands out a reference, not a copy. The configuration can be rebuilt or destroyed, so ask
    // again instead of keeping it.
    const TnKofConfiguracaoUsuario &GetConfiguracaoUsuarioLogado();
    void DestruirConfiguracaoUsuarioLogado();
    bool EhAtividadePermitida(int64_t atividade);
    bool EhEstabPermitida(int64_t empresa, int64_t estab);

private:
    // Empty means that nothing is kept, which differs from a user without rights, whose
    // configuration exists with its bits off.
    std::optional<TnKofConfiguracaoUsuario> logado;
    // The callback only raises the flag and leaves logado alone. It captures this, so the object
    // must stay at its address: in a copy, the callback would still point to the first object.
    TnAoGravarTabela aoGravar{{"GRUPOUSUARIO", "USUARIOGRUPOUSU"}, [this] { Refresh = true; }};
};
TnKofConfiguracaoUsuarioDAO &ConfiguracaoUsuarioDAO();

struct TnKofGrupoUsu {
    int64_t CodigoGrupoUsuario = 0;
    QString Nome;
    std::vector<int64_t> Fluxos;
    QStringList Empresas; ///< "company-establishment"
    std::vector<int64_t> Funcionarios;
};

/// The permission groups.
struct TnKofPermissoesDAO {
    using TnGrupos = std::vector<TnKofGrupoUsu>;
    static TnGrupos GetPermissoes();
    static void CarregarFluxosPermissoes(TnGrupos &grupos);
    static void CarregarFuncionariosPermissoes(TnGrupos &grupos);
    static void CarregarEmpresasPermissoes(TnGrupos &grupos);
    /// -1 when the group isn't among them.
    static int GetIx(const TnGrupos &grupos, int64_t codigo);

    // Add all members of a list, joined by ";", or none. An establishment is "(company,establishment)".
    static void AssociarFluxos(int64_t grupo, const QString &lista);
    static void AssociarUsuarios(int64_t grupo, const QString &lista);
    // An entry without both numbers, such as "(2)", raises EConvertError. What goes in as "(1,1)"
    // is read back in TnKofGrupoUsu::Empresas as "1-1".
    static void AssociarEmpresas(int64_t grupo, const QString &lista);
};
