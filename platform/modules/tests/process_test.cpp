/*
 * Drives parameter processes against a test database: how parameters take, keep and check their
 * values, how a run is undone, stopped or reported, and how grids, wizards and a change of day
 * behave. The processes are small structs registered together with a declaration in text, and the
 * fixture registers the main one anew for each test. They add or delete rows of TPIMOVEL, so
 * counting that table tells whether a run took hold. TnRespostas answers the dialogs in order and
 * records what was asked. The user, the selection and the program settings are global, and the
 * teardown sets them back.
 */
#include "nBancoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDMPowerParamGrid.h"
#include "nDMPowerParamWizard.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nViradaDoDia.h"
#include <QScopeGuard>
#include <QStandardPaths>

namespace {

// The quantity starts at 2 and may be 5 at most, and pDestino counts only while the quantity is 1.
// pSenha and pFalhar have no type, so they take text as well as numbers. Through pFalhar a test
// chooses how the run goes wrong: "1", "cancelar" or "perguntar".
const char *const Gerar = R"(
Caption = "Gerar Tipos de Imóvel"
[Fields.pCodigoEscrit]
Dicionario = "CODIGOESCRIT"
Visible = false
[Fields.pQuantidade]
Dicionario = "DICINTEIRO"
DisplayLabel = "Quantidade"
Required = true
DefaultExpression = "2"
MaxValue = 5
[Fields.pData]
Dicionario = "DICDATA"
[Fields.pCodigoTPImovel]
Dicionario = "CODIGOTPIMOVEL"
[Fields.pDestino]
Dicionario = "CODIGOTPIMOVEL"
LinkKeyFields = "pDestino"
LinkLookupKeyFields = "CODIGOTPIMOVEL"
ExpressaoEnabled = "pQuantidade = 1"
[Fields.pTipos]
Dicionario = "CODIGOTPIMOVEL"
LinkLookupMultiSelecao = true
[Fields.pSenha]
PasswordChar = "*"
[Fields.pFalhar]
Visible = false
)";

/// Adds rows, and fails after that when it is told to.
struct TnMobDPGerarTipos : TnDMPowerParam {
    // Added to 1, 2 and so on to make the codes, so that a later run doesn't meet the keys of an
    // earlier one: with 2 and a quantity of 2 it writes 3 and 4.
    int Primeiro = 0;
    // The names of the parameters whose changes reached the hook below, in the order in which they
    // came.
    QStringList Mudados;

    void DataModuleCreate() override
    {
        TnDMPowerParam::DataModuleCreate();
        Param("pData") = EncodeDate(2024, 12, 31);
    }
    void ValidarDado() override
    {
        // The base goes first and refuses an empty quantity or one above 5. What the declaration
        // leaves open, zero and less, is refused here, with the parameter's name so that the
        // caller knows where to go.
        TnDMPowerParam::ValidarDado();
        if (Param("pQuantidade").AsInteger() < 1)
            throw EnParam("pQuantidade", "Gere ao menos um tipo!");
    }
    void Executar() override
    {
        // The base checks the parameters. Nothing else here calls ValidarDado, so without this
        // call the inserts would run with unchecked values.
        TnDMPowerParam::Executar();
        Progresso().ConfigurarProgressoTotal(0, int(Param("pQuantidade").AsInteger()));
        for (int i = 1; i <= Param("pQuantidade").AsInteger(); ++i) {
            nDMConexao.ExecutarSQLDireto("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (?, 0, 'Casa')",
                                         {Primeiro + i});
            Msg(ntMsgConfirmacao, QString("Tipo %1").arg(Primeiro + i));
            // Stopping comes after the insert, so there is a written row that has to be taken
            // back.
            if (Param("pFalhar").AsString() == "cancelar")
                Progresso().Cancelar();
            Progresso().IncProgressoTotal();
        }
        // "1" counts as true, while the words "cancelar" and "perguntar" don't, so those two pass
        // this line. The error comes after the last insert, when there is most to undo.
        if (Param("pFalhar").AsBoolean())
            throw Exception("Faltou papel!");
        // The last argument is the answer taken when nobody can be asked, here "Não". That is why
        // a run under the jobs executor gets to the second message.
        if (Param("pFalhar").AsString() == "perguntar" && nMessageDlg("Continuar?", mtConfirmation, {"Sim", "Não"}, 1) == 1)
            Msg(ntMsgAviso, "Parou aqui.");
    }
    void npqPowerParamParamChange(TnpqParamItem item) override
    {
        Mudados << item.Alias();
        // With two arguments EdEnabledField sets the state, with one it only reads it. The list of
        // types is open from a quantity of 2 on.
        if (Trata(&item.Campo, "pQuantidade"))
            EdEnabledField("pTipos", item.AsInteger() > 1);
    }
};

