/*
 * Drives the tabs of the person's form through their data modules, against a database that the
 * fixture fills anew for each test. SetUp opens the packages, inserts the rows and only then opens
 * TnMobDMPESSOA with its form. A test fetches a tab with Da, types into it with Digitar and
 * compares the answer: an empty string when the row was posted, otherwise the refused field and
 * its message. What was stored is then read back by SQL, or from the field itself.
 */
#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nLinkCampo.h"
#include "realtymenuDMPESSOARELACAO_U.h"

namespace {

/// Person 1 is Ana, 2 a company and 3 a lottery shop; addresses 1 in Blumenau and 2 in Recife. What is known of a person stands
/// in the tabs of its form.
class DadosDaPessoa : public BancoDeTeste {
protected:
    // The rows are inserted before the persons' dataset is opened, so that Da can locate each of
    // them in it.
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        for (const char *pacote : Pacotes)
            AbrirPacote(pacote);
        const auto pessoa = [](int codigo, const char *nome, int tipo) {
            Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (?, ?, ?)", {codigo, nome, tipo});
        };
        pessoa(1, "Ana Souza", 1);
        pessoa(2, "Aurora Ltda", 2);
        pessoa(3, "Lotérica Sorte", 2);
        Executar("update ESTADO set MASCINSCRESTAD = '999.999.999' where SIGLAESTADO = 'SC'");
        // Blumenau is written out in full because its mask for municipal registrations matters
        // here; Recife, from CriarMunicipio below, stands for a place without one.
        Executar(
            "insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC, MASCINSCRMUNIC) values ('SC', 1, 10, 'Blumenau', '99.999-9')");
        CriarMunicipio(20, "Recife", "PE", 1);
        Executar("insert into BAIRRO values (1, 'Centro')");
        Executar("insert into LOGRADORO values (1, 'Sete de Setembro')");
        Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
        Executar("insert into ENDERECO values (1, 10, 1, 1, 1, null, null, null)");
        Executar("insert into ENDERECO values (2, 20, 1, 1, 1, null, null, null)");
        pessoas = dynamic_cast<TnDMClientDataSet *>(&ExigirDM("TnMobDMPESSOA"));
        pessoas->nClientDataSetOpen();
        pessoas->CriarForm();
    }
    // Modules are destroyed while the packages are still open, and the packages then close in the
    // reverse of the order in which they were opened.
    void TearDown() override
    {
        DestruirTodosDM();
        std::for_each(std::rbegin(Pacotes), std::rend(Pacotes), FecharPacote);
        BancoDeTeste::TearDown();
    }

    /// A tab of the person's form.
    TnDMClientDataSet &Da(int pessoa, const QString &classe) const
    {
        // All tabs hang on this one dataset, so its current person decides what they show. A later
        // call for another person also moves the tabs that a test already holds by reference.
        pessoas->nClientDataSet.Locate("CODIGOPESSOAFIN", pessoa);
        for (int i = 0; i < pessoas->DetalheCount(); ++i)
            if (TnDMClientDataSet &detalhe = *pessoas->GetDetalhes(i); detalhe.ClassName() == classe) {
                // A tab gets its form the first time it is asked for and keeps it for later calls.
                if (!detalhe.Form())
                    detalhe.CriarForm();
                return detalhe;
            }
        // A class that is no tab of the form ends the test with its name, so callers never get a
        // null.
        throw Exception(classe);
    }
    /// A row as the person types it; answers why it was refused.
    static QString Digitar(TnDMClientDataSet &cadastro, std::initializer_list<std::pair<const char *, const char *>> valores)
    {
        // A refusal may come from SetText or from Post. Nothing is cancelled after it, so what was
        // already typed is still pending when the next call goes on with the same row. Exceptions
        // other than EnField pass through and fail the test.
        try {
            for (const auto &[campo, texto] : valores) {
                // No Append is needed for a first row: on an empty tab this begins one, as the
                // company's first registration shows.
                cadastro.nClientDataSet.Edit();
                cadastro.Campo(campo).SetText(texto);
            }
            cadastro.nClientDataSet.Post();
        } catch (const EnField &erro) {
            return erro.Campo + u' ' + erro.Message();
        }
        return {};
    }

    static constexpr const char *Pacotes[] = {"realtydict", "realtyaddress", "realtydesk", "realtyparties"};
    TnDMClientDataSet *pessoas = nullptr;
};

}

