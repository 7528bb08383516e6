#pragma once
#include "nVariant.h"

namespace nFisDPImportarLctoFis_U {

/// Takes the amounts of a stored document out of all its rows, which stay, as the import does with a cancelled one. The side is
/// "ENT" or "SAI".
void ZerarDocumento(const QString &lado, int64_t empresa, int64_t chave);

/// What a withheld document or a fixed asset repeats of its entry.
inline constexpr char ColunasDaEntrada[] = "CODIGOEMPRESA;CODIGOESTAB;CODIGOPESSOA;NUMERONF;DATALCTOFIS;ESPECIENF;SERIENF";
/// Takes the amounts out of what was withheld from the supplier of a cancelled entry: documents of their own, tied by its key or by
/// these values.
void ZerarRetidosDaEntrada(const VariantList &entrada, int64_t chave);
/// Takes the credits of the fixed assets along that a deleted entry had bought. Its values are those of ColunasDaEntrada.
void ExcluirBensDaEntrada(const VariantList &entrada);
/// The credits follow an entry whose number, date or supplier was corrected.
void CorrigirBensDaEntrada(const VariantList &antes, const VariantList &depois);

}
