#pragma once
#include <QString>

/// The passwords of logins. What is stored is made of the password by a slow one-way function, with other random bytes for each:
/// nobody reads it back, equal passwords look different, and trying many takes long.
QString GuardarSenha(const QString &senha);
/// Whether the password is the one that was stored. Those that earlier versions enciphered still count.
bool SenhaConfere(const QString &senha, const QString &guardada);
/// It was enciphered: whoever just typed the password has it stored anew.
bool SenhaDeAntes(const QString &guardada);
