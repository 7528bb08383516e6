#pragma once
#include "nDateTime.h"
#include "nUtilitarios.h"

namespace nSocioHistorico_U {

/// From this date on the partner answers for the company.
struct TSocioHistorico {
    Nullable<int64_t> CODIGOEMPRESA, CODIGOESTAB, CODIGOSOCIO;
    Nullable<TDateTime> DATAHISTORICO;
};

}
