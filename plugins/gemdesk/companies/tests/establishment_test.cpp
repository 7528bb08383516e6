/*
 * Drives the establishment module, and the attorney and predominance modules beside it, through
 * what a person does: fill fields, save, answer questions. A save gives back its refusal as text,
 * or an empty text when it went through, and the tests then read the rows by SQL. The fixture
 * opens TnZovDMEstab; a test for another module opens that one, and `dm` is the one opened last.
 * The steps inside a test build on each other: a refused row stays under edition, so the next save
 * can complete it, and scripted answers are used in the order of the questions.
 */
#include "nAlteracaoRetificacao.h"
#include "nCampoNaTela.h"
#include "nEscritorioContabil.h"
#include "nEstabHistoricoConsulta_U.h"
#include "nZovSMensagens.h"

using testing::ElementsAre;

namespace {

// Answers the question for the date of the history with 1 March. Saves that begin or change a
// dated history need such an answer after those to any earlier question.
const QString EmMarco = "pData=01/03/2024";

// Starts with company 1 and its head office in the database, and with the establishment module
// open.
class Estabelecimento : public EscritorioContabil {
protected:
    void SetUp() override
    {
        EscritorioContabil::SetUp();
        // Boreal gets no establishment, so that tests can add a first one, or a branch that has no
        // head office to belong to.
        Executar("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (2, 'Boreal')");
        Abrir("TnZovDMEstab");
    }
    /// A branch of company 1 that passes, but for what the test adds.
    static Valores Filial(const Valores &outros = {})
    {
        // The number has the root of the head office's, 11222333, with 0002 as its order and valid
        // check digits. CODIGOESTAB is left out, so the module proposes it.
        Valores valores{{"CODIGOEMPRESA", 1},
                        {"NOMEESTAB", "Aurora"},
                        {"NOMEESTABCOMPLETO", "Aurora Ltda"},
                        {"APELIDOESTAB", "Filial"},
                        {"CODIGOTIPOLOGRAD", 1},
                        {"ENDERECOESTAB", "Sete"},
                        {"NUMENDERESTAB", 7},
                        {"SIGLAESTADO", "SC"},
                        {"CODIGOMUNIC", 1},
                        {"DATAINICIOATIV", "01/02/2024"},
                        {"TIPOINSCR", 2},
                        {"INSCRFEDERAL", "11222333000262"},
                        {"CODIGONATURJURID", 2062},
                        {"CODIGOATIVFEDERAL", "6201-5/01"},
                        {"TIPOREGIST", 5},
                        {"DATAREGIST", "01/02/2024"},
                        {"CODIGOTABFERIADO", 1},
                        {"VALORNOMINALCOTAS", 1}};
        // The extras go to the end: a field that is already in the list is set twice, and the
        // test's value is the one that stands.
        valores.insert(valores.end(), outros.begin(), outros.end());
        return valores;
    }
    // Calls the handler itself, since no control gets the focus here.
    void Entrar(const char *campo) const { dm->PegarDefinicao(campo).OnEnter(dm->Campo(campo)); }
    static QString Preponderancias()
    {
        // Sorted by the start of the predominance, as the start of the activity can be the same in
        // several rows.
        return Linhas("select CODIGOATIVFEDERAL, DATAINICIAL, DATAINIPREPOND, DATAFIMPREPOND from CNAEESTABPREPOND order by 3");
    }
};

}

TEST_F(Estabelecimento, TheListsShowFullNamesAndWhoHasClosed)
{
    // 100 characters of name and 10 of nickname, with one between them, make the 111 expected
    // below; a shorter result would mean a cut name.
    Executar("update ESTAB set NOMEESTAB = ?, APELIDOESTAB = '0123456789', DATAENCERATIV = '2024-06-14'", {QString(100, u'a')});
    Abrir("TnZovDCEstab");
    EXPECT_EQ(Texto("NOMEESTAB").size(), 111);
    TnClientDataSet &empresas = Abrir("TnZovDCEmpresa");
    EXPECT_TRUE(dm->Form()->Inativo(empresas[dm->Form()->Inativo.Campo]));
    // The second company has no establishment and hence no closing date, so only its name is left
    // in the joined text.
    empresas.Next();
    EXPECT_EQ(Texto("NOMEEMPRESA") + Texto("DATAENCERATIV"), "Boreal");

    Abrir("TnZovDMEstab");
    EXPECT_EQ(dm->Form()->Nota("CODIGOESTAB").Texto, "Baixa: 14/06/2024");
    // The tests' today is 15 June 2024. A closing on the 14th is shown, one on the 16th is still
    // to come and gives no note.
    Executar("update ESTAB set DATAENCERATIV = '2024-06-16'");
    dm->Refresh();
    EXPECT_EQ(dm->Form()->Nota("CODIGOESTAB").Texto, "");
}

