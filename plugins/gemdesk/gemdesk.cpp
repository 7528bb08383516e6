#include "nClasses.h"
#include "nZovDPConferirCAEPF_U.h"
#include "nZovDPPegarDadosRFB_U.h"

using namespace nZovDPConferirCAEPF_U;
using namespace nZovDPPegarDadosRFB_U;

/// What companies and persons are to the authorities.
N_PACOTE(gemdesk)
{
    pacote.Classe<TnZovDPPegarDadosRFB>("TnZovDPPegarDadosRFB");
    pacote.Classe<TnZovDPConferirCAEPF>("TnZovDPConferirCAEPF");
    pacote.Declaracoes();
}
