#pragma once
#include "nTipos.h"

/// What CODIGO1 and CODIGO2 of a module's reminders (AVISO) stand for; empty for one that it doesn't use.
inline std::pair<QString, QString> CamposDoAviso(int modulo, int produto)
{
    if (modulo == npmnFpa)
        return {"CODIGOEMPRESA", "CODIGOPERCALCULO"};
    if (produto == 2)
        return {"CODIGOESCRIT", {}};
    return {"CODIGOEMPRESA", "CODIGOESTAB"};
}
