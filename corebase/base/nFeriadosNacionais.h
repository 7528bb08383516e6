#pragma once
#include <cstdint>

/// Whether a table of holidays has the national ones of a year, or at least some of them: whoever took one out meant it.
bool TemFeriadosNacionais(int64_t tabela, int ano);
/// Adds the national holidays of a year, and those that move with Easter. A day that the table has already keeps its name.
void IncluirFeriadosNacionais(int64_t tabela, int ano);
