/*
 * Turns search criteria into SQL text: three statements, for properties, their rooms and their
 * newest observations, share the same joins and the same where, so they speak of the same
 * properties. Small helpers make one bracketed condition each, or an empty text where the
 * criterion is blank, and Juntar drops the empty ones before it joins the rest. MontarFiltro parts
 * the conditions into a group that must hold as a whole and one joined by "and" or "or". The
 * conditions name the aliases im, ve, em, iv, ia and id, so a statement needs IMOVEL im followed
 * by Juncoes.
 */
#include "zIriCondicoesPesquisa_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilInclusao.h"
#include "realtymenuSSql_U.h"
#include "zIriTipos.h"

using namespace zIriTipos;

namespace zIriCondicoesPesquisa_U {
namespace {

// Kind and address are inner joins, so a property lacking one of them isn't found; the left joins
// keep a property without development, values, areas or documents. SelectComodos counts rows after
// these joins, so more than one match for a property would raise its counts.
const QString Juncoes = " join TPIMOVEL ti on ti.CODIGOTPIMOVEL = im.CODIGOTPIMOVEL"
                        " join VENDERECO ve on ve.CODIGOENDERECO = im.CODIGOENDERECO"
                        " left join EMPREENDIMENTO em on em.CODIGOESCRIT = im.CODIGOESCRIT and em.CODIGOEMPREEND = im.CODIGOEMPREEND"
                        " left join IMOVELVALORES iv on iv.CODIGOESCRIT = im.CODIGOESCRIT and iv.CODIGOIMOVEL = im.CODIGOIMOVEL"
                        " left join IMOVELAREA ia on ia.CODIGOESCRIT = im.CODIGOESCRIT and ia.CODIGOIMOVEL = im.CODIGOIMOVEL"
                        " left join IMOVELDOC id on id.CODIGOESCRIT = im.CODIGOESCRIT and id.CODIGOIMOVEL = im.CODIGOIMOVEL";

/// Those of the conditions that aren't empty, in one bracket.
QString Juntar(QStringList condicoes, const char *operador)
{
    // An empty text left in would put an operator next to nothing.
    condicoes.removeAll(QString());
    return TemDados("(", condicoes.join(operador), ")");
}

QString Faixa(const QString &coluna, double de, double ate)
{
    // A bound of 0 is left out: 0 to 900 gives just the upper test. A null column fails either
    // test.
    return Juntar({de != 0 ? ValorParaSQL(coluna, ">=", de) : QString(), ate != 0 ? ValorParaSQL(coluna, "<=", ate) : QString()}, " and ");
}

QString Contem(const QString &coluna, const QString &parte)
{
    return Trim(parte).isEmpty() ? QString() : F_COLLATEBR(coluna) + " like " + F_COLLATEBR(ValorParaSQL(u'%' + Trim(parte) + u'%'));
}

QString ContarComodos(const QString &tipos)
{
    return "select count(co.CODIGOCOMODOS) from COMODOS co join IMOVELCOMODOS ic on ic.CODIGOCOMODOS = co.CODIGOCOMODOS "
           "where ic.CODIGOESCRIT = im.CODIGOESCRIT and ic.CODIGOIMOVEL = im.CODIGOIMOVEL"
        + FilterInterval("co.TIPOSCOMODOS", tipos, true);
}

/// A property without any such room never counts, whatever the lower bound.
QString TemComodos(const QString &contagem, int64_t de, int64_t ate)
{
    if (de <= 0 && ate < 1)
        return {};
    const QString faixa = ate >= 1 ? QString("between %1 and %2").arg(de).arg(ate) : QString(">= %1").arg(de);
    // The having drops a count outside the bounds, which leaves null, and null isn't above 0. From
    // 0 to 2, a property without such rooms counts 0: that passes the having, but not the "> 0".
    return "((" + contagem + " having count(co.CODIGOCOMODOS) " + faixa + ") > 0)";
}

}

bool TnCondicoesPesquisa::BuscaTPVenda() const { return CheckInInclusion(tnVenda, FTipoNegociacao); }
bool TnCondicoesPesquisa::BuscaTPLoc() const { return CheckInInclusion(tnLocacao, FTipoNegociacao); }
bool TnCondicoesPesquisa::BuscaAmbos() const
{
    return CheckInInclusion(tnVendaLocacao, FTipoNegociacao) || CheckInInclusion(tnOutros, FTipoNegociacao);
}

QString TnCondicoesPesquisa::SelectImoveis() const
{
    // Foto is the property's first by ORDEM, or else its development's first by SEQ. One contract
    // with BAIXADO '0' is enough to make NaoLocado '0'. Let properties stay in the result, since
    // the filter doesn't look at contracts.
    return "select im.CODIGOESCRIT, im.CODIGOIMOVEL, im.REF, im.CODIGOTPIMOVEL, ti.DSTPIMOVEL, im.NEGOCIACAO, ve.ENDERECO1, "
           "im.TIPOCONSTRUCAO, ve.CODIGOMUNICIPIO, ve.CODIGOBAIRRO, im.ESTADODOIMOVEL, im.CODIGOEMPREEND, em.NOMEEMPRE, "
           "ve.NOMEMUNICIPIO || '\\' || ve.SIGLAESTADO CidadeUf, ve.NOMEBAIRRO, iv.VLRVENDA, iv.VLRLOCACAO, "
           "ia.TOTALMCONSTRUIDO, ia.TOTALMQUADRADO, ia.TOTALMUTIL, im.BAIXADO, id.IPTUQUADRA, id.IPTULOTE, "
           "coalesce((select f.FOTOPEQUENA from IMOVELFOTO f where f.CODIGOESCRIT = im.CODIGOESCRIT and f.CODIGOIMOVEL = im.CODIGOIMOVEL "
           "order by f.ORDEM {LIMIT(1)}), "
           "(select ef.FOTOPEQUENA from EMPREENDIMENTOFOTO ef where ef.CODIGOESCRIT = im.CODIGOESCRIT "
           "and ef.CODIGOEMPREEND = im.CODIGOEMPREEND order by ef.SEQ {LIMIT(1)})) Foto, "
           "case when exists (select 1 from CONTRATO co where co.CODIGOESCRIT = im.CODIGOESCRIT and co.CODIGOIMOVEL = im.CODIGOIMOVEL "
           "and co.BAIXADO = '0') then '0' else '1' end NaoLocado from IMOVEL im"
        + Juncoes + MontarFiltro() + " order by im.CODIGOESCRIT, im.CODIGOIMOVEL";
}

QString TnCondicoesPesquisa::SelectComodos() const
{
    const QString ordem = "im.CODIGOESCRIT, im.CODIGOIMOVEL, co.TIPOSCOMODOS";
    return "select im.CODIGOESCRIT, im.CODIGOIMOVEL, count(co.CODIGOCOMODOS) QUANTIA, " + realtymenuSSql_U::CaseTiposComodos("CO")
        + "from IMOVEL im join IMOVELCOMODOS ic on ic.CODIGOESCRIT = im.CODIGOESCRIT and ic.CODIGOIMOVEL = im.CODIGOIMOVEL "
          "join COMODOS co on co.CODIGOCOMODOS = ic.CODIGOCOMODOS"
        + Juncoes + MontarFiltro() + " group by " + ordem + " order by " + ordem;
}

QString TnCondicoesPesquisa::SelectObservacoes(const QString &tipos) const
{
    // The kinds are tested inside the max, not outside: with kinds "1;2" and a latest SEQ 3 of
    // kind 0, the answer is SEQ 2 instead of nothing.
    return "select im.CODIGOESCRIT, im.CODIGOIMOVEL, ob.TIPOOBSERVACAO, ob.OBS from IMOVEL im "
           "join IMOVELOBS ob on ob.CODIGOESCRIT = im.CODIGOESCRIT and ob.CODIGOIMOVEL = im.CODIGOIMOVEL and ob.SEQ = "
           "(select max(o.SEQ) from IMOVELOBS o where o.CODIGOESCRIT = im.CODIGOESCRIT and o.CODIGOIMOVEL = im.CODIGOIMOVEL"
        + FilterInterval("o.TIPOOBSERVACAO", tipos, true) + u')' + Juncoes + MontarFiltro() + " order by im.CODIGOESCRIT, im.CODIGOIMOVEL";
}

QString TnCondicoesPesquisa::MontarFiltro() const
{
    const QString fixa =
        Juntar({FilterInterval("im.NEGOCIACAO", FTipoNegociacao), FMostraBaixados ? "" : "(coalesce(im.BAIXADO, '0') = '0')",
                FilterInterval("im.CODIGOESCRIT", FCodigoEscrit), FilterInterval("ve.CODIGOMUNICIPIO", FCodigoMunicipio),
                FilterInterval("im.CODIGOTPIMOVEL", FTipoImovel), FilterInterval(F_COLLATEBR("im.REF"), FReferenciaImovel, false, ntiTexto),
                FilterInterval("em.CODIGOEMPREEND", FCodigoEmpreend), Contem("id.IPTUQUADRA", FQuadra), Contem("id.IPTULOTE", FLote)},
               " and ");
    // In a bracket of its own, so that an approximate search reads "fixed and (a or b)"; a bare
    // "or" would let in properties of other offices.
    const QString demais = Juntar({FilterInterval("im.TIPOCONSTRUCAO", FTipoConstrucao), FilterInterval("im.ESTADODOIMOVEL", FEstadoimovel),
                                   FilterInterval("ve.CODIGOBAIRRO", FCodigoBairro), MontarFiltroLogradouro(), MontarFiltroValor(),
                                   MontarFiltroArea(), MontarFiltroInfraEstrutura(), MontarFiltroQuartos(), MontarFiltroGaragens()},
                                  FPesquisaAproximada ? " or " : " and ");
    return TemDados(" where ", Juntar({fixa, demais}, " and "));
}

QString TnCondicoesPesquisa::MontarFiltroLogradouro() const
{
    QStringList ruas;
    // "SAO JOAO; d'oeste;" gives two conditions; the blank after the last ";" gives none.
    for (const QString &rua : FLogradouro.split(u';'))
        if (!Trim(rua).isEmpty())
            ruas << Contem("ve.ENDERECO1", rua);
    return Juntar(ruas, " or ");
}

QString TnCondicoesPesquisa::MontarFiltroValor() const
{
    // "0;2" tests the sale price alone and "1" the rent alone; "2" and "1;2" test both values, and
    // one of them in range is enough.
    const bool venda = BuscaTPVenda() || BuscaAmbos(), locacao = BuscaTPLoc() || (!BuscaTPVenda() && venda);
    return Juntar(
        {venda ? Faixa("iv.VLRVENDA", FValorDe, FValorAte) : QString(), locacao ? Faixa("iv.VLRLOCACAO", FValorDe, FValorAte) : QString()},
        " or ");
}

QString TnCondicoesPesquisa::MontarFiltroArea() const
{
    QStringList faixas;
    // One measure has to meet both bounds by itself.
    for (const char *medida : {"ia.TOTALMCONSTRUIDO", "ia.TOTALMQUADRADO", "ia.TOTALMUTIL"})
        faixas << Faixa(medida, FAreaDe, FAreaAte);
    return Juntar(faixas, " or ");
}

QString TnCondicoesPesquisa::MontarFiltroInfraEstrutura() const
{
    const QString tipos = FilterInterval("ie.CODIGOTPINFRAEST", FTPInfraEstru, true);
    // Without kinds the exists would ask for a facility of whatever sort, so the condition is
    // dropped.
    if (tipos.isEmpty())
        return {};
    const QString tem = "exists (select 1 from %1 ie where ie.CODIGOESCRIT = im.CODIGOESCRIT and ie.%2 = im.%2%3)";
    return Juntar({tem.arg("IMOVELINFRAESTRU", "CODIGOIMOVEL", tipos), tem.arg("EMPREENDIMENTOINFRAESTRU", "CODIGOEMPREEND", tipos)},
                  " or ");
}

QString TnCondicoesPesquisa::MontarFiltroQuartos() const { return TemComodos(SelectQuartos(), FQuartosDe, FQuartosAte); }
QString TnCondicoesPesquisa::MontarFiltroGaragens() const { return TemComodos(SelectGaragens(), FGaragensDe, FGaragensAte); }
QString TnCondicoesPesquisa::SelectQuartos() { return ContarComodos(MontarInclusao({tcQuarto, tcSuite})); }
QString TnCondicoesPesquisa::SelectGaragens() { return ContarComodos(THelperEnumStr(tcGaragem)); }

}
