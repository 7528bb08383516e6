#pragma once
#include <QString>

/// This user's data files. It exists and ends with its separator.
QString PegarDirDados();
