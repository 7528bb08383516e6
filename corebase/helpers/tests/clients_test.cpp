/*
 * Checks how a client's service contracts end and how clients are sent to the central, using a
 * test database and a local server that plays the central. The Hulmo fixture creates the
 * conditions under which data is sent, and single tests take one of them away. The server hands
 * out Respostas in order and keeps what it received in Pedidos, so the answers must be listed in
 * the order of the calls. TearDown restores the program's settings and the time limit.
 */
#include "nCadastrosDeTeste.h"
#include "nCripto.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nFinSFuncoes_U.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "zIriIntegracaoClientes_U.h"
#include <gmock/gmock.h>

using namespace zIriIntegracaoClientes_U;
using testing::HasSubstr;

namespace {

struct Clientes : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        // Both persons share one number and a name with "&", so the requests show that the
        // punctuation is removed and the name escaped.
        for (const int pessoa : {5, 6})
            Executar(
                "insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL, INSCFEDERAL) values (:P, 'Ana & Cia', 2, '11.222.333/0001-81')",
                {pessoa});
    }
};

/// The maker's installation, with its client central.
struct Hulmo : Clientes {
    TnServidorDeTeste servidor;
    TnIntegracaoClientesOutrosSistemas integracao;
    // Read when the fixture is built, before a test can lower the limit, so that TearDown can
    // restore it.
    const int limite = TnHTTP::TempoLimite;

    void SetUp() override
    {
        Clientes::SetUp();
        Programa().Produto = 0;
        integracao.FDeveIntegrarHulmo = true;
        // Leads the integration to the local server instead of the configured address.
        CriarINIProduto().Gravar("Enderecos", "Hulmo", servidor.Endereco());
        CriarINIProduto().Gravar("Hulmo", "CNPJRevenda", "99.999.999/0001-91");
        Executar("alter table USUARIO add CODIGOREVENDA integer");
        // The number equals the one in the settings above, which ties this installation to code 3.
        Executar("insert into PERREVENDA (CODIGOREVENDA, CNPJREVENDA) values (3, '99.999.999/0001-91')");
        // Only person 5 gets a row here. Person 6 has none and serves as the client without a
        // reseller or active status.
        Executar("insert into PESSOAFININTERNA (CODIGOPESSOAFIN, CODIGOREVENDA, CLIENTEATIVO) values (5, 3, 1)");
    }
    void TearDown() override
    {
        CriarINIProduto().Apagar("Hulmo", "CNPJRevenda");
        TnHTTP::TempoLimite = limite;
        Programa() = {};
        Clientes::TearDown();
    }
    static TnServidorDeTeste::TnResposta Resposta(const QByteArray &operacao, const QByteArray &conteudo)
    {
        // The element is named after the operation, as in SetClienteResult, so each answer fits
        // one call only.
        return {200, "<Envelope><Body><R><" + operacao + "Result>" + conteudo + "</" + operacao + "Result></R></Body></Envelope>"};
    }
};

}

TEST_F(Clientes, AClientsServicesEndWithItUnlessTheyBeginLater)
{
    CriarEscritorio(1);
    Executar("insert into SERVICOESCRIT (CODIGOSERVICOESCRIT, DESCRSERVICOESCRIT) values (1, 'Honorários')");
    // Without baixa the contract has no end date and is still running.
    const auto contratar = [](int contrato, int cliente, const char *inicio, const Variant &baixa = {}) {
        Executar(
            "insert into SERVICOCONTRATO (CODIGOESCRIT, CODIGOSERVICOCONTRATO, CODIGOCLIENTE, CODIGOSERVICOESCRIT, DATAINICIO, DATABAIXA) values (1, ?, ?, 1, ?, ?)",
            {contrato, cliente, inicio, baixa});
    };
    // Placed around 10 May 2024: contract 1 begins before it, 2 on the day and 3 the day after.
    // Contract 4 has already ended and 5 belongs to another client.
    contratar(1, 5, "2024-01-01");
    contratar(2, 5, "2024-05-10");
    contratar(3, 5, "2024-05-11");
    contratar(4, 5, "2023-01-01", "2023-12-31");
    contratar(5, 6, "2024-01-01");
    // One entry per contract, with "-" for those still running.
    const auto baixas = [] { return Valor("select list(coalesce(DATABAIXA, '-'), ' ') from SERVICOCONTRATO"); };

    EXPECT_EQ(nFinSFuncoes_U::DarBaixaServicosFixos(5, {}), "");
    EXPECT_EQ(baixas(), Variant("- - - 2023-12-31 -")) << "the client is active";
    // A contract that begins on the final day ends with the client. The one that begins later
    // stays open and is named in the answer with its start date.
    EXPECT_EQ(nFinSFuncoes_U::DarBaixaServicosFixos(5, EncodeDate(2024, 5, 10)), "Honorários (11/05/2024)");
    EXPECT_EQ(baixas(), Variant("2024-05-10 2024-05-10 - 2023-12-31 -"));
    // A null date doesn't reopen contracts that have ended.
    EXPECT_EQ(nFinSFuncoes_U::DarBaixaServicosFixos(5, {}), "");
    EXPECT_EQ(baixas(), Variant("2024-05-10 2024-05-10 - 2023-12-31 -")) << "nobody has ordered them again";
}