// Each row of the table spoils one thing in a branch that would pass, and the refusal has to begin
// with the field at fault, which is where the form takes the person.
TEST_F(Estabelecimento, EachCheckNamesItsField)
{
    Executar("update MUNICIPIO set MASCINSCRMUNIC = '99.99'");
    // The category exists, so its refusal below is not for an unknown code.
    Executar("insert into CATEGORIAEMPRESACLIENTE values (1, '1', 1, 'Grupo')");
    // The mask and the category were written behind the module's back, so it has to read again.
    dm->Refresh();
    // Most numbers are a valid one with its last digit changed: 11222333000262 passes and ...263
    // does not, 52998224725 passes and ...724 does not. "123" for the municipal number fails only
    // by the mask 99.99 set above, which wants four digits.
    const std::pair<Valores, QString> recusas[] = {
        {{{"INSCRFEDERAL", "11222333000263"}}, "INSCRFEDERAL: CNPJ inválido!"},
        {{{"TIPOINSCR", 1}, {"INSCRFEDERAL", "52998224724"}}, "INSCRFEDERAL: CPF inválido!"},
        {{{"TIPOINSCR", 3}, {"INSCRFEDERAL", "112233445566"}}, "INSCRFEDERAL: CEI/CNO inválido!"},
        {{{"INSCRFEDERALPRODRURAL", "11.222.333/0001-80"}}, "INSCRFEDERALPRODRURAL: Número do CNPJ do produtor rural incorreto!"},
        {{{"INSCRFEDERALAUDITOR", "123"}}, "INSCRFEDERALAUDITOR: CPF/CNPJ Auditor inválido!"},
        {{{"CPFRESPCNO", "52998224724"}}, "CPFRESPCNO: CPF inválido!"},
        {{{"INSCRCAEPF", "12345678901234"}}, "INSCRCAEPF: CAEPF inválido!"},
        {{{"SOCIEDADECONTAPARTICIPACAO", "1"}, {"INSCRICAOSCP", "1"}},
         "INSCRICAOSCP: Inscrição SCP inválida, a mesma deve conter 14 caracteres!"},
        {{{"INSCRESTAD", "251040853"}}, QString("INSCRESTAD: ") + nZovSInscrEstadualInvalidaSintegra},
        {{{"INSCRMUNIC", "123"}}, QString("INSCRMUNIC: ") + nZovSInscrMunicInvalidaMascara},
        {{{"CODIGOEMPRESA", 2}, {"CODIGOESTAB", 2}}, QString("CODIGOESTAB: ") + nZovSEmpresaSemMatriz},
        {{{"CODIGOESTAB", 10000}}, "CODIGOESTAB: Código da matriz ou filial inválido!"},
        {{{"CODIGOCATEGEMPRESACLIENTE", 1}}, "CODIGOCATEGEMPRESACLIENTE: Categoria selecionada é inválida!"},
        {{{"TIPOREGIST", 1}}, "NUMEROREGIST: O campo \"Número Registro\" deve ser informado!"},
    };
    for (const auto &[valores, recusa] : recusas)
        EXPECT_EQ(Incluir(Filial(valores)), recusa);
    // Only the head office is there: no refused branch left a row behind.
    EXPECT_EQ(Linhas("select count(*) from ESTAB"), "1");

    dm->Campo("INSCRFEDERAL").SetText("12abc34501de35");
    EXPECT_EQ(Texto("INSCRFEDERAL"), "12.ABC.345/01DE-35") << "newer ones have letters";
}

