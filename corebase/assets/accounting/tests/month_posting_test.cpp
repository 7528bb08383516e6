/*
 * Checks the monthly posting of fixed assets against a database, from the working rows through the
 * entries to their writing and clearing. The tests create assets, charges and rules, move assets
 * through the write-off and transfer generators, and compare sums or short texts with literals.
 * Amounts are often chosen so that a sum shows which rows went into it, such as 1, 2, 20 and 300.
 * Working rows stay loaded until they are released, and some settings outlive a test, so each
 * helper or test has to release or restore what it touches.
 */
#include "nBensDeTeste.h"
#include "nControleMensagem.h"
#include "nDateUtil.h"
#include "nPatFactoryGerador.h"
#include "nPatRepositorios.h"
#include "nPatServicoContabilizacaoCalvessa.h"
#include "nPatServicos.h"
#include "nPrograma.h"
#include "nProgresso.h"

using namespace nContabilizacao;
using namespace nPatContabilizacao;
using namespace nPatRepositorios;
using namespace nPatRepositorioContabilizacao::TnPatRespositorioContabilizacao;
using namespace nPatServicoContabilizacao;
using namespace nPatServicoContabilizacaoCalvessa;
using nPatServicos::TnPatServicos::Movimentar;

namespace {

// Assets sit on accounts 100 and 101, and rules debit 300 and credit 110. Table 100 starts without
// lines, so nothing is posted until a test adds some.
struct AssetPosting : Bens {
    void SetUp() override
    {
        Bens::SetUp();
        // Type 2 lets an account take entries; the test of writing turns 301 into type 1 and is
        // refused.
        for (const auto &[conta, classificacao] : {std::pair{100, "1.1"}, {101, "1.2"}, {110, "1.9"}, {3, "3"}, {300, "3.1"}, {301, "3.2"}})
            Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {conta, classificacao, 2, QString("Conta %1").arg(conta)});
        for (const int centro : {5, 6, 7})
            Linha("CENTROCUSTO", "CODIGOCENTROCUSTO", {centro});
        Linha("PATTABELACTB", "CONTACTB", {100});
    }
    // Only account 3 is listed, and 300 and 301 take cost centres through it, as their
    // classifications 3.1 and 3.2 stand below its "3". Account 110, classified 1.9, stays outside.
    static void UsarCentros()
    {
        Linha("CFGEMPRESACTB", "UTILCENTROCUSTO", {"1"});
        Linha("PLESPECCENCUS", "CONTACTB", {3});
    }
    /// Debit on 300, credit on 110.
    void Regra(const char *formula, const char *complemento = "", const char *tipo = "LF", int estab = 0)
    {
        // Both sides get the same formula, type and text, which lets them pair into one entry. The
        // debit takes the lower sequence: 1 and 2 for the first rule, 3 and 4 for the next.
        for (const auto &[lado, conta] : {std::pair{1, 300}, {-1, 110}})
            Linha("PATTABELACTBLCTO",
                  "CONTACTB, SEQ, CODIGOESTAB, TIPOLANCAMENTO, NATUREZA, CONTACTBLCTO, COMPLHISTCTB, REGRAVALORLCTOCTB, LOTE",
                  {100, ++seq, estab, tipo, lado, conta, complemento, formula, 5});
    }
    // One month's charge, written straight to the table so that its value is exact. Method and
    // book together choose the variable: 1 and 1 give VlrEnc, 2 and 1 VlrEncSoc, 2 and 2
    // VlrEncJus.
    static void Encargo(int64_t bem, double valor, int centro = 0, int local = 0, int metodo = 1, int livro = 1, TDateTime mes = Inicio)
    {
        Linha("PATENCCONTACONTABIL",
              "CODIGOENCCONTACONTABIL, CODIGOBEM, CODIGOESTAB, CONTACTB, CODIGOCENTROCUSTO, CODIGOLOCALFISICO, DATAINICIAL, "
              "DATAFINAL, VALOR, TIPOENCARGO, TIPODEPRECIACAO, TIPOCONFIGURACAO",
              {PegarProximaSequence("GEN_CODIGOENCCONTACONTABIL"), bem, 1, 100, centro, local, mes, mes, valor, 1, metodo, livro});
    }
    // The word "Sinistro" is what [DESCRSUMARIA] and the SUMARIA field show later.
    static void Baixar(int64_t bem, double valor, TnTipoEncargo tipo, TDateTime dia = Dia)
    {
        Movimentar(bem, Compra, [&](const IBem &b) {
            nPatFactoryGerador::TGeradorBaixa().EfetuarBaixa(
                b,
                std::make_shared<TBaixaInfo>(
                    TBaixaInfo{dia, 1, valor, tipo, 0, "Sinistro", TControleOperacaoFactory::NovoControleOperacao(dia)}));
        });
    }
    // Account 0 leaves the asset on the account it has, so a move to another branch needs only the
    // branch.
    static void Transferir(int64_t bem, int estab, int conta, int centro = 0, TDateTime dia = Dia)
    {
        Movimentar(bem, Compra, [&](const IBem &b) {
            nPatFactoryGerador::TGeradorTransferencia().EFetuarTranferencia(
                b,
                std::make_shared<TTransferenciaInfo>(
                    TTransferenciaInfo{dia, 1, estab, conta, centro, 0, false, TControleOperacaoFactory::NovoControleOperacao(dia)}));
        });
    }
    /// The sums of some variables over an account's working rows of March.
    static QString Somas(const QString &variaveis, int conta = 100, int estab = 1)
    {
        const auto dados = CarregarDadosPeriodo(1, estab, conta, Dia, false);
        // Without this the next load would return these same rows, whatever month, branch or
        // account it asked for. The sums below still work because the loaded data set is held
        // here.
        DestruirSQLS();
        QStringList somas;
        for (const QString &variavel : variaveis.split(' '))
            somas << NumeroParaTexto(dados->Agregar("SUM(" + variavel + ')').AsFloat());
        return somas.join(' ');
    }
    static QString Acumulado(int tipo)
    {
        // The accumulated charges that the generators wrote themselves serve as the expected
        // value, so the tests don't repeat their calculation.
        return Valor("select sum(VALOR) from PATENCCONTACONTABIL where TIPOENCARGO = ? and TIPODEPRECIACAO = 1", {tipo}).AsString();
    }
    /// "type debit/credit value complement centre=split …"
    QString Texto() const
    {
        QStringList linhas;
        for (const auto &item : grupo.Lancamentos) {
            const auto &l = dynamic_cast<TnPatLancamento &>(*item);
            QString linha = QString("%1 %2/%3 %4 %5")
                                .arg(l.TipoLancamento)
                                .arg(l.ContaCtbDebito)
                                .arg(l.ContaCtbCredito)
                                .arg(l.Valor)
                                .arg(l.ComplHistCtb)
                                .trimmed();
            // The sign shows the side: a debit split of 60 prints as 6=60, a credit one as 6=-60.
            for (const auto &g : l.Gerenciais)
                linha += QString(" %1=%2").arg(g->CodigoCentroCusto).arg(g->Natureza * g->Valor);
            linhas << linha;
        }
        return linhas.join('|');
    }
    // Starts from an empty group, so the text shows this run alone. The service comes from the
    // factory, so settings that choose a variant take effect here.
    QString Gerar(const char *tipos = "LN;LS;LF", bool contaDoBem = false, TDateTime mes = Dia)
    {
        grupo.Lancamentos.clear();
        TnPatFactoryContabilizacao::NovoServicoContabilizacao()->GerarLancamentos(grupo, 1, 1, mes, tipos, contaDoBem);
        return Texto();
    }
    // Builds an entry by hand, without rules or working rows, for the tests of writing and
    // clearing. The related asset is what gives it a row in PATTABELACTBLCTOCTB.
    TnPatLancamento &Lancar(TDateTime dia, int debito, int credito, int estab = 1)
    {
        auto &l = grupo.AddLancamento<TnPatLancamento>();
        std::tie(l.CodigoEmpresa, l.CodigoEstab, l.DataLcto, l.ContaCtbDebito, l.ContaCtbCredito, l.Valor, l.TipoLancamento) =
            std::tuple(1, estab, dia, debito, credito, 10, "LN");
        l.AddBenRelac({.CodigoBem = 1, .Periodo = dia});
        return l;
    }

