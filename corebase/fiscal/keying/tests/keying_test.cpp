/*
 * Tests entry and exit tax documents and the CFOP lines under them: what deleting, changing,
 * importing and printing them does to accounting postings, duplicates, assessed periods and forms.
 * The fixture registers small module classes under test names with their definitions as inline
 * text. A test then opens a module by name, edits or deletes through its client data set, and
 * checks the tables with SQL. Answers to questions are queued beforehand in TnRespostas. A
 * replacement accounting process writes its runs into two file-wide variables, which SetUp clears.
 * Tests near the end drive forms with keystrokes.
 */
#include "nLivrosNaTela.h"
#include "nDialogos.h"
#include "nDireitoUsuario.h"
#include "nFisDMControleEstab_U.h"
#include "nFisDMControleRegra_U.h"
#include "nFisDMLctoFisCabecalho_U.h"
#include "nFisFMLctoFisDigCFOP_U.h"
#include "nFisSfuncoesChaveAcesso_U.h"
#include "nFisSfuncoesChaves_U.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUsuarioLimitado.h"
#include <QDialog>
#include <QVBoxLayout>

using namespace nFisDMLctoFisCabecalho_U;
using namespace nFisSfuncoes_U::TnFisFuncoes;
using nFisDMLctoFisDigCFOP_U::TnFisDMLctoFisDigCFOP;

