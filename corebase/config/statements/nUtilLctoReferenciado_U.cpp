/*
 * Reads the keys of a period's entries and exits that have rows in the reference tables, in one
 * union, and answers each question by a search in them. Establishment and dates decide what is
 * loaded; TipoMovimento and ChaveLcto only choose the row to find, so they can change from
 * question to question.
 */
#include "nUtilLctoReferenciado_U.h"
#include "nUtilGetters_U.h"

namespace nUtilLctoReferenciado_U {

namespace {

QString Referenciados(const QString &lado, int indOper)
{
    QStringList registros;
    for (const char *registro : {"C112", "C113", "C114"})
        registros
            << QString(
                   "exists (select 1 from LCTOFIS%1SPED%2 R where R.CODIGOEMPRESA = L.CODIGOEMPRESA and R.CHAVELCTOFIS%1 = L.CHAVELCTOFIS%1)")
                   .arg(lado, registro);
    return QString("select L.CHAVELCTOFIS%1 CHAVELCTOFIS, %2 INDOPER from LCTOFIS%1 L "
                   "where L.CODIGOEMPRESA = :EMPRESA and L.CODIGOESTAB = :ESTAB and L.DATALCTOFIS between :DE and :ATE and (%3)")
        .arg(lado, QString::number(indOper), registros.join(" or "));
}

}

N_CONTROLE(TnUtilLctoReferenciado, ControleLctoRefer)

TnUtilLctoReferenciado::TnUtilLctoReferenciado() : curLctoRef(Referenciados("ENT", 0) + " union all " + Referenciados("SAI", 1)) {}

bool TnUtilLctoReferenciado::PossuiLctoRef()
{
    if (curLctoRef.Carregar(CodigoEmpresa, CodigoEstab, DataInicial.Data(), DataFinal.Data()))
        curLctoRef.SetIndexFieldNames("INDOPER;CHAVELCTOFIS");
    // The values follow the index, type before key, because an entry and an exit can have the same
    // key number.
    return curLctoRef.FindKey({TipoMovimento, ChaveLcto});
}

}
