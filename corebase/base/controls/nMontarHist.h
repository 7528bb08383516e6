#pragma once
#include <QString>

/// The history of an accounting entry as people read it. The parts of the complement, each ended by "|", take the places of
/// the standard text's placeholders in order; a placeholder without a part stays empty, and further parts go to the end.
///     MontarHist("Pagamento NF [Número] a [Nome]", "123|Aurora|")  →  "Pagamento NF 123 a Aurora"
QString MontarHist(const QString &historico, const QString &complemento);