// Prepares the dictionary, the lookup class and the process, and takes them away again. Each test
// gets a process of its own from Novo, so values set in one don't show in another.
class Processo : public BancoDeTeste {
protected:
    void SetUp() override
    {
        // Sends QStandardPaths to its test locations before anything asks for a path, so that
        // files placed through it stay apart from those of the person who runs the tests.
        QStandardPaths::setTestModeEnabled(true);
        BancoDeTeste::SetUp();
        Dicionario().Carregar("teste", R"(
            [DICINTEIRO]
            Tipo = "TnIntegerField"
            [DICDATA]
            Tipo = "TnDateField"
            [CODIGOESCRIT]
            Tipo = "TnIntegerField"
            [CODIGOTPIMOVEL]
            Tipo = "TnIntegerField"
            LinkKeyFields = "CODIGOTPIMOVEL"
            LinkLookupDataSetNome = "realtymenuDCTPIMOVEL")");
        // No factory is given, as this class serves only to look codes up by its query.
        nRegisterClass(
            {"TnMobDCTPIMOVEL", TnDeclaracao::Ler("TnMobDCTPIMOVEL", "CommandText = 'select t_t.CODIGOTPIMOVEL from TPIMOVEL t_t'"), {}});
        nRegisterClass({"TnMobDPGerarTipos", TnDeclaracao::Ler("TnMobDPGerarTipos", Gerar), FabricarDM<TnMobDPGerarTipos>});
        // Values kept by an earlier test would come back with the first form and change what is
        // expected here.
        Novo()->LimparParamsINI();
    }
    void TearDown() override
    {
        // The modules go first, while their classes, the dictionary and the database are still
        // there.
        DestruirTodosDM();
        nUnRegisterClass("TnMobDPGerarTipos");
        nUnRegisterClass("TnMobDCTPIMOVEL");
        Dicionario().Retirar("teste");
        Selecao().LimparSelecao();
        // Takes back ExecutorJobs, which would silence the dialogs of the tests that follow.
        Programa() = {};
        nDMConexao.CodigoUsuario = 0;
        BancoDeTeste::TearDown();
    }
    static TnDMPtr<TnMobDPGerarTipos> Novo() { return CriarDMNovo<TnMobDPGerarTipos>("TnMobDPGerarTipos"); }
    static int64_t Tipos() { return Valor("select count(*) from TPIMOVEL").AsInteger(); }
};

}

TEST_F(Processo, ParametersTakeWhatCallersHandOn)
{
    // The office has to be chosen before the process is made, because pCodigoEscrit takes its
    // first value from the selection then.
    Selecao().SetParam("CodigoEscrit", 7);
    const auto gerar = Novo();
    EXPECT_EQ(gerar->GetParams(1).Alias(), "pQuantidade") << "in the order of the file";
    EXPECT_EQ(gerar->Param("PCODIGOESCRIT").AsInteger(), 7) << "the chosen office";
    EXPECT_EQ(gerar->Param("pQuantidade").AsString(), "2");
    // The argument is what an empty parameter gives instead of a number.
    EXPECT_EQ(gerar->Param("pSenha").AsInteger(-1), -1);

    gerar->Param("pData") = "01/02/2024";
    EXPECT_EQ(gerar->Param("pData").AsDate(), EncodeDate(2024, 2, 1));
    EXPECT_EQ(gerar->Param("pData").AsString(), "01/02/2024");
    // A zero given as text empties the date; it isn't read as a day.
    gerar->Param("pData") = "0";
    EXPECT_TRUE(gerar->Param("pData").AsDate().Vazia());
    gerar->Param("pTipos") = "1;3..5";
    EXPECT_EQ(gerar->Param("pTipos").AsString(), "1;3..5") << "several codes, though one is a number";
    // Handing one parameter to another passes the whole list of codes on, not the first number in
    // it.
    gerar->Param("pSenha") = gerar->Param("pTipos");
    EXPECT_EQ(gerar->Param("pSenha").AsString(), "1;3..5");
    EXPECT_THROW(gerar->Param("pQuantidade") = "duas", EnParam);
    EXPECT_THROW(gerar->Param("pOutra"), Exception);
    // Param throws for an unknown name, while ParamUnCheck gives something that tests false, for
    // callers who only want to know whether it is there.
    EXPECT_FALSE(gerar->ParamUnCheck("pOutra"));

    // The office changes while the process is open.
    Selecao().SetParam("CodigoEscrit", 8);
    // The parameter follows the selection, from 7 to 8, as long as nobody has set it. Once a
    // caller has put 3 in, the same call leaves it alone.
    gerar->AtualizarParametro("CODIGOESCRIT");
    EXPECT_EQ(gerar->Param("pCodigoEscrit").AsInteger(), 8);
    gerar->Param("pCodigoEscrit") = 3;
    gerar->AtualizarParametro("CODIGOESCRIT");
    EXPECT_EQ(gerar->Param("pCodigoEscrit").AsInteger(), 3) << "the caller's own office stays";
}

