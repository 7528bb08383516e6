/*
 * Asks the database server for its date or time, so stations share one clock.
 */
#include "nCatSfuncoes_U.h"
#include "nUtilDB.h"

namespace nCatSfuncoes_U {

TDateTime PegarDataServidor(bool somenteData)
{
    const QString agora = somenteData ? "CURRENT_DATE " : "CURRENT_TIMESTAMP ";
    return ExecutarSQL("select " + agora + GetFromTabelaSistema())->Fields(0).AsDateTime();
}

}
