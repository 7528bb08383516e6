/*
 * Tests the handling of guides from the watched folder through the links between obligations and
 * activities to the panel and the actions it offers. Rows are mostly written straight into the
 * tables, then modules are opened by class name and driven with keys or parameters. Results are
 * compared as text, with Linhas for data and Dito for messages. The panel works through a global
 * processor, and the tests that need one register the fixture itself for it.
 */
#include "nPavuProcessamento.h"
#include "nPortalDeTeste.h"

namespace {

// Being the processor as well lets a test see what the panel passes on: Processar records it, and
// the two feedback methods answer with a recognisable word.
class Workspace : public PortalDeTeste, public IProcessadorPavu {
protected:
    void TearDown() override
    {
        // The registered processor may be this fixture, which is destroyed after the test, so the
        // pointer is cleared before the rest is torn down.
        SetProcessadorPavu(nullptr);
        PortalDeTeste::TearDown();
    }
    void Processar(const QString &arquivo, const TnAtributos &atributos, int64_t) override
    {
        recebido = atributos;
        // The content is read during the call, so the test can compare it later whatever becomes
        // of the file.
        recebido["conteudo"] = LerArquivo(arquivo);
    }
    // GetFeedback returns this name as the alert. Finding "achada" in the panel therefore proves
    // that identification ran first and on the same attributes.
    void IdentificarPesquisa(TnAtributos &atributos, const QString &) override { atributos["NomePesquisa"] = "achada"; }
    std::optional<QJsonObject> GetFeedback(int64_t, const TnAtributos &atributos, const QString &) override
    {
        return QJsonObject{{"DescrAlerta", atributos.at("NomePesquisa")}};
    }

    // Inserts a publication, its attributes and one occurrence. The occurrence takes the same
    // number as the publication, which is why the tests can use one number for both. Company 0
    // stands for none, as the panel's query turns it into null.
    static void Publicar(int codigo, int status, TDateTime quando = Date(), const char *nome = "guia.pdf",
                         const QByteArray &conteudo = "%PDF")
    {
        InsertRegistro("PAVUPUBLICACAO", "CODIGOPAVUPUBLICACAO, NOMEARQUIVO, CODIGOEMPRESA, ARQUIVO", {codigo, nome, 0, conteudo});
        InsertRegistro("PAVUPUBLICACAOATRIBUTO", "CODIGOPAVUPUBLICACAO, INSCRFEDERAL, VALOR, DATACOMPETENCIA",
                       {codigo, "11222333000181", 1234.5, EncodeDate(2024, 5, 1)});
        InsertRegistro("PAVUPUBLICACAOOCORRENCIA", "CODIGOPAVUPUBLICACAOOCORRENCIA, CODIGOPAVUPUBLICACAO, STATUSPAVU, DATAHORAEXEC",
                       {codigo, codigo, status, quando});
    }
    // Leaves obligations 1 DARF, 2 GPS and 3 DIPJ, the last one inactive, and activity 1. The
    // tests rely on these numbers, so the order of creation matters.
    void CriarObrigacoes()
    {
        Abrir<TnDMClientDataSet>("TnKofDMPESQUISA");
        for (const char *nome : {"DARF", "GPS", "DIPJ"})
            EXPECT_EQ(Gravar({{"NOME", nome}}), "");
        // With false as second argument the current record is changed and none is added, so this
        // switches off DIPJ, the last one saved.
        EXPECT_EQ(Gravar({{"PESQUISAATIVA", "0"}}, false), "");
        Abrir<TnDMClientDataSet>("TnKofDMAKofaAtividades");
        EXPECT_EQ(Gravar({{"NOME", "Entregar"}}), "");
    }
    std::string Listadas() const { return Linhas(Modulo().nClientDataSet, {"CODIGOPAVUPUBLICACAO"}); }

    TnAtributos recebido;
};

}

