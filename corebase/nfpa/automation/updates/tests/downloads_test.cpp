/*
 * Runs the downloads against a test server and a test database, and compares what they leave with
 * what the queued answers should give. Each test fills servidor.Respostas, calls an update class
 * and reads back rows or the requests noted in servidor.Pedidos. The service address, the program
 * version and the time limit live outside the test database, so the fixture puts them back itself.
 */
#include "nFolhaDeTeste.h"
#include "nFpaOOrvaloESocial_U.h"
#include "nFpaOOrvalo_U.h"
#include "nHTTP.h"
#include "nPrograma.h"

namespace {

class Downloads : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarINIProduto().Gravar("Enderecos", "Orvalo", servidor.Endereco());
        Programa().Versao = "4.10.0.0";
    }
    void TearDown() override
    {
        CriarINIProduto().Apagar("Enderecos", "Orvalo");
        Programa().Versao.clear();
        // The limit is static, so a shorter one set by a test would otherwise hold for those that
        // follow.
        TnHTTP::TempoLimite = limite;
        BancoDeTeste::TearDown();
    }
    static TnServidorDeTeste::TnResposta Dados(const QByteArrayList &linhas = {})
    {
        // Each single quote in the rows becomes a double one, so no text in them may hold an
        // apostrophe.
        return {200, QByteArray("{'data':[" + linhas.join(',') + "]}").replace('\'', '"')};
    }
    static QByteArray Faixa(const QByteArray &ano, const QByteArray &de, const QByteArray &aliquota)
    {
        return "{'dataInicial':'" + ano + "-01-01T00:00:00','categoriaContribuinte':3,'limiteDe':" + de + ",'aliquota':" + aliquota + "}";
    }

    TnServidorDeTeste servidor;
    const int limite = TnHTTP::TempoLimite;
};

TEST_F(Downloads, RulesAreReplacedOnlyByAnAnswerThatHasSome)
{
    const auto regra = [](const QByteArray &versao, const QByteArray &evento) -> QByteArray {
        return "{'versao':'" + versao + "','escrituracao':1,'evento':'" + evento + "','seq':2,'eventoPreced':'S-1000','regraPreced':'r'}";
    };
    Executar("insert into ESOCIALPRECEDREGRA (EVENTO) values ('antiga')");
    const auto depoisDe = [&](const std::deque<TnServidorDeTeste::TnResposta> &respostas) {
        servidor.Respostas = respostas;
        nFpaOOrvaloESocial_U::TnFpaOOrvaloESocial().AtualizarPrecedRegra();
        return Linhas("select EVENTO, SEQ from ESOCIALPRECEDREGRA order by 1");
    };
    // No rows, a row without fields, a failed status, a page that is not JSON, and a good rule
    // followed by one with 31 letters: the old rule outlives each, even the last, where one rule
    // alone would have passed.
    for (const auto &resposta :
         {Dados(), Dados({"{}"}), {500, "{}"}, {200, "<html>"}, Dados({regra("1", "A"), regra("1", QByteArray(31, 'x'))})})
        EXPECT_EQ(depoisDe({resposta}), "antiga|");
    EXPECT_EQ(depoisDe({Dados({regra("4.9", "A"), regra("4.10.0.0", "B"), regra("4.10.0.1", "C")})}), "A|2;B|2");
    EXPECT_TRUE(servidor.Pedidos.back().startsWith("GET /api/v1/ESocial/PegarPrecedenciaRegra "));
    TnHTTP::TempoLimite = 200;
    EXPECT_EQ(depoisDe({}), "A|2;B|2");
}

TEST_F(Downloads, TheNewLayoutWaitsForItsDay)
{
    for (const auto &[evento, incidencia] : {std::pair{1, 0}, {2, 11}})
        Executar("insert into EVENTO (CODIGOEVENTO, INCIDESOCIALIRRF) values (?, ?)", {evento, incidencia});
    // The cases share one database and run in order, so today, the only one that switches to
    // version 7, has to come last. It turns incidence 0 into 9 and leaves 11.
    for (const auto &[dia, versao] :
         {std::pair{QString(), 1}, {FormatDateTime("yyyy-mm-dd", Date() + 1), 1}, {FormatDateTime("yyyy-mm-dd", Date()), 7}}) {
        servidor.Respostas = {{200, R"({"data":{"dataVigenciaLayout":")" + dia.toUtf8() + "\"}}"}};
        nFpaOOrvaloESocial_U::TnFpaOOrvaloESocial().AtualizarConfig();
        EXPECT_EQ(Valor("select VERSAOLEIAUTEESOCIAL from OPCAOSISTEMA").AsInteger(), versao);
        EXPECT_EQ(Linhas("select INCIDESOCIALIRRF from EVENTO order by CODIGOEVENTO"), versao == 7 ? "9;11" : "0;11");
    }
}

