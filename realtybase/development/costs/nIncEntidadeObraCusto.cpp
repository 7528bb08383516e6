/*
 * Compares what works were budgeted with what has been applied to them, line by line and in total.
 * GerarCustos runs the query that Select builds from the public filters and turns its rows into
 * lines of a work, by input, group of inputs or phase. The rows must come sorted by work, since a
 * new entry of CustoObra begins where the work's code changes. CalcularPercentuais comes last
 * because it needs the finished totals. The filters have to be set before GerarCustos, and a new
 * run replaces the earlier result.
 */
#include "nIncEntidadeObraCusto.h"
#include "nIncSSql_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nIncTipos;

namespace nIncEntidadeObraCusto {

namespace {

/// Code and description of a line: detailed and summarised, each by input and by phase.
constexpr const char *Linhas[2][2] = {
    {"SU.CODIGOINSUMO CAMPOCODIGO, MO.DESCRINSUMO", "SU.CODIGOFASE CAMPOCODIGO, FS2.CLASSIFICACAO || ' ' || FS2.DESCRFASE"},
    {"MO.CODIGOINSUMOGRUPO CAMPOCODIGO, GR.CLASSIFGRUPO || ' ' || GR.DESCRGRUPO",
     "FS.CODIGOFASE CAMPOCODIGO, FS.CLASSIFICACAO || ' ' || FS.DESCRFASE"},
};

// The values are matched to the fields by position, so a field added to or moved in TnObraEmpreend
// needs the same change here. The dates of execution come from the phase classified '1' and the
// areas from the structure classified '1'. Both are left joins, so a work without them still gets
// its lines.
TnObraEmpreend Obra(const TnClientDataSet &c)
{
    return {c["CODIGOOBRA"].AsInteger(),
            c["DESCROBRA"].AsString(),
            c["DATAPREVINICIO"].AsDateTime(),
            c["DATAPREVFIM"].AsDateTime(),
            c["DATAINICIOEXEC"].AsDateTime(),
            c["DATAFIMEXEC"].AsDateTime(),
            c["CODIGOEMPREEND"].AsInteger(),
            c["NOMEEMPRE"].AsString(),
            zIriTipos::TTipoEmpreendimento(c["TIPOEMPREENDIMENTO"].AsInteger()),
            TnFormaRateio(c["FORMARATEIO"].AsInteger()),
            c["TOTALMQUADRADO"].AsFloat(),
            c["TOTALMQUADRADOUTIL"].AsFloat()};
}

}

void TnCustoObra::CalcularPercentuais()
{
    // Besides the line's own percentages, this adds to the work's budgeted percentage. A line of
    // 100 with 120 applied gets 120% applied and 0% to apply, as its -20 is cut to 0.
    const auto calcular = [this](TnCusto &custo) {
        custo.PercentAplicado = Dividir(std::max(0.0, custo.ValorAplicado) * 100, custo.ValorOrcadoInsumo);
        custo.PercentAplicar = Dividir(std::max(0.0, custo.ValorAplicar) * 100, custo.ValorOrcadoInsumo);
        PercentTotalOrcado += custo.PercentOrcadoInsumo;
    };
    // Without this reset a second call would count the budgeted percentages twice.
    PercentTotalOrcado = 0;
    // A work fills one of the two lists, because the kind of analysis is fixed when the query
    // object is built.
    if (CustoInsumo.empty())
        std::ranges::for_each(CustoFase, calcular);
    std::ranges::for_each(CustoInsumo, calcular);
    // Lines of 100 and 50 with 120 and 20 applied give totals of 140 applied and 30 to apply, so
    // 93.33% and 20% of a budget of 150. Together they can pass 100% because the overspent 20 is
    // not set off.
    PercentTotalAplicado = Dividir(ValorTotalAplicado * 100, ValorTotalOrcado);
    PercentTotalAplicar = Dividir(ValorTotalAplicar * 100, ValorTotalOrcado);
}

/// Budget lines of one phase and input are added up first, so that what was applied to them counts once. What was applied without
/// being budgeted is a line with a budget of 0, also in a work without any budget, unless a budget was chosen.
QString TnIncCustoOcadoAplicado::Select() const
{
    // The period goes into the innermost select, that of the applied costs, so budget lines appear
    // whatever the dates are.
    QString periodo;
    if (DataInicial)
        periodo += " and " + ValorParaSQL("R.DATARATEIO", ">=", DataInicial.Data());
    if (DataFinal)
        periodo += " and " + ValorParaSQL("R.DATARATEIO", "<=", DataFinal.Data());
    const QString orcamento = nIncSSql_U::CondicaoDataOrcamento("OC", DataOrcamento);
    // Applied costs are joined to all budgets of their work: three budgets give three copies of
    // them, and the condition on the budget date has to leave one.
    const QString filtro = (DataOrcamento ? orcamento : "(SU.DATAORCAMENTO is null or " + orcamento + ")")
        + FiltroInclusion("OB.CODIGOEMPREEND", CodigoEmpreend) + FiltroInclusion("SU.CODIGOFASE", CodigoFase)
        + (CodigoObra > 0 ? " and " + ValorParaSQL("OB.CODIGOOBRA", "=", CodigoObra) : QString());
    // Grouping and sorting go by column position, so a new column in the select list shifts these
    // numbers. The typed null in the budget half gives the union's last column its type without
    // adding to the sum.
    return Format(R"(
        select OB.CODIGOEMPREEND, OB.CODIGOOBRA, %s CAMPODESCRICAO, %s DESCRFASE, OB.DESCROBRA, OB.DATAPREVINICIO, OB.DATAPREVFIM,
            FS.DATAINICIOEXEC, FS.DATAFIMEXEC, EP.NOMEEMPRE, EP.TIPOEMPREENDIMENTO, EP.FORMARATEIO, ET.TOTALMQUADRADO, ET.TOTALMQUADRADOUTIL,
            OC.VALORTOTALORCADO, sum(SU.VALORTOTAL) VALORTOTAL, sum(SU.PERCENTINSUMO) PERCENTTOTAL, sum(SU.VALORRATEIO) VALORTOTALRATEIO
        from (select CODIGOESCRIT, CODIGOOBRA, DATAORCAMENTO, CODIGOFASE, CODIGOINSUMO, sum(VALORTOTAL) VALORTOTAL, sum(PERCENTINSUMO) PERCENTINSUMO,
                  sum(VALORRATEIO) VALORRATEIO
              from (select CODIGOESCRIT, CODIGOOBRA, DATAORCAMENTO, CODIGOFASE, CODIGOINSUMO, VALORTOTAL, PERCENTINSUMO,
                        cast(null as numeric(18,2)) VALORRATEIO
                    from OBRAORCAMENTOINSUMO where CODIGOESCRIT = :pCODIGOESCRIT
                    union all
                    select TE.CODIGOESCRIT, TE.CODIGOOBRA, O.DATAORCAMENTO, TE.CODIGOFASE, TE.CODIGOINSUMO, 0, 0, TE.VALORRATEIO
                    from (select R.CODIGOESCRIT, R.CODIGOOBRA, R.CODIGOFASE, M.CODIGOINSUMO, sum(R.VALORRATEIO) VALORRATEIO
                          from OBRAFASERATEIO R join ESTOQUEMOVIMENTO M on M.CODIGOESCRIT = R.CODIGOESCRIT and M.CODIGOESTOQUE = R.CODIGOESTOQUE
                              and M.CODIGOMVTOESTOQUE = R.CODIGOMVTOESTOQUE
                          where R.CODIGOESCRIT = :pCODIGOESCRIT %s group by 1, 2, 3, 4) TE
                        left join OBRAORCAMENTO O on O.CODIGOESCRIT = TE.CODIGOESCRIT and O.CODIGOOBRA = TE.CODIGOOBRA)
              group by 1, 2, 3, 4, 5) SU
            left join OBRAORCAMENTO OC on OC.CODIGOESCRIT = SU.CODIGOESCRIT and OC.CODIGOOBRA = SU.CODIGOOBRA and OC.DATAORCAMENTO = SU.DATAORCAMENTO
            join OBRA OB on OB.CODIGOESCRIT = SU.CODIGOESCRIT and OB.CODIGOOBRA = SU.CODIGOOBRA
            join EMPREENDIMENTO EP on EP.CODIGOESCRIT = OB.CODIGOESCRIT and EP.CODIGOEMPREEND = OB.CODIGOEMPREEND
            join INSUMO MO on MO.CODIGOINSUMO = SU.CODIGOINSUMO
            left join INSUMOGRUPO GR on GR.CODIGOINSUMOGRUPO = MO.CODIGOINSUMOGRUPO
            left join OBRAFASE FS on FS.CODIGOESCRIT = SU.CODIGOESCRIT and FS.CODIGOOBRA = SU.CODIGOOBRA and FS.CLASSIFICACAO = '1'
            left join OBRAFASE FS2 on FS2.CODIGOESCRIT = SU.CODIGOESCRIT and FS2.CODIGOOBRA = SU.CODIGOOBRA and FS2.CODIGOFASE = SU.CODIGOFASE
            left join EMPREENDIMENTOESTRUTURA ET on ET.CODIGOESCRIT = OB.CODIGOESCRIT and ET.CODIGOEMPREEND = OB.CODIGOEMPREEND
                and ET.CLASSIFESTRUTURA = '1'
        where %s
        group by 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17
        order by 1, 2, 3, 5)",
                  {Linhas[TipoAgruparInfo == grSintetico][TipoAnaliseCusto == acFase],
                   TipoAnaliseCusto == acInsumoComFase ? "SU.CODIGOFASE, FS2.CLASSIFICACAO || ' ' || FS2.DESCRFASE" : "0 CODIGOFASE, ''",
                   periodo, filtro});
}

