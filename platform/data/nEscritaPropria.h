#pragma once
#include <cstdint>

/// Whether this program's connection of that number (the engine's current_connection) began that transaction.
bool EhTransacaoPropria(int64_t ligacao, int64_t transacao);
