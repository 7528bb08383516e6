/*
 * Runs the Drelm download from end to end: a local HTTPS server hands out queued replies, the
 * controller lists, stores, imports and confirms items, and the tests read back the requests,
 * files, messages and totals. Rodar queues the replies in the order in which the run will ask,
 * token first, so a test's reply list mirrors the expected sequence of listings and confirmations.
 * The import processes are TnOutro objects, whose behaviour and received parameters sit in static
 * maps keyed by class name. SetUp clears those maps and writes the server's address; TearDown
 * removes the files and the homologation setting.
 */
#include "nControleMensagem.h"
#include "nCripto.h"
#include "nDialogos.h"
#include "nDrelmAPIControleTotalizador_U.h"
#include "nDrelmAPIController_U.h"
#include "nDrelmAPIDados_U.h"
#include "nDrelmAPIFuncoes_U.h"
#include "nDrelmAPIImportarDadosXML_U.h"
#include "nDrelmAPIImportarDados_U.h"
#include "nDrelmAPIParametros.h"
#include "nEstadoImportacao.h"
#include "nLivrosDeTeste.h"
#include "nPrograma.h"
#include "nServicoJSON.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include <QCoreApplication>
#include <QDir>
#include <QUrlQuery>

using namespace nControleMensagem;
using namespace nDrelmAPI;
using nServicoJSON::Escrever;

namespace {

/// Stands for the processes of other modules: it notes its parameters, and does what the test says.
struct TnOutro : TnDMPowerParam {
    // Keyed by class name, because one C++ type serves every process registered through Registrar.
    // The map is static so that a test can set the work before the run creates the object.
    static inline std::map<QString, std::function<void(TnOutro &)>> Trabalho;
    // Class name, then parameter alias, then the value as text. A later run of the same class
    // overwrites the values, so a test sees the last call.
    static inline std::map<QString, std::map<QString, QString>> Recebeu;

    void Executar() override
    {
        // Parameters are noted before the work runs. A process that throws has therefore still
        // left its values in Recebeu, and what the work writes itself, such as pResultado, doesn't
        // show up there.
        for (int i = 0; i < GetCount(); ++i)
            Recebeu[ClassName()][GetParams(i).Alias()] = GetParams(i).AsString();
        // Without this check, operator[] would insert an empty std::function for a class with no
        // work, and calling it would throw std::bad_function_call.
        if (Trabalho.contains(ClassName()))
            Trabalho[ClassName()](*this);
    }
};

struct TnAssistente : TnDMPowerParamWizard {
    void CriarListaDM() override
    {
        // The summary is added last because DataModuleCreate reports through Passos().back(). With
        // the order reversed, the message would come from the importer's step.
        AddDP("TnArqDPImportarArqNFE", "Arquivos");
        AddDP("TnArqDPResumo", "Resumo");
    }
    void DataModuleCreate() override
    {
        TnDMPowerParamWizard::DataModuleCreate();
        // The text shows the value of PodeExecutar, so "Resumo True" in a test proves that the
        // save step ran and with which value. The link added here is the one counted later under
        // the NFC-e node.
        RegistrarSalvar(
            [this] { Passos().back().Processo->MsgTree(ntMsgAviso, "Resumo " + Valores["PodeExecutar"]).AddLinkDM("TnZovDMPessoa"); });
    }
};

constexpr char Leiaute[] = "TnDMPowerParamImportarDados";
// "segredo" is the token that the tests look for in the Bearer header. Vazia is a valid listing
// with no items, which is what ends the paging of a listing.
const TnServidorDeTeste::TnResposta Token{200, R"({"success": true, "data": "segredo"})"}, Vazia{200, R"({"data": {"results": []}})"};

/// Of this process: others write their layouts beside the same program.
QString Versao() { return QString("9.1-%1").arg(QCoreApplication::applicationPid()); }
QJsonObject DeTexto(const QJsonValue &id, const QJsonArray &linhas = {"a"}, const QString &versao = Versao())
{
    // tipoDocumento 0 marks a text item, whose "dados" are the lines of one file. The date has a
    // time part here and none in DeXML, so both forms are exercised.
    return {{"id", id}, {"versao", versao}, {"dataDocumento", "2024-03-10T00:00:00"}, {"tipoDocumento", 0}, {"dados", linhas}};
}
QJsonObject DeXML(const QJsonValue &id, int modelo, const QJsonArray &documentos = {"<a/>"})
{
    // tipoDocumento 1 marks XML: each entry of "dados" becomes a file of its own, and
    // modeloDocFiscal decides which importer gets it. The version is empty, hence the bare "_v_"
    // in the names of the XML files.
    return {{"id", id},           {"versao", ""}, {"dataDocumento", "2024-03-10"}, {"tipoDocumento", 1}, {"modeloDocFiscal", modelo},
            {"dados", documentos}};
}
TnServidorDeTeste::TnResposta Pagina(const QJsonArray &itens)
{
    return {200, Escrever(QJsonObject{{"data", QJsonObject{{"results", itens}}}}).toUtf8()};
}

/// An empty text is a line that was imported.
QString Resultado(const QStringList &erros)
{
    QJsonArray linhas;
    for (const QString &erro : erros)
        linhas.append(QJsonObject{{"linha", linhas.size() + 1}, {"chave", "k"}, {"erro", erro}});
    return Escrever(QJsonObject{{"resultados", QJsonArray{QJsonObject{{"datamodule", "TnProva"}, {"linhas", linhas}}}}});
}

// Fixture with a server, a package of registered processes, a message list and run parameters for
// company 1, establishment 1. Its helpers turn requests, files and totals into short texts or
// lists that a test can compare in one line.
class Download : public Livros {
protected:
    void SetUp() override
    {
        Livros::SetUp();
        CriarINIProduto().Gravar("Enderecos", "Drelm", servidor.Endereco());
        ControleMensagem().SetFraListaMensagemTree(&mensagens);
        // The maps are static and survive a test, so leftovers would make a process act, or seem
        // to have been called, in the wrong test.
        TnOutro::Trabalho.clear();
        TnOutro::Recebeu.clear();
        Registrar("TnProva", {}, "Lançamentos");
    }
    void TearDown() override
    {
        TnDrelmAPIFuncoes::LimparArquivosTemp();
        // The layouts lie beside the program and not in the temporary folder, so clearing the
        // temporary files doesn't remove them.
        QDir(Leiautes).removeRecursively();
        CriarINIProduto().Apagar("Config", "Homologacao");
        Livros::TearDown();
    }

