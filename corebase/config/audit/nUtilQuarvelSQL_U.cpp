/*
 * Builds the SQL for auditing the taxes of fiscal entries and for writing the corrections back.
 * The audits are put together from shared fragments in a fixed order: columns, joins, period,
 * further conditions. Most getters return a template: numbered marks such as %1:s take the side of
 * the books or a column name, plain %s marks take values by position, and names after a colon are
 * bound later. The grid queries also read the static filters, which must be set before the call.
 * Only the state lookup at the end touches the database itself.
 */
#include "nUtilQuarvelSQL_U.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nUtilQuarvelSQL_U {

// These are static, so there is one set for the whole process: a product, state or CFOP filter set
// for one grid query still applies to the next until it is overwritten.
int64_t TnUtilQuarvelSQL::FCodigoEmpresa, TnUtilQuarvelSQL::FCodigoEstab;
TDateTime TnUtilQuarvelSQL::FDataInicial, TnUtilQuarvelSQL::FDataFinal;
QString TnUtilQuarvelSQL::FSiglaEstado, TnUtilQuarvelSQL::FCodigoProduto, TnUtilQuarvelSQL::FCodigoCFOP, TnUtilQuarvelSQL::FContribuinte;

namespace {

// ---- what the audits are made of: L is the entry, LP its item, PE its person, P the product

const QString Origem = "select cast('%0:s' as VarChar(1)) ORIGEM, ";
// Column fragments end in a comma and a space, so the last piece before the joins must be a column
// list without one.
const QString Estab = "L.CODIGOEMPRESA, L.CODIGOESTAB, ";
// The key column carries the side in its name, and the alias removes it, so readers of the result
// find CHAVELCTOFIS for both sides.
const QString Item = "L.CHAVELCTOFIS%1:s CHAVELCTOFIS, LP.SEQ, L.DATALCTOFIS, L.NUMERONF, L.CODIGOPESSOA, LP.CODIGOPRODUTO, LP.CODIGOCFOP, "
                     "P.REFERENPRODUTO, ";
const QString Operacao = "PE.SIGLAESTADO, PE.INSCRESTAD, PE.CODIGOATIVFEDERAL, L.FINALIDADEOPERACAO, L.MEIOPAGAMENTO, ";
// Needs ComCaracteristicas among the joins, because RPC is defined there.
const QString Caracteristicas =
    "P.CODIGOCEST, RPC.CODIGOCARACTERISTICA, RPC.CODIGOEXTIPI, RPC.CONFIGCEST, RPC.CONFIGEXTIPI, RPC.CONFIGCARAC, ";
// Each part is coalesced, since a single null would make the whole sum null: 100 with freight 10,
// IPI 5 and discount 8 gives 107. The alias takes the name of the item's own VALORTOTAL, so a
// query should select one or the other. It stands before Substituicao because constants of one
// file are initialised in the order written.
const QString ValorBruto = "coalesce(LP.VALORTOTAL, 0) + coalesce(LP.VLRFRETE, 0) + coalesce(LP.VLRSEGURO, 0) + coalesce(LP.VALORIPI, 0) "
                           "+ coalesce(LP.VALORDESPESA, 0) - coalesce(LP.VALORDESCONTO, 0) VALORTOTAL, ";
// CFST and ST come from ComSubstituicao, which has to follow Itens in the same query.
const QString Substituicao = ValorBruto
    + "PE.NOMEPESSOA, PE.SIGLAESTADO, P.DESCRPRODUTO, LP.VALORDESPESA, LP.ALIQICMS, LP.BASECALCULOICMS, LP.VALORICMS, "
      "CFST.CODIGOOPERACAOFIS, CFST.CODIGOOBS0460, CFST.COMPLOBS0460, ST.VALORSUBTRIBUT, ";

// These are inner joins: an item whose product or person is not registered drops out of the audit.
// The aliases L, LP, P and PE are what the other fragments refer to.
const QString Itens = R"(
    from LCTOFIS%1:s L
    join LCTOFIS%1:sPRODUTO LP on LP.CODIGOEMPRESA = L.CODIGOEMPRESA and LP.CHAVELCTOFIS%1:s = L.CHAVELCTOFIS%1:s
    join PRODUTO P on P.CODIGOEMPRESA = LP.CODIGOEMPRESA and P.CODIGOPRODUTO = LP.CODIGOPRODUTO
    join PESSOA PE on PE.CODIGOPESSOA = L.CODIGOPESSOA)";
