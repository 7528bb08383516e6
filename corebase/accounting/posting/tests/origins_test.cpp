/*
 * Follows amounts from an origin into the manager's group of entries and on to a destination that
 * stores them, previews them or exports them to a file. The origin adds one entry for each
 * prepared debit, and the manager keeps the group between runs unless a test clears it. Origin,
 * parameters and destination reach the manager as plain pointers, so they must outlive each Gerar.
 * The last test covers the payroll container on its own, without manager or database.
 */
#include "DadosContabiliza.h"
#include "nCadastrosDeTeste.h"
#include "nDMPowerParam.h"
#include "nDestinoContab_U.h"
#include "nUtilArquivo.h"
#include <gmock/gmock.h>

using namespace DadosContabiliza;
using namespace nContabilizacao_U;
using namespace nDestinoContab_U;
using nFprLancamento::TnFprLancamento;
using testing::ElementsAre;

namespace {

struct TnOrigem : TnOrigemContab {
    std::vector<std::pair<int64_t, double>> Debitos;
    void Gerar() override
    {
        TnOrigemContab::Gerar();
        CodigoEscrit = CodigoEmpresa = CodigoEstab = 1;
        DataLctoCtb = EncodeDate(2024, 2, 10);
        for (const auto &debito : Debitos) {
            // Unpacks account and amount into the origin's fields. What the test set beforehand,
            // such as ContaCtbCred, applies to each debit alike.
            std::tie(ContaCtbDeb, ValorLctoCtb) = debito;
            Adicionar();
        }
    }
};

class Origins : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        for (const char *nome : {"pGrupoLcto", "pGravarManual", "pCaminhoArquivo"})
            params.AddParam(nome);
        gerente.Origem = &origem;
        gerente.npqPowerParam = &params;
    }
    TnFprLancamento &Lancamento(size_t posicao)
    {
        // A wrong position throws from at() and a wrong type throws std::bad_cast, so the test
        // fails instead of reading foreign memory.
        return dynamic_cast<TnFprLancamento &>(*gerente.GrupoLancamento().Lancamentos.at(posicao));
    }
    std::vector<double> Partes(size_t posicao)
    {
        std::vector<double> valores;
        for (const auto &parte : Lancamento(posicao).Gerenciais)
            valores.push_back(parte->Valor * parte->Natureza);
        return valores;
    }
    // Declared before gerente, which points to both, so they are destroyed after it.
    TnpqPowerParam params;
    TnOrigem origem;
    TnGerente gerente;
};

}

TEST_F(Origins, ARepeatedPostingRaisesTheEntryBeforeItAndItsSplits)
{
    params.Param("pGravarManual") = 1;
    origem.ContaCtbCred = 20;
    origem.CfgRateioCentroCusto = {{1, 5, 33.33}, {1, 7, 33.33}, {1, 9, 33.34}};
    // The second debit repeats the accounts of the first and raises it to 110. The fourth repeats
    // them as well, but the entry without a debit account stands between, so it stays separate and
    // three entries remain.
    origem.Debitos = {{10, 10}, {10, 100}, {0, 10}, {10, 1}};
    origem.NumeroDcto = "77";
    origem.CodigoCabecalho = 3;
    gerente.Gerar();
    EXPECT_EQ(std::any_cast<TnGrupoPtr>(params.Param("pGrupoLcto").Objeto())->Lancamentos.size(), 3u);
    EXPECT_EQ(Lancamento(0).Valor, 110);
    // 10 splits into 3.33, 3.33 and 3.34, and 100 into 33.33, 33.33 and 33.34; the sums are these
    // three, and they add up to 110 exactly.
    EXPECT_THAT(Partes(0), ElementsAre(36.66, 36.66, 36.68));
    EXPECT_THAT(Partes(1), ElementsAre(-3.33, -3.33, -3.34));
    // "0" for the absent debit, "1" for the credit, then the document number "77".
    EXPECT_EQ(Lancamento(1).LctoConcDeb + Lancamento(1).LctoConcCred + Lancamento(1).NumeroDcto, "0177");
    EXPECT_EQ(Lancamento(1).CodigoCabecalho, 0);
    Executar("update OPCAOSISTEMA set CONCILIACAOCTBAUTO = '0'");
    gerente.Gerar();
    EXPECT_FALSE(origem.ConciliarLctoCtb);
}