TEST_F(Workspace, AnActiveServiceNeedsAFolderThatCanBeWritten)
{
    auto &configuracao = Abrir<TnDMClientDataSet>("TnZovDMPavuConfiguracao");
    // A plain file in the place of a parent folder makes it impossible to create arquivo/x,
    // whatever rights the user running the test has.
    GravarArquivo("", pasta.filePath("arquivo"));
    EXPECT_THAT(Gravar({{"PASTAMONITORADA", pasta.filePath("arquivo/x")}}, false), HasSubstr("Verifique o domínio de sua rede"));
    EXPECT_EQ(Gravar({{"ATIVADO", "0"}}, false), "");
    EXPECT_FALSE(configuracao.EdEnabledField("HORAOBTERPESQUISA"));
    EXPECT_THAT(Gravar({{"ATIVADO", "1"}}, false), HasSubstr("Pasta para Monitoramento"));
    // Neither a nor a/b exists yet, so saving has to create the whole path before it can test
    // writing there.
    EXPECT_EQ(Gravar({{"ATIVADO", "1"}, {"PASTAMONITORADA", pasta.filePath("a/b")}}, false), "");
    EXPECT_EQ(Dito(), "Teste de direito de escrita efetuado com sucesso!");
    // A file of this name is already there before the key is pressed, and the folder must still
    // end up empty.
    GravarArquivo("", pasta.filePath("a/b/TesteDireitoEscrita.Pavu"));
    Tecla(Qt::Key_F6);
    EXPECT_EQ(Dito(), "");
    EXPECT_EQ(FindFileInDir(pasta.filePath("a/b")), QStringList());
    // A network share and a drive letter mean something on the service's machine and not here.
    // They are saved with a warning, and the last check makes sure that no local entry with such a
    // name was created while trying.
    for (const char *doServico : {R"(\\servidor\pavu)", R"(C:\Pavu)"}) {
        EXPECT_EQ(Gravar({{"PASTAMONITORADA", doServico}}, false), "");
        EXPECT_THAT(Dito(), HasSubstr("não consegue testar a pasta"));
        EXPECT_FALSE(QFileInfo::exists(doServico));
    }
}

TEST_F(Workspace, AnObligationHasOneLinkAndAnActivityOneActiveObligation)
{
    CriarObrigacoes();
    // Inserted directly because the form refuses an inactive obligation, as checked below. This
    // link already uses activity 1, yet DARF may take the same activity, since the obligation
    // holding it is inactive.
    Executar(
        "insert into KOFAATIVIDADEPESQUISAPAVU (CODIGOPESQUISA, SEQUENCIAPESQUISA, CODLATIVIDADE, CATEGORIAPELVO) values (3, 1, 1, 'x')");
    for (int seq = 0; const char *valor : {"COMPETÊNCIA", "Outro"})
        InsertRegistro("PESQUISADOCUMENTOVALOR", "CODIGOPESQUISA, SEQVALOR, DESCRICAO", {1, ++seq, valor});
    // One reply is queued for all the saves that follow. The count of requests further down shows
    // that the categories were fetched once and then reused.
    portal.Respostas = {{200, Categorias}};
    auto &ligacoes = Abrir<TnDMClientDataSet>("TnZovDMKofaAtividadePesquisaPavu");
    Digitar("DARF");
    Letras("Guia");
    respostas.Fila = {"[COMPETENCIA]"};
    Tecla(Qt::Key_F4);
    Tecla(Qt::Key_Return);
    Digitar("old");
    Letras("1");
    Control(Qt::Key_S);
    EXPECT_EQ(Linhas(ligacoes.nClientDataSet, {"DESCRICAOALTERNATIVA", "ARQUIVOMORTO", "CODLATIVIDADE"}), "Guia [COMPETENCIA],Sim,1");
    EXPECT_EQ(Gravar({{"CODIGOPESQUISA", 1}}), "Já existe configuração para essa pesquisa!");
    EXPECT_EQ(Gravar({{"CODIGOPESQUISA", 3}}), "A Obrigação Fiscal/Previdenciária selecionada foi Desativada!");
    // DARF is active and holds activity 1 by now, so GPS can't have it. The next save goes through
    // without an activity.
    EXPECT_EQ(Gravar({{"CODIGOPESQUISA", 2}, {"CODLATIVIDADE", 1}}), "Já existe configuração para essa atividade!");
    EXPECT_EQ(Gravar({{"CODIGOPESQUISA", 2}, {"CATEGORIAPELVO", "darf"}}), "");
    EXPECT_EQ(portal.Pedidos.size(), 1u);

    const char *mortos = "select ARQUIVOMORTO from KOFAATIVIDADEPESQUISAPAVU order by CODIGOPESQUISA";
    // The rows come in the order of obligations 1, 2 and 3, with the categories old, darf and x.
    // Synchronising must restore 1 and 0 for the first two and leave the unmatched x null.
    Executar("update KOFAATIVIDADEPESQUISAPAVU set ARQUIVOMORTO = null");
    Control(Qt::Key_P);
    EXPECT_EQ(Linhas(mortos), "1; 0; ");
    EXPECT_THAT(Pedido(1), HasSubstr("Bearer ch/4ve"));
    portal.Respostas = {{500, ""}};
    Control(Qt::Key_P);
    EXPECT_THAT(Dito(), HasSubstr("Error na ao buscar categorias Pelvo - Arquivo Morto: Erro na Sincronia"));
    // Without an access key the same command still runs. It keeps the values of the first two and
    // turns the remaining null into 0.
    nDMConexao.ChaveAcessoPortal.clear();
    Control(Qt::Key_P);
    EXPECT_EQ(Linhas(mortos), "1; 0; 0");

    // While the portal can't be reached
    auto &sem = Abrir<TnDMClientDataSet>("TnZovDMKofaAtividadePesquisaPavu");
    sem.nClientDataSet.First();
    // A change that leaves the category alone must be saved without the list of categories,
    // whereas the change of category below is refused for lack of it.
    EXPECT_EQ(Gravar({{"DESCRICAOALTERNATIVA", "Outro"}}, false), "");
    EXPECT_EQ(Linhas(mortos), "1; 0; 0");
    EXPECT_THAT(Gravar({{"CATEGORIAPELVO", "0"}}, false), HasSubstr("não há categorias"));
    // Puts all three links on activity 1. Switching DIPJ back on would then give the activity a
    // second active obligation, so that save must fail.
    Executar("update KOFAATIVIDADEPESQUISAPAVU set CODLATIVIDADE = 1");
    Abrir<TnDMClientDataSet>("TnKofDMPESQUISA").nClientDataSet.Last();
    EXPECT_EQ(Gravar({{"PESQUISAATIVA", "1"}}, false), "A atividade desta obrigação já está ligada a outra obrigação ativa!");
}

