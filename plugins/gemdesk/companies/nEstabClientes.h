#pragma once
#include "nClientDataSet.h"

// An establishment can also be a client of the office, with a name, an address and contacts in the financial registries.

/// Whether the row under edition has clients, and changes something that they hold.
bool ClientesDesatualizados(const TnClientDataSet &estab);
/// Gives them what the written row says.
void AtualizarClientes(const TnDelta &estab);