TEST_F(Processo, ARunIsCheckedAndAllOrNothing)
{
    const auto gerar = Novo();
    // Turns a run into one text that can be compared: the parameter's name when a value was
    // refused, the message for another error, and nothing when it went through. EnParam is caught
    // first so that the name wins over the message.
    const auto recusa = [&]() -> QString {
        try {
            gerar->Executar();
            return "";
        } catch (const EnParam &erro) {
            return erro.Campo;
        } catch (const Exception &erro) {
            return erro.Message();
        }
    };
    gerar->Param("pQuantidade") = Variant();
    EXPECT_EQ(recusa(), "pQuantidade");
    gerar->Param("pQuantidade") = 6;
    EXPECT_EQ(recusa(), "pQuantidade");
    gerar->Param("pQuantidade") = 0;
    EXPECT_EQ(recusa(), "pQuantidade") << "the rule of the process itself";
    gerar->Param("pQuantidade") = 2;
    gerar->Param("pCodigoTPImovel") = 77;
    EXPECT_EQ(recusa(), "pCodigoTPImovel") << "no such type";
    gerar->Param("pCodigoTPImovel") = Variant();

    // The run writes types 1 and 2 and then throws. As it has a transaction of its own, none
    // stays, but both messages do.
    gerar->Param("pFalhar") = "1";
    EXPECT_EQ(recusa(), "Faltou papel!");
    EXPECT_EQ(Tipos(), 0);
    EXPECT_EQ(gerar->Mensagens.Quantidade(ntMsgConfirmacao), 2) << "what was said before the error can be read";
    // Without the transaction around the run, each insert stands by itself, so 1 and 2 are still
    // there after the same error. The next run therefore has to begin at 3.
    gerar->NaoCriarTrans = true;
    EXPECT_EQ(recusa(), "Faltou papel!");
    EXPECT_EQ(Tipos(), 2) << "it looks after its own transactions";

    gerar->NaoCriarTrans = false;
    gerar->Param("pFalhar") = "0";
    gerar->Primeiro = 2;
    EXPECT_EQ(recusa(), "");
    EXPECT_EQ(gerar->Mensagens.Texto(), "Tipo 3\nTipo 4\n") << "the messages of the last run only";
    gerar->Param("pCodigoTPImovel") = 3;
    gerar->Primeiro = 4;
    EXPECT_EQ(recusa(), "") << "this type exists by now";

    // Inside another piece of work, a run that fails takes back its own part only.
    nDMConexao.StartTransaction();
    // Row 50 belongs to the outer transaction. The run inside it writes 7 and 8 and fails, which
    // may undo these two but neither row 50 nor the outer transaction itself.
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (50, 0, 'Sala')");
    gerar->Primeiro = 6;
    gerar->Param("pFalhar") = "1";
    EXPECT_EQ(recusa(), "Faltou papel!");
    nDMConexao.Commit();
    // Types 1 to 6 from the runs before, and 50.
    EXPECT_EQ(Tipos(), 7);
}