    TGrupoLancamento grupo{NovoLancamento<TnPatLancamento>};
    int seq = 0;
};

// ---- working rows

TEST_F(AssetPosting, ChargesAreSummedByBookAndKeptUntilReleased)
{
    const int64_t bem = CriarBem();
    Encargo(bem, 1, 0, 8);
    Encargo(bem, 2, 0, 9);
    Encargo(bem, 20, 0, 9, 2, 1);
    Encargo(bem, 300, 0, 9, 2, 2);
    Encargo(bem, 4000, 0, 9, 1, 2);
    Encargo(bem, 50000, 0, 9, 1, 1, Fim + 1);
    // VlrEnc is 1 + 2 from two places. The 4000, of method 1 in book 2, goes into none of these
    // variables, and the 50000 belongs to April.
    EXPECT_EQ(Somas("VlrEnc VlrEncSoc VlrEncJus VlrBem"), "3 20 300 0");
    EXPECT_EQ(Somas("VlrEnc", 101) + Somas("VlrEnc", 100, 2), "00");
    // With true the rows are also split by physical place, here 8 and 9.
    EXPECT_EQ(CarregarDadosPeriodo(1, 1, 100, Dia, true)->RecordCount(), 2);
    // Nothing was released since the last load, so asking for April still gives March's single row
    // with 3, and not the 50000.
    const auto abril = CarregarDadosPeriodo(1, 1, 100, Fim + 1, false);
    EXPECT_EQ(std::pair(abril->RecordCount(), (*abril)["VlrEnc"].AsFloat()), std::pair(1, 3.0));
    EXPECT_EQ((*abril)["DescrisaoConta"].AsString(), "Conta 100");
}

