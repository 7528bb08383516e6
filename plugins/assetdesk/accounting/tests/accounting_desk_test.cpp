/*
 * Drives the posting of fixed assets as a user would, from the rule tables to the books and back.
 * Some tests type into the forms, while others set parameters and run the modules directly; both
 * then compare the rows left in the database. The fixture supplies one asset with charges, and
 * most tests call Regras first to add the table that turns those charges into entries. Running a
 * process yields its refusal as text, so an empty text means that it went through.
 */
#include "nBensDeTeste.h"
#include "nDMPowerParamGrid.h"
#include "nLivrosNaTela.h"
#include "nPatServicos.h"
#include "nPrograma.h"

namespace {

// Starts each test with three accounts and an asset of 1200 whose charges are already generated.
// These come to 10 a month, the value that the tests expect in the entries.
struct AssetBooksDesk : BensSobre<LivrosNaTela> {
    void SetUp() override
    {
        BensSobre::SetUp();
        Programa().Produto = 0;
        Programa().Modulo = npmnPAT;
        AbrirPacotes({"realtydict", "realtycore", "gemtools", "gemdesk", "ledgerhist", "ledgerdesk", "assetdesk"});
        for (const auto &[conta, nome] : {std::pair{100, "Máquinas"}, {110, "Depreciação acumulada"}, {300, "Depreciações"}})
            Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {conta, QString::number(conta), 2, nome});
        nPatServicos::TnPatServicos::RegerarEncargos(CriarBem(1200), Compra);
    }
    // Writes table 100 with a debit to 300 and a credit to 110. SEQ repeats the account number, so
    // the credit line comes first when lines are ordered by SEQ. Only the debit's formula can be
    // varied; the type applies to both lines.
    static void Regras(const char *tipo = "LF", const char *debito = "VlrEnc")
    {
        Linha("PATTABELACTB", "CONTACTB", {100});
        for (const auto &[lado, conta, formula] : {std::tuple{1, 300, debito}, {-1, 110, "VlrEnc"}})
            Linha("PATTABELACTBLCTO", "CONTACTB, SEQ, TIPOLANCAMENTO, NATUREZA, CONTACTBLCTO, REGRAVALORLCTOCTB",
                  {100, conta, tipo, lado, conta, formula});
    }
    static TnDMPowerParamGrid &Processo(const char *classe) { return dynamic_cast<TnDMPowerParamGrid &>(ExigirDM(classe)); }
    // Sets only the month. The module stays alive between calls, so a parameter that a test sets
    // beforehand, such as pFiliais, holds for this run and the later ones.
    static QString Rodar(const char *classe, TDateTime mes)
    {
        Processo(classe).Param("pCompetencia") = mes;
        return Recusa([&] { Processo(classe).Executar(); });
    }
    static QString Lancados() { return Linhas("select DATALCTOCTB, TIPOLANCAMENTO, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB from LCTOCTB"); }
    static QString Meses() { return Linhas("select CODIGOESTAB, DATAINICIAL from PATPERIODOCONTABILIZADO"); }
    // Answers the questions in place of the user: Fila holds the coming answers, and Perguntas
    // keeps what was asked.
    NoModal respostas;
};

TEST_F(AssetBooksDesk, AMonthIsPreviewedPostedAndClearedByKeys)
{
    auto form = Mostrar<TnFrmVisual>(ExigirDM("TnPatDMPATTABELACTB"));
    Digitar("100");
    Digitar("Máquinas");
    // The typed letters aren't what is stored: F and D become the type LF and the nature 1, and C
    // becomes -1.
    for (const auto &linha : {std::array{"F", "D", "300", "VlrEnc"}, {"F", "C", "110", "VlrEnc"}}) {
        for (const char *texto : linha)
            Digitar(texto);
        Tecla(Qt::Key_S, Qt::ControlModifier);
        Tecla(Qt::Key_N, Qt::ControlModifier);
    }
    // The last Ctrl+N began a third line, which must not be saved.
    Tecla(Qt::Key_Escape);
    ASSERT_EQ(Linhas("select CONTACTB, SEQ, TIPOLANCAMENTO, NATUREZA, CONTACTBLCTO from PATTABELACTBLCTO"),
              "100,1,LF,1,300; 100,2,LF,-1,110");

    form = Mostrar<TnFrmVisual>(Processo("TnPatDPPreviaContabilizacao"));
    Digitar("032024", Qt::Key_F9);
    EXPECT_EQ(Processo("TnPatDPPreviaContabilizacao").nClientDataSet["VALORLCTOCTB"].AsFloat(), 10);
    // The preview showed the entry but left neither an entry nor a posted month behind.
    EXPECT_EQ(Lancados() + Meses(), "");

    form = Mostrar<TnFrmVisual>(Processo("TnPatDPContabilizar"));
    Digitar("032024");
    // Both establishments are asked for, but only the first has entries, so only it gets a posted
    // month.
    Digitar("1;2", Qt::Key_F9);
    // The debit line and the credit line end up as one entry with both accounts.
    EXPECT_EQ(Lancados(), "31/03/2024,LF,300,110,10");
    EXPECT_EQ(Meses(), "1,01/03/2024");

    form = Mostrar<TnFrmVisual>(Processo("TnPatDPLimparContabilizacao"));
    Digitar("032024", Qt::Key_F9);
    EXPECT_EQ(Processo("TnPatDPLimparContabilizacao").nClientDataSet["LANCAMENTOS"].AsInteger(), 1);
    EXPECT_EQ(Lancados() + Meses(), "");
}

