/*
 * Loads the expense rows of one set into a map by CST and answers lookups from it. Each load
 * empties the map first, so nothing of a former set remains. A CST that isn't found gets a new
 * TnDespesas.
 */
#include "nUtilCFGImpNFEDespesasCST_U.h"
#include "nUtilDB.h"

namespace nUtilCFGImpNFEDespesasCST_U {

void TnCFGImpNFEDespesasCST::CarregarDados(int64_t empresa, int64_t seq)
{
    porCST.clear();
    const auto linhas =
        ExecutarSQL("select CST, IMPORTARFRETE, IMPORTARSEGURO, IMPORTARDESCONTO, IMPORTAROUTRASDESP from CFGIMPNFEDESPESASCST "
                    "where CODIGOEMPRESA = :EMPRESA and SEQCFGIMPNFE = :SEQ",
                    {empresa, seq});
    const auto coluna = [&](int posicao) { return linhas->Fields(posicao).AsInteger(); };
    // Of two rows with the same CST, the one read later wins.
    for (; !linhas->Eof(); linhas->Next())
        porCST[coluna(0)] = {coluna(1), coluna(2), coluna(3), coluna(4)};
}

TnCFGImpNFEDespesasCST::TnDespesas TnCFGImpNFEDespesasCST::Despesas(int64_t cst) const
{
    const auto linha = porCST.find(cst);
    return linha == porCST.end() ? TnDespesas() : linha->second;
}

}
