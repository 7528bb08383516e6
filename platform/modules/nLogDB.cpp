#include "nLogDB.h"

void LogarDB(TnDMClientDataSet &, const TnDelta &)
{
}
