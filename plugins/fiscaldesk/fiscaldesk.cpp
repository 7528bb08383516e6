#include "nClasses.h"
#include "nCtrMesa_U.h"
#include "nFisControles.h"
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisDMOpcaoICMS_U.h"

/// Fiscal registries and the ways into the fiscal engines.
N_PACOTE(fiscaldesk)
{
    pacote.Incluir("corebase_fiscal");
    pacote.Declaracoes();
    RegistrarControlesFiscais();
    nFisDMOpcaoICMS_U::DeclararOpcoesICMS(pacote);
    nCtrMesa_U::DeclararControleTributos(pacote);
    nFisDMDigitacaoCFOP_U::RegistrarControleCFOP();
}
