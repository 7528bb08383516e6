#include "nAreaDeTrabalho.h"
#include "nAutoConfigurador_U.h"
#include "nAutoProcesso_U.h"
#include "nBancoDeTeste.h"
#include "nKofUtils.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include <QCoreApplication>
#include <QDir>
#include <QProcess>
#include <QScopeGuard>

using namespace nAutomatizador_U;

namespace {

/// A desktop on which time costs nothing, with a list under the keys.
struct MesaDeTeste : TnAreaDeTrabalho {
    std::vector<TnJanela> Abertas{{1, "Principal"}, {2, "Aviso", true, true}, {3, "Oculta", false, true}, {4, "Fixa", true, false, false}};
    QStringList Linhas;
    int Linha = -1, Dormido = 0;
    QString Teclas, Copiado;

    std::vector<TnJanela> Janelas() override { return Abertas; }
    void AppActivate(uint64_t) override {}
    void Fechar(uint64_t janela) override
    {
        std::erase_if(Abertas, [&](const TnJanela &j) { return j.Handle == janela; });
    }
    void SendKey(const QString &teclas, int) override
    {
        for (const TnTecla &tecla : LerTeclas(teclas))
            Linha = tecla.Nome == "DOWN" ? std::min(Linha + 1, int(Linhas.size()) - 1) : Linha - (tecla.Nome == "UP" && Linha > 0);
        (teclas == "^c" ? Copiado = Linhas.value(Linha) : Teclas += teclas);
    }
    QString LerClipboard() override { return Copiado; }
    void GravarClipboard(const QString &texto) override { Copiado = texto; }
    void Capturar(const QString &) override {}
    void Dormir(int milissegundos) override { Dormido += milissegundos; }
};

struct Robots : BancoDeTeste {
    MesaDeTeste mesa;
    TnAutomatizadorGenerico robo;
    TnProcesso<TnDMPowerParam> processo;
    QTemporaryDir pasta;

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        SetAreaDeTrabalho(&mesa);
    }
    void TearDown() override
    {
        SetAreaDeTrabalho(nullptr);
        CriarINIProduto().Apagar("Pavu", "Pasta");
        BancoDeTeste::TearDown();
    }
    /// Lines are joined by ";".
    static QString Script(QString linhas) { return linhas.replace(";", "\r\n"); }
};

}

TEST(Keys, ModifiersHoldForTheNextKey)
{
    EXPECT_EQ(LerTeclas("^+a%{F4}{+}{}}"), (std::vector<TnTecla>{{"a", true, true}, {"F4", false, false, true}, {"+"}, {"}"}}));
    EXPECT_THROW(LerTeclas("{TAB"), EConvertError);
}

TEST_F(Robots, WindowsAreFoundByTitleAndWaitedFor)
{
    const TnAutoUtils &utils = AutoUtilsPadrao();
    EXPECT_EQ(utils.GetJanelasStr(), "Principal");
    EXPECT_EQ((TnAutoUtils{true, true, true}.GetJanelasStr(true)),
              "Principal (||) |Aviso (|Owned|) |Oculta (|Invisible|Owned|) |Fixa (|NonAppWindow|) ");
    for (const auto &[titulo, handle] :
         {std::pair{" Aviso", 2u}, {"contains: PRINC", 1u}, {"contains:Avi", 0u}, {"contains:", 0u}, {"aviso", 0u}})
        EXPECT_EQ(utils.GetHandlerJanelaNome(titulo), handle) << titulo;
    EXPECT_TRUE(utils.TemTelaVisivel("Oculta<|>Fixa"));
    EXPECT_THROW(utils.EsperarAbrirTela("Oculta", "Principal", 3), EnLimiteTempo);
    EXPECT_EQ(mesa.Dormido, 3000);
    EXPECT_EQ(ErroDe([&] { utils.EsperarTela("Oculta", true, "Outra", 3); }), "Aplicativo encerrado");
    utils.PressionarTeclaAteAbrirTela("x", "Oculta");
    EXPECT_EQ(mesa.Teclas.size(), 30);
    EXPECT_EQ(utils.MontarCriterioCertificado(" CN=ANA:1, OU=X"), "ANA:1");
}

