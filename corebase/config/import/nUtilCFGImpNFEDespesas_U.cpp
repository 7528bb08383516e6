/*
 * Reads the four flags of one set, where only a 1 means yes. They are reset first, so a query that
 * raises leaves them false.
 */
#include "nUtilCFGImpNFEDespesas_U.h"
#include "nUtilDB.h"

namespace nUtilCFGImpNFEDespesas_U {

void TnCFGImpNFEDespesas::CarregarDados(int64_t empresa, int64_t seq)
{
    *this = {};
    const Variant linha = PegarValorCampo("CFGIMPNFEDESPESAS", "RATEARFRETE, RATEARSEGURO, RATEARDESCONTO, RATEAROUTROS",
                                          "CODIGOEMPRESA = :EMPRESA and SEQCFGIMPNFE = :SEQ", {empresa, seq});
    *this = {linha[0] == 1, linha[1] == 1, linha[2] == 1, linha[3] == 1};
}

}
