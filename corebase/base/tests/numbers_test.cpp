/*
 * Checks on a test database that entry keys and transaction numbers run separately for each
 * company.
 */
#include "nNumerosLctoCtb.h"
#include "nBancoDeTeste.h"
#include <set>

using NumerosLctoCtb = BancoDeTeste;

TEST_F(NumerosLctoCtb, AccountingEntriesAndTransactionsAreNumberedByCompany)
{
    // Takes ten keys, 1 to 10, so the next call gives 11.
    EXPECT_EQ(ProximaChaveLctoCtb(1, 10), 1);
    EXPECT_EQ(ProximaChaveLctoCtb(1), 11);
    EXPECT_EQ(ProximaChaveLctoCtb(2), 1);
    EXPECT_EQ(PegarProximaTransacao(1), 1);
    EXPECT_EQ(PegarProximaTransacao(1, 20), 20);
    // A requested number below the counter is given, but doesn't set it back: the next one is 21.
    EXPECT_EQ(PegarProximaTransacao(1, 7), 7);
    EXPECT_EQ(PegarProximaTransacao(1), 21);

    TnControleTransacao transacoes;
    transacoes.CodigoEmpresa = 1;
    std::set<int64_t> dadas;
    for (int i = 0; i < 100; ++i)
        dadas.insert(transacoes.PegarProximo());
    EXPECT_EQ(dadas.size(), 100u);
    EXPECT_EQ(*dadas.begin(), 22);
    // The argument 3 keeps its number until ZerarCache, after which it gets a new one.
    const int64_t real = transacoes.Pegar(3);
    EXPECT_EQ(transacoes.Pegar(3), real);
    EXPECT_FALSE(dadas.contains(real));
    transacoes.ZerarCache();
    EXPECT_NE(transacoes.Pegar(3), real);
    transacoes.CodigoEmpresa = 2;
    EXPECT_EQ(transacoes.PegarProximo(), 1);
}