TEST_F(Hulmo, AClientIsSentWithItsAddressSegmentAndContacts)
{
    CriarMunicipio(10, "Blumenau", "SC", 1);
    Executar("insert into BAIRRO values (1, 'Velha')");
    Executar("insert into LOGRADORO values (1, 'Sete de Setembro')");
    Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
    Executar("insert into ENDERECO values (1, 10, 1, 1, 1, '89.010-000', 'Fundos', null)");
    Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, NRENDERECO) values (5, 1, 1, '50')");
    Executar("insert into PESSOAFINCLIENTE (CODIGOPESSOAFIN) values (5)");
    // Segment 1 begins on 2023-01-01 and segment 2 on 2022-01-01. The request carries the later
    // one, segment 1.
    for (const int segmento : {1, 2}) {
        Executar("insert into SEGMENTOEMPRESACLIENTE values (:S, :S, 'Segmento ' || :S, '0')", {segmento});
        Executar(
            "insert into PESSOAFINCLIENTESEGMENTO (CODIGOPESSOAFIN, DATAINICIOSEGMENTO, CODIGOSEGMENTO) values (5, dateadd(:R year to date '2024-01-01'), :S)",
            {-segmento, segmento});
    }
    Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (5, 1, 8, 'ana@x.com')");
    // Stored through Cripto, while the request below must show the name in plain text.
    Executar("update PESSOAFINANCEIRO set NOME = :NOME", {Cripto("Ana & Cia")});

    // The 77 answered by SetCliente is the key that the second request sends as Chave. Code 101
    // counts as success.
    servidor.Respostas = {Resposta("SetCliente", "77"), Resposta("AtualizarContatos", "<Codigo>101</Codigo><Mensagem/>")};
    // Limits the run to person 5, so exactly two requests are expected.
    integracao.FCodigoClienteIncl = "5";
    integracao.Integrar();
    EXPECT_EQ(integracao.FErros.join("\n"), "");
    ASSERT_EQ(servidor.Pedidos.size(), 2u);
    // A single long text also fixes the order of the elements.
    EXPECT_THAT(
        servidor.Pedidos[0].toStdString(),
        HasSubstr(
            "<Nome>Ana &amp; Cia</Nome><TipoInscricao>CNPJ</TipoInscricao><Inscricao>11222333000181</Inscricao>"
            "<CodigoRevenda>3</CodigoRevenda><Municipio>Blumenau</Municipio><Estado>SC</Estado><Bairro>Velha</Bairro><Endereco>Rua Sete de Setembro</Endereco><CEP>89.010-000</CEP>"
            "<Numero>50</Numero><Complemento>Fundos</Complemento><Situacao>ATIVO</Situacao><CodigoSegmento>1</CodigoSegmento><DescricaoSegmento>Segmento 1</DescricaoSegmento>"
            "<CodigoPessoa>5</CodigoPessoa>"));
    // Contact type 8 is sent as EMAILEMPRESA.
    EXPECT_THAT(
        servidor.Pedidos[1].toStdString(),
        HasSubstr(
            "<Chave>77</Chave><Contatos><Contato><Tipo>EMAILEMPRESA</Tipo><Valor>ana@x.com</Valor><Ativo>true</Ativo></Contato></Contatos>"));
}

