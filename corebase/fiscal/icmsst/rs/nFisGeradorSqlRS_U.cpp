/*
 * Composes the queries C180, C181, C185 and C186 from shared pieces of SQL, and writes batches of
 * commands to the database in one transaction. A query is made of its columns, Itens, further
 * joins, a filter and the order. The pieces refer to each other by fixed aliases, so a join must
 * follow the ones it reads. In the monthly queries the GNRE lists of CFOPs divide the items: C180
 * takes the entries outside the list and C181 those in it, C185 the exits outside and C186 those
 * in it.
 */
#include "nFisProvedorDadosRS_U.h"
#include "nFisSConstsICMSST_U.h"
#include "nFisSfuncoesFiltros_U.h"
#include "nTransacao.h"

namespace nFisRepositorioRessarcComplemRS_U {

// A side is "ENT" or "SAI". LC is the document and LP its item.
namespace {

// Opens the select and ends in a comma, so at least one more column must follow. PR, F and A come
// from Itens.
const QString Comuns = R"(select LC.NUMERONF, LC.DATALCTOFIS, LP.SEQ, LP.CODIGOPRODUTO, PR.DESCRPRODUTO, PR.REFERENPRODUTO, LP.QUANTIDADE,
    LP.CODIGOCFOP, LP.CODIGOSITUACAOTRIBUT, F.FATOR, PR.UNIDADEMEDIDA as UNIDADEPRODUTO,
    coalesce(A.ALIQICMS, PR.ALIQICMS) as ALIQICMS, )";
const QString Precos = "LP.VALORTOTAL, LP.VALORDESPESA, LP.VLRFRETE, LP.VLRSEGURO, LP.VALORDESCONTO, LP.ABATNAOTRIB, ";

QString Conversao(const char *alias, const char *item)
{
    // An item whose unit has no conversion stays, with a null factor. The alias lets one query
    // convert two items, as C181 does with F for the entry and FS for the exit.
    return QString("\n left join SPEDFIS0220 %1 on %1.CODIGOEMPRESA = %2.CODIGOEMPRESA and %1.CODIGOPRODUTO = %2.CODIGOPRODUTO "
                   "and %1.CODIGOUN = %2.UNIDADEMEDIDA")
        .arg(alias, item);
}

/// The left join keeps the engine from beginning at the products or the CFOPs: it walks the month's documents once.
QString Itens(const char *lado)
{
    // The inner joins to CFOP and PRODUTO compare with LP, so a document without items drops out
    // all the same: the left join affects the plan and not the rows.
    return QString(R"( from LCTOFIS%1 LC
        left join LCTOFIS%1PRODUTO LP on LP.CODIGOEMPRESA = LC.CODIGOEMPRESA and LP.CHAVELCTOFIS%1 = LC.CHAVELCTOFIS%1
        join CFOP C on C.CODIGOEMPRESA = LC.CODIGOEMPRESA and C.CODIGOESTAB = LC.CODIGOESTAB and C.CODIGOCFOP = LP.CODIGOCFOP
        join PRODUTO PR on PR.CODIGOEMPRESA = LC.CODIGOEMPRESA and PR.CODIGOPRODUTO = LP.CODIGOPRODUTO
        join ESTAB E on E.CODIGOEMPRESA = LC.CODIGOEMPRESA and E.CODIGOESTAB = LC.CODIGOESTAB
        left join PRODUTOALIQICMS A on A.CODIGOEMPRESA = LC.CODIGOEMPRESA and A.CODIGOPRODUTO = LP.CODIGOPRODUTO and A.SIGLAESTADO = E.SIGLAESTADO)")
               .arg(lado)
        + Conversao("F", "LP");
}

QString Substituicao(const char *juncao, const char *lado, const char *item)
{
    // Matches by SEQ without the product. The text ends inside the on clause, which lets C180
    // append its product condition right after it.
    return QString(
               "\n %1 LCTOFIS%2SUBTRIBUT ST on ST.CODIGOEMPRESA = %3.CODIGOEMPRESA and ST.CHAVELCTOFIS%2 = %3.CHAVELCTOFIS%2 and ST.SEQ = %3.SEQ")
        .arg(juncao, lado, item);
}

/// A column with the item's motive, when that holds on its document's day.
QString Motivo(const char *lado, const char *documento, const char *item)
{
    // A motive without a final day is open-ended: coalesce puts the document's own day there, and
    // the test holds from DATAINICIAL on. As a column, the subquery must find at most one row;
    // with none it gives null. The blank at the end separates it from the "as" that callers add.
    return QString(R"((select M.CODMOTIVORESTCOMPLSPED from LCTOFIS%1PRODUTOMOTIVO M
        where M.CODIGOEMPRESA = %2.CODIGOEMPRESA and M.CODIGOESTAB = %2.CODIGOESTAB and M.CHAVELCTOFIS%1 = %2.CHAVELCTOFIS%1 and M.SEQ = %3.SEQ
        and exists (select 1 from MOTIVORESTCOMPLSPED V where V.CODMOTIVORESTCOMPLSPED = M.CODMOTIVORESTCOMPLSPED
            and %2.DATALCTOFIS between V.DATAINICIAL and coalesce(V.DATAFINAL, %2.DATALCTOFIS))) )")
        .arg(lado, documento, item);
}

