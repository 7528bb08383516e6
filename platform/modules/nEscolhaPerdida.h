#pragma once
#include <QString>

class TnDM;

/// What was chosen under this name is gone. It is forgotten, and the windows that work on it are closed: they can't read again,
/// since without a choice they would show the rows of all. The window of the process that did it stays.
void PerderEscolha(const QString &nome, const TnDM &processo);
