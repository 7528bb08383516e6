/*
 * Composes the SQL of the sources and opens them as record tables or cursors. CarregaCursores runs
 * the loading; CarregarConfiguracaoEmpresa has to come earlier, as UtilRateio decides which events
 * are opened, and curPeriodoCalculo and the filters must be ready too. The helpers share fixed
 * aliases: C is the calculated row, F its calculation, FF the contract, FL the workplace, FC the
 * accounting place, Ev the event. A filter or subquery that names one of them works only in a
 * statement that joins it. LiberarCursores releases the cursors from which the contracts were
 * read.
 */
#include "nFpaCodigos.h"
#include "nFpaDPListarFpaTotal_U.h"
#include "nDateUtil.h"
#include "nFpaSFuncoes_U.h"
#include "nFpaTabelas.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nFpaTabelas;

// All that the totals read, one statement for each source, before the first contract is looked at.
namespace nFpaDPListarFpaTotal_U {
namespace {

QString MesmoContrato(const char *a, const char *b)
{
    return QString("%1.CODIGOEMPRESA = %2.CODIGOEMPRESA and %1.CODIGOFUNCCONTR = %2.CODIGOFUNCCONTR").arg(a, b);
}

QString MesmoCalculo(const char *a, const char *b)
{
    return MesmoContrato(a, b) + QString(" and %1.CODIGOPERCALCULO = %2.CODIGOPERCALCULO").arg(a, b);
}

/// The date at which a contract's history was last changed, up to :DATA.
QString Ultima(const char *tabela, const char *coluna = "DATAINICIAL")
{
    // Works for each contract of the outer statement, which must call it FF and supply :DATA. A
    // contract without a history up to then gets null, and with it no salary, for instance.
    return QString("(select max(U.%1) from %2 U where %3 and U.%1 <= :DATA)").arg(coluna, tabela, MesmoContrato("U", "FF"));
}

/// Calculated rows C, with their contract FF and its workplace FL at the calculation F.
QString De(const char *tabela)
{
    // These are inner joins: a calculated row whose calculation, contract or workplace isn't found
    // drops out. FL is the workplace recorded at the calculation, so the establishment filters go
    // by that one and not by a later transfer.
    return QString(
               " from %1 C join FUNCPERCALCULO F on %2 join FUNCCONTRATO FF on %3 join FUNCLOCAL FL on %4 and FL.DATATRANSF = F.DATALOCAL ")
        .arg(tabela, MesmoCalculo("F", "C"), MesmoContrato("FF", "C"), MesmoContrato("FL", "F"));
}

QString JoinLocalContabil(const char *tipo)
{
    return QString(" %1 FUNCLOCALCTB FC on %2 and FC.DATAOPCAO = %3 ")
        .arg(tipo, MesmoContrato("FC", "FF"), Ultima("FUNCLOCALCTB", "DATAOPCAO"));
}

constexpr char JoinPeriodo[] =
    " join PERIODOCALCULO PC on PC.CODIGOEMPRESA = C.CODIGOEMPRESA and PC.CODIGOPERCALCULO = C.CODIGOPERCALCULO ";
QString JoinEventoPeriodo() { return QString(" join EVENTO Ev on Ev.CODIGOEVENTO = C.CODIGOEVENTO") + JoinPeriodo; }
QString JoinRecibo()
{
    return " left join RECIBOFERIAS RF on " + MesmoContrato("RF", "C") + " and RF.DATAINICIALFERIAS = C.DATAINICIALFERIAS ";
}

/// An employee without a union, or whose union has no convention, is listed like any other. Of several calculations the last one says
/// where a contract stands.
QString SQLContratos(const QString &selecao, const QString &periodos)
{
    // A contract calculated in two periods, at workplaces dated 1 January and 10 March, is listed
    // once with 10 March. The period filter is put into that subquery without an alias, so it
    // limits the rows of U, while the selection limits C. The values are passed in the order in
    // which the names first appear, here :DATA before :EMPRESA; moving a clause can change what a
    // caller has to pass.
    return "select distinct C.CODIGOFUNCCONTR, FF.CODIGOTIPOCONTR, FS.CODIGOSIND, (select max(V.DATAINICIAL) from SINDCONVENCAO V "
           "where V.CODIGOSIND = FS.CODIGOSIND and V.DATAINICIAL <= :DATA) DATASINDCONVENCAO, FC.CODIGOLOCALCTB, FC.LOCALCTBRATEIO, "
        + Ultima("FUNCCARGO") + " DATACARGO, " + Ultima("FUNCESCALA") + " DATAESCALA, C.DATALOCAL, " + Ultima("FUNCSALARIO")
        + " DATASALARIO, FP.NOMEFUNC from FUNCPERCALCULO C join FUNCCONTRATO FF on " + MesmoContrato("FF", "C") + " join FUNCLOCAL FL on "
        + MesmoContrato("FL", "C")
        + " and FL.DATATRANSF = C.DATALOCAL left join FUNCPESSOA FP on FP.CODIGOFUNCPESSOA = FF.CODIGOFUNCPESSOA "
          "left join FUNCSINDICATO FS on "
        + MesmoContrato("FS", "FF") + " and FS.DATAINICIAL = " + Ultima("FUNCSINDICATO") + JoinLocalContabil("left join")
        + "where C.CODIGOEMPRESA = :EMPRESA and C.DATALOCAL = (select max(U.DATALOCAL) from FUNCPERCALCULO U where "
        + MesmoContrato("U", "C") + periodos + u')' + selecao + " order by 1";
}

// Joined by or, so it has to stand inside the parentheses of a larger condition.
constexpr char NasFerias[] = "C.DATAINICIALFERIAS between :INICIO and :FIM or RF.DATAFINALFERIAS between :INICIO and :FIM";

QString SQLPlanoSaude(const QString &selecao)
{
    return "select C.CODIGOFUNCCONTR, C.CODIGOOUTEMP, C.TIPODESPESA, C.DATAINICIALFERIAS, RF.DATAFINALFERIAS, RF.DATAABONO, RF.DIASFERIAS, "
           "RF.DIASABONO, C.COMPLEMENTAR, OE.NOMEOUTEMP, C.CODIGODEPEND, C.SEQ, C.VALOR, coalesce(D.NOMEDEPEND, FP.NOMEFUNC) NOMEBENEF"
        + De("CALCULOFUNCPLANOSAUDE") + JoinPeriodo + JoinRecibo()
        + "left join FUNCPESSOA FP on FP.CODIGOFUNCPESSOA = FF.CODIGOFUNCPESSOA left join OUTRAEMPRESA OE on OE.CODIGOOUTEMP = C.CODIGOOUTEMP "
          "left join DEPENDENTE D on "
        + MesmoContrato("D", "C") + " and D.CODIGODEPEND = C.CODIGODEPEND where C.CODIGOEMPRESA = :EMPRESA" + selecao + " order by 1, 2, 3";
}

QString SQLPensaoJudicial(const QString &selecao)
{
    const QString colunas = "C.CODIGOFUNCCONTR, C.CODIGOESTRUT, C.DATAINICIALFERIAS, C.COMPLEMENTAR, RF.DATAFINALFERIAS, RF.DATAABONO, "
                            "C.CODIGOBENEF, P.NOMEBENEF";
    // Pension amounts are added up, while what comes from the pension's registration or the
    // vacation receipt repeats on each joined row and is taken once with max. For :TIPO 21 and
    // :ANO 2024, periods of type 20 with a competence in 2024 count as well.
    return "select " + colunas
        + ", max(P.PERCVALOR) PERCVALOR, max(P.TIPOPGTO) TIPOPGTO, sum(C.VALORPENSAO) VALOR, max(RF.DIASFERIAS) DIASFERIAS, "
          "max(RF.DIASABONO) DIASABONO"
        + De("CALCULOPENSAO") + JoinPeriodo + JoinRecibo() + "left join PENSAOJUD P on " + MesmoContrato("P", "C")
        + " and P.CODIGOBENEF = C.CODIGOBENEF where C.CODIGOEMPRESA = :EMPRESA and (PC.CODIGOTIPOCALC = :TIPO or (cast(:TIPO as integer) in (21, 23) and PC.CODIGOTIPOCALC = 20 and {EXTRACT(YEAR, PC.COMPET)} = :ANO) or "
        + NasFerias + u')' + selecao + " group by " + colunas + " order by 1, 2, 3, 4";
}

/// Some of the calculated events, and how those of several periods become one.
struct TnParte {
    // Join has to bring in Ev when Condicao uses it. Base and Valor are the SQL functions for the
    // base and the amount; the reference is taken with max in either case.
    QString Join, Condicao;
    const char *Base, *Valor = "sum";
};

/// CODIGOFUNCCONTR, CODIGOEVENTO, RATEIO, BASEEVENTO, REFEREVENTO, VALOREVENTO.
QString SQLEventos(const TnParte &parte, const QString &de, const QString &rateio = {}, const QString &condicao = {},
                   const QString &base = "C.BASEEVENTO", const QString &referencia = "C.REFEREVENTO")
{
    // Statements joined by Unir need the same columns in the same order, so one without shares
    // still gives RATEIO, as a null cast to integer.
    return QString(
               "select C.CODIGOFUNCCONTR, C.CODIGOEVENTO, %1 RATEIO, %2(%3) BASEEVENTO, max(%4) REFEREVENTO, %5(C.VALOREVENTO) VALOREVENTO")
               .arg(rateio.isEmpty() ? "cast(null as integer)" : rateio, parte.Base, base, referencia, parte.Valor)
        + de + parte.Join + " where C.CODIGOEMPRESA = :EMPRESA" + parte.Condicao + condicao + " group by C.CODIGOFUNCCONTR, C.CODIGOEVENTO"
        + TemDados(", ", rateio);
}

/// The shares of events. Event 5020 keeps its whole base and reference in each.
QString SQLPartilhas(const TnParte &parte, const char *tabela, const QString &rateio, const QString &condicao)
{
    const QString inteiro = "case when C.CODIGOEVENTO = 5020 then CE.%1 else C.%1 end";
    // A base of 1000 split 600 and 400 stays split for other events, but event 5020 shows 1000
    // under both. The whole event is joined as CE for this.
    return SQLEventos(parte, De(tabela) + "join CALCULOEVENTO CE on " + MesmoCalculo("CE", "C") + " and CE.CODIGOEVENTO = C.CODIGOEVENTO",
                      rateio, condicao, inteiro.arg("BASEEVENTO"), inteiro.arg("REFEREVENTO"));
}

QString Unir(const std::vector<TnParte> &partes, const std::function<QString(const TnParte &)> &sql)
{
    QString uniao;
    // A plain union merges rows that are alike in every column, so the parts have to select
    // different events or contracts, or one of two equal amounts would vanish. The final order
    // covers the whole union.
    for (const TnParte &parte : partes)
        Add(uniao, sql(parte), " union ");
    return uniao + " order by 1, 2, 3";
}

QString MontarFiltroEventoPis() { return FilterInterval("Ev.CodigoEstrut", "98.04.01;98.04.02;98.04.03", false, ntiTexto); }

QString MontarFiltroEventoFgts()
{
    QString estruturas;
    for (int i = 1; i <= 17; ++i)
        Add(estruturas, "98.01." + FormatFloat("00", i), ";");
    return FilterInterval("Ev.CodigoEstrut", estruturas, false, ntiTexto);
}

/// The contract has the FGTS of complementary payrolls in one of the periods.
QString MontarFiltroFgtsFolhaComplementar(const QString &periodos)
{
    return "exists (select 1 from CALCULOEVENTO CS join EVENTO EVS on EVS.CODIGOEVENTO = CS.CODIGOEVENTO where " + MesmoContrato("CS", "FF")
        + FiltroInclusion("CS.CODIGOPERCALCULO", periodos) + " and EVS.CODIGOESTRUT = '98.01.16')";
}

std::unique_ptr<TnClientDataSet> Abrir(const QString &sql, const VariantList &valores, const char *ordem = "CODIGOFUNCCONTR")
{
    // The order is also the key for FindKey and ParaCadaDaChave, so it must name a column of the
    // select list. CopiarDoContrato reads it to know whether the company belongs in its key.
    auto cursor = ExecutarSQL(sql, valores);
    cursor->SetIndexFieldNames(ordem);
    cursor->First();
    return cursor;
}

}

QString TnFpaDPListarFpaTotal::AJustarFiltroSQL(const QString &filtro)
{
    static const std::pair<QString, QString> colunas[] = {
        {"CodigoTipoContr", "FF."}, {"CodigoPerCalculo", "C."}, {"CodigoFuncContr", "C."}, {"CODIGOESTAB", "FL."}, {"ClassifOrgan", "FL."}};
    QString ajustado = filtro;
    // (CodigoTipoContr = 1 OR CodigoTipoContr = 2) becomes (FF.CodigoTipoContr = 1 OR
    // FF.CodigoTipoContr = 2). Columns such as CODIGOFUNCCONTR stand in several joined tables,
    // where a bare name would be ambiguous. A name that doesn't come right after a parenthesis or
    // OR stays as it is.
    for (const auto &[coluna, alias] : colunas)
        for (const char *antes : {"(", " OR "})
            ajustado = nFpaSFuncoes_U::Replace(ajustado, antes + coluna, antes + alias + coluna);
    return ajustado;
}

QString TnFpaDPListarFpaTotal::FiltroSelecao(const QString &periodos) const
{
    return AJustarFiltroSQL(FFiltroFunc + periodos + FFiltroEstab + FFiltroCodigoTipoContr + FFiltroClassifOrgan);
}

void TnFpaDPListarFpaTotal::CarregaEmpOptaSimples()
{
    const auto opcao =
        ExecutarSQL("select DATAOPCAO, PORTEEMP, QUEBRAGPS from CFGEMPRESAFPAOPCAO where DATAOPCAO <= ? and CODIGOEMPRESA = ? "
                    "order by 1",
                    {DataInicialFolha, CodigoEmpresa});
    opcao->Last();
    EmpOptaSimples = InIntArray((*opcao)["PORTEEMP"].AsInteger(), {2, 4, 6});
    GPSPorOrganograma = (*opcao)["QUEBRAGPS"].AsInteger() == 2;
}

void TnFpaDPListarFpaTotal::CarregarConfiguracaoEmpresa()
{
    CFGEMPRESAFPA->ExecuteQueryFilter(FFiltroEmpresa); // a company without settings has none of another one's
    // A break by class type needs CurCalculoRateio, which CarregarEventos opens only with
    // UtilRateio on; the company's setting is overridden for it.
    UtilRateio = CFGEMPRESAFPA->UTILRATEIO.AsString() == "1" || Quebra == ntqTipoAula;
    UtilRateioGerencial = CFGEMPRESAFPA->RATEIOGERENCIAL.AsString() == "1";
    HoraCent = CFGEMPRESAFPA->HORACENT.AsString();
    ArredondaHoraCent = CFGEMPRESAFPA->ARRENDCENTHORA.AsString();
    FolhaHoraDia = CFGEMPRESAFPA->FOLHAHORADIA.AsInteger();
}

void TnFpaDPListarFpaTotal::CarregaCursores()
{
    // First, because CarregarAfastamentos searches SITUACAO, which is loaded here.
    CarregarRegistros();
    CarregarAfastamentos();
    curCfgEstabFpa = Abrir("select CODIGOESTAB, CODIGOTABGPS from CFGESTABFPA where " + FFiltroEmpresa, {}, "CODIGOESTAB");
    curOutraEmpEmp = Abrir("select CODIGOOUTEMP, CODIGOLOCALCTB from OUTRAEMPEMP where " + FFiltroEmpresa, {}, "CODIGOOUTEMP");

    const QString selecao = FiltroSelecao(FFiltroPerCalculo);
    cPlanoSaude = Abrir(SQLPlanoSaude(selecao), {CodigoEmpresa});
    cPensaoJudicial = Abrir(
        SQLPensaoJudicial(selecao),
        {CodigoEmpresa, (*curPeriodoCalculo)["CODIGOTIPOCALC"].AsInteger(), YearOf(DataFinalFolha), DataInicialFolha, DataFinalFolha});
    CurFuncPerCalculo = Abrir(SQLContratos(selecao, FFiltroPerCalculo), {DataFinalFolha, CodigoEmpresa});
    CurFuncPerCalculo13ForaMes12 =
        Abrir(SQLContratos(FiltroSelecao(FFiltroPerCalculo13ForaMes12), FFiltroPerCalculo13ForaMes12), {DataFinalFolha, CodigoEmpresa});
    CurFuncPerCalculo13ForaMes12->ForEach(
        [this] { cdsFunc13TercForaMes12.AppendRecord({CodigoEmpresa, (*CurFuncPerCalculo13ForaMes12)["CODIGOFUNCCONTR"].AsVariant()}); });
    CarregarRateios(selecao);
    CarregarEventos(selecao);
}

void TnFpaDPListarFpaTotal::CarregarRegistros()
{
    const QString dosContratos = FFiltroEmpresa + FFiltroFunc, doLocal = FFiltroEstab + FFiltroClassifOrgan;
    const QString inicio = ValorParaSQL(DataInicialFolha, ftDate), compet = ValorParaSQL(Compet, ftDate);
    const QString naFolha = " between " + inicio + " and " + ValorParaSQL(DataFinalFolha, ftDate), daCompet = " and COMPET = " + compet;
    // Filters other than FFiltroEmpresa bring their own leading and, hence 1 = 1 where no other
    // condition comes first; EVENTO and the tables with an empty condition aren't narrowed. Each
    // condition is for a single table, so its columns need no alias. IMPOSTOCALCULO serves both
    // contract cursors, and ParaCadaImposto selects by period. A dismissal of TIPORESCISAO 1 is
    // placed by its own date, the others by the date of payment.
    const std::pair<TnDataTable *, QString> cargas[] = {
        {EVENTO, {}},
        {CARGO, {}},
        {ESCALADataTabela, {}},
        {TIPOCONTRATO, {}},
        {CAUSADEMISSAO, {}},
        {SITUACAO, {}},
        {EMPRESA, FFiltroEmpresa},
        {ESTAB, FFiltroEmpresa},
        {ORGANOGRAMA, FFiltroEmpresa},
        {TERCEIRO, "1 = 1" + FFiltroTerc},
        {OUTRAEMPRESA, "1 = 1" + FFiltroOutEmp},
        {FUNCCONTRATO, dosContratos},
        {FUNCPESSOA, "CODIGOFUNCPESSOA in (select CODIGOFUNCPESSOA from FUNCCONTRATO where " + dosContratos + u')'},
        {FUNCCARGO, dosContratos},
        {FUNCESCALA, dosContratos},
        {FUNCSALARIO, dosContratos},
        {FUNCSALARIOPROF, dosContratos},
        {FUNCLOCAL, dosContratos + doLocal},
        {PERIODOAQUIS, dosContratos + " and DATAINICIAL <= " + inicio + " and DATAFINAL >= " + inicio},
        {RECIBOFERIAS, dosContratos + " and DATAINICIALFERIAS" + naFolha + " and TIPORECIBO <> 3"},
        {IMPOSTOCALCULO,
         dosContratos + AjustePerCalculoNormalCOMPerCalculo13ForaMes12() + doLocal + FFiltroCodigoProfTipoAula + " and COMPROCESSO = '1'"},
        {RESCISAO,
         dosContratos + " and ((DATARESC" + naFolha + " and TIPORESCISAO = 1) or (DATAPGTORESC" + naFolha + " and TIPORESCISAO <> 1))"},
        {PROVISAOFERIAS, dosContratos + daCompet},
        {PROVISAO13, dosContratos + daCompet},
        {OUTRAEMPPGTO, FFiltroEmpresa + daCompet + doLocal + FFiltroOutEmp},
        {TERCEIROPGTO, FFiltroEmpresa + daCompet + doLocal + FFiltroTerc + FFiltroOutEmp},
        {TERCEIROPGTOSERVICO, FFiltroEmpresa + daCompet + FFiltroTerc},
        {DEBITOSINDICAL, FFiltroEmpresa + " and DATALCTOCTR = " + compet + FFiltroEstab},
        {DEBITOGPS, FFiltroEmpresa + " and (DATALCTOCTR" + naFolha + " or DATAFINAL" + naFolha + u')'},
    };
    for (const auto &[registro, condicao] : cargas)
        registro->ExecuteQueryFilter(condicao);
    SindConvencao->Limpar();
    GPS->DataSet().Close(); // PreparaTabelaGPS loads one table of rates at a time
}

/// Leaves that still run in the competence, and dismissals of this payroll.
void TnFpaDPListarFpaTotal::CarregarAfastamentos()
{
    constexpr int64_t Demitido = 7;
    // The code of a dismissal is looked up by its kind; if no situation has kind 7, the loop ends
    // at Eof and 7 itself is used as the code.
    SITUACAO->First();
    while (!SITUACAO->Eof() && SITUACAO->TIPOSIT.AsInteger() != Demitido)
        SITUACAO->Next();
    // A leave that ended before Compet is left out, one still open stays whenever it began. One
    // that begins after the payroll also comes in, and ProcessarAfastamento skips it.
    AFASTAMENTO->ExecuteQueryFilter(
        FFiltroEmpresa + FFiltroFunc
            + " and ((CODIGOSIT <> :DEMITIDO and (DATATERMINO >= :COMPET or DATATERMINO is null)) "
              "or (CODIGOSIT = :DEMITIDO and DATAAFAST between :INICIO and :FIM))",
        {SITUACAO->Eof() ? Demitido : SITUACAO->CODIGOSIT.AsInteger(), Compet, DataInicialFolha, EndOfTheMonth(DataFinalFolhaSit).Data()});
}

/// The other companies, accounting places or class types for which the contracts are gone through; 0 is for what has none.
void TnFpaDPListarFpaTotal::CarregarRateios(const QString &selecao)
{
    // Before the early return, so that no list of an earlier run is left: ProcessarContratos takes
    // its presence as a sign of apportionment.
    CurRateio.reset();
    if (!PorRateio())
        return;
    QString sql, filtro;
    VariantList valores{CodigoEmpresa};
    if (Quebra == ntqRateio) {
        filtro = FFiltroOutEmp;
        sql = "select coalesce(C.CODIGOOUTEMP, 0) RATEIO" + De("CALCULORATEIO")
            + (PeriodoCalculoEhAgrupador ? JoinEventoPeriodo() : QString()) + "where C.CODIGOEMPRESA = :EMPRESA"
            + (PeriodoCalculoEhAgrupador ? FFiltroPerCalculoAgrupado : selecao) + FFiltroOutEmp + FFiltroCodigoProfTipoAula;
    } else if (Quebra == ntqLocalContabil) {
        sql = "select coalesce(CODIGOLOCALCTB, 0) RATEIO from OUTRAEMPEMP where CODIGOEMPRESA = :EMPRESA union "
              "select coalesce(FC.CODIGOLOCALCTB, 0)"
            + De("FUNCPERCALCULO") + JoinLocalContabil("join") + "where C.CODIGOEMPRESA = :EMPRESA" + selecao;
        valores.push_back(DataFinalFolha);
    } else {
        filtro = FFiltroCodigoProfTipoAula;
        sql = "select CODIGOPROFTIPOAULA RATEIO from PROFTIPOAULA where CODIGOEMPRESA = :EMPRESA and CODIGOPROFTIPOAULA > 0" + filtro;
    }
    CurRateio = Abrir(sql + " union select 0 from EMPRESA where CODIGOEMPRESA = :EMPRESA", valores, "RATEIO");
    // With a filter on companies 3 and 5, the list 0, 3, 5 is cut to 3 and 5: unshared amounts
    // weren't asked for. Places have no filter and keep 0.
    if (!filtro.isEmpty() && CurRateio->FindKey({0}))
        CurRateio->Delete();
}

void TnFpaDPListarFpaTotal::CarregarEventos(const QString &selecao)
{
    // Payrolls of one month add up. Complementary ones do so only under their grouping period, which may repeat their amounts.
    const bool variasFolhas = curPeriodoCalculo->RecordCount() > 1 && CodigoTipoCalc != nFpaCodigos::tcaComplementar;
    // Several periods repeat the bases of most events, but each has its own of PIS and FGTS.
    const QString join = JoinEventoPeriodo(), encargo = u'(' + MontarFiltroEventoPis() + " or " + MontarFiltroEventoFgts() + u')';
    const auto partes = [&](const QString &agrupados) -> std::vector<TnParte> {
        if (!PeriodoCalculoEhAgrupador && !variasFolhas)
            return {{{}, selecao, "max"}};
        const QString &periodos = PeriodoCalculoEhAgrupador ? agrupados : selecao;
        // Amounts are added in both parts; they differ in the base. Two payrolls with a base of
        // 1000 each give 1000 for an ordinary event and 2000 for 98.01.01. The test for null is
        // needed because not over a null structure is null too, and such an event would be in
        // neither part.
        return {{join, periodos + " and (Ev.CodigoEstrut is null or not " + encargo + u')', "max"},
                {join, periodos + " and " + encargo, "sum"}};
    };
    const auto inteiros = [](const TnParte &parte) { return SQLEventos(parte, De("CALCULOEVENTO")); };
    // With the events that aren't shared out.
    const auto comInteiros = [](const TnParte &parte, const char *tabela) {
        // Whether an event is shared out is asked for the same calculation, so it can be whole in
        // one period and shared in another.
        return " union "
            + SQLEventos(parte, De("CALCULOEVENTO"), {},
                         QString(" and not exists (select 1 from %1 CP where %2 and CP.CODIGOEVENTO = C.CODIGOEVENTO)")
                             .arg(tabela, MesmoCalculo("CP", "C")));
    };
    const auto porTipoAula = [&](const TnParte &parte) {
        return SQLPartilhas(parte, "CALCULOPROF", "C.CODIGOPROFTIPOAULA", FFiltroCodigoProfTipoAula) + comInteiros(parte, "CALCULOPROF");
    };

    if (DetalharTipoAula) {
        CurCalculoEvento = Abrir(Unir(partes(FFiltroPerCalculoAgrupado + selecao), porTipoAula), {CodigoEmpresa});
    } else if (PeriodoCalculoEhAgrupador) {
        // Under a grouping period partes gives two parts, so index 1 is that of PIS and FGTS. The
        // third part copies its condition before that is narrowed; in the other order both clauses
        // would apply and the third would select nothing. For contracts with complementary FGTS
        // the smallest amount is taken: 80 in each of two periods stays 80, not 160.
        std::vector<TnParte> tres = partes(FFiltroPerCalculoAgrupado);
        const QString complementar = MontarFiltroFgtsFolhaComplementar(FCodigosPerCalculos);
        tres.push_back({join, tres[1].Condicao + " and " + complementar, "sum", "min"});
        tres[1].Condicao += " and not " + complementar;
        CurCalculoEvento = Abrir(Unir(tres, inteiros), {CodigoEmpresa});
    } else if (variasFolhas) {
        CurCalculoEvento = Abrir(Unir(partes({}), inteiros), {CodigoEmpresa});
    } else {
        CurCalculoEvento = Abrir(Unir({{{}, selecao, "max", "max"}}, inteiros), {CodigoEmpresa});
    }

    CurCalculoRateio.reset(); // under the other breaks the events above serve
    if (!UtilRateio)
        return;
    const auto porOutraEmpresa = [&](const TnParte &parte) { // the company's own share has none
        // The filter on companies isn't applied to the shares: EhDoRateio drops those whose value
        // isn't in CurRateio.
        return SQLPartilhas(parte, "CALCULORATEIO", "coalesce(C.CODIGOOUTEMP, 0)", {}) + comInteiros(parte, "CALCULORATEIO");
    };
    const auto porLocal = [&](const TnParte &parte) {
        // The place is that of the company that bears the share, and shares count only for
        // contracts with LOCALCTBRATEIO 2. Amounts of several companies at one place are added up.
        return SQLEventos(parte,
                          De("CALCULORATEIO") + JoinLocalContabil("join")
                              + "left join OUTRAEMPEMP OE on OE.CODIGOEMPRESA = C.CODIGOEMPRESA and OE.CODIGOOUTEMP = C.CODIGOOUTEMP",
                          "OE.CODIGOLOCALCTB", " and FC.LOCALCTBRATEIO = 2")
            + comInteiros(parte, "CALCULORATEIO");
    };
    // For the place, :DATA comes first in the statement, through the join, and so in the values.
    if (Quebra == ntqRateio)
        CurCalculoRateio = Abrir(Unir(partes(FFiltroPerCalculoAgrupado), porOutraEmpresa), {CodigoEmpresa});
    else if (Quebra == ntqLocalContabil)
        CurCalculoRateio = Abrir(Unir(partes(FFiltroPerCalculoAgrupado), porLocal), {DataFinalFolha, CodigoEmpresa});
    else if (Quebra == ntqTipoAula)
        CurCalculoRateio = Abrir(Unir(partes(FFiltroPerCalculoAgrupado), porTipoAula), {CodigoEmpresa});
}

void TnFpaDPListarFpaTotal::LiberarCursores()
{
    // contratos points at one of the cursors freed below, so it is cleared first; Contrato() must
    // not be called after this.
    contratos = nullptr;
    for (TnCursor *cursor : {&CurFuncPerCalculo, &CurFuncPerCalculo13ForaMes12, &CurRateio, &CurCalculoEvento, &CurCalculoRateio,
                             &cPlanoSaude, &cPensaoJudicial, &curOutraEmpEmp})
        cursor->reset();
}

}
