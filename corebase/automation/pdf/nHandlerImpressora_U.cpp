#include "nHandlerImpressora_U.h"
#include "nDialogos.h"
#include "nImpressao.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nXMLDocument.h"
#include <QDir>
#include <qpdf/qpdfjob-c.h>

namespace {

const QString Antiga = R"(Software\PDFCreator\Program)", Nova = R"(Software\pdfforge\PDFCreator\Settings)";
const QString Perfil = Nova + R"(\ConversionProfiles\0)", AutoSave = Perfil + R"(\AutoSave)";
const QString Bio = "biopdf.PdfSettings", Microsoft = R"(System\CurrentControlSet\Control\Print\Printers\Microsoft Print to PDF\)";

const std::pair<const char *, QString TRecPdfCreator::*> DaAntiga[] = {{"UseAutosave", &TRecPdfCreator::UseAutosave},
                                                                       {"UseAutosaveDirectory", &TRecPdfCreator::UseAutosaveDirectory},
                                                                       {"AutosaveDirectory", &TRecPdfCreator::AutosaveDirectory},
                                                                       {"AutosaveFilename", &TRecPdfCreator::AutosaveFilename}};

using Util = TnUtilImpressora;
bool ChaveExiste(const QString &chave) { return TnINI(Util::ArquivoDasChaves()).Existe(chave, "Chave"); }
QString ArquivoScribe() { return PegarDirInis() + "impressoras/PdfScribe/PdfScribe.exe.config"; }

TXMLNode OpcaoScribe(const TXMLDocument &xml, const QString &nome)
{
    const TXMLNode valor = xml.DocumentElement().SelectNode("//applicationSettings//setting[@name=\"" + nome + "\"]/value");
    if (!valor)
        throw Exception(QString("O arquivo \"%1\" não tem a opção %2.").arg(ArquivoScribe(), nome));
    return valor;
}

/// Empty for the file of grouped prints.
QString Destino(const TRecPdfCreator &dados)
{
    if (dados.AutosaveDirectory.isEmpty() || dados.AutosaveFilename.isEmpty())
        return {};
    return Util::IncluirExtPdf(QDir(dados.AutosaveDirectory).filePath(dados.AutosaveFilename));
}

// ---- the printer behind the four names

QString DestinoCreator()
{
    TRecPdfCreator dados = TnHandlerImpPdfCreator::PegarDadosPdfCreator();
    dados.AutosaveDirectory.replace("\\\\", "\\");
    return dados.UseAutosave == "1" ? Destino(dados) : QString();
}

QString DestinoBio() { return Util::LerChave(Bio, "MergeFile").isEmpty() ? Util::LerChave(Bio, "Output") : QString(); }

QString DestinoScribe()
{
    TXMLDocument xml;
    xml.LoadFromFile(ArquivoScribe());
    return OpcaoScribe(xml, "OutputFile").Text();
}

QString DestinoMicrosoft() { return Util::LerChave(Microsoft, "Port"); }

/// The last print, until it has joined the others.
QString Parte() { return PegarDirTemp() + "impressao-a-agrupar.pdf"; }

void Agrupar(const QString &impresso)
{
    const QString grupo = TnHandlerImpressora::GetPathPdfAgrupado();
    if (impresso != Parte() || QFile::rename(impresso, grupo)) // the first one is the group
        return;
    const QByteArray juntos = QFile::encodeName(grupo), novo = QFile::encodeName(impresso);
    const char *const pedido[] = {"qpdf", juntos.constData(), "--replace-input", "--pages", ".", novo.constData(), "--", nullptr};
    if (qpdfjob_run_from_argv(pedido) == 2) // 3 is a warning
        throw Exception(QString("A impressão não pôde ser acrescentada a \"%1\".").arg(grupo));
    QFile::remove(impresso);
}

void Instalar()
{
    if (!QFile::exists(Util::ArquivoDasChaves())) {
        QString opcoes, chaves;
        for (const char *nome : {"OutputFile", "OpenAfterCreating", "AskUserForOutputFilename"})
            opcoes += QString("<setting name=\"%1\"><value/></setting>").arg(nome);
        GravarArquivo("<configuration><applicationSettings>" + opcoes + "</applicationSettings></configuration>", ArquivoScribe());
        for (const QString &chave : {Nova, Perfil, AutoSave, Bio, Microsoft})
            chaves += "[" + chave + "]\nChave=1\n";
        GravarArquivo(chaves, Util::ArquivoDasChaves());
    }
    const std::pair<const char *, QString (*)()> impressoras[] = {{"PDFCreator", DestinoCreator},
                                                                  {"PDF Writer - bioPDF", DestinoBio},
                                                                  {"PDF Scribe", DestinoScribe},
                                                                  {"Microsoft Print to PDF", DestinoMicrosoft}};
    for (const auto &impressora : impressoras)
        RegistrarImpressoraPDF(
            impressora.first,
            [destino = impressora.second](const TnRelatorio &) {
                const QString arquivo = destino();
                return arquivo.isEmpty() ? Parte() : arquivo;
            },
            Agrupar);
}

}

