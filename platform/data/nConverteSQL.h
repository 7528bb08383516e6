#pragma once
#include "nTipos.h"
#include <QString>
#include <QStringList>
#include <vector>

/// A statement in the form that the connected engine prepares.
struct TnSQLConvertido {
    QString Texto;
    QStringList Parametros;     ///< distinct names, in order of first appearance
    std::vector<int> Posicoes;  ///< for each "?" of Texto, which of them it takes
};

/// Translates the neutral forms of a statement ("{LIMIT(0, 1)}", "{EXTRACT(MONTH, x)}" …) into the engine's dialect and
/// its named parameters into "?". A name takes one value wherever it stands, whatever its letter case.
TnSQLConvertido ConverterSQL(const QString &sql, TTipoCon tipo);