TEST_F(Processo, AWrongCodeHoldsNobodyBackWhereItNoLongerCounts)
{
    const auto gerar = Novo();
    gerar->Param("pQuantidade") = 1;
    gerar->Param("pDestino") = 99;
    EXPECT_THROW(gerar->ValidarDado(), EnParam);
    gerar->Param("pQuantidade") = 2;
    // With a quantity of 2 the expression of pDestino is false. The check then empties the wrong
    // code instead of refusing it, so it can't be used by the run either.
    gerar->ValidarDado();
    EXPECT_TRUE(gerar->Param("pDestino").Campo.IsNull());
}

TEST_F(Processo, AStoppedRunWritesNothingAndTheNextOneIsFree)
{
    const auto gerar = Novo();
    gerar->Param("pFalhar") = "cancelar";
    EXPECT_THROW(gerar->Executar(), EAbort);
    EXPECT_TRUE(gerar->Cancelado());
    EXPECT_EQ(Tipos(), 0);

    // The hook decides whether stopping is meant. "Não" is answer 1, so it gives false and the run
    // goes on. The question comes once for each of the two types, as pFalhar still says
    // "cancelar".
    gerar->Progresso().OnCancelar = [] { return nMessageDlg("Parar?", mtConfirmation, {"Sim", "Não"}) == 0; };
    TnRespostas respostas{"Não", "Não"};
    // The stop of the first run mustn't hold for this one: both rows are written.
    gerar->Executar();
    EXPECT_EQ(Tipos(), 2);
    EXPECT_EQ(respostas.Perguntas, QStringList({"Parar?", "Parar?"}));
}

TEST_F(Processo, ValuesAreKeptForThePersonWhoTypedThem)
{
    TnRespostas respostas;
    InsertRegistro("USUARIO", "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO", {1, "ANA", "Ana", "x"});
    nDMConexao.CodigoUsuario = 1;
    {
        const auto gerar = Novo();
        // Values are kept and brought back for a process with a form. One without it, as made by
        // other code, starts from the declaration, which is checked further down.
        gerar->CriarForm();
        gerar->Param("pQuantidade") = 1;
        gerar->Param("pData") = EncodeDate(2025, 1, 2);
        gerar->Param("pSenha") = "segredo";
        EXPECT_TRUE(gerar->ExecutarPeloUsuario());
        EXPECT_EQ(respostas.Perguntas, QStringList("Tipo 1")) << "no list shows the messages";
    }
    // Opens the process as a person would and gives quantity, date and password in one text. What
    // is passed in runs before the form is made, so it stands for a caller who prepares the
    // process.
    const auto valores = [](const std::function<void(TnMobDPGerarTipos &)> &antes = {}) {
        const auto gerar = Novo();
        if (antes)
            antes(*gerar);
        gerar->CriarForm();
        return gerar->Param("pQuantidade").AsString() + u' ' + gerar->Param("pData").AsString() + u' ' + gerar->Param("pSenha").AsString();
    };
    // The quantity and the date come back from the run above. The end is blank because a password
    // isn't kept.
    EXPECT_EQ(valores(), "1 02/01/2025 ");
    {
        const auto gerar = Novo();
        gerar->CriarForm();
        EXPECT_TRUE(gerar->Campo("pTipos").IsNull()) << "a blank list of codes";
    }
    // Only what the caller set wins over the kept value; the date beside it still comes from the
    // last run.
    EXPECT_EQ(valores([](auto &gerar) { gerar.Param("pQuantidade") = 2; }), "2 02/01/2025 ") << "what a caller sets stays";
    // The flag stops the reading as well: both values are the first ones, though others are kept
    // for this user.
    EXPECT_EQ(valores([](auto &gerar) { gerar.NaoGravarIniParams = true; }), "2 31/12/2024 ");
    EXPECT_EQ(Novo()->Param("pQuantidade").AsInteger(), 2) << "other code begins with the first values";
    nDMConexao.CodigoUsuario = 2;
    EXPECT_EQ(valores(), "2 31/12/2024 ");
    nDMConexao.CodigoUsuario = 1;
    // Clearing reaches beyond this process: the next one, which is made without it, finds nothing
    // either.
    EXPECT_EQ(valores([](auto &gerar) { gerar.LimparParamsINI(); }), "2 31/12/2024 ");
    EXPECT_EQ(valores(), "2 31/12/2024 ");
}

