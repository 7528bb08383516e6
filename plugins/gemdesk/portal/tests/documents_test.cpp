/*
 * Drives the integration window by keyboard and compares what reaches the database, what the
 * portal is told and what the summary still lists. The registries are small test modules over
 * TESTEFUNC and TESTEDEP, registered anew for each test. Receber queues the portal's answers,
 * fetches and opens the first category; Salvar confirms the closing question and saves. Answers
 * are used up in order, and Pedido(n) counts the requests from 0, normally the fetch, so one
 * request more or less shifts everything behind it.
 */
#include "nCadastroVyk.h"
#include "nDBGrid.h"
#include "nPortalDeTeste.h"

namespace {

// The tests lean on three of these settings: the contract numbers itself, the name is required,
// and the picture field makes the process fetch a file.
constexpr const char *Funcionarios = R"(
Caption = "Funcionários"
ChavePrimaria = "CODIGOEMPRESA;CODIGOFUNCCONTR"
VerificaSelecao = "CODIGOEMPRESA"
CommandText = "select t_t.* from TESTEFUNC t_t order by 1, 2"
Menus = [{Category = '01 Cadastros\02 Folha', Caption = "Funcionários", Modulo = "*"}]
Fields.CODIGOFUNCCONTR = {DisplayLabel = "Contrato", AutoIncrementar = true}
Fields.NOME = {DisplayLabel = "Nome", Required = true}
Fields.SALARIO = {DisplayLabel = "Salário"}
Fields.FOTO = {TipoControle = "ntcImage"}
)",
                     *Dependentes = R"(
Caption = "Dependentes"
ChavePrimaria = "CODIGOEMPRESA;CODIGOFUNCCONTR;NOME"
CommandText = "select t_t.* from TESTEDEP t_t"
Menus = [{Category = "Cadastros", Caption = "Dependentes", Modulo = "*"}]
Fields.CODIGOFUNCCONTR = {LinkKeyFields = "CODIGOEMPRESA;CODIGOFUNCCONTR"}
)";

struct TnFuncionarios : TnDMClientDataSet, IBuscaContrato {
    // Takes what follows the last "=" as the contract, in company 1: a key ending in "=8" looks
    // for contract 8.
    bool BuscarContrato(const QString &chave, bool) override { return BuscarRegistro({1, chave.section(u'=', -1).toInt()}); }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // Only shows a message and throws nothing. The integration has to treat that as a refusal
        // as well, with the message as the row's error.
        if (Campo("NOME").AsString() == "?")
            nShowMessage("Quem?");
    }
};

/// Takes each record aside and gives the post up, as the payroll's admission does.
struct TnAdmissao : TnDMClientDataSet, ICadastroVyk, IIntegracaoCampo {
    // Runs for values that come from a document, not for typed ones, which lets a test tell them
    // apart: "Ana" arrives as "ANA", a typed "Rui" stays.
    void DepoisIntegrar(TField &campo) override { campo = campo.AsString().toUpper(); }
    void nClientDataSetBeforePost() override
    {
        if (Campo("NOME").IsNull())
            throw Exception("Falta o nome.");
        nomes << Campo("NOME").AsString();
        // The record never reaches the table this way. The name is put aside, the edit dropped,
        // and Abort ends the post with a silent exception that the process must take for success.
        nClientDataSet.Cancel();
        Abort();
    }
    void GravarPendentes() override
    {
        // The list is emptied before the inserts, so a second call writes nothing twice. The
        // contract is the row count plus one: 2 for the first name, as "Velho" already has 1.
        for (const QString &nome : std::exchange(nomes, {}))
            InsertRegistro("TESTEFUNC", "CODIGOEMPRESA, CODIGOFUNCCONTR, NOME", {1, PegarQtdRegistro("TESTEFUNC") + 1, nome});
    }
    void DescartarPendentes() override { nomes.clear(); }
    QStringList nomes;
};

