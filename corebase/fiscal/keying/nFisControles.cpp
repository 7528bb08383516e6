/*
 * Registers the control modules of fiscal keying by calling the registration function of each unit
 * in turn, with no other work.
 */
#include "nFisControles.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisDMControleContabil_U.h"
#include "nFisDMControlePessoa_U.h"
#include "nFisDMControleRegra_U.h"

void RegistrarControlesFiscais()
{
    nFisDMControleContabil_U::RegistrarControleContabil();
    nFisDMControleRegra_U::RegistrarControleRegra();
    nFisDMControlePessoa_U::RegistrarControlePessoa();
    nFisDMControleApuracao_U::RegistrarControleApuracao();
}
