/*
 * Exercises the asset registry against a test database, from keystrokes or field assignments to
 * the rows that result. A test posts through the registry's data module and its details, then
 * compares a SQL result rendered as text, with commas between fields and semicolons between rows.
 * Questions that would stop the run are answered and recorded by the fixture, so what the user is
 * told is checked as well. Rows written directly by SQL bypass the open datasets, which need a
 * Refresh to show them. Steps inside a test build on the rows left by earlier steps, so their
 * order matters.
 */
#include "nBensDeTeste.h"
#include "nDMPowerParamGrid.h"
#include "nLivrosNaTela.h"
#include "nPatFactoryGerador.h"
#include "nPatRepositorios.h"
#include "nPatServicos.h"
#include "nPatServicosDACON.h"
#include "nPatSfuncoes_U.h"
#include "nPrograma.h"
#include <QTabWidget>

using namespace nPatRepositorios;
using namespace nPatServicos;

namespace {

struct AssetDesk : BensSobre<LivrosNaTela> {
    void SetUp() override
    {
        // The base set-up comes first, and the packages are opened before a test asks for a class
        // by name. Account 100, added last, is the one that the allocations below refer to.
        BensSobre::SetUp();
        Programa().Produto = 0;
        Programa().Modulo = npmnPAT;
        AbrirPacotes({"realtydict", "realtycore", "gemtools", "gemdesk", "ledgerhist", "ledgerdesk", "assetdesk"});
        Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {100, "1", 2, "Máquinas"});
    }
    // Casting to a reference makes an object of the wrong type throw std::bad_cast instead of
    // yielding null.
    static TnDMClientDataSet &Cadastro(const char *classe) { return dynamic_cast<TnDMClientDataSet &>(ExigirDM(classe)); }
    static void Incluir(TnDMClientDataSet &cadastro, std::initializer_list<std::pair<const char *, Variant>> valores)
    {
        // A dataset that is already inserting keeps its pending row and gets the values there;
        // otherwise a new row is begun.
        if (cadastro.nClientDataSet.State() != dsInsert)
            cadastro.nClientDataSet.Append();
        // Values are assigned in the order of the list and posted together. A refused post leaves
        // the row pending, for the caller to cancel.
        for (const auto &[campo, valor] : valores)
            cadastro.Campo(campo) = valor;
        cadastro.nClientDataSet.Post();
    }
    // Fila holds the answers to be given next and must be set before the call that asks; Perguntas
    // gathers the texts that were asked.
    NoModal respostas;
};

