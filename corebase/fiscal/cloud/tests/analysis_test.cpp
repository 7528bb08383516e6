/*
 * Tests the tax audit against a local HTTPS server that plays the remote service. Each test queues
 * answers in servidor.Respostas, runs a request and then checks the messages, the stored rows or
 * the raw requests kept in servidor.Pedidos. As every attempt uses up an answer, the length and
 * order of the queue also prove how often something was sent. The last test needs neither books
 * nor server and checks pure calculations.
 */
#include "nFisQuarvelFuncoes_U.h"
#include "nFisQuarvelPostDescrGrupos_U.h"
#include "nFisQuarvelValidarConfiguracaoPadrao_U.h"
#include "nLivrosDeTeste.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nTransacao.h"

using namespace nFisQuarvel;
using namespace nFisTipos;

namespace {

// The smallest possible post: its body is the Json member, which a test can change between runs.
struct TnEnvio : TnFisQuarvelPostJSON {
    QString Json = "{}";
    void CarregarDados() override {}
    QString URLPostJSON() const override { return EnderecoQuarvel() + "/notas"; }
    QString DescricaoArquivo() const override { return "Notas"; }
    QString MontarJSONEspecifico() override { return Json; }
};

// Keeps the raw answer in Lido, to show that it arrives unaltered.
struct TnConsulta : TnFisQuarvelGetJSON {
    QString Lido;
    void CarregarDados() override {}
    QString URLGetJSON() const override { return EnderecoQuarvel() + "/lote"; }
    QString DescricaoArquivo() const override { return "Lote"; }
    void ProcessarGetJSONVariant(const QString &resposta) override { Lido = resposta; }
};

class TaxAnalysis : public Livros {
protected:
    // The server is a member, so it is already listening when its address is written here;
    // googletest makes a new fixture per test, which starts each one with no recorded requests.
    void SetUp() override
    {
        Livros::SetUp();
        TnINI ini = CriarINIProduto();
        ini.Gravar("Enderecos", "Quarvel", servidor.Endereco());
        ini.Gravar("Enderecos", "Orvalo", servidor.Endereco());
        ini.Gravar("Quarvel", "Login", "11222333000181");
        ini.Gravar("Quarvel", "Senha", "oito1234");
    }
    static void Produto(int codigo, const Variant &ncm) { Linha("PRODUTO", "CODIGOPRODUTO, CODIGONCM", {codigo, ncm}); }
    static void Conferir(const TRecConfiguracaoPadraoParam &parametros)
    {
        TnFisQuarvelValidarConfiguracaoPadrao(parametros).ValidarConfiguracaoPadrao();
    }
    // Rows come in product order, and a null column leaves nothing between its commas:
    // "1,3,d'água,,," is a product without a verdict.
    static QString Vereditos()
    {
        return Linhas(
            "select CODIGOESTAB, CODIGOPRODUTO, CODIGONCM, CONFIGCARAC, CONFIGEXTIPI, CONFIGCEST from AUDITORRELACPRODUTOCARAC order by 2");
    }

