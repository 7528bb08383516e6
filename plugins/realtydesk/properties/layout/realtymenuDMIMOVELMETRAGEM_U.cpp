/*
 * Checks that the side of a plot lies between taFrente and taLadoEsquerdo, both included; any
 * other code throws.
 */
#include "realtymenuDMIMOVELMETRAGEM_U.h"
#include "nExcecoes.h"
#include "zIriTipos.h"

using namespace zIriTipos;

namespace realtymenuDMIMOVELMETRAGEM_U {

void TnMobDMIMOVELMETRAGEM::ValidarDado()
{
    if (const int64_t lado = Campo("CODIGOTIPOAREA").AsInteger(); lado < taFrente || lado > taLadoEsquerdo)
        throw Exception("Tipo Área informado inválido. Verifique!");
}

N_CLASSE(TnMobDMIMOVELMETRAGEM);

}