/// The product's inventory in the month of a date; the first one, so that a second doesn't double the item.
QString Inventario(const char *alias, const char *data)
{
    // With inventories on 10 and 31 March, a document of 15 March gets the one of the 10th. A null
    // date matches nothing and leaves the item with null averages. Adding 0 to a column doesn't
    // change the comparison, but keeps an engine from using a plain index on it.
    return QString(R"(
        left join LCTOINV %1 on %1.CODIGOEMPRESA = LC.CODIGOEMPRESA and %1.CODIGOESTAB = LC.CODIGOESTAB and %1.CODIGOPRODUTO = LP.CODIGOPRODUTO
            and %1.DATAINVENT = (select min(I.DATAINVENT) from LCTOINV I
                where I.CODIGOEMPRESA = LC.CODIGOEMPRESA and I.CODIGOESTAB + 0 = LC.CODIGOESTAB and I.CODIGOPRODUTO = LP.CODIGOPRODUTO
                and I.MOTIVOINVENTARIO = 6 and {EXTRACT(YEAR, I.DATAINVENT)} = {EXTRACT(YEAR, %2)}
                and {EXTRACT(MONTH, I.DATAINVENT)} = {EXTRACT(MONTH, %2)}))")
        .arg(alias, data);
}

const QString DoEstab = " where LC.CODIGOEMPRESA = :pCodigoEmpresa and LC.CODIGOESTAB = :pCodigoEstab";

QString DoMes(const char *lado, const char *outrosModelos = "")
{
    // The second argument continues the list of models, so it must begin with a comma, as in ",
    // '65'". The tax type is tested with exists, because a join would repeat an item for each
    // matching row.
    return DoEstab
        + QString(R"( and LC.DATALCTOFIS between :pDataInicio and :pDataFim and coalesce(LC.CANCELADA, '0') <> '1'
        and LC.CDMODELO in ('1', '1B', '4', '55'%2) and C.APURASUBTRIBUT = '1'
        and exists (select 1 from LCTOFIS%1CFOP T where T.CODIGOEMPRESA = LC.CODIGOEMPRESA and T.CHAVELCTOFIS%1 = LC.CHAVELCTOFIS%1
            and T.TIPOIMPOSTO in (1, 3)))")
              .arg(lado, outrosModelos);
}

// The document's key after the date keeps the items of one document together when several share a
// day.
QString Ordem(const char *lado) { return QString(" order by LC.DATALCTOFIS, LC.CHAVELCTOFIS%1, LP.SEQ").arg(lado); }

}

// ST is an inner join here, so an entry item without a substitution row is left out, whereas a
// missing GNRE leaves COD_DA and NUM_DA null.
QString TnGeradorSql::GetSQLC180()
{
    return Comuns + Precos + R"(LC.CHAVELCTOFISENT, ST.VALORSUBTRIBUT, ST.CODIGOOPERACAOFIS, ST.VALORSTRETIDOANT, ST.BCSTRETIDOANT,
        ST.BASECALCULOSUBTRIBUT, ST.VALORFCPSTRETIDOANT, ST.VALORICMSPROP, ST.VALORICMSSUBSTITUIDO, G.COD_DA, G.NUM_DA)"
        + Itens("ENT") + Substituicao("join", "ENT", "LP")
        + " and ST.CODIGOPRODUTO = LP.CODIGOPRODUTO"
          " left join LCTOFISENTGNRE G on G.CODIGOEMPRESA = LC.CODIGOEMPRESA and G.CHAVELCTOFISENT = LC.CHAVELCTOFISENT"
        + DoMes("ENT") + " and not ( " + TnGNREMotivoUtils::MontarFiltroCFOPEnt("C") + ") " + Ordem("ENT");
}