TEST_F(AssetDesk, AnAssetIsKeyedAndDepreciated)
{
    TnDMClientDataSet &bens = Cadastro("TnPatDMPatBem");
    auto form = Mostrar<TnFrmVisual>(bens);
    // An empty text passes over a field. The purchase date is first typed as 02/01/2020; the saved
    // DATAINCORPORACAO of 01/01/2020 shows that it follows the correction below.
    for (const char *texto : {"7", "", "Torno", "02012020"})
        Digitar(texto);
    bens.EdFocusedField("DATAAQUISICAO"); // corrected at once
    // Lets the focus move take effect before the next keys are typed.
    QCoreApplication::processEvents();
    for (const char *texto : {"01012020", "", "1200"})
        Digitar(texto);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    ASSERT_EQ(Linhas("select CODIGOBEM, NUMEROBEM, DESCRISAO, DATAINCORPORACAO, QUANTIDADE, VALOR, SITUACAO from PATBEM"),
              "1,7,Torno,01/01/2020,1,1200,0");
    bens.nClientDataSet.Cancel();
    // Details are taken by position: 0 is the account allocations, 1 the depreciation
    // configurations, 2 the tax credits and, in a later test, 5 the fiscal documents. Reordering
    // them in the registry would make these tests write to the wrong table.
    TnDMClientDataSet &contas = *bens.GetDetalhes(0);
    Incluir(contas, {{"CONTACTB", 100}});
    EXPECT_TRUE(Recusa([&] { Incluir(contas, {{"CONTACTB", 100}, {"VALOR", 400}}); }).contains("já está na conta 100 desde 01/01/2020"));
    contas.nClientDataSet.CancelUpdates();
    TnDMClientDataSet &configuracoes = *bens.GetDetalhes(1);
    Incluir(configuracoes, {{"PERCENTUALENCARGO", 10}});
    // The second rate starts on 01/01/2021, which must end the first one the day before.
    Incluir(configuracoes, {{"PERCENTUALENCARGO", 20}, {"DATAINICIAL", EncodeDate(2021, 1, 1)}});
    configuracoes.nClientDataSet.First();
    EXPECT_EQ(configuracoes.Campo("DATAFINAL").AsString(), "31/12/2020");
    Incluir(*bens.GetDetalhes(2),
            {{"TIPODACONCREDITO", 2}, {"DATAINICIAL", Compra}, {"DATAFINAL", EncodeDate(2020, 12, 31)}, {"BASECALCULO", 1200}});
    // A second asset, not chosen in the run below, has to come out of it unchanged.
    CriarBem();

    auto &regerar = dynamic_cast<TnDMPowerParamGrid &>(ExigirDM("TnPatDPRegerarEncargos"));
    form = Mostrar<TnFrmVisual>(regerar);
    Digitar("01012020");
    Digitar("1", Qt::Key_F9);
    // Number of charges, then their sum. The year 2020 at 10% takes 120 of 1200 in 12 months; the
    // remaining 1080 at 20%, or 240 a year, takes 54 more: 66 in all.
    EXPECT_EQ(Encargos(), "66,1200");
    EXPECT_EQ(regerar.nClientDataSet.RecordCount(), 1);
    EXPECT_EQ(regerar.nClientDataSet["FISCAL"].AsFloat(), 1200);
    // 7.6% of the credit base of 1200.
    EXPECT_EQ(regerar.nClientDataSet["COFINS"].AsFloat(), 91.2);
    // Asset 1 is fully charged and moves to 4; asset 2 was left out and stays at 0.
    EXPECT_EQ(Linhas("select SITUACAO from PATBEM order by CODIGOBEM"), "4; 0");

    // A corrected purchase, a missing tax situation, and a month that is in the books.
    TnDMClientDataSet &creditos = *bens.GetDetalhes(2);
    creditos.nClientDataSet.Edit();
    creditos.Campo("CDSITUATRIBUTPIS") = 50;
    creditos.nClientDataSet.Post();
    // A single distinct row means that all the credits already generated took the new PIS code,
    // while COFINS keeps its 0.
    EXPECT_EQ(Linhas("select distinct CDSITUATRIBUTPIS, CDSITUATRIBUTCOFINS from PATCREDITODACON"), "50,0");
    bens.nClientDataSet.Edit();
    bens.Campo("VALOR") = 1500;
    bens.nClientDataSet.Post();
    // One allocation joined with two configurations gives two rows, and the corrected value must
    // have reached both tables.
    EXPECT_EQ(Linhas("select A.VALOR, A.VALORSOCIETARIO, C.VALORSOCIETARIO from PATBEMCONTACONTABIL A join PATCFGBEM C on C.CODIGOBEM = "
                     "A.CODIGOBEM where A.CODIGOBEM = 1"),
              "1500,1500,1500; 1500,1500,1500");
    EXPECT_EQ(contas.Campo("VALOR").AsFloat(), 1500);
    Linha("LCTOFISENT", "CODIGOESTAB, CHAVELCTOFISENT, NUMERONF, VALORCONTABIL, DATALCTOFIS", {1, 33, 4567, 1500, Compra});
    bens.nClientDataSet.Edit();
    bens.Campo("CHAVELCTOFISENT") = 33;
    bens.nClientDataSet.Post();
    EXPECT_EQ(Linhas("select NUMERONF, TIPODOCUMENTO from LCTODOCUMENTOFISCAL join PATBEMDOCUMENTOFISCAL using (CODIGODOCUMENTOFISCAL)"),
              "4567,0");
    Linha("PATPERIODOCONTABILIZADO", "CODIGOESTAB, DATAINICIAL, DATAFINAL", {1, EncodeDate(2020, 3, 1), EncodeDate(2020, 3, 31)});
    // March 2020 is posted, so a start within it is refused and the run has to begin in April.
    // Clearing pCodigoBem takes the run beyond a single asset.
    for (const auto &[desde, recusa] : {std::pair{EncodeDate(2020, 3, 15), "contabilizada até 03/2020"}, {EncodeDate(2020, 4, 1), ""}}) {
        regerar.Param("pRegerarDesde") = desde;
        regerar.Param("pCodigoBem") = Variant();
        EXPECT_TRUE(Recusa([&] { regerar.Executar(); }).contains(recusa));
    }
    // January to March keep the charges made on the old value, 3 x 10 = 30, so what is spread from
    // April on is 1500 - 30 = 1470.
    EXPECT_EQ(Encargos("CODIGOBEM = 1 and DATAINICIAL >= '2020-04-01'").section(',', 1), "1470");
}

