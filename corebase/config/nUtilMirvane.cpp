/*
 * Builds a small in-memory dataset with one row for each requested regime to which UltimaAdesao
 * gives a date for the company.
 */
#include "nUtilMirvane.h"
#include "nUtilCache_U.h"
#include <algorithm>

namespace nUtilMirvane {

void GerarRegimeEmpresaPeriodo(std::unique_ptr<TnClientDataSet> &regimes, int64_t codigoEmpresa, TDateTime data,
                               const std::vector<int> &tiposImposto)
{
    constexpr int SimplesFederal = 30;
    static constexpr struct {
        int Tipo;
        const char *Regime;
    } Regimes[] = {
        {SimplesFederal, "SIMPLESFEDERAL"}, {33, "SSIMPLESFEDERAL"}, {31, "LUCROPRESUMIDO"}, {32, "LUCROREAL"}, {34, "LALUR"}, {71, "ECF"},
    };
    // A dataset that the caller still held in the pointer is destroyed here.
    regimes = std::make_unique<TnClientDataSet>();
    regimes->FieldDefs = {{"TIPOIMPOSTO", ftSmallint}, {"DATAOPCAO", ftTimeStamp}};
    regimes->CreateDataSet();
    for (const auto &[tipo, regime] : Regimes) {
        // An empty list selects every regime; otherwise {31, 71} leaves just Lucro Presumido and
        // ECF.
        if (!tiposImposto.empty() && std::ranges::find(tiposImposto, tipo) == tiposImposto.end())
            continue;
        // Nobody had to leave the old regime: the Simples Nacional took its place.
        if (tipo == SimplesFederal && data >= EncodeDate(2007, 7, 1))
            continue;
        // A zero date counts as false, so a regime without an option gets no row.
        if (const TDateTime opcao = nUtilCache_U::UltimaAdesao(regime, codigoEmpresa, data))
            regimes->AppendRecord({tipo, opcao});
    }
    // Appending leaves the cursor on the last row, and callers read from the first.
    regimes->First();
}

}
