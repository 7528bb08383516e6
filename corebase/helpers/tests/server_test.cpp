/*
 * Checks against a test database that business dates do not follow the local clock, and that the
 * area by which costs are divided follows the form stored in the development.
 */
#include "nCadastrosDeTeste.h"
#include "nCatSfuncoes_U.h"
#include "nIncTipos.h"

using namespace nCatSfuncoes_U;

struct Servidor : BancoDeTeste {};

TEST_F(Servidor, BusinessDatesIgnoreTheWorkstationsClock)
{
    const TDateTime antes = Now();
    // The clock is moved back only while both dates are fetched. It is released before the checks
    // because the upper bound below needs the real Now().
    FixarRelogio(EncodeDateTime(2001, 2, 3, 23, 59, 0));
    const TDateTime dia = PegarDataServidor(true), momento = PegarDataServidor(false);
    FixarRelogio({});
    EXPECT_EQ(dia.Hora(), TDateTime());
    EXPECT_GE(dia, antes.Data());
    // Dates count in days, so 1.0 / 86400 allows one second of difference either way.
    EXPECT_GE(momento + 1.0 / 86400, antes);
    EXPECT_LE(momento, Now() + 1.0 / 86400);
}

TEST_F(Servidor, CostsAreDividedByTheAreaOfTheDevelopment)
{
    CriarEscritorio(1);
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, FORMARATEIO) values (1, 5, 1)");
    Executar(
        "insert into EMPREENDIMENTOESTRUTURA (CODIGOESCRIT, CODIGOEMPREEND, CODIGOESTRUTURA, CLASSIFESTRUTURA, TOTALMQUADRADO, TOTALMQUADRADOUTIL) values (1, 5, 1, '1', 800.5, 650.25)");
    // Structure 1.1 lies below structure 1 and must not be added to it: the expected area is
    // 800.5, not 880.5.
    Executar(
        "insert into EMPREENDIMENTOESTRUTURA (CODIGOESCRIT, CODIGOEMPREEND, CODIGOESTRUTURA, CLASSIFESTRUTURA, TOTALMQUADRADO, TOTALMQUADRADOUTIL) values (1, 5, 2, '1.1', 80, 65)");
    Executar("insert into OBRA (CODIGOESCRIT, CODIGOOBRA, CODIGOEMPREEND) values (1, 9, 5)");
    const std::pair<int, double> formas[] = {
        {nIncTipos::frNenhum, 0}, {nIncTipos::frMQuadrado, 800.5}, {nIncTipos::frMQuadradoUtil, 650.25}};
    for (const auto &[forma, area] : formas) {
        Executar("update EMPREENDIMENTO set FORMARATEIO = :F", {forma});
        EXPECT_EQ(nIncTipos::PegarTotalAreaRateio(1, 9), area) << forma;
    }
    EXPECT_EQ(nIncTipos::PegarTotalAreaRateio(1, 10), 0);
}
