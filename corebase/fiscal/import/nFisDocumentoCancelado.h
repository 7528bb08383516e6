#pragma once
#include <QString>

namespace nFisDPImportarLctoFis_U {

/// Takes the amounts of a stored document out of all its rows, which stay, as the import does with a cancelled one. The side is
/// "ENT" or "SAI".
void ZerarDocumento(const QString &lado, int64_t empresa, int64_t chave);

}