TEST_F(Processo, ItsRulesFollowTheParameters)
{
    const auto gerar = Novo();
    gerar->CriarForm();
    // Making the form reports the first values as changes, so the rules in the hook hold before
    // anybody types.
    EXPECT_TRUE(gerar->Mudados.contains("pQuantidade")) << "the first values count too";
    EXPECT_TRUE(gerar->EdEnabledField("pTipos"));
    gerar->Param("pQuantidade") = 1;
    EXPECT_FALSE(gerar->EdEnabledField("pTipos"));
    EXPECT_FALSE(gerar->ExecutaAoAbrir());

    // A set without a process: a dialog's questions, added one by one.
    TnpqPowerParam params;
    params.AddParam("pData", {{"Dicionario", "DICDATA"}, {"DisplayLabel", "Data Histórico"}, {"Required", true}});
    params.Param("pData") = EncodeDate(2024, 5, 6);
    params.AddParam("pTexto").Campo.Required = true;
    EXPECT_EQ(params.Param("pData").AsString(), "06/05/2024");
    // A misspelt property is refused when the parameter is added, not ignored until somebody
    // misses its effect.
    EXPECT_THROW(params.AddParam("pRuim", {{"Requierd", true}}), Exception);
    // The date is filled, so it is pTexto, made required after it was added, that is refused.
    EXPECT_THROW(params.ValidarDado(), EnParam);
    params.Param("pTexto") = "x";
    params.ValidarDado();
}

TEST_F(Processo, TheJobsExecutorIsNeverAsked)
{
    TnRespostas respostas;
    Programa().ExecutorJobs = true;
    const auto gerar = Novo();
    gerar->Param("pFalhar") = "perguntar";
    gerar->Executar();
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    // The text of the question goes among the messages, so the log of the job shows what was
    // answered by default.
    EXPECT_TRUE(gerar->Mensagens.Texto().endsWith("Continuar?\nParou aqui.\n")) << gerar->Mensagens.Texto().toStdString();
}

namespace {

/// Lists the types in a grid where they can be marked and written off.
struct TnMobDPBaixarTipos : TnDMPowerParamTab {
    void DataModuleCreate() override
    {
        TnDMPowerParamTab::DataModuleCreate();
        ActionGravar = ActionCancelar = true;
        MsgExibir = true;
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamTab::DepoisConfigurar(form);
        CriarTab("Tipos");
        AddFieldLookup(nClientDataSet);
        // Filling the list posts rows too, but with the controls disabled, and that is no change.
        // A row posted while they are enabled was edited by somebody and has to be saved.
        nClientDataSet.AfterPost = [this](auto &) { SetTemAlteracao(!nClientDataSet.ControlsDisabled()); };
    }
    void Executar() override
    {
        TnDMPowerParamTab::Executar();
        nClientDataSet.DisableControls();
        nClientDataSet.EmptyDataSet();
        const auto tipos = nDMConexao.ExecuteQuery("select CODIGOTPIMOVEL from TPIMOVEL order by 1");
        for (; !tipos->Eof(); tipos->Next())
            nClientDataSet.AppendRecord({tipos->Fields(0).AsVariant(), 0});
        nClientDataSet.EnableControls();
        // Set after the filling, since the list now shows what is in the table and whatever was
        // marked before is gone.
        SetTemAlteracao(false);
    }
    void actGravarExecute() override
    {
        TnDMPowerParamTab::actGravarExecute();
        // The marked types are deleted from the table only. Listing again at the end takes them
        // out of the grid and clears the sign that something is unsaved.
        nClientDataSet.ForEach([this] {
            if (nClientDataSet["Marcado"].AsBoolean())
                nDMConexao.ExecutarSQLDireto("delete from TPIMOVEL where CODIGOTPIMOVEL = ?",
                                             {nClientDataSet["CODIGOTPIMOVEL"].AsVariant()});
        });
        Msg(ntMsgConfirmacao, "Tipos baixados!");
        Executar();
    }
};

}