TEST_F(DadosDaPessoa, ACompanysRegistrationsAreWrittenAsWhereItIsPrescribes)
{
    // Both references belong to person 2, so neither call moves the form away from the other's
    // rows.
    TnDMClientDataSet &empresa = Da(2, "TnMobDMPESSOAJURIDICA"), &enderecos = Da(2, "TnMobDMPESSOAENDERECO");
    EXPECT_EQ(Digitar(empresa, {{"INSCMUNICIPAL", "isento"}}), "") << "it has no address yet";
    EXPECT_EQ(Digitar(enderecos, {{"CODIGOENDERECO", "1"}}), "");
    // The digits are typed bare and the masks of the address fill in the rest: 99.999-9 turns
    // 123456 into 12.345-6, and 999.999.999 turns 123456789 into 123.456.789.
    EXPECT_EQ(Digitar(empresa, {{"INSCMUNICIPAL", "123456"}, {"INSCESTADUAL", "123456789"}}), "");
    EXPECT_EQ(Valor("select INSCMUNICIPAL || ' ' || INSCESTADUAL from PESSOAJURIDICA where CODIGOPESSOAFIN = 2"),
              Variant("12.345-6 123.456.789"));
    // Two digits can't fill a mask of nine. The refused text is still in the field when the next
    // call types over it.
    EXPECT_EQ(Digitar(empresa, {{"INSCESTADUAL", "12"}}), "INSCESTADUAL \"12\" não tem a forma ___.___.___.");
    // The word for an exempt company passes in spite of the mask, and is kept in capitals.
    EXPECT_EQ(Digitar(empresa, {{"INSCESTADUAL", "isento"}}), "");
    EXPECT_EQ(empresa.Campo("INSCESTADUAL").Text(), "ISENTO");

    // This changes the address row already there, so the company now has its only address in
    // Recife. Leaving the field is simulated by hand, after which its mask must be empty.
    EXPECT_EQ(Digitar(enderecos, {{"CODIGOENDERECO", "2"}}), "");
    empresa.PegarDefinicao("INSCMUNICIPAL").OnExit(empresa.Campo("INSCMUNICIPAL"));
    EXPECT_EQ(empresa.PegarDefinicao("INSCMUNICIPAL").EditMask, "") << "Recife prescribes nothing";
}

TEST_F(DadosDaPessoa, WhatAPersonHasOnceIsOneRow)
{
    TnDMClientDataSet &ana = Da(1, "TnMobDMPESSOAFISICA");
    // The state of marriage is typed as its label but stored as a code, and the state's letters
    // are raised to capitals; the two columns joined therefore read 1SC.
    EXPECT_EQ(Digitar(ana, {{"ESTADOCIVIL", "Casado(a)"}, {"CODIGOMUNICIPIONATURALIDADE", "10"}, {"RGESTADO", "sc"}}), "");
    EXPECT_EQ(Valor("select ESTADOCIVIL || RGESTADO from PESSOAFISICA where CODIGOPESSOAFIN = 1"), Variant("1SC"));
    // With its points and dash the number has 12 characters, over the limit of 10; the bare digits
    // are 9.
    EXPECT_EQ(Digitar(ana, {{"RGNUMERO", "12.345.678-9"}}), "RGNUMERO O número tem mais de 10 caracteres. Informe-o sem pontos e traços.");
    EXPECT_EQ(Digitar(ana, {{"RGNUMERO", "123456789"}}), "");
    // Both tabs already have their row at this point, so another can't be inserted, but the
    // existing one can be deleted.
    for (TnDMClientDataSet *unico : {&ana, &Da(2, "TnMobDMPESSOAJURIDICA")}) {
        EXPECT_FALSE(unico->ActionFormLigada(nActFInserir));
        EXPECT_TRUE(unico->ActionFormLigada(nActFExcluir));
    }
}

TEST_F(DadosDaPessoa, OnlyANaturalPersonsWorkplaceHasTheNameOfACompany)
{
    for (const int pessoa : {1, 2}) {
        TnDMClientDataSet &enderecos = Da(pessoa, "TnMobDMPESSOAENDERECO");
        // The row is never posted: all types are tried on it, and Cancel drops it before the next
        // person's turn.
        enderecos.nClientDataSet.Append();
        EXPECT_FALSE(enderecos.Campo("NOMEEMPRESA").Visible);
        // For person 1, types 1 and null show the company's name while 0 and 2 hide it. For person
        // 2, a company itself, it stays hidden with each of them.
        for (const auto &[tipo, trabalho] : {std::pair<Variant, bool>{1, true}, {0, false}, {{}, true}, {2, false}}) {
            enderecos.Campo("TIPOENDERECO") = tipo;
            EXPECT_EQ(enderecos.Campo("NOMEEMPRESA").Visible, trabalho && pessoa == 1) << pessoa << " " << tipo.AsInteger();
        }
        enderecos.nClientDataSet.Cancel();
    }
}