TEST_F(AssetBooksDesk, OnlyMonthsOfTheFiscalYearArePostedAndCleared)
{
    Regras();
    // This asset has no generated charges. The posting still succeeds for the other one and names
    // this one in a warning.
    const int64_t novo = CriarBem(600);
    EXPECT_EQ(Rodar("TnPatDPContabilizar", Dia), "");
    EXPECT_TRUE(Processo("TnPatDPContabilizar").Mensagens.Texto().contains(QString("sem lançamentos: %1 - Torno.").arg(novo)));
    const QString lancados = Lancados();
    Linha("CFGEMPRESACTB", "DATAINICIALEXERC, DATAFINALEXERC", {EncodeDate(2025, 1, 1), EncodeDate(2025, 12, 31)});
    EXPECT_TRUE(Rodar("TnPatDPLimparContabilizacao", Dia).contains("vai de 01/01/2025 a 31/12/2025"));
    // The first condition deletes nothing and the second deletes every row, so the refusal is
    // checked with the company's asset settings and without them.
    for (const char *configuracao : {"1 = 0", "1 = 1"}) {
        Executar(QString("delete from CFGEMPRESAPAT where ") + configuracao);
        EXPECT_TRUE(Rodar("TnPatDPContabilizar", EncodeDate(2024, 4, 1)).contains("vai de 01/01/2025 a 31/12/2025"));
    }
    EXPECT_EQ(Lancados(), lancados);
    // The last month of the fiscal year still belongs to it.
    EXPECT_EQ(Rodar("TnPatDPContabilizar", EncodeDate(2025, 12, 1)), "");
}

/// A book's charges have variables of their own.
TEST_F(AssetBooksDesk, ChargesThatNoLinePostsAreToldBesideTheResult)
{
    Regras();
    // The corporate book charges 600 over 60 months, which is 10 a month. No line of the table
    // uses VlrEncSoc, and hence the warning with 10,00.
    const int64_t linear = CriarBem(600, 0);
    Configurar(linear, 2, 1, Compra, "VIDAUTIL, VALORSOCIETARIO", {60, 600});
    nPatServicos::TnPatServicos::RegerarEncargos(linear, Compra);
    const auto avisos = [](const char *classe) {
        EXPECT_EQ(Rodar(classe, Dia), "");
        return Processo(classe).Mensagens.Texto();
    };
    // The warning must appear in the posting as well, and must not stop it.
    for (const char *classe : {"TnPatDPPreviaContabilizacao", "TnPatDPContabilizar"})
        EXPECT_TRUE(avisos(classe).contains("sem lançamentos: conta 100: VlrEncSoc (10,00).")) << classe;

    // The lower case is deliberate: the name in a formula must match whatever its case.
    Executar("update PATTABELACTBLCTO set REGRAVALORLCTOCTB = 'vlrencsoc+VlrEnc'"); // of an asset with both, one is enough
    const int64_t outro = Valor("select min(CODIGOBEM) from PATBEM").AsInteger();
    // The first asset now has charges in both books.
    Configurar(outro, 2, 2, Compra, "VIDAUTIL, VALORSOCIETARIO", {60, 600});
    nPatServicos::TnPatServicos::RegerarEncargos(outro, Compra);
    EXPECT_FALSE(avisos("TnPatDPPreviaContabilizacao").contains("sem lançamentos"));
}

TEST_F(AssetBooksDesk, ATableIsFoundAndItsFormulaEditedByKeys)
{
    Regras();
    Linha("PATTABELACTB", "CONTACTB, DESCRISAO", {300, "Outra"});
    Executar("update PATTABELACTB set DESCRISAO = 'Máquinas' where CONTACTB = 100");
    auto &tabelas = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnPatDMPATTABELACTB"));
    const auto form = Mostrar<TnFrmVisual>(tabelas);
    // Table 100 is searched for last because the steps below edit the lines of the table found.
    for (const auto &[descricao, conta] : {std::pair{"Outra", 300}, {"Máquinas", 100}}) {
        respostas.Fila = {descricao};
        Tecla(Qt::Key_F3);
        ASSERT_EQ(tabelas.Campo("CONTACTB").AsInteger(), conta);
    }

    TnDMClientDataSet &linhas = *tabelas.GetDetalhes(0);
    linhas.nClientDataSet.First();
    linhas.nClientDataSet.Edit();
    // F4 acts on the focused field, so the formula's cell gets the focus and the pending events
    // are handled before the key is sent.
    linhas.Form()->AoFocar(linhas.Campo("REGRAVALORLCTOCTB"));
    QCoreApplication::processEvents();
    respostas.Fila = {"pFormula=MAX(VlrEnc, VlrQuota)"};
    Tecla(Qt::Key_F4);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Linhas("select REGRAVALORLCTOCTB from PATTABELACTBLCTO order by SEQ"), "MAX(VlrEnc, VlrQuota); VlrEnc");
}

