#pragma once
#include "nDateTime.h"
#include "nFprEntidadeListaMensagem.h"
#include "nFprTipos.h"

/// Turns stored settlements and incoming invoices into entries of FPRLCTOCTB, inside the caller's transaction.
///
/// A financial account is posted to the accounting account that the person of the line has for it (PESSOAGRUPO), else to its
/// own (FPRCONTA.CONTACTB), else to that of the same code. An invoice debits its account and credits the supplier's, which its
/// payments debit again; where the supplier has none, only the payments are posted, to the account of the invoice.
namespace nFprContabilizar {

struct TnOrigem {
    int64_t CodigoEscrit = 0;
    nFprTipos::TnGerarContabilizacao Tipo = nFprTipos::gcMovimentacao; ///< any of the three kinds of settlement finds all of them
    int64_t Codigo = 0;
    TDateTime Data = {}; ///< of an invoice's entries; empty: the day on which it came in
};

/// Why the record can't be posted; empty when it can.
QString Impedimento(const TnOrigem &origem);
/// Writes the entries of a record that has none yet, and answers what is amiss with them.
nFprEntidadeListaMensagem::TnListaMensagens Gerar(const TnOrigem &origem);
/// The keys of its entries.
std::vector<int64_t> Chaves(const TnOrigem &origem);
/// Deletes entries with their splits and links.
void Limpar(int64_t codigoEscrit, const std::vector<int64_t> &chaves);
inline void Limpar(const TnOrigem &origem) { Limpar(origem.CodigoEscrit, Chaves(origem)); }

}
