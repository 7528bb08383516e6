#pragma once
#include <QIcon>

/// Line drawings of what a button does: "novo", "alterar", "gravar", "cancelar", "excluir", "primeiro", "anterior",
/// "proximo", "ultimo", "atualizar", "buscar", "calendario", "abrir", "arquivo", "executar". Others have none.
QIcon IconeAcao(const QString &nome);
