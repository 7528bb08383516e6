/*
 * Builds the SQL texts for the entries, exits, inventories and product changes of São Paulo's CAT
 * 42, without running them. Entries and exits share the item joins, the value columns and the
 * filters, with the side put into the table and column names. The pieces rely on each other's
 * aliases: Valores reads tables that ComValores joins, while the check of the CFOPs needs just
 * Itens.
 */
#include "nFisRepositorioCat42SP_U.h"
#include "nFisSConstsICMSST_U.h"
#include "nFisSfuncoesFiltros_U.h"

using namespace nFisSConstsICMSST_U;

namespace nFisRepositorioCat42SP_U {

namespace {

// QTD is the quantity in the product's own unit: 3 boxes with a factor of 12 give 36, and without
// a conversion the 3 stays. The rate for the establishment's state goes before the product's
// general one.
const QString Valores = R"(X.CODIGOCFOP, X.VALORTOTAL, X.VALORIPI, X.VALORDESPESA, X.VLRFRETE, X.VLRSEGURO, X.VALORDESCONTO,
    cast(X.QUANTIDADE * coalesce(F.FATOR, 1) as numeric(15,6)) as QTD, ST.VALORSUBTRIBUT, ST.VALORSTRETIDOANT, ST.VALORFCPSTRETIDOANT,
    ST.ALIQICMSSUPORT, ST.VALORICMSEFETIVO, R.CODIGOENQLEGAL, coalesce(A.ALIQICMS, P.ALIQICMS) as ALIQICMS)";

/// The items of one side, "ENT" or "SAI", whose CFOP assesses ST.
QString Itens(const char *lado)
{
    // The CFOP join also drops cancelled documents, counting a null CANCELADA as not cancelled.
    // The legal framing is a left join, because the callers must still see items that have none.
    return QString(R"( from LCTOFIS%1 L
        join LCTOFIS%1PRODUTO X on X.CODIGOEMPRESA = L.CODIGOEMPRESA and X.CHAVELCTOFIS%1 = L.CHAVELCTOFIS%1
        join CFOP C on C.CODIGOEMPRESA = L.CODIGOEMPRESA and C.CODIGOESTAB = L.CODIGOESTAB and C.CODIGOCFOP = X.CODIGOCFOP
            and C.APURASUBTRIBUT = '1' and coalesce(L.CANCELADA, '0') <> '1'
        left join RELACENQLEGALSTSP R on R.CODIGOEMPRESA = L.CODIGOEMPRESA and R.CODIGOESTAB = L.CODIGOESTAB and R.CODIGOCFOP = X.CODIGOCFOP)")
        .arg(lado);
}

// The product join demands a rate from one of the two sources, so an item with neither disappears.
// Conversion and ST are optional and leave nulls.
QString ComValores(const char *lado)
{
    return Itens(lado)
        + QString(R"(
        join ESTAB E on E.CODIGOEMPRESA = L.CODIGOEMPRESA and E.CODIGOESTAB = L.CODIGOESTAB
        left join PRODUTOALIQICMS A on A.CODIGOEMPRESA = L.CODIGOEMPRESA and A.CODIGOPRODUTO = X.CODIGOPRODUTO
            and A.SIGLAESTADO = E.SIGLAESTADO
        join PRODUTO P on P.CODIGOEMPRESA = L.CODIGOEMPRESA and P.CODIGOPRODUTO = X.CODIGOPRODUTO
            and coalesce(A.ALIQICMS, P.ALIQICMS) is not null
        left join SPEDFIS0220 F on F.CODIGOEMPRESA = L.CODIGOEMPRESA and F.CODIGOPRODUTO = X.CODIGOPRODUTO and F.CODIGOUN = X.UNIDADEMEDIDA
        left join LCTOFIS%1SUBTRIBUT ST on ST.CODIGOEMPRESA = L.CODIGOEMPRESA and ST.CHAVELCTOFIS%1 = L.CHAVELCTOFIS%1 and ST.SEQ = X.SEQ
            and ST.CODIGOPRODUTO = X.CODIGOPRODUTO)")
              .arg(lado);
}

const QString DoEstab = " where L.CODIGOEMPRESA = :PCODIGOEMPRESA and L.CODIGOESTAB = :PCODIGOESTAB";
const QString DoPeriodo = " and L.DATALCTOFIS between :PDATAINICIAL and :PDATAFINAL";
// Built from the two constants above when the program starts, so it must stay below them.
const QString Saidas = DoEstab + DoPeriodo + " and L.CDMODELO in ('2', '2D', '55', '59', '65')";

// Compares the first four digits of the CFOP, so a longer code such as 5405001 is matched as 5405.
QString CFOPEm(const QString &lista) { return "cast({SUBSTRING(cast(C.CODIGOCFOP as varchar(12)), 1, 4)} as integer) IN (" + lista + ")"; }

}

