#include "nSuporteDeTeste.h"
#include "nDBGrid.h"
#include "nDateUtil.h"
#include "nDireitoUsuario.h"
#include "nKofUtils.h"
#include "nCores.h"
#include "nUtilArquivo.h"
#include "nVKDDPLeituraAtendimento_U.h"
#include "nVKDDPSuporteOnLine_U.h"
#include "nVKDEstacao.h"
#include "nVKDSFuncoes_U.h"
#include <QFontDialog>
#include <QLabel>
#include <QPlainTextEdit>
#include <QTextBrowser>

using namespace nVKDMensagens;
using nVKDDPLeituraAtendimento_U::TnVKDDPLeituraAtendimento;
using nVKDDPSuporteOnLine_U::TnVKDDPSuporteOnLine;

namespace {

const QString Classe = "TnVKDDPSuporteOnLine";

/// Something happens when the progress shows a step.
struct TnNoPasso : TnFraProgresso {
    static inline QString Passo;
    static inline std::function<void()> Acao;
    void Atualizar() override
    {
        if (Acao && TextoTotal.contains(Passo))
            std::exchange(Acao, nullptr)();
    }
};

/// "~" stands for the control character, in what is written and in what is read.
struct Chat : ComCentral {
    void SetUp() override
    {
        ComCentral::SetUp();
        SetFabricaProgresso([]() -> std::unique_ptr<TnFraProgresso> { return std::make_unique<TnNoPasso>(); });
    }
    void Comecar()
    {
        chat = Abrir<TnVKDDPSuporteOnLine>(Classe);
        chat->nTimerMonitor.setInterval(60'000);
        chat->Param("pCODIGOSERVICOMODULO") = 4;
    }
    void Enviar(const QString &texto)
    {
        chat->Param("pMensagem") = texto;
        chat->Executar();
    }
    void Conversando()
    {
        Comecar();
        Enviar("Oi");
    }
    void Escrever(TnEstilo origem, const QStringList &linhas, int atendimento = 1)
    {
        for (QString linha : linhas)
            NaCentral(
                "insert into ATENDIMENTOITEM (NUMEROATENDIMENTO, ORIGEMITEMATENDIMENTO, SEQITEMATENDIMENTO, TEXTOMENSAGEM) values (?, ?, ?, ?)",
                {atendimento, origem,
                 PegarProximoCodigo("ATENDIMENTOITEM", "SEQITEMATENDIMENTO", "NUMEROATENDIMENTO = ? and ORIGEMITEMATENDIMENTO = ?",
                                    {atendimento, origem}, 0, 1, central),
                 linha.replace('~', Controle)});
    }
    void Atendimento(int numero, const char *status, const Variant &transferido = {}, int cliente = 7)
    {
        InsertRegistro(
            "ATENDIMENTO",
            "NUMEROATENDIMENTO, STATUSATENDIMENTO, NUMEROATENDIMENTOTRANSF, CODIGOCLIENTE, CODIGOUSUARIOCLIENTE, CODIGOSERVICOMODULO, "
            "TIPOATENDIMENTO, DATAHORASOLICITATENDIM",
            {numero, status, transferido, cliente, 10001, 4, "C", EncodeDateTime(2024, 3, numero, 15, 0, 0)}, central);
    }
    std::string Enviado(int depoisDe = 2, int atendimento = 1)
    {
        return QString::fromStdString(
                   DaCentral(QString("select SEQITEMATENDIMENTO, TEXTOMENSAGEM from ATENDIMENTOITEM where NUMEROATENDIMENTO = %1 "
                                     "and ORIGEMITEMATENDIMENTO = '1' and SEQITEMATENDIMENTO > %2 order by 1")
                                 .arg(atendimento)
                                 .arg(depoisDe)))
            .replace(Controle, '~')
            .toStdString();
    }
    static std::string SemHoras(QString texto)
    {
        return texto.remove(QRegularExpression(R"( \(\d\d/\d\d \d\d:\d\d\))")).remove('\r').toStdString();
    }
    QTextBrowser &Caixa() const { return *janela->findChild<QTextBrowser *>("pHistorico"); }
    std::string Historico() const { return SemHoras(Caixa().toPlainText()); }
    bool Chega(const char *texto) const
    {
        return QTest::qWaitFor([&] { return Historico().find(texto) != std::string::npos; }, 60'000);
    }
    /// The server ends the connection that the chat writes on.
    void CortarEm(const QString &passo)
    {
        TnNoPasso::Passo = passo;
        TnNoPasso::Acao = [this] {
            const Variant ligacao = PegarValorCampo("RDB$DATABASE", "current_connection", {}, {}, nVKDSFuncoes_U::nSQLConnectionNew());
            NaCentral("delete from MON$ATTACHMENTS where MON$ATTACHMENT_ID = ?", {ligacao});
            QTest::qSleep(300);
        };
    }
    /// Waits for the conversation of the list's first row.
    static std::string NaLista(QWidget &lista, const char *esperado)
    {
        auto *memo = lista.findChild<QPlainTextEdit *>();
        EXPECT_TRUE(QTest::qWaitFor([&] { return memo->toPlainText().contains(esperado); }, 60'000)) << memo->toPlainText().toStdString();
        return SemHoras(memo->toPlainText());
    }

    TnVKDDPSuporteOnLine *chat = nullptr;
    const QString Longa = QString(30, 'a') + QString(30, 'b') + "ccccc";
    const std::string LongaEmLinhas = "3," + std::string(30, 'a') + "|4," + std::string(30, 'b') + "|5,ccccc.";
};

}

TEST_F(Chat, APersonAsksIsAnsweredAndRatesByKeyboard)
{
    respostas.reset();
    chat = Abrir<TnVKDDPSuporteOnLine>(Classe);
    chat->nTimerMonitor.setInterval(60'000);
    Digitar("4");
    Digitar("ana@example.org");
    Letras("Como emito a guia?");
    Tecla(Qt::Key_Return, Qt::ControlModifier);
    EXPECT_EQ(Enviado(0), "1,Versão produto: 4·2·1.|2,Como emito a guia?.");
    EXPECT_EQ(Valor("select EMAILUSUARIO from USUARIO where CODIGOUSUARIO = 1"), "ana@example.org");
    EXPECT_EQ(janela->findChild<QTextEdit *>("pMensagem")->toPlainText(), "");
    TnTransacao juntas(central);
    Escrever(Suporte, {"~URui", "Pelo menu Fiscal, veja em http", "s://example.org/guia."});
    juntas.Commit();
    ASSERT_TRUE(Chega("Rui:"));
    EXPECT_EQ(Historico(),
              "Seu código de usuário: 10001\nNúmero Atendimento: 1\nCliente: Como emito a guia?\nRui: Pelo menu Fiscal, veja em "
              "https://example.org/guia");
    Letras("Obrigada");
    respostas.emplace();
    janela->Selecionar({});
    EXPECT_EQ(Dito(), "") << "another company is no reason to ask";
    respostas.reset();

    NaJanela([](QWidget &) {
        NaJanela([](QWidget &) {
            Tecla(Qt::Key_Return);
            Letras("Ru");
            QCoreApplication::processEvents();
            Tecla(Qt::Key_Return);
            Digitar("O");
            Letras("Demorou para responder xy");
            Tecla(Qt::Key_Return, Qt::ControlModifier);
        });
        Tecla(Qt::Key_Return);
    });
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(janela->FormAtivo(), nullptr);
    EXPECT_EQ(Enviado(), "3,~SSatisf: Ruim.|4,~SMotivo: Outros.|5,~SComent: Demorou para respon.|6,~Sder xy.|7,~F");
    EXPECT_EQ(DaCentral("select RESOLVIDO, SATISFACAOATENDIMENTO, INSATISFACAOATENDIMENTO, SATISFCOMENTATENDIMENTO from ATENDIMENTO"),
              "1,R,O,Demorou para responder xy");
}

TEST_F(Chat, MessagesAreCutIntoRowsAndNeverBecomeControlRows)
{
    Executar("update USUARIO set EMAILUSUARIO = 'ana@example.org'");
    Comecar();
    chat->Param("pEmailUsuario") = "";
    Enviar("Oi");
    for (const char *nada : {"", " ", "."})
        Enviar(nada);
    EXPECT_EQ(Valor("select EMAILUSUARIO from USUARIO where CODIGOUSUARIO = 1"), "ana@example.org") << "though its box was empty";
    nVKDSFuncoes_U::nSQLConnectionNewClose();
    Enviar(Longa);
    Enviar(Controle + QString("Como%1?").arg(Controle));
    EXPECT_EQ(Enviado(), LongaEmLinhas + "|6, Como~?.");
}

TEST_F(Chat, AMessageCutOffAfterItsSecondRowStandsThereOnceAndWhole)
{
    Conversando();
    CortarEm("(ccccc.)");
    Enviar(Longa);
    EXPECT_FALSE(TnNoPasso::Acao);
    EXPECT_EQ(Enviado(), LongaEmLinhas);
}

TEST_F(Chat, WhatCannotBeSentStaysInTheBox)
{
    Conversando();
    EXPECT_THROW(Enviar(Longa + "😀"), EConvertError);
    EXPECT_EQ(Enviado(), "");
    EXPECT_THAT(Historico(), testing::EndsWith("Cliente: MENSAGEM NÃO ENVIADA TENTE NOVAMENTE"));
    EXPECT_EQ(janela->findChild<QTextEdit *>("pMensagem")->toPlainText(), Longa + "😀");
    nVKDSFuncoes_U::nSQLConnectionNewClose();
    Configurar("Suporte", "Banco", pasta.filePath("nenhum.fdb"));
    EXPECT_THAT(ErroDe([&] { Enviar("Alô"); }), testing::StartsWith("Problema na conexão com sua rede/internet"));
    respostas->Fila = {"Não"};
    EXPECT_TRUE(chat->DoCloseQuery());
}

TEST_F(Chat, AConclusionThatLosesItsConnectionFailsAsAWhole)
{
    Conversando();
    const QString notas = "pSatisfacao=E\npMotivo=O\npSatisfacao=B";
    CortarEm(QString("(%1F)").arg(Controle));
    respostas->Fila = {"Sim", notas, "Continuar", "Sim", "Cancelar", "Sim", "pSatisfacao=E\npMotivo=O", "Sim", notas};
    for (int vez = 0; vez < 4; ++vez)
        EXPECT_FALSE(janela->FormAtivo()->PodeFechar());
    EXPECT_THAT(Dito(), HasSubstr("\"Comente\" deve ser informado"));
    EXPECT_EQ(Enviado() + DaCentral("select SATISFACAOATENDIMENTO from ATENDIMENTO"), "");
    CortarEm("Concluindo (Enviando questionário)");
    EXPECT_TRUE(janela->FormAtivo()->PodeFechar());
    EXPECT_EQ(Enviado(), "3,~SSatisf: Ótimo.|4,~F");
    EXPECT_EQ(DaCentral("select SATISFACAOATENDIMENTO, INSATISFACAOATENDIMENTO from ATENDIMENTO"), "B,");
}

TEST_F(Chat, AnotherWindowOfTheSameUserIsHeard)
{
    Conversando();
    Escrever(Cliente, {"Da outra janela."});
    Enviar("Desta");
    respostas->Fila = {"Não"};
    EXPECT_TRUE(chat->DoCloseQuery());
    EXPECT_EQ(Enviado(), "3,Da outra janela.|4,Desta.|5,[Janela fechada].");
    EXPECT_THAT(Historico(), HasSubstr("Cliente OUTRA: Da outra janela\nCliente: Desta"));
}

TEST_F(Chat, TheSupportAsksAboutTheStationTransfersAndConcludes)
{
    Conversando();
    chat->Param("pMensagem") = "A senha é";
    Escrever(Suporte, {"~I"});
    ASSERT_TRUE(Chega("Informações sobre o estação enviada."));
    QString informado;
    for (const TnItemAtendimento &item : PegarItens(central, 1, Cliente, 2))
        informado += item.Texto;
    EXPECT_THAT(informado.toStdString(), HasSubstr("4·2·1\r\n\r\nUsuário Sistema: ANA Básico? Sim Administrador? Não\r\n\r\nConexão: "));
    EXPECT_THAT(informado.toStdString(), HasSubstr("\r\n--Tempo ligado: "));
    EXPECT_THAT(informado.toStdString(), Not(testing::AnyOf(HasSubstr("conectados"), HasSubstr("senha"))));
    EXPECT_EQ(chat->Param("pMensagem").AsString(), "A senha é");
    EXPECT_EQ(nVKDEstacao::TempoLigado(3 * 86400 + 2 * 3600 + 300), "3 dias e 02:05:00");

    Atendimento(2, "A");
    Escrever(Suporte, {"Sem fim"}, 2);
    Escrever(Suporte, {"~T2"});
    ASSERT_TRUE(Chega("Transferido para Atendimento: 2\nDistribuidor: Sem fim"));
    Enviar("Aqui");
    EXPECT_EQ(Enviado(0, 2), "1,Aqui.");
    Escrever(Suporte, {"~C"}, 2);
    ASSERT_TRUE(Chega("*******   concluído  *******"));
    NaCentral("update ATENDIMENTO set STATUSATENDIMENTO = 'C'");
    Enviar("Outra dúvida");
    EXPECT_EQ(Enviado(1, 3), "2,Outra dúvida.");
}

TEST_F(Chat, NoAttendanceOpensForAnUnknownServiceOrWhileNobodyAttends)
{
    Executar("insert into SERVICOMODULO (CODIGOSERVICOMODULO, TIPOSERVICOMODULO, DESCRSERVICOMODULO) values (8, 2, 'Extinto')");
    Comecar();
    EXPECT_EQ(Linhas("select CODIGOSERVICOMODULO, BAIXADO from SERVICOMODULO order by 1"), "4,0|8,1");
    chat->Param("pCODIGOSERVICOMODULO") = 9;
    EXPECT_EQ(ErroDe([&] { Enviar("Oi"); }), "Serviço selecionado é inválido!");
    chat->Param("pCODIGOSERVICOMODULO") = 4;
    NaCentral("insert into PERREVENDA (CODIGOREVENDA, CODIGOREVENDAREDIREC) values (3, 6)");
    for (const auto &[revenda, ate, motivo] : {std::tuple{3, 2, "Própria"}, {6, -2, "Passada"}, {6, 2, "Feriado"}})
        NaCentral("insert into SEMATENDIMENTO values (?, ?, ?, ?)", {revenda, Now() - 5, Now() + ate, motivo});
    EXPECT_EQ(ErroDe([&] { Enviar("Oi"); }), "Feriado");
    EXPECT_EQ(DaCentral("select count(*) from ATENDIMENTO"), "0");
    EXPECT_TRUE(chat->DoCloseQuery());
}

TEST_F(Chat, AnAttendanceInProgressIsOfferedAndMayBeDeclined)
{
    Atendimento(1, "A");
    Escrever(Cliente, {"Ontem."});
    Escrever(Suporte, {"~I"});
    Comecar();
    NaJanela([](QWidget &lista) {
        NaLista(lista, "Ontem");
        Tecla(Qt::Key_Return);
    });
    Enviar("Voltei");
    EXPECT_EQ(Enviado(0), "1,Ontem.|2,Voltei.") << "the old request isn't answered again";

    DestruirDM(chat);
    Comecar();
    NaJanela([](QWidget &) { Tecla(Qt::Key_Escape); });
    Enviar("Outro assunto");
    EXPECT_EQ(Enviado(1, 2), "2,Outro assunto.");

    for (const auto &[parametro, esperado] : {std::pair{"Aviso_NUMEROATENDIMENTO", 1}, {"Aviso_NUMEROVKDAVISO", 2}}) {
        DestruirDM(chat);
        Comecar();
        chat->Param("Aviso_CODIGOUSUARIO") = 5;
        chat->Param(parametro) = 1;
        Enviar("Pelo aviso");
        EXPECT_EQ(Enviado(2, esperado), "3,Pelo aviso.");
    }
}

TEST_F(Chat, PastAttendancesAreFilteredAndOnlyRead)
{
    Atendimento(1, "C");
    Atendimento(2, "C");
    Atendimento(3, "T", 4);
    Atendimento(4, "C");
    Atendimento(5, "C", {}, 8);
    Atendimento(6, "A");
    Atendimento(7, "C");
    Atendimento(8, "C");
    Escrever(Suporte, {"Sétimo."}, 7);
    Escrever(Suporte, {"~URui", "Quarto.", "~C"}, 4);
    Comecar();
    respostas->Fila = {
        "pDataInicial=02/03/2024\npDataFinal=07/03/2024\npSTATUSATENDIMENTO=C;E\npTIPOATENDIMENTO=C\npNOMEGOUSUARIO=ANA;O'X"};
    NaJanela([](QWidget &lista) {
        NaLista(lista, "Sétimo");
        Tecla(Qt::Key_Down);
        EXPECT_EQ(NaLista(lista, "Quarto"), "Rui: Quarto\n: *******   concluído  *******\n*******   concluído   *******\n");
        const auto &grid = dynamic_cast<TnDBGrid &>(*lista.findChild<QTableView *>());
        EXPECT_EQ(GetFieldRecordValues(*grid.DataSet(), "NUMEROATENDIMENTO"), (VariantList{7, 4, 2}));
        Tecla(Qt::Key_Return);
    });
    Tecla(Qt::Key_F11);
    EXPECT_THAT(Historico(), testing::StartsWith("Número Atendimento: 4\nRui: Quarto"));
    EXPECT_THAT(Historico(), testing::EndsWith("Atendimento concluído, somente para consulta."));

    respostas.reset();
    NaJanela([](QWidget &) { Tecla(Qt::Key_Escape); });
    chat->ConsultarAtendimentos();
    EXPECT_EQ(chat->FNUMEROATENDIMENTO, 4);
}

TEST_F(Chat, APollThatHangsIsCancelledAndTheProgramGoesOn)
{
    Conversando();
    const auto linha = chat->FThread;
    DaCentral("select gen_id(TRAVA, 1) from RDB$DATABASE");
    chat->nTimerMonitor.start(300);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !FindGlobalDataModule(Classe); }, 60'000));
    EXPECT_TRUE(linha->Finished());
    EXPECT_THAT(Dito(), HasSubstr("favor reiniciar o Suporte Online.\r\n\r\nCountAtualizacao esta congelado"));
    DaCentral("select gen_id(TRAVA, -1) from RDB$DATABASE");
}

TEST_F(Chat, AWorkerThatCannotBeCancelledIsLeftToEndByItself)
{
    struct TnSurda : TnVKDThread {
        std::atomic<bool> Presa = true, Chamou = false;
        void Execute() override
        {
            Presa.wait(true);
            Synchronize([this] { Chamou = true; });
        }
    };
    const auto linha = std::make_shared<TnSurda>();
    linha->Start();
    linha->Parar();
    EXPECT_FALSE(linha->Finished());
    linha->Presa = false;
    linha->Presa.notify_all();
    EXPECT_TRUE(QTest::qWaitFor([&] { return linha->Finished(); }, 60'000));
    EXPECT_FALSE(linha->Chamou);
}

TEST_F(Chat, APollThatFailsIsLoggedAndGoesOn)
{
    Conversando();
    const QString log = "SOLTh" + FormatDateTime("yy mm dd", Now());
    TnKofUtils::CriarArqLog(log);
    Escrever(Suporte, {"Primeira."});
    ASSERT_TRUE(Chega("Primeira"));
    NaCentral("delete from MON$ATTACHMENTS where MON$ATTACHMENT_ID <> current_connection");
    EXPECT_TRUE(QTest::qWaitFor([&] { return LerArquivo(TnKofUtils::ArquivoLog(log)).contains("Num: 1 SEQnew: 1"); }, 60'000));
    Escrever(Suporte, {"Segunda."});
    EXPECT_TRUE(Chega("Cliente: Oi\nDistribuidor: Primeira\nDistribuidor: Segunda"));
    EXPECT_EQ(Dito(), "");
}

TEST_F(Chat, OpensOnlyPagesAndItsOwnFilesAndRunsNothing)
{
    const QString troca = pasta.filePath("troca"), tela = pasta.filePath("minha tela.txt");
    GravarArquivo("echo", troca + "/1/ajuste.SH");
    GravarArquivo("#!/bin/sh", troca + "/2/leia.txt");
    GravarArquivo("Passos", troca + "/3/manual.txt");
    GravarArquivo("Erro", tela);
    Configurar("Suporte", "PastaArquivos", troca);
    Conversando();
    respostas->Fila = {tela};
    Tecla(Qt::Key_U, Qt::ControlModifier);
    EXPECT_EQ(Enviado(), "3,~E4|4,minha tela.txt .");
    EXPECT_EQ(LerArquivo(troca + "/4/minha tela.txt"), "Erro");
    Dito();
    Caixa().setFocus();
    Tecla(Qt::Key_Tab);
    Tecla(Qt::Key_Tab);
    Tecla(Qt::Key_Return);
    EXPECT_EQ(Dito(), tela.toStdString());

    const QString copias = PegarDirTemp() + "suporte/";
    const std::pair<QString, QString> abertos[] = {{"file://1", copias + "1"},
                                                   {"file://2", copias + "2"},
                                                   {"file://3", copias + "3/manual.txt"},
                                                   {"https://example.org/a", "https://example.org/a"}};
    for (const auto &[link, aberto] : abertos) {
        chat->ReceberArquivo(link);
        EXPECT_EQ(Dito(), aberto.toStdString());
    }
    for (const char *link : {"file:///etc/passwd", "file://0", "file://9", "smb://servidor/a"})
        EXPECT_THROW(chat->ReceberArquivo(link), Exception) << link;
    EXPECT_EQ(Dito(), "");
}

TEST_F(Chat, TheViewerGetsTheAddressAsOneArgument)
{
    NaCentral("update USUARIO set ENDERECOVNC = ?", {Cripto("rui.example.org -listen")});
    Comecar();
    EXPECT_TRUE(chat->MenuVNC.empty());
    DestruirDM(chat);
    GravarArquivo("", pasta.filePath("visor"));
    Configurar("Suporte", "VNC", pasta.filePath("visor"));
    Comecar();
    ASSERT_EQ(chat->MenuVNC.size(), 1u);
    EXPECT_EQ(chat->MenuVNC[0].Nome, "Rui Lima");
    Tecla(Qt::Key_E, Qt::ControlModifier);
    EXPECT_THAT(Dito(), HasSubstr("mediante abertura de um novo atendimento"));
    Enviar("Oi");
    Tecla(Qt::Key_E, Qt::ControlModifier);
    for (const Qt::Key tecla : {Qt::Key_Down, Qt::Key_Return})
        QTest::keyClick(QApplication::activePopupWidget(), tecla);
    EXPECT_EQ(executado, (QStringList{pasta.filePath("visor"), "-connect", "rui.example.org -listen"}));
    EXPECT_THROW(chat->ConectarVNC({"Rui", Cripto(" -listen")}), Exception);
}

TEST_F(Chat, AChosenFontIsThereTheNextTime)
{
    const auto anterior = std::exchange(EscolherCor, [](int) { return 255; });
    Comecar();
    NaJanela([](QWidget &dialogo) {
        static_cast<QFontDialog &>(dialogo).setCurrentFont(QFont(QApplication::font().family(), 18));
        static_cast<QDialog &>(dialogo).accept();
    });
    Tecla(Qt::Key_L, Qt::ControlModifier);
    for (const Qt::Key tecla : {Qt::Key_Down, Qt::Key_Down, Qt::Key_Return})
        QTest::keyClick(QApplication::activePopupWidget(), tecla);
    EscolherCor = anterior;
    DestruirDM(chat);
    Conversando();
    const QTextCharFormat formato = Caixa().document()->find("Oi").charFormat();
    EXPECT_EQ(formato.font().pointSize(), 18);
    EXPECT_EQ(formato.foreground().color(), QColor(Qt::red));
}

TEST_F(Chat, OtherChannelsTakeThePickWhereTheSettingsNameThem)
{
    TnServidorDeTeste servidor;
    GravarArquivo("", pasta.filePath("lumo"));
    Configurar("Enderecos", "Lumo", servidor.Endereco());
    Configurar("Suporte", "Lumo", pasta.filePath("lumo"));
    const QString marca = PegarDirTemp() + "lastchecklumo.txt";
    enum TnQuem { Lumo, Proprio, Ninguem };
    const std::tuple<int, const char *, int, TnQuem> casos[] = {
        {200, R"({"Ativo":"1"})", 0, Lumo}, {200, R"({"Ativo":"0"})", 0, Proprio}, {500, "", 0, Ninguem},
        {200, "{}", 10, Ninguem},           {200, "<html>", 30, Proprio},          {500, "", 540, Ninguem}};
    for (const auto &[codigo, corpo, minutos, quem] : casos) {
        SCOPED_TRACE(std::string(corpo) + std::to_string(minutos));
        servidor.Respostas = {{codigo, corpo}};
        const QString antes = FormatDateTime("dd/mm/yyyy hh:nn:ss", Now() - minutos / 1440.0);
        minutos ? GravarArquivo(antes, marca) : void(QFile::remove(marca));
        EXPECT_EQ(Abrir(Classe) != nullptr, quem == Proprio);
        EXPECT_EQ(std::exchange(executado, {}).size(), quem == Lumo);
        EXPECT_EQ(Dito().starts_with("Serviço online está indisponível"), quem == Ninguem);
        EXPECT_EQ(QFile::exists(marca) && (!minutos || LerArquivo(marca) != antes), quem == Ninguem);
        DestruirDM(Classe);
    }
    EXPECT_TRUE(servidor.Pedidos[0].startsWith("GET /api/chatstatus?channel=3 "));
    Configurar("Enderecos", "MovideskChat", "https://example.org/chat");
    EXPECT_EQ(Abrir(Classe), nullptr);
    EXPECT_EQ(Dito(), "https://example.org/chat");
    EXPECT_EQ(servidor.Pedidos.size(), std::size(casos));
}

TEST_F(Chat, AnAttendanceIsReadWithItsTransfersAndItsRatingOnlyWithTheRight)
{
    CriarINIProduto().Apagar("Suporte", "Banco"); // without a central they are read from the office's own database
    central.Conectar(nDMConexao.Config());
    Atendimento(1, "T", 2);
    Atendimento(2, "T", 3);
    Atendimento(3, "C");
    Atendimento(4, "A");
    Executar(
        "update ATENDIMENTO set CODIGOUSUARIOATENDENTE = 2, IDREDMINE = 77, SATISFACAOATENDIMENTO = iif(NUMEROATENDIMENTO = 3, 'B', 'X')");
    InsertRegistro("CLIENTE", "CODIGOCLIENTE, RAZAOSOCIALCLIENTE", {7, Cripto("Aurora")});
    Escrever(Cliente, {"Bom ", "dia."});
    Escrever(Cliente, {"~SSatisf: Ótimo."}, 3);
    Escrever(Suporte, {"Até logo"}, 3);
    Configurar("Enderecos", "RedMine", "https://example.org");
    auto &leitura = dynamic_cast<TnVKDDPLeituraAtendimento &>(ExigirDM("TnVKDDPLeituraAtendimento"));
    ShowForm(leitura);
    Digitar("2", Qt::Key_F9);
    const std::string texto = SemHoras(janela->findChild<QPlainTextEdit *>("SynEdit")->toPlainText());
    EXPECT_THAT(texto, testing::StartsWith("Numero: 1\n"));
    EXPECT_THAT(texto,
                HasSubstr("Cliente: 7 - Aurora\nRevenda Cliente: \nAtendente: 2 - BRUNO - BRUNO\nRevenda Atendimento: \nServico: 4\n"
                          "Tipo: C - Chat\n#RedMine: 77\nData RedMine: \nStatus: T - Transferido\nTranferido de: 2\n"
                          "Satisfacao: X - Desconhecido\nSatisf Comentario: \ncli: Bom dia\n\nNumero: 2\n"));
    EXPECT_THAT(texto, testing::EndsWith("Satisfacao: B - Ótimo\nSatisf Comentario: \ncli: Satisf: Ótimo\nnew: Até logo\n\n"));
    EXPECT_EQ(leitura.Texto.count("Tipo: "), 1);
    Tecla(Qt::Key_R, Qt::ControlModifier);
    leitura.Form()->Botoes().back()->Execute();
    EXPECT_EQ(Dito(), "https://example.org/issues/new?atendimento=2|https://example.org/issues/77?atendimento=2");

    EntrarSemDireitos({"dirSatisfAtend"}, 1);
    leitura.Executar();
    EXPECT_THAT(leitura.Texto.toStdString(), Not(HasSubstr("Satisf")));
    DireitoUsuario().Atualizar();
}

TEST_F(Chat, AMessageWhoseCommitWasNotAnsweredIsNotWrittenAgain)
{
    Conversando();
    CortarEm("Enviando mensagem (preparando)");
    TnNoPasso::Acao = [this, cortar = TnNoPasso::Acao] {
        cortar();
        Escrever(Cliente, {Longa.left(30), Longa.mid(30, 30), "ccccc."});
    };
    Enviar(Longa);
    Enviar("Depois");
    EXPECT_EQ(Enviado(), LongaEmLinhas + "|6,Depois.");
}

TEST_F(Chat, TheRatingIsTriedTwiceAndTheWindowSaysWhatItWaitsFor)
{
    NaCentral("create sequence FALHAS");
    NaCentral("create exception RECUSA 'Ocupado.'");
    NaCentral("create trigger FALHAR for ATENDIMENTO before update as begin if (gen_id(FALHAS, 1) <= 3) then exception RECUSA; end");
    Conversando();
    QStringList etapas;
    chat->AoMudarSituacao = [&, mostrar = chat->AoMudarSituacao] {
        mostrar();
        etapas << janela->findChild<QLabel *>("etapa")->text();
    };
    respostas->Fila = {"Sim", "pSatisfacao=B", "Sim", "pSatisfacao=M"};
    EXPECT_THAT(ErroDe([&] { chat->DoCloseQuery(); }), HasSubstr("Ocupado."));
    EXPECT_EQ(etapas, (QStringList{"Concluindo", "Concluindo (Questionário)", ""}));
    EXPECT_TRUE(chat->DoCloseQuery());
    EXPECT_EQ(Enviado() + ' ' + DaCentral("select SATISFACAOATENDIMENTO from ATENDIMENTO"), "3,~SSatisf: Muito Bom.|4,~F M");
    chat->AoMudarSituacao = nullptr;
}

TEST_F(Chat, RowsWithGapsAndOfBothSidesAtOnceAreReadWholeAndOnce)
{
    Atendimento(1, "A");
    const std::tuple<TnEstilo, int, const char *> linhas[] = {
        {Cliente, 1, "Bom "}, {Suporte, 2, "Boa "}, {Cliente, 4, "dia."}, {Suporte, 5, "tarde."}};
    for (const auto &[origem, seq, texto] : linhas)
        InsertRegistro("ATENDIMENTOITEM", "NUMEROATENDIMENTO, ORIGEMITEMATENDIMENTO, SEQITEMATENDIMENTO, TEXTOMENSAGEM",
                       {1, origem, seq, texto}, central);
    Comecar();
    chat->Param("Aviso_NUMEROATENDIMENTO") = 1;
    Enviar("Voltei");
    Escrever(Suporte, {"Diga."});
    ASSERT_TRUE(Chega("Diga"));
    EXPECT_THAT(Historico(), testing::EndsWith("10001\nCliente: Bom dia\nDistribuidor: Boa tarde\nCliente: Voltei\nDistribuidor: Diga"));
    EXPECT_EQ(Enviado(4), "5,Voltei.");
}

TEST_F(Chat, AFileOpensAnAttendanceAndNothingGoesIntoOneThatTheCustomerConcluded)
{
    Atendimento(1, "C");
    GravarArquivo("Erro", pasta.filePath("tela.txt"));
    Configurar("Suporte", "PastaArquivos", pasta.path());
    Comecar();
    chat->Param("Aviso_NUMEROATENDIMENTO") = 1;
    respostas->Fila = {pasta.filePath("tela.txt")};
    Tecla(Qt::Key_U, Qt::ControlModifier);
    EXPECT_THAT(Historico(), HasSubstr("somente para consulta"));
    EXPECT_EQ(Enviado(0, 1), "");
    EXPECT_EQ(Enviado(1, 2), "2,~E1|3,tela.txt .");
}

TEST_F(Chat, AnIdleConnectionClosesAndComesBack)
{
    Comecar();
    chat->nTimerCon.setInterval(20);
    const TnDMConexao &conexao = nVKDSFuncoes_U::nSQLConnectionNew();
    Enviar("Oi");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !conexao.Conectada(); }, 60'000));
    Enviar("Ainda aqui");
    EXPECT_EQ(Enviado(), "3,Ainda aqui.");
}

TEST_F(Chat, AStopThatFailsIsTriedOnceMore)
{
    struct TnQueFalha : TnRespostas {
        int MessageDlg(const QString &texto, TnTipoDialogo tipo, const QStringList &botoes, int padrao) override
        {
            if (!texto.endsWith("catastrofico!!"))
                throw Exception("Sem janela.");
            return TnRespostas::MessageDlg(texto, tipo, botoes, padrao);
        }
    };
    Conversando();
    const TnQueFalha pessoa;
    chat->FThread->Parar();
    chat->nTimerMonitorTimer();
    chat->nTimerMonitorTimer();
    EXPECT_EQ(pessoa.Perguntas.size(), 1);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !FindGlobalDataModule(Classe); }, 60'000));
}

TEST_F(Chat, AnOfficeReadsItsOwnAttendancesAtTheCentral)
{
    Atendimento(1, "A");
    Escrever(Cliente, {"Na central."});
    const auto leitura = ExigirDMNovo<TnVKDDPLeituraAtendimento>("TnVKDDPLeituraAtendimento");
    leitura->Param("pNUMATENDIMENTO") = 1;
    for (const TnPerModulo modulo : {npmnCat, PegarModuloAtual()}) {
        Programa().Modulo = modulo;
        leitura->Executar();
        EXPECT_TRUE(leitura->Texto.contains("Na central"));
    }
    ExecutarSQLDireto("update ATENDIMENTO set CODIGOCLIENTE = CODIGOCLIENTE + 1", {}, nVKDSFuncoes_U::nSQLConnectionNew());
    EXPECT_THROW(leitura->Executar(), EnParam) << "another customer's";
}
