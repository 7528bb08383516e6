#pragma once
#include <cstdint>

/// How many rows the statements of this thread have changed since the program began; those that were rolled back count too.
int64_t &LinhasGravadas();
