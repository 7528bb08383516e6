/*
 * Builds SQL text for the budget-per-unit report and for the photos of a work's phase; nothing is
 * executed here. The report query leaves the office as the parameter :pCodigoEscrit, which the
 * caller has to bind, while the photo queries carry their values in the text.
 * CondicaoDataOrcamento picks which budget of a work counts, and the report query puts it in its
 * where clause.
 */
#include "nIncSSql_U.h"
#include "nSQLTexto.h"
#include "nUtilInclusao.h"

namespace nIncSSql_U {

namespace {

// The text starts with a space, so callers append it straight to their column list. A phase of 0
// or less adds no condition.
QString DasFotos(int64_t escritorio, int64_t obra, int64_t fase)
{
    return " from OBRAFASEFOTO where " + ValorParaSQL("CODIGOESCRIT", "=", escritorio) + " and " + ValorParaSQL("CODIGOOBRA", "=", obra)
        + (fase > 0 ? " and " + ValorParaSQL("CODIGOFASE", "=", fase) : QString());
}

}

QString CondicaoDataOrcamento(const QString &alias, TDateTime dataOrcamento)
{
    if (dataOrcamento)
        return ValorParaSQL(alias + ".DATAORCAMENTO", "=", dataOrcamento.Data());
    // One arg fills every %1. The subquery names its own table UO, so a caller's alias must differ
    // from that.
    return QString(
               "%1.DATAORCAMENTO = (select max(UO.DATAORCAMENTO) from OBRAORCAMENTO UO where UO.CODIGOESCRIT = %1.CODIGOESCRIT and UO.CODIGOOBRA = %1.CODIGOOBRA)")
        .arg(alias);
}

QString MontarSqlCustoOrcadoObraPorImovel(int agruparPorTipo, const QString &empreendimentos, const QString &obras, const QString &imoveis,
                                          const QString &tiposImovel, TDateTime dataOrcamento)
{
    // Both variants give CODIGO and DESCRICAO as columns 9 and 10, followed by the three areas.
    // The group by and order by below count on these positions: 1 to 10 are the plain columns, and
    // 1, 3, 9 sort by development, work and then unit or kind.
    const char *colunas = agruparPorTipo
        ? "IM.CODIGOTPIMOVEL CODIGO, TI.DSTPIMOVEL DESCRICAO, sum(ET.TOTALMQUADRADO) TOTALMQUADRADO, "
          "sum(ET.TOTALMQUADRADOUTIL) TOTALMQUADRADOUTIL, sum(ET.COEFICIENTEMQUADRADO) COEFICIENTEMQUADRADO"
        : "ET.CODIGOIMOVEL CODIGO, ET.DESCRESTRUTURA DESCRICAO, ET.TOTALMQUADRADO, ET.TOTALMQUADRADOUTIL, ET.COEFICIENTEMQUADRADO";
    // MM sums all units of the development regardless of the filters, so a report on a few units
    // still shows the whole's areas. The literal ends in "and", hence the budget condition must
    // come first after it. Only the literal goes through arg, so a percent sign in a filter stays
    // as it is.
    return QString(R"(
        select ET.CODIGOEMPREEND, EM.NOMEEMPRE, OO.CODIGOOBRA, OO.DESCROBRA, OC.VALORTOTALORCADO, EM.FORMARATEIO,
            MM.TOTALMQUADRADOEMPREEND, MM.TOTALMUTILEMPREEND, %1
        from EMPREENDIMENTOESTRUTURA ET
            join EMPREENDIMENTO EM on EM.CODIGOESCRIT = ET.CODIGOESCRIT and EM.CODIGOEMPREEND = ET.CODIGOEMPREEND
            join OBRA OO on OO.CODIGOESCRIT = ET.CODIGOESCRIT and OO.CODIGOEMPREEND = ET.CODIGOEMPREEND
            join OBRAORCAMENTO OC on OC.CODIGOESCRIT = OO.CODIGOESCRIT and OC.CODIGOOBRA = OO.CODIGOOBRA
            join IMOVEL IM on IM.CODIGOESCRIT = ET.CODIGOESCRIT and IM.CODIGOIMOVEL = ET.CODIGOIMOVEL
            join TPIMOVEL TI on TI.CODIGOTPIMOVEL = IM.CODIGOTPIMOVEL
            join (select CODIGOESCRIT, CODIGOEMPREEND, sum(TOTALMQUADRADO) TOTALMQUADRADOEMPREEND, sum(TOTALMQUADRADOUTIL) TOTALMUTILEMPREEND
                  from EMPREENDIMENTOESTRUTURA where TIPOESTRUTURA = 2 group by 1, 2) MM
                on MM.CODIGOESCRIT = ET.CODIGOESCRIT and MM.CODIGOEMPREEND = ET.CODIGOEMPREEND
        where ET.CODIGOESCRIT = :pCodigoEscrit and ET.TIPOESTRUTURA = 2 and )")
               .arg(colunas)
        + CondicaoDataOrcamento("OC", dataOrcamento) + FiltroInclusion("ET.CODIGOEMPREEND", empreendimentos)
        + FiltroInclusion("OO.CODIGOOBRA", obras) + FiltroInclusion("ET.CODIGOIMOVEL", imoveis)
        + FiltroInclusion("IM.CODIGOTPIMOVEL", tiposImovel) + (agruparPorTipo ? " group by 1, 2, 3, 4, 5, 6, 7, 8, 9, 10" : "")
        + " order by 1, 3, 9";
}

QString SelectFotoPequenaObraFaseFoto(int64_t codigoEscrit, int64_t codigoObra, int64_t codigoFase)
{
    return "select SEQ, FOTOPEQUENA, COMENTARIO" + DasFotos(codigoEscrit, codigoObra, codigoFase) + " order by SEQ";
}

QString SelectFotoGrandeObraFaseFoto(int64_t codigoEscrit, int64_t codigoObra, int64_t codigoFase)
{
    return "select CODIGOESCRIT, CODIGOOBRA, SEQ, FOTOGRANDE, COMENTARIO" + DasFotos(codigoEscrit, codigoObra, codigoFase)
        + " order by SEQ, CODIGOESCRIT, CODIGOOBRA";
}

}