TEST_F(Processo, AGridIsFilledEditedAndSaved)
{
    nRegisterClass({"TnMobDPBaixarTipos", TnDeclaracao::Ler("TnMobDPBaixarTipos", R"(
        Caption = "Baixar Tipos"
        [Grid.CODIGOTPIMOVEL]
        Dicionario = "CODIGOTPIMOVEL"
        LinkLookupResultField = "DSTPIMOVEL"
        [Grid.Marcado]
        Tipo = "TnSmallIntField"
        Visible = false)"),
                    FabricarDM<TnMobDPBaixarTipos>});
    // The fixture's lookup class has no description column, and the grid wants DSTPIMOVEL. A name
    // that is taken can't be registered again, so the old class leaves first.
    nUnRegisterClass("TnMobDCTPIMOVEL");
    nRegisterClass({"TnMobDCTPIMOVEL",
                    TnDeclaracao::Ler("TnMobDCTPIMOVEL", "CommandText = 'select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL from TPIMOVEL t_t'"),
                    {}});
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 0, 'Casa')");
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (2, 0, 'Sala')");

    const auto baixar = CriarDMNovo<TnMobDPBaixarTipos>("TnMobDPBaixarTipos");
    baixar->CriarForm();
    ASSERT_EQ(baixar->Abas().size(), 1u);
    EXPECT_EQ(baixar->Abas()[0]->Grade->DataSet, &baixar->nClientDataSet);
    baixar->ExecutarPeloUsuario();
    TnClientDataSet &tipos = baixar->nClientDataSet;
    ASSERT_TRUE(tipos.Locate("CODIGOTPIMOVEL", 2));
    EXPECT_EQ(tipos["DSTPIMOVEL"].AsString(), "Sala") << "the description beside the code";
    EXPECT_EQ(tipos["DSTPIMOVEL"].Caption(), "Descrição " + tipos["CODIGOTPIMOVEL"].Caption()) << "each column says what it is";
    tipos.Edit();
    tipos["Marcado"] = 1;
    tipos.Post();
    EXPECT_TRUE(baixar->TemAlteracao());
    // Saving deletes type 2 and lists again, so one row is left in the table and in the grid.
    baixar->GravarPeloUsuario();
    EXPECT_EQ(Tipos(), 1);
    EXPECT_EQ(tipos.RecordCount(), 1);
    EXPECT_FALSE(baixar->TemAlteracao());
    EXPECT_EQ(baixar->Mensagens.Texto(), "Tipos baixados!\n") << "reading again after the save doesn't wipe it";
    nUnRegisterClass("TnMobDPBaixarTipos");
}

namespace {

// Kept values are turned off, as a date from an earlier run would hide the one that the process
// sets itself.
const char *const Receber = R"(
Caption = "Receber"
NaoGravarIniParams = true
[Fields.pData]
Dicionario = "DICDATA"
[Grid.DATA]
Dicionario = "DICDATA"
[Grid.Marcado]
Tipo = "TnSmallIntField"
)";

/// Lists rents as they are on a day, and books the marked ones on it.
struct TnLocDPReceber : TnDMPowerParamTab {
    // One entry for each save: the day of the row, a slash, and the day of the parameter. If the
    // two differ, rows of one day were booked on another.
    QStringList Gravados;

    void DataModuleCreate() override
    {
        TnDMPowerParamTab::DataModuleCreate();
        ActionGravar = true;
        Param("pData") = PegarDataServidor(true);
        nClientDataSet.AfterPost = [this](auto &) { SetTemAlteracao(!nClientDataSet.ControlsDisabled()); };
    }
    void npqPowerParamParamChange(TnpqParamItem) override
    {
        // The rows hold for the old parameters only, so they go with any change, and the marks on
        // them go too.
        nClientDataSet.EmptyDataSet();
        SetTemAlteracao(false);
    }
    bool ListaSegueParametros() const override { return true; }
    // Listing again throws the marks away just as leaving does, so both ask the same question.
    QString PerguntaAoListar() const override { return PerguntaAoSair(); }
    void Executar() override
    {
        TnDMPowerParamTab::Executar();
        nClientDataSet.DisableControls();
        nClientDataSet.EmptyDataSet();
        nClientDataSet.AppendRecord({Param("pData").AsDate(), 0});
        nClientDataSet.EnableControls();
        SetTemAlteracao(false);
    }
    void actGravarExecute() override
    {
        Gravados << nClientDataSet["DATA"].AsString() + u'/' + Param("pData").AsString();
        SetTemAlteracao(false);
    }
    // Does what a person does in the grid. The post happens with the controls enabled, so it
    // counts as unsaved work.
    void Marcar()
    {
        nClientDataSet.Edit();
        nClientDataSet["Marcado"] = 1;
        nClientDataSet.Post();
    }
};

}