class Documents : public PortalDeTeste {
protected:
    void SetUp() override
    {
        PortalDeTeste::SetUp();
        // The check on the salary, like the one on the dependant's name below, gives the tests a
        // record that passes the form and is refused only by the database.
        Executar("create table TESTEFUNC (CODIGOEMPRESA integer not null, CODIGOFUNCCONTR integer not null, NOME varchar(40), "
                 "SALARIO numeric(12,2) check (SALARIO < 9000), FOTO blob, primary key (CODIGOEMPRESA, CODIGOFUNCCONTR))");
        Executar("create table TESTEDEP (CODIGOEMPRESA integer not null, CODIGOFUNCCONTR integer not null, NOME varchar(40) not null "
                 "check (NOME <> 'X'), primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, NOME))");
        Executar("insert into TESTEFUNC values (1, 1, 'Velho', 1000, null)");
        Registrar<TnFuncionarios>("TnFpaDMTeste", Funcionarios);
        Registrar<TnDMClientDataSet>("TnFpaDMTesteDep", Dependentes);
        // Without the required flag a missing name gets as far as the module's own exception.
        Registrar<TnAdmissao>("TnFpaDMFuncionarioINS", QByteArray(Funcionarios).replace(", Required = true", "").constData());
        Registrar<TnDMClientDataSet>("TnFpaDMEventoVariavelVYK", Funcionarios);
        // Turning the link setting into a mere hint leaves the contract field with no declared tie
        // to the employee.
        Registrar<TnDMClientDataSet>("TnFpaDMDependente", QByteArray(Dependentes).replace("LinkKeyFields", "Hint").constData());
        CriarActions(MenuActions(), {}, {npmnZov});
    }
    void TearDown() override
    {
        // The window goes before the module that it shows, and both before their classes are
        // unregistered.
        form.reset();
        modulo.reset();
        for (const char *classe :
             {"TnFpaDMTeste", "TnFpaDMTesteDep", "TnFpaDMFuncionarioINS", "TnFpaDMEventoVariavelVYK", "TnFpaDMDependente"})
            nUnRegisterClass(classe);
        PortalDeTeste::TearDown();
    }

    static QString Documento(const char *id, QJsonObject valores, const char *editar = nullptr, const char *dm = "TnFpaDMTeste")
    {
        // An empty company that the test gives is kept; only an absent one becomes 1.
        if (!valores.contains("CODIGOEMPRESA"))
            valores["CODIGOEMPRESA"] = 1;
        const QJsonObject documento{{"categoryId", dm},  {"categoryDescription", "Admissão"},     {"dm", dm},
                                    {"docId", id},       {"ehEdicao", editar ? "true" : "false"}, {"ultimosCamposVisiveis", editar},
                                    {"valores", valores}};
        return QJsonDocument(documento).toJson(QJsonDocument::Compact);
    }
    /// Fetches them and opens the first category.
    void Receber(const QStringList &documentos, std::deque<TnServidorDeTeste::TnResposta> depois = {{200, "sucesso"}})
    {
        portal.Respostas = depois;
        // Each document is a string of JSON inside the JSON array, as the portal sends it. The
        // fetch comes first, so its answer goes in front of the others.
        portal.Respostas.push_front({200, QJsonDocument(QJsonArray::fromStringList(documentos)).toJson()});
        Abrir("TnZovDPIntegrarCadastrosPelvo");
        Tecla(Qt::Key_F9);
        // The first row of the summary is the company; the category is the one below it.
        Tecla(Qt::Key_Down);
        Control(Qt::Key_Return);
    }
    static std::string Grade(const QStringList &colunas) { return Linhas(*dynamic_cast<TnDBGrid &>(*ComFoco()).DataSet(), colunas); }
    void Salvar()
    {
        // The closing question comes before any other, so its answer goes to the front of what a
        // test has queued. The question is then taken off the record, which leaves Dito with the
        // unexpected messages.
        respostas.Fila.push_front("Sim");
        Control(Qt::Key_S);
        respostas.Perguntas.removeOne("Deseja finalizar a integração ?");
    }
    static void Menu(Qt::Key tecla, int item, Qt::KeyboardModifiers com = Qt::NoModifier)
    {
        Tecla(tecla, com);
        QWidget *menu = QApplication::activePopupWidget();
        ASSERT_TRUE(menu);
        // The menu opens with its first item active, so one step down reaches item 1.
        if (item)
            QTest::keyClick(menu, Qt::Key_Down);
        QTest::keyClick(menu, Qt::Key_Return);
    }
    static std::string Gravados()
    {
        // Leaves out contract 1, which was there from the start. Hundredths as a whole number
        // avoid the decimal sign: 1234.56 reads 123456, and no salary reads as nothing.
        return Linhas(
            "select CODIGOFUNCCONTR, NOME, cast(SALARIO * 100 as integer) || '' from TESTEFUNC where CODIGOFUNCCONTR > 1 order by 1");
    }
    std::string Resumo() const { return Linhas(Modulo().nClientDataSet, {"Descricao", "QtdeRegistros"}); }
};

}

