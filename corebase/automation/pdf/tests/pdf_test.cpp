#include "nAutoProcesso_U.h"
#include "nBancoDeTeste.h"
#include "nDialogos.h"
#include "nGerarPdfPelvo_U.h"
#include "nImpressao.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include "nUtilPelvo.h"
#include <QDir>
#include <QProcess>

namespace {

struct Printing : BancoDeTeste {
    QTemporaryDir pasta;

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        RegistrarImpressoraPDF("Da Sala", [this](const TnRelatorio &) { return pasta.filePath("sala.pdf"); });
        SetImpressoraPadrao("Da Sala");
    }
    void TearDown() override
    {
        EXPECT_EQ(PegarImpressoraPadrao(), "Da Sala");
        CriarINIProduto().Apagar("PowerCaminhos", "ImpressoraPDF");
        QFile::remove(TnUtilImpressora::ArquivoDasChaves());
        QDir(TnGerarPdfPelvo::PastaPrincipal()).removeRecursively();
        BancoDeTeste::TearDown();
    }
    static void Imprimir(const QString &texto, const QString &impressora = {})
    {
        TnRelatorio relatorio(texto);
        relatorio.Paginas.push_back({.Textos = {{QRectF(50, 50, 300, 20), texto}}});
        EmitirRelatorio(relatorio, {TnDestinoRelatorio::Impressora, impressora});
    }
    static QString Lido(const QString &arquivo)
    {
        QProcess leitor;
        leitor.start("pdftotext", {arquivo, "-"});
        leitor.waitForFinished();
        return QString(leitor.readAll()).simplified();
    }
};

}

TEST_F(Printing, EachPrinterSavesWhereItWasTold)
{
    const auto conferir = [&](const TnHandlerImpressora &impressora) {
        impressora.ValidarImpressora();
        impressora.GravarDadosImpressora(TRecPdfCreator::SalvarEm(pasta.filePath("a\\b"), "guia.PDF"), true);
        Imprimir(impressora.GetNomeImpressora(), impressora.GetNomeImpressora());
        EXPECT_EQ(Lido(pasta.filePath("a\\b/guia.PDF")), impressora.GetNomeImpressora());
    };
    conferir(TnHandlerImpPdfCreator());
    conferir(TnHandlerImpBioPdf());
    conferir(TnHandlerImpPdfScribe());
    conferir(TnHandlerImpMicrosoftPrintToPdf());
    GravarArquivo("[Software\\PDFCreator\\Program]\nChave=1\n", TnUtilImpressora::ArquivoDasChaves());
    conferir(TnHandlerImpPdfCreator());

    nAutomatizador_U::TGerarPDFAutomatizador robo;
    robo.ConfigurarGeracaoAutomaticaPDF(pasta.filePath("recibo.pdf"));
    Imprimir("Recibo");
    robo.RedefinirImpressoraPadrao();
    EXPECT_EQ(Lido(pasta.filePath("recibo.pdf")), "Recibo");
}

TEST_F(Printing, GroupedPrintsAreOneFileOfThisRun)
{
    for (const char *configurada : {"0", "1"}) {
        CriarINIProduto().Gravar("PowerCaminhos", "ImpressoraPDF", configurada);
        const TnGerarPdfPelvo gerador(osAgrupar, pasta.path(), -1, false);
        EXPECT_EQ(PegarImpressoraPadrao().contains("bio"), *configurada == '1');
        for (const char *texto : {"Um", "Dois", "Quatro"})
            Imprimir(texto);
        EXPECT_EQ(Lido(TnHandlerImpressora::GetPathPdfAgrupado()), "Um Dois Quatro");
    }
}

TEST_F(Printing, ACompanysNameIsOneName)
{
    TnGerarPdfPelvo gerador(osSalvarAutomatico, pasta.path(), -1, false, "Darf");
    gerador.NomeEmpresa = "LTDA S/A";
    gerador.PrepararRegistroSalvarAutomatico();
    Imprimir("Um");
    gerador.PrepararRegistroSalvarAutomaticoEmpresa();
    Imprimir("Dois");
    EXPECT_EQ(gerador.GetArquivo(), pasta.filePath("LTDA S_A/Darf.pdf"));
    EXPECT_EQ(Lido(pasta.filePath("Darf-LTDA S_A.pdf")) + Lido(gerador.GetArquivo()), "UmDois");
}

TEST_F(Printing, TheOldDefaultComesBackWhenTheStartFails)
{
    const QString principal = TnGerarPdfPelvo::PastaPrincipal().chopped(1);
    GravarArquivo("a file in the folder's place", principal);
    EXPECT_THROW(TnGerarPdfPelvo(osSalvarAutomatico, {}, -1, true, "Darf"), Exception);
    QFile::remove(principal);
    EXPECT_EQ(ErroDe([] { TnGerarPdfPelvo(osImprimir, {}, 99, false); }), "Impressora selecionada não é válida.");
    GravarArquivo("", TnUtilImpressora::ArquivoDasChaves());
    TnRespostas pessoa{"Cancelar"};
    EXPECT_THROW(TnGerarPdfPelvo(osAgrupar, {}, -1, false), EAbort);
}

TEST_F(Printing, FilesGoToThePortalUnderTheirDigests)
{
    struct : nUtilPelvo::IPortalPelvo {
        QStringList Recebidos;
        bool Atendeu = false;
        void Enviar(const nUtilPelvo::TnEnvioPelvo &envio) override
        {
            if (!std::exchange(Atendeu, true))
                throw Exception("Fora do ar.");
            Recebidos << envio.Cnpj + " " + envio.Categoria + " " + envio.Tipo + " " + Lido(envio.Arquivo);
        }
    } portal;
    TnGerarPdfPelvo gerador(osSemImpressora, {}, -1, true);
    gerador.SetTipoDado("Darf");
    const QString gravacao = gerador.PastaGravacao();
    for (const char *cnpj : {"1.1", "2.2"}) {
        EXPECT_EQ(gerador.AcumulouQuebraCNPJ(cnpj, 7), *cnpj == '1');
        Imprimir(cnpj);
        ASSERT_TRUE(QFile::rename(gerador.ArquivoGravado(), gravacao + QString("/Darf_%1%1_7.pdf").arg(*cnpj)));
    }
    const QString nome = gerador.GetRenomearArquivo(gravacao + "/Darf_11_7.pdf");
    gerador.MoverArquivosPastaPrincipal();
    EXPECT_FALSE(QFile::exists(gravacao));
    EXPECT_EQ(Lido(gerador.PastaPrincipal() + nome), "1.1");
    gerador.EnviaPelvo("-1");
    EXPECT_THROW(gerador.EnviaPelvo("1"), Exception);
    nUtilPelvo::SetPortalPelvo(&portal);
    EXPECT_EQ(ErroDe([&] { gerador.EnviaPelvo("1"); }), "Fora do ar.");
    EXPECT_NO_THROW(gerador.EnviaPelvo("1"));
    EXPECT_NO_THROW(gerador.EnviaPelvo("1"));
    nUtilPelvo::SetPortalPelvo(nullptr);
    EXPECT_EQ(portal.Recebidos, QStringList({"2.2 Darf 1 2.2", "1.1 Darf 1 1.1"}));
}
