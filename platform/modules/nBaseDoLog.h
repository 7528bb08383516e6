#pragma once
#include <QString>

class TnDMConexao;

/// The main database numbers the log's rows, wherever they are. After it was restored from a backup, it goes on with numbers that
/// the log's own database has had for long: moves its sequences past them.
void AdiantarNumerosDoLog(TnDMConexao &log);

/// Why whoever reads the log doesn't see all of it; empty when they do.
QString FaltaNoLog();
