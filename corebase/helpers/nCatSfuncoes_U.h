#pragma once
#include "nDateTime.h"

namespace nCatSfuncoes_U {

/// The database server's date, or date and time: the clock of every business date, so that all stations agree. Each call
/// asks the server; whoever stamps many rows asks once.
TDateTime PegarDataServidor(bool somenteData);

}