TEST_F(Origins, TwoPersonsStayApartWhileTheirAccountIsMissing)
{
    params.Param("pGravarManual") = 1;
    origem.BuscarReservaConta = true;
    origem.Debitos = {{0, 10}};
    // The group is not cleared between these runs: the second 10 joins the first for the same
    // person and makes 20, while the other person opens a new entry.
    for (const char *pessoa : {"529.982.247-25", "529.982.247-25", "111.444.777-35"}) {
        origem.InscrFederal = pessoa;
        gerente.Gerar();
    }
    EXPECT_EQ(gerente.GrupoLancamento().Lancamentos.size(), 2u);
    EXPECT_EQ(Lancamento(0).Valor, 20);
}

TEST_F(Origins, EachDestinationWritesAndTellsInItsOwnWay)
{
    CriarEscritorio();
    CriarEmpresa();
    const QTemporaryDir pasta;
    const QString arquivo = pasta.filePath("a.txt");
    TnListaMensagem mensagens;
    // The destination is a temporary that ends with the calling expression, and the manager keeps
    // only its address, so each call sets it anew. The group is cleared because a repeated posting
    // would raise the entry left by the previous call.
    const auto gerar = [&](TnDestinoContabComMensagem &&destino) {
        mensagens.Clear();
        destino.Mensagem = &mensagens;
        gerente.Destino = &destino;
        gerente.GrupoLancamento().Lancamentos.clear();
        gerente.Gerar();
        return mensagens.Texto().trimmed();
    };
    EXPECT_EQ(gerar(TnDestinoContabImport()), "Nenhum lançamento Gerado!");
    origem.Debitos = {{10, 5}};
    EXPECT_EQ(gerar(TnDestinoContabIntegra()), "Contabilizado com sucesso!");
    EXPECT_EQ(gerar(TnDestinoContabPrevia()), "");
    EXPECT_EQ(Valor("select count(*) from FPRLCTOCTB"), 2);
    // No path has been given yet, so the export throws and leaves no message behind.
    EXPECT_THROW(gerar(TnDestinoContabImport()), Exception);
    EXPECT_TRUE(mensagens.IsEmpty());
    params.Param("pCaminhoArquivo") = arquivo;
    EXPECT_TRUE(gerar(TnDestinoContabImport()).endsWith(arquivo));
    EXPECT_TRUE(LerArquivo(arquivo).startsWith("1, 10022024, 10, 0, 5.00"));
}

TEST(PayrollData, EntriesGatherUnderTheirKeysAndSplitsKnowTheirSide)
{
    TContabiliza folha;
    EXPECT_EQ(folha.Add({.Chave = "a", .ValorLcto = 1}), -1);
    EXPECT_EQ(folha.AddOrUpdate({.Chave = "abc", .ContaDebito = 1, .ValorLcto = 10}), 0);
    // Keys match regardless of case. The amount grows to 15 while the account of the first entry,
    // 1, is kept; an update without a value returns -1.
    EXPECT_EQ(folha.AddOrUpdate({.Chave = "ABC", .ContaDebito = 2, .ValorLcto = 5}), 0);
    EXPECT_EQ(folha.AddOrUpdate({.Chave = "ABC", .ContaDebito = 2}), -1);
    const auto lancamento = folha.ExcluirItem(0);
    EXPECT_EQ(std::tuple(folha.Count(), lancamento->ValorLcto, lancamento->ContaDebito), std::tuple(0, 15, 1));

    // The -20 opens a credit split. The 50 under the same key brings it to 30 but leaves it on the
    // credit side, and the zero for "b" adds no split.
    lancamento->AddOrUpdate(1, "a", 5, -20);
    lancamento->AddOrUpdate(1, "a", 5, 50);
    lancamento->AddOrUpdate(1, "b", 5, 0);
    EXPECT_THAT(lancamento->TiposContaCtbGer(), ElementsAre(ntContaCredito));
    // Case does count here, unlike in the entry keys above: "A" opens a second split, on the debit
    // side because its amount is positive.
    lancamento->AddOrUpdate(1, "A", 5, 1);
    EXPECT_EQ(std::tuple(lancamento->Count(), lancamento->GetLctGer(0).ValorLcto), std::tuple(2, 30));
    EXPECT_TRUE(lancamento->TemLctoGer(ntContaDebito));
}
