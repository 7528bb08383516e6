#include "nIncEntidadeEstoqueMovimentar.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nIncTipos;

namespace nIncEntidadeEstoqueMovimentar {

namespace {

/// Materials are counted by their movements, all else by its shares in the structure (MO). MI leads to the invoice, ET is the stock.
struct TnFonte {
    const char *Quantidade, *Empreendimento, *Estrutura, *Material, *Tabelas;
};
constexpr TnFonte Fontes[] = {
    {"MO.QUANTIDADERATEIO", "MO.CODIGOEMPREEND", "MO.CODIGOESTRUTURALCTO", "<>", R"(RATEIO MO
        left join NOTAENTRADAITEMRATEIO MI on MI.CODIGOESCRIT = MO.CODIGOESCRIT and MI.CODIGOEMPREEND = MO.CODIGOEMPREEND
            and MI.CODIGOESTRUTURA = MO.CODIGOESTRUTURA and MI.CODIGORATEIO = MO.CODIGORATEIO)"},
    {"MO.QUANTIDADEMVTO", "ET.CODIGOEMPREEND", "RA.CODIGOESTRUTURALCTO", "=", R"(ESTOQUEMOVIMENTO MO
        join NOTAENTRADAITEMMVTOESTOQUE MI on MI.CODIGOESCRIT = MO.CODIGOESCRIT and MI.CODIGOESTOQUE = MO.CODIGOESTOQUE
            and MI.CODIGOMVTOESTOQUE = MO.CODIGOMVTOESTOQUE
        left join (select distinct CODIGOESTRUTURALCTO, CODIGOESCRIT, CODIGOESTOQUE, CODIGOMVTOESTOQUE from RATEIO) RA
            on RA.CODIGOESCRIT = MO.CODIGOESCRIT and RA.CODIGOESTOQUE = MO.CODIGOESTOQUE and RA.CODIGOMVTOESTOQUE = MO.CODIGOMVTOESTOQUE)"},
};

/// The kinds of movements net with each other; a reversal only with the kind that it reverses.
QString Select(const TnFonte &fonte, bool estorno, const QString &filtro)
{
    return Format(R"(
        select MI.CODIGONOTAENT, MI.CODIGONOTAENTITEM, SU.CODIGOINSUMO, SU.DESCRINSUMO, SU.TIPOINSUMO, SU.CLASSIFINSUMO, MO.CODIGOESTOQUE,
            ET.DESCRESTOQUE, %1:s, PE.NOMEEMPRE, %2:s, TU.CLASSIFESTRUTURA || ' ' || TU.DESCRESTRUTURA DESCRESTRUTURA,
            MO.VALORCUSTOOPERACIONALUNIT, %5:s TIPOMVTOESTOQUE, OB.CODIGOOBRA, OB.DESCROBRA,
            sum(case when MO.TIPOMVTOESTOQUE %6:s then -%0:s else %0:s end) QUANTIDADEMVTO
        from %4:s
            join NOTAENTRADA NA on NA.CODIGOESCRIT = MI.CODIGOESCRIT and NA.CODIGONOTAENT = MI.CODIGONOTAENT
            join INSUMO SU on SU.CODIGOINSUMO = MO.CODIGOINSUMO
            left join ESTOQUE ET on ET.CODIGOESCRIT = MO.CODIGOESCRIT and ET.CODIGOESTOQUE = MO.CODIGOESTOQUE
            left join EMPREENDIMENTO PE on PE.CODIGOESCRIT = MO.CODIGOESCRIT and PE.CODIGOEMPREEND = %1:s
            left join OBRA OB on OB.CODIGOESCRIT = MO.CODIGOESCRIT
                and OB.CODIGOOBRA = (select min(O.CODIGOOBRA) from OBRA O where O.CODIGOESCRIT = MO.CODIGOESCRIT and O.CODIGOEMPREEND = %1:s)
            left join EMPREENDIMENTOESTRUTURA TU on TU.CODIGOESCRIT = MO.CODIGOESCRIT and TU.CODIGOEMPREEND = %1:s and TU.CODIGOESTRUTURA = %2:s
        where MO.CODIGOESCRIT = :pCODIGOESCRIT and NA.DATAENTRADANOTA <= :pDATAMVTOESTOQUE and SU.TIPOINSUMO %3:s :pTIPOINSUMO %7:s
        group by 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16)",
                  {fonte.Quantidade, fonte.Empreendimento, fonte.Estrutura, fonte.Material, fonte.Tabelas,
                   estorno ? "case MO.TIPOMVTOESTOQUE when -3 then 2 when -2 then 3 else MO.TIPOMVTOESTOQUE end" : "0",
                   estorno ? "in (-3, -2)" : "> 0", filtro});
}

}

void TnIncDadosEstoqueMovimentar::CarregarLancamentosEstoque()
{
    ListaPosicaoEstoque.clear();
    const bool estorno = OperacaoRotinaMvtoEstoque == opEstorno;
    const QString filtro = FiltroInclusion("SU.CODIGOINSUMO", CodigoInsumo) + FiltroInclusion("MO.CODIGOESTOQUE", CodigoEstoque)
        + FiltroInclusion("MO.TIPOMVTOESTOQUE", estorno ? TipoMvtoEstoqueListaBaixaParaCustos() : QString());
    const auto linhas =
        ExecutarSQL(Select(Fontes[0], estorno, filtro) + " union " + Select(Fontes[1], estorno, filtro) + " order by 1, 12, 2, 7, 14",
                    {CodigoEscrit, DataMovimento, suMaterial});
    for (TnClientDataSet &p = *linhas; !p.Eof(); p.Next()) {
        const double quantidade = p["QUANTIDADEMVTO"].AsFloat(), unitario = p["VALORCUSTOOPERACIONALUNIT"].AsFloat();
        const auto codigo = [&](const char *coluna) { return p[coluna].AsInteger(); };
        const auto texto = [&](const char *coluna) { return p[coluna].AsString(); };
        if (quantidade != 0)
            ListaPosicaoEstoque.push_back({codigo("CODIGONOTAENT"), codigo("CODIGONOTAENTITEM"), codigo("CODIGOINSUMO"),
                                           texto("DESCRINSUMO"), TnTipoInsumo(codigo("TIPOINSUMO")),
                                           TnClassifInsumo(codigo("CLASSIFINSUMO")), codigo("CODIGOESTOQUE"), texto("DESCRESTOQUE"),
                                           codigo("CODIGOEMPREEND"), texto("NOMEEMPRE"), codigo("CODIGOOBRA"), texto("DESCROBRA"),
                                           codigo("CODIGOESTRUTURALCTO"), texto("DESCRESTRUTURA"), quantidade, unitario,
                                           RoundValor(unitario * quantidade), TnTipoMvtoEstoque(codigo("TIPOMVTOESTOQUE"))});
    }
}

}
