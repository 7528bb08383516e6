#pragma once
#include "nUtilDB.h"

namespace nCatSfuncoes_U {

using ::PegarDataServidor;

}