QString TnFisRepositorioCat42SP::GetFiltroCFOPEntradasConsiderar()
{
    return nFisSfuncoes_U::MontarFiltroCFOP(LstCFOPEnqLegalSTSPEntradasDevolucao).remove(' ');
}

QString TnFisRepositorioCat42SP::GetFiltroCFOPSaidasDesconsiderar()
{
    return nFisSfuncoes_U::MontarFiltroCFOP(LstCFOPEnqLegalSTSPSaidasDevolucao).remove(' ');
}

// The product filter stands between the two shared ones, so that its parameter comes third.
QString TnFisRepositorioCat42SP::GetSqlDadosEntradas()
{
    return "select X.CODIGOPRODUTO, L.CODIGOPESSOA, L.CHAVELCTOFISENT as CHAVELCTOFIS, L.CHAVENFEENT as CHAVENFE, L.DATALCTOFIS, "
           "L.CDMODELO, X.SEQ, 0 as IND_OPER, "
        + Valores + ComValores("ENT") + DoEstab + " and X.CODIGOPRODUTO = :PCODIGOPRODUTO" + DoPeriodo
        + " and L.CDMODELO in ('55', '59', '65') and (R.CODIGOENQLEGAL is not null or not " + CFOPEm(GetFiltroCFOPEntradasConsiderar())
        + ") order by L.DATALCTOFIS desc";
}

// Models 2, 2D and 59 pass with any framing. For 55 and 65, framing 1 also needs
// FINALIDADEOPERACAO '1', and other framings pass. A null framing satisfies neither comparison,
// hence the last branch, which lets it through for the listed CFOPs alone.
QString TnFisRepositorioCat42SP::GetSqlDadosSaidas()
{
    return "select X.CODIGOPRODUTO, L.CHAVELCTOFISSAI as CHAVELCTOFIS, L.CHAVENFESAI as CHAVENFE, L.DATALCTOFIS, L.SERIENF, L.NUMERONF, "
           "L.CODIGOPESSOA, L.CDMODELO, L.FINALIDADEOPERACAO, I.NUMEROSERIE, X.SEQ, 1 as IND_OPER, "
        + Valores + ComValores("SAI") + R"(
        left join LCTOFISSAIREDUCAOZ Z on Z.CODIGOEMPRESA = L.CODIGOEMPRESA and Z.CODIGOREDUCAOZ = L.CODIGOREDUCAOZ
        left join IMPRESSORAFISCAL I on I.CODIGOEMPRESA = L.CODIGOEMPRESA and I.CODIGOESTAB = L.CODIGOESTAB
            and I.CODIGOIMPRESSORAFISCAL = Z.CODIGOIMPRESSORAFISCAL)"
        + Saidas
        + " and (L.CDMODELO in ('2', '2D', '59') or R.CODIGOENQLEGAL <> 1 or (R.CODIGOENQLEGAL = 1 and L.FINALIDADEOPERACAO = '1') "
          "or (R.CODIGOENQLEGAL is null and "
        + CFOPEm(GetFiltroCFOPSaidasDesconsiderar()) + "))";
}

