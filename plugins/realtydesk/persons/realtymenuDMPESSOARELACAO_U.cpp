/*
 * Holds only the N_CLASSE entry; the class itself is in the header.
 */
#include "realtymenuDMPESSOARELACAO_U.h"

namespace realtymenuDMPESSOARELACAO_U {

N_CLASSE(TnMobDMPESSOARELACAO);

}