    TnServidorDeTeste servidor{TnServidorDeTeste::Https};
    TnListaMensagem mensagens;
};

TEST_F(TaxAnalysis, ABareHostMeansPlainHttp)
{
    // Without a scheme the address gets http, and without a port 8080; a port that is given stays,
    // and so does https, while the final slash goes.
    for (const auto &[escrito, endereco] : {std::pair{"q.example", "http://q.example:8080"},
                                            {"q.example:81", "http://q.example:81"},
                                            {"https://q.example:444/", "https://q.example:444"}}) {
        CriarINIProduto().Gravar("Enderecos", "Quarvel", escrito);
        EXPECT_EQ(EnderecoQuarvel(), endereco);
    }
}

TEST_F(TaxAnalysis, OnlyAnAnswerThatCountsWhatItStoredIsASuccess)
{
    // Success needs registrosGravados, even as 0, and no false sucesso: the fourth case claims
    // success without a count and fails. Counts may come as texts, and the message shows the
    // number sent, not the number stored.
    const std::array<const char *, 3> casos[] = {
        {R"({"status": {"registrosEnviados": 10, "registrosGravados": 10}})", "NotasEnviados:10 registros. \n", ""},
        {R"({"status": {"registrosEnviados": "3", "registrosGravados": 0, "sucesso": true}})", "NotasEnviados:3 registros. \n", ""},
        {R"({"status": {"registrosGravados": 1, "sucesso": false, "mensagem": "Não coube"}})", "Erro ao enviar Notas\n", "Não coube"},
        {R"({"status": {"sucesso": true}})", "Erro ao enviar Notas\n", ""},
        {"<html>", "Erro ao enviar Notas\n", ""}};
    TnEnvio envio;
    envio.SetMsgTreeLista(&mensagens);
    for (const auto &[resposta, linha, motivo] : casos) {
        mensagens.Clear();
        // The 500 in front makes each case pass through a second attempt.
        servidor.Respostas = {{500, ""}, {200, resposta}};
        envio.Executar();
        EXPECT_EQ(mensagens.Texto(), linha);
        EXPECT_EQ(envio.FErroPOST, mensagens.TemErro());
        // One object serves all cases, so the empty reason after "Não coube" proves that a run
        // clears the error of the one before.
        EXPECT_EQ(envio.FMsgErroPost, motivo);
    }
    EXPECT_TRUE(servidor.Pedidos.back().toLower().contains("login: 11222333000181\r\nsenha: oito1234\r\n"));
    // The header above carried the plain password, but reading the setting back must not give it.
    EXPECT_NE(CriarINIProduto().Ler("Quarvel", "Senha"), "oito1234");
}

TEST_F(TaxAnalysis, APostIsTriedTwiceAndAGetOnce)
{
    // The first post uses up two of the failures, the first query the third, and the second query
    // gets the 200.
    servidor.Respostas = {{500, ""}, {500, ""}, {500, ""}, {200, "pronto"}};
    TnEnvio envio;
    EXPECT_TRUE(Recusa([&] { envio.Executar(); }).startsWith("Problemas de conexão ao enviar Notas"));
    // A blank body sends nothing. Had it been posted, it would have taken the failure that the
    // first query is expected to meet.
    envio.Json = " ";
    envio.Executar();
    TnConsulta consulta;
    EXPECT_TRUE(Recusa([&] { consulta.ExecutarGetJSON(); }).startsWith("Problemas de conexão ao consultar Lote"));
    consulta.ExecutarGetJSON();
    EXPECT_EQ(consulta.Lido, "pronto");
}

TEST_F(TaxAnalysis, ADescriptionGetsEachOfItsGroupsOnce)
{
    // Id 4 as a number and as a text is one group; "x" isn't a number and becomes 0, and a missing
    // ncm becomes empty. The last answer has no "grupo" at all, which raises, unlike an empty
    // list, which only leaves a message.
    servidor.Respostas = {
        {200, R"({"grupo": [{"id": 4, "descricao": "Pães", "ncm": "1905"}, {"id": "4", "descricao": "Pães", "ncm": "1905"},
                                              {"id": "x", "descricao": "Outros"}]})"},
        {200, R"({"grupo": []})"},
        {200, "{}"}};
    TnFisQuarvelPostDescrGrupos grupos;
    grupos.FInscrFederalEstab = "1";
    grupos.FDescricaoProduto = "Pão";
    grupos.SetMsgTreeLista(&mensagens);
    // Gives the message a parent, hence its indentation under "Aurora" below.
    grupos.SetEmpItem(&mensagens.Add(ntMsgInformacao, "Aurora"));
    grupos.CarregarDados();
    grupos.Executar();
    grupos.Executar();
    EXPECT_TRUE(servidor.Pedidos[0].startsWith("POST /api/v1/public/PostDescrGrupos "));
    EXPECT_TRUE(servidor.Pedidos[0].endsWith(R"({"empresa":{"cnpj":"1"},"grupo":{"descricao":"Pão"}})"));
    // Checked after the second run, so an empty answer has to leave the groups of the first in
    // place.
    EXPECT_EQ(grupos.FLstGrupoProdutos, (std::vector<TRecordGrupoProduto>{{4, "Pães", "1905"}, {0, "Outros", ""}}));
    EXPECT_EQ(mensagens.Texto(), "Aurora\n   Não possui Grupos para a descrição Informada.\n");
    EXPECT_THROW(grupos.Executar(), Exception);
}