// These numbers are valid but unlikely, so the person decides. The wrong answer stops the save and
// keeps the row for another try.
TEST_F(Estabelecimento, DoubtfulNumbersAreAskedAbout)
{
    EXPECT_EQ(Gravar({{"DDDFONE", 47}}), "") << "its own number is no duplicate";
    // This is the number of the head office itself.
    EXPECT_EQ(Incluir(Filial({{"INSCRFEDERAL", "11222333000181"}}), {"Não"}), "Operação cancelada.");
    EXPECT_THAT(respostas.Perguntas, ElementsAre("Inscrição Federal já está em uso por outra filial!\r\nConfirma?"));
    // Static, so that the lambda below can read it without a capture.
    static const TField *comFoco;
    const auto antes = std::exchange(ProcurarCampoComFoco, [] { return comFoco; });
    // While the focus is still in the number, its exit handler must not ask; once the focus is in
    // another field it asks once. The duplicate from the cancelled save is still in the row.
    for (const char *campo : {"INSCRFEDERAL", "INSCRESTAD"}) { // stored from within it, and left
        comFoco = &dm->Campo(campo);
        respostas.Perguntas.clear();
        dm->PegarDefinicao("INSCRFEDERAL").OnExit(dm->Campo("INSCRFEDERAL"));
        EXPECT_EQ(respostas.Perguntas.size(), comFoco->FieldName == "INSCRESTAD" ? 1 : 0) << campo;
    }
    // The replaced function is global and would otherwise reach the tests that follow.
    ProcurarCampoComFoco = antes;
    EXPECT_EQ(Gravar({{"SOCIEDADECONTAPARTICIPACAO", "1"}, {"INSCRICAOSCP", "12345678901234"}}, {EmMarco}), "");
    // Taking the flag away also empties the SCP number, once the person has agreed.
    EXPECT_EQ(Gravar({{"SOCIEDADECONTAPARTICIPACAO", "0"}}, {"Sim"}), "");
    EXPECT_EQ(Texto("INSCRICAOSCP"), "");

    // The first establishment of company 2 becomes its head office, and a number of order 0002 is
    // odd for one.
    EXPECT_EQ(Incluir(Filial({{"CODIGOEMPRESA", 2}}), {"Corrigir"}), "Operação cancelada.");
    EXPECT_THAT(respostas.Perguntas, ElementsAre(nZovSAvisoCnpjIncorretoMatriz));
    // Same row, now confirmed. The doubt about the number comes before the question for the date,
    // and the answers follow that order.
    EXPECT_EQ(Gravar({}, {"Gravar", EmMarco}), "");
    EXPECT_EQ(Texto("CODIGOESTAB"), "1");
}

