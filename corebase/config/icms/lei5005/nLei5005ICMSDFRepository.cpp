/*
 * Reads and stores the totals of Lei 5005 for an establishment, and adds up the fiscal entries of
 * the same month. Stored totals are found by the exact date in DATATOTAL, while the sums over
 * entries run from the first to the last day of that date's month. Reading, saving and deleting a
 * month's totals must therefore use the same day.
 */
#include "nLei5005ICMSDFRepository.h"
#include "nDateUtil.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nUtilManutencaoValoresLei5005ICMSDF_U {

namespace {
// The values are passed as a list, so they must come in this order; SalvarValoresParcelas adds the
// operation as the fourth.
const QString DoMes = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATATOTAL = :DATA";
}

// Gives the operations of a classification that have an order, with or without a stored total. The
// conditions on company, establishment and date belong to the left join: in the where they would
// drop the operations without a total, which now come with nulls. The sort goes by column number,
// 7 being ORDEM, so a new column before it would change the order.
std::unique_ptr<TnClientDataSet> TnLei5005ICMSDFRepository::GetTotaisParcela(const TnDados &dados, const QString &classificacao)
{
    // An operation has an order in each version of the validator, but one line.
    return ExecutarSQL(R"(
        select OP.CODIGOOPERACAOFIS, OP.DESCROPERACAOFIS, TL.CODIGOEMPRESA, TL.CODIGOESTAB, TL.DATATOTAL, TL.VALORTOTAL,
               (select min(OO.ORDEM) from OPERACAOFISORDEM OO where OO.CODIGOOPERACAOFIS = OP.CODIGOOPERACAOFIS) ORDEM,
               TL.ALTERADOMANUALMENTE
        from OPERACAOFIS OP
        left join TOTALICMSDFLEI5005 TL on TL.CODIGOOPERACAOFIS = OP.CODIGOOPERACAOFIS
                                       and TL.CODIGOEMPRESA = :EMPRESA and TL.CODIGOESTAB = :ESTAB and TL.DATATOTAL = :DATA
        where OP.CLASSIFOPERACAOFIS = :CLASSIFICACAO
          and exists (select 1 from OPERACAOFISORDEM OO where OO.CODIGOOPERACAOFIS = OP.CODIGOOPERACAOFIS)
        order by 7, 1)",
                       {dados.CodigoEmpresa, dados.CodigoEstab, dados.Data.Data(), classificacao});
}

void TnLei5005ICMSDFRepository::SalvarValoresParcelas(const TnDados &dados, TnClientDataSet &parcela)
{
    // The commit comes after the last line, so the deletes and inserts of the whole parcel take
    // effect together.
    TnTransacao transacao;
    parcela.EmTodas([&] {
        const Variant operacao = parcela["CODIGOOPERACAOFIS"].AsVariant();
        if (operacao.IsNull()) // a heading
            return;
        // The same list serves as the key of the delete and as the first four columns of the
        // insert, so its order must suit both.
        VariantList linha{dados.CodigoEmpresa, dados.CodigoEstab, dados.Data.Data(), operacao};
        LimpaRegistro("TOTALICMSDFLEI5005", DoMes + " and CODIGOOPERACAOFIS = :OPERACAO", linha);
        // The amount is expected in VALOR, while GetTotaisParcela calls it VALORTOTAL, so its
        // result doesn't fit here unchanged.
        linha.insert(linha.end(), {parcela["VALOR"].AsFloat(), parcela["ALTERADOMANUALMENTE"].AsInteger()});
        InsertRegistro("TOTALICMSDFLEI5005", "CODIGOEMPRESA, CODIGOESTAB, DATATOTAL, CODIGOOPERACAOFIS, VALORTOTAL, ALTERADOMANUALMENTE",
                       linha);
    });
    transacao.Commit();
}

bool TnLei5005ICMSDFRepository::EstabExiste(int64_t empresa, int64_t estab)
{
    return PegarTemRegistro("ESTAB", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {empresa, estab});
}

// Sums the outgoing entries of the month under one observation code. The left join keeps a CFOP
// that has no row in CFOPIMPOSTODF: it counts in VTB and VCV, but in neither VI nor VINT. With
// bases of 100 in regime 1, 50 in regime 2 and 30 without a regime, VTB is 180, VI 100 and VINT
// 50.
TnValoresParcela TnLei5005ICMSDFRepository::GetValoresParcela(const TnDados &dados, const QString &codObs)
{
    const auto somas =
        ExecutarSQL(R"(
        select sum(LCC.BASECALCULOIMPOSTO) VTB, sum(LCC.VALORCONTABILIMPOSTO) VCV,
               sum(case when IP.TIPOREGIMELEI = 1 then LCC.BASECALCULOIMPOSTO else 0 end) VI,
               sum(case when IP.TIPOREGIMELEI = 2 then LCC.BASECALCULOIMPOSTO else 0 end) VINT
        from LCTOFISSAICFOP LCC
        join LCTOFISSAI LC on LC.CODIGOEMPRESA = LCC.CODIGOEMPRESA and LC.CHAVELCTOFISSAI = LCC.CHAVELCTOFISSAI
        join LEI5005CODOBSCFOP LOB on LOB.CODIGOEMPRESA = LCC.CODIGOEMPRESA and LOB.CODIGOESTAB = LCC.CODIGOESTAB
                                  and LOB.CHAVELCTOFISSAI = LCC.CHAVELCTOFISSAI and LOB.CODIGOCFOP = LCC.CODIGOCFOP
        left join CFOPIMPOSTODF IP on IP.CODIGOEMPRESA = LCC.CODIGOEMPRESA and IP.CODIGOESTAB = LCC.CODIGOESTAB
                                  and IP.CODIGOCFOP = LCC.CODIGOCFOP
        where LC.CODIGOEMPRESA = :EMPRESA and LC.CODIGOESTAB = :ESTAB and LC.DATALCTOFIS between :DE and :ATE and LOB.CODOBS = :CODOBS
          and LCC.TIPOIMPOSTO in (1, 3))",
                    {dados.CodigoEmpresa, dados.CodigoEstab, StartOfTheMonth(dados.Data), EndOfTheMonth(dados.Data).Data(), codObs});
    return {(*somas)["VTB"].AsFloat(), (*somas)["VCV"].AsFloat(), (*somas)["VI"].AsFloat(), (*somas)["VINT"].AsFloat()};
}

