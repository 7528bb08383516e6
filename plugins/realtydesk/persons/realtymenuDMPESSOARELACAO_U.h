#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMPESSOARELACAO_U {

/// Who belongs to a person: spouse, attorney, director …
class TnMobDMPESSOARELACAO : public TnDMClientDataSet {
public:
    /// The property regime is asked of husband and wife only; its field's expressions say so.
    void ConfigurarCampoRegimeUniao() { ChecarConfigurarCampo("TIPORELACIONAMENTO"); }
};

}