TEST_F(Estabelecimento, FieldsFollowOneAnother)
{
    // SC gets masks and a state activity, PR uses none, and both have a town called Gaspar under
    // different codes. The steps below move between the two states.
    Executar("update ESTADO set MASCINSCRESTAD = '999.999.999', MASCATIVESTAD = '99-99' where SIGLAESTADO = 'SC'");
    Executar("update ESTADO set UTILIZAATIVEST = '0' where SIGLAESTADO = 'PR'");
    Executar("insert into ATIVESTADUAL values ('SC', '12-34', 'Comércio')");
    CriarMunicipio(2, "Gaspar");
    CriarMunicipio(3, "Gaspar", "PR");
    dm->Refresh();
    Preencher({{"INSCRESTAD", "251040852"}, {"ENDERECOESTAB", "Outra"}});
    // Entering the full name proposes one only after the short name has changed; without this
    // check an existing full name would be overwritten by a mere visit.
    Entrar("NOMEESTABCOMPLETO");
    EXPECT_EQ(Texto("NOMEESTABCOMPLETO"), "Aurora Ltda") << "the name has not changed";
    Preencher({{"NOMEESTAB", "Alvorada"}});
    Entrar("NOMEESTABCOMPLETO");
    // The typed digits take the state's mask, 12-34, and only in that form is the description
    // found.
    dm->Campo("CODIGOATIVESTAD").SetText("1234");
    Entrar("DESCRATIVESTESTAB");
    // A town can be typed by name, in any case; the state SC picks code 2 and not the 3 of PR.
    dm->Campo("CODIGOMUNIC").SetText("gaspar");
    for (const auto &[campo, valor] : Valores{{"INSCRESTAD", "251.040.852"},
                                              {"DATAALTERENDER", "15/06/2024"},
                                              {"NOMEESTABCOMPLETO", "Alvorada"},
                                              {"DESCRATIVESTESTAB", "Comércio"},
                                              {"CODIGOMUNIC", "2"}})
        EXPECT_EQ(Texto(campo), valor.AsString()) << campo;
    // Filling a field does not stand in for the change event of its control, so it is called here.
    // Where a step must set a value without the consequences, it uses Preencher alone.
    const auto escolher = [this](const char *campo, const Variant &valor) { // as a person does at the control
        Preencher({{campo, valor}});
        dm->PegarDefinicao(campo).OnChange(dm->Campo(campo));
    };
    // The activity goes, with its description, because PR does not use them, and the field is
    // locked.
    escolher("SIGLAESTADO", "PR");
    EXPECT_EQ(Texto("CODIGOATIVESTAD") + Texto("DESCRATIVESTESTAB"), "");
    EXPECT_FALSE(dm->EdEnabledField("CODIGOATIVESTAD"));
    EXPECT_EQ(Texto("CODIGOMUNIC"), "") << "2 is another one there";
    // The town chosen under SC comes back with the state.
    escolher("SIGLAESTADO", "SC");
    EXPECT_EQ(Texto("CODIGOMUNIC"), "2");
    // Set without the change event, to leave a state that contradicts the town for the postal code
    // to put right.
    Preencher({{"SIGLAESTADO", "PR"}});

    CriarEndereco();
    Executar("update ENDERECO set CEP = '89.010-000'");
    Preencher({{"CEPENDERESTAB", "89.010-000"}});
    dm->PegarDefinicao("CEPENDERESTAB").OnButtonClick(dm->Campo("CEPENDERESTAB"));
    EXPECT_EQ(Texto("SIGLAESTADO") + Texto("CODIGOMUNIC") + Texto("BAIRROENDERESTAB"), "SC1Centro");

    // The same code now belongs to a whole town as well, and the town wins: its code 2 is taken,
    // while street, district and complement stay as typed.
    Executar("update MUNICIPIO set CEPMUNIC = '89.010-000' where CODIGOMUNICIPIO = 2");
    Preencher({{"ENDERECOESTAB", "Sete"}, {"BAIRROENDERESTAB", "Bela Vista"}, {"COMPLENDERESTAB", "Sala 2"}});
    dm->PegarDefinicao("CEPENDERESTAB").OnButtonClick(dm->Campo("CEPENDERESTAB"));
    EXPECT_EQ(Texto("CODIGOMUNIC") + Texto("ENDERECOESTAB") + Texto("BAIRROENDERESTAB") + Texto("COMPLENDERESTAB"), "2SeteBela VistaSala 2")
        << "a code for the whole town tells no street";

    // Setting the activity must neither replace nor shorten a description that the person has
    // written.
    const QString longa(180, u'a');
    Preencher({{"DESCRATIVFEDESTAB", longa}});
    Preencher({{"CODIGOATIVFEDERAL", "6201-5/01"}});
    EXPECT_EQ(Texto("DESCRATIVFEDESTAB"), longa);
    // "isento" cannot fit a mask of digits; it is kept as a word, in capitals.
    dm->Campo("INSCRMUNIC").Definicao.EditMask = "999.999";
    dm->Campo("INSCRMUNIC").SetText("isento");
    EXPECT_EQ(Texto("INSCRMUNIC"), "ISENTO");
}

// The proposal follows the code for as long as the nickname is still the proposed one: 3 gives
// "Filial 3", then 4 gives "Filial 4". Once it is "Centro", code 5 leaves it alone.
TEST_F(Estabelecimento, AProposedNameGoesByTheCode)
{
    dm->nClientDataSet.Append();
    for (const auto &[codigo, apelido] : {std::pair{3, "Filial 3"}, {4, "Filial 4"}}) {
        Preencher({{"CODIGOESTAB", codigo}});
        Entrar("APELIDOESTAB");
        EXPECT_EQ(Texto("APELIDOESTAB"), apelido);
    }
    Preencher({{"APELIDOESTAB", "Centro"}, {"CODIGOESTAB", 5}});
    EXPECT_EQ(Texto("APELIDOESTAB"), "Centro");
    dm->nClientDataSet.Cancel();
}

