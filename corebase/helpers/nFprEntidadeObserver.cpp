#include "nFprEntidadeObserver.h"

namespace nFprEntidadeObserver {

TnSujeitoContaBanc &SujeitoContaBanc()
{
    static auto *const sujeito = new TnSujeitoContaBanc; // one for all plug-ins; observers still leave it while the program ends
    return *sujeito;
}

}