// An item whose CFOP is not registered for the entry's establishment is left out.
const QString ComCFOP =
    " join CFOP CF on CF.CODIGOEMPRESA = L.CODIGOEMPRESA and CF.CODIGOESTAB = L.CODIGOESTAB and CF.CODIGOCFOP = LP.CODIGOCFOP";
/// Characteristics are kept for the whole company, under establishment 1.
const QString ComCaracteristicas = " left join AUDITORRELACPRODUTOCARAC RPC on RPC.CODIGOEMPRESA = LP.CODIGOEMPRESA and RPC.CODIGOESTAB = 1"
                                   " and RPC.CODIGOPRODUTO = LP.CODIGOPRODUTO";
// Both dates belong to the period. The filter goes by the entry L, while ItensDoPeriodo goes by
// the columns of the item LP.
const QString DoPeriodo =
    " where L.CODIGOEMPRESA = :PCODIGOEMPRESA and L.CODIGOESTAB = :PCODIGOESTAB and L.DATALCTOFIS between :PDATAINICIAL and :PDATAFINAL";
// The comparison takes the first four characters, so an extended code such as 1406001 is left out
// together with 1406.
const QString ParaRevenda = " and {SUBSTRING(cast(CF.CODIGOCFOP as varchar(11)), 1, 4)} not in ('1406', '1407', '2406', '2407')";

/// The rows of another table that belong to the item.
QString DoItem(const QString &alias)
{
    // The side mark stays in the text for the caller to fill, and L and LP must already be joined
    // where this is used.
    return alias + ".CODIGOEMPRESA = L.CODIGOEMPRESA and " + alias + ".CODIGOESTAB = L.CODIGOESTAB and " + alias
        + ".CHAVELCTOFIS%1:s = L.CHAVELCTOFIS%1:s and " + alias + ".SEQ = LP.SEQ";
}

// An item is hidden once its audit row has 1 or 2 in the given column. With no row, or another
// value, it stays, and because each tax has its own column, an item finished for ICMS can still
// appear for IPI.
QString NaoAuditado(const QString &tabela, const QString &coluna)
{
    return " and not exists (select 1 from AUDITORLCTOFIS%1:s" + tabela + " AD where " + DoItem("AD") + " and AD." + coluna + " in (1, 2))";
}

// The inner join to CFOPST keeps just the items whose CFOP has substitution settings, while the
// left joins keep those without an audit row or a substitution row. ComCFOP is already included;
// adding it again would define CF twice.
QString ComSubstituicao()
{
    return ComCFOP
        + " join CFOPST CFST on CFST.CODIGOEMPRESA = CF.CODIGOEMPRESA and CFST.CODIGOESTAB = CF.CODIGOESTAB and CFST.CODIGOCFOP = CF.CODIGOCFOP"
        + " left join AUDITORLCTOFIS%1:sSUBSTRIBUT AD on " + DoItem("AD") + " left join LCTOFIS%1:sSUBTRIBUT ST on " + DoItem("ST");
}

/// The rules of tax substitution for the item's product, CFOP and state.
QString DaRegra(const QString &alias)
{
    // QString::arg replaces each %1 in the text, so the side mark %1:s must not be used here, or
    // the alias would land in it.
    return QString("%1.CODIGOEMPRESA = L.CODIGOEMPRESA and %1.CODIGOESTAB = L.CODIGOESTAB and %1.CODIGOPRODUTO = LP.CODIGOPRODUTO "
                   "and %1.CODIGOCFOP = LP.CODIGOCFOP and %1.SIGLAESTADO = PE.SIGLAESTADO")
        .arg(alias);
}

const QString ItensDoPeriodo =
    " where LP.CODIGOEMPRESA = :pCodigoEmpresa and LP.CODIGOESTAB = :pCodigoEstab and LP.DATALCTOFIS between :pDataInicial and :pDataFinal";
// Works on a copy because replace changes the string in place. For "ENT" the tables become
// LCTOFISENT and LCTOFISENTPRODUTO.
QString ItensDe(const QString &lado) { return QString(Itens).replace("%1:s", lado); }

