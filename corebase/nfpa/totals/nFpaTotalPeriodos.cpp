/*
 * Finds the payroll periods that the totals work with and keeps them in the class as cursors,
 * dates and SQL filter fragments. CarregarPeriodoCalculo runs one query made of several period
 * selects, takes the dates and document type from its current row, derives the filters from its
 * codes, and ends by loading the thirteenth salary paid outside December.
 * AjustePerCalculoNormalCOMPerCalculo13ForaMes12 only combines filters stored by that load, so it
 * has to be called after it. ProcessarRescisoes stands apart: it needs just the company and
 * Compet, and opens two cursors of terminations.
 */
#include "nFpaCodigos.h"
#include "nFpaDPListarFpaTotal_U.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nFpaCodigos;

// Which calculation periods the totals cover. Complementary payrolls (kind 7) may stand under a grouping period, whose dates are in
// PERIODOCALCULOOUTINF.
namespace nFpaDPListarFpaTotal_U {
namespace {

// Must keep the same six columns, in the same order, as ComAsDatasDe(): their rows meet in one
// union and are read by position.
constexpr char ComSuasDatas[] = "select P.CODIGOPERCALCULO, P.DATAINICIALFOLHA, P.DATAFINALFOLHA, P.TIPODCTOCOMPL, P.CODIGOTIPOCALC, "
                                "P.DATAPGTO from PERIODOCALCULO P ";

// The argument names the column of P whose PERIODOCALCULOOUTINF row supplies the dates, either the
// period itself or its grouping period. The inner join drops a period that has no such row.
QString ComAsDatasDe(const char *periodo)
{
    return QString("select P.CODIGOPERCALCULO, PCI.PERIODOINICIAL, PCI.PERIODOFINAL, P.TIPODCTOCOMPL, P.CODIGOTIPOCALC, P.DATAPGTO "
                   "from PERIODOCALCULO P join PERIODOCALCULOOUTINF PCI on PCI.CODIGOEMPRESA = P.CODIGOEMPRESA "
                   "and PCI.CODIGOPERCALCULO = P.%1 ")
        .arg(periodo);
}

QString GetSelectPeriodoCalculo(const QString &periodo)
{
    const QString onde =
        "where P.CODIGOEMPRESA = :PCODIGOEMPRESA and P.COMPET = :PCOMPET and P.CODIGOTIPOCALC = :PCODIGOTIPOCALC" + periodo;
    // The kind is already fixed by the parameter, so this second condition leaves both grouping
    // branches without rows unless the kind asked for is 7.
    const QString doAgrupador = onde + " and P.CODIGOTIPOCALC = 7 and P.TIPODCTOCOMPL = 3";
    // A period with its own row in PERIODOCALCULOOUTINF drops out of this branch only while its
    // CODIGOPERCALCCOMPL is null; with a value there it stays, under the dates of PERIODOCALCULO.
    return ComSuasDatas + onde
        + " and (P.CODIGOTIPOCALC <> 7 or P.TIPODCTOCOMPL in (1, 2)) and not exists (select 1 from PERIODOCALCULOOUTINF PCI "
          "where PCI.CODIGOEMPRESA = P.CODIGOEMPRESA and PCI.CODIGOPERCALCULO = P.CODIGOPERCALCULO and P.CODIGOPERCALCCOMPL is null)"
        + " union " + ComAsDatasDe("CODIGOPERCALCULOAGRUPADOR") + doAgrupador //
        + " union " + ComAsDatasDe("CODIGOPERCALCULO") + doAgrupador + " and P.CODIGOPERCALCULOAGRUPADOR is null";
}

QString GetSelectPeriodoCalculoAgrupador()
{
    // Doesn't ask for Compet, so members from other months come in too when the chosen period
    // groups them.
    return ComAsDatasDe("CODIGOPERCALCULOAGRUPADOR")
        + "where P.CODIGOEMPRESA = :PCODIGOEMPRESA and P.CODIGOTIPOCALC = 7 and P.CODIGOPERCALCULOAGRUPADOR = :PCODIGOPERCALCULO";
}

/// Each period once, also one that groups itself: its taxes would count twice.
QString GetSelectPeriodoCalculoCompleto(const QString &periodo)
{
    // It takes a plain union to remove equal rows; union all would keep them. Sorting by the first
    // column puts the lowest period code on top.
    return GetSelectPeriodoCalculo(periodo) + " union " + GetSelectPeriodoCalculoAgrupador() + " order by 1";
}

QString PegarSQLPeriodoCalculoCompoeAgrupador()
{
    // Finds the siblings of a period, without the period itself. One that has no grouping period
    // gets none, because null doesn't equal null in the join.
    return "select PC.CODIGOPERCALCULO from PERIODOCALCULO P join PERIODOCALCULO PC on PC.CODIGOEMPRESA = P.CODIGOEMPRESA "
           "and PC.CODIGOTIPOCALC = P.CODIGOTIPOCALC and PC.CODIGOPERCALCULOAGRUPADOR = P.CODIGOPERCALCULOAGRUPADOR "
           "where P.CODIGOEMPRESA = :pCodigoEmpresa and P.CODIGOTIPOCALC = :pCodigoTipoCalc and P.CODIGOPERCALCULO = :pCodigoPerCalculo "
           "and PC.CODIGOPERCALCULO <> P.CODIGOPERCALCULO order by PC.CODIGOPERCALCULO";
}

QString Codigos(TnClientDataSet &periodos) { return MontarInclusao(GetFieldRecordValues(periodos, "CODIGOPERCALCULO")); }

}

void TnFpaDPListarFpaTotal::CarregarPeriodoCalculo()
{
    const VariantList escolhido{CodigoEmpresa, CodigoPerCalculo};
    // With no period chosen, the condition is left out and all periods of that month and kind are
    // covered.
    const QString periodo = CodigoPerCalculo > 0 ? QString(" and P.CODIGOPERCALCULO = %1").arg(CodigoPerCalculo) : QString();
    // The values follow the order in which the parameter names first appear in the SQL, however
    // often a name comes back in later branches.
    curPeriodoCalculo = ExecutarSQL(GetSelectPeriodoCalculoCompleto(periodo), {CodigoEmpresa, Compet, CodigoTipoCalc, CodigoPerCalculo});
    PeriodoCalculoEhAgrupador = !ExecutarSQL(GetSelectPeriodoCalculoAgrupador(), escolhido)->IsEmpty();
    curPeriodoCalculoCompoeCompl = ExecutarSQL(PegarSQLPeriodoCalculoCompoeAgrupador(), {CodigoEmpresa, tcaComplementar, CodigoPerCalculo});
    FFiltroPerCalculoAgrupadoImpostoCalc = FiltroInclusion("CodigoPerCalculo", Codigos(*curPeriodoCalculoCompoeCompl));
    // A null TIPOINTEGRACAO gives false as well, since "not in" is never true for null.
    PeriodoCalculoComplEhAgrupador =
        PegarTemRegistro("PERIODOCALCULO", "CODIGOEMPRESA = ? and CODIGOPERCALCULO = ? and TIPOINTEGRACAO not in (1)", escolhido);

    DataInicialFolha = curPeriodoCalculo->Fields(1).AsDateTime();
    DataFinalFolha = curPeriodoCalculo->Fields(2).AsDateTime();
    FTipoDctoCompl = curPeriodoCalculo->Fields(3).AsInteger();
    DataPgtoFolha = curPeriodoCalculo->Fields(5).AsDateTime();
    SetTipoGps(CodigoTipoCalc);
    DataFinalFolhaSit = ::PegarValorCampo("PERIODOCALCULO", "DATAFINALFOLHA",
                                          "CODIGOEMPRESA = ? and CODIGOPERCALCULO = ? and CODIGOTIPOCALC = 9", escolhido)
                            .AsDateTime();
    // Only a period of kind 9 can supply a date above, so for other kinds the two end dates are
    // the same.
    if (!DataFinalFolhaSit)
        DataFinalFolhaSit = DataFinalFolha;

    FCodigosPerCalculos = curPeriodoCalculo->IsEmpty() ? "0" : Codigos(*curPeriodoCalculo); // an empty list would let all through
    FFiltroPerCalculo = FiltroInclusion("CodigoPerCalculo", FCodigosPerCalculos);
    FFiltroPerCalculoAgrupado.clear();
    // The aliases C, FF, Ev and Pc must exist in the query that takes this filter. Besides the
    // covered periods, it admits rows of the grouping period itself, but only for contracts with a
    // DATADEM and for the listed pairs of structure and kind.
    if (PeriodoCalculoEhAgrupador)
        FFiltroPerCalculoAgrupado =
            QString(" and (%1 or (C.CodigoPerCalculo = %2 and FF.DATADEM is not null and ((Ev.CodigoEstrut = '01.03.03' and "
                    "Pc.CodigoTipoCalc = 7) or (Ev.CodigoEstrut = '01.03.16' and Pc.CodigoTipoCalc = 9) or Ev.CodigoEstrut = '98.01.16')))")
                .arg(FilterInterval("C.CodigoPerCalculo", FCodigosPerCalculos))
                .arg(CodigoPerCalculo);
    CarregarPeriodo13ForaMes12();
}

void TnFpaDPListarFpaTotal::CarregarPeriodo13ForaMes12()
{
    // Where the year has several such periods, only the one with the lowest code counts. Without
    // one, min() still returns a row, which holds null.
    const int64_t periodo = ::PegarValorCampo("PERIODOCALCULO", "min(CODIGOPERCALCULO)",
                                              "CODIGOEMPRESA = ? and CODIGOTIPOCALC = ? and {EXTRACT(YEAR, COMPET)} = ?",
                                              {CodigoEmpresa, tcaDecimoForaDeDezembro, YearOf(Compet)})
                                .AsInteger();
    FFiltroPerCalculo13ForaMes12 = FiltroInclusion("CodigoPerCalculo", QString::number(periodo));
    curPeriodoCalculo13ForaMes12 =
        ExecutarSQL(ComSuasDatas + QString("where P.CODIGOEMPRESA = ? and P.CODIGOPERCALCULO = ?"), {CodigoEmpresa, periodo});
}

/// The periods whose tax rows are loaded. A thirteenth salary that was paid earlier pays its taxes with that of December.
QString TnFpaDPListarFpaTotal::AjustePerCalculoNormalCOMPerCalculo13ForaMes12() const
{
    if (FFiltroPerCalculoAgrupadoImpostoCalc.isEmpty() && CodigoTipoCalc != tcaDecimoIntegral)
        return FFiltroPerCalculo;
    QString periodos;
    // Each filter is cut at its first parenthesis, so that its leading word goes and OR can link
    // them: " and (A)" and " and (B)" become " AND ((A) OR (B))".
    for (const QString &filtro : {FFiltroPerCalculo, FFiltroPerCalculo13ForaMes12, FFiltroPerCalculoAgrupadoImpostoCalc})
        Add(periodos, filtro.mid(filtro.indexOf(u'(')), " OR ");
    return " AND (" + periodos + u')';
}

void TnFpaDPListarFpaTotal::ProcessarRescisoes()
{
    // Both ends of the interval count. The text in tipo is appended to the where clause as it is,
    // so it must begin with " and" or be empty.
    const auto pagas = [this](TDateTime de, TDateTime ate, const QString &tipo) {
        auto rescisoes = ExecutarSQL("select CODIGOEMPRESA, CODIGOFUNCCONTR, TIPORESCISAO from RESCISAO where CODIGOEMPRESA = ? "
                                     "and DATAPGTORESC between ? and ?"
                                         + tipo,
                                     {CodigoEmpresa, de, ate});
        rescisoes->SetIndexFieldNames("CODIGOFUNCCONTR");
        return rescisoes;
    };
    CurRescisoes = pagas(StartOfTheMonth(Compet), EndOfTheMonth(Compet).Data(), " and TIPORESCISAO = 4"); // of commissions
    // Covers January to November of the year of Compet, whatever its month, and terminations of
    // every TIPORESCISAO.
    CurRescisaoAposPagamento13SalForaMes12 = pagas(EncodeDate(YearOf(Compet), 1, 1), EncodeDate(YearOf(Compet), 11, 30), {});
}

}
