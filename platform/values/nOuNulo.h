#pragma once
#include "nVariant.h"

// For columns that hold a null where the code has 0 or an empty text.
inline Variant OuNulo(int64_t codigo) { return codigo != 0 ? Variant(codigo) : Variant(); }
inline Variant OuNulo(const QString &texto) { return texto.isEmpty() ? Variant() : Variant(texto); }
