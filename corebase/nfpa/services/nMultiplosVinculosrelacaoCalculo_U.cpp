/*
 * Collects the employments that share a worker's INSS ceiling into one dataset and moves within
 * it. CarregaMultiplosVinculos has to run first; it joins contracts from the database with
 * declared outside employers in a single union. SetRangeMultVinculo then finds the contract in
 * CodigoEmpresa and CodigoFuncContr, takes its worker's number and narrows the dataset to that
 * number. The methods about the current row rely on the position that these moves leave. Index,
 * range and position are state of the one dataset, so each search changes what the next reader
 * sees.
 */
#include "nMultiplosVinculosrelacaoCalculo_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nMultiplosVinculosrelacaoCalculo_U {
namespace {

// P is the period asked for and PERC each period of the same type and month, in any company, which
// brings in the worker's other contracts. Base events are added up, with 98.02.03 subtracted: 3000
// under 98.02.01 and 500 under 98.02.03 give 2500. Of several links valid in the month only the
// one with the latest COMPETINI is joined; otherwise every event would be summed once per link.
const QString SQLContratos =
    "select FF.CODIGOEMPRESA, FF.CODIGOFUNCCONTR, M.INSCRFEDERAL, EM.NOMEEMPRESA NOME, "
    "sum(case when E.CODIGOESTRUT = '98.02.03' then -CE.BASEEVENTO else CE.BASEEVENTO end) VALORSAL, "
    "M.ORDEMCALCULO, FF.CATEGESOCIAL, C.INDMV, ES.INSCRFEDERAL INSCEMPRESA from PERIODOCALCULO P "
    "join PERIODOCALCULO PERC on PERC.CODIGOTIPOCALC = P.CODIGOTIPOCALC and PERC.COMPET = P.COMPET "
    "join FUNCPERCALCULO C on C.CODIGOEMPRESA = PERC.CODIGOEMPRESA and C.CODIGOPERCALCULO = PERC.CODIGOPERCALCULO "
    "join FUNCCONTRATO FF on FF.CODIGOEMPRESA = C.CODIGOEMPRESA and FF.CODIGOFUNCCONTR = C.CODIGOFUNCCONTR "
    "join MULTIPLOVINCULOFUNC M on M.CODIGOEMPRESA = C.CODIGOEMPRESA and M.CODIGOFUNCCONTR = C.CODIGOFUNCCONTR "
    "join CALCULOEVENTO CE on CE.CODIGOEMPRESA = C.CODIGOEMPRESA and CE.CODIGOPERCALCULO = C.CODIGOPERCALCULO "
    "and CE.CODIGOFUNCCONTR = C.CODIGOFUNCCONTR "
    "join EVENTO E on E.CODIGOEVENTO = CE.CODIGOEVENTO join EMPRESA EM on EM.CODIGOEMPRESA = C.CODIGOEMPRESA "
    "left join FUNCLOCAL L on L.CODIGOEMPRESA = C.CODIGOEMPRESA and L.CODIGOFUNCCONTR = C.CODIGOFUNCCONTR and L.DATATRANSF = C.DATALOCAL "
    "left join ESTAB ES on ES.CODIGOEMPRESA = L.CODIGOEMPRESA and ES.CODIGOESTAB = L.CODIGOESTAB "
    "where P.CODIGOEMPRESA = %0:d and P.CODIGOPERCALCULO = %1:d and E.CODIGOESTRUT in ('98.02.01', '98.02.02', '98.02.03', '99.02.01.03.002') "
    "and M.TIPOVINCULO in (1, 3) and M.TIPOMULTVINCULO > 0 and P.COMPET between M.COMPETINI and coalesce(M.COMPETFIM, P.COMPET) "
    // One may end in the month in which the next begins.
    "and M.COMPETINI = (select max(U.COMPETINI) from MULTIPLOVINCULOFUNC U where U.CODIGOEMPRESA = M.CODIGOEMPRESA "
    "and U.CODIGOFUNCCONTR = M.CODIGOFUNCCONTR and U.TIPOVINCULO in (1, 3) and U.TIPOMULTVINCULO > 0 "
    "and P.COMPET between U.COMPETINI and coalesce(U.COMPETFIM, P.COMPET)) "
    "group by FF.CODIGOEMPRESA, FF.CODIGOFUNCCONTR, M.INSCRFEDERAL, EM.NOMEEMPRESA, M.ORDEMCALCULO, FF.CATEGESOCIAL, C.INDMV, ES.INSCRFEDERAL";

// Each worker once, or two contracts would double the base from elsewhere.
const QString SQLDeFora =
    "select O.CODIGOOUTEMP, -1, V.INSCRFEDERAL, O.NOMEOUTEMP, sum(B.INSSBASEMENSAL), V.ORDEMCALCULO, V.CATEGESOCIAL, T.INDMV, O.INSCRFEDERAL "
    "from (select F.CPFFUNC, P.COMPET, max(C.INDMV) INDMV from PERIODOCALCULO P "
    "join FUNCPERCALCULO C on C.CODIGOEMPRESA = P.CODIGOEMPRESA and C.CODIGOPERCALCULO = P.CODIGOPERCALCULO "
    "join FUNCIONARIO F on F.CODIGOEMPRESA = C.CODIGOEMPRESA and F.CODIGOFUNCCONTR = C.CODIGOFUNCCONTR "
    "where P.CODIGOEMPRESA = %0:d and P.CODIGOPERCALCULO = %1:d group by F.CPFFUNC, P.COMPET) T "
    "join MULTIPLOVINCFORAMIRVANE V on V.INSCRFEDERAL = T.CPFFUNC and V.DATAINICIAL = (select max(U.DATAINICIAL) "
    "from MULTIPLOVINCFORAMIRVANE U where U.INSCRFEDERAL = V.INSCRFEDERAL and U.CODIGOOUTEMP = V.CODIGOOUTEMP "
    "and U.TIPOMULTVINCULO = V.TIPOMULTVINCULO and T.COMPET between U.DATAINICIAL and coalesce(U.DATAFINAL, T.COMPET)) "
    "join OUTRAEMPRESA O on O.CODIGOOUTEMP = V.CODIGOOUTEMP "
    "join MULTVINCFORAMIRVANEBASE B on B.TIPOMULTVINCULO = V.TIPOMULTVINCULO and B.INSCRFEDERAL = V.INSCRFEDERAL "
    "and B.CODIGOOUTEMP = V.CODIGOOUTEMP and T.COMPET between B.COMPETINICIAL and coalesce(B.COMPETFINAL, T.COMPET) "
    "group by O.CODIGOOUTEMP, V.INSCRFEDERAL, O.NOMEOUTEMP, B.INSSBASEMENSAL, V.ORDEMCALCULO, V.CATEGESOCIAL, T.INDMV, O.INSCRFEDERAL";

}

