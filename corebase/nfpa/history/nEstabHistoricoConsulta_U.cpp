/*
 * Reads one establishment as it stood at DataFinal, from ESTAB and the history row that applied
 * then. The select is built from the column names of the mapper, and Origem decides for each
 * whether the history or the present row supplies it. The result stays in the dataset under the
 * key it was read with, and both questions compare that key before they answer.
 */
#include "nEstabHistoricoConsulta_U.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nEstabHistoricoConsulta_U {
namespace {

/// Where a column comes from; any other one from ESTAB.
QString Origem(const QString &coluna)
{
    static const QStringList obrigatorias{"NOMEESTABCOMPLETO", "ENDERECOESTAB", "NUMENDERESTAB", "SIGLAESTADO",
                                          "CODIGOMUNIC",       "TIPOINSCR",     "INSCRFEDERAL",  "CODIGOATIVFEDERAL"};
    // These may have been empty at the time.
    static const QStringList opcionais{"NOMEFANTASIA",      "COMPLENDERESTAB",   "BAIRROENDERESTAB", "CEPENDERESTAB",
                                       "DESCRATIVFEDESTAB", "NUMEROREGIST",      "DATAREGIST",       "INSCRESTAD",
                                       "CODIGOATIVESTAD",   "DESCRATIVESTESTAB", "CODIGOATIVMUNIC",  "DESCRATIVMUNESTAB"};
    if (coluna == "DATAHISTORICO")
        return "EH." + coluna;
    if (coluna == "DESCRTIPOLOGRAD")
        return QString("coalesce(TLEH.%1, TLE.%1) %1").arg(coluna);
    // A null in the history row gives way to the present value here.
    if (obrigatorias.contains(coluna))
        return QString("coalesce(EH.%1, E.%1) %1").arg(coluna);
    // What counts is whether a history row was joined, not whether its value is null: a
    // NOMEFANTASIA that was empty then comes back empty, where coalesce would show today's.
    if (opcionais.contains(coluna))
        return QString("case when EH.CODIGOEMPRESA is not null then EH.%1 else E.%1 end %1").arg(coluna);
    return "E." + coluna;
}

TnUtilitario<TEstabHistoricoConsulta> consulta;

}

QString TEstabHistoricoConsulta::SqlEstabHistorico()
{
    QStringList colunas;
    for (const QString &coluna : TMapCdsEstabHistorico().Colunas().split(", "))
        colunas << Origem(coluna);
    // The left joins keep the establishment when no history row applies. With rows of 10/01 and
    // 01/03, a DataFinal of 15/02 picks the one of 10/01.
    return "select " + colunas.join(", ")
        + " from ESTAB E join TIPOLOGRADOURO TLE on TLE.CODIGOTIPOLOGRAD = E.CODIGOTIPOLOGRAD"
          " left join ESTABHISTORICO EH on EH.CODIGOEMPRESA = E.CODIGOEMPRESA and EH.CODIGOESTAB = E.CODIGOESTAB"
          " and EH.DATAHISTORICO = (select max(H.DATAHISTORICO) from ESTABHISTORICO H"
          " where H.CODIGOEMPRESA = E.CODIGOEMPRESA and H.CODIGOESTAB = E.CODIGOESTAB and H.DATAHISTORICO <= :pDATAFINAL)"
          " left join TIPOLOGRADOURO TLEH on TLEH.CODIGOTIPOLOGRAD = EH.CODIGOTIPOLOGRAD"
          " where E.CODIGOEMPRESA = :pCodigoEmpresa and E.CODIGOESTAB = :pCodigoEstab";
}

void TEstabHistoricoConsulta::CarregarDadosEstabHist()
{
    static const QString sql = SqlEstabHistorico();
    // Forgotten before the read, so that after a failed one the old key can't vouch for the
    // dataset.
    carregada.reset();
    // The values follow the order of the parameters in the text: the date stands in the join,
    // before the two codes.
    CarregarSQL(cdsEstabHistorico, sql, {DataFinal, CodigoEmpresa, CodigoEstab});
    carregada = {CodigoEmpresa, CodigoEstab, DataFinal};
}

void TEstabHistoricoConsulta::VerificarCarregarDados()
{
    // An empty key differs from every tuple, so a cleared one leads to a read.
    if (carregada != std::tuple(CodigoEmpresa, CodigoEstab, DataFinal))
        CarregarDadosEstabHist();
}

bool TEstabHistoricoConsulta::CarregouEstabHistorico()
{
    VerificarCarregarDados();
    return !cdsEstabHistorico->IsEmpty();
}

const TMapCdsEstabHistorico &TEstabHistoricoConsulta::MapCdsEstabHistorico()
{
    if (CodigoEmpresa == 0 && CodigoEstab == 0 && !DataFinal)
        throw Exception("\"MapCdsEstabHistorico = nil\". Os dados do Histórico do Estabelecimento não foram carregados!");
    VerificarCarregarDados();
    return cdsEstabHistorico->PegarMapper<TMapCdsEstabHistorico>();
}

TEstabHistoricoConsulta &EstabHistoricoConsulta() { return CriarUtilitarios(consulta); }

}