TEST_F(TaxAnalysis, ProductsKeepTheFirstVerdictOnTheirNCM)
{
    // Products 2 and 4 share an NCM, and the apostrophe in the third would break a statement that
    // pasted the value in unquoted.
    for (const auto &[codigo, ncm] : {std::pair{1, "1905.10"}, {2, "2204"}, {3, "d'água"}, {4, "2204"}})
        Produto(codigo, ncm);
    // Two failures come before the answer, so the check has to try three times. The answer holds
    // two verdicts on 2204, of which the first counts.
    servidor.Respostas = {{500, ""}, {500, ""}, {200, R"({"data": [{"ncm": "190510", "exNCM": true, "cest": false},
                                                                   {"ncm": "2204", "exTIPI": true}, {"ncm": "2204", "cest": true}]})"}};
    // The list takes single codes and ranges: 1, then 2 to 3. Product 4 stays out although its NCM
    // gets a verdict.
    Conferir({.CodigoEmpresa = 1, .CodigoProduto = "1;2..3"});
    // "1905.10" finds the verdict on "190510", so dots don't count in the comparison. The last
    // three columns follow exNCM, exTIPI and cest.
    EXPECT_EQ(Vereditos(), "1,1,1905.10,1,0,0; 1,2,2204,0,1,0; 1,3,d'água,,,");
    EXPECT_FALSE(servidor.Pedidos[0].contains("oito1234"));

    // Of these, only products 1 and 4 belong to establishment 2 and the period: 2 was entered in
    // establishment 1, and 3 left a day after the end. Product 4 lies on the last day, which is
    // included.
    for (const auto &[lado, produto, estab, data] :
         {std::tuple{"ENT", 1, 2, Dia}, {"ENT", 2, 1, Dia}, {"SAI", 3, 2, Fim + 1}, {"SAI", 4, 2, Fim}}) {
        Documento(lado, produto, 100, data, estab);
        Filha(lado, "PRODUTO", produto, "SEQ, CODIGOESTAB, DATALCTOFIS, CODIGOPRODUTO", {1, estab, data, produto});
    }
    servidor.Respostas = {{200, R"({"data": [{"ncm": "190510", "cest": true}]})"}};
    Conferir({.CodigoEmpresa = 1, .CodigoEstab = 2, .Configurar = 1, .DataInicial = Inicio, .DataFinal = Fim});
    EXPECT_TRUE(servidor.Pedidos.back().endsWith(R"(["190510","2204"])"));
    // Product 1 has its old verdict replaced, 2 and 3 keep their rows, and 4 gets one without a
    // verdict because the answer doesn't mention 2204.
    EXPECT_EQ(Vereditos(), "1,1,1905.10,0,0,1; 1,2,2204,0,1,0; 1,3,d'água,,,; 1,4,2204,,,");
}

TEST_F(TaxAnalysis, NothingIsWrittenUnlessEveryBatchIsAnswered)
{
    // There are no products yet, so nothing may be sent; a request would show up as an extra size
    // in front of the list below.
    Conferir({.CodigoEmpresa = 1});
    GravarEmTransacao([] {
        for (int codigo = 1; codigo <= 1003; ++codigo)
            Produto(codigo, "7");
    });
    // The first run gets two good batches and a third answer without "data", which fails the whole
    // run.
    servidor.Respostas = {{200, R"({"data": []})"}, {200, R"({"data": []})"}, {200, "{}"}, {500, ""}};
    EXPECT_THROW(Conferir({.CodigoEmpresa = 1}), Exception);
    EXPECT_TRUE(Recusa([] { Conferir({.CodigoEmpresa = 1}); }).startsWith("Problemas de conexão ao enviar os dados "));
    std::vector<qsizetype> tamanhos;
    for (const QByteArray &pedido : servidor.Pedidos)
        tamanhos.push_back(pedido.count("\"7\""));
    // 1003 products go out as 501 + 501 + 1, with the repeated NCM sent for each. The second run
    // never gets past its first batch, which is tried three times.
    EXPECT_EQ(tamanhos, (std::vector<qsizetype>{501, 501, 1, 501, 501, 501}));
    EXPECT_EQ(Vereditos(), "");
}