TEST_F(Documents, TheyBecomeRecordsByKeyboardAndThePortalHearsOfEach)
{
    // Six of the eight count. "outra" belongs to a company that isn't here and "sem" to an unknown
    // module. Of the six, d1 and d2 are good; d3 lacks a name, d4 triggers the message, d5 has a
    // salary that is no number, and d6 uses a contract that exists. For d2 the text in NOME_ATTR
    // wins over the 7, with its garbled accents repaired.
    Receber({Documento("d1", {{"NOME", "Ana \"Nina\" Conceição"}, {"SALARIO", "1.234,56"}}),
             Documento("d2", {{"NOME", "7"}, {"NOME_ATTR", "JoÃ£o"}}), Documento("d3", {{"SALARIO", "10"}}),
             Documento("d4", {{"NOME", "?"}}), Documento("d5", {{"NOME", "Eva"}, {"SALARIO", "muito"}}),
             Documento("d6", {{"NOME", "Ivo"}, {"CODIGOFUNCCONTR", 1}}), Documento("outra", {{"CODIGOEMPRESA", 9}}),
             Documento("sem", {}, nullptr, "TnNada")});
    EXPECT_THAT(Pedido(0), HasSubstr(R"({"ClientFederalRegistrationList":["11222333000181"],"CategoryIdList":[]})"));
    EXPECT_EQ(Resumo(), "Empresa 1 - Aurora,; Admissão,6");
    EXPECT_THAT(
        Grade({"_Integrado", "_Erro"}),
        testing::MatchesRegex("Sim,; Sim,; Não,O campo \"Nome\" deve.*; Não,Quem.; Não,Erro campo 'Salário'.*\t\t; Não,Já existe.*"));
    // Integrated rows wait in memory; the table stays untouched until the save.
    EXPECT_EQ(Gravados(), "");
    Menu(Qt::Key_F6, 0);
    EXPECT_EQ(Dito(), "Um registro integrado não pode ser descartado.");

    // Down to d4, which is discarded, then back up to d3, whose missing name is typed in the form.
    // Two times Enter passes the company and the contract.
    Tecla(Qt::Key_Down), Tecla(Qt::Key_Down), Tecla(Qt::Key_Down);
    Menu(Qt::Key_F6, 0);
    Tecla(Qt::Key_Up);
    QWidget *grade = ComFoco();
    Control(Qt::Key_Return);
    Tecla(Qt::Key_Return), Tecla(Qt::Key_Return);
    Letras("Rui");
    Salvar();
    EXPECT_EQ(Dito(), "");
    EXPECT_NE(ComFoco(), grade);
    EXPECT_EQ(Gravados(), "2,Ana \"Nina\" Conceição,123456; 3,João,; 4,Rui,1000");
    // The discarded document is reported too, with a message, so that the portal stops offering
    // it. d5 and d6 are not mentioned and stay pending.
    EXPECT_THAT(Pedido(1),
                HasSubstr(R"([{"DocumentId":"d1","Message":""},{"DocumentId":"d2","Message":""},{"DocumentId":"d3","Message":""},)"
                          R"({"DocumentId":"d4","Message":"Registro descartado"}])"));
    EXPECT_EQ(Resumo(), "Empresa 1 - Aurora,; Admissão,2");
    EXPECT_EQ(Mensagens(), "Confirmação efetuada com sucesso");
}

