/*
 * Checks TnHTTP and TnSOAP against a local server that plays each way a call can end: an answer, a
 * refusal, silence, nobody there, and replies that can't be used. ErroDe turns the exception into
 * text, because what matters is that the user can tell these cases apart by the message.
 */
#include "nExcecoes.h"
#include "nHTTP.h"
#include "nSOAP.h"
#include "nServidorDeTeste.h"
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

// The time limit is static and shared by the process. Its value is kept before the test runs and
// restored even if the test fails.
struct Rede : testing::Test {
    TnServidorDeTeste servidor;
    const int limite = TnHTTP::TempoLimite;
    void TearDown() override { TnHTTP::TempoLimite = limite; }
};

}

TEST_F(Rede, AnswersRefusalsAndSilenceDiffer)
{
    TnHTTP http;
    // \xE3 alone is valid Latin-1 but not UTF-8, so the page must be decoded by what its bytes
    // allow; the next check gives the same word in UTF-8.
    servidor.Respostas = {{200, "S\xE3o"}, {404, "onde?"}};
    const QString pagina = servidor.Endereco() + "/pagina?token=segredo";
    EXPECT_EQ(DecodificarPagina(http.GetHttps(pagina)), QString("São"));
    EXPECT_EQ(DecodificarPagina("São"), QString("São"));
    const std::string recusa = ErroDe([&] { http.GetHttps(pagina); });
    EXPECT_THAT(recusa, HasSubstr("127.0.0.1 recusou o pedido: 404"));
    // The query may carry credentials, so the message names only the host.
    EXPECT_EQ(recusa.find("segredo"), std::string::npos);
    // Code and body of a refused request remain readable after the exception.
    EXPECT_EQ(http.GetResponseCode(), 404);
    EXPECT_EQ(http.ReplyText(), "onde?");
    // Without prepared answers the server keeps silent, and the short limit keeps the test from
    // waiting long.
    servidor.Respostas.clear();
    TnHTTP::TempoLimite = 200;
    EXPECT_THAT(ErroDe([&] { http.GetHttps(pagina); }), HasSubstr("não respondeu a tempo"));
    // Comes after all checks that need the server; pagina still holds the old port.
    servidor.Fechar();
    EXPECT_THAT(ErroDe([&] { http.GetHttps(pagina); }), HasSubstr("Não foi possível falar com 127.0.0.1"));
    EXPECT_THAT(ErroDe([&] { http.GetHttps("file:///etc/passwd"); }), HasSubstr("não é válido"));
    EXPECT_THAT(ErroDe([&] { http.GetHttps(""); }), HasSubstr("não está configurado"));
}

TEST_F(Rede, AnOperationAnswersItsElement)
{
    const TnSOAP servico{servidor.Endereco(), "urn:teste/"};
    // A has text that must be escaped, B only a child. The last argument names the element whose
    // markup is returned.
    const auto somar = [&] { return servico.Chamar("Somar", {{"A", "1 < 2"}, {"B", {}, {{"C", "3"}}}}, "SomarResult"); };
    // The header and <Outro/> must be passed over. The result comes back with its own prefix and
    // escapes intact, but without the namespace it inherits from SomarResponse.
    servidor.Respostas = {
        {200, R"(<?xml version="1.0"?><soap:Envelope xmlns:soap="http://schemas.xmlsoap.org/soap/envelope/"><soap:Header/><soap:Body>
        <SomarResponse xmlns="urn:teste/"><Outro/><SomarResult><x:Valor xmlns:x="urn:x" a="&lt;1">3 &amp; 4</x:Valor></SomarResult></SomarResponse></soap:Body></soap:Envelope>)"}};
    EXPECT_EQ(somar(), R"(<SomarResult><x:Valor xmlns:x="urn:x" a="&lt;1">3 &amp; 4</x:Valor></SomarResult>)");
    EXPECT_THAT(servidor.Pedidos.back().toStdString(),
                HasSubstr(R"(<soap:Body><Somar xmlns="urn:teste/"><A>1 &lt; 2</A><B><C>3</C></B></Somar></soap:Body>)"));
    // Names of HTTP headers may come in any case, so everything is compared in lower case.
    EXPECT_THAT(servidor.Pedidos.back().toLower().toStdString(), HasSubstr("soapaction: \"urn:teste/somar\""));

    // The fault's own text explains more than the 500; when the body is no envelope, as below, the
    // code is all there is to tell.
    servidor.Respostas = {
        {500,
         R"(<s:Envelope xmlns:s="http://schemas.xmlsoap.org/soap/envelope/"><s:Body><s:Fault><faultcode>s:Client</faultcode><faultstring>Sem saldo</faultstring></s:Fault></s:Body></s:Envelope>)"}};
    EXPECT_THAT(ErroDe(somar), HasSubstr("Sem saldo"));
    servidor.Respostas = {{503, "<html>"}};
    EXPECT_THAT(ErroDe(somar), HasSubstr("503"));
    // All arrive with 200: nothing at all, another document, a response without its result, and
    // one cut off in the middle.
    for (const char *resposta :
         {"", "<html/>", "<Envelope><Body><SomarResponse/></Body></Envelope>", "<Envelope><Body><SomarResponse><SomarResult><cortad"}) {
        servidor.Respostas = {{200, resposta}};
        EXPECT_THAT(ErroDe(somar), HasSubstr("não pôde ser lida")) << resposta;
    }
}
