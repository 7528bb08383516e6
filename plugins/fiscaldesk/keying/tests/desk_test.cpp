/*
 * Drives the fiscal windows by keyboard and through their data sets against a test database, then
 * compares stored rows, ledger entries and the questions that came up with expected text.
 * FiscalDesk holds the shared accounts, posting tables and key helpers, and IssSystems adds what
 * the layouts of the municipal service tax need. A test seeds its tables first, opens modules and
 * forms after that, and queues answers in TnRespostas or NoModal before the step that asks.
 * AvisarTabelaGravada announces a setting that direct SQL changed behind a module.
 */
#include "nLivrosNaTela.h"
#include "nCampoNaTela.h"
#include "nDMLctoCtb_U.h"
#include "nDMPowerParam.h"
#include "nDireitoUsuario.h"
#include "nFisDMLctoFisCabecalho_U.h"
#include "nFisDMLctoFisISS_U.h"
#include "nFisServicosISS.h"
#include "nPeriodoDigitado.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUsuarioLimitado.h"
#include "nUtil.h"
#include "nUtilPessoa_U.h"
#include <QScopeGuard>

using namespace nFisDMLctoFisISS_U;

namespace {

// Gives the tests a company with accounts and posting tables, and short names for the keys a
// person presses. The helpers are static: they work on the shared database and application and
// keep nothing in the fixture.
class FiscalDesk : public LivrosNaTela {
protected:
    void SetUp() override
    {
        // The base fixture runs first. Modules are asked for by class name, so the packages that
        // register them must be open before a test body begins.
        LivrosNaTela::SetUp();
        Programa().Produto = 0;
        AbrirPacotes({"realtydict", "gemdesk", "ledgerhist", "ledgerdesk", "fiscaldesk"});
    }

    /// Stock 10, ICMS to recover 11, suppliers from 12 on; table 1 posts a purchase.
    static void Contabilidade(int contabiliza)
    {
        // The exercise is the year 2024, so a test that moves it to 2025 puts the entries of March
        // outside it. In contabiliza, 2 has entries follow as soon as a document or line is
        // stored, and 1 leaves them to the posting process or to Ctrl+R.
        Linha("CFGEMPRESACTB", "DATAINICIALEXERC, DATAFINALEXERC", {EncodeDate(2024, 1, 1), EncodeDate(2024, 12, 31)});
        Linha("CFGESTABFIS", "CODIGOESTAB, CONTABILIZA", {1, contabiliza});
        Linha("CFGPLANOESPEC", "CLASSIFCLIENTE, CLASSIFFORNEC", {"1.2", "2.1"});
        for (const int conta : {10, 11})
            Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {conta, "1.1", 2, "Estoque"});
        Linha("TABELACTBFIS", "CODIGOTABCTBFIS, DESCRTABCTBFIS", {1, "Compras"});
        // Each row is table, sequence, side, origin of the account, account and rule; 1 debits and
        // -1 credits. The credit has no account of its own, and the tests find it on that of the
        // supplier or customer, 12. A purchase of 100 with an ICMS of 14,40 debits 85,60 to 10 and
        // 14,40 to 11, and credits 100.
        for (const VariantList &linha :
             {VariantList{1, 1, 1, 1, 10, "vlrContabil - vlrICMS"}, {1, 2, 1, 1, 11, "vlrICMS"}, {1, 3, -1, 3, {}, "vlrContabil"}})
            Linha("TABELACTBFISLCTOCTB", "CODIGOTABCTBFIS, SEQ, NATURLCTOCTB, ORIGEMCONTACTB, CONTACTB, REGRAVALORLCTOCTB", linha);
    }
    /// Accounts 13 to 16, and tables that post between accounts; without one (0) that side has lines of its own.
    static void TabelasContabeis(std::initializer_list<std::tuple<int, int, int, const char *>> lancamentos)
    {
        for (const int conta : {13, 14, 15, 16})
            Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {conta, "1.1", 2, "Outra"});
        int seq = 0;
        for (const auto &[tabela, debito, credito, regra] : lancamentos) {
            // A table may occur several times in the list, once for each posting, so it is created
            // with update or insert. seq runs on through the whole call and keeps the lines of a
            // table apart.
            Executar("update or insert into TABELACTBFIS (CODIGOEMPRESA, CODIGOTABCTBFIS) values (1, ?)", {tabela});
            // Debit and credit become two lines with the same rule. A 0 on one side leaves that
            // line out, so a table can debit two taxes one by one and credit their sum.
            for (const auto &[natureza, conta] : {std::pair{1, debito}, {-1, credito}})
                if (conta)
                    Linha("TABELACTBFISLCTOCTB", "CODIGOTABCTBFIS, SEQ, NATURLCTOCTB, ORIGEMCONTACTB, CONTACTB, REGRAVALORLCTOCTB",
                          {tabela, ++seq, natureza, 1, conta, regra});
        }
    }
    static auto Contabilizar()
    {
        // A new module for each call, so Mensagens holds just the messages of this run. It is
        // returned for the tests that read them.
        auto processo = ExigirDMNovo<TnDMPowerParam>("TnFisDPContabilizacao");
        processo->Param("pDataInicial") = Inicio;
        processo->Param("pDataFinal") = Fim;
        processo->Executar();
        return processo;
    }
    // Rows are joined by semicolons and columns by commas, and a null column is empty: "10,,135.6"
    // is a debit to 10 without a credit account.
    static QString Lancamentos() { return Linhas("select CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB from LCTOCTB order by CHAVELCTOCTB"); }
    static TnDMClientDataSet &Modulo(const QString &classe) { return dynamic_cast<TnDMClientDataSet &>(ExigirDM(classe)); }
    static void Em(TnDMClientDataSet &modulo, const char *campo, const char *texto)
    {
        // Focus arrives through the event loop. Without processEvents the keys could still go to
        // the field that had it before.
        modulo.EdFocusedField(campo);
        QCoreApplication::processEvents();
        Digitar(texto);
    }
    static void Gravar() { Tecla(Qt::Key_S, Qt::ControlModifier); }
    static void Novo() { Tecla(Qt::Key_N, Qt::ControlModifier); }
};

