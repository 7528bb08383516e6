/*
 * Checks the conversion of old assets into the current tables, from the walk over one asset and
 * its successors to a full run, and also how stored transfers and the charges and credits of
 * version 8.1 are read. A test fills the old tables through the fixture's helpers, runs the walk
 * or Converter, and compares rows of the new tables as text. The expected figures rest on an old
 * asset's defaults, which show in the results as 10 units worth 1000 at 10 percent a year. New
 * codes follow the order of conversion, so they part from the old ones once an asset is left out.
 */
#include "nBensAntigosDeTeste.h"
#include "nDateUtil.h"
#include "nPatConversor_U.h"
#include "nPatEntidades_V81.h"
#include "nPatTransferencia_U.h"
#include "nUtilControleContabilizacaoPat.h"

using namespace nPatItem_U;
using nPatConversor_U::TnPatConversor;

namespace {

struct OldAssets : BensAntigosSobre<Livros> {
    // The default 500 is half of a default asset, but it is a successor that makes a write-off
    // partial, not the amount: without one, the same 500 ends the asset.
    static void Baixa(int bem, TnTipoBaixaAntiga tipo, TDateTime dia = Dia, double valor = 500)
    {
        Linha("PATRIMONIOOBJBAIXA", "CODIGOPATRIMONIOOBJCTB, BAIXA, TIPOBAIXA, DATABAIXA, VALORBAIXA", {bem, tipo, tipo, dia, valor});
    }
    // The insert names no columns and so depends on their order. All codes get the date Compra,
    // which puts the asset in several places at once.
    static void Alocar(int bem, const QString &tabela, std::initializer_list<int> codigos, int empresa = 1)
    {
        for (const int codigo : codigos)
            Executar("insert into PATRIMONIOOBJ" + tabela + " values (?, ?, ?, ?)", {empresa, bem, Compra, codigo});
    }
    static void Converter(const QString &bens = {}) { TnPatConversor(1, bens, Inicio).Executar(Inicio); }
    static QString Convertidos() { return Linhas("select CODIGOPATRIMONIOOBJCTB from PATHISTORICOCONVERSAO order by 1"); }
    TnListaProcessados processados;
};

TEST_F(OldAssets, TheWalkFollowsSuccessorsOnce)
{
    Antigo(1, {{"VALORENCARGOACUM", 200}});
    for (const auto &[bem, origem] : {std::pair{2, 1}, {3, 2}, {4, 2}})
        Antigo(bem, {{"CODIGOPATRIMONIOOBJCTBORI", origem}});
    for (const TDateTime dia : {Inicio, Fim})
        Linha("PATRIMONIOENCCTB", "CODIGOPATRIMONIOOBJCTB, DATAFINAL, VALORENCARGO", {1, dia, 100});
    Alocar(1, "CCUSTO", {5});
    Baixa(1, nbaVenda);
    Baixa(2, nbaTransferencia);
    Baixa(3, nbaPerda, Fim);
    Baixa(4, nbaAglutinacao);
    // A value of 0 leaves nothing to divide the written-off 500 by; the charge that goes with it
    // must come out as 0.
    Executar("update PATRIMONIOOBJCTB set VALORPATRIMONIO = 0 where CODIGOPATRIMONIOOBJCTB = 3");
    // Both groups name asset 4, but an item holds a single FAglutinacao, so 9 remains.
    for (const int grupo : {8, 9})
        Linha("PATRIMONIOOBJGRUPO", "CODIGOPATRIMONIOOBJCTB, CODIGOPATRIMONIOOBJCTBORI", {grupo, 4});

    TnPatITem raiz(processados, 1, 1);
    raiz.DataConversao = Inicio;
    ASSERT_TRUE(raiz.ProcessarIten());
    // The charge that ends on Inicio counts and the one of Fim doesn't: 200 + 100 = 300, of which
    // the sale of 500 out of 1000 takes half, 150.
    EXPECT_EQ(std::tuple(raiz.ValorEncargoBaixa, raiz.CentroCusto, raiz.LocalFisico), std::tuple(150, 5, 0));
    ASSERT_TRUE(raiz.FVenda && !raiz.FVendaTotal && !raiz.FPerda && raiz.FVenda->FTransferencias.size() == 2);
    TnPatITem &perdido = *raiz.FVenda->FTransferencias[0], &juntado = *raiz.FVenda->FTransferencias[1];
    EXPECT_EQ(std::pair(perdido.FPerdaTotal->DataBaixa, perdido.ValorEncargoBaixa), std::pair(Fim, 0.0));
    EXPECT_EQ(juntado.FAglutinacao->CodigoBem, 9);
    EXPECT_FALSE(TnPatITem(processados, 1, 3).ProcessarIten());

    juntado.SetAglutinado(true);
    raiz.FNovoCodigoBemCentroCusto = 77;
    EXPECT_TRUE(raiz.Aglutinado() && !perdido.Aglutinado());
    // Neither this item nor its parent has a code, so Herdado climbs two levels to the root's 77.
    EXPECT_EQ(perdido.NovoCodigoBemCentroCusto(), 77);

    // Assets 1 and 2 now name each other as origin, and only the list of walked assets can end
    // such a walk. It is cleared first, or the root itself would be refused.
    Executar("update PATRIMONIOOBJCTB set CODIGOPATRIMONIOOBJCTBORI = 2 where CODIGOPATRIMONIOOBJCTB = 1");
    processados.clear();
    EXPECT_TRUE(TnPatITem(processados, 1, 1).ProcessarIten());
}

TEST_F(OldAssets, AnAssetInSeveralCostCentresBecomesOneForEachUnit)
{
    Cadastrar("CENTROCUSTO", {5, 6});
    Cadastrar("LOCALFISICO", {8, 9});
    // Three units over two centres: the third stays in the last centre, 6. It also takes the cents
    // that are left, 33.34 after twice 33.33.
    Antigo(1, {{"VALORPATRIMONIO", 100}, {"VALORENCARGOACUM", 10}, {"QUANTIDADE", 3}, {"DACONCREDITO", 2}, {"DACONBASECALCULO", 90}});
    Alocar(1, "CCUSTO", {5, 6});
    // It shares number 1 with the three units above and so becomes addition 3. A quantity of 0
    // can't be split, so only location 8 is used, and the 5000 already charged are cut to the
    // value of 1000.
    Antigo(2, {{"QUANTIDADE", 0}, {"VALORENCARGOACUM", 5000}, {"NUMEROITEM", 1}, {"DACONCREDITO", 2}});
    Alocar(2, "LFISICO", {8, 9});
    Antigo(3, {{"DACONCREDITO", 1}});
    Alocar(3, "CCUSTO", {5, 6}, 2);
    Converter();
    EXPECT_EQ(
        Linhas(
            "select B.NUMEROBEM, B.ADICAO, B.QUANTIDADE, B.VALOR, C.ENCARGOACUMULADO, D.BASECALCULO, A.CODIGOCENTROCUSTO, A.CODIGOLOCALFISICO "
            "from PATBEM B join PATCFGBEM C on C.CODIGOBEM = B.CODIGOBEM join PATCFGDACON D on D.CODIGOBEM = B.CODIGOBEM "
            "join PATBEMCONTACONTABIL A on A.CODIGOBEM = B.CODIGOBEM order by B.CODIGOBEM"),
        "1,0,1,33.33,3.33,30,5,; 1,1,1,33.33,3.33,30,6,; 1,2,1,33.34,3.34,30,6,; 1,3,0,1000,1000,1000,,8; 2,0,10,1000,,,,");
    EXPECT_EQ(Linhas("select cast(sum(VALOR) as numeric(18,2)) from PATENCCONTACONTABIL where CODIGOBEM = 3"), "33.34");
}

TEST_F(OldAssets, WhatTheCompanyHasAtTheDateIsConvertedOnce)
{
    Antigo(1);
    // Sold on the conversion date, it still counts as owned, and its successor 2 isn't converted
    // by itself. Asset 3, sold one day earlier, is left out.
    Baixa(1, nbaVenda, Inicio);
    Antigo(2, {{"CODIGOPATRIMONIOOBJCTBORI", 1}, {"DATALCTOPAT", Inicio}});
    Antigo(3);
    Baixa(3, nbaVenda, Inicio - 1);
    // Bought after the date but converted, as it has no origin; 5, of the same day, came from 3
    // and is not.
    Antigo(4, {{"DATALCTOPAT", Dia}, {"CODIGOESTAB", 2}});
    Antigo(5, {{"DATALCTOPAT", Dia}, {"CODIGOPATRIMONIOOBJCTBORI", 3}});
    Antigo(6, {{"CONTACTB", 999}});
    Antigo(7);
    Linha("PERIODOAPURADOPAT", "DATAINICIAL, DATAFINAL", {IncMonth(Inicio, -1), Inicio - 1});
    Linha("LCTOBEM", "CODIGOESTAB, CHAVELCTOBEM, CODIGOPATRIMONIOOBJCTB", {1, 1, 4});
    auto &meses = nUtilControleContabilizacaoPat::ControleContabilizacaoPat();
    meses.SetCodigoEmpresa(1);
    // Asked before the conversion too, so that an answer kept from here would fail the check
    // below.
    EXPECT_FALSE(meses.PeriodoContabilizado(1, Inicio - 1));

    EXPECT_TRUE(Recusa([] { Converter("3;5;6"); }).startsWith("Nenhum item foi encontrado"));
    Converter("1..3");
    EXPECT_EQ(Convertidos(), "1");
    EXPECT_TRUE(meses.PeriodoContabilizado(1, Inicio - 1) && !meses.PeriodoContabilizado(2, Inicio - 1));
    Converter();
    EXPECT_EQ(Convertidos(), "1; 4; 7");
    EXPECT_EQ(Linhas("select CODIGOESTAB, DATAINICIAL from PATPERIODOCONTABILIZADO order by 1"), "1,01/02/2024; 2,01/02/2024");
    EXPECT_EQ(Linhas("select C.DATAINICIAL from LCTOBEM L join PATCFGBEM C on C.CODIGOBEM = L.CODIGOBEM"), "10/03/2024");
}

TEST_F(OldAssets, WhatHappenedSinceHappensToTheNewAssets)
{
    Antigo(1); // sold whole
    Baixa(1, nbaVenda, Dia, 1000);
    Antigo(2); // half of it sold, the rest moved and then lost
    Baixa(2, nbaVenda, Dia, 500);
    Antigo(3, {{"CODIGOPATRIMONIOOBJCTBORI", 2}, {"DATALCTOPAT", Dia}, {"VALORPATRIMONIO", 500}});
    Baixa(3, nbaTransferencia, Dia + 10);
    Antigo(4, {{"CODIGOPATRIMONIOOBJCTBORI", 3}, {"DATALCTOPAT", Dia + 10}, {"VALORPATRIMONIO", 500}, {"CODIGOESTAB", 2}});
    for (const int parte : {5, 6}) { // two became one
        Antigo(parte);
        Baixa(parte, nbaAglutinacao, Dia);
        Linha("PATRIMONIOOBJGRUPO", "CODIGOPATRIMONIOOBJCTB, CODIGOPATRIMONIOOBJCTBORI", {7, parte});
    }
    Antigo(7, {{"VALORPATRIMONIO", 2000}, {"DATALCTOPAT", Dia}});
    Converter();
    // 3 and 4 are later states of 2 and live on as its allocations: 1000 until 10/03, 500 until
    // 20/03, then 500 in establishment 2.
    EXPECT_EQ(Convertidos(), "1; 2; 5; 6; 7");
    EXPECT_EQ(Linhas("select H.CODIGOPATRIMONIOOBJCTB, B.SITUACAO, A.CODIGOESTAB, A.DATAFINAL, A.VALOR from PATBEM B "
                     "join PATHISTORICOCONVERSAO H on H.CODIGOBEM = B.CODIGOBEM join PATBEMCONTACONTABIL A on A.CODIGOBEM = B.CODIGOBEM "
                     "order by 1, A.CODIGOBEMCONTACONTABIL"),
              "1,2,1,10/03/2024,1000; 2,0,1,10/03/2024,1000; 2,0,1,20/03/2024,500; 2,0,2,,500; 5,3,1,10/03/2024,1000; "
              "6,3,1,10/03/2024,1000; 7,0,1,,2000");
    // April comes after all these events: the 500 left of asset 2 give 500 * 0.10 / 12 = 4.17 and
    // the merged 2000 give 16.67. Assets 1, 5 and 6 have ended and are charged nothing.
    EXPECT_EQ(Linhas("select H.CODIGOPATRIMONIOOBJCTB, cast(sum(E.VALOR) as numeric(18,2)) from PATENCCONTACONTABIL E "
                     "join PATHISTORICOCONVERSAO H on H.CODIGOBEM = E.CODIGOBEM where E.DATAINICIAL between '2024-04-01' and '2024-04-30' "
                     "and E.TIPOENCARGO = 1 group by 1 order by 1"),
              "2,4.17; 7,16.67");
    EXPECT_EQ(Linhas("select CODIGOBEM, CODIGOBEMAGLUTINADO, DATAAGLUTINACAO from PATAGLUTINACAO order by 1"),
              "3,5,10/03/2024; 4,5,10/03/2024");

    // A later conversion doesn't take what has remained as another asset.
    TnPatConversor(1, "", Fim).Executar(Fim);
    EXPECT_EQ(Convertidos(), "1; 2; 5; 6; 7");
}

TEST_F(OldAssets, AnAssetArrivesWhereItIsNow)
{
    Cadastrar("CENTROCUSTO", {5, 6, 7, 8});
    Antigo(1);
    // At the conversion the latest allocation is the one to 7: the two of Compra are past and 8 is
    // still to come. With one centre left, the 10 units stay together.
    for (const auto &[dia, centro] : {std::pair{Compra, 5}, {Compra, 6}, {Compra + 100, 7}, {Fim + 1, 8}})
        Executar("insert into PATRIMONIOOBJCCUSTO values (1, 1, ?, ?)", {dia, centro});
    Converter();
    EXPECT_EQ(Linhas("select CODIGOCENTROCUSTO, QUANTIDADE from PATBEMCONTACONTABIL"), "7,10");
}

TEST_F(OldAssets, SituationsOutlastTheNewCharges)
{
    // Old write-off types and new situations are numbered differently: a sale is 1 there and 2
    // here, a loss 2 there and 1 here.
    for (const auto &[bem, tipo] : {std::pair{1, nbaPerda}, {2, nbaVenda}, {3, nbaAglutinacao}}) {
        Antigo(bem);
        Baixa(bem, tipo, Dia + bem);
    }
    Antigo(4);
    Linha("PATRIMONIOOBJGRUPO", "CODIGOPATRIMONIOOBJCTB, CODIGOPATRIMONIOOBJCTBORI", {4, 3});
    // At 10 percent a year it lasts ten years, from 15/03/2010 to 14/03/2020, and that last day
    // dates its situation 4.
    Antigo(5, {{"DATALCTOPAT", EncodeDate(2010, 3, 15)}, {"VALORENCARGOACUM", 1000}});
    // A rate of 0 has no end, so no final date may be worked out from it.
    Antigo(6, {{"PERCENTENCARGO", 0}});
    Linha("PERIODOAPURADOPAT", "DATAINICIAL, DATAFINAL", {EncodeDate(2020, 3, 1), EncodeDate(2020, 3, 31)});
    Converter();
    EXPECT_EQ(Linhas("select B.SITUACAO, B.DATASITUACAO, B.DATAFINALDEPRFISCAL, B.BEMAGLUTINADO from PATBEM B "
                     "join PATHISTORICOCONVERSAO H on H.CODIGOBEM = B.CODIGOBEM order by H.CODIGOPATRIMONIOOBJCTB"),
              "1,11/03/2024,,0; 2,12/03/2024,,0; 3,13/03/2024,,0; 0,,,1; 4,14/03/2020,14/03/2020,0; 0,,,0");
}

TEST_F(OldAssets, AnAcceleratedAssetKeepsItsFormerRateAndGetsItsCreditsOnce)
{
    Antigo(1,
           {{"VALORPATRIMONIO", 1200},
            {"VALORENCARGOACUM", 500},
            {"DACONCREDITO", 6},
            {"DATAINICIALCRED", Inicio},
            {"DATAFINALCRED", Fim + 30}});
    // On Inicio the rate in force is 20; 15 has been replaced and 50 begins only on Dia. The plain
    // 10 is kept in a second configuration that covers just the day before.
    for (const auto &[desde, taxa] : {std::pair{Compra, 15}, {Inicio, 20}, {Dia, 50}})
        Linha("PATRIMONIOOBJPERC", "CODIGOPATRIMONIOOBJCTB, DATAINICIAL, PERCENTUAL", {1, desde, taxa});
    Converter();
    EXPECT_EQ(Linhas("select PERCENTUALENCARGO, ENCARGOACUMULADO, DATAINICIAL, DATAFINAL from PATCFGBEM order by CODIGOCFGBEM"),
              "20,500,01/03/2024,; 10,,29/02/2024,29/02/2024");
    EXPECT_EQ(Linhas("select QUOTAMENSAL from PATCREDITODACON"), "20; 20");
    // Of the 1200, 700 are still to be charged, 35 months of 20; with the 500 brought forward that
    // makes 36 charges.
    EXPECT_EQ(Encargos(), "36,1200");
}

TEST_F(OldAssets, AFailureConvertsNothing)
{
    Antigo(1);
    Antigo(2, {{"QUANTIDADE", 13}});
    nDMConexao.EsquecerComandos();
    Executar("alter table PATBEM add check (QUANTIDADE <> 13)");
    EXPECT_TRUE(Recusa([] { Converter(); }).startsWith("Erro ao converter item 2:"));
    // Asset 1 passes the check, but the run stands or falls as a whole, so nothing of it may
    // remain either.
    EXPECT_EQ(PegarQtdRegistro("PATBEM") + PegarQtdRegistro("PATHISTORICOCONVERSAO"), 0);
}

TEST_F(OldAssets, ATransferIsReadByItsKey)
{
    CriarBem();
    Linha("PATTRANSFBEMCONTACONTABIL", "CODIGOTRANSFBEMCONTACONTABIL, CODIGOBEMCONTACONTABIL, DATATRANSF, QUANTIDADE, VALOR",
          {7, 1, Dia, 2, 30});
    // The type chooses the table, so key 7 exists for the account while the same 7 for a location
    // gives zeros.
    const nPatTransferencia_U::TnPatTransferencia conta(nPatInterfaces::ntaContaContabil, 7), local(nPatInterfaces::ntaLocalFisico, 7);
    EXPECT_EQ(std::tuple(conta.CAMPOCHAVE, conta.CAMPOALOCACAO, conta.DATATRANSF, conta.QUANTIDADE, conta.VALOR),
              std::tuple(7, 1, Dia, 2, 30));
    EXPECT_EQ(local.CAMPOCHAVE, 0);
}

// ---- version 8.1

namespace V81 = nPatInterfaces_V81;

TEST_F(OldAssets, ChargesOfVersion81AreTotalledByBook)
{
    const V81::IConfiguracao fiscal{1, 1};
    V81::TEncargoList encargos;
    const auto lido = V81::TnPatFactoryEncargo::CarregarEncargoAtravesDataset(*ExecutarSQL(
        "select 9 IDENCARGO, 2 CODIGOBEM, 3 CODIGOESTAB, 1 TIPODEPRECIACAO, 1 TIPOCONFIGURACAO, 100 CAMPOALOCACAO, 0.333 VALOR, "
        "date '2024-03-01' DATAINICIAL, date '2024-03-31' DATAFINAL, 1 TIPOENCARGO from RDB$DATABASE"));
    encargos.Add(lido);
    for (const auto &[valor, tipo] : {std::pair{0.333, 6}, {0.333, 7}, {10.0, 2}, {500.0, 1}, {7000.0, 1}})
        encargos.Add(lido->DuplicarParaValor(valor, tipo));
    encargos.GetItem(3)->CodigoAlocacao = 101;
    encargos.GetItem(5)->TipoConfiguracao = 2;
    // A removed charge leaves the totals but not Count, so 6 remain without the 500. Removing one
    // that was never added changes nothing.
    encargos.Remove(encargos.GetItem(4));
    encargos.Remove(lido->DuplicarParaValor(1, 1));
    EXPECT_EQ(encargos.Count(), 6);
    // Type 2 counts as negative and types 6 and 7 cancel out: 0.333 - 10 = -9.67. The second total
    // stops a day before the charges end, the third leaves out the 10 of allocation 101, and the
    // last gives type 2 without its sign.
    EXPECT_EQ(std::tuple(encargos.ValorTotal(fiscal), encargos.ValorTotal(fiscal, Fim - 1), encargos.ValorTotal(fiscal, 100, Fim),
                         encargos.ValorTotalEncargos(fiscal, 2)),
              std::tuple(-9.67, 0, 0.33, 10));

    lido->AjustarEncargo(1);
    encargos.Last()->AjustarEncargo(1);
    EXPECT_EQ(std::tuple(lido->Status, encargos.Last()->Status, lido->IDEncargo, encargos.Last()->IDEncargo),
              std::tuple(V81::ntsAlterado, V81::ntsNovo, 9, 0));
    // The steps build on one another: first nothing starts late enough to go and 1.333 - 10
    // remains, then the ordinary charges go, and last the movements too.
    for (const auto &[desde, movimentos, total] : {std::tuple{Inicio + 1, true, -8.67}, {Inicio, false, -10.33}, {Inicio, true, 0}}) {
        encargos.LimparEncargosApartir(desde, fiscal, movimentos);
        EXPECT_EQ(encargos.ValorTotal(fiscal), total);
    }
    EXPECT_EQ(encargos.ValorTotal({1, 2}), 7001);
}

TEST_F(OldAssets, CreditsOfVersion81SpanTheirMonth)
{
    using namespace V81::TnPatFactoryDACON;
    const int64_t bem = CriarBem(1200);
    DarCredito(bem, 2, Inicio, Fim);
    const auto dacon = CarregarDaconAtravesDataset(
        *ExecutarSQL("select B.*, D.*, 2 CODIGOESTAB from PATBEM B join PATCFGDACON D on D.CODIGOBEM = B.CODIGOBEM"));
    EXPECT_EQ(std::tuple(dacon->CodigoEstab, dacon->ValorBem, dacon->BaseCalculo, dacon->DataFinal), std::tuple(2, 1200, 1000, Fim));
    InsertRegistro("PATCREDITODACON", "CODIGOBEM, CODIGOESTAB, PERIODO, VALORPIS, VALORCOFINS, CDSITUATRIBUTPIS", {bem, 1, Dia, 1, 5, 60});
    const auto credito = CarregarDaconCreditoAtravesDataset(dacon, *ExecutarSQL("select C.*, 100 CONTACTB from PATCREDITODACON C"));
    // PERIODO is a day inside the month; the credit must run from the month's first day to its
    // last.
    EXPECT_EQ(std::tuple(credito->DataInicial, credito->DataFinal, credito->CreditoCofins, credito->CDSituaTributPIS),
              std::tuple(Inicio, EndOfTheMonth(Dia), 5, 60));
    EXPECT_EQ(DACONCredito(*credito)->CDSituaTributPIS, 50);
}

}