TEST_F(AssetPosting, APartialWriteOffAndALaterTransferPostWhatMoved)
{
    const int64_t bem = CriarBem();
    Configurar(bem, 2, 1, Compra, "VIDAUTIL, VALORSOCIETARIO", {100, 500});
    Baixar(bem, 400, nteVenda);
    Transferir(bem, 1, 101, 0, Dia + 5);
    // Selling 400 of 1000 is 40%, hence 200 of the corporate 500. The transfer five days later
    // moves what is left, 600 and 300.
    EXPECT_EQ(Somas("VlrVenda VlrVendaSoc VlrVendaJus VlrPerda VlrSaiTransf VlrSaiTransfSoc VlrEntTransf"), "400 200 0 0 600 300 0");
    EXPECT_EQ(Somas("VlrEncVenda VlrSaiTransfEnc"), Acumulado(nteVenda) + ' ' + Acumulado(nteTransfSaida));
    EXPECT_EQ(Somas("VlrVenda VlrSaiTransf VlrEntTransf VlrEntTransfEnc", 101), "0 0 600 " + Acumulado(nteTransfEntrada));
}

TEST_F(AssetPosting, WriteOffsOfOneDayAllCountOnce)
{
    const int64_t bem = CriarBem();
    for (const auto &[valor, tipo] : {std::pair{100, ntePerda}, {200, ntePerda}, {300, nteDevolucao}})
        Baixar(bem, valor, tipo, Fim);
    // Three write-offs on the last day of the month: the losses add up to 100 + 200, and the
    // return of 300 stays apart. They still make a single working row.
    EXPECT_EQ(Somas("VlrPerda VlrDevol VlrEncPerda VlrEncDevol"), "300 300 " + Acumulado(ntePerda) + ' ' + Acumulado(nteDevolucao));
    const auto dados = CarregarDadosPeriodo(1, 1, 100, Dia, false);
    EXPECT_EQ(std::pair(dados->RecordCount(), (*dados)["SUMARIA"].AsString()), std::pair(1, QString("Sinistro")));
}

TEST_F(AssetPosting, LandMovesWithoutChargesButAChangeOfCostCentreIsNothing)
{
    const int64_t comTaxa = CriarBem(1000, 0), terreno = CriarBem(500, 0);
    // One asset has a configuration with rate zero and the other has none; both must move with
    // their full value, 1000 + 500. The asset of 70 only changes its cost centre, so it appears in
    // neither branch.
    Configurar(comTaxa, 1, 1, Compra, "PERCENTUALENCARGO", {0});
    for (const int64_t bem : {comTaxa, terreno})
        Transferir(bem, 2, 0);
    Transferir(CriarBem(70), 1, 0, 5);
    EXPECT_EQ(Somas("VlrSaiTransf VlrEntTransf") + '|' + Somas("VlrSaiTransf VlrEntTransf", 100, 2), "1500 0|0 1500");
    // The later sale counts in branch 2, where the land stands by then.
    Baixar(terreno, 200, nteVenda, Dia + 1);
    EXPECT_EQ(Somas("VlrVenda", 100, 2), "200");
}

TEST_F(AssetPosting, ACreditIsPostedOnceInTheMonthOfATransfer)
{
    const int64_t deFilial = CriarBem(), deConta = CriarBem();
    Transferir(deFilial, 2, 0);
    Transferir(deConta, 1, 101);
    // The powers of ten tell the rows apart: each branch gets its own credit, 1 and 20, the 300
    // goes to the account the asset moved to, and April's 4000 shows up nowhere. COFINS is twice
    // PIS throughout.
    for (const auto &[bem, estab, mes, pis] :
         {std::tuple{deFilial, 1, Inicio, 1}, {deFilial, 2, Inicio, 20}, {deConta, 1, Inicio, 300}, {deConta, 1, Fim + 1, 4000}})
        InsertRegistro("PATCREDITODACON", "CODIGOBEM, CODIGOESTAB, PERIODO, QUOTAMENSAL, VALORPIS, VALORCOFINS",
                       {bem, estab, mes, 9, pis, 2 * pis});
    DarCredito(deFilial, 2, Inicio, Fim);
    EXPECT_EQ(Somas("VlrQuota VlrCredPIS VlrCredCOFINS VlrBaseCalculo"), "9 1 2 500");
    EXPECT_EQ(Somas("VlrCredPIS VlrBaseCalculo", 100, 2) + ' ' + Somas("VlrCredPIS", 101), "20 500 300");
    // With this credit type the base is the quota, 9, instead of 500.
    Executar("update PATCFGDACON set TIPODACONCREDITO = 7");
    EXPECT_EQ(Somas("VlrBaseCalculo"), "9");
}

