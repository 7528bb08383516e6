#pragma once
#include "nVariant.h"

/// What other registries need of the financial module.
namespace nFinSFuncoes_U {

/// Ends a client's running service contracts on the day it was written off. Answers the services whose contract begins
/// later, one a line: they go on. Contracts that have ended already keep their day, also when the client has none any more.
QString DarBaixaServicosFixos(int codigoPessoaFin, TDateTime dataBaixa);

}
