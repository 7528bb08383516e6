/*
 * Makes charges and credits for small assets in a test database and compares what is stored with
 * exact figures. The usual path is to create an asset, change its configuration or the company
 * settings by SQL, call RegerarEncargos, often from several months in turn, and read back a row
 * count with a sum. Baixar and Transferir go through Movimentar, so a movement is stored and its
 * charges follow in one step. Count and sum matter together: the right total over one month too
 * many is still a failure. Where assets of earlier passes remain, the queries name the asset.
 */
#include "nBensDeTeste.h"
#include "nDateUtil.h"
#include "nPatFactoryGerador.h"
#include "nPatRepositorios.h"
#include "nPatServicos.h"
#include "nPatServicosBaixa.h"
#include "nPatServicosDACON.h"
#include "nPatServicosTransferencia.h"
#include "nutilCFGPat_U.h"

using namespace nPatFactoryGerador;
using namespace nPatRepositorios;
using namespace nPatServicos::TnPatServicos;
using namespace nPatServicosDACON;
using namespace nPatServicosDACON::TnPatServicosDACON;
using nPatServicosBaixa::TnPatServicosBaixa::CancelarBaixa;
using nPatServicosTransferencia::TnPatServicosTransferencia::CancelarTransferencia;
using TnPatRepositorioBem::BemPeloCodigo;