// Adds up the items of one side by product and state where that pair is missing from the product's
// grid: two items of 100 and 50 give one row of 150.
QString ForaDaGrade(const QString &lado)
{
    return "select sum(LP.VALORTOTAL) VALORTOTAL, LP.CODIGOEMPRESA, LP.CODIGOPRODUTO, PE.SIGLAESTADO, P.DESCRPRODUTO" + ItensDe(lado)
        + ItensDoPeriodo + R"(
        and not exists (select 1 from PRODUTOGRADETRIBUTARIA PG
                        where PG.CODIGOEMPRESA = L.CODIGOEMPRESA and PG.CODIGOESTAB = L.CODIGOESTAB
                          and PG.CODIGOPRODUTO = LP.CODIGOPRODUTO and PG.SIGLAESTADO = PE.SIGLAESTADO)
        group by LP.CODIGOEMPRESA, LP.CODIGOPRODUTO, PE.SIGLAESTADO, P.DESCRPRODUTO)";
}

// The columns passed in must not end in a comma, as the from clause follows directly. The filter
// is built during the call and fixed in the returned text, so later changes to the filters do not
// reach it.
QString Grade(const QString &colunas)
{
    return "select GD.CODIGOEMPRESA, GD.CODIGOESTAB, GD.CODIGOPRODUTO, P.CODIGONCM, GD.CODIGOPESSOA, GD.CLASSEFISCAL, GD.SIGLAESTADO, GD.CODIGOCFOP, "
        + colunas + " from GRADETRIBUTARIA GD join PRODUTO P on P.CODIGOEMPRESA = GD.CODIGOEMPRESA and P.CODIGOPRODUTO = GD.CODIGOPRODUTO"
        + TnUtilQuarvelSQL::MontarFiltroGradeTributaria();
}

// ---- corrections

const QString OndeItem = " where CODIGOEMPRESA = %s and CODIGOESTAB = %s and %s = %s and SEQ = %s";
// The values go in by position: company, establishment, name of the key column, key, SEQ, CFOP and
// product. The column name is itself a mark because it differs by side. CFOP and product act as a
// check: if the item no longer has them, no row is changed.
const QString OndeProduto = OndeItem + " and CODIGOCFOP = %s and CODIGOPRODUTO = %s";
// Ends in a comma, so a user must add at least one more assignment before the where clause.
const QString AlterarPisCofins =
    "update %s set CDSITUATRIBUTPIS = %s, ALIQPIS = %s, VALORPIS = %s, CDSITUATRIBUTCOFINS = %s, ALIQCOFINS = %s, VALORCOFINS = %s, ";

// The extra column is passed with its own comma and lands between the base and the tax value.
// Entries get 19 columns and exits 18, and callers must supply the values in that order.
QString IncluirSubTribut(const QString &lado, const QString &iva)
{
    const QString colunas = "CODIGOEMPRESA, CHAVELCTOFIS" + lado
        + ", SEQ, CODIGOESTAB, DATALCTOFIS, VALORDESPESA, CODIGOANTECIPACAO, CODIGOPRODUTO, CODIGOCFOP, ALIQIMPOSTOCFOP, CODIGOOPERACAOFIS, "
          "BASECALCULOSUBTRIBUT, "
        + iva + "VALORSUBTRIBUT, BASECALCICMSPROP, VALORICMSPROP, SIGLAESTADO, CODIGOOBS, COMPLOBS";
    // The number of marks is derived from the commas plus one, so a column added to the list
    // brings its mark along.
    return "insert into LCTOFIS" + lado + "SUBTRIBUT (" + colunas + ") values (" + QStringList(colunas.count(',') + 1, "%s").join(", ")
        + ")";
}

QString AlterarSubTribut(const QString &lado)
{
    // Nine values follow by position: the six new ones, then company, key and SEQ. The
    // establishment is not part of the condition here.
    return "update LCTOFIS" + lado
        + "SUBTRIBUT set CODIGOOPERACAOFIS = %s, BASECALCULOSUBTRIBUT= %s, VALORSUBTRIBUT = %s, SIGLAESTADO =%s, CODIGOOBS = %s, COMPLOBS = %s "
          "where CODIGOEMPRESA = %s AND CHAVELCTOFIS"
        + lado + " = %s AND SEQ = %s";
}

}