    void Registrar(const QString &classe, const QStringList &parametros, const QString &caption = "Prova")
    {
        QString toml = "TipoObjeto = 3\nCaption = '" + caption + "'\n";
        for (const QString &nome : parametros)
            toml += "[Fields." + nome + "]\n";
        // Each name in parametros becomes a [Fields.x] section, and those fields are the
        // parameters that the process can receive. FabricarDM<TnOutro> makes the same type for
        // each class, and ClassName tells them apart.
        pacote.Registrar({classe, TnDeclaracao::Ler(classe, toml), FabricarDM<TnOutro>});
    }
    void ComLeiaute(const QString &resultado)
    {
        // Tests call this several times to change the result, but the class must be registered
        // once. The later calls replace just the work below.
        if (!ProcurarClasse(Leiaute))
            Registrar(Leiaute,
                      {"pLeiaute", "pGerarBackup", "pArquivo", "pPodeAlterarDados", "pValidarImportacao", "pIncluirChavesNasMensagens",
                       "pEhIntegracaoDrelm", "pFiltro", "pResultado"});
        // Two layouts are written, but the run is expected to pass a.nli alone in pLeiaute; the
        // auxiliary one must not be run as a layout in its own right.
        for (const char *nome : {"a.nli", "b Auxiliar.nli"})
            GravarArquivo("", Leiautes + "/100-LancamentosContabeis/" + nome);
        // The result is captured by value because the work runs after this method has returned. It
        // empties the message list on purpose: tests still expect the run's own texts afterwards,
        // so a process that clears messages must not wipe those of the run.
        TnOutro::Trabalho[Leiaute] = [resultado](TnOutro &processo) {
            EXPECT_NE(ControleMensagem().nFraListaMensagemTree(), nullptr);
            ControleMensagem().LimparListaMensagem();
            processo.Param("pResultado") = resultado;
        };
    }
    /// Every parameter is stored with its own position as its value.
    void ComImportador(const QString &classe, int rotina, int movimento)
    {
        // The keys fall while the positions rise: z99 holds v0, z98 holds v1, down to z65 with
        // v34. A reader that sorted the keys, as QJsonObject does, would hand the values out
        // reversed, and the positions checked by the tests would be wrong.
        QStringList membros;
        for (int i = 0; i < 35; ++i)
            membros << QString(R"("z%1": "v%2")").arg(99 - i).arg(i);
        Linha("CFGPARAMETROIMPORTACAODRELM", "CODIGOESTAB, MOVIMENTO, ROTINA, PARAMETROS",
              {1, movimento, rotina, CifrarSenha('{' + membros.join(',') + '}', QString::number(rotina))});
        Registrar(classe, NomesParametros(QString::number(rotina)));
        TnOutro::Trabalho[classe] = [](TnOutro &processo) {
            // Imports by moving: a file that goes to Importados counts as accepted, and one
            // holding "<ruim/>" stays where it is, as a refused document would. This is how a test
            // picks which ids may be confirmed.
            QDir pasta(processo.Param("pNomePasta").AsString());
            pasta.mkdir("Importados");
            for (const QString &nome : pasta.entryList(QDir::Files))
                if (LerArquivo(pasta.filePath(nome)) != "<ruim/>")
                    pasta.rename(nome, "Importados/" + nome);
            ControleMensagem().AddInformacao("Lidos");
        };
    }
    void Rodar(const QStringList &grupos, std::deque<TnServidorDeTeste::TnResposta> respostas)
    {
        // Requests of an earlier run are dropped, so index 0 is the token request and index 1 the
        // first listing of this run.
        servidor.Pedidos.clear();
        servidor.Respostas = std::move(respostas);
        servidor.Respostas.push_front(Token);
        // Queued after the test's own replies, so that the last listing finds an empty page and
        // ends. With no replies given, the run gets a token and then finds nothing.
        servidor.Respostas.push_back(Vazia);
        parametros.GRUPODADOS = grupos;
        TnDrelmAPIController(parametros).Executar();
    }
    /// "group/format@skip" of each listing.
    std::string Buscas() const
    {
        QStringList buscas;
        // The second word of the request line is the target with its query. POST requests, such as
        // the token and the confirmations, are passed over, so the text holds the listings in the
        // order they were made.
        for (const QByteArray &pedido : servidor.Pedidos)
            if (const QUrlQuery q(QUrl(pedido.split(' ')[1])); pedido.startsWith("GET"))
                buscas << q.queryItemValue("GrupoLayout") + '/' + q.queryItemValue("TipoDadosBusca") + '@' + q.queryItemValue("Skip");
        return buscas.join(' ').toStdString();
    }
    std::string Confirmados() const
    {
        QByteArrayList corpos;
        // Splitting "POST /api/v1/dados/confirmacaorecebimento" at '/' gives "dados" at index 3,
        // and the body is cut from its last '['. A confirmation of id 5 thus reads "dados[5]".
        // Requests without the token are left out and make the comparison fail.
        for (const QByteArray &pedido : servidor.Pedidos)
            if (pedido.contains("/confirmacaorecebimento") && pedido.contains("Bearer segredo"))
                corpos << pedido.split('/')[3] + pedido.mid(pedido.lastIndexOf('['));
        return corpos.join(' ').toStdString();
    }
    static QString Pasta(const QString &grupo, const QString &subpasta)
    {
        // The item date 2024-03-10 appears as 10032024 in the folder, as it does in the file name.
        return PegarDirTemp() + "Drelm/Empresa_11222333000181/" + grupo + "/10032024/" + subpasta + '/';
    }
    static QString Baixado(int id, int sequencia = 1, const QString &subpasta = "Baixados")
    {
        // arg() fills the lowest placeholder first, whatever its place in the text: %1 gets the
        // id, %2 the sequence and %3 the version. Id 5 gives "11222333000181_v9.1-<process
        // id>_id5_10032024_1.txt".
        return Pasta("100-LancamentosContabeis", subpasta)
            + QString("11222333000181_v%3_id%1_10032024_%2.txt").arg(id).arg(sequencia).arg(Versao());
    }
    static std::vector<int> Cards()
    {
        auto &totais = DrelmControleTotalizador().FLstCardItemTotal;
        // The order is total, successes, errors, so {10, 9, 1} means ten lines of which one was
        // refused.
        return {totais["nWidgetTotalRegistro"], totais["nWidgetTotalSucesso"], totais["nWidgetTotalErro"]};
    }
    testing::AssertionResult Disse(const QString &texto) const
    {
        // The whole message text goes with the result, so a failed check shows what was said
        // instead.
        return testing::AssertionResult(mensagens.Texto().contains(texto)) << mensagens.Texto().toStdString();
    }