TEST_F(Estabelecimento, AHeadOfficeOutlivesItsBranches)
{
    CriarEstabelecimento(1, 2);
    dm->Refresh();
    ASSERT_TRUE(dm->BuscarRegistro({1, 1}));
    // Refused for as long as branch 2 exists; the same deletion passes further down, after the
    // branch is gone.
    EXPECT_THROW(dm->nClientDataSet.Delete(), EnField);
    // The branch is made the current selection, so that its deletion has something to clear. The
    // company stays selected.
    Selecao().SetParam("CodigoEmpresa", 1);
    Selecao().SetParam("CodigoEstab", 2);
    ASSERT_TRUE(dm->BuscarRegistro({1, 2}));
    dm->nClientDataSet.Delete();
    EXPECT_TRUE(Selecao().Tem("CodigoEmpresa") && !Selecao().Tem("CodigoEstab")) << "nothing goes on with a branch that is gone";
    ASSERT_TRUE(dm->BuscarRegistro({1, 1}));
    dm->nClientDataSet.Delete();
    EXPECT_EQ(Linhas("select count(*) from ESTAB"), "0");
    dm->nClientDataSet.Append();
    EXPECT_EQ(Texto("CODIGOESTAB"), "1") << "the next one is the head office again";
}

// Old data has to come in as it is, so a branch without head office and the number "1" both pass,
// with no answers scripted.
TEST_F(Estabelecimento, AnImportIsNeitherCheckedNorAsked)
{
    dm->SetImportacao(true);
    EXPECT_EQ(Incluir(Filial({{"CODIGOEMPRESA", 2},
                              {"CODIGOESTAB", 3},
                              {"INSCRFEDERAL", "1"},
                              {"CODIGOATIVFEDERAL", "0000-0/01"},
                              {"CODIGONATURJURID", 1111},
                              {"DATAINICIAL", "05/01/2021"},
                              {"DATAENCERATIV", "01/01/2023"}})),
              "");
    // Unknown codes are replaced by 9999-9/99 and 9999, which the database does know; the closing
    // date is kept.
    EXPECT_EQ(Texto("CODIGOATIVFEDERAL") + Texto("CODIGONATURJURID") + Texto("DATAENCERATIV"), "9999-9/99999901/01/2023");
    EXPECT_EQ(Gravar({{"NOMEFANTASIA", "Outra"}}), "");
    // The history begins at the imported DATAINICIAL without a question, and the second save
    // rewrites that one row.
    EXPECT_EQ(Linhas("select DATAHISTORICO, NOMEFANTASIA from ESTABHISTORICO"), "05/01/2021,Outra");
}

TEST_F(Estabelecimento, ChangesAreKeptFromTheDateThatThePersonGives)
{
    // Refusing the date refuses the whole save; the next line stores the same row.
    EXPECT_EQ(Incluir(Filial(), {"Cancelar"}), "Operação cancelada pelo Usuário.");
    EXPECT_EQ(Gravar({}, {EmMarco}), "");
    EXPECT_EQ(Gravar({{"NOMEFANTASIA", "Sol"}, {"INSCRESTAD", "251040852"}}, {"pData=01/05/2024"}), "");
    // 30 April lies before the last history, of 1 May, so a second question follows, and giving up
    // there cancels the save.
    EXPECT_EQ(Gravar({{"NOMEFANTASIA", "Lua"}}, {"pData=30/04/2024", "Cancelar"}), "Operação cancelada pelo Usuário.");
    EXPECT_EQ(
        respostas.Perguntas[1],
        "Existem Históricos de alterações para este estabelecimento com data superior.\r\nInforme uma data maior ou igual a \"01/05/2024\".");
    // "Informar Data" leads back to the question for the date, and the last date itself is
    // accepted.
    EXPECT_EQ(Gravar({}, {"pData=30/04/2024", "Informar Data", "pData=01/05/2024"}), "");
    // Both May saves share one row, so "Lua" has replaced "Sol" in it; March keeps the empty name
    // of its time.
    EXPECT_EQ(Linhas("select DATAHISTORICO, NOMEFANTASIA from ESTABHISTORICO order by 1"), "01/03/2024,; 01/05/2024,Lua");

    auto &consulta = nEstabHistoricoConsulta_U::EstabHistoricoConsulta();
    consulta.CodigoEmpresa = 1;
    consulta.CodigoEstab = 2;
    // The row in force is the last one that begins on or before the date. Before the first
    // history, on 29 February, the current values of the establishment are given, with no history
    // date.
    for (const auto &[data, esperado] : Valores{
             {"29/02/2024", "|Lua|251040852|Rua"}, {"30/04/2024", "01/03/2024|||Rua"}, {"01/05/2024", "01/05/2024|Lua|251040852|Rua"}}) {
        consulta.DataFinal = StrToDateDef(data);
        const auto &e = consulta.MapCdsEstabHistorico();
        EXPECT_EQ(
            QStringList({e.DATAHISTORICO.AsString(), e.NOMEFANTASIA.AsString(), e.INSCRESTAD.AsString(), e.DESCRTIPOLOGRAD.AsString()})
                .join(u'|'),
            esperado.AsString());
    }

    // In this mode the date comes from the DATAHISTORICO field instead of a question, under the
    // same rule: 1 April is refused, 1 May passes.
    Programa().Cloud = true;
    EXPECT_TRUE(Gravar({{"NOMEFANTASIA", "Mar"}, {"DATAHISTORICO", "01/04/2024"}}).startsWith("Existem Históricos"));
    EXPECT_EQ(Gravar({{"DATAHISTORICO", "01/05/2024"}}), "");
    EXPECT_EQ(consulta.MapCdsEstabHistorico().NOMEFANTASIA.AsString(), "Mar");
    dm->nClientDataSet.Delete();
    // Deleting the establishment takes its history along.
    EXPECT_FALSE(consulta.CarregouEstabHistorico());
}

