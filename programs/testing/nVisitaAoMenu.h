#pragma once
#include <QMap>
#include <QStringList>

/// Starts a program as it is built, on the database of the running test, logs in as the administrator, and opens and closes
/// every entry of its menu. The choice ("CodigoEscrit=1", dates as 31/01/2024) is made first; without one, entries are left
/// at that question, and with one none may ask for more.
/// The test fails when the program doesn't end well, and for each entry that shows an error or nothing.
/// `recusas` has the entries that must refuse, "Cadastros > Bairros", each with a part of its message.
/// Answers the entries whose window opened. Where SUITE_RETRATOS names a folder, it gets a picture of each.
QStringList VisitarMenu(const QString &programa, const QStringList &escolha = {}, const QMap<QString, QString> &recusas = {});