TEST_F(AssetBooksDesk, ATableIsCopiedOverAnotherByKeys)
{
    Regras();
    // The credit now goes to the table's own account, 100. In the copy it must follow the new
    // table and become 300, while the debit to 300 stays as it is.
    Executar("update PATTABELACTBLCTO set CONTACTBLCTO = 100 where NATUREZA = -1");
    Linha("PATTABELACTB", "CONTACTB, DESCRISAO", {300, "Outra"});
    // One line in the destination is enough to bring up the question.
    Linha("PATTABELACTBLCTO", "CONTACTB, SEQ", {300, 1});
    auto form = Mostrar<TnFrmVisual>(ExigirDM("TnPatDPCopiarTabelaCtb"));
    const auto copiados = [] { return Linhas("select SEQ, NATUREZA, CONTACTBLCTO from PATTABELACTBLCTO where CONTACTB = 300 order by 1"); };
    respostas.Fila = {"Não", "Sim"};
    Digitar("100");
    Digitar("300", Qt::Key_F9);
    // After the "Não" the old line is still there, with its nature and account empty.
    EXPECT_EQ(copiados(), "1,,");
    Tecla(Qt::Key_F9);
    EXPECT_EQ(copiados(), "110,-1,300; 300,1,300");
    EXPECT_EQ(respostas.Perguntas.value(0), "A tabela 300 já tem 1 lançamentos, que serão substituídos. Deseja continuar?");
}

TEST_F(AssetBooksDesk, NoMonthIsPostedTwice)
{
    Regras();
    auto &bens = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnPatDMPatBem"));
    bens.nClientDataSetOpen();
    EXPECT_EQ(Rodar("TnPatDPContabilizar", Inicio), "");
    // An asset with posted charges can't be deleted, while the one inserted below, without any,
    // can.
    EXPECT_TRUE(Recusa([&] { bens.nClientDataSet.Delete(); }).contains("contabilizados até 03/2024"));
    Executar("insert into PATBEM (CODIGOEMPRESA, CODIGOBEM, DESCRISAO) values (1, 99, 'Engano')");
    bens.Refresh();
    ASSERT_TRUE(bens.nClientDataSet.Locate("CODIGOBEM", 99));
    bens.nClientDataSet.Delete(); // nothing was posted of it
    EXPECT_TRUE(Rodar("TnPatDPContabilizar", Inicio).contains("já tem este mês"));
    // The day after Fim falls in April, the month that follows the posted one.
    EXPECT_EQ(Rodar("TnPatDPContabilizar", Fim + 1), "");
    // Clearing March alone is refused while April is posted. Both entries must still be there
    // afterwards.
    EXPECT_TRUE(Rodar("TnPatDPLimparContabilizacao", Inicio).contains("até 04/2024"));
    EXPECT_EQ(PegarQtdRegistro("LCTOCTB"), 2);

    Processo("TnPatDPLimparContabilizacao").Param("pCompetenciaFinal") = Fim + 1;
    EXPECT_EQ(Rodar("TnPatDPLimparContabilizacao", Inicio), "");
    EXPECT_EQ(Lancados() + Meses(), "");
    // The second establishment has no entries: the run isn't refused, but no month is marked for
    // it.
    Processo("TnPatDPContabilizar").Param("pFiliais") = "2";
    EXPECT_EQ(Rodar("TnPatDPContabilizar", Inicio), "");
    EXPECT_EQ(Lancados() + Meses(), "");
}

TEST_F(AssetBooksDesk, TheCheckListsWrongBooksAndUnknownNames)
{
    // Both lines are wrong in different ways: the credit uses a variable that doesn't suit the
    // type LS, and the debit a name that doesn't exist. The credit is listed first by its lower
    // SEQ.
    Regras("LS", "VlrEncSocc");
    TnDMPowerParamGrid &conferir = Processo("TnPatDPConferirTabelas");
    const auto form = Mostrar<TnFrmVisual>(conferir);
    conferir.ExecutarPeloUsuario();
    const VariantList problemas = GetFieldRecordValues(conferir.nClientDataSet, "PROBLEMA");
    ASSERT_EQ(problemas.size(), 2u);
    EXPECT_TRUE(problemas[0].AsString().startsWith("Uma configuração societária"));
    EXPECT_TRUE(problemas[1].AsString().contains("VlrEncSocc"));
}

}