QString TnUtilImpressora::ArquivoDasChaves() { return PegarDirInis() + "impressoras/chaves.ini"; }

void TnUtilImpressora::GravarChave(const QString &chave, const QString &valor, const QString &nome)
{
    if (ChaveExiste(chave))
        TnINI(ArquivoDasChaves()).Gravar(chave, nome, valor);
}

QString TnUtilImpressora::LerChave(const QString &chave, const QString &nome) { return TnINI(ArquivoDasChaves()).Ler(chave, nome); }

void TnUtilImpressora::ValidarImpressoraExiste(const QString &nome)
{
    if (!ListarImpressoras().contains(nome))
        throw EnImpressoraNaoInstalada("Impressora \"" + nome + "\" não instalada\r\nNão será possível gerar os arquivos.");
}

// ---- the handlers

TnHandlerImpressora::TnHandlerImpressora() { Instalar(); }
void TnHandlerImpressora::ValidarImpressora() const { Util::ValidarImpressoraExiste(GetNomeImpressora()); }
QString TnHandlerImpressora::GetPathPdfAgrupado() { return PegarDirTemp() + "gpsagrupado.pdf"; }
void TnHandlerImpressora::AbrirPagina(const QString &link) { ::AbrirPagina(link); }

TnImpressoraPdf TnHandlerImpressora::GetImpressoraConfigurada()
{
    return CriarINIProduto().Ler("PowerCaminhos", "ImpressoraPDF").toInt() == 1 ? timpBioPdf : timpPdfCreator;
}

const TnHandlerImpressora &TnHandlerImpressora::GetImpressoraClass()
{
    static const TnHandlerImpPdfCreator creator;
    static const TnHandlerImpBioPdf bio;
    Instalar();
    return GetImpressoraConfigurada() == timpBioPdf ? static_cast<const TnHandlerImpressora &>(bio) : creator;
}

void TnHandlerImpressora::MostrarErroImpressoraNaoInstalada(const QString &nome, const QString &link)
{
    const QString aviso =
        Format("Antes de continuar, por favor efetue a instalação da impressora \"%s\". Recomendamos baixar a versão mais "
               "atual do software. \r\nVocê também pode alterar a impressora utilizada através do menu "
               "Configurações/Configuração Sistema, na aba \"Outros\". ",
               {nome});
    if (nMessageDlg(aviso, mtWarning, {"Acessar site para download", "Cancelar"}) == 0 && !link.isEmpty())
        AbrirPagina(link);
    Abort();
}

TRecPdfCreator TnHandlerImpPdfCreator::PegarDadosPdfCreator() { return TnConfiguradorGeradorPDF::GetConfigurador()->Ler(); }

void TnHandlerImpPdfCreator::ValidarImpressora() const
{
    if (PegarDadosPdfCreator().UseAutosave.isEmpty())
        MostrarErroImpressoraNaoInstalada(GetNomeImpressora(), EnderecoServico("PDFCreator"));
}

void TnHandlerImpPdfCreator::GravarDadosImpressora(TRecPdfCreator dados, bool proprios) const
{
    TnConfiguradorGeradorPDF::GetConfigurador()->Gravar(std::move(dados), proprios);
}

void TnHandlerImpBioPdf::ValidarImpressora() const
{
    QFile::remove(GetPathPdfAgrupado());
    try {
        TnHandlerImpressora::ValidarImpressora();
    } catch (const EnImpressoraNaoInstalada &) {
        MostrarErroImpressoraNaoInstalada(GetNomeImpressora(), EnderecoServico("BioPDF"));
    }
}

