#pragma once
#include "nDateTime.h"

namespace nFpaOPrazoPgtoMensal_U {

/// What becomes of a payment that falls on no business day.
enum TnPrazoPgtoMensal { ppmManter = 0, ppmAntecipar = 1, ppmPostergar = 2 };

/// The day on which a month's payroll is paid.
struct TnFpaOPrazoPgtoMensal {
    int64_t CodigoEmpresa = 0;
    bool GerarDataPgto = false; ///< from Compet; otherwise it begins with DataPgto
    int64_t CodigoTabelaFeriado = 0;
    TDateTime Compet, DataPgto;
    TnPrazoPgtoMensal PrazoPgtoMensal = ppmManter;
    bool PgtoFolhaMensalAdto = false; ///< on the month's last day, not on the fifth business day of the next one

    TDateTime Executar() const;
};

}
