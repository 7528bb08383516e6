#include "nClasses.h"
#include "nPrograma.h"
#include "realtymenuDCAGENCIABANC_U.h"
#include "realtymenuDCPESSOA_U.h"
#include "realtymenuDMEMPRESA_U.h"
#include "realtymenuDMPESSOACONTABANC_U.h"
#include "realtymenuDMPESSOA_U.h"

using namespace realtymenuDCAGENCIABANC_U;
using namespace realtymenuDCPESSOA_U;
using namespace realtymenuDMEMPRESA_U;
using namespace realtymenuDMPESSOACONTABANC_U;
using namespace realtymenuDMPESSOA_U;

/// Persons with their bank accounts and documents, and the offices, which are persons too.
N_PACOTE(realtyparties)
{
    if (PegarProduto() == 2)
        pacote.Classe<TnMobDMPESSOAImobiliaria>("TnMobDMPESSOA");
    else
        pacote.Classe<TnMobDMPESSOAFinanceira>("TnMobDMPESSOA");
    pacote.Classe<TnMobDCPESSOA>("TnMobDCPESSOA");
    pacote.Classe<TnMobDMEMPRESA>("TnMobDMEMPRESA");
    pacote.Classe<TnMobDCEMPRESA>("TnMobDCEMPRESA");
    pacote.Classe<TnMobDMPESSOACONTABANC>("TnMobDMPESSOACONTABANC");
    pacote.Classe<TnMobDCAGENCIABANC>("TnMobDCAGENCIABANC");
    pacote.Declaracoes();
}