// Recalculates the tax next to the stored one: a base of 1000 at 18 percent gives 180.00. Items
// that agree are returned as well; comparing the two columns is left to the caller.
QString TnUtilQuarvelSQL::GetSqlAuditoriaAliqICMS()
{
    return Origem + Estab + Item
        + "P.CODIGONCM, LP.ALIQICMS, LP.VALORICMS, LP.VALORTOTAL, LP.BASECALCULOICMS, "
          "cast(LP.BASECALCULOICMS * LP.ALIQICMS / 100 as numeric(14,2)) VALORICMSCORRETO"
        + Itens + DoPeriodo;
}

// VALORTOTAL is the gross value from ValorBruto here, whereas the IPI audit selects the item's
// plain total under the same name.
QString TnUtilQuarvelSQL::GetSqlAuditoriaICMS()
{
    return Origem + Estab + Item + Operacao + Caracteristicas + ValorBruto
        + "L.CDMODELO, LP.ALIQICMS, LP.VALORICMS, LP.CODIGOSITUACAOTRIBUT, LP.BASECALCULOICMS, LP.VALORSUBTRIBUT, LP.VALORIPI, P.CODBARRA"
        + Itens + ComCFOP + ComCaracteristicas + DoPeriodo + NaoAuditado("PRODUTO", "AUDITADOICMS");
}

QString TnUtilQuarvelSQL::GetSqlAuditoriaIPI()
{
    return Origem + Estab + Item + Operacao + Caracteristicas + "LP.ALIQIPI, LP.VALORIPI, LP.VALORTOTAL, LP.CSTIPI, LP.BASECALCULOIPI"
        + Itens + ComCFOP + ComCaracteristicas + DoPeriodo + NaoAuditado("PRODUTO", "AUDITADOIPI");
}

// %2:s is a further mark for the name of the column returned as TIPODEBITOCREDITO. Items without a
// PISCOFINS row are not listed, and the audit marks are looked up in the table of that name, not
// in the product one.
QString TnUtilQuarvelSQL::GetSqlAuditoriaPisCofins()
{
    return Origem + Estab + Item + Operacao + Caracteristicas
        + "PE.NOMEPESSOA, P.DESCRPRODUTO, P.CODBARRA, LPC.ALIQPIS, LPC.CDSITUATRIBUTPIS, LPC.ALIQCOFINS, LPC.CDSITUATRIBUTCOFINS, "
          "LPC.BASECALCULOPISCOFINS, LPC.%2:s TIPODEBITOCREDITO, LPC.CONTACTBEFD"
        + Itens + " join LCTOFIS%1:sPISCOFINS LPC on " + DoItem("LPC") + ComCFOP + ComCaracteristicas + DoPeriodo
        + NaoAuditado("PISCOFINS", "AUDITADOPISCOFINS");
}

// Audited items are not filtered out here; they come back with AUDITADOSUBTRIB, which is null when
// there is no audit row.
QString TnUtilQuarvelSQL::GetSqlAuditoriaSubTribMVA()
{
    return Origem + Item + Substituicao + Caracteristicas + "LP.VALORIPI, PE.CODIGOATIVFEDERAL, AD.AUDITADOSUBTRIB" + Itens
        + ComSubstituicao() + ComCaracteristicas + DoPeriodo + ParaRevenda;
}

// Picks the price rule for each item. A rule for the entry's person is accepted, and one without a
// person only where none exists for that person. Within the same SEQ the newest version not later
// than :pDataVigencia counts: with versions of 01/01 and 01/06, a date of 15/03 takes the first.
// Rules with a price of 0 or null do not take part.
QString TnUtilQuarvelSQL::GetSqlAuditoriaSubTribPrecoPauta()
{
    return Origem + Item + Substituicao
        + "LP.QUANTIDADE, P.CODIGONCM, AD.AUDITADOPRECOPAUTA, AR.ALIQICMSINTERNA, AR.MVA, AR.VALORPRECOPAUTA" + Itens
        + " join AUDITORREGRASUBTRIB AR on " + DaRegra("AR") + ComSubstituicao() + DoPeriodo + ParaRevenda + " and AR.VALORPRECOPAUTA <> 0"
        + " and (AR.CODIGOPESSOA = L.CODIGOPESSOA or (AR.CODIGOPESSOA is null and not exists (select 1 from AUDITORREGRASUBTRIB RP where "
        + DaRegra("RP") + " and RP.CODIGOPESSOA = L.CODIGOPESSOA)))"
        + " and AR.DATAVIGENCIA = (select max(RV.DATAVIGENCIA) from AUDITORREGRASUBTRIB RV where " + DaRegra("RV")
        + " and RV.SEQ = AR.SEQ and RV.DATAVIGENCIA <= :pDataVigencia)";
}

