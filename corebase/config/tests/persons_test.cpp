/*
 * Exercises searching, adding and changing rows of PESSOA through ControlePessoa and
 * ControlePessoaSPED, against the test database. Tests write rows by SQL behind the back of these
 * objects, call them, and then check both the answer and what the tables hold. A successful search
 * makes that person the current one, which GetValorCampo reads and AlterarPessoa changes. Results,
 * misses included, are remembered until LimparControle, so the order of inserts, searches and
 * clearing matters.
 */
#include "nDMClientDataSet.h"
#include "nEmpresaDeTeste.h"
#include "nExcecoes.h"
#include "nUtilPessoaSPED_U.h"

using namespace nUtilPessoa_U;
using namespace nUtilPessoaSPED_U;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

constexpr const char *CNPJ = "11.222.333/0001-81", *CPF = "111.444.777-35";

class Pessoas : public EmpresaDeTeste {
protected:
    void SetUp() override
    {
        EmpresaDeTeste::SetUp();
        Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC, CODIGORAIS) values ('SC', 1, 'Joinville', 4209102)");
        // With this mask "251040852" from a file is stored as "251.040.852".
        Executar("update ESTADO set MASCINSCRESTAD = '999.999.999' where SIGLAESTADO = 'SC'");
    }
    // Writes straight to the table, so a miss that was remembered earlier isn't corrected by it.
    static void Incluir(int codigo, const char *nome, const char *inscricao, const char *uf = "SC")
    {
        Executar("insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO) values (?, ?, 2, ?, ?)",
                 {codigo, nome, inscricao, uf});
    }
    // Fills just the fields that InserirPessoa demands; the test of refusals takes them away one
    // by one.
    static TPessoaRecord Registro(const QString &nome, const QString &inscricao, const QString &uf = "SC")
    {
        return {.NOMEPESSOA = nome, .INSCRFEDERAL = inscricao, .SIGLAESTADO = uf, .TIPOINSCR = 2};
    }
    // The search is evaluated as the argument, before the body runs, so GetValorCampo already
    // reads the person it found.
    static QString Nome(bool achou) { return achou ? ControlePessoa().GetValorCampo("NOMEPESSOA").AsString() : QString(); }
};

}

TEST_F(Pessoas, APersonIsFoundByWhatADocumentSays)
{
    Incluir(1, "Primeira", CNPJ);
    // Shares the registration of person 1: a search by registration alone yields "Primeira", and
    // only the state tells the two apart.
    Incluir(2, "Segunda", CNPJ, "PR");
    Incluir(3, "Sem inscrição", "", "EX");
    Executar("update PESSOA set INSCRESTAD = '251.040.852', INSCRMUNIC = '77', INSCRPROD = '88' where CODIGOPESSOA = 2");
    auto &pessoas = ControlePessoa();
    // Blanks around the registration don't count.
    EXPECT_EQ(Nome(pessoas.EncontrarPessoaPorInscrFed(QString(" %1 ").arg(CNPJ))), "Primeira");
    EXPECT_EQ(Nome(pessoas.EncontrarPessoaPorInscrFed("11222333000181")), "") << "tables hold it with its mask";
    EXPECT_EQ(Nome(pessoas.EncontrarPessoaPorInscrFed("")), "") << "nobody's, though a foreigner has none";
    // A failed search leaves no current person, so the fields of an earlier hit can't be taken for
    // the answer.
    EXPECT_TRUE(pessoas.GetValorCampo("NOMEPESSOA").IsNull());
    EXPECT_EQ(Nome(pessoas.EncontrarPessoaCustom("INSCRFEDERAL;SIGLAESTADO", {CNPJ, "PR"})), "Segunda");
    EXPECT_EQ(Nome(pessoas.EncontrarPessoaPorInscrEstad("251.040.852")), "Segunda");
    EXPECT_EQ(Nome(pessoas.EncontrarPessoaPorInscrMunic("77")), "Segunda");
    EXPECT_EQ(Nome(pessoas.EncontrarPessoaPorInscrProd("88")), "Segunda");
    EXPECT_EQ(Nome(pessoas.EncontrarPessoaPorNome("Sem inscrição")), "Sem inscrição");
    EXPECT_EQ(Nome(pessoas.EncontrarPessoaPorCodigo(1)), "Primeira");

    // What was missing is asked for once, until the next batch.
    EXPECT_FALSE(pessoas.EncontrarPessoaPorInscrFed(CPF));
    Incluir(4, "Quarta", CPF);
    EXPECT_FALSE(pessoas.EncontrarPessoaPorInscrFed(CPF));
    pessoas.LimparControle();
    EXPECT_TRUE(pessoas.EncontrarPessoaPorInscrFed(CPF));
    Executar("update PESSOA set NOMEPESSOA = 'Outro nome' where CODIGOPESSOA = 4");
    // Rereads person 4 into what is remembered, so the next search shows the new name without
    // another LimparControle.
    EXPECT_TRUE(pessoas.AtualizarRegistro(4));
    EXPECT_EQ(Nome(pessoas.EncontrarPessoaPorInscrFed(CPF)), "Outro nome");
}

