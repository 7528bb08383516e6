/*
 * Sends a report to the viewer, to a PDF file or to a printer. EmitirRelatorio chooses the way; a
 * printer name is first looked for among the registered PDF printers and then among those of the
 * system. File and paper share the painting of pages, and both tell AfterPrint only once the
 * output has succeeded. The viewer, the PDF printers and the chosen default are kept here for the
 * whole program.
 */
#include "nImpressao.h"
#include "nArquivoInteiro.h"
#include "nDesenhoPagina.h"
#include "nExcecoes.h"
#include "nUtilArquivo.h"
#include <QDir>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QPrinterInfo>
#include <QTemporaryDir>
#include <map>
#include <numeric>

TnpqDBXDataModel npqDBXDataModel;

namespace {

TnVisualizador visualizador;
struct TnImpressoraPDF {
    std::function<QString(const TnRelatorio &)> Arquivo;
    std::function<void(const QString &)> DepoisDeGravar;
};
std::map<QString, TnImpressoraPDF> impressorasPDF;
// Empty while nobody has chosen one; the system's default then applies.
QString impressoraPadrao;

QPageLayout Folha(const TnRelatorio &relatorio)
{
    return {QPageSize(QPageSize::A4), relatorio.Paisagem ? QPageLayout::Landscape : QPageLayout::Portrait, {}};
}

/// Numbers from 1; without ranges, all.
std::vector<int> Escolhidas(const TnRelatorio &relatorio, const QPageRanges &faixas = {})
{
    std::vector<int> paginas;
    for (int numero = 1; numero <= int(relatorio.Paginas.size()); ++numero)
        if (faixas.isEmpty() || faixas.contains(numero))
            paginas.push_back(numero);
    // A report without pages ends here too, not only a range beyond the last one.
    if (paginas.empty())
        throw Exception("O relatório não tem as páginas pedidas.");
    return paginas;
}

bool Pintar(const TnRelatorio &relatorio, QPagedPaintDevice &papel, const std::vector<int> &paginas, int vias)
{
    QPainter pintor;
    if (!pintor.begin(&papel))
        return false;
    // One scale for both directions keeps the proportions: if the paper allows 2 across and 2.1
    // down, 2 is used.
    const double escala = std::min(papel.width() / relatorio.Papel().width(), papel.height() / relatorio.Papel().height());
    pintor.scale(escala, escala);
    bool primeira = true;
    // Copies come out whole, one after the other: two copies of two pages are painted 1, 2, 1, 2.
    for (int via = 0; via < vias; ++via)
        for (const int numero : paginas) {
            // begin has already opened the first sheet, so a new one is needed only before the
            // later pages.
            if (!std::exchange(primeira, false) && !papel.newPage())
                return false;
            DesenharPagina(pintor, relatorio.Paginas[size_t(numero - 1)]);
        }
    return pintor.end();
}

void Avisar(TnImpressao impressao, const std::vector<int> &paginas)
{
    // The pages may be in reverse order, so the first and last of the list won't do.
    impressao.PaginaInicial = std::ranges::min(paginas);
    impressao.PaginaFinal = std::ranges::max(paginas);
    // Counts the pages of one copy for each company; the copies are told separately. Pages of
    // companies 1, 1 and 0 give one for the empty name and two for "1".
    std::map<int64_t, int> porEmpresa;
    for (const int numero : paginas)
        ++porEmpresa[impressao.Report.Paginas[size_t(numero - 1)].CodigoEmpresa];
    for (const auto &[empresa, quantas] : porEmpresa)
        impressao.ResumoPaginas.emplace_back(empresa ? QString::number(empresa) : QString(), quantas);
    if (npqDBXDataModel.AfterPrint)
        npqDBXDataModel.AfterPrint(impressao);
}

void GravarPDF(const TnRelatorio &relatorio, const QString &nome, const QString &impressora, int vias)
{
    QDir().mkpath(QFileInfo(nome).path());
    // QSaveFile writes aside, so an earlier file of this name survives when painting fails.
    QSaveFile arquivo(nome);
    const std::vector<int> paginas = Escolhidas(relatorio);
    // The writer lives only inside this function and has let go of the file before Concluir is
    // called.
    const auto pintar = [&] {
        QPdfWriter pdf(&arquivo);
        pdf.setTitle(relatorio.Titulo);
        pdf.setPageLayout(Folha(relatorio));
        return Pintar(relatorio, pdf, paginas, vias);
    };
    if (!arquivo.open(QFile::WriteOnly) || !pintar() || !Concluir(arquivo))
        throw Exception(QString("O arquivo \"%1\" não pôde ser gravado: %2").arg(nome, arquivo.errorString()));
    Avisar({relatorio, impressora, "FILE:", vias}, paginas);
}

void Imprimir(TnRelatorio &relatorio, const QString &nome, int vias)
{
    if (const auto pdf = impressorasPDF.find(nome); pdf != impressorasPDF.end()) {
        // A copy, so that it remains valid if one of its functions changes the registered
        // printers.
        const TnImpressoraPDF impressora = pdf->second;
        const QString arquivo = impressora.Arquivo(relatorio);
        GravarPDF(relatorio, arquivo, nome, vias);
        if (impressora.DepoisDeGravar)
            impressora.DepoisDeGravar(arquivo);
        return;
    }
    const QPrinterInfo achada = QPrinterInfo::printerInfo(nome);
    // PegarImpressoraPadrao returns a message when there is no default printer; that message is
    // then the error itself, not the name of a printer not found.
    if (achada.isNull())
        throw Exception(nome == MSG_Nenhuma_Impressora_Padrao_Detectada ? nome + "."
                                                                        : QString("A impressora \"%1\" não foi encontrada.").arg(nome));
    QPrinter impressora(achada, QPrinter::HighResolution);
    impressora.setCopyCount(vias);
    ImprimirRelatorio(relatorio, impressora);
}

/// Printers are known to an application with fonts only.
void PrepararImpressoras() { FonteRelatorio(10, false); }

}

