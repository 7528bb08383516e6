#include "nArqSFuncoesBaixar_U.h"
#include "nArqSFuncoesImportar_U.h"
#include "nArqSFuncoes_U.h"
#include "nBancoDeTeste.h"
#include "nCertificadosDeTeste.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>

using namespace nArqSFuncoes_U;
using nSefazSCChromeArquivo_U::TnSefazSCChromeArquivo;

namespace {

/// "Autorizacao.xml" with " <nfe>São José</nfe>", and "Outro.xml".
constexpr char ZipComNota[] = "UEsDBBQAAAAIALx+ml3vUzoSFwAAABcAAAAPAAAAQXV0b3JpemFjYW8ueG1sU7DJS0u1Cz68OF/BK7/48EobfRCfCwBQSwECFAMU"
                              "AAAACAC8fppd71M6EhcAAAAXAAAADwAAAAAAAAAAAAAAgAEAAAAAQXV0b3JpemFjYW8ueG1sUEsFBgAAAAABAAEAPQAAAEQAAAAAAA==";
constexpr char ZipSemNota[] = "UEsDBBQAAAAIALx+ml3UHNEBBgAAAAQAAAAJAAAAT3V0cm8ueG1ss0nUtwMAUEsBAhQDFAAAAAgAvH6aXdQc0QEGAAAABAAAAAkA"
                              "AAAAAAAAAAAAAIABAAAAAE91dHJvLnhtbFBLBQYAAAAAAQABADcAAAAtAAAAAAA=";

using TnValores = std::map<QString, QString>;

struct TnPagina : TnDMPowerParam {
    void Executar() override
    {
        if (Falha)
            throw Exception("Sem rede.");
        Rodou = true;
    }
    static inline bool Falha = false;
    bool Rodou = false;
};

/// Is the person at the portals: while a page is shown, its results arrive.
class Fetching : public BancoDeTeste, public TnInterlocutor {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        SetInterlocutor(this);
        TnPagina::Falha = false;
        Registrar(DANFE, "pChaveAcesso pFecharForm pPasta pXML pEhResumo");
        const QString download = "pCertificado pChaveAcesso pResultadoArquivo pResultadoMsg pResultadoEhResumo";
        Registrar(NFe, download + " pResultadoEhCancelado");
        Registrar(CTe, download);
        Registrar(SC,
                  "pCodigoEmpresa pCodigoEstab pCertificado pTipoInscrFed pInscrFed pDataInicial pDataFinal pMovimento pCaminhoJobs "
                  "pResultadoMsg pTipoMsg pListXML");
    }
    void TearDown() override
    {
        SetInterlocutor(nullptr);
        SetMostrador(nullptr);
        DestruirTodosDM();
        while (!nClassList().empty())
            nUnRegisterClass(nClassList().back()->Nome);
        BancoDeTeste::TearDown();
    }
    static void Registrar(const QString &classe, const QString &parametros)
    {
        QString toml = "TipoObjeto = 3\n";
        for (const QString &parametro : parametros.split(' '))
            toml += "[Fields." + parametro + "]\n";
        nRegisterClass({classe, TnDeclaracao::Ler(classe, toml.toUtf8().constData()), FabricarDM<TnPagina>});
    }
    static QString Valores(const TnDMPowerParam &processo)
    {
        QStringList valores;
        for (int i = 0; i < processo.GetCount(); ++i)
            if (const QString valor = processo.GetParams(i).AsString(); !valor.isEmpty())
                valores << processo.GetParams(i).Alias() + '=' + valor;
        return valores.join(' ');
    }
    bool ShowModal(TnDM &modulo) override
    {
        auto &pagina = dynamic_cast<TnPagina &>(modulo);
        EXPECT_TRUE(pagina.Rodou);
        Vistas[pagina.ClassName()] = Valores(pagina);
        for (const auto &[parametro, valor] : Resultados[pagina.ClassName()])
            pagina.Param(parametro) = valor;
        return true;
    }
    static QString Baixado(const QString &xml)
    {
        GravarArquivo(xml, PegarDirTemp() + "baixado.xml");
        return PegarDirTemp() + "baixado.xml";
    }

