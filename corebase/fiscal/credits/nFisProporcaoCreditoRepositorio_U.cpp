/*
 * Builds and runs the queries behind the proportion of credits: stored revenue by CST, and revenue
 * by document model, CST, type of debit and rates. The public methods put the SQL together from
 * the establishments and options, then hand it to CarregarSQL with three values in the order
 * company, first day, last day. CarregarReceitaModelo goes through CarregarProporcaoReceita, so
 * both share one query. Building the CST query also changes the shared EFD option object.
 */
#include "nFisProporcaoCreditoRepositorio_U.h"
#include "nSQLTexto.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nUtilOpcaoEFD_U;

namespace nFisProporcaoCreditoRepositorio_U {
namespace {

QString Literais(const QStringList &textos) { return ValorParaSQL(VariantList(textos.begin(), textos.end())); }

// The result starts with " and", so it must follow a where, and it names the alias T, so the query
// must join TABELASPED under it. A type of debit passes if it is in either list or its group is
// one of the untaxed ones.
QString FiltroSituacaoTributTipoDebito(const QString &cst, const QString &debito)
{
    return QString(" and %1 in (1, 2, 3, 4, 6, 8, 7, 9, 51, 52, 53) and (%2 in (%3) or T.CODIGOTABSPEDGRUPO in (%4))")
        .arg(cst, debito, Literais(DebitosNaoCumulativos + DebitosCumulativos), Literais(GruposNaoTributados));
}

QString GetSQLReceitaModelo(const QString &estabs, TReceitaEnqExclusaoBC receitas)
{
    const auto onde = [&](const QString &alias, const QString &data) {
        return QString(" where %1.CODIGOEMPRESA = :CODIGOEMPRESA and %1.%2 between :DATAINICIAL and :DATAFINAL").arg(alias, data)
            + FiltroInclusion(alias + ".CODIGOESTAB", estabs);
    };
    // A missing CANCELADA counts as not cancelled; without the coalesce the comparison with null
    // would drop such documents.
    const auto saidas = [&](const QString &juncao, const QString &condicao) {
        return "select L.CDMODELO, LPC.CDSITUATRIBUTPIS CDSITUATRIBUT, LPC.TIPODEBITOPIS TIPODEBITO, LPC.ALIQPIS, LPC.ALIQCOFINS, "
               "sum(LPC.RECEITAPISCOFINS) RECEITAPISCOFINS from LCTOFISSAIPISCOFINS LPC "
               "join LCTOFISSAI L on L.CODIGOEMPRESA = LPC.CODIGOEMPRESA and L.CHAVELCTOFISSAI = LPC.CHAVELCTOFISSAI "
               "join TABELASPED T on T.CODIGOTABSPED = LPC.TIPODEBITOPIS "
            + juncao + onde("LPC", "DATALCTOFIS") + " and coalesce(L.CANCELADA, '0') <> '1'" + condicao
            + " group by L.CDMODELO, LPC.CDSITUATRIBUTPIS, LPC.TIPODEBITOPIS, LPC.ALIQPIS, LPC.ALIQCOFINS";
    };
    if (receitas == reeReceitasIncidentesICMS) // neither exports nor services
        return saidas(
            "join CFOP C on C.CODIGOEMPRESA = LPC.CODIGOEMPRESA and C.CODIGOESTAB = LPC.CODIGOESTAB and C.CODIGOCFOP = LPC.CODIGOCFOP",
            " and SUBSTR(cast(LPC.CODIGOCFOP as varchar(10)), 1, 1) <> '7' and C.APURAISS <> '1'");

    // These tables have no document model, so their rows are given 98 and fall in with that
    // model's revenue. The CST may stand outside the sums in receita because the query groups by
    // it.
    const auto outras = [&](const QString &tabela, const QString &cst, const QString &receita, const QString &condicao) {
        return QString(
                   "select cast('98' as varchar(2)) CDMODELO, %2 CDSITUATRIBUT, E.TIPODEBITO, E.ALIQPIS, E.ALIQCOFINS, %3 RECEITAPISCOFINS "
                   "from %1 E join TABELASPED T on T.CODIGOTABSPED = E.TIPODEBITO %4 %5 group by %2, E.TIPODEBITO, E.ALIQPIS, E.ALIQCOFINS")
            .arg(tabela, cst, receita, condicao, FiltroSituacaoTributTipoDebito(cst, "E.TIPODEBITO"));
    };
    // Union all keeps rows that happen to be equal; a plain union would merge them and lose
    // revenue. The final order by sorts the joined result by model.
    return saidas({}, " and coalesce(L.CDMODELO, '') <> '97'" + FiltroSituacaoTributTipoDebito("LPC.CDSITUATRIBUTPIS", "LPC.TIPODEBITOPIS"))
        + " union all "
        + outras("EFDF100DEMAISDOC", "E.CST", "case when E.CST in (1, 2, 3) then sum(E.BASECALCULO) else sum(E.VALOROPER) end",
                 onde("E", "DATALCTOFIS") + " and E.CONSIDERAPROPORC = '1'")
        + " union all " + outras("EFDUNIDIMOBVENDIDA", "E.CSTPIS", "sum(E.VLBC)", onde("E", "COMPRECEB")) + " order by 1";
}

QString GetSQLProporcaoCredito(const TnFisPropCreditoRepositorio::TnParans &parans)
{
    TnUtilOpcaoEFD &efd = ControleOpcaoEFD();
    // The company, establishment and date must be set before EhOptanteEFD is asked. An empty or
    // multiple CodigoEstab is no integer and becomes 1.
    efd.CodigoEmpresa = parans.CodigoEmpresa;
    efd.CodigoEstab = VarToIntDef(parans.CodigoEstab, 1);
    efd.DataOpcao = parans.DataInicial;
    const bool optante = efd.EhOptanteEFD();
    QString somas;
    // Percentages are summed like the amounts, so LINHAS tells how many rows lie behind them: two
    // rows of 60 and 40 give 100 with LINHAS 2.
    for (const char *coluna : {"NAOCUMULATIVO", "CUMULATIVO", "NAOTRIBUTADAS", "EXPORTACAO"})
        somas += QString(", sum(%1) %1, sum(PERC%1) PERC%1").arg(coluna);
    return QString("select CDSITUATRIBUT %1, count(*) LINHAS from %2 where CODIGOEMPRESA = :pCodigoEmpresa %3 "
                   "and DATATOTAL between :pDataInicial and :pDataFinal group by CDSITUATRIBUT order by CDSITUATRIBUT")
        .arg(somas, optante && parans.CodigoEstab.isEmpty() ? "EFDRECEITACSTEMP" : "EFDRECEITACST",
             FiltroInclusion("CODIGOESTAB", optante ? parans.CodigoEstab : QString::number(efd.CodigoEstab)));
}

}

void TnFisPropCreditoRepositorio::CarregarProporcaoCredito(TnCursor &dados, const TnParans &parans)
{
    CarregarSQL(dados, GetSQLProporcaoCredito(parans), {parans.CodigoEmpresa, parans.DataInicial, parans.DataFinal});
}

void TnFisPropCreditoRepositorio::CarregarReceitaModelo(TnCursor &dados, const TnParans &parans, TnReceitas receitas)
{
    CarregarProporcaoReceita(dados, {parans.CodigoEmpresa, parans.DataInicial, parans.DataFinal}, parans.CodigoEstab, receitas);
}

// The values must come as company, first day and last day, the order in which the query first
// names them.
void TnFisPropCreditoRepositorio::CarregarProporcaoReceita(TnCursor &dados, const VariantList &valores, const QString &estabs,
                                                           TnReceitas receitas)
{
    CarregarSQL(dados, GetSQLReceitaModelo(estabs, receitas), valores);
}

}