TEST_F(FiscalDesk, APurchaseWithTwoCfopsIsKeyedAndItsAccountingFollows)
{
    Contabilidade(2);
    TnRespostas respostas;
    {
        TnDMClientDataSet &cfops = Modulo("TnFisDMCFOP");
        const auto form = Mostrar<TnFrmVisual>(cfops);
        for (const char *cfop : {"1556", "1102"}) {
            Novo();
            Em(cfops, "CODIGOCFOP", cfop);
            Digitar("Compra");
            cfops.Campo("APURAICMS") = cfop == QString("1102");
            Em(cfops, "CODIGOTABCTBFISVLRCONTABIL", "1");
            Gravar();
        }
        // 1102 was keyed last, so it is the current CFOP, and its detail gets the rate of 18 % and
        // a base of 80 % of the amount. 1556 stays without either.
        Em(*cfops.GetDetalhes(0), "ALIQICMS", "18");
        Digitar("vlrContabil * 0.8");
        Gravar();
    }
    TnDMClientDataSet &entradas = Modulo("TnFisDMLctoFisEnt");
    const auto form = Mostrar<TnFrmVisual>(entradas);
    for (const char *texto : {"Boreal", "4711", "10/03/2024", "150"})
        Digitar(texto);
    // Enter walks through the remaining fields until the document is stored. The test on Aviso
    // ends the loop when a warning keeps the row in editing.
    while (entradas.nClientDataSet.Editando() && Aviso(*form).isEmpty())
        Tecla(Qt::Key_Return);
    TnDMClientDataSet &linhas = *entradas.GetDetalhes(0);
    Digitar("1102");
    Tecla(Qt::Key_Return);
    Digitar("100");
    Tecla(Qt::Key_Return);
    Tecla(Qt::Key_Return);
    Gravar();
    // The second line is given just its CFOP. Its amount of 50 is what the first line of 100
    // leaves of the document's 150.
    Novo();
    Digitar("1556");
    Gravar();
    EXPECT_EQ(Aviso(*form), "");
    // For 1102 the base is 100 x 0.8 = 80, the tax 18 % of it, 14.4, and the other 20 goes to
    // OUTRASIMPOSTO. 1556 doesn't bear ICMS, so its 50 goes there whole.
    EXPECT_EQ(
        Linhas(
            "select CODIGOCFOP, VALORCONTABILIMPOSTO, BASECALCULOIMPOSTO, VALORIMPOSTO, OUTRASIMPOSTO, DATALCTOFIS from LCTOFISENTCFOP order by 1"),
        "1102,100,80,14.4,20,10/03/2024; 1556,50,0,0,50,10/03/2024");
    // Both lines use table 1 and are posted together: 100 - 14.4 + 50 = 135.6 to stock, 14.4 to
    // the ICMS account and 150 to the supplier.
    EXPECT_EQ(Lancamentos(), "10,,135.6; 11,,14.4; ,12,150");
    EXPECT_EQ(entradas.GetDetalhes(1)->nClientDataSet.RecordCount(), 3);
    EXPECT_EQ(PegarQtdRegistro("LCTOFISENT", "ORIGEMDADO = 2 and DATAHORALCTOFIS is not null"), 1);

    entradas.nClientDataSet.Edit();
    entradas.Campo("DATALCTOFIS") = Fim;
    entradas.nClientDataSet.Post();
    // A union drops duplicates, so a single date in the result proves that the entries and both
    // lines moved with the document.
    EXPECT_EQ(Linhas("select DATALCTOCTB from LCTOCTB union select DATALCTOFIS from LCTOFISENTCFOP"), "31/03/2024");
    linhas.nClientDataSet.First();
    linhas.nClientDataSet.Delete();
    // With 1556 alone left there is one debit and one credit of 50, and they share an entry.
    EXPECT_EQ(Lancamentos(), "10,12,50");
    EXPECT_EQ(respostas.Perguntas.join('\n'), "");
    entradas.EdFocusedField("NUMERONF");
    respostas.Fila = {"Não"};
    Tecla(Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_TRUE(respostas.Perguntas.value(0).endsWith("Com ele vão: Naturezas (1)")) << "whether its accounting goes is asked next";

    // The keys equal the origin, and RE plus ten digits ties each entry to its row: RE0000000002
    // and RE0000000003. Deleting the purchase later must take the row of origin 3 with its entry
    // and leave the typed one, of origin 2.
    for (const int origem : {2, 3}) { // a typed one is of the program that shows it
        Linha("LCTOFISENTRETIDO", "CODIGOESTAB, CHAVELCTOFISENTRETIDO, CHAVELCTOFISENT, ORIGEMDADO, VALORIRRF", {1, origem, 1, origem, 15});
        Linha("LCTOCTB", "CODIGOESTAB, CHAVELCTOCTB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBDEB, VALORLCTOCTB, CHAVEORIGEM",
              {1, 100 + origem, Dia, Dia, 10, 15, QString("RE%1").arg(origem, 10, 10, QChar(0x30))});
    }
    // Two fixed assets came with it, and one with the supplier's next note.
    for (const int bem : {1, 2, 3})
        Executar("insert into LCTOBEM (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOBEM, CODIGOPESSOA, NUMERONF, ESPECIENF, SERIENF, DATALCTOFIS, "
                 "VALORCREDITOICMS) select CODIGOEMPRESA, CODIGOESTAB, :BEM, CODIGOPESSOA, NUMERONF + :OUTRA, ESPECIENF, SERIENF, "
                 "DATALCTOFIS, 180 from LCTOFISENT",
                 {bem, bem / 3});
    // The assets got the note's number plus bem / 3, an integer division that gives 0, 0 and 1.
    // Assets 1 and 2 thus carry 4711, and asset 3 carries 4712, which a change of the note must
    // not touch.
    Executar("update LCTOBEM set REGRACALCULO = 2");
    // An asset has a copy of the note by which it was bought, and another note of that supplier.
    Linha("PATBEM", "CODIGOBEM, DATAAQUISICAO, VALOR, CHAVELCTOFISENT", {1, Dia, 1, 1});
    // Document 0 has the number of the note itself and document 1 the next number, so one must
    // follow the correction and the other must not.
    for (const int nota : {0, 1}) {
        Executar("insert into LCTODOCUMENTOFISCAL (CODIGODOCUMENTOFISCAL, CODIGOPESSOA, NUMERONF) select cast(:NOTA as integer), "
                 "CODIGOPESSOA, NUMERONF + :NOTA from LCTOFISENT",
                 {nota});
        InsertRegistro("PATBEMDOCUMENTOFISCAL", "CODIGOBEM, CODIGODOCUMENTOFISCAL, TIPODOCUMENTO", {1, nota, 0});
    }
    entradas.nClientDataSet.Edit();
    entradas.Campo("NUMERONF") = 4720;
    entradas.Campo("DATALCTOFIS") = Dia;
    entradas.nClientDataSet.Post();
    // The first two take the new number and date, and a limit 47 months later, from 10/03/2024 to
    // 10/02/2028. The third keeps 4712, its date of 31/03/2024 and an empty limit.
    EXPECT_EQ(Linhas("select NUMERONF, DATALCTOFIS, DATALIMITECALCULO from LCTOBEM order by CHAVELCTOBEM"),
              "4720,10/03/2024,10/02/2028; 4720,10/03/2024,10/02/2028; 4712,31/03/2024,");
    // The copy of this note got its number, date and amount. The other keeps 4712, and its date
    // and amount stay null.
    EXPECT_EQ(Linhas("select D.NUMERONF, DATALCTO, case when D.VALORCONTABIL = E.VALORCONTABIL then 1 end from LCTODOCUMENTOFISCAL D, "
                     "LCTOFISENT E order by 1"),
              "4712,,; 4720,10/03/2024,1");
    // PATBEM points at the note by CHAVELCTOFISENT, so the asset goes before the note is deleted.
    Executar("delete from PATBEM");
    respostas.Fila = {"Sim"};
    entradas.nClientDataSet.Delete();
    EXPECT_EQ(Linhas("select CHAVEORIGEM from LCTOCTB"), "RE0000000002");
    EXPECT_EQ(Linhas("select CHAVELCTOFISENTRETIDO from LCTOFISENTRETIDO"), "2");
    // Assets 1 and 2 came with the deleted note and go with it; 3 belongs to the supplier's next
    // one.
    EXPECT_EQ(Linhas("select CHAVELCTOBEM from LCTOBEM"), "3");
}

TEST_F(FiscalDesk, ACancelledDocumentStaysWithoutAmountsOrAccounting)
{
    Contabilidade(2);
    for (const int chave : {1, 2}) {
        Documento("SAI", chave, 30, Dia);
        PorCFOP("SAI", chave, 5102, 1, 100 * chave, 100 * chave, 17 * chave, 1);
        Filha("SAI", "RETIDO", chave, "CODIGOESTAB, DATALCTOFIS, VALORIRRF", {1, Dia, 15});
    }
    Executar("update LCTOFISSAI set VALORIPI = 5");
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    TnRespostas respostas{"Sim", "Sim"};
    // Ctrl+R posts the note on the screen, so it is pressed once for each, and each time a "Sim"
    // is ready. dosDois keeps the entries of both for the comparison after the cancellation.
    Tecla(Qt::Key_R, Qt::ControlModifier);
    saidas.nClientDataSet.Last();
    Tecla(Qt::Key_R, Qt::ControlModifier);
    const QString dosDois = Lancamentos();

    const double antes = saidas.Campo("VALORCONTABIL").AsFloat();
    EXPECT_NE(antes, 0);
    saidas.EdFocusedField("CANCELADA");
    QCoreApplication::processEvents();
    // CANCELADA is chosen with the arrow keys. "Sim" shows 0 as the amount, and taking it back
    // restores the former one, before anything is stored.
    for (const auto &[escolha, valor] : {std::pair{Qt::Key_Up, 0.}, {Qt::Key_Down, antes}, {Qt::Key_Up, 0.}}) { // "Sim", taken back, "Sim"
        Tecla(escolha);
        EXPECT_EQ(saidas.Campo("VALORCONTABIL").AsFloat(), valor);
    }
    // Plain Enter on the question keeps the note: CANCELADA is 0 again, the amount is back, and
    // the cursor stands on the field. The queued "Sim" answers the second attempt.
    respostas.Fila = {"Enter", "Sim"};
    Gravar();
    EXPECT_TRUE(respostas.Perguntas.back().startsWith(
        QString("Deseja cancelar a nota %1, de %2?").arg(saidas.Campo("NUMERONF").AsString(), Dinheiro(antes))));
    EXPECT_EQ(saidas.Campo("CANCELADA").AsString() + saidas.Campo("VALORCONTABIL").AsString(), "0" + Variant(antes).AsString());
    EXPECT_EQ(CampoComFoco(), &saidas.Campo("CANCELADA"));
    Tecla(Qt::Key_Up);
    Gravar();
    EXPECT_EQ(Aviso(*form), "");
    EXPECT_EQ(Linhas("select L.CHAVELCTOFISSAI, CDSITUACAO, VALORCONTABILIMPOSTO, BASECALCULOIMPOSTO, VALORIMPOSTO from LCTOFISSAI L "
                     "join LCTOFISSAICFOP C on C.CHAVELCTOFISSAI = L.CHAVELCTOFISSAI order by 1"),
              "1,,100,100,17; 2,2,0,0,0");
    EXPECT_EQ(Linhas("select VALORIRRF from LCTOFISSAIRETIDO order by CHAVELCTOFISSAI"), "15; 0");
    // Entries are listed by key and the second note was posted last, so what is left must differ
    // from the earlier text and yet be its beginning.
    EXPECT_TRUE(Lancamentos() != dosDois && dosDois.startsWith(Lancamentos())) << dosDois.toStdString() << Lancamentos().toStdString();
    EXPECT_EQ(saidas.GetDetalhes(0)->Campo("VALORIMPOSTO").AsFloat(), 0) << "the lines on the screen follow";
    EXPECT_EQ(saidas.Campo("VALORIPI").AsFloat(), 0);

    Em(saidas, "VALORCONTABIL", "200");
    Gravar();
    EXPECT_EQ(respostas.Perguntas.value(respostas.Perguntas.size() - 1), "Uma nota cancelada não tem valor.");
    TnDMClientDataSet &naturezas = *saidas.GetDetalhes(0); // nor do its lines, which a window at another station may still show
    naturezas.nClientDataSet.Edit();
    naturezas.Campo("VALORCONTABILIMPOSTO") = 100;
    EXPECT_EQ(Recusa([&] { naturezas.nClientDataSet.Post(); }), "Uma nota cancelada não tem valor.");
    naturezas.nClientDataSet.Cancel();
    saidas.EdFocusedField("CANCELADA");
    QCoreApplication::processEvents();
    Tecla(Qt::Key_Down);
    EXPECT_EQ(saidas.Campo("VALORCONTABIL").AsFloat(), 200) << "it was typed for the note that counts again";

    Linha("DUPLICATASAI", "CODIGOESTAB, CHAVEDUPLICATASAI, CHAVELCTOFISSAI, NUMERODUPLICATASAI, DATALCTOFIS", {1, 1, 1, "1", Dia});
    // The open edit of note 2 is dropped first. Then note 1, which now has a duplicate, is to be
    // cancelled, and storing that must fail.
    saidas.nClientDataSet.Cancel();
    saidas.nClientDataSet.First();
    saidas.nClientDataSet.Edit();
    saidas.Campo("CANCELADA") = "1";
    EXPECT_THROW(saidas.nClientDataSet.Post(), EnField) << "its duplicates would stay open";
    saidas.nClientDataSet.Cancel();
}

TEST_F(FiscalDesk, ANoteIsNotKeyedTwiceUnawares)
{
    // Entries and exits have tables and modules of their own but follow the same rule, so the
    // whole case runs for both.
    for (const QString lado : {"Ent", "Sai"}) {
        Documento(lado.toUpper(), 1, 30, Dia);
        Executar(QString("update LCTOFIS%1 set NUMERONF = 55, VALORCONTABIL = 100").arg(lado));
        TnDMClientDataSet &notas = Modulo("TnFisDMLctoFis" + lado);
        const auto form = Mostrar<TnFrmVisual>(notas);
        const Variant pessoa = notas.Campo("CODIGOPESSOA").AsVariant();
        TnRespostas respostas;
        // Stores a new note of the same person with the number and date given. Person 7 is used
        // where the stored note has none.
        const auto lancar = [&](int numero, TDateTime data) {
            notas.nClientDataSet.Append();
            notas.Campo("CODIGOPESSOA") = pessoa.IsNull() ? Variant(7) : pessoa;
            notas.Campo("NUMERONF") = numero;
            notas.Campo("DATALCTOFIS") = data;
            notas.Campo("VALORCONTABIL") = 100;
            notas.nClientDataSet.Post();
        };
        // The dates differ, 10/03 and 31/03, so the person and the number are enough to raise the
        // question. A refusal leaves the row in editing with a mark on NUMERONF, and typing
        // another number takes the mark away before any new attempt to store.
        respostas.Fila = {"Não"};
        EXPECT_THROW(lancar(55, Fim), EAbort);
        EXPECT_EQ(notas.Form()->Nota("NUMERONF").Texto, "Já lançada");
        EXPECT_EQ(respostas.Perguntas.join('|'),
                  "A nota 55 já foi lançada em 10/03/2024, no valor de 100,00. Lançar outra com o mesmo número?");
        notas.Campo("NUMERONF") = 57;
        EXPECT_EQ(notas.Form()->Nota("NUMERONF").Texto, "");
        notas.nClientDataSet.Cancel();
        respostas.Perguntas.clear();
        lancar(56, Fim);
        EXPECT_EQ(respostas.Perguntas.join('|'), "");
    }
}

TEST_F(FiscalDesk, CorrectionsReachTheLedgerUntilTheYearIsClosed)
{
    Contabilidade(2);
    Linha("TABELACTBFIS", "CODIGOTABCTBFIS, DESCRTABCTBFIS", {2, "IRRF retido"});
    // 5102 posts its amount by table 1 and a withheld IRRF by table 2, which debits 11 and credits
    // 10.
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAICMS, CODIGOTABCTBFISVLRCONTABIL, CODIGOTABCTBFISIRRFRET", {1, 5102, "1", 1, 2});
    for (const VariantList &linha : {VariantList{2, 1, 1, 1, 11}, {2, 2, -1, 1, 10}})
        Linha("TABELACTBFISLCTOCTB", "CODIGOTABCTBFIS, SEQ, NATURLCTOCTB, ORIGEMCONTACTB, CONTACTB, REGRAVALORLCTOCTB",
              VariantList{linha[0], linha[1], linha[2], linha[3], linha[4], "vlrIRRFret"});
    Documento("SAI", 1, 30, Dia);
    PorCFOP("SAI", 1, 5102, 1, 100, 100, 18, 1);
    Executar("update LCTOFISSAI set VALORCONTABIL = 200");
    Executar("update LCTOFISSAICFOP set ALIQIMPOSTO = 18");
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    // Adds up the debits by account. Credits are left out, so an IRRF credited to 10 doesn't lower
    // the sum shown for that account.
    const auto lancado = [] { return Linhas("select CONTACTBDEB, sum(VALORLCTOCTB) from LCTOCTB where CONTACTBDEB > 0 group by 1"); };
    TnClientDataSet &linha = saidas.GetDetalhes(0)->nClientDataSet, &retido = saidas.GetDetalhes(1)->nClientDataSet;
    TnRespostas respostas{"Sim"};
    const auto corrigir = [&](double valor) {
        linha.Edit();
        linha["VALORCONTABILIMPOSTO"] = valor;
        linha.Post();
    };
    // The base equalled the amount and follows it after a "Sim": 200 at 18 % is 36. Stock gets the
    // other 200 - 36 = 164.
    corrigir(200);
    EXPECT_EQ(Linhas("select BASECALCULOIMPOSTO, VALORIMPOSTO from LCTOFISSAICFOP"), "200,36");
    EXPECT_EQ(lancado(), "10,164; 11,36");
    // After this refusal the amount is 210 and the base still 200. As the two no longer agree,
    // going back to 200 raises no question.
    respostas.Fila = {"Não"};
    corrigir(210);
    EXPECT_EQ(Linhas("select BASECALCULOIMPOSTO, VALORIMPOSTO from LCTOFISSAICFOP"), "200,36") << "there is freight in it";
    respostas.Perguntas.clear();
    corrigir(200);
    EXPECT_EQ(respostas.Perguntas.join('|'), "") << "the base no longer follows the amount";
    retido.Append();
    retido["VALORIRRF"] = 3;
    retido.Post();
    // The ICMS of 36 and the IRRF of 3 are both debited to 11, which makes 39.
    EXPECT_EQ(lancado(), "10,164; 11,39");

    // March is closed in two ways: by a locked period, and by an exercise that begins in 2025. The
    // lock is deleted at the end of each round, so that the second round can fail for the exercise
    // alone.
    for (const auto &[fechar, motivo] :
         {std::pair{"insert into PERIODOBLOQAPURACAO (CODIGOEMPRESA, CODIGOESTAB, TIPOROTINA, DATAINICIAL, DATAFINAL) "
                    "values (1, 1, 104, '2024-03-01', '2024-03-31')",
                    "Contabilização Bloqueada no Período de 01/03/2024 á 31/03/2024"},
          {"update CFGEMPRESACTB set DATAINICIALEXERC = '2025-01-01', DATAFINALEXERC = '2025-12-31'",
           "Os lançamentos contábeis de 10/03/2024 estão fora do exercício social da empresa, e não podem mudar."}}) {
        Executar(fechar);
        // The first element names std::function, which gives the list its type; the lambdas in
        // braces then convert to it. Correcting the line, deleting it and deleting the exit must
        // each be refused with the same reason.
        for (const auto &acao :
             {std::function([&] { corrigir(100); }), {[&] { linha.Delete(); }}, {[&] { saidas.nClientDataSet.Delete(); }}}) {
            try {
                acao();
                ADD_FAILURE();
            } catch (const Exception &erro) {
                EXPECT_TRUE(erro.Message().startsWith(motivo)) << erro.what();
            }
            // Drops the edit that a refusal left open, so the next action starts from the stored
            // line.
            linha.Cancel();
        }
        Executar("delete from PERIODOBLOQAPURACAO");
    }
    EXPECT_EQ(lancado(), "10,164; 11,39");

    // Who may not touch the accounts corrects the books alone, where these are posted later.
    Executar("update CFGESTABFIS set CONTABILIZA = 1");
    // The setting was changed by direct SQL, so the modules are told that what they have read of
    // it is out of date.
    AvisarTabelaGravada("CFGESTABFIS");
    EntrarSemDireitos({"DireitoLctoCtb"});
    respostas.Fila = {"Não"};
    corrigir(100);
    EXPECT_EQ(Linhas("select VALORCONTABILIMPOSTO from LCTOFISSAICFOP"), "100");
    // The book now has 100, while the ledger keeps what was posted for 200 and the IRRF.
    EXPECT_EQ(lancado(), "10,164; 11,39");
}

TEST_F(FiscalDesk, WhatAnotherStationCorrectsCountsFromTheNextStepOn)
{
    Contabilidade(2);
    EntrarSemDireitos({});
    Documento("SAI", 1, 30, Dia);
    PorCFOP("SAI", 1, 5102, 1, 100, 100, 0, 1);
    Selecao().SetParam("DataLctoCtb_MAIORIGUAL", Inicio);
    Selecao().SetParam("DataLctoCtb_MENORIGUAL", Fim);
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai"), &lancamentos = Modulo("TnCtbDMLctoCtb");
    const auto notas = Mostrar<TnFrmVisual>(saidas), diario = Mostrar<TnFrmVisual>(lancamentos);
    TnRespostas respostas{"Sim"};
    // Corrects the line and returns the debits by account, so that a change of settings shows in
    // the very next posting.
    const auto corrigir = [&](double valor) {
        TnClientDataSet &linha = saidas.GetDetalhes(0)->nClientDataSet;
        linha.Edit();
        linha["VALORCONTABILIMPOSTO"] = valor;
        linha.Post();
        return Linhas("select CONTACTBDEB, sum(VALORLCTOCTB) from LCTOCTB where CONTACTBDEB > 0 group by 1");
    };
    // Keys an entry of 5 that debits 10 and credits 11, and returns the refusal or an empty text.
    // Cancel clears a row that was refused, so the next call can append again.
    const auto lancar = [&] {
        TnClientDataSet &linha = lancamentos.nClientDataSet;
        linha.Append();
        for (const auto &[campo, valor] :
             {std::pair<const char *, Variant>{"DATALCTOCTB", Dia}, {"CONTACTBDEB", 10}, {"CONTACTBCRED", 11}, {"VALORLCTOCTB", 5}})
            linha[campo] = valor;
        const QString recusa = Recusa([&] { linha.Post(); });
        linha.Cancel();
        return recusa;
    };
    EXPECT_EQ(corrigir(110), "10,110");
    EXPECT_EQ(lancar(), "");

    auto &pessoas = nUtilPessoa_U::ControlePessoa();
    const QString inscricao = "11.222.333/0001-81";
    Pessoa(8, 2, inscricao);
    // This first search makes the person known to the cache. The second one, after the name was
    // changed elsewhere, must not return the old name.
    ASSERT_TRUE(pessoas.EncontrarPessoaPorInscrFed(inscricao));
    // None of the changes made through EmParalelo is announced with AvisarTabelaGravada. The
    // program has to notice them by itself at the next step.
    EmParalelo(1, 1, "update PESSOA set NOMEPESSOA = 'Aurora' where CODIGOPESSOA = 8");
    EmParalelo(1, 1, "update TABELACTBFISLCTOCTB set CONTACTB = 11 where CONTACTB = 10");
    // The table now debits 11, so the whole 120 goes there. The 5 on 10 is the entry that was
    // keyed by itself, which a new posting of the note leaves alone.
    EXPECT_EQ(corrigir(120), "10,5; 11,120");
    ASSERT_TRUE(pessoas.EncontrarPessoaPorInscrFed(inscricao));
    EXPECT_EQ(pessoas.GetValorCampo("NOMEPESSOA"), Variant("Aurora"));
    EmParalelo(1, 1, "update CFGEMPRESACTB set DATAINICIALEXERC = '2025-01-01', DATAFINALEXERC = '2025-12-31'");
    // With the exercise moved to 2025, an entry of 10/03/2024 is refused, and the message names
    // the day on which the exercise begins.
    EXPECT_TRUE(lancar().contains("01/01/2025"));
    // The rights come from the groups of the user. Without a group, a new row can't even be begun.
    EmParalelo(1, 1, "delete from USUARIOGRUPOUSU");
    EXPECT_EQ(Recusa([&] { lancamentos.nClientDataSet.Append(); }), "Você não tem o direito de incluir em \"Lançamentos Contábeis\".");
}

TEST_F(FiscalDesk, APeriodIsPostedOnDemandAndWhatDoesNotBalanceIsTold)
{
    Contabilidade(1);
    // Table 2 has a debit and no credit, so what it posts can't balance.
    Linha("TABELACTBFIS", "CODIGOTABCTBFIS", {2});
    Linha("TABELACTBFISLCTOCTB", "CODIGOTABCTBFIS, SEQ, NATURLCTOCTB, CONTACTB, REGRAVALORLCTOCTB", {2, 1, 1, 10, "vlrContabil"});
    // Note 1 goes through the unbalanced table with 10, note 2 through table 1 with 20, and note 3
    // falls on the day after the period. Note 4, added below, has no lines at all.
    for (const auto &[chave, data, tabela] : {std::tuple{1, Dia, 2}, {2, Dia, 1}, {3, Fim + 1, 1}}) {
        Documento("SAI", chave, 30, data);
        PorCFOP("SAI", chave, 5102, 1, 10 * chave, 0, 0, tabela);
    }
    Documento("SAI", 4, 30);
    const auto processo = ExigirDMNovo<TnDMPowerParam>("TnFisDPContabilizacao");
    processo->Param("pDataInicial") = Inicio;
    processo->Param("pDataFinal") = Fim;
    // Run twice: the second run has to replace the entries of the first, or the 20 of note 2 would
    // be there double.
    for (int vez = 0; vez < 2; ++vez)
        processo->Executar();
    EXPECT_TRUE(processo->Mensagens.Texto().contains("1 documento(s) ficaram sem lançamentos: não têm naturezas."))
        << processo->Mensagens.Texto().toStdString();
    EXPECT_FALSE(processo->Mensagens.Texto().contains("tabela contábil"));
    // Note 2 has the number 502. Its document is of 30 and its lines of 20; it is posted by those
    // 20 and named here.
    EXPECT_TRUE(
        processo->Mensagens.Texto().contains("Saídas contabilizadas pelo valor das suas naturezas, que somam menos que o documento: 502."));
    Executar("delete from LCTOFISSAI where CHAVELCTOFISSAI = 4");
    EXPECT_EQ(Lancamentos(), "10,12,20");
    EXPECT_TRUE(processo->Mensagens.Texto().contains("A saída 501 não foi contabilizada: débitos e créditos diferem em 10,00."));

    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    saidas.nClientDataSet.Last();
    // The line is changed by SQL, so the ledger stays as it was until Ctrl+R posts the note again.
    // The entry of 20 is replaced by one of 25, not joined by it.
    Executar("update LCTOFISSAICFOP set VALORCONTABILIMPOSTO = 25");
    TnRespostas respostas{"Sim"};
    Tecla(Qt::Key_R, Qt::ControlModifier);
    EXPECT_EQ(Lancamentos(), "10,12,25");
    // Without a table there is nothing to post: the former entry goes, and the person is told that
    // the document is left without any.
    Executar("update LCTOFISSAICFOP set CODIGOTABCTBFIS = null");
    respostas.Fila = {"Sim"};
    Tecla(Qt::Key_R, Qt::ControlModifier);
    EXPECT_EQ(Lancamentos(), "");
    EXPECT_TRUE(respostas.Perguntas.join('|').contains("O documento ficou sem lançamentos"));
}

TEST_F(FiscalDesk, ASecondItemOfACfopAndRateIsToldToJoinTheFirst)
{
    Contabilidade(1);
    for (const auto &[lado, classe, cfop] : {std::tuple{"SAI", "TnFisDMLctoFisSai", 5102}, {"ENT", "TnFisDMLctoFisEnt", 1102}}) {
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAICMS", {1, cfop, "1"});
        Documento(lado, 1, 300);
        PorCFOP(lado, 1, cfop, 1, 100, 100, 18);
        TnDMClientDataSet &notas = Modulo(classe);
        const auto form = Mostrar<TnFrmVisual>(notas);
        TnRespostas respostas;
        TnClientDataSet &linha = notas.GetDetalhes(0)->nClientDataSet;
        // The base is 100, so the rate serves as the amount of the tax as well: 18 % of it is 18,
        // and 7 % is 7.
        const auto gravar = [&](double aliquota) {
            linha["ALIQIMPOSTO"] = aliquota;
            linha["VALORIMPOSTO"] = aliquota;
            return Recusa([&] { linha.Post(); });
        };
        const QString motivo =
            QString("A natureza %1 com a alíquota de 18,00 % já tem uma linha neste documento. Cancele esta, e some o valor àquela.")
                .arg(cfop);
        linha.Append();
        for (const auto &[campo, valor] :
             {std::pair{"CODIGOCFOP", cfop}, {"TIPOIMPOSTO", 1}, {"VALORCONTABILIMPOSTO", 100}, {"BASECALCULOIMPOSTO", 100}})
            linha[campo] = valor;
        // The document already has this CFOP at 18 %. The refused row stays open, so the same one
        // can be stored next with 7 %.
        EXPECT_EQ(gravar(18), motivo);
        EXPECT_EQ(gravar(7), "");
        // Changing a stored line to the rate of another is refused just as a new line is.
        linha.Edit();
        EXPECT_EQ(gravar(18), motivo);
        linha.Cancel();
        linha.Edit();
        // The search for an equal line must leave out the line itself, or a stored one could no
        // longer be corrected in its other fields.
        linha["CODIGOTABCTBFIS"] = 1;
        EXPECT_EQ(gravar(7), "") << "its own CFOP and rate";
    }
}

TEST_F(FiscalDesk, TwoTablesPostTheDocumentsIpiOnce)
{
    Contabilidade(1);
    Documento("ENT", 1, 150);
    Executar("update LCTOFISENT set VALORIPI = 10");
    // Both tables take the document's IPI off the amount and post it by itself. The IPI belongs to
    // the document and not to a line, so it must count once: 100 + 50 - 10 = 140 on 10 and 10 on
    // 11, not 130 and 20.
    for (const auto &[tabela, cfop, valor] : {std::tuple{2, 1101, 100}, {3, 1556, 50}}) {
        Linha("TABELACTBFIS", "CODIGOTABCTBFIS", {tabela});
        // One rule has VLRIPI and the other vlrIPI, and both must mean the same tax: case doesn't
        // matter in a rule.
        for (const VariantList &linha : {VariantList{tabela, 1, 1, 1, 10, "vlrContabil-VLRIPI"},
                                         {tabela, 2, 1, 1, 11, "vlrIPI"},
                                         {tabela, 3, -1, 3, {}, "vlrContabil"}})
            Linha("TABELACTBFISLCTOCTB", "CODIGOTABCTBFIS, SEQ, NATURLCTOCTB, ORIGEMCONTACTB, CONTACTB, REGRAVALORLCTOCTB", linha);
        PorCFOP("ENT", 1, cfop, 1, valor, 0, 0, tabela);
    }
    TnRespostas respostas;
    auto &processo = dynamic_cast<TnDMPowerParam &>(ExigirDM("TnFisDPContabilizacao"));
    const auto form = Mostrar<TnFrmVisual>(processo);
    Digitar("01/03/2024");
    Digitar("31/03/2024");
    EXPECT_TRUE(processo.ExecutarPeloUsuario());
    EXPECT_EQ(Linhas("select CONTACTBDEB, sum(VALORLCTOCTB) from LCTOCTB where CONTACTBDEB > 0 group by 1 order by 1"), "10,140; 11,10");
}

TEST_F(FiscalDesk, EachTaxIsPostedByTheTableThatItsCfopHas)
{
    Contabilidade(1);
    // The lines of table 1 also post ICMS. They are replaced by a plain posting of the amount, so
    // that each tax comes from the table its CFOP names for it.
    Executar("delete from TABELACTBFISLCTOCTB");
    // Table, side, origin of the account, account and rule. A 0 becomes a null account below,
    // which leaves the credit of table 1 to the account of the supplier.
    const std::tuple<int, int, int, int, const char *> lancamentos[] = {
        {1, 1, 1, 10, "vlrContabil"}, {1, -1, 3, 0, "vlrContabil"}, {2, 1, 1, 11, "vlrICMS"},      {2, -1, 1, 10, "vlrICMS"},
        {3, 1, 1, 13, "vlrIPI"},      {3, -1, 1, 10, "vlrIPI"},     {4, 1, 1, 14, "vlrPISOutros"}, {4, -1, 1, 10, "vlrPISOutros"},
        {5, 1, 1, 15, "vlrCompl"},    {5, -1, 1, 10, "vlrCompl"}};
    int seq = 0;
    for (const int tabela : {2, 3, 4, 5})
        Linha("TABELACTBFIS", "CODIGOTABCTBFIS", {tabela});
    for (const int conta : {13, 14, 15})
        Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {conta, "1.1", 2, "A recuperar"});
    for (const auto &[tabela, natureza, origem, conta, regra] : lancamentos)
        Linha("TABELACTBFISLCTOCTB", "CODIGOTABCTBFIS, SEQ, NATURLCTOCTB, ORIGEMCONTACTB, CONTACTB, REGRAVALORLCTOCTB",
              {tabela, ++seq, natureza, origem, conta ? Variant(conta) : Variant(), regra});
    Documento("ENT", 1, 160);
    Executar("update LCTOFISENT set VALORIPI = 10");
    for (const int cfop : {1101, 1102}) {
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, CODIGOTABCTBFISVLRCONTABIL, CODIGOTABCTBFISICMS, CODIGOTABCTBFISIPI, CODIGOTABCTBFISPIS",
              {1, cfop, 1, 2, 3, 4});
        PorCFOP("ENT", 1, cfop, 1, 80, 80, 9, 1);
        // SEQ takes the number of the CFOP, which keeps the two rows of one document apart.
        Filha("ENT", "PISCOFINS", 1, "SEQ, CODIGOCFOP, VALORPIS", {cfop, cfop, 1});
    }
    for (const int operacao : {20, 21})
        Executar("insert into OPERACAOFIS (CODIGOOPERACAOFIS) values (?)", {operacao});
    // Of the two operations just 20 has a table, 5. The 7 of operation 21 is therefore not posted,
    // and account 15 receives 4.
    Linha("CFOPCOMPL", "CODIGOESTAB, CODIGOCFOP, CODIGOOPERACAOFIS, CODIGOTABCTBFIS", {1, 1102, 20, 5});
    for (const auto &[operacao, valor] : {std::pair{20, 4}, {21, 7}})
        Filha("ENT", "COMPL", 1, "SEQ, CODIGOCFOP, CODIGOOPERACAOFIS, VALORCOMPL", {operacao, 1102, operacao, valor});
    TnRespostas respostas;
    const auto processo = Contabilizar();
    // Two lines of 80 make 160, their ICMS 2 x 9 = 18 and their PIS 2 x 1 = 2. The IPI of 10 comes
    // once from the document, though both CFOPs name table 3.
    EXPECT_EQ(Linhas("select CONTACTBDEB, sum(VALORLCTOCTB) from LCTOCTB where CONTACTBDEB > 0 group by 1 order by 1"),
              "10,160; 11,18; 13,10; 14,2; 15,4")
        << processo->Mensagens.Texto().toStdString();
}

