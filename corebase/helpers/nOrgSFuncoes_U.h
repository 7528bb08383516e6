#pragma once
#include "nTipos.h"

/// The subdivisions under which the organiser counts what each user entered: 1 accounting, 40 to 48 fiscal, and so on.
namespace nOrgSFuncoes_U {

QString PegarCaptionModuloSubDivisao(int64_t codigo);
/// The module that a subdivision belongs to; also for numbers that are not in use yet.
std::optional<TnPerModulo> PegarCodigoModulo(int64_t codigo);

}