QString TnMultiplosVinculosRelacaoCalculo::SQLCarregaMultiplosVinculos(int64_t empresa, int64_t periodo)
{
    // The first select names the columns of the union, so the second must keep the same order.
    // Sorting goes by position for the same reason. Format puts both numbers into each half, where
    // the placeholders are indexed and can repeat.
    return Format(SQLContratos + " union all " + SQLDeFora + " order by 1, 2", {empresa, periodo});
}

void TnMultiplosVinculosRelacaoCalculo::CarregaMultiplosVinculos(int64_t empresa, int64_t periodo)
{
    // Dropped before the query runs, so that a failing one leaves no rows of an earlier period
    // behind; the methods below take a null dataset as nothing loaded.
    CdsMultVinculo.reset();
    CdsMultVinculo = ExecutarSQL(SQLCarregaMultiplosVinculos(empresa, periodo));
    // Searches and ranges move the cursor often, and bound controls needn't follow.
    CdsMultVinculo->DisableControls();
}

bool TnMultiplosVinculosRelacaoCalculo::LocateMultiploVinculoFuncionarioAtual()
{
    if (!CdsMultVinculo)
        return false;
    // A range left by an earlier worker would hide the contract. FindKey compares its values with
    // the index fields in their order, hence this index.
    CdsMultVinculo->CancelRange();
    CdsMultVinculo->SetIndexFieldNames("CODIGOEMPRESA;CODIGOFUNCCONTR");
    return CdsMultVinculo->FindKey({CodigoEmpresa, CodigoFuncContr});
}

bool TnMultiplosVinculosRelacaoCalculo::SetRangeMultVinculo()
{
    if (!LocateMultiploVinculoFuncionarioAtual())
        return false;
    // Read while the cursor still stands on the contract, since the new index and range may move
    // it.
    const Variant trabalhador = (*CdsMultVinculo)["INSCRFEDERAL"].AsVariant();
    // A range works on the current index, so the search index has to give way to the worker's
    // number.
    CdsMultVinculo->SetIndexFieldNames("INSCRFEDERAL");
    CdsMultVinculo->SetRange({trabalhador});
    CdsMultVinculo->First();
    return !CdsMultVinculo->IsEmpty();
}

bool TnMultiplosVinculosRelacaoCalculo::VinculoEmpresaAtual() const
{
    // Both parts are needed: contract numbers repeat between companies, and an outside employer's
    // code may equal a company's, but its contract is -1.
    return CdsMultVinculo && (*CdsMultVinculo)["CODIGOEMPRESA"].AsInteger() == CodigoEmpresa
        && (*CdsMultVinculo)["CODIGOFUNCCONTR"].AsInteger() == CodigoFuncContr;
}

QString TnMultiplosVinculosRelacaoCalculo::PegarIndicadorDescINSS() const
{
    const int64_t indicador = CdsMultVinculo ? (*CdsMultVinculo)["INDMV"].AsInteger() : 0;
    // INDMV starts at 1 and the list at 0, so 2 gives "2- Diferença Remun.Teto". value() returns
    // an empty text for positions outside the list, which covers 0 and a dataset that isn't
    // loaded.
    return QStringList{"1- Remun. Total", "2- Diferença Remun.Teto", "3- Teto em Outra Empresa"}.value(indicador - 1);
}

}
