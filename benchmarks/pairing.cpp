// Pairs 10,000 and 20,000 single-sided entries, with keys of their own and all with one key and account.
// Links: corebase_books
#include "medir.h"
#include "nContabilizacao.h"

using namespace nContabilizacao;

namespace {

// Times GerarPartidasDobradas on a group whose first half debits and second half credits, then
// hands Razao the times for 20,000 and 10,000 entries with the factor 2.1. The group is filled
// before Medir, so only the pairing is timed.
double Parear(const char *passo, int quantos, bool iguais)
{
    TGrupoLancamento grupo;
    for (int i = 0; i < quantos; ++i) {
        TLancamentoBase &lancamento = grupo.AddLancamento();
        (i < quantos / 2 ? lancamento.ContaCtbDebito : lancamento.ContaCtbCredito) = iguais || i < quantos / 2 ? 10 : 20;
        // With 10,000 distinct entries, i = 3 and i = 5,003 both get 4, so a debit finds exactly
        // one credit of its value.
        lancamento.Valor = iguais ? 100 : 1 + i % (quantos / 2);
    }
    return Medir(passo, [&] { grupo.GerarPartidasDobradas(); });
}

}

int main()
{
    for (const bool iguais : {false, true}) {
        const double metade = Melhor([&] { return Parear("pair 10000 entries", 10'000, iguais); });
        const double todos = Melhor([&] { return Parear("pair 20000 entries", 20'000, iguais); });
        Razao(iguais ? "twice as many, on one account" : "twice as many", todos, metade, 2.1);
    }
}
