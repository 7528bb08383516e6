#include "nFprEntidadeObserver.h"

namespace nFprEntidadeObserver {

TnSujeitoContaBanc &SujeitoContaBanc()
{
    static TnSujeitoContaBanc sujeito; // one for all plug-ins
    return sujeito;
}

}
