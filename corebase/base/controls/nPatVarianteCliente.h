#pragma once
#include "nDMPersonalizacao.h"
#include "nPrograma.h"
#include "nUtilInclusao.h"

namespace nPatSfuncoes_U {

/// The installation is one of the customer that has its own fixed-asset accounting, and reviews its revenue by hand.
inline bool EhCalvessa()
{
    const TnInclusao codigos(CriarINIProduto().Ler("Personalizacao", "CodigosCalvessa"));
    return (!codigos.Vazia() && codigos.Tem(nDMPersonalizacao.GetPersoCodigo())) || nConfig.Ligado("Calvessa");
}

}
