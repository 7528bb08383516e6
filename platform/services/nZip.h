#pragma once
#include <QByteArray>
#include <QString>

/// What a zip file holds under a name, in any letter case; empty when it has no such member. A damaged file raises.
QByteArray ExtrairDoZip(const QString &arquivo, const QString &membro);