// Every change of the federal activity closes the open period on the day before the new one
// begins: a change on 1 April ends the old one on 31 March.
TEST_F(Estabelecimento, ANewActivityEndsThePredominanceOfTheOldOne)
{
    ASSERT_EQ(Incluir(Filial(), {EmMarco}), "");
    EXPECT_EQ(Gravar({{"CODIGOATIVFEDERAL", "9999-9/99"}, {"DATAALTERATIVFED", "01/04/2024"}}, {EmMarco}), "");
    EXPECT_EQ(Gravar({{"CODIGOATIVFEDERAL", "6201-5/01"}, {"DATAALTERATIVFED", "01/05/2024"}}, {EmMarco}), "");
    // The columns are activity, start of the activity, start and end of the predominance. The
    // first activity returns in May with its original start of 1 February, hence three periods
    // over only two activities.
    const QString periodos =
        "6201-5/01,01/02/2024,01/02/2024,31/03/2024; 9999-9/99,01/04/2024,01/04/2024,30/04/2024; 6201-5/01,01/02/2024,01/05/2024,";
    EXPECT_EQ(Preponderancias(), periodos);
    EXPECT_EQ(Linhas("select count(*) from CNAEESTAB"), "2");

    EXPECT_EQ(Gravar({{"DATAALTERATIVFED", "20/04/2024"}}), "") << "back in time, with one activity";
    // With several activities allowed, the same kind of change offers to open their register, and
    // "Sim" does so.
    Executar("insert into CFGEMPRESAFPA (CODIGOEMPRESA, DIVERSASATIVCNAE) values (1, '1')");
    EXPECT_EQ(Gravar({{"DATAALTERATIVFED", "10/02/2024"}}, {"Sim"}), "");
    EXPECT_NE(FindGlobalDataModule("TnZovDMCnaeEstab"), nullptr);
    // 1 March falls inside the first period, 1 February to 31 March. The refusal undoes the whole
    // save: neither the periods nor the activity of the establishment have moved.
    EXPECT_EQ(Gravar({{"CODIGOATIVFEDERAL", "9999-9/99"}, {"DATAALTERATIVFED", "01/03/2024"}}, {EmMarco}),
              "Erro ao gravar CNAE Preponderante \"9999-9/99\". O período tem dias em comum com a preponderância que começa em 01/02/2024. "
              "Corrija antes as datas dela!");
    EXPECT_EQ(Preponderancias(), periodos);
    EXPECT_EQ(Linhas("select CODIGOATIVFEDERAL from ESTAB where CODIGOESTAB = 2"), "6201-5/01");
}