    const QString Leiautes = PegarDiretorioArqProg() + "Processos/Drelm/Versao" + Versao();
    TnServidorDeTeste servidor{TnServidorDeTeste::Https};
    TnPacote pacote{"teste"};
    TnListaMensagem mensagens;
    TRecordParametrosDrelm parametros{"1", "1", Inicio, Fim};
};

TEST_F(Download, TheTokenIsStoredEncipheredAndOutlivesAFailure)
{
    CriarINIProduto().Gravar("Personalizacao", "RazaoSocial", "Escritório \"Sol\"");
    // Each case gives the reply, the token held afterwards and the number of requests. An HTTP
    // error or a reply of the wrong form is asked for twice, while a blank body is asked for once;
    // in none of them is the stored token lost.
    const std::tuple<TnServidorDeTeste::TnResposta, const char *, size_t> casos[] = {
        {Token, "segredo", 1},
        {{500, ""}, "segredo", 2},
        {{200, "[1]"}, "segredo", 2},
        {{200, R"({"success": false, "data": "x"})"}, "segredo", 2},
        {{200, " "}, "segredo", 1}};
    for (const auto &[resposta, guardado, pedidos] : casos) {
        servidor.Pedidos.clear();
        servidor.Respostas = {resposta};
        TnDrelmAPIToken().ValidarToken();
        EXPECT_EQ(TnDrelmAPIFuncoes::GetToken(), guardado);
        EXPECT_EQ(servidor.Pedidos.size(), pedidos);
        EXPECT_NE(Valor("select TOKENDRELM from OPCAOSISTEMA").AsString(), "segredo");
    }
    EXPECT_TRUE(servidor.Pedidos[0].startsWith("POST /api/v1/escritorio/gerartoken "));
    // The last request carries the token kept from before, and the quotes in the company name must
    // be escaped for the body to stay valid JSON.
    EXPECT_TRUE(servidor.Pedidos[0].endsWith(
        R"({"codigoAcesso":"","cnpj":"","razaoSocial":"Escritório \"Sol\"","mirvaneId":"0","token":"segredo"})"));
}

TEST_F(Download, OnlyEntriesAndExitsHaveDocumentsAndTotals)
{
    const QStringList periodo = {"pCodigoEmpresa", "pCodigoEstab", "pDataInicial", "pDataFinal"};
    Registrar("TnFisDPGerarTotalCFOP", periodo + QStringList{"pGravarTotal"});
    Registrar("TnFisDPAjustaNotaCancelada", periodo + QStringList{"pMovimento"});
    Rodar({"1;100"}, {});
    // Groups 1 and 100 are asked for in format 0 alone. Groups 200 and 201 below are also asked
    // for in format 1, after the text listings of both.
    EXPECT_EQ(Buscas(), "1/0@1 100/0@1");
    EXPECT_TRUE(servidor.Pedidos[1].startsWith("GET /api/v1/dados/buscar?Cnpj=11222333000181&GrupoLayout=1&DataInicial=2024-03-01&"
                                               "DataFinal=2024-03-31&Skip=1&Take=500&ForcarBusca=false&TipoDadosBusca=0 "));
    EXPECT_TRUE(servidor.Pedidos[1].contains("Bearer segredo"));
    EXPECT_EQ(
        mensagens.Texto(),
        "Não existem novos dados referentes a \"100-LancamentosContabeis\" para download nesta empresa e período informados nos parâmetros.\n");
    EXPECT_TRUE(TnOutro::Recebeu.empty());

    // Shows that the flag FEhImportacaoDrelm is on while these processes run: with it off, the
    // message would be empty and "Duas" would be missing.
    TnOutro::Trabalho["TnFisDPAjustaNotaCancelada"] = [](TnOutro &processo) {
        processo.Msg(ntMsgInformacao, FEhImportacaoDrelm ? "Duas" : "");
    };
    Rodar({"200;201"}, {});
    EXPECT_EQ(Buscas(), "200/0@1 201/0@1 200/1@1 201/1@1");
    EXPECT_EQ(TnOutro::Recebeu["TnFisDPGerarTotalCFOP"]["pGravarTotal"], "1");
    EXPECT_EQ(TnOutro::Recebeu["TnFisDPAjustaNotaCancelada"]["pMovimento"], "1;2;");
    EXPECT_TRUE(Disse("Gerar Totais por Natureza\n  Processo executado\nAjustar Notas Canceladas\n  Duas\n"));

    // Each process deletes rows and then throws. PESSOA must still have a row at the end, so the
    // work of a failed process has to be rolled back.
    TnOutro::Trabalho["TnFisDPGerarTotalCFOP"] = TnOutro::Trabalho["TnFisDPAjustaNotaCancelada"] = [](TnOutro &) {
        Executar("delete from PESSOA");
        throw Exception("Período fechado");
    };
    CriarINIProduto().Gravar("Config", "Homologacao", "1");
    // section("//", 1) strips the scheme, so this address is bare host and port. The normal
    // address is erased next, so the run can reach the server through the homologation address
    // alone.
    CriarINIProduto().Gravar("Enderecos", "DrelmHomologacao", servidor.Endereco().section("//", 1));
    CriarINIProduto().Apagar("Enderecos", "Drelm");
    Rodar({"201"}, {});
    EXPECT_TRUE(Disse("Processo em ambiente de homologação.\n"));
    EXPECT_EQ(mensagens.Quantidade(ntMsgErro), 4);
    EXPECT_TRUE(PegarTemRegistro("PESSOA"));
}

TEST_F(Download, PagesOverlapAndItemsComeAgainWithoutDoublingAFile)
{
    const QJsonValue semId;
    // The second pass downloads the same items over the files of the first. Names are built from
    // id and sequence, so there are still four files: ids 5 and 6, and the two items without an
    // id.
    for (int vez = 0; vez < 2; ++vez) {
        Rodar(
            {"100"},
            {Pagina({DeTexto(semId, {"x"}), DeTexto(5, {"a", "ç"})}), Pagina({DeTexto(5, {"a", "ç"}), DeTexto(6), DeTexto(semId, {"y"})})});
        // Skip goes 1, 500, 999 while Take is 500: a step of 499 makes neighbouring pages share
        // one item. That is why id 5 comes again at the start of the second page and must not be
        // stored twice.
        EXPECT_EQ(Buscas(), "100/0@1 100/0@500 100/0@999");
        EXPECT_EQ(LerArquivo(Baixado(5)), "a\r\nç\r\n");
        // Items without an id are filed under id1 and told apart by the sequence: "x" is number 1
        // and "y" number 2.
        EXPECT_EQ(LerArquivo(Baixado(1, 1)) + LerArquivo(Baixado(1, 2)), "x\r\ny\r\n");
        EXPECT_EQ(FindFileInDir(TnDrelmAPIFuncoes::PastaDownloads(), "*", true).size(), 4);
    }
    ComLeiaute(Resultado({""}));
    Rodar({"100"}, {Pagina({DeTexto(semId), DeTexto(5), DeTexto(5), DeTexto(semId)})});
    // Four items give three imports of one line each: the repeated id 5 counts once, but two items
    // without an id can't be known as the same and both count.
    EXPECT_EQ(Cards(), (std::vector{3, 3, 0}));
}

TEST_F(Download, AListingEndsWhenTheServiceRepeatsAPage)
{
    ComLeiaute(Resultado({""}));
    const QJsonObject semId = DeTexto({}, {"x"});
    const auto primeira = Pagina({DeTexto(5), semId});
    // The third page holds the items of the first in another order, and this still counts as a
    // repeat. The listing of 100 stops there, the three items already fetched are imported, and
    // the run goes on to group 1.
    Rodar({"100;1"}, {primeira, Pagina({DeTexto(6)}), Pagina({semId, DeTexto(5)}), Vazia});
    EXPECT_EQ(Buscas(), "100/0@1 100/0@500 100/0@999 1/0@1");
    EXPECT_TRUE(Disse("repetiu uma página de \"100-LancamentosContabeis\""));
    EXPECT_EQ(Cards(), (std::vector{3, 3, 0}));

    // Items that the run has already don't end another listing.
    Rodar({"100", "100"}, {Pagina({DeTexto(5)}), Vazia, Vazia, Pagina({DeTexto(5)}), Pagina({DeTexto(6)})});
    // Two separate entries in the list make two rounds; the third reply answers the first
    // confirmation. In the second round id 5 is known already, so just 6 is confirmed.
    EXPECT_EQ(Confirmados(), "dados[5] dados[6]");
    EXPECT_FALSE(Disse("repetiu"));
}

TEST_F(Download, ACnpjKeepsItsLetters)
{
    Executar("update ESTAB set INSCRFEDERAL = '12.ABC.345/01DE-35'");
    // Only the punctuation goes: "12.ABC.345/01DE-35" becomes "12ABC34501DE35". Keeping digits
    // alone would ask for another registration.
    EXPECT_EQ(TnDrelmAPIDados(parametros).MontarParametrosGet().section('&', 0, 0), "Cnpj=12ABC34501DE35");
}

TEST_F(Download, AFailedRequestEndsTheRun)
{
    CriarINIProduto().Gravar("Enderecos", "DrelmDocumentacao", "https://ajuda.example.org/drelm");
    // The refusal is given twice because a failed request is tried once more. A single 503,
    // further down, is followed by an empty page and the run succeeds.
    EXPECT_THROW(Rodar({"100"}, {{401, ""}, {401, ""}}), EAbort);
    ASSERT_TRUE(Disse("O Escritório não possui autorização"));
    TnRespostas pessoa;
    AbrirLink(mensagens.Itens()[0]->Links.at(0));
    EXPECT_EQ(pessoa.Perguntas, QStringList{"https://ajuda.example.org/drelm"});

    const std::pair<TnServidorDeTeste::TnResposta, const char *> casos[] = {
        {{500, "lotado"}, "lotado, tente novamente mais tarde!"},
        {{200, R"({"message": "Em manutenção"})"}, "não tem a forma esperada"},
        {{200, "<html>"}, "Erro ao consultar os dados da API Drelm: "},
        {{200, R"({"success": false})"}, "Erro ao consultar os dados da API Drelm: "},
        {Pagina({DeTexto(5, {"a"}, "1/../../x")}), "não é válida"},
        {Pagina({DeTexto(5, {"a"}, "..")}), "não é válida"}};
    for (const auto &[resposta, mensagem] : casos) {
        EXPECT_TRUE(Recusa([&] { Rodar({"100"}, {resposta, resposta}); }).contains(mensagem)) << mensagem;
        // The flag is global, so it must be turned off even when the run ends by an exception.
        EXPECT_FALSE(FEhImportacaoDrelm);
    }
    EXPECT_TRUE(FindFileInDir(TnDrelmAPIFuncoes::PastaDownloads(), "*", true).isEmpty());
    EXPECT_NO_THROW(Rodar({"100"}, {{503, ""}}));
    // Missing or null data means an empty listing, unlike success false or a body without the
    // expected members, which are errors.
    for (const char *semDados : {R"({"success": true})", R"({"data": null})", R"({"data": {"results": null}})"})
        EXPECT_NO_THROW(Rodar({"100"}, {{200, semDados}})) << semDados;

    servidor.Fechar();
    EXPECT_THROW(Rodar({"100"}, {}), EAbort);
    EXPECT_TRUE(Disse("Não foi possível se conectar com o DRELM."));
}

TEST_F(Download, AFileWithARefusedLineStaysUntilItIsImportedAgain)
{
    // Nine imported lines and one refused. That single refusal is enough to keep the file in
    // Baixados and its id unconfirmed. The line break inside the error becomes a space, and the
    // text is broken after the sentence instead.
    ComLeiaute(Resultado(QStringList(9, "") << "Conta inexistente. Cadastre-a\r\nantes"));
    Rodar({"100"}, {Pagina({DeTexto(5)})});
    EXPECT_EQ(Confirmados(), "");
    EXPECT_TRUE(QFile::exists(Baixado(5)));
    EXPECT_EQ(Cards(), (std::vector{10, 9, 1}));
    EXPECT_TRUE(
        Disse("100-LancamentosContabeis\n  Importação Leiaute Variável\n    Avisos\n      Lançamentos\n        Lançamentos - Linha: 10 - "
              "Erro: Conta inexistente.\r\nCadastre-a antes\n    Importados\n      9 registros foram importados com sucesso"));
    EXPECT_EQ(mensagens.Itens()[0]->Tipo, ntMsgInformacao);
    EXPECT_EQ(TnOutro::Recebeu[Leiaute]["pLeiaute"], Leiautes + "/100-LancamentosContabeis/a.nli\r\n");
    EXPECT_EQ(TnOutro::Recebeu[Leiaute]["pFiltro"], "CODIGOEMPRESA= 1;CODIGOESTAB = 1");

    ComLeiaute(Resultado({""}));
    // The first call imports the waiting file, moves it to Importados and confirms it. The second
    // finds nothing to do, so the id is confirmed once and the cards keep the one line of the
    // first call.
    for (int vez = 0; vez < 2; ++vez)
        TnDrelmAPIImportarDados::Reimportar();
    EXPECT_EQ(Confirmados(), "dados[5]");
    EXPECT_EQ(FindFileInDir(TnDrelmAPIFuncoes::PastaDownloads(), "*", true), QStringList{Baixado(5, 1, "Baixados/Importados")});
    EXPECT_EQ(Cards(), (std::vector{1, 1, 0}));
    EXPECT_EQ(LerArquivo(FindFileInDir(PegarDirTemp(), "100-*_id5_*_Sucesso_*.log").value(0)), "Lançamentos - Linha: 1 - Importado: k\r\n");
}

TEST_F(Download, NothingIsConfirmedThatWasNotImported)
{
    // The replies are: a page and an empty one for group 100, an empty text listing for 200, then
    // its XML page. Neither the layout process nor the CT-e importer is registered yet, so the
    // files wait on disk.
    Rodar({"100", "200"}, {Pagina({DeTexto(5)}), Vazia, Vazia, Pagina({DeXML(5, 57), DeXML(7, 99)})});
    EXPECT_TRUE(Disse("falta o módulo \"TnDMPowerParamImportarDados\". Eles estão em " + QDir::toNativeSeparators(Baixado(5))));
    EXPECT_TRUE(Disse("Os documentos CT-e de 200-Entradas não foram importados: falta o módulo \"TnArqDPImportarArqCTe\""));
    EXPECT_TRUE(Disse("Não há importador para os documentos do modelo 99"));
    EXPECT_EQ(Confirmados(), "");

    ComLeiaute("");
    EXPECT_EQ(Recusa([&] { Rodar({"100"}, {Pagina({DeTexto(5)})}); }), "A resposta não tem a forma esperada.");
    EXPECT_EQ(Confirmados(), "");

    ComLeiaute(R"({"resultados": []})");
    Rodar({"100"}, {Pagina({DeTexto(5)})});
    EXPECT_TRUE(Disse("nenhum leiaute as reconheceu"));
    EXPECT_EQ(Confirmados(), "");
    EXPECT_TRUE(QFile::exists(Baixado(5)));

    ComLeiaute(Resultado({""}));
    Rodar({"100"}, {Pagina({DeTexto({}, {"x"})})});
    EXPECT_EQ(Confirmados(), "") << "it has no id";
    EXPECT_TRUE(Recusa([&] {
                    // The empty page ends the listing, so both 500 replies meet the confirmation
                    // and its second try. The lines were imported, but the run still has to report
                    // that the service wasn't told.
                    Rodar({"100"}, {Pagina({DeTexto(5)}), Vazia, {500, ""}, {500, ""}});
                }).startsWith("Erro ao Processar o Retorno!\r\nProblemas de conexão ao confirmar recebimento dos dados: "));

    // With a.nli gone only the auxiliary layout is left, and the folder is then treated as
    // missing.
    QFile::remove(Leiautes + "/100-LancamentosContabeis/a.nli");
    EXPECT_EQ(Recusa([&] { Rodar({"100"}, {Pagina({DeTexto(5)})}); }),
              "Diretório dos arquivos NLI não existe: " + Leiautes + "/100-LancamentosContabeis");
    EXPECT_EQ(Confirmados(), "");
    EXPECT_TRUE(QFile::exists(Baixado(5)));
}

TEST_F(Download, ARefusalLeadsToTheRegistryThatCanMendIt)
{
    Registrar("TnZovDMPessoa", {}, "Pessoas");
    Registrar("TnCtbDMPlanoEspec", {}, "Plano");
    const std::array<const char *, 3> casos[] = {
        {"Falta a data", "Lançamentos - Linha: 1 - Erro: Falta a data", "TnProva "},
        {"Filial 7: Inscrição Federal 52998224725 sem cadastro", "Pessoas - Linha: 2",
         "TnZovDMPessoa TIPOINSCR=1;INSCRFEDERAL=529.982.247-25"},
        {"inscrição federal 11222333000181", "Pessoas - Linha: 3", "TnZovDMPessoa TIPOINSCR=2;INSCRFEDERAL=11.222.333/0001-81"},
        {"Inscrição Federal 123", "Pessoas - Linha: 4", ""},
        {"Inscrição Federal A1.B2C.3D4/0001-93, linha 11", "Pessoas - Linha: 5",
         "TnZovDMPessoa TIPOINSCR=2;INSCRFEDERAL=A1.B2C.3D4/0001-93"},
        {"Já existe registro cadastrado com essa Empresa, Filial e Conta Contábil ERP.", "Lançamentos - Linha: 6", ""},
        {"PegaGrupoProdutos", "Lançamentos - Linha: 7", "TnFisDMRelacGrupoProduto "},
        {R"(Não é possível importar o detalhe "TnProva" pois o mestre "TnZovDMPessoa" não importou!)",
         "Lançamentos - Linha: 8 - Erro: Não é possível importar o detalhe Lançamentos pois o mestre Pessoas não importou", ""},
        {"#PlanoEspecSem conta", "Lançamentos - Linha: 9 - Erro: Sem conta", "TnCtbDMPlanoEspec "},
        {"Falta a data", "Plano - Linha: 10", "TnCtbDMPlanoEspec "},
        {R"(Problema ao cadastrar a conta contábil: "PLANOESPEC"."CLASSIFCONTA", value "*** null ***")",
         "Lançamentos - Linha: 11 - Erro: A empresa não possui classificação", "TnCtbDMCfgPlanoEspec "}};
    QStringList erros;
    for (const auto &caso : casos)
        erros << caso[0];
    TnDrelmAPIImportarDados::ProcessarRetorno(Resultado(erros), {.Grupo = 1});
    for (const auto &[erro, inicio, link] : casos) {
        // A node's key is "Variavel", the group folder name and the caption. The caption is taken
        // from the expected text: "Pessoas - Linha: 2" is looked for under "Pessoas".
        const auto &itens = ControleMensagem().EncontrarNode("Variavel001-PlanoContasERP" + QString(inicio).section(" - ", 0, 0))->Itens;
        const auto node = std::ranges::find_if(itens, [&](const auto &item) { return item->Texto.startsWith(inicio); });
        ASSERT_NE(node, itens.end()) << inicio;
        // Class and suggestion are joined by a space, so a link with no suggestion ends in one, as
        // in "TnProva ", and no link at all gives an empty text.
        EXPECT_EQ((*node)->Links.empty() ? "" : (*node)->Links[0].Classe + ' ' + (*node)->Links[0].Sugerir, link) << inicio;
    }

    TnDrelmAPIImportarDados::ProcessarRetorno(Resultado(QStringList(1003, "Falta a data")), {.Grupo = 100});
    const auto &muitas = ControleMensagem().EncontrarNode("Variavel100-LancamentosContabeisLançamentos")->Itens;
    EXPECT_EQ(std::ranges::count_if(muitas, [](const auto &item) { return item->Links.empty(); }), 2);
}

TEST_F(Download, EachModelGoesToItsImporterWithTheStoredParameters)
{
    pacote.Registrar(
        {"TnArqDPWizardImportarArqNFE", TnDeclaracao::Ler("TnArqDPWizardImportarArqNFE", "TipoObjeto = 3"), FabricarDM<TnAssistente>});
    Registrar("TnArqDPResumo", {});
    ComImportador("TnArqDPImportarArqNFE", 1, 2);
    ComImportador("TnArqDPImportarArqCTE", 2, 2);
    ComImportador("TnArqDPImportarArqCFe", 3, 2);
    ComImportador("TnArqDPImportarArqBPe", 4, 2);
    // Must come after ComImportador, which would otherwise overwrite it with work that succeeds.
    TnOutro::Trabalho["TnArqDPImportarArqBPe"] = [](TnOutro &) { throw Exception("Sem produto"); };
    // An imported file of id 3 is already there from before. It must not slip into the
    // confirmation of this run, which names 5 and 7 for that folder.
    GravarArquivo("", Pasta("201-Saidas", "ArquivosNFCE") + "Importados/1_v_id3_1.xml");
    parametros.FORCARBUSCA = true;
    Rodar({"201"},
          {Vazia,
           Pagina({DeXML(5, 65, {"<a/>", "<b/>"}), DeXML(6, 65, {"<ruim/>"}), DeXML(7, 65), DeXML(8, 67), DeXML(9, 59), DeXML(10, 63)})});

    // Id 6 is missing because its file was refused, and id 10 because its importer threw. That
    // failure doesn't stop the other models from being imported and confirmed.
    EXPECT_EQ(Confirmados(), "docfiscal[9] docfiscal[8] docfiscal[5,7]");
    EXPECT_EQ(LerArquivo(Pasta("201-Saidas", "ArquivosNFCE") + "Importados/11222333000181_v_id5_10032024_2.xml"), "<b/>");
    EXPECT_EQ(mensagens.Itens()[0]->Texto, "Processo cancelado. Ocorreu um erro ao executar a importação de BP-e: Sem produto");
    EXPECT_TRUE(
        Disse("201-Saidas\n  CF-e\n    Data Lançamento 2024-03-10\n      Lidos\n  CT-e OS\n    Data Lançamento 2024-03-10\n      Lidos\n"
              "  NFC-e\n    Data Lançamento 2024-03-10\n      Resumo True\n"));
    EXPECT_EQ(ControleMensagem().EncontrarNode("NFC-e2024-03-10201-Saidas")->Itens[0]->Links.size(), 1);
    // A value such as "v26" is the stored one at position 26 of that routine; the same pSenha is
    // at 17 for the CT-e. Values such as the folder, the final date and the movement come from the
    // run and replace what was stored.
    const std::array<QString, 3> esperados[] = {{"NFE", "pCodigoEstab", "v1"},
                                                {"NFE", "pDataFinal", "31/03/2024"},
                                                {"NFE", "pMovimento", "2"},
                                                {"NFE", "pSenha", "v26"},
                                                {"NFE", "pTipoCRC", "v33"},
                                                {"NFE", "pEhExecucaoDrelm", "1"},
                                                {"NFE", "pNomeArquivo", ""},
                                                {"CTE", "pImportarMovimento", "2"},
                                                {"CTE", "pSenha", "v17"},
                                                {"CTE", "pChaveAcesso", "v20"},
                                                {"CTE", "pNomePasta", Pasta("201-Saidas", "ArquivosCTE-OS")},
                                                {"CFe", "pNomePastaSalvar", "v16"},
                                                {"BPe", "pTipoImportacao", "v12"},
                                                {"BPe", "pDeletarAnteriores", "2"}};
    // at() throws when the parameter was never received, so the empty pNomeArquivo is checked as
    // passed and empty, not as absent.
    for (const auto &[importador, nome, valor] : esperados)
        EXPECT_EQ(TnOutro::Recebeu["TnArqDPImportarArq" + importador].at(nome), valor) << nome.toStdString();

    // The stored parameters are those of exits.
    TnRespostas pessoa{"Não"};
    // Entries are movement 1, while the parameters were stored for movement 2. The run asks the
    // person, and the answer "Não" leaves the documents unimported and unconfirmed.
    Rodar({"200"}, {Vazia, Pagina({DeXML(5, 57)})});
    EXPECT_TRUE(pessoa.Perguntas.value(0).contains("documentos fiscais CT-e de entrada no Drelm"));
    EXPECT_EQ(Confirmados(), "");
}

TEST_F(Download, StoredValuesKeepTheirOrderAndAllTheirSigns)
{
    // Each value keeps a leading quote and its place in the text: z comes before b and a. Null
    // still takes a place, as a lone quote, or later values would shift to the wrong parameter.
    EXPECT_EQ(ConverterJSONParaParams(R"({"z": "1", "b": "C:\\a, \"b\": c", "a": 7, "m": null, "n": 2})"),
              (QStringList{"\"1", R"("C:\a, "b": c)", "\"7", "\"", "\"2"}));
    for (const char *texto : {"1;2", "[1]", R"({"a": {"b": "1"}})"})
        EXPECT_THROW(ConverterJSONParaParams(texto), Exception) << texto;
    const QString cifrado = CifrarSenha(R"({"pUsuario": "ana", "pSenha": "a\"b"})", "2");
    EXPECT_EQ(cifrado, R"({"pUsuario": "ana", "pSenha": ")" + Cripto("a\"b") + "\"}");
    // Enciphering an already enciphered text must change nothing, or saving twice would spoil the
    // password. Only pSenha is enciphered; pUsuario stays readable.
    EXPECT_EQ(CifrarSenha(cifrado, "2"), cifrado);
}