namespace {

// One class serves both sides. The side comes from the last three letters of the registered class
// name, so a registration name has to end in ENT or SAI.
class Documentos : public TnFisDMLctoFisDigCFOP {
public:
    Documentos()
    {
        // With the switches on, a change or deletion goes through the checks under test; a test
        // that wants one out of the way turns it off on the opened module.
        ValidarDadosContab = ValidarDuplicata = ValidarRetidos = RefazerContabAlter = ValidarRefazerContab = VerificarApuracao = true;
    }
    // TnFisDMTesteSAI gives SAI, which makes the key field CHAVELCTOFISSAI and the duplicates
    // table DUPLICATASAI.
    QString Lado() const { return ClassName().right(3); }
    QString GetOrigemLctoFis() const override { return EhSaida() ? "B" : "A"; }
    QString GetFieldNameChaveLctoFis() const override { return "CHAVELCTOFIS" + Lado(); }
    QString GetFieldNameChaveNFe() const override { return "CHAVENFE" + Lado(); }
    QString GetTableNameDuplicata() const override { return "DUPLICATA" + Lado(); }
    QString GetFieldNameChaveDuplicata() const override { return "CHAVEDUPLICATA" + Lado(); }
    QString GetFieldNameDuplicata() const override { return {}; }
    QString GetFieldNameSerieDuplicata() const override { return {}; }
    QString GetOrigemDuplicata() const override { return EhSaida() ? "F" : "E"; }
    // Derives the key of the withheld entry from the document's: document 1 has 11. The deletion
    // test writes its postings of origin C with the same sum, so both places must change together.
    int64_t BuscarChaveLctoRetido(int64_t) override { return 10 + Campo(GetFieldNameChaveLctoFis()).AsInteger(); }
    void ExcluirLctosContabilizadosRetidos(int64_t empresa, int64_t chave) override
    {
        ExcluirLctosContabilizados(empresa, "C", chave, true);
    }
    void LimparChaveOrigemContabilRetidos(int64_t empresa, int64_t chave) override
    {
        // Lets a test break the deletion after the user has chosen to unlink the postings, which
        // is the path that comes through here.
        if (Falha)
            throw Exception("sem rede");
        LimparChaveOrigemContabil(empresa, "C", chave);
    }
    bool Falha = false;
};

class LinhasDaEntrada : public TnFisDMLctoFisEntCabecalho {
public:
    void DataModuleCreate() override
    {
        // The base sets up the module first; the handler is then hung on the tax field. On
        // entering that field, if IsCalcular agrees, it stores 18 percent of the line's amount: 40
        // gives 7.2.
        TnFisDMLctoFisEntCabecalho::DataModuleCreate();
        PegarDefinicao("VALORIMPOSTO").OnEnter = [this](TField &campo) {
            if (IsCalcular(&campo))
                campo = ExecutarFormula("vlrContabil * 0.18");
        };
    }
    void PrepararValorRegra() override
    {
        // Hands the amount of the current line to the rule control, where the formula finds it as
        // vlrContabil.
        nFisDMControleRegra_U::ControleRegra().CarregarLctoVlrContabil(1, "A", 0, Campo("VALORCONTABILIMPOSTO").AsFloat());
    }
    QString GetOrigemLctoFis() const override { return "A"; }
    // The form's closing total is taken over this field, so the lines are compared with the
    // document by their amounts and not by their tax.
    QString GetFieldNameCalculoClose() const override { return "VALORCONTABILIMPOSTO"; }
    TnFormulario *GetFFormClose() const override { return Form(); }
};

// Runs of the accounting in order, as side and document key, for example SAI1.
QStringList contabilizados;
int64_t anotados = 0; ///< what another station would find if this one died now
// Takes the place of the accounting process and posts nothing. It notes which document it was
// called for and whether the pending mark could already be seen from outside.
class Contabilizacao : public TnDMPowerParam {
public:
    void DataModuleCreate() override
    {
        // The parameters have to exist before a caller can fill them, although Executar reads just
        // the key and the two side flags.
        for (const char *nome : {"pCodigoEmpresa", "pCodigoEstab", "pChave", "pIndividual", "pCorrecaoErro", "pEntrada", "pEntradaRet",
                                 "pSaida", "pDuplicataEnt", "pDuplicataSai", "pGravarLctoCtb"})
            AddParam(nome);
    }
    void Executar() override
    {
        // A second connection sees committed rows only, so the count proves that the mark was
        // committed before the accounting began.
        TnDMConexao outra;
        outra.Conectar(nDMConexao.Config());
        anotados += PegarQtdRegistro("LCTOFISCONTABILIZAR", "CHAVE = ?", {Param("pChave").AsInteger()}, outra);
        // With neither flag set the prefix stays empty and the bare key is recorded.
        contabilizados << (Param("pEntrada").AsBoolean() ? "ENT" : Param("pSaida").AsBoolean() ? "SAI" : "") + Param("pChave").AsString();
    }
};

class Keying : public LivrosNaTela {
protected:
    void SetUp() override
    {
        LivrosNaTela::SetUp();
        // Both sides share one definition text; %1 becomes the side in the key, the access key and
        // the table name.
        for (const QString lado : {"ENT", "SAI"}) {
            Registrar<Documentos>(
                "TnFisDMTeste" + lado,
                qPrintable(
                    QString(
                        "ChavePrimaria = 'CODIGOEMPRESA;CHAVELCTOFIS%1'\nCommandText = 'select t_t.CODIGOEMPRESA, t_t.CHAVELCTOFIS%1, t_t.CODIGOESTAB, "
                        "t_t.DATALCTOFIS, t_t.CODIGOPESSOA, t_t.NUMERONF, t_t.CDMODELO, t_t.MEIOPAGAMENTO, t_t.CHAVENFE%1 from LCTOFIS%1 t_t order by 1, 2'")
                        .arg(lado)));
            Documento(lado, 1);
            // Document 2 differs on purpose: amount 60, one day later and in branch 2, so that a
            // line taking its data from the wrong document shows up.
            Documento(lado, 2, 60, Dia + 1, 2);
        }
        // CopiarValor on the rate carries it into the next new row, which the form test relies on
        // when it types 18 once and finds it on two lines. The hidden tax type gets 1 by default,
        // as it is part of the primary key.
        Registrar<LinhasDaEntrada>("TnFisDMTesteLinhas", R"(
            ChavePrimaria = "CODIGOEMPRESA;CHAVELCTOFISENT;CODIGOCFOP;TIPOIMPOSTO;ALIQIMPOSTO"
            VerificaSelecao = "CodigoEmpresa"
            CommandText = """select t_t.CODIGOEMPRESA, t_t.CHAVELCTOFISENT, t_t.CODIGOCFOP, t_t.VALORCONTABILIMPOSTO, t_t.VALORIMPOSTO, t_t.TIPOIMPOSTO,
                t_t.ALIQIMPOSTO, t_t.CODIGOESTAB, t_t.DATALCTOFIS from LCTOFISENTCFOP t_t"""
            Fields.CODIGOEMPRESA.Visible = false
            Fields.TIPOIMPOSTO = {DefaultExpression = "1", Visible = false}
            Fields.ALIQIMPOSTO = {CopiarValor = true}
            Fields.CODIGOESTAB.Visible = false
            Fields.DATALCTOFIS.Visible = false)");
        // Registered under the name by which the document modules ask for the accounting, so their
        // calls end up in the recorder.
        Registrar<Contabilizacao>("TnFisDPContabilizacao", "TipoObjeto = 3");
        // These variables outlive a test, so they are emptied here.
        contabilizados.clear();
        anotados = 0;
        // Account 10 is the one that Lancar debits.
        Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA", {10, "1", 2});
        Contabiliza(1);
    }
    void TearDown() override
    {
        EsquecerClasses();
        // Limitar leaves another user on the shared connection. Putting 0 back and reading the
        // rights again keeps the limits from reaching the next test.
        nDMConexao.CodigoUsuario = 0;
        DireitoUsuario().Atualizar();
        LivrosNaTela::TearDown();
    }

