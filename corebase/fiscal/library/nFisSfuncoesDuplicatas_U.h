#pragma once
#include "nDateTime.h"

// The duplicates of a fiscal entry: what is to be paid for a purchase ("entrada") or received for a sale.
namespace nFisSfuncoes_U {

/// What the origin keys of all instalments of a duplicate begin with. The arguments are those of PegarChaveOrigemDup.
QString InicioChaveOrigemDup(const QString &origem, int64_t chaveDuplicata, int64_t estab, int64_t pessoa);

/// Whether what has this origin key may be deleted, or with "like" all whose keys begin so: where it is posted, the person is
/// asked. Raises when the user may not touch the accounts of that day.
bool ValidarExclusaoDuplicParcPgto(int64_t empresa, int64_t estab, TDateTime data, const QString &chaveOrigem, bool like);
/// The same for a payment or, with "like", for an instalment (seq 0) or the whole duplicate (instalment "00").
bool ValidarExclusaoDuplicParcPgto(int64_t empresa, int64_t estab, TDateTime data, const QString &origem, int64_t chaveDuplicata,
                                   const QString &parcela, int64_t seq, int64_t pessoa, bool like);

/// Answers how many.
int64_t ExcluirDuplicatasLcto(int64_t empresa, int64_t chaveLctoFis, bool entrada);
/// Whether anything of them was paid or discounted.
bool VerificarPgtosDuplicLcto(int64_t empresa, int64_t chaveLctoFis, bool entrada);
/// The taxes withheld from the entry. Those of a purchase are also found by its invoice, when none name the entry.
double GetValorRetidoDeducaoDuplicata(int64_t empresa, int64_t chaveLctoFis, bool entrada, bool semIRRF = false);

}