void EmitirRelatorio(TnRelatorio &relatorio, const TnDestinoRelatorio &destino)
{
    // The viewer receives the report before it is divided into pages here.
    if (destino.Tipo == TnDestinoRelatorio::Tela) {
        if (!visualizador)
            throw Exception(QString("O relatório \"%1\" não pode ser mostrado sem janelas.").arg(relatorio.Titulo));
        return visualizador(relatorio);
    }
    PrepararImpressoras();
    relatorio.Paginar();
    // Zero or negative counts still print one copy.
    const int vias = std::max(destino.Vias, 1);
    if (destino.Tipo == TnDestinoRelatorio::PDF)
        GravarPDF(relatorio, destino.Nome, "PDF", vias);
    else
        Imprimir(relatorio, destino.Nome.isEmpty() ? PegarImpressoraPadrao() : destino.Nome, vias);
}

void ImprimirRelatorio(TnRelatorio &relatorio, QPrinter &impressora)
{
    relatorio.Paginar();
    std::vector<int> paginas = Escolhidas(relatorio, impressora.pageRanges());
    if (impressora.pageOrder() == QPrinter::LastPageFirst)
        std::ranges::reverse(paginas);
    impressora.setDocName(relatorio.Titulo);
    // Without this the printer's margins would shift and shrink the page. It has to be set before
    // Pintar measures the paper.
    impressora.setFullPage(true);
    impressora.setPageOrientation(Folha(relatorio).orientation());
    const int vias = impressora.copyCount();
    // A printer doesn't tell when its file remains incomplete: the person's own is replaced by a whole one only.
    const QString destino = impressora.outputFileName();
    // Removed with its contents on return, so the finished file is read into memory before that.
    const QTemporaryDir provisoria;
    if (!destino.isEmpty())
        impressora.setOutputFileName(provisoria.filePath(QFileInfo(destino).fileName()));
    // A printer that makes copies itself gets the pages once; for others they are painted as many
    // times as asked.
    const bool pintou = Pintar(relatorio, impressora, paginas, impressora.supportsMultipleCopies() ? 1 : vias);
    const QString pronto = impressora.outputFileName();
    // The caller's printer gets its file name back before any error can be thrown.
    if (!destino.isEmpty())
        impressora.setOutputFileName(destino);
    const QByteArray bytes = destino.isEmpty() || !pintou ? QByteArray() : LerBytesDoArquivo(pronto);
    // "%%EOF" closes a complete PDF. Without it the output counts as failed and the person's file
    // isn't touched.
    if (!pintou || impressora.printerState() == QPrinter::Error || (!destino.isEmpty() && !bytes.trimmed().endsWith("%%EOF")))
        throw Exception(QString("O relatório \"%1\" não pôde ser impresso.").arg(relatorio.Titulo));
    if (!destino.isEmpty())
        GravarBytesNoArquivo(bytes, destino);
    Avisar({relatorio, impressora.printerName(), destino.isEmpty() ? "" : "FILE:", vias}, paginas);
}

// Returns the previous viewer, so that a caller can put it back.
TnVisualizador SetVisualizador(TnVisualizador novo) { return std::exchange(visualizador, std::move(novo)); }

QStringList TnRelatoriosMostrados::Linhas() const
{
    QStringList linhas;
    // Only the report shown last counts; before the first one the list is empty.
    if (!Relatorios.empty())
        for (const TnTabelaRelatorio &tabela : Relatorios.back().Tabelas)
            for (const QStringList &linha : tabela.Linhas)
                linhas << linha.join('|');
    return linhas;
}

QStringList ListarImpressoras()
{
    PrepararImpressoras();
    QStringList nomes = QPrinterInfo::availablePrinterNames();
    for (const auto &[nome, arquivo] : impressorasPDF)
        nomes << nome;
    // A PDF printer may bear the name of one of the system's. It is listed once, and Imprimir then
    // takes the PDF one.
    nomes.removeDuplicates();
    return nomes;
}

void RegistrarImpressoraPDF(const QString &nome, std::function<QString(const TnRelatorio &)> arquivo,
                            std::function<void(const QString &)> depoisDeGravar)
{
    // An empty function removes the registration.
    if (arquivo)
        impressorasPDF[nome] = {std::move(arquivo), std::move(depoisDeGravar)};
    else
        impressorasPDF.erase(nome);
}

QString PegarImpressoraPadrao()
{
    if (!impressoraPadrao.isEmpty())
        return impressoraPadrao;
    PrepararImpressoras();
    // Asked for each time, so a change of the system's default is noticed.
    const QString doSistema = QPrinterInfo::defaultPrinterName();
    return doSistema.isEmpty() ? MSG_Nenhuma_Impressora_Padrao_Detectada : doSistema;
}

void SetImpressoraPadrao(const QString &nome)
{
    // The message of PegarImpressoraPadrao is accepted like an empty name and clears the choice.
    // An unknown name throws and leaves the earlier choice as it was.
    const bool nenhuma = nome.isEmpty() || nome == MSG_Nenhuma_Impressora_Padrao_Detectada;
    if (!nenhuma && !ListarImpressoras().contains(nome))
        throw Exception(QString("A impressora \"%1\" não foi encontrada.").arg(nome));
    impressoraPadrao = nenhuma ? QString() : nome;
}
