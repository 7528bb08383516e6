/*
 * Holds only the N_CLASSE line; the class's code is in the header.
 */
#include "realtymenuDMESTADO_U.h"

namespace realtymenuDMESTADO_U {

N_CLASSE(TnMobDMESTADO);

}