TEST_F(AssetDesk, ACorrectedPurchaseTakesAccountDepreciationAndCreditAlong)
{
    const int64_t bem = CriarBem(1000, 10, Dia);
    DarCredito(bem, 2, Inicio, EncodeDate(2025, 2, 28)); // its first month
    TnDMClientDataSet &bens = Cadastro("TnPatDMPatBem");
    const auto form = Mostrar<TnFrmVisual>(bens);
    // Returns the text of the refusal, or an empty one if the correction was posted. CancelUpdates
    // drops a refused edit, so that the next correction starts from the saved row.
    const auto corrigir = [&](const char *campo, const Variant &valor) {
        bens.nClientDataSet.Edit();
        bens.Campo(campo) = valor;
        const QString recusa = Recusa([&] { bens.nClientDataSet.Post(); });
        bens.nClientDataSet.CancelUpdates();
        return recusa;
    };
    EXPECT_EQ(corrigir("DATAAQUISICAO", EncodeDate(2024, 5, 15)) + corrigir("VALOR", 500), "");
    // The credit keeps its twelve months but moves with the purchase: March 2024 to February 2025
    // becomes May 2024 to April 2025, in whole months, while account and depreciation start on the
    // exact day.
    EXPECT_EQ(Linhas("select A.DATAINICIAL, C.DATAINICIAL, D.DATAINICIAL, D.DATAFINAL, A.VALOR, D.BASECALCULO from PATBEMCONTACONTABIL A "
                     "join PATCFGBEM C using (CODIGOBEM) join PATCFGDACON D using (CODIGOBEM)"),
              "15/05/2024,15/05/2024,01/05/2024,30/04/2025,500,500");
    // The question names the month of the old date, since charges are affected from there on, not
    // just from the new one.
    EXPECT_TRUE(respostas.Perguntas.value(0).contains("a partir de 03/2024"));
    EXPECT_FALSE(respostas.Perguntas.value(1).contains("contabilizada"));

    // So are the months that were made for a wrong account.
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {200, "2", 2, "Móveis"});
    // Charges and credits have to exist before the account is corrected, or there would be no
    // months to carry along.
    TnPatServicos::RegerarEncargos(bem, Dia);
    nPatServicosDACON::TnPatServicosDACON::GerarCreditosDaconBem(bem, Dia);
    TnDMClientDataSet &contas = *bens.GetDetalhes(0);
    Cadastrar("CENTROCUSTO", {5, 6});
    // The second pass brings the asset back to establishment 1 and account 100, which the steps
    // below start from.
    for (const auto &[estab, conta, centro] : {std::tuple{2, 200, 5}, {1, 100, 6}}) {
        contas.nClientDataSet.Edit();
        contas.Campo("CODIGOESTAB") = estab;
        contas.Campo("CONTACTB") = conta;
        contas.Campo("CODIGOCENTROCUSTO") = centro;
        contas.nClientDataSet.Post();
        // Establishment is read from the charges and from the credits, hence %1 twice in the
        // expected text. One distinct row means that no month was left behind.
        EXPECT_EQ(Linhas("select distinct E.CODIGOESTAB, CONTACTB, CODIGOCENTROCUSTO, D.CODIGOESTAB from PATENCCONTACONTABIL E "
                         "join PATCREDITODACON D using (CODIGOBEM)"),
                  QString("%1,%2,%3,%1").arg(estab).arg(conta).arg(centro));
    }
    contas.nClientDataSet.Edit();
    contas.Campo("VALOR") = 400;
    // The allocation holds the asset's whole 500, so 400 would leave 100 in no account.
    EXPECT_TRUE(Recusa([&] { contas.nClientDataSet.Post(); }).contains("está todo nesta conta"));
    contas.nClientDataSet.CancelUpdates();
    for (const int conta : {200, 100}) { // typed anew
        // Deleting asks for confirmation, so the answer is queued first. The new row must take
        // over the months that the deleted one had.
        respostas.Fila = {"Sim"};
        contas.nClientDataSet.Delete();
        Incluir(contas, {{"CONTACTB", conta}});
        EXPECT_EQ(Linhas("select distinct CONTACTB from PATENCCONTACONTABIL"), QString::number(conta));
    }

    // Those of the account that it had before stay.
    Executar("update PATBEMCONTACONTABIL set DATAFINAL = '2024-12-31'");
    // Splits the asset's time in two: the old allocation ends with 2024 and row 99 begins with
    // 2025. Only the charges from 2025 on may follow a change to row 99.
    Linha("PATBEMCONTACONTABIL",
          "CODIGOBEMCONTACONTABIL, CODIGOBEM, CODIGOESTAB, CONTACTB, DATAINICIAL, QUANTIDADE, VALOR, VALORSOCIETARIO",
          {99, bem, 1, 100, EncodeDate(2025, 1, 1), 10, 500, 500});
    contas.Refresh();
    ASSERT_TRUE(contas.nClientDataSet.Locate("CODIGOBEMCONTACONTABIL", 99));
    contas.nClientDataSet.Edit();
    contas.Campo("CONTACTB") = 200;
    contas.nClientDataSet.Post();
    EXPECT_EQ(Linhas("select distinct CONTACTB from PATENCCONTACONTABIL where DATAFINAL < '2025-01-01'"), "100");
    EXPECT_EQ(Linhas("select distinct CONTACTB from PATENCCONTACONTABIL where DATAFINAL > '2025-01-01'"), "200");
    // Back to a single open allocation on account 100, in the table as in the charges, before the
    // posted periods are tested.
    Executar("delete from PATBEMCONTACONTABIL where CODIGOBEMCONTACONTABIL = 99");
    Executar("update PATBEMCONTACONTABIL set DATAFINAL = null");
    Executar("update PATENCCONTACONTABIL set CONTACTB = 100");
    contas.Refresh();

    // March is in the books without it, then May with it.
    Linha("PATPERIODOCONTABILIZADO", "CODIGOESTAB, DATAINICIAL, DATAFINAL", {1, Inicio, Fim});
    // The purchase now stands in May. Moving it back to March would put it into a month that was
    // closed without it.
    EXPECT_TRUE(corrigir("DATAAQUISICAO", Dia).contains("03/2024 já está contabilizado"));
    Linha("LCTOCTB", "CODIGOESTAB, CHAVELCTOCTB, DATALCTOCTB, DATAHORALCTOCTB, VALORLCTOCTB", {1, 1, Dia, Dia, 500});
    // Ties the entry to the asset in the month of its purchase, which makes the purchase itself
    // count as posted.
    Linha("PATTABELACTBLCTOCTB", "CODIGOBEM, CHAVELCTOCTB, PERIODO", {bem, 1, EncodeDate(2024, 5, 31)});
    EXPECT_TRUE(corrigir("DATAAQUISICAO", EncodeDate(2024, 7, 1)).contains("contabilizado em 05/2024"));
    // The same entry placed in June, after the month of purchase, is reported differently: as
    // something posted before the new date of 1 July.
    Executar("update PATTABELACTBLCTOCTB set PERIODO = '2024-06-30'");
    EXPECT_TRUE(corrigir("DATAAQUISICAO", EncodeDate(2024, 7, 1)).contains("contabilizados em 06/2024, antes"));
    Executar("update PATTABELACTBLCTOCTB set PERIODO = '2024-05-31'");
    // Unlike the date, the value may still be corrected once the purchase is posted, but the user
    // is told of the posting.
    EXPECT_EQ(corrigir("VALOR", 600), "");
    EXPECT_TRUE(respostas.Perguntas.last().contains("A compra está contabilizada em 05/2024"));

    TnDMClientDataSet &depreciacao = *bens.GetDetalhes(1);
    depreciacao.nClientDataSet.Edit();
    depreciacao.Campo("VALORSOCIETARIO") = 700;
    depreciacao.nClientDataSet.Post();
    EXPECT_TRUE(respostas.Perguntas.last().contains("inclua uma nova linha"));
    // So is who adds or deletes one, but for the fiscal one: its value is the asset's.
    for (const int metodo : {1, 2}) {
        // Reading the questions also empties them, so each call covers just what was asked since
        // the last one. The bare call below discards those of earlier steps.
        const auto avisado = [&] { return std::exchange(respostas.Perguntas, {}).join(' ').contains("A compra está contabilizada"); };
        avisado();
        Incluir(depreciacao, {{"TIPODEPRECIACAO", metodo}, {"PERCENTUALENCARGO", 10}, {"VIDAUTIL", 60}});
        EXPECT_EQ(avisado(), metodo == 2);
        respostas.Fila = {"Sim"};
        // The row just added has the highest code; the cursor is put on it so that the asset's
        // original configuration isn't the one deleted.
        ASSERT_TRUE(depreciacao.nClientDataSet.Locate("CODIGOCFGBEM", PegarValorCampo("PATCFGBEM", "max(CODIGOCFGBEM)", "1 = 1")));
        depreciacao.nClientDataSet.Delete();
        EXPECT_EQ(avisado(), metodo == 2);
    }

    // Where it is in the books, only a transfer takes it away.
    for (const auto &[campo, valor, recusa] : {std::tuple{"CONTACTB", 200, "Transferir Bem"},
                                               {"CODIGOESTAB", 2, "Transferir Bem"},
                                               {"VALOR", 3, "próprio bem"},
                                               {"QUANTIDADE", 3, ""}}) {
        contas.nClientDataSet.Edit();
        contas.Campo(campo) = valor;
        EXPECT_TRUE(Recusa([&] { contas.nClientDataSet.Post(); }).contains(recusa)) << campo;
        contas.nClientDataSet.CancelUpdates();
    }
    // The purchase no longer counts as posted, so the refusals below come from the movement alone.
    Executar("delete from LCTOCTB");
    TnPatServicos::Movimentar(bem, EncodeDate(2024, 6, 1), [](const IBem &b) {
        const TDateTime dia = EncodeDate(2024, 6, 10);
        nPatFactoryGerador::TGeradorBaixa().EfetuarBaixa(
            b, std::make_shared<TBaixaInfo>(TBaixaInfo{dia, 1, 200, 3, 0, "", TControleOperacaoFactory::NovoControleOperacao(dia)}));
    });
    contas.Refresh();
    contas.nClientDataSet.Last();
    respostas.Fila = {"Sim"};
    EXPECT_TRUE(Recusa([&] { contas.nClientDataSet.Delete(); }).contains("Cancele-as primeiro"));
    // The partial write-off split the allocation in two, and the refused deletion must leave both
    // rows.
    EXPECT_EQ(PegarQtdRegistro("PATBEMCONTACONTABIL"), 2);
    // The write-off is of 10 June; a purchase on 20 June would come after it.
    EXPECT_TRUE(corrigir("DATAAQUISICAO", EncodeDate(2024, 6, 20)).contains("antes desta data"));
    EXPECT_TRUE(corrigir("VALOR", 700).contains("Cancele-as, corrija o valor"));
    // Quantity can still be corrected after a movement, though date and value can't.
    EXPECT_EQ(corrigir("QUANTIDADE", 7), "");
    respostas.Fila = {"Sim"};
    bens.nClientDataSet.Delete();
    // Deleting the asset itself is accepted despite the write-off, and takes its allocations
    // along.
    EXPECT_FALSE(PegarTemRegistro("PATBEM") || PegarTemRegistro("PATBEMCONTACONTABIL"));

    // One that is keyed after the month of its purchase was posted isn't in it.
    Incluir(bens, {{"NUMEROBEM", 9}, {"DESCRISAO", "Fresa"}, {"DATAAQUISICAO", Dia}, {"VALOR", 100}});
    // The asset is posted before its allocation, since the detail belongs to the current asset.
    // Its purchase falls in March 2024, which is already closed.
    Incluir(contas, {{"CONTACTB", 100}});
    EXPECT_TRUE(respostas.Perguntas.last().contains("contabilizado sem este bem"));
}

