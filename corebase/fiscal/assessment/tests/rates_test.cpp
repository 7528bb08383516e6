/*
 * Checks the figures the tax assessment is computed from: Simples rates by annex, date and
 * revenue, rural production rates, assessment formulas, the regimes in force and the shares of
 * credits. The first tests call the rate classes and the formula evaluator directly, with datasets
 * built in memory. Those on the Livros fixture write rows to the test database and then ask the
 * repositories about a day or a period. Expected values are literal, so a change in a rate table
 * or in rounding shows up as a failing number.
 */
#include "nLivrosDeTeste.h"
#include "nFisAquisicaoProducaoRuralAliquotas_U.h"
#include "nFisProporcaoCredito_U.h"
#include "nFisProporcaoCreditoRepositorio_U.h"
#include "nFisRegraCalculoApuracao_U.h"
#include "nFisRepositorioImpOptante_U.h"
#include "nFisSSimplesFederalFaixasAliqAnexo_U.h"

using namespace nFisSSimplesFederalFaixasAliqAnexo_U;
using namespace nFisProporcaoCreditoModelo_U;

namespace {

// Builds the annex table in force on 1 June of the year and returns the bracket the revenue falls
// in. The factor and, for tables derived from the 2018 base, the accumulated revenue are set
// before GerarFaixas, so that they are there when the brackets are made. Other tables meet the
// revenue only in EnquadrarFaixa.
std::shared_ptr<TnFaixa> Faixa(int anexo, int ano, double receita, double fatorR = 0)
{
    const auto tabela = TnFaixasAliquotaAnexoFabrica::CriarAnexo(anexo, EncodeDate(ano, 6, 1));
    tabela->ValorFatorR = fatorR;
    if (auto *nova = dynamic_cast<TnFaixasAliquotaAnexoBase2018 *>(tabela.get()))
        nova->TotalReceitaAcumulada = receita;
    tabela->GerarFaixas();
    return tabela->EnquadrarFaixa(receita);
}

TEST(Simples, RatesByAnnexYearAndRevenue)
{
    // The revenues sit on the edges of brackets. 180,000.00000000003 is the next double after
    // 180,000 and must still get the first rate, while 180,000.005 lies between two brackets and
    // gets zeros. At 3,600,000 the ISS stops at 5. For 5,000,000 the rate is that of a 4,800,000
    // ceiling: 19 less 378,000 / 4,800,000, that is 19 - 7.875 = 11.125. In annex 6 a factor of
    // 0.28 makes Outros 63% of what the ISS leaves: 0.63 * (16.93 - 2) = 9.4059.
    const struct {
        int Anexo, Ano;
        double Receita, FatorR, Total, ICMS, ISS, Outros;
    } casos[] = {
        {1, 2018, 300'000, 0, 5.32, 1.8088, 0, 0},  {1, 2018, 180'000.00000000003, 0, 4, 1.36, 0, 0},
        {1, 2018, 180'000.005, 0, 0, 0, 0, 0},      {3, 2024, 3'600'000, 0, 17.51, 0, 5, 0},
        {1, 2024, 5'000'000, 0, 11.125, 0, 0, 0},   {1, 2012, 3'600'000.01, 0, 13.94, 4.74, 0, 0},
        {1, 2011, 120'000.01, 0, 5.47, 1.86, 0, 0}, {5, 2012, 1, 0.12, 17.70, 0, 2, 15.70},
        {5, 2012, 1, 0.404, 10, 0, 2, 8},           {5, 2008, 2'400'000, 0.45, 22.45, 3.95, 5, 13.5},
        {6, 2015, 1, 0.28, 16.93, 0, 2, 9.4059},    {6, 2015, 1, 0, 16.93, 0, 2, 0},
    };
    for (const auto &caso : casos) {
        // The pointer difference is the index of the row, which a failure then prints.
        SCOPED_TRACE(&caso - casos);
        const auto faixa = Faixa(caso.Anexo, caso.Ano, caso.Receita, caso.FatorR);
        EXPECT_NEAR(faixa->AliqTotal, caso.Total, 1e-9);
        EXPECT_NEAR(faixa->AliqICMS, caso.ICMS, 1e-9);
        EXPECT_NEAR(faixa->AliqISS, caso.ISS, 1e-9);
        EXPECT_NEAR(faixa->AliqOUTROS, caso.Outros, 1e-9);
    }
}

TEST(Simples, EveryRateIsTheSumOfItsTaxes)
{
    using namespace nFisSSimplesFederalFaixa_U;
    // The years go through different generations of the tables. Annex 6 is left out of the loop,
    // so its sums aren't checked here.
    for (const int ano : {2008, 2011, 2017, 2024})
        for (int anexo = 1; anexo <= 5; ++anexo) {
            const auto tabela = TnFaixasAliquotaAnexoFabrica::CriarAnexo(anexo, EncodeDate(ano, 6, 1));
            tabela->GerarFaixas();
            for (const auto &faixa : tabela->LstFaixas) {
                // The two kinds of bracket store their taxes differently. A TnFaixa2018 holds
                // percentages of the rate, which must make 100, while the others hold rates, which
                // must make the total.
                const auto *nova = dynamic_cast<TnFaixa2018 *>(faixa.get());
                double soma = 0;
                // Relies on the enumerators from TnAliqIRPJ to TnAliqISS being consecutive. A tax
                // declared outside that span would be left out of the sum.
                for (int imposto = TnAliqIRPJ; imposto <= TnAliqISS; ++imposto)
                    soma +=
                        nova ? nova->PegarPercentualReparticao(TnAliqImposto(imposto)) : faixa->GetValorAliquota(TnAliqImposto(imposto));
                if (nova && faixa->TipoDescricao == tdAcima)
                    continue;
                // The total of annex II is that of goods, beside which it lists the ISS.
                const double total = nova ? 100 : faixa->AliqTotal + (anexo == 2 && faixa->TipoDescricao != tdAcima ? faixa->AliqISS : 0);
                EXPECT_NEAR(soma, total, 1e-6) << ano << " annex " << anexo << " bracket " << faixa->NumeroFaixa;
            }
        }
}

TEST(RuralProduction, AProducerOnThePayrollOwesSENAROnly)
{
    using R = nFisAquisicaoProducaoRuralAliquotas_U::TnFisAquisicaoProducaoRuralAliquotas;
    // Only the first row names its tuple type, which the braced rows after it take over. The
    // comparison is exact, so the function has to return the very double of the literal, not a sum
    // that comes close to it. With indicator 3, going from option 1 to option 2 lowers the rate
    // from 2.05 to 0.25.
    for (const auto &[opcao, indicador, total] : {std::tuple{1, 3, 2.05}, {2, 3, 0.25}, {1, 1, 1.5}, {1, 7, 0.2}, {1, 8, 0.0}, {1, 0, 0.0}})
        EXPECT_EQ(R::GetAliquotaFunrural(opcao, indicador), total);
}

TEST(Formulas, ReadLinesOfThisAndEarlierPeriods)
{
    const TDateTime marco = EncodeDate(2024, 3, 1);
    TnClientDataSet atuais, anteriores;
    for (TnClientDataSet *linhas : {&atuais, &anteriores}) {
        linhas->FieldDefs = {{"INDCLASSIF", ftInteger},
                             {"ORDEM", ftInteger},
                             {"CODIGOOPERACAOFIS", ftInteger},
                             {"DATATOTAL", ftDate},
                             {"VALORTOTAL", ftFloat}};
        linhas->CreateDataSet();
    }
    // 2024 is a leap year, so 29 days before 1 March is 1 February and 60 days before is 1
    // January.
    anteriores.AppendRecord({1, 1, 7, marco - 29, 100});
    anteriores.AppendRecord({1, 2, 8, marco - 60, 1000});
    nFisRegraCalculoApuracaoECF_U::TnFisRegraCalculoApuracaoECF regra;
    regra.SetcdsApuracao(atuais);
    regra.SetcdsApuracaoAnt(anteriores);
    regra.SetVariavelRegra("PERIODO_ATUAL", marco);
    // Called when a formula needs a line that may not be assessed yet. The test for an empty
    // dataset keeps a second call from adding the -5 twice.
    regra.OnVerifApurarRecursiva = [&](int, int, int) {
        if (atuais.IsEmpty())
            atuais.AppendRecord({1, 2, 8, marco, -5});
    };
    // Validating must not assess anything: had it run the callback, the current dataset would have
    // a row.
    EXPECT_TRUE(regra.ValidarFormulaApuracao("apurOPER(1, 2)"));
    EXPECT_TRUE(atuais.IsEmpty());
    // Takes orders 1 to 2 from 1 February to 1 March: 100 - 5 = 95. The 1000 of 1 January is too
    // early.
    EXPECT_EQ(regra.ExecutarFormulaApuracao("apurSOMA(1, 1, 2, PERIODO_ATUAL() - 29, PERIODO_ATUAL())"), 95);
    // The 1000 of 1 January and the -5 of March make 995, so refSAT(1) adds nothing here.
    EXPECT_EQ(regra.ExecutarFormulaApuracao("apurOPERCODIGO(1, 2, 8, PERIODO_ATUAL() - 60) + apurSOMA(1, 2, 2) + refSAT(1)"), 995);
}

using Options = Livros;

TEST_F(Options, EveryTableLoadsAndTheRegimesInForceAreNamed)
{
    using R = nFisRepositorioImpOptante_U::TnFisRepositorioImpOptante;
    Linha("OPCAOICMSSC", "CODIGOESTAB, DATAICMSSC, APURAICMSSC, REGIMEAPURACAO, PORTEEMPRESA", {1, Inicio, "1", 1, 2});
    Linha("OPCAOSSIMPLESFEDERAL", "DATASSIMPLESFEDERAL, APURASSIMPLESFEDERAL, TIPOEMPRESA", {Inicio, "1", 1});
    nFisRepositorioImpOptante_U::TMapOpcaoImposto mapa;
    // These loaders share one signature and can go through a single loop. Those for ECF, EFD and
    // ICMS take a further argument and are called apart.
    for (const auto carregar :
         {R::CarregarOpcaoIPI, R::CarregarOpcaoISSQN, R::CarregarOpcaoSimplesFederal, R::CarregarOpcaoSimplesNacional,
          R::CarregarOpcaoLucroPresumido, R::CarregarOpcaoLucroRealPisCofins, R::CarregarOpcaoLalur, R::CarregarOpcaoContribPatronal}) {
        R::TnCursor cursor;
        carregar(cursor, mapa, {1, Dia});
        // The comparison serves as the expected count: 1 for Simples Nacional, the only one of
        // these with a row, and 0 for the rest, whose queries must still open.
        EXPECT_EQ(cursor->RecordCount(), carregar == R::CarregarOpcaoSimplesNacional);
    }
    R::TnCursor ecf, efd;
    R::CarregarOpcaoECF(ecf, mapa, {1, Dia}, 5);
    R::CarregarOpcaoEFD(efd, mapa, {1, Dia}, 1);
    // An empty state finds the one that has an option. The map is reused from round to round, so
    // "AC" also proves that the "SC" of the round before doesn't linger in it.
    for (const QString sigla : {"", "SC", "AC"}) {
        R::TnCursor cursor;
        R::CarregarOpcaoICMS(cursor, mapa, {1, Inicio}, sigla);
        EXPECT_EQ(mapa.ESTADO.AsString().trimmed(), sigla == "AC" ? "" : "SC");
    }
    EXPECT_EQ(R::GetOpcoesEmpresa(1, Dia)->FieldByName("DESCRICAO").AsString(), "Simples Nacional (ME)");
    EXPECT_EQ(R::GetOpcoesFilial(1, 1, Dia)->FieldByName("DESCRICAO").AsString(), "ICMS/SC (Simples (Desativado em 01/07/2007))");
    // On the day before the options start there is no regime yet.
    EXPECT_TRUE(R::GetOpcoesFilial(1, 1, Inicio - 1)->IsEmpty());
    EXPECT_EQ(R::GetEnquadramento(1, 1, 2, "ac"), "Simples (Desativado em 01/07/2007)");
    // A row that doesn't adopt ends the regime.
    Linha("OPCAOSSIMPLESFEDERAL", "DATASSIMPLESFEDERAL, APURASSIMPLESFEDERAL, TIPOEMPRESA", {Dia, "0", 1});
    Linha("OPCAOISSQN", "CODIGOESTAB, DATAISSQN, APURAISSQN", {1, Dia, "0"});
    EXPECT_TRUE(R::GetOpcoesEmpresa(1, Dia)->IsEmpty());
    // The ISSQN row says "0" and isn't counted, which leaves the ICMS one.
    EXPECT_EQ(R::GetOpcoesFilial(1, 1, Dia)->RecordCount(), 1);
}

TEST_F(Options, CreditsAreSharedByRevenue)
{
    Executar("update or insert into TABELASPEDGRUPO values ('4.3.05', 'Contribuição')");
    Documento("SAI", 1);
    Documento("SAI", 2);
    // Document 2 is cancelled. Its rows of 9000 would upset the shares if they were read.
    Executar("update LCTOFISSAI set CDMODELO = '55', CANCELADA = iif(CHAVELCTOFISSAI = 2, '1', '0')");
    // The revenue doubles as SEQ, which keeps the two rows of each document apart.
    for (const auto &[debito, receita] : {std::pair{"4.3.05.01", 600}, {"4.3.05.51", 400}}) {
        Filha("SAI", "PISCOFINS", 2, "SEQ, CODIGOESTAB, DATALCTOFIS, CDSITUATRIBUTPIS, TIPODEBITOPIS, RECEITAPISCOFINS",
              {receita, 1, Dia, 1, "4.3.05.51", 9000});
        Executar("update or insert into TABELASPED values (?, 'Básica', '4.3.05', 3, 1)", {debito});
        Filha("SAI", "PISCOFINS", 1, "SEQ, CODIGOESTAB, DATALCTOFIS, CDSITUATRIBUTPIS, TIPODEBITOPIS, RECEITAPISCOFINS",
              {receita, 1, Dia, 1, debito, receita});
    }
    nFisProporcaoCredito_U::TnFisProporcaoCreditos creditos;
    creditos.ProporcaoCreditoParans = {.CodigoEmpresa = 1, .DataInicial = Inicio, .DataFinal = Fim, .ProporcaoRecCum = 2};
    creditos.ExecutarProporcaoCreditos();
    EXPECT_EQ(creditos.GetValorCreditoCst(50, TcCstPercNaoCumulativo), 100);
    EXPECT_EQ(creditos.GetValorCreditoCst(53, TcCstPercNaoCumulativo), 60);
    EXPECT_EQ(creditos.GetValorCreditoCst(63, TcCstPercCumulativo), 40);
    std::unique_ptr<TnClientDataSet> comICMS; // the CFOP isn't known
    nFisProporcaoCreditoRepositorio_U::TnFisPropCreditoRepositorio::CarregarReceitaModelo(comICMS, creditos.ProporcaoCreditoParans,
                                                                                          nUtilOpcaoEFD_U::reeReceitasIncidentesICMS);
    EXPECT_TRUE(comICMS->IsEmpty());

    // Stored revenue is weighed by amount: 300 / (300 + 100) = 75%. Averaging the stored
    // percentages, both 100, would give 50. The rows lie on the first and last days, so both ends
    // of the period must count.
    Linha("EFDRECEITACST", "CODIGOESTAB, DATATOTAL, CDSITUATRIBUT, NAOCUMULATIVO, PERCNAOCUMULATIVO", {1, Inicio, 50, 300, 100});
    Linha("EFDRECEITACST", "CODIGOESTAB, DATATOTAL, CDSITUATRIBUT, CUMULATIVO, PERCCUMULATIVO", {1, Fim, 50, 100, 100});
    creditos.CarregarProporcaoCreditos();
    EXPECT_EQ(creditos.GetValorCreditoCst(50, TcCstPercNaoCumulativo), 75);
}

}
