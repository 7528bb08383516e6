#pragma once
#include <cstdint>

/// How often this thread has waited for an answer of the database since the program began. Over a network that takes longer than most
/// statements themselves.
int64_t &IdasAoBanco();
