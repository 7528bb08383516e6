/*
 * Builds the stock statement for a period from two queries: one sums up what happened before it,
 * the other lists the movements within it. Gerar runs both with the same filters, then walks the
 * sorted movements once and opens a new stock or input whenever its code changes, fetching the
 * opening balance at that moment. Movimento turns a row into a line with its quantity under entry
 * or exit.
 */
#include "nIncEntidadeMovimento.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nIncEntidadeMovimento {

namespace {

// Shared by both queries, so that opening balances and lines count the same movements. The inner
// joins leave out a movement that isn't linked to an invoice item.
const QString Movimentos = R"(
    from ESTOQUEMOVIMENTO EM
        join NOTAENTRADAITEMMVTOESTOQUE NM on NM.CODIGOESCRIT = EM.CODIGOESCRIT and NM.CODIGOESTOQUE = EM.CODIGOESTOQUE
            and NM.CODIGOMVTOESTOQUE = EM.CODIGOMVTOESTOQUE
        join NOTAENTRADAITEM NI on NI.CODIGOESCRIT = NM.CODIGOESCRIT and NI.CODIGONOTAENT = NM.CODIGONOTAENT
            and NI.CODIGONOTAENTITEM = NM.CODIGONOTAENTITEM )";
const QString Insumos = "join INSUMO IU on IU.CODIGOINSUMO = NI.CODIGOINSUMO ";

TnMovimento Movimento(const TnClientDataSet &m)
{
    const auto tipo = nIncTipos::TnTipoMvtoEstoque(m["TIPOMVTOESTOQUE"].AsInteger());
    const double quantidade = m["QUANTIDADEMVTO"].AsFloat();
    // Reversals have kinds below that of an entry and so count as coming in. The opening balance
    // draws this line in SQL with "> 0"; if the two differed, balance and lines wouldn't add up.
    const bool entra = tipo <= nIncTipos::meEntrada;
    return {m["DATAMVTOESTOQUE"].AsDateTime(),
            m["SERIENOTA"].AsString(),
            m["NUMERONOTA"].AsInteger(),
            m["CODIGOPESSOAFIN"].AsInteger(),
            m["NOME"].AsString(),
            m["ABREVIATURA"].AsString(),
            m["VALORCUSTOOPERACIONALUNIT"].AsFloat(),
            m["VALORCUSTOMEDIOUNIT"].AsFloat(),
            entra ? quantidade : 0,
            entra ? 0 : quantidade,
            tipo};
}

}

std::vector<TnMovimentacaoEstoque> TnMovimentacaoEstoqueConsulta::Gerar() const
{
    // Names the alias IU, so a query that uses this filter must also join Insumos. The balance
    // query does so only when the filter isn't empty.
    const QString classes = FiltroInclusion("IU.CLASSIFINSUMO", ClassifInsumo);
    const QString onde = " where EM.CODIGOESCRIT = :ESCRIT" + classes + FiltroInclusion("EM.TIPOMVTOESTOQUE", TipoMvtoEstoque)
        + FiltroInclusion("EM.CODIGOESTOQUE", CodigoEstoqueIncl) + FiltroInclusion("NI.CODIGOINSUMO", CodigoInsumoIncl);
    // Covers the days strictly before the start, while the lines begin on the start day itself, so
    // no movement counts twice. An entry of 10 and a use of 4, both at 5.00, give a quantity of 6
    // and a value of 30.00. The filter on kinds applies here too: the opening balance then holds
    // just those kinds.
    const auto saldos = ExecutarSQL(
        QString(
            "select EM.CODIGOESTOQUE, NI.CODIGOINSUMO, sum(%1) QUANTIDADE, sum(cast(%1 as double precision) * EM.VALORCUSTOOPERACIONALUNIT) VALOR")
                .arg("case when EM.TIPOMVTOESTOQUE > 0 then -EM.QUANTIDADEMVTO else EM.QUANTIDADEMVTO end")
            + Movimentos + (classes.isEmpty() ? QString() : Insumos) + onde + " and EM.DATAMVTOESTOQUE < :DE group by 1, 2 order by 1, 2",
        {CodigoEscrit, DataMovIni});
    // The grouping below depends on this sort order: rows of one stock and input must be adjacent,
    // or the same input would be opened several times.
    const auto linhas = ExecutarSQL(
        "select EM.*, ES.DESCRESTOQUE, NI.CODIGOINSUMO INSUMO, IU.DESCRINSUMO, UM.ABREVIATURA, UMI.ABREVIATURA ABREVUNIDADEMEDIDAINSUMO, "
        "NE.NUMERONOTA, NE.SERIENOTA, NE.CODIGOPESSOAFIN, PF.NOME"
            + Movimentos + Insumos + R"(
            join NOTAENTRADA NE on NE.CODIGOESCRIT = NM.CODIGOESCRIT and NE.CODIGONOTAENT = NM.CODIGONOTAENT
            join ESTOQUE ES on ES.CODIGOESCRIT = EM.CODIGOESCRIT and ES.CODIGOESTOQUE = EM.CODIGOESTOQUE
            left join PESSOAFINANCEIRO PF on PF.CODIGOPESSOAFIN = NE.CODIGOPESSOAFIN
            left join UNIDADEMEDIDA UM on UM.CODIGOUNIDADEMEDIDA = NI.CODIGOUNIDADEMEDIDA
            left join UNIDADEMEDIDA UMI on UMI.CODIGOUNIDADEMEDIDA = IU.CODIGOUNIDADEMEDIDA)"
            + onde
            + " and EM.DATAMVTOESTOQUE between :DE and :ATE order by EM.CODIGOESTOQUE, NI.CODIGOINSUMO, EM.DATAMVTOESTOQUE, EM.CODIGOMVTOESTOQUE",
        {CodigoEscrit, DataMovIni, DataMovFim});

    std::vector<TnMovimentacaoEstoque> estoques;
    for (TnClientDataSet &m = *linhas; !m.Eof(); m.Next()) {
        const int64_t estoque = m["CODIGOESTOQUE"].AsInteger(), insumo = m["INSUMO"].AsInteger();
        // The test for an empty list comes first, since back() on an empty vector is undefined.
        if (estoques.empty() || estoques.back().CodigoEstoque != estoque)
            estoques.push_back({estoque, m["DESCRESTOQUE"].AsString()});
        std::vector<TnMovimentacaoInsumo> &insumos = estoques.back().MovimentacaoInsumoArray;
        if (insumos.empty() || insumos.back().CodigoInsumo != insumo) {
            // Looked up once for each input of a stock, when its first movement appears. An input
            // that has only earlier movements never gets here and is absent from the statement.
            const Variant saldo = saldos->Lookup("CODIGOESTOQUE;CODIGOINSUMO", VariantList{estoque, insumo}, "QUANTIDADE;VALOR");
            insumos.push_back(
                {insumo, m["DESCRINSUMO"].AsString(), m["ABREVUNIDADEMEDIDAINSUMO"].AsString(), saldo[0].AsFloat(), saldo[1].AsFloat()});
        }
        insumos.back().MovimentosArray.push_back(Movimento(m));
    }
    return estoques;
}

}
