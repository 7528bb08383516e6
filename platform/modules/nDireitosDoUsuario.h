#pragma once
#include "nDireitoUsuario.h"

/// The module under which the permissions at the client central are stored. No program has it.
inline constexpr int npmcHulmo = 190;

/// What the groups of any user say in a module, put together; objects on which none has a word are missing.
TnDMDireitoUsuario::TnDireitos DireitosDoUsuario(int64_t usuario, int modulo);
