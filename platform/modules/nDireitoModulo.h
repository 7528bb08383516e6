#pragma once
#include "nDireitoUsuario.h"

class TnDM;
struct TnClasse;

/// Adds the registries to which only the fields of other windows lead. They have rights of their own, whatever they declare: they
/// open far from the window to which they belong.
void IncluirCadastrosProcurados(TnActionList &acoes);
/// Whether the user has the right unless a group forbids it. It is for duties, such as keeping what one deletes: what only
/// permits something needs a group's word, and DireitoUsuario().Pode.
bool PodeSalvoProibido(const TnAction &acao, TnDireito direito = ndIncluir);
/// Whether the user has the right in a class. Where no group has a word on it, lists are open, since the fields of other windows
/// look codes up there (the menu doesn't offer them), and so is what only other windows open as a part of theirs.
bool UsuarioPode(const TnClasse &classe, TnDireito direito);
/// The same in a module, whatever way led there. A detail has at most the rights of its master, and these unless a group says
/// otherwise.
bool UsuarioPode(const TnDM &modulo, TnDireito direito);
/// Whether the user may change the rights of groups. Who belongs to them, what access filters say and the passwords of others are
/// only for such users: each of these gives rights too.
bool PodeConcederDireitos();
/// Raises a readable exception without it.
void ExigirDireitoEm(const TnDM &modulo, TnDireito direito);
