/*
 * Reads one option from OPCAOSISTEMA, which is on only when its text is "1".
 */
#include "nRegistrosLcto.h"
#include "nUtilDB.h"

bool nRegistrosLcto::ConciliacaoCtbAuto() { return PegarValorCampo("OPCAOSISTEMA", "CONCILIACAOCTBAUTO").AsString() == "1"; }
