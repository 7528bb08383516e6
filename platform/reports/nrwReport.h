#pragma once
#include "nDMPowerParam.h"
#include "nRelatorio.h"
#include <deque>

/// A place in a section, in 96ths of an inch: from the left edge of the sheet and the top of the section.
struct TnrwObjeto {
    QString Name;
    int Secao = 0;
    int Left = 0, Top = 0, Width = 0, Height = 0;
    bool Enabled = true;
};

/// Prints the value of the report's parameter of the same name.
struct TnrwLabel : TnrwObjeto {
    Qt::Alignment Alinhamento = Qt::AlignHCenter;
    int Tamanho = 11; ///< of its letters
    bool Negrito = false;
};

/// The bytes of a picture file; empty for none.
using TnImagemRelatorio = QByteArray;

struct TnpqImage : TnrwObjeto {
    TnImagemRelatorio Imagem;
    void SetImage(const TnImagemRelatorio &imagem) { Imagem = imagem; }
    void FreeImage() { Imagem.clear(); }
};

/// A report that code puts together from sections, one below the other. It needs no fonts until it is printed.
///     TnrwReport report("Balancete");
///     const int assinaturas = report.AddSection(110);
///     report.AddLabel(assinaturas, "pAssinatura11", 65, 20, 350);
///     report.GetParams().Param("pAssinatura11") = nome;
///     report.RepPrintSection(assinaturas);
///     EmitirRelatorio(report.Relatorio);
class TnrwReport {
public:
    explicit TnrwReport(const QString &titulo = {}, bool paisagem = false);

    /// The pages so far. A new page belongs to the company that is set there.
    TnRelatorio Relatorio;
    bool Paisagem() const { return Relatorio.Paisagem; }

    /// Answers its number; the first is 1.
    int AddSection(int altura);
    /// Adds the label and its parameter.
    TnrwLabel &AddLabel(int secao, const QString &nome, int left, int top, int width, int height = 14);
    TnpqImage &AddImage(int secao, const QString &nome, int left, int top, int width, int height);

    TnpqPowerParam &GetParams() { return params; }
    // In any letter case; a name that isn't there raises.
    TnrwLabel &LabelByName(const QString &nome);
    TnpqImage &ImageByName(const QString &nome);

    /// Whether all of these still fit on the page: {{section, times}, …}.
    bool CanPrintSection(const std::vector<std::pair<int, int>> &secoes) const;
    /// Puts its enabled labels and images on the page, or on a new one when it doesn't fit.
    void RepPrintSection(int secao);
    /// The next section begins a new page.
    void SetCSLIsPageEnd(bool sim) { fimDaPagina = sim; }
    bool CSLIsPageEnd() const { return fimDaPagina; }

    /// Tells how far the work for the report has come. True when the person wants it to stop.
    bool CSLShowProgress(int posicao, int total = 100);

private:
    int Altura(int secao) const;

    TnpqPowerParam params;
    std::vector<int> alturas;
    std::deque<TnrwLabel> labels;
    std::deque<TnpqImage> imagens;
    std::unique_ptr<TnFraProgresso> progresso;
    double y = TnPagina::Margem;
    bool fimDaPagina = false;
};

/// A stored picture for SetImage. Bytes that are no picture give none, and the report goes on without it.
TnImagemRelatorio CarregarImagemRelatorio(const TnrwReport &report, const QByteArray &bytes);
/// A registration number with its mask, by the kind as TIPOINSCR stores it: 1 CPF, 2 CNPJ, 3 CEI.
QString FormatarInscrFed(const QString &numero, int64_t tipo);
