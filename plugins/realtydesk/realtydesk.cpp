#include "nClasses.h"

/// The registries of the real-estate business (properties and developments, what belongs to a person, tables and settings), and
/// what an office does with them: searches, keys, sign boards, interested parties, write-offs.
N_PACOTE(realtydesk) { pacote.Declaracoes(); }
