/*
 * Checks depreciation by worked examples: the monthly charges of five methods, the days of a month
 * that an allocation takes, the splitting of allocations and the totals of charge lists. Those
 * tests build their objects in memory. The ones on the Bens fixture use database rows and product
 * settings for the kept configuration, one customer's day count and the old item tables.
 */
#include "nBensDeTeste.h"
#include "nDateUtil.h"
#include "nPatBem.h"
#include "nPatSfuncoes_U.h"
#include "nutilCFGPat_U.h"

using namespace nPatInterfaces;
using namespace nPatSfuncoes_U;
using nutilCFGPat_U::ControlePat;

namespace {

using Valores = std::vector<double>;
TDateTime D(int dia, int mes, int ano = 2020) { return EncodeDate(ano, mes, dia); }
const TAlocacao Mil{.Valor = 1000, .ValorSocietario = 1000, .DataInicial = D(1, 1), .Quantidade = 10};

Valores Meses(const TConfiguracao &configuracao, int quantos)
{
    Valores valores;
    for (int i = 0; i < quantos; ++i)
        valores.push_back(Mil.EncargoPeriodo(configuracao, IncMonth(D(1, 1), i))->Valor);
    return valores;
}

TEST(Depreciation, EachMethodGivesItsMonths)
{
    // Life is counted in months. Four of them weigh 4, 3, 2 and 1, together 10, so 1000 gives 400,
    // 300, 200 and 100; the increasing method turns the order round.
    const TDadosConfiguracao quatro{.TipoConfiguracao = 1, .DataInicial = D(1, 1), .VidaUtil = 4, .Valor = 1000};
    // A yearly 10 % of 1000 is 8.333 a month, and the odd cent is placed so that three months make
    // 25.00. The straight line has (1200 - 200) / 60 = 16.667, and three months make 50.00.
    EXPECT_EQ(Meses(TConfiguracaoFiscal({.DataInicial = D(1, 1), .PercentualEncargo = 10}), 4), (Valores{8.34, 8.33, 8.33, 8.34}));
    EXPECT_EQ(Meses(TConfiguracaoLinhaReta({.DataInicial = D(1, 1), .VidaUtil = 60, .Valor = 1200, .ValorResidual = 200}), 4),
              (Valores{16.66, 16.67, 16.67, 16.66}));
    EXPECT_EQ(Meses(TConfiguracaoSaldoDecrescente(quatro), 5), (Valores{400, 300, 200, 100, 0}));
    EXPECT_EQ(Meses(TConfiguracaoSaldoCrescente(quatro), 5), (Valores{100, 200, 300, 400, 0}));
    // A unit costs (600 - 100) / 100 = 5. January has no reading and takes the monthly 10 units,
    // February its own 25. The reading of 15 March is not on the first and leaves March at 10,
    // while April's 0 counts as a reading.
    EXPECT_EQ(Meses(TConfiguracaoUnidadeProduzida({.TipoConfiguracao = 2,
                                                   .DataInicial = D(1, 1),
                                                   .ProducaoTotal = 100,
                                                   .ProducaoMensal = 10,
                                                   .UnidadesProduzidas = {{1, D(1, 2), 25}, {1, D(15, 3), 50}, {1, D(1, 4), 0}},
                                                   .Valor = 600,
                                                   .ValorResidual = 100}),
                    4),
              (Valores{50, 125, 50, 0}));

    // One of the four months passed before January, and 500 is left. The decreasing weights are 3,
    // 2, 1 over 6, the increasing ones 2, 3, 4 over 9: 250 and 111.11 in January.
    TDadosConfiguracao usado = quatro;
    usado.DataAquisicao = D(1, 12, 2019);
    usado.EncargoAcumulado = 500;
    EXPECT_EQ(Meses(TConfiguracaoSaldoDecrescente(usado), 4), (Valores{250, 166.67, 83.33, 0}));
    EXPECT_EQ(Meses(TConfiguracaoSaldoCrescente(usado), 4), (Valores{111.11, 166.67, 222.22, 0}));
    // This life ended long before January 2020 with 500 still left, so the full four months start
    // again: 500 * 4 / 10 = 200 first.
    usado.DataAquisicao = D(1, 1, 2010);
    EXPECT_EQ(Meses(TConfiguracaoSaldoDecrescente(usado), 5), (Valores{200, 150, 100, 50, 0}));
    TDadosConfiguracao substituida = quatro;
    // A recorded end cuts the series but keeps its weights: (1000 - 200) * 4 / 10 = 320, then 240,
    // and nothing in March.
    substituida.DataFinalGravada = D(29, 2);
    substituida.ValorResidual = 200;
    EXPECT_EQ(Meses(TConfiguracaoSaldoDecrescente(substituida), 3), (Valores{320, 240, 0}));
}

TEST(Depreciation, EndsAreComputedAndNoiseIsNoAdjustment)
{
    EXPECT_EQ(TConfiguracaoFiscal({.DataInicial = D(1, 3), .PercentualEncargo = 10}).DataFinal(), D(28, 2, 2030));
    EXPECT_FALSE(TConfiguracaoFiscal({.DataInicial = D(1, 3)}).DataFinal());
    EXPECT_EQ(TConfiguracaoLinhaReta({.DataInicial = D(1, 1), .VidaUtil = 2.5}).DataFinal(), D(29, 2));
    // 0.3 / 3 is not exactly 0.1 in binary; that difference must not turn into an adjustment of
    // cents.
    const IAjuste ajuste = TConfiguracaoLinhaReta({.VidaUtil = 3, .Valor = 0.3}).GetAjuste(Mil);
    EXPECT_EQ(std::pair(ajuste->ValorAjuste, ajuste->IntervaloAjuste), std::pair(0.0, 1));
}

TEST(Depreciation, ZerosThatWouldBeDividedByAreRefused)
{
    EXPECT_THROW(TConfiguracaoSaldoDecrescente({.VidaUtil = 0.4}).CalcularValorEncargo(Mil, D(1, 1)), Exception);
    EXPECT_THROW(TConfiguracaoUnidadeProduzida({.ProducaoMensal = 5}).CalcularValorEncargo(Mil, D(1, 1)), Exception);
    EXPECT_THROW(TAlocacao{.Valor = 10}.DuplicarParaValor(5), Exception);
    EXPECT_THROW(TAlocacao{.Quantidade = 1}.DuplicarParaValor(5), Exception);
}

TEST(Allocation, TakesItsDaysOfAMonth)
{
    // A month is worth 310 / 10 = 31, so a day of May or July counts as 1. From 15 to 31 May are
    // 17 days, both ends included, and a whole June still gives 31. The recorded end on 10 July
    // leaves 10 days.
    const TConfiguracaoLinhaReta mensal31({.DataInicial = D(1, 1), .DataFinalGravada = D(10, 7), .VidaUtil = 10, .Valor = 310});
    const struct {
        TDateTime De, Ate, Mes;
        double Valor;
    } casos[] = {{D(15, 5), {}, D(1, 5), 17},      {D(15, 5), {}, D(1, 6), 31}, {D(15, 5), {}, D(1, 4), 0},
                 {D(15, 5), D(20, 5), D(1, 5), 6}, {D(15, 5), {}, D(1, 7), 10}, {D(20, 7), {}, D(1, 7), 0}};
    for (const auto &caso : casos)
        EXPECT_EQ((TAlocacao{.DataInicial = caso.De, .DataFinal = caso.Ate}.EncargoPeriodo(mensal31, caso.Mes)->Valor), caso.Valor);
}

TEST(Allocation, ItsLastMonthClosesItAndItsPartsHaveWholeUnits)
{
    // 100 / 7 * 12 is 171.4, hence 171 charges. At 5.833 a month they would stop at 997.50, so the
    // last one has to take the rest.
    const TConfiguracaoFiscal taxa({.DataInicial = D(1, 1), .PercentualEncargo = 7});
    const TEncargoList encargos = Mil.Encargos(taxa);
    EXPECT_EQ(std::pair(encargos.Count(), encargos.ValorTotal(taxa)), std::pair(171, 1000.0));

    const TAlocacao dez{.IDAlocacao = 7, .Valor = 100, .ValorSocietario = 90, .Quantidade = 10};
    // 45 and 55 of 100 would be 4.5 and 5.5 of the ten units; the halves go to the even 4 and 6.
    // ValorSocietario then follows the units, 9 for each, not the amount asked for.
    for (const auto &[valor, quantidade] : {std::pair{45, 4}, {55, 6}}) {
        const IAlocacao parte = dez.DuplicarParaValor(valor);
        EXPECT_EQ(std::tuple(parte->Quantidade, parte->ValorSocietario, parte->CodigoOrigem, parte->Status),
                  std::tuple(quantidade, 9.0 * quantidade, 7, ntsNovo));
    }
    // A lone unit cannot be divided, so it stays 1 and ValorSocietario follows the amount: 900 *
    // 400 / 1000 = 360, then 360 * 100 / 400 = 90.
    const TAlocacao uma{.Valor = 1000, .ValorSocietario = 900, .Quantidade = 1};
    const IAlocacao resto = uma.DuplicarParaValor(400);
    EXPECT_EQ(std::pair(resto->Quantidade, resto->ValorSocietario), std::pair(int64_t(1), 360.0));
    EXPECT_EQ(resto->DuplicarParaValor(100)->ValorSocietario, 90);
}

TEST(Charges, TotalsGoByBookKindAndDate)
{
    const TConfiguracaoFiscal fiscal({});
    TEncargoList lista;
    // Each kind is dated on the day of its own number. Kinds 1 and 5 add, while 3, 4 and 7
    // subtract: 100 + 20 - 10 - 30 - 5 = 75, and up to 3 April 100 - 10 = 90.
    for (const auto &[tipo, valor] : {std::pair{1, 100}, {4, 30}, {5, 20}, {3, 10}, {7, 5}, {1, 0}})
        lista.Add(Mil.NovoEncargo(fiscal, tipo, valor, D(tipo, 4), D(tipo, 4)));
    lista.Add(Mil.NovoEncargo(TConfiguracaoLinhaReta({.TipoConfiguracao = 1}), 1, 999, D(9, 4), D(9, 4)));
    EXPECT_EQ(lista.ValorTotal(fiscal), 75);
    EXPECT_EQ(lista.ValorTotal(fiscal, D(3, 4)), 90);
    EXPECT_EQ(lista.ValorTotal(fiscal, 200, {}), 0);
    // Of the charges from 2 April on, the 20 of kind 5 goes; kinds 3, 4 and 7 stay, and so does
    // the 999 of the other book.
    lista.LimparEncargosApartir(D(2, 4), fiscal, false);
    EXPECT_EQ(std::pair(lista.Count(), lista.ValorTotal(fiscal)), std::pair(6, 55.0));
    EXPECT_TRUE(Vigente(lista.Last()));
    EXPECT_THROW(lista.Remove(std::make_shared<TEncargo>()), Exception);
}

TEST(AssetRoutines, TextsAreSafeAndKeysFixed)
{
    EXPECT_EQ(
        MontarHavingGrupo("Field_3:d'a_b|Field_4: |5:x", "B.COD"),
        " HAVING (select DE.CODIGOBEM from patbemgrupodetalhe DE where DE.CodigoBEM = B.COD and DE.CODIGODETALHE = 3 and DE.VALOR = 'd''a_b') <> 0 "
        " and (select DE.CODIGOBEM from patbemgrupodetalhe DE where DE.CodigoBEM = B.COD and DE.CODIGODETALHE = 5 and DE.VALOR = 'x') <> 0 ");
    EXPECT_EQ(MontarHavingGrupo("", "B.COD"), "");
    EXPECT_THROW(MontarHavingGrupo("Field_1 or 1=1:x", "B.COD"), EConvertError);
    EXPECT_EQ(PegarChaveOrigem("E", D(31, 5), 7), "PAT20200531E");
    EXPECT_EQ(PegarChaveOrigem("V", D(31, 5), 7), "PAT20200531V0000000007");
}

TEST_F(Bens, TheConfigurationIsKeptUntilItChangesAndIsPublished)
{
    ControlePat().SetCodigoEmpresa(1);
    // This direct update does not clear the held row, so the old 2 is still answered until
    // AtualizarConfiguracaoPat reads again.
    Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = 1");
    ControlePat().SetCodigoEmpresa(1);
    EXPECT_EQ(ControlePat().ControleEncargo, 2);
    AtualizarConfiguracaoPat();
    EXPECT_EQ(ControlePat().ControleEncargo, 1);
    EXPECT_EQ(ExternalVar("gDATAINICIALEXERC") + ExternalVar("pCONTROLEENCARGO_Pad"), "01/01/20201");
    ControlePat().SetCodigoEmpresa(2);
    EXPECT_EQ(ControlePat().CodigoEmpresa + ControlePat().ControleEncargo, 0);
    EXPECT_TRUE(ChecarConfiguracaoPat(1) && !ChecarConfiguracaoPat(2));
    Selecao().LimparSelecao();
    EXPECT_EQ(Recusa(AtualizarConfiguracaoPat), nPatSEmpresaNaoSelecionada);
}

TEST_F(Bens, OneCustomerCountsTheDayOfAMovementForTheNewAllocation)
{
    const TConfiguracaoLinhaReta mensal31({.DataInicial = D(1, 1), .VidaUtil = 10, .Valor = 310});
    const auto maio = [&](const TAlocacao &alocacao) { return alocacao.EncargoPeriodo(mensal31, D(1, 5))->Valor; };
    EXPECT_FALSE(EhCalvessa() || EhTondimar());
    const char *chaves[] = {"Codigo", "CodigosCalvessa", "CodigoTondimar"};
    for (const char *chave : chaves)
        CriarINIProduto().Gravar("Personalizacao", chave, "77");
    EXPECT_TRUE(EhTondimar());
    // The allocation that ends gives up its last day to its successor: 13 + 18 is still the 31 of
    // the month. Without an origin, a start on the 15th has the usual 17 days.
    EXPECT_EQ(maio({.DataInicial = D(1, 1), .DataFinal = D(14, 5)}), 13);
    EXPECT_EQ(maio({.CodigoOrigem = 1, .DataInicial = D(15, 5)}), 18);
    EXPECT_EQ(maio({.DataInicial = D(15, 5)}), 17);
    // EXPECT lets the test run on after a failure, so the keys are removed in that case too and do
    // not change the day count of later tests.
    for (const char *chave : chaves)
        CriarINIProduto().Apagar("Personalizacao", chave);
}

TEST_F(Bens, AnOldItemIsWrittenOffWithItsLastUnit)
{
    Linha("PATRIMONIOOBJ", "CODIGOPATRIMONIOOBJ, DESCRPATRIMONIO", {4, "Mesa"});
    Linha("PATRIMONIOOBJCTB", "CODIGOPATRIMONIOOBJCTB, CODIGOPATRIMONIOOBJ, QUANTIDADE, VALORPATRIMONIO, DATALCTOPAT", {9, 4, 3, 100, Dia});
    // The first write-off leaves 2 units and a value of 90. The second takes the last units while
    // 80 of value remains, and that is enough for "1".
    for (const auto &[quantidade, baixado] : {std::pair{1, "0"}, {2, "1"}}) {
        Linha("PATRIMONIOOBJBAIXA", "CODIGOPATRIMONIOOBJCTB, BAIXA, QUANTIDADEBAIXA, VALORBAIXA", {9, quantidade, quantidade, 10});
        EXPECT_EQ(AtualizaBaixaObjCtb(1, 9), baixado);
        EXPECT_EQ(Linhas("select BAIXADO from PATRIMONIOOBJCTB"), baixado);
    }
    EXPECT_TRUE(VerificarDataObjeto(1, 9, Dia) && VerificarDataObjeto(1, 8, {}));
    EXPECT_FALSE(VerificarDataObjeto(1, 9, Dia - 1) || VerificarDataObjeto(1, 8, Dia));
    EXPECT_EQ(PegarDescrObj(1, 9) + PegarDescrObj(1, 4), "Mesa");
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, DESCRCONTA", {100, "1", "Móveis"});
    Linha("TABELACTBPAT", "CONTACTB, CODIGOESTAB", {100, 1});
    EXPECT_EQ(PegarDescrConta(1, 1, 100) + PegarDescrConta(1, 2, 100), "Móveis");
}

}
