/*
 * Works out what can still be moved out of stock, or what can still be reversed, per invoice item,
 * stock, place and unit cost. Select turns a row of Fontes into a signed list of movements,
 * Posicoes sums both lists and adds the names, and CarregarLancamentosEstoque runs the query and
 * fills ListaPosicaoEstoque. The caller sets the inclusion lists and the operation beforehand,
 * since they shape the SQL. The day limits the invoices by their entry date and not the movements,
 * so a write-off recorded after it is still subtracted.
 */
#include "nIncEntidadeEstoqueMovimentar.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nIncTipos;

namespace nIncEntidadeEstoqueMovimentar {

namespace {

/// Materials are counted by their movements, all else by its shares in the structure (MO). MI leads to the invoice. All shares of a
/// movement name the place that it was recorded for. "+ 0": from the items, since materials have a share in each flat too.
struct TnFonte {
    // Goes out as column MATERIAL. Being part of the grouping it keeps the two sources apart, and
    // the outer condition tests the input's type only where it is 1, because the shares were
    // already limited by their own join.
    bool Material;
    // Fragments of SQL that rely on the alias MO for the counted table. Tabelas ends inside its
    // where clause, so that a filter can be appended directly.
    const char *Quantidade, *Empreendimento, *Estrutura, *Tabelas;
};
// The order counts: CarregarLancamentosEstoque takes the rows by index, and the first one brings
// the parameter for the input's type into the text before that for the office. Materials have a
// null development here, for which Posicoes falls back on that of the stock. A share without an
// invoice passes the left join, but the test of the invoice's date then drops it.
constexpr TnFonte Fontes[] = {
    {false, "MO.QUANTIDADERATEIO", "MO.CODIGOEMPREEND", "MO.CODIGOESTRUTURALCTO", R"(RATEIO MO
        join INSUMO SU on SU.CODIGOINSUMO = MO.CODIGOINSUMO and SU.TIPOINSUMO <> :pTIPOINSUMO
        left join NOTAENTRADAITEMRATEIO MI on MI.CODIGOESCRIT = MO.CODIGOESCRIT and MI.CODIGOEMPREEND = MO.CODIGOEMPREEND
            and MI.CODIGOESTRUTURA = MO.CODIGOESTRUTURA and MI.CODIGORATEIO = MO.CODIGORATEIO
        where MO.CODIGOESCRIT + 0 = :pCODIGOESCRIT)"},
    {true, "MO.QUANTIDADEMVTO", "cast(null as integer)",
     R"((select first 1 R.CODIGOESTRUTURALCTO from RATEIO R where R.CODIGOESCRIT = MO.CODIGOESCRIT
        and R.CODIGOESTOQUE = MO.CODIGOESTOQUE and R.CODIGOMVTOESTOQUE = MO.CODIGOMVTOESTOQUE))",
     R"(ESTOQUEMOVIMENTO MO
        join NOTAENTRADAITEMMVTOESTOQUE MI on MI.CODIGOESCRIT = MO.CODIGOESCRIT and MI.CODIGOESTOQUE = MO.CODIGOESTOQUE
            and MI.CODIGOMVTOESTOQUE = MO.CODIGOMVTOESTOQUE
        where MO.CODIGOESCRIT = :pCODIGOESCRIT)"},
};

/// The kinds of movements net with each other; a reversal only with the kind that it reverses.
QString Select(const TnFonte &fonte, bool estorno, const QString &filtro)
{
    // The sign depends on the question. With an entry of 10, a use of 4 (kind 2) and a reversal of
    // 1 (kind -3), the balance is 10 - 4 + 1 = 7, all under the constant kind 0. For a reversal,
    // -3 is mapped to 2 and made negative, so kind 2 gives 4 - 1 = 3 that is still written off.
    return Format(R"(
        select %0:d MATERIAL, MI.CODIGONOTAENT, MI.CODIGONOTAENTITEM, MO.CODIGOESCRIT, MO.CODIGOINSUMO, MO.CODIGOESTOQUE,
            %1:s CODIGOEMPREEND, %2:s CODIGOESTRUTURALCTO, MO.VALORCUSTOOPERACIONALUNIT, %3:s TIPOMVTOESTOQUE,
            case when MO.TIPOMVTOESTOQUE %4:s then -%5:s else %5:s end QUANTIDADE
        from %6:s %7:s)",
                  {int(fonte.Material), fonte.Empreendimento, fonte.Estrutura,
                   estorno ? "case MO.TIPOMVTOESTOQUE when -3 then 2 when -2 then 3 else MO.TIPOMVTOESTOQUE end" : "0",
                   estorno ? "in (-3, -2)" : "> 0", fonte.Quantidade, fonte.Tabelas, filtro});
}