TEST_F(DadosDaPessoa, AReferenceCanBeCalled)
{
    TnDMClientDataSet &referencias = Da(1, "TnMobDMPESSOAREFERENCIA");
    // A name alone isn't enough, and a telephone of 0 counts as no number. The second call
    // continues the row that the first one left unposted.
    EXPECT_EQ(Digitar(referencias, {{"DSREFERENCIA", "Padaria"}}), "TELEFONE Campo vazio ou número inválido, por favor verifique!");
    EXPECT_EQ(Digitar(referencias, {{"TELEFONE", "0"}}), "TELEFONE Campo vazio ou número inválido, por favor verifique!");
    // Emptied so that the first round below types the raw number. The second round finds a value
    // and types the formatted text, which must come through unchanged instead of being formatted
    // twice.
    referencias.Campo("TELEFONE").Clear();
    for (const char *observacao : {"de manhã", "à tarde"}) { // its own form is read again
        EXPECT_EQ(Digitar(referencias,
                          {{"OBSERVACAO", observacao},
                           {"TELEFONE", referencias.Campo("TELEFONE").IsNull() ? "4733334444 r 25" : "(47) 3333.4444 / Ramal: 25"}}),
                  "");
        EXPECT_EQ(referencias.Campo("TELEFONE").AsString(), "(47) 3333.4444 / Ramal: 25");
    }
}

TEST_F(DadosDaPessoa, OnlyHusbandAndWifeHaveAPropertyRegime)
{
    TnDMClientDataSet &relacoes = Da(1, "TnMobDMPESSOARELACAO");
    EXPECT_FALSE(relacoes.EdEnabledField("CODIGOREGIMEUNIAO"));
    // A spouse without a regime is refused, and the message starts with the name of the field that
    // is lacking. Changing the relation to a director closes that field again and lets the same
    // row be posted.
    EXPECT_TRUE(Digitar(relacoes, {{"CODIGOPESSOARELACIONADA", "2"}, {"TIPORELACIONAMENTO", "Cônjuge"}}).startsWith("CODIGOREGIMEUNIAO "));
    EXPECT_TRUE(relacoes.EdEnabledField("CODIGOREGIMEUNIAO"));
    EXPECT_EQ(Digitar(relacoes, {{"TIPORELACIONAMENTO", "Diretor"}}), "");
    EXPECT_FALSE(relacoes.EdEnabledField("CODIGOREGIMEUNIAO"));

    // The type is changed behind the module's back, so no typing can trigger the change: reading
    // the row again has to open the field and make it required.
    Executar("update PESSOARELACAO set TIPORELACIONAMENTO = 0");
    relacoes.Refresh();
    EXPECT_TRUE(relacoes.EdEnabledField("CODIGOREGIMEUNIAO") && relacoes.Campo("CODIGOREGIMEUNIAO").Required);
    // The field is closed by hand to show that ConfigurarCampoRegimeUniao works out its state from
    // the row, whatever it was before.
    relacoes.EdEnabledField("CODIGOREGIMEUNIAO", false);
    dynamic_cast<realtymenuDMPESSOARELACAO_U::TnMobDMPESSOARELACAO &>(relacoes).ConfigurarCampoRegimeUniao();
    EXPECT_TRUE(relacoes.EdEnabledField("CODIGOREGIMEUNIAO"));
}