TEST_F(Processo, AWindowLeftOpenOvernightFollowsTheDay)
{
    nRegisterClass({"TnLocDPReceber", TnDeclaracao::Ler("TnLocDPReceber", Receber), FabricarDM<TnLocDPReceber>});
    // Runs even when an ASSERT leaves the test early. The modules are declared after it, so they
    // are gone before their class is.
    const auto fim = qScopeGuard([] { nUnRegisterClass("TnLocDPReceber"); });
    TnViradaDoDia noite;
    const QString ontem = FormatDateTime("dd/mm/yyyy", PegarDataServidor(true));
    const auto abrir = [] {
        auto receber = CriarDMNovo<TnLocDPReceber>("TnLocDPReceber");
        receber->CriarForm();
        receber->ExecutarPeloUsuario();
        receber->Marcar();
        return receber;
    };
    const auto aceita = abrir(), recusa = abrir(), digitada = abrir();
    // The same day as before, but set from outside after the process was made, which counts as
    // typed. The change empties the list, so it has to be listed and marked again.
    digitada->Param("pData") = ontem;
    digitada->ExecutarPeloUsuario();
    digitada->Marcar();
    // From here on the server's day is the next one, while the three windows still show yesterday.
    noite.Virar();
    const QString hoje = FormatDateTime("dd/mm/yyyy", PegarDataServidor(true));
    ASSERT_NE(ontem, hoje);

    TnRespostas respostas{"Sim", "Não"};
    // With "Sim" the process moves to the new day and lists again. The marks were on yesterday's
    // rows, so nothing is booked until somebody marks again.
    aceita->GravarPeloUsuario();
    ASSERT_EQ(respostas.Perguntas.size(), 1);
    EXPECT_TRUE(respostas.Perguntas[0].contains(ontem) && respostas.Perguntas[0].contains("marcas"))
        << respostas.Perguntas[0].toStdString();
    EXPECT_TRUE(aceita->Gravados.isEmpty()) << "the rows are others now";
    EXPECT_EQ(aceita->nClientDataSet["DATA"].AsString(), hoje);
    aceita->Marcar();
    aceita->GravarPeloUsuario();
    EXPECT_EQ(aceita->Gravados.join(u' '), hoje + u'/' + hoje);

    // After "Não" yesterday's rows are booked on yesterday, by both saves, and only the first one
    // asks.
    recusa->GravarPeloUsuario();
    recusa->GravarPeloUsuario();
    EXPECT_EQ(recusa->Gravados.join(u' '), QStringList(2, ontem + u'/' + ontem).join(u' ')) << "asked once, and it stays so";
    digitada->GravarPeloUsuario();
    EXPECT_EQ(digitada->Gravados.join(u' '), ontem + u'/' + ontem) << "who typed the day means it";
    EXPECT_EQ(respostas.Perguntas.size(), 2);
}

TEST_F(Processo, ListingAgainAsksForWhatWasMarked)
{
    nRegisterClass({"TnLocDPReceber", TnDeclaracao::Ler("TnLocDPReceber", Receber), FabricarDM<TnLocDPReceber>});
    const auto fim = qScopeGuard([] { nUnRegisterClass("TnLocDPReceber"); });
    const auto receber = CriarDMNovo<TnLocDPReceber>("TnLocDPReceber");
    receber->CriarForm();
    // "Enter" takes the default answer, which leaves the marks and doesn't list. "Sim" saves and
    // then lists, and "Não" lists without saving. The listings before the first mark use none of
    // these answers.
    TnRespostas respostas{"Enter", "Sim", "Não"};
    EXPECT_TRUE(receber->ExecutarPeloUsuario());
    EXPECT_TRUE(receber->ExecutarPeloUsuario()) << "nothing is lost";
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    const auto marcada = [&] { return receber->nClientDataSet["Marcado"].AsBoolean(); };
    receber->Marcar();
    EXPECT_FALSE(receber->ExecutarPeloUsuario());
    EXPECT_TRUE(marcada());
    EXPECT_TRUE(receber->ExecutarPeloUsuario());
    EXPECT_EQ(receber->Gravados.size(), 1);
    EXPECT_FALSE(marcada());
    receber->Marcar();
    EXPECT_TRUE(receber->ExecutarPeloUsuario());
    EXPECT_EQ(receber->Gravados.size(), 1);
    EXPECT_FALSE(marcada());
}