void TnIncCustoOcadoAplicado::GerarCustos()
{
    CustoObra.clear();
    const auto linhas = ExecutarSQL(Select(), {CodigoEscrit});
    for (TnClientDataSet &c = *linhas; !c.Eof(); c.Next()) {
        // This finds a change of work only because the rows are sorted by development and work.
        // The work's data and its total budget are taken from its first row.
        if (CustoObra.empty() || CustoObra.back().ObraEmpreend.CodigoObra != c["CODIGOOBRA"].AsInteger())
            CustoObra.push_back({.ObraEmpreend = Obra(c), .ValorTotalOrcado = c["VALORTOTALORCADO"].AsFloat()});
        TnCustoObra &obra = CustoObra.back();
        TnCusto custo{c["CAMPOCODIGO"].AsInteger(), c["CAMPODESCRICAO"].AsString(), c["VALORTOTAL"].AsFloat(), c["PERCENTTOTAL"].AsFloat(),
                      c["VALORTOTALRATEIO"].AsFloat()};
        // Negative when more was applied than budgeted. The line keeps the sign; the total below
        // counts it as 0.
        custo.ValorAplicar = RoundValor(custo.ValorOrcadoInsumo - custo.ValorAplicado);
        if (TipoAnaliseCusto == acFase)
            obra.AdicionarCustoLista(custo);
        else
            obra.AdicionarCustoLista(TnCustoInsumo{custo, {c["CODIGOFASE"].AsInteger(), c["DESCRFASE"].AsString()}});
        obra.ValorTotalAplicado = RoundValor(obra.ValorTotalAplicado + custo.ValorAplicado);
        obra.ValorTotalAplicar = RoundValor(obra.ValorTotalAplicar + std::max(0.0, custo.ValorAplicar));
    }
    for (TnCustoObra &obra : CustoObra)
        obra.CalcularPercentuais();
}

}
