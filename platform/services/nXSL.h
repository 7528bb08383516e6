#pragma once
#include <QString>

/// Writes a page from an XML text with a style sheet (XSLT 1.0). Both may come from outside: they read and write nothing
/// else, neither files nor the network. Raises a readable exception when one of them is wrong.
QString TransformarXSL(const QString &xml, const QString &xsl);