TEST_F(FiscalDesk, ALineIsPostedOnceWhateverTablesItsCfopHasByThen)
{
    Contabilidade(1);
    constexpr int Valor = 2, ICMS = 3, Inteira = 4, Outra = 5, ComCusto = 6, ComDespesa = 7, TresPorCento = 8, COFINS = 9;
    // ComCusto and ComDespesa both post the ICMS beside the amount and debit it to 16. ComDespesa
    // credits 14, as the table ICMS does, and ComCusto credits 15. That one account decides
    // whether the ICMS is posted a second time.
    TabelasContabeis({{Valor, 10, 11, "vlrContabil"},
                      {ICMS, 13, 14, "vlrICMS"},
                      {Inteira, 10, 15, "vlrContabil"},
                      {Inteira, 13, 14, "vlrICMS"},
                      {Outra, 16, 11, "vlrContabil"},
                      {Outra, 13, 14, "VLRICMS"},
                      {ComCusto, 10, 11, "vlrContabil"},
                      {ComCusto, 16, 15, "vlrICMS"},
                      {ComDespesa, 10, 11, "vlrContabil"},
                      {ComDespesa, 16, 14, "vlrICMS"},
                      {TresPorCento, 10, 11, "vlrContabil"},
                      {TresPorCento, 16, 14, "vlrContabil * 0.03"},
                      {COFINS, 16, 15, "vlrContabil * 0.03"}});
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP", {1, 5102});
    const auto porConta = [] {
        return Linhas("select CONTACTBDEB, sum(VALORLCTOCTB) from LCTOCTB where CONTACTBDEB > 0 group by 1 order by 1");
    };
    Documento("SAI", 1, 1000);
    PorCFOP("SAI", 1, 5102, 1, 1000, 1000, 170);
    // A case gives the CFOP's table for the amount, its table for ICMS and the table stored in the
    // line; an empty one is null. Esperado holds the debits by account for one line of 1000 with
    // an ICMS of 170.
    const struct {
        Variant DoValor, DoICMS, DaLinha;
        const char *Esperado;
        // It stands last and has a default, as a single case sets it. There, 3 % of 1000 comes
        // from each of two tables, so 16 gets 30 + 30 = 60 although they share that account. One
        // table named for two purposes is posted once and gives 30.
        Variant DoISS = {};
    } casos[] = {{{}, {}, {}, ""},
                 {{}, ICMS, {}, "13,170"},
                 {Valor, ICMS, {}, "10,1000; 13,170"}, // they came after the note
                 {Valor, {}, {}, "10,1000"},
                 {Inteira, Inteira, Outra, "13,170; 16,1000"},
                 {Valor, ICMS, Outra, "13,170; 16,1000"},
                 {Valor, ICMS, Valor, "10,1000; 13,170"},
                 {Inteira, Inteira, {}, "10,1000; 13,170"},
                 {Inteira, ICMS, Inteira, "10,1000; 13,170"},
                 {ComCusto, ICMS, {}, "10,1000; 13,170; 16,170"}, // each posts it to accounts of its own
                 {ComCusto, ICMS, ComCusto, "10,1000; 13,170; 16,170"},
                 {ComDespesa, ICMS, {}, "10,1000; 16,170"},    // one account is the same
                 {TresPorCento, COFINS, {}, "10,1000; 16,60"}, // two taxes of one rate
                 {TresPorCento, TresPorCento, {}, "10,1000; 16,30"},
                 {{}, COFINS, {}, "10,1000; 16,60", TresPorCento},
                 {Valor, ICMS, ComCusto, "10,1000; 16,170"}};
    for (const auto &caso : casos) {
        Executar("update CFOP set CODIGOTABCTBFISVLRCONTABIL = ?, CODIGOTABCTBFISICMS = ?, CODIGOTABCTBFISISS = ?",
                 {caso.DoValor, caso.DoICMS, caso.DoISS});
        // The cases change the CFOP by SQL. Without this call the process could still work with
        // the tables of the case before.
        AvisarTabelaGravada("CFOP");
        Executar("update LCTOFISSAICFOP set CODIGOTABCTBFIS = ?", {caso.DaLinha});
        const auto processo = Contabilizar();
        // &caso - casos is the position in the array, which tells the failing case.
        EXPECT_EQ(porConta(), caso.Esperado) << &caso - casos;
        // An empty expected text means that nothing is posted, and just then the process must
        // count the document among those left without entries.
        EXPECT_EQ(processo->Mensagens.Texto().contains("1 documento(s) ficaram sem lançamentos"), !*caso.Esperado);
        // This warning depends on the CFOP's table for the amount alone, whatever table the line
        // or another tax has.
        EXPECT_EQ(processo->Mensagens.Texto().contains("Naturezas sem tabela em \"Valor Contábil\": 5102."), caso.DoValor.IsNull());
    }

    // Of two rates under one CFOP, one line has another table.
    Executar("update CFOP set CODIGOTABCTBFISVLRCONTABIL = ?, CODIGOTABCTBFISICMS = ?", {Valor, ICMS});
    AvisarTabelaGravada("CFOP");
    Executar("update LCTOFISSAICFOP set CODIGOTABCTBFIS = ?, ALIQIMPOSTO = 17", {Outra});
    PorCFOP("SAI", 1, 5102, 1, 500, 500, 90);
    Contabilizar();
    // The first line, of 1000 with a tax of 170, keeps the table Outra, and the second follows its
    // CFOP. So 16 has 1000, 10 has 500, and 13 has the tax of both, 170 + 90 = 260.
    EXPECT_EQ(porConta(), "10,500; 13,260; 16,1000");
}

TEST_F(FiscalDesk, ATaxIsPostedOnceWhereOneTableAddsUpWhatAnotherHasOneByOne)
{
    Contabilidade(1);
    constexpr int Venda = 2, ComSoma = 3, ComPIS = 4, ComICMS = 5, PIS = 6, COFINS = 7, Soma = 8, Lados = 9, Proprias = 10, IPI = 11,
                  ICMSeIPI = 12, ICMS = 13, Consumo = 14, SemIPI = 15, Liquida = 16, ComIPI = 17, IPIProprio = 18, DebitoIPI = 19;
    // A 0 gives a table sides of their own. Lados debits PIS and COFINS one by one and credits
    // their sum. Liquida debits the amount without the IPI and credits the whole, which balances
    // once DebitoIPI has added the debit that is still wanting.
    TabelasContabeis({{Venda, 10, 11, "vlrContabil"},
                      {ComSoma, 10, 11, "vlrContabil"},
                      {ComSoma, 13, 14, "vlrPISret + vlrCOFINSret"},
                      {ComPIS, 10, 11, "vlrContabil"},
                      {ComPIS, 13, 14, "vlrPISret"},
                      {ComICMS, 10, 11, "vlrContabil"},
                      {ComICMS, 13, 14, "vlrICMS"},
                      {PIS, 13, 14, "vlrPISret"},
                      {COFINS, 13, 14, "vlrCOFINSret"},
                      {Soma, 13, 14, "vlrCOFINSret + vlrPISret"},
                      {Lados, 13, 0, "vlrPISret"},
                      {Lados, 13, 0, "vlrCOFINSret"},
                      {Lados, 0, 14, "vlrPISret + vlrCOFINSret"},
                      {Proprias, 16, 15, "vlrPISret"},
                      {IPI, 13, 14, "vlrIPI"},
                      {ICMS, 13, 14, "vlrICMS"},
                      {ICMSeIPI, 13, 14, "vlrICMS + vlrIPI"},
                      {Consumo, 10, 11, "vlrContabil"},
                      {Consumo, 16, 15, "vlrIPI"},
                      {SemIPI, 10, 11, "vlrContabil - vlrIPI"},
                      {Liquida, 10, 0, "vlrContabil - vlrIPI"},
                      {Liquida, 0, 11, "vlrContabil"},
                      {ComIPI, 10, 11, "vlrContabil"},
                      {ComIPI, 13, 14, "vlrIPI"},
                      {IPIProprio, 10, 11, "vlrContabil"},
                      {IPIProprio, 16, 15, "vlrIPI"},
                      {DebitoIPI, 13, 0, "vlrIPI"}});
    // The document has an IPI of 8, a withheld PIS of 1 and COFINS of 2, and two lines with an
    // ICMS of 170 and 90. These give the totals that recur in the cases: 3 for what is withheld,
    // 268 for ICMS with IPI, and 8 for the IPI alone.
    Documento("SAI", 1, 1500);
    Executar("update LCTOFISSAI set VALORIPI = 8");
    for (const auto &[cfop, valor, icms] : {std::tuple{5101, 1000, 170}, {5102, 500, 90}}) {
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP", {1, cfop});
        PorCFOP("SAI", 1, cfop, 1, valor, valor, icms);
    }
    Filha("SAI", "RETIDO", 1, "VALORPIS, VALORCOFINS", {1, 2});
    // The tables of one CFOP and of its line. Empty braces leave it with Venda, which posts the
    // amount and no tax.
    struct TnTabelas {
        int DoValor = Venda;
        Variant DoICMS = {}, DoIPI = {}, DoPIS = {}, DaCOFINS = {}, DaLinha = {};
    };
    // In the second case ComPIS posts the PIS of 1, and Soma, named for both taxes, has just the
    // COFINS of 2 to add. With Proprias the PIS is posted again to 16 and 15, since no other table
    // of that case uses these accounts.
    const struct {
        TnTabelas Primeira, Segunda; ///< of the document's two CFOPs
        const char *Esperado;        ///< taxes debited to 13, credited to 14, and debited to an account of their own
    } casos[] = {{{ComSoma, {}, {}, PIS, COFINS}, {}, "3,3,"},
                 {{ComPIS, {}, {}, Soma, Soma}, {}, "3,3,"}, // only what is missing
                 {{ComSoma, {}, {}, Lados}, {}, "3,3,"},
                 {{ComPIS, {}, {}, Lados, COFINS}, {ComPIS}, "3,3,"},
                 {{ComSoma}, {Venda, {}, {}, PIS, COFINS}, "3,3,"},
                 {{Venda, {}, {}, PIS, COFINS}, {ComPIS, {}, {}, Lados}, "3,3,"},
                 {{ComSoma, {}, {}, Proprias}, {}, "3,3,1"},
                 {{ComICMS, ICMSeIPI}, {ComICMS}, "268,268,"},
                 {{Venda, ICMS, ICMSeIPI}, {ComICMS, {}, IPI}, "268,268,"},
                 // A table that comes after one that takes the IPI off has none to post.
                 {{SemIPI, {}, IPI}, {ComIPI}, "8,8,"},
                 {{Liquida, {}, DebitoIPI}, {ComIPI}, "8,0,"},
                 {{ComIPI}, {IPIProprio, {}, IPI}, "8,8,"},
                 // A table that a person chose stands for those of its own line.
                 {{.DaLinha = ComIPI}, {.DoIPI = IPI}, "8,8,"},
                 {{.DoIPI = IPI, .DaLinha = IPIProprio}, {}, "0,0,8"},
                 {{.DaLinha = IPIProprio}, {.DoIPI = IPI}, "0,0,8"},
                 {{Liquida, {}, DebitoIPI}, {.DaLinha = Consumo}, "0,0,8"}};
    for (const auto &caso : casos) {
        for (const auto &[cfop, tabelas] : {std::pair{5101, caso.Primeira}, {5102, caso.Segunda}}) {
            Executar("update CFOP set CODIGOTABCTBFISVLRCONTABIL = ?, CODIGOTABCTBFISICMS = ?, CODIGOTABCTBFISIPI = ?, "
                     "CODIGOTABCTBFISPISRET = ?, CODIGOTABCTBFISCOFINSRET = ? where CODIGOCFOP = ?",
                     {tabelas.DoValor, tabelas.DoICMS, tabelas.DoIPI, tabelas.DoPIS, tabelas.DaCOFINS, cfop});
            // A case that chooses no table for the line writes null here, which undoes the choice
            // of the case before.
            Executar("update LCTOFISSAICFOP set CODIGOTABCTBFIS = ? where CODIGOCFOP = ?", {tabelas.DaLinha, cfop});
        }
        AvisarTabelaGravada("CFOP");
        const auto processo = Contabilizar();
        // The third sum takes null where the others take 0. So it is null, and an empty text, as
        // long as no entry debits 16, while the first two come out as 0.
        EXPECT_EQ(Linhas("select sum(iif(CONTACTBDEB = 13, VALORLCTOCTB, 0)), sum(iif(CONTACTBCRED = 14, VALORLCTOCTB, 0)), "
                         "sum(iif(CONTACTBDEB = 16, VALORLCTOCTB, null)) from LCTOCTB"),
                  caso.Esperado)
            << &caso - casos << processo->Mensagens.Texto().toStdString();
        // Emptied so that a case which posts less isn't judged by the entries of the one before.
        Executar("delete from LCTOCTB");
    }
}