// Sums the base of the incoming entries of the month. The join is an inner one here, so a CFOP
// without a row in CFOPIMPOSTODF drops out like one whose BCO isn't 1.
double TnLei5005ICMSDFRepository::GetValorTotalBCO(const TnDados &dados)
{
    const auto soma = ExecutarSQL(R"(
        select sum(LC.BASECALCULOIMPOSTO)
        from LCTOFISENTCFOP LC
        join LCTOFISENT LE on LE.CODIGOEMPRESA = LC.CODIGOEMPRESA and LE.CODIGOESTAB = LC.CODIGOESTAB and LE.CHAVELCTOFISENT = LC.CHAVELCTOFISENT
        join CFOPIMPOSTODF IMP on IMP.CODIGOEMPRESA = LC.CODIGOEMPRESA and IMP.CODIGOESTAB = LC.CODIGOESTAB and IMP.CODIGOCFOP = LC.CODIGOCFOP
        where LC.CODIGOEMPRESA = :EMPRESA and LE.CODIGOESTAB = :ESTAB and LC.DATALCTOFIS between :DE and :ATE and IMP.BCO = 1
          and LC.TIPOIMPOSTO in (1, 3))",
                                  {dados.CodigoEmpresa, dados.CodigoEstab, StartOfTheMonth(dados.Data), EndOfTheMonth(dados.Data).Data()});
    return soma->Fields(0).AsFloat();
}

// Deletes the totals of this date for all operations, whatever their classification; totals under
// another day of the month stay.
void TnLei5005ICMSDFRepository::ExcluirParcelas(const TnDados &dados)
{
    LimpaRegistro("TOTALICMSDFLEI5005", DoMes, {dados.CodigoEmpresa, dados.CodigoEstab, dados.Data.Data()});
}

// The month plays no part: only company and establishment of dados are used, so CFOPs of other
// periods come too. The table holds a row per entry, hence the distinct.
std::vector<int64_t> TnLei5005ICMSDFRepository::GetCfopsPorCodObs(const TnDados &dados, const QString &codObs)
{
    std::vector<int64_t> cfops;
    const auto linhas = ExecutarSQL(
        "select distinct CODIGOCFOP from LEI5005CODOBSCFOP where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CODOBS = :CODOBS",
        {dados.CodigoEmpresa, dados.CodigoEstab, codObs});
    for (; !linhas->Eof(); linhas->Next())
        cfops.push_back(linhas->Fields(0).AsInteger());
    return cfops;
}

// Sums the tax substitution of the month's outgoing entries. The exists, unlike a join, counts a
// value once however many rows of LEI5005CODOBSCFOP match it.
double TnLei5005ICMSDFRepository::GetTotalST(const TnDados &dados, const QString &codObs)
{
    // The coalesce in the query keeps the rows without an operation: in SQL a null compared with
    // 11407 isn't true, and they would be left out as well.
    constexpr int OperacaoExcluida = 11407;
    const auto soma = ExecutarSQL(
        R"(
        select sum(ST.VALORSUBTRIBUT)
        from LCTOFISSAISUBTRIBUT ST
        join LCTOFISSAI LC on LC.CODIGOEMPRESA = ST.CODIGOEMPRESA and LC.CHAVELCTOFISSAI = ST.CHAVELCTOFISSAI
        where LC.CODIGOEMPRESA = :EMPRESA and LC.CODIGOESTAB = :ESTAB and LC.DATALCTOFIS between :DE and :ATE
          and coalesce(ST.CODIGOOPERACAOFIS, 0) <> :EXCLUIDA
          and exists (select 1 from LEI5005CODOBSCFOP LOB where LOB.CODIGOEMPRESA = LC.CODIGOEMPRESA and LOB.CODIGOESTAB = LC.CODIGOESTAB
                      and LOB.CHAVELCTOFISSAI = LC.CHAVELCTOFISSAI and LOB.CODIGOCFOP = ST.CODIGOCFOP and LOB.CODOBS = :CODOBS))",
        {dados.CodigoEmpresa, dados.CodigoEstab, StartOfTheMonth(dados.Data), EndOfTheMonth(dados.Data).Data(), OperacaoExcluida, codObs});
    return soma->Fields(0).AsFloat();
}

}
