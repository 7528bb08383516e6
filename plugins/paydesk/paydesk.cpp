#include "nClasses.h"

/// What an office has to receive and to pay.
N_PACOTE(paydesk)
{
    pacote.Incluir("corebase_nfin");
    pacote.Incluir("corebase_histories");
    pacote.Declaracoes();
}