// Leaves out ComValores, so a CFOP is reported even when its items have no rate. It names CFOPs
// that GetSqlDadosSaidas would drop for models 55 and 65.
QString TnFisRepositorioCat42SP::GetSqlValidarDadosSaidas()
{
    return "select distinct X.CODIGOCFOP" + Itens("SAI") + Saidas + " and R.CODIGOENQLEGAL is null and not "
        + CFOPEm(GetFiltroCFOPSaidasDesconsiderar());
}

// A holding of 10 units with two taxes would count as 20 if the taxes were joined directly. A
// holding without taxes stays, and there is no upper limit on the date.
QString TnFisRepositorioCat42SP::GetSqlDadosInv()
{
    // The taxes are summed apart, so that a holding with several of them counts its quantity once.
    return R"(select I.CODIGOPRODUTO, I.DATAINVENT, sum(P.QUANTIDADE) as QTDEESTOQUE, sum(T.VALORIMPOSTO) as VALORIMPOSTO from LCTOINV I
        join LCTOINVPROPRIEDADE P on P.CODIGOEMPRESA = I.CODIGOEMPRESA and P.CODIGOESTAB = I.CODIGOESTAB and P.DATAINVENT = I.DATAINVENT
            and P.CODIGOPRODUTO = I.CODIGOPRODUTO and P.MOTIVOINVENTARIO = I.MOTIVOINVENTARIO
        left join (select CODIGOEMPRESA, CODIGOESTAB, DATAINVENT, CODIGOPRODUTO, MOTIVOINVENTARIO, SEQ, sum(VALORIMPOSTO) as VALORIMPOSTO
                from LCTOINVCST group by CODIGOEMPRESA, CODIGOESTAB, DATAINVENT, CODIGOPRODUTO, MOTIVOINVENTARIO, SEQ) T
            on T.CODIGOEMPRESA = P.CODIGOEMPRESA and T.CODIGOESTAB = P.CODIGOESTAB and T.DATAINVENT = P.DATAINVENT
            and T.CODIGOPRODUTO = P.CODIGOPRODUTO and T.MOTIVOINVENTARIO = P.MOTIVOINVENTARIO and T.SEQ = P.SEQ
        where I.CODIGOEMPRESA = :PCODIGOEMPRESA and I.CODIGOESTAB = :PCODIGOESTAB and I.DATAINVENT >= :PDATAINICIAL and I.MOTIVOINVENTARIO = 1
        group by I.CODIGOPRODUTO, I.DATAINVENT)";
}

// The subquery picks the latest change for each product and field: of changes on the 5th and the
// 20th, the row of the 20th remains. It must repeat the DATAINI condition, or a newer change that
// the outer query rejects would hide an older valid one.
QString TnFisRepositorioCat42SP::GetSqlDadosRegistro0205()
{
    return R"(select S.DATAINI, S.DATAALTER, S.VLRANTERIOR, S.NUMCAMPO, P.CODIGOPRODUTO from SPEDFIS0205 S
        join PRODUTO P on P.CODIGOEMPRESA = S.CODIGOEMPRESA and P.CODIGOPRODUTO = S.CODIGOPRODUTO
        where S.CODIGOEMPRESA = :pCODIGOEMPRESA and (S.DATAINI >= :pDataInicial or S.DATAINI is null)
            and S.DATAALTER = (select max(U.DATAALTER) from SPEDFIS0205 U
                where U.CODIGOEMPRESA = S.CODIGOEMPRESA and U.CODIGOPRODUTO = S.CODIGOPRODUTO and U.NUMCAMPO = S.NUMCAMPO
                and (U.DATAINI >= :pDataInicial or U.DATAINI is null) and U.DATAALTER between :pDataInicial and :pDataFinal)
        order by P.CODIGOPRODUTO)";
}

}