TEST_F(Estabelecimento, TheLastPredominanceCanBeCorrectedAndARefusedOneEndsNothing)
{
    // Only the start of the predominance and the activity vary; the activity itself begins on 1
    // January throughout.
    const auto incluir = [&](const char *inicio, const char *atividade = "6201-5/01") {
        return Incluir({{"CODIGOEMPRESA", 1},
                        {"CODIGOESTAB", 1},
                        {"CODIGOATIVFEDERAL", atividade},
                        {"DATAINICIAL", "01/01/2024"},
                        {"DATAINIPREPOND", inicio}});
    };
    Abrir("TnZovDMCnaeEstabPrepond");
    EXPECT_EQ(incluir("01/01/2024"), "");
    // Two predominances cannot begin on the same day.
    EXPECT_NE(incluir("01/01/2024", "9999-9/99"), "");
    // A new period ends the open one, so when the database refuses the new row that ending has to
    // be undone too. The line below finds the first period still open.
    EXPECT_NE(incluir("01/02/2024", "0000-0/00"), "") << "the database knows no such activity";
    EXPECT_EQ(Preponderancias(), "6201-5/01,01/01/2024,01/01/2024,");
    EXPECT_EQ(incluir("01/03/2024"), "");
    EXPECT_EQ(Gravar({{"DATAFIMPREPOND", "31/03/2024"}}), "");
    dm->nClientDataSet.First();
    // Ended by the period that begins on 1 March; 2024 is a leap year.
    EXPECT_EQ(Texto("DATAFIMPREPOND"), "29/02/2024");
    // 31 March is the last day of the closed period, and that day still belongs to it.
    EXPECT_TRUE(incluir("31/03/2024").startsWith("DATAINIPREPOND"));
    // The refused row is still being inserted and now gets a start in December with an end before
    // it. Emptying the end lets it be stored as an open period.
    EXPECT_TRUE(Gravar({{"DATAINIPREPOND", "01/12/2024"}, {"DATAFIMPREPOND", "30/11/2024"}}).startsWith("DATAFIMPREPOND"));
    EXPECT_EQ(Gravar({{"DATAFIMPREPOND", Variant()}}), "");
    EXPECT_TRUE(incluir("01/10/2024").startsWith("DATAINIPREPOND")) << "it would run into the one that comes";
    dm->nClientDataSet.Cancel();
    dm->nClientDataSet.First();
    // Ending sooner leaves a gap after 15 February, which is allowed; only shared days are
    // refused.
    EXPECT_EQ(Gravar({{"DATAFIMPREPOND", "15/02/2024"}}), "") << "an earlier one can be corrected";
}

// Contact, client and establishment are saved together. The e-mail field holds several addresses
// split by semicolons, and each is matched with a contact row of the client.
TEST_F(Estabelecimento, ItsClientAndItsContactFollowOrNothingIsWritten)
{
    CriarPessoa(5, "Antigo");
    Executar("update ESTAB set EMAIL = 'a;c', DDDFONE = 47, NUMEROFONE = 33334444, BAIRROENDERESTAB = 'Centro', STATUSSINCVYK = 1");
    Executar("insert into CLIENTE (CODIGOCLIENTE, CODIGOEMPRESA, CODIGOESTAB) values (5, 1, 1)");
    Executar("insert into PESSOAFINCLIENTE (CODIGOPESSOAFIN) values (5)");
    Executar("insert into CONTATO (CODIGOCONTATO, NOMECONTATO, EMAIL, CODIGOEMPRESA, CODIGOESTAB) values (1, 'Ana', 'a;c', 1, 1)");
    // The values differ from the establishment's in case and punctuation, "A" for "a" and "(47)
    // 3333.4444" for 47 and 33334444, and still have to be recognised as the same.
    for (const Variant &contato : VariantList{VariantList{1, 8, "A"}, VariantList{2, 7, "c"}, VariantList{3, 0, "(47) 3333.4444"}})
        Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (5, ?, ?, ?)",
                 contato.AsList());
    dm->Refresh();
    // A closing date alone asks nothing and leaves the synchronisation status at 1; the change of
    // contact data below turns it into 2.
    EXPECT_EQ(Gravar({{"DATAENCERATIV", "01/01/2030"}}), "");
    EXPECT_EQ(Texto("STATUSSINCVYK"), "1");

    // Fails during the save, after the person has agreed to everything, to show that the contact's
    // e-mail is rolled back with the rest.
    struct : TAlteracaoRetificacao {
        void ValidarAlteracaoRetificacaoESocial(TnClientDataSet &, TnDelta &, const QString &tabela, TnUpdateKind) override
        {
            throw Exception(tabela + " já foi enviado");
        }
    } recusa;
    SetAlteracaoRetificacao(&recusa);
    EXPECT_EQ(
        Gravar(
            {{"EMAIL", "a; b;d"}, {"NUMEROFONE", 999998888}, {"DDDFAX", 47}, {"NUMEROFAX", 2221111}, {"PAGINAINTERNET", "aurora.example"}},
            {"Sim", "Sim"}),
        "ESTAB já foi enviado");
    SetAlteracaoRetificacao(nullptr);
    EXPECT_EQ(Linhas("select EMAIL from CONTATO"), "a;c");

    // The changed values are still in the row, so nothing is filled in again, but the agreement is
    // asked for anew.
    EXPECT_EQ(Gravar({}, {"Sim", "Sim"}), "");
    EXPECT_EQ(Texto("STATUSSINCVYK"), "2");
    EXPECT_EQ(Linhas("select EMAIL from CONTATO"), "a; b;d");
    // "A" matches and stays as written, "c" is gone and its row now holds "b", the phone is
    // renewed in place, and the fax and "d" get rows of their own.
    EXPECT_EQ(Linhas("select TIPOCONTATO, VALOR from PESSOACONTATO order by CODIGOPESSOACONTATO"),
              "8,A; 7,b; 0,(47) 99999.8888; 5,(47) 3222.1111; 7,d");
    EXPECT_EQ(
        Linhas(
            "select NOME, INSCFEDERAL, PAGINAINTERNETCLIENTE, upper(NOMELOGRADORO) from PESSOAFINANCEIRO join PESSOAFINCLIENTE using (CODIGOPESSOAFIN) "
            "join PESSOAENDERECO using (CODIGOPESSOAFIN) join VENDERECO using (CODIGOENDERECO)"),
        "Aurora,11.222.333/0001-81,aurora.example,XV DE NOVEMBRO");

    Executar("insert into CONTATO (CODIGOCONTATO, NOMECONTATO, CODIGOEMPRESA, CODIGOESTAB) values (2, 'Rui', 1, 1)");
    // With two contacts the second question names them both. After "Não" the new address is in
    // neither table.
    EXPECT_EQ(Gravar({{"EMAIL", "e"}}, {"Sim", "Não"}), "");
    EXPECT_TRUE(respostas.Perguntas[1].endsWith("vários contatos: 1, 2"));
    EXPECT_EQ(Linhas("select EMAIL from CONTATO union all select VALOR from PESSOACONTATO where VALOR = 'e'"), "a; b;d; ");
}