TEST_F(Documents, WhatTheDatabaseRefusesIsNotConfirmedAndADiscardedRowIsNotTypedIn)
{
    // 9999 is a valid number for the form but breaks the table's check. The save is one whole: Ana
    // isn't stored either, and nothing is sent.
    Receber({Documento("d1", {{"NOME", "Ana"}}), Documento("d2", {{"NOME", "Rico"}, {"SALARIO", "9.999,00"}})});
    Salvar();
    EXPECT_NE(Dito(), "");
    EXPECT_EQ(Gravados(), "");
    EXPECT_EQ(portal.Pedidos.size(), 1u);
    EXPECT_EQ(Resumo(), "Empresa 1 - Aurora,; Admissão,2");

    Tecla(Qt::Key_Down);
    // An integrated row can't be discarded, so its integration is undone first.
    Menu(Qt::Key_F7, 0, Qt::ControlModifier);
    Menu(Qt::Key_F6, 1);
    respostas.Fila = {pasta.filePath("lista")};
    Tecla(Qt::Key_C, Qt::ControlModifier | Qt::ShiftModifier);
    // The discarded row comes out with its state and message, below the header and Ana's row.
    EXPECT_THAT(LerArquivo(pasta.filePath("lista.csv")).toStdString(),
                testing::MatchesRegex(
                    "\"Integrado.\";.*\"Erro\"\r\n\"Sim\";\"Não\";\"1\";\"2\";\"Ana\".*\r\n\"Descartado\".*\"Registro descartado\""));
    Salvar();
    EXPECT_EQ(Gravados(), "2,Ana,");
    EXPECT_EQ(Resumo(), "");
}

TEST_F(Documents, AConfirmationThatFailsIsToldAndCanBeSentAgain)
{
    // The confirmation fails in two ways, by an HTTP error and by an answer other than "sucesso",
    // before the third attempt is accepted.
    Receber({Documento("d1", {{"NOME", "Ana"}})}, {{500, ""}, {200, "falha"}, {200, "sucesso"}});
    Salvar();
    EXPECT_THAT(Dito(), HasSubstr("Não foi possível enviar a confirmação de integração ao Pelvo."));
    // Ana is already stored, so this second save only repeats the confirmation.
    Salvar();
    EXPECT_THAT(Mensagens(), HasSubstr("não aceitou a confirmação"));
    EXPECT_EQ(Resumo(), "Empresa 1 - Aurora,; Admissão,1");
    Control(Qt::Key_R);
    EXPECT_EQ(Resumo(), "");
    // Three attempts, one record.
    EXPECT_EQ(Gravados(), "2,Ana,");
}

TEST_F(Documents, WhatIsStoredButNotConfirmedIsNotIntegratedAgain)
{
    const QStringList ambos{Documento("d1", {{"NOME", "Ana"}}), Documento("d2", {{"NOME", "Rui"}})};
    const QByteArray deNovo = QJsonDocument(QJsonArray::fromStringList(ambos + QStringList{Documento("d3", {{"NOME", "Eva"}})})).toJson();
    // The first confirmation is refused and two repeats get an error 500 before the portal is
    // asked again. That fetch is request 4, and it brings d1 and d2 once more along with d3.
    Receber(ambos, {{200, "falha"}, {500, ""}, {500, ""}, {200, deNovo}, {200, "sucesso"}});
    Salvar();
    EXPECT_THAT(Mensagens(), HasSubstr("Admissão Ana; Admissão Rui"));
    Tecla(Qt::Key_Down);
    Control(Qt::Key_Return); // nothing of it is left to be opened
    EXPECT_EQ(Resumo(), "Empresa 1 - Aurora,; Admissão,2");
    Abrir("TnZovDPIntegrarCadastrosPelvo"); // the window was closed in the meantime
    Tecla(Qt::Key_F9);
    // What was stored is remembered beyond the window, so of the three documents only d3 is left
    // to integrate.
    EXPECT_EQ(Resumo(), "Empresa 1 - Aurora,; Admissão,1");
    Tecla(Qt::Key_Down);
    Control(Qt::Key_Return);
    Salvar();
    EXPECT_EQ(Gravados(), "2,Ana,; 3,Rui,; 4,Eva,");
    EXPECT_THAT(Pedido(4), Not(HasSubstr("DocumentId")));
    // The two old ones are confirmed together with the new one.
    EXPECT_THAT(Pedido(5), testing::AllOf(HasSubstr("d1"), HasSubstr("d2"), HasSubstr("d3")));
    EXPECT_EQ(Resumo(), "");
}