TEST_F(AssetDesk, ACorrectedInvoiceTakesThePlaceOfTheWrongOne)
{
    const int64_t bem = CriarBem();
    CriarBem();
    for (const auto &[chave, valor] : {std::pair{33, 12000}, {34, 12500}})
        Linha("LCTOFISENT", "CODIGOESTAB, CHAVELCTOFISENT, NUMERONF, ESPECIENF, CODIGOPESSOA, VALORCONTABIL, DATALCTOFIS",
              {1, chave, 100 + chave, "NFE", 7, valor, Compra});
    TnDMClientDataSet &bens = Cadastro("TnPatDMPatBem");
    const auto form = Mostrar<TnFrmVisual>(bens);
    const auto notas = [] {
        return Linhas("select CODIGOBEM, NUMERONF, VALORCONTABIL from PATBEMDOCUMENTOFISCAL join LCTODOCUMENTOFISCAL using "
                      "(CODIGODOCUMENTOFISCAL) order by 1, 2");
    };
    // The first pair spells out Variant because the list takes its element type from it, and the
    // third entry needs a null key. Each key must replace the previous document instead of adding
    // one, and null must remove it.
    for (const auto &[chave, esperado] :
         {std::pair{Variant(33), "1,133,12000"}, {34, "1,134,12500"}, {Variant(), ""}, {34, "1,134,12500"}}) {
        bens.nClientDataSet.Edit();
        bens.Campo("CHAVELCTOFISENT") = chave;
        bens.nClientDataSet.Post();
        EXPECT_EQ(notas(), esperado);
    }

    // The second asset's was typed wrongly, and is corrected to that of the first.
    bens.nClientDataSet.Last();
    TnDMClientDataSet &documentos = *bens.GetDetalhes(5);
    Incluir(documentos, {{"CODIGOPESSOA", 7}, {"NUMERONF", 12}, {"ESPECIENF", "NFE"}, {"DATALCTO", Dia}, {"VALORCONTABIL", 1500}});
    documentos.nClientDataSet.Edit();
    // Person, kind and number now match the first asset's document, so the second asset is linked
    // to that one: the value turns from the typed 1500 into 12500.
    documentos.Campo("NUMERONF") = 134;
    documentos.nClientDataSet.Post();
    EXPECT_EQ(notas(), QString("1,134,12500; %1,134,12500").arg(bem + 1));

    // Now it is that of both: its number is corrected for one of them, or for all.
    for (const auto &[numero, resposta, doPrimeiro] : {std::tuple{11, "Não", 134}, {134, "", 134}, {135, "Sim", 135}}) {
        respostas.Fila = {resposta};
        documentos.nClientDataSet.Edit();
        documentos.Campo("NUMERONF") = numero;
        documentos.nClientDataSet.Post();
        EXPECT_EQ(notas(), QString("1,%1,12500; %2,%3,12500").arg(doPrimeiro).arg(bem + 1).arg(numero));
    }
}

