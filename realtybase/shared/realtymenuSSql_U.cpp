#include "realtymenuSSql_U.h"
#include "nSQLTexto.h"
#include "zIriTipos.h"

using namespace zIriTipos;

namespace realtymenuSSql_U {

namespace {

struct TnTipoComodoNome {
    TTipoComodo Tipo;
    QStringView Nome;
};
constexpr TnTipoComodoNome TiposComodos[] = {
    {tcBanheiroLavabo, u"Banheiro(s) e Lavabo(s)"},
    {tcCozinha, u"Cozinha(s)"},
    {tcGaragem, u"Garagem(ns)"},
    {tcQuarto, u"Quarto(s)"},
    {tcSalaAmbiente, u"Sala(s) e Ambiente(s)"},
    {tcSuite, u"Suíte(s)"},
    {tcAreaServico, u"Área(s) Serviços"},
    {tcOutros, u"Outro(s)"},
};

/// The rows of an office's property, development or contract.
QString Select(const char *colunas, const char *tabela, int64_t codigoEscrit, const char *coluna, int64_t codigo)
{
    return QString("select %1 from %2 where CODIGOESCRIT = %3 and %4 = %5")
        .arg(QString(colunas), QString(tabela), ValorParaSQL(codigoEscrit), QString(coluna), ValorParaSQL(codigo));
}

/// The photos of a property and then those of its development. In the columns, %1 is the photo's number, %2 and %3 are the codes
/// of its property and of its development. Several photos of a property may have one "Ordem", but each has its own number.
QString FotosImovelEmpreend(const QString &colunas, int64_t codigoEscrit, int64_t codigoImovel, int64_t codigoEmpreend)
{
    const auto fotos = [&](const char *numero, const char *imovel, const char *empreendimento) {
        return QString(colunas).replace("%1", numero).replace("%2", imovel).replace("%3", empreendimento).toUtf8();
    };
    const QString sql = Select(fotos("row_number() over (order by ORDEM, SEQ) + 10000", "CODIGOIMOVEL", "cast(null as integer)"),
                               "IMOVELFOTO", codigoEscrit, "CODIGOIMOVEL", codigoImovel);
    return codigoEmpreend == 0 ? sql
                               : sql + " union all "
            + Select(fotos("SEQ + 20000", "cast(null as integer)", "CODIGOEMPREEND"), "EMPREENDIMENTOFOTO", codigoEscrit, "CODIGOEMPREEND",
                     codigoEmpreend);
}

QString SelectVistoria(const char *colunas, int64_t codigoEscrit, int64_t codigoImovel, int64_t codigoVistoria)
{
    return Select(colunas, "IMOVELVISTORIAFOTO", codigoEscrit, "CODIGOIMOVEL", codigoImovel)
        + " and CODIGOVISTORIA = " + ValorParaSQL(codigoVistoria);
}

}

QString SelectFotoPequenaImovelEmpreend(int64_t codigoEscrit, int64_t codigoImovel, int64_t codigoEmpreend)
{
    return FotosImovelEmpreend("FOTOPEQUENA, %1 SEQ, COMENTARIO", codigoEscrit, codigoImovel, codigoEmpreend) + " order by 2";
}

QString SelectFotoGrandeImovelEmpreend(int64_t codigoEscrit, int64_t codigoImovel, int64_t codigoEmpreend)
{
    return QString("select SEQ, CODIGOESCRIT, CODIGOIMOVEL, CODIGOEMPREEND, FOTOGRANDE, COMENTARIO from (%1) order by SEQ")
        .arg(FotosImovelEmpreend("%1 SEQ, CODIGOESCRIT, %2 CODIGOIMOVEL, %3 CODIGOEMPREEND, FOTOGRANDE, COMENTARIO", codigoEscrit,
                                 codigoImovel, codigoEmpreend));
}

QString SelectFotoPequenaImovelVistoria(int64_t codigoEscrit, int64_t codigoImovel, int64_t codigoVistoria)
{
    return SelectVistoria("FOTOPEQUENA, SEQ, COMENTARIO", codigoEscrit, codigoImovel, codigoVistoria) + " order by SEQ";
}

QString SelectFotoGrandeImovelVistoria(int64_t codigoEscrit, int64_t codigoImovel, int64_t codigoVistoria)
{
    return SelectVistoria("SEQ, CODIGOESCRIT, CODIGOIMOVEL, CODIGOVISTORIA, FOTOGRANDE, COMENTARIO", codigoEscrit, codigoImovel,
                          codigoVistoria)
        + " order by SEQ, CODIGOESCRIT, CODIGOIMOVEL, CODIGOVISTORIA";
}

QString SelectFotoPequenaEmpreen(int64_t codigoEscrit, int64_t codigoEmpreend)
{
    return Select("SEQ, FOTOPEQUENA, COMENTARIO", "EMPREENDIMENTOFOTO", codigoEscrit, "CODIGOEMPREEND", codigoEmpreend) + " order by SEQ";
}

QString SelectFotoGrandeEmpreen(int64_t codigoEscrit, int64_t codigoEmpreend)
{
    return Select("CODIGOESCRIT, CODIGOEMPREEND, SEQ, FOTOGRANDE, COMENTARIO", "EMPREENDIMENTOFOTO", codigoEscrit, "CODIGOEMPREEND",
                  codigoEmpreend)
        + " order by SEQ, CODIGOESCRIT, CODIGOEMPREEND";
}

QString SelectFotoPequenaContrato(int64_t codigoEscrit, int64_t codigoContrato)
{
    return Select("FOTOPEQUENA, SEQ, COMENTARIO", "CONTRATOIMAGEM", codigoEscrit, "CODIGOCONTRATO", codigoContrato) + " order by 2";
}

QString SelectFotoGrandeContrato(int64_t codigoEscrit, int64_t codigoContrato)
{
    return Select("SEQ, CODIGOESCRIT, CODIGOCONTRATO, FOTOGRANDE, COMENTARIO", "CONTRATOIMAGEM", codigoEscrit, "CODIGOCONTRATO",
                  codigoContrato)
        + " order by SEQ, CODIGOESCRIT, CODIGOCONTRATO";
}

QString SelectDocumentoPequenoImovel(int64_t codigoEscrit, int64_t codigoImovel)
{
    return Select("SEQ, CODIGOESCRIT, CODIGOIMOVEL, FOTOPEQUENA, COMENTARIO", "IMOVELIMAGEM", codigoEscrit, "CODIGOIMOVEL", codigoImovel)
        + " order by SEQ, CODIGOESCRIT, CODIGOIMOVEL";
}

QString SelectDocumentoGrandeImovel(int64_t codigoEscrit, int64_t codigoImovel)
{
    return Select("SEQ, CODIGOESCRIT, CODIGOIMOVEL, FOTOGRANDE, COMENTARIO", "IMOVELIMAGEM", codigoEscrit, "CODIGOIMOVEL", codigoImovel)
        + " order by SEQ, CODIGOESCRIT, CODIGOIMOVEL";
}

QString SelectTipoComodosImovel()
{
    return QString("select count(co.CODIGOCOMODOS) quantia, %1, min(co.CODIGOCOMODOS) from comodos co "
                   "join imovelcomodos inco on inco.codigocomodos = co.codigocomodos "
                   "where inco.CODIGOESCRIT = :CODIGOESCRIT and inco.codigoimovel = :codigoimovel "
                   "group by co.TIPOSCOMODOS order by 3")
        .arg(CaseTiposComodos("CO"));
}

QString CaseTiposComodos(const QString &alias)
{
    QString expressao = "case ";
    if (!alias.isEmpty())
        expressao += alias + u'.';
    expressao += "TIPOSCOMODOS ";
    for (const TnTipoComodoNome &tipo : TiposComodos)
        expressao += QString("when %1 then '%2' ").arg(ValorParaSQL(tipo.Tipo), tipo.Nome);
    return expressao + "end TIPOSCOMODOS_ ";
}

}