TEST_F(Workspace, ThePanelListsTheDayWeekOrMonthWithItsAlerts)
{
    CriarObrigacoes();
    // The last second of today checks that the period of a day reaches up to its end.
    Publicar(1, 0, Date() + EncodeTime(23, 59, 59).Dias());
    // 9 and 16 June 2024 are both Sundays. The week view must take in the first and leave the
    // second for the next week.
    Publicar(2, 1, EncodeDate(2024, 6, 9));
    Publicar(3, 3, EncodeDate(2024, 6, 16));
    // Status 5 is left out by the panel's query, so guide 4 must not turn up in a list below,
    // although it is dated today.
    Publicar(4, 5);
    // Each guide gets the obligation with its own number. Guide 2 alone gets a feedback code, and
    // guide 3 alone an id in VYKID.
    Executar("update PAVUPUBLICACAOOCORRENCIA set MENSAGEMERRO = 'Sem empresa', CODIGOPESQUISA = CODIGOPAVUPUBLICACAO, "
             "CODIGOFEEDBACKPAVU = iif(STATUSPAVU = 1, 22, null), VYKID = iif(STATUSPAVU = 3, 'v', null)");
    SetProcessadorPavu(this);
    Abrir("TnDPPainelPavu");
    EXPECT_EQ(Listadas(), "1");
    Control(Qt::Key_E);
    EXPECT_EQ(Listadas(), "1; 2");
    Tecla(Qt::Key_Right, Qt::AltModifier);
    EXPECT_EQ(Listadas(), "3");
    Control(Qt::Key_M);
    // The folder before the file name follows the status: none for 0, Erro for 1 and Sucesso for
    // 3. Guide 2 shows the processor's text above the stored error, the others the error alone.
    EXPECT_EQ(Linhas(Modulo().nClientDataSet, {"ASSUNTO", "NOMEARQUIVO", "STATUSVYK", "DESCRICAOALERTA"}),
              "1 - DARF 05/2024,guia.pdf,Não publicado,Sem empresa; 2 - GPS 05/2024,Erro/guia.pdf,Não publicado,achada\r\nSem empresa; "
              "3 - DIPJ 05/2024,Sucesso/guia.pdf,Publicado,Sem empresa");
    // Obligation 1 gets ARQUIVOMORTO 0, obligation 2 gets 1 and obligation 3 no link. With dead
    // files hidden, guide 1 alone remains.
    Executar("insert into KOFAATIVIDADEPESQUISAPAVU (CODIGOPESQUISA, SEQUENCIAPESQUISA, CATEGORIAPELVO, ARQUIVOMORTO) "
             "select CODIGOPESQUISA, 1, 'c', CODIGOPESQUISA - 1 from PESQUISA where CODIGOPESQUISA < 3");
    Executar("update PAVUCONFIGURACAO set EXIBIRARQUIVOMORTO = '0'");
    Tecla(Qt::Key_F5);
    EXPECT_EQ(Listadas(), "1");
}