TEST_F(Documents, AnEditChangesOnlyTheNamedFieldsThatHaveAValueAndBringsItsPicture)
{
    // The edit names the name and the picture. The name is blank and the salary isn't named, so
    // both keep their old value; only the picture changes. d2 wants to edit contract 8, which
    // doesn't exist.
    Receber({Documento("d1", {{"CODIGOFUNCCONTR", "1"}, {"NOME", " "}, {"SALARIO", "5"}, {"FOTO", "../f;.jpg;3"}}, "nome|foto"),
             Documento("d2", {{"CODIGOFUNCCONTR", "8"}, {"FOTO", "g;.gif;3"}}, "NOME")},
            {{200, "JPG"}, {200, "sucesso"}});
    EXPECT_EQ(Grade({"_Integrado", "_Erro"}), "Sim,; Não,Contrato 8 (empresa 1) inexistente");
    // The picture's value holds the file's id, its extension and a third part, divided by
    // semicolons; the id is escaped for the address.
    EXPECT_THAT(Pedido(1), HasSubstr("/api/v1/ch%2F4ve/pegararquivo?fileId=..%2Ff&gestaoContabilAccess=true"));
    Salvar();
    EXPECT_EQ(Linhas("select NOME, cast(SALARIO as integer) || '', cast(FOTO as varchar(9)) from TESTEFUNC"), "Velho,1000,JPG");
    // Fetch, one picture and the confirmation: the picture of the failed d2 isn't requested.
    EXPECT_EQ(portal.Pedidos.size(), 3u);
    // The downloaded picture leaves no temporary file behind.
    EXPECT_EQ(FindFileInDir(PegarDirTemp(), "*.jpg", true), QStringList());
}

TEST_F(Documents, LinkedRecordsGetTheirMastersKeyAndCountOnlyWhenWritten)
{
    // Two kinds of linked records, of which the first has no usable module here; the inner summary
    // below lists only the second.
    const auto filhos = [](const char *nome) {
        return QJsonArray{QJsonObject{{"name_regForm", "TnFpaDMeSocialQualif"}, {"records", QJsonArray{QJsonObject{{"A", 1}}}}},
                          QJsonObject{{"name_regForm", "TnFpaDMTesteDep"}, {"records", QJsonArray{QJsonObject{{"NOME", nome}}}}}};
    };
    Receber(
        {Documento("d1", {{"NOME", "Ana"}, {"childrens", filhos("Bia")}}), Documento("d2", {{"NOME", "Rui"}, {"childrens", filhos("X")}})});
    struct NoVinculado : TnRespostas {
        // Linked records are worked on by a second process in a modal window. The test plays the
        // user in it: it opens the category, saves and comes back.
        bool ShowModal(TnDM &outro) override { return Acao(outro), true; }
        std::function<void(TnDM &)> Acao;
    } pessoa;
    pessoa.Acao = [&](TnDM &outro) {
        const auto janela = Mostrar<TnFrmVisual>(outro);
        EXPECT_EQ(Grade({"Descricao"}), "Cadastros gerais; TnFpaDMTesteDep");
        Tecla(Qt::Key_Down);
        Tecla(Qt::Key_Return);
        Control(Qt::Key_S);
    };
    // Stores the current employee and goes on to its linked records, one row after the other.
    // Rui's dependant is called X, which the table refuses, so his row stays open.
    for (int linha = 0; linha < 2; ++linha) {
        pessoa.Fila = {"Sim", "Sim"};
        Control(Qt::Key_F10);
        form->activateWindow();
        Tecla(Qt::Key_Down);
    }
    EXPECT_EQ(Grade({"_VinculosIntegrados"}), "Sim; Não");
    // The dependant came without a contract and got 2, the number that Ana received when she was
    // stored.
    EXPECT_EQ(Linhas("select * from TESTEDEP"), "1,2,Bia");
    EXPECT_EQ(Gravados(), "2,Ana,; 3,Rui,");
    ASSERT_EQ(portal.Pedidos.size(), 3u);
    EXPECT_THAT(Pedido(2), testing::AllOf(HasSubstr("d1"), Not(HasSubstr("d2")))) << "Rui's dependant is still to be fetched";
    // The first answer closes the integration, the second declines to give up Rui's dependant, so
    // nothing more is sent. With "Sim" below, d2 is confirmed without it.
    pessoa.Fila = {"Sim", "Não"};
    Control(Qt::Key_S);
    EXPECT_EQ(portal.Pedidos.size(), 3u);
    portal.Respostas = {{200, "sucesso"}};
    pessoa.Fila = {"Sim", "Sim"};
    Control(Qt::Key_S);
    EXPECT_THAT(Pedido(3), HasSubstr("d2"));
    EXPECT_EQ(Resumo(), "");
}