TEST_F(Pessoas, TheOpenConsultationKnowsNewPersons)
{
    nRegisterClass({"TnZovDCPESSOA", TnDeclaracao::Ler("TnZovDCPESSOA", R"(
        ChavePrimaria = "CODIGOPESSOA"
        CommandText   = "select t_t.CODIGOPESSOA, t_t.INSCRFEDERAL from PESSOA t_t")"),
                    [] { return std::unique_ptr<TnDM>(std::make_unique<TnDMClientDataSet>()); }});
    auto &pessoas = ControlePessoa();
    EXPECT_FALSE(pessoas.EncontrarPessoaPorInscrFed(CNPJ));
    Incluir(1, "Primeira", CNPJ);
    EXPECT_FALSE(pessoas.EncontrarPessoaPorInscrFed(CNPJ));
    auto *consulta = CriarDM<TnDMClientDataSet>("TnZovDCPESSOA");
    consulta->nClientDataSetOpen();
    // LimparControle isn't called here: the open consultation has the row, and that outweighs the
    // remembered miss.
    EXPECT_TRUE(pessoas.EncontrarPessoaPorInscrFed(CNPJ));
    EXPECT_FALSE(pessoas.EncontrarPessoaPorNome("Ninguém")) << "a column that it doesn't show";

    pessoas.InserirPessoa(Registro("Nova", CPF));
    // One row was there when the consultation opened; InserirPessoa added the other without
    // reopening it.
    EXPECT_EQ(consulta->nClientDataSet.RecordCount(), 2);
    // Later tests in the same process must find neither this consultation nor its class.
    DestruirTodosDM();
    nUnRegisterClass("TnZovDCPESSOA");
}

TEST_F(Pessoas, ANewPersonIsWrittenAtOnce)
{
    Incluir(7, "Antiga", CNPJ);
    auto &pessoas = ControlePessoa();
    // Neither the line break in the name nor the blank after the registration may reach the table.
    TPessoaRecord pessoa = Registro("Ana\nMaria", QString("%1 ").arg(CPF));
    pessoa.CODIGOMUNIC = 1;
    pessoa.INSCRESTAD = "251.040.852";
    // Code 7 is taken, so the next one is 8.
    EXPECT_EQ(pessoas.InserirPessoa(pessoa), 8);
    // The record was given neither ORIGEMDADO nor CODIGOUSUARIO; the 3 and the 0 are what an
    // insert writes without being told.
    EXPECT_EQ(
        Valor(
            "select NOMEPESSOA || ' ' || INSCRFEDERAL || ' ' || CODIGOMUNIC || ' ' || ORIGEMDADO || ' ' || CODIGOUSUARIO from PESSOA where CODIGOPESSOA = 8")
            .AsString(),
        "AnaMaria 111.444.777-35 1 3 0");
    EXPECT_TRUE(pessoas.EncontrarPessoaPorInscrFed(CPF));
    // An insert is logged as operation 11, a change as 10 (see OnlyListedColumnsChange).
    EXPECT_EQ(Valor("select CODIGOLOGOPERACAO from LOGGERAL").AsInteger(), 11);

    // A foreigner's own code stands in for the registration, but only under "EX".
    Executar("insert into ESTADO (SIGLAESTADO, NOMEESTADO, ESTADOBRASIL) values ('AR', 'Argentina', '0')");
    EXPECT_EQ(pessoas.InserirPessoa(Registro("John", "", "EX")), 9);
    // The code 9, filled with zeros to eleven digits.
    EXPECT_EQ(pessoas.GetValorCampo("INSCRFEDERAL").AsString(), "00000000009");
    // ESTADOBRASIL is '0' for AR, so a person without registration is accepted there too, but the
    // column stays empty.
    EXPECT_EQ(pessoas.InserirPessoa(Registro("Juan", "", "AR")), 10);
    EXPECT_EQ(pessoas.GetValorCampo("INSCRFEDERAL").AsString(), "");
    // Codes 8, 9 and 10. Person 7 went in by SQL and isn't counted.
    EXPECT_EQ(pessoas.TotalRegistrosGravados, 3);
}

