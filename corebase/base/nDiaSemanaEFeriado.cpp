/*
 * Tells a date's weekday and whether it is a holiday, by joining the establishment to the holidays
 * of its table.
 */
#include "nDiaSemanaEFeriado.h"
#include "nUtilDB.h"

TnDiaSemanaEFeriado PegarDiaSemanaEFeriado(int64_t empresa, int64_t estab, TDateTime data)
{
    return {DayOfWeek(data),
            PegarTemRegistro("ESTAB E join FERIADO F on F.CODIGOTABFERIADO = E.CODIGOTABFERIADO",
                             "E.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB and F.DATAFERIADO = :DATA",
                             {empresa, estab, data.Data()})};
}