// In this query %0:s is the side and forms the table names, unlike in Origem, where it is a
// one-letter mark. The grid row must match product, state, the four-digit CFOP and the fiscal
// class, which is 1 when the person has a state registration and 0 otherwise. A null NCM equals an
// empty one. A CEST differs only if the grid has one: none on the product against 25 in the grid
// is listed, 25 against 0 is not.
QString TnUtilQuarvelSQL::GetSqlAuditoriaProduto()
{
    return R"(
        select distinct LP.CODIGOEMPRESA, LP.CODIGOESTAB, LP.CODIGOPRODUTO, P.DESCRPRODUTO, P.CODIGONCM, GD.CODIGONCM CODIGONCMGRADE,
               P.CODIGOCEST, CP.NUMEROCEST DESCRICAOCESTPRODUTO, GD.CODIGOCEST CODIGOCESTGRADE, CG.NUMEROCEST DESCRICAOCESTGRADE)"
        + ItensDe("%0:s") + R"(
        join GRADETRIBUTARIA GD on GD.CODIGOEMPRESA = LP.CODIGOEMPRESA and GD.CODIGOESTAB = LP.CODIGOESTAB
                               and GD.CODIGOPRODUTO = LP.CODIGOPRODUTO and GD.SIGLAESTADO = PE.SIGLAESTADO
                               and GD.CLASSEFISCAL = case when PE.INSCRESTAD is null or PE.INSCRESTAD = '' then 0 else 1 end
                               and GD.CODIGOCFOP = cast({SUBSTRING(cast(LP.CODIGOCFOP as varchar(11)), 1, 4)} as integer)
        left join CEST CP on CP.CODIGOCEST = P.CODIGOCEST
        left join CEST CG on CG.CODIGOCEST = GD.CODIGOCEST)"
        + ItensDoPeriodo
        + " and (coalesce(P.CODIGONCM, '') <> coalesce(GD.CODIGONCM, '') or (coalesce(P.CODIGOCEST, 0) <> GD.CODIGOCEST and GD.CODIGOCEST <> 0))";
}

// UNION ALL keeps the rows of entries and exits apart; a plain UNION would merge them when
// product, state and sum happen to be equal.
QString TnUtilQuarvelSQL::GetSqlAuditoriaProdutoNaoAuditado() { return ForaDaGrade("ENT") + " UNION ALL " + ForaDaGrade("SAI"); }

QString TnUtilQuarvelSQL::GetSqlGradeTributariaProdutoPisCofins()
{
    return Grade("GD.CODIGOCFOPGRADE, GD.ALIQPIS, GD.CSTPIS, GD.CSTCOFINS, GD.ALIQCOFINS, GD.NATUREZARECISENTA, GD.TIPOBCPISCOFINS, "
                 "GD.REGRAPADRAO, GD.REGRAEXCECAO");
}

QString TnUtilQuarvelSQL::GetSqlGradeTributariaProdutoICMS()
{
    return Grade("GD.CODIGOCFOPGRADE, GD.CSTICMS, GD.ALIQICMS, GD.REDUCAOICMS, GD.REGRAPADRAO, GD.PERCICMSDIF, GD.REGRAEXCECAO");
}

QString TnUtilQuarvelSQL::GetSqlGradeTributariaProdutoIPI()
{
    return Grade("GD.CODIGOCFOPGRADE, GD.CSTIPI, GD.ENQUADIPI, GD.ALIQIPI, GD.CSTPIS, GD.ALIQPIS, GD.REGRAPADRAO");
}