TEST_F(FiscalDesk, ACancelledOrDeletedNoteLeavesTheLedgerWhateverIsPostedToday)
{
    Contabilidade(2);
    Linha("TABELACTBFIS", "CODIGOTABCTBFIS", {2});
    for (const auto &[natureza, conta] : {std::pair{1, 10}, {-1, 11}}) // it asks for the amount
        Linha("TABELACTBFISLCTOCTB", "CODIGOTABCTBFIS, SEQ, NATURLCTOCTB, ORIGEMCONTACTB, CONTACTB",
              {2, 10 + natureza, natureza, 1, conta});
    // Puts an entry of 1000 into the ledger directly. MS and the key in ten digits, as in
    // MS0000000001, tie it to the exit, which is how the steps below find it again.
    const auto contabilizada = [](int chave) {
        Linha("LCTOCTB", "CODIGOESTAB, CHAVELCTOCTB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB, CHAVEORIGEM",
              {1, chave, Dia, Dia, 10, 11, 1000, QString("MS%1").arg(chave, 10, 10, QChar(0x30))});
    };
    for (const int chave : {1, 2, 3, 4}) {
        Documento("SAI", chave, 1000);
        PorCFOP("SAI", chave, 5102, 1, 1000, 0, 0, 2);
        contabilizada(chave);
    }
    NoModal pessoa;
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    // Finds the note, changes one field, and returns the refusal or an empty text. A refused row
    // stays in editing, so the caller has to cancel it before going on.
    const auto alterar = [&](int chave, const char *campo, const Variant &valor) {
        EXPECT_TRUE(saidas.nClientDataSet.Locate("CHAVELCTOFISSAI", chave));
        saidas.nClientDataSet.Edit();
        saidas.Campo(campo) = valor;
        return Recusa([&] { saidas.nClientDataSet.Post(); });
    };
    const auto restam = [] { return Linhas("select CHAVELCTOCTB from LCTOCTB order by 1"); };
    pessoa.Fila = {"Sim"};
    EXPECT_EQ(alterar(1, "CANCELADA", "1"), "");
    EXPECT_EQ(restam(), "2; 3; 4");
    // The exchange empties the list while it is counted, so the next check sees just the questions
    // that came after this one.
    EXPECT_EQ(std::exchange(pessoa.Perguntas, {}).size(), 1);

    // Moved into days that are closed for posting, or to before it began.
    Executar("insert into PERIODOBLOQAPURACAO (CODIGOEMPRESA, CODIGOESTAB, TIPOROTINA, DATAINICIAL, DATAFINAL) "
             "values (1, 1, 104, '2024-03-20', '2024-03-31')");
    // Note 2 would land between 20/03 and 31/03, which is closed for posting. The change is
    // refused, and the stored date stays 10/03.
    EXPECT_TRUE(alterar(2, "DATALCTOFIS", Fim).startsWith("Contabilização Bloqueada"));
    saidas.nClientDataSet.Cancel();
    EXPECT_EQ(Valor("select DATALCTOFIS from LCTOFISSAI where CHAVELCTOFISSAI = 2"), Variant(Dia));
    Executar("update CFGESTABFIS set DATAINICIALCONTABILIZA = '2024-03-05'");
    AvisarTabelaGravada("CFGESTABFIS");
    // Posting now begins on 05/03. A note moved to 01/03 has no place in the ledger any more, so
    // its entry goes, and no question is asked.
    EXPECT_EQ(alterar(2, "DATALCTOFIS", Inicio), "");
    EXPECT_EQ(restam(), "3; 4");

    EXPECT_EQ(pessoa.Perguntas.join('|'), "");
    Executar("update CFGESTABFIS set DATAINICIALCONTABILIZA = '2024-03-15'");
    AvisarTabelaGravada("CFGESTABFIS");
    // With posting begun on 15/03, note 4 is too early both on 10/03 and on 11/03. Its entry stays
    // as it was, and the change and the Ctrl+R together bring the message twice.
    EXPECT_EQ(alterar(4, "DATALCTOFIS", Dia + 1), "");
    Tecla(Qt::Key_R, Qt::ControlModifier);
    EXPECT_EQ(std::exchange(pessoa.Perguntas, {}).join('|').count("ele é anterior a \"Contabiliza desde\""), 2);
    EXPECT_EQ(restam(), "3; 4");

    // Posting is switched off altogether. Cancelling note 3 still takes its entry away after a
    // question, while a new date for note 4 leaves its entry alone and says so.
    Executar("update CFGESTABFIS set CONTABILIZA = 0");
    AvisarTabelaGravada("CFGESTABFIS");
    pessoa.Fila = {"Sim"};
    EXPECT_EQ(alterar(3, "CANCELADA", "1"), "");
    EXPECT_EQ(restam(), "4");
    EXPECT_EQ(std::exchange(pessoa.Perguntas, {}).size(), 1);
    EXPECT_EQ(alterar(4, "DATALCTOFIS", Fim), "");
    EXPECT_TRUE(pessoa.Perguntas.join('|').startsWith("Os lançamentos contábeis deste documento ficaram como estavam"));
    pessoa.Fila = {"Sim"};
    // Deleting works like cancelling: the entry goes even with posting switched off.
    saidas.nClientDataSet.Delete();
    EXPECT_EQ(restam(), "");
    EXPECT_EQ(pessoa.Vezes, 0) << "nobody is asked for the amounts of a cancelled note";
}

TEST_F(FiscalDesk, ACreditWithoutBaseIsKeyedAndAReducedBaseFollowsItsCorrectedValue)
{
    for (const int cfop : {1556, 1604})
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAICMS", {1, cfop, "0"});
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAICMS, APURAISS", {1, 1933, "0", "1"});
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAICMS", {1, 1102, "1"});
    Linha("CFGCFOP", "CODIGOESTAB, CODIGOCFOP, ALIQICMS, REGRABASEICMS", {1, 1102, 12, "vlrContabil * 0.5"});
    Documento("ENT", 1, 500);
    TnDMClientDataSet &entradas = Modulo("TnFisDMLctoFisEnt");
    const auto form = Mostrar<TnFrmVisual>(entradas);
    TnClientDataSet &linha = entradas.GetDetalhes(0)->nClientDataSet;
    const auto incluir = [&](int cfop, double valor) {
        linha.Append();
        linha["CODIGOCFOP"] = cfop;
        linha["VALORCONTABILIMPOSTO"] = valor;
        // 1604 is keyed with an amount of 0, from which no rate can give a tax. The 500 is
        // therefore set directly, and must be accepted without a base and without a question.
        if (cfop == 1604)
            linha["VALORIMPOSTO"] = 500;
        linha.Post();
    };
    TnRespostas respostas;
    incluir(1604, 0);
    EXPECT_EQ(Linhas("select BASECALCULOIMPOSTO, VALORIMPOSTO from LCTOFISENTCFOP"), "0,500");
    EXPECT_EQ(respostas.Perguntas.join('|'), "");
    incluir(1102, 86.71);
    // The rule takes half of the amount: 43.355, rounded up to 43.36.
    EXPECT_EQ(linha["BASECALCULOIMPOSTO"].AsFloat(), 43.36);
    respostas.Fila = {"Sim"};
    linha.Edit();
    linha["VALORCONTABILIMPOSTO"] = 417.65;
    linha.Post();
    // Half of 417.65 is 208.825, stored as 208.83, and 12 % of that is 25.0596, stored as 25.06.
    EXPECT_EQ(Linhas("select BASECALCULOIMPOSTO, VALORIMPOSTO from LCTOFISENTCFOP where CODIGOCFOP = 1102"), "208.83,25.06");

    // So do its rate and tax when the CFOP is corrected, if the person wants it.
    for (const auto &[resposta, esperado] : {std::pair{"Não", "12,208.83,25.06,208.82"}, {"Sim", "0,0,0,417.65"}}) {
        // Each round begins from 1102, and the answer is queued after that, so it is for the
        // change to 1556. With "Não" the line keeps its figures. With "Sim" the CFOP without ICMS
        // sets them to 0, and the whole 417.65 goes to OUTRASIMPOSTO.
        linha.Edit();
        linha["CODIGOCFOP"] = 1102;
        linha.Post();
        respostas.Fila = {resposta};
        linha.Edit();
        linha["CODIGOCFOP"] = 1556;
        linha.Post();
        EXPECT_EQ(Linhas("select ALIQIMPOSTO, BASECALCULOIMPOSTO, VALORIMPOSTO, OUTRASIMPOSTO from LCTOFISENTCFOP where CODIGOCFOP = 1556"),
                  esperado);
    }
    respostas.Fila = {"Sim"};
    linha.Edit();
    // 1933 bears ISS instead of ICMS. The kind of tax becomes 2, the base is the whole amount, and
    // nothing remains for OUTRASIMPOSTO.
    linha["CODIGOCFOP"] = 1933;
    linha.Post();
    EXPECT_EQ(Linhas("select TIPOIMPOSTO, BASECALCULOIMPOSTO, OUTRASIMPOSTO from LCTOFISENTCFOP where CODIGOCFOP = 1933"), "2,417.65,0");
}

TEST_F(FiscalDesk, WhoGoesBackInANewLineGetsTheTaxOfWhatItHasNow)
{
    // 6102 has 12 % and the other two 18 %, so a rate that was left over from the former CFOP
    // shows in the result.
    for (const int cfop : {1102, 5102, 6102}) {
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAICMS", {1, cfop, "1"});
        Linha("CFGCFOP", "CODIGOESTAB, CODIGOCFOP, ALIQICMS", {1, cfop, cfop == 6102 ? 12 : 18});
    }
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAICMS, APURAISS", {1, 5933, "0", "1"});
    Linha("CFGCFOP", "CODIGOESTAB, CODIGOCFOP, ALIQISS", {1, 5933, 2});
    // A line as it is keyed first, what is then corrected in it, and what must be stored: CFOP,
    // kind of tax, amount, base, rate and tax.
    struct TnCaso {
        const char *Lado, *CFOP, *Valor;
        std::vector<std::pair<const char *, const char *>> Corrigidos;
        const char *Linha;
    };
    // What was proposed follows a correction, and what was typed stays. Changing 5102 to 6102
    // turns the tax on 500 from 90 into 60; with a typed base of 400 it is 48, and with a typed
    // rate of 18 it remains 90.
    const TnCaso casos[] = {
        {"Sai", "5933", "500", {}, "5933,2,500,500,2,10"},
        {"Sai", "5933", "500", {{"CODIGOCFOP", "5102"}}, "5102,1,500,500,18,90"},
        {"Sai", "5102", "500", {{"CODIGOCFOP", "6102"}}, "6102,1,500,500,12,60"},
        {"Ent", "1102", "400", {{"VALORCONTABILIMPOSTO", "300"}}, "1102,1,300,300,18,54"},
        {"Sai", "5102", "500", {{"BASECALCULOIMPOSTO", "400"}, {"CODIGOCFOP", "6102"}}, "6102,1,500,400,12,48"},
        {"Sai", "5102", "500", {{"ALIQIMPOSTO", "18"}, {"CODIGOCFOP", "6102"}}, "6102,1,500,500,18,90"}, // typed, though it is the same
    };
    int chave = 0;
    for (const TnCaso &caso : casos) {
        const QString lado = caso.Lado;
        Documento(lado.toUpper(), ++chave, 1000);
        TnDMClientDataSet &linhas = Modulo("TnFisDMLctoFis" + lado + "CFOP");
        const auto form = Mostrar<TnFrmVisual>(linhas);
        TnRespostas respostas;
        // The window may already stand in a new row when it opens, so Ctrl+N is pressed just where
        // it doesn't.
        if (linhas.nClientDataSet.State() != dsInsert)
            Novo();
        Digitar(QByteArray::number(500 + chave)); // its number
        Digitar(caso.CFOP);
        Em(linhas, "VALORCONTABILIMPOSTO", caso.Valor);
        // Moves the focus through the tax fields, as a person does who goes on with Tab. It runs
        // once before the corrections, so that the fields already hold proposals by then, and once
        // after them, so that these can be renewed.
        const auto passar = [&] {
            for (const char *campo : {"TIPOIMPOSTO", "BASECALCULOIMPOSTO", "ALIQIMPOSTO", "VALORIMPOSTO", "OUTRASIMPOSTO"}) {
                linhas.EdFocusedField(campo);
                QCoreApplication::processEvents();
            }
        };
        passar();
        for (const auto &[campo, valor] : caso.Corrigidos)
            Em(linhas, campo, valor);
        passar();
        Gravar();
        EXPECT_EQ(Linhas("select CODIGOCFOP, TIPOIMPOSTO, VALORCONTABILIMPOSTO, BASECALCULOIMPOSTO, ALIQIMPOSTO, VALORIMPOSTO from LCTOFIS"
                         + lado + "CFOP where CHAVELCTOFIS" + lado + " = " + QString::number(chave))
                      .toStdString(),
                  caso.Linha)
            << Aviso(*form).toStdString();
        // Ends whatever row is open after the storing, before the next case opens a window for
        // another document.
        linhas.nClientDataSet.Cancel();
    }
}