/// All else is looked up for what is left only ("left" joins): most of what an office ever bought is used up.
/// "+ 0": the works of the development, instead of all works in the order of their codes.
constexpr char Posicoes[] = R"(
    select P.*, SU.DESCRINSUMO, SU.TIPOINSUMO, SU.CLASSIFINSUMO, ET.DESCRESTOQUE, PE.CODIGOEMPREEND, PE.NOMEEMPRE,
        TU.CLASSIFESTRUTURA || ' ' || TU.DESCRESTRUTURA DESCRESTRUTURA, OB.CODIGOOBRA, OB.DESCROBRA
    from (select MATERIAL, CODIGONOTAENT, CODIGONOTAENTITEM, CODIGOESCRIT, CODIGOINSUMO, CODIGOESTOQUE, CODIGOEMPREEND DOLUGAR,
            CODIGOESTRUTURALCTO, VALORCUSTOOPERACIONALUNIT, TIPOMVTOESTOQUE, sum(QUANTIDADE) QUANTIDADEMVTO
          from (%1 union all %2) group by 1, 2, 3, 4, 5, 6, 7, 8, 9, 10 having sum(QUANTIDADE) <> 0) P
        left join NOTAENTRADA NA on NA.CODIGOESCRIT = P.CODIGOESCRIT and NA.CODIGONOTAENT = P.CODIGONOTAENT
        left join INSUMO SU on SU.CODIGOINSUMO = P.CODIGOINSUMO
        left join ESTOQUE ET on ET.CODIGOESCRIT = P.CODIGOESCRIT and ET.CODIGOESTOQUE = P.CODIGOESTOQUE
        left join EMPREENDIMENTO PE on PE.CODIGOESCRIT = P.CODIGOESCRIT and PE.CODIGOEMPREEND = coalesce(P.DOLUGAR, ET.CODIGOEMPREEND)
        left join OBRA OB on OB.CODIGOESCRIT = PE.CODIGOESCRIT and OB.CODIGOOBRA =
            (select min(O.CODIGOOBRA + 0) from OBRA O where O.CODIGOESCRIT = PE.CODIGOESCRIT and O.CODIGOEMPREEND = PE.CODIGOEMPREEND)
        left join EMPREENDIMENTOESTRUTURA TU on TU.CODIGOESCRIT = PE.CODIGOESCRIT and TU.CODIGOEMPREEND = PE.CODIGOEMPREEND
            and TU.CODIGOESTRUTURA = P.CODIGOESTRUTURALCTO
    where (P.MATERIAL = 0 or SU.TIPOINSUMO = :pTIPOINSUMO) and NA.DATAENTRADANOTA <= :pDATAMVTOESTOQUE
    order by P.CODIGONOTAENT, DESCRESTRUTURA, P.CODIGONOTAENTITEM, P.CODIGOESTOQUE, P.TIPOMVTOESTOQUE)";

}

void TnIncDadosEstoqueMovimentar::CarregarLancamentosEstoque()
{
    ListaPosicaoEstoque.clear();
    const bool estorno = OperacaoRotinaMvtoEstoque == opEstorno;
    // One filter serves both sources, as both call their table MO. The kinds are narrowed for a
    // reversal only: a balance needs entries and write-offs to meet in the same sum, while under
    // the signs of a reversal an entry would count as something written off.
    const QString filtro = FiltroInclusion("MO.CODIGOINSUMO", CodigoInsumo) + FiltroInclusion("MO.CODIGOESTOQUE", CodigoEstoque)
        + FiltroInclusion("MO.TIPOMVTOESTOQUE", estorno ? TipoMvtoEstoqueListaBaixaParaCustos() : QString());
    // Both parts go into one call of arg, so a percent sign within the first isn't taken for a
    // placeholder. The values stand in the order in which their parameter names first appear in
    // the finished text.
    const auto linhas = ExecutarSQL(QString(Posicoes).arg(Select(Fontes[0], estorno, filtro), Select(Fontes[1], estorno, filtro)),
                                    {suMaterial, CodigoEscrit, DataMovimento});
    for (TnClientDataSet &p = *linhas; !p.Eof(); p.Next()) {
        const double quantidade = p["QUANTIDADEMVTO"].AsFloat(), unitario = p["VALORCUSTOOPERACIONALUNIT"].AsFloat();
        const auto codigo = [&](const char *coluna) { return p[coluna].AsInteger(); };
        const auto texto = [&](const char *coluna) { return p[coluna].AsString(); };
        // Filled by position: the values must follow the order of the fields in
        // TnIncPosicaoEstoque, and two swapped codes or texts would still compile. The unit cost
        // belongs to the grouping, so an item that was posted at two costs gives two positions,
        // each with its own total.
        ListaPosicaoEstoque.push_back({codigo("CODIGONOTAENT"), codigo("CODIGONOTAENTITEM"), codigo("CODIGOINSUMO"), texto("DESCRINSUMO"),
                                       TnTipoInsumo(codigo("TIPOINSUMO")), TnClassifInsumo(codigo("CLASSIFINSUMO")),
                                       codigo("CODIGOESTOQUE"), texto("DESCRESTOQUE"), codigo("CODIGOEMPREEND"), texto("NOMEEMPRE"),
                                       codigo("CODIGOOBRA"), texto("DESCROBRA"), codigo("CODIGOESTRUTURALCTO"), texto("DESCRESTRUTURA"),
                                       quantidade, unitario, RoundValor(unitario * quantidade),
                                       TnTipoMvtoEstoque(codigo("TIPOMVTOESTOQUE"))});
    }
}

}
