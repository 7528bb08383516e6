#pragma once
#include "nDateTime.h"
#include "nUtilitarios.h"

namespace nUsuarioHistorico_U {

/// A row of USUARIOHISTORICO: a user's working-time figures from a date until that of the next row.
struct TUsuarioHistorico {
    Nullable<int64_t> CODIGOUSUARIO;
    Nullable<TDateTime> DATAHISTORICO;
    Nullable<double> TEMPOTOLERANCIA, CUSTOHORA, HORADIARIA;
};

}