TEST_F(DadosDaPessoa, RolesMakeTheListsOfPersons)
{
    TnDMClientDataSet &grupos = Da(1, "TnMobDMPESSOAGRUPO");
    for (const char *grupo : {"Angariador(a)", "Proprietário(a)", "Inquilino(a)", "Fiador(a)", "Lotérica"}) {
        // Each role needs a row of its own; without Append, Digitar would overwrite the one
        // before.
        grupos.nClientDataSet.Append();
        EXPECT_EQ(Digitar(grupos, {{"TIPOGRUPOPESSOA", grupo}}), "");
    }
    EXPECT_EQ(Digitar(Da(3, "TnMobDMPESSOAGRUPO"), {{"TIPOGRUPOPESSOA", "Lotérica"}}), "");
    // Person 2 gets the lottery row without the role, and Ana has the role without the row. Only
    // person 3 has both, so the list of lottery shops must hold just that one.
    Executar("insert into PESSOALOTERICA (CODIGOPESSOAFIN) values (2)");
    Executar("insert into PESSOALOTERICA (CODIGOPESSOAFIN) values (3)");
    for (const auto &[consulta, nome] :
         {std::pair("TnMobDCPessoaAngariador", "Ana Souza"), std::pair("TnMobDCPESSOAPROPRIETARIO", "Ana Souza"),
          std::pair("TnMobDCPESSOAINQUILINO", "Ana Souza"), std::pair("TnMobDCPessoaFiador", "Ana Souza"),
          std::pair("TnMobDCPESSOALOTERICA", "Lotérica Sorte")}) {
        auto &lista = dynamic_cast<TnDMClientDataSet &>(ExigirDM(consulta));
        lista.nClientDataSetOpen();
        EXPECT_EQ(lista.nClientDataSet.RecordCount(), 1) << consulta;
        EXPECT_EQ(lista.Campo("NOME").AsString(), QString(nome)) << consulta;
    }

    Executar("update PESSOAGRUPO set LCTOSYS = '1' where TIPOGRUPOPESSOA = 1");
    // The call for person 3 moved the form, so it is brought back to Ana before her roles are read
    // again with the new mark.
    Da(1, "TnMobDMPESSOAGRUPO").Refresh();
    for (const char *grupo : {"0", "1"}) {
        grupos.nClientDataSet.Locate("TIPOGRUPOPESSOA", grupo);
        // Role 0 is deleted without complaint, while role 1 carries the mark of the system and
        // raises. The catch can't notice a missing exception; the list after the loop does, as it
        // must still have 1 but no longer 0.
        try {
            grupos.nClientDataSet.Delete();
        } catch (const Exception &erro) {
            EXPECT_EQ(erro.Message(), "Esse grupo foi adicionado pelo sistema. Sem permissão para exclusão.");
        }
    }
    EXPECT_EQ(Valor("select list(TIPOGRUPOPESSOA) from PESSOAGRUPO where CODIGOPESSOAFIN = 1"), Variant("1,2,10,12"));
}

TEST_F(DadosDaPessoa, EachListOfPersonsHasItsOwnRoleOnly)
{
    // Each query is paired with the role that it must select. The person's number is 100 plus the
    // role, so role 10 belongs to person 110 and a wrong row can be told by its number.
    const std::pair<const char *, int> listas[] = {{"TnMobDCPessoaAngariador", 0},
                                                   {"TnMobDCPESSOAPROPRIETARIO", 1},
                                                   {"TnMobDCPESSOAINQUILINO", 2},
                                                   {"TnMobDCPessoaFiador", 10},
                                                   {"TnMobDCPESSOALOTERICA", 12}};
    for (const auto &[consulta, grupo] : listas) {
        CriarPessoa(100 + grupo);
        Executar("insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA) values (?, ?)", {100 + grupo, grupo});
        // Everyone gets a lottery row, so that only the role can keep the others out of the
        // lottery list.
        Executar("insert into PESSOALOTERICA (CODIGOPESSOAFIN) values (?)", {100 + grupo});
    }
    for (const auto &[consulta, grupo] : listas) {
        auto &lista = dynamic_cast<TnDMClientDataSet &>(ExigirDM(consulta));
        lista.nClientDataSetOpen();
        EXPECT_EQ(lista.nClientDataSet.RecordCount(), 1) << consulta;
        EXPECT_EQ(lista.Campo("CODIGOPESSOAFIN").AsInteger(), 100 + grupo) << consulta;
    }
}

TEST_F(DadosDaPessoa, AnAccountantIsFoundAmongThePersonsWithCivilData)
{
    Executar("update PESSOAFINANCEIRO set INSCFEDERAL = '529.982.247-25' where CODIGOPESSOAFIN = 1");
    // Posting this tab creates Ana's row of civil data, without which she couldn't be found as an
    // accountant.
    Digitar(Da(1, "TnMobDMPESSOAFISICA"), {{"ESTADOCIVIL", "Casado(a)"}});
    const TField &contador = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnMobDMEMPRESA")).Campo("CODIGOPESSOACONTADOR");
    // Part of the name is enough, whatever its case, and the federal number is found without its
    // points and dash.
    for (const char *texto : {"ana", "52998224725"})
        EXPECT_EQ(TnLinkCampo(contador).Buscar(texto).Chave, VariantList{1}) << texto;
    // Aurora exists as a person but has no civil data, so the search gives no key.
    EXPECT_TRUE(TnLinkCampo(contador).Buscar("aurora").Chave.empty());

    // This module stands on its own, not under the person's form, so the user has to say whose
    // data they are. As a tab, the same class hides the field because the form already names the
    // person.
    TnDMClientDataSet &sozinho = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnMobDMPESSOAFISICA"));
    sozinho.CriarForm();
    EXPECT_TRUE(sozinho.Campo("CODIGOPESSOAFIN").Visible) << "a new one is added without the person's form";
    EXPECT_FALSE(Da(1, "TnMobDMPESSOAFISICA").Campo("CODIGOPESSOAFIN").Visible);
}
