#pragma once
#include <QString>

// The computer at which the chat runs.
namespace nVKDEstacao {

/// Program, user, database and station, as one message with its mark. The short form is the version, and fits one row.
QString InfoSistema(bool curta);
QString InfoEstacao();
/// "3 dias e 02:05:00"
QString TempoLigado(int64_t segundos);

/// Whether the desktop might run the file instead of showing it.
bool EhProgramaOuScript(const QString &arquivo);

}
