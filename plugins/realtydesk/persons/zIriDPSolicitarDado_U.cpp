#include "nDMPowerParam.h"

namespace zIriDPSolicitarDado_U {

/// Asks for the one parameter that its caller adds; running it only closes it.
class TnMobDPSolicitarDado : public TnDMPowerParam {
public:
    TnMobDPSolicitarDado() { FecharDepoisExecutar = true; }
};

N_CLASSE(TnMobDPSolicitarDado);

}