TEST_F(FiscalDesk, WhatAnImportStoredForALineFollowsItsCorrectedCfop)
{
    for (const int tabela : {1, 2})
        Linha("TABELACTBFIS", "CODIGOTABCTBFIS", {tabela});
    // 5403 and 5405 share table 1 and 5102 has table 2, so a posting table that followed the CFOP
    // can be told from one that was left behind.
    for (const auto &[cfop, tabela] : {std::pair{5102, 2}, {5403, 1}, {5405, 1}})
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, CODIGOTABCTBFISVLRCONTABIL", {1, cfop, tabela});
    Documento("SAI", 1, 200);
    PorCFOP("SAI", 1, 5403, 1, 100, 0, 0, 1);
    PorCFOP("SAI", 1, 5405, 1, 100);
    // These rows belong to a line by its CFOP, and those of SUBTRIBUT carry its rate as well. An
    // import stores them beside the line, where the person who corrects it doesn't see them.
    for (const int cfop : {5403, 5405}) {
        Filha("SAI", "SUBTRIBUT", 1, "SEQ, CODIGOCFOP, ALIQIMPOSTOCFOP, VALORSUBTRIBUT", {cfop, cfop, 18, 9});
        Filha("SAI", "PRODUTO", 1, "SEQ, CODIGOESTAB, CODIGOCFOP", {cfop, 1, cfop});
    }
    TnRespostas respostas;
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    TnClientDataSet &linha = saidas.GetDetalhes(0)->nClientDataSet;
    ASSERT_TRUE(linha.Locate("CODIGOCFOP", 5403));
    linha.Edit();
    linha["CODIGOCFOP"] = 5102;
    linha["ALIQIMPOSTO"] = 12;
    linha.Post();
    // The rows of the corrected line move from 5403 at 18 % to 5102 at 12 %, and those of 5405
    // stay as they were.
    EXPECT_EQ(Linhas("select CODIGOCFOP, ALIQIMPOSTOCFOP from LCTOFISSAISUBTRIBUT order by 1"), "5102,12; 5405,18");
    EXPECT_EQ(Linhas("select CODIGOCFOP from LCTOFISSAIPRODUTO order by 1"), "5102; 5405");
    EXPECT_EQ(linha["CODIGOTABCTBFIS"].AsInteger(), 2) << "its posting table was that of the CFOP";
}

TEST_F(FiscalDesk, AnAccessKeyHasItsCheckDigitAndTheIssuer)
{
    // The digits of this registration are the 7th to the 20th of the long keys below, where an
    // access key has its issuer.
    Executar("update PESSOA set INSCRFEDERAL = '33.009.911/0025-06' where CODIGOPESSOA = 7");
    TnDMClientDataSet &entradas = Modulo("TnFisDMLctoFisEnt");
    entradas.nClientDataSetOpen();
    // Keys a new entry with the given access key and returns the refusal, or an empty text if it
    // was stored. edicao lives for one attempt, so each call has a row of its own.
    const auto gravar = [&](const char *chave) {
        TnEdicao edicao(entradas.nClientDataSet, TnEdicao::Nova);
        for (const auto &[campo, valor] : {std::pair<const char *, Variant>{"CODIGOPESSOA", 7},
                                           {"NUMERONF", 1},
                                           {"DATALCTOFIS", Dia},
                                           {"VALORCONTABIL", 10},
                                           {"CHAVENFEENT", chave}})
            entradas.Campo(campo) = valor;
        return Recusa([&] { edicao.Post(); });
    };
    TnRespostas respostas{"Não"};
    EXPECT_TRUE(gravar("123").contains("incorreta"));
    // This key differs from the accepted one just in the last of its 44 digits, the check digit: 4
    // instead of 5.
    EXPECT_TRUE(gravar("52060433009911002506550120000007800267301614").contains("incorreta"));
    EXPECT_EQ(gravar("52060433009911002506550120000007800267301615"), "");
    EXPECT_EQ(respostas.Perguntas.size(), 0);
    // The key is the same as before, but the supplier now has another registration, so the digits
    // in the key name somebody else.
    Executar("update PESSOA set INSCRFEDERAL = '11.444.777/0001-61' where CODIGOPESSOA = 7");
    EXPECT_TRUE(gravar("52060433009911002506550120000007800267301615").contains("outro emitente"));
    // What was stored long ago doesn't stand in the way of another change.
    Executar("update LCTOFISENT set CHAVENFEENT = '123'");
    // Reads the key of 123 back into the open module. The check belongs to a change of the key, so
    // correcting the number of the note must pass.
    entradas.Refresh();
    entradas.nClientDataSet.Edit();
    entradas.Campo("NUMERONF") = 2;
    EXPECT_EQ(Recusa([&] { entradas.nClientDataSet.Post(); }), "");
}

TEST_F(FiscalDesk, AChangedLineStampsItsDocumentThoughItsAccountingFails)
{
    Contabilidade(2);
    // Sequence 2 posts the ICMS. Without it a line of 100 with a tax of 18 debits 100 - 18 = 82
    // against a credit of 100, which is the failure this test needs.
    Executar("delete from TABELACTBFISLCTOCTB where SEQ = 2");
    Documento("ENT", 1);
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP", {1, 1102});
    PorCFOP("ENT", 1, 1102, 1, 100, 0, 0, 1);
    TnRespostas respostas;
    TnDMClientDataSet &entradas = Modulo("TnFisDMLctoFisEnt");
    const auto form = Mostrar<TnFrmVisual>(entradas);
    TnDMClientDataSet &linhas = *entradas.GetDetalhes(0);
    linhas.nClientDataSet.Edit();
    linhas.Campo("BASECALCULOIMPOSTO") = 100;
    linhas.Campo("ALIQIMPOSTO") = 18;
    linhas.Campo("VALORIMPOSTO") = 180;
    // The two refusals differ. A tax above its base stops the line before it is stored. A posting
    // that doesn't balance is told after that, so the line with its 18 and the stamp on the
    // document remain.
    EXPECT_EQ(Recusa([&] { linhas.nClientDataSet.Post(); }), "O imposto, de 180,00, é maior que a sua base, de 100,00.");
    linhas.Campo("VALORIMPOSTO") = 18;
    EXPECT_TRUE(Recusa([&] { linhas.nClientDataSet.Post(); }).contains("diferem em 18,00"));
    EXPECT_EQ(Linhas("select VALORIMPOSTO from LCTOFISENTCFOP"), "18");
    EXPECT_EQ(PegarQtdRegistro("LCTOFISENT", "ORIGEMDADO = 2 and DATAHORALCTOFIS is not null"), 1);

    // The stamp is no change by another user.
    Executar("update LCTOFISENTCFOP set VALORIMPOSTO = 0");
    // With the tax back at 0 the posting balances. The open document still has its row as it was
    // before the line was stored, and the time stamped since then must not stop this Post.
    entradas.nClientDataSet.Edit();
    entradas.Campo("NUMERONF") = 77;
    EXPECT_EQ(Recusa([&] { entradas.nClientDataSet.Post(); }), "");
    EXPECT_EQ(Lancamentos(), "10,12,100");
    EXPECT_EQ(respostas.Perguntas.join('|'), "");

    entradas.nClientDataSet.Edit();
    entradas.Campo("VALORCONTABIL") = 90;
    entradas.nClientDataSet.Post();
    // A document of 90 over lines of 100 is stored all the same; the difference is told, not
    // refused.
    EXPECT_TRUE(respostas.Perguntas.join('|').startsWith("O documento é de 90,00, e suas naturezas somam 100,00."));
}

TEST_F(FiscalDesk, AnExitBelowItsInstalmentsIsTold)
{
    Documento("SAI", 1, 100);
    Linha("DUPLICATASAI", "CODIGOESTAB, CHAVEDUPLICATASAI, CHAVELCTOFISSAI, NUMERODUPLICATASAI, DATALCTOFIS", {1, 5, 1, "5", Dia});
    for (const char *parcela : {"1", "2"})
        Linha("DUPLICATASAIPARCELA", "CODIGOESTAB, CHAVEDUPLICATASAI, NUMEROPARCELA, DATAVENCIMENTO, VALORPARCELA",
              {1, 5, parcela, Dia, 50});
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    // The instalments add up to 100. An exit of 110 covers them and must bring no message, while
    // 90 must bring this one. respostas is made anew for each amount, so the texts don't mix.
    for (const auto &[valor, dito] : {std::pair{110, ""}, {90, "As parcelas somam 100,00, e a saída é de 90,00."}}) {
        TnRespostas respostas;
        saidas.nClientDataSet.Edit();
        saidas.Campo("VALORCONTABIL") = valor;
        saidas.nClientDataSet.Post();
        EXPECT_EQ(respostas.Perguntas.join('|'), dito);
    }
}

TEST_F(FiscalDesk, WhatAStationLeftUnpostedWhenItDiedIsOfferedAtTheNextStart)
{
    Contabilidade(2);
    // A second connection that stays open to the end of the test plays the station that is still
    // at work.
    TnDMConexao viva;
    viva.Conectar(nDMConexao.Config());
    // Both documents are put in LCTOFISCONTABILIZAR with the number of a connection. The first
    // gets one a million below the current, which stands for a station that is gone, and the
    // second that of viva.
    for (const int chave : {1, 2}) {
        Documento("ENT", chave, 10 * chave);
        PorCFOP("ENT", chave, 1102, 1, 10 * chave, 0, 0, 1);
        // The second one's station is still at it.
        (chave == 1 ? nDMConexao : viva)
            .ExecutarSQLDireto("insert into LCTOFISCONTABILIZAR values (1, 'A', ?, 1, current_connection - ?)",
                               {chave, chave == 1 ? 1000000 : 0});
    }
    // Each round is a start of the program: opening the window brings the question, and
    // DestruirTodosDM removes the modules for the next one. A "Não" leaves the document waiting,
    // so the second start asks again.
    for (const char *resposta : {"Não", "Sim"}) {
        TnRespostas respostas{resposta};
        EXPECT_EQ(Lancamentos(), "");
        Mostrar<TnFrmVisual>(Modulo("TnFisDMLctoFisEnt")).reset();
        EXPECT_EQ(respostas.Perguntas.join(' '), "O programa foi interrompido antes de contabilizar 1 documento(s). Contabilizar agora?");
        DestruirTodosDM();
    }
    EXPECT_EQ(Lancamentos(), "10,12,10");
    // The document of the station that is still connected was neither counted nor posted, and goes
    // on waiting.
    EXPECT_EQ(Linhas("select CHAVE from LCTOFISCONTABILIZAR"), "2");
}

TEST_F(FiscalDesk, ASupplierAndALineAreKeyedFromTheMenu)
{
    TnRespostas respostas;
    {
        const auto form = Mostrar<TnFrmVisual>(Modulo("TnZovDMPessoa"));
        Novo();
        Digitar("Ferragens Sul");
        Gravar();
        TnDMClientDataSet &pessoas = Modulo("TnZovDMPessoa");
        // The first number fails by its last digit. The second has the right one and is typed
        // without punctuation, which must be added before it is stored.
        for (const auto &[inscricao, recusa] : {std::pair{"529.982.247-24", "CPF inválido!"}, {"52998224725", ""}})
            EXPECT_EQ(Recusa([&] {
                          pessoas.nClientDataSet.Edit();
                          pessoas.Campo("TIPOINSCR") = 1;
                          pessoas.Campo("INSCRFEDERAL") = inscricao;
                          pessoas.nClientDataSet.Post();
                      }),
                      recusa);
        EXPECT_EQ(pessoas.Campo("INSCRFEDERAL").AsString(), "529.982.247-25");
        Novo();
        Digitar("Ferragens");
        pessoas.Campo("TIPOINSCR") = 1;
        // A second person gets the same number, again without punctuation. Formatting it makes it
        // equal to the stored one, and the message comes without stopping the row from being
        // stored.
        pessoas.Campo("INSCRFEDERAL") = "52998224725";
        Gravar();
        EXPECT_EQ(std::exchange(respostas.Perguntas, {}).join(' ').toStdString(),
                  "A inscrição 529.982.247-25 também é de 8 - Ferragens Sul.");
    }
    EXPECT_EQ(Valor("select NOMEPESSOA from PESSOA where CODIGOPESSOA = 8"), "Ferragens Sul");
    Documento("SAI", 4, 70);
    for (const int cfop : {1933, 5933})
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAISS", {1, cfop, "1"});
    TnDMClientDataSet &linhas = Modulo("TnFisDMLctoFisSaiCFOP");
    const auto form = Mostrar<TnFrmVisual>(linhas);
    Digitar("504"); // its number
    // 1933 is a CFOP of entries and is refused for an exit. Ctrl+A below marks what was typed, so
    // that 5933 replaces it.
    Digitar("1933");
    Gravar();
    EXPECT_EQ(respostas.Perguntas.join(' '), QString("Esta natureza não é de saída."));
    Tecla(Qt::Key_A, Qt::ControlModifier);
    Digitar("5933");
    Gravar();
    // Amount and base are both proposed from the exit, 70, and the kind of tax is 2 because 5933
    // bears ISS.
    EXPECT_EQ(Linhas("select CODIGOCFOP, TIPOIMPOSTO, VALORCONTABILIMPOSTO, BASECALCULOIMPOSTO from LCTOFISSAICFOP"), "5933,2,70,70");
    respostas.Perguntas.clear();
    respostas.Fila = {"Não"};
    // At 70 the base equals the amount, so the step to 700 asks about it. After the "Não" the base
    // stays 70, and the step from 700 to 7 asks nothing. What the lines add up to is told both
    // times.
    for (const int valor : {700, 7}) {
        linhas.nClientDataSet.Edit();
        linhas.Campo("VALORCONTABILIMPOSTO") = valor;
        linhas.nClientDataSet.Post();
    }
    EXPECT_EQ(respostas.Perguntas.join('|').toStdString(),
              "\"Valor Contábil\" passou de 70,00 para 700,00. Calcular de novo \"Base de Cálculo\"?|"
              "As naturezas somam 700,00, e o documento é de 70,00.|As naturezas somam 7,00, e o documento é de 70,00.");
}

TEST_F(FiscalDesk, ANatureIsFoundByItsNameAndAProductIsRegisteredOnTheWay)
{
    AbrirPacotes({"gemtools"});
    Documento("SAI", 4, 70);
    // "Devolução de venda" contains the typed word too and comes first by number. It is a CFOP of
    // entries, though, and the exit must get 5102.
    for (const auto &[cfop, nome] : {std::pair{1202, "Devolução de venda"}, {5102, "Venda"}, {5949, "Outra saída"}})
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, DESCRCFOP", {1, cfop, nome});
    NoModal pessoa;
    auto &linhas = dynamic_cast<nFisDMLctoFisCabecalho_U::TnFisDMLctoFisCabecalho &>(Modulo("TnFisDMLctoFisSaiCFOP"));
    linhas.nClientDataSet.AddField("CODIGOPRODUTO", ftInteger).Visible = false; // as the items of a document have it
    const auto form = Mostrar<TnFrmVisual>(linhas);
    Digitar("504");
    Digitar("venda");
    EXPECT_EQ(linhas.Campo("CODIGOCFOP").AsInteger(), 5102);

    // Acao runs in the window that actCadastrarProduto opens. The product stored there gets code
    // 1, which must then stand in the line that was being keyed.
    pessoa.Acao = [](TnDMClientDataSet &produtos) {
        Em(produtos, "DESCRPRODUTO", "Parafuso");
        Gravar();
    };
    linhas.actCadastrarProduto();
    EXPECT_EQ(Linhas("select CODIGOPRODUTO, DESCRPRODUTO from PRODUTO"), "1,Parafuso");
    EXPECT_EQ(linhas.Campo("CODIGOPRODUTO").AsInteger(), 1);
}

TEST_F(FiscalDesk, AnOpenEntryGetsAnAccountByItsNameAndOneOfANewSupplier)
{
    Contabilidade(1);
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {5, "1.3", 2, "Caixa geral"});
    NoModal pessoa;
    auto &lancamentos = dynamic_cast<nDMLctoCtb_U::TnDMLctoCtb &>(Modulo("TnFisDMLctoFisCtb"));
    // Company, establishment, origin and date are given from outside, and they are set before the
    // data set opens.
    lancamentos.CodigoEmpresa = lancamentos.CodigoEstab = 1;
    lancamentos.ChaveOrigem = "ME0000000001";
    lancamentos.DataLctoCtb = Dia;
    lancamentos.nClientDataSetOpen();
    lancamentos.nClientDataSet.Append();
    // SetText takes the value as if it were typed, so a part of the name finds account 5.
    lancamentos.Campo("ContaCtbCred").SetText("geral");
    EXPECT_EQ(lancamentos.Lcto.ContaCtbCred.AsInteger(), 5);

    // No action is set the first time, so nobody is registered in the window and the debit must
    // stay empty. The second time a supplier is stored, and the debit gets an account that bears
    // the supplier's name.
    lancamentos.actCadastrarPessoa();
    EXPECT_TRUE(lancamentos.Lcto.ContaCtbDeb.IsNull()) << "nobody was registered";
    pessoa.Acao = [](TnDMClientDataSet &pessoas) {
        Em(pessoas, "NOMEPESSOA", "Ferragens Sul");
        Gravar();
    };
    lancamentos.actCadastrarPessoa();
    EXPECT_EQ(Linhas(QString("select DESCRCONTA from PLANOESPEC where CONTACTB = %1").arg(lancamentos.Lcto.ContaCtbDeb.AsInteger())),
              "Ferragens Sul");
}