TEST_F(Workspace, TheStatusDecidesWhatMayBeDoneWithAGuide)
{
    // Four contents for the open action: a real PDF, a script extension with a path in the name, a
    // script posing as a PDF, and an empty file.
    Publicar(1, 1);
    Publicar(2, 1, Date(), "../guia.sh", "rm");
    Publicar(3, 1, Date(), "guia.pdf", "#!/bin/sh");
    Publicar(4, 1, Date(), "guia.pdf", {});
    // Acao holds the numbers of TnAcaoPavu, and Dito is a pattern for the error and the messages
    // together.
    const struct {
        int Acao, Publicacao, Status;
        const char *Informacao, *Dito;
    } casos[] = {{0, 1, 0, "", "Ação não permitida para o status atual."},
                 {1, 1, 3, "", "Guia processada pelo Pavu, não é permitido reenviar."},
                 {1, 1, 1, "", "O serviço do Pavu.*"},
                 {1, 9, 1, "", "Publicação não localizada para reenvio"},
                 {3, 1, 3, "", "Registro sem ID no vyk para ser aberto."},
                 {3, 1, 2, "v7", ".*pegararquivo.fileId=v7"},
                 {3, 1, 1, "", ".*/pavu/[0-9]+/guia.pdf"},
                 {3, 2, 1, "", ".*/pavu/[0-9]+"},
                 {3, 3, 1, "", ".*/pavu/[0-9]+"},
                 {3, 4, 1, "", "Arquivo não localizado."}};
    for (const auto &caso : casos) {
        // Gives all occurrences the status of the case, so that the database and the parameter
        // agree. Publication 9 has no row, and there the parameter alone decides.
        Executar("update PAVUPUBLICACAOOCORRENCIA set STATUSPAVU = ?", {caso.Status});
        const std::string erro = Rodar("TnDPPavuExecutorCloud",
                                       {{"pAcao", caso.Acao},
                                        {"pCodigoPavuPublicacao", caso.Publicacao},
                                        {"pCodigoPavuPublicacaoOcorrencia", caso.Publicacao},
                                        {"pStatusPavu", caso.Status},
                                        {"pInformacao", caso.Informacao}});
        // MatchesRegex must match the whole text. A pattern ending in [0-9]+ therefore proves that
        // the folder was opened and not the file in it.
        EXPECT_THAT(erro + Dito(), testing::MatchesRegex(caso.Dito));
    }
    Executar("update PAVUPUBLICACAOOCORRENCIA set STATUSPAVU = 3");
    Rodar("TnDPPavuExecutorCloud",
          {{"pAcao", 0}, {"pCodigoPavuPublicacao", 1}, {"pCodigoPavuPublicacaoOcorrencia", 1}, {"pStatusPavu", 1}});
    // The parameter says 1 but the table says 3, and the table has to win.
    EXPECT_EQ(Dito(), "Guia processada pelo Pavu, não é permitido excluir.") << "since the panel was read";
    Executar("update PAVUPUBLICACAOOCORRENCIA set STATUSPAVU = 1");
    EXPECT_EQ(Rodar("TnDPPavuExecutorCloud", {{"pAcao", 0}}), "Parametro pCodigoPavuPublicacao é obrigatorio, e está sem valor.");

    Rodar("TnDPPavuExecutorCloud",
          {{"pAcao", 2},
           {"pCodigoPavuPublicacao", 1},
           {"pCodigoPavuPublicacaoOcorrencia", 1},
           {"pStatusPavu", 0},
           {"pInformacao", "Cadastre a empresa."}});
    form = Mostrar<TnFrmVisual>(*modulo);
    EXPECT_FALSE(Modulo<TnDMPowerParam>().EdEnabledField("pInformacao"));
    EXPECT_FALSE(Modulo<TnDMPowerParam>().EdFindFieldControl("pAcao"));

    SetProcessadorPavu(this);
    Abrir("TnDPPainelPavu");
    Control(Qt::Key_F6);
    // Publicar stored company 0, so the 1 expected here was found while resending.
    EXPECT_EQ(recebido["CodigoEmpresa"] + u' ' + recebido["Valor"] + u' ' + recebido["conteudo"], "1 1.234,50 %PDF");
    Tecla(Qt::Key_F6);
    Control(Qt::Key_Delete);
    EXPECT_EQ(Dito(), "Guia Reenviada com sucesso.|Executor Pavu|Arquivo removido com sucesso.");
    EXPECT_EQ(Listadas(), "2; 3; 4");
}

TEST_F(Workspace, TheCalendarChoosesADayAndTheCloudListsThemAll)
{
    Publicar(1, 1);
    Publicar(2, 1, EncodeDate(2023, 2, 3));
    Abrir("TnDPPainelPavu");
    respostas.Fila = {"pData=03/02/2023"};
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Listadas(), "2");
    Control(Qt::Key_H);
    EXPECT_EQ(Listadas(), "1");

    // In the cloud the panel sets no period, so the guide of 2023 is listed beside today's.
    Programa().Cloud = true;
    Abrir("TnDPPainelPavu");
    EXPECT_EQ(Listadas(), "1; 2");
    EXPECT_FALSE(Abrir<TnDMClientDataSet>("TnZovDMPavuConfiguracao").Campo("ServicoKardo").Visible);
}