QString TnGeradorSql::GetSQLC181(bool umProduto)
{
    QString daSaida;
    // The prefix keeps the exit's columns apart from the entry's of the same name: LCS.QUANTIDADE
    // arrives as SAIDA_QUANTIDADE beside LP.QUANTIDADE.
    for (const char *coluna : {"CHAVELCTOFISSAI", "SEQ", "VALORTOTAL", "VALORSUBTRIBUT", "VALORDESPESA", "VLRFRETE", "VLRSEGURO",
                               "VALORIPI", "ABATNAOTRIB", "VALORDESCONTO", "QUANTIDADE"})
        daSaida += QString("LCS.%1 as SAIDA_%1, ").arg(coluna);
    // SAIDA_QUANT_CONV treats a factor of 0 like a missing one: 2 units with a factor of 12 give
    // 24, and with 0 or null they stay 2. ST belongs to the exit in this query, not to the entry.
    return Comuns + daSaida
        + R"(LC.CHAVELCTOFISENT, LP.UNIDADEMEDIDA, LI.VALORMEDIOFCP, R.CDMODELOSAI, R.SERIENFSAI, R.NUMERONFSAI, R.CHAVENFESAI,
        R.DATALCTOFISSAI, R.CHAVELCTOFISENTREF, R.NUMERONFENT, LS.DATALCTOFIS as SAIDA_DATALCTOFIS, FS.FATOR as SAIDA_FATOR,
        LCS.QUANTIDADE * coalesce(nullif(FS.FATOR, 0), 1) as SAIDA_QUANT_CONV, LI2.VALORMEDIOFCP as SAIDA_VALORMEDIOFCP,
        ST.VALORICMSEFETIVO as SAIDA_VALORICMSEFETIVO, ST.REDUCAOBCICMSEFETIVO as SAIDA_REDUCAOBCICMSEFETIVO, IMP.NUMEROSERIE, )"
        + Motivo("ENT", "LC", "LP") + "as CODMOTIVORESTCOMPLSPED, " + Motivo("SAI", "LS", "LCS") + "as SAIDA_CODMOTIVORESTCOMPLSPED"
        + GetSqlC181Joins() + GetSqlC181Where(umProduto) + Ordem("ENT");
}

QString TnGeradorSql::GetSqlC181Joins()
{
    // Finds the sale that an entry item returns, and picks one reference so that the item isn't
    // repeated. The first reference whose exit contains the product wins; if none does, the
    // document's first reference is taken. With references 1 and 2 and the product only in the
    // exit of 2, the item gets 2. If it is in neither, it gets 1, and the LCS columns are null. An
    // exit that lists the product twice contributes its lowest SEQ. All these joins are left
    // joins, so an entry without a reference remains.
    return Itens("ENT") + R"(
        left join LCTOFISENTSPEDC113 R on R.CODIGOEMPRESA = LC.CODIGOEMPRESA and R.CHAVELCTOFISENT = LC.CHAVELCTOFISENT
            and R.SEQENTSPEDC113 = coalesce(
                (select min(X.SEQENTSPEDC113) from LCTOFISENTSPEDC113 X
                where X.CODIGOEMPRESA = LC.CODIGOEMPRESA and X.CHAVELCTOFISENT = LC.CHAVELCTOFISENT
                and exists (select 1 from LCTOFISSAIPRODUTO V where V.CODIGOEMPRESA = X.CODIGOEMPRESA
                    and V.CHAVELCTOFISSAI = X.CHAVELCTOFISSAIREF and V.CODIGOPRODUTO + 0 = LP.CODIGOPRODUTO)),
                (select min(X.SEQENTSPEDC113) from LCTOFISENTSPEDC113 X
                where X.CODIGOEMPRESA = LC.CODIGOEMPRESA and X.CHAVELCTOFISENT = LC.CHAVELCTOFISENT))
        left join LCTOFISSAI LS on LS.CODIGOEMPRESA = LC.CODIGOEMPRESA and LS.CHAVELCTOFISSAI = R.CHAVELCTOFISSAIREF
        left join LCTOFISSAIPRODUTO LCS on LCS.CODIGOEMPRESA = LC.CODIGOEMPRESA and LCS.CHAVELCTOFISSAI = LS.CHAVELCTOFISSAI
            and LCS.SEQ = (select min(X.SEQ) from LCTOFISSAIPRODUTO X
                where X.CODIGOEMPRESA = LC.CODIGOEMPRESA and X.CHAVELCTOFISSAI = LS.CHAVELCTOFISSAI and X.CODIGOPRODUTO + 0 = LP.CODIGOPRODUTO)
        left join LCTOFISSAIREDUCAOZ Z on Z.CODIGOEMPRESA = LC.CODIGOEMPRESA and Z.CODIGOREDUCAOZ = LS.CODIGOREDUCAOZ
        left join IMPRESSORAFISCAL IMP on IMP.CODIGOEMPRESA = LC.CODIGOEMPRESA and IMP.CODIGOESTAB = LS.CODIGOESTAB
            and IMP.CODIGOIMPRESSORAFISCAL = Z.CODIGOIMPRESSORAFISCAL)"
        + Conversao("FS", "LCS") + Substituicao("left join", "SAI", "LCS") + Inventario("LI", "LC.DATALCTOFIS")
        + Inventario("LI2", "R.DATALCTOFISSAI");
}