TEST_F(Pessoas, APersonThatLacksSomethingIsRefused)
{
    auto &pessoas = ControlePessoa();
    TPessoaRecord semTipo = Registro("Ana", CPF), errada = Registro("Ana", CPF);
    semTipo.TIPOINSCR = 0;
    // The check digit of 25104085 is 2: the weights 9 down to 2 give 119, 119 mod 11 is 9, and 11
    // - 9 is 2. Ending in 3, the number is invalid.
    errada.INSCRESTAD = "251.040.853";
    // Each record lacks one required thing: the name, the registration, the state or the type of
    // registration.
    for (const TPessoaRecord &pessoa : {Registro("", CPF), Registro("Ana", ""), Registro("Ana", CPF, ""), semTipo})
        EXPECT_THAT([&] { pessoas.InserirPessoa(pessoa); },
                    ThrowsMessage<Exception>("nUtilPessoa: Tentando inserir pessoa sem os campos obrigatórios"));
    EXPECT_THAT([&] { pessoas.InserirPessoa(errada); }, ThrowsMessage<Exception>(HasSubstr("Inscrição Estadual inválida")));
    pessoas.LimparCDS();
    EXPECT_THROW(pessoas.InserirPessoa(Registro("Ana", "")), Exception) << "Santa Catarina is still in Brazil";
    // Each of these means "no state registration", so there is no check digit to verify. The same
    // CPF goes in four times: a repeated registration is no reason to refuse a person.
    for (const char *isenta : {"ISENTO", "0", "000.000.000", ""}) {
        errada.INSCRESTAD = isenta;
        EXPECT_GT(pessoas.InserirPessoa(errada), 0) << isenta;
    }
    // The four exempt persons. Records refused with an exception never got as far as being
    // counted.
    EXPECT_EQ(pessoas.TotalRegistrosGravar, 4);

    // What only the database knows ends in the list of errors.
    EXPECT_EQ(pessoas.InserirPessoa(Registro("Ana", CNPJ, "ZZ")), -1);
    EXPECT_TRUE(pessoas.GetValorCampo("CODIGOPESSOA").IsNull());
    ASSERT_EQ(pessoas.ListaErrosPessoa.size(), 1);
    EXPECT_THAT(pessoas.ListaErrosPessoa[0].toStdString(),
                HasSubstr(" | CDS: cdsPessoa | CNPJ/CPF/CEI: 11.222.333/0001-81 | Razão Social: Ana"));
    EXPECT_FALSE(pessoas.EncontrarPessoaPorInscrFed(CNPJ)) << "nothing of it stays";
    // The failed insert was attempted, so this total rises to 5 while the one of written records
    // stays at 4.
    EXPECT_EQ(pessoas.TotalRegistrosGravar, 5);
    EXPECT_EQ(pessoas.TotalRegistrosGravados, 4);
}