// Both ends of a period count as days of it, and only attorneys of the same company exclude one
// another.
TEST_F(Estabelecimento, AnAttorneyBeginsAndEndsOutsideTheOthersPeriods)
{
    Abrir("TnZovDMPROCURADOR");
    const auto incluir = [&](const char *nome, const char *de, const char *ate, int empresa = 1) {
        return Incluir({{"CODIGOEMPRESA", empresa},
                        {"NOMEPROCURADOR", nome},
                        {"TIPOINSCR", 1},
                        {"INSCRFEDERAL", "52998224725"},
                        {"DATAINIVIGENCIA", de},
                        {"DATAFIMVIGENCIA", ate}});
    };
    EXPECT_EQ(incluir("Ana", "01/02/2024", "29/02/2024"), "");
    // Ana's own row must not count as an overlap, or no period could be corrected.
    EXPECT_EQ(Gravar({{"DATAFIMVIGENCIA", "28/02/2024"}}), "");
    const QString recusa = "DATAINIVIGENCIA: Já existe o Procurador Ana cadastrado neste período!";
    // Shares only 28 February with Ana; the next one shares only 1 February. Both are refused.
    EXPECT_EQ(incluir("Rui", "28/02/2024", "31/03/2024"), recusa);
    EXPECT_EQ(incluir("Rui", "01/01/2024", "01/02/2024"), recusa);
    EXPECT_EQ(incluir("Rui", "01/02/2024", "28/02/2024", 2), "");
    // Neither end lies within Ana's period, but it encloses hers.
    EXPECT_EQ(incluir("Rui", "01/01/2024", "31/12/2024"), recusa);
    // The order of the two dates is checked before any overlap, so the error names the end.
    EXPECT_TRUE(incluir("Rui", "01/03/2024", "29/02/2024").startsWith("DATAFIMVIGENCIA"));

    TField &numero = dm->Campo("INSCRFEDERAL");
    Preencher({{"INSCRFEDERAL", "52998224724"}});
    // The number is put into its form before it is checked, so even a refused one is left with its
    // punctuation.
    EXPECT_EQ(ErroDe([&] { numero.Definicao.OnExit(numero); }), nZovSCPFInvalido);
    EXPECT_EQ(numero.AsString(), "529.982.247-24");
    // A foreign number is neither formatted nor checked, and leaving the field keeps its letters.
    Preencher({{"TIPOINSCR", 4}, {"INSCRFEDERAL", "PT123"}});
    numero.Definicao.OnExit(numero);
    EXPECT_EQ(numero.AsString(), "PT123");
}
