#include "nClasses.h"

/// Currencies, indexes and their quotations.
N_PACOTE(currencies)
{
    pacote.Dicionario("moedas.toml");
    pacote.Declaracoes();
}