TEST_F(Pessoas, ACodeThatWasTakenMeanwhileIsReplaced)
{
    // Plays the other station: when John's row is about to enter the empty table with code 1, a
    // separate transaction commits a person with that very code. John's insert then collides and
    // is repeated with code 2. The intruder has another name, so the trigger doesn't set itself
    // off.
    Executar(
        "create trigger TOUTRA for PESSOA before insert as begin if (new.NOMEPESSOA = 'John' and not exists (select 1 from PESSOA)) then "
        "in autonomous transaction do insert into PESSOA (CODIGOPESSOA, NOMEPESSOA) values (new.CODIGOPESSOA, 'De outra estação'); end");
    EXPECT_EQ(ControlePessoa().InserirPessoa(Registro("John", "", "EX")), 2);
    EXPECT_EQ(Valor("select INSCRFEDERAL from PESSOA where CODIGOPESSOA = 2").AsString(), "00000000002");
}

TEST_F(Pessoas, OnlyListedColumnsChange)
{
    Incluir(1, "Ana", CNPJ);
    auto &pessoas = ControlePessoa();
    // Nobody has been searched for yet, so there is no current person to change.
    EXPECT_EQ(pessoas.AlterarPessoa(Registro("Ninguém", ""), {"NOMEPESSOA"}), -1);
    ASSERT_TRUE(pessoas.EncontrarPessoaPorCodigo(1));
    TPessoaRecord pessoa;
    EXPECT_EQ(pessoas.PegarPessoar(pessoa), 1);
    // Incluir never set SUFRAMA, NUMENDERPESSOA or INSCRESTAD. A column without a value that is
    // read into the record and handed back must not pass for a change.
    EXPECT_EQ(pessoas.AlterarPessoa(pessoa, {"NOMEPESSOA", "INSCRFEDERAL", "SUFRAMA", "NUMENDERPESSOA", "INSCRESTAD"}), 1);
    EXPECT_EQ(Valor("select count(*) from LOGGERAL").AsInteger(), 0) << "nothing differs";

    pessoa.NOMEPESSOA = "Ana Maria";
    pessoa.EMAIL = "ana@exemplo.br";
    // Filled in but not listed in the call below, so the column stays null and is shown as "-".
    pessoa.BAIRROENDERPESSOA = "Centro";
    // Column names are matched without regard to case.
    EXPECT_EQ(pessoas.AlterarPessoa(pessoa, {"nomepessoa", "EMAIL"}), 1);
    EXPECT_EQ(Valor("select NOMEPESSOA || ' ' || EMAIL || ' ' || coalesce(BAIRROENDERPESSOA, '-') from PESSOA").AsString(),
              "Ana Maria ana@exemplo.br -");
    // The name leaves its old value in SPEDFIS0175 under number 3; the changed e-mail leaves no
    // row there.
    EXPECT_EQ(Valor("select list(NUMCAMPO || ' ' || VLRANTERIOR) from SPEDFIS0175").AsString(), "3 Ana");
    EXPECT_EQ(Valor("select CODIGOLOGOPERACAO from LOGGERAL").AsInteger(), 10);
    EXPECT_THAT((std::vector{pessoas.TotalRegistrosGravar, pessoas.TotalRegistrosGravados, pessoas.TotalRegistrosGravar0175,
                             pessoas.TotalRegistrosGravados0175}),
                ElementsAre(1, 1, 2, 1));
}

TEST_F(Pessoas, ARefusedChangeLeavesNoTrace)
{
    Incluir(1, "Ana", CNPJ);
    auto &pessoas = ControlePessoa();
    ASSERT_TRUE(pessoas.EncontrarPessoaPorInscrFed(CNPJ));
    // The person itself is accepted; what belongs to it isn't.
    Executar("create trigger TRECUSA for LOGGERAL before insert as begin new.IDLOG = null; end");
    // Everything has to be undone together: the person's row, its history in SPEDFIS0175, the
    // counter, and also what is remembered, so that Ana is still current and still found by the
    // old CNPJ.
    EXPECT_THROW(pessoas.AlterarPessoa(Registro("Outro nome", CPF, "PR"), {"NOMEPESSOA", "INSCRFEDERAL", "SIGLAESTADO"}), EDatabaseError);
    EXPECT_EQ(Valor("select NOMEPESSOA || ' ' || SIGLAESTADO from PESSOA").AsString(), "Ana SC");
    EXPECT_EQ(Valor("select count(*) from SPEDFIS0175").AsInteger(), 0);
    EXPECT_EQ(pessoas.GetValorCampo("NOMEPESSOA").AsString(), "Ana");
    EXPECT_TRUE(pessoas.EncontrarPessoaPorInscrFed(CNPJ));
    EXPECT_EQ(pessoas.TotalRegistrosGravados, 0);

    Executar("drop trigger TRECUSA");
    // With the trigger gone the same object accepts the change of name, so the failure left
    // nothing behind that blocks it.
    EXPECT_EQ(pessoas.AlterarPessoa(Registro("Outro nome", CNPJ), {"NOMEPESSOA"}), 1);
    EXPECT_EQ(Valor("select count(*) from SPEDFIS0175").AsInteger(), 1);
}