TEST_F(AssetPosting, AnAssetIsBoughtOnceAndAMergedOneNever)
{
    // The product is a global setting, so its old value is kept and put back on the last line.
    // EXPECT lets the test run on to it after a failure, which ASSERT would not.
    const int produto = std::exchange(Programa().Produto, 0);
    const int64_t novo = CriarBem(1000, 10, Dia), conjunto = CriarBem(70, 10, Dia);
    // Two charge rows in different cost centres would double the purchase if it were joined to
    // each of them.
    Encargo(novo, 1, 5);
    Encargo(novo, 1, 6);
    // Assets of 30 and 40 are merged into the one of 70. It counts as a merger on both sides, 70
    // and 70, but not as a purchase, so VlrBem stays at 1000.
    for (const int valor : {30, 40})
        InsertRegistro("PATAGLUTINACAO", "CODIGOAGLUTINACAO, CODIGOBEM, CODIGOBEMAGLUTINADO, DATAAGLUTINACAO",
                       {valor, CriarBem(valor), conjunto, Dia});
    InsertRegistro("VALORADICIONAL", "CODIGOVALORADICIONAL", {4});
    // Only the document of type 0 counts, with 1100 and 15; type 1 would show as 1101 and 16.
    for (const int tipo : {0, 1}) {
        InsertRegistro("LCTODOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL, VALORCONTABIL, DATALCTO", {tipo, 1100 + tipo, Dia});
        InsertRegistro("PATBEMDOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL, CODIGOBEM, TIPODOCUMENTO", {tipo, novo, tipo});
        InsertRegistro("DOCUMENTOVALORADICIONAL", "CODIGODOCUMENTOFISCAL, CODIGOVALORADICIONAL, VALOR", {tipo, 4, 15 + tipo});
    }
    EXPECT_EQ(Somas("VlrBem VlrContBem DocAdic4 VlrAglutinacao VlrAglutinacaoBaixa"), "1000 1100 15 70 70");
    Programa().Produto = 2;
    EXPECT_EQ(Somas("VlrBem"), "1000");
    Programa().Produto = produto;
}

TEST_F(AssetPosting, WhatIsntDepreciatedYetIsBoughtToo)
{
    CriarBem(500, 0, Dia);
    const int64_t bem = CriarBem(1000, 10, Dia);
    // Charges start only in April, yet the purchase belongs to March: 500 + 1000, and 900 in the
    // corporate book.
    Executar("update PATCFGBEM set DATAINICIAL = '2024-04-01'");
    Configurar(bem, 2, 1, Fim + 1, "VALORSOCIETARIO", {900});
    // The number doesn't fit in 32 bits and must reach the text whole. As the text differs for
    // each asset, the two purchases aren't merged.
    Executar("update PATBEM set NUMEROBEM = 202400000123 where CODIGOBEM = ?", {bem});
    EXPECT_EQ(Somas("VlrBem VlrSocBem"), "1500 900");
    Regra("VlrBem", "[NUMEROBEM]");
    EXPECT_EQ(Gerar("LF"), "LF 300/110 500 501|LF 300/110 1000 202400000123");
}

TEST_F(AssetPosting, TheAssetsOfAnInvoiceShareIt)
{
    const int produto = std::exchange(Programa().Produto, 0);
    const int64_t um = CriarBem(100, 10, Dia), dois = CriarBem(100, 10, Dia), tres = CriarBem(100, 10, Dia);
    InsertRegistro("VALORADICIONAL", "CODIGOVALORADICIONAL", {4});
    for (const auto &[documento, valor] : {std::pair{7, 1000}, {8, 50}}) {
        InsertRegistro("LCTODOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL, VALORCONTABIL, DATALCTO", {documento, valor, Dia});
        InsertRegistro("DOCUMENTOVALORADICIONAL", "CODIGODOCUMENTOFISCAL, CODIGOVALORADICIONAL, VALOR", {documento, 4, valor / 100.0});
    }
    // Invoice 7 is shared by three equal assets, and a third of 1000 isn't exact; the shares must
    // still add up to 1000 + 50, and those of the additional value to 10 + 0.5.
    for (const auto &[documento, bem] : {std::pair<int64_t, int64_t>{7, um}, {7, dois}, {7, tres}, {8, um}})
        InsertRegistro("PATBEMDOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL, CODIGOBEM, TIPODOCUMENTO", {documento, bem, 0});
    EXPECT_EQ(Somas("VlrContBem DocAdic4"), "1050 10.5");
    Programa().Produto = produto;
}

