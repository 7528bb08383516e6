/*
 * Runs consultations from opening the window to the stored rows, against a local server in place
 * of the bureau. A test queues the server's answers in the order in which the services will be
 * asked, then calls Consultar. That opens the process through the shared TnConsultaSPC, plays the
 * person inside ShowModal and keeps page, messages and print button in the fixture. The tests
 * compare these with the requests the server received and the rows in PESSOACONSULTA.
 */
#include "nCadastrosDeTeste.h"
#include "nDaPessoa.h"
#include "nDialogos.h"
#include "nSelecao.h"
#include "nServidorDeTeste.h"
#include "nUtilDB.h"
#include "realtymenuDPConsultaSPC_U.h"
#include <gmock/gmock.h>

using namespace realtymenuDPConsultaSPC_U;
using namespace zIriEntidadeSpc;
using testing::HasSubstr;

namespace {

/// Ana is looked up at the bureau. Service 1 is for cheques; 2 takes only companies; the layout of 3 is broken; 6 and 9 work.
struct ConsultaSPC : DaPessoa {
    TnServidorDeTeste servidor;
    // A new fixture is built for each test, so the reference is bound again after TearDown has
    // destroyed the instance.
    TnConsultaSPC &consulta = TnConsultaSPC::GetInstance();

    void SetUp() override
    {
        DaPessoa::SetUp();
        // Only the test address is set, which fits the account's AMBIENTE 2 below.
        CriarINIProduto().Gravar("Enderecos", "SerasaTeste", servidor.Endereco());
        CriarEscritorio(1);
        Executar("insert into BANCO (CODIGOBANCO, NOMEBANCO) values (237, 'Banco')");
        // Code 7 and number 1234 differ, so the cheque test can tell which of them is sent.
        Executar("insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (7, 237, 1234, 'Centro')");
        Executar(
            "insert into EMPRESACFGSERASA (CODIGOESCRIT, USUARIOSERASA, SENHASERASA, AMBIENTE) values (1, 'loja@x.com', 'segredo', 2)");
        // Service 2 alone refuses a CPF, and the layout of 3 is never closed, so it can't be
        // parsed.
        for (const int servico : {1, 2, 3, 6, 9}) {
            Executar(
                "insert into SERVICOSERASA (CODIGOSERVICO, DESCRSERVICO, CONSULTACPF, CONSULTACNPJ, ARQUIVOXSL) values (:S, :NOME, :CPF, '1', :XSL)",
                {servico, QString("Serviço %1").arg(servico), servico == 2 ? "0" : "1",
                 servico == 3
                     ? "<xsl:stylesheet>"
                     : R"(<p xsl:version="1.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform"><xsl:value-of select="//Nome"/></p>)"});
            Executar("insert into EMPRESACFGSERASAITEM (CODIGOESCRIT, CODIGOSERVICO) values (1, :S)", {servico});
        }
        consulta.CodigoEscrit = 1;
        consulta.CodigoPessoaFin = 1;
        consulta.Documento = "11122233344";
    }
    void TearDown() override
    {
        TnConsultaSPC::Destruir();
        Selecao().LimparSelecao();
        DaPessoa::TearDown();
    }

    // The operation forms the result's tag: "ConsultaSimples" gives ConsultaSimplesSERASAResult.
    // The name goes in unescaped, so the caller writes &amp; for an ampersand.
    static TnServidorDeTeste::TnResposta Resposta(const QByteArray &operacao, const QByteArray &nome)
    {
        return {200,
                R"(<s:Envelope xmlns:s="http://schemas.xmlsoap.org/soap/envelope/"><s:Body><R><)" + operacao + "SERASAResult><Nome>" + nome
                    + "</Nome></" + operacao + "SERASAResult></R></s:Body></s:Envelope>"};
    }

    /// What a person does in the process's window.
    struct TnPessoa : TnRespostas {
        explicit TnPessoa(std::function<void(TnMobDPConsultaSPC &)> fazer) : Fazer(std::move(fazer)) {}
        // Stands in for the window: the person's steps run here, and returning true ends it.
        bool ShowModal(TnDM &modulo) override
        {
            // The cast to a reference throws if another module than the consultation is opened.
            Fazer(dynamic_cast<TnMobDPConsultaSPC &>(modulo));
            return true;
        }
        std::function<void(TnMobDPConsultaSPC &)> Fazer;
    };
    /// Opens the consultation, chooses services and runs them; answers why that wasn't possible.
    QString Consultar(const QString &servicos, const std::function<void(TnMobDPConsultaSPC &)> &antes = {})
    {
        QString recusa;
        // The steps run inside ConsultarSPC below, so page and button are read here, while the
        // process still exists.
        TnPessoa pessoa([&](TnMobDPConsultaSPC &processo) {
            processo.Param("pServicoConsultar") = servicos;
            if (antes)
                antes(processo);
            try {
                processo.ExecutarPeloUsuario();
            } catch (const EnField &erro) {
                // Stands before the general handler so that the field's name is kept. EnParam
                // arrives here too, as the refusals of pServicoConsultar show.
                recusa = erro.Campo + ": " + erro.Message();
            } catch (const Exception &erro) {
                recusa = erro.Message();
            }
            // Line breaks and the XML declaration are dropped, so that tests compare only the
            // markup.
            Pagina = QString(processo.Navegador.Pagina()).remove("\n").remove(R"(<?xml version="1.0" encoding="UTF-8"?>)");
            PodeImprimir = processo.Form()->FindAction("actImprimirConsulta")->Enabled();
        });
        consulta.ConsultarSPC();
        Avisos = pessoa.Perguntas;
        return recusa;
    }
    QString Pagina;
    QStringList Avisos;
    bool PodeImprimir = false;
};

}

TEST_F(ConsultaSPC, AnswersStandOneBelowTheOtherAndCanBeSeenAgain)
{
    // In the order of "6;9": the simple query first, then the telephone.
    servidor.Respostas = {Resposta("ConsultaSimples", "João &amp; Ana"), Resposta("ConsultaTelefoneEndereco", "Rua XV")};
    EXPECT_EQ(Consultar("6;9", [](TnMobDPConsultaSPC &processo) { processo.Param("pTelefone") = "(47)3333-4444"; }), "");
    EXPECT_EQ(Pagina, "<p>João &amp; Ana</p><br><hr><br><p>Rua XV</p>");
    EXPECT_TRUE(PodeImprimir);
    EXPECT_EQ(Avisos, QStringList());

    TnDMClientDataSet &guardadas = Cadastro("TnMobDMPESSOACONSULTA");
    guardadas.nClientDataSet.Locate("CODIGOSERVICO", 9);
    // VisualizarConsulta goes on only when an office is chosen.
    Selecao().SetParam("CodigoEscrit", 1);
    TnPessoa pessoa([](TnMobDPConsultaSPC &processo) {
        EXPECT_TRUE(processo.ExecutaAoAbrir()) << "nobody has to press a button";
        processo.ExecutarPeloUsuario();
        EXPECT_THAT(processo.Navegador.Pagina().toStdString(), HasSubstr("<p>Rua XV</p>"));
    });
    // The action ends with TnConsultaSPC::Destruir, so the fixture's reference isn't to be used
    // after this line.
    guardadas.CriarForm().FindAction("actVisualizarConsultaaosDadosCadastraisSPC")->Execute();
    // Still the two requests of the first run: seeing an answer again asks nothing.
    EXPECT_EQ(servidor.Pedidos.size(), 2u);
    EXPECT_THROW(guardadas.nClientDataSet.Append(), EAbort) << "only a query brings answers";
    guardadas.nClientDataSet.Delete();
    // Service 9 was the current row, so its answer is the one deleted.
    EXPECT_EQ(Valor("select list(CODIGOSERVICO) from PESSOACONSULTA"), Variant("6"));
}

TEST_F(ConsultaSPC, OneThatFailsTakesNothingFromTheOthers)
{
    servidor.Respostas = {
        {500, "<s:Envelope xmlns:s='x'><s:Body><s:Fault><faultstring>Sem saldo</faultstring></s:Fault></s:Body></s:Envelope>"},
        Resposta("ConsultaDetalhada", "Ana"),
        Resposta("ConsultaSimples", "Ana")};
    // Service 9 gets the fault, 3 an answer that its layout can't show, and 6 a page. One page is
    // enough for the run not to be refused.
    EXPECT_EQ(Consultar("9;3;6", [](TnMobDPConsultaSPC &processo) { processo.Param("pTelefone") = "(47)3333-4444"; }), "");
    EXPECT_EQ(Pagina, "<p>Ana</p>");
    // Both failures reach the person as one message, with a line for each. The assertion stops the
    // test before Avisos[0] could be read from an empty list.
    ASSERT_EQ(Avisos.size(), 1);
    EXPECT_THAT(Avisos[0].toStdString(),
                testing::MatchesRegex("Serviço 9: .*Sem saldo\nServiço 3: Erro  ao tentar carregar leiaute da consulta selecionada! .*"));
    EXPECT_EQ(Valor("select list(CODIGOSERVICO) from PESSOACONSULTA"), Variant("3,6")) << "the answer without a page is kept too";

    // With the server gone there is no page at all: the failure comes back as the refusal instead
    // of a message, and the former page is cleared.
    servidor.Fechar();
    EXPECT_THAT(Consultar("6").toStdString(), HasSubstr("Serviço 6: A consulta ao Serasa falhou."));
    EXPECT_EQ(Pagina, "");
    EXPECT_FALSE(PodeImprimir);
    EXPECT_EQ(Avisos, QStringList());
}

TEST_F(ConsultaSPC, NothingIsAskedBeforeItCanBeAnswered)
{
    EXPECT_EQ(Consultar(""), "pServicoConsultar: O campo \"Serviços\" deve ser informado!");
    EXPECT_EQ(Consultar("6;2"), "pServicoConsultar: A consulta Serviço 2 não é permitida para CPF");
    EXPECT_EQ(Consultar("9"), "pTelefone: O campo \"Telefone\" deve ser informado!");
    // Fills in everything a cheque needs but the digit, which the caller gives or leaves null.
    const auto cheque = [](const Variant &digito) {
        // The digit is captured by value because these steps run after the outer lambda has
        // returned.
        return [digito](TnMobDPConsultaSPC &processo) {
            processo.Param("pCodigoBanco") = 237;
            processo.Param("pCodigoAgenciaBanco") = 7;
            processo.Param("pContaCorrente") = "99";
            processo.Param("pNrCheque") = "850";
            processo.Param("pDigCheque") = digito;
        };
    };
    EXPECT_EQ(Consultar("1", cheque({})), "pDigCheque: O campo \"Dig. Cheque\" deve ser informado!");
    // Four refusals so far, and none of them has sent a request.
    EXPECT_TRUE(servidor.Pedidos.empty());

    servidor.Respostas = {Resposta("ConsultaCheque", "Ana")};
    EXPECT_EQ(Consultar("1", cheque(3)), "");
    // The branch goes out as 1234, the NRAGENCIA of the chosen code 7.
    EXPECT_THAT(
        servidor.Pedidos.at(0).toStdString(),
        HasSubstr("<Documento>11122233344</Documento><Banco>237</Banco><Agencia>1234</Agencia>"
                  "<ContaCorrente>99</ContaCorrente><ChequeInicial>850</ChequeInicial><ChequeInicialDigito>3</ChequeInicialDigito>"));
}