TEST_F(Documents, WhatWasStoredAndLeftWithoutItsLinkedRecordsIsNotStoredAgain)
{
    const QJsonArray filhos{QJsonObject{{"name_regForm", "TnFpaDMTesteDep"}, {"records", QJsonArray{QJsonObject{{"NOME", "Bia"}}}}}};
    Receber({Documento("d1", {{"NOME", "Ana"}, {"childrens", filhos}})});
    struct NadaVinculado : TnRespostas {
        // The window for the linked records is left at once, with nothing done in it.
        bool ShowModal(TnDM &) override { return true; }
    } pessoa;
    pessoa.Fila = {"Sim"};
    Control(Qt::Key_F10);
    pessoa.Fila = {"Não"};
    // Ana was stored before her linked records were opened, and cancelling doesn't take her back.
    // Her document stays unconfirmed.
    Modulo<TnDMPowerParamTab>().CancelarPeloUsuario();
    // Opening the category again asks whether to do without the dependant. "Não" changes nothing,
    // so the second round finds the same summary; "Sim" confirms d1.
    for (const char *resposta : {"Não", "Sim"}) {
        EXPECT_EQ(Resumo(), "Empresa 1 - Aurora,; Admissão,1");
        EXPECT_EQ(portal.Pedidos.size(), 1u);
        pessoa.Fila = {resposta};
        Modulo().nClientDataSet.Last();
        Control(Qt::Key_Return);
        EXPECT_TRUE(pessoa.Fila.empty());
    }
    EXPECT_THAT(Pedido(1), HasSubstr("d1"));
    // Still a single Ana, although her document was opened three times.
    EXPECT_EQ(Gravados(), "2,Ana,");
    EXPECT_EQ(Resumo(), "");
}

TEST_F(Documents, ACancelledRoundLeavesNothingInARegistryOfTheSuite)
{
    // This registry is shared by the companies, so the document has an empty one instead of the
    // default 1.
    const auto rua = [](const char *id, const char *nome) {
        return Documento(id, {{"CODIGOEMPRESA", ""}, {"DESCRTIPOLOGRAD", nome}}, nullptr, "TnZovDMTipoLogradouro");
    };
    Receber({rua("d1", "Ladeira"), rua("d2", "Vereda")});
    // Undoes the integration of the current row alone; the F8 menu's second item then brings it
    // back.
    Menu(Qt::Key_F7, 0, Qt::ControlModifier);
    EXPECT_EQ(Grade({"_Integrado"}), "Não; Sim");
    Menu(Qt::Key_F8, 1);
    EXPECT_EQ(Grade({"_Integrado"}), "Sim; Sim");
    Modulo<TnDMPowerParamTab>().CancelarPeloUsuario();
    const char *novos =
        "select DESCRTIPOLOGRAD from TIPOLOGRADOURO where DESCRTIPOLOGRAD in ('Ladeira', 'Vereda') order by CODIGOTIPOLOGRAD";
    // Both rows were integrated, but cancelling drops them before they reach the table.
    EXPECT_EQ(Linhas(novos), "");
    // The current row is the company's, which can't be opened, neither by Enter nor by changing
    // the tab. Each attempt gives the message once.
    Tecla(Qt::Key_Return);
    Tecla(Qt::Key_Tab, Qt::ControlModifier);
    EXPECT_EQ(Dito(), "Selecione um item válido para integração|Selecione um item válido para integração");
    Tecla(Qt::Key_Down);
    Tecla(Qt::Key_Tab, Qt::ControlModifier);
    Salvar();
    // The cancelled round has spoilt nothing: the same documents can be opened again and are
    // stored once.
    EXPECT_EQ(Linhas(novos), "Ladeira; Vereda");
}

