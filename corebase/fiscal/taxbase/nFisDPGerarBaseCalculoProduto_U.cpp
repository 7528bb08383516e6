/*
 * Sums the items of entries and exits by establishment, CFOP and product. One statement serves
 * both sides, and the table Somas drives both its select list and the copying into the output, so
 * the two cannot drift apart. Somar loads the statement and adds each result to the output row of
 * the same key, which lets several months build up in one row.
 */
#include "nFisDPGerarBaseCalculoProduto_U.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nSQLTexto.h"

namespace nFisDPGerarBaseCalculoProduto_U {

namespace {

/// Of the item LP, its tax substitution ST and its PIS and COFINS PC.
constexpr struct {
    // Variavel is the alias in the statement and also the name of the output field, so it must
    // exist among the variables of cdsVarFisProd.
    const char *Variavel, *Coluna;
} Somas[] = {{"vlrProduto", "LP.VALORTOTAL"},
             {"vlrSubTributProduto", "LP.VALORSUBTRIBUT"},
             {"vlrIPIProduto", "LP.VALORIPI"},
             {"vlrDescontoProduto", "LP.VALORDESCONTO"},
             {"vlrDespesaAcessoriaProduto", "LP.VALORDESPESA"},
             {"vlrFreteProduto", "LP.VLRFRETE"},
             {"vlrPedagioProduto", "LP.VLRPEDAGIO"},
             {"vlrSeguroProduto", "LP.VLRSEGURO"},
             {"vlrAbatimentoProduto", "LP.ABATNAOTRIB"},
             {"vlrSubTribut", "ST.VALORSUBTRIBUT"},
             {"vlrICMS", "LP.VALORICMS"},
             {"vlrPIS", "PC.VALORPIS"},
             {"vlrCOFINS", "PC.VALORCOFINS"}};

}

QString TnFisDPGerarBaseCalculoProduto::GetSqlMovimento()
{
    // The marks stand for the origin as a literal (%1), the side in table names (%2, as in
    // LCTOFISENTPRODUTO) and the extra conditions (%3).
    QString sql = "select %1 ORIGEM, L.CODIGOESTAB, LP.CODIGOPRODUTO, LP.CODIGOCFOP";
    for (const auto &soma : Somas)
        sql += QString(", sum(") + soma.Coluna + ") " + soma.Variavel;
    // The left joins keep items that have no substitution or PIS and COFINS record. They match on
    // SEQ and product, so that an item is not paired with the records of another and summed twice.
    return sql
        + " from LCTOFIS%2 L join LCTOFIS%2PRODUTO LP on LP.CODIGOEMPRESA = L.CODIGOEMPRESA and LP.CHAVELCTOFIS%2 = L.CHAVELCTOFIS%2"
          " join PRODUTO P on P.CODIGOEMPRESA = LP.CODIGOEMPRESA and P.CODIGOPRODUTO = LP.CODIGOPRODUTO"
          " left join LCTOFIS%2SUBTRIBUT ST on ST.CODIGOEMPRESA = LP.CODIGOEMPRESA and ST.CHAVELCTOFIS%2 = LP.CHAVELCTOFIS%2"
          " and ST.SEQ = LP.SEQ and ST.CODIGOPRODUTO = LP.CODIGOPRODUTO"
          " left join LCTOFIS%2PISCOFINS PC on PC.CODIGOEMPRESA = LP.CODIGOEMPRESA and PC.CHAVELCTOFIS%2 = LP.CHAVELCTOFIS%2"
          " and PC.SEQ = LP.SEQ and PC.CODIGOPRODUTO = LP.CODIGOPRODUTO"
          " where L.CODIGOEMPRESA = :CODIGOEMPRESA and L.DATALCTOFIS between :DATAINICIAL and :DATAFINAL and L.CANCELADA = '0' %3"
          " group by L.CODIGOESTAB, LP.CODIGOPRODUTO, LP.CODIGOCFOP";
}

void TnFisDPGerarBaseCalculoProduto::PrepararCDS()
{
    CriarSaida({{"ORIGEM", "Origem", ftString, 1},
                {"CODIGOESTAB", "Filial", ftSmallint},
                {"CODIGOCFOP", "Natureza", ftInteger},
                {"CODIGOPRODUTO", "Produto", ftLargeint}},
               nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo().cdsVarFisProd);
}

void TnFisDPGerarBaseCalculoProduto::Somar(const QString &origem, TnCursor &cursor, const VariantList &valores)
{
    // The three texts are replaced in a single call, so a percent mark inside one is not taken for
    // another placeholder.
    CarregarMovimento(cursor, GetSqlMovimento().arg(ValorParaSQL(origem), origem == "A" ? "ENT" : "SAI", Filtro("L", "LP")), valores);
    TnClientDataSet &itens = *cursor;
    // Must be set before EditarLinha, whose key values follow this order.
    nClientDataSet.SetIndexFieldNames("ORIGEM;CODIGOESTAB;CODIGOCFOP;CODIGOPRODUTO");
    std::vector<std::pair<const TField *, TField *>> pares;
    for (const auto &soma : Somas)
        pares.emplace_back(&itens[soma.Variavel], &nClientDataSet[soma.Variavel]);
    const TField &estab = itens["CODIGOESTAB"], &cfop = itens["CODIGOCFOP"], &produto = itens["CODIGOPRODUTO"];
    for (itens.First(); !itens.Eof(); itens.Next()) {
        EditarLinha({origem, estab.AsInteger(), cfop.AsInteger(), produto.AsInteger()});
        for (const auto &[lida, variavel] : pares)
            *variavel = variavel->AsFloat() + lida->AsFloat();
        nClientDataSet.Post();
    }
}

N_CLASSE(TnFisDPGerarBaseCalculoProduto);

}
