#pragma once
#include "nVariant.h"

// The debug log, "debug.log" in PegarDirTemp(). It is written only while the installation's switch "LogDebug" is on.
// Passwords, keys and tokens never go into it.

void LogDebug(const QString &texto);
/// One line of several values.
void LogDebugV(const VariantList &valores, const QString &separador = "|");