TEST_F(AssetDesk, OnlyAMovementOfTheChosenAssetIsCancelled)
{
    // Declarators are initialised from left to right, so the sold asset gets the lower code. The
    // movements below follow the same order, which gives the sale operation 1 and the transfer
    // operation 2.
    const int64_t vendido = CriarBem(), transferido = CriarBem();
    TnPatServicos::Movimentar(vendido, Dia, [](const IBem &bem) {
        nPatFactoryGerador::TGeradorBaixa().EfetuarBaixa(
            bem, std::make_shared<TBaixaInfo>(TBaixaInfo{Dia, 4, 400, 3, 0, "", TControleOperacaoFactory::NovoControleOperacao(Dia)}));
    });
    TnPatServicos::Movimentar(transferido, Dia, [](const IBem &bem) {
        nPatFactoryGerador::TGeradorTransferencia().EFetuarTranferencia(
            bem,
            std::make_shared<TTransferenciaInfo>(
                TTransferenciaInfo{Dia, 1, 2, 0, 0, 0, false, TControleOperacaoFactory::NovoControleOperacao(Dia)}));
    });
    auto &cancelar = dynamic_cast<TnDMPowerParamGrid &>(ExigirDM("TnPatDPCancelarMovimento"));
    cancelar.Param("pCodigoBem") = vendido;
    cancelar.Param("pCodigoControleOperacao") = 2;
    // Operation 2 belongs to the other asset, so asking for it here must fail before anything is
    // cancelled.
    EXPECT_THROW(cancelar.Executar(), EnField);
    cancelar.Param("pCodigoControleOperacao") = 1;
    cancelar.Executar();
    // The sold asset is whole again in one row; the transferred one still has two, for its origin
    // and its destination.
    EXPECT_EQ(PegarQtdRegistro("PATBEMCONTACONTABIL"), 3);

    const auto form = Mostrar<TnFrmVisual>(cancelar);
    Digitar("2");
    Digitar("2", Qt::Key_F9);
    // Both assets are back in establishment 1 with no end date and their full 1000.
    EXPECT_EQ(Linhas("select CODIGOESTAB, DATAFINAL, VALOR from PATBEMCONTACONTABIL"), "1,,1000; 1,,1000");
    EXPECT_EQ(cancelar.nClientDataSet.RecordCount(), 1);
}