TEST_F(Pessoas, AFileChangesAParticipantOrAddsIt)
{
    Incluir(1, "Ana", CNPJ);
    Incluir(2, "John", "00000000002", "EX");
    auto &pessoas = ControlePessoaSPED();
    Executar("update PESSOA set EMAIL = 'ana@casa.br', NUMEROFONE = 5 where CODIGOPESSOA = 1");
    pessoas.AlterarPessoaCampos = {"NOMEPESSOA", "CEPENDERPESSOA", "EMAIL", "NUMEROFONE"};
    EXPECT_TRUE(pessoas.ProcurarPessoa(CNPJ, true, 0)) << "persons stay as they are";
    pessoas.PodeAlterarPessoa = true;
    EXPECT_TRUE(pessoas.ProcurarPessoa(CNPJ, false, 0));
    // Ana exists, yet the answer is false: with the second argument true and PodeAlterarPessoa
    // set, the person still has to go through InserirPessoaSped, which changes it and returns its
    // code instead of adding another.
    EXPECT_FALSE(pessoas.ProcurarPessoa("Ana", true, TnUtilPessoaSPED::PorNome));
    TPessoaRecord pessoa = Registro("Ana Maria", CNPJ);
    pessoa.CEPENDERPESSOA = "89201000";
    pessoa.EMAIL = "ana@exemplo.br";
    pessoa.CODIGOMUNIC = 1;
    EXPECT_EQ(pessoas.InserirPessoaSped(pessoa, 0, false), 1);
    // Name and CEP come from the file, the CEP with its mask. EMAIL is listed and differs, but the
    // address already in the table stays, and so does NUMEROFONE, for which the record has no
    // value.
    EXPECT_EQ(Valor("select NOMEPESSOA || ' ' || CEPENDERPESSOA || EMAIL || NUMEROFONE from PESSOA where CODIGOPESSOA = 1").AsString(),
              "Ana Maria 89.201-000ana@casa.br5");

    EXPECT_FALSE(pessoas.ProcurarPessoa(CPF, true, 0));
    pessoa.INSCRFEDERAL = CPF;
    pessoa.INSCRESTAD = "251040852";
    pessoa.CEPENDERPESSOA = "89201-000";
    EXPECT_EQ(pessoas.InserirPessoaSped(pessoa, TnUtilPessoaSPED::PorNome, false), 3);
    // The record carries municipality 1 and an e-mail, but the new person gets neither. EMAIL must
    // be empty rather than null here, since a null would make the whole concatenation null.
    EXPECT_EQ(
        Valor("select INSCRESTAD || ' ' || CEPENDERPESSOA || ' ' || coalesce(CODIGOMUNIC, '-') || EMAIL from PESSOA where CODIGOPESSOA = 3")
            .AsString(),
        "251.040.852 89.201-000 -");
    // True for the person just added, who has a state registration, and false below for John, who
    // has none.
    EXPECT_TRUE(pessoas.GetContribuinte());

    EXPECT_TRUE(pessoas.ProcurarPessoaExterior("P-123", "John", false)) << "by name, since the registration is unknown";
    EXPECT_FALSE(pessoas.GetContribuinte());
    EXPECT_FALSE(pessoas.ProcurarPessoaExterior("P-123", "Ana Maria", false)) << "who lives in Brazil";
}

