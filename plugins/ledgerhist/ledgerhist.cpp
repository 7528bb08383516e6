#include "nClasses.h"

/// Standard histories of accounting entries.
N_PACOTE(ledgerhist)
{
    pacote.Dicionario("historicos.toml");
    pacote.Declaracoes();
}