QString TnUtilQuarvelSQL::GetSqlGradeTributariaSubTribMVA() { return Grade("GD.IVA, GD.REGRAPADRAO, GD.ALIQICMSST, GD.ALIQICMSSTCRED"); }

// Company and establishment stay bound parameters, while the intervals are written into the text.
// The state is passed as ntiTexto because it is compared as text.
QString TnUtilQuarvelSQL::MontarFiltroGradeTributaria()
{
    return " WHERE GD.CODIGOEMPRESA = :pCodigoEmpresa  and GD.CODIGOESTAB   = :pCodigoEstab "
        + FilterInterval("GD.CODIGOPRODUTO", FCodigoProduto, true) + FilterInterval("GD.SIGLAESTADO", FSiglaEstado, true, ntiTexto)
        + FilterInterval("GD.CODIGOCFOP", FCodigoCFOP, true);
}

// The side is needed twice, in the table name and in the key column, so seven arguments are
// expected: side, value, company, establishment, side, key and SEQ.
QString TnUtilQuarvelSQL::GetSqlUpdateAuditoriaAliqICMS()
{
    return "UPDATE LCTOFIS%sPRODUTO SET VALORICMS = %s where CODIGOEMPRESA = %s and CODIGOESTAB = %s and CHAVELCTOFIS%s = %s and SEQ = %s ";
}

// CODIGOCFOP appears twice: the new code goes into the assignments and the old one into the
// condition, which sees the row as it was before the update.
QString TnUtilQuarvelSQL::GetSqlUpdateAuditoriaICMS()
{
    return "update %s set CODIGOSITUACAOTRIBUT = %s, CODIGOCFOP = %s, BASECALCULOICMS = %s, ALIQICMS = %s, VALORICMS = %s, ISENTASICMS = %s, "
           "OUTRASICMS = %s"
        + OndeProduto;
}

QString TnUtilQuarvelSQL::GetSqlUpdateAuditoriaIPI() { return "update %s set CSTIPI = %s" + OndeProduto; }
QString TnUtilQuarvelSQL::GetSqlUpdateAuditoriaST() { return "update %s set CSTSTICMS = %s" + OndeProduto; }
// Finds the row by key and SEQ alone, without the check on CFOP and product that the other tax
// corrections make.
QString TnUtilQuarvelSQL::GetSqlUpdateAuditoriaPisCofins() { return AlterarPisCofins + "CONTACTBEFD = %s" + OndeItem; }
// The two extra pairs take the column name as well as the value, because the debit or credit
// column is not fixed, as in the audit's %2:s.
QString TnUtilQuarvelSQL::GetSqlUpdateAuditoriaPisCofinsTipoDebitoCredito()
{
    return AlterarPisCofins + "%s = %s, %s = %s, CONTACTBEFD = %s" + OndeItem;
}
// Changes the product itself, so one correction holds for the whole company and not just for the
// audited establishment or item.
QString TnUtilQuarvelSQL::GetSqlUpdateAuditoriaProdutoCEST()
{
    return "UPDATE PRODUTO SET CODIGOCEST = %s WHERE CODIGOEMPRESA = %s and CODIGOPRODUTO = %s";
}
QString TnUtilQuarvelSQL::GetSqlUpdateAuditoriaProdutoNCM()
{
    return "UPDATE PRODUTO SET CODIGONCM = %s WHERE CODIGOEMPRESA = %s and CODIGOPRODUTO = %s";
}
QString TnUtilQuarvelSQL::GetSqlInsertLctoFisEntSubTributariaPrecoPauta() { return IncluirSubTribut("ENT", "ALIQIVA, "); }
QString TnUtilQuarvelSQL::GetSqlInsertLctoFisSaiSubTributariaPrecoPauta() { return IncluirSubTribut("SAI", ""); }
QString TnUtilQuarvelSQL::GetSqlUpdateLctoFisEntSubTributariaPrecoPauta() { return AlterarSubTribut("ENT"); }
QString TnUtilQuarvelSQL::GetSqlUpdateLctoFisSaiSubTributariaPrecoPauta() { return AlterarSubTribut("SAI"); }

QString TnUtilQuarvelSQL::GetSiglaEstadoEstab(int64_t empresa, int64_t estab)
{
    return PegarValorCampo("ESTAB", "SIGLAESTADO", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {empresa, estab}).AsString();
}

}
