/*
 * Reads the inventory rows for block H of the statement. One query gives an establishment's
 * inventory days, the other the goods, and both build on the same join of LCTOINV with its
 * ownership rows. For the goods, ControleICMSSC first tells whether the statement is consolidated,
 * which decides if the query is limited by establishment or by the form of the option. A product
 * list splits that query into pieces whose rows are gathered in one dataset.
 */
#include "nUtilDRCSTBlocoH_U.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilICMSSC_U.h"

namespace nUtilDRCSTBlocoH_U {

namespace {

// 2500 codes make three queries, of 1000, 1000 and 500.
constexpr qsizetype CodigosPorLista = 1000;

const QString Inventario = R"(
    from LCTOINV L
    join LCTOINVPROPRIEDADE PR on PR.CODIGOEMPRESA = L.CODIGOEMPRESA and PR.CODIGOESTAB = L.CODIGOESTAB
                              and PR.DATAINVENT = L.DATAINVENT and PR.CODIGOPRODUTO = L.CODIGOPRODUTO)";

// The subselect finds the establishment's newest option with APURAICMSSC = 1 up to DATA; without
// one, the comparison with null drops its goods. The queries sort by column position, so the first
// four columns must keep their places.
const QString SQLItens = R"(
    select E.CODIGOESTAB, L.CODIGOPRODUTO, PR.SEQ, P.UNIDADEMEDIDA, PR.QUANTIDADE QTDEESTOQUE, PR.PRECOUNIT, PR.QUANTIDADE, PR.VALORIR,
           P.REFERENPRODUTO, PR.CONTACTB, PR.INDICADORPROPRIEDADE, PR.CODIGOPESSOAPART, L.DATAINVENT, E.INSCRFEDERAL)"
    + Inventario + R"(
    join PRODUTO P on P.CODIGOEMPRESA = L.CODIGOEMPRESA and P.CODIGOPRODUTO = L.CODIGOPRODUTO
    join ESTAB E on E.CODIGOEMPRESA = L.CODIGOEMPRESA and E.CODIGOESTAB = L.CODIGOESTAB
    join OPCAOICMSSC O on O.CODIGOEMPRESA = L.CODIGOEMPRESA and O.CODIGOESTAB = L.CODIGOESTAB
    where O.DATAICMSSC = (select max(A.DATAICMSSC) from OPCAOICMSSC A
                          where A.CODIGOEMPRESA = L.CODIGOEMPRESA and A.CODIGOESTAB = L.CODIGOESTAB
                            and A.APURAICMSSC = 1 and A.DATAICMSSC <= :DATA)
      and L.CODIGOEMPRESA = :EMPRESA and L.MOTIVOINVENTARIO = 1 and PR.INDICADORPROPRIEDADE = 0)";

/// Nothing but numbers reaches the statement.
QString Lista(const QStringList &codigos)
{
    QString lista;
    // The loop variable is a copy because remove changes it. Text that isn't a number raises
    // EConvertError.
    for (QString codigo : codigos)
        Add(lista, QString::number(Variant(codigo.remove('\'')).AsInteger()), ",");
    return lista;
}

}

N_CONTROLE(TnUtilDRCSTBlocoH, ControleDRCSTBlocoH)

std::unique_ptr<TnClientDataSet> TnUtilDRCSTBlocoH::CarregarRegistrosH005() const
{
    return ExecutarSQL("select L.DATAINVENT" + Inventario
                           + " where L.CODIGOEMPRESA = :EMPRESA and L.CODIGOESTAB = :ESTAB and L.DATAINVENT between :DE and :ATE"
                             " and L.MOTIVOINVENTARIO = 1 group by L.DATAINVENT order by L.DATAINVENT",
                       {CodigoEmpresa, CodigoEstab, StartOfTheMonth(DataInicial), DataFinal.Data()});
}

std::unique_ptr<TnClientDataSet> TnUtilDRCSTBlocoH::CarregarRegistrosH010() const
{
    auto &icms = nUtilICMSSC_U::ControleICMSSC();
    icms.CodigoEmpresa = CodigoEmpresa;
    icms.CodigoEstab = CodigoEstab;
    icms.DataOpcao = DataFinal;
    const bool consolidado = icms.ApurarDRCSTConsolidado();
    const QString sql = SQLItens + (consolidado ? " and O.APURARDRCST = :FORMA" : " and L.CODIGOESTAB = :ESTAB");
    // The values stand in the order of the parameters in the text: DATA, EMPRESA, then FORMA or
    // ESTAB.
    const VariantList valores{DataInicial.Data(), CodigoEmpresa, consolidado ? 2 : CodigoEstab};
    if (ListaProdutos0200.isEmpty())
        return ExecutarSQL(sql + " order by 1, 2, 3, 4", valores);

    auto itens = std::make_unique<TnClientDataSet>();
    // Rows are sorted only within their piece. With codes from 2500 down to 1, product 2400 is in
    // the first piece and comes before product 5, which is in the third.
    for (qsizetype i = 0; i < ListaProdutos0200.size(); i += CodigosPorLista)
        CopyDataCDS(
            *ExecutarSQL(sql + " and P.CODIGOPRODUTO in (" + Lista(ListaProdutos0200.mid(i, CodigosPorLista)) + ") order by 1, 2, 3",
                         valores),
            *itens);
    itens->First();
    return itens;
}

}