TEST_F(Robots, ScriptsSendTheirKeys)
{
    const std::pair<const char *, const char *> casos[] = {
        {":inicio;set x abc;sendkey %x%;sendkey %y%;um comentário;  sendkey z", "abc%y%"},
        {":inicio;set b true;if_bool b :s|:n;set b True;if_bool b :s|:n;if_bool b :s;:s;sendkey s;:n;sendkey n", "sn"},
        {":inicio;if_tela :s|:n Aviso;if_tela :s|:n Oculta;exec_rotina :x;:s;sendkey s;:n;sendkey n;:x ;sendkey x", "sn"},
        {":inicio;setevento :e Principal;setevento :x Aviso;:e;sendkey e;:x;sendkey x", "e"},
        {":inicio;setevento :e Principal;nao_monitorar_eventos;:e;sendkey e", ""},
        {":inicio;set x abc;setar_tela_principal Tela %x%;sendkey a", ""},
        {":inicio;sendkey a;  retornarAoMirvane;sendkey b", "a"},
        {":inicio;esperar_abrir_tempo_max 2 Oculta;inserir_texto oi", "{HOME}^v"},
    };
    mesa.Abertas.push_back({5, "Tela abc"}); // with one blank
    for (const auto &[script, teclas] : casos) {
        mesa.Teclas.clear();
        TnAutomatizadorGenerico().Executar(Script(script));
        EXPECT_EQ(mesa.Teclas, teclas) << script;
    }
    mesa.Dormido = 0;
    robo.Executar(Script(":inicio;intervalo_entre_comandos 2;a;b;c"));
    EXPECT_EQ(mesa.Dormido, 6000);
}

TEST_F(Robots, AnErrorClosesTheProgramAndEndsTheEngine)
{
    for (const char *script :
         {":inicio;:inicio", "sendkey a;:inicio", ":inicio;sleep 1,5", ":inicio;exec /nada", ":inicio;exec_rotina :inicio"})
        EXPECT_THROW(TnAutomatizadorGenerico().Executar(Script(script)), Exception) << script;
    EXPECT_THROW(robo.Executar(Script(":inicio;setar_tela_principal Principal;esperar_arquivo /nada")), Exception);
    EXPECT_FALSE(AutoUtilsPadrao().EhJanelaVisivel("Principal"));
    robo.Executar(Script(":inicio;sendkey a"));
    EXPECT_EQ(mesa.Teclas, "{ESC}");
}

TEST_F(Robots, ListsAreWalkedToTheRowOrToTheirEnd)
{
    TnAutoConfiguradorDMED programas(std::make_unique<TnAutoConfiguradorRFB>());
    mesa.Linhas = {"A 2020", "B 2020", "B 2021"};
    const std::tuple<const char *, int, const char *> casos[] = {
        {"SELECIONAR A|2020", -1, "{DOWN}"},
        {"EXCLUIR_ESCRITURACAO B|2021", -1, "{DOWN}{DOWN}{DOWN}{ENTER}"},
        {"EXCLUIR_ESCRITURACAO A|2021", -1, "{DOWN}{DOWN}{DOWN}{DOWN}{ESC}Item não existente: A - 2021"},
        {"EXCLUIR_ESCRITURACAO A|", 1, "{DOWN}{DOWN}{ESC}Item não existente: A - "},
        {"TENTAR_EXCLUIR_DECLARACAO B|2020", 0, "{DOWN}{UP}{DOWN}{SPACE}{ENTER}{SPACE}%{F4}"},
        {"TENTAR_EXCLUIR_DECLARACAO C", -1, "{DOWN}{UP}{DOWN}{DOWN}{DOWN}%{F4}"}};
    for (const auto &[pedido, linha, esperado] : casos) {
        mesa.Teclas.clear();
        mesa.Linha = linha;
        TnAutomatizadorGenerico outro;
        programas.Configurar(outro);
        try {
            outro.Executar(Script(":inicio;notificar ") + pedido);
        } catch (const EnItemNaoExistente &erro) {
            mesa.Teclas += erro.Message();
        }
        EXPECT_EQ(mesa.Teclas, esperado);
    }
    mesa.Teclas.clear();
    GravarArquivo("Erro na linha 3", pasta.filePath("dmed.log"));
    programas.Configurar(robo);
    robo.AddVariavel("NomeExecutavelDMED", pasta.filePath("dmed"));
    robo.Executar(Script(":inicio;notificar EXEC_ROTINA_SE_TEXTO_NO_LOG dmed.log :s|:n na linha;"
                         "notificar EXEC_ROTINA_SE_TEXTO_NO_LOG dmed.log :s|:n erro;:s;sendkey s;:n;sendkey n"));
    EXPECT_EQ(mesa.Teclas, "sn");
    EXPECT_EQ(TnAutoConfiguradorRFB::TraduzirData("01/03/2021"), "Mar 01 00:00:00 GMT 2021");
    EXPECT_EQ(ErroDe([] { TnAutoConfiguradorRFB::TraduzirData("13/2021"); }), "Mês inválido: 13");
}

TEST_F(Robots, AReceiptReachesTheWorkspaceAndIsNeverLost)
{
    const QString recibo = pasta.filePath("r.txt"), copia = pasta.filePath("robo/r.txt");
    CriarINIProduto().Gravar("Pavu", "Pasta", pasta.filePath("robo"));
    GravarArquivo("novo", recibo);
    GravarArquivo("velho", copia);
    processo.AddParam("pRecibo") = recibo;
    TnAutoConfiguradorProcesso configurador(std::make_unique<TnAutoConfiguradorBase>(), processo);
    configurador.Configurar(robo);
    robo.Executar(Script(":inicio;notificar SUCESSO %pRecibo%;notificar SUCESSO " + copia));
    EXPECT_TRUE(QFile::exists(copia + ".json"));
    EXPECT_EQ(processo.Mensagens.Quantidade(ntMsgConfirmacao), 2);
    QFile::remove(recibo);
    EXPECT_THROW(robo.Executar(Script(":inicio;notificar SUCESSO %pRecibo%")), Exception);
    EXPECT_EQ(LerArquivo(copia), "novo");
}

