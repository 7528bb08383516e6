#pragma once
#include "nDeclaracao.h"

/// Columns that a consultation's declaration doesn't speak of look as they do in its registry. What is for typing only stays there,
/// and so do columns that the consultation's statement doesn't bring by their names.
void CompletarConsulta(TnDeclaracao &consulta, const TnDeclaracao &cadastro);