TEST_F(TaxAnalysis, TheProfileFollowsCompanyAndDate)
{
    CriarEmpresa(2);
    const TDateTime antes = EncodeDate(2020, 1, 1);
    // Each option row holds from its date until a later one: Dia falls under the row of 2020, and
    // Fim + 1 under the next.
    Linha("OPCAOECF", "CODIGOESTAB, DATAECF, APURAECF, FORMATRIBUTLUCRO", {1, antes, "1", 5});
    Linha("OPCAOECF", "CODIGOESTAB, DATAECF, APURAECF, FORMATRIBUTLUCRO", {1, Fim + 1, "1", 1});
    Linha("OPCAOEFD", "CODIGOESTAB, DATAEFD, APURAEFD, INDINCTRIB", {1, antes, "1", 2});
    Linha("OPCAOIPI", "CODIGOESTAB, DATAIPI, APURAIPI", {1, antes, 1});
    InsertRegistro("OPCAOSSIMPLESFEDERAL", "CODIGOEMPRESA, DATASSIMPLESFEDERAL, APURASSIMPLESFEDERAL, TIPOEMPRESA", {2, Fim, "1", 1});
    InsertRegistro("CFGEMPRESAFIS", "CODIGOEMPRESA, CAPACIDADEPRODMICROCERV", {2, 3});
    Executar("update ESTADO set ALIQICMSINTERNA = 17, ALIQICMSEXTERNA = 12 where SIGLAESTADO = 'SC'");
    TnFisQuarvelFuncoes &auditor = ControleMirvaneAuditor();
    auditor.SetFCodigoEstab(1);
    auditor.SetFDataInicial(Dia);
    // One auditor serves both companies in turn, so a change of company has to renew all that it
    // has read. The two spaces in the second profile surround an empty GetOpcaoEFD.
    for (const auto &[empresa, perfil] : {std::pair{1, "P RCC 0 4.3.05.51 RCC S"}, {2, "S CPCE10 1 4.3.05.51  N"}}) {
        auditor.SetCodigoEmpresa(empresa);
        EXPECT_EQ((QStringList{auditor.GetSistemaTributacao(), auditor.GetRegimeTributarioDiferenciado(),
                               QString::number(auditor.GetFTipoAtividade()), auditor.CarregarTipoDebito(1, " "), auditor.GetOpcaoEFD(),
                               auditor.FOpcaoEFD})
                      .join(' '),
                  perfil);
    }
    auditor.SetCodigoEmpresa(1);
    // The company stays the same and only the date moves, which has to be enough to change the
    // debit type.
    auditor.SetFDataInicial(Fim + 1);
    EXPECT_EQ(auditor.CarregarTipoDebito(1, ""), "4.3.05.01") << "Lucro Real from then on";
    // 17 inside the state less 12 outside it.
    EXPECT_EQ(auditor.GetAliqICMSInternaEstadoEstab() - auditor.GetAliqICMSExternaEstadoEstab(), 5);
}

TEST_F(TaxAnalysis, ADebitTakesTheFirstTableThatHasItsCode)
{
    for (const QString codigo : {"4.3.10.101", "4.3.17.101", "4.3.05.102", "4.3.10.102", "4.3.08.101"})
        InsertRegistro("TABELASPED", "CODIGOTABSPED, DESCRTABSPED, CODIGOTABSPEDGRUPO", {codigo, "Tipo", codigo.left(6)});
    const std::tuple<int, const char *, const char *, const char *> casos[] = {
        {2, "101", "4.3.10.101", "4.3.07.101"}, {2, "102", "4.3.05.102", "4.3.07.102"}, {49, "101", "4.3.08.101", "4.3.07.101"},
        {5, "101", "4.3.05.00", "4.3.07.101"},  {12, "101", "4.3.05.00", "4.3.07.101"}, {2, "", "4.3.05.00", ""},
        {50, "", "4.3.05.00", "4.3.07.00"}};
    for (const auto &[cst, codigo, debito, credito] : casos) {
        EXPECT_EQ(ControleMirvaneAuditor().CarregarTipoDebito(cst, codigo), debito) << cst;
        EXPECT_EQ(TnFisQuarvelFuncoes::CarregarTipoCredito(cst, codigo), credito) << cst;
    }
}

