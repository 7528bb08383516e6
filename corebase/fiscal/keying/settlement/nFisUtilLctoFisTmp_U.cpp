/*
 * Picks the exits that count as returns with a single insert-select in the database and deletes
 * them again when told. A load doesn't clear what an earlier one left, so the caller has to pair
 * the two calls.
 */
#include "nFisUtilLctoFisTmp_U.h"
#include "nFisSConstsCFOP.h"
#include "nFisSfuncoesFiltros_U.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using nFisSfuncoes_U::MontarFiltroCFOP;

namespace nFisUtilLctoFisTmp_U {

void TnFisUtilLctoFisTmp::CarregarTempDevolucao(int64_t empresa, const QString &estabs, TDateTime dataInicial, TDateTime dataFinal,
                                                bool porPagamento)
{
    // 5927 counts by the exit's CFOP alone, 5949 only where the PIS/COFINS row has it together
    // with situation 49 and that debit type.
    constexpr int64_t BaixaDeEstoque = 5927, OutraSaida = 5949;
    std::vector<int64_t> devolucoes(nFisSConsts::LstCFOPDevolucao.begin(), nFisSConsts::LstCFOPDevolucao.end());
    devolucoes.push_back(BaixaDeEstoque);
    const QString pagamentos =
        "join DUPLICATASAI DS on DS.CODIGOEMPRESA = LC.CODIGOEMPRESA and DS.CODIGOESTAB = LC.CODIGOESTAB and DS.CHAVELCTOFISSAI = LC.CHAVELCTOFISSAI "
        "join DUPLICATASAIPGTO DSPP on DSPP.CODIGOEMPRESA = DS.CODIGOEMPRESA and DSPP.CODIGOESTAB = DS.CODIGOESTAB "
        "and DSPP.CHAVEDUPLICATASAI = DS.CHAVEDUPLICATASAI";
    // Distinct is needed because an exit comes up once for each combination of its CFOP,
    // PIS/COFINS and payment rows. The inner join drops exits without a PIS/COFINS row, whatever
    // their CFOP. The establishment filter follows the company's condition directly, so it must
    // bring its own "and".
    ExecutarSQLDireto(
        QString(
            "insert into LCTOFISTMP select distinct LC.CODIGOEMPRESA, LC.CHAVELCTOFISSAI from LCTOFISSAICFOP LC "
            "join LCTOFISSAIPISCOFINS PISCO on PISCO.CODIGOEMPRESA = LC.CODIGOEMPRESA and PISCO.CHAVELCTOFISSAI = LC.CHAVELCTOFISSAI %1 "
            "where LC.CODIGOEMPRESA = :CODIGOEMPRESA%2 and %3 between :DATAINICIAL and :DATAFINAL "
            "and (%4 or (%5 and PISCO.CDSITUATRIBUTPIS = '49' and PISCO.TIPODEBITO = '4.3.08.06'))")
            .arg(porPagamento ? pagamentos : QString(), FiltroInclusion("LC.CODIGOESTAB", estabs),
                 porPagamento ? "DSPP.DATAPGTO" : "LC.DATALCTOFIS", MontarFiltroCFOP(devolucoes, "LC.CODIGOCFOP"),
                 MontarFiltroCFOP(std::vector{OutraSaida}, "PISCO.CODIGOCFOP")),
        {empresa, dataInicial, dataFinal});
}

void TnFisUtilLctoFisTmp::LimparTempDevolucao() { ExecutarSQLDireto("delete from LCTOFISTMP"); }

}
