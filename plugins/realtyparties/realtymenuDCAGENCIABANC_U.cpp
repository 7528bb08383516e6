/*
 * Hands TnMobDCAGENCIABANC to N_CLASSE; its behaviour is all in the header.
 */
#include "realtymenuDCAGENCIABANC_U.h"

namespace realtymenuDCAGENCIABANC_U {

N_CLASSE(TnMobDCAGENCIABANC);

}