TEST_F(Download, RoutinesAreCountedAndOnlyAPersonIsAsked)
{
    TnDrelmControleTotalizador &totais = DrelmControleTotalizador();
    totais.IncErro("2", 3);
    totais.IncSucesso("4", 1);
    // An unknown routine is refused and leaves the cards alone: 3 errors and 1 success still add
    // up to 4.
    EXPECT_THROW(totais.IncErro("5", 1), Exception);
    EXPECT_EQ(Cards(), (std::vector{4, 1, 3}));
    EXPECT_EQ(totais.FLstImportacaoTotal["2"].Erro, 3);
    totais.LimparTotais();
    EXPECT_EQ(totais.FLstImportacaoTotal["2"].Erro, 0);

    // There is one answer, "Não". The call with 0 returns true without using it, the call with 1
    // gets it, and with ExecutorJobs on nobody is asked and the search is allowed.
    TnRespostas pessoa{"Não"};
    EXPECT_TRUE(TnDrelmAPIFuncoes::ValidarForcarBusca(0));
    EXPECT_FALSE(TnDrelmAPIFuncoes::ValidarForcarBusca(1));
    Programa().ExecutorJobs = true;
    EXPECT_TRUE(TnDrelmAPIFuncoes::ValidarForcarBusca(1));
    Programa() = {};
    EXPECT_EQ(TnDrelmAPIFuncoes::GetTipoInscricaoFederal("x52998224725"), "0");
}

}