TEST_F(Pessoas, AProducerIsRegisteredOnceForEachOfItsFarms)
{
    Incluir(1, "Produtor", CPF);
    Executar("update PESSOA set PRODUTRURAL = '1', SEQUENCIA = 4, CODIGOMUNIC = 1");
    auto &pessoas = ControlePessoaSPED();
    TPessoaRecord pessoa = Registro("Produtor", CPF);
    pessoa.CODIGOMUNIC = 1;
    // The search has to come first, because VerificarReinclusaoProdRural starts from the person it
    // found. The result is the code of the person that stands for this farm.
    const auto verificar = [&](const char *inscricao) {
        EXPECT_TRUE(pessoas.ProcurarPessoa(CPF, false, 0));
        pessoa.INSCRESTAD = inscricao;
        return pessoas.VerificarReinclusaoProdRural(pessoa, 0);
    };
    // An exempt producer names no farm, so person 1 serves.
    EXPECT_EQ(verificar("ISENTO"), 1);
    EXPECT_EQ(verificar("251040852"), 2);
    // The new farm continues the producer's sequence, 4 + 1 = 5, and its masked registration goes
    // into both INSCRPROD and INSCRESTAD.
    EXPECT_EQ(Valor("select SEQUENCIA || ' ' || INSCRPROD || ' ' || INSCRESTAD || ' ' || PRODUTRURAL from PESSOA where CODIGOPESSOA = 2")
                  .AsString(),
              "5 251.040.852 251.040.852 1");
    EXPECT_EQ(verificar("251040852"), 2) << "the farm is known";
    EXPECT_EQ(Valor("select count(*) from PESSOA").AsInteger(), 2);

    // Others take over what the file says, unless their registration has several persons.
    Executar("update PESSOA set PRODUTRURAL = '0'");
    // PRODUTRURAL was changed by SQL, so the persons remembered with '1' must be dropped first.
    pessoas.LimparControle();
    pessoas.PodeAlterarPessoa = true;
    pessoas.AlterarPessoaCampos = {"NOMEPESSOA"};
    pessoa.NOMEPESSOA = "Outro nome";
    EXPECT_EQ(verificar("251040852"), 1);
    EXPECT_EQ(Valor("select count(*) from PESSOA where NOMEPESSOA = 'Produtor'").AsInteger(), 2);
    // Now the CPF belongs to a single person, who may take the new name. The deletion is noticed
    // without LimparControle.
    Executar("delete from PESSOA where CODIGOPESSOA = 2");
    EXPECT_EQ(verificar("251040852"), 1);
    EXPECT_EQ(Valor("select NOMEPESSOA from PESSOA").AsString(), "Outro nome");
}

TEST_F(Pessoas, ANameLongerThanItsColumnIsOnePerson)
{
    auto &pessoas = ControlePessoaSPED();
    // Stored without the line break and cut to the width of the column. Searches have to shorten
    // the text in the same way, or the person would not be recognised and each file would add it
    // again.
    const QString nome = "Linha\n" + QString(400, 'x');
    const int64_t codigo = pessoas.InserirPessoaSped(Registro(nome, "", "EX"), TnUtilPessoaSPED::PorNome, false);
    ASSERT_GT(codigo, 0);
    EXPECT_TRUE(pessoas.ProcurarPessoa(nome, false, TnUtilPessoaSPED::PorNome));
    // Until here the answer could come from memory; now the long name has to match the shortened
    // one in the table.
    pessoas.LimparControle();
    EXPECT_TRUE(pessoas.ProcurarPessoaExterior("", nome, false));
    EXPECT_EQ(pessoas.GetValorCampo("CODIGOPESSOA").AsInteger(), codigo);
}

TEST_F(Pessoas, WhomTheCallersRollbackTookBackIsNotFoundAnyMore)
{
    // InserirPessoa works inside the caller's transaction, so RollBack removes the row, and what
    // was remembered about it has to go too.
    nDMConexao.StartTransaction();
    ASSERT_GT(ControlePessoa().InserirPessoa(Registro("Desfeita", CNPJ)), 0);
    nDMConexao.RollBack();
    EXPECT_FALSE(ControlePessoa().EncontrarPessoaPorInscrFed(CNPJ));
}
