/*
 * Holds just the N_CLASSE entry of TnFisDPApurarImp, whose behaviour is all inherited.
 */
#include "nFisDPApurarImp_U.h"

namespace nFisDPApurarImp_U {

N_CLASSE(TnFisDPApurarImp);

}
