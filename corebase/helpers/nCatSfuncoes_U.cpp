#include "nCatSfuncoes_U.h"
#include "nUtilDB.h"

namespace nCatSfuncoes_U {

TDateTime PegarDataServidor(bool somenteData)
{
    const QString agora = somenteData ? QStringLiteral("CURRENT_DATE ") : QStringLiteral("CURRENT_TIMESTAMP ");
    return ExecutarSQL(QStringLiteral("select ") + agora + GetFromTabelaSistema())->Fields(0).AsDateTime();
}

}