TEST_F(AssetPosting, TheConfigurationInForceGivesTheAccountAndThePurchaseTheValue)
{
    const int64_t bem = CriarBem();
    Cadastrar("PLANOESPEC", {400});
    // Account 400 is valid up to the day before the month, so March's charge must go to 301, from
    // the configuration that starts then.
    Executar("update PATCFGBEM set CONTACTBENCARGO = 400, DATAFINAL = ?", {Inicio - 1});
    Configurar(bem, 1, 1, Inicio, "PERCENTUALENCARGO, CONTACTBENCARGO", {20, 301});
    for (const auto &[desde, valor] : {std::pair{Compra, 1000}, {Inicio, 800}})
        Configurar(bem, 2, 1, desde, "VIDAUTIL, VALORSOCIETARIO", {100, valor});
    Encargo(bem, 10);
    Regra("vlrenc", "", "LN");
    EXPECT_EQ(Gerar("LN", true), "LN 301/110 10");
    Baixar(bem, 500, nteVenda);
    // Half of the asset is sold. The corporate part is half of the 1000 valid at purchase, not
    // half of the 800 valid from March.
    EXPECT_EQ(Somas("VlrVenda VlrVendaSoc"), "500 500");
}

TEST_F(AssetPosting, ASplitEntryHasTheTextsOfItsFirstValueAndLosesNoCent)
{
    UsarCentros();
    const int64_t bem = CriarBem(1000, 0);
    Configurar(bem, 1, 1, Compra, "PERCENTUALENCARGO", {0});
    // The charge puts a row without a sale in centre 5, while the sale falls in centre 6. The
    // entry's text must come from the row that has the value.
    Encargo(bem, 1, 5);
    Executar("update PATBEMCONTACONTABIL set CODIGOCENTROCUSTO = 6");
    Baixar(bem, 10, nteVenda);
    Regra("VlrVenda", "[DESCRSUMARIA]");
    for (const auto &[centro, parte] : {std::pair{5, 33.33}, {6, 33.33}, {7, 33.34}})
        Linha("RATCENTROCUSTO", "CONTACTB, CODIGOCENTROCUSTO, PERCRATEIO", {300, centro, parte});
    EXPECT_EQ(Gerar(), "LF 300/110 10 Sinistro 6=10");
    Executar("update CFGEMPRESAPAT set UTILIZARATEIOGERENCIAL = '1'");
    AtualizarDM("TnPatDMControleEstab");
    // The shares of 10 round to 3.33 each, which makes 9.99; centre 7 gets the missing cent.
    EXPECT_EQ(Gerar(), "LF 300/110 10 Sinistro 7=3.34 6=3.33 5=3.33");
}

TEST_F(AssetPosting, APurchaseStaysWhereTheAssetBeganTheMonth)
{
    const int produto = std::exchange(Programa().Produto, 0);
    const int64_t deConta = CriarBem(1000, 10, Inicio), deFilial = CriarBem(70, 10, Inicio), antigo = CriarBem(5);
    // Two assets are bought on the first day of the month and moved on a later one, so the
    // purchase stays on account 100 in branch 1 and the transfer is posted as well. The old asset
    // moved the day before the month began: its freight of 2 goes to 101, and its transfer isn't
    // March's.
    Transferir(deConta, 1, 101);
    Transferir(deFilial, 2, 0);
    Transferir(antigo, 1, 101, 0, Inicio - 1);
    InsertRegistro("VALORADICIONAL", "CODIGOVALORADICIONAL", {4});
    for (const auto &[bem, frete] : {std::pair{deConta, 15}, {antigo, 2}}) {
        InsertRegistro("LCTODOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL, DATALCTO", {bem, Dia});
        InsertRegistro("PATBEMDOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL, CODIGOBEM, TIPODOCUMENTO", {bem, bem, 0});
        InsertRegistro("DOCUMENTOVALORADICIONAL", "CODIGODOCUMENTOFISCAL, CODIGOVALORADICIONAL, VALOR", {bem, 4, frete});
    }
    const QString variaveis = "VlrBem DocAdic4 VlrSaiTransf VlrEntTransf";
    EXPECT_EQ(Somas(variaveis), "1070 15 1070 0");
    EXPECT_EQ(Somas(variaveis, 101), "0 2 0 1000");
    EXPECT_EQ(Somas(variaveis, 100, 2), "0 0 0 70");
    Programa().Produto = produto;
}

