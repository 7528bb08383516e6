#include "nClasses.h"
#include "realtymenuDCPESSOA_U.h"
#include "realtymenuDMPESSOACONTABANC_U.h"
#include "realtymenuDMPESSOA_U.h"

using namespace realtymenuDCPESSOA_U;
using namespace realtymenuDMPESSOACONTABANC_U;
using namespace realtymenuDMPESSOA_U;

/// Persons with their bank accounts and documents, and the offices, which are persons too.
N_PACOTE(realtyparties)
{
    pacote.Classe<TnMobDMPESSOAImobiliaria>("TnMobDMPESSOA");
    pacote.Classe<TnMobDCPESSOA>("TnMobDCPESSOA");
    pacote.Classe<TnMobDMPESSOACONTABANC>("TnMobDMPESSOACONTABANC");
    pacote.Declaracoes();
}