TEST_F(Robots, AProcessTransmitsAfterItsRun)
{
    QString passos;
    TnGerenciadorProcessoAuto gerenciador(processo, [&](TnDMPowerParam &) { passos += "T"; });
    bool falhar = true;
    processo.AntesExecutar = [&] {
        passos += gerenciador.EnviarComAvisos() ? "A" : gerenciador.EnviarArquivo() ? "E" : "-";
        if (std::exchange(falhar, false)) {
            gerenciador.HabilitarTransmitirComAvisos = true;
            throw Exception("avisos");
        }
    };
    gerenciador.Configurar();
    EXPECT_FALSE(processo.Form());
    CriarINIProduto().Gravar("Pavu", "Pasta", pasta.path());
    gerenciador.Configurar();
    gerenciador.actTransmitirArquivoComAvisos();
    EXPECT_THROW(gerenciador.actExecutarTransmitirArquivo(), Exception);
    processo.Executar();
    gerenciador.actTransmitirArquivoComAvisos();
    gerenciador.OnValidarExecComAutomatizacao = [] { return false; };
    gerenciador.actExecutarTransmitirArquivo();
    EXPECT_EQ(passos, "E-AT");

    CriarINIProduto().Gravar("Caminhos", "PathAuto", PegarDiretorioArqProg());
    EXPECT_EQ(ErroDe([&] { TnGerenciadorDLLAutomatizacao(processo, "Outra").Init(); }), "DLL Outra não encontrada");
    TnGerenciadorDLLAutomatizacao(processo, "Teste").Init();
    EXPECT_EQ(processo.Mensagens.Quantidade(ntMsgRobo), 1);
}

TEST_F(Robots, ARealProgramIsDrivenOnADisplayOfItsOwn)
{
    const auto aplicacao = CriarAplicacaoDeTeste();
    SetAreaDeTrabalho(nullptr);
    qunsetenv("DISPLAY");
    EXPECT_THROW(AreaDeTrabalho(), Exception);
    QProcess tela;
    tela.start("Xvfb", {"-displayfd", "1", "-screen", "0", "640x480x24", "-nolisten", "tcp", "-noreset"});
    ASSERT_TRUE(tela.waitForReadyRead());
    qputenv("DISPLAY", ":" + tela.readAll().trimmed());
    const QByteArray plataforma = qgetenv("QT_QPA_PLATFORM");
    qputenv("QT_QPA_PLATFORM", "xcb");
    // A copy, so that ending it by its path touches nobody else's.
    const QString programa = pasta.filePath("transmissor");
    QFile::copy(PegarDiretorioArqProg() + "driven_program", programa);
    const auto fim = qScopeGuard([&] {
        EncerrarProcessos(programa);
        SetAreaDeTrabalho(nullptr);
        qputenv("QT_QPA_PLATFORM", plataforma);
        tela.terminate();
        tela.waitForFinished();
    });

    robo.AddVariavel("programa", programa);
    robo.Executar(
        Script(":inicio;exec %programa%;esperar_abrir_tempo_max 30 Transmissão;setar_tela_principal Transmissão;maximizar;sleep 1000;"
               "sendkey Ação{+};inserir_texto é1;PosicionarProxControleComTexto segunda;if_contem_texto_clipboard :achou GUN;"
               "sendkey +{TAB}{ENTER};printar;nao_monitorar_eventos;:achou;set achou sim"));
    const TnAutoUtils todas{true, true, true};
    EXPECT_TRUE(todas.EsperarAbrirTelaSemExcept("é1Ação+", {}, 10)) << todas.GetJanelasStr(true).toStdString();
    EXPECT_TRUE(todas.GetJanelasArray(true).contains("é1Ação+ (|Owned|NonAppWindow|) "));
    EXPECT_EQ(todas.GetJanelasArray().count("Transmissão"), 1);
    EXPECT_EQ(robo.GetValorVariavel("achou"), " sim");
    EXPECT_TRUE(LerBytesDoArquivo(robo.GetValorVariavel("print")).startsWith("\xFF\xD8"));
    todas.Fechar("é1Ação+", "é1Ação+");
    EXPECT_FALSE(todas.EhJanelaVisivel("é1Ação+"));
    EXPECT_TRUE(todas.KillTask(programa));
    EXPECT_TRUE(todas.EsperarTelaSemExcept("Transmissão", true, {}, 10));
}