namespace {

// A step that gives the wizard a routine to run when it is left. The routine checks the parameters
// before it hands the name on, so an empty one keeps the wizard where it is.
struct TnMobDPPasso : TnDMPowerParam, IWizardItem {
    void SetControl(IWizardControl &controle) override
    {
        controle.RegistrarSalvar([this, &controle] {
            ValidarDado();
            controle.Valores["nome"] = Param("pNome").AsString();
        });
    }
};
struct TnMobDPWizard : TnDMPowerParamWizard {
    void CriarListaDM() override
    {
        // The middle class isn't registered anywhere. The wizard has to drop it and keep the order
        // of the other two.
        AddDP("TnMobDPPasso", "Nome");
        AddDP("TnMobDPNaoExiste", "Nada");
        AddDP("TnMobDPGerarTipos", "Gerar");
    }
};

}

TEST_F(Processo, AWizardGoesOnWhenItsStepIsSaved)
{
    nRegisterClass({"TnMobDPPasso", TnDeclaracao::Ler("TnMobDPPasso", "[Fields.pNome]\nRequired = true"), FabricarDM<TnMobDPPasso>});
    nRegisterClass({"TnMobDPWizard", {}, FabricarDM<TnMobDPWizard>});
    {
        const auto wizard = CriarDMNovo<TnMobDPWizard>("TnMobDPWizard");
        ASSERT_EQ(wizard->Passos().size(), 2u) << "a step that isn't there is left out";
        EXPECT_THROW(wizard->Avancar(), EnParam);
        EXPECT_EQ(wizard->Passo().Caption, "Nome");
        wizard->Passo().Processo->Param("pNome") = "Ana";
        EXPECT_TRUE(wizard->Avancar());
        EXPECT_EQ(wizard->Passo().Caption, "Gerar");
        EXPECT_EQ(wizard->Valores["nome"], "Ana");
        // False tells that there is no step after this one; going back is still possible.
        EXPECT_FALSE(wizard->Avancar());
        EXPECT_TRUE(wizard->Voltar());
    }
    nUnRegisterClass("TnMobDPWizard");
    nUnRegisterClass("TnMobDPPasso");
}

TEST_F(Processo, ACodeGivenToANewRowIsNotReplacedByAnother)
{
    nRegisterClass({"TnMobDMTPIMOVEL",
                    TnDeclaracao::Ler("TnMobDMTPIMOVEL", R"(
        ChavePrimaria = "CODIGOTPIMOVEL"
        CommandText = "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL, t_t.TIPOIMOVEL from TPIMOVEL t_t"
        [Fields.CODIGOTPIMOVEL]
        AutoIncrementar = true)"),
                    {}});
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 0, 'Casa')");
    {
        const auto tipos = CriarDMNovo<TnDMClientDataSet>("TnMobDMTPIMOVEL");
        tipos->nClientDataSetOpen();
        TnClientDataSet &cds = tipos->nClientDataSet;
        cds.Append();
        EXPECT_EQ(cds["CODIGOTPIMOVEL"].AsInteger(), 2);
        // The number that was offered, 2, may be replaced when it is taken, but this one was
        // typed. It has to be refused when somebody else has it, not changed behind the person's
        // back.
        cds["CODIGOTPIMOVEL"] = 1;
        cds["DSTPIMOVEL"] = "Sala";
        cds["TIPOIMOVEL"] = 2;
        EXPECT_ANY_THROW(cds.Post()) << "another row has it";
        EXPECT_EQ(Tipos(), 1);
        // The refused row is still being edited, so another code is enough to post it.
        cds["CODIGOTPIMOVEL"] = 7;
        cds.Post();
        EXPECT_EQ(Valor("select DSTPIMOVEL from TPIMOVEL where CODIGOTPIMOVEL = 7"), Variant("Sala"));
    }
    nUnRegisterClass("TnMobDMTPIMOVEL");
}

TEST_F(Processo, NoTransactionOfALongRunStaysOpenWhileSomebodyIsAsked)
{
    TnRespostas respostas{"Sim"};
    TnTransacoesJuntas juntas;
    juntas.Proxima();
    ASSERT_TRUE(nDMConexao.InTransaction());
    // The transaction is closed before the question appears. Otherwise it would stay open for as
    // long as the person thinks about the answer.
    nMessageDlg("Continuar?", mtConfirmation, {"Sim", "Não"});
    EXPECT_FALSE(nDMConexao.InTransaction());
}
