#include "nCadastrosDeTeste.h"
#include "nCripto.h"
#include "nExcecoes.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilDB.h"
#include "zIriEntidadeSpc.h"
#include <gmock/gmock.h>

using namespace zIriEntidadeSpc;
using testing::HasSubstr;
using testing::Not;

namespace {

struct Serasa : BancoDeTeste {
    TnServidorDeTeste servidor;
    TnConsultaSPC &consulta = TnConsultaSPC::GetInstance();

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarINIProduto().Gravar("Enderecos", "SerasaProducao", servidor.Endereco() + "/producao");
        CriarEscritorio(1);
        CriarPessoa(5, "Ana", 1);
        Executar("insert into EMPRESACFGSERASA (CODIGOESCRIT, USUARIOSERASA, SENHASERASA, AMBIENTE) values (1, 'loja@x.com', :S, 1)",
                 {Cripto("s&nha")});
        for (const int servico : {4, 5, 6}) {
            Executar("insert into SERVICOSERASA (CODIGOSERVICO, DESCRSERVICO, CONSULTACPF, CONSULTACNPJ, VALORCPF, VALORCNPJ, ARQUIVOXSL) "
                     "values (:S, 'Simples', '1', '0', 1234.5, 2, '{\\rtf1 <xsl:a/>}')",
                     {servico});
            Executar("insert into EMPRESACFGSERASAITEM (CODIGOESCRIT, CODIGOSERVICO) values (1, :S)", {servico});
        }
        consulta.CodigoEscrit = 1;
        consulta.CodigoPessoaFin = 5;
        consulta.Documento = "11122233344";
        consulta.CarregarConfiguracaoEmpresa();
    }
    void TearDown() override
    {
        TnConsultaSPC::Destruir();
        BancoDeTeste::TearDown();
    }
    void Responder(const QByteArray &operacao, const QByteArray &conteudo)
    {
        servidor.Respostas = {{200,
                               R"(<?xml version="1.0"?><soap:Envelope xmlns:soap="http://schemas.xmlsoap.org/soap/envelope/"><soap:Body><)"
                                   + operacao + R"(Response xmlns="http://tempuri.org/"><)" + operacao + "Result>" + conteudo + "</"
                                   + operacao + "Result></" + operacao + "Response></soap:Body></soap:Envelope>"}};
    }
};

}

TEST_F(Serasa, AnAnswerIsRecordedWithThePerson)
{
    Responder("ConsultaSimplesSERASA", R"(<Dados xmlns="CONSULTACPF"><Nome>João Ł&#150;</Nome><Senha>s&amp;nha</Senha></Dados>)");
    consulta.ConsultaSimplesSERASA();
    consulta.ConsultaSimplesSERASA();
    const QString esperado =
        QString(
            R"(<?xml version="1.0" encoding="utf-8"?><ConsultaSimplesSERASAResult><Dados><Nome>João Ł%1</Nome><Senha></Senha></Dados></ConsultaSimplesSERASAResult>)")
            .arg(QChar(150));
    EXPECT_EQ(consulta.XMLDoc, esperado);
    EXPECT_THAT(servidor.Pedidos[0].toStdString(),
                HasSubstr("<EMail>loja@x.com</EMail><Senha>s&amp;nha</Senha><Documento>11122233344</Documento>"));
    EXPECT_THAT(servidor.Pedidos[0].toStdString(), HasSubstr("POST /producao"));
    const auto gravadas = ExecutarSQL("select SEQ, CODIGOSERVICO, ARQUIVOXML from PESSOACONSULTA where CODIGOPESSOAFIN = 5 order by SEQ");
    ASSERT_EQ(gravadas->RecordCount(), 2);
    gravadas->Last();
    EXPECT_EQ((*gravadas)["SEQ"].AsInteger(), 2);
    EXPECT_EQ((*gravadas)["CODIGOSERVICO"].AsInteger(), 6);
    EXPECT_EQ((*gravadas)["ARQUIVOXML"].AsString(), esperado);
}

TEST_F(Serasa, AChequesDigitIsANumber)
{
    Responder("ConsultaChequeSERASA", "");
    consulta.NrCheque = "77";
    consulta.DgCheque = "x";
    consulta.ConsultaChequeSERASA();
    EXPECT_THAT(servidor.Pedidos[0].toStdString(),
                HasSubstr("<ChequeInicial>77</ChequeInicial><ChequeInicialDigito>0</ChequeInicialDigito>"));
}

