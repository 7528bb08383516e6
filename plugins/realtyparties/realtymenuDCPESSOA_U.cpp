/*
 * Hands TnMobDCPESSOA to N_CLASSE; its behaviour is all in the header.
 */
#include "realtymenuDCPESSOA_U.h"

namespace realtymenuDCPESSOA_U {

N_CLASSE(TnMobDCPESSOA);

}