TEST_F(Documents, AnswersWithoutDocumentsAreToldAndLoggedWithoutTheKey)
{
    // With the types already kept in this file, the choice "1;3" can be turned into the categories
    // a and c without a request for them.
    GravarArquivo(Tipos, PegarDirDados() + "cacheTipoDocumentosPelvo.txt");
    // Pairs of a raw answer and the message expected for it. An empty list is accepted in silence.
    // The last answer isn't valid JSON, as the quotes inside the string aren't escaped, and must
    // be read all the same.
    const std::pair<QByteArray, const char *> casos[] = {
        {"{}", "Não há registros do Pelvo para integração com o Mirvane"},
        {"[]", ""},
        {"<html>ch/4ve", "Não há registros de resposta do Pelvo para integração com o Mirvane"},
        {R"(["Token Inválido", "ch/4ve"])", "Token Inválido"},
        {R"({"Erro": "Chave recusada"})", "O Pelvo recusou o pedido: Chave recusada"},
        {R"(["{"categoryId":"c","categoryDescription":"Solto","dm":"TnFpaDMTeste","valores":{"A":"1"}}"])", ""}};
    for (const auto &[resposta, aviso] : casos) {
        portal.Respostas = {{200, resposta}};
        EXPECT_EQ(Rodar("TnZovDPIntegrarCadastrosPelvo", {{"pPeriodo", EncodeDate(2024, 3, 1)}, {"pTipoDocumento", "1;3"}}), aviso);
        // The file is compared as a whole, so each answer replaces the one before it. The portal's
        // key is masked wherever the answer repeats it.
        EXPECT_EQ(LerBytesDoArquivo(PegarDirDados() + "log_integracao.txt"),
                  "\xEF\xBB\xBF" + QByteArray(resposta).replace("ch/4ve", "***"));
    }
    // The last document names no company and is listed under the general registries.
    EXPECT_EQ(Resumo(), "Cadastros gerais,; Solto,1");
    EXPECT_THAT(Pedido(0), testing::AllOf(HasSubstr(R"({"Period":"03/2024",)"), HasSubstr(R"("CategoryIdList":["a","c"])")));
}

TEST_F(Documents, WithTheTestFileThePortalHearsNothing)
{
    // While this file exists, its documents are used in place of the portal's. Company 9, left out
    // of a normal fetch, is accepted here.
    GravarArquivo(u'[' + Documento("d1", {{"NOME", "Ana"}, {"CODIGOEMPRESA", 9}}) + u']', PegarDirDados() + "testeIntegracaoCadastros.txt");
    Receber({});
    Salvar();
    EXPECT_EQ(Dito(), "modo teste!");
    EXPECT_EQ(Linhas("select NOME from TESTEFUNC where CODIGOEMPRESA = 9"), "Ana");
    // Neither the fetch nor the confirmation reaches the server.
    EXPECT_TRUE(portal.Pedidos.empty());
}

