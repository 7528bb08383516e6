#pragma once
#include "nDireitoUsuario.h"

/// The module under which the permissions at the client central are stored. No program has it.
inline constexpr int npmcHulmo = 190;

/// What the groups of any user say in a module, put together; objects on which none has a word are missing.
TnDMDireitoUsuario::TnDireitos DireitosDoUsuario(int64_t usuario, int modulo);
/// TnDMDireitoUsuario's Ler and Gravar, also for a module that no program has.
TnDMDireitoUsuario::TnDireitos LerDireitosDoGrupo(int64_t grupo, int modulo);
void GravarDireitosDoGrupo(int64_t grupo, int modulo, const TnDMDireitoUsuario::TnDireitos &direitos);

/// The right that stands for a permission at the client central, such as "boletos:ler".
inline TnAction ActionDaCentral(const QString &permissao)
{
    return {.Caption = permissao, .Name = "act" + QString(permissao).replace(u':', u'_')};
}
