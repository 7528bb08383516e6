#pragma once
#include "nDireitoUsuario.h"

class TnDM;

/// Whether the user has the right in a module, whatever way led there. A detail has at most the rights of its master.
bool UsuarioPode(const TnDM &modulo, TnDireito direito);
/// Raises a readable exception without it.
void ExigirDireitoEm(const TnDM &modulo, TnDireito direito);