TEST_F(Documents, AnAdmissionWritesInItsOwnWayAndCountsForTheRowThatItCameFrom)
{
    const auto admissao = [](const char *id, const char *nome) {
        return Documento(id, {{"NOME", nome}}, nullptr, "TnFpaDMFuncionarioINS");
    };
    // Only d1 has a name; the other two end in the module's exception.
    Receber({admissao("d1", "Ana"), admissao("d2", ""), admissao("d3", "")});
    EXPECT_EQ(Grade({"_Integrado"}), "Sim; Não; Não");
    QWidget *grade = ComFoco();
    Tecla(Qt::Key_Down);
    Control(Qt::Key_Return);
    TnClientDataSet *cadastro = nullptr;
    // The registry's module was created by the process, so the test looks for it among the open
    // ones by its type.
    for (TnDM *aberto : DMsAbertos())
        if (auto *dela = dynamic_cast<TnAdmissao *>(aberto))
            cadastro = &dela->nClientDataSet;
    ASSERT_TRUE(cadastro);
    (*cadastro)["NOME"] = "Rui";
    grade->setFocus();
    // The grid moves on to d3 while the record begun for d2 is still unposted.
    Tecla(Qt::Key_Down);
    EXPECT_THROW(cadastro->Post(), EAbort);
    // The post ends in EAbort, yet it counts, and for d2, where the record came from, not for d3,
    // where the grid stands now.
    EXPECT_EQ(Grade({"_Integrado"}), "Sim; Sim; Não");
    Salvar();
    // Only the save lets the module write its names. "ANA" went through the integration's change
    // to capitals, "Rui" was typed.
    EXPECT_EQ(Gravados(), "2,ANA,; 3,Rui,");
    EXPECT_THAT(Pedido(1), testing::AllOf(HasSubstr("d2"), Not(HasSubstr("\"d3"))));
    EXPECT_EQ(Resumo(), "Empresa 1 - Aurora,; Admissão,1");
}

TEST_F(Documents, VariableEventsAreTypedAnewWithoutBeingDoubled)
{
    const auto evento = [](const char *id, const char *nome) {
        return Documento(id, {{"NOME", nome}}, nullptr, "TnFpaDMEventoVariavelVYK");
    };
    Receber({evento("d1", "Horas"), evento("d2", "Faltas")});
    // Types in both events again, although opening the category had already integrated them. The
    // earlier records have to give way, or each would be stored twice.
    Menu(Qt::Key_F8, 1);
    Salvar();
    EXPECT_EQ(Linhas("select NOME from TESTEFUNC order by CODIGOFUNCCONTR"), "Velho; Horas; Faltas");
    EXPECT_EQ(Resumo(), "");
}

TEST_F(Documents, ADependantGetsTheContractThatItsEmployeeWasGiven)
{
    // The portal's contract 99 is wrong for a newly stored employee. It must give way to 2, the
    // number that Ana gets, even though this registry declares no link to the employee.
    const QJsonObject bia{{"NOME", "Bia"}, {"CODIGOEMPRESA", "1"}, {"CODIGOFUNCCONTR", "99"}};
    Receber({Documento(
        "d1",
        {{"NOME", "Ana"}, {"childrens", QJsonArray{QJsonObject{{"name_regForm", "TnFpaDMDependente"}, {"records", QJsonArray{bia}}}}}})});
    struct NoVinculado : TnRespostas {
        bool ShowModal(TnDM &outro) override
        {
            const auto janela = Mostrar<TnFrmVisual>(outro);
            Tecla(Qt::Key_Down);
            Tecla(Qt::Key_Return);
            Control(Qt::Key_S);
            return true;
        }
    } pessoa;
    // One answer for the employee's save, one for the save in the inner window.
    pessoa.Fila = {"Sim", "Sim"};
    Control(Qt::Key_F10);
    EXPECT_EQ(Linhas("select * from TESTEDEP"), "1,2,Bia");
}

TEST_F(Documents, APasswordStaysOutOfTheGridAndOfItsExport)
{
    nUnRegisterClass("TnFpaDMTeste");
    // The same registry under the same name, so that TearDown still finds it; its name field is
    // now shown as a password.
    Registrar<TnFuncionarios>("TnFpaDMTeste", QByteArray(Funcionarios).replace("Required = true", "PasswordChar = '#'").constData());
    Receber({Documento("d1", {{"NOME", "s3gredo"}})});
    EXPECT_FALSE((*dynamic_cast<TnDBGrid &>(*ComFoco()).DataSet())["NOME"].Visible);
    respostas.Fila = {pasta.filePath("lista")};
    Tecla(Qt::Key_C, Qt::ControlModifier | Qt::ShiftModifier);
    // "Sim" proves that the row was exported; the password must not have come with it.
    EXPECT_THAT(LerArquivo(pasta.filePath("lista.csv")).toStdString(), testing::AllOf(HasSubstr("Sim"), Not(HasSubstr("s3gredo"))));
}
