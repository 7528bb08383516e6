#pragma once
#include <QString>

/// A new database has its administrator, but no password: whoever starts it first sets one.
bool PedePrimeiraSenha();
void DefinirPrimeiraSenha(const QString &senha);

/// Logs a user in: from now on nDMConexao knows who works here. A refusal raises Exception and never says whether the user
/// exists; what asks for the password slows down after refusals.
void EntrarNoSistema(const QString &login, const QString &senha);
