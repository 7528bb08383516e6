/*
 * Holds the SQL texts that find, store and delete the statement identifiers of a payment, and the
 * shared object that offers them.
 */
#include "nFpaConstSqlIdeDmDevS1210_U.h"
#include "nFpaSQLeSocialTrechos.h"
#include "nUtilitarios.h"

using namespace nFpaSQLeSocialTrechos;

namespace nFpaConstSqlIdeDmDevS1210_U {

QString TnFpaConstSqlIdeDmDevS1210::PegarSqlGeracaoLoteIdeDmDev()
{
    // P is the period asked for and PC its companions. With the same COMPET, payments on 5 and 30
    // April match, but one on 2 May doesn't. The left join keeps contracts that have no
    // identifiers yet.
    return "select distinct PC.CODIGOEMPRESA, PC.CODIGOPERCALCULO, FC.CODIGOFUNCCONTR, FP.CPFFUNC, FC.DATADEM, FC.MATRICULAESOCIAL, "
           "PC.DATAPGTO, PC.CODIGOTIPOCALC, I.IDEDMDEVMENSAL, I.IDEDMDEVRESCISAO"
        + Calculos + " join PERIODOCALCULO P on P.CODIGOEMPRESA = PC.CODIGOEMPRESA and P.COMPET = PC.COMPET and "
        + InicioDoMes("P.DATAPGTO") + " = " + InicioDoMes("PC.DATAPGTO") + " left join ESOCIALIDEDMDEVS1210 I on " + DoContrato("I")
        + " and I.CODIGOPERCALCULO = PC.CODIGOPERCALCULO where P.CODIGOEMPRESA = %0:s and P.CODIGOPERCALCULO = %1:s";
}

QString TnFpaConstSqlIdeDmDevS1210::PegarSqlInserirIdeDmDev()
{
    // The values go in unquoted, so the caller passes them as finished SQL literals.
    return "insert into ESOCIALIDEDMDEVS1210 (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOPERCALCULO, IDEDMDEVMENSAL, IDEDMDEVRESCISAO) "
           "values (%0:s, %1:s, %2:s, %3:s, %4:s)";
}

QString TnFpaConstSqlIdeDmDevS1210::PegarSqlDeletarIdeDmDev()
{
    return "delete from ESOCIALIDEDMDEVS1210 where CODIGOEMPRESA = %0:s and CODIGOFUNCCONTR = %1:s and CODIGOPERCALCULO = %2:s";
}

TnFpaConstSqlIdeDmDevS1210 &ControleConstSqlIdeDmDevS1210() { return TnSingleton<TnFpaConstSqlIdeDmDevS1210>::GetInstance(); }
void ControleConstSqlIdeDmDevS1210Destroy() { TnSingleton<TnFpaConstSqlIdeDmDevS1210>::ReleaseInstance(); }

}