TEST_F(FiscalDesk, TheOpenListOfPersonsAndTheirCacheKnowEachOthersRows)
{
    auto &cache = nUtilPessoa_U::ControlePessoa();
    // The search misses first. A cache that went on remembering the miss would not find the person
    // who is stored next.
    EXPECT_FALSE(cache.EncontrarPessoaPorInscrFed("11.222.333/0001-81"));
    Pessoa(8, 2, "11.222.333/0001-81");
    TnDMClientDataSet &lista = Modulo("TnZovDCPessoa");
    lista.nClientDataSetOpen();
    EXPECT_TRUE(cache.EncontrarPessoaPorInscrFed("11.222.333/0001-81"));
    nUtilPessoa_U::TPessoaRecord nova;
    nova.NOMEPESSOA = "Ana";
    nova.TIPOINSCR = 1;
    nova.INSCRFEDERAL = "529.982.247-25";
    nova.SIGLAESTADO = "SC";
    cache.InserirPessoa(nova);
    // The other direction: a person stored through the cache must appear in the list, which was
    // opened before.
    EXPECT_TRUE(lista.nClientDataSet.Locate("NOMEPESSOA", "Ana"));
}

TEST_F(FiscalDesk, APaymentSettlesItsShareOfTheWithheldTax)
{
    Linha("CFGEMPRESAFIS", "USAPGTOSAIRETIDO", {"2"});
    Documento("SAI", 1, 1000);
    Filha("SAI", "RETIDO", 1, "CODIGOESTAB, DATALCTOFIS, VALORIRRF", {1, Dia, 15});
    TnRespostas respostas;
    {
        const auto form = Mostrar<TnFrmVisual>(Modulo("TnFisDMDuplicataSai"));
        // The instalment is of 985, which is the exit's 1000 without the IRRF of 15 that the
        // customer keeps.
        for (const char *texto : {"501", "501", "", "10/03/2024", "01", "10/04/2024", "985", ""}) // its gross value is the exit's
            Digitar(texto);
        Gravar();
    }
    auto &pagar = dynamic_cast<TnDMPowerParam &>(ExigirDM("TnFisDPPagarDuplicataSai"));
    const auto form = Mostrar<TnFrmVisual>(pagar);
    // This receipt of 10/04/2023 is earlier than the exit of 10/03/2024, so it is asked about. The
    // "Não" must leave no row behind.
    for (const char *texto : {"501", "01", "10/04/2023", "492,50"})
        Digitar(texto);
    respostas.Fila = {"Não"};
    EXPECT_THROW(pagar.Executar(), EAbort) << "before the sale";
    EXPECT_EQ(Valor("select count(*) from DUPLICATASAIPGTO"), 0);
    {
        // While daEscolha lives, a date typed without a year is completed from the chosen period:
        // 8/3 becomes 08/03/2024, whatever day the test runs on. The braces end it before the
        // receipts are recorded.
        const TnPeriodoDigitado daEscolha({.DiaEMes = EncodeDate(2024, 1, 1)});
        for (const auto &[texto, esperado] : {std::pair{"8/3", EncodeDate(2024, 3, 8)}, {"10/4", EncodeDate(2024, 4, 10)}}) {
            pagar.Campo("pDataPagamento").SetText(texto);
            EXPECT_EQ(pagar.Campo("pDataPagamento").AsDateTime(), esperado);
        }
    }
    // Half of 985 settles half of the 15, which is 7.5, and the state goes to 2. The second half
    // brings it to 3. The amount is set again at the end of the round because Executar empties it.
    for (const char *situacao : {"2", "3"}) {
        pagar.Executar();
        EXPECT_EQ(Valor("select SITUACAOIRRF from LCTOFISSAIRETIDO"), situacao);
        EXPECT_TRUE(pagar.Campo("pValor").IsNull()) << "another F9 would record it again";
        pagar.Param("pValor") = 492.5;
    }
    EXPECT_EQ(Linhas("select SEQDUPLICATA, VALOR from LCTOFISSAIRETIDOPAGAMENTO"), "1,7.5; 2,7.5");
    // The loop left an amount in pValor, but nothing of the instalment is open any more, so it is
    // refused. An amount of 0 without a discount is refused too.
    EXPECT_THROW(pagar.Executar(), EnParam);
    pagar.Param("pValor") = 0;
    EXPECT_THROW(pagar.Executar(), EnParam);
    pagar.Param("pCodigoEmpresa") = 2;
    EXPECT_TRUE(pagar.Campo("pChaveDuplicataSai").IsNull()) << "it would be another company's";

    // A tax that is corrected is settled anew by the receipts, and a duplicate that is deleted takes them along.
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto formSaida = Mostrar<TnFrmVisual>(saidas);
    TnClientDataSet &retido = saidas.GetDetalhes(1)->nClientDataSet;
    // The instalment is received in full, so the settled part equals whatever the tax is now: 40,
    // and later 15. With 0 there is nothing to settle: the sum of the payments is null, and the
    // state goes back to 1.
    for (const auto &[valor, pago] : {std::pair{40, "3,40"}, {0, "1,"}, {15, "3,15"}}) {
        retido.Edit();
        retido["VALORIRRF"] = valor;
        retido.Post();
        EXPECT_EQ(Linhas("select SITUACAOIRRF, (select sum(VALOR) from LCTOFISSAIRETIDOPAGAMENTO) from LCTOFISSAIRETIDO"), pago);
    }
    TnDMClientDataSet &duplicatas = Modulo("TnFisDMDuplicataSai");
    const auto formDuplicata = Mostrar<TnFrmVisual>(duplicatas);
    {
        Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO) values (5, 'BIA', 'Bia', 'x')");
        Executar("insert into GRUPOUSUARIO values (3, 'Digitadores')");
        Executar("insert into USUARIOGRUPOUSU values (3, 5)");
        // Rights are stored under the code of an action, which is made here from its name alone,
        // without a window.
        const auto objeto = [](const char *direito) { return TnAction{.Name = direito}.CodigoObjeto(); };
        TnDMDireitoUsuario::Gravar(3, PegarModuloAtual(),
                                   {{objeto("DireitoLctoFis"), ndNenhum}, {objeto("DireitoLctoFisDuplicata"), ndNenhum}});
        // The exchange switches to user 5 and hands the former user to the guard. When the block
        // is left, by an exception too, the guard puts that user back and reloads the rights.
        const auto voltar = qScopeGuard([antes = std::exchange(nDMConexao.CodigoUsuario, 5)] {
            nDMConexao.CodigoUsuario = antes;
            DireitoUsuario().Atualizar();
        });
        DireitoUsuario().Atualizar();
        EXPECT_THROW(duplicatas.nClientDataSet.Delete(), Exception) << "the period isn't open to this user";
        EXPECT_THROW(retido.Delete(), Exception);
    }
    respostas.Fila = {"Sim"};
    duplicatas.nClientDataSet.Delete();
    // With the duplicate its receipts are gone, so nothing of the tax is settled any more and its
    // state is 1 again.
    EXPECT_EQ(Valor("select count(*) from LCTOFISSAIRETIDOPAGAMENTO"), 0);
    EXPECT_EQ(Valor("select SITUACAOIRRF from LCTOFISSAIRETIDO"), "1");
}

TEST_F(FiscalDesk, WithheldTaxesBeginWithTheRatesOfTheirCfops)
{
    Documento("SAI", 1, 1000);
    // PIS has a rate and its switch is on. IRRF has a rate as well, but its switch is off, so it
    // must not be worked out.
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAPISCOFINSCSLLRET, ALIQPISRET, APURAIRRFRET, ALIQIRRFRET", {1, 5933, "1", 0.65, "0", 1.5});
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP", {1, 5102});
    PorCFOP("SAI", 1, 5933, 2, 900);
    PorCFOP("SAI", 1, 5102, 1, 100);
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    TnDMClientDataSet &retido = *saidas.GetDetalhes(1);
    Tecla(Qt::Key_I, Qt::AltModifier);
    Novo();
    // The typed 5 has to stay, though 0,65 % of 900 would be 5.85. The base of 900 comes from the
    // line of 5933, without the 100 of 5102, which has no rates.
    retido.Campo("VALORPIS") = 5;
    Gravar();
    EXPECT_EQ(Linhas("select BASECALCULOPIS, VALORPIS, VALORCOFINS, VALORIRRF from LCTOFISSAIRETIDO"), "900,5,,");
    Em(retido, "VALORPIS", "6");
    // Goes from the amount back to the field before it and presses Ctrl+Enter there, after which
    // the tax is worked out again and replaces the typed 6.
    Tecla(Qt::Key_Backtab);
    Tecla(Qt::Key_Return, Qt::ControlModifier);
    EXPECT_EQ(retido.Campo("VALORPIS").AsFloat(), 5.85);

    // In a stored row an empty field says that nothing was withheld, whoever passes through it.
    retido.nClientDataSet.Cancel();
    Executar("update LCTOFISSAIRETIDO set BASECALCULOPIS = null, VALORPIS = null, VALORIRRF = 15");
    retido.Refresh();
    Em(retido, "VALORIRRF", "16");
    // Enter goes through the remaining fields until the row is stored. The PIS that was emptied
    // must not be filled in on the way.
    while (retido.nClientDataSet.Editando())
        Tecla(Qt::Key_Return);
    EXPECT_EQ(Linhas("select BASECALCULOPIS, VALORPIS, VALORIRRF from LCTOFISSAIRETIDO"), ",,16");

    // In a new one what is shown is stored, from the exit's fields too, or asked about.
    TnRespostas respostas{"Sim"};
    // Two ways to leave a new row in which nothing was typed: storing from a field of the exit,
    // and beginning another exit. After either one, the 900 and 5.85 that were shown must be in
    // the table.
    for (const auto &deixar : {std::function([&] {
                                   saidas.EdFocusedField("NUMERONF");
                                   Gravar();
                               }),
                               {[&] {
                                   saidas.EdFocusedField("NUMERONF");
                                   Novo();
                               }}}) {
        Executar("delete from LCTOFISSAIRETIDO");
        retido.Refresh();
        Tecla(Qt::Key_I, Qt::AltModifier);
        Novo();
        deixar();
        EXPECT_EQ(Linhas("select BASECALCULOPIS, VALORPIS from LCTOFISSAIRETIDO"), "900,5.85")
            << respostas.Perguntas.join('|').toStdString();
    }

    // There can't be a second row: the next one is that of another exit.
    saidas.nClientDataSet.Cancel();
    saidas.nClientDataSet.First();
    respostas.Perguntas.clear();
    Tecla(Qt::Key_I, Qt::AltModifier);
    // The exit has its row already, so Ctrl+N in this tab begins a new exit and leaves the
    // withheld taxes alone.
    Novo();
    EXPECT_EQ(saidas.nClientDataSet.State(), dsInsert);
    EXPECT_FALSE(retido.nClientDataSet.Editando());
    EXPECT_EQ(Aviso(*form) + respostas.Perguntas.join('|'), "");
    saidas.nClientDataSet.Cancel();
}

TEST_F(FiscalDesk, WithheldTaxesFollowTheirBaseAndTheExitsLines)
{
    Contabilidade(2);
    Linha("TABELACTBFIS", "CODIGOTABCTBFIS", {2});
    // Table 2 debits PIS, COFINS and CSLL together to 11, so the sum on that account can be
    // compared with the three amounts in the row.
    for (const auto &[natureza, conta] : {std::pair{1, 11}, {-1, 10}})
        Linha("TABELACTBFISLCTOCTB", "CODIGOTABCTBFIS, SEQ, NATURLCTOCTB, ORIGEMCONTACTB, CONTACTB, REGRAVALORLCTOCTB",
              {2, 10 + natureza, natureza, 1, conta, "vlrPISret + vlrCOFINSret + vlrCSLLret"});
    // The three rates make 0,65 + 3 + 1 = 4,65 %, which is 279 on 6000. INSS has 11 %, which is
    // 660.
    Linha("CFOP",
          "CODIGOESTAB, CODIGOCFOP, APURAISS, CODIGOTABCTBFISVLRCONTABIL, CODIGOTABCTBFISPISRET, APURAPISCOFINSCSLLRET, ALIQPISRET, "
          "ALIQCOFINSRET, ALIQCSLLRET, APURAINSSRET, ALIQINSSRET",
          {1, 5933, "1", 1, 2, "1", 0.65, 3, 1, "1", 11});
    Documento("SAI", 1, 6000);
    PorCFOP("SAI", 1, 5933, 2, 6000, 6000, 0, 1);
    Executar("update LCTOFISSAICFOP set ALIQIMPOSTO = 0");
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    TnDMClientDataSet &linhas = *saidas.GetDetalhes(0), &retido = *saidas.GetDetalhes(1);
    TnRespostas respostas;
    const auto retidos = [] {
        return Linhas("select VALORPIS + VALORCOFINS + VALORCSLL, BASECALCULOINSS, VALORINSS, "
                      "(select sum(VALORLCTOCTB) from LCTOCTB where CONTACTBDEB = 11) from LCTOFISSAIRETIDO");
    };
    Tecla(Qt::Key_I, Qt::AltModifier);
    Novo();
    EXPECT_EQ(retido.Campo("VALORINSS").AsFloat(), 660);
    // In a new row a typed base changes the tax at once: 11 % of 1000 is 110. In the stored row
    // further down, a base of 500 gives 55, with a "Sim" ready for a question.
    Em(retido, "BASECALCULOINSS", "1000");
    EXPECT_EQ(retido.Campo("VALORINSS").AsFloat(), 110) << "materials bear none";
    Gravar();
    EXPECT_EQ(retidos(), "279,1000,110,279") << respostas.Perguntas.join('|').toStdString();

    respostas.Fila = {"Sim"};
    Em(retido, "BASECALCULOINSS", "500");
    Gravar();
    EXPECT_EQ(retidos(), "279,500,55,279") << respostas.Perguntas.join('|').toStdString();

    // Corrects the amount of the line and returns how many of the questions offered to calculate
    // something anew.
    const auto corrigir = [&](double valor) {
        respostas.Perguntas.clear();
        linhas.nClientDataSet.Edit();
        linhas.Campo("VALORCONTABILIMPOSTO") = valor;
        linhas.nClientDataSet.Post();
        return respostas.Perguntas.filter("Calcular de novo").size();
    };
    respostas.Fila = {"Sim"};
    // One "Sim" is enough for the line and its withheld taxes. The three taxes become 4,65 % of
    // 5000, which is 232.5. The INSS no longer equals what the lines gave, since its base was
    // typed, so 500 and 55 stay.
    EXPECT_EQ(corrigir(5000), 1);
    EXPECT_EQ(retidos(), "232.5,500,55,232.5") << respostas.Perguntas.join('|').toStdString();
    EXPECT_EQ(retido.Campo("VALORPIS").AsFloat(), 32.5) << "the window shows it";

    respostas.Fila = {"Não", "Não"};
    // After a "Não" there are two questions, as the withheld taxes are then asked about by
    // themselves. From there on neither the line's base nor the taxes match the amount of the
    // line, so the step to 3000 asks nothing.
    EXPECT_EQ(corrigir(4000), 2);
    EXPECT_EQ(retidos(), "232.5,500,55,232.5");
    EXPECT_EQ(corrigir(3000), 0) << "they aren't those of the lines any more";

    // So do those that are shown in a new row, while the person goes back to the line.
    retido.nClientDataSet.Delete();
    Tecla(Qt::Key_I, Qt::AltModifier);
    Novo();
    // Alt+N goes back to the lines while the new row is still open. Nothing was typed in that row,
    // so it takes the figures of 2000 whole: 93 for the three taxes and an INSS of 220.
    Tecla(Qt::Key_N, Qt::AltModifier);
    corrigir(2000);
    Gravar();
    EXPECT_EQ(retidos(), "93,2000,220,93") << respostas.Perguntas.join('|').toStdString();

    // A line's nature is corrected by another line.
    respostas.Fila = {"Sim", "Sim", "Sim"};
    // Without the line the amounts turn to 0. That still equals what the lines give, so the row
    // follows again when 5933 is keyed anew and takes the exit's 6000.
    linhas.nClientDataSet.Delete();
    EXPECT_EQ(retido.Campo("VALORINSS").AsFloat(), 0) << respostas.Perguntas.join('|').toStdString();
    respostas.Fila = {"Sim", "Sim", "Sim"};
    Tecla(Qt::Key_N, Qt::AltModifier);
    Novo();
    Digitar("5933");
    Gravar();
    EXPECT_EQ(retidos(), "279,6000,660,279") << respostas.Perguntas.join('|').toStdString();
}

