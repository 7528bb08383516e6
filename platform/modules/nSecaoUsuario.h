#pragma once
#include "nDMConexao.h"

/// The section of a settings file in which the user who works here keeps what belongs to a form or process.
inline QString PegarSectionUsuario(const QString &nome) { return QString("%1.%2").arg(nome).arg(nDMConexao.CodigoUsuario); }