    const QString DANFE = "TnArqDPDANFE", NFe = "TnArqDPDANFEDownloadChrome", CTe = "TnArqDPDACTEDownloadChrome",
                  SC = "TnArqDPSefazSCChrome";
    std::map<QString, TnValores> Resultados;
    TnValores Vistas; ///< the parameters with which each page was shown
    TnBaixarXmlDocRequest Pedido{.CodigoEmpresa = 1, .CodigoEstab = 1, .ChaveAcesso = "42"};
};

TEST_F(Fetching, TheDanfePageNeverGivesTheDocumentBefore)
{
    Resultados[DANFE] = {{"pXML", "<nfe/>"}};
    EXPECT_EQ(PegarDadosDANFE("41", true), "<nfe/>");
    EXPECT_EQ(Vistas[DANFE], "pChaveAcesso=41 pFecharForm=1 pEhResumo=0");
    EXPECT_EQ(FindGlobalDataModule(DANFE)->Form(), nullptr);
    Resultados.clear();
    EXPECT_EQ(PegarDadosDANFE("42", false), "");
    EXPECT_EQ(Vistas[DANFE], "pChaveAcesso=42 pFecharForm=0 pEhResumo=0");

    TnPagina::Falha = true;
    EXPECT_EQ(ErroDe([] { PegarDadosDANFE("43", false); }), "Sem rede.");
    EXPECT_THROW(TnPegarDadosDocDownload(NFe).Exec(Pedido), Exception);
    EXPECT_TRUE(DMsAbertos().empty());
}

TEST_F(Fetching, AMissingPageIsAWarningAndTheNextWayIsTried)
{
    for (const QString &pagina : {NFe, CTe, SC})
        nUnRegisterClass(pagina);
    Pedido.Certificado = "AB12";
    Resultados[DANFE] = {{"pXML", "<pagina/>"}};
    const auto nfe = TnPegarDadosDanfeDownloadOuHtml().Exec(Pedido), cte = TnPegarDadosDacte().Exec(Pedido);
    EXPECT_EQ(nfe.Xml, "<pagina/>");
    EXPECT_TRUE(nfe.MsgConsultaAnterior.contains(NFe));
    EXPECT_TRUE(!cte.Sucesso && cte.Msg.contains(CTe));
    const auto periodo = TnPegarDadosSefazSCChrome().Exec(Pedido);
    EXPECT_EQ(std::tuple(periodo.Sucesso, periodo.TipoMsg), std::tuple(false, int(ntMsgAviso)));
    EXPECT_TRUE(QJsonDocument::fromJson(periodo.Msg.toUtf8())[0]["text"].toString().contains(SC));

    DestruirTodosDM();
    nUnRegisterClass(DANFE);
    TnRespostas pessoa;
    EXPECT_EQ(PegarDadosDANFE("43", false), "");
    EXPECT_TRUE(pessoa.Perguntas.value(0).contains(DANFE));
}

