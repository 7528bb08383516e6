#pragma once
#include <cstdint>

/// No other station receives, pays, reverses or makes bills for the office until the transaction ends. Whoever does so takes this lock
/// first, and then reads what it works on again.
void TravarEscritorio(int64_t codigoEscrit);
