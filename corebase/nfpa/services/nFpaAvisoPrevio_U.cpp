/*
 * Works out the notice due to an employee from the rule of the union agreement in force at
 * dismissal. PegarDiasAvisoPrevio stores contract, admission and dismissal in members;
 * EncontraNumMeses then lists the months, takes the leaves off and counts what is left. That count
 * and the age select the rule. EncontraNumMeses relies on the stored members, so it means nothing
 * before the first PegarDiasAvisoPrevio.
 */
#include "nFpaAvisoPrevio_U.h"
#include "nDateUtil.h"
#include "nUtilDB.h"

namespace nFpaAvisoPrevio_U {
namespace {

// Takes the last union and the last agreement that began by :DATA. Both are inner joins: an
// employee who lacks either gives no row.
constexpr const char *SQLFuncionario =
    "select F.DATAADM, F.DATANASC, C.CODIGOAVISOPREVIO from FUNCIONARIO F "
    "join FUNCSINDICATO S on S.CODIGOEMPRESA = F.CODIGOEMPRESA and S.CODIGOFUNCCONTR = F.CODIGOFUNCCONTR "
    "and S.DATAINICIAL = (select max(U.DATAINICIAL) from FUNCSINDICATO U "
    "where U.CODIGOEMPRESA = F.CODIGOEMPRESA and U.CODIGOFUNCCONTR = F.CODIGOFUNCCONTR and U.DATAINICIAL <= :DATA) "
    "join SINDCONVENCAO C on C.CODIGOSIND = S.CODIGOSIND "
    "and C.DATAINICIAL = (select max(U.DATAINICIAL) from SINDCONVENCAO U where U.CODIGOSIND = S.CODIGOSIND and U.DATAINICIAL <= :DATA) "
    "where F.CODIGOEMPRESA = :EMPRESA and F.CODIGOFUNCCONTR = :CONTRATO";
// Both limits are included, and an empty one leaves that side open. If several items fit, the
// lowest ITEM counts, as only the first row is read.
constexpr const char *SQLRegra =
    "select AI.ITEM, AI.DIASAVISO, A.FERIAS, A.SALARIO13 from AVISOPREVIOPROP A "
    "join AVISOPREVIOPROPITENS AI on AI.CODIGOAVISOPREVIO = A.CODIGOAVISOPREVIO where A.CODIGOAVISOPREVIO = :REGRA "
    "and :MESES between coalesce(AI.MESESTRABINI, 0) and coalesce(AI.MESESTRABFIM, 99999) "
    "and :IDADE between coalesce(AI.IDADEINI, 0) and coalesce(AI.IDADEFIM, 99999) "
    "order by 1";
constexpr const char *SQLAfastamentos = "select A.DATAAFAST, A.DATATERMINO from AFASTAMENTO A join SITUACAO S on S.CODIGOSIT = A.CODIGOSIT "
                                        "where A.CODIGOEMPRESA = :EMPRESA and A.CODIGOFUNCCONTR = :CONTRATO order by 1";

constexpr int DiasDoAno = 360, DiasQueContam = 15;

}

Variant TnFpaAvisoPrevio::PegarDiasAvisoPrevio(int64_t codigoEmpresa, int64_t codigoFuncContr, TDateTime dataResc)
{
    empresa = codigoEmpresa;
    contrato = codigoFuncContr;
    rescisao = dataResc.Data();
    const TnClientDataSet &f = CarregarSQL(funcionario, SQLFuncionario, {rescisao, empresa, contrato});
    // Read before the test for an empty result, so that the previous employee's admission doesn't
    // stay behind for EncontraNumMeses.
    admissao = f["DATAADM"].AsDateTime();
    if (f.IsEmpty())
        return VariantList{0, 0, 0};
    // Years have 360 days here: 14400 days, about 39.4 calendar years, count as 40.
    const int64_t idade = int64_t(rescisao - f["DATANASC"].AsDateTime()) / DiasDoAno;
    const TnClientDataSet &item = CarregarSQL(regra, SQLRegra, {f["CODIGOAVISOPREVIO"].AsInteger(), int64_t(EncontraNumMeses()), idade});
    return VariantList{item["DIASAVISO"].AsInteger(), item["FERIAS"].AsInteger(), item["SALARIO13"].AsInteger()};
}

std::vector<TnFpaAvisoPrevio::TnMes> TnFpaAvisoPrevio::CriaClientMes() const
{
    std::vector<TnMes> meses;
    // Steps from the admission itself, not from the previous date: from January 31 it goes to the
    // end of February and then to March 31, without sliding to the 28th. Admission on January 20
    // and dismissal on March 10 give January and February only, both with their full days.
    for (TDateTime dia = admissao; admissao && dia <= rescisao; dia = IncMonth(admissao, int(meses.size())))
        meses.push_back({StartOfTheMonth(dia), EndOfTheMonth(dia), double(DayOf(EndOfTheMonth(dia)))});
    return meses;
}

void TnFpaAvisoPrevio::HeMesTrabalhado(TnMes &mes, TDateTime afastamento, TDateTime termino)
{
    // Takes off the part of the leave that falls in this month, or nothing if they don't meet. The
    // last day isn't added: a leave from the 5th to the 15th costs 10 days.
    mes.DiasTrab -= std::max(std::min(termino, mes.FinalMes) - std::max(afastamento, mes.InicioMes), 0.0);
}

double TnFpaAvisoPrevio::EncontraNumMeses()
{
    std::vector<TnMes> meses = CriaClientMes();
    for (TnClientDataSet &a = CarregarSQL(afastamentos, SQLAfastamentos, {empresa, contrato}); !a.Eof(); a.Next()) {
        const TDateTime inicio = a["DATAAFAST"].AsDateTime(), termino = a["DATATERMINO"].AsDateTime();
        // A leave without an end lasts until the dismissal.
        for (TnMes &mes : meses)
            HeMesTrabalhado(mes, inicio, termino ? termino : rescisao);
    }
    // A month of 31 days still counts after 16 days of leave, but not after 17.
    return double(std::ranges::count_if(meses, [](const TnMes &mes) { return mes.DiasTrab >= DiasQueContam; }));
}

}
