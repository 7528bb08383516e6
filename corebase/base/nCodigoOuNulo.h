#pragma once
#include "nVariant.h"

/// For columns that refer to another table, where 0 and the -1 of "not chosen" mean none. OuNulo keeps negative numbers.
inline Variant CodigoOuNulo(int64_t codigo) { return codigo > 0 ? Variant(codigo) : Variant(); }
