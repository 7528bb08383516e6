/*
 * Checks what is peculiar to the enterprise product: persons sharing a number, links to clients
 * and establishments, service contracts ending with their client, and messages to the client
 * central. The tests drive the real registries over a fresh database and read the result back by
 * SQL, so that they see what was stored and not just what the dataset holds. Questions to the user
 * are answered by a TnRespostas in scope, which hands out its answers in order and keeps the
 * questions. The second fixture adds a local HTTP server whose queued responses play the central.
 */
#include "nCadastrosDeTeste.h"
#include "nDialogos.h"
#include "nPessoas.h"
#include "nServidorDeTeste.h"

namespace {

/// Persons of the enterprise product.
class Financeiras : public Pessoas {
protected:
    void SetUp() override
    {
        // The product has to be set before the base opens the plug-ins: the package picks the
        // class behind "TnMobDMPESSOA" while it is being registered, and a later change would
        // leave the real-estate class in place.
        Programa().Produto = 0;
        Pessoas::SetUp();
    }
    // Each call appends one more Ana with the same number and leaves the cursor on her. From the
    // second call on the registry asks about the repeated number, so an answer must be ready by
    // then.
    static TnDMClientDataSet &ComAna()
    {
        TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
        Incluir(pessoas, {{"NOME", "Ana Souza"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
        return pessoas;
    }
    // Edit may be called on a record that is already being edited: values set before stay pending
    // and go out with this Post.
    static void Mudar(TnDMClientDataSet &cadastro, const char *campo, const Variant &valor)
    {
        cadastro.nClientDataSet.Edit();
        cadastro.Campo(campo) = valor;
        cadastro.nClientDataSet.Post();
    }
};

}

TEST_F(Financeiras, TheirSequenceComesBackWithTheirNumber)
{
    TnDMClientDataSet &pessoas = ComAna();
    // Answers the question that the second Ana raises about her number.
    TnRespostas respostas{"Sim"};
    ComAna();
    pessoas.nClientDataSet.Edit();
    // Nobody else has this number, so the sequence drops to 0. With the old number back, the one
    // other Ana is counted again and gives 1; the record doesn't count itself.
    pessoas.Campo("INSCFEDERAL").SetText("11144477735");
    EXPECT_EQ(pessoas.Campo("SEQUENCIA").AsInteger(), 0);
    pessoas.Campo("INSCFEDERAL").SetText("52998224725");
    EXPECT_EQ(pessoas.Campo("SEQUENCIA").AsInteger(), 1);
}

TEST_F(Financeiras, AClientIsFoundByNameAndNumber)
{
    // Two clients share the number on purpose, so that the number alone can't decide and a choice
    // has to be offered.
    for (const int codigo : {77, 78})
        Executar("insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, INSCRFEDERAL) values (:C, 'João ' || :C, '529.982.247-25')", {codigo});
    Executar("insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, INSCRFEDERAL) values (79, 'Aurora', '11.222.333/0001-81')");
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    // Only a form opened for inserting looks for the client; without this the code would stay
    // empty.
    pessoas.CriarForm().FormInsercao = true;
    TnRespostas respostas{"João 78", ""};
    Incluir(pessoas, {{"NOME", "João"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
    EXPECT_EQ(pessoas.Campo("CODIGOPESSOA").AsInteger(), 78) << "of several the person chooses";
    const TnLinkCampo cliente(pessoas.Campo("CODIGOPESSOA"));
    EXPECT_EQ(cliente.Texto(), "João 78");
    // The name is found whatever its case, and the number without the signs with which it is
    // stored.
    for (const char *texto : {"aurora", "11222333000181"})
        EXPECT_EQ(cliente.Buscar(texto).Chave, VariantList{79}) << texto;
}

TEST_F(Financeiras, WhoIsWrittenOffTakesTheServicesAlong)
{
    TnDMClientDataSet &pessoas = ComAna();
    CriarEscritorio(1);
    Executar("insert into SERVICOESCRIT (CODIGOSERVICOESCRIT, DESCRSERVICOESCRIT) values (1, 'Honorários')");
    // One contract begins before the write-off of 2024-05-10 and one after it, as the two are
    // treated differently. The count in the subselect numbers them 0 and 1.
    for (const char *inicio : {"2024-01-01", "2024-06-01"})
        Executar("insert into SERVICOCONTRATO (CODIGOESCRIT, CODIGOSERVICOCONTRATO, CODIGOCLIENTE, CODIGOSERVICOESCRIT, DATAINICIO) "
                 "values (1, (select count(*) from SERVICOCONTRATO), 1, 1, ?)",
                 {inicio});
    // Folds all contracts into one text: end, client's write-off and note of each, with "-" for
    // null, since a null would make the whole concatenation null.
    const auto contratos = [] {
        return Valor(
            "select list(coalesce(DATABAIXA, '-') || ' ' || coalesce(DATABAIXACLIENTE, '-') || ' ' || coalesce(OBSERVBAIXACLIENTE, '-'), ', ') from SERVICOCONTRATO");
    };
    pessoas.CriarForm();
    TnRespostas respostas;
    // The note is set before the date, and both are stored by the one Post inside Mudar, so the
    // contracts receive them together.
    pessoas.nClientDataSet.Edit();
    pessoas.Campo("OBSERVBAIXACLIENTE") = "Mudou-se";
    Mudar(pessoas, "DATABAIXA", "2024-05-10");
    // The contract from January ends on the day of the write-off. The one from June would end
    // before it began, so it gets the client's date and note but no end, and the message names it.
    EXPECT_EQ(contratos(), Variant("2024-05-10 2024-05-10 Mudou-se, - 2024-05-10 Mudou-se"));
    ASSERT_EQ(respostas.Perguntas.size(), 1);
    EXPECT_TRUE(respostas.Perguntas[0].endsWith("início do contrato)\r\n\r\nHonorários (01/06/2024)"))
        << respostas.Perguntas[0].toStdString();

    // Taking the person back clears the client's date in both contracts, but neither reopens the
    // ended one nor removes the note.
    Mudar(pessoas, "DATABAIXA", {});
    EXPECT_EQ(contratos(), Variant("2024-05-10 - Mudou-se, - - Mudou-se"));
    EXPECT_EQ(respostas.Perguntas.size(), 1);

    // Both dates are null at this point, so the constraint can be added; from here on it makes the
    // database refuse the contracts' update, which must undo the person's update too.
    Executar("alter table SERVICOCONTRATO add constraint CONTRATOFECHADO check (DATABAIXACLIENTE is null)");
    EXPECT_THROW(Mudar(pessoas, "DATABAIXA", "2024-05-11"), Exception);
    EXPECT_EQ(pessoas.nClientDataSet.State(), dsEdit);
    EXPECT_TRUE(Valor("select DATABAIXA from PESSOAFINANCEIRO").IsNull()) << "a contract that can't follow keeps the person";
}

TEST_F(Financeiras, AnEstablishmentIsCopiedOnlyIntoThePersonThatNamesIt)
{
    CriarEmpresa(3);
    Executar("update ESTAB set BAIRROENDERESTAB = 'Centro', EMAIL = 'a@aurora.com.br'");
    // The fixture doesn't open the plug-in of the addresses, so a plain registry takes that class
    // name and gives the form the detail that is read below.
    nRegisterClass({"TnMobDMPESSOAENDERECO", TnDeclaracao::Ler("TnMobDMPESSOAENDERECO", "CommandText = 'select * from PESSOAENDERECO t_t'"),
                    FabricarDM<TnDMClientDataSet>});
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    pessoas.CriarForm();
    const auto copiar = [&] {
        pessoas.nClientDataSet.Append();
        pessoas.Campo("CODIGOEMPRESA") = 3;
        pessoas.Campo("CODIGOESTAB") = 1;
        // Nobody leaves a field here, so the handler that does the copying is called by hand.
        pessoas.PegarDefinicao("CODIGOESTAB").OnExit(pessoas.Campo("CODIGOESTAB"));
    };
    copiar();
    // The copy was announced but its person never stored. Had the announcement outlived the
    // Cancel, Ana would get the establishment's e-mail as a contact.
    pessoas.nClientDataSet.Cancel();
    ComAna();
    EXPECT_EQ(Valor("select count(*) from PESSOACONTATO"), Variant(0));

    copiar();
    // Code 1 is Ana's. The refused Post must keep the copy pending, because the second attempt
    // with code 2 still has to bring address and contact.
    pessoas.Campo("CODIGOPESSOAFIN") = 1; // taken: refused first
    EXPECT_THROW(pessoas.nClientDataSet.Post(), Exception);
    pessoas.Campo("CODIGOPESSOAFIN") = 2;
    pessoas.nClientDataSet.Post();
    EXPECT_EQ(pessoas.Campo("INSCFEDERAL").AsString(), "11.222.333/0001-81");
    EXPECT_EQ(Valor("select list(CODIGOPESSOAFIN || VALOR) from PESSOACONTATO"), Variant("2a@aurora.com.br"));
    EXPECT_EQ(pessoas.GetDetalhes(0)->nClientDataSet.RecordCount(), 1) << "the person sees the address at once";

    Executar("update ESTAB set DDDFONE = 47, NUMEROFONE = 32224444, DDDFAX = 4");
    // "Sim" accepts the number that person 2 already has; the second question is the notice about
    // the contacts.
    TnRespostas respostas{"Sim", ""};
    copiar();
    pessoas.nClientDataSet.Post();
    EXPECT_EQ(respostas.Perguntas.value(1), "Os contatos do estabelecimento não foram copiados:\r\nNúmero inválido, favor re-digitar.");
    EXPECT_EQ(Valor("select list(CODIGOPESSOAFIN) from PESSOAENDERECO"), Variant("2,3")) << "the person and its address are there";
    // One bad number drops the whole set of contacts, the valid phone included, while the person
    // and its address stay.
    EXPECT_EQ(Valor("select count(*) from PESSOACONTATO"), Variant(1));
    // The modules go before their class is taken from the register.
    DestruirTodosDM();
    nUnRegisterClass("TnMobDMPESSOAENDERECO");
}

TEST_F(Financeiras, ASavedOfficeIsWorkedOn)
{
    CriarEmpresa(3);
    Executar(
        "insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL, CODIGOEMPRESA, CODIGOESTAB) values (1, 'Aurora', 2, 3, 1)");
    CriarPessoa(2, "Ana", 1);
    int mostrada = 0;
    Selecao().ConfigurarVisual = [&] { ++mostrada; };
    TnDMClientDataSet &escritorios = Cadastro("TnMobDMEMPRESA");
    Incluir(escritorios, {{"CODIGOESCRIT", "1"}});
    EXPECT_EQ(ExternalVar("gCodigoEmpresa"), "3");
    Incluir(escritorios, {{"CODIGOESCRIT", "2"}});
    // The second office's person has no company, so the first office's company must leave the
    // selection and not linger there.
    EXPECT_FALSE(Selecao().Tem("CodigoEmpresa")) << "it has none";
    EXPECT_EQ(mostrada, 2) << "the main window names it";
    // The handler refers to a local counter and must not outlive it.
    Selecao().ConfigurarVisual = nullptr;
}

namespace {

/// In the maker's own installation, where persons are its clients.
class Clientes : public Financeiras {
protected:
    TnServidorDeTeste hulmo;
    void SetUp() override
    {
        Financeiras::SetUp();
        CriarINIProduto().Gravar("Enderecos", "Hulmo", hulmo.Endereco());
        CriarINIProduto().Gravar("Hulmo", "CNPJRevenda", "99.999.999/0001-91");
        Executar("alter table USUARIO add CODIGOREVENDA integer");
        Executar("insert into PERREVENDA (CODIGOREVENDA, NOMEREVENDA, CNPJREVENDA) values (3, 'Matriz', '99.999.999/0001-91')");
    }
    void TearDown() override
    {
        // This setting lives in the product's ini and not in the database, so it is removed by
        // hand.
        CriarINIProduto().Apagar("Hulmo", "CNPJRevenda");
        Financeiras::TearDown();
    }
    // Wraps the content as a SOAP result: "SetCliente" with "77" gives
    // <SetClienteResult>77</SetClienteResult>.
    static TnServidorDeTeste::TnResposta Resposta(const QByteArray &operacao, const QByteArray &conteudo)
    {
        return {200, "<Envelope><Body><R><" + operacao + "Result>" + conteudo + "</" + operacao + "Result></R></Body></Envelope>"};
    }
};

}

TEST_F(Clientes, TheClientCentralHearsOfThem)
{
    TnDMClientDataSet &pessoas = ComAna();
    TnFormulario &form = pessoas.CriarForm();
    TnAcaoForm *botao = form.FindAction("actAtualizardadosdeclientenaHulmo");
    ASSERT_TRUE(botao);
    EXPECT_FALSE(botao->Enabled()) << "she isn't a client yet";
    Executar("insert into PESSOAFININTERNA (CODIGOPESSOAFIN, CODIGOREVENDA, CLIENTEATIVO) values (1, 3, 1)");
    // The client row was inserted behind the registry's back; this call makes it judge the button
    // again.
    pessoas.ConfigurarCampo(nullptr);
    EXPECT_TRUE(botao->Enabled());

    TnRespostas respostas;
    // The first click uses up two responses and says nothing when both succeed; the second click
    // meets the 503 and reports it.
    hulmo.Respostas = {Resposta("SetCliente", "77"), Resposta("AtualizarContatos", "<Codigo>101</Codigo>"), {503, ""}};
    botao->Execute();
    EXPECT_EQ(hulmo.Pedidos.size(), 2u);
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    botao->Execute();
    ASSERT_EQ(respostas.Perguntas.size(), 1);
    EXPECT_TRUE(respostas.Perguntas[0].startsWith("Hulmo - PessoaFin:1 ") && respostas.Perguntas[0].endsWith("\r\n"))
        << respostas.Perguntas[0].toStdString();

    // No response is left in the queue, so the central can't confirm, and the deletion is given up
    // before the row is gone.
    EXPECT_THROW(pessoas.nClientDataSet.Delete(), Exception) << "the central would keep her as a client";
    hulmo.Respostas = {Resposta("PegarChaveCliente", "77"), Resposta("DesativarCliente", "<Codigo>100</Codigo>")};
    pessoas.nClientDataSet.Delete();
    EXPECT_TRUE(pessoas.nClientDataSet.IsEmpty());
    EXPECT_EQ(respostas.Perguntas.back(), "Cliente 77 desativado com sucesso.");
}

TEST_F(Clientes, TheListSaysWhoseTheyAre)
{
    ComAna();
    Executar("insert into PESSOAFININTERNA (CODIGOPESSOAFIN, CODIGOREVENDA, CLIENTEATIVO) values (1, 3, 1)");
    TnDMClientDataSet &lista = Cadastro("TnMobDCPESSOA");
    lista.CriarForm();
    EXPECT_EQ(lista.Campo("NOMEREVENDA").AsString(), "Matriz");
    EXPECT_TRUE(lista.Campo("CODIGOREVENDA").Visible);
    TnDMClientDataSet &escritorios = Cadastro("TnMobDMEMPRESA");
    escritorios.CriarForm();
    EXPECT_TRUE(escritorios.Campo("CODIGOREVENDA").Visible);
    // Registries and remembered commands were made while the column existed. They are dropped
    // first, so that the ones below are set up against the table without it.
    DestruirTodosDM();
    nDMConexao.EsquecerComandos();
    Executar("alter table USUARIO drop CODIGOREVENDA");
    TnDMClientDataSet &comum = Cadastro("TnMobDCPESSOA");
    comum.CriarForm();
    EXPECT_FALSE(comum.Campo("CODIGOREVENDA").Visible);
    Cadastro("TnMobDMEMPRESA").CriarForm();
    EXPECT_FALSE(Cadastro("TnMobDMEMPRESA").Campo("CODIGOREVENDA").Visible);
}