TEST_F(FiscalDesk, TaxesWithheldOfMoreThanACorrectedExitAreToldOnceItsLinesFit)
{
    Documento("SAI", 1, 5000);
    PorCFOP("SAI", 1, 5933, 2, 5000);
    // The INSS has a base of 9000 but an amount of 0, so the base that counts is the 5000 of the
    // IRRF.
    Linha("LCTOFISSAIRETIDO", "CHAVELCTOFISSAI, CODIGOESTAB, DATALCTOFIS, BASECALCULOIRRF, VALORIRRF, BASECALCULOINSS, VALORINSS",
          {1, 1, EncodeDate(2024, 3, 10), 5000, 75, 9000, 0});
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    TnRespostas respostas;
    // Keeps just the messages that speak of withheld taxes, as a difference between the document
    // and its lines is told in messages of its own.
    const auto corrigir = [&](TnDMClientDataSet &modulo, const char *campo, double valor) {
        respostas.Perguntas.clear();
        modulo.nClientDataSet.Edit();
        modulo.Campo(campo) = valor;
        modulo.nClientDataSet.Post();
        return respostas.Perguntas.filter("retidos").join('|').toStdString();
    };
    const auto nota = [&](double valor) { return corrigir(saidas, "VALORCONTABIL", valor); };
    const auto natureza = [&](double valor) { return corrigir(*saidas.GetDetalhes(0), "VALORCONTABILIMPOSTO", valor); };
    const auto aviso = [](const char *total) {
        return std::string("Os impostos retidos têm a base de 5.000,00, e a saída é de ") + total + ".";
    };
    // A message needs two things: the lines add up to the exit, and the base is above it. Lines of
    // 3000 don't fit an exit of 5000 yet; once the exit is of 3000 too, the 5000 is told. At 2000
    // the exit changes first, so the message comes with the line. At 6000 the base is below the
    // exit.
    EXPECT_EQ(natureza(3000), "");
    EXPECT_EQ(nota(3000), aviso("3.000,00"));
    EXPECT_EQ(nota(2000), "");
    EXPECT_EQ(natureza(2000), aviso("2.000,00"));
    EXPECT_EQ(nota(6000), "");
    EXPECT_EQ(natureza(6000), "") << "materials bear none";
}

TEST_F(FiscalDesk, WhatIsWithheldIsSettledAsItIsReceived)
{
    Linha("CFGEMPRESAFIS", "USAPGTOSAIRETIDO", {"2"});
    Documento("SAI", 1, 1000);
    // 15 + 110 + 96.5 = 221.5 is withheld of the 1000, so 778.5 is left for the customer to pay.
    Filha("SAI", "RETIDO", 1, "CODIGOESTAB, VALORIRRF, VALORINSS, VALORPIS", {1, 15, 110, 96.5});
    Linha("DUPLICATASAI", "CODIGOESTAB, CHAVEDUPLICATASAI, CHAVELCTOFISSAI, NUMERODUPLICATASAI, DATALCTOFIS", {1, 5, 1, "5", Dia});
    TnRespostas respostas;
    TnDMClientDataSet &retidos = Modulo("TnFisDMLctoFisSaiRetido");
    retidos.nClientDataSetOpen();
    // Receiving 800 of 1000 settles 15 x 0.8 = 12, and the next 200 settles 3. A single 778.5
    // settles the whole 15. Of 500 and 278.5 the first settles 15 x 500 / 778.5 = 9.63 and the
    // second what remains, 5.37, so the two add up to 15 again.
    const struct {
        std::vector<double> Parcelas, Recebidos;
        const char *Pagos;
    } casos[] = {{{1000}, {800, 200}, "12; 3"},
                 {{800, 200}, {800, 200}, "12; 3"},
                 {{1000}, {778.5}, "15"}, // the customer has paid what was left
                 {{500, 278.5}, {500, 278.5}, "9.63; 5.37"}};
    for (const auto &caso : casos) {
        // The receipts go before the instalments they belong to, and the settled taxes are emptied
        // as well, so each case begins with the 15 open.
        for (const char *tabela : {"DUPLICATASAIPGTO", "DUPLICATASAIPARCELA", "LCTOFISSAIRETIDOPAGAMENTO"})
            Executar(QString("delete from ") + tabela);
        for (size_t i = 0; i < caso.Parcelas.size(); ++i)
            Linha("DUPLICATASAIPARCELA", "CODIGOESTAB, CHAVEDUPLICATASAI, NUMEROPARCELA, DATAVENCIMENTO, VALORPARCELA",
                  {1, 5, QString::number(i), Dia, caso.Parcelas[i]});
        // There may be more receipts than instalments. The min below keeps the number within those
        // there are, so 800 and 200 both go to number 0 of a single instalment of 1000.
        for (size_t i = 0; i < caso.Recebidos.size(); ++i) {
            const auto pagar = ExigirDMNovo<TnDMPowerParam>("TnFisDPPagarDuplicataSai");
            for (const auto &[nome, valor] : {std::pair<const char *, Variant>{"pChaveDuplicataSai", 5},
                                              {"pNumeroParcela", QString::number(std::min(i, caso.Parcelas.size() - 1))},
                                              {"pDataPagamento", Dia},
                                              {"pValor", caso.Recebidos[i]}})
                pagar->Param(nome) = valor;
            pagar->Executar();
        }
        EXPECT_EQ(Linhas("select VALOR from LCTOFISSAIRETIDOPAGAMENTO order by SEQ"), caso.Pagos) << &caso - casos;
        // retidos was opened before the first receipt and isn't refreshed by the test. The payment
        // itself has to bring the new state into it.
        EXPECT_EQ(retidos.Campo("SITUACAOIRRF").AsInteger(), 3) << "an open window shows it";
    }
}

TEST_F(FiscalDesk, ARowThatCantBeWrittenSaysSoOnceWhenItsTabIsEntered)
{
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    // A number without a customer makes an exit that can't be stored. Going to the tab of the
    // withheld taxes needs it stored first, and the refusal must be told just once.
    Em(saidas, "NUMERONF", "7");
    TnRespostas respostas;
    Tecla(Qt::Key_I, Qt::AltModifier);
    EXPECT_EQ(respostas.Perguntas, QStringList{"O campo \"Cliente\" deve ser informado!"});
}

TEST_F(FiscalDesk, AnExitIsForOneWork)
{
    Documento("SAI", 1, 1000);
    CriarEscritorio(3);
    for (const int obra : {1, 2})
        InsertRegistro("OBRA", "CODIGOESCRIT, CODIGOOBRA, DESCROBRA", {3, obra, QString("Torre %1").arg(obra)});
    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto form = Mostrar<TnFrmVisual>(saidas);
    Tecla(Qt::Key_O, Qt::AltModifier);
    // The first round stores work 2. The second tries work 1, but the exit already has its row,
    // which must remain as it was. Establishment and date in it come from the exit, as nobody
    // types them.
    for (const char *obra : {"torre 2", "torre 1"}) {
        Novo();
        Digitar(obra);
        Gravar();
        EXPECT_EQ(Linhas("select CODIGOESCRIT, CODIGOOBRA, CODIGOESTAB, DATALCTOFIS from LCTOFISSAIOBRA"), "3,2,1,10/03/2024");
    }
}

TEST_F(FiscalDesk, WhatWasPaidGoesWithItsDuplicateAfterAQuestion)
{
    Linha("CFGEMPRESAFIS", "USAPGTOSAIRETIDO", {"2"});
    Documento("SAI", 1, 1000);
    Filha("SAI", "RETIDO", 1, "CODIGOESTAB, VALORIRRF", {1, 15});
    Linha("DUPLICATASAI", "CODIGOESTAB, CHAVEDUPLICATASAI, CHAVELCTOFISSAI, NUMERODUPLICATASAI, DATALCTOFIS", {1, 5, 1, "5", Dia});
    TnRespostas respostas;
    int chave = 0;
    // Two instalments of 500 are received in full. Each settles 7.5 of the IRRF and has an entry
    // in the ledger that names it.
    for (const char *parcela : {"01", "02"}) {
        Linha("DUPLICATASAIPARCELA", "CODIGOESTAB, CHAVEDUPLICATASAI, NUMEROPARCELA, DATAVENCIMENTO, VALORPARCELA",
              {1, 5, parcela, Dia, 500});
        const auto pagar = ExigirDMNovo<TnDMPowerParam>("TnFisDPPagarDuplicataSai");
        for (const auto &[nome, valor] : {std::pair<const char *, Variant>{"pChaveDuplicataSai", 5},
                                          {"pNumeroParcela", parcela},
                                          {"pDataPagamento", Dia},
                                          {"pValor", 500}})
            pagar->Param(nome) = valor;
        pagar->Executar();
        Linha("LCTOCTB", "CODIGOESTAB, CHAVELCTOCTB, DATALCTOCTB, DATAHORALCTOCTB, VALORLCTOCTB, CHAVEORIGEM",
              {1, ++chave, Dia, Dia, 500, QString("DR00010000000005%11").arg(parcela)});
    }
    // Puts in one line the instalments received, the entries, the tax settled and its state. A
    // list or sum over no rows is null, so ",,,1" means that receipts, entries and settled taxes
    // are gone.
    const auto restam = [] {
        return Linhas("select (select list(NUMEROPARCELA) from DUPLICATASAIPGTO), (select list(CHAVELCTOCTB) from LCTOCTB), "
                      "(select sum(VALOR) from LCTOFISSAIRETIDOPAGAMENTO), SITUACAOIRRF from LCTOFISSAIRETIDO");
    };
    EXPECT_EQ(restam(), "01,02,1,2,15,3");

    TnDMClientDataSet &duplicatas = Modulo("TnFisDMDuplicataSai");
    const auto form = Mostrar<TnFrmVisual>(duplicatas);
    TnClientDataSet &parcelas = duplicatas.GetDetalhes(0)->nClientDataSet;
    // The five answers serve three attempts. "Não" stops the first, "Sim" and then "Cancelar" the
    // second, and two times "Sim" let the third through. Nothing may have been deleted before the
    // second question is answered.
    respostas.Fila = {"Não", "Sim", "Cancelar", "Sim", "Sim"};
    for (int recusa = 0; recusa < 2; ++recusa)
        EXPECT_THROW(parcelas.Delete(), EAbort);
    EXPECT_EQ(restam(), "01,02,1,2,15,3");
    parcelas.Delete();
    EXPECT_EQ(restam(), "02,2,7.5,2");

    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    saidas.nClientDataSetOpen();
    respostas.Fila = {"Não"};
    // Deleting the exit would take its duplicate along. The question says that instalments were
    // paid, and a "Não" stops it.
    EXPECT_THROW(saidas.nClientDataSet.Delete(), EAbort);
    EXPECT_TRUE(respostas.Perguntas.back().contains("já foram pagas"));
    respostas.Fila = {"Sim", "Sim"};
    duplicatas.nClientDataSet.Delete();
    EXPECT_EQ(restam(), ",,,1");
}

TEST_F(FiscalDesk, AReceivedInstalmentStaysWhereItsReceiptFindsIt)
{
    Linha("CFGEMPRESAFIS", "USAPGTOSAIRETIDO", {"2"});
    Documento("SAI", 1, 1000);
    Documento("SAI", 2, 1000);
    // This exit is of establishment 2, and the duplicate is of establishment 1, so the two can't
    // be joined.
    Documento("SAI", 3, 1000, Dia, 2);
    // March counts as assessed, so the receipts recorded below have to mark that assessment as out
    // of date.
    Apurado(1, 1, Inicio, Fim);
    Linha("DUPLICATASAI", "CODIGOESTAB, CHAVEDUPLICATASAI, CHAVELCTOFISSAI, NUMERODUPLICATASAI, DATALCTOFIS", {1, 5, 1, "5", Dia});
    TnRespostas respostas;
    TnDMClientDataSet &duplicatas = Modulo("TnFisDMDuplicataSai");
    const auto form = Mostrar<TnFrmVisual>(duplicatas);
    TnClientDataSet &parcelas = duplicatas.GetDetalhes(0)->nClientDataSet;
    // Changes one field and returns the refusal, or an empty text if it was stored. Cancel drops
    // the edit that a refusal leaves open.
    const auto gravar = [](TnClientDataSet &dados, const char *campo, const Variant &valor) {
        dados.Edit();
        dados[campo] = valor;
        const QString recusa = Recusa([&] { dados.Post(); });
        dados.Cancel();
        return recusa;
    };
    EXPECT_EQ(gravar(duplicatas.nClientDataSet, "CHAVELCTOFISSAI", 3), "Esta saída é da filial 2.");
    Executar("update LCTOFISSAI set CANCELADA = '1' where CHAVELCTOFISSAI = 2");
    EXPECT_NE(gravar(duplicatas.nClientDataSet, "CHAVELCTOFISSAI", 2), "") << "it is cancelled";
    Executar("update LCTOFISSAI set CANCELADA = '0' where CHAVELCTOFISSAI = 2");
    const auto receber = [](const char *parcela, double valor) {
        const auto pagar = ExigirDMNovo<TnDMPowerParam>("TnFisDPPagarDuplicataSai");
        for (const auto &[nome, dado] : {std::pair<const char *, Variant>{"pChaveDuplicataSai", 5},
                                         {"pNumeroParcela", parcela},
                                         {"pDataPagamento", Dia},
                                         {"pValor", valor}})
            pagar->Param(nome) = dado;
        pagar->Executar();
    };
    // One by one, each received before the next is keyed; the tax comes last.
    for (const char *numero : {"01", "03"}) {
        // Each instalment is of 492.5. The two make 985, the exit's 1000 without the 15 that is
        // entered as withheld later.
        parcelas.Append();
        parcelas["NUMEROPARCELA"] = numero;
        parcelas["DATAVENCIMENTO"] = Dia;
        parcelas["VALORPARCELA"] = 492.5;
        parcelas.Post();
        receber(numero, 492.5);
    }
    EXPECT_EQ(Valor("select ATUALIZADO from PERIODOAPURADOFIS"), Variant("0"));
    // The receipt is stored under the number of its instalment, so that number can't change any
    // more, and the amount can't fall below the 492,50 received. The due date stays free.
    EXPECT_TRUE(gravar(parcelas, "NUMEROPARCELA", "02").startsWith("Esta parcela já foi recebida"));
    EXPECT_EQ(gravar(parcelas, "VALORPARCELA", 400), "Desta parcela já foram recebidos 492,50.");
    EXPECT_EQ(gravar(parcelas, "DATAVENCIMENTO", Fim), "");
    parcelas.Edit();
    // A due date typed without a year looks forward from the duplicate, so 10/1 is taken for
    // January 2025. The duplicate's own date, tried next, takes the year that brings it nearest to
    // the exit.
    parcelas["DATAVENCIMENTO"].SetText("10/1");
    EXPECT_EQ(parcelas["DATAVENCIMENTO"].AsString(), "10/01/2025") << "the next one behind the duplicate of 2024";
    parcelas.Cancel();
    duplicatas.nClientDataSet.Edit();
    duplicatas.Campo("DATALCTOFIS").SetText("28/3");
    EXPECT_EQ(duplicatas.Campo("DATALCTOFIS").AsString(), "28/03/2024") << "the nearest to its exit of 2024";
    duplicatas.nClientDataSet.Cancel();
    EXPECT_TRUE(gravar(duplicatas.nClientDataSet, "CHAVELCTOFISSAI", 2).startsWith("Esta duplicata já foi recebida"));
    Executar("delete from PERIODOAPURADOFIS");

    TnDMClientDataSet &saidas = Modulo("TnFisDMLctoFisSai");
    const auto formSaida = Mostrar<TnFrmVisual>(saidas);
    saidas.nClientDataSet.Locate("CHAVELCTOFISSAI", 1);
    TnClientDataSet &retido = saidas.GetDetalhes(1)->nClientDataSet;
    // The tax is entered when both instalments are already received, so it must be settled in full
    // at once. The first two cases store it with its amount; the third stores an empty row and
    // then corrects it. Each round deletes its row, so the next begins without one.
    for (const auto &[caso, valor] : {std::pair{"late", 20}, {"keyed again", 15}, {"corrected", 15}}) {
        SCOPED_TRACE(caso);
        retido.Append();
        if (*caso == 'c') {
            // Removes what may be settled, so that the correction has to work it out from the
            // receipts again.
            Executar("delete from LCTOFISSAIRETIDOPAGAMENTO");
            retido.Post();
            retido.Edit();
        }
        retido["VALORIRRF"] = valor;
        retido.Post();
        EXPECT_EQ(Linhas("select SITUACAOIRRF, (select sum(VALOR) from LCTOFISSAIRETIDOPAGAMENTO) from LCTOFISSAIRETIDO"),
                  QString("3,%1").arg(valor));
        EXPECT_EQ(retido["SITUACAOIRRF"].AsString(), "3");
        retido.Delete();
    }
}

