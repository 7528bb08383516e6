#include "nClasses.h"

/// Standard histories of accounting entries. The desk of titles offers them too, so that they lie in a library.
N_PACOTE(ledgerhist) { pacote.Incluir("corebase_histories"); }
