/*
 * Looks up the CST and SPED table code for a CFOP. CarregarConfig reads both tables of the
 * establishment into one map when the key has changed, tries the row of the person and rates, then
 * the CFOP's own, and keeps a copy of the find for the getters. Their answers hold until the next
 * call.
 */
#include "nUtilRelacPisCofinsTabSPED_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nUtilGetters_U;

namespace nUtilRelacPisCofinsTabSPED_U {

namespace {

/// Rates have four decimals. A CFOP's own row has no person and the rates -1.
std::array<int64_t, 4> Chave(int64_t cfop, int64_t pessoa = 0, double aliqPIS = -1, double aliqCOFINS = -1)
{
    // Whole numbers make the rates comparable as keys: 1.65 becomes 16500, whatever the last bits
    // of the double.
    return {cfop, pessoa, Round(aliqPIS * 10'000), Round(aliqCOFINS * 10'000)};
}

}

N_CONTROLE(TnUtilRelacPisCofinsTabSPED, ControleRelacPisCofinsTabSPED)

void TnUtilRelacPisCofinsTabSPED::VerificarCarregarDados()
{
    const std::pair chave(CodigoEmpresa, CodigoEstab);
    if (carregada == chave)
        return;
    LimparChave();
    relacoes.clear();
    const auto linhas = ExecutarSQL(QString(R"(
        select CODIGOCFOP, CODIGOPESSOA, ALIQPIS, ALIQCOFINS, CSTPISCOFINS, CODIGOTABSPED from RELACPISCOFINSTABSPEDDET where %1
        union all
        select CODIGOCFOP, 0, -1, -1, CSTPISCOFINS, CODIGOTABSPED from RELACPISCOFINSTABSPED where %1)")
                                        .arg(DoEstab),
                                    {CodigoEmpresa, CodigoEstab});
    for (const TnClientDataSet &l = *linhas; !l.Eof(); linhas->Next())
        relacoes[Chave(l.Fields(0).AsInteger(), l.Fields(1).AsInteger(), l.Fields(2).AsFloat(), l.Fields(3).AsFloat())] = {
            l.Fields(4).AsInteger(), l.Fields(5).AsString()};
    carregada = chave;
}

bool TnUtilRelacPisCofinsTabSPED::CarregarConfig(int64_t cfop, int64_t pessoa, double aliqPIS, double aliqCOFINS)
{
    // Cleared before the search, so a miss doesn't leave the previous find in the getters.
    achados = {};
    VerificarCarregarDados();
    const TRecDados *dados = Achar(relacoes, Chave(cfop, pessoa, aliqPIS, aliqCOFINS));
    if (!dados)
        dados = Achar(relacoes, Chave(cfop));
    if (dados)
        achados = *dados;
    return dados;
}

}