TEST_F(AssetPosting, AChangeOfCostCentreAddsNoChargesToATransferOfItsDay)
{
    const int64_t bem = CriarBem();
    Transferir(bem, 1, 0, 5);
    Transferir(bem, 1, 101);
    // The largest single row is the measure: the accumulated charges must leave account 100 once,
    // although the asset was moved twice that day.
    const QString acumulado = Valor("select max(VALOR) from PATENCCONTACONTABIL where TIPOENCARGO = 4").AsString();
    EXPECT_EQ(Somas("VlrSaiTransf VlrSaiTransfEnc VlrEntTransfEnc"), "1000 " + acumulado + " 0");
    EXPECT_EQ(Somas("VlrEntTransf VlrEntTransfEnc", 101), "1000 " + acumulado);
    // Older charges have no cost centre.
    Executar("update PATENCCONTACONTABIL set CODIGOCENTROCUSTO = null, CODIGOLOCALFISICO = null where CONTACTB = 101");
    EXPECT_EQ(Somas("VlrEntTransfEnc", 101), acumulado);
}

// ---- entries

TEST_F(AssetPosting, EntriesArePairedAndMergedUnlessTheirTextsDiffer)
{
    Encargo(CriarBem(), 10);
    Encargo(CriarBem(), 20);
    Regra("VlrEnc", "[compet] [DescrContaCtb]");
    // Corporate charges are zero, so the result is negative, -10 and -20, and the sides change
    // places: 110 is debited and 300 credited. The texts name the asset, which keeps the two
    // entries apart.
    Regra("VlrEncSoc - VlrEnc", "[descrbem] [NUMEROBEM]/[ADICAOBEM] [CHAVELANCAMENTO] [DATA][DESCRSUMARIA]", "LS");
    // A line for branch 2 gives nothing in a run for branch 1.
    Regra("VlrEnc * 7", "de outra filial", "LF", 2);
    // Floating-point arithmetic can leave a tiny remainder here; it must not become an entry.
    Regra("VlrEnc * 0.1 * 3 - VlrEnc * 0.3", "ruído");
    EXPECT_EQ(Gerar("LS"), "LS 110/300 10 Torno 501/0 1 31/03/2024|LS 110/300 20 Torno 502/0 2 31/03/2024");
    EXPECT_EQ(Gerar("LF"), "LF 300/110 30 03/2024 Conta 100");
    // The last run held only the LF entry, so one posting of 30 is written. Its link rows still
    // tell the assets apart, 10 and 20, for each of the two rule lines.
    GravarGrupoLancamentos(grupo);
    EXPECT_EQ(Linhas("select CODIGOORIGLCTOCTB, DATALCTOCTB, VALORLCTOCTB, ORIGEMDADO from LCTOCTB"), "IM,31/03/2024,30,1");
    EXPECT_EQ(Linhas("select CODIGOBEM, CONTACTB, SEQ, VALOR from PATTABELACTBLCTOCTB order by 1, 3"),
              "1,100,1,10; 1,100,2,10; 2,100,1,20; 2,100,2,20");
    // March's rows were released after the run above, or its 30 would come back here.
    EXPECT_EQ(Gerar("LF", false, Fim + 1), "");
}

TEST_F(AssetPosting, PartsOfAnAmountAddUpToItInTheBooks)
{
    UsarCentros();
    const int64_t bem = CriarBem();
    Encargo(bem, 38.75, 5);
    Encargo(bem, 77.5, 6);
    // 30% of 116.25 is 34.875 and 70% is 81.375. Rounded alone they would make 116.26, so 300
    // takes the remainder, 81.37. The splits follow their own entry: 11.63 + 23.25 and 27.13 +
    // 54.24. The second pass swaps the sides.
    for (const auto &[lado, lancado] : {std::pair{1, "LF 0/110 116.25|LF 301/0 34.88 5=11.63 6=23.25|LF 300/0 81.37 5=27.13 6=54.24"},
                                        {-1, "LF 110/0 116.25|LF 0/301 34.88|LF 0/300 81.37"}}) {
        Executar("delete from PATTABELACTBLCTO");
        for (const auto &[natureza, conta, formula] :
             {std::tuple{lado, 300, "VlrEnc * 0.7"}, {lado, 301, "VlrEnc * 0.3"}, {-lado, 110, "VlrEnc"}})
            Linha("PATTABELACTBLCTO", "CONTACTB, SEQ, CODIGOESTAB, TIPOLANCAMENTO, NATUREZA, CONTACTBLCTO, REGRAVALORLCTOCTB",
                  {100, ++seq, 0, "LF", natureza, conta, formula});
        EXPECT_EQ(Gerar(), lancado);
    }
}

TEST_F(AssetPosting, AnAssetHasItsOwnTypeAndChargeAccount)
{
    for (const int valor : {10, 20, 40})
        Encargo(CriarBem(), valor);
    Executar("update PATCFGBEM set CONTACTBENCARGO = 301 where CODIGOBEM = 1");
    Executar("update PATBEM set TIPOLANCAMENTOCONTABIL = 1 where CODIGOBEM = 3");
    Regra(" VlrEnc ");
    // The asset with type 1 posts as LN although the rule says LF. The next run takes the assets'
    // own charge accounts and, asking only for LF, leaves that 40 out.
    EXPECT_EQ(Gerar(), "LF 300/110 30|LN 300/110 40");
    EXPECT_EQ(Gerar("LF", true), "LF 301/110 10|LF 300/110 20");
}