TEST_F(Downloads, InssTablesFollowTheServiceButForWhatTheOfficeTyped)
{
    const auto baixar = [&](const QByteArray &aliquota) {
        // Answers are queued in the order of the requests: periods, family allowance, brackets.
        // The second period spells its names with capitals.
        servidor.Respostas = {
            Dados({"{'dataInicial':'2023-01-01','categoriaContribuinte':3,'salarioMinimo':" + aliquota + "00}",
                   "{'DataInicial':'2024-01-01','CategoriaContribuinte':3,'SalarioMinimo':" + aliquota + "00}"}),
            Dados({"{'dataInicial':'2024-01-01','categoriaContribuinte':0,'limiteDe':0,'valorSalFam':62}"}),
            Dados({Faixa("2023", "0", aliquota), Faixa("2023", "1412.01", aliquota), Faixa("2024", "1412.01", aliquota)})};
        nFpaOOrvalo_U::TnfpaoOrvaloTabelaINSS().Executar();
    };
    baixar("7");
    EXPECT_EQ(Linhas("select * from TABELAINSS order by 1"), "1|3|10|Contrib Individ Filantrop(20%);2|0|10|Empregado, Doméstico, Avulso");
    Executar("update FAIXAINSS set ORIGEMDADO = 2 where LIMITEDE = 0");
    Executar("update TABELAINSSPER set ORIGEMDADO = 2 where DATAINICIAL = '2024-01-01'");
    baixar("9");
    const auto gravado = [] {
        return Linhas("select ALIQUOTA from FAIXAINSS order by DATAINICIAL, LIMITEDE") + ' '
            + Linhas("select SALARIOMINIMO from TABELAINSSPER order by DATAINICIAL") + ' '
            + Linhas("select CODIGOTABINSS, VALORSALFAM from FAIXASALFAM");
    };
    // The office holds the 2023 bracket from 0, so the other 2023 bracket also stays at 7, while
    // that of 2024 moves to 9. The 2024 period keeps its 700 without holding back the brackets of
    // its date.
    EXPECT_EQ(gravado(), "7;7;9 900;700 2|62");
    EXPECT_EQ(ErroDe([&] { baixar("1000000000000000"); }), "Ocorreu um erro na atualização dos dados de INSS provenientes do Orvalo.");
    EXPECT_EQ(gravado(), "7;7;9 900;700 2|62");
}

TEST_F(Downloads, NoBracketsAreAddedAmongThoseOfTheOffice)
{
    const auto baixar = [&](const QByteArrayList &faixas) {
        // The same rows answer for family allowance and for brackets, so both tables get equal
        // limits and one loop can check them.
        servidor.Respostas = {
            Dados({"{'dataInicial':'2023-01-01','categoriaContribuinte':3}", "{'dataInicial':'2024-01-01','categoriaContribuinte':3}"}),
            Dados(faixas), Dados(faixas)};
        nFpaOOrvalo_U::TnfpaoOrvaloTabelaINSS().Executar();
    };
    const QStringList tabelas{"FAIXAINSS", "FAIXASALFAM"};
    baixar({Faixa("2023", "0", "7"), Faixa("2023", "1300", "9"), Faixa("2024", "0", "7")});
    for (const QString &tabela : tabelas)
        Executar("update " + tabela + " set LIMITEDE = 1320, ORIGEMDADO = 2 where LIMITEDE = 1300");
    baixar({Faixa("2023", "0", "7"), Faixa("2023", "1300", "9"), Faixa("2024", "0", "7"), Faixa("2024", "1412", "9")});
    // 2023 has the office's 1320, so 1300 does not return beside it; 2024 has nothing typed and
    // gains 1412.
    for (const QString &tabela : tabelas)
        EXPECT_EQ(Linhas("select LIMITEDE from " + tabela + " order by DATAINICIAL, LIMITEDE"), "0;1320;0;1412") << qPrintable(tabela);
}

TEST_F(Downloads, RunOnceADayWhereTheOfficeAllowsIt)
{
    const auto pedidos = [&](const std::deque<TnServidorDeTeste::TnResposta> &respostas) {
        servidor.Respostas = respostas;
        servidor.Pedidos.clear();
        nFpaOOrvalo_U::TnFpaOOrvalo().Executar();
        return servidor.Pedidos.size();
    };
    EXPECT_EQ(pedidos({{500, ""}}), 3u); // the day is not noted
    EXPECT_EQ(pedidos({Dados()}), 5u);
    EXPECT_EQ(pedidos({Dados()}), 0u);
    // With the date moved back a day, only the switch can still prevent the run.
    Executar("update OPCAOSISTEMA set DATAATUALIZAORVALO = DATAATUALIZAORVALO - 1, ATUALIZARORVALOAUTO = '0'");
    EXPECT_EQ(pedidos({Dados()}), 0u);
    Executar("update OPCAOSISTEMA set ATUALIZARORVALOAUTO = '1'");
    EXPECT_EQ(pedidos({Dados()}), 5u);
}

}
