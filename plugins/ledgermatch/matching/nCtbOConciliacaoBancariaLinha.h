#pragma once
#include "nCtbOConciliacaoBancaria_U.h"

namespace nCtbOConciliacaoBancaria_U {

TRecLctoBancario LinhaDe(const TClientDataSetLctosBancariosMap &linha);
TRecLctoBancario LinhaDe(const TCurLctosBancariosMap &linha);
/// Adds the change of a stored line; the values are those of the assignment.
void AlterarLinha(TBlockCommand &bloco, const TRecLctoBancario &linha, const QString &atribuicao, VariantList valores = {});
/// Adds what every reconciliation writes: the link, the line's flag, and the mark on the bank's side of the entry.
void Vincular(TBlockCommand &bloco, const TRecLctoBancario &linha, int64_t chave, bool debito);

}