TEST_F(AssetPosting, RowsOfCostCentresAreTheSplitsOfOneEntry)
{
    UsarCentros();
    const int64_t bem = CriarBem();
    for (const auto &[centro, valor] : {std::pair{5, 100}, {6, 0}, {7, 50}})
        Encargo(bem, valor, centro);
    Regra("VlrEnc");
    // Centre 6 has no value and gets no split.
    EXPECT_EQ(Gerar(), "LF 300/110 150 7=50 5=100");

    // With apportionment on, the percentages of account 300 replace the centres of the charges:
    // 60% and 40% of 150. The line for 301 must have no effect.
    for (const auto &[conta, centro, parte] : {std::tuple{300, 5, 60}, {300, 6, 40}, {301, 7, 100}})
        Linha("RATCENTROCUSTO", "CONTACTB, CODIGOCENTROCUSTO, PERCRATEIO", {conta, centro, parte});
    const auto mudar = [&](const char *sql) {
        Executar(sql);
        AtualizarDM("TnPatDMControleEstab");
        return Gerar();
    };
    EXPECT_EQ(mudar("update CFGEMPRESAPAT set UTILIZARATEIOGERENCIAL = '1'"), "LF 300/110 150 6=60 5=90");
    // A negative value swaps the sides of the entry, and the splits become credits.
    EXPECT_EQ(mudar("update PATTABELACTBLCTO set REGRAVALORLCTOCTB = '-VlrEnc'"), "LF 110/300 150 6=-60 5=-90");
    // Cost centres begin in April, after the month being posted, so the entry has no splits.
    EXPECT_EQ(mudar("update CFGEMPRESAPAT set INICIOUTILCENTROCUSTO = '2024-04-01'"), "LF 110/300 150");
    Executar("update CFGEMPRESAPAT set INICIOUTILCENTROCUSTO = null");
    EXPECT_EQ(mudar("update PLESPECCENCUS set CONTACTB = 110"), "LF 110/300 150");
}

TEST_F(AssetPosting, AWrongRuleIsToldAndAFailureLeavesNoChargesBehind)
{
    Encargo(CriarBem(), 10);
    Regra("VlrEnc", "", "LS");
    TnListaMensagem mensagens;
    nControleMensagem::ControleMensagem().SetFraListaMensagemTree(&mensagens);
    // A corporate line made of fiscal values is reported but still posted, and a second run adds
    // no second item to the list.
    EXPECT_EQ(Gerar(), "LS 300/110 10");
    EXPECT_EQ(Gerar(), "LS 300/110 10");
    ASSERT_EQ(mensagens.Itens().size(), 1u);
    EXPECT_TRUE(
        mensagens.Itens()[0]->Itens[0]->Texto.startsWith("Tabela: 100 Sequência: 2 Mensagem Original: Uma configuração societária"));
    // An unknown variable stops the run after March was loaded. If its rows stayed behind, the
    // valid LS rule would post 10 again for April.
    Regra("Nada");
    EXPECT_THROW(Gerar(), EnParserError);
    EXPECT_EQ(Gerar("LS", false, Fim + 1), "");
}