TEST_F(Fetching, AnNFeIsDownloadedWithTheEstablishmentsCertificateOrElseReadFromItsPage)
{
    const auto buscar = [&] {
        Vistas.clear();
        return TnPegarDadosDanfeDownloadOuHtml::New()->Exec(Pedido);
    };
    Pedido.Pasta = "/notas";
    Resultados[DANFE] = {{"pXML", "<pagina/>"}};
    EXPECT_EQ(buscar().Xml, "<pagina/>");
    EXPECT_EQ(Vistas, (TnValores{{DANFE, "pChaveAcesso=42 pFecharForm=0 pPasta=/notas pEhResumo=0"}}));

    Executar("update ESTAB set CERTIFICADO = 'AB12'");
    Resultados[NFe] = {{"pResultadoArquivo", Baixado("<cStat>100</cStat>é<cStat>100</cStat>")}, {"pResultadoEhCancelado", "1"}};
    EXPECT_EQ(buscar().Xml, "<cStat>101</cStat>é<cStat>101</cStat>");
    EXPECT_EQ(Vistas, (TnValores{{NFe, "pCertificado=AB12 pChaveAcesso=42"}}));

    Pedido.Certificado = "CD34";
    Resultados[NFe] = {{"pResultadoMsg", "Recusado"}};
    auto resposta = buscar();
    EXPECT_EQ(std::tuple(resposta.Sucesso, resposta.Xml, resposta.MsgConsultaAnterior), std::tuple(true, "<pagina/>", "Recusado"));
    EXPECT_EQ(Vistas[NFe], "pCertificado=CD34 pChaveAcesso=42");
    EXPECT_FALSE(resposta.Cancelado);

    Resultados[NFe] = {{"pResultadoEhCancelado", "1"}};
    Resultados[DANFE] = {{"pXML", "<cStat>100</cStat>"}};
    resposta = buscar();
    EXPECT_EQ(std::tuple(resposta.Xml, resposta.Cancelado), std::tuple("<cStat>101</cStat>", true)) << "only the download knew it";
    Resultados[NFe] = {{"pResultadoMsg", "Recusado"}};

    Resultados[NFe]["pResultadoEhResumo"] = "1";
    resposta = buscar();
    EXPECT_EQ(std::tuple(resposta.Sucesso, resposta.Resumo, resposta.MsgConsultaAnterior), std::tuple(false, true, "Recusado"));
    EXPECT_FALSE(Vistas.contains(DANFE));
}

TEST_F(Fetching, ACTeNeedsACertificateAndItsFailureIsWrittenAsXml)
{
    const auto buscar = [&] { return TnPegarDadosDacte::New()->Exec(Pedido); };
    const auto gravado = [&] { return LerArquivo(TnPegarDadosDocUtils::GravarArquivoCte("42", buscar())); };
    EXPECT_TRUE(buscar().Msg.startsWith("É necessário acessar o Gerenciador de Empresas"));
    EXPECT_TRUE(Vistas.empty());
    Pedido.Certificado = "AB12";
    EXPECT_EQ(buscar().Msg, "Chave 42: Consulta finalizada pelo usuário");
    Resultados[CTe] = {{"pResultadoMsg", "<b>Não</b> & fim"}};
    EXPECT_EQ(gravado(), "<CTe><erro>Chave 42: &lt;b&gt;Não&lt;/b&gt; &amp; fim</erro></CTe>");
    Resultados[CTe] = {{"pResultadoArquivo", Baixado("<cStat>100</cStat>")}};
    EXPECT_EQ(buscar().Msg, "");
    EXPECT_EQ(gravado(), "<cStat>100</cStat>");

    QDir().mkpath(PegarDirTemp() + "preso.xml");
    EXPECT_EQ(TnPegarDadosDocUtils::ResolverNomeArquivo("../preso"), PegarDirTemp() + "preso_1.xml");
    EXPECT_FALSE(QFile::exists(TnPegarDadosDocUtils::ResolverNomeArquivo("42")));
}