TEST_F(AssetDesk, ProducedUnitsStandUnderTheirConfiguration)
{
    const int64_t bem = CriarBem(1000, 0);
    TnDMClientDataSet &bens = Cadastro("TnPatDMPatBem");
    const auto form = Mostrar<TnFrmVisual>(bens);
    form->findChild<QTabWidget *>()->setCurrentIndex(1);
    QCoreApplication::processEvents();
    TnDMClientDataSet &configuracoes = *bens.GetDetalhes(1);
    Incluir(configuracoes, {{"TIPODEPRECIACAO", 4}, {"PRODUCAOTOTALUNIDADES", 100}});
    // Stops the test here if the nested detail is absent, because front() and GetDetalhes(0) below
    // rely on it.
    ASSERT_EQ(configuracoes.DetalheCount(), 1);
    EXPECT_TRUE(configuracoes.Form()->Detalhes.front().Visible);
    Incluir(*configuracoes.GetDetalhes(0), {{"DATACFG", Inicio}, {"UNIDADESPRODUZIDAS", 30}});
    TnPatServicos::RegerarEncargos(bem, Compra);
    // 30 of 100 units were produced, so one charge of 30% of 1000 is made: 300.
    EXPECT_EQ(Encargos(), "1,300");
}

TEST_F(AssetDesk, WhoTypesATotalIsToldFromWhenOnTheChargesAreAddedToIt)
{
    CriarBem(12000, 0, EncodeDate(2018, 5, 10));
    TnDMClientDataSet &bens = Cadastro("TnPatDMPatBem");
    const auto form = Mostrar<TnFrmVisual>(bens);
    TnDMClientDataSet &configuracoes = *bens.GetDetalhes(1);
    // Tells whether the post asked about a total that may already contain the years since the
    // purchase. Old questions are cleared first, so the answer concerns this post alone.
    const auto avisada = [&](std::initializer_list<std::pair<const char *, Variant>> valores) {
        respostas.Perguntas.clear();
        configuracoes.nClientDataSet.Edit();
        for (const auto &[campo, valor] : valores)
            configuracoes.Campo(campo) = valor;
        configuracoes.nClientDataSet.Post();
        return respostas.Perguntas.join('|').contains("10/05/2018. Se ele já contém os anos desde a aquisição");
    };
    Incluir(configuracoes, {{"PERCENTUALENCARGO", 10}});
    EXPECT_FALSE(avisada({{"PERCENTUALENCARGO", 20}}));
    EXPECT_TRUE(avisada({{"ENCARGOACUMULADO", 2000}}));
    // The total of 2000 is still there, but this post touches neither it nor the start, so the
    // question isn't repeated.
    EXPECT_FALSE(avisada({{"PERCENTUALENCARGO", 10}}));
    EXPECT_FALSE(avisada({{"DATAINICIAL", Compra}}));
    // Returning the start to the day of purchase raises the question again, even though the total
    // wasn't retyped.
    EXPECT_TRUE(avisada({{"DATAINICIAL", EncodeDate(2018, 5, 10)}}));
    EXPECT_FALSE(avisada({{"ENCARGOACUMULADO", 12000}})) << "nothing is left";
}