    static void Contabiliza(int forma)
    {
        Executar("update or insert into CFGESTABFIS (CODIGOEMPRESA, CODIGOESTAB, CONTABILIZA, USACONTABILIDADE) values (1, 1, ?, 1)",
                 {forma});
        // The branch settings are held in memory; without the refresh the modules would go on with
        // the former value.
        nFisDMControleEstab_U::ControleEstab().Refresh();
    }
    // Writes a posting and a temporary row with the same origin key. The value 5 marks the
    // posting, so that it can still be counted once its origin has been cleared.
    static void Lancar(const QString &chaveOrigem)
    {
        Linha("LCTOCTB", "CHAVELCTOCTB, CHAVEORIGEM, VALORLCTOCTB, CONTACTBDEB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB",
              {PegarProximoCodigo("LCTOCTB", "CHAVELCTOCTB"), chaveOrigem, 5, 10, 1, Dia, Dia});
        Linha("LCTOTMPCTB", "CHAVEORIGEM, SEQ", {chaveOrigem, 1});
    }
    static void Limitar(const char *direito) { EntrarSemDireitos({direito}, 5); }
    // The tests count on CriarDM giving back the same module for the same name: a flag or field
    // set on it before Abrir still holds afterwards.
    template <class T = Documentos> static T &Abrir(const QString &nome = "ENT")
    {
        T &modulo = *CriarDM<T>("TnFisDMTeste" + nome);
        modulo.nClientDataSetOpen();
        return modulo;
    }
    static void Alterar(TnDMClientDataSet &modulo, const char *campo, const Variant &valor)
    {
        // Several tests go on editing after a refused Post, so they depend on TnEdicao ending the
        // edit when the exception passes through.
        TnEdicao edicao(modulo.nClientDataSet);
        modulo.Campo(campo) = valor;
        edicao.Post();
    }
    static void IncluirLinha(TnDMClientDataSet &linhas, int chave, int cfop, double valor)
    {
        TnEdicao edicao(linhas.nClientDataSet, TnEdicao::Nova);
        // Key 0 leaves the document unnamed, and the module has to fill it in by itself.
        if (chave)
            linhas.Campo("CHAVELCTOFISENT") = chave;
        linhas.Campo("CODIGOCFOP") = cfop;
        linhas.Campo("VALORCONTABILIMPOSTO") = valor;
        edicao.Post();
    }
};

// One deletion case: side, accounting form of the branch, answer to the question and number of
// postings expected to stay behind without an origin. A null answer means that no question may
// come up.
struct Exclusao {
    const char *Lado;
    int Contabiliza;
    const char *Resposta;
    int SemVinculo;
};
class Deletion : public Keying, public testing::WithParamInterface<Exclusao> {};

TEST_P(Deletion, TakesOrUnlinksThePostingsOfDocumentDuplicatesAndWithheldEntry)
{
    const QString lado = GetParam().Lado;
    const bool entrada = lado == "ENT";
    Contabiliza(GetParam().Contabiliza);
    // Each document gets three postings, for itself, its duplicate and its withheld entry.
    // Document 1 owns postings 1 to 3 and document 2 owns 4 to 6.
    for (const int chave : {1, 2}) {
        Linha("DUPLICATA" + lado, QString("CODIGOESTAB, CODIGOPESSOA, CHAVEDUPLICATA%1, CHAVELCTOFIS%1").arg(lado),
              {1, 7, 20 + chave, chave});
        Lancar(PegarChaveOrigem(entrada ? "A" : "B", chave));
        // The duplicate's origin key carries the person, 7, for entries but -1 for exits.
        Lancar(PegarChaveOrigemDup(entrada ? "E" : "F", 20 + chave, "03", 2, 1, entrada ? 7 : -1));
        Lancar(PegarChaveOrigem("C", 10 + chave));
    }
    TnRespostas respostas;
    if (GetParam().Resposta)
        respostas.Fila = {GetParam().Resposta};
    // The query is ordered by company and key, so the cursor stands on document 1 after opening.
    Abrir(lado).nClientDataSet.Delete();
    EXPECT_EQ(respostas.Perguntas.size(), GetParam().Resposta ? 1 : 0);
    EXPECT_EQ(PegarQtdRegistro("LCTOCTB", "CHAVEORIGEM is null and VALORLCTOCTB = 5"), GetParam().SemVinculo);
    // Whatever the answer, the postings of document 2 keep their origin.
    EXPECT_EQ(Linhas("select CHAVELCTOCTB from LCTOCTB where CHAVEORIGEM is not null order by 1"), "4; 5; 6");
    // Six temporary rows were written, and four are left in every case.
    EXPECT_EQ(PegarQtdRegistro("LCTOTMPCTB"), 4);
    EXPECT_EQ(PegarQtdRegistro("LCTOFIS" + lado), 1);
}
// Não keeps the three postings and clears their origin, Sim removes them and leaves none unlinked.
// Both answers are tried on both an entry or exit and under different accounting forms.
INSTANTIATE_TEST_SUITE_P(, Deletion,
                         testing::Values(Exclusao{"ENT", 1, "Não", 3}, Exclusao{"SAI", 1, "Sim", 0}, Exclusao{"ENT", 2, "Sim", 0},
                                         Exclusao{"SAI", 0, "Não", 3}));

TEST_F(Keying, ADeletionThatIsGivenUpOrFailsLeavesEverything)
{
    Lancar("ME0000000001");
    Documentos &entradas = Abrir();
    entradas.Falha = true;
    // The first deletion is cancelled and ends in a silent EAbort. The second chooses to unlink
    // and runs into the failure switched on above, whose text must reach the user.
    TnRespostas respostas{"Cancelar", "Não"};
    EXPECT_THROW(entradas.nClientDataSet.Delete(), EAbort);
    EXPECT_EQ(Recusa([&] { entradas.nClientDataSet.Delete(); }), QString("Erro na exclusão dos lançamentos contabilizados.\r\nsem rede"));
    EXPECT_EQ(PegarQtdRegistro("LCTOFISENT"), 2);
    EXPECT_EQ(entradas.nClientDataSet.RecordCount(), 2);
    // The origin key still stands in both tables, so nothing that the failed deletion had begun
    // was kept.
    EXPECT_EQ(Linhas("select CHAVEORIGEM from LCTOCTB union all select CHAVEORIGEM from LCTOTMPCTB"), "ME0000000001; ME0000000001");
}

TEST_F(Keying, TheAccountingFollowsAChange)
{
    Documentos &saidas = Abrir("SAI");
    Alterar(saidas, "NUMERONF", 1);
    // Under form 1 a document without a posting is not accounted when it changes.
    EXPECT_TRUE(contabilizados.isEmpty());
    Contabiliza(2);
    Alterar(saidas, "NUMERONF", 2);
    Contabiliza(1);
    Lancar("MS0000000001");
    Alterar(saidas, "NUMERONF", 3);
    Contabiliza(0);
    Alterar(saidas, "NUMERONF", 4);
    Contabiliza(2);
    // Document 3 is inserted under form 2 and causes no run, as the expected list holds document 1
    // alone.
    saidas.nClientDataSet.AppendRecord({1, 3, 1, Dia, 7});
    EXPECT_EQ(contabilizados.join(' '), "SAI1 SAI1");
    // Both runs found their mark from the other connection, and no mark is left once they have
    // ended.
    EXPECT_EQ(anotados, 2);
    EXPECT_EQ(PegarQtdRegistro("LCTOFISCONTABILIZAR"), 0);

    TnRespostas respostas{"Não"};
    // Document 3 has no posting, so the answer is true. Document 1 has one, and Não to the
    // question gives false.
    EXPECT_TRUE(saidas.RefazerContabilizacao(1, "MS0000000003"));
    EXPECT_FALSE(saidas.RefazerContabilizacao(1, "MS0000000001"));
    const TnAcaoForm *refazer = saidas.CriarForm().FindAction("actRefazerContabilizacao");
    // While the row is being edited the action is disabled, and calling its method directly throws
    // as well; posting the row frees it again.
    saidas.nClientDataSet.Edit();
    EXPECT_FALSE(refazer->Enabled());
    EXPECT_THROW(saidas.actRefazerContabilizacao(), Exception);
    saidas.nClientDataSet.Post();
    EXPECT_TRUE(refazer->Enabled());
}

TEST_F(Keying, AUserWhoIsLimitedInTheAccountsLeavesAccountedDocumentsAlone)
{
    Lancar("ME0000000001");
    Linha("TABELACTBFIS", "CODIGOTABCTBFIS", {5});
    PorCFOP("ENT", 1, 1102, 1, 100, 0, 0, 5);
    Limitar("DireitoLctoCtb");
    Documentos &entradas = Abrir();
    // Under form 1 the change itself goes through, but the accounting is not run for this user.
    Alterar(entradas, "NUMERONF", 1);
    EXPECT_TRUE(contabilizados.isEmpty());
    EXPECT_TRUE(Recusa([&] { entradas.nClientDataSet.Delete(); }).startsWith("Não é possível efetuar a exclusão"));
    EXPECT_TRUE(Recusa([&] { entradas.RefazerContabilizacao(1, "ME0000000001"); }).startsWith("Não é possível refazer"));
    // Under form 2 the same kind of change is refused outright.
    Contabiliza(2);
    EXPECT_TRUE(Recusa([&] {
                    Alterar(entradas, "NUMERONF", 2);
                }).contains("não é possível alterar os dados do documento fiscal contabilizado.\r\n"));
    // The stored number is still 1, since the change to 2 was refused. Writing 1 alters nothing
    // and is therefore accepted.
    EXPECT_EQ(Recusa([&] { Alterar(entradas, "NUMERONF", 1); }), "");
    // With this check off the deletion is still refused, by a different check with its own
    // message.
    entradas.ValidarDadosContab = false;
    EXPECT_TRUE(Recusa([&] { entradas.nClientDataSet.Delete(); }).contains("não é possível excluir o documento"));
}

TEST_F(Keying, DuplicatesHaveARightOfTheirOwn)
{
    // Just entry 1 gets a duplicate. The missing right therefore blocks its deletion, while the
    // exit without duplicates can go.
    Linha("DUPLICATAENT", "CODIGOESTAB, CODIGOPESSOA, CHAVEDUPLICATAENT, CHAVELCTOFISENT", {1, 7, 21, 1});
    Limitar("DireitoLctoFisDuplicata");
    EXPECT_TRUE(Recusa([] { Abrir().nClientDataSet.Delete(); }).startsWith("Este lançamento possui duplicata associada"));
    EXPECT_EQ(Recusa([] { Abrir("SAI").nClientDataSet.Delete(); }), "");
}

TEST_F(Keying, AssessedPeriodsAreAskedAboutOnceAndMarkedAtEachChange)
{
    Apurado(1, 1);
    Apurado(1, 30);
    // Document 2 belongs to branch 2 and is dated Dia + 1. The first period of that branch ends
    // the day before and stays untouched; the second begins on that very day and is marked.
    Apurado(2, 1, Inicio, Dia);
    Apurado(2, 2, Dia + 1, Dia + 5);
    const QString marcados = "select CODIGOESTAB, TIPOIMPOSTO from PERIODOAPURADOFIS where ATUALIZADO = '0' order by 1, 2";
    Documentos &entradas = Abrir();
    // Moves to document 2, the one that the periods above are laid out for.
    entradas.nClientDataSet.Last();
    TnRespostas respostas{"Não", "Sim", "Não"};
    // Não abandons the change before any period is marked.
    EXPECT_THROW(Alterar(entradas, "NUMERONF", 1), EAbort);
    EXPECT_EQ(Linhas(marcados), "");
    Alterar(entradas, "NUMERONF", 2);
    EXPECT_EQ(Linhas(marcados), "1,30; 2,2");
    // Sets the marks back, so that the next check shows the second change marking them anew.
    Executar("update PERIODOAPURADOFIS set ATUALIZADO = '1'");
    Alterar(entradas, "DATALCTOFIS", Fim);
    EXPECT_EQ(Linhas(marcados), "1,30; 2,2");
    // Two questions for three changes: the Sim of the second also covers the third.
    EXPECT_EQ(respostas.Perguntas.size(), 2);
    // Refresh drops that consent; the deletion asks again, and the last Não stops it.
    entradas.Refresh();
    EXPECT_THROW(entradas.nClientDataSet.Delete(), EAbort);
}

TEST_F(Keying, TheModelDecidesPaymentMeansAndPrinting)
{
    Documentos &entradas = Abrir();
    QStringList impressos;
    // The print hooks are global and are replaced by recorders that hold a reference to the local
    // list.
    nFisSfuncoes_U::FonImprimirDANFE = [&](const QString &chave, auto...) { impressos << "DANFE " + chave; };
    nFisSfuncoes_U::FonImprimirDACTE = [&](const QString &chave, const QString &modelo, auto...) { impressos << modelo + ' ' + chave; };
    entradas.nClientDataSet.Edit();
    // Model 55 leaves payment means 1 alone and the field open; model 67 forces 99 and locks it.
    for (const auto &[modelo, meio, documento] : {std::tuple{"55", 1, "DANFe"}, {"67", 99, "DACTe"}}) {
        entradas.Campo("CDMODELO") = modelo;
        entradas.Campo("MEIOPAGAMENTO") = 1;
        entradas.GerenciarCampoMeioPagamento();
        EXPECT_EQ(entradas.Campo("MEIOPAGAMENTO").AsInteger(), meio);
        EXPECT_EQ(entradas.EdEnabledField("MEIOPAGAMENTO"), meio == 1);
        // A key made of blanks counts as missing, and the refusal names the kind of document that
        // belongs to the model.
        entradas.Campo("CHAVENFEENT") = "  ";
        EXPECT_TRUE(Recusa([&] { entradas.actGerarPDFNFeCte(); }).contains(documento));
        entradas.Campo("CHAVENFEENT") = "42";
        entradas.actGerarPDFNFeCte();
    }
    entradas.Campo("CDMODELO") = "55";
    entradas.GerenciarCampoMeioPagamento();
    entradas.Campo("MEIOPAGAMENTO") = 15;
    // Model 01 puts 99 in place of the 15 just chosen, but going back to 55 brings the 15 back, so
    // the user's choice is remembered.
    for (const auto &[modelo, meio] : {std::pair{"01", 99}, {"55", 15}}) { // chosen by mistake, and taken back
        entradas.Campo("CDMODELO") = modelo;
        entradas.GerenciarCampoMeioPagamento();
        EXPECT_EQ(entradas.Campo("MEIOPAGAMENTO").AsInteger(), meio);
    }
    // Has to happen before the list goes out of scope, or a later print would write through a
    // dangling reference.
    nFisSfuncoes_U::FonImprimirDANFE = nullptr;
    nFisSfuncoes_U::FonImprimirDACTE = nullptr;
    EXPECT_EQ(impressos.join(';'), "DANFE 42;67 42");

    // Just the CTE importer is registered. Its action hands over the key 42 of the current row,
    // whereas the NFE action fails with the name of the class that it could not find.
    Registrar<TnDMPowerParam>(
        "TnArqDPImportarArqCTE",
        "TipoObjeto = 3\n[Fields.pImportarMovimento]\n[Fields.pValidarEmitente]\n[Fields.pTipoImportarcao]\n[Fields.pChaveAcesso]");
    entradas.actImportarCTE();
    EXPECT_EQ(CriarDM<TnDMPowerParam>("TnArqDPImportarArqCTE")->Param("pChaveAcesso").AsString(), "42");
    EXPECT_TRUE(Recusa([&] { entradas.actImportarNFE(); }).contains("TnArqDPImportarArqNFE"));
    // An unknown name in a formula raises an error that quotes the formula ahead of the original
    // message.
    EXPECT_TRUE(Recusa([&] { entradas.ExecutarFormula("nada + 1"); }).contains("Fórmula: nada + 1\r\nMensagem Original: "));
    EXPECT_TRUE(Documentos::EhCFOPDevolucaoC113("120199"));
    EXPECT_FALSE(Documentos::EhCFOPDevolucaoC113("1200"));
}

TEST_F(Keying, OnlyTheFederalDistrictIsOfferedItsOwnModels)
{
    // Opens the module anew and passes a copy of the text, which the method changes in place. The
    // blanks are collapsed so that the comparison doesn't depend on layout.
    const auto filtro = [](QString texto) {
        Documentos::DoDepoisCriarFiltroCDMODELO(Abrir().Campo("CDMODELO"), texto);
        return texto.simplified();
    };
    EXPECT_TRUE(filtro("").startsWith("CODIGOMODELO <> '3'"));
    EXPECT_TRUE(filtro("1 = 1").startsWith("1 = 1 and CODIGOMODELO"));
    // State and town are written before the branch that refers to them. With the branch in DF the
    // filter comes back unchanged; before that, the model condition was appended with "and", or
    // stood alone when there was no filter.
    Executar("update or insert into ESTADO (SIGLAESTADO, NOMEESTADO) values ('DF', 'Distrito Federal')");
    Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values ('DF', 1, 'Brasília')");
    Executar("update ESTAB set SIGLAESTADO = 'DF', CODIGOMUNIC = 1 where CODIGOESTAB = 1");
    EXPECT_EQ(filtro("1 = 1"), "1 = 1");
}

TEST_F(Keying, AnImportSeesWhereItsRowsArePosted)
{
    // The flag is set before opening. CHAVEDESTINO is not in the query; the module supplies it,
    // built from the side and the key padded to ten digits.
    CriarDM<Documentos>("TnFisDMTesteSAI")->SetImportacao(true);
    EXPECT_EQ(Abrir("SAI").Campo("CHAVEDESTINO").AsString(), "MS0000000001");
}

TEST_F(Keying, TheCloudIsToldWhichDetailsThereAre)
{
    // Checks that the answer has its 15 switches whatever the document, then keeps the names of
    // those that are on. QJsonObject returns its keys sorted, which fixes the order in the
    // expected text.
    const auto ligados = [](bool entrada, int chave) {
        const QJsonObject detalhes = Documentos::VerificarHabilitarDetalhesCloud(entrada, chave);
        EXPECT_EQ(detalhes.size(), 15);
        QStringList nomes = detalhes.keys();
        nomes.removeIf([&](const QString &nome) { return !detalhes[nome].toBool(); });
        return nomes.join(' ');
    };
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAINSSRET", {1, 1102, "1"});
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAICMS, APURAFUNRURAL, APURAPISCOFINSOUTROS", {1, 3102, "1", "1", "1"});
    PorCFOP("ENT", 1, 1102, 1, 50);
    PorCFOP("ENT", 1, 3102, 1, 50);
    // Both entries become model 57, yet document 2, which has no lines, gets two switches. The
    // others of document 1 thus need its lines and the CFOP settings above.
    Executar("update LCTOFISENT set CDMODELO = '57'");
    EXPECT_EQ(ligados(true, 1), "conhecimento contabil funrural retencaoinss retencoescontprevservpres retidos spedc120");
    EXPECT_EQ(ligados(true, 2), "contabil retidos");
    EXPECT_EQ(ligados(false, 1), "contabil retidos spedc120");
}

// ---- lines under a header

TEST_F(Keying, ALineTakesDateAndBranchFromTheDocumentItNames)
{
    auto &linhas = Abrir<LinhasDaEntrada>("Linhas");
    IncluirLinha(linhas, 1, 1102, 40);
    IncluirLinha(linhas, 2, 1102, 60);
    // Without a key the line goes to document 2, the one used last, with its branch and date.
    IncluirLinha(linhas, 0, 1403, 5);
    EXPECT_EQ(Linhas("select CHAVELCTOFISENT, CODIGOESTAB, DATALCTOFIS, VALORIMPOSTO from LCTOFISENTCFOP order by 1"),
              "1,1,10/03/2024,0; 2,2,11/03/2024,0; 2,2,11/03/2024,0");
    // The sum covers the current document alone: 60 + 5 = 65, without the 40 of document 1.
    EXPECT_EQ(linhas.SugerirBaseCalcValorICMSprop("VALORCONTABILIMPOSTO"), 65);
    linhas.CarregarNF(0);
    EXPECT_EQ(linhas.cdsCFOP.RecordCount(), 2);
    EXPECT_EQ(linhas.PowerParam.Param("pValorContabil").AsString(), "60,00");
    EXPECT_EQ(linhas.PowerParam.Param("pDadosPessoa").AsString(), "Comercial Boreal 7 - SC");

    // Document 3 exists but lies one day past the selected period, while 9 does not exist at all;
    // the two cases have their own messages.
    Documento("ENT", 3, 10, Fim + 1);
    EXPECT_EQ(Recusa([&] { IncluirLinha(linhas, 9, 1102, 1); }), QString("Lançamento não encontrado!"));
    EXPECT_EQ(Recusa([&] { IncluirLinha(linhas, 3, 1102, 1); }),
              QString("Este lançamento encontra-se fora do período selecionado ou não existe!"));
    // Once the month is archived for this table, inserting, editing and deleting a line are
    // refused alike.
    Linha("ARQUIVOMORTO", "TABELA, COMPETENCIA", {"LCTOFISENT", Inicio});
    for (const auto &acao : std::initializer_list<std::function<void()>>{
             [&] { IncluirLinha(linhas, 1, 1556, 1); }, [&] { linhas.nClientDataSet.Edit(); }, [&] { linhas.nClientDataSet.Delete(); }})
        EXPECT_TRUE(Recusa(acao).contains("arquivo morto"));
}

TEST_F(Keying, ADocumentThatIsNotStoredYetIsHandedOver)
{
    auto &linhas = Abrir<LinhasDaEntrada>("Linhas");
    linhas.AcessoMenu = false;
    // Document 9 is not in the table, so key, date and kind can come from this text alone;
    // 12/03/2024 is Dia + 2.
    SetExternalVar("gDadosAdicionaisISS", "9;12/03/2024;7;88;NFS");
    linhas.nClientDataSet.Append();
    EXPECT_EQ(linhas.Campo("CHAVELCTOFISENT").AsInteger(), 9);
    EXPECT_EQ(linhas.Campo("DATALCTOFIS").AsDateTime(), Dia + 2);
    EXPECT_EQ(linhas.PowerParam.Param("pEspecieNF").AsString(), "NFS");
}

TEST_F(Keying, AProductIsRegisteredOnTheWay)
{
    Registrar<TnDMClientDataSet>(
        "TnZovDMProduto",
        "ChavePrimaria = 'CODIGOEMPRESA;CODIGOPRODUTO'\nVerificaSelecao = 'CodigoEmpresa'\n"
        "CommandText = 'select t_t.CODIGOEMPRESA, t_t.CODIGOPRODUTO from PRODUTO t_t'\nFields.CODIGOEMPRESA.Visible = false");
    // The line definition has no product field, so it is added before the module is opened.
    CriarDM<LinhasDaEntrada>("TnFisDMTesteLinhas")->nClientDataSet.AddField("CODIGOPRODUTO", ftInteger);
    auto &linhas = Abrir<LinhasDaEntrada>("Linhas");
    linhas.nClientDataSet.Append();
    NoModal pessoa;
    // The dialog is left without typing anything, and the field must stay null. The second time 31
    // is typed, and its key comes back into the line.
    linhas.actCadastrarProduto();
    EXPECT_TRUE(linhas.Campo("CODIGOPRODUTO").IsNull());
    pessoa.Acao = [](auto &) { Digitar("31"); };
    linhas.actCadastrarProduto();
    EXPECT_EQ(linhas.Campo("CODIGOPRODUTO").AsInteger(), 31);
}

TEST_F(Keying, OnlyAChangedLineStampsItsDocumentAndAFailureIsTold)
{
    auto &linhas = Abrir<LinhasDaEntrada>("Linhas");
    const QString carimbados = "select CHAVELCTOFISENT from LCTOFISENT where ORIGEMDADO = 2 and DATAHORALCTOFIS is not null";
    // Inserting a line leaves the document unstamped; changing it afterwards sets origin 2 and the
    // time.
    IncluirLinha(linhas, 1, 1102, 40);
    EXPECT_EQ(Linhas(carimbados), "");
    Alterar(linhas, "VALORIMPOSTO", 3);
    EXPECT_EQ(Linhas(carimbados), "1");

    EntrarSemDireitos({}, 77);
    // Asking for the right while the user row exists gets that check out of the way, so what fails
    // later is the stamping.
    EXPECT_TRUE(DireitoUsuario().Pode(TnAction{.Name = "DireitoLctoFis"}, ndAlterar)); // known, and then she is gone
    Executar("delete from USUARIO where CODIGOUSUARIO = 77");
    TnRespostas respostas;
    Alterar(linhas, "VALORIMPOSTO", 4);
    // The failed stamp is reported once, and the change to the line is stored all the same.
    EXPECT_EQ(respostas.Perguntas.filter("quem o alterou").size(), 1);
    EXPECT_EQ(Valor("select VALORIMPOSTO from LCTOFISENTCFOP"), 4);
}

TEST_F(Keying, FromItsDocumentTheFormRepeatsComputesAndClosesWhenTheLinesAddUp)
{
    // This line of another document must not count towards the total of document 1.
    PorCFOP("ENT", 2, 1102, 1, 60);
    auto &linhas = Abrir<LinhasDaEntrada>("Linhas");
    // The module is told its document and mode, and filtered, before the form is shown, because
    // the form starts from that state with a new row.
    linhas.AcessoMenu = false;
    linhas.ControleF12 = true;
    linhas.ChaveLctoFis = 1;
    linhas.FiltrarDados();
    linhas.CriarForm().FormInsercao = true;
    const auto form = Mostrar<nFisFMLctoFisDigCFOP_U::TnFisFMLctoFisDigCFOP>(linhas);
    bool fechou = false;
    form->AoFechar = [&] { fechou = true; };
    Digitar("1102");
    Digitar("40");
    // 999 is typed over the computed tax, and Ctrl+Return computes it again: 40 * 0.18 = 7.2 is
    // what gets stored.
    Letras("999");
    Tecla(Qt::Key_Return, Qt::ControlModifier);
    Tecla(Qt::Key_Return);
    Digitar("18");
    // One line of 40 doesn't reach the document's amount. With the second of 60 the lines add up,
    // and saving closes the form.
    EXPECT_FALSE(fechou);
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Digitar("1403");
    Digitar("60");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_TRUE(fechou);
    EXPECT_EQ(Linhas("select CODIGOCFOP, ALIQIMPOSTO, VALORIMPOSTO from LCTOFISENTCFOP where CHAVELCTOFISENT = 1 order by 1"),
              "1102,18,7.2; 1403,18,10.8");
}

TEST_F(Keying, ANewRowWithNothingTypedGoesWithoutAQuestion)
{
    auto &linhas = Abrir<LinhasDaEntrada>("Linhas");
    QDialog janela;
    // Adding the form to the layout makes it a child of the dialog. Declared after the dialog, it
    // is destroyed first and removes itself; the other way round it would be deleted twice.
    auto form = CriarFrm(linhas);
    (new QVBoxLayout(&janela))->addWidget(form.get());
    janela.show();
    janela.activateWindow();
    // Keystrokes reach the fields only in an active window.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&janela));
    TnRespostas respostas{"Cancelar"};
    form->Iniciar();
    // A value set by code is not typing, so the new row is dropped and the queued answer stays
    // unused.
    linhas.Campo("CODIGOCFOP") = 1102;
    EXPECT_TRUE(form->PodeFechar());
    form->Iniciar();
    Digitar("1");
    Digitar("1102");
    // Now something has been typed, so the question comes; Cancelar keeps the form open and the
    // row as it was.
    EXPECT_FALSE(form->PodeFechar());
    EXPECT_EQ(linhas.Campo("CODIGOCFOP").AsInteger(), 1102);
}

}
