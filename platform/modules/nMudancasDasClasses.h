#pragma once
#include <cstdint>

/// Grows with every registered class that comes or goes, for those who keep something about all of them.
int64_t MudancasDasClasses();
