/*
 * Pins down how the control of assessed periods answers for dates, ranges, taxes and
 * establishments, with each test filling PERIODOAPURADOFIS itself. ProcurarApuracao keeps its
 * answers in memory while the range lookups follow the table, which matters to a test that changes
 * rows directly. A user who isn't bound by the periods is told that there are none, and the period
 * is marked instead.
 */
#include "nLivrosDeTeste.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nFisDMControleApuracao_U.h"

using namespace nFisDMControleApuracao_U;

namespace {

using AssessedPeriods = Livros;

TEST_F(AssessedPeriods, BothEndsAreInsideAndAnswersAreKept)
{
    Apurado(1, 1);
    auto &controle = ControleApuracao();
    // With true the question is whether the date lies in a period, with false whether one begins
    // after it: the day before Inicio gives false and true, the day after Fim gives false twice.
    for (const auto &[data, dentro, antes] :
         {std::tuple{Inicio - 1, false, true}, {Inicio, true, false}, {Fim, true, false}, {Fim + 1, false, false}}) {
        EXPECT_EQ(controle.ProcurarApuracao(1, 1, 1, data, true), dentro);
        EXPECT_EQ(controle.ProcurarApuracao(1, 1, 1, data, false), antes);
    }
    EXPECT_FALSE(controle.ProcurarApuracao(1, 2, 1, Dia, true));
    // Deleting the rows directly leaves the kept answer standing. LimparApuracaoBD then finds
    // nothing to delete, but makes the control forget it.
    Executar("delete from PERIODOAPURADOFIS");
    EXPECT_TRUE(controle.ProcurarApuracao(1, 1, 1, Fim, true));
    EXPECT_EQ(controle.LimparApuracaoBD(1, 1, 1, Inicio, Fim, nprMensal), 0);
    EXPECT_FALSE(controle.ProcurarApuracao(1, 1, 1, Fim, true));
}

TEST_F(AssessedPeriods, WhoIsNotBoundMarksThemInstead)
{
    Apurado(1, 1);
    Apurado(1, 1, Fim + 1, Fim + 30);
    Apurado(1, 2);
    nDMControleUsuario_U::ControleUsuario().SetValidarPeriodoApurado(false);
    const QString marcas = "select ATUALIZADO from PERIODOAPURADOFIS order by TIPOIMPOSTO, DATAINICIAL";
    // The marks are read by tax and start. The first call sets the period around Dia to 0, the
    // second the later one of the same tax; tax 2 keeps its 1.
    EXPECT_FALSE(ControleApuracao().ProcurarApuracao(1, 1, 1, Dia, true));
    EXPECT_EQ(Linhas(marcas), "0; 1; 1");
    EXPECT_FALSE(ControleApuracao().ProcurarApuracao(1, 1, 1, Dia, false));
    EXPECT_EQ(Linhas(marcas), "0; 0; 1");
    EXPECT_FALSE(ControleApuracao().TemAlgumaApuracao(1, 1, Inicio, Fim));
    EXPECT_TRUE(ControleApuracao().TemApuracaoIntervalo(1, 1, 2, Inicio, Fim));
}

TEST_F(AssessedPeriods, ABranchSeesTheCompanysTaxes)
{
    // Establishment 2 asks. Tax 30 of establishment 1 counts for it but tax 1 of establishment 1
    // doesn't, and its own tax 30 shows only in TemAlgumaApuracaoTodas.
    for (const auto &[estab, imposto, alguma, todas] :
         {std::tuple{1, 30, true, true}, {2, 30, false, true}, {1, 32, false, true}, {1, 1, false, false}, {2, 1, true, true}}) {
        Executar("delete from PERIODOAPURADOFIS");
        Apurado(estab, imposto);
        EXPECT_EQ(ControleApuracao().TemAlgumaApuracao(1, 2, Inicio, Fim), alguma) << estab << ' ' << imposto;
        EXPECT_EQ(ControleApuracao().TemAlgumaApuracaoTodas(1, 2, Inicio, Fim), todas) << estab << ' ' << imposto;
        EXPECT_EQ(ControleApuracao().TemAlgumaApuracao(1, 2, Dia, Fim), alguma) << "begun before";
        EXPECT_FALSE(ControleApuracao().TemAlgumaApuracao(1, 2, Fim + 1, Fim + 30));
    }
}

TEST_F(AssessedPeriods, AnOverlapIsNamed)
{
    Apurado(1, 1);
    QString periodo;
    EXPECT_TRUE(ControleApuracao().ProcurarApuracaoPeriodoLivre(1, 1, 0, Dia, Fim + 5, periodo));
    EXPECT_EQ(periodo, QString("01/03/2024 à 31/03/2024"));
    // Exactly the same period is no overlap, and the text left by the former call is emptied.
    EXPECT_FALSE(ControleApuracao().ProcurarApuracaoPeriodoLivre(1, 1, 0, Inicio, Fim, periodo));
    EXPECT_EQ(periodo, "");
}

TEST_F(AssessedPeriods, APeriodWithTotalsIsNotDeleted)
{
    // The totals are dated within the first period only, so that one has to survive a deletion
    // whose range covers both.
    for (const auto &[imposto, totais, data] :
         {std::tuple{17, "LCTOBEMCREDITO", "DATAAPURACAO"}, {13, "TOTALSUBTRIBUT", "DATAINICIAL"}, {77, "TOTALDIFALFCP", "DATAINICIAL"}}) {
        Apurado(1, imposto);
        Apurado(1, imposto, Fim + 1, Fim + 30);
        Linha(totais, QString("CODIGOESTAB, ") + data, {1, Dia});
        EXPECT_EQ(ControleApuracao().LimparApuracaoBD(1, 1, imposto, Inicio, Fim + 30, nprMensal), 1);
        EXPECT_TRUE(ControleApuracao().TemApuracaoIntervalo(1, 1, imposto, Inicio, Fim));
    }
}

}