TEST_F(AssetDesk, TheRegistryOpensOnOneAsset)
{
    CriarBem();
    const int64_t segundo = CriarBem();
    // Runs while the registry is open, when the asset and its details must both be limited to the
    // chosen code.
    respostas.Acao = [&](TnDMClientDataSet &bens) {
        EXPECT_EQ(std::pair(bens.nClientDataSet.RecordCount(), bens.Campo("CODIGOBEM").AsInteger()), std::pair(1, segundo));
        EXPECT_EQ(bens.GetDetalhes(0)->Campo("CODIGOBEM").AsInteger(), segundo);
    };
    // Code 0 must open nothing: the count of 1 below belongs to the second call.
    TnPatServicos::AbrirDMPatBemParaCodigo(0);
    TnPatServicos::AbrirDMPatBemParaCodigo(segundo);
    EXPECT_EQ(respostas.Vezes, 1);
    // The limit to one asset must not outlast that window: a data module created afterwards sees
    // both.
    EXPECT_EQ(CriarDM<TnDMClientDataSet>("TnPatDMPatBem", "Servico")->nClientDataSet.RecordCount(), 2);
}

TEST_F(AssetDesk, DetailsOfGroupsHaveCodesOfTheirOwn)
{
    TnDMClientDataSet &grupos = Cadastro("TnPatDMPatGrupo");
    const auto form = Mostrar<TnFrmVisual>(grupos);
    for (const char *nome : {"Veículos", "Móveis"}) {
        Incluir(grupos, {{"DESCRICAO", nome}});
        Incluir(*grupos.GetDetalhes(0), {{"DESCRICAO", "Cor"}});
    }
    // Each group has one detail of the same name; two distinct codes show that numbering doesn't
    // start over within a group.
    EXPECT_EQ(Linhas("select count(distinct CODIGOGRUPO), count(distinct CODIGODETALHE) from PATGRUPODETALHE"), "2,2");
}

