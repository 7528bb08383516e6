/*
 * Holds the check in force for the whole program, with a static fallback that accepts everything.
 */
#include "nAlteracaoRetificacao.h"

static TAlteracaoRetificacao *instalada = nullptr;

TAlteracaoRetificacao &AlteracaoRetificacao()
{
    static TAlteracaoRetificacao aceitaTudo;
    return instalada ? *instalada : aceitaTudo;
}

void SetAlteracaoRetificacao(TAlteracaoRetificacao *outra) { instalada = outra; }
