#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMIMOVELPESSOAREPASSE_U {

/// How the transfers to an owner or agent are split over that person's bank accounts. The link offers only those: the person
/// is part of an account's key.
class TnMOBDMIMOVELPESSOAREPASSE : public TnDMClientDataSet {
public:
    void ValidarDado() override;
};

}