namespace {

// Takes the day before the month, as the expected strings do, while EncodeDate wants the year
// first. Without a year it is 2020.
TDateTime D(int dia, int mes, int ano = 2020) { return EncodeDate(ano, mes, dia); }

// The query helpers answer text, with columns parted by commas and rows by semicolons. A null
// shows as nothing, so "0," from Encargos means that no row was found and the sum is null.
struct Regeneration : Bens {
    /// Without a value, all of it.
    static int64_t Baixar(int64_t codigo, TDateTime data, double valor = 0, int tipo = nteVenda)
    {
        // The quantity is 4 whatever the value, so a sale from 10 units leaves 6. A value of 0
        // also sets the flag for a whole write-off, which is why no test can use 0 for a part.
        const auto info = std::make_shared<TBaixaInfo>(
            TBaixaInfo{data, 4, valor, tipo, valor == 0, "", TControleOperacaoFactory::NovoControleOperacao(data)});
        // The generator works on the asset Movimentar hands it; storing the asset and making its
        // months again is left to Movimentar.
        Movimentar(codigo, data, [&](const IBem &bem) { TGeradorBaixa().EfetuarBaixa(bem, info); });
        return info->ControleOperacao->CodigoControleOperacao;
    }
    static int64_t Transferir(int64_t codigo, TDateTime data, int estab, int conta)
    {
        // The 1 before the establishment is the same for each transfer; the tests vary only date,
        // establishment and account.
        const auto info = std::make_shared<TTransferenciaInfo>(
            TTransferenciaInfo{data, 1, estab, conta, 0, 0, false, TControleOperacaoFactory::NovoControleOperacao(data)});
        Movimentar(codigo, data, [&](const IBem &bem) { TGeradorTransferencia().EFetuarTranferencia(bem, info); });
        return info->ControleOperacao->CodigoControleOperacao;
    }
    static int64_t Depreciado(double valor = 1000, double taxa = 10, TDateTime compra = Compra)
    {
        const int64_t bem = CriarBem(valor, taxa, compra);
        RegerarEncargos(bem, compra);
        return bem;
    }
    // Reads the asset anew and totals the charges of its first configuration, net of what
    // write-offs took: 1000 with 400 sold ends at 600. Item 0 is dereferenced, so the asset needs
    // at least one configuration.
    static double Saldo(int64_t codigo)
    {
        const IBem bem = BemPeloCodigo(codigo);
        return bem->EncargosContabeis.ValorTotal(*bem->Configuracoes.GetItem(0));
    }
    static QString Alocacoes()
    {
        // No asset is named here, so this suits tests that hold a single one. The order by code
        // keeps the parts of a split allocation in the order they were made.
        return Linhas("select DATAINICIAL, DATAFINAL, QUANTIDADE, VALOR from PATBEMCONTACONTABIL order by CODIGOBEMCONTACONTABIL");
    }
    static QString Creditos(const QString &colunas, const QString &condicao = "1 = 1")
    {
        // The condition ends the statement, which lets callers append an order by to it.
        return Linhas(QString("select %1 from PATCREDITODACON where %2").arg(colunas, condicao));
    }
};

// A life that starts on the 17th touches one calendar month more than it has months: 20 per cent a
// year is 60 months but 61 rows, and lives of 24 and 36 give 25 and 37. The second book charges
// 1200 less its residual value of 200. The three starting dates lie before the purchase, in the
// middle of the life and in its first month, and the result may not depend on them.
TEST_F(Regeneration, EveryBookEndsAtItsValueFromWhateverMonth)
{
    const int64_t bem = CriarBem(1234.56, 20, D(17, 3));
    Configurar(bem, 2, 1, D(17, 3), "VIDAUTIL, VALORSOCIETARIO, VALORRESIDUAL", {24, 1200, 200});
    Configurar(bem, 2, 2, D(17, 3), "VIDAUTIL, VALORSOCIETARIO", {36, 700});
    for (const int forma : {1, 2})
        for (const TDateTime desde : {Compra, D(17, 8, 2021), D(1, 3)}) {
            Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = ?", {forma});
            RegerarEncargos(bem, desde);
            EXPECT_EQ(Encargos("TIPODEPRECIACAO = 1"), "61,1234.56");
            EXPECT_EQ(Encargos("TIPODEPRECIACAO = 2 and TIPOCONFIGURACAO = 1"), "25,1000");
            EXPECT_EQ(Encargos("TIPOCONFIGURACAO = 2"), "37,700");
        }
    // Once a book has lost its configuration, or its method has changed, the rows of the old one
    // must be gone from the starting month on.
    Executar("delete from PATCFGBEM where TIPOCONFIGURACAO = 2");
    Executar("update PATCFGBEM set TIPODEPRECIACAO = 3 where TIPODEPRECIACAO = 2");
    RegerarEncargos(bem, D(1, 1, 2021));
    EXPECT_EQ(Encargos("(TIPOCONFIGURACAO = 2 or TIPODEPRECIACAO = 2) and DATAINICIAL >= '2021-01-01'"), "0,");
}

// The first asset has used 24 months of 10 before 2020, hence 240. The other two get only their
// typed 500, dated the day before their configuration starts. What remains is 96 months of 10 for
// the first, and 700 in 70 months for the third: 166 rows and 1660.
TEST_F(Regeneration, WhatCameBeforeTheStartOfUseIsOneBalance)
{
    const int64_t antigo = Depreciado(1200, 10, D(1, 1, 2018)), acabado = CriarBem(500, 10, D(1, 1, 2005)),
                  herdado = CriarBem(1200, 10, D(1, 6));
    Executar("update PATCFGBEM set ENCARGOACUMULADO = 500 where CODIGOBEM > ?", {antigo});
    // The second pass shows that the balance is replaced and not added again.
    for (int vez = 0; vez < 2; ++vez) {
        RegerarEncargos(antigo, Compra);
        RegerarEncargos(acabado, Compra);
        RegerarEncargos(herdado, D(1, 6));
        EXPECT_EQ(Linhas("select VALOR, DATAFINAL from PATENCCONTACONTABIL where TIPOENCARGO = 6 order by CODIGOBEM"),
                  "240,01/01/2020; 500,31/12/2004; 500,31/05/2020");
        EXPECT_EQ(Encargos("TIPOENCARGO = 1"), "166,1660");
    }
}

// The configuration starts in 2016, so 48 months of 500 at 10 per cent, 200 in all, come before
// 2020. With 100 typed the balance is 300; with 500 it stops at the cost. Going back to 500 shows
// that the balance can move both ways.
TEST_F(Regeneration, TheBalanceOfASpentAssetFollowsACorrection)
{
    const int64_t bem = CriarBem(500, 10, D(1, 1, 2005));
    Executar("update PATCFGBEM set DATAINICIAL = ?", {D(1, 1, 2016)});
    for (const auto &[acumulado, esperado] : {std::pair{500, "1,500"}, {100, "1,300"}, {500, "1,500"}}) {
        Executar("update PATCFGBEM set ENCARGOACUMULADO = ?", {acumulado});
        RegerarEncargos(bem, Compra);
        EXPECT_EQ(Encargos("TIPOENCARGO = 6"), esperado);
    }
}

TEST_F(Regeneration, TheOpeningBalanceFollowsACorrectionAfterTheYearsFirstMonthsWerePosted)
{
    // The company has been here since 2020, is in 2025, and has posted up to March.
    Executar("update CFGEMPRESAPAT set DATAINICIALEXERC = ?", {D(1, 1, 2025)});
    // In these tests each direct update of DATAINICIALEXERC is followed by this call, before any
    // charges are made.
    nutilCFGPat_U::ControlePat().SetCodigoEmpresa(0);
    // Posts each month from January 2020 to March 2025, so that April is the first open one.
    for (TDateTime mes = Compra; mes < D(1, 4, 2025); mes = IncMonth(mes))
        Linha("PATPERIODOCONTABILIZADO", "CODIGOESTAB, DATAINICIAL, DATAFINAL", {1, mes, EndOfTheMonth(mes).Data()});
    // Seven years at 10 per cent had passed by 2025: 120000 gives 84000, and 12000 gives 8400. At
    // 20 per cent the seven years would come to 16800, so the balance stops at 12000. Without a
    // rate or without a configuration there is no balance row at all.
    const struct {
        double Valor;
        const char *Antes, *Correcao;
        QString Errado, Certo;
    } casos[] = {
        {120000, "", "update PATBEMCONTACONTABIL set VALOR = 12000", "1,84000", "1,8400"},
        {200000, "", "update PATCFGBEM set PERCENTUALENCARGO = 0", "1,140000", "0,"}, // land
        {200000, "", "delete from PATCFGBEM", "1,140000", "0,"},
        {12000, "update PATCFGBEM set ENCARGOACUMULADO = 12000", "update PATCFGBEM set ENCARGOACUMULADO = null", "1,12000", "1,8400"},
        {12000, "update PATCFGBEM set PERCENTUALENCARGO = 20", "update PATCFGBEM set PERCENTUALENCARGO = 10", "1,12000", "1,8400"}};
    for (const auto &caso : casos) {
        // Emptying the asset table also takes the charges of the last case away; the queries below
        // name no asset and rely on that.
        Executar("delete from PATBEM");
        const int64_t bem = CriarBem(caso.Valor, 10, D(1, 1, 2018));
        if (*caso.Antes)
            Executar(caso.Antes);
        RegerarEncargos(bem, D(1, 4, 2025));
        EXPECT_EQ(Encargos("TIPOENCARGO = 6"), caso.Errado) << caso.Correcao;
        Executar(caso.Correcao);
        // The first pass must replace the wrong balance although earlier months are posted, and
        // the second must leave the right one alone.
        for (int vez = 0; vez < 2; ++vez) {
            RegerarEncargos(bem, D(1, 4, 2025));
            EXPECT_EQ(Encargos("TIPOENCARGO = 6"), caso.Certo) << caso.Correcao;
        }
        // Once its own months are posted it stays.
        RegerarEncargos(bem, D(1, 5, 2025));
        EXPECT_EQ(Encargos("TIPOENCARGO = 6"), caso.Certo) << caso.Correcao;
    }
}

// The value of -1200 over 12 months is -100 a month, and the configuration ends after six. The
// sign must not be taken for a book with nothing left to charge. The rate of 0 keeps the tax book
// out of the unfiltered query.
TEST_F(Regeneration, ANegativeFairValueKeepsItsMonths)
{
    const int64_t bem = CriarBem(1000, 0);
    Configurar(bem, 2, 2, Compra, "VIDAUTIL, VALORSOCIETARIO, DATAFINAL", {12, -1200, D(30, 6)});
    for (const int forma : {1, 2}) {
        Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = ?", {forma});
        RegerarEncargos(bem, Compra);
        EXPECT_EQ(Encargos(), "6,-600") << forma;
    }
}

// The charge stops at 700 less 10, spread over the full 36 months, under both settings of
// CONTROLEENCARGO.
TEST_F(Regeneration, AFairValueKeepsItsResidualValue)
{
    const int64_t bem = CriarBem(1000, 0);
    Configurar(bem, 2, 2, Compra, "VIDAUTIL, VALORSOCIETARIO, VALORRESIDUAL", {36, 700, 10});
    for (const int forma : {1, 2}) {
        Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = ?", {forma});
        RegerarEncargos(bem, Compra);
        EXPECT_EQ(Encargos(), "36,690") << forma;
    }
}

// January and February hold 180 for an asset worth 30. Starting from March may neither cut those
// rows back to the cost nor add another month.
TEST_F(Regeneration, StoredMonthsStayWhateverTheAssetIsWorthBy)
{
    const int64_t bem = CriarBem(30);
    for (const auto &[mes, valor] : {std::pair{1, 80}, {2, 100}})
        Linha("PATENCCONTACONTABIL",
              "CODIGOENCCONTACONTABIL, CODIGOBEM, CONTACTB, DATAINICIAL, DATAFINAL, VALOR, TIPOENCARGO, TIPODEPRECIACAO, TIPOCONFIGURACAO",
              {mes, bem, 100, D(1, mes), D(28, mes), valor, 1, 1, 1});
    RegerarEncargos(bem, D(1, 3));
    EXPECT_EQ(Encargos(), "2,180");
}

// After a correction the months before 2022 keep their rows, and the later ones must bring the
// total to the full value. The hard cases are lives cut to 12 months, which were over before 2022
// yet still have a rest to charge, and a start moved to 2022, after months already charged.
TEST_F(Regeneration, WhatIsLeftIsChargedAfterACorrection)
{
    // Methods 2, 3 and 5 take the life and the corporate value, method 1 the rate; the columns a
    // method has no use for are filled all the same.
    const struct {
        int Metodo;
        const char *Correcao;
        double Total;
    } casos[] = {{1, "update PATCFGBEM set PERCENTUALENCARGO = 20", 12000},
                 {1, "update PATCFGBEM set PERCENTUALENCARGO = 5", 12000},
                 {1, "update PATBEMCONTACONTABIL set VALOR = 15000", 15000},
                 {2, "update PATCFGBEM set VIDAUTIL = 48", 12000},
                 {2, "update PATCFGBEM set VIDAUTIL = 12", 12000},
                 {2, "update PATCFGBEM set TIPODEPRECIACAO = 3", 12000},
                 {2, "update PATCFGBEM set DATAINICIAL = '2022-01-01'", 12000},
                 {3, "update PATCFGBEM set VIDAUTIL = 48", 12000},
                 {3, "update PATCFGBEM set VIDAUTIL = 12", 12000},
                 {5, "update PATCFGBEM set VIDAUTIL = 72", 12000}};
    for (const auto &caso : casos) {
        Executar("delete from PATBEM");
        const int64_t bem = CriarBem(12000, 0, D(2, 1)); // its life ends on a 1st
        Configurar(bem, caso.Metodo, 1, D(2, 1), "PERCENTUALENCARGO, VIDAUTIL, VALORSOCIETARIO", {10, 60, 12000});
        RegerarEncargos(bem, Compra);
        const QString antes = Encargos("DATAINICIAL < '2022-01-01'");
        Executar(caso.Correcao);
        // March comes second, so it starts from January and February as the first pass has just
        // made them.
        for (const TDateTime desde : {D(1, 1, 2022), D(1, 3, 2022)}) {
            RegerarEncargos(bem, desde);
            EXPECT_EQ(Encargos("DATAINICIAL < '2022-01-01'"), antes) << caso.Correcao;
            EXPECT_EQ(Saldo(bem), caso.Total) << caso.Metodo << ' ' << caso.Correcao;
        }
    }
    // Keyed after its first two months were posted.
    const int64_t tarde = CriarBem(1200), antigo = CriarBem(1200, 10, D(1, 1, 2018));
    // Both start in March without stored rows for January and February. What those months would
    // have charged must still be in the total, also for the asset that began in 2018.
    for (const int64_t bem : {tarde, antigo}) {
        RegerarEncargos(bem, D(1, 3));
        EXPECT_EQ(Saldo(bem), 1200);
    }
}

// The first value charges 200 a month, so 4800 of 12000 is left after 36 months. The review
// spreads 4800 over 48 months at 100, also where half was sold first: the reviewed value counts as
// it was typed and is not cut by the earlier sale.
TEST_F(Regeneration, AReviewedValueIsChargedFromItsStart)
{
    for (const int forma : {1, 2})
        for (const int livro : {1, 2})
            for (const double vendido : {0, 6000}) {
                Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = ?", {forma});
                const int64_t bem = CriarBem(12000, 0);
                // Assets of earlier passes stay in the table, so each query has to name this one.
                const QString deste = "CODIGOBEM = " + QString::number(bem);
                Configurar(bem, 2, livro, Compra, "VIDAUTIL, VALORSOCIETARIO", {60, 12000});
                RegerarEncargos(bem, Compra);
                if (vendido != 0)
                    Baixar(bem, D(31, 12, 2022), vendido);
                const QString antes = Encargos("DATAINICIAL < '2023-01-01' and " + deste);
                Configurar(bem, 2, livro, D(1, 1, 2023), "VIDAUTIL, VALORSOCIETARIO", {48, 4800});
                // The same value again goes on with it.
                Configurar(bem, 2, livro, D(1, 1, 2025), "VIDAUTIL, VALORSOCIETARIO", {48, 4800});
                // Ends each configuration the day before the next one begins; the reviews above
                // were added without closing the ones before them.
                AtualizarDataFinalCFGs(bem);
                // June 2024 lies inside the reviewed period: the months already charged from it
                // must be counted, or more than 48 rows would come out.
                for (const TDateTime desde : {D(1, 1, 2023), D(1, 6, 2024)}) {
                    RegerarEncargos(bem, desde);
                    EXPECT_EQ(Encargos("DATAINICIAL < '2023-01-01' and " + deste), antes) << forma << livro << vendido;
                    EXPECT_EQ(Encargos("VALOR = 100 and DATAINICIAL >= '2023-01-01' and " + deste), "48,4800") << forma << livro << vendido;
                    EXPECT_EQ(Encargos("DATAINICIAL >= '2023-01-01' and " + deste), "48,4800") << forma << livro << vendido;
                }
                Baixar(bem, D(31, 12, 2023), 3000);
                // The share is that of the asset just before this sale. Of 12000, 9000 stay, or
                // 0.75; of the 6000 left by the earlier sale, 3000 stay, or 0.5. The 36 months
                // after 2023 were worth 3600 and become 2700 or 1800.
                const double ficou = vendido == 0 ? 9000.0 / 12000 : 0.5;
                EXPECT_EQ(Encargos("TIPOENCARGO = 1 and DATAINICIAL >= '2024-01-01' and " + deste).section(',', 1),
                          QString::number(3600 * ficou))
                    << forma << livro << vendido;
            }
}

// The sale comes before the book has a configuration. A value of 12000 describes the whole asset,
// so only the 6000 that remain are charged, 120 a month; 5000 is within what remains and is taken
// as typed, 100 a month. Later starting dates must find the earlier rows and still end with 50.
TEST_F(Regeneration, ABookThatBeginsAfterASaleIsChargedForWhatIsLeft)
{
    for (const double valor : {12000, 5000}) { // that of the whole asset, or of what is left
        const int64_t bem = CriarBem(12000, 0);
        Baixar(bem, D(10, 6), 6000);
        Configurar(bem, 2, 1, D(1, 1, 2021), "VIDAUTIL, VALORSOCIETARIO", {50, valor});
        for (const TDateTime desde : {D(1, 1, 2021), D(1, 1, 2022), D(1, 1, 2024)}) {
            RegerarEncargos(bem, desde);
            EXPECT_EQ(Encargos("CODIGOBEM = " + QString::number(bem)), valor == 12000 ? "50,6000" : "50,5000") << desde.Trunc();
        }
    }
}

// Six months of 10 are stored when the configuration goes, and they stay. The sale of 400 out of
// 1200 takes a third of the 60, which is 20, and the final write-off takes the other 40, though no
// configuration is there to charge by.
TEST_F(Regeneration, ABookWithoutAConfigurationKeepsItsPastUntilTheAssetGoes)
{
    const int64_t bem = Depreciado(1200);
    Executar("delete from PATCFGBEM");
    RegerarEncargos(bem, D(1, 7));
    EXPECT_EQ(Encargos(), "6,60");
    Baixar(bem, D(10, 7), 400);
    Baixar(bem, D(10, 8));
    EXPECT_EQ(Linhas("select TIPOENCARGO, VALOR from PATENCCONTACONTABIL where TIPOENCARGO <> 1 order by DATAINICIAL"), "3,20; 3,40");
}

// The three assets are one sold in part, one begun before 2020 and one spent long ago. Moving the
// start of the fiscal year to 2025 must not fold their stored months into a new opening balance,
// even when the months of 2024 are made again.
TEST_F(Regeneration, ANewFiscalYearChangesNoOlderMonth)
{
    const int64_t vendido = Depreciado(1200, 25, D(1, 1, 2021)), antigo = Depreciado(1200, 10, D(1, 1, 2018)),
                  acabado = Depreciado(500, 10, D(1, 1, 2005));
    Baixar(vendido, D(31, 1, 2024), 900);
    // Sorted by asset, start and type, so that two listings can be compared as plain text.
    const auto linhas = [] {
        return Linhas("select CODIGOBEM, TIPOENCARGO, DATAINICIAL, VALOR from PATENCCONTACONTABIL order by 1, 3, 2");
    };
    const QString antes = linhas();
    Executar("update CFGEMPRESAPAT set DATAINICIALEXERC = ?", {D(1, 1, 2025)});
    nutilCFGPat_U::ControlePat().SetCodigoEmpresa(0);
    for (const TDateTime desde : {D(1, 1, 2025), D(1, 1, 2024)})
        for (const int64_t bem : {vendido, antigo, acabado}) {
            RegerarEncargos(bem, desde);
            EXPECT_EQ(linhas(), antes) << bem;
        }

    // Nor does a correction or a review of what was spent before there were months.
    Linha("PATPERIODOCONTABILIZADO", "CODIGOESTAB, DATAINICIAL, DATAFINAL", {1, Compra, D(31, 1)});
    // At 1 per cent the asset would not be spent by now, but its balance of 500 dates from a
    // posted time and stays.
    Executar("update PATCFGBEM set PERCENTUALENCARGO = 1 where CODIGOBEM = ?", {acabado});
    RegerarEncargos(acabado, D(1, 1, 2025));
    EXPECT_EQ(Encargos("DATAINICIAL < '2025-01-01' and CODIGOBEM = " + QString::number(acabado)), "1,500");
    // A review from February 2025 finds nothing left to charge, so the single balance row remains
    // the only one.
    Configurar(acabado, 1, 1, D(1, 2, 2025), "PERCENTUALENCARGO", {10});
    RegerarEncargos(acabado, D(1, 2, 2025));
    EXPECT_EQ(Encargos("CODIGOBEM = " + QString::number(acabado)), "1,500");
}

// Eight years of 12 months at 10 give 960. The last 240 stay uncharged, because the final date
// wins over the rate.
TEST_F(Regeneration, AConfigurationThatEndsEarlyKeepsItsMonths)
{
    const int64_t bem = CriarBem(1200);
    Executar("update PATCFGBEM set DATAFINAL = ?", {D(31, 12, 2027)});
    RegerarEncargos(bem, Compra);
    EXPECT_EQ(Encargos(), "96,960");
}

// The 50 per cent rate fixes the end at 24 months. The first 12 charge 50 each and the next 12, at
// the new rate, 10 each: 600 and 120. The straight-line configuration has a life of 0 and adds no
// row.
TEST_F(Regeneration, ByAcquisitionTheFirstRateSaysWhenItEnds)
{
    Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = 1");
    const int64_t bem = CriarBem(1200, 50);
    Configurar(bem, 1, 1, D(1, 1, 2021), "PERCENTUALENCARGO", {10});
    Configurar(bem, 2, 1, D(1, 6), "VIDAUTIL", {0});
    AtualizarDataFinalCFGs(bem);
    // Only the next configuration of the same method closes the first, on 31/12/2020; the one from
    // June belongs to another book and closes nothing.
    EXPECT_EQ(Linhas("select DATAFINAL from PATCFGBEM order by CODIGOCFGBEM"), "31/12/2020; ; ");
    RegerarEncargos(bem, Compra);
    EXPECT_EQ(Encargos(), "24,720");
    // A rate of 0 sets no end. The 10 per cent then counts as the first rate, with its own 120
    // months from 2021.
    Executar("update PATCFGBEM set PERCENTUALENCARGO = 0 where PERCENTUALENCARGO = 50");
    RegerarEncargos(bem, Compra);
    EXPECT_EQ(Encargos() + ' ' + Linhas("select min(DATAINICIAL) from PATENCCONTACONTABIL"), "120,1200 01/01/2021");
}

// Up to the sale the asset was charged 16 months and 10 of 31 days at 8.33, about 136.02. The part
// sold is 400 of 1000, and 40 per cent of that is the 54.41 of the write-off row.
TEST_F(Regeneration, APartialWriteOffLeavesTheRestAndCanBeCancelled)
{
    const int64_t bem = Depreciado(), controle = Baixar(bem, D(10, 5, 2021), 400);
    EXPECT_EQ(Alocacoes(), "01/01/2020,10/05/2021,10,1000; 11/05/2021,,6,600");
    EXPECT_EQ(Encargos("TIPOENCARGO = 3"), "1,54.41");
    EXPECT_EQ(Saldo(bem), 600);
    RegerarEncargos(bem, Compra);
    EXPECT_EQ(Saldo(bem), 600);
    // A movement on the very day does not count as later, so the 9th answers true and the 10th
    // false.
    EXPECT_TRUE(PossuiMovimentoAposData(bem, D(9, 5, 2021)) && !PossuiMovimentoAposData(bem, D(10, 5, 2021)));
    EXPECT_TRUE(EhUltimaBaixaDoDia(controle) && !EhUltimaBaixaDoDia(controle - 1));
    const auto mesma =
        std::make_shared<TConfiguracaoFiscal>(TDadosConfiguracao{.CodigoBem = bem, .DataInicial = Compra, .PercentualEncargo = 10});
    // This is what remains accumulated on the 600 after the write-off took its share.
    EXPECT_EQ(PegarEncargoAcumuladoParaConfiguracao(mesma, D(10, 5, 2021)), 81.62);
    // The asset has no straight-line months stored, so the figure is worked out from the
    // configuration: 1000 over 50 months is 20, and three months make 60.
    EXPECT_EQ(PegarEncargoAcumuladoParaConfiguracao(
                  std::make_shared<TConfiguracaoLinhaReta>(
                      TDadosConfiguracao{.CodigoBem = bem, .TipoConfiguracao = 1, .DataInicial = Compra, .VidaUtil = 50, .Valor = 1000}),
                  D(31, 3)),
              60);

    // Cancelling joins the two allocations again, restores all 120 months and removes both the
    // write-off and its operation.
    CancelarBaixa(bem, controle);
    EXPECT_EQ(Alocacoes(), "01/01/2020,,10,1000");
    EXPECT_EQ(Encargos(), "120,1000");
    EXPECT_FALSE(PegarTemRegistro("PATBAIXABEMCONTACONTABIL") || PegarTemRegistro("PATCONTROLEOPERACAO"));
}

// Half is sold on 31 October, so November is the first month at half its charge. Methods 1, 2 and
// 4 go from 20 to 10. Method 3 falls by the digits of 60 months, whose sum is 1830: month 11
// weighs 50, 1200 × 50 / 1830 is 32.79, and half is 16.39. Method 5 rises, so month 11 weighs 11:
// 7.21, and half is 3.61.
TEST_F(Regeneration, WhatIsLeftAfterASaleGoesOnAtItsShareInEveryMethod)
{
    const struct {
        int Metodo;
        QString Colunas;
        VariantList Valores;
        double Novembro;
    } casos[] = {{1, "PERCENTUALENCARGO", {20}, 10},
                 {2, "VIDAUTIL, VALORSOCIETARIO", {60, 1200}, 10},
                 {3, "VIDAUTIL, VALORSOCIETARIO", {60, 1200}, 16.39},
                 {5, "VIDAUTIL, VALORSOCIETARIO", {60, 1200}, 3.61},
                 {4, "PRODUCAOTOTALUNIDADES, PRODUCAOMENSALUNIDADES, VALORSOCIETARIO", {60, 1, 1200}, 10}};
    for (const int forma : {1, 2})
        for (const auto &caso : casos) {
            Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = ?", {forma});
            const int64_t bem = CriarBem(1200, 0);
            Configurar(bem, caso.Metodo, 1, Compra, caso.Colunas, caso.Valores);
            RegerarEncargos(bem, Compra);
            EXPECT_EQ(Saldo(bem), 1200) << caso.Metodo;
            Baixar(bem, D(31, 10), 600);
            for (const TDateTime desde : {D(1, 1, 2022), Compra}) {
                EXPECT_EQ(Linhas("select VALOR from PATENCCONTACONTABIL where DATAINICIAL = '2020-11-01' and CODIGOBEM = "
                                 + QString::number(bem)),
                          QString::number(caso.Novembro))
                    << caso.Metodo;
                EXPECT_NEAR(Saldo(bem), 600, 0.001) << caso.Metodo << ' ' << forma;
                RegerarEncargos(bem, desde);
            }
        }
}

// The typed amount counts towards the total and is shared by the sale like any other charge.
// Before the sale the book ends at 1000, after it at 400, and making all months again may not
// change that.
TEST_F(Regeneration, ASaleAfterAnAccumulatedChargeLeavesTheRestToBeDepreciated)
{
    for (const double acumulado : {500, 300}) {
        const int64_t bem = CriarBem(1000, 10);
        Executar("update PATCFGBEM set ENCARGOACUMULADO = ? where CODIGOBEM = ?", {acumulado, bem});
        RegerarEncargos(bem, Compra);
        EXPECT_EQ(Saldo(bem), 1000);
        Baixar(bem, D(31, 12), 600);
        EXPECT_EQ(Saldo(bem), 400);
        RegerarEncargos(bem, Compra);
        EXPECT_EQ(Saldo(bem), 400);
    }
}

// With 700 typed, the 20 a month follow from 1200 over 60 months and not from the 500 still to
// charge. August is split at the 10th: 20 × 10 / 31 is 6.45. The sale takes a third of 700 + 100 +
// 6.45, which is 268.82. The other 21 days charge two thirds of 20, so 9.03, and full months then
// vary between 13.33 and 13.34.
TEST_F(Regeneration, AConvertedAssetThatIsSoldInPartAndMovedHasTheSameMonthsHoweverTheyAreMade)
{
    for (const int forma : {1, 2}) {
        Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = ?", {forma});
        const int64_t bem = CriarBem(1200, 0, D(10, 5, 2015));
        Configurar(bem, 2, 1, D(1, 3), "VIDAUTIL, VALORSOCIETARIO, ENCARGOACUMULADO", {60, 1200, 700});
        const auto meses = [&](const QString &condicao) {
            return Linhas(QString("select VALOR from PATENCCONTACONTABIL where CODIGOBEM = %1 and %2 order by DATAINICIAL, TIPOENCARGO")
                              .arg(bem)
                              .arg(condicao));
        };
        RegerarEncargos(bem, D(1, 3));
        Baixar(bem, D(10, 8), 400);
        EXPECT_EQ(meses("DATAINICIAL between '2020-07-01' and '2020-10-01'"), "20; 6.45; 268.82; 9.03; 13.34; 13.33");
        Transferir(bem, D(20, 10), 1, 200);
        EXPECT_EQ(Saldo(bem), 800);
        // This listing comes from months made movement by movement; making them all in one run
        // must give the same text.
        const QString antes = meses("1 = 1");
        RegerarEncargos(bem, D(1, 3));
        EXPECT_EQ(meses("1 = 1"), antes);
    }
}

// The movements are first entered one at a time, each making months from its own date, and then
// everything is made again from the purchase. Both ways must agree row by row. The figures place
// movements close to the end of the charges or past it: at 92 per cent a year 9624.92 is spent in
// about 13 months, so the transfer of January 2021 comes just before the end and the sale of May
// 2022 long after it.
TEST_F(Regeneration, MovementsBeforeOrAfterTheEndAddNoChargesWhenAllMonthsAreMadeAgain)
{
    // A sale where a value is given, else a transfer.
    const struct {
        double Valor, Taxa, Acumulado;
        TDateTime Compra;
        std::vector<std::pair<TDateTime, double>> Movimentos;
    } casos[] = {{11752.8, 20, 235.06, D(16, 5, 2021), {{D(9, 3, 2022), 0}}},
                 {5653.8, 25, 3901.12, D(1, 2, 2021), {{D(15, 6, 2021), 2657.29}, {D(7, 7, 2022), 539.37}}},
                 {5506.96, 10, 0, D(1, 7), {{D(1, 8), 2312.92}}},
                 {2247.49, 59, 0, D(27, 1), {{D(10, 3, 2021), 292.17}, {D(14, 8, 2021), 1505.6}, {D(13, 1, 2022), 400.25}}},
                 {9624.92, 92, 0, D(18, 1), {{D(26, 1, 2021), 0}, {D(31, 5, 2022), 5389.96}}}};
    for (const int forma : {1, 2})
        for (const auto &caso : casos) {
            Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = ?", {forma});
            const int64_t bem = CriarBem(caso.Valor, caso.Taxa, caso.Compra);
            Executar("update PATCFGBEM set ENCARGOACUMULADO = ? where CODIGOBEM = ?", {caso.Acumulado, bem});
            RegerarEncargos(bem, caso.Compra);
            double resta = caso.Valor;
            for (const auto &[dia, valor] : caso.Movimentos) {
                // A transfer carries the value 0, so it leaves the expected rest as it was.
                valor == 0 ? Transferir(bem, dia, 2, 200) : Baixar(bem, dia, valor);
                resta -= valor;
            }
            const auto meses = [&] {
                return Linhas(
                    QString("select VALOR from PATENCCONTACONTABIL where CODIGOBEM = %1 order by DATAINICIAL, TIPOENCARGO").arg(bem));
            };
            const QString antes = meses();
            RegerarEncargos(bem, caso.Compra);
            EXPECT_EQ(meses(), antes) << caso.Valor << ' ' << forma;
            EXPECT_NEAR(Saldo(bem), resta, 0.001) << caso.Valor << ' ' << forma;
        }
}

// The typed 31.43 is eight months of 3.93 to within a cent. What is left, 439.95, must fit the
// other 112 months of the 120, without one more row for the rounding.
TEST_F(Regeneration, CentsOfRoundingAreNoMonthOfTheirOwn)
{
    for (const int metodo : {1, 2}) {
        const int64_t bem = CriarBem(471.38, 0);
        Configurar(bem, metodo, 1, Compra, "PERCENTUALENCARGO, VIDAUTIL, VALORSOCIETARIO, ENCARGOACUMULADO", {10, 120, 471.38, 31.43});
        RegerarEncargos(bem, Compra);
        EXPECT_EQ(Encargos("TIPOENCARGO = 1 and CODIGOBEM = " + QString::number(bem)), "112,439.95") << metodo;
    }
    // The last of 84 falling months weighs 1 in 3570, about 0.03 of the 100. Such small charges
    // must still add up to the whole value.
    const int64_t miudo = CriarBem(100, 0);
    Configurar(miudo, 3, 1, Compra, "VIDAUTIL, VALORSOCIETARIO", {84, 100});
    RegerarEncargos(miudo, Compra);
    EXPECT_EQ(Saldo(miudo), 100);
}

// The typed 900 and two years of 100 would make 1100. The balance stops at the cost of 1000 and
// leaves no month to charge.
TEST_F(Regeneration, AnOpeningBalanceStopsAtTheCostAndCountsNothingTwice)
{
    const int64_t antigo = CriarBem(1000, 10, D(1, 1, 2018));
    Executar("update PATCFGBEM set ENCARGOACUMULADO = 900");
    RegerarEncargos(antigo, Compra);
    EXPECT_EQ(Encargos(), "1,1000");

    // The second rate is typed with what the first one has charged.
    const int64_t duas = CriarBem(1000);
    // The 200 typed here equals the 24 months already charged at 10 per cent. Counted once, 800
    // remains for 48 months at 16.67, which makes 72 rows; counted twice, only 600 would remain.
    Configurar(duas, 1, 1, D(1, 1, 2022), "PERCENTUALENCARGO, ENCARGOACUMULADO", {20, 200});
    AtualizarDataFinalCFGs(duas);
    for (const TDateTime desde : {Compra, D(1, 1, 2022), D(1, 7, 2023)}) {
        RegerarEncargos(duas, desde);
        EXPECT_EQ(Encargos("CODIGOBEM = " + QString::number(duas)), "72,1000");
    }

    // A new fiscal year: the older months are there already.
    const int64_t bem = Depreciado(1200), deAntes = Depreciado(1200, 10, D(1, 1, 2018));
    Executar("update CFGEMPRESAPAT set DATAINICIALEXERC = ?", {D(1, 1, 2024)});
    nutilCFGPat_U::ControlePat().SetCodigoEmpresa(0);
    for (const int64_t codigo : {bem, deAntes}) {
        RegerarEncargos(codigo, D(1, 1, 2024));
        EXPECT_EQ(Saldo(codigo), 1200);
        EXPECT_EQ(Linhas("select max(DATAFINAL) from PATENCCONTACONTABIL where CODIGOBEM = " + QString::number(codigo)),
                  codigo == bem ? "31/12/2029" : "31/12/2027");
    }
}

// At 100 per cent the asset is spent within 2020. A third is written off in 2022: the 12 charges
// stay whole, and one row takes 400 out, for a sale and for a return alike.
TEST_F(Regeneration, WritingOffPartOfASpentAssetKeepsItsPast)
{
    const int64_t bem = Depreciado(1200, 100);
    for (const int forma : {1, 2})
        for (const int tipo : {nteVenda, nteDevolucao}) {
            Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = ?", {forma});
            const int64_t controle = Baixar(bem, D(10, 5, 2022), 400, tipo);
            for (const TDateTime desde : {D(1, 7, 2022), Compra}) {
                RegerarEncargos(bem, desde);
                EXPECT_EQ(Encargos("TIPOENCARGO = 1") + " " + Encargos("TIPOENCARGO > 1"), "12,1200 1,400") << forma << ' ' << tipo;
            }
            // Puts the full asset back, so that each pass starts from the same state.
            CancelarBaixa(bem, controle);
        }
    // Situation 4 marks the asset as spent; a later transfer must not set it back to in use.
    AtualizarTotalmenteDepreciados(1, D(31, 12, 2022));
    Transferir(bem, D(10, 5, 2022), 2, 200);
    EXPECT_EQ(Linhas("select SITUACAO from PATBEM"), "4");
}

// By the 10th, 53.33 has accumulated, and the sale of half takes 26.67. Ten more days at half the
// charge add 1.67, so the transfer moves 28.33, out with type 4 and in with type 5, and not the
// amount from before the sale.
TEST_F(Regeneration, ATransferCarriesOnlyWhatAnEarlierWriteOffOfItsMonthHasLeft)
{
    const int64_t bem = Depreciado(1200);
    Baixar(bem, D(10, 6), 600);
    Transferir(bem, D(20, 6), 2, 200);
    EXPECT_EQ(Linhas("select TIPOENCARGO, VALOR from PATENCCONTACONTABIL where TIPOENCARGO > 1 order by 1"), "3,26.67; 4,28.33; 5,28.33");
    EXPECT_EQ(Saldo(bem), 600);
}

// The write-off row has the type of the write-off itself and cancels the four months of 10.
// Starting from May, after the asset is gone, must leave that row. The update for spent assets
// must keep the situation and date the write-off set; cancelling clears both.
TEST_F(Regeneration, AWholeWriteOffSetsTheSituationAndOutlivesTheNextMonth)
{
    const int64_t bem = Depreciado(1200);
    for (const auto &[tipo, situacao] : {std::pair{2, 1}, {3, 2}, {7, 7}}) {
        const int64_t controle = Baixar(bem, D(30, 4), 0, tipo);
        RegerarEncargos(bem, D(1, 5));
        EXPECT_EQ(Encargos("TIPOENCARGO = 1") + " " + Encargos(QString("TIPOENCARGO = %1").arg(tipo)), "4,40 1,40");
        AtualizarTotalmenteDepreciados(1, Dia);
        EXPECT_EQ(Linhas("select SITUACAO, DATASITUACAO from PATBEM"), QString("%1,30/04/2020").arg(situacao));
        CancelarBaixa(bem, controle);
        EXPECT_EQ(Linhas("select SITUACAO, DATASITUACAO from PATBEM"), "0,");
    }
    // An asset worth 0 can be written off too. It adds no row, so the unfiltered query still finds
    // just the 120 of the first asset.
    Baixar(CriarBem(0), D(30, 4));
    EXPECT_EQ(Encargos(), "120,1200");
}

// After 400 and 100 the rest is 500, so the asset remains in use. The first write-off cannot be
// cancelled while the second of that day stands, and the refusal leaves both stored.
TEST_F(Regeneration, TwoWriteOffsOfOneDayLeaveTheAssetInUse)
{
    const int64_t bem = Depreciado(), primeira = Baixar(bem, D(10, 5), 400);
    Baixar(bem, D(10, 5), 100);
    RegerarEncargos(bem, D(1, 7));
    EXPECT_EQ(Linhas("select SITUACAO from PATBEM"), "0");
    EXPECT_EQ(BemPeloCodigo(bem)->ContasContabeis.Last()->Valor, 500);
    EXPECT_TRUE(Recusa([&] { CancelarBaixa(bem, primeira); }).contains("posteriores"));
    EXPECT_EQ(PegarQtdRegistro("PATBAIXABEMCONTACONTABIL"), 2);
}

// The five full months and 10 of 30 days come to 53.33, which leaves the old establishment and
// account with type 4 and enters the new ones with type 5. The two cancel out, so the total stays
// 1200. June's instalment of 83.33 is split by days: 10 give 27.78, and the other establishment
// gets the remaining 55.55.
TEST_F(Regeneration, ATransferCarriesWhatHasAccumulatedAndSharesTheCredit)
{
    const int64_t bem = Depreciado(1200);
    DarCredito(bem, 2, D(1, 3), D(28, 2, 2021));
    GerarCreditosDaconBem(bem);
    const int64_t controle = Transferir(bem, D(10, 6), 2, 200);
    EXPECT_EQ(Linhas("select TIPOENCARGO, CODIGOESTAB, CONTACTB, VALOR from PATENCCONTACONTABIL where TIPOENCARGO > 1 order by 1"),
              "4,1,100,53.33; 5,2,200,53.33");
    EXPECT_EQ(Saldo(bem), 1200);
    EXPECT_EQ(Creditos("CODIGOESTAB, QUOTAMENSAL", "PARCELA = 4 order by 1"), "1,27.78; 2,55.55");
    CancelarTransferencia(bem, controle);
    EXPECT_EQ(Encargos("CONTACTB = 100") + " " + Creditos("CODIGOESTAB, QUOTAMENSAL", "PARCELA = 4"), "120,1200 1,83.33");

    // A transfer on the last day of August leaves no day of September to the old establishment, so
    // the next instalment has a single row.
    Transferir(bem, D(31, 8), 2, 0);
    EXPECT_EQ(Creditos("CODIGOESTAB, QUOTAMENSAL", "PARCELA = 7"), "2,83.33");
    // Without its link to the allocation before it, a transfer cannot be followed, and the charges
    // are refused with this message.
    Executar("update PATBEMCONTACONTABIL set CODIGOORIGEM = null");
    EXPECT_EQ(Recusa([&] { RegerarEncargos(bem, Compra); }), "Inconsistência na Tranferência, a alocação anterior não foi localizada!");
}

// The revaluation splits the allocation on its date; quantity and value stay and only the
// corporate value becomes 1500. A later change to 1700 touches the open allocation alone, and
// cancelling joins the two again.
TEST_F(Regeneration, ARevaluationChangesTheCorporateValueOnly)
{
    const int64_t bem = Depreciado();
    Movimentar(bem, D(1, 1, 2022), [](const IBem &b) { TGeradorReavaliacao().EfetuarReavaliacao(b, D(1, 1, 2022), 1500); });
    EXPECT_EQ(Alocacoes(), "01/01/2020,31/12/2021,10,1000; 01/01/2022,,10,1000");
    EXPECT_EQ(Linhas("select VALORSOCIETARIO from PATBEMCONTACONTABIL order by 1"), "1000; 1500");
    AtualizarValorSocietarioAlocacoes(bem, 1700);
    EXPECT_EQ(Linhas("select VALORSOCIETARIO from PATBEMCONTACONTABIL order by 1"), "1000; 1700");
    Movimentar(bem, D(1, 1, 2022), [](const IBem &b) { TGeradorReavaliacao().CancelarReavaliacao(b, D(1, 1, 2022)); });
    EXPECT_EQ(Alocacoes(), "01/01/2020,,10,1000");
}

// Eleven instalments of 83.33 make 916.63, so the twelfth is 83.37 and the appropriated amount
// ends at exactly 1000. The taxes are 1.65 and 7.6 per cent of each instalment.
TEST_F(Regeneration, InstalmentsAddUpKeepTheirCodesAndFollowWhatIsLeft)
{
    const int64_t bem = Depreciado();
    DarCredito(bem, 2, D(1, 3), D(28, 2, 2021));
    const TnCreditos creditos = RegerarCreditosDaconBem(bem, Compra);
    ASSERT_EQ(creditos.size(), 12u);
    EXPECT_EQ(std::tuple(creditos[0]->QuotaMensal, creditos[0]->CreditoPis, creditos[0]->CreditoCofins), std::tuple(83.33, 1.37, 6.33));
    EXPECT_EQ(std::pair(creditos[11]->QuotaMensal, creditos[11]->ValorApropriado), std::pair(83.37, 1000.0));

    // Asset 99 has no instalments, hence 0. June and July count once for each tax, hence 4. The
    // last request finds code 51 in July only, as August still has 50.
    EXPECT_EQ(AtualizarCSTPisCofins({tcstAmbos, 1, D(1, 6), D(31, 7), 50, 51, "99"}), 0);
    EXPECT_EQ(AtualizarCSTPisCofins({tcstAmbos, 1, D(1, 6), D(31, 7), 50, 51}), 4);
    EXPECT_EQ(AtualizarCSTPisCofins({tcstCOFINS, 1, D(1, 7), D(31, 8), 51, 52}), 1);
    Baixar(bem, D(15, 8), 100);
    Baixar(bem, D(15, 11), 100);
    // The date falls inside June, and the whole month is made again. The codes changed above must
    // survive that, though the rows are new.
    RegerarCreditosDaconBem(bem, D(17, 6));
    EXPECT_EQ(Creditos("PARCELA, CDSITUATRIBUTPIS, CDSITUATRIBUTCOFINS", "PARCELA between 3 and 6 order by 1"),
              "3,50,50; 4,51,51; 5,51,52; 6,50,50");
    // A sale lowers the instalments from the month after it. August keeps 83.33 and September has
    // nine tenths, 75; the November sale shows in December as eight tenths, 66.66. The last one
    // again takes up the rounding.
    EXPECT_EQ(Creditos("PARCELA, QUOTAMENSAL", "PARCELA in (6, 7, 9, 10, 12) order by 1"), "6,83.33; 7,75; 9,75; 10,66.66; 12,66.7");
    // The month of the final write-off keeps its instalment, and none follows it.
    const int64_t fim = Baixar(bem, D(20, 12));
    EXPECT_EQ(Creditos("max(PERIODO)"), "01/12/2020");
    CancelarBaixa(bem, fim);

    // Kind 1 puts nothing in place of the instalments deleted from April on, and that of March,
    // before the date, stays.
    Executar("update PATCFGDACON set TIPODACONCREDITO = 1");
    EXPECT_TRUE(RegerarCreditosDaconBem(bem, D(1, 4)).empty());
    EXPECT_EQ(Creditos("PARCELA"), "1");
}

// The period from 15 March to 15 March touches 13 calendar months. Kind 2 still makes 12
// instalments, kind 5 a single one and kind 9 one for each month touched, and none of them passes
// the base of 1000.
TEST_F(Regeneration, CreditsStopWithTheirBase)
{
    const int64_t bem = CriarBem();
    DarCredito(bem, 2, D(15, 3), D(15, 3, 2021));
    for (const auto &[tipo, total] : {std::pair{2, "12,1000"}, {5, "1,1000"}, {9, "13,1000"}}) {
        Executar("update PATCFGDACON set TIPODACONCREDITO = ?", {tipo});
        RegerarCreditosDaconBem(bem);
        EXPECT_EQ(Creditos("count(*), sum(QUOTAMENSAL)"), total);
    }
}

// Establishment 1 holds the asset on days 1 to 10 and 21 to 30, establishment 2 on the 10 days
// between. The two stays are joined in one row with two thirds of the instalment.
TEST_F(Regeneration, TwoTransfersInAMonthShareOneInstalment)
{
    const int64_t bem = Depreciado();
    DarCredito(bem, 2, D(1, 3), D(28, 2, 2021));
    Transferir(bem, D(10, 6), 2, 0);
    Transferir(bem, D(20, 6), 1, 0);
    EXPECT_EQ(Creditos("CODIGOESTAB, QUOTAMENSAL", "PARCELA = 4 order by 1"), "1,55.56; 2,27.78");
}

// The return of half leaves 600 to be reached by the original end in 2029: the monthly charge
// falls, and the life does not get shorter. Once that end has passed, the asset counts as spent.
TEST_F(Regeneration, APartThatWasReturnedIsGone)
{
    const int64_t bem = Depreciado(1200);
    Baixar(bem, D(31, 12, 2021), 600, nteDevolucao);
    EXPECT_EQ(Saldo(bem), 600);
    EXPECT_EQ(Linhas("select max(DATAFINAL) from PATENCCONTACONTABIL"), "31/12/2029");
    AtualizarTotalmenteDepreciados(1, D(31, 12, 2030));
    EXPECT_EQ(Linhas("select SITUACAO from PATBEM"), "4");
}

// The purchase date decides, not the period of the credit, which is in 2020 for both. Five
// instalments of 200 give 3.3 and 15.2 at 1.65 and 7.6 per cent, then 4.2 and 19.3 at 2.1 and
// 9.65.
TEST_F(Regeneration, ImportsHaveHigherRatesSinceMay2015)
{
    const int64_t bem = CriarBem();
    DarCredito(bem, 9, D(1, 3), D(31, 7));
    Executar("update PATCFGDACON set ORIGEMBEM = 1");
    for (const auto &[compra, esperado] : {std::pair{D(30, 4, 2015), "3.3,15.2,1.65,7.6"}, {D(1, 5, 2015), "4.2,19.3,2.1,9.65"}}) {
        Executar("update PATBEM set DATAAQUISICAO = ?", {compra});
        RegerarCreditosDaconBem(bem);
        // The three tables are not joined, which works with one asset and one credit
        // configuration; the aliases PB and CF are what the rate expressions refer to.
        EXPECT_EQ(Linhas(QString("select distinct VALORPIS, VALORCOFINS, %1, %2 from PATCREDITODACON, PATBEM PB, PATCFGDACON CF")
                             .arg(SqlAliqPis(), SqlAliqCofins())),
                  esperado);
    }
}

// Kind 6 takes the 10 a month of the rate-based book, not the 100 of the straight-line one.
// RegerarEncargos makes the credits as well: from 9 February both use the new rate, and January
// keeps its 10.
TEST_F(Regeneration, CreditsThatFollowTheChargesComeFromTheNewOnesOrNothingChanges)
{
    const int64_t bem = CriarBem(1200);
    Configurar(bem, 2, 1, Compra, "VIDAUTIL, VALORSOCIETARIO", {12, 1200});
    DarCredito(bem, 6, Compra, D(31, 3));
    RegerarEncargos(bem, Compra);
    Executar("update PATCFGBEM set PERCENTUALENCARGO = 20");
    RegerarEncargos(bem, D(9, 2));
    EXPECT_EQ(Creditos("QUOTAMENSAL", "1 = 1 order by PARCELA"), "10; 20; 20");
    EXPECT_EQ(RegerarCreditosDaconBem(bem).back()->ValorApropriado, 30);

    nDMConexao.EsquecerComandos();
    // The constraint lets the first two instalments through at 50 and fails on the third, so the
    // error comes when charges and credits are already partly written. The old 10, 20 and 20 must
    // be back, and no charge of 50 may remain.
    Executar("alter table PATCREDITODACON add check (QUOTAMENSAL < 30 or PARCELA < 3)");
    Executar("update PATCFGBEM set PERCENTUALENCARGO = 50");
    EXPECT_THROW(RegerarEncargos(bem, Compra), EDatabaseError);
    EXPECT_EQ(Creditos("sum(QUOTAMENSAL)") + " " + Encargos("VALOR = 50"), "50 0,");
}

// The straight-line book is spent in June, giving situation 5, and the rate-based one in December,
// giving 6 for both. Asked again for May, the situation goes back to 0, while the date stays.
TEST_F(Regeneration, SpentBooksSetTheSituation)
{
    const int64_t bem = CriarBem(1200, 100);
    Configurar(bem, 2, 1, Compra, "VIDAUTIL, VALORSOCIETARIO", {6, 600});
    RegerarEncargos(bem, Compra);
    for (const auto &[dia, esperado] :
         {std::pair{D(31, 5), "0,"}, {D(30, 6), "5,30/06/2020"}, {Dia, "6,31/12/2020"}, {D(31, 5), "0,31/12/2020"}}) {
        AtualizarTotalmenteDepreciados(1, dia);
        EXPECT_EQ(Linhas("select SITUACAO, DATASITUACAO from PATBEM"), esperado);
    }
    // The straight-line book has charged 600. Against 700 it is not spent, so only the other book
    // counts and gives 4; with a residual value of 100 the 600 are enough, and 6 returns.
    for (const auto &[residual, situacao] : {std::pair{0, "4"}, {100, "6"}}) {
        Executar("update PATCFGBEM set VALORSOCIETARIO = 700, VALORRESIDUAL = ?", {residual});
        AtualizarTotalmenteDepreciados(1, Dia);
        EXPECT_EQ(Linhas("select SITUACAO from PATBEM"), situacao);
    }

    // With 200 left it was reviewed to 300.
    Executar("delete from PATBEM");
    const int64_t revisto = CriarBem(600, 0);
    Configurar(revisto, 2, 1, Compra, "VIDAUTIL, VALORSOCIETARIO", {6, 600});
    Configurar(revisto, 2, 1, D(1, 5), "VIDAUTIL, VALORSOCIETARIO", {3, 300});
    AtualizarDataFinalCFGs(revisto);
    RegerarEncargos(revisto, Compra);
    // By June 400 and 200 have been charged, as much as the first value of 600, yet the review
    // still has 100 to go. The asset is spent only in July.
    for (const auto &[dia, situacao] : {std::pair{D(30, 6), "0"}, {D(31, 7), "5"}}) {
        AtualizarTotalmenteDepreciados(1, dia);
        EXPECT_EQ(Linhas("select SITUACAO from PATBEM"), situacao);
    }
}

// The checks come in pairs, one on the asset concerned and one on the other, so that an answer
// taken from the wrong asset shows. The first expectation needs an empty table and must stay ahead
// of the inserts.
TEST_F(Regeneration, SmallServicesAnswerOfTheirOwnAsset)
{
    EXPECT_TRUE(NaoPossuiBensCadastrados(1));
    const int64_t parte = CriarBem(), todo = CriarBem(1000, 0);
    InsertRegistro("PATAGLUTINACAO", "CODIGOAGLUTINACAO, CODIGOBEM, CODIGOBEMAGLUTINADO", {1, parte, todo});
    EXPECT_TRUE(BemAglutinado(parte) && BemOriginadoAglutinacao(todo) && PossuiConfiguracaoFiscal(parte));
    EXPECT_FALSE(BemAglutinado(todo) || BemOriginadoAglutinacao(parte) || PossuiConfiguracaoFiscal(todo) || NaoPossuiBensCadastrados(1));
    EXPECT_EQ(Recusa([&] { VerificaSeBemPertenceEmpresa(parte, 2); }), "O lançamento 1 não existe ou pertence a outra empresa!");
    // Joined, the three answers hold the text just once: a lower-case letter or a longer code does
    // not add another.
    EXPECT_EQ(DescrisaoOrigemContabil("D") + DescrisaoOrigemContabil("d") + DescrisaoOrigemContabil("DE"), "Crédito DACON");
    // The rate is yearly, so 10 per cent of 12000 over 12 months is 100; the life is in months, so
    // 12000 over 60 is 200.
    EXPECT_EQ(std::pair(CalcularQuotaMensalFiscal(12000, 10), CalcularQuotaMensalLinhaReta(12000, 60)), std::pair(100.0, 200.0));

    // Of the two entries only that of object 9 has a conversion history. It receives the code of
    // the converted asset, 2, and the other stays null.
    for (const int antigo : {8, 9}) {
        Linha("PATRIMONIOOBJCTB", "CODIGOPATRIMONIOOBJCTB", {antigo});
        Linha("LCTOBEM", "CODIGOESTAB, CHAVELCTOBEM, CODIGOPATRIMONIOOBJCTB", {1, antigo, antigo});
    }
    Linha("PATHISTORICOCONVERSAO", "CODIGOHISTORICOCONVERSAO, CODIGOPATRIMONIOOBJCTB, CODIGOBEM", {1, 9, todo});
    AtualizarBensCIAPFiscal(1);
    EXPECT_EQ(Linhas("select CODIGOBEM from LCTOBEM order by CHAVELCTOBEM"), "; 2");
}

}