TEST_F(Fetching, APeriodComesWithTheGranteesCertificateAndTellsWhatWasSkipped)
{
    const TnCertificadosDeTeste certificados;
    const TnCertificado certificado = certificados.Adicionar(CriarCertificadoDeTeste());
    Executar("insert into CERTIFICADOOUTORGA (CODIGOCERTIFICADOOUTORGA, CERTIFDIGITAL) values (1, ?)",
             {' ' + certificado.SerialNumber.toLower()});
    Executar("insert into OUTORGADO values (1, 1, '2024-01-15', '2024-01-31', '7; 8')");
    const QString pasta = TnSefazSCChromeArquivo::GetCaminho();
    GravarBytesNoArquivo(QByteArray::fromBase64(ZipComNota), pasta + "1.zip");
    GravarBytesNoArquivo(QByteArray::fromBase64(ZipSemNota), pasta + "2.zip");
    GravarBytesNoArquivo("no zip", pasta + "3.zip");
    Resultados[SC] = {{"pTipoMsg", "4"}, {"pListXML", R"(ENT3;SAI1;ENT2;4"\)"}, {"pResultadoMsg", "[{\"text\": \"Pronto\"}]\r\n"}};
    Pedido = {.CodigoEmpresa = 1,
              .CodigoEstab = 1,
              .TipoInscrFed = nifCNPJ,
              .InscrFed = " 11222333000181 ",
              .DataFinal = EncodeDate(2024, 1, 31),
              .DataInicial = EncodeDate(2024, 1, 1),
              .Movimento = 2};

    const auto resposta = TnPegarDadosSefazSCChrome::New()->Exec(Pedido);
    EXPECT_EQ(Vistas[SC],
              "pCodigoEmpresa=1 pCodigoEstab=1 pCertificado=" + certificado.SubjectName
                  + " pTipoInscrFed=1 pInscrFed=11222333000181 pDataInicial=01/01/2024 pDataFinal=31/01/2024 pMovimento=2 pCaminhoJobs="
                  + PegarDirTemp() + "JobsSefazSC/");
    EXPECT_EQ(std::tuple(resposta.Sucesso, resposta.TipoMsg, resposta.ListXml.size()), std::tuple(true, 4, 4));
    ASSERT_EQ(resposta.ListaRetornoXml.size(), 1u);
    EXPECT_EQ(resposta.ListaRetornoXml[0].ChaveAcesso + resposta.ListaRetornoXml[0].XML, "1<nfe>São José</nfe>");
    const QJsonArray arvore = QJsonDocument::fromJson(resposta.Msg.toUtf8()).array();
    const QString aviso = " - NFe ignorada! Problema ao efetuar o download...";
    ASSERT_EQ(arvore.size(), 4) << resposta.Msg.toStdString();
    EXPECT_TRUE(arvore[1]["text"].toString().startsWith("3" + aviso + "\r\nO arquivo \""));
    EXPECT_EQ(arvore[1]["icon"].toString() + arvore[2]["icon"].toString(), "icone-9icone-352");
    EXPECT_EQ(arvore[3]["text"].toString(), R"(4"\)" + aviso);

    Executar("update OUTORGADO set GRUPOS = '7'");
    Resultados[SC] = {};
    EXPECT_EQ(TnPegarDadosSefazSCChrome().Exec(Pedido).TipoMsg, -1) << "closed without a result";
    Resultados[SC]["pTipoMsg"] = "x";
    EXPECT_THROW(TnPegarDadosSefazSCChrome().Exec(Pedido), EConvertError);
    EXPECT_FALSE(Vistas[SC].contains("pCertificado"));
    EXPECT_TRUE(DMsAbertos().empty());
}

TEST_F(Fetching, WhateverAJobSaidStaysATree)
{
    for (const auto &[mensagem, nos] : {std::pair("", 1), {"[ ]", 1}, {"Sessão \"expirada\"", 2}}) {
        TnSefazSCChromeArquivo arquivos;
        arquivos.GerarListaXML({"9"}, mensagem);
        EXPECT_EQ(QJsonDocument::fromJson(arquivos.GetJSONMensagem().toUtf8()).array().size(), nos) << mensagem;
    }
}

TEST_F(Fetching, TheNFeWizardOpensOverItsFilledImporter)
{
    Registrar("TnArqDPImportarArqNFE", "pMovimento pValidaEstab pTipoLocal pChaveAcesso");
    Registrar("TnArqDPWizardImportarArqNFE", "pNada");
    SetMostrador([&](TnDM &modulo) { Vistas[modulo.ClassName()] = Valores(*CriarDM<TnDMPowerParam>("TnArqDPImportarArqNFE", "Wizard")); });
    ImportarNFE("42");
    EXPECT_EQ(Vistas, (TnValores{{"TnArqDPWizardImportarArqNFE", "pMovimento=3 pValidaEstab=1 pTipoLocal=4 pChaveAcesso=42"}}));
}

TEST_F(Fetching, AReopenedScreenIsANewOne)
{
    CriarDM<TnDMPowerParam>(DANFE)->Param("pXML") = "antigo";
    SetMostrador(
        [&](TnDM &modulo) { Vistas[DANFE] = Valores(dynamic_cast<TnPagina &>(modulo)) + (modulo.Form()->Maximizado ? "max" : ""); });
    ReabrirTela(DANFE);
    EXPECT_EQ(Vistas[DANFE], "max");
}

}