void TnHandlerImpBioPdf::GravarDadosImpressora(TRecPdfCreator dados, bool) const
{
    const QString arquivo = Destino(dados), grupo = arquivo.isEmpty() ? GetPathPdfAgrupado() : QString();
    const std::pair<const char *, QString> opcoes[] = {{"DisableOptionDialog", "yes"}, {"ShowSaveAS", "never"}, {"ShowSettings", "never"},
                                                       {"ShowProgress", "never"},      {"ShowPDF", "no"},       {"ConfirmOverwrite", "no"},
                                                       {"Output", arquivo + grupo},    {"MergeFile", grupo}};
    TnINI chaves(Util::ArquivoDasChaves());
    for (const auto &[nome, valor] : opcoes)
        chaves.Gravar(Bio, nome, valor);
}

void TnHandlerImpPdfScribe::GravarDadosImpressora(TRecPdfCreator dados, bool) const
{
    TXMLDocument xml;
    xml.LoadFromFile(ArquivoScribe());
    OpcaoScribe(xml, "OutputFile").SetText(Destino(dados));
    OpcaoScribe(xml, "OpenAfterCreating").SetText("False");
    OpcaoScribe(xml, "AskUserForOutputFilename").SetText("False");
    xml.SaveToFile(ArquivoScribe());
}

void TnHandlerImpMicrosoftPrintToPdf::GravarDadosImpressora(TRecPdfCreator dados, bool) const
{
    TnINI(Util::ArquivoDasChaves()).Gravar(Microsoft, "Port", Destino(dados));
}

// ---- the two layouts

std::unique_ptr<TnConfiguradorGeradorPDF> TnConfiguradorGeradorPDF::GetConfigurador()
{
    if (ChaveExiste(Nova))
        return std::make_unique<TnConfiguradorGeradorPDFCreatorVersao2>();
    return std::make_unique<TnConfiguradorGeradorPDFCreatorVersao1>();
}

void TnConfiguradorGeradorPDFCreatorVersao1::Gravar(TRecPdfCreator dados, bool) const
{
    for (const auto &[nome, membro] : DaAntiga)
        Util::GravarChave(Antiga, dados.*membro, nome);
}

TRecPdfCreator TnConfiguradorGeradorPDFCreatorVersao1::Ler() const
{
    TRecPdfCreator dados;
    if (!ChaveExiste(Antiga))
        return dados;
    for (const auto &[nome, membro] : DaAntiga)
        dados.*membro = Util::LerChave(Antiga, nome);
    if (dados.UseAutosave.isEmpty())
        dados.UseAutosave = "0";
    return dados;
}

void TnConfiguradorGeradorPDFCreatorVersao2::Gravar(TRecPdfCreator dados, bool proprios) const
{
    Util::GravarChave(AutoSave, dados.UseAutosave == "1" ? "True" : "False", "Enabled");
    Util::GravarChave(AutoSave, AjustarBarra(dados.AutosaveDirectory), "TargetDirectory");
    Util::GravarChave(AutoSave, "False", "EnsureUniqueFilenames");
    Util::GravarChave(Perfil, AjustarBarra(proprios ? dados.AutosaveDirectory : dados.AutosaveDirectory0), "TargetDirectory");
    Util::GravarChave(Perfil, dados.AutosaveFilename, "FileNameTemplate");
    Util::GravarChave(Perfil, dados.OpenViewer.isEmpty() ? "False" : dados.OpenViewer, "OpenViewer");
    Util::GravarChave(Perfil, dados.OpenWithPdfArchitect.isEmpty() ? "False" : dados.OpenWithPdfArchitect, "OpenWithPdfArchitect");
}

TRecPdfCreator TnConfiguradorGeradorPDFCreatorVersao2::Ler() const
{
    return {Util::LerChave(AutoSave, "Enabled") == "True" ? "1" : "0",
            {},
            Util::LerChave(AutoSave, "TargetDirectory"),
            Util::LerChave(Perfil, "TargetDirectory"),
            Util::LerChave(Perfil, "FileNameTemplate"),
            Util::LerChave(Perfil, "OpenViewer"),
            Util::LerChave(Perfil, "OpenWithPdfArchitect")};
}
