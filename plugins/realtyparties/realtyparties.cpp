#include "nClasses.h"
#include "nPrograma.h"
#include "realtymenuDMPESSOA_U.h"

using namespace realtymenuDMPESSOA_U;

/// Persons with their bank accounts and documents, and the offices, which are persons too.
N_PACOTE(realtyparties)
{
    if (PegarProduto() == 2)
        pacote.Classe<TnMobDMPESSOAImobiliaria>("TnMobDMPESSOA");
    else
        pacote.Classe<TnMobDMPESSOAFinanceira>("TnMobDMPESSOA");
    pacote.Declaracoes();
}
