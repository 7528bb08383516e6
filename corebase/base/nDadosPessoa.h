#pragma once
#include <QString>

/// A customer or supplier as forms show it: "Aurora Ltda - 11.222.333/0001-81 - SC". Empty for an unknown code.
QString MontarDadosPessoa(int64_t pessoa);
/// A short name for an account, of the letters and digits of its description: "Comercial São João" → "COMERCIALS".
QString SugerirApelido(const QString &descricao, int tamanho = 10);
