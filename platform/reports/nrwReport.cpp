/*
 * Builds pages from sections with labels and images at fixed places, for reports that aren't plain
 * tables. Sections are declared first and objects placed in them; then the caller sets the values
 * and prints a section, as often as needed. Each printing copies the current values to the page
 * and moves y down by the section's height, starting a new page where it doesn't fit.
 */
#include "nrwReport.h"
#include "nUtilInscr.h"
#include <QImage>

namespace {

template <class T> T &PeloNome(std::deque<T> &objetos, const QString &nome)
{
    const auto achado = std::ranges::find_if(objetos, [&](const T &objeto) { return objeto.Name.compare(nome, Qt::CaseInsensitive) == 0; });
    if (achado == objetos.end())
        throw Exception(QString("O relatório não tem o objeto \"%1\".").arg(nome));
    return *achado;
}

}

TnrwReport::TnrwReport(const QString &titulo, bool paisagem) : Relatorio(titulo) { Relatorio.Paisagem = paisagem; }

int TnrwReport::AddSection(int altura)
{
    // The number returned is the position counted from 1, which Altura turns back into an index.
    alturas.push_back(altura);
    return int(alturas.size());
}

int TnrwReport::Altura(int secao) const
{
    if (secao < 1 || secao > int(alturas.size()))
        throw Exception(QString("O relatório não tem a seção %1.").arg(secao));
    return alturas[size_t(secao - 1)];
}

TnrwLabel &TnrwReport::AddLabel(int secao, const QString &nome, int left, int top, int width, int height)
{
    // The text of a label is the parameter of its name, so labels of the same name show the same
    // value.
    if (!params.ParamExists(nome))
        params.AddParam(nome);
    return labels.emplace_back(TnrwLabel{{nome, secao, left, top, width, height}});
}

TnpqImage &TnrwReport::AddImage(int secao, const QString &nome, int left, int top, int width, int height)
{
    return imagens.emplace_back(TnpqImage{{nome, secao, left, top, width, height}});
}

TnrwLabel &TnrwReport::LabelByName(const QString &nome) { return PeloNome(labels, nome); }
TnpqImage &TnrwReport::ImageByName(const QString &nome) { return PeloNome(imagens, nome); }

bool TnrwReport::CanPrintSection(const std::vector<std::pair<int, int>> &secoes) const
{
    // Once the page is declared finished, the next section starts at the top of another. On an
    // upright sheet the limit is 1083: from y = 1000, two sections of 40 end at 1080 and fit,
    // three don't.
    double fim = fimDaPagina ? TnPagina::Margem : y;
    for (const auto &[secao, vezes] : secoes)
        fim += Altura(secao) * vezes;
    return fim <= Relatorio.Papel().height() - TnPagina::Margem;
}

void TnrwReport::RepPrintSection(int secao)
{
    progresso.reset(); // the rows are there
    // At most one page is added, so a section taller than the sheet is still printed, from the top
    // of its own page.
    if (!CanPrintSection({{secao, 1}}) || fimDaPagina || Relatorio.Paginas.empty()) {
        Relatorio.Paginas.emplace_back().CodigoEmpresa = Relatorio.CodigoEmpresa;
        y = TnPagina::Margem;
        fimDaPagina = false;
    }
    TnPagina &pagina = Relatorio.Paginas.back();
    const auto area = [&](const TnrwObjeto &objeto) { return QRectF(objeto.Left, y + objeto.Top, objeto.Width, objeto.Height); };
    for (const TnpqImage &imagem : imagens)
        if (imagem.Secao == secao && imagem.Enabled && !imagem.Imagem.isEmpty())
            pagina.Imagens.push_back({area(imagem), imagem.Imagem});
    for (const TnrwLabel &label : labels)
        if (label.Secao == secao && label.Enabled)
            if (const QString texto = params.Param(label.Name).AsString().remove('\r'); !texto.isEmpty())
                pagina.Textos.push_back({area(label), texto, label.Alinhamento, label.Tamanho, label.Negrito, true});
    // The whole height counts, even if objects were disabled or empty.
    y += Altura(secao);
}

bool TnrwReport::CSLShowProgress(int posicao, int total)
{
    // The window is made at the first call and reused until a section is printed. The answer is
    // true once the person has cancelled.
    if (!progresso) {
        progresso = CriarProgresso();
        progresso->ConfigurarBtnCancel(true);
    }
    progresso->ConfigurarProgressoTotal(posicao, total, Relatorio.Titulo);
    return progresso->Cancelado();
}

TnImagemRelatorio CarregarImagemRelatorio(const TnrwReport &, const QByteArray &bytes)
{
    // Bytes that can't be read as an image become empty, and printing skips empty images.
    return QImage::fromData(bytes).isNull() ? QByteArray() : bytes;
}

QString FormatarInscrFed(const QString &numero, int64_t tipo)
{
    // Types 1 to 3 stand for the values 0 to 2 of the enumeration; with any other, the number
    // itself decides.
    return FormatarInscrFederal(tipo >= 1 && tipo <= 3 ? TnTipoInscrFederal(tipo - 1) : TipoInscrFederal(numero), numero);
}
