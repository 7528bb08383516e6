#pragma once
#include "nFisNotaDaEntrada.h"

namespace nFisDPImportarLctoFis_U {

/// Takes the amounts of a stored document out of all its rows, which stay, as the import does with a cancelled one. The side is
/// "ENT" or "SAI".
void ZerarDocumento(const QString &lado, int64_t empresa, int64_t chave);

/// Takes the amounts out of what was withheld from the supplier of a cancelled entry: documents of their own, tied by its key or by
/// what they repeat of it.
void ZerarRetidosDaEntrada(const TnNotaDaEntrada &entrada, int64_t chave);

}
