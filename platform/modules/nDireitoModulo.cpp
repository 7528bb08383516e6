/*
 * Decides whether the user may work with a class or an open module, by joining the rights from the
 * groups with what the classes declare. A right hangs on the action that opens the class, so the
 * checks build that action from the class name. The check of a module goes up through its masters
 * and ends in the check of a class, which tells a group's refusal from its silence. The set of
 * registries that fields lead to serves both this check and the list of actions that carry rights.
 */
#include "nDireitoModulo.h"
#include "nDMClientDataSet.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nMudancasDasClasses.h"
#include "nObservadorTabelas.h"
#include "nPrograma.h"

namespace {

TnAction Abrir(const QString &classe) { return {.Name = "act" + classe}; }

/// The registries that fields lead to, by their look-up or through the list in which a code is chosen.
const std::set<const TnClasse *> &CadastrosProcurados()
{
    static std::set<const TnClasse *> procurados;
    static int64_t olhadas = 0;
    // exchange stores the new count and returns the old one: with 4 kept and 5 counted the set is
    // built again, and the next call compares 5 with 5 and returns it as it is.
    if (std::exchange(olhadas, MudancasDasClasses()) == MudancasDasClasses())
        return procurados;
    procurados.clear();
    const auto incluir = [](const QString &nome) {
        if (const TnClasse *cadastro = ProcurarClasse(nome); cadastro && cadastro->Declaracao.TipoObjeto == 1)
            procurados.insert(cadastro);
    };
    // A std::function, because the lambda calls itself: a field may only name a dictionary entry,
    // and the link then stands among that entry's properties.
    const std::function<void(const TnPropriedades &)> seguir = [&](const TnPropriedades &propriedades) {
        for (const auto &[nome, valor] : propriedades)
            if (nome == "LinkLookupCadastro" || nome == "LinkDirecionaCadastro")
                incluir(valor.AsString());
            else if (const TnClasse *lista = nome == "LinkLookupDataSetNome" ? ProcurarClasse(valor.AsString()) : nullptr)
                incluir(lista->Declaracao.CadCons);
            else if (const TnPropriedades *entrada = nome == "Dicionario" ? Dicionario().Entrada(valor.AsString()) : nullptr)
                seguir(*entrada);
    };
    for (const auto &classe : nClassList())
        for (const auto *campos : {&classe->Declaracao.Fields, &classe->Declaracao.Grid})
            for (const auto &campo : *campos)
                seguir(campo.Propriedades);
    return procurados;
}

TnActionList ActionsDa(const TnClasse &classe)
{
    TnActionList acoes;
    for (const TnPerModulo modulo : ModulosAtivos())
        classe.GerarPrincAction(classe, acoes, {}, {modulo});
    return acoes;
}
bool TemGuardada(const TnActionList &acoes) { return std::ranges::any_of(acoes.Itens(), &TnAction::ControlaDireito); }

/// Whether it takes a group's word to open the class: the editor of rights offers it, or only another program has it in its menu.
bool EstaNosDireitos(const TnClasse &classe)
{
    const TnActionList acoes = ActionsDa(classe);
    // A class whose actions are all unguarded stays out unless fields lead to it. An empty list
    // counts only together with declared menus.
    return TemGuardada(acoes) || (acoes.Itens().empty() && !classe.Declaracao.Menus.empty()) || CadastrosProcurados().contains(&classe);
}

}

void IncluirCadastrosProcurados(TnActionList &acoes)
{
    for (const auto &classe : nClassList()) { // in their order
        if (!CadastrosProcurados().contains(classe.get()) || TemGuardada(ActionsDa(*classe)))
            continue;
        TnAction acao = Abrir(classe->Nome);
        // An action that is already there gets the guard instead of a second one with the same
        // name.
        if (TnAction *aberta = acoes.Procurar(acao.Name)) {
            aberta->ControlaDireito = true;
            continue;
        }
        const auto &menus = classe->Declaracao.Menus;
        acao.Category = menus.empty() ? "01 Cadastros" : menus.front().Category;
        acao.Caption = classe->Declaracao.Caption;
        acao.Classe = classe->Nome;
        acao.CriarMenu = false;
        acoes.Add(std::move(acao));
    }
}

bool PodeSalvoProibido(const TnAction &acao, TnDireito direito)
{
    // The mask is 2 + 4 + 56 = 62 and leaves out ndNaoInformado. A stored 2 fails ndIncluir but
    // meets the mask, so it refuses; an object without an entry fails both and is allowed.
    constexpr auto alguma = TnDireito(ndNenhum | ndLer | ndTotal); // any word at all
    return DireitoUsuario().Pode(acao, direito) || !DireitoUsuario().Pode(acao, alguma);
}

bool UsuarioPode(const TnClasse &classe, TnDireito direito)
{
    // Silence opens a list for reading only; changing it still takes a group's word if the class
    // is among the rights.
    const bool lista = classe.Declaracao.TipoObjeto == 2 && direito == ndLer;
    return DireitoUsuario().Pode(Abrir(classe.Nome), direito)
        || (PodeSalvoProibido(Abrir(classe.Nome), direito) && (lista || !EstaNosDireitos(classe)));
}

bool UsuarioPode(const TnDM &modulo, TnDireito direito)
{
    const auto *detalhe = dynamic_cast<const TnDMClientDataSet *>(&modulo);
    const TnDM *mestre = detalhe ? detalhe->DmMaster() : nullptr;
    const TnClasse *classe = ProcurarClasse(modulo.ClassName()), *adicional = ProcurarClasse(modulo.PegarDireitoAdicional());
    // These conditions come before the rights of groups, so a module outside the active ones is
    // closed to the administrator too. An additional class that isn't registered demands nothing.
    return std::ranges::any_of(ModulosAtivos(), [&](TnPerModulo ativo) { return modulo.PegarModulos().Tem(ativo); })
        && (!adicional || UsuarioPode(*adicional, ndLer))
        && (mestre       ? UsuarioPode(*mestre, direito) && PodeSalvoProibido(Abrir(modulo.ClassName()), direito)
                : classe ? UsuarioPode(*classe, direito)
                         : PodeSalvoProibido(Abrir(modulo.ClassName()), direito));
}

// Asks Pode directly, so that the silence of the groups refuses.
bool PodeConcederDireitos() { return DireitoUsuario().Pode(Abrir("TnZovDMGrupoUsuario"), ndAlterar); }

void ExigirDireitoEm(const TnDM &modulo, TnDireito direito)
{
    // Pass one of these four rights: for another, such as ndTotal, at() would throw
    // std::out_of_range instead of the readable message.
    static const std::map<TnDireito, const char *> verbos{
        {ndLer, "consultar"}, {ndIncluir, "incluir"}, {ndAlterar, "alterar"}, {ndExcluir, "excluir"}};
    ConferirOpcoes();
    if (!UsuarioPode(modulo, direito))
        throw Exception(QString("Você não tem o direito de %1 em \"%2\".").arg(verbos.at(direito), modulo.Caption()));
}