// For one product, three parameters follow the four of the month: the product and the first and
// last day of the exit. The condition on LS then also removes entries without a referenced exit,
// which the monthly query keeps.
QString TnGeradorSql::GetSqlC181Where(bool umProduto)
{
    return DoMes("ENT", ", '65'") + "      AND (" + TnGNREMotivoUtils::MontarFiltroCFOPEnt("C") + ")"
        + (umProduto ? " and LP.CODIGOPRODUTO = :pcodigoproduto and LS.DATALCTOFIS between :pdatainisai and :pdatafimsai" : "");
}

QString TnGeradorSql::GetSqlC185(bool umItem)
{
    return Comuns + Precos
        + "LC.CHAVELCTOFISSAI, LP.UNIDADEMEDIDA, LP.VALORSUBTRIBUT, LP.VALORIPI, LI.VALORMEDIOFCP, ST.REDUCAOBCICMSEFETIVO, "
        + Motivo("SAI", "LC", "LP") + "as CODMOTIVORESTCOMPLSPED" + GetSqlC185Joins() + GetSqlC185Where(umItem) + Ordem("SAI");
}

QString TnGeradorSql::GetSqlC185Joins()
{
    // The left join keeps an exit item without a substitution row, with a null
    // REDUCAOBCICMSEFETIVO.
    return Itens("SAI") + Substituicao("left join", "SAI", "LP") + Inventario("LI", "LC.DATALCTOFIS");
}

QString TnGeradorSql::GetSqlC185Where(bool umItem)
{
    // A single item is found by its key alone: the month, the models, the cancellation and the
    // CFOP list aren't tested. The parameters are the company, the establishment, the document and
    // the SEQ.
    if (umItem)
        return DoEstab + " and LC.CHAVELCTOFISSAI = :PCHAVE and LP.SEQ = :PSEQ";
    return DoMes("SAI", ", '65'") + "      AND NOT(" + TnGNREMotivoUtils::MontarFiltroCFOPSai("C") + ")";
}