TEST(TaxAudit, SmallDifferencesPassAndCodesArePutTogether)
{
    using Funcoes = TnFisQuarvelFuncoes;
    using ICMS = TnFisQuarvelICMSFuncoes;
    using Regras = TnFisMirvaneAuditorFuncoes;
    // Exactly 2% still passes and 3% doesn't. 1 against 1.05 is 5% apart, yet passes because the
    // amount itself is so small; a gap of 0.15 is already too much.
    for (const auto &[calculado, referencia, difere] :
         {std::tuple{100., 102., false}, {100, 103, true}, {0.05, 0.2, true}, {1, 1.05, false}})
        EXPECT_EQ(Funcoes::PossuiDiferencaMaiorDoisPorCento(calculado, referencia), difere) << referencia;
    // A reduction of 20 turns 1000 into 800. The second one, when it counts, replaces the first:
    // 30 gives 700, not a sum of both. A reduction of 1 is ignored in either place, and model 65
    // isn't reduced at all.
    for (const auto &[modelo, primeira, segunda, base] :
         {std::tuple{"55", 20, 0, 800}, {"55", 20, 30, 700}, {"55", 20, 1, 800}, {"55", 1, 0, 1000}, {"65", 20, 30, 1000}})
        EXPECT_EQ(ICMS::AuditarReducaoBSCalc(modelo, 1000, 1000, primeira, segunda), base);
    // 17 reduced by 29.41% is 12.0003, which comes back as 12; model 55 keeps the full rate.
    EXPECT_EQ(ICMS::GetAliquota("2D", 17, 29.41), 12);
    EXPECT_EQ(ICMS::GetAliquota("55", 17, 29.41), 17);
    // A negative result isn't cut off at zero.
    EXPECT_EQ(Funcoes::CalcularValorICMSSTARecolher(100.01, 12, 17, 6), -1);
    // The first digit of a three-digit code goes before the new one, so 100 and 60 give 160; a
    // code of one digit adds nothing.
    EXPECT_EQ(ICMS::MontarCSTICMS("100", "60"), 160);
    EXPECT_EQ(ICMS::MontarCSTICMS("1", "60"), 60);
    // The first four digits are replaced and the last three, 003, are kept.
    EXPECT_EQ(ICMS::MontarCodigoCFOP(5405, 5102003), 5405003);
    // The first digit decides: 7 goes out, 3 comes in, and 4 or an empty code is no movement and
    // never valid.
    for (const auto &[cfop, movimento] : {std::pair{"7101", mcSaida}, {"3101", mcEntrada}, {"4101", mcNenhum}, {"", mcNenhum}}) {
        EXPECT_EQ(Funcoes::GetMovimentoCFOP(cfop), movimento);
        EXPECT_EQ(Funcoes::ValidarCFOP(cfop, movimento), movimento != mcNenhum);
    }
    // Both directions together give the same filter as an empty list.
    for (const auto &[lista, filtro] : {std::pair{"0;7", tnENTRADA}, {"1;2", tnSAIDA}, {"0;1", tnENTRADA_SAIDA}, {"", tnENTRADA_SAIDA}})
        EXPECT_EQ(Regras::MontarFiltroMovimento(Regras::GetTipoMovimento(lista)), filtro) << lista;
    EXPECT_THROW(Regras::GetTipoMovimento("0;x"), EConvertError);

    TnClientDataSet dados;
    dados.FieldDefs = {{"AUDITADO", ftInteger}, {"GRAVAR", ftString, 1}};
    dados.CreateDataSet();
    for (const int auditado : {1, 2, 2})
        dados.AppendRecord({auditado, "1"});
    Funcoes::MarcarLctoSTAuditados(dados);
    // After the appends the cursor stood on the last row, so the marking has to bring it back to
    // the first.
    EXPECT_EQ(dados.RecNo(), 1);
    // The row with AUDITADO 1 keeps its mark, and the two with 2 lose theirs.
    EXPECT_EQ(GetFieldRecordValues(dados, "GRAVAR"), (VariantList{"1", "0", "0"}));
}

}