TEST_F(FiscalDesk, ADateOutsideThePeriodIsTypedAgainWhereItStandsOrChoosesItsMonth)
{
    // "Não" answers the first date outside the selected March, and "Sim" the second.
    TnRespostas respostas{"Não", "Sim"};
    Selecao().SetParam("DataLctoFis_MAIORIGUAL", EncodeDate(2024, 3, 1));
    Selecao().SetParam("DataLctoFis_MENORIGUAL", Fim);
    Documento("ENT", 1);
    TnDMClientDataSet &entradas = Modulo("TnFisDMLctoFisEnt");
    const auto form = Mostrar<TnFrmVisual>(entradas);
    const double valor = entradas.Campo("VALORCONTABIL").AsFloat();
    Em(entradas, "DATALCTOFIS", "10/04/2024");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_TRUE((respostas.Perguntas.join("") + Aviso(*form)).contains("fora do período selecionado"));
    // Letras types into whatever has the focus. It works here because the refusal left the cursor
    // in the date, ready to be typed over. The amount is compared as well, since keys that landed
    // in another field could have changed it.
    Letras("11/03/2024");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Linhas("select DATALCTOFIS, VALORCONTABIL from LCTOFISENT"), QString("11/03/2024,%1").arg(valor));
    Em(entradas, "DATALCTOFIS", "10/04/2024");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // The same date is stored this time. The "Sim" moves the selection to April, so that it holds
    // the month of the note.
    EXPECT_EQ(Linhas("select DATALCTOFIS, VALORCONTABIL from LCTOFISENT"), QString("10/04/2024,%1").arg(valor));
    EXPECT_EQ(Selecao().Param("DataLctoFis_MAIORIGUAL").AsDateTime(), EncodeDate(2024, 4, 1));
}

TEST_F(FiscalDesk, TheFieldsOfAnIssSystemAreTypedWithTheDocument)
{
    TnRespostas respostas;
    // System 40 is described by rows in the database: a version 2, one field of 20 characters that
    // entries ask for, and the municipality that uses it.
    Executar("insert into VERSAOISS (CODIGOVERSAO, CODIGOSISTEMA, VERSAO, DESCRISAO) values (3, 40, 2, 'v2')");
    Executar("insert into CAMPOISS (CODIGOCAMPO, NOME, DESCRISAO, AJUDA, TIPOCAMPO) values (1, 'Obra', 'Obra', 'Informe a obra', 0)");
    Executar("insert into CAMPOVERSAOISS (CODIGOCAMPO, CODIGOVERSAO, ORDEM, TAMANHO, LANCAENTRADA) values (1, 3, 1, 20, '1')");
    Executar("update MUNICIPIO set SISTEMAISS = 40, VERSAOISS = 2");
    Documento("ENT", 1);
    const auto form = Mostrar<TnFrmVisual>(Modulo("TnFisDMLctoFisEnt"));
    NoModal pessoa;
    pessoa.Acao = [](auto &) { Digitar("Ponte"); };
    // F6 opens the window with those fields, and Acao types there in the place of the person.
    Tecla(Qt::Key_F6);
    EXPECT_EQ(Linhas("select VALOR from LCTOFISENTVALORISS"), "Ponte");
}

// ---- the systems whose fields come with the program

class IssSystems : public FiscalDesk {
protected:
    static TnFisDMLctoFisISS &Programas() { return *CriarDM<TnFisDMLctoFisISS>("TnFisDMLctoFisISS"); }
    // Makes a municipality use the given system and version, and returns the record that stands
    // for one document there. The origin is A for entries, B for exits and C for what is withheld
    // of entries.
    static TRecOrigemISS Usar(int sistema, int versao, const QString &origem = "A", int municipio = 1, const QString &estado = "SC")
    {
        CriarMunicipio(municipio, "Blumenau", estado);
        Executar("update MUNICIPIO set SISTEMAISS = ?, VERSAOISS = ? where CODIGOMUNIC = ?", {sistema, versao, municipio});
        return {1, 1, estado, municipio, origem, 9};
    }
    static QString Exibir(const TRecOrigemISS &origem, const QString &valores = {})
    {
        // The four methods have one signature, so a pointer to the right one is chosen and called
        // in a single place. An origin other than A, B or C ends at ExibirLctoFinISS.
        const auto exibir = origem.Origem == "A" ? &TnFisDMLctoFisISS::ExibirLctoFisEntISS
            : origem.Origem == "B"               ? &TnFisDMLctoFisISS::ExibirLctoFisSaiISS
            : origem.Origem == "C"               ? &TnFisDMLctoFisISS::ExibirLctoFisEntRetidoISS
                                                 : &TnFisDMLctoFisISS::ExibirLctoFinISS;
        return (Programas().*exibir)(origem, valores);
    }
    // A member of the fixture, so that the windows which the layouts open are answered in each
    // test. A test sets Acao to act inside them.
    NoModal pessoa;
};

TEST_F(IssSystems, NoFileIsOfferedWithoutAModuleThatWritesIt)
{
    // Counts the buttons of a form that is made anew. Registering a class under the name
    // TnArqDPGerarArquivoISS must add exactly one, even though an empty TnDMPowerParam stands
    // behind it.
    const auto botoes = [] { return CriarDMNovo("TnFisDMLctoFisISS")->CriarForm().Botoes().size(); };
    const size_t sem = botoes();
    TnPacote pacote("teste");
    pacote.Classe<TnDMPowerParam>("TnArqDPGerarArquivoISS");
    EXPECT_EQ(botoes(), sem + 1);
}

TEST_F(IssSystems, SystemVersionAndKindDecideWhatIsAsked)
{
    // System, version, origin, municipality, and the fields that a person must be shown. A version
    // can change them, as in 26, where 3 asks for TipoDocumentoV3 and 4 for TipoDocumento. So can
    // origin and municipality, as in 27.
    const std::tuple<int, int, const char *, int, const char *> casos[] = {
        {27, 0, "B", 67, "TipoNF"},
        {3, 0, "A", 67, "TipoNF"},
        {27, 0, "A", 1, ""},
        {10, 0, "A", 1, ""},
        {23, 0, "A", 1, ""},
        {23, 0, "B", 1, "cSituacao"},
        {7, 1, "A", 1, "CodigoAtividade"},
        {6, 4, "B", 1, "CodigoAtividade CST SerieNFEnt NumeroNFEnt"},
        {6, 1, "D", 1, "CodigoAtividade CST"},
        {6, 2, "A", 1, "Complementar CodigoServico DescrServico CodigoAtividade CST CodigoMunServ"},
        {1, 3, "C", 1, "CodigoAtividade CodigoMunServ SerieISS"},
        {4, 3, "A", 1, "ServicoPrestadoVersao3"},
        {4, 2, "A", 1, "CodigoAtividade ServicoPrestado"},
        {26, 3, "A", 1, "TipoDocumentoV3 CodigoBaseLegal"},
        {26, 4, "A", 1, "TipoDocumento CodigoBaseLegal"},
        {5, 0, "B", 1, "CodigoAtividade AliquotaSimples"},
        {19, 1, "A", 1, ""}};
    QStringList pedidos;
    // Notes the visible fields of the window that was opened. The list is emptied before each
    // case, so it stays empty where nothing is asked.
    pessoa.Acao = [&](TnDMClientDataSet &modulo) {
        for (int i = 0; i < modulo.nClientDataSet.FieldCount(); ++i)
            if (const TField &campo = modulo.nClientDataSet.Fields(i); campo.Definicao.Visible)
                pedidos << campo.FieldName;
    };
    for (const auto &[sistema, versao, origem, municipio, campos] : casos) {
        pedidos.clear();
        EXPECT_EQ(Exibir(Usar(sistema, versao, origem, municipio)), "");
        EXPECT_EQ(pedidos.join(' '), campos) << sistema << ' ' << versao << ' ' << origem;
    }
    // The sizes, 43 and 20, show that the lists of choices came whole.
    EXPECT_EQ(Programas().GetCdsSistemaISS(Usar(27, 0, "A", 67))->Fields(0).Definicao.NomesValores.size(), 43u);
    EXPECT_EQ(Programas().GetCdsSistemaISS(Usar(11, 0))->FieldByName("TipoLancamento").Definicao.NomesValores.size(), 20u);
}

/// What a person is asked, and what he or she can choose there.
QStringList Pedidos(const TnClientDataSet &dados)
{
    QStringList pedidos;
    for (int i = 0; i < dados.FieldCount(); ++i) {
        const TField &campo = dados.Fields(i);
        // A field has a flag of its own and one in its definition, and either of them hides it.
        if (!campo.Visible || !campo.Definicao.Visible)
            continue;
        // Name, label, default and choices go into one text. Comparing two lists of these texts
        // covers all four, and a failure shows which one differs.
        QString pedido = campo.FieldName + ' ' + campo.DisplayLabel + ' ' + campo.DefaultExpression;
        for (const auto &[nome, valor] : campo.Definicao.NomesValores)
            pedido += ' ' + nome + '=' + valor;
        pedidos << pedido;
    }
    return pedidos;
}

TEST_F(IssSystems, AFiscalEntryAsksForTheSameFields)
{
    struct TnCaso {
        int Sistema, Versao, Municipio;
        const char *Estado;
    };
    // System 3 is given by hand with the municipalities it is tried for, because the query below
    // leaves it out. The others here are tried for a certain municipality and state.
    std::vector<TnCaso> casos = {{3, 0, 67, "SC"},  {27, 0, 67, "SC"}, {3, 27, 80, "RS"},
                                 {29, 0, 94, "PR"}, {3, 27, 1, "SC"},  {30, 0, 148, "RS"}};
    const auto versoes = ExecutarSQL("select CODIGOSISTEMA, VERSAO from VERSAOISS where CODIGOSISTEMA <> 3 order by 1, 2");
    EXPECT_GT(versoes->RecordCount(), 25);
    versoes->ForEach([&] { casos.push_back({int(versoes->Fields(0).AsInteger()), int(versoes->Fields(1).AsInteger()), 1, "SC"}); });
    for (const auto &[sistema, versao, municipio, estado] : casos) {
        Usar(sistema, versao, "A", municipio, estado);
        Executar("update ESTAB set SIGLAESTADO = ?, CODIGOMUNIC = ?", {estado, municipio});
        for (const auto &[origem, tipo] : {std::pair{"A", nFisRepositorioISS_U::ttpEntrada},
                                           {"B", nFisRepositorioISS_U::ttpSaida},
                                           {"C", nFisRepositorioISS_U::ttpRetido}}) {
            // The star belongs to layout alone. doBanco is an empty data set, new in each round,
            // into which CriarCamposISS puts the fields that the fiscal entry would show.
            TnClientDataSet *layout = Programas().GetCdsSistemaISS({1, 1, estado, municipio, origem, 9}), doBanco;
            if (layout) {
                // Both methods take the version and switch off fields of the layout. They must run
                // before the comparison, which looks at visible fields.
                TnFisDMLctoFisISS::DesabilitarCampos(*layout, versao);
                TnFisDMLctoFisISS::DesabilitarCamposCds(*layout, versao);
            }
            nFisServicosISS::TnFisServicosISS::CriarCamposISS(doBanco, 1, 1, tipo, false, false);
            // Where the program has no layout, the fiscal entry must not add fields either.
            EXPECT_EQ(Pedidos(doBanco), layout ? Pedidos(*layout) : QStringList()) << sistema << ' ' << versao << origem << estado;
        }
    }
}

TEST_F(IssSystems, EveryLayoutKeepsItsValues)
{
    for (int sistema = 1; sistema <= 26; ++sistema)
        for (const char *tipo : {"A", "B"}) {
            const TRecOrigemISS origem = Usar(sistema, 9, tipo);
            if (const TnClientDataSet *layout = Programas().GetCdsSistemaISS(origem)) {
                // A bar closes each value, so splitting the text gives one part more than there
                // are fields: "1|1|" has two values and three parts. Thirty values are handed in,
                // whatever number the layout has.
                const QStringList valores = Exibir(origem, QString("1|").repeated(30)).split('|');
                EXPECT_EQ(valores.size(), layout->FieldCount() + 1) << sistema << tipo;
                EXPECT_EQ(valores.first(), "1") << sistema << tipo;
            }
        }
}

TEST_F(IssSystems, TheTextHasASlotForEachFieldAndNoOtherBar)
{
    pessoa.Acao = [](TnDMClientDataSet &modulo) {
        EXPECT_FALSE(modulo.EdEnabledField("AliqSN"));
        // The bar separates the fields in the stored text, so a value that contains one has to be
        // refused. Ctrl+A then marks it, and 702 replaces it.
        Digitar("7|02");
        EXPECT_TRUE(Aviso(*ComFoco()->window()).contains("não aceita"));
        Tecla(Qt::Key_A, Qt::ControlModifier);
        Digitar("702");
        Gravar();
    };
    // Six values go in and seven slots come out, each closed by its bar; the last is empty because
    // it had no value.
    EXPECT_EQ(Exibir(Usar(7, 2), "1|A|3|F|S|N"), "702|A|3|F|S|N||");
    EXPECT_EQ(pessoa.Titulo, "Dados de ISS da Entrada (GissOnline)");
    pessoa.Acao = [](auto &) {};
    // Version 1 asks for the first field alone. The other values are dropped, but their slots
    // stay, which makes seven bars again, so that each field keeps its place in the text.
    EXPECT_EQ(Exibir(Usar(7, 1), "1|A|x|F|"), "1|||||||");
    EXPECT_EQ(Exibir(Usar(12, 2), "|3|"), "|3|");
    // Deleting the row gives an empty text, not a row of empty slots.
    pessoa.Acao = [](TnDMClientDataSet &modulo) { modulo.nClientDataSet.Delete(); };
    EXPECT_EQ(Exibir(Usar(13, 0, "D"), "1|2|3|"), "");
}

TEST_F(IssSystems, AFieldOffersAndDescribesItsOwnKindOfService)
{
    // The code 1 occurs twice, under the kinds 31 and 9. A field that searched by code without its
    // kind could show the description of the other.
    for (const VariantList &servico : {VariantList{1, 0, "1.01", "Análise"}, {2, 31, "1", "Tributada"}, {3, 9, "1", "Nota"}})
        InsertRegistro("SERVICOMUNICIPAL", "ID, TIPO, CODIGO, DESCRICAO", servico);
    Executar("update MUNICIPIO set CODIGORAIS = 8047, CODIGOFEDERAL = 4202404");
    pessoa.Acao = [](TnDMClientDataSet &modulo) {
        // CodigoItemLista holds 101 and must find the service that is stored as 1.01.
        for (const auto &[campo, descricao] : {std::pair{"TipoDocumento", "Nota"}, {"CodigoItemLista", "Análise"}, {"CST", "Tributada"}})
            EXPECT_EQ(TnLinkCampo(modulo.Campo(campo)).Texto(), QString(descricao));
        modulo.EdFocusedField("LocalPrestacao");
        Tecla(Qt::Key_F4);
        Gravar();
    };
    // Two answers, as the window is opened twice. Each time F4 offers the municipalities, and one
    // is chosen by its name.
    pessoa.Fila = {"Blumenau", "Blumenau"};
    // Version 2 stores the CODIGORAIS of the chosen municipality, 8047. Version 3 stores its
    // CODIGOFEDERAL without the last digit, so 4202404 becomes 420240.
    EXPECT_EQ(Exibir(Usar(9, 2), "1|101||1|"), "1|101|8047|1|||");
    EXPECT_EQ(Exibir(Usar(9, 3), "1|101||1|"), "1|101|420240|1|||");
    // For 25 the list is filtered by kind 0. For 31 it is also limited to a state and
    // municipality, which are those of the layout fetched just before.
    EXPECT_EQ(Programas().DoDepoisCriarFiltroConta(25), "Tipo = 0");
    Programas().GetCdsSistemaISS(Usar(26, 0));
    EXPECT_EQ(Programas().DoDepoisCriarFiltroConta(31), "Tipo = 31 AND SIGLAESTADO = 'SC' AND CODIGOMUNIC = 1");
}

TEST_F(IssSystems, TheListShowsMunicipalitiesAndTheirFields)
{
    CriarMunicipio(2);
    CriarMunicipio(3);
    // Municipality 2 gets system 0, which counts as none, and 3 gets 40. This must come before
    // Usar, which gives municipality 1 system 26, or the else branch would overwrite that.
    Executar("update MUNICIPIO set SISTEMAISS = case CODIGOMUNIC when 2 then 0 else 40 end");
    Usar(26, 3);
    const auto form = Mostrar<TnFrmVisual>(Programas());
    EXPECT_FALSE(Programas().ChecarProgramaISS("SC", 2));
    EXPECT_TRUE(Programas().ChecarProgramaISSDado("SC", 1));
    EXPECT_FALSE(Programas().ChecarProgramaISSDado("SC", 3)) << "its fields are in the database";
    EXPECT_NE(Programas().Campo("DescrPrograma").AsString(), "");
    Programas().nClientDataSet.First();
    // A letter typed into the list must not begin an edit.
    Letras("x");
    EXPECT_FALSE(Programas().nClientDataSet.Editando());
    pessoa.Fila = {""};
    Tecla(Qt::Key_F6);
    QStringList nomes;
    Programas().cdsCampo.ForEach([&] { nomes << Programas().cdsCampo["FieldName"].AsString(); });
    // Saída and Entrada are headings, and they are rows of the same data set as the fields below
    // them, so they turn up among the names. CodigoBaseLegal is there twice because exits and
    // entries both have it.
    EXPECT_EQ(nomes.join(' '), QString("Saída MotivoCancelamento CodigoBaseLegal Entrada TipoDocumento TipoDocumentoV3 CodigoBaseLegal"));
    EXPECT_EQ(pessoa.Perguntas.join(' '), QString("Campos adicionais para o município de Blumenau/SC"));
}

}