TEST_F(AssetDesk, AChangedStartOfUseHoldsAtOnce)
{
    const int64_t bem = CriarBem();
    // Read once before the change, so that a value kept from this first call would show up as a
    // failure in the second.
    EXPECT_EQ(TnPatRepositorioAlocacao::AlocacoesContabeisBem(bem).DataInicialUtilizacao, Compra);
    const auto form = Mostrar<TnFrmVisual>(Cadastro("TnPatDMCfgEmpresaPat"));
    Tecla(Qt::Key_F2);
    Digitar("01032024");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(TnPatRepositorioAlocacao::AlocacoesContabeisBem(bem).DataInicialUtilizacao, Inicio);
}

TEST_F(AssetDesk, WorkingRowsAreEmptied)
{
    for (const char *classe : {"TnPatDMLctoPatCtb", "TnPatDMLctoPatGer"}) {
        TnDMClientDataSet &linhas = Cadastro(classe);
        linhas.nClientDataSetOpen();
        Incluir(linhas, {{"CODIGOEMPRESA", 1}, {"CHAVELCTOCTB", 1}});
        // Leaves a second row half entered, so that clearing has to drop a pending insertion as
        // well as the posted row.
        linhas.nClientDataSet.Append();
        nPatSfuncoes_U::LimparLctoTemporario();
        // None of the three terms can be negative, so a sum of 0 means no rows, no pending changes
        // and no open edit.
        EXPECT_EQ(linhas.nClientDataSet.RecordCount() + linhas.nClientDataSet.ChangeCount() + linhas.nClientDataSet.Editando(), 0);
    }
}

}
