#pragma once
#include "nDateTime.h"

namespace nUtilCtbLimiteUsuario_U {

/// The days on which a company lets its users date entries. They are read anew for each question.
class TnUtilCtbLimiteUsuario {
public:
    /// Both ends count. Without a last day no date is allowed.
    bool VerificarLimiteUsuario(int64_t codigoEmpresa, int64_t codigoUsuario, TDateTime data);
    TDateTime DataInicialLctoUsu, DataFinalLctoUsu; ///< as the last question found them
};

TnUtilCtbLimiteUsuario &ControleCtbLimiteUsuario();

}
