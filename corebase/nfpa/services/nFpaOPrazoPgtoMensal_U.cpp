/*
 * Settles a base date first and only then shifts it to a business day, unless there is no date or
 * ppmManter keeps it.
 */
#include "nFpaOPrazoPgtoMensal_U.h"
#include "nDateUtil.h"
#include "nDiaUtil.h"

namespace nFpaOPrazoPgtoMensal_U {

TDateTime TnFpaOPrazoPgtoMensal::Executar() const
{
    TDateTime data = DataPgto;
    if (GerarDataPgto) {
        const TDateTime ultimo = EndOfTheMonth(Compet).Data();
        // Counting towards the fifth business day starts on the first of the next month.
        data = PgtoFolhaMensalAdto ? ultimo : PegarDiaUtil(ultimo + 1, true, CodigoTabelaFeriado, false, 5);
    }
    if (!data || PrazoPgtoMensal == ppmManter)
        return data;
    return PegarDiaUtil(data, PrazoPgtoMensal == ppmPostergar, CodigoTabelaFeriado, true, 1);
}

}