TEST_F(Serasa, AFailedQueryIsNoAnswer)
{
    const auto consultar = [&] { consulta.ConsultaSimplesSERASA(); };
    const auto saldo = [&] { consulta.ConsultarSaldo(); };
    consulta.XMLDoc = "antiga";
    servidor.Respostas = {
        {500,
         R"(<soap:Envelope xmlns:soap="x"><soap:Body><soap:Fault><faultstring>Senha s&amp;nha errada</faultstring></soap:Fault></soap:Body></soap:Envelope>)"}};
    EXPECT_THAT(ErroDe(consultar), Not(HasSubstr("s&nha")));
    EXPECT_THAT(ErroDe(saldo), HasSubstr("A consulta ao Serasa falhou."));
    Responder("ConsultaSaldoCliente", "<Outro/>");
    EXPECT_THAT(ErroDe(saldo), HasSubstr("não informou o saldo"));
    EXPECT_THAT(ErroDe(consultar), HasSubstr("não pôde ser lida"));
    const int limite = std::exchange(TnHTTP::TempoLimite, 200);
    servidor.Respostas.clear();
    EXPECT_THAT(ErroDe(saldo), HasSubstr("não respondeu a tempo"));
    TnHTTP::TempoLimite = limite;
    const size_t pedidos = servidor.Pedidos.size();
    EXPECT_THAT(ErroDe([&] { consulta.ConsultaPadrao(ssConsultaHistorico); }), HasSubstr("não tem o serviço 4"));
    consulta.CodigoEscrit = 2;
    consulta.CarregarConfiguracaoEmpresa();
    EXPECT_THAT(ErroDe(saldo), HasSubstr("não está configurada"));
    EXPECT_EQ(servidor.Pedidos.size(), pedidos);
    EXPECT_EQ(consulta.XMLDoc, "");
    EXPECT_EQ(Valor("select count(*) from PESSOACONSULTA"), 0);
}

TEST_F(Serasa, TheBalanceIsReadAsANumber)
{
    Responder("ConsultaSaldoCliente", "<Saldo> 12,5 </Saldo>");
    EXPECT_EQ(consulta.ConsultarSaldo(), 12.5);
    Responder("ConsultaSaldoCliente", "<Saldo/>");
    EXPECT_EQ(consulta.ConsultarSaldo(), 0);
    EXPECT_EQ(Valor("select count(*) from PESSOACONSULTA"), 0);
}

TEST_F(Serasa, AnOfficeHasServicesOfItsOwn)
{
    consulta.CarregarServicoSerasa();
    const auto lista = consulta.ListaServicos();
    ASSERT_EQ(lista.size(), 1u);
    EXPECT_EQ(lista[0].first, "Simples | CPF: R$ 1.234,50 - CNPJ: R$ 2,00");
    EXPECT_EQ(lista[0].second, "6");
    EXPECT_EQ(consulta.GetServicoSerasa(6)->ArquivoXSL, "<xsl:a/>");
    EXPECT_EQ(
        LerLeiaute(
            R"(<html><head><meta name="qrichtext" content="1" /></head><body><p>&lt;xsl:a&gt;</p><p>&lt;/xsl:a&gt;</p></body></html>)"),
        QString("<xsl:a>\n</xsl:a>"));
    EXPECT_EQ(consulta.GetServicoSerasa(9), nullptr);
    consulta.CodigoEscrit = 2;
    EXPECT_THAT(ErroDe([&] { consulta.ConsultarSPC(); }), HasSubstr("Não existem serviços cadastrados disponíveis."));
}

TEST_F(Serasa, ThePasswordLeavesTheAnswerAndFiguresThatLookLikeItStay)
{
    const struct {
        const char *Senha, *Resposta, *Guardada;
    } casos[] = {{"s3gredo", "<Erro>Senha s3gredo incorreta</Erro>", "<Erro>Senha  incorreta</Erro>"},
                 {"s3gredo", R"(<Eco pedido="a;s3gredo">x</Eco>)", R"(<Eco pedido="a;">x</Eco>)"},
                 {"1500", "<Saldo>1500</Saldo><Senha>1500</Senha>", "<Saldo>1500</Saldo><Senha></Senha>"}};
    for (const auto &caso : casos) {
        consulta.Senha = Cripto(caso.Senha);
        Responder("ConsultaSimplesSERASA", caso.Resposta);
        consulta.ConsultaSimplesSERASA();
        EXPECT_THAT(consulta.XMLDoc.toStdString(), HasSubstr(caso.Guardada));
    }
}