QString TnGeradorSql::GetSQLC186()
{
    // Pairs each returned item with the purchases its document refers to. The reference isn't
    // narrowed to one, so an item whose product occurs in two referenced purchases gives two rows,
    // each repeating the exit's quantity. LE is a left join, but ENT and ST require it, so an item
    // without a matching purchase disappears. The two last order columns keep such rows in a fixed
    // sequence.
    return Comuns + R"(LC.CHAVELCTOFISSAI, LP.UNIDADEMEDIDA, R.CDMODELOENT, R.NUMERONFENT, R.CHAVENFEENT, R.SERIENFENT,
        ENT.VALORTOTAL as VALORTOTALENT, ENT.VALORDESCONTO as VALORDESCONTOENT, ENT.QUANTIDADE as QUANTIDADEENT, ENT.CHAVELCTOFISENT,
        LE.DATALCTOFIS as DATALCTOFISENT, ENT.SEQ as SEQ_ENT, FE.FATOR as FATOR_ENT, ST.BASECALCULOSUBTRIBUT as BASECALCULOSUBTRIBUTENT,
        ST.BCSTRETIDOANT as BCSTRETIDOANTENT, ST.VALORSUBTRIBUT as VALORSUBTRIBUTENT, ST.VALORSTRETIDOANT as VALORSTRETIDOANTENT,
        ST.VALORFCPSTRETIDOANT as VALORFCPSTRETIDOANTENT, LI.VALORMEDIOBCICMSST, LI.VALORMEDIOICMS, LI.VALORMEDIOICMSST,
        LI2.VALORMEDIOBCICMSST as LI2_VALORMEDIOBCICMSST, LI2.VALORMEDIOICMS as LI2_VALORMEDIOICMS,
        LI2.VALORMEDIOICMSST as LI2_VALORMEDIOICMSST, LI2.VALORMEDIOFCP as LI2_VALORMEDIOFCP, )"
        + Motivo("SAI", "LC", "LP") + "as CODMOTIVORESTCOMPLSPED" + Itens("SAI") + R"(
        join LCTOFISSAISPEDC113 R on R.CODIGOEMPRESA = LC.CODIGOEMPRESA and R.CHAVELCTOFISSAI = LC.CHAVELCTOFISSAI
            and R.CDMODELOENT in ('1', '1B', '4', '55')
        left join LCTOFISENT LE on LE.CODIGOEMPRESA = LC.CODIGOEMPRESA and LE.CHAVELCTOFISENT = R.CHAVELCTOFISENTREF
        join LCTOFISENTPRODUTO ENT on ENT.CODIGOEMPRESA = LC.CODIGOEMPRESA and ENT.CHAVELCTOFISENT = LE.CHAVELCTOFISENT
            and ENT.CODIGOPRODUTO + 0 = LP.CODIGOPRODUTO)"
        + Substituicao("join", "ENT", "ENT") + Conversao("FE", "ENT") + Inventario("LI", "LC.DATALCTOFIS")
        + Inventario("LI2", "LE.DATALCTOFIS") + DoMes("SAI") + " and ( " + TnGNREMotivoUtils::MontarFiltroCFOPSai("C") + ") " + Ordem("SAI")
        + ", R.SEQSAISPEDC113, ENT.SEQ";
}

// The condition reads CODIGOCFOP from the given alias, which the query must have joined. Callers
// put it in parentheses so that a "not" covers the whole of it.
QString TnGNREMotivoUtils::MontarFiltroCFOPEnt(const QString &alias)
{
    return nFisSfuncoes_U::MontarFiltroCFOP(nFisSConstsICMSST_U::Lst_CFOP_GNRE_MOTIV_ENTRADA, alias + ".CODIGOCFOP");
}

QString TnGNREMotivoUtils::MontarFiltroCFOPSai(const QString &alias)
{
    return nFisSfuncoes_U::MontarFiltroCFOP(nFisSConstsICMSST_U::Lst_CFOP_GNRE_MOTIV_SAIDA, alias + ".CODIGOCFOP");
}

// Runs the blocks in the order given. The progress may be null, the blocks may not.
void TnGNREMotivoUtils::GravarBanco(const std::vector<TBlockCommand *> &blocos, InProgresso *progresso)
{
    // Counted beforehand for the progress bar: blocks of 3 and 2 commands give a total of 5, and
    // each command executed advances it by one.
    int total = 0;
    for (const TBlockCommand *bloco : blocos)
        total += bloco->Count();
    if (progresso)
        progresso->ConfigurarProgressoTotal(0, total, "Gravando...");
    // One transaction spans all the blocks, so that they are committed together.
    TnTransacao transacao;
    for (const TBlockCommand *bloco : blocos)
        for (const TnComandoSQL &comando : bloco->ToCommandList()) {
            ExecutarSQLDireto(comando.Texto, comando.Valores);
            if (progresso)
                progresso->IncProgressoTotal();
        }
    transacao.Commit();
    // Cleared only after the commit: if a command throws, this isn't reached and the blocks still
    // hold their commands.
    for (TBlockCommand *bloco : blocos)
        bloco->LimparCommands();
}

}