TEST_F(Hulmo, OneClientThatFailsDoesNotStopTheOthers)
{
    // Key 0 means that person 5 wasn't registered, so no contacts are sent for it. The other two
    // answers are for person 6, whose contacts are refused.
    servidor.Respostas = {Resposta("SetCliente", "0"), Resposta("SetCliente", "78"),
                          Resposta("AtualizarContatos", "<Codigo>5</Codigo><Mensagem>Sem contatos</Mensagem>")};
    integracao.Integrar();
    ASSERT_EQ(integracao.FErros.size(), 2);
    EXPECT_TRUE(integracao.FErros[0].startsWith("Hulmo - PessoaFin:5 Não foi possível cadastrar o cliente na Hulmo.{"))
        << integracao.FErros[0].toStdString();
    // The 6 is the person, the 5 the code in the central's answer.
    EXPECT_EQ(integracao.FErros[1], "Hulmo - PessoaFin:6 5 - Sem contatos");
    EXPECT_THAT(servidor.Pedidos[1].toStdString(), HasSubstr("<CodigoRevenda>1</CodigoRevenda>")) << "of the others";
    // Without a row in PESSOAFININTERNA the client is sent as inactive, and without a segment as
    // -1.
    EXPECT_THAT(servidor.Pedidos[1].toStdString(), HasSubstr("<Situacao>INATIVO</Situacao><CodigoSegmento>-1</CodigoSegmento>"));

    // Only person 5 belongs to reseller 3, so one request is tried.
    integracao.FCodigoRevendaIncl = "3";
    // With no answer left the server stays silent, and the low limit keeps the wait short.
    servidor.Respostas.clear();
    TnHTTP::TempoLimite = 50;
    integracao.Integrar();
    ASSERT_EQ(integracao.FErros.size(), 1) << "those of the last run";
    EXPECT_TRUE(integracao.FErros[0].endsWith("não respondeu a tempo."));
}

TEST_F(Hulmo, TheCentralKnowsAClientByItsNumber)
{
    using Integracao = TnIntegracaoClientesOutrosSistemas;
    const auto chave = Resposta("PegarChaveCliente", "77");
    // The key appears twice because each change of status asks for it first and then sends it.
    servidor.Respostas = {chave, Resposta("AtivarCliente", "<Codigo>100</Codigo>"), chave,
                          Resposta("DesativarCliente", "<Codigo>9</Codigo><Mensagem>Tem débitos</Mensagem>")};
    // Person 5 is active and is activated in the central; person 6 isn't, so the next call
    // deactivates it. Code 100 is success, while 9 becomes an exception with code and message.
    Integracao::AtualizarStatusCliente(5);
    EXPECT_THAT(servidor.Pedidos[0].toStdString(), HasSubstr("<Inscricao>11222333000181</Inscricao>"));
    EXPECT_THAT(servidor.Pedidos[1].toStdString(), HasSubstr("<Chave>77</Chave>"));
    EXPECT_EQ(ErroDe([] { Integracao::AtualizarStatusCliente(6); }), "9 - Tem débitos");
    servidor.Respostas = {chave, Resposta("AtualizarContatos", "<Codigo>101</Codigo>")};
    // A client without contacts still sends a list, an empty one, and an answer without Mensagem
    // is accepted.
    Integracao::AtualizarContatosCliente(6);
    EXPECT_THAT(servidor.Pedidos.back().toStdString(), HasSubstr("<Contatos></Contatos>"));
    // An empty key is an error, not a client to carry on with.
    servidor.Respostas = {Resposta("PegarChaveCliente", "")};
    EXPECT_THAT(ErroDe([] { Integracao::PegarChavePessoa(5); }), HasSubstr("não informou a chave"));
}

TEST_F(Hulmo, TheCentralIsLeftAloneWhenOnlyTheCRMIsChosen)
{
    integracao.FDeveIntegrarHulmo = false;
    integracao.FDeveIntegrarSalesForce = true;
    // The old entry shows that this run does start, and so empties the list, although nothing
    // reaches the central.
    integracao.FErros = {"antes"};
    integracao.Integrar();
    EXPECT_TRUE(servidor.Pedidos.empty());
    EXPECT_TRUE(integracao.FErros.isEmpty());
}

TEST_F(Hulmo, OtherInstallationsSendNothing)
{
    using Integracao = TnIntegracaoClientesOutrosSistemas;
    EXPECT_TRUE(Integracao::EhClienteInterno(5));
    EXPECT_FALSE(Integracao::EhClienteInterno(6));
    const auto nada = [&] {
        // Here the old entry must survive: Integrar has to leave before it touches the list or the
        // server.
        integracao.FErros = {"antes"};
        integracao.Integrar();
        return servidor.Pedidos.empty() && integracao.FErros.size() == 1;
    };
    // Takes away one condition at a time and restores it before the next: the product, the
    // reseller's code, then the number in the settings.
    Programa().Produto = 2;
    EXPECT_TRUE(nada());
    Programa().Produto = 0;
    Executar("update PERREVENDA set CODIGOREVENDA = 4");
    EXPECT_TRUE(nada());
    Executar("update PERREVENDA set CODIGOREVENDA = 3");
    // TearDown deletes this entry once more, so deleting one that is absent must do no harm.
    CriarINIProduto().Apagar("Hulmo", "CNPJRevenda");
    EXPECT_TRUE(nada());
    EXPECT_FALSE(Integracao::EhBaseInterna());
}
