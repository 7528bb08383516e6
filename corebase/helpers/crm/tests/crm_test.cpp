#include "nBancoDeTeste.h"
#include "nCripto.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include "nUtilIntegracaoSalesForce_U.h"
#include "zIriIntegracaoClientes_U.h"

using namespace nUtilIntegracaoSalesForce_U;

namespace {

struct CRM : BancoDeTeste {
    TnServidorDeTeste servidor;
    QTemporaryDir pasta;

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        TnSalesForce::Pasta = pasta.path();
        GravarArquivo("ana " + Cripto("s3gr<do"), pasta.filePath("login_sales_force.txt"));
        CriarINIProduto().Gravar("Enderecos", "SalesForce", servidor.Endereco() + "/login");
        Responder("login",
                  "<result><serverUrl>" + servidor.Endereco().toUtf8() + "/dados</serverUrl><sessionId>SESSAO9</sessionId></result>");
    }
    void Responder(const QByteArray &operacao, const QByteArray &corpo)
    {
        servidor.Respostas.push_back({200,
                                      "<s:Envelope xmlns:s='urn:s' xmlns:sf='urn:sf' xmlns='urn:e'><s:Body><" + operacao + "Response>"
                                          + corpo + "</" + operacao + "Response></s:Body></s:Envelope>"});
    }
    void Contas(const QByteArrayList &contas)
    {
        QByteArray registros;
        for (const QByteArray &conta : contas)
            registros += "<records><sf:Id>" + conta + "</sf:Id><sf:CNPJ_CPF__c>" + conta.chopped(1) + "</sf:CNPJ_CPF__c></records>";
        Responder("query", "<result>" + registros + "</result>");
    }
};

}

TEST_F(CRM, TheFirstAccountOfANumberStays)
{
    GravarArquivo("", pasta.filePath("logar_salesforce"));
    Contas({"1'x", "2x"});
    Contas({"1'a", "1'b", "1'c", "2a"});
    Responder("delete", "<result><success>true</success></result><result><success>true</success></result>");
    Contas({});
    Responder("logout", "");
    {
        TnIntegradorSalesForce crm;
        crm.ExcluirDuplicados();
        ASSERT_EQ(crm.FSucessos.size(), 2);
        EXPECT_EQ(crm.FSucessos[1], "Conta e contato do cliente  deletados com sucesso (chave: 1'c)");
        EXPECT_TRUE(crm.FWarnings.isEmpty());
    }
    ASSERT_EQ(servidor.Pedidos.size(), 6u);
    EXPECT_TRUE(servidor.Pedidos[0].contains("s3gr&lt;do"));
    EXPECT_TRUE(servidor.Pedidos[2].contains(R"(in ('1\'','2'))"));
    EXPECT_TRUE(servidor.Pedidos[3].startsWith("POST /dados") && servidor.Pedidos[3].contains("SESSAO9"));
    EXPECT_TRUE(servidor.Pedidos[3].contains("><ids>1'b</ids><ids>1'c</ids></"));
    EXPECT_EQ(FindFileInDir(PegarDirTemp(), "query_request_*").size(), 3);
    for (const QString &log : FindFileInDir(PegarDirTemp(), "*_request_*"))
        EXPECT_FALSE(LerArquivo(log).contains("SESSAO9") || LerArquivo(log).contains("s3gr"));
}

TEST_F(CRM, APassThatDeletesNothingIsTheLast)
{
    Contas({"1x"});
    Contas({"1a", "1b"});
    Responder(
        "delete",
        "<result><errors><message>Falta [Name]</message><statusCode>REQUIRED_FIELD_MISSING</statusCode></errors><success>false</success></result>");
    TnIntegradorSalesForce crm;
    crm.ExcluirDuplicados();
    EXPECT_EQ(crm.FErros, QStringList("Erro ao integrar Conta do cliente : Falta Nome"));
    EXPECT_EQ(servidor.Pedidos.size(), 4u);
}

TEST_F(CRM, AFullCallOfRefusalsDoesNotHideTheAccountsBehindIt)
{
    Contas({"1x", "2x"});
    Contas(QByteArrayList(201, "1a") + QByteArrayList{"2a", "2b"});
    Responder("delete", QByteArray("<result><success>false</success></result>").repeated(200));
    Responder("delete", "<result><success>true</success></result>");
    Contas({});
    TnIntegradorSalesForce crm;
    crm.ExcluirDuplicados();
    EXPECT_EQ(servidor.Pedidos.at(3).count("<ids>"), 200);
    EXPECT_EQ(crm.FSucessos, QStringList("Conta e contato do cliente  deletados com sucesso (chave: 2b)"));
}

TEST_F(CRM, TheIntegrationOfClientsTellsWhatWentBeforeAFailure)
{
    Contas({"1x"});
    Contas({"1a", "1b"});
    Responder("delete", "<result><success>true</success></result>");
    servidor.Respostas.push_back({500, "<Envelope><Body><Fault><faultstring>LIMITE</faultstring></Fault></Body></Envelope>"});
    Responder("logout", "");
    zIriIntegracaoClientes_U::TnIntegracaoClientesOutrosSistemas integracao;
    integracao.ExcluirDuplicados();
    EXPECT_EQ(integracao.FSucessos, QStringList("Sales Force - Conta e contato do cliente  deletados com sucesso (chave: 1b)"));
    EXPECT_EQ(integracao.FErros, QStringList("Sales Force - O Sales Force recusou o pedido: LIMITE"));
    EXPECT_TRUE(integracao.FWarnings.isEmpty());
}

TEST_F(CRM, ARefusedLoginSaysWhy)
{
    servidor.Respostas = {{500, "<Envelope><Body><Fault><faultstring>INVALID_LOGIN</faultstring></Fault></Body></Envelope>"}};
    EXPECT_EQ(ErroDe([] { TnIntegradorSalesForce().ExcluirDuplicados(); }), "O Sales Force recusou o pedido: INVALID_LOGIN");
}
