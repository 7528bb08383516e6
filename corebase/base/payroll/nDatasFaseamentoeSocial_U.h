#pragma once
#include "nDateTime.h"

namespace nDatasFaseamentoeSocial_U {

/// From when on a group of employers has a kind of eSocial event, and from when on it is sent.
struct TnDatasFaseamentoeSocial {
    TDateTime Data, DataEnvio;
};

}