TEST_F(AssetPosting, TheCustomerVariantPostsSingleSidesByPlace)
{
    UsarCentros();
    const int64_t bem = CriarBem();
    for (const auto &[centro, local, valor] : {std::tuple{5, 8, 10}, {5, 9, 20}, {6, 9, 40}})
        Encargo(bem, valor, centro, local);
    // This variant ignores the asset's own type: the entries stay LF, as in the rule.
    Executar("update PATBEM set TIPOLANCAMENTOCONTABIL = 2");
    Linha("LOCALFISICO", "CODIGOLOCALFISICO", {8});
    Linha("PATINFOCTBADICCALVESSA", "CODIGOLOCALFISICO, CONTACTBENCFISCAL", {8, 301});
    Regra("VlrEnc");
    CriarINIProduto().Gravar("Config", "Calvessa", "1");
    // The credits merge to 70. The debits stay apart by centre and by account: place 8 has its own
    // account 301, and place 9 falls back on the rule's 300.
    EXPECT_EQ(Gerar(), "LF 0/110 70|LF 301/0 10 5=10|LF 300/0 20 5=20|LF 300/0 40 6=40");
    // The setting is stored outside the test, so it is removed at once, or later runs would get
    // this variant too.
    CriarINIProduto().Apagar("Config", "Calvessa");
    // Batch 5, branch 001 and six zeros, a number beyond 32 bits.
    EXPECT_EQ(grupo.Lancamentos[1]->Lote, 5'001'000'000);
    // The split keeps the account of the rule line, though the entry itself debits 301.
    EXPECT_EQ(grupo.Lancamentos[1]->Gerenciais[0]->ContaCtb, 300);

    grupo.Lancamentos.clear();
    TnFraProgresso progresso;
    progresso.ConfigurarProgressoParcial(0, 9);
    // Side -1 picks only the credit line. One table is processed, so the partial bar moves by one
    // and the total bar stays still.
    TnPatServicoContabilizacaoCalvessa().GerarLancamentosComFiltro(grupo, 1, 1, Dia, "LF", "", "", nPatTabelaCtb::tltFiscal, {"VlrEnc"},
                                                                   false, &progresso, TpParcial, -1);
    EXPECT_EQ(Texto(), "LF 0/110 70");
    EXPECT_EQ(std::pair(progresso.Posicao, progresso.PosicaoParcial), std::pair(0, 1));
}

// ---- writing and clearing

TEST_F(AssetPosting, SingleSidesOfADateShareATransaction)
{
    // An empty group is accepted and uses up no keys.
    GravarGrupoLancamentos(grupo);
    Lancar(Dia, 300, 0);
    Lancar(Dia, 0, 110);
    TnPatLancamento &dobrado = Lancar(Dia, 300, 110);
    Lancar(Fim, 300, 0);
    Lancar(Dia, 301, 0).ComplHistCtb = QString(400, 'x');
    // Two splits of the same account, centre and side differ only in date; they are written as one
    // of 10 with the entry's own date.
    for (const TDateTime dia : {Dia, Fim}) {
        auto &gerencial = dobrado.AddGerencial();
        std::tie(gerencial.ContaCtb, gerencial.CodigoCentroCusto, gerencial.Natureza, gerencial.DataLcto, gerencial.Valor) =
            std::tuple(300, 5, 1, dia, 5);
    }
    GravarGrupoLancamentos(grupo);
    // The three single sides of the tenth share transaction 1, even though the last was added
    // after the others. The double entry and the one of another date get their own.
    EXPECT_EQ(Linhas("select CHAVELCTOCTB, TRANSCTB, CONTACTBDEB, CONTACTBCRED from LCTOCTB order by 1"),
              "1,1,300,; 2,1,,110; 3,2,300,110; 4,3,300,; 5,1,301,");
    EXPECT_EQ(Linhas("select CHAVELCTOCTB, CODIGOCENTROCUSTO, DATALCTOCTB, VALORLCTOGER from LCTOGER"), "3,5,10/03/2024,10");

    // The group still holds the earlier entries, so a partial write would raise the count above 5.
    Lancar(Dia, 999, 110);
    EXPECT_THROW(GravarGrupoLancamentos(grupo), EDatabaseError);
    Executar("update PLANOESPEC set TIPOCONTA = 1 where CONTACTB = 301");
    EXPECT_TRUE(Recusa([&] { GravarGrupoLancamentos(grupo); }).startsWith("A conta 301 é sintética"));
    EXPECT_EQ(PegarQtdRegistro("LCTOCTB"), 5);
}

TEST_F(AssetPosting, ALargeMonthIsClearedWholeOrNotAtAll)
{
    for (int i = 0; i < 1600; ++i)
        Lancar(i % 2 ? Inicio : Fim, 300, 0);
    // One entry of another branch and one of the next month mark the limits of what may be
    // cleared.
    Lancar(Dia, 300, 110, 2);
    Lancar(Fim + 1, 300, 110);
    GravarGrupoLancamentos(grupo);
    nDMConexao.EsquecerComandos();
    // The trigger refuses the last of March's 1600 entries, so the failure comes when others may
    // already be deleted.
    Executar("create exception RECUSA 'não'");
    Executar(
        "create trigger RECUSA for LCTOCTB before delete as begin if (old.CHAVELCTOCTB = 1600 and old.ORIGEMDADO = 1) then exception RECUSA; end");
    EXPECT_TRUE(
        Recusa([] { TnPatServicoContabilizacao::LimparContabilizacao(1, 1, Dia, Dia); }).startsWith("Problemas ao limpar contabilização:"));
    // Changing the origin lets the trigger pass. The full count of 1600 then proves that the
    // failed attempt removed nothing, and that a day in the middle of the month stands for all of
    // it.
    Executar("update LCTOCTB set ORIGEMDADO = 2 where CHAVELCTOCTB = 1600");
    EXPECT_EQ(TnPatServicoContabilizacao::LimparContabilizacao(1, 1, Dia, Dia), 1600);
    EXPECT_EQ(TnPatServicoContabilizacao::LimparContabilizacao(1, 1, Dia, Dia), 0);
    EXPECT_EQ(Linhas("select CHAVELCTOCTB from PATTABELACTBLCTOCTB order by 1"), "1601; 1602");
}

}
